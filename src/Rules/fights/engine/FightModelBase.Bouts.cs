namespace VelkGame;

// Bouts, waves and the result.
public abstract partial class FightModelBase
{
    private const float RollSeconds = 1.5f;
    private const float BoutEnergy = 1500;

    /// <summary>A clear of this bout has been accepted, so the monsters' turn follows it.</summary>
    private bool _isBoutPlayed;

    private bool _isReported;

    /// <summary>Bouts finished since the fight began or was revived.</summary>
    public int currBout { get; private set; }

    /// <summary>The next wave's number; one more than <see cref="FightEnterData.maxCopyIndex"/> when none is left.</summary>
    public int copyIndex { get; private set; } = 1;

    public int resurgenceNum { get; private set; }
    public bool isSuccess { get; private set; }

    /// <summary>The heroes were withdrawn, by the player or because the bouts ran out.</summary>
    public bool isRunAway { get; private set; }

    /// <summary>1 to 3 once the fight is settled: one less for each hero that is dead.</summary>
    public int Stars { get; private set; }

    public List<StatisticsData> allStatisticsData { get; } = [];

    /// <summary>Soldiers made and items cleared in each bout.</summary>
    public List<(int Soldiers, int Clears)> BoutCounts { get; } = [];

    protected int TotalSoldiers { get; set; }
    protected int TotalClears { get; set; }

    private bool AreHeroesDead => Roles.heros.TrueForAll(hero => hero.isDie);

    /// <summary>A monster that will come back isn't beaten.</summary>
    protected bool AreMonstersDead => Roles.monsters.TrueForAll(monster => monster.isDie && !monster.rebornTag);

    private bool HasNextWave => copyIndex <= enterData!.maxCopyIndex;

    /// <summary>Ends the bout once; later calls of the same bout do nothing.</summary>
    protected void BoutEnd()
    {
        if (gridType is not (EMGridType.Select or EMGridType.Lock)) return;
        StopMonsterTurn();
        View?.FightEvent(EmFightEvent.BoutEnd);
        BoutCounts.Add((TotalSoldiers, TotalClears));
        TotalSoldiers = TotalClears = 0;
        if (!AreHeroesDead && !AreMonstersDead) TriggerBoutBuffs();

        _isBoutPlayed = false;
        comboNum = 0;
        currBout++;
        bool isOutOfBouts = currBout >= enterData!.maxBout;
        if (AreHeroesDead) Lose();
        else if (AreMonstersDead && !(HasNextWave && isOutOfBouts)) EndWave();
        else if (isOutOfBouts) RunAway();
        else NextBout();

        View?.UpdateBout(currBout, enterData.maxBout);
        ChangeBout();
        View?.MonsterAtkAllOver();
    }

    /// <summary>A monster fell that nobody has just struck.</summary>
    internal void AfterFall(MonsterData monster)
    {
        View?.UpdateRole(monster);
        if (AreMonstersDead) BoutEnd();
    }

    private void EnterHeroes(FightEnterData data)
    {
        Roles.heros.AddRange(data.heroList.Select(hero => new HeroData(this, hero)));
        foreach (HeroData hero in Roles.heros) allStatisticsData.Add(hero.Statistics);
        foreach (HeroData hero in Roles.heros) hero.MountPassives();
        foreach (HeroData hero in Roles.heros) hero.ResetHitPoints();
        View?.InitHero(Roles.heros);
    }

    private void NextBout()
    {
        Unlock();
        foreach (MonsterData monster in Roles.monsters)
        {
            if (monster.Grade <= 0) continue;
            float gain = monster.GetPropValue(FightPropertyType.EnergyRoundRecover) + BoutEnergy;
            monster.currMp += MathF.Ceiling(Math.Clamp(gain, 0, Role.maxMp));
        }
    }

    private void EndWave()
    {
        isSuccess = true;
        gridType = EMGridType.Cross;
        Hold(FightPoint.WaveEnd, () =>
        {
            if (gridType == EMGridType.Cross) gridType = HasNextWave ? EMGridType.Roll : EMGridType.Over;
        });
    }

    private void Lose()
    {
        isSuccess = false;
        gridType = EMGridType.Cross;
        // Whatever else the fight was held for won't come any more.
        _held.Clear();
        Hold(FightPoint.HeroesDead, () => gridType = EMGridType.Over);
    }

