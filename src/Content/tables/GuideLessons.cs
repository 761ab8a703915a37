using static VelkGame.Content.LessonPart;
using static VelkGame.GuideFace;
using static VelkGame.GuideStepEndProcess;
using static VelkGame.GuideTriggerType;

namespace VelkGame.Content;

/// <summary>A step or command in a tutorial lesson. The texts of a lesson's steps are numbered from 1.</summary>
abstract record LessonPart
{
    /// <summary>Tuva says something. The player taps anywhere to continue.</summary>
    public static LessonPart Say(GuideFace face) => new Speech(face, GuideUITargetType.None, "", ContinueArea.Everywhere);

    /// <summary>Tuva points at a part of a screen. The player taps anywhere to continue.</summary>
    public static LessonPart PointAt(GuideFace face, string target) =>
        new Speech(face, GuideUITargetType.UI, target, ContinueArea.Everywhere);

    /// <summary>The player has to tap a part of a screen.</summary>
    /// <param name="target">
    /// Where to find the part, such as "LuckyUITask|ByName|SureBtn": the screen, the search method, and the part's name or
    /// number.
    /// </param>
    /// <param name="top">Vertical position of Tuva's text; 0 for automatic. Set it if the text would cover the part.</param>
    public static LessonPart Tap(GuideFace face, string target, int top = 0) =>
        new Speech(face, GuideUITargetType.UI, target, Top: top);

    public static LessonPart TapPlot(GuideFace face, int address) => new Speech(face, GuideUITargetType.City, $"{address}|0");

    /// <summary>The player has to tap a button above a building.</summary>
    public static LessonPart TapButtonAbove(GuideFace face, int address, string button) =>
        new Speech(face, GuideUITargetType.CityUi, $"{address}|ByName|{button}");

    /// <summary>Tuva points at a part of the fight screen. The player taps anywhere to continue.</summary>
    public static LessonPart PointAtInFight(GuideFace face, string target) =>
        new Speech(face, GuideUITargetType.Fight, target, ContinueArea.Everywhere);

    /// <summary>
    /// The player has to tap certain items on the board. The target consists of 0 for a special item or 1 for normal ones, 0 to
    /// wait for the end of the round, and the row and column of each item.
    /// </summary>
    public static LessonPart TapItems(GuideFace face, string target) => new Speech(face, GuideUITargetType.ChessItem, target);

    /// <summary>The player has to swap two neighboring items. This step is skipped in tap mode.</summary>
    public static LessonPart SwapItems(GuideFace face, string target) =>
        new Speech(face, GuideUITargetType.ChessItem, target, IsSwap: true);

    public static LessonPart TapInFight(GuideFace face, string target) => new Speech(face, GuideUITargetType.Fight, target);

    public static LessonPart Run(GuideStepEndProcess command, params object[] values) =>
        new Command(string.Join(';', [(int)command, .. values]));

    /// <summary>Plays a dialogue from <see cref="GuideSaga"/>.</summary>
    public static LessonPart PlayDialogue(string name) => new DialogueStep(name);

    public enum ContinueArea
    {
        None = 0,
        Everywhere = 2,
    }

    public sealed record Speech(
        GuideFace Face, GuideUITargetType Kind, string Target, ContinueArea Continue = ContinueArea.None, int Top = 0,
        bool IsSwap = false) : LessonPart;

    public sealed record Command(string Text) : LessonPart;

    public sealed record DialogueStep(string Name) : LessonPart;
}

/// <summary>A tutorial lesson, and the event that starts it.</summary>
sealed record Lesson(string Name, GuideTriggerType Trigger, string Value, params LessonPart[] Parts);

/// <summary>All tutorial lessons.</summary>
static class GuideLessons
{
    /// <summary>Turns off the board's hints while Tuva talks.</summary>
    private const int NoHints = 0;

    /// <summary>ID of the lesson that follows the free lucky draw.</summary>
    private const int LessonAfterDraw = 1010;

