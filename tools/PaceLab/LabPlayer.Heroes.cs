using Client;
using Common;
using static Common.CURRENCY_TYPE;

namespace VelkGame.PaceLab;

// Only the five strongest heroes are improved.
sealed partial class LabPlayer
{
    /// <summary>A skill level may cost a quarter of the player's coins at most, because equipment has priority.</summary>
    private const int SkillBudgetDivisor = 4;

    public List<Hero> Team => [.. Save.Heroes.OrderByDescending(GetPower).Take(FormationData.SlotCount)];

    public int Power => Team.Sum(GetPower);

    private int GetPower(Hero hero) => new HeroDevelopData(hero, _game.HeroOwner).m_Power;

    private RoleListConfig GetRole(Hero hero) => Config.GetRoleListConfig4ID(hero.mHeroId)!;

    private ExpCurve GetLevels(Hero hero) => Config.GetHeroLevels(GetRole(hero).Rating, hero.qualityLevel);

    private void ImproveHeroes()
    {
        foreach (RoleListConfig role in Config.RoleListConfigs.Value!.Values)
            if (role.Type == ProgressionRules.CollectableHero && !Save.Heroes.Exists(hero => hero.mHeroId == role.RoleID)
                && _game.ItemCount(role.FragmentID) >= ProgressionRules.GetFragmentsToCompose(Config, role))
                TrySend(new SetHeroMerge { mHeroId = role.RoleID });

        int[] team = [.. Team.Select(hero => hero.heroId)];
        while (team.Select(id => _game.FindHero(id)!).OrderBy(hero => (hero.qualityLevel, hero.level)).Any(TryImprove)) { }
        foreach (int id in team)
        {
            if (IsUnlocked(ProgressionRules.HeroStarsFunction)) AddStars(id);
            if (IsUnlocked(ProgressionRules.DraugsFunction)) ImproveDraugs(id);
        }
        while (IsUnlocked(ProgressionRules.SkillsFunction) && GetAmount(CURRENCY_TYPE_SKILL_POINTS) > 0 && team.Any(TryImproveSkill)) { }
        UpdateTeam(team);
        ImproveSoldiers();
    }

    /// <summary>Levels up a hero, or promotes them if they have reached the maximum level.</summary>
    private bool TryImprove(Hero hero)
    {
        ExpCurve levels = GetLevels(hero);
        if (hero.level >= levels.MaxLevel)
        {
            if (hero.qualityLevel >= Config.GetTopQualityByRoleId(hero.mHeroId)) return false;
            if (TrySend(new SetHeroAutoQualityUp { heroId = hero.heroId })) return true;
            Diary.RecordObstacle("heroes", GetMissingMaterials(hero).Select(item => Config.GetItemListConfig(item.m_Key)!.Icon).FirstOrDefault("coins"));
            return false;
        }
        int need = levels.MaxExp - levels.GetStartExp(hero.level) - hero.exp, payable = GetAmount(CURRENCY_TYPE_MONEY) / 2;
        var request = new SetHeroLevelUp { heroId = hero.heroId };
        request.itemList.AddRange(PickExpItems(need, payable, row => row.HeroExp));
        if (request.itemList.Count > 0 && TrySend(request)) return true;
        Diary.RecordObstacle("heroes", Save.Items.Exists(item => GetRow(item).HeroExp > 0) ? "coins" : "books");
        return false;
    }

    /// <summary>Returns items that give the missing experience, or as much as the player can pay for.</summary>
    private IEnumerable<Item> PickExpItems(int need, int payable, Func<ItemListConfig, int> worth)
    {
        foreach (Item item in Save.Items.OrderByDescending(item => worth(GetRow(item))))
        {
            int size = worth(GetRow(item));
            if (size == 0 || need <= 0) yield break;
            // If it can be paid for, one item too many does no harm.
            int count = Math.Min(item.count, need <= payable ? (need + size - 1) / size : payable / size);
            if (count == 0) continue;
            need -= count * size;
            payable -= count * size;
            yield return new Item { instanceId = item.instanceId, count = count };
        }
    }

    /// <summary>Returns the materials that are missing for the hero's next promotion.</summary>
    private IEnumerable<IntInt> GetMissingMaterials(Hero hero)
    {
        List<int> set = CityUtil.GetInt(Config.GetRoleQualityUpConfigByRoleIDQuality(hero.mHeroId, hero.qualityLevel)?.EquipList);
        return QuickCompose.GetMissingItems(_game.ItemCount, QuickCompose.GetCost(Config, _game.ItemCount, set, out _));
    }

    private void AddStars(int id)
    {
        while (_game.FindHero(id) is { } hero && GetRole(hero) is var role && hero.starLevel < role.TopStar)
        {
            RoleStarUpConfig next = Config.GetRoleStarUpConfigByRoleIDStar(role.RoleID, hero.starLevel + 1)!;
            if (CityUtil.GetFirstIntInt(next.ConsumeList).m_Value > GetAmount(CURRENCY_TYPE_MONEY) / 2) return;
            int missing = next.UpFragment - _game.ItemCount(role.FragmentID);
            if (missing > _game.ItemCount(ProgressionRules.UniversalFragment)) return;
            if (missing > 0) TrySend(new SetHeroFragment { mHeroId = role.RoleID, exchangeNum = missing });
            if (!TrySend(new SetHeroStarUp { heroId = id })) return;
        }
    }

