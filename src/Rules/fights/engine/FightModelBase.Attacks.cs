namespace VelkGame;

// Runs the attacks of soldiers and monsters, and the heroes' skills.
public abstract partial class FightModelBase
{
    private const double AttackInterval = 0.8;

    private readonly Queue<MonsterData> _attackers = new();
    private int _activeSoldiers;

    /// <summary>
    /// Number of the monsters' current turn. Scheduled attacks of an interrupted turn have an older number and are skipped.
    /// </summary>
    private int _turnNumber;

    /// <summary>Sends the soldier that an obstacle releases at the end of its countdown.</summary>
    internal void CreateSpecialSoldier(ItemCellData item) =>
        SendSoldier(item, EMSoldierType.Special, isPlayAtkSound: true, isPlayEnergySound: true);

    /// <summary>Sends a soldier for each cleared item.</summary>
    protected void CreateSoldiers(List<ItemCellData> items)
    {
        HashSet<int> rows = [];
        foreach (ItemCellData item in items)
        {
            bool isFirstInRow = rows.Add(item.row);
            SendSoldier(item, EMSoldierType.Norm, isPlayAtkSound: isFirstInRow, isPlayEnergySound: item == items[0]);
        }
        TotalSoldiers += items.Count;
    }

    /// <summary>Runs after a soldier has hit or missed.</summary>
    protected virtual void OnSoldierFinished() { }

    /// <summary>Returns the fighter that a taunted hero must attack, or null if there's none.</summary>
    /// <param name="taunters">The fighters that have taunted the hero, starting with the oldest taunt.</param>
    protected virtual Role? SelectTaunterToAttack(IEnumerable<Role> taunters) => GetLatestTaunterIfAlive(taunters);

    protected bool HaveSoldiersFinished => _activeSoldiers == 0;

    private void SendSoldier(ItemCellData item, EMSoldierType type, bool isPlayAtkSound, bool isPlayEnergySound)
    {
        // Soldiers that come from an obstacle belong to a red hero.
        EMElementColor color = type == EMSoldierType.Special ? EMElementColor.Red : item.currColor;
        var soldier = new SoldierData
        {
            currSoldierType = type,
            currColor = color,
            key = item.key,
            localPos = item.localPos,
            hero = PickHero(color),
            monsterData = FindSoldierTarget(item.column),
            isPlayAtkSound = isPlayAtkSound,
            isPlayEnergySound = isPlayEnergySound,
        };
        View?.SoldierAtkShow(soldier);
        _activeSoldiers++;
        Clock.After(SoldierData.createTime + soldier.GetAtkTime, () => HandleSoldierArrival(soldier));
    }

    /// <summary>Picks a random hero of the given color; null if there's none.</summary>
    private HeroData? PickHero(EMElementColor color)
    {
        List<HeroData> heroes = Roles.GetHerosByColor(color);
        return heroes.Count switch
        {
            0 => null,
            1 => heroes[0],
            _ => heroes[Random.Next(0, heroes.Count)],
        };
    }

    /// <summary>
    /// Finds the target of soldiers from a column: the first living monster in range, or the second one if it's closer to the
    /// front.
    /// </summary>
    private MonsterData? FindSoldierTarget(int column)
    {
        MonsterData? first = null;
        foreach (MonsterData monster in Roles.monsters)
        {
            bool isTarget = !monster.isDie && monster.isSrtike(column);
            if (!isTarget) continue;

            if (first is not null)
            {
                bool isCloser = monster.row < first.row;
                return isCloser ? monster : first;
            }
            first = monster;
        }
        return first;
    }

    private void HandleSoldierArrival(SoldierData soldier)
    {
        ShowSoldierEnergy(soldier);
        Skills.HandleSoldierHit(soldier);
        if (soldier.monsterData is not null) ShowDamage(soldier.monsterData);

        _activeSoldiers--;
        OnSoldierFinished();
    }

    /// <summary>Shows energy that flies from a soldier to its hero, and updates the hero when it arrives.</summary>
    private void ShowSoldierEnergy(SoldierData soldier)
    {
        HeroData? hero = soldier.hero;
        if (View is null || hero is null || hero.isDie) return;

        bool bringsEnergy = soldier.currSoldierType == EMSoldierType.Norm && !hero.isFullMp;
        if (bringsEnergy) View.AddMpShow(soldier);
        Clock.After(SoldierData.eneryMoveTimes, () => View.UpdateRole(hero));
    }

    private void StartMonstersTurn()
    {
        _hasCleared = false;
        comboNum = 0;
        if (AreMonstersDead)
        {
            BoutEnd();
            return;
        }

        // Drop everything that's left of an earlier turn.
        CancelMonstersTurn();

        // The front row attacks first, each row from left to right.
        List<MonsterData> attackers = CountDownAndGetAttackers();
        foreach (MonsterData monster in attackers.OrderBy(monster => monster.row).ThenBy(monster => monster.column))
            _attackers.Enqueue(monster);
        StartNextAttack(_turnNumber);
    }

