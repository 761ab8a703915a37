using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Levels up heroes' draugs, and draws new ones.</summary>
internal static class HeroDraugRules
{
    public const string DailyDrawsKey = "draugs";

    public static void Register(RuleBook rules)
    {
        rules.On<SetHeroDraugUp, SetHeroDraugUpReply>(LevelUpDraug);
        rules.On<SetHeroDraugRinse, SetHeroDraugRinseReply>(OfferRandomDraug);
        rules.On<SetHeroDraugRinseSave, SetHeroDraugRinseSaveReply>((game, request) =>
            new() { result = KeepOfferedDraug(game, request.draugId) });
    }

    /// <summary>
    /// Moves a hero's draugs to another hero, if the receiver's quality unlocks their slots. The receiver's slots keep their
    /// levels, and the player gets a refund for the levels of the giver's slots.
    /// </summary>
    public static void TransferDraugs(GameSession game, Hero giver, Hero receiver)
    {
        foreach (Draug draug in giver.draugList)
            RefundDraugExp(game, game.Config.DraugLevels.GetLevelStartExp(draug.level) + draug.exp);

        List<IntIntIntInt> slots = GetDraugSlots(game.Config, giver);
        List<Draug> transferredDraugs = giver.draugList.FindAll(draug => !HasFixedDraug(slots[draug.grid]));
        foreach (Draug draug in transferredDraugs)
        {
            giver.draugList.Remove(draug);
            // If the receiver's slot is still locked, the draug is lost.
            int requiredQuality = slots[draug.grid].m_Value;
            if (receiver.qualityLevel >= requiredQuality) PutDraugIntoSlot(receiver, draug);
        }

        // The giver keeps its own draugs, but not their levels.
        foreach (Draug ownDraug in giver.draugList)
        {
            ownDraug.level = 1;
            ownDraug.exp = 0;
        }
    }

    /// <summary>Replaces the draug in a slot. The new draug gets the level of the old one.</summary>
    private static void PutDraugIntoSlot(Hero hero, Draug draug)
    {
        Draug? oldDraug = hero.draugList.Find(other => other.grid == draug.grid);
        if (oldDraug != null) hero.draugList.Remove(oldDraug);

        draug.level = oldDraug?.level ?? 1;
        draug.exp = oldDraug?.exp ?? 0;
        hero.draugList.Add(draug);
    }