    private void RunAway()
    {
        if (gridType is EMGridType.Over or EMGridType.ClearIng || AreHeroesDead) return;
        isRunAway = true;
        // The scene isn't open yet: the fight ends as soon as it begins.
        if (gridType == EMGridType.Exit) return;
        StopMonsterTurn();
        AddBehavior(EMBehavio.RunAwary);
        foreach (HeroData hero in Roles.heros)
        {
            hero.Clear();
            View?.UpdateRole(hero);
        }
        Lose();
    }

    private void TriggerBoutBuffs()
    {
        foreach (Role role in Roles.GetRoles())
        {
            if (role.isDie) continue;
            foreach (DerivativeBuff buff in role.buffs.OfType<DerivativeBuff>().ToArray())
                if (buff.TriggerType is Buff_TriCon.TriConNothing or Buff_TriCon.TriConWaitBout) buff.TryTrigger();
        }
    }

    /// <summary>Ends the buffs whose time is up and gives everybody the energy of a bout.</summary>
    private void ChangeBout()
    {
        foreach (Role role in Roles.GetRoles()) role.EndBuffs(buff => buff.bout == 0);
        foreach (Role role in Roles.GetRoles())
            foreach (BuffBase buff in role.buffs) buff.bout--;
        foreach (Role role in Roles.GetRoles()) role.EndBuffs(buff => buff.bout == 0);
        foreach (Role role in Roles.GetRoles())
        {
            float recover = role.GetPropValue(FightPropertyType.EnergyRoundRecover);
            float gain = recover + (role is MonsterData ? recover / 100 * BoutEnergy : 0);
            role.currMp += MathF.Ceiling(Math.Clamp(gain, 0, Role.maxMp));
            View?.UpdateRole(role);
        }
    }

    /// <summary>Brings in the next wave once the background has rolled and the models are there.</summary>
    private void RollBg(float delay)
    {
        gridType = EMGridType.Roll_Ing;
        float roll = enterData!.IsSlide ? RollSeconds : 0;
        View?.RollBgShow(roll, delay);
        int missing = 2;
        Clock.After(1, () => Hold(FightPoint.WaveModels, Ready));
        Clock.After(roll > 0 ? roll + delay : 1, Ready);

        void Ready()
        {
            if (--missing == 0) Hold(FightPoint.WaveStart, CreateWave);
        }
    }

    private void CreateWave()
    {
        if (gridType != EMGridType.Roll_Ing) return;
        var wave = enterData!.tempMonsterList.Where(monster => monster.Wave == copyIndex)
            .Select(monster => new MonsterData(this, monster)).ToList();
        foreach (MonsterData monster in wave)
        {
            Roles.AddMonster(monster);
            allStatisticsData.Add(monster.Statistics);
        }
        foreach (MonsterData monster in wave) monster.MountPassives();
        copyIndex++;
        Unlock();
        View?.InitMonster(wave);
    }

    private void Account()
    {
        gridType = EMGridType.ClearIng;
        foreach (IGrouping<Role.Camp, StatisticsData> camp in allStatisticsData.GroupBy(row => row.camp))
            StatisticsData.Settle([.. camp]);
        Stars = Math.Max(1, 3 - Roles.heros.Count(hero => hero.isDie));
        if (isRunAway) Report();
        else Clock.After(0.85, () => Hold(FightPoint.BeforeResult, Report));
    }

    private void Report()
    {
        _isReported = true;
        View?.CopyOver(isSuccess);
    }

    /// <summary>Brings the heroes back to a lost fight; it goes on against the same wave with all its bouts.</summary>
    private void Revive()
    {
        if (!_isReported || isSuccess) return;
        _isReported = false;
        resurgenceNum++;
        comboNum = currBout = 0;
        View?.UpdateBout(currBout, enterData!.maxBout);
        foreach (HeroData hero in Roles.heros)
        {
            hero.Resurgence();
            // Withdrawn heroes have lost even the skills that always work.
            if (isRunAway) hero.MountPassives();
        }
        isRunAway = false;
        foreach (Role role in Roles.GetRoles()) View?.UpdateRole(role);
        if (AreMonstersDead) EndWave();
        else Unlock();
        AddBehavior(EMBehavio.Click_Resurgence, $"{resurgenceNum}");
        View?.Resurgence();
    }
}
