using Client;
using Common;
using static Common.CURRENCY_TYPE;

namespace VelkGame.PaceLab;

// The simulated player's decisions about heroes and soldiers. Only the five strongest heroes are improved.
sealed partial class LabPlayer
{
    /// <summary>A skill level may cost at most a quarter of the player's coins, because equipment has priority.</summary>
    private const int SkillBudgetDivisor = 4;

    public List<Hero> Team => [.. Save.Heroes.OrderByDescending(GetPower).Take(FormationData.SlotCount)];

    public int Power => Team.Sum(GetPower);

    private int GetPower(Hero hero) => new HeroDevelopData(hero, _game.HeroOwner).m_Power;

    private RoleListConfig GetRole(Hero hero) => Config.GetRoleListConfig4ID(hero.mHeroId)!;

    private ExpCurve GetExpCurve(Hero hero) => Config.GetHeroExpCurve(GetRole(hero).Rating, hero.qualityLevel);

    private void ImproveHeroes()
    {
        CombineHeroFragments();

        int[] team = [.. Team.Select(hero => hero.heroId)];
        RepeatUntilFailure(() => TryImproveWeakestHero(team));
        foreach (int id in team)
        {
            if (IsUnlocked(ProgressionRules.HeroStarsFunction)) RepeatUntilFailure(() => TryAddStar(id));
            if (IsUnlocked(ProgressionRules.DraugsFunction)) ImproveDraugs(id);
        }
        if (IsUnlocked(ProgressionRules.SkillsFunction))
            RepeatUntilFailure(() => GetAmount(CURRENCY_TYPE_SKILL_POINTS) > 0 && team.Any(TryImproveSkill));

        UpdateTeam(team);
        ImproveSoldiers();
    }

    private void CombineHeroFragments()
    {
        foreach (RoleListConfig role in Config.RoleListConfigs.Value!.Values)
        {
            if (role.Type != ProgressionRules.CollectableHero) continue;
            if (Save.Heroes.Exists(hero => hero.mHeroId == role.RoleID)) continue;

            bool hasFragments = _game.GetItemCount(role.FragmentID) >= ProgressionRules.GetFragmentsToCompose(Config, role);
            if (hasFragments) TrySend(new SetHeroMerge { mHeroId = role.RoleID });
        }
    }

    private bool TryImproveWeakestHero(int[] team)
    {
        IEnumerable<Hero> weakestFirst =
            team.Select(id => _game.FindHero(id)!).OrderBy(hero => (hero.qualityLevel, hero.level));
        return weakestFirst.Any(TryImproveHero);
    }

    private bool TryImproveHero(Hero hero)
    {
        bool isAtMaximum = hero.level >= GetExpCurve(hero).MaxLevel;
        return isAtMaximum ? TryPromote(hero) : TryLevelUp(hero);
    }

    private bool TryPromote(Hero hero)
    {
        if (hero.qualityLevel >= Config.GetTopQualityByRoleId(hero.mHeroId)) return false;

        bool isPromoted = TrySend(new SetHeroAutoQualityUp { heroId = hero.heroId });
        if (isPromoted) return true;

        IntInt? missing = GetMissingMaterials(hero).FirstOrDefault();
        // If all materials are there, the player must lack coins. Materials are listed by the names of their icons.
        string obstacle = missing == null ? "coins" : Config.GetItemListConfig(missing.m_Key)!.Icon;
        Diary.RecordObstacle("heroes", obstacle);
        return false;
    }

    private bool TryLevelUp(Hero hero)
    {
        const int coinsPerExp = 2;
        ExpCurve levels = GetExpCurve(hero);
        int missingExp = levels.MaxExp - levels.GetLevelStartExp(hero.level) - hero.exp;
        int affordableExp = GetAmount(CURRENCY_TYPE_MONEY) / coinsPerExp;
        var request = new SetHeroLevelUp { heroId = hero.heroId };
        request.itemList.AddRange(PickExpItems(missingExp, affordableExp, row => row.HeroExp));

        bool isImproved = request.itemList.Count > 0 && TrySend(request);
        if (isImproved) return true;

        bool hasBooks = Save.Items.Exists(item => GetItemRow(item).HeroExp > 0);
        Diary.RecordObstacle("heroes", hasBooks ? "coins" : "books");
        return false;
    }

