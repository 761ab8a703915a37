/*
 * Defines the requests with which a client reads and changes its city: buildings and their work,
 * the market and research. Each class carries the parameters of one request and is put in the
 * ClientMessage property of its type, whose field number, from 300 to 325, tells the requests
 * apart. An existing building is addressed by instanceId, whereas buildingId means a type and
 * baseId a plot. Field numbers and ZigZag flags are part of the wire format, so both ends must
 * agree on them.
 */
namespace Client;

public sealed class GetPlayerBuildings : Record;

public sealed class GetPlayerBuildingInfo : Record
{
    [Field(1, ZigZag)] public int instanceId { get; set; }
}

public sealed class GetBuildingQueue : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class SetPlayerBuildingCreate : Record
{
    [Field(1, ZigZag)] public int buildingId { get; set; } // type of building
    [Field(2, ZigZag)] public int baseId { get; set; } // plot
    [Field(3, ZigZag)] public int isSkip { get; set; } // 1 to finish instantly for diamonds
}

public sealed class SetPlayerBuildingUpdate : Record
{
    [Field(1, ZigZag)] public int instanceId { get; set; }
    /// <summary>
    /// Number 2 isn't used here, so isSkip has the same number as in SetPlayerBuildingCreate.
    /// Closing the gap would change the wire format.
    /// </summary>
    [Field(3, ZigZag)] public int isSkip { get; set; } // 1 to finish instantly for diamonds
}

public sealed class SetPlayerBuildingRemove : Record
{
    [Field(1, ZigZag)] public int instanceId { get; set; }
    [Field(3, ZigZag)] public int isSkip { get; set; }
}

public sealed class MoveBuildingBase : Record
{
    [Field(1, ZigZag)] public int instanceId { get; set; }
    [Field(2, ZigZag)] public int baseId { get; set; }
}

public sealed class CancelBuildingUpdate : Record
{
    [Field(1, ZigZag)] public int instanceId { get; set; }
}

public sealed class CancelBuildingRemove : Record
{
    [Field(1, ZigZag)] public int instanceId { get; set; }
}

public sealed class GetPlayerBuildingReward : Record
{
    [Field(1, ZigZag)] public int buildingId { get; set; } // type of building; collects from all buildings of this type
}

public sealed class SetPlayerBuildingWork : Record
{
    [Field(1, ZigZag)] public int instanceId { get; set; }
    /// <summary>
    /// This field and the next two are plain numbers, unlike instanceId. A count of 5 is encoded as
    /// 5, but ZigZag would make it 10, so adding the flag for consistency would change what the
    /// other side reads.
    /// </summary>
    [Field(2, Required)] public int workId { get; set; }
    [Field(3, Required)] public int count { get; set; }
    [Field(4, Required)] public int isSkip { get; set; }
}

public sealed class CancelBuildingWork : Record
{
    [Field(1, ZigZag)] public int instanceId { get; set; }
}

/// <summary>Increases a building's production for some time.</summary>
public sealed class SetBuildingPower : Record
{
    [Field(1, ZigZag)] public int instanceId { get; set; }
}

public sealed class SetUpSpeedBuildingUpdate : Record
{
    [Field(1, ZigZag)] public int instanceId { get; set; }
    [Field(2, Required)] public int payType { get; set; } // 1 for diamonds or for free, 2 for items
    /// <summary>
    /// The list exists from the start and has no setter, so items are added to it in place. It
    /// matters when payType is 2.
    /// </summary>
    [Field(3)] public List<Common.Item> itemList { get; } = [];
}

public sealed class SetUpSpeedBuildingWork : Record
{
    [Field(1, ZigZag)] public int instanceId { get; set; }
    [Field(2, Required)] public int payType { get; set; } // 1 for diamonds or for free, 2 for items
    [Field(3)] public List<Common.Item> itemList { get; } = [];
}

public sealed class SetUnLockBuildingQueue : Record
{
    [Field(1, ZigZag)] public int queueId { get; set; }
}

public sealed class GetBuildingMarket : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class SetBuildingMarket : Record
{
    [Field(1)] public List<Common.MarketOrder> orderList { get; } = [];
}

public sealed class GetBuildingAcademy : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

/// <summary>Requests the technology that's being researched.</summary>
public sealed class GetBuildingAcademying : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class SetBuildingAcademy : Record
{
    [Field(1, ZigZag)] public int scienceId { get; set; }
    /// <summary>
    /// Not ZigZag, unlike isSkip in SetPlayerBuildingCreate: 1 is encoded as 1 here and as 2 there.
    /// </summary>
    [Field(2)] public int isSkip { get; set; }
}

/// <summary>
/// Names no technology, whereas the requests that speed up a building name it by instanceId. The
/// receiver has to know what's being researched.
/// </summary>
public sealed class SetUpSpeedBuildingAcademy : Record
{
    [Field(1, Required)] public int payType { get; set; } // 1 for diamonds or for free, 2 for items
    [Field(2)] public List<Common.Item> itemList { get; } = [];
}

public sealed class CancelBuildingAcademy : Record
{
    [Field(1, ZigZag)] public int scienceId { get; set; }
}