    /// <summary>The lessons at the beginning of the game, in the order in which they're played.</summary>
    public static readonly Lesson[] FirstSteps =
    [
        new("arrival", FirstGame, "0",
            Run(SwitchFightMode, 0),
            Run(PlayBgSound, "mu-saga"),
            PlayDialogue("opening"),
            Say(Glad),
            Say(Worry),
            Run(GotoFight, 201010001, 1)),
        new("first-fight", PveWaveStarted, "3;201010001;1;1",
            Run(FightHint, NoHints),
            Say(Tell),
            TapItems(Tell, "1|0|2|3|2|4|2|5"),
            Run(FightHint, NoHints),
            Say(Wow),
            TapItems(Glad, "1|0|0|3|0|4|0|5"),
            TapItems(Bold, "0|0|0|4"),
            Run(FightHint, NoHints),
            TapInFight(Wow, "HeroIdx|0"),
            Say(Wink),
            Run(FightLimit, 0),
            Run(FightHint)),
        new("first-victory", PveShowWinResult, "3;201010001;1",
            Tap(Glad, "PveWinUITask|ByName|Confirm", top: 290),
            Run(ForceCloseUI, "PveWinUITask"),
            Run(GotoMain)),
        new("first-building", MainUIShowCityLv, "1",
            PlayDialogue("four-ride-on"),
            Run(CityCameraMoveTo, 101),
            TapPlot(Tell, 101),
            Tap(Glad, "CreateBuildingUITask|ByName|btnFarmBuild"),
            Tap(Tell, "CreateBuildingUITask|ByName|btnNormalBuild", top: 270)),
        new("building-done", BuildBuilding, "101",
            Run(CityItemPauseBuildTime, 101),
            Run(CityCameraMoveTo, 101),
            TapButtonAbove(Wink, 101, "Free")),
        new("collecting", BuildFinish, "101",
            Run(CityItemShowCollect, 101),
            Run(CityCameraMoveTo, 101),
            TapButtonAbove(Glad, 101, "Collect"),
            Say(Tell)),
        new("heroes", MainUIShowCityLv, "1",
            Tap(Tell, "MainUITask|ByName|Hero"),
            Tap(Glad, "DevelopUITask|HeroItem|2004"),
            Tap(Tell, "HeroInfoUITask|BtnUpgrade|0"),
            Tap(Tell, "HeroLvUpUITask|HeroLvUpByName|BtnAdd", top: 100),
            Tap(Glad, "HeroLvUpUITask|HeroLvUpByName|BtnLevelUp"),
            Say(Wow),
            Run(CloseUI, "HeroLvUpUITask"),
            Tap(Tell, "HeroInfoUITask|BtnBack|0"),
            Tap(Wow, "DevelopUITask|HeroItem|2016"),
            // If the game was closed after this tap, the hero already exists when the lesson starts again. In that case, the tap
            // opens the hero's details, which have to be closed.
            Run(CloseUI, "HeroInfoUITask"),
            Tap(Tell, "DevelopUITask|ByName|BtnFormation"),
            Tap(Tell, "FormationUITask|HeroItemAdd|3"),
            Tap(Worry, "FormationUITask|HeroItemSelectId|2016"),
            Tap(Glad, "FormationUITask|ByName|DownBtn"),
            Tap(Tell, "FormationUITask|ByName|SureBtn"),
            Run(ForceCloseUI, "FormationUITask"),
            Run(ForceCloseUI, "DevelopUITask")),
        new("lucky-draw", MainUIShowCityLv, "1",
            Run(TellLuck, 1),
            Tap(Wink, "MainUITask|ByName|PickingCard"),
            Tap(Tell, "LuckyUITask|LuckyItem|2"),
            Tap(Bold, "LuckyUITask|ByName|BuyBtn1"),
            // Save the progress here. If the lesson started again after a restart, the player would have to pay for the next
            // draw.
            Run(SaveGuideKeyPoint, LessonAfterDraw, 0),
            Tap(Glad, "LuckyUITask|ByName|SureBtn"),
            Run(TellLuck, 0),
            Run(ForceCloseUI, "LuckyUITask")),
        new("play-style", MainUIShowCityLv, "1",
            Say(Tell),
            Run(UISwitchFightMode, "26=0", "26=1")),
        new("first-chapter", MainUIShowCityLv, "1",
            Tap(Tell, "MainUITask|ByName|Fight"),
            Say(Glad),
            Tap(Tell, "PVEUITask|ListItem|0"),
            Tap(Tell, "NodeListPanel|ListItemEnter|0"),
            Tap(Bold, "NodeDetailPanel|ByName|SingleEnter")),
        new("elements", PveWaveStarted, "0;201010001;1;1",
            SwapItems(Tell, "1|0|5|4|6|4"),
            Run(FightHint, NoHints),
            TapInFight(Tell, "ByName|RestrainBg"),
            PointAtInFight(Wink, "ByName|Ring"),
            Run(FightLimit, 0),
            Run(FightHint)),
        new("castle", MainUIShowPlayerLv, "2",
            Run(CityCameraLook, 1),
            TapPlot(Glad, 1),
            TapButtonAbove(Tell, 1, "Upgrade"),
            Tap(Tell, "UpgradeBuildingUITask|ByName|btnStartUpgrade", top: 290)),
        new("castle-done", BuildUpgrading, "1",
            Run(CityItemPauseGradeTime, 1),
            Run(CityCameraMoveTo, 1),
            TapButtonAbove(Wink, 1, "Free")),
        new("farewell", MainUIShowCityLv, "2",
            Say(Wow),
            Tap(Tell, "MainUITask|ByName|Story"),
            Say(Glad)),
    ];

