/*
 * Describes the replies for shops, mail and rankings, which ServerMessage carries under numbers
 * from 801 to 832. The classes contain no logic; lists exist from construction and are filled in
 * place, while single objects stay null until set. Replies that fetch and reset the same thing are
 * separate types, so that the message property alone tells which request was answered. Similar
 * layouts are not always identical, so compare the field numbers before sharing code between them.
 */
namespace Server;

public sealed class GetShopInfoReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int shopId { get; set; }
    [Field(3)] public List<Common.ShopItemList> shopItemList { get; } = [];
    [Field(4, ZigZag)] public int refreshTime { get; set; }
    [Field(5, ZigZag)] public int vipLevel { get; set; }
    [Field(6, ZigZag)] public int refreshCount { get; set; }
}

public sealed class BuyItemReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Has the same type as itemManager below, but only that one matches the IReply member by name.
    /// Code working through the interface therefore does not see this object.
    /// </summary>
    [Field(2)] public Common.ItemManager? item { get; set; }
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
}

public sealed class ResetShopInfoReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int shopId { get; set; }
    [Field(3)] public List<Common.ShopItemList> shopItemList { get; } = [];
    [Field(4, ZigZag)] public int refreshTime { get; set; }
    /// <summary>
    /// Field 5 here but field 6 in GetShopInfoReply, where 5 is vipLevel. Both are ZigZag ints, so
    /// mixing up the layouts would raise no type error: a vipLevel of 4 would simply appear as a
    /// refreshCount of 4.
    /// </summary>
    [Field(5, ZigZag)] public int refreshCount { get; set; }
}

public sealed class GetMailListReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.Mail> mailList { get; } = [];
}

public sealed class GetMailRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.Item> itemList { get; } = [];
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
}

public sealed class SetMailReadReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}

public sealed class GetMailAllReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.Item> itemList { get; } = [];
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
    /// <summary>
    /// A second status next to result, stored on its own. Neither is derived from the other, so a
    /// caller that checks only result will not notice what this one says.
    /// </summary>
    [Field(5)] public Common.RESULT extendResult { get; set; }
}

public sealed class DeleteMailReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.Item> itemList { get; } = [];
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
}

public sealed class GetShopGroupInfoReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int groupId { get; set; }
    [Field(3)] public List<Common.ShopGroupList> shopGroupList { get; } = [];
}

/// <summary>
/// Matches GetShopGroupInfoReply field for field, but arrives as number 810 instead of 809. A
/// change to one layout has to be made in the other if they are to stay alike.
/// </summary>
public sealed class ResetShopGroupInfoReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int groupId { get; set; }
    [Field(3)] public List<Common.ShopGroupList> shopGroupList { get; } = [];
}

public sealed class GetDiamondShopInfoReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.PAY_PLATFORM PlatformId { get; set; }
    [Field(3)] public List<Common.DiamondShopItemList> shopItemList { get; } = [];
}

public sealed class GetWorldRankReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.RankList> rankList { get; } = [];
    /// <summary>
    /// A separate entry, not an index into rankList, and null when not set. Test it before use even
    /// if the list has entries.
    /// </summary>
    [Field(3)] public Common.RankList? myRank { get; set; }
    [Field(4, ZigZag)] public int seasonOverline { get; set; }
    [Field(5, ZigZag)] public int seasonId { get; set; }
    [Field(6, ZigZag)] public int updateTime { get; set; }
    [Field(7, ZigZag)] public int seasonSettlementStatus { get; set; }
    [Field(8, ZigZag)] public int seasonSettlementEndtime { get; set; }
}

/// <summary>
/// Fields 1 to 3 have the same numbers and types as in GetWorldRankReply, but there are no season
/// or update time fields to read.
/// </summary>
public sealed class GetLocalRankReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.RankList> rankList { get; } = [];
    [Field(3)] public Common.RankList? myRank { get; set; }
}

/// <summary>
/// Uses AllianceRankList entries, so code written for RankList does not fit. Fields 4 to 6 agree
/// with GetWorldRankReply, but the two settlement fields, 7 and 8, exist only there.
/// </summary>
public sealed class GetAllianceRankReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.AllianceRankList> rankList { get; } = [];
    [Field(3)] public Common.AllianceRankList? myAllianceRank { get; set; }
    [Field(4, ZigZag)] public int seasonOverline { get; set; }
    [Field(5, ZigZag)] public int seasonId { get; set; }
    [Field(6, ZigZag)] public int updateTime { get; set; }
}
