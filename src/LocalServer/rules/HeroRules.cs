using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>
/// Levels, qualities and stars of heroes, and ways to get new heroes. Changed heroes aren't added to the reply, because the
/// client updates them itself if the request succeeds.
/// </summary>
internal static class HeroRules
{
    public static void Register(RuleBook rules)
    {
        rules.OnNewPlayer("heroes", GiveFirstHeroes, step: 2);
        rules.OnSimulateProgress(SimulateProgress);
        rules.On<GetHeroList, GetHeroListReply>((game, _) =>
        {
            var reply = new GetHeroListReply { result = RESULT.RESULT_SUCCESS };
            reply.hero.AddRange(game.Save.Heroes);
            return reply;
        });
        rules.On<SetHeroLevelUp, SetHeroLevelUpReply>(LevelUp);
        rules.On<SetHeroQualityUp, SetHeroQualityUpReply>((game, request) =>
            new() { result = Promote(game, request.heroId, buyMissingItems: false) });
        rules.On<SetHeroAutoQualityUp, SetHeroAutoQualityUpReply>((game, request) =>
            new() { result = Promote(game, request.heroId, buyMissingItems: true), heroId = request.heroId });
        rules.On<SetHeroStarUp, SetHeroStarUpReply>(AddStar);
        rules.On<SetHeroMerge, SetHeroMergeReply>(Compose);
        rules.On<SetHeroFragment, SetHeroFragmentReply>((game, request) => new() { result = ExchangeFragments(game, request) });
        rules.On<Client.SetHeroExtend, SetHeroExtendReply>(Inherit);
    }

    /// <summary>
    /// Gives new players the heroes with the lowest rating: three for the first team, each with a soldier, and fragments of the
    /// others.
    /// </summary>
    private static void GiveFirstHeroes(GameSession game)
    {
        const int present = 3;
        RoleListConfig[] first =
        [
            .. game.Config.RoleListConfigs.Value!.Values.Where(
                role => role is { Type: ProgressionRules.CollectableHero, Rating: 1 }),
        ];
        foreach (RoleListConfig role in first.Take(present)) game.GiveHero(role.RoleID);
        foreach (RoleListConfig role in first.Skip(present))
            game.GiveItem(role.FragmentID, ProgressionRules.GetFragmentsToCompose(game.Config, role));

        FormationData team = FormationData.Create(game.Save.Teams[0]);
        for (int i = 0; i < game.Save.Heroes.Count; i++)
        {
            team.UpdateHeroByIndex(i, game.Save.Heroes[i].heroId);
            int element = game.Config.GetRoleListConfig4ID(game.Save.Heroes[i].mHeroId)!.Element;
            Warrior? soldier = game.Save.Soldiers.Find(
                held => game.Config.GetSoldierConfigByID(held.mWarriorId)?.Element == element);
            if (soldier != null) team.UpdateSoldierByIndex(i, soldier.warriorId);
        }
        game.Save.Teams[0] = team.Team;
    }

    /// <summary>
    /// Gives the player all heroes that are typical at that time. The first ones are the strongest and form the first team.
    /// </summary>
    private static void SimulateProgress(GameSession game, int days)
    {
        const double most = 1.2, less = 0.05;
        RoleListConfig[] known =
        [
            .. game.Config.RoleListConfigs.Value!.Values.Where(
                role => role.Type == ProgressionRules.CollectableHero && role.Rating <= TypicalProgress.MaxRating(days)),
        ];
        FormationData team = FormationData.Create(game.Save.Teams[0]);
        for (int i = 0; i < known.Length; i++)
        {
            Hero? held = game.Save.Heroes.Find(hero => hero.mHeroId == known[i].RoleID);
            if (held != null) game.Save.Heroes.Remove(held);
            Hero hero = TypicalProgress.CreateHero(
                game.Config, held?.heroId ?? game.NewId(), known[i], days, Math.Max(most - less * i, less));
            foreach (Draug draug in hero.draugList) draug.draugId = game.NewId();
            game.Save.Heroes.Add(hero);
            if (i < team.heroList.Count) team.UpdateHeroByIndex(i, hero.heroId);
        }
        game.Save.Teams[0] = team.Team;
    }

