/*
 * Carries a player's state: items, currencies, vigor, purchases, attributes and profile. The
 * Manager records wrap a list, so that other messages can hold it as one nullable property, as
 * PlayerData does with CurrencyManager. Player and Currency are pairs of a type and a number,
 * while PlayerData and UserSummary describe a person in full and in brief.
 */
namespace Common;

public sealed class Item : Record
{
    [Field(1, ZigZag)] public int instanceId { get; set; } // ID of the stack
    [Field(2, ZigZag)] public int configId { get; set; } // ID of the type
    /// <summary>
    /// The message decides which one it is: with 10 held, a 3 in an update means that 3 are held
    /// now, while a 3 in a list of rewards means that 3 were gained.
    /// </summary>
    [Field(3, ZigZag)] public int count { get; set; } // the new total in an update, or the amount in a list of rewards
    [Field(4)] public IS_HERO isHero { get; set; }
}

public sealed class ItemManager : Record
{
    [Field(1)] public List<Item> item { get; } = [];
}

public sealed class ItemTemplate : Record
{
    [Field(1, ZigZag)] public int itemId { get; set; }
    [Field(2, ZigZag)] public int itemNum { get; set; }
}

public sealed class Currency : Record
{
    /// <summary>
    /// An entry whose type was not set reads as diamonds.
    /// </summary>
    [Field(1)] public CURRENCY_TYPE type { get; set; } = CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND;
    /// <summary>
    /// Assign it to the balance instead of adding it: if 500 were held and 100 are spent, num is
    /// 400.
    /// </summary>
    [Field(2, ZigZag)] public int num { get; set; } // the new total, not a change
}

public sealed class CurrencyManager : Record
{
    [Field(1)] public List<Currency> currency { get; } = [];
}

public sealed class Reward : Record
{
    [Field(1)] public REWARD_TYPE type { get; set; }
    [Field(2, ZigZag)] public int id { get; set; }
    [Field(3, ZigZag)] public int amount { get; set; }
    [Field(4, ZigZag)] public int expiryTime { get; set; }
}

/// <summary>Vigor, which regenerates over time.</summary>
public sealed class Restore : Record
{
    [Field(1, ZigZag)] public int type { get; set; } = 1; // 1 campaign, 2 arena, 3 Titan
    [Field(2, ZigZag)] public int value { get; set; }
    [Field(3, ZigZag)] public int nextTime { get; set; } // 0 if vigor doesn't regenerate, because it's full
}

public sealed class ComEasyBuy : Record
{
    [Field(1)] public EASY_BUY_TYPE type { get; set; }
    [Field(2, ZigZag)] public int buyNum { get; set; } // number of purchases today
}

public sealed class Dynamic : Record
{
    [Field(1, ZigZag)] public int configId { get; set; } // 1 if configVal stands for a banner of the lucky draw
    [Field(2, ZigZag)] public int configVal { get; set; }
}

public sealed class Player : Record
{
    [Field(1)] public PLAYER_ATTR attr { get; set; } = PLAYER_ATTR.PLAYER_ATTR_LEVEL;
    [Field(2, ZigZag)] public int count { get; set; }
}

public sealed class PlayerManager : Record
{
    [Field(1)] public List<Player> player { get; } = [];
}

public sealed class PlayerData : Record
{
    [Field(1)] public long userId { get; set; }
    [Field(2)] public string nickname { get; set; } = "";
    /// <summary>
    /// This and the next three have no ZigZag, but exp has it. ZigZag turns 2 into 4, so reading a
    /// value with the wrong encoding gives another number.
    /// </summary>
    [Field(3)] public int avatar { get; set; }
    [Field(4)] public int avatarFrame { get; set; }
    [Field(5)] public int nationalFlag { get; set; }
    [Field(6)] public int level { get; set; }
    [Field(7, ZigZag)] public int exp { get; set; }
    [Field(8, ZigZag)] public int nicknameUpdateNum { get; set; }
    [Field(9, ZigZag)] public int language { get; set; }
    [Field(10)] public List<global::Common.avatarFrameUnlockList> avatarFrameUnlockList { get; } = [];
    /// <summary>
    /// Null until it is set, so check it before reading the list inside.
    /// </summary>
    [Field(11)] public CurrencyManager? currencyManager { get; set; }
    [Field(12)] public FIRST_PAY firstPay { get; set; }
}

public sealed class avatarFrameUnlockList : Record
{
    [Field(1, ZigZag)] public int avatarId { get; set; }
}

public sealed class UserSummary : Record
{
    /// <summary>
    /// An int, while PlayerData.userId is a long; an ID above 2147483647 does not fit here.
    /// </summary>
    [Field(1, ZigZag)] public int id { get; set; }
    [Field(2)] public int avatar { get; set; }
    [Field(3)] public string name { get; set; } = "";
    [Field(4)] public int vip { get; set; }
    [Field(5, ZigZag)] public int level { get; set; }
    [Field(6)] public string allianceName { get; set; } = "";
    /// <summary>
    /// Uses ZigZag, unlike PlayerData.avatarFrame, and level differs in the same way, so don't copy
    /// field definitions between the two classes.
    /// </summary>
    [Field(7, ZigZag)] public int avatarFrame { get; set; }
    /// <summary>
    /// A 0 is outside the range and means that no rank was set.
    /// </summary>
    [Field(8, ZigZag)] public int alliancePower { get; set; } // rank in the alliance, from 1 to 4
}
