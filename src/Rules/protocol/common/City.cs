namespace Common;

public sealed class Building : Record
{
    [Field(1, ZigZag)] public int id { get; set; } // instance
    [Field(2, ZigZag)] public int buildingId { get; set; } // kind
    [Field(3, ZigZag)] public int level { get; set; }
    [Field(4)] public BUILDING_STATUS status { get; set; }
    [Field(5, ZigZag)] public int baseId { get; set; } // plot
    [Field(7, ZigZag)] public int @lock { get; set; }
    [Field(8, ZigZag)] public int startTime { get; set; } // of the running job, as endTime
    [Field(9, ZigZag)] public int endTime { get; set; }
    [Field(10, ZigZag)] public int workId { get; set; } // what is trained or researched
    [Field(11, ZigZag)] public int workCount { get; set; }
    [Field(12)] public WORK_STATUS workStatus { get; set; }
    [Field(13, ZigZag)] public int startPower { get; set; } // of the boosted production, as endPower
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
    [Field(3)] public BUILDING_STATUS queueType { get; set; } // the job
    [Field(4, ZigZag)] public int instanceId { get; set; }
    [Field(5, ZigZag)] public int startTime { get; set; }
    [Field(6, ZigZag)] public int endTime { get; set; }
    [Field(7, ZigZag)] public int validityTime { get; set; } // end of the rent; 0 for a slot that stays
}

public sealed class MarketOrder : Record
{
    [Field(1, ZigZag)] public int consumeId { get; set; }
    [Field(2, ZigZag)] public int demandId { get; set; }
    [Field(3, ZigZag)] public int count { get; set; } // of the received currency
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
