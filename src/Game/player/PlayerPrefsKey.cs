namespace VelkGame;

/// <summary>
/// Keys of the settings saved on this computer. Keys that contain an ID, such as a building's, are defined where they're used.
/// </summary>
public static class PlayerPrefsKey
{
    // Installation and restarts
    public const string LocalDeviceId = "LocalDeviceId";
    public const string StartNums = "StartNums";
    public const string InstallDate = "InstallDate";
    public const string RestartReason = "RestartReason";
    public const string CountryCode = "countrycode_cache";

    // Player settings
    public const string UseSystemLanguage = "UseSystemLanguage";
    public const string Language = "Language";
    public const string Quality = "Quality";
    public const string MusicSwitch = "MusicSwitch";
    public const string MusicVolume = "MusicVolume";
    public const string SoundSwitch = "SoundSwitch";
    public const string SoundVolume = "SoundVolume";
    public const string FightOperation = "fightOperation";
    public const string ChatTab = "ChatTab";

    // What the player has already seen
    public const string VipLogin = "vipLogin";
    public const string NewHeroes = "newHero";
    public const string BuildingLevels = "buildingLevel";
    public const string GiftNotice = "GiftNoticeKey";
    public const string AllianceChatRead = "AllianceChatRead";
    public const string ArenaLogLength = "MaxLogIndex";
    public const string ArenaLogLast = "LastLogFight";

    // Decisions that the player still has to make
    public const string NewDraug = "newDraug";

    // Downloads (only on phones)
    public const string UpdateNums = "UpdateNums";
    public const string UpdateFileNums = "updateFileNums";
    public const string BgDoptional_file_size = "BgDoptional_file_size";
    public const string BgDownUnfinished = "BgDownUnfinished";

    // For developers
    public const string FightConsole = "FightConsole";
}
