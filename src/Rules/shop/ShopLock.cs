using Common;

namespace VelkGame;

/// <summary>Checks the requirements of the shop's offers.</summary>
public static class ShopLock
{
    /// <summary>Returns why an offer is locked, or RESULT_SUCCESS if it isn't.</summary>
    public static RESULT GetLockReason(ShopItemList offer, int vipLevel, int arenaGrade, Func<int, int> getBuildingLevel)
    {
        if (vipLevel < offer.vipLevel) return RESULT.VIP_FAIL_LEVEL_NO_ENOUGH;
        if (arenaGrade < offer.pvpLevel) return RESULT.SHOP_FAIL_BUYITEM_PVPLEVEL;

        IntInt building = CityUtil.GetFirstIntInt(offer.building);
        bool needsBuilding = building.m_Key != 0;
        if (needsBuilding && getBuildingLevel(building.m_Key) < building.m_Value) return RESULT.SHOP_FAIL_BUYITEM_BUILDING;

        return RESULT.RESULT_SUCCESS;
    }
}

public sealed partial class ConfigDataMgr
{
    /// <summary>Returns the name, icon and currency of a diamond pack that's sold for real money.</summary>
    public BuiltInPayConfig? GetBuiltinPayConfigByPlatformTypeID(int platform, int type, int id) =>
        BuiltInPayConfigs.Value?[platform]?.GetValueOrDefault(type)?.GetValueOrDefault(id);

    /// <summary>Returns the price for replacing the offers on a tab of the shop, or null if they can't be replaced.</summary>
    /// <param name="restockCount">Number of times that the player has already paid for new offers.</param>
    public IntInt? GetRestockPrice(EMShopTagType tab, int restockCount)
    {
        CommonTimeConsumeConfig? row = GetTimeConsumeConfigByTimes(restockCount + 1);
        string? price = tab switch
        {
            EMShopTagType.Arena => row?.ArenaShopRefresh,
            EMShopTagType.Alliance => row?.AllianceShopRefresh,
            EMShopTagType.VIP => row?.VipShopRefresh,
            _ => null,
        };
        return price == null ? null : CityUtil.GetFirstIntInt(price);
    }
}
