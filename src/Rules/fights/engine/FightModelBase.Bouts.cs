namespace VelkGame;

// Controls the rounds and waves, and determines the result.
public abstract partial class FightModelBase
{
    private const float RollSeconds = 1.5f;
    private const float MonsterRoundEnergy = 1500;
    private const double ResultDelay = 0.85;

    /// <summary>Minimum time until a new wave arrives, in seconds.</summary>
    private const float MinWaveDelay = 1;

    /// <summary>Whether items were cleared in this round. If so, the monsters' turn comes next.</summary>
    private bool _hasCleared;

    private bool _isResultReported;

    /// <summary>Rounds completed since the start of the fight or the last revival.</summary>
    public int currBout { get; private set; }

    /// <summary>
    /// Number of the next wave, starting at 1. Once the last wave has arrived, it's one more than
    /// <see cref="FightEnterData.maxCopyIndex"/>.
    /// </summary>
    public int copyIndex { get; private set; } = 1;

    public int resurgenceNum { get; private set; }
    public bool isSuccess { get; private set; }

    /// <summary>Whether the heroes were withdrawn, by the player or because there were no rounds left.</summary>
    public bool isRunAway { get; private set; }

    /// <summary>
    /// Stars for the result: 3 minus the number of dead heroes, but at least 1. It's 0 until the fight is over.
    /// </summary>
    public int Stars { get; private set; }

    public List<StatisticsData> allStatisticsData { get; } = [];

    /// <summary>Number of soldiers and clears in each round.</summary>
    public List<(int Soldiers, int Clears)> RoundCounts { get; } = [];

    protected int TotalSoldiers { get; set; }
    protected int TotalClears { get; set; }

    private bool AreHeroesDead => Roles.heros.TrueForAll(hero => hero.isDie);

    /// <summary>Whether all monsters are dead and none of them will be revived.</summary>
    protected bool AreMonstersDead => Roles.monsters.TrueForAll(monster => monster.isDie && !monster.rebornTag);

    private bool HasNextWave => copyIndex <= enterData!.maxCopyIndex;

    /// <summary>
    /// Ends the round, and continues with the next round or wave, or ends the fight. Does nothing if a wave or the fight is
    /// already ending.
    /// </summary>
    protected void BoutEnd()
    {
        if (gridType is not (EMGridType.Select or EMGridType.Lock)) return;

        CancelMonstersTurn();
        View?.ReportFightEvent(EmFightEvent.BoutEnd);
        RoundCounts.Add((TotalSoldiers, TotalClears));
        TotalSoldiers = 0;
        TotalClears = 0;
        if (!AreHeroesDead && !AreMonstersDead) TriggerRoundBuffs();

        _hasCleared = false;
        comboNum = 0;
        currBout++;
        ContinueAfterRound();

        View?.UpdateRoundCounter(currBout, enterData!.maxBout);
        ChangeBout();
        View?.MonsterAtkAllOver();
    }

    /// <summary>Starts the next round or wave, or ends the fight.</summary>
    private void ContinueAfterRound()
    {
        bool isOutOfRounds = currBout >= enterData!.maxBout;
        bool isNextWaveTooLate = HasNextWave && isOutOfRounds;
        if (AreHeroesDead) LoseFight();
        else if (AreMonstersDead && !isNextWaveTooLate) EndWave();
        else if (isOutOfRounds) WithdrawHeroes();
        else StartNextRound();
    }

    /// <summary>Handles the death of a monster whose revival was canceled.</summary>
    internal void HandleMonsterDeath(MonsterData monster)
    {
        View?.UpdateRole(monster);
        if (AreMonstersDead) BoutEnd();
    }

    private void AddHeroes(FightEnterData data)
    {
        Roles.heros.AddRange(data.heroList.Select(hero => new HeroData(this, hero)));
        foreach (HeroData hero in Roles.heros) allStatisticsData.Add(hero.Statistics);
        foreach (HeroData hero in Roles.heros) hero.ApplyInitialBuffs();
        // The buffs of any hero may have changed the maximum hit points of the others.
        foreach (HeroData hero in Roles.heros) hero.ResetHitPoints();
        View?.InitHero(Roles.heros);
    }

    private void StartNextRound()
    {
        Unlock();
        foreach (MonsterData monster in Roles.monsters)
        {
            // Monsters of grade 0 don't use skills, so they need no energy.
            if (monster.Grade <= 0) continue;

            float bonus = monster.GetPropValue(FightPropertyType.EnergyRoundRecover);
            AddEnergy(monster, bonus + MonsterRoundEnergy);
        }
    }

    private static void AddEnergy(Role role, float energy) =>
        role.currMp += MathF.Ceiling(Math.Clamp(energy, 0, Role.maxMp));

    private void EndWave()
    {
        isSuccess = true;
        gridType = EMGridType.Cross;
        PauseAt(FightPoint.WaveEnd, ContinueAfterWave);
    }

    private void ContinueAfterWave()
    {
        if (gridType != EMGridType.Cross) return;
        gridType = HasNextWave ? EMGridType.Roll : EMGridType.Over;
    }

    private void LoseFight()
    {
        isSuccess = false;
        gridType = EMGridType.Cross;
        // If the fight is already paused, drop the actions with which it would have continued.
        _pausedActions.Clear();
        PauseAt(FightPoint.HeroesDead, () => gridType = EMGridType.Over);
    }

