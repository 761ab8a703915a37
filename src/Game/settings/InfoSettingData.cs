namespace VelkGame;

/// <summary>The player's profile and settings: heads and frames, flag, language and name.</summary>
public sealed partial class InfoSettingData
{
    /// <summary>The type of the heads in the table of heads and frames.</summary>
    private const int Head = 1;

    /// <summary>The kinds of rows that the player's flag and language are chosen from.</summary>
    internal const int Nationalities = 1, Languages = 2;

    private static ConfigDataMgr Config => ConfigDataMgr.Instance;

    /// <summary>Heads by group.</summary>
    public Dictionary<int, List<HeadItemData>> HeadDic => field ??= Catalog(Head);

    /// <summary>Frames by group.</summary>
    public Dictionary<int, List<HeadItemData>> HeadBoxDic => field ??= Catalog(HeadItemData.Frame);

    /// <summary>Unlocks what the server says the player has; nothing of it counts as new.</summary>
    public void UpdateAvatarFrameUnlockList()
    {
        foreach (Common.avatarFrameUnlockList entry in PlayerContext.UserBase.AvatarFrameUnlockList)
        {
            if (Config.PlayerHeadConfigs.Value?[entry.avatarId] is null)
                Debug.LogError($"服务器发送了一个头像框表中没有的id{entry.avatarId}");
            if (Item(HeadBoxDic, entry.avatarId) is { } frame) frame.UnLock = true;
            if (Item(HeadDic, entry.avatarId) is { } head) head.UnLock = true;
        }
    }

    /// <summary>Unlocks the heads of heroes that the player just got.</summary>
    public void UnLockHead(IEnumerable<Common.Hero> heroes)
    {
        foreach (Common.Hero hero in heroes)
        {
            if (Item(HeadDic, hero.mHeroId) is not { UnLock: false } head) continue;
            head.UnLock = true;
            head.IsNew = true;
        }
        EventManager.Brocast(EventNameConstant.EventOnRefreshPlayerInfoRedPoint);
    }

    public bool CheckPlayerInfoRedPoint() => HeadDic.Values.Any(group => group.Exists(head => head.IsNew));

    public void SetHeadNotNew()
    {
        foreach (HeadItemData head in HeadDic.Values.SelectMany(group => group)) head.IsNew = false;
        EventManager.Brocast(EventNameConstant.EventOnRefreshPlayerInfoRedPoint);
    }

    /// <summary>Unlocked heads come first, then the newer ones.</summary>
    public int SortHead(HeadItemData a, HeadItemData b) => (b.UnLock, b.ConfigId).CompareTo((a.UnLock, a.ConfigId));

    public NationalityLanguageSettingConfig? getNationalitySettingConfig(int sort) =>
        Setting(Nationalities, sort);

    public NationalityLanguageSettingConfig? getLanguageSettingConfig(int sort) => Setting(Languages, sort);

    /// <summary>The number of a language code; that of English for one the game doesn't speak.</summary>
    public int getLanguageSettingConfig(string code) =>
        Config.getLanguageOrNationalByType(Languages)?.Values.FirstOrDefault(row => row.Value == code)?.Sort ?? 3;

    /// <summary>The experience for leaving a level; 0 at the last one.</summary>
    public int getLevelExp(int level) => Config.PlayerLevelUpConfigs.Value?[level]?.UpExp ?? 0;

    public int getUpLevelExp() => getLevelExp(PlayerContext.UserBase.Level);

    private static Dictionary<int, List<HeadItemData>> Catalog(int type) =>
        (Config.PlayerHeadConfigs.Value?.Values ?? []).Where(row => row.Type == type)
            .GroupBy(row => row.classify, row => new HeadItemData(row)).ToDictionary(group => group.Key, group => group.ToList());

    private static HeadItemData? Item(Dictionary<int, List<HeadItemData>> catalog, int id) =>
        catalog.Values.SelectMany(group => group).FirstOrDefault(item => item.ConfigId == id);

    private static NationalityLanguageSettingConfig? Setting(int type, int sort) =>
        Config.getLanguageOrNationalByType(type)?.GetValueOrDefault(sort);
}