    /// <summary>Short lessons for features that are unlocked later. Each is started by its own event.</summary>
    public static readonly Lesson[] Later =
    [
        // By now, rewards from the story and the missions have given the player enough food to call a hero.
        new("hero-camp", MainUIShowCityLv, "3",
            Run(CityCameraLook, 7),
            TapPlot(Glad, 7),
            TapButtonAbove(Tell, 7, "HeroCampTrain")),
        new("soldier-camp", MainUIShowPlayerLv, "3",
            Run(CityCameraLook, 8),
            TapPlot(Tell, 8),
            TapButtonAbove(Glad, 8, "SoldierCampTrain")),
        new("star-chests", PveShowWinResult, "0;201010001;2",
            PointAt(Wow, "PveWinUITask|ByName|Stars")),
        new("skills", MainUIShowPlayerLv, "3",
            Tap(Glad, "MainUITask|ByName|Hero"),
            Tap(Tell, "DevelopUITask|HeroItemIdx|0"),
            Tap(Tell, "HeroInfoUITask|BtnSkill|0"),
            Tap(Glad, "HeroInfoUITask|SkillAdd|0")),
        new("quality", MainUIShowPlayerLv, "2",
            Tap(Wow, "MainUITask|ByName|Hero"),
            Tap(Tell, "DevelopUITask|HeroItemIdx|0"),
            Tap(Glad, "HeroInfoUITask|NextEquipItem|0")),
        new("missions", MainUIShowPlayerLv, "2",
            Tap(Tell, "MainUITask|ByName|Task")),
        new("academy", MainUIShowCityLv, "3",
            Run(CityCameraLook, 9),
            TapPlot(Tell, 9),
            TapButtonAbove(Glad, 9, "Research")),
        new("skald", MainUIShowCityLv, "3",
            Run(CityCameraLook, 4),
            TapPlot(Glad, 4)),
        new("speed-up", BuildUpgrading, "10;1",
            Run(CityCameraLook, 10),
            TapPlot(Tell, 10),
            TapButtonAbove(Wink, 10, "UpgradeSpeedupByItem")),
        new("five-days", MainUIShowPlayerLv, "4",
            Tap(Glad, "MainUITask|ByName|SevenDay")),
        new("mail", MainUIShowPlayerLv, "5",
            Run(UIMainSwitchBottom, 1),
            Tap(Glad, "MainUITask|ByName|Mail"),
            Run(UIMainSwitchBottom, 0)),
        new("hero-stars", MainUIShowPlayerLv, "5",
            Tap(Glad, "MainUITask|ByName|Hero"),
            Tap(Tell, "DevelopUITask|HeroItemIdx|0"),
            Tap(Wow, "HeroInfoUITask|BtnRiseStar|0")),
        new("market", MainUIShowCityLv, "4",
            Run(CityCameraLook, 3),
            TapPlot(Tell, 3)),
        new("sweep", PveShowWinResult, "0;201010002;1",
            Say(Glad),
            Say(Tell)),
        new("daily-trials", MainUIShowPlayerLv, "12",
            Tap(Tell, "MainUITask|ByName|DailyCopy")),
        new("arena", MainUIShowCityLv, "5",
            Tap(Wow, "MainUITask|ByName|Sports"),
            Tap(Tell, "ArenaUI|ByName|Find")),
        new("defence", MainUIShowPlayerLv, "7",
            Tap(Tell, "MainUITask|ByName|Power"),
            PointAt(Bold, "FormationUITask|ByName|DefineBtn")),
        new("alliance", MainUIShowCityLv, "6",
            Tap(Glad, "MainUITask|ByName|Union"),
            Say(Tell)),
        new("titan", MainUIShowPlayerLv, "8",
            Say(Wow),
            Say(Bold)),
        new("soldier-stars", MainUIShowPlayerLv, "8",
            Tap(Wow, "MainUITask|ByName|Hero"),
            Tap(Tell, "DevelopUITask|ByName|BtnSoldier"),
            Say(Glad)),
        new("draugs", MainUIShowPlayerLv, "10",
            Tap(Worry, "MainUITask|ByName|Hero"),
            Tap(Worry, "DevelopUITask|HeroItemIdx|0"),
            Tap(Worry, "HeroInfoUITask|ByName|BtnDraug"),
            Say(Glad)),
        new("inheritance", MainUIShowPlayerLv, "15",
            Say(Tell),
            Say(Wink)),
        new("helpers", MainUIShowPlayerLv, "15",
            Tap(Tell, "MainUITask|ByName|Power"),
            Tap(Glad, "FormationUITask|AssistHeroItemAdd|0")),
        new("defeat", PveHerosDie, "0;0;0",
            Say(Worry),
            Say(Tell)),
    ];