    /// <summary>
    /// Refunds the coins and essences that a draug's experience has cost. The player gets as few essences as possible.
    /// </summary>
    private static void RefundDraugExp(GameSession game, int exp)
    {
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_MONEY, game.Config.DraugLevels.GetExpPrice(0, exp));
        List<ItemListConfig> essences = game.Config.GetItemListByType((int)EMPanelPropItemType.DraugExpItem);
        foreach (ItemListConfig essence in essences.OrderByDescending(item => item.DraugExp))
        {
            game.GiveItem(essence.ItemID, exp / essence.DraugExp);
            exp %= essence.DraugExp;
        }
    }

    private static List<IntIntIntInt> GetDraugSlots(ConfigDataMgr config, Hero hero) =>
        CityUtil.GetIntIntIntInt(config.GetRoleListConfig4ID(hero.mHeroId)?.DraugID);

    /// <summary>Whether the slot always contains the hero's own draug.</summary>
    internal static bool HasFixedDraug(IntIntIntInt slot) => slot.m_Key2 != 0;

    private static SetHeroDraugUpReply LevelUpDraug(GameSession game, SetHeroDraugUp request)
    {
        Hero? hero = game.FindHero(request.heroId);
        if (hero == null) return new() { result = RESULT.FAIL_HERO_EMPTY };

        Draug? draug = GetOrCreateDraug(game, hero, request.gridId);
        if (draug == null) return new() { result = RESULT.FAIL_DRAUG_EMPTY };

        int maxLevel = HeroRules.GetExpCurve(game, hero).MaxLevel;
        if (draug.level >= maxLevel) return new() { result = RESULT.UP_FAIL_IVMAX };

        bool areConsumed = Leveling.TryConsumeItems(game, request.itemList, item => item.DraugExp, out int gain);
        if (!areConsumed) return new() { result = RESULT.PAY_FAIL_ITEM };

        // If the coins are missing, refusing the request returns the items.
        (int Level, int Exp)? progress =
            Leveling.PayForExp(game, game.Config.DraugLevels, draug.level, draug.exp, gain, maxLevel);
        if (progress == null) return new() { result = RESULT.PAY_FAIL_COST };

        (draug.level, draug.exp) = progress.Value;
        game.Report(PlayerEvent.DraugLeveledUp, hero.mHeroId, draug.level);
        return new()
        {
            result = RESULT.RESULT_SUCCESS,
            heroId = hero.heroId,
            gridId = request.gridId,
            draugLevel = draug.level,
            draugExp = draug.exp,
        };
    }

    private static SetHeroDraugRinseReply OfferRandomDraug(GameSession game, SetHeroDraugRinse request)
    {
        Hero? hero = game.FindHero(request.heroId);
        if (hero == null) return new() { result = RESULT.FAIL_HERO_EMPTY };

        IntIntIntInt? slot = GetDraugSlots(game.Config, hero).ElementAtOrDefault(request.gridId);
        if (slot == null || HasFixedDraug(slot)) return new() { result = RESULT.RESULT_FAIL_PARAM };

        bool needsQuality = slot.m_Key3 == HeroDraugData.UnlockedByQuality;
        int requiredQuality = slot.m_Value;
        if (needsQuality && hero.qualityLevel < requiredQuality) return new() { result = RESULT.FAIL_DRAUG_UNLOCK };

        int drawNumber = game.GetDailyCount(DailyDrawsKey) + 1;
        int cost = game.Config.GetDraugRinseCostByTimes(drawNumber);
        bool isPaid = game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_RINSE_POINTS, cost);
        if (!isPaid) return new() { result = RESULT.FAIL_RINSE_WHERE_NO_ENOUGH };

        Draug? current = hero.draugList.Find(other => other.grid == request.gridId);
        RoleDraugListConfig picked = PickRandomDraug(game, current);
        game.AddToDailyCount(DailyDrawsKey);
        game.Report(PlayerEvent.DraugRinsed);

        // The new draug has the current one's level. It only replaces the current one if the player decides to keep it.
        var draug = new Draug
        {
            draugId = game.NewId(),
            mDraugId = picked.DraugID,
            grid = request.gridId,
            level = current?.level ?? 1,
            exp = current?.exp ?? 0,
        };
        game.Save.OfferedDraug = new(hero.heroId, draug);
        return new() { result = RESULT.RESULT_SUCCESS, draug = draug, rinseNum = game.GetDailyCount(DailyDrawsKey) };
    }

    /// <summary>Picks a random draug. The chances for its number of stars depend on the stars of the current draug.</summary>
    private static RoleDraugListConfig PickRandomDraug(GameSession game, Draug? current)
    {
        RoleDraugListConfig? currentConfig = current == null ? null : game.Config.GetDraugConfigByID(current.mDraugId);
        int currentStars = currentConfig?.Star ?? 0;
        IReadOnlyCollection<RoleDraugRinseConfig> chances = game.Config.RoleDraugRinseConfigs.Value![currentStars]!.Values;
        int newStars = game.PickByWeight(chances, row => row.Weight)!.FutureStar;

        RoleDraugListConfig[] draugs =
            [.. game.Config.RoleDraugListConfigs.Value!.Values.Where(row => row.Star == newStars)];
        return game.PickByWeight(draugs, row => row.Weight)!;
    }

    private static RESULT KeepOfferedDraug(GameSession game, int draugId)
    {
        DraugOffer? offer = game.Save.OfferedDraug;
        if (offer == null || offer.Draug.draugId != draugId) return RESULT.FAIL_DRAUG_EMPTY;

        Hero? hero = game.FindHero(offer.HeroId);
        if (hero == null) return RESULT.FAIL_DRAUG_EMPTY;

        // The new draug may be weaker than the old one, so save the player's power first.
        game.UpdateTopPower();
        // Since the new draug was drawn, the old one may have been leveled up or moved to another hero, so look it up again.
        PutDraugIntoSlot(hero, offer.Draug);
        game.Save.OfferedDraug = null;
        return RESULT.RESULT_SUCCESS;
    }

    /// <summary>
    /// Returns the draug in a slot, or null if the slot is empty. The hero's own draug is created when it's first needed.
    /// </summary>
    private static Draug? GetOrCreateDraug(GameSession game, Hero hero, int grid)
    {
        Draug? draug = hero.draugList.Find(other => other.grid == grid);
        if (draug != null) return draug;

        IntIntIntInt? slot = GetDraugSlots(game.Config, hero).ElementAtOrDefault(grid);
        if (slot == null || !HasFixedDraug(slot)) return null;

        int ownDraug = slot.m_Key2;
        draug = new Draug { draugId = game.NewId(), mDraugId = ownDraug, grid = grid, level = 1 };
        hero.draugList.Add(draug);
        return draug;
    }
}
