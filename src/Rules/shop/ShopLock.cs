using Common;

namespace VelkGame;

/// <summary>What an offer of the shop still asks of the player.</summary>
public static class ShopLock
{
    /// <summary>Returns why an offer is locked, or RESULT_SUCCESS if it isn't.</summary>
    public static RESULT GetLockReason(ShopItemList offer, int vipLevel, int arenaGrade, Func<int, int> buildingLevel)
    {
        IntInt building = CityUtil.GetFirstIntInt(offer.building);
        return vipLevel < offer.vipLevel ? RESULT.VIP_FAIL_LEVEL_NO_ENOUGH
            : arenaGrade < offer.pvpLevel ? RESULT.SHOP_FAIL_BUYITEM_PVPLEVEL
            : building.m_Key != 0 && buildingLevel(building.m_Key) < building.m_Value ? RESULT.SHOP_FAIL_BUYITEM_BUILDING
            : RESULT.RESULT_SUCCESS;
    }
}

public sealed partial class ConfigDataMgr
{
    /// <summary>How a pack for money looks.</summary>
    public BuiltInPayConfig? GetBuiltinPayConfigByPlatformTypeID(int platform, int type, int id) =>
        BuiltInPayConfigs.Value?[platform]?.GetValueOrDefault(type)?.GetValueOrDefault(id);

    /// <summary>What new goods cost after so many times; null in a tab that sells none.</summary>
    public IntInt? GetShopResetPrice(EMShopTagType tab, int resets)
    {
        CommonTimeConsumeConfig? row = GetTimeConsumeConfigByTimes(resets + 1);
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
