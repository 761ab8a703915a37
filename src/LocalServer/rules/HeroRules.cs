using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>
/// Improves heroes and gives the player new ones. Changed heroes aren't added to the reply, because the client updates them
/// itself if the request succeeds.
/// </summary>
internal static class HeroRules
{
    public static void Register(RuleBook rules)
    {
        rules.OnNewPlayer("heroes", GiveFirstHeroes, step: 2);
        rules.OnSimulateProgress(SimulateHeroProgress);
        rules.On<GetHeroList, GetHeroListReply>((game, _) =>
        {
            var reply = new GetHeroListReply { result = RESULT.RESULT_SUCCESS };
            reply.hero.AddRange(game.Save.Heroes);
            return reply;
        });
        rules.On<SetHeroLevelUp, SetHeroLevelUpReply>(LevelUpHero);
        rules.On<SetHeroQualityUp, SetHeroQualityUpReply>((game, request) =>
            new() { result = PromoteHero(game, request.heroId, buyMissingItems: false) });
        rules.On<SetHeroAutoQualityUp, SetHeroAutoQualityUpReply>((game, request) =>
            new() { result = PromoteHero(game, request.heroId, buyMissingItems: true), heroId = request.heroId });
        rules.On<SetHeroStarUp, SetHeroStarUpReply>(AddStarToHero);
        rules.On<SetHeroMerge, SetHeroMergeReply>(ComposeHero);
        rules.On<SetHeroFragment, SetHeroFragmentReply>((game, request) => new() { result = ExchangeFragments(game, request) });
        rules.On<Client.SetHeroExtend, SetHeroExtendReply>(InheritHeroProgress);
    }

    /// <summary>
    /// Gives new players three heroes of the lowest rating, each with a soldier, as their first team. They also get enough
    /// fragments for the other heroes of that rating.
    /// </summary>
    private static void GiveFirstHeroes(GameSession game)
    {
        const int teamSize = 3;
        RoleListConfig[] roles =
        [
            .. game.Config.RoleListConfigs.Value!.Values.Where(
                role => role is { Type: ProgressionRules.CollectableHero, Rating: 1 }),
        ];
        foreach (RoleListConfig role in roles.Take(teamSize)) game.GiveHero(role.RoleID);
        foreach (RoleListConfig role in roles.Skip(teamSize))
            game.GiveItem(role.FragmentID, ProgressionRules.GetFragmentsToCompose(game.Config, role));

        FillFirstTeam(game);
    }

    /// <summary>Puts the player's heroes into the first team, each with a soldier of the same element.</summary>
    private static void FillFirstTeam(GameSession game)
    {
        FormationData team = FormationData.Create(game.Save.Teams[0]);
        for (int slot = 0; slot < game.Save.Heroes.Count; slot++)
        {
            Hero hero = game.Save.Heroes[slot];
            team.UpdateHeroByIndex(slot, hero.heroId);

            int element = game.Config.GetRoleListConfig4ID(hero.mHeroId)!.Element;
            Warrior? soldier = game.Save.Soldiers.Find(
                owned => game.Config.GetSoldierConfigByID(owned.mWarriorId)?.Element == element);
            if (soldier != null) team.UpdateSoldierByIndex(slot, soldier.warriorId);
        }
        game.Save.Teams[0] = team.Team;
    }

    /// <summary>
    /// Gives the player all heroes that are typical after the given number of days. The first ones are the strongest and form the
    /// first team.
    /// </summary>
    private static void SimulateHeroProgress(GameSession game, int days)
    {
        const double highestFavor = 1.2;
        const double favorStep = 0.05;
        int maxRating = TypicalProgress.GetMaxRating(days);
        RoleListConfig[] roles =
        [
            .. game.Config.RoleListConfigs.Value!.Values.Where(
                role => role.Type == ProgressionRules.CollectableHero && role.Rating <= maxRating),
        ];
        FormationData team = FormationData.Create(game.Save.Teams[0]);
        for (int i = 0; i < roles.Length; i++)
        {
            // Each hero has been trained a little less than the one before.
            double favor = Math.Max(highestFavor - favorStep * i, favorStep);
            Hero hero = GiveTypicalHero(game, roles[i], days, favor);
            if (i < team.heroList.Count) team.UpdateHeroByIndex(i, hero.heroId);
        }
        game.Save.Teams[0] = team.Team;
    }

    /// <summary>
    /// Gives the player a hero with the progress that's typical after the given number of days. If the player already has the
    /// hero, it's replaced.
    /// </summary>
    private static Hero GiveTypicalHero(GameSession game, RoleListConfig role, int days, double favor)
    {
        Hero? oldHero = game.Save.Heroes.Find(hero => hero.mHeroId == role.RoleID);
        if (oldHero != null) game.Save.Heroes.Remove(oldHero);

        int heroId = oldHero?.heroId ?? game.NewId();
        Hero newHero = TypicalProgress.CreateTypicalHero(game.Config, heroId, role, days, favor);
        foreach (Draug draug in newHero.draugList) draug.draugId = game.NewId();
        game.Save.Heroes.Add(newHero);
        return newHero;
    }