    /// <summary>
    /// Counts down the rounds until each monster's next attack, and returns the monsters that attack in this round.
    /// </summary>
    private List<MonsterData> CountDownAndGetAttackers()
    {
        List<MonsterData> attackers = [];
        foreach (MonsterData monster in Roles.monsters)
        {
            if (monster.isDie || !monster.CanAct) continue;

            bool usesSkill = monster.Grade >= 1 && monster.isFullMp && !monster.IsSilencing;
            bool isCountdownOver = monster.currAtkFreq == 1;
            monster.atkType = usesSkill ? EMAtkType.Skill : EMAtkType.Norm;
            if (usesSkill || isCountdownOver) attackers.Add(monster);
            // At 0, the countdown starts again.
            monster.currAtkFreq--;
        }
        return attackers;
    }

    private void CancelMonstersTurn()
    {
        _attackers.Clear();
        _turnNumber++;
    }

    private void StartNextAttack(int turnNumber)
    {
        bool isTurnCanceled = turnNumber != _turnNumber;
        if (isTurnCanceled) return;

        if (_attackers.Count == 0)
        {
            foreach (MonsterData role in Roles.monsters) View?.UpdateRole(role);
            BoutEnd();
            return;
        }

        MonsterData monster = _attackers.Dequeue();
        SkillKind? skill = monster.CurrentSkill;
        if (monster.isDie || skill is null)
        {
            StartNextAttack(turnNumber);
            return;
        }

        monster.atkList = SelectAttackTargets(skill, monster);
        View?.ShowAttack(new(monster, monster.atkType, skill, [.. monster.atkList]));
        Clock.After(monster.GetAtkTime, () => ApplyMonsterAttack(monster, skill, turnNumber));
    }

    private void ApplyMonsterAttack(MonsterData monster, SkillKind skill, int turnNumber)
    {
        bool isTurnCanceled = turnNumber != _turnNumber;
        if (isTurnCanceled) return;

        if (!monster.isDie)
        {
            Skills.CastSkill(skill, monster);
            if (monster.atkType == EMAtkType.Skill) monster.currMp = 0;
            ShowAttackResults(monster);
        }

        if (AreHeroesDead || AreMonstersDead) BoutEnd();
        else Clock.After(AttackInterval, () => StartNextAttack(turnNumber));
    }

    /// <summary>Casts a hero's skill if the hero and the board allow it. Returns whether it was cast.</summary>
    internal bool TryCastSkill(HeroData hero)
    {
        bool canCast = hero.isClickSkill && hero.CanAct && !hero.IsSilencing && !AreMonstersDead;
        SkillKind? skill = hero.ActiveSkill;
        if (!canCast || skill is null) return false;

        LogBehavior(EMBehavio.Click_Skill, $"{hero.data.Uid}");
        hero.currMp = 0;
        hero.atkType = EMAtkType.Skill;
        hero.atkList = SelectAttackTargets(skill, hero);
        View?.ShowAttack(new(hero, hero.atkType, skill, [.. hero.atkList]));
        View?.UpdateRole(hero);
        Clock.After(hero.GetAtkTime, () => CastHeroSkill(hero, skill));
        return true;
    }

    private void CastHeroSkill(HeroData hero, SkillKind skill)
    {
        Skills.CastSkill(skill, hero);
        ShowAttackResults(hero);
        if (AreMonstersDead) BoutEnd();
    }

    private void ShowAttackResults(Role attacker)
    {
        foreach (Role target in attacker.atkList) ShowDamage(target);

        // The attack may also have buffs for other fighters. If they're immune, show it now and not with the next hit.
        foreach (Role role in Roles.GetRoles())
        {
            bool hasResults = role.hurtData.DamageDataList.Count > 0;
            if (hasResults) ShowDamage(role);
        }
        View?.UpdateRole(attacker);
    }

    /// <summary>Selects the targets of an attack. A taunted fighter must attack the one that has taunted it.</summary>
    private List<Role> SelectAttackTargets(SkillKind skill, Role attacker)
    {
        // SelectTargets draws random numbers, so it has to run even if the attacker is taunted.
        List<Role> targets = Targets.SelectTargets(skill, attacker);
        if (!attacker.IsTaunted || !skill.AimsAtEnemies) return targets;

        IEnumerable<Role> taunters = GetTaunters(attacker);
        Role? taunter = attacker is HeroData ? SelectTaunterToAttack(taunters) : GetLatestTaunterIfAlive(taunters);
        // If the taunter is dead, the attack has no target.
        return taunter is null ? [] : [taunter];
    }

    /// <summary>Returns the fighters that have taunted this one, starting with the oldest taunt.</summary>
    private static IEnumerable<Role> GetTaunters(Role role)
    {
        List<BuffBase> taunts = role.buffs.FindAll(buff => buff.FunctionType == Buff_Fuction.BuffFucSneer);
        return taunts.Select(taunt => taunt.attacker).OfType<Role>();
    }

    private static Role? GetLatestTaunterIfAlive(IEnumerable<Role> taunters)
    {
        Role? latest = taunters.LastOrDefault();
        return latest is { isDie: false } ? latest : null;
    }
}
