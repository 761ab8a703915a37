/*
 * Holds the replies for service configuration, VIP state and gifts, and push gifts. They are data
 * only, with the result in field 1, and reach the client through properties of ServerMessage at
 * 1301, 1600 to 1603 and 1901.
 */
namespace Server;

public sealed class GetServiceConfReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.Dynamic> dynamicList { get; } = [];
}

public sealed class SetVipInfoReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int vipLevel { get; set; }
    [Field(3, ZigZag)] public int vipExp { get; set; }
    [Field(4, ZigZag)] public int loginDay { get; set; }
    [Field(5)] public List<Common.VipGift> vipGift { get; } = [];
    [Field(6, ZigZag)] public int isLevelup { get; set; }
    /// <summary>
    /// Starts at -1 instead of the usual 0 for an int, so an unset value can be told from level 0.
    /// Unlike the other numbers in this class it has no ZigZag flag.
    /// </summary>
    [Field(7)] public int todayMinLevel { get; set; } = -1;
}

/// <summary>
/// Shares several properties with SetVipInfoReply, but the numbers part after field 3: isLevelup is
/// 4 here and 6 there, where 4 is loginDay.
/// </summary>
public sealed class SetVipExpReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int vipLevel { get; set; }
    [Field(3, ZigZag)] public int vipExp { get; set; }
    [Field(4, ZigZag)] public int isLevelup { get; set; }
    [Field(5)] public int todayMinLevel { get; set; } = -1;
}

public sealed class GetVipDailyGiftReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.ItemManager? itemList { get; set; }
    [Field(3)] public Common.CurrencyManager? currencyList { get; set; }
}

public sealed class GetVipLevelGiftReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.ItemManager? itemList { get; set; }
    [Field(3)] public Common.CurrencyManager? currencyList { get; set; }
}

public sealed class GetPushGiftReplay : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.PushGiftList> pushGiftList { get; } = [];
}