    private static SetHeroLevelUpReply LevelUp(GameSession game, SetHeroLevelUp request)
    {
        if (game.FindHero(request.heroId) is not { } hero) return new() { result = RESULT.FAIL_HERO_EMPTY };
        ExpCurve levels = GetExpCurve(game, hero);
        if (hero.level >= levels.MaxLevel) return new() { result = RESULT.UP_FAIL_IVMAX };
        if (!Leveling.TryConsumeItems(game, request.itemList, item => item.HeroExp, out int gain))
            return new() { result = RESULT.PAY_FAIL_ITEM };

        if (Leveling.PayForExp(game, levels, hero.level, hero.exp, gain) is not { } grown)
            return new() { result = RESULT.PAY_FAIL_COST };
        int before = hero.level;
        (hero.level, hero.exp) = grown;
        if (hero.level > before) game.Report(PlayerEvent.HeroLeveledUp, hero.mHeroId, hero.level - before);
        return new() { result = RESULT.RESULT_SUCCESS, heroId = hero.heroId, level = hero.level };
    }

    private static RESULT Promote(GameSession game, int heroId, bool buyMissingItems)
    {
        if (game.FindHero(heroId) is not { } hero) return RESULT.FAIL_HERO_EMPTY;
        if (hero.level < GetExpCurve(game, hero).MaxLevel) return RESULT.FAIL_HERO_NOT_UPMAX;
        if (hero.qualityLevel >= game.Config.GetTopQualityByRoleId(hero.mHeroId)) return RESULT.UP_FAIL_IVMAX;
        List<int> missing = HeroEquipmentRules.GetMissingItems(game.Config, hero);
        if (missing.Count > 0)
        {
            if (!buyMissingItems) return RESULT.FAIL_EQUIP_NO_ENOUGH;
            List<IntInt> items = QuickCompose.GetCost(game.Config, game.ItemCount, missing, out int coins);
            if (!game.Pay(items)) return RESULT.FAIL_EQUIP_NO_ENOUGH;
            if (!game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_MONEY, coins)) return RESULT.PAY_FAIL_COST;
        }
        SetQuality(hero, hero.qualityLevel + 1);
        game.Report(PlayerEvent.HeroPromoted, hero.mHeroId, hero.qualityLevel);
        return RESULT.RESULT_SUCCESS;
    }

    private static SetHeroStarUpReply AddStar(GameSession game, SetHeroStarUp request)
    {
        if (game.FindHero(request.heroId) is not { } hero) return new() { result = RESULT.FAIL_HERO_EMPTY };
        RoleListConfig role = game.Config.GetRoleListConfig4ID(hero.mHeroId)!;
        if (hero.starLevel >= role.TopStar) return new() { result = RESULT.UP_FAIL_IVMAX };
        RoleStarUpConfig now = game.Config.GetRoleStarUpConfigByRoleIDStar(role.RoleID, hero.starLevel)!;
        RoleStarUpConfig next = game.Config.GetRoleStarUpConfigByRoleIDStar(role.RoleID, hero.starLevel + 1)!;
        if (!game.RemoveItem(role.FragmentID, next.TotalFragment - now.TotalFragment))
            return new() { result = RESULT.FAIL_FRAGMENT_NO_ENOUGH };
        if (!game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_MONEY, CityUtil.GetFirstIntInt(next.ConsumeList).m_Value))
            return new() { result = RESULT.PAY_FAIL_COST };
        hero.starLevel++;
        game.Report(PlayerEvent.HeroStarAdded, hero.mHeroId, hero.starLevel);
        return new() { result = RESULT.RESULT_SUCCESS, heroId = hero.heroId, starLevel = hero.starLevel };
    }

    private static SetHeroMergeReply Compose(GameSession game, SetHeroMerge request)
    {
        if (game.Config.GetRoleListConfig4ID(request.mHeroId) is not { Type: ProgressionRules.CollectableHero } role)
            return new() { result = RESULT.RESULT_FAIL_PARAM };
        if (game.HasHero(role.RoleID)) return new() { result = RESULT.FAIL_HERO_EXIST };
        if (!game.RemoveItem(role.FragmentID, ProgressionRules.GetFragmentsToCompose(game.Config, role)))
            return new() { result = RESULT.FAIL_FRAGMENT_NO_ENOUGH };
        return new() { result = RESULT.RESULT_SUCCESS, hero = game.GiveHero(role.RoleID) };
    }

    private static RESULT ExchangeFragments(GameSession game, SetHeroFragment request)
    {
        if (game.Save.Heroes.Find(held => held.mHeroId == request.mHeroId) is null || request.exchangeNum < 1)
            return RESULT.RESULT_FAIL_PARAM;
        RoleListConfig role = game.Config.GetRoleListConfig4ID(request.mHeroId)!;
        long price = (long)request.exchangeNum * role.MagnaFragment;
        if (price > game.ItemCount(ProgressionRules.UniversalFragment)) return RESULT.FAIL_FRAGMENT_NO_ENOUGH;
        game.RemoveItem(ProgressionRules.UniversalFragment, (int)price);
        game.GiveItem(role.FragmentID, request.exchangeNum);
        return RESULT.RESULT_SUCCESS;
    }

    /// <summary>
    /// Transfers a hero's quality, level and draugs to another hero, and resets the first one. The equipment of both returns to
    /// the bag. This costs an inheritance card, or diamonds if the player has none.
    /// </summary>
    private static SetHeroExtendReply Inherit(GameSession game, Client.SetHeroExtend request)
    {
        if (game.FindHero(request.heroId1) is not { } giver || game.FindHero(request.heroId2) is not { } receiver
            || giver == receiver)
            return new() { result = RESULT.FAIL_HERO_EMPTY };
        if (receiver.qualityLevel > game.Config.GetCoefficient("InheritQualityTop1"))
            return new() { result = RESULT.FAIL_HERO_TO_EXTEND_QUALITY };
        if (giver.qualityLevel <= receiver.qualityLevel) return new() { result = RESULT.FAIL_HERO_EXTEND_QUALITY };
        if (!game.RemoveItem(ProgressionRules.InheritanceCard, game.Config.GetCoefficient("InheritingItemConsume")) &&
            !game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, game.Config.GetCoefficient("InheritConsume")))
            return new() { result = RESULT.PAY_FAIL_COST };

        game.UpdateTopPower();
        foreach (Equip worn in giver.equipList.Concat(receiver.equipList)) game.GiveItem(worn.configId, 1);
        int quality = Math.Min(giver.qualityLevel, game.Config.GetCoefficient("InheritQualityTop"));
        int level = giver.level;
        bool isWhole = quality == giver.qualityLevel;
        SetQuality(receiver, quality);
        receiver.level = isWhole ? Math.Min(level, GetExpCurve(game, receiver).MaxLevel) : GetExpCurve(game, receiver).MaxLevel;
        HeroDraugRules.TransferDraugs(game, giver, receiver);
        SetQuality(giver, quality: 0);
        return new() { result = RESULT.RESULT_SUCCESS, hero1 = giver, hero2 = receiver };
    }

    internal static ExpCurve GetExpCurve(GameSession game, Hero hero) =>
        game.Config.GetHeroLevels(game.Config.GetRoleListConfig4ID(hero.mHeroId)!.Rating, hero.qualityLevel);

    private static void SetQuality(Hero hero, int quality)
    {
        hero.qualityLevel = quality;
        hero.level = 1;
        hero.exp = 0;
        hero.equipList.Clear();
    }
}