    private void WithdrawHeroes()
    {
        bool isOver = gridType is EMGridType.Over or EMGridType.ClearIng;
        if (isOver || AreHeroesDead) return;

        isRunAway = true;
        // If the scene hasn't loaded yet, StartFirstWave calls this method again.
        if (gridType == EMGridType.Exit) return;

        CancelMonstersTurn();
        LogBehavior(EMBehavio.RunAwary);
        foreach (HeroData hero in Roles.heros)
        {
            // This removes all buffs and kills the hero.
            hero.Clear();
            View?.UpdateRole(hero);
        }
        LoseFight();
    }

    private void TriggerRoundBuffs()
    {
        foreach (Role role in Roles.GetRoles())
        {
            if (role.isDie) continue;

            foreach (DerivativeBuff buff in role.buffs.OfType<DerivativeBuff>().ToArray())
            {
                // Buffs without a trigger take effect in each round.
                bool isForRounds = buff.TriggerType is Buff_TriCon.TriConNothing or Buff_TriCon.TriConWaitBout;
                if (isForRounds) buff.TryTrigger();
            }
        }
    }

    /// <summary>Removes expired buffs and gives all fighters their energy for the round.</summary>
    private void ChangeBout()
    {
        // Buffs without a duration are already at 0, so end them before the countdown.
        EndExpiredBuffs();
        foreach (Role role in Roles.GetRoles())
        {
            foreach (BuffBase buff in role.buffs) buff.bout--;
        }
        EndExpiredBuffs();

        foreach (Role role in Roles.GetRoles())
        {
            float energy = role.GetPropValue(FightPropertyType.EnergyRoundRecover);
            // For monsters, the property is also a percentage of the energy that they get in each round.
            if (role is MonsterData) energy += energy / 100 * MonsterRoundEnergy;
            AddEnergy(role, energy);
            View?.UpdateRole(role);
        }
    }

    private void EndExpiredBuffs()
    {
        foreach (Role role in Roles.GetRoles()) role.EndBuffs(buff => buff.bout == 0);
    }

    /// <summary>Brings in the next wave once the background has scrolled and the models have loaded.</summary>
    private void RollBg(float delay)
    {
        gridType = EMGridType.Roll_Ing;
        float scrollTime = enterData!.IsSlide ? RollSeconds : 0;
        View?.RollBgShow(scrollTime, delay);

        // The background scrolls while the models load. The wave arrives once both are finished.
        int pendingSteps = 2;
        float scrollEnd = scrollTime > 0 ? scrollTime + delay : MinWaveDelay;
        Clock.After(MinWaveDelay, () => PauseAt(FightPoint.WaveModels, FinishStep));
        Clock.After(scrollEnd, FinishStep);

        void FinishStep()
        {
            pendingSteps--;
            if (pendingSteps == 0) PauseAt(FightPoint.WaveStart, CreateWave);
        }
    }

    private void CreateWave()
    {
        if (gridType != EMGridType.Roll_Ing) return;

        IEnumerable<FighterData> newMonsters = enterData!.tempMonsterList.Where(monster => monster.Wave == copyIndex);
        List<MonsterData> wave = [.. newMonsters.Select(monster => new MonsterData(this, monster))];
        foreach (MonsterData monster in wave)
        {
            Roles.AddMonster(monster);
            allStatisticsData.Add(monster.Statistics);
        }
        foreach (MonsterData monster in wave) monster.ApplyInitialBuffs();

        copyIndex++;
        Unlock();
        View?.InitMonster(wave);
    }

    /// <summary>Completes the statistics, counts the stars and reports the result of the fight.</summary>
    private void Account()
    {
        gridType = EMGridType.ClearIng;
        IEnumerable<IGrouping<Role.Camp, StatisticsData>> sides = allStatisticsData.GroupBy(row => row.camp);
        foreach (IGrouping<Role.Camp, StatisticsData> side in sides) StatisticsData.CalculateTotalsAndMvp([.. side]);

        int deadHeroes = Roles.heros.Count(hero => hero.isDie);
        Stars = Math.Max(1, 3 - deadHeroes);

        if (isRunAway) ReportResult();
        else Clock.After(ResultDelay, () => PauseAt(FightPoint.BeforeResult, ReportResult));
    }

    private void ReportResult()
    {
        _isResultReported = true;
        View?.CopyOver(isSuccess);
    }

    /// <summary>
    /// Revives the heroes after a defeat. The fight continues against the same wave, and the rounds are counted from 0 again.
    /// </summary>
    private void Revive()
    {
        if (!_isResultReported || isSuccess) return;

        _isResultReported = false;
        resurgenceNum++;
        comboNum = 0;
        currBout = 0;
        View?.UpdateRoundCounter(currBout, enterData!.maxBout);
        ReviveHeroes();

        if (AreMonstersDead) EndWave();
        else Unlock();
        LogBehavior(EMBehavio.Click_Resurgence, $"{resurgenceNum}");
        View?.Resurgence();
    }

    private void ReviveHeroes()
    {
        foreach (HeroData hero in Roles.heros)
        {
            hero.Resurgence();
            // Withdrawing the heroes has removed even the buffs of their passive skills, so apply them again.
            if (isRunAway) hero.ApplyInitialBuffs();
        }
        isRunAway = false;
        foreach (Role role in Roles.GetRoles()) View?.UpdateRole(role);
    }
}
