using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Crafts equipment and puts it on heroes.</summary>
internal static class HeroEquipmentRules
{
    /// <summary>Maximum number of copies that can be crafted at once.</summary>
    private const int MaxCraftCount = 99;

    public static void Register(RuleBook rules)
    {
        rules.On<SetHeroEquip, SetHeroEquipReply>((game, request) => new() { result = EquipItem(game, request) });
        rules.On<SetHeroEquipMerge, SetHeroEquipMergeReply>((game, request) => new() { result = CraftEquipment(game, request) });
    }

    /// <summary>Returns the equipment that a hero still needs for the next promotion.</summary>
    public static List<int> GetMissingEquipment(ConfigDataMgr config, Hero hero)
    {
        return [.. GetRequiredEquipment(config, hero).Where(IsMissing)];

        // Equipment slots are numbered from 1.
        bool IsMissing(int item, int index) => !hero.equipList.Exists(equip => equip.orderId == index + 1);
    }

    private static List<int> GetRequiredEquipment(ConfigDataMgr config, Hero hero) =>
        CityUtil.GetInt(config.GetRoleQualityUpConfigByRoleIDQuality(hero.mHeroId, hero.qualityLevel)?.EquipList);

    private static RESULT EquipItem(GameSession game, SetHeroEquip request)
    {
        Hero? hero = game.FindHero(request.heroId);
        if (hero == null) return RESULT.FAIL_HERO_EMPTY;
        if (hero.equipList.Exists(equip => equip.orderId == request.gridId)) return RESULT.FAIL_EQUIPPING;

        int itemId = game.Save.Items.Find(item => item.instanceId == request.itemId)?.configId ?? 0;
        // Equipment slots are numbered from 1.
        int requiredId = GetRequiredEquipment(game.Config, hero).ElementAtOrDefault(request.gridId - 1);
        if (itemId == 0 || itemId != requiredId) return RESULT.FAIL_EQUIP_CONFIG_DIFF;

        game.RemoveItem(itemId, 1);
        hero.equipList.Add(new Equip { orderId = request.gridId, configId = itemId });
        game.Report(PlayerEvent.Equipped, itemId);
        return RESULT.RESULT_SUCCESS;
    }

    /// <summary>
    /// Crafts equipment. The request only lists the ingredients, so the number of copies is derived from them. Ingredients that
    /// the player doesn't have are replaced by what they are crafted from.
    /// </summary>
    private static RESULT CraftEquipment(GameSession game, SetHeroEquipMerge request)
    {
        if (game.Config.GetEquipmentComposeConfigByID(request.mItemId) is null) return RESULT.RESULT_FAIL_PARAM;

        HashSet<(int, int)> offered = CombineItemCounts(request.itemList.Select(item => (item.configId, item.count)));
        // Try each number of copies until the ingredients match.
        for (int count = 1; count <= MaxCraftCount; count++)
        {
            List<IntInt> ingredients =
                QuickCompose.GetIngredients(game.Config, game.GetItemCount, request.mItemId, count, out int coins);
            HashSet<(int, int)> required = CombineItemCounts(ingredients.Select(item => (item.m_Key, item.m_Value)));
            if (!offered.SetEquals(required)) continue;

            bool areIngredientsPaid = game.Pay(ingredients);
            if (!areIngredientsPaid) return RESULT.FAIL_COMPOUND_ITEM_NO_ENOUGH;

            // If the coins are missing, refusing the request returns the ingredients.
            bool areCoinsPaid = game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_MONEY, coins);
            if (!areCoinsPaid) return RESULT.PAY_FAIL_COST;

            game.GiveItem(request.mItemId, count);
            return RESULT.RESULT_SUCCESS;
        }
        return RESULT.RESULT_FAIL_PARAM;
    }

    /// <summary>Adds up the counts of each item, so that two lists of items can be compared.</summary>
    private static HashSet<(int Id, int Count)> CombineItemCounts(IEnumerable<(int Id, int Count)> items) =>
        [.. items.GroupBy(item => item.Id, (id, same) => (id, same.Sum(item => item.Count)))];
}
