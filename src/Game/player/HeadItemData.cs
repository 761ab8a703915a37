namespace VelkGame;

/// <summary>A head or a frame that players can show beside their name.</summary>
public sealed class HeadItemData(PlayerHeadConfig cfg)
{
    public PlayerHeadConfig Cfg { get; } = cfg;
    public int ConfigId => Cfg.HeadID;
    public bool UnLock { get; set; } = CityUtil.GetInt(cfg.Unlock) is [] or [0, ..];

    /// <summary>Unlocked since the player last looked.</summary>
    public bool IsNew { get; set; }
}
