/*
 * Fills a jump table with one handler per link type, each run when its link is followed. Most
 * handlers go through a helper that opens a screen and turns the outcome into a bool: true if a
 * screen opened, false if not. Links to buildings first pass a lock check, which tells the player
 * the reason and ends the jump.
 */
namespace VelkGame;

/// <summary>Registers the links that simply open a screen. Features with more complex links register their own.</summary>
internal static class ScreenJumps
{
    // Tabs of the screens that the links open.
    private const int HeroesTab = 1, SoldiersTab = 2, StoryMissionsTab = 3;

    public static void RegisterAll(JumpTable jumps)
    {
        // Without a main screen, the null-conditional call yields null, and comparing with true
        // turns that into false.
        jumps.Register(JumpType.Campaign, (_, _) => UIManager.Instance.MainUITask?.GoTo(MainUITask.Campaign) == true);
        jumps.Register(JumpType.Arena, (_, _) => CheckUnlocked(City.m_ArenaData) && OpenScreen(ComDef.ArenaUI));
        // Reads the first argument unchecked, so whoever follows this link must supply a tab.
        jumps.Register(JumpType.Shop, (arguments, _) => OpenScreen(ComDef.ShopUI, ("Tag", arguments[0])));
        jumps.Register(JumpType.Heroes, (_, _) => OpenScreen(ComDef.DevelopUITask, ("Tag", HeroesTab)));
        jumps.Register(JumpType.Soldiers, (_, _) => OpenScreen(ComDef.DevelopUITask, ("Tag", SoldiersTab)));
        jumps.Register(JumpType.Vip, (_, _) => OpenScreen(ComDef.VipMainUI, ("Open", PlayerContext.Instance.vipData.m_VIPLevel)));
        jumps.Register(JumpType.LuckyDraw, (_, _) => OpenScreen(ComDef.LuckyUITask));
        jumps.Register(JumpType.Ranking, (_, _) => OpenScreen(ComDef.RankUITask));
        jumps.Register(JumpType.Alliance, (_, _) => CheckUnlocked(City.m_AllianceHallData) && OpenAlliance());
        jumps.Register(JumpType.Events, (_, _) => OpenScreen(ComDef.Activityies, ("Open", 0)));
        jumps.Register(JumpType.Event, (arguments, _) => OpenScreen(ComDef.Activityies, ("Open", arguments[0])));
        jumps.Register(JumpType.Missions, (arguments, _) => OpenMissions(arguments[0]));

        // These links don't close the screen that contains them.
        jumps.Register(JumpType.BuyVigor, (arguments, _) =>
        {
            PopUpUtil.OpenPopUp_BuyVigor(arguments[0], fromPackage: false);
            return false;
        });
        jumps.Register(JumpType.BuyVipPoints, (_, _) =>
        {
            UIManager.Instance.Open(ComDef.VipUI, push: false, ("ExpShopOutside", 1));
            return false;
        });
        jumps.Register(JumpType.MissionsOnTop, (arguments, _) =>
        {
            // The result is dropped on purpose: it's true when the missions open, which would
            // close the containing screen.
            OpenMissions(arguments[0]);
            return false;
        });
    }

    /// <summary>
    /// Evaluated at each use, so handlers registered once still see the current city data.
    /// </summary>
    private static CityData City => PlayerContext.Instance.cityData;

    /// <summary>
    /// A null building counts as unlocked, because the pattern below matches only an existing
    /// building in the locked state.
    /// </summary>
    private static bool CheckUnlocked(BuildingData? building)
    {
        bool isLocked = building is { m_BuildingLockState: EMBuildingLockState.Locked };
        if (isLocked)
            TipsUtil.OpenTips(Localize(Texts.FeatureOpensAtCastleLevel, building!.m_UnlockLevel, building.m_BuildingName));
        return !isLocked;
    }

    private static bool OpenAlliance() => UIManager.Instance.Open(ComDef.AllianceUI, push: true, mode: "AllianceBoss") != null;

    /// <summary>
    /// Tab 3 has its own screen and passes no tag; any other number, such as 1, is handed on as the
    /// tag.
    /// </summary>
    private static bool OpenMissions(int tab) =>
        tab == StoryMissionsTab ? OpenScreen(ComDef.StoryMissionsUI) : OpenScreen(ComDef.FunctionalMissionsUI, ("Tag", tab));

    private static bool OpenScreen(string screen, params ReadOnlySpan<(string Key, object? Value)> parameters) =>
        UIManager.Instance.Open(screen, push: true, parameters) != null;
}