    private static SetHeroLevelUpReply LevelUpHero(GameSession game, SetHeroLevelUp request)
    {
        Hero? hero = game.FindHero(request.heroId);
        if (hero == null) return new() { result = RESULT.FAIL_HERO_EMPTY };

        ExpCurve levels = GetExpCurve(game, hero);
        if (hero.level >= levels.MaxLevel) return new() { result = RESULT.UP_FAIL_IVMAX };

        bool areConsumed = Leveling.TryConsumeItems(game, request.itemList, item => item.HeroExp, out int gain);
        if (!areConsumed) return new() { result = RESULT.PAY_FAIL_ITEM };

        // If the coins are missing, refusing the request returns the items.
        (int Level, int Exp)? progress = Leveling.PayForExp(game, levels, hero.level, hero.exp, gain);
        if (progress == null) return new() { result = RESULT.PAY_FAIL_COST };

        int oldLevel = hero.level;
        (hero.level, hero.exp) = progress.Value;
        if (hero.level > oldLevel) game.Report(PlayerEvent.HeroLeveledUp, hero.mHeroId, hero.level - oldLevel);
        return new() { result = RESULT.RESULT_SUCCESS, heroId = hero.heroId, level = hero.level };
    }

    private static RESULT PromoteHero(GameSession game, int heroId, bool buyMissingItems)
    {
        Hero? hero = game.FindHero(heroId);
        if (hero == null) return RESULT.FAIL_HERO_EMPTY;
        if (hero.level < GetExpCurve(game, hero).MaxLevel) return RESULT.FAIL_HERO_NOT_UPMAX;
        if (hero.qualityLevel >= game.Config.GetTopQualityByRoleId(hero.mHeroId)) return RESULT.UP_FAIL_IVMAX;

        List<int> missingItems = HeroEquipmentRules.GetMissingEquipment(game.Config, hero);
        if (missingItems.Count > 0)
        {
            if (!buyMissingItems) return RESULT.FAIL_EQUIP_NO_ENOUGH;

            RESULT payment = PayForMissingEquipment(game, missingItems);
            if (payment != RESULT.RESULT_SUCCESS) return payment;

            // The hero puts these items on before they're used up, so missions count them, too.
            foreach (int item in missingItems) game.Report(PlayerEvent.Equipped, item);
        }

        SetQuality(hero, hero.qualityLevel + 1);
        game.Report(PlayerEvent.HeroPromoted, hero.mHeroId, hero.qualityLevel);
        return RESULT.RESULT_SUCCESS;
    }

