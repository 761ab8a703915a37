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

    public void Refresh()
    {
        bool isIn = PlayerContext.Instance.AllianceModuleData.haveAlliance;
        m_Bg.Visible = m_TitleBg.Visible = m_Refresh.Visible = m_Btn_Refresh.Visible = m_Question.Visible = isIn;
        m_AddUnionTip.Visible = !isIn;
        bool isShut = PlayerContext.Instance.cityData.m_AllianceHallData is { m_BuildingLockState: EMBuildingLockState.Locked };
        // Following the link tells the player when the hall is unlocked.
        m_AddUnionTip.m_AddUnion.SetLockReason(isShut ? () => VelkUtil.Goto(JumpType.Alliance) : null);
        int most = MissionsModelData.GetMaxRefreshCount(), left = most - Model.AllianceMissionsFreeRefreshCount;
        m_Refresh.Text = Localize(Texts.RefreshesLeft, left > 0 ? $"{left}" : ColorUtil.AddColorF(left, "ff0000"), most);
        nowlist = [.. Model.SortList3()];
        m_MissionsList.ItemCount = nowlist.Length;
        m_MissionsList.Visible = m_Refresh_2.Visible = isIn && nowlist.Length > 0;
        m_Titok.Visible = isIn && nowlist.Length == 0;
        Tick();
    }

    public void Tick()
    {
        string left = Model.AllianceMissionsReset!.TimeLeft;
        m_Refresh_2.Text = Localize(Texts.NewMissionsIn, left);
        m_Titok.m_Number.Text = left;
        foreach (UI_MissionsItem row in m_MissionsList.Children.OfType<UI_MissionsItem>()) row.Tick();
    }

    private static void RefreshBtnOnClick()
    {
        int used = Model.AllianceMissionsFreeRefreshCount;
        if (used >= MissionsModelData.GetMaxRefreshCount())
        {
            TipsUtil.OpenTips(Texts.NoRefreshesLeftToday);
            return;
        }
        int price =
            CityUtil.GetFirstIntInt(ConfigDataMgr.Instance.GetTimeConsumeConfigByTimes(used + 1)?.AllianceTaskRefresh).m_Value;
        PopUpUtil.Confirm(Localize(Texts.AskRefreshMissions, price), () =>
        {
            if (PlayerContext.CheckDiamonds(price)) Model.RefreshAllianceMission();
        }, ok: Texts.Confirm, dependsOn: () => (Model.AllianceMissionsReset!.Day, Model.AllianceMissionsFreeRefreshCount));
    }
}
