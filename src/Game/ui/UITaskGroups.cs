/*
 * Decides which UI tasks can't stay open together. RegisterAll maps the names in two lists to
 * groups and records which pairs of groups exclude each other; Conflict looks up the groups of two
 * names and checks for that pair. Both collections start empty, so before anything is registered
 * no name is contained and nothing conflicts.
 */
namespace VelkGame.UI;

/// <summary>The names that can be started, each in a group, and the groups that close each other.</summary>
internal sealed class UITaskGroups
{
    /// <summary>
    /// RegisterAll writes the group numbers as literals in its conflict pairs, so a changed value
    /// here has to be changed there too.
    /// </summary>
    private const int PopUps = 3;
    private const int FullScreens = 4;

    private static readonly string[] PopUpNames =
    [
        "ForegroundUITask", ComDef.MainUI, ComDef.LogoMaskUITask, ComDef.SwitchCloudUITask, ComDef.GetItemUI, ComDef.TipsUI,
        ComDef.PopUpUI, ComDef.PlayerUpgradeUITask, ComDef.BoxPreView, ComDef.LuckyObtainTipsUITask, ComDef.ItemOperateUI,
        ComDef.ItemTipsUI, ComDef.FirstChargeUI, ComDef.ResourceLab, ComDef.PopUpPanel, ComDef.UpdatePatchUI,
        ComDef.PopUpPanelWithSkipUITask, ComDef.ObtainingItems, ComDef.TipsPanel, ComDef.PveWinUITask, ComDef.PveLoseUITask,
        ComDef.PvpWinUITask, ComDef.PvpLoseUITask, ComDef.TitanWinUITask, ComDef.TitanLoseUITask, ComDef.DailyCopyUITask,
        ComDef.CopyNodeListUITask, ComDef.PVEUITask, ComDef.DungeonListUITask, ComDef.NodeListPanel, ComDef.NodeDetailPanel,
        ComDef.SweepAway, ComDef.SweepTip, ComDef.ArenaUI, ComDef.RankRewardUITask, ComDef.FightLog, ComDef.JumpItemUI,
        ComDef.ItemTipUI, ComDef.HelpPanel, ComDef.ReConnectUI, ComDef.GuideUI, ComDef.GuideTest, ComDef.PlotDialogue,
        ComDef.SceneDialogue, ComDef.GuideEmptyUITask, ComDef.GuidePopTip, ComDef.FightModify, ComDef.GuideFightModeSelect,
    ];

    /// <summary>
    /// A name found in both lists would end up in this group, because this list is registered last
    /// and overwrites the earlier entry.
    /// </summary>
    private static readonly string[] FullScreenNames =
    [
        "CityUITask", ComDef.FightUITask, ComDef.BackPackUI, ComDef.PlayerSettingUI, ComDef.FormationUITask, ComDef.MailBoxUI,
        ComDef.DevelopUITask, ComDef.DevelopInfoUITask, ComDef.DevelopEquipmentUITask, ComDef.VipUI, ComDef.VipMainUI,
        ComDef.RankUITask, ComDef.ChangeNameUITask, ComDef.LuckyUITask, ComDef.LuckyPreUITask, ComDef.FunctionalMissionsUI,
        ComDef.StoryMissionsUI, ComDef.AllianceUI, ComDef.AllianceHelpUI, ComDef.AllianceSettingUI, ComDef.AllianceBossResultUI,
        ComDef.AllianceInfoUI, ComDef.PlayerInfoUI, ComDef.BuildingLvUpPop, ComDef.Activityies, ComDef.GiftNoticeUITask,
        ComDef.GiftNoticeTipsUITask, ComDef.CardTipsUITask, ComDef.RookieActivityUI, ComDef.FightRewardUI, ComDef.ShopUI,
        ComDef.ChatUI, ComDef.ChangeHead, ComDef.CreateBuildingUITask, ComDef.AdvBuildingUITask, ComDef.MarketUITask,
        ComDef.TrainingUITask, ComDef.BuildingInfoUITask, ComDef.UpgradeBuildingUITask, ComDef.SpeedUpUITask, ComDef.ResearchUITask,
        ComDef.GetItemUITask, ComDef.HeroInfoUITask, ComDef.SoldierInfoUITask, ComDef.HeroDescUITask, ComDef.SkillInfoUITask,
        ComDef.DraugInfoUITask, ComDef.HeroLvUpUITask, ComDef.SoldierLvUpUITask, ComDef.SoldierStarUpUITask, ComDef.RelationUITask,
        ComDef.QualityStarSuccUITask, ComDef.DraugRinseUITask, ComDef.DraugLvUpUITask, ComDef.FragmentExchangeUITask,
        ComDef.FastLvUpUITask, ComDef.SoldierFastLvUpUITask, ComDef.HeroExtendUITask,
    ];

    private readonly Dictionary<string, int> _groups = [];
    /// <summary>
    /// Holds each pair in both orders, so a lookup needs no sorting of the two group numbers.
    /// </summary>
    private readonly HashSet<(int, int)> _conflicts = [];

    public void RegisterAll()
    {
        // Groups 3 and 4 are not paired here, so a full screen and a pop-up can be open together:
        // ComDef.ShopUI (4) against ComDef.TipsUI (3) finds no pair.
        SetUITaskGroupConflict(1, 3);
        SetUITaskGroupConflict(1, 4);
        SetUITaskGroupConflict(1, 5);
        SetUITaskGroupConflict(1, 2);
        SetUITaskGroupConflict(4, 5);
        foreach (string name in PopUpNames) RegisterUITaskWithGroup(name, PopUps);
        foreach (string name in FullScreenNames) RegisterUITaskWithGroup(name, FullScreens);
    }

    /// <summary>
    /// A name has one group; registering it again moves it to the new group instead of throwing.
    /// </summary>
    public void RegisterUITaskWithGroup(string name, int group) => _groups[name] = group;

    public void SetUITaskGroupConflict(int a, int b)
    {
        // A group can't conflict with itself, so starting one full screen doesn't close another
        // through this check.
        if (a == b) return;
        // Conflict tests only the order (started, open). Storing (1, 3) and (3, 1) makes the
        // result the same whichever of the two is started.
        _conflicts.Add((a, b));
        _conflicts.Add((b, a));
    }

    /// <summary>
    /// True only for registered names; Conflict returns false if either name is unregistered.
    /// </summary>
    public bool Contains(string name) => _groups.ContainsKey(name);

    /// <summary>Whether starting <paramref name="name"/> closes <paramref name="other"/>.</summary>
    public bool Conflict(string name, string other) =>
        _groups.TryGetValue(name, out int a) && _groups.TryGetValue(other, out int b) && _conflicts.Contains((a, b));
}