    /// <summary>
    /// Pays the ingredients and coins for equipment that a promotion uses up immediately. If only the coins are missing, refusing
    /// the request returns the ingredients.
    /// </summary>
    private static RESULT PayForMissingEquipment(GameSession game, List<int> items)
    {
        List<IntInt> ingredients = QuickCompose.GetCraftingCost(game.Config, game.GetItemCount, items, out int coins);
        bool areIngredientsPaid = game.Pay(ingredients);
        if (!areIngredientsPaid) return RESULT.FAIL_EQUIP_NO_ENOUGH;

        bool areCoinsPaid = game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_MONEY, coins);
        return areCoinsPaid ? RESULT.RESULT_SUCCESS : RESULT.PAY_FAIL_COST;
    }

    private static SetHeroStarUpReply AddStarToHero(GameSession game, SetHeroStarUp request)
    {
        Hero? hero = game.FindHero(request.heroId);
        if (hero == null) return new() { result = RESULT.FAIL_HERO_EMPTY };

        RoleListConfig role = game.Config.GetRoleListConfig4ID(hero.mHeroId)!;
        if (hero.starLevel >= role.TopStar) return new() { result = RESULT.UP_FAIL_IVMAX };

        RoleStarUpConfig current = game.Config.GetRoleStarUpConfigByRoleIDStar(role.RoleID, hero.starLevel)!;
        RoleStarUpConfig next = game.Config.GetRoleStarUpConfigByRoleIDStar(role.RoleID, hero.starLevel + 1)!;
        bool areFragmentsPaid = game.RemoveItem(role.FragmentID, next.TotalFragment - current.TotalFragment);
        if (!areFragmentsPaid) return new() { result = RESULT.FAIL_FRAGMENT_NO_ENOUGH };

        // If the coins are missing, refusing the request returns the fragments.
        int coins = CityUtil.GetFirstIntInt(next.ConsumeList).m_Value;
        bool areCoinsPaid = game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_MONEY, coins);
        if (!areCoinsPaid) return new() { result = RESULT.PAY_FAIL_COST };

        hero.starLevel++;
        game.Report(PlayerEvent.HeroStarAdded, hero.mHeroId, hero.starLevel);
        return new() { result = RESULT.RESULT_SUCCESS, heroId = hero.heroId, starLevel = hero.starLevel };
    }

    /// <summary>Turns fragments into a new hero.</summary>
    private static SetHeroMergeReply ComposeHero(GameSession game, SetHeroMerge request)
    {
        RoleListConfig? role = game.Config.GetRoleListConfig4ID(request.mHeroId);
        if (role == null || role.Type != ProgressionRules.CollectableHero) return new() { result = RESULT.RESULT_FAIL_PARAM };
        if (game.HasHero(role.RoleID)) return new() { result = RESULT.FAIL_HERO_EXIST };

        int price = ProgressionRules.GetFragmentsToCompose(game.Config, role);
        bool isPaid = game.RemoveItem(role.FragmentID, price);
        if (!isPaid) return new() { result = RESULT.FAIL_FRAGMENT_NO_ENOUGH };

        return new() { result = RESULT.RESULT_SUCCESS, hero = game.GiveHero(role.RoleID) };
    }

    /// <summary>Exchanges universal fragments for those of a hero that the player has.</summary>
    private static RESULT ExchangeFragments(GameSession game, SetHeroFragment request)
    {
        if (!game.HasHero(request.mHeroId) || request.exchangeNum < 1) return RESULT.RESULT_FAIL_PARAM;

        RoleListConfig role = game.Config.GetRoleListConfig4ID(request.mHeroId)!;
        int pricePerFragment = role.MagnaFragment;
        long price = (long)request.exchangeNum * pricePerFragment;
        if (price > game.GetItemCount(ProgressionRules.UniversalFragment)) return RESULT.FAIL_FRAGMENT_NO_ENOUGH;

        game.RemoveItem(ProgressionRules.UniversalFragment, (int)price);
        game.GiveItem(role.FragmentID, request.exchangeNum);
        return RESULT.RESULT_SUCCESS;
    }

    /// <summary>
    /// Transfers a hero's quality, level and draugs to another hero, and resets the hero that gives them away. The equipment of
    /// both heroes returns to the bag. This costs inheritance cards, or diamonds if the player doesn't have enough cards.
    /// </summary>
    private static SetHeroExtendReply InheritHeroProgress(GameSession game, Client.SetHeroExtend request)
    {
        Hero? giver = game.FindHero(request.heroId1);
        Hero? receiver = game.FindHero(request.heroId2);
        if (giver == null || receiver == null || giver == receiver) return new() { result = RESULT.FAIL_HERO_EMPTY };

        int maxReceiverQuality = game.Config.GetCoefficient("InheritQualityTop1");
        if (receiver.qualityLevel > maxReceiverQuality) return new() { result = RESULT.FAIL_HERO_TO_EXTEND_QUALITY };
        if (giver.qualityLevel <= receiver.qualityLevel) return new() { result = RESULT.FAIL_HERO_EXTEND_QUALITY };

        bool isPaid = PayForInheritance(game);
        if (!isPaid) return new() { result = RESULT.PAY_FAIL_COST };

        // Save the player's power before the giver becomes weaker.
        game.UpdateTopPower();
        foreach (Equip equip in giver.equipList.Concat(receiver.equipList)) game.GiveItem(equip.configId, 1);
        InheritQualityAndLevel(game, giver, receiver);
        HeroDraugRules.TransferDraugs(game, giver, receiver);
        SetQuality(giver, quality: 0);
        return new() { result = RESULT.RESULT_SUCCESS, hero1 = giver, hero2 = receiver };
    }

    private static bool PayForInheritance(GameSession game)
    {
        int cards = game.Config.GetCoefficient("InheritingItemConsume");
        bool isPaidWithCards = game.RemoveItem(ProgressionRules.InheritanceCard, cards);
        if (isPaidWithCards) return true;

        int diamonds = game.Config.GetCoefficient("InheritConsume");
        return game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, diamonds);
    }

    private static void InheritQualityAndLevel(GameSession game, Hero giver, Hero receiver)
    {
        int maxQuality = game.Config.GetCoefficient("InheritQualityTop");
        SetQuality(receiver, Math.Min(giver.qualityLevel, maxQuality));

        // If the giver's quality is too high to be inherited, the receiver gets the highest inheritable quality and its maximum
        // level.
        int maxLevel = GetExpCurve(game, receiver).MaxLevel;
        receiver.level = giver.qualityLevel > maxQuality ? maxLevel : Math.Min(giver.level, maxLevel);
    }

    /// <summary>Returns the experience that a hero needs for each level of its current quality.</summary>
    internal static ExpCurve GetExpCurve(GameSession game, Hero hero)
    {
        RoleListConfig role = game.Config.GetRoleListConfig4ID(hero.mHeroId)!;
        return game.Config.GetHeroExpCurve(role.Rating, hero.qualityLevel);
    }

    /// <summary>Changes a hero's quality, which resets the level and the equipment.</summary>
    private static void SetQuality(Hero hero, int quality)
    {
        hero.qualityLevel = quality;
        hero.level = 1;
        hero.exp = 0;
        hero.equipList.Clear();
    }
}
