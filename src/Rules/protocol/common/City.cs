namespace Common;

public sealed class Building : Record
{
    [Field(1, ZigZag)] public int id { get; set; } // ID of the building
    [Field(2, ZigZag)] public int buildingId { get; set; } // ID of its type
    [Field(3, ZigZag)] public int level { get; set; }
    [Field(4)] public BUILDING_STATUS status { get; set; }
    [Field(5, ZigZag)] public int baseId { get; set; } // plot
    [Field(7, ZigZag)] public int @lock { get; set; }
    [Field(8, ZigZag)] public int startTime { get; set; } // start of the current job; endTime is its end
    [Field(9, ZigZag)] public int endTime { get; set; }
    [Field(10, ZigZag)] public int workId { get; set; } // ID of what's being trained or researched
    [Field(11, ZigZag)] public int workCount { get; set; }
    [Field(12)] public WORK_STATUS workStatus { get; set; }
    [Field(13, ZigZag)] public int startPower { get; set; } // start of the production boost; endPower is its end
    [Field(14, ZigZag)] public int endPower { get; set; }
    [Field(15, ZigZag)] public int startWork { get; set; }
    [Field(16, ZigZag)] public int endWork { get; set; }
    [Field(17)] public HELP_STATUS helpStatus { get; set; }
}

public sealed class BuildingManager : Record
{
    [Field(1)] public RESULT result { get; set; }
    [Field(2)] public List<Building> building { get; } = [];
}

public sealed class BuildingQueue : Record
{
    [Field(1, ZigZag)] public int queueId { get; set; }
    [Field(2)] public WORK_STATUS status { get; set; }
    [Field(3)] public BUILDING_STATUS queueType { get; set; } // the current job
    [Field(4, ZigZag)] public int instanceId { get; set; }
    [Field(5, ZigZag)] public int startTime { get; set; }
    [Field(6, ZigZag)] public int endTime { get; set; }
    [Field(7, ZigZag)] public int validityTime { get; set; } // end of the rental; 0 if the slot is permanent
}

public sealed class MarketOrder : Record
{
    [Field(1, ZigZag)] public int consumeId { get; set; }
    [Field(2, ZigZag)] public int demandId { get; set; }
    [Field(3, ZigZag)] public int count { get; set; } // amount of the currency that's received
}

public sealed class Science : Record
{
    [Field(1, ZigZag)] public int scienceId { get; set; }
    [Field(2, ZigZag)] public int scienceLevel { get; set; }
    [Field(3, ZigZag)] public int scienceStatus { get; set; }
    [Field(4, ZigZag)] public int startTime { get; set; }
    [Field(5, ZigZag)] public int endTime { get; set; }
}

public sealed class ScienceManager : Record
{
    [Field(1)] public List<global::Common.Science> Science { get; } = [];
}

public sealed class WorkList : Record
{
    [Field(2, ZigZag)] public int startTime { get; set; }
    [Field(3, ZigZag)] public int endTime { get; set; }
    [Field(4)] public Reward? reward { get; set; }
}
