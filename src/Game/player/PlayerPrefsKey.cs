namespace VelkGame;

public static class PlayerPrefsKey
{
    public const string UpdateFileNums = "UpdateFileNums";
    public const string LocalDeviceId = "LocalDeviceId";
    public const string Localuuid = "Localuuid";
    public const string TimeForLunch = "TimeForLunch";
    public const string TimeForSupper = "TimeForSupper";
    public const string NightTreat = "NightTreat";
    public const string MorningShopReloaded = "MorningShopReloaded";
    public const string ArenaRewarded = "ArenaRewarded";
    public const string Showfps = "Showfps";
    public const string BGMMute = "BGMMute";
    public const string HeroIdCachae = "HeroIdCachae";
    public const string RuneDeckLocalName = "RuneDeckLocalName";
    public const string UpcomingRefreshDate = "UpcomingRefreshDate";
    public const string StartNums = "StartNums";
    public const string UpdateNums = "UpdateNums";
    public const string InstallDate = "InstallDate";
    public const string RestartReason = "RestartReason";
    public const string UseSystemLanguage = "UseSystemLanguage";
    public const string Language = "Language";
    public const string SoundMute = "SoundMute";
    public const string RunePageIndex = "RunePageIndex";
    public const string Setting = "Setting";
    public const string NextCanMatchTime = "NextCanMatchTime";
    public const string GiftPackage = "GiftPackage";
    public const string BattleCount = "BattleCount";
    public const string OnlineTime = "OnlineTime";
    public const string BgDoptional_file_size = "BgDoptional_file_size";
    public const string BgDownUnfinished = "BgDownUnfinished";
    public const string FirstRechargeStatus = "FirstRechargeStatus";
    public const string GameLoginDay = "GameLoginDay";
    public const string GameLogin = "GameLogin";
    public const string TodayBattleCount = "TodayBattleCount";
}
