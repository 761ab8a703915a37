/*
 * Defines the server's replies about the player's profile, purchases and items as plain data
 * holders with no logic of their own. Field numbers belong to each class separately, so the same
 * property can have a different number in another reply. The replies put their result in field 1
 * and implement IReply, through which shared code can reach itemManager and currencyManager
 * whatever the concrete type. SetHeroExtend is the exception: it is a Record without a result and
 * not a reply. ServerMessage holds at most one instance of each reply, in a property that is null
 * when that reply is absent.
 */
namespace Server;

public sealed class PlayerInfoReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public string nickname { get; set; } = "";
    [Field(3)] public int avatar { get; set; }
    [Field(4)] public int avatarFrame { get; set; }
    [Field(5)] public int nationalFlag { get; set; }
    /// <summary>
    /// Plain encoding here, but ZigZag on exp just below, so the flag must be kept per field.
    /// ZigZag stores 5 as 10 and -1 as 1; a plain 5 read as ZigZag would come out as -3.
    /// </summary>
    [Field(6)] public int level { get; set; }
    [Field(7, ZigZag)] public int exp { get; set; }
    [Field(8, ZigZag)] public int nicknameUpdateNum { get; set; }
    [Field(9, ZigZag)] public int language { get; set; }
    /// <summary>
    /// There is no setter, so a reader has to add elements to the list created with the object. An
    /// empty list is therefore the form that "nothing received" takes, not null.
    /// </summary>
    [Field(10)] public List<Common.avatarFrameUnlockList> avatarFrameUnlockList { get; } = [];
    [Field(11)] public Common.CurrencyManager? currencyManager { get; set; }
    [Field(12)] public Common.FIRST_PAY firstPay { get; set; }
    [Field(13)] public string newbieHelpConfigId { get; set; } = "";
}

public sealed class SetNicknameReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.CurrencyManager? currencyManager { get; set; }
}

public sealed class SetAvatarReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}

public sealed class SetNationalFlagReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}

public sealed class SetAvatarFrameReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}

public sealed class SetLanguageReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}

public sealed class BuySkillPointReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int skillPoint { get; set; }
}

public sealed class GetVigorPointReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int vigorPoint { get; set; }
    [Field(3, ZigZag)] public int nextTime { get; set; }
    [Field(4)] public List<Common.Restore> restoreList { get; } = [];
}

/// <summary>
/// Overlaps with PlayerInfoReply but has its own numbering: level is field 5 here and field 6
/// there. The two layouts cannot be swapped, and a change to one does not carry over to the other.
/// </summary>
public sealed class GetPlayerInfoReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public string nickname { get; set; } = "";
    [Field(3)] public int avatar { get; set; }
    [Field(4)] public int avatarFrame { get; set; }
    [Field(5)] public int level { get; set; }
    [Field(6, ZigZag)] public int cup { get; set; }
    [Field(7, ZigZag)] public int rank { get; set; }
    [Field(8, ZigZag)] public int onlinetime { get; set; }
    [Field(9)] public List<Common.Hero> heroList { get; } = [];
    [Field(10)] public List<Common.Warrior> warriorList { get; } = [];
    [Field(11)] public Common.Alliance? AllianceInfo { get; set; }
    [Field(12, ZigZag)] public int alliancePowerLevel { get; set; }
    [Field(13, ZigZag)] public int userId { get; set; }
    [Field(14, ZigZag)] public int vipLevel { get; set; }
    [Field(15, ZigZag)] public int isOnline { get; set; }
    [Field(16, ZigZag)] public int offline { get; set; }
}

public sealed class GetFirstPayRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.ItemManager? itemList { get; set; }
    [Field(3)] public Common.CurrencyManager? currencyList { get; set; }

    // In other replies, these lists are called itemManager and currencyManager.
    Common.ItemManager? IReply.itemManager => itemList;
    /// <summary>
    /// Explicit implementation, so this is visible only through a reference of type IReply. It
    /// returns the same object as currencyList, without a copy, and null when that field was not
    /// set.
    /// </summary>
    Common.CurrencyManager? IReply.currencyManager => currencyList;
}

public sealed class EasyBuyReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.EASY_BUY_TYPE type { get; set; }
    [Field(3, ZigZag)] public int buyNum { get; set; }
}

public sealed class EasyBuyInfoReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.ComEasyBuy> easyBuyList { get; } = [];
}

public sealed class SetNewbieHelpReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public string configId { get; set; } = "";
}

public sealed class GetItemListReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.ItemManager? item { get; set; }
}

public sealed class UseItemReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// The public name and type match the IReply member, so this property implements it directly
    /// and needs no forwarding, unlike the one in GetFirstPayRewardReply.
    /// </summary>
    [Field(2)] public Common.ItemManager? itemManager { get; set; }
    [Field(3)] public List<Common.Item> item { get; } = []; // rewards to show to the player
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
    [Field(5, ZigZag)] public int configId { get; set; }
}

public sealed class SellItemReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.ItemManager? itemManager { get; set; }
    [Field(3)] public Common.CurrencyManager? currencyManager { get; set; }
}

/// <summary>
/// Has no result and no IReply, so code that handles replies cannot take it. Both ids combine two
/// flags with |, and removing ZigZag would change the stored number: id 7 is written as 14.
/// </summary>
public sealed class SetHeroExtend : Record
{
    [Field(1, ZigZag | Required)] public int heroId1 { get; set; }
    [Field(2, ZigZag | Required)] public int heroId2 { get; set; }
}
