namespace VelkGame;

/// <summary>
/// What the game remembers on this machine. Keys that go on with the number of a player, a building or a trial stand where they
/// are made.
/// </summary>
public static class PlayerPrefsKey
{
    // From start to start
    public const string LocalDeviceId = "LocalDeviceId";
    public const string StartNums = "StartNums";
    public const string InstallDate = "InstallDate";
    public const string RestartReason = "RestartReason";
    public const string CountryCode = "countrycode_cache";

    // Choices of the player
    public const string UseSystemLanguage = "UseSystemLanguage";
    public const string Language = "Language";
    public const string Quality = "Quality";
    public const string MusicSwitch = "MusicSwitch";
    public const string MusicVolume = "MusicVolume";
    public const string SoundSwitch = "SoundSwitch";
    public const string SoundVolume = "SoundVolume";
    public const string FightOperation = "fightOperation";
    public const string ChatTab = "ChatTab";

    // What he has seen
    public const string VipLogin = "vipLogin";
    public const string NewHeroes = "newHero";
    public const string BuildingLevels = "buildingLevel";
    public const string GiftNotice = "GiftNoticeKey";
    public const string AllianceChatRead = "AllianceChatRead";
    public const string ArenaLogLength = "MaxLogIndex";
    public const string ArenaLogLast = "LastLogFight";

    // What he hasn't decided yet
    public const string NewDraug = "newDraug";

    // Downloads, which only phones have
    public const string UpdateNums = "UpdateNums";
    public const string UpdateFileNums = "updateFileNums";
    public const string BgDoptional_file_size = "BgDoptional_file_size";
    public const string BgDownUnfinished = "BgDownUnfinished";

    // For developers
    public const string FightConsole = "FightConsole";
}
