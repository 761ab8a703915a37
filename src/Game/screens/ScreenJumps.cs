namespace VelkGame;

/// <summary>The jumps that only open a screen. A feature whose way is longer registers its own in their place.</summary>
internal static class ScreenJumps
{
    private const string OpensLater = Texts.FeatureOpensAtCastleLevel;
    private const int StoryMissions = 3;

    public static void AddTo(JumpTable jumps)
    {
        jumps.Register(JumpType.Campaign, (_, _) => UIManager.Instance.MainUITask?.GoTo(MainUITask.Campaign) == true);
        Open(JumpType.Arena, _ =>
        {
            if (IsOpen(City.m_ArenaData)) GoToArena();
        });
        Open(JumpType.Shop, to => Show(ComDef.ShopUI, ("Tag", to[0])));
        Open(JumpType.Heroes, _ => Show(ComDef.DevelopUITask, ("Tag", 1)));
        Open(JumpType.Soldiers, _ => Show(ComDef.DevelopUITask, ("Tag", 2)));
        Open(JumpType.Vip, _ => Show(ComDef.VipMainUI, ("Open", PlayerContext.Instance.vipData.m_VIPLevel)));
        Open(JumpType.LuckyDraw, _ => Show(ComDef.LuckyUITask));
        Open(JumpType.Ranking, _ => Show(ComDef.RankUITask));
        Open(JumpType.Alliance, _ =>
        {
            if (IsOpen(City.m_AllianceHallData)) UIManager.Instance.Open(ComDef.AllianceUI, push: true, "AllianceBoss");
        });
        Open(JumpType.Events, _ => Show(ComDef.Activityies, ("Open", 0)));
        Open(JumpType.Event, to => Show(ComDef.Activityies, ("Open", to[0])));
        Open(JumpType.Missions, to => ShowMissions(to[0]));
        Open(JumpType.MissionsOverThis, to => ShowMissions(to[0]));
        Open(JumpType.BuyVigor, to => PopUpUtil.OpenPopUp_BuyVigor(to[0], false));
        Open(JumpType.BuyVipPoints, _ => UIManager.Instance.Open(ComDef.VipUI, push: false, ("ExpShopOutside", 1)));

        // The screen that they came from stays: the way back leads there.
        void Open(JumpType type, Action<JumpArguments> open) => jumps.Register(type, (to, _) =>
        {
            open(to);
            return false;
        });
    }

    private static CityData City => PlayerContext.Instance.cityData;

    /// <summary>The arena shows the standing that is known; without one, or with an old one, it asks first.</summary>
    private static void GoToArena()
    {
        if (PlayerContext.Instance.arenaData.Endtime > EngineUtil.GetServerTime()) Show(ComDef.ArenaUI);
        else PlayerContext.Instance.GetPvpInfo();
    }

    private static bool IsOpen(BuildingData? building)
    {
        if (building is not { m_BuildingLockState: EMBuildingLockState.Locked }) return true;
        TipsUtil.OpenTips(Words.Of(OpensLater, building.m_UnlockLevel, building.m_BuildingName));
        return false;
    }

    private static void ShowMissions(int tab)
    {
        if (tab == StoryMissions) Show(ComDef.StoryMissionsUI);
        else Show(ComDef.FunctionalMissionsUI, ("Tag", tab));
    }

    private static void Show(string screen, params ReadOnlySpan<(string Key, object? Value)> parameters) =>
        UIManager.Instance.Open(screen, push: true, parameters);
}
