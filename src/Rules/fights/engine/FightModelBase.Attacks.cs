namespace VelkGame;

// Soldiers, the monsters' turn and the heroes' skills.
public abstract partial class FightModelBase
{
    private const double AttackInterval = 0.8;

    private readonly Queue<MonsterData> _attackers = new();
    private int _activeSoldiers;

    /// <summary>
    /// Number of the monsters' current turn. Scheduled attacks of an interrupted turn have an older number and are skipped.
    /// </summary>
    private int _turnNumber;

    /// <summary>Sends the soldier of an obstacle whose countdown has ended.</summary>
    internal void CreateSpecialSoldier(ItemCellData item) =>
        SendSoldier(item, EMSoldierType.Special, isPlayAtkSound: true, isPlayEnergySound: true);

    /// <summary>Sends a soldier for each cleared item.</summary>
    protected void CreateSoldiers(List<ItemCellData> items)
    {
        HashSet<int> rows = [];
        foreach (ItemCellData item in items)
            SendSoldier(item, EMSoldierType.Norm, rows.Add(item.row), isPlayEnergySound: item == items[0]);
        TotalSoldiers += items.Count;
    }

    /// <summary>Runs after a soldier has hit or missed.</summary>
    protected virtual void OnSoldierFinished() { }

    /// <summary>Returns the fighter that a taunted hero must attack, or null if there's none.</summary>
    /// <param name="taunters">The fighters that have taunted the hero, starting with the oldest taunt.</param>
    protected abstract Role? SelectTaunter(IEnumerable<Role> taunters);

    protected bool HaveSoldiersFinished => _activeSoldiers == 0;

    private void SendSoldier(ItemCellData item, EMSoldierType type, bool isPlayAtkSound, bool isPlayEnergySound)
    {
        EMElementColor color = type == EMSoldierType.Special ? EMElementColor.Red : item.currColor;
        List<HeroData> heroes = Roles.GetHerosByColor(color);
        var soldier = new SoldierData
        {
            currSoldierType = type,
            currColor = color,
            key = item.key,
            localPos = item.localPos,
            hero = heroes.Count == 0 ? null : heroes[heroes.Count == 1 ? 0 : Random.Next(0, heroes.Count)],
            monsterData = FindSoldierTarget(item.column),
            isPlayAtkSound = isPlayAtkSound,
            isPlayEnergySound = isPlayEnergySound,
        };
        View?.SoldierAtkShow(soldier);
        _activeSoldiers++;
        Clock.After(SoldierData.createTime + soldier.GetAtkTime, () => HandleSoldierArrival(soldier));
    }

    /// <summary>
    /// Returns the target of soldiers from a column. If several living monsters are in range, it's the one closer to the front of
    /// the first two.
    /// </summary>
    private MonsterData? FindSoldierTarget(int column)
    {
        MonsterData? first = null;
        foreach (MonsterData monster in Roles.monsters)
        {
            if (monster.isDie || !monster.isSrtike(column)) continue;
            if (first is not null) return monster.row < first.row ? monster : first;
            first = monster;
        }
        return first;
    }

    private void HandleSoldierArrival(SoldierData soldier)
    {
        if (View is not null && soldier.hero is { isDie: false } hero)
        {
            if (soldier.currSoldierType == EMSoldierType.Norm && !hero.isFullMp) View.AddMpShow(soldier);
            Clock.After(SoldierData.eneryMoveTimes, () => View.UpdateRole(hero));
        }
        Skills.HandleSoldierHit(soldier);
        if (soldier.monsterData is not null) ShowDamage(soldier.monsterData);
        _activeSoldiers--;
        OnSoldierFinished();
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
        CancelMonstersTurn();
        List<MonsterData> ready = [];
        foreach (MonsterData monster in Roles.monsters)
        {
            if (monster.isDie || !monster.CanAct) continue;
            bool isSkill = monster.Grade >= 1 && monster.isFullMp && !monster.IsSilencing;
            monster.atkType = isSkill ? EMAtkType.Skill : EMAtkType.Norm;
            if (isSkill || monster.currAtkFreq == 1) ready.Add(monster);
            monster.currAtkFreq--;
        }
        foreach (MonsterData monster in ready.OrderBy(monster => (monster.row, monster.column))) _attackers.Enqueue(monster);
        StartNextAttack(_turnNumber);
    }

    private void CancelMonstersTurn()
    {
        _attackers.Clear();
        _turnNumber++;
    }

    private void StartNextAttack(int turnNumber)
    {
        if (turnNumber != _turnNumber) return;
        if (!_attackers.TryDequeue(out MonsterData? monster))
        {
            foreach (MonsterData role in Roles.monsters) View?.UpdateRole(role);
            BoutEnd();
            return;
        }
        if (monster.isDie || monster.CurrentSkill is not { } skill)
        {
            StartNextAttack(turnNumber);
            return;
        }
        monster.atkList = Targets.SelectTargets(skill, monster);
        if (monster.IsTaunted && skill.AimsAtEnemies)
            monster.atkList = GetTaunters(monster).LastOrDefault() is { isDie: false } taunter ? [taunter] : [];
        View?.RoleAtkShow(new(monster, monster.atkType, skill, [.. monster.atkList]));
        Clock.After(monster.GetAtkTime, () => FinishAttack(monster, skill, turnNumber));
    }

    private void FinishAttack(MonsterData monster, SkillKind skill, int turnNumber)
    {
        if (turnNumber != _turnNumber) return;
        if (!monster.isDie)
        {
            Skills.Cast(skill, monster);
            if (monster.atkType == EMAtkType.Skill) monster.currMp = 0;
            foreach (Role target in monster.atkList) ShowDamage(target);
            View?.UpdateRole(monster);
        }
        if (AreHeroesDead || AreMonstersDead) BoutEnd();
        else Clock.After(AttackInterval, () => StartNextAttack(turnNumber));
    }

    /// <summary>Casts a hero's skill if the hero and the board allow it. Returns whether it was cast.</summary>
    internal bool TryCastSkill(HeroData hero)
    {
        if (!hero.isClickSkill || !hero.CanAct || hero.IsSilencing) return false;
        if (AreMonstersDead || hero.ActiveSkill is not { } skill) return false;
        LogBehavior(EMBehavio.Click_Skill, $"{hero.data.Uid}");
        hero.currMp = 0;
        hero.atkType = EMAtkType.Skill;
        hero.atkList = Targets.SelectTargets(skill, hero);
        if (hero.IsTaunted && skill.AimsAtEnemies) hero.atkList = SelectTaunter(GetTaunters(hero)) is { } taunter ? [taunter] : [];
        View?.RoleAtkShow(new(hero, hero.atkType, skill, [.. hero.atkList]));
        View?.UpdateRole(hero);
        Clock.After(hero.GetAtkTime, () =>
        {
            Skills.Cast(skill, hero);
            foreach (Role target in hero.atkList) ShowDamage(target);
            View?.UpdateRole(hero);
            if (AreMonstersDead) BoutEnd();
        });
        return true;
    }

    private static IEnumerable<Role> GetTaunters(Role role) =>
        role.buffs.FindAll(buff => buff.FunctionType == Buff_Fuction.BuffFucSneer).Select(buff => buff.attacker).OfType<Role>();
}
