/*
 * Gives names to the numbers that describe the steps of the tutorial: when a step starts, what it
 * points at, what the player must do, and what happens when it ends. There is no logic here, only
 * independent enums. The values are written out, so a new member can be inserted without shifting
 * the others, but renumbering one changes the meaning of any number that was stored or cast.
 */
namespace VelkGame;

public enum GuideTriggerType
{
    None = 0,
    FirstGame = 1,
    BeforeEnterPve = 2,
    PveAfterLoad = 3,
    PveWaveStart = 4,
    PveWaveEnd = 5,
    PveShowWinResult = 6,
    MainUIShowCityLv = 7,
    MainUIShowPlayerLv = 8,
    PveWaveStarted = 9,
    PveHerosDie = 10,
    BuildBuilding = 11,
    BuildFinish = 12,
    BuildUpgrading = 13,
    BuildUpgraded = 14,
    AccountPre = 15,
}

public enum GuideSegmentState
{
    Idle = 0,
    Check = 1,
    Working = 2,
}

public enum GuideStepType
{
    GuideUI = 0,
    GuideCompose = 1,
}

public enum GuideUITargetType
{
    /// <summary>The step has no target and only shows text.</summary>
    None = -1,
    /// <summary>
    /// Zero is the default of an enum, so a target type that was never set reads as this one and
    /// not as None, which is -1.
    /// </summary>
    UI = 0,
    City = 1,
    Fight = 2,
    Custom = 3,
    CityUi = 4,
    ChessItem = 5,
}

/// <summary>
/// There is no member for "nothing", so an unset value means Click.
/// </summary>
public enum GuideForceType
{
    Click = 0,
    Slide = 1,
}

public enum GuideFairyPosType
{
    HideTip = 0,
    Left = 1,
    Right = 2,
    HideFairy = 3,
}

public enum ForceClickSpecialDelay
{
    None = 0,
    CityCameraStop = 1,
    MainUIMenu = 2,
    MainUIBottom = 3,
    MainUICityPve = 4,
    MainUIBMenu = 5,
    MailRefresh = 6,
    HeroAddSelect = 7,
    SoldierAddSelect = 8,
    HeroInfoList = 9,
    PveDungeonList = 10,
    PveNodeList = 11,
    PveGetter = 12,
    LuckyUIItemReady = 13,
    CityItemAndCamera = 14,
}

public enum GuideStepEndProcess
{
    None = 0,
    ForceCloseUI = 1,
    OpenUI = 2,
    GotoFight = 3,
    GotoMain = 4,
    CityCameraMoveTo = 5,
    CityCameraLook = 6,
    CityItemPauseBuildTime = 7,
    SaveGuideKeyPoint = 8,
    CityItemShowCollect = 9,
    FormationAddHero = 10,
    FormationAddSoldier = 11,
    HeroAddEquipment = 12,
    NodeListPanelScrollList = 13,
    CityItemPauseGradeTime = 14,
    TellLuck = 15,
    ResetBeginFormation = 16,
    CloseUI = 17,
    FightLimit = 18,
    LuckyUIScroll = 19,
    ShowGuideTopTip = 20,
    TrainUIScroll = 21,
    PackageScrollControll = 22,
    UIMainSwitchBottom = 23,
    MainCityFix = 24,
    FightPauseComb = 25,
    SwitchFightMode = 26,
    UISwitchFightMode = 27,
    FightHint = 28,
    PlayBgSound = 29,
}

/// <summary>
/// Starts at 1, so an unset value of 0 matches neither member, and a switch over this type needs a
/// fallback for it.
/// </summary>
public enum GuideDialogueType
{
    SceneDialogue = 1,
    PlotDialogue = 2,
}

public enum GuideDialogueAppearanceType
{
    Left = 0,
    Right = 1,
}

/// <summary>Facial expressions of Tuva, who explains the game in the tutorial.</summary>
public enum GuideFace
{
    None = 0,
    Tell = 1,
    Glad = 2,
    Wow = 3,
    Worry = 4,
    Wink = 5,
    Bold = 6,
}