    /// <summary>
    /// Lessons that explain fights. Each starts when it's first needed. New obstacles first appear alone on a simple board.
    /// </summary>
    public static readonly Lesson[] InFights =
    [
        new("numbers", PveWaveStarted, "0;201010001;2;1",
            PointAtInFight(Tell, "ByName|BoutBg"),
            PointAtInFight(Worry, "MonsterIdx|0|Countdown")),
        new("target", PveWaveStarted, "0;201010001;3;1",
            TapInFight(Bold, "MonsterIdx|0|bgClick")),
        new("auto-battle", PveWaveStarted, "0;201010001;4;1",
            PointAtInFight(Wink, "ByName|AutoBtn")),
        new("special-stones", PveWaveStarted, "0;201010001;5;1",
            Say(Glad)),
        new("ice", PveWaveStarted, "0;201010002;1;1",
            PointAtInFight(Tell, "Stone|ice")),
        new("crate", PveWaveStarted, "0;201020001;1;1",
            PointAtInFight(Tell, "Stone|crate")),
        new("vines", PveWaveStarted, "0;201020003;1;1",
            PointAtInFight(Worry, "Stone|vines")),
        new("chain", PveWaveStarted, "0;201030001;1;1",
            PointAtInFight(Tell, "Stone|chain")),
        new("rock", PveWaveStarted, "0;201050001;1;1",
            PointAtInFight(Bold, "Stone|rock")),
    ];
}
