namespace VelkGame;

/// <summary>Registers the links that simply open a screen. Features with more complex links register their own.</summary>
internal static class ScreenJumps
{
    private const string OpensLater = Texts.FeatureOpensAtCastleLevel;
    private const int StoryMissions = 3;

    public static void AddTo(JumpTable jumps)
    {
        jumps.Register(JumpType.Campaign, (_, _) => UIManager.Instance.MainUITask?.GoTo(MainUITask.Campaign) == true);
        jumps.Register(JumpType.Arena, (_, _) => IsOpen(City.m_ArenaData) && Show(ComDef.ArenaUI));
        jumps.Register(JumpType.Shop, (to, _) => Show(ComDef.ShopUI, ("Tag", to[0])));
        jumps.Register(JumpType.Heroes, (_, _) => Show(ComDef.DevelopUITask, ("Tag", 1)));
        jumps.Register(JumpType.Soldiers, (_, _) => Show(ComDef.DevelopUITask, ("Tag", 2)));
        jumps.Register(JumpType.Vip, (_, _) => Show(ComDef.VipMainUI, ("Open", PlayerContext.Instance.vipData.m_VIPLevel)));
        jumps.Register(JumpType.LuckyDraw, (_, _) => Show(ComDef.LuckyUITask));
        jumps.Register(JumpType.Ranking, (_, _) => Show(ComDef.RankUITask));
        jumps.Register(JumpType.Alliance, (_, _) => IsOpen(City.m_AllianceHallData)
            && UIManager.Instance.Open(ComDef.AllianceUI, push: true, "AllianceBoss") != null);
        jumps.Register(JumpType.Events, (_, _) => Show(ComDef.Activityies, ("Open", 0)));
        jumps.Register(JumpType.Event, (to, _) => Show(ComDef.Activityies, ("Open", to[0])));
        jumps.Register(JumpType.Missions, (to, _) => ShowMissions(to[0]));
        // These links don't close the screen that contains them.
        jumps.Register(JumpType.BuyVigor, (to, _) =>
        {
            PopUpUtil.OpenPopUp_BuyVigor(to[0], false);
            return false;
        });
        jumps.Register(JumpType.BuyVipPoints, (_, _) =>
        {
            UIManager.Instance.Open(ComDef.VipUI, push: false, ("ExpShopOutside", 1));
            return false;
        });
        jumps.Register(JumpType.MissionsOnTop, (to, _) => ShowMissions(to[0]) && false);
    }

    private static CityData City => PlayerContext.Instance.cityData;

    private static bool IsOpen(BuildingData? building)
    {
        if (building is not { m_BuildingLockState: EMBuildingLockState.Locked }) return true;
        TipsUtil.OpenTips(Localize(OpensLater, building.m_UnlockLevel, building.m_BuildingName));
        return false;
    }

    private static bool ShowMissions(int tab) =>
        tab == StoryMissions ? Show(ComDef.StoryMissionsUI) : Show(ComDef.FunctionalMissionsUI, ("Tag", tab));

    private static bool Show(string screen, params ReadOnlySpan<(string Key, object? Value)> parameters) =>
        UIManager.Instance.Open(screen, push: true, parameters) != null;
}
