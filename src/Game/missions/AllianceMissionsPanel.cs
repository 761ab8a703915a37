using Common;

namespace MissionsUI;

/// <summary>The missions of the player's alliance, or an invitation to join one.</summary>
public partial class UI_AllianceMissionsPanel
{
    private MissionsDataItem[] nowlist = [];

    private static MissionsModelData Model => PlayerContext.Instance.MissionsModelData;

    protected override void OnBuilt()
    {
        m_MissionsList.SetRowRenderer<UI_MissionsItem>((index, row) => row.UpdateItem(nowlist[index]));
        m_Btn_Refresh.Clicked.Set(RefreshBtnOnClick);
        m_Question.Clicked.Set(() => TipsUtil.OpenHelpTips(Texts.Help, Texts.AllianceMissionsHelp));
        m_AddUnionTip.m_AddUnion.Clicked.Set(() => UIManager.Instance.Open(ComDef.AllianceUI, push: true));
    }

    /// <summary>Shows the missions and the refreshes left, or an invitation if the player isn't in an alliance.</summary>
    public void Refresh()
    {
        bool hasAlliance = PlayerContext.Instance.AllianceModuleData.haveAlliance;
        m_Bg.Visible = m_TitleBg.Visible = m_Question.Visible = hasAlliance;
        m_Refresh.Visible = m_Btn_Refresh.Visible = hasAlliance;
        m_AddUnionTip.Visible = !hasAlliance;
        RefreshJoinButton();
        ShowRefreshesLeft();

        // SortList3 returns the alliance missions. If there are none, m_Titok shows when new ones arrive.
        nowlist = [.. Model.SortList3()];
        bool hasMissions = nowlist.Length > 0;
        m_MissionsList.ItemCount = nowlist.Length;
        m_MissionsList.Visible = m_Refresh_2.Visible = hasAlliance && hasMissions;
        m_Titok.Visible = hasAlliance && !hasMissions;
        Tick();
    }

    private void RefreshJoinButton()
    {
        AllianceHallData? hall = PlayerContext.Instance.cityData.m_AllianceHallData;
        bool isHallLocked = hall is { m_BuildingLockState: EMBuildingLockState.Locked };
        // While the Alliance Hall is locked, the link to the hall only tells the player how to unlock it.
        m_AddUnionTip.m_AddUnion.SetLockReason(isHallLocked ? () => VelkUtil.Goto(JumpType.Alliance) : null);
    }

    private void ShowRefreshesLeft()
    {
        int maxRefreshes = MissionsModelData.GetMaxRefreshCount();
        int refreshesLeft = maxRefreshes - Model.AllianceMissionsFreeRefreshCount;
        string refreshesText = refreshesLeft > 0 ? $"{refreshesLeft}" : ColorUtil.AddColorF(refreshesLeft, "ff0000");
        m_Refresh.Text = Localize(Texts.RefreshesLeft, refreshesText, maxRefreshes);
    }

    public void Tick()
    {
        string timeLeft = Model.AllianceMissionsReset!.TimeLeft;
        m_Refresh_2.Text = Localize(Texts.NewMissionsIn, timeLeft);
        m_Titok.m_Number.Text = timeLeft;
        foreach (UI_MissionsItem row in m_MissionsList.Children.OfType<UI_MissionsItem>()) row.Tick();
    }

    /// <summary>Offers to replace the alliance missions for diamonds, unless the player has reached the daily limit.</summary>
    private static void RefreshBtnOnClick()
    {
        int refreshCount = Model.AllianceMissionsFreeRefreshCount;
        if (refreshCount >= MissionsModelData.GetMaxRefreshCount())
        {
            TipsUtil.OpenTips(Texts.NoRefreshesLeftToday);
            return;
        }

        // The price increases with each refresh on the same day.
        int refreshNumber = refreshCount + 1;
        CommonTimeConsumeConfig? prices = ConfigDataMgr.Instance.GetTimeConsumeConfigByTimes(refreshNumber);
        int price = CityUtil.GetFirstIntInt(prices?.AllianceTaskRefresh).m_Value;

        // If the number of refreshes changes before the player confirms, nothing is bought, because the price has changed, too.
        // The same goes for a new day, because its missions are free.
        DailyReset reset = Model.AllianceMissionsReset!;
        PopUpUtil.Confirm(
            Localize(Texts.AskRefreshMissions, price), BuyRefresh, ok: Texts.Confirm,
            dependsOn: () => (reset.Today, reset.LastResetDate, Model.AllianceMissionsFreeRefreshCount));

        void BuyRefresh()
        {
            if (PlayerContext.CheckDiamonds(price)) Model.RefreshAllianceMission();
        }
    }
}