    /// <summary>Returns items that give the missing experience, or as much of it as the player can pay for.</summary>
    private IEnumerable<Item> PickExpItems(int missingExp, int affordableExp, Func<ItemListConfig, int> getExp)
    {
        foreach (Item item in Save.Items.OrderByDescending(item => getExp(GetItemRow(item))))
        {
            int exp = getExp(GetItemRow(item));
            if (exp == 0 || missingExp <= 0) yield break;

            // Round up if the player can pay for all of the missing experience, because a little too much does no harm.
            int itemsToReachGoal = (missingExp + exp - 1) / exp;
            int usefulCount = missingExp <= affordableExp ? itemsToReachGoal : affordableExp / exp;
            int count = Math.Min(item.count, usefulCount);
            if (count == 0) continue;

            missingExp -= count * exp;
            affordableExp -= count * exp;
            yield return new Item { instanceId = item.instanceId, count = count };
        }
    }

    /// <summary>Returns the materials that are missing for the hero's next promotion.</summary>
    private IEnumerable<IntInt> GetMissingMaterials(Hero hero)
    {
        RoleQualityUpConfig? quality = Config.GetRoleQualityUpConfigByRoleIDQuality(hero.mHeroId, hero.qualityLevel);
        List<int> equipment = CityUtil.GetInt(quality?.EquipList);
        List<IntInt> cost = QuickCompose.GetCraftingCost(Config, _game.GetItemCount, equipment, out _);
        return QuickCompose.GetMissingItems(_game.GetItemCount, cost);
    }

    private bool TryAddStar(int heroId)
    {
        Hero hero = _game.FindHero(heroId)!;
        RoleListConfig role = GetRole(hero);
        if (hero.starLevel >= role.TopStar) return false;

        RoleStarUpConfig next = Config.GetRoleStarUpConfigByRoleIDStar(role.RoleID, hero.starLevel + 1)!;
        int price = CityUtil.GetFirstIntInt(next.ConsumeList).m_Value;
        // Keep half of the coins for other improvements.
        if (price > GetAmount(CURRENCY_TYPE_MONEY) / 2) return false;

        int missingFragments = next.UpFragment - _game.GetItemCount(role.FragmentID);
        if (missingFragments > _game.GetItemCount(ProgressionRules.UniversalFragment)) return false;

        if (missingFragments > 0) TrySend(new SetHeroFragment { mHeroId = role.RoleID, exchangeNum = missingFragments });
        return TrySend(new SetHeroStarUp { heroId = heroId });
    }

    /// <summary>Levels up whichever of the hero's skills has the lowest level.</summary>
    private bool TryImproveSkill(int heroId)
    {
        Hero hero = _game.FindHero(heroId)!;
        RoleListConfig role = GetRole(hero);
        // Each passive skill is listed with the number of stars that unlocks it.
        IEnumerable<int> passiveSkills =
            CityUtil.GetIntInt(role.AutoSkillList).Where(skill => skill.m_Key <= hero.starLevel).Select(skill => skill.m_Value);
        int skill = passiveSkills.Prepend(role.ProactiveSkill).MinBy(GetSkillLevel);
        int level = GetSkillLevel(skill);
        if (level >= GetExpCurve(hero).MaxLevel) return false;

        EMSkillType type = skill == role.ProactiveSkill ? EMSkillType.ActiveSkill : EMSkillType.PassiveSkill;
        int price = Config.GetHeroSkillLevelUpCost(role.Rating, (int)type, level);
        if (price >= GetAmount(CURRENCY_TYPE_MONEY) / SkillBudgetDivisor) return false;

        return TrySend(new SetHeroSkillUp { heroId = heroId, mSkillId = skill });

        int GetSkillLevel(int skill) => hero.skillList.Find(known => known.configId == skill)?.level ?? 1;
    }

    private void ImproveDraugs(int heroId)
    {
        const int slotCount = 4, coinsPerExp = 5, maxExpPerRequest = 1000;
        for (int slot = 0; slot < slotCount; slot++)
        {
            // The first slot belongs to the hero's own draug, which can't be replaced.
            if (slot > 0) ReplaceDraug(heroId, slot);

            bool hasDraug = slot == 0 || GetDraugStars(heroId, slot) > 0;
            if (!hasDraug) continue;

            int budget = GetAmount(CURRENCY_TYPE_MONEY) / 4;
            var request = new SetHeroDraugUp { heroId = heroId, gridId = slot };
            request.itemList.AddRange(
                PickExpItems(missingExp: maxExpPerRequest, affordableExp: budget / coinsPerExp, row => row.DraugExp));
            if (request.itemList.Count > 0) TrySend(request);
        }
    }

    /// <summary>
    /// Replaces the draug in a slot until it has three stars, or until the player can't pay for another replacement.
    /// </summary>
    private void ReplaceDraug(int heroId, int slot)
    {
        const int sufficientStars = 3;
        while (GetDraugStars(heroId, slot) < sufficientStars)
        {
            bool isOffered = TrySend(new SetHeroDraugRinse { heroId = heroId, gridId = slot });
            if (!isOffered) return;

            Draug offered = Save.OfferedDraug!.Draug;
            bool isBetter = GetStars(offered) > GetDraugStars(heroId, slot);
            if (isBetter) TrySend(new SetHeroDraugRinseSave { draugId = offered.draugId });
        }
    }

