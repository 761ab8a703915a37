using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Draugs of heroes: leveling them up and drawing new ones.</summary>
internal static class HeroDraugRules
{
    public const string DailyDrawsKey = "draugs";

    public static void Register(RuleBook rules)
    {
        rules.On<SetHeroDraugUp, SetHeroDraugUpReply>(LevelUp);
        rules.On<SetHeroDraugRinse, SetHeroDraugRinseReply>(Draw);
        rules.On<SetHeroDraugRinseSave, SetHeroDraugRinseSaveReply>((game, request) =>
            new() { result = KeepDrawn(game, request.draugId) });
    }

    /// <summary>
    /// Moves a hero's draugs to another hero, if the receiver's quality unlocks their slots. The receiver's slots keep their
    /// levels, and the player gets a refund for the giver's.
    /// </summary>
    public static void TransferDraugs(GameSession game, Hero giver, Hero receiver)
    {
        foreach (Draug draug in giver.draugList) Refund(game, game.Config.DraugLevels.GetStartExp(draug.level) + draug.exp);
        List<IntIntIntInt> slots = GetSlots(game.Config, giver);
        foreach (Draug draug in giver.draugList.FindAll(draug => !HasOwnDraug(slots[draug.grid])))
        {
            giver.draugList.Remove(draug);
            if (slots[draug.grid].m_Value > receiver.qualityLevel) continue;
            Draug? old = receiver.draugList.Find(held => held.grid == draug.grid);
            if (old != null) receiver.draugList.Remove(old);
            (draug.level, draug.exp) = (old?.level ?? 1, old?.exp ?? 0);
            receiver.draugList.Add(draug);
        }
        foreach (Draug own in giver.draugList) (own.level, own.exp) = (1, 0);
    }

    /// <summary>Refunds the coins and essences for some experience, with as few essences as possible.</summary>
    private static void Refund(GameSession game, int exp)
    {
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_MONEY, game.Config.DraugLevels.GetPrice(0, exp));
        List<ItemListConfig> essences = game.Config.GetItemListByType((int)EMPanelPropItemType.DraugExpItem);
        foreach (ItemListConfig essence in essences.OrderByDescending(item => item.DraugExp))
        {
            game.GiveItem(essence.ItemID, exp / essence.DraugExp);
            exp %= essence.DraugExp;
        }
    }

    private static List<IntIntIntInt> GetSlots(ConfigDataMgr config, Hero hero) =>
        CityUtil.GetIntIntIntInt(config.GetRoleListConfig4ID(hero.mHeroId)?.DraugID);

    /// <summary>Whether the slot always contains the hero's own draug.</summary>
    private static bool HasOwnDraug(IntIntIntInt slot) => slot.m_Key2 != 0;

    private static SetHeroDraugUpReply LevelUp(GameSession game, SetHeroDraugUp request)
    {
        if (game.FindHero(request.heroId) is not { } hero) return new() { result = RESULT.FAIL_HERO_EMPTY };
        if (GetDraug(game, hero, request.gridId) is not { } draug) return new() { result = RESULT.FAIL_DRAUG_EMPTY };
        int top = HeroRules.GetExpCurve(game, hero).MaxLevel;
        if (draug.level >= top) return new() { result = RESULT.UP_FAIL_IVMAX };
        if (!Leveling.TryConsumeItems(game, request.itemList, item => item.DraugExp, out int gain))
            return new() { result = RESULT.PAY_FAIL_ITEM };

        if (Leveling.PayForExp(game, game.Config.DraugLevels, draug.level, draug.exp, gain, top) is not { } grown)
            return new() { result = RESULT.PAY_FAIL_COST };
        (draug.level, draug.exp) = grown;
        game.Report(PlayerEvent.DraugLeveledUp, hero.mHeroId, draug.level);
        return new()
        {
            result = RESULT.RESULT_SUCCESS, heroId = hero.heroId, gridId = request.gridId,
            draugLevel = draug.level, draugExp = draug.exp,
        };
    }

    private static SetHeroDraugRinseReply Draw(GameSession game, SetHeroDraugRinse request)
    {
        if (game.FindHero(request.heroId) is not { } hero) return new() { result = RESULT.FAIL_HERO_EMPTY };
        if (GetSlots(game.Config, hero).ElementAtOrDefault(request.gridId) is not { } slot || HasOwnDraug(slot))
            return new() { result = RESULT.RESULT_FAIL_PARAM };
        if (slot.m_Key3 == HeroDraugData.UnlockedByQuality && hero.qualityLevel < slot.m_Value)
            return new() { result = RESULT.FAIL_DRAUG_UNLOCK };
        int cost = game.Config.GetDraugRinseCostByTimes(game.GetDailyCount(DailyDrawsKey) + 1);
        if (!game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_RINSE_POINTS, cost))
            return new() { result = RESULT.FAIL_RINSE_WHERE_NO_ENOUGH };

        Draug? held = GetDraug(game, hero, request.gridId);
        int star = held == null ? 0 : game.Config.GetDraugConfigByID(held.mDraugId)?.Star ?? 0;
        int newStar = game.PickByWeight(game.Config.RoleDraugRinseConfigs.Value![star]!.Values, row => row.Weight)!.FutureStar;
        RoleDraugListConfig drawn = game.PickByWeight(
            [.. game.Config.RoleDraugListConfigs.Value!.Values.Where(row => row.Star == newStar)], row => row.Weight)!;

        game.AddToDailyCount(DailyDrawsKey);
        game.Report(PlayerEvent.DraugRinsed);
        var draug = new Draug
        {
            draugId = game.NewId(), mDraugId = drawn.DraugID, grid = request.gridId,
            level = held?.level ?? 1, exp = held?.exp ?? 0,
        };
        game.Save.OfferedDraug = new(hero.heroId, draug);
        return new() { result = RESULT.RESULT_SUCCESS, draug = draug, rinseNum = game.GetDailyCount(DailyDrawsKey) };
    }

    private static RESULT KeepDrawn(GameSession game, int draugId)
    {
        if (game.Save.OfferedDraug is not { } offer || offer.Draug.draugId != draugId
            || game.FindHero(offer.HeroId) is not { } hero)
            return RESULT.FAIL_DRAUG_EMPTY;
        game.UpdateTopPower();
        // The old draug may have been leveled up or moved to another hero since the new one was drawn.
        Draug? old = GetDraug(game, hero, offer.Draug.grid);
        (offer.Draug.level, offer.Draug.exp) = (old?.level ?? 1, old?.exp ?? 0);
        if (old != null) hero.draugList.Remove(old);
        hero.draugList.Add(offer.Draug);
        game.Save.OfferedDraug = null;
        return RESULT.RESULT_SUCCESS;
    }

    /// <summary>
    /// Returns the draug in a slot, or null if it's empty. The hero's own draug is created when it's first needed.
    /// </summary>
    private static Draug? GetDraug(GameSession game, Hero hero, int grid)
    {
        Draug? draug = hero.draugList.Find(held => held.grid == grid);
        if (draug is null && GetSlots(game.Config, hero).ElementAtOrDefault(grid) is { } slot && HasOwnDraug(slot))
            hero.draugList.Add(draug = new Draug { draugId = game.NewId(), mDraugId = slot.m_Key2, grid = grid, level = 1 });
        return draug;
    }
}
