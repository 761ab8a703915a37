/*
 * Defines the server's replies about activities: newbie tasks, daily check-in, sun and moon gifts,
 * contracts, diamond boxes, codes and links. Each reply has its result in field 1, and the rest
 * depends on the request. Check-in, gods, contract and diamond boxes come as a pair, one reply for
 * the status and one for the reward. Field numbers belong to their own class, so the same property
 * can have different numbers within a pair.
 */
namespace Server;

public sealed class GetNewbieActivityDataReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int starttime { get; set; }
    [Field(3, ZigZag)] public int score { get; set; }
    [Field(4, ZigZag)] public int rewardStatus { get; set; }
    [Field(5)] public List<Common.NewbieActivity> activityList { get; } = [];
}

/// <summary>
/// Says nothing about which reward was claimed, so the receiver has to remember that from its
/// request.
/// </summary>
public sealed class GetNewbieActivityRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}

public sealed class GetDaysActivityRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Identifies the entry concerned, so this reply can be applied without looking back at the
    /// request.
    /// </summary>
    [Field(2, ZigZag)] public int instanceId { get; set; }
    [Field(3, ZigZag)] public int score { get; set; }
}

public sealed class SetDaysSaleReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int instanceId { get; set; }
    [Field(3, ZigZag)] public int score { get; set; }
}

public sealed class GetActivityCheckInStatusReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// If the server leaves this out, it reads as STATUS_RECEIVE, so look at result before relying
    /// on it.
    /// </summary>
    [Field(2)] public Common.RECEIVE_STATUS receiveStatus { get; set; } = Common.RECEIVE_STATUS.STATUS_RECEIVE;
    [Field(3, ZigZag)] public int dayNum { get; set; }
    [Field(4, ZigZag)] public int nextTime { get; set; }
}

/// <summary>
/// Has no receiveStatus, so a stored GetActivityCheckInStatusReply isn't brought up to date by this
/// reply alone.
/// </summary>
public sealed class GetActivityCheckInRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int dayNum { get; set; }
    [Field(3)] public Common.ItemManager? itemList { get; set; }
    /// <summary>
    /// Currency.num is a total, so these entries replace the balances and are not added to them.
    /// Null until set, like itemList.
    /// </summary>
    [Field(4)] public Common.CurrencyManager? currencyList { get; set; }
    [Field(5, ZigZag)] public int nextTime { get; set; }
}

public sealed class GetActivityGodsStatusReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// The sun and the moon each have their own status and time, so one can be claimable while the
    /// other is not.
    /// </summary>
    [Field(2)] public Common.RECEIVE_STATUS sunStatus { get; set; } = Common.RECEIVE_STATUS.STATUS_RECEIVE;
    [Field(3, ZigZag)] public int sunTime { get; set; }
    [Field(4)] public Common.RECEIVE_STATUS moonStatus { get; set; } = Common.RECEIVE_STATUS.STATUS_RECEIVE;
    [Field(5, ZigZag)] public int moonTime { get; set; }
}

public sealed class GetActivityGodsRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.ACT_GOD_TYPE godType { get; set; } = Common.ACT_GOD_TYPE.GOD_SUN;
    /// <summary>
    /// Belongs to the god in godType: for GOD_SUN it corresponds to sunTime in the status reply,
    /// otherwise to moonTime.
    /// </summary>
    [Field(3, ZigZag)] public int nextTime { get; set; }
    [Field(4)] public Common.ItemManager? itemList { get; set; }
    [Field(5)] public Common.CurrencyManager? currencyList { get; set; }
}

public sealed class GetActivityContractStatusReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int elfDay { get; set; }
    [Field(3, ZigZag)] public int elfMoney { get; set; }
    [Field(4, ZigZag)] public int angleDay { get; set; }
    [Field(5, ZigZag)] public int angleMoney { get; set; }
}

public sealed class GetActivityContractRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int elfDay { get; set; }
    [Field(3, ZigZag)] public int elfMoney { get; set; }
    /// <summary>
    /// Takes number 4, which is angleDay in GetActivityContractStatusReply, and so moves the angle
    /// values up to 5 and 6. The two classes can't be read with each other's layout.
    /// </summary>
    [Field(4, ZigZag)] public int elfReward { get; set; }
    [Field(5, ZigZag)] public int angleDay { get; set; }
    [Field(6, ZigZag)] public int angleMoney { get; set; }
    [Field(7, ZigZag)] public int angleReward { get; set; }
}

public sealed class GetActivityDiamondStatusReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.ACT_BOX_TYPE boxType { get; set; } = Common.ACT_BOX_TYPE.KINGS_BOX;
    /// <summary>
    /// There are two levels to go through: the wrapper can be null, but the ActBox list inside it
    /// can't.
    /// </summary>
    [Field(3)] public Common.ActBoxList? boxList { get; set; }
    [Field(4, ZigZag)] public int startTime { get; set; }
    [Field(5, ZigZag)] public int endTime { get; set; }
}

public sealed class GetActivityDiamondRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.ACT_BOX_TYPE boxType { get; set; } = Common.ACT_BOX_TYPE.KINGS_BOX;
    /// <summary>
    /// Read it together with boxType, since the status reply lists boxes for one type at a time.
    /// </summary>
    [Field(3, ZigZag)] public int boxId { get; set; }
    [Field(4)] public Common.ItemManager? itemList { get; set; }
    [Field(5)] public Common.CurrencyManager? currencyList { get; set; }
}

public sealed class GetCdkeyRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Unlike the other replies here that hand out an itemList and a currencyList, this one has
    /// items alone.
    /// </summary>
    [Field(2)] public Common.ItemManager? itemList { get; set; }
}

public sealed class GetUrlRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public string urlType { get; set; } = "";
    [Field(3)] public Common.URL_ACT urlAct { get; set; }
    /// <summary>
    /// Has an explicit default, while urlAct starts at its enum's zero value, so an empty reply
    /// still shows STATUS_RECEIVE.
    /// </summary>
    [Field(4)] public Common.RECEIVE_STATUS status { get; set; } = Common.RECEIVE_STATUS.STATUS_RECEIVE;
    [Field(5)] public Common.ItemManager? itemList { get; set; }
    [Field(6, ZigZag)] public int startTime { get; set; }
    [Field(7, ZigZag)] public int endTime { get; set; }
}
