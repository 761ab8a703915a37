/*
 * Defines the client's requests for arena fights: finding an opponent, starting a fight, reporting
 * its result, and viewing or avenging earlier fights. The classes only hold data, which RecordType
 * reads and writes based on the Field attributes.
 */
namespace Client;

public sealed class GetPvpInfo : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class GetPvpTarget : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
    /// <summary>
    /// Type 1 is the default and is omitted. Type 2 is stored as the bytes 10 04: the key is 2
    /// &lt;&lt; 3, and ZigZag doubles positive numbers.
    /// </summary>
    [Field(2, ZigZag)] public int type { get; set; } = 1; // 1 finds an opponent, 2 a different one
}

public sealed class GetPvp : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

/// <summary>Reports the end of an arena fight.</summary>
public sealed class GetPvpReward : Record
{
    [Field(1, ZigZag)] public int userId { get; set; } // ID of the opponent
    [Field(2, ZigZag)] public int pvpId { get; set; }
    [Field(3)] public string warReport { get; set; } = "";
    /// <summary>
    /// A 0 is omitted, so a report without this field is read as isWin 0.
    /// </summary>
    [Field(4, ZigZag)] public int isWin { get; set; }
}

public sealed class GetPvpLog : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class GetDefPvpLog : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class GetPvpRevenge : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
    [Field(2, ZigZag)] public int pvpId { get; set; }
}

public sealed class GetPvpRevengeReward : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
    /// <summary>
    /// The first four fields have the same names, numbers and types as in GetPvpReward, so both
    /// reports have the same layout.
    /// </summary>
    [Field(2, ZigZag)] public int pvpId { get; set; }
    [Field(3)] public string warReport { get; set; } = "";
    [Field(4, ZigZag)] public int isWin { get; set; }
}

public sealed class GetPvpVigor : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}
