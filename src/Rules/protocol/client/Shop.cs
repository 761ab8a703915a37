/*
 * Defines the requests for shops, mail, rankings and lucky draws, which ClientMessage carries
 * under numbers from 801 to 902. Each class holds the parameters of one request, and what a
 * request doesn't contain, such as a price, has to come from the receiver.
 */
namespace Client;

public sealed class GetShopInfo : Record
{
    [Field(1, ZigZag)] public int shopId { get; set; }
}

public sealed class BuyItem : Record
{
    [Field(1, ZigZag)] public int shopId { get; set; }
    [Field(2, ZigZag)] public int itemSort { get; set; } // position of the offer in the shop
    /// <summary>
    /// Counts bundles, not single items: if an offer contains 10 items, a value of 3 buys 30.
    /// </summary>
    [Field(3, ZigZag)] public int itemNum { get; set; } // number of bundles
    [Field(4, ZigZag)] public int costType { get; set; } // currency
}

public sealed class ResetShopInfo : Record
{
    [Field(1, ZigZag)] public int shopId { get; set; }
}

public sealed class GetShopGroupInfo : Record
{
    [Field(1, ZigZag)] public int groupId { get; set; } // tab of the shop
}

public sealed class ResetShopGroupInfo : Record
{
    [Field(1, ZigZag)] public int groupId { get; set; }
}

public sealed class GetDiamondShopInfo : Record
{
    [Field(1)] public Common.PAY_PLATFORM PlatformId { get; set; }
}

public sealed class GetMailList : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class GetMailReward : Record
{
    [Field(1, ZigZag)] public int mailId { get; set; }
}

public sealed class SetMailRead : Record
{
    [Field(1, ZigZag)] public int mailId { get; set; }
}

/// <summary>
/// Selects mail by typeId, whereas GetMailReward names a single message by mailId.
/// </summary>
public sealed class GetMailAll : Record
{
    [Field(1, ZigZag)] public int typeId { get; set; }
}

public sealed class DeleteMail : Record
{
    /// <summary>
    /// Several messages can be deleted at once. The list has no setter, so IDs are added to it in
    /// place.
    /// </summary>
    [Field(1, ZigZag)] public List<int> delMailIds { get; } = [];
    [Field(2, ZigZag)] public int isReward { get; set; }
}

public sealed class GetWorldRank : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
    [Field(2, ZigZag)] public int SeasonId { get; set; }
}

public sealed class GetLocalRank : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
    [Field(2, ZigZag)] public int SeasonId { get; set; }
}

/// <summary>
/// Has no SeasonId, unlike the requests for the world and local rankings.
/// </summary>
public sealed class GetAllianceRank : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class GetLuckyDrawInfo : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class LuckyDraw : Record
{
    [Field(1, ZigZag)] public int type { get; set; }
    [Field(2, ZigZag)] public int num { get; set; } // 1 or 10
    /// <summary>
    /// Whether the draw is free is stated separately from the number of draws, so both have to be
    /// set to match.
    /// </summary>
    [Field(3)] public Common.LUCKY_DRAW_IS_FREE is_free { get; set; }
}