    /// <summary>Levels up the hero's lowest skill.</summary>
    private bool TryImproveSkill(int id)
    {
        Hero hero = _game.FindHero(id)!;
        RoleListConfig role = GetRole(hero);
        IEnumerable<int> known =
            CityUtil.GetIntInt(role.AutoSkillList).Where(skill => skill.m_Key <= hero.starLevel).Select(skill => skill.m_Value);
        int skill = known.Prepend(role.ProactiveSkill).MinBy(GetSkillLevel), level = GetSkillLevel(skill);
        EMSkillType type = skill == role.ProactiveSkill ? EMSkillType.ActiveSkill : EMSkillType.PassiveSkill;
        return level < GetLevels(hero).MaxLevel
            && Config.GetHeroSkillLevelUpCost(role.Rating, (int)type, level) < GetAmount(CURRENCY_TYPE_MONEY) / SkillBudgetDivisor
            && TrySend(new SetHeroSkillUp { heroId = id, mSkillId = skill });

        int GetSkillLevel(int skill) => hero.skillList.Find(known => known.configId == skill)?.level ?? 1;
    }

    /// <summary>Levels up a hero's draugs, and replaces them until they have three stars.</summary>
    private void ImproveDraugs(int id)
    {
        const int good = 3, slots = 4;
        for (int grid = 0; grid < slots; grid++)
        {
            // The first slot belongs to the hero's own draug, which can't be replaced.
            while (grid > 0 && GetSlotStars(grid) < good && TrySend(new SetHeroDraugRinse { heroId = id, gridId = grid }))
                if (GetStars(Save.OfferedDraug!.Draug) > GetSlotStars(grid))
                    TrySend(new SetHeroDraugRinseSave { draugId = Save.OfferedDraug.Draug.draugId });
            var request = new SetHeroDraugUp { heroId = id, gridId = grid };
            request.itemList.AddRange(PickExpItems(1000, GetAmount(CURRENCY_TYPE_MONEY) / 20, row => row.DraugExp));
            if (request.itemList.Count > 0 && (grid == 0 || GetSlotStars(grid) > 0)) TrySend(request);
        }

        int GetSlotStars(int grid) => GetStars(_game.FindHero(id)!.draugList.Find(draug => draug.grid == grid));
        int GetStars(Draug? draug) => draug == null ? 0 : Config.GetDraugConfigByID(draug.mDraugId)!.Star;
    }

    /// <summary>Lets the soldiers in the team absorb all others, except for those that are needed for their next star.</summary>
    private void ImproveSoldiers()
    {
        foreach (int id in FormationData.Create(Save.Teams[0]).soldierList.Where(id => id > 0))
        {
            Warrior soldier = Save.Soldiers.Find(held => held.warriorId == id)!;
            SoldierListConfig kind = Config.GetSoldierConfigByID(soldier.mWarriorId)!;
            Warrior[] others =
                [.. Save.Soldiers.Where(other => GetElement(other) == kind.Element && !_game.IsInTeam(other.warriorId))];
            int forStar = soldier.starLevel < kind.TopStar
                ? Config.GetSoldierStarUpConfigBySoldierIDStar(kind.SoldierID, soldier.starLevel + 1)!.SoldierConsume : 0;
            Warrior[] same = [.. others.Where(other => other.mWarriorId == soldier.mWarriorId).Take(forStar)];
            var star = new SetWarriorStarUp { warriorId = id };
            star.warriorList.AddRange(same);
            if (forStar > 0 && same.Length == forStar && IsUnlocked(ProgressionRules.SoldierStarsFunction) && TrySend(star)) continue;
            var level = new SetWarriorLevelUp { warriorId = id };
            level.warriorList.AddRange(others.Except(same));
            if (level.warriorList.Count > 0) TrySend(level);
        }
    }

    private int GetElement(Warrior soldier) => Config.GetSoldierConfigByID(soldier.mWarriorId)!.Element;

    /// <summary>
    /// Puts the heroes into the first team, each with the best soldier that's available. The next best heroes become helpers.
    /// </summary>
    private void UpdateTeam(int[] heroes)
    {
        FormationData team = FormationData.Create(ProtocolSerializer.Clone(Save.Teams[0]));
        for (int place = 0; place < FormationData.SlotCount; place++) team.UpdateHeroByIndex(place, 0);
        for (int place = 0; place < heroes.Length; place++)
        {
            int element = GetRole(_game.FindHero(heroes[place])!).Element;
            Warrior? soldier = Save.Soldiers
                .Where(held => GetElement(held) == element && !team.soldierIsToTeam(held.warriorId))
                .MaxBy(held => (held.level + 5 * held.starLevel) * Config.GetSoldierConfigByID(held.mWarriorId)!.Rating);
            team.UpdateHeroByIndex(place, heroes[place]);
            team.UpdateSoldierByIndex(place, soldier?.warriorId ?? 0);
        }
        int[] others = [.. Save.Heroes.OrderByDescending(GetPower).Select(hero => hero.heroId).Except(heroes)];
        for (int place = 0; place < FormationData.SlotCount; place++)
        {
            bool isOpen = Save.User.level >= FormationData.HelperUnlockLevels[place];
            team.UpdateHelpHeroByIndex(place, isOpen ? others.ElementAtOrDefault(place) : 0);
        }
        if (team.Team.formation == Save.Teams[0].formation) return;
        var request = new SetTeam();
        request.team.Add(team.Team);
        TrySend(request);
    }
}
