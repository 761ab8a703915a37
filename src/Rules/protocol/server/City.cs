/*
 * Defines the replies for the player's city: buildings, their queue and work, the market and the
 * academy. Actions that start something return a start and an end time, speed-ups return a time
 * value of their own, and many replies add item and currency records so that the caller can
 * refresh its stock from the same message. The classes hold no logic, and field 1 is the
 * Common.RESULT in each. The slots of the item and currency records differ between replies, so
 * look up the numbers before copying a property from one class to another.
 */
namespace Server;

public sealed class GetPlayerBuildingsReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.Building> buildingList { get; } = [];
}

public sealed class GetPlayerBuildingInfoReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Null until it is set, so check result and this reference before using the building.
    /// </summary>
    [Field(2)] public Common.Building? buildingInfo { get; set; }
}

public sealed class SetPlayerBuildingCreateReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// startTime and endTime are plain ints without ZigZag, as are most numbers in the city
    /// replies. Adding the option on one side would make a value of 10 read as 5.
    /// </summary>
    [Field(2)] public int startTime { get; set; }
    [Field(3)] public int endTime { get; set; }
    /// <summary>
    /// Item and currency records take 4 and 5 in replies with start and end times, because 2 and 3
    /// hold the times.
    /// </summary>
    [Field(4)] public Common.ItemManager? itemManager { get; set; }
    [Field(5)] public Common.CurrencyManager? currencyManager { get; set; }
    /// <summary>
    /// Returns the whole building, so the caller gets the new object from the reply; the update
    /// reply sends a level and an instance ID in its place.
    /// </summary>
    [Field(6)] public Common.Building? buildingInfo { get; set; }
}

public sealed class SetPlayerBuildingUpdateReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public int startTime { get; set; }
    [Field(3)] public int endTime { get; set; }
    [Field(4)] public Common.ItemManager? itemManager { get; set; }
    [Field(5)] public Common.CurrencyManager? currencyManager { get; set; }
    /// <summary>
    /// Level and instanceId stand in for a full Building record: the caller finds its own copy by
    /// instanceId and sets the level on it.
    /// </summary>
    [Field(6)] public int Level { get; set; }
    [Field(7)] public int instanceId { get; set; }
}

public sealed class SetPlayerBuildingRemoveReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public int startTime { get; set; }
    [Field(3)] public int endTime { get; set; }
    [Field(4)] public Common.ItemManager? itemManager { get; set; }
    [Field(5)] public Common.CurrencyManager? currencyManager { get; set; }
}

public sealed class GetPlayerBuildingRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// A list of single Common.Item entries here. In the arena and campaign replies, itemList is
    /// one ItemManager, so code for those can't be reused as it is.
    /// </summary>
    [Field(2)] public List<Common.Item> itemList { get; } = [];
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
}

public sealed class SetPlayerBuildingWorkReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public int startTime { get; set; }
    [Field(3)] public int endTime { get; set; }
    [Field(4)] public Common.ItemManager? itemManager { get; set; }
    [Field(5)] public Common.CurrencyManager? currencyManager { get; set; }
    /// <summary>
    /// Field 6 is a count here, a level in the update reply and a Building in the create reply, so
    /// the same number has no shared meaning across these classes.
    /// </summary>
    [Field(6)] public int workCount { get; set; }
    [Field(7)] public int instanceId { get; set; }
}

public sealed class SetUpSpeedBuildingUpdateReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.Building? buildingInfo { get; set; }
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
    /// <summary>
    /// Plain int, whereas upspeedTime in SetUpSpeedBuildingAcademyReply has the same number 5 but
    /// uses ZigZag. A value of 60 is written as 60 here and as 120 there.
    /// </summary>
    [Field(5)] public int UpspeedTime { get; set; }
}

public sealed class SetUnLockBuildingQueueReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public int startTime { get; set; }
    [Field(3)] public int endTime { get; set; }
    [Field(4)] public Common.ItemManager? itemManager { get; set; }
    [Field(5)] public Common.CurrencyManager? currencyManager { get; set; }
    [Field(6)] public int validityTime { get; set; }
}

public sealed class GetBuildingQueueReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// The list starts empty, so a caller can loop over it without a null check even when no queue
    /// was added.
    /// </summary>
    [Field(2)] public List<Common.BuildingQueue> buildingQueue { get; } = [];
}

public sealed class GetBuildingMarketReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Without times or a building in front, the item and currency records move up to 2 and 3.
    /// </summary>
    [Field(2)] public Common.ItemManager? itemManager { get; set; }
    [Field(3)] public Common.CurrencyManager? currencyManager { get; set; }
}

public sealed class SetBuildingMarketReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.ItemManager? itemManager { get; set; }
    [Field(3)] public Common.CurrencyManager? currencyManager { get; set; }
    /// <summary>
    /// Signed with ZigZag, so a balance of -1 is stored as 1 and stays short.
    /// </summary>
    [Field(4, ZigZag)] public int balance { get; set; }
}

public sealed class SetUpSpeedBuildingWorkReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Number 2 is skipped. Items, currency and UpspeedTime thus keep 3, 4 and 5, the numbers they
    /// have in SetUpSpeedBuildingUpdateReply, where 2 is the building. Renumbering would break that
    /// match.
    /// </summary>
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
    [Field(5)] public int UpspeedTime { get; set; }
}

public sealed class CancelBuildingRemoveReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.Building? buildingInfo { get; set; }
}

/// <summary>
/// Cancelling an update returns items and currency beside the building, while
/// CancelBuildingRemoveReply returns the building alone.
/// </summary>
public sealed class CancelBuildingUpdateReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.Building? buildingInfo { get; set; }
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
}

/// <summary>
/// Holds no building and no instance ID, so the caller must remember which building it asked about.
/// </summary>
public sealed class CancelBuildingWorkReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.ItemManager? itemManager { get; set; }
    [Field(3)] public Common.CurrencyManager? currencyManager { get; set; }
}

public sealed class GetBuildingAcademyReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// The property has the same name as its type; the Common prefix keeps the two apart in this
    /// declaration.
    /// </summary>
    [Field(2)] public Common.ScienceManager? ScienceManager { get; set; }
}

public sealed class SetBuildingAcademyReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// One Science record, where GetBuildingAcademyReply returns a ScienceManager in the same slot.
    /// </summary>
    [Field(2)] public Common.Science? science { get; set; }
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
}

public sealed class SetUpSpeedBuildingAcademyReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.Science? science { get; set; }
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
    [Field(5, ZigZag)] public int upspeedTime { get; set; }
}

/// <summary>
/// Uses the first four slots of SetUpSpeedBuildingAcademyReply with the same types and leaves out
/// the time.
/// </summary>
public sealed class CancelBuildingAcademyReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.Science? science { get; set; }
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
}

public sealed class SetBuildingPowerReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.Building? buildingInfo { get; set; }
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
}

/// <summary>
/// Same layout as SetBuildingPowerReply, yet a distinct type, so an added field has to be entered
/// in each class that needs it.
/// </summary>
public sealed class MoveBuildingBaseReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.Building? buildingInfo { get; set; }
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
}

public sealed class GetBuildingAcademyingReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Spelled with a capital, unlike science in the other academy replies, though it has the same
    /// type and number 2. It is null when no Science was set.
    /// </summary>
    [Field(2)] public Common.Science? Science { get; set; }
}
