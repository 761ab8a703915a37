namespace VelkGame;

/// <summary>A portrait or frame that players can show next to their name.</summary>
public sealed class HeadItemData(PlayerHeadConfig cfg)
{
    /// <summary>Row type of frames in the table of portraits and frames.</summary>
    public const int FrameType = 2;

    public PlayerHeadConfig Cfg { get; } = cfg;
    public int ConfigId => Cfg.HeadID;
    public bool UnLock { get; set; } = GetUnlockCondition(cfg).By == HeadUnlock.Free;

    /// <summary>Whether the picture has been unlocked since the player last looked at the list.</summary>
    public bool IsNew { get; set; }

    /// <summary>Returns what unlocks a portrait or frame, and the required level.</summary>
    public static (HeadUnlock By, int Level) GetUnlockCondition(PlayerHeadConfig cfg)
    {
        List<int> unlock = CityUtil.GetInt(cfg.Unlock);
        return ((HeadUnlock)unlock.ElementAtOrDefault(0), unlock.ElementAtOrDefault(1));
    }
}
