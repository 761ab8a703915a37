using Common;

namespace VelkGame;

/// <summary>What the player knows about alliances, the own one before all.</summary>
public sealed partial class AllianceModuleData
{
    /// <summary>The player is in an alliance.</summary>
    public bool haveAlliance => MyAllianceInfoData.alliance != null;

    public AllianceInfoData MyAllianceInfoData { get; } = new();
}

/// <summary>An alliance as its members see it.</summary>
public sealed class AllianceInfoData
{
    public Alliance? alliance { get; set; }
}

public sealed partial class PlayerContext
{
    public AllianceModuleData AllianceModuleData => field ??= new();
}
