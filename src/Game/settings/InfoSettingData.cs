namespace VelkGame;

/// <summary>The player's profile and settings: portraits, frames, flag, language and name.</summary>
public sealed partial class InfoSettingData
{
    /// <summary>Row type of portraits in the table of portraits and frames.</summary>
    private const int PortraitType = 1;

    /// <summary>Row types in the table of flags and languages.</summary>
    internal const int FlagType = 1, LanguageType = 2;

    private static ConfigDataMgr Config => ConfigDataMgr.Instance;

    /// <summary>Portraits by group.</summary>
    public Dictionary<int, List<HeadItemData>> HeadDic => field ??= LoadPictures(PortraitType);

    /// <summary>Frames by group.</summary>
    public Dictionary<int, List<HeadItemData>> HeadBoxDic => field ??= LoadPictures(HeadItemData.FrameType);

    /// <summary>Unlocks the portraits and frames that the server has listed, without marking them as new.</summary>
    public void UpdateAvatarFrameUnlockList()
    {
        foreach (Common.avatarFrameUnlockList entry in PlayerContext.UserBase.AvatarFrameUnlockList)
        {
            bool isKnown = Config.PlayerHeadConfigs.Value?[entry.avatarId] != null;
            if (!isKnown) Debug.LogError($"服务器发送了一个头像框表中没有的id{entry.avatarId}");

            // The ID belongs to either a frame or a portrait.
            FindPicture(HeadBoxDic, entry.avatarId)?.UnLock = true;
            FindPicture(HeadDic, entry.avatarId)?.UnLock = true;
        }
    }

    /// <summary>Unlocks the portraits of heroes that the player has just received, and marks them as new.</summary>
    public void UnLockHead(IEnumerable<Common.Hero> heroes)
    {
        foreach (Common.Hero hero in heroes)
        {
            HeadItemData? head = FindPicture(HeadDic, hero.mHeroId);
            if (head == null || head.UnLock) continue;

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

    /// <summary>Compares portraits for sorting: unlocked ones first, then those with higher IDs.</summary>
    public int SortHead(HeadItemData a, HeadItemData b) => (b.UnLock, b.ConfigId).CompareTo((a.UnLock, a.ConfigId));

    public NationalityLanguageSettingConfig? getNationalitySettingConfig(int sort) => FindSetting(FlagType, sort);

    public NationalityLanguageSettingConfig? getLanguageSettingConfig(int sort) => FindSetting(LanguageType, sort);

    /// <summary>Returns a language's number, or that of English if the game isn't available in the language.</summary>
    public int getLanguageSettingConfig(string code)
    {
        const int english = 3;
        var languages = Config.getLanguageOrNationalByType(LanguageType);
        return languages?.Values.FirstOrDefault(row => row.Value == code)?.Sort ?? english;
    }

    /// <summary>Returns the experience needed to reach the next level, or 0 at the highest level.</summary>
    public int getLevelExp(int level) => Config.PlayerLevelUpConfigs.Value?[level]?.UpExp ?? 0;

    public int getUpLevelExp() => getLevelExp(PlayerContext.UserBase.Level);

    private static Dictionary<int, List<HeadItemData>> LoadPictures(int type) => (Config.PlayerHeadConfigs.Value?.Values ?? [])
        .Where(row => row.Type == type)
        .GroupBy(row => row.classify, row => new HeadItemData(row))
        .ToDictionary(group => group.Key, group => group.ToList());

    private static HeadItemData? FindPicture(Dictionary<int, List<HeadItemData>> pictures, int id) =>
        pictures.Values.SelectMany(group => group).FirstOrDefault(item => item.ConfigId == id);

    private static NationalityLanguageSettingConfig? FindSetting(int type, int sort) =>
        Config.getLanguageOrNationalByType(type)?.GetValueOrDefault(sort);
}