    private int GetDraugStars(int heroId, int slot)
    {
        Draug? draug = _game.FindHero(heroId)!.draugList.Find(draug => draug.grid == slot);
        return draug == null ? 0 : GetStars(draug);
    }

    private int GetStars(Draug draug) => Config.GetDraugConfigByID(draug.mDraugId)!.Star;

    private void ImproveSoldiers()
    {
        foreach (int id in FormationData.Create(Save.Teams[0]).soldierList.Where(id => id > 0))
            ImproveSoldier(Save.Soldiers.Find(soldier => soldier.warriorId == id)!);
    }

    /// <summary>
    /// Adds a star to a soldier. If that isn't possible yet, levels up the soldier by using up others of the same element, except
    /// for those that are in the team or needed for the next star.
    /// </summary>
    private void ImproveSoldier(Warrior soldier)
    {
        SoldierListConfig type = Config.GetSoldierConfigByID(soldier.mWarriorId)!;
        Warrior[] others =
            [.. Save.Soldiers.Where(other => GetElement(other) == type.Element && !_game.IsInTeam(other.warriorId))];

        int neededForStar = soldier.starLevel < type.TopStar
            ? Config.GetSoldierStarUpConfigBySoldierIDStar(type.SoldierID, soldier.starLevel + 1)!.SoldierConsume
            : 0;
        Warrior[] reserved = [.. others.Where(other => other.mWarriorId == soldier.mWarriorId).Take(neededForStar)];
        bool hasEnoughForStar = neededForStar > 0 && reserved.Length == neededForStar;
        if (hasEnoughForStar && IsUnlocked(ProgressionRules.SoldierStarsFunction))
        {
            bool hasNewStar = TryAddSoldierStar(soldier, reserved);
            if (hasNewStar) return;
        }

        var request = new SetWarriorLevelUp { warriorId = soldier.warriorId };
        request.warriorList.AddRange(others.Except(reserved));
        if (request.warriorList.Count > 0) TrySend(request);
    }

    private bool TryAddSoldierStar(Warrior soldier, Warrior[] consumedSoldiers)
    {
        var request = new SetWarriorStarUp { warriorId = soldier.warriorId };
        request.warriorList.AddRange(consumedSoldiers);
        return TrySend(request);
    }

    private int GetElement(Warrior soldier) => Config.GetSoldierConfigByID(soldier.mWarriorId)!.Element;

    /// <summary>
    /// Puts the heroes into the first team, each with the best soldier that's available. The next best heroes become helpers.
    /// </summary>
    private void UpdateTeam(int[] heroes)
    {
        FormationData team = FormationData.Create(ProtocolSerializer.Clone(Save.Teams[0]));

        // Empty all slots first, so that every soldier is available again.
        for (int slot = 0; slot < FormationData.SlotCount; slot++) team.UpdateHeroByIndex(slot, id: 0);

        for (int slot = 0; slot < heroes.Length; slot++)
        {
            // Find the soldier first. Adding the hero also adds the hero's previous soldier, which would then count as taken.
            Warrior? bestSoldier = FindBestSoldier(heroes[slot]);
            team.UpdateHeroByIndex(slot, heroes[slot]);
            team.UpdateSoldierByIndex(slot, bestSoldier?.warriorId ?? 0);
        }
        AddHelpers(team, heroes);

        bool isUnchanged = team.Team.formation == Save.Teams[0].formation;
        if (isUnchanged) return;

        var request = new SetTeam();
        request.team.Add(team.Team);
        TrySend(request);

        Warrior? FindBestSoldier(int heroId)
        {
            int element = GetRole(_game.FindHero(heroId)!).Element;
            return Save.Soldiers
                .Where(soldier => GetElement(soldier) == element && !team.soldierIsToTeam(soldier.warriorId))
                .MaxBy(GetSoldierValue);
        }

        int GetSoldierValue(Warrior soldier) =>
            (soldier.level + 5 * soldier.starLevel) * Config.GetSoldierConfigByID(soldier.mWarriorId)!.Rating;
    }

    private void AddHelpers(FormationData team, int[] teamHeroes)
    {
        int[] otherHeroes = [.. Save.Heroes.OrderByDescending(GetPower).Select(hero => hero.heroId).Except(teamHeroes)];
        for (int slot = 0; slot < FormationData.SlotCount; slot++)
        {
            bool isUnlocked = Save.User.level >= FormationData.HelperUnlockLevels[slot];
            team.UpdateHelpHeroByIndex(slot, isUnlocked ? otherHeroes.ElementAtOrDefault(slot) : 0);
        }
    }
}
