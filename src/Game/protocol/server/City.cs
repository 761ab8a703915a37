/*
 * Carries the server's answers about buildings, their queue, the market and the academy as plain
 * data, without logic. Every message has its result in field 1, which tells whether the rest is
 * worth reading. A field number has a meaning only within its message: 4 is itemManager in
 * SetPlayerBuildingCreateReply, but currencyManager in SetUpSpeedBuildingUpdateReply. Nested
 * messages stay null and numbers stay 0 until something sets them, while lists start empty and can
 * be filled but not replaced.
 */
using VelkGame;

namespace Server;

public sealed class GetPlayerBuildingsReply : Record
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Without a setter, the list has to be filled in place; it's empty, not null, if no building
    /// arrives.
    /// </summary>
    [Field(2)] public List<Common.Building> buildingList { get; } = [];
}

public sealed class GetPlayerBuildingInfoReply : Record
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Null until set, so check it even after reading the result.
    /// </summary>
    [Field(2)] public Common.Building? buildingInfo { get; set; }
}

/// <summary>
/// Returns the whole building in field 6, unlike SetPlayerBuildingUpdateReply, which has only a
/// level and an ID.
/// </summary>
public sealed class SetPlayerBuildingCreateReply : Record
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public int startTime { get; set; }
    [Field(3)] public int endTime { get; set; }
    [Field(4)] public Common.ItemManager? itemManager { get; set; }
    [Field(5)] public Common.CurrencyManager? currencyManager { get; set; }
    [Field(6)] public Common.Building? buildingInfo { get; set; }
}

/// <summary>
/// Field 6 is a number here but a nested message in SetPlayerBuildingCreateReply, so the two
/// layouts can't be swapped although fields 1 to 5 match.
/// </summary>
public sealed class SetPlayerBuildingUpdateReply : Record
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public int startTime { get; set; }
    [Field(3)] public int endTime { get; set; }
    [Field(4)] public Common.ItemManager? itemManager { get; set; }
    [Field(5)] public Common.CurrencyManager? currencyManager { get; set; }
    [Field(6)] public int Level { get; set; }
    /// <summary>
    /// Tells which building the times and the level belong to, since no Building is included.
    /// </summary>
    [Field(7)] public int instanceId { get; set; }
}

/// <summary>
/// Names no building, so a handler has to know from elsewhere which one the times concern.
/// </summary>
public sealed class SetPlayerBuildingRemoveReply : Record
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public int startTime { get; set; }
    [Field(3)] public int endTime { get; set; }
    [Field(4)] public Common.ItemManager? itemManager { get; set; }
    [Field(5)] public Common.CurrencyManager? currencyManager { get; set; }
}

public sealed class GetPlayerBuildingRewardReply : Record
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Separate from itemManager below: a list of single items, empty if there are none.
    /// </summary>
    [Field(2)] public List<Common.Item> itemList { get; } = [];
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
}

/// <summary>
/// Shares fields 1 to 5 with SetPlayerBuildingUpdateReply, but field 6 is a work count instead of a
/// level.
/// </summary>
public sealed class SetPlayerBuildingWorkReply : Record
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public int startTime { get; set; }
    [Field(3)] public int endTime { get; set; }
    [Field(4)] public Common.ItemManager? itemManager { get; set; }
    [Field(5)] public Common.CurrencyManager? currencyManager { get; set; }
    [Field(6)] public int workCount { get; set; }
    [Field(7)] public int instanceId { get; set; }
}

/// <summary>
/// Has the building in field 2, which moves the two managers to 3 and 4 and leaves no separate
/// start and end times.
/// </summary>
public sealed class SetUpSpeedBuildingUpdateReply : Record
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.Building? buildingInfo { get; set; }
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
    /// <summary>
    /// Encoded without ZigZag, unlike upspeedTime in SetUpSpeedBuildingAcademyReply.
    /// </summary>
    [Field(5)] public int UpspeedTime { get; set; }
}

public sealed class SetUnLockBuildingQueueReply : Record
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public int startTime { get; set; }
    [Field(3)] public int endTime { get; set; }
    [Field(4)] public Common.ItemManager? itemManager { get; set; }
    [Field(5)] public Common.CurrencyManager? currencyManager { get; set; }
    /// <summary>
    /// Comes in addition to the start and end times; 0 if it's not set.
    /// </summary>
    [Field(6)] public int validityTime { get; set; }
}

public sealed class GetBuildingQueueReply : Record
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// An empty list can mean a failed request as well as no queues, so only the result tells them
    /// apart.
    /// </summary>
    [Field(2)] public List<Common.BuildingQueue> buildingQueue { get; } = [];
}

public sealed class GetBuildingMarketReply : Record
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.ItemManager? itemManager { get; set; }
    [Field(3)] public Common.CurrencyManager? currencyManager { get; set; }
}

/// <summary>
/// Extends the layout of GetBuildingMarketReply by a balance in field 4.
/// </summary>
public sealed class SetBuildingMarketReply : Record
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.ItemManager? itemManager { get; set; }
    [Field(3)] public Common.CurrencyManager? currencyManager { get; set; }
    /// <summary>
    /// ZigZag keeps small negative numbers short by interleaving the signs: 0, -1, 1, -2 become 0,
    /// 1, 2, 3. Dropping it would make 1 read as 2.
    /// </summary>
    [Field(4, ZigZag)] public int balance { get; set; }
}

public sealed class SetUpSpeedBuildingWorkReply : Record
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Number 2 is skipped in this message. Closing the gap would shift the later fields away from
    /// the numbers they're sent with.
    /// </summary>
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
    [Field(5)] public int UpspeedTime { get; set; }
}

public sealed class CancelBuildingRemoveReply : Record
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.Building? buildingInfo { get; set; }
}

/// <summary>
/// Returns the managers as well as the building, whereas CancelBuildingRemoveReply has the building
/// alone.
/// </summary>
public sealed class CancelBuildingUpdateReply : Record
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.Building? buildingInfo { get; set; }
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
}

/// <summary>
/// Has the same layout as GetBuildingMarketReply, so the content alone doesn't reveal the type.
/// </summary>
public sealed class CancelBuildingWorkReply : Record
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.ItemManager? itemManager { get; set; }
    [Field(3)] public Common.CurrencyManager? currencyManager { get; set; }
}

public sealed class GetBuildingAcademyReply : Record
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// The whole ScienceManager, whereas the other academy replies carry a single Science.
    /// </summary>
    [Field(2)] public Common.ScienceManager? ScienceManager { get; set; }
}

public sealed class SetBuildingAcademyReply : Record
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.Science? science { get; set; }
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
}

public sealed class SetUpSpeedBuildingAcademyReply : Record
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.Science? science { get; set; }
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
    /// <summary>
    /// ZigZag belongs to the encoding of this field, so code for the plain UpspeedTime fields can't
    /// read it: 5 is sent as 10.
    /// </summary>
    [Field(5, ZigZag)] public int upspeedTime { get; set; }
}

public sealed class CancelBuildingAcademyReply : Record
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.Science? science { get; set; }
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
}

/// <summary>
/// Shares its layout with MoveBuildingBaseReply and CancelBuildingUpdateReply, but each is a type
/// of its own, so a change to one doesn't reach the others.
/// </summary>
public sealed class SetBuildingPowerReply : Record
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.Building? buildingInfo { get; set; }
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
}

public sealed class MoveBuildingBaseReply : Record
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.Building? buildingInfo { get; set; }
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
}

public sealed class GetBuildingAcademyingReply : Record
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// A single entry, not a list; null if none was set.
    /// </summary>
    [Field(2)] public Common.Science? Science { get; set; }
}
