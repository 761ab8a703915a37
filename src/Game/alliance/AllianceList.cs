using Common;

namespace UIPrefab;

/// <summary>A list of alliances, which can be searched by name.</summary>
public partial class UI_UIControllerAllianceListUI
{
    private bool _canJoin;

    private static AllianceModuleData Model => PlayerContext.Instance.AllianceModuleData;

    /// <summary>Whether the player is the only member, so that leaving disbands the alliance.</summary>
    private static bool IsOnlyMember =>
        Model.MyAllianceInfoData.allianceMembers.Count == 1 && Model.MyMemberdata?.powerLevel == AllianceModuleData.Leader;

    protected override void OnBuilt()
    {
        m_SearchBtn.Clicked.Set(Search);
        m_SearchText.Submitted.Add(_ => Search());
        m_ExitAllianceBtn.Clicked.Set(ConfirmLeaving);
        m_ListScro.SetRowRenderer<UI_AllianceItem>((index, row) => row.Show(Model.Alliances[index], _canJoin));
    }

    /// <param name="canJoin">Whether the player is looking for an alliance to join.</param>
    public void Show(bool canJoin)
    {
        _canJoin = canJoin;
        m_ExitAllianceBtn.Visible = !canJoin;
        m_ExitAllianceBtn.Title = IsOnlyMember ? Texts.Disband : Texts.Leave;
        Refresh();
    }

    public void Refresh()
    {
        m_NoAlliance.Visible = Model.AreAlliancesLoaded && Model.Alliances.Count == 0;
        m_ListScro.ItemCount = Model.Alliances.Count;
    }

    private void Search()
    {
        string name = m_SearchText.Text.Trim();
        if (_canJoin && name == "")
            Model.GetJoinableAlliances();
        else
            Model.SearchAlliances(name);
        m_ListScro.ScrollToTop();
    }

    private static void ConfirmLeaving()
    {
        if (IsOnlyMember)
            PopUpUtil.Confirm(Texts.AskDisband, Model.SetAllianceRemove, Texts.Disband);
        else
            PopUpUtil.Confirm(Texts.AskLeaveAlliance, Model.SetAllianceQuit, Texts.Leave);
    }
}

public partial class UI_AllianceItem
{
    private int _allianceId;

    private static AllianceModuleData Model => PlayerContext.Instance.AllianceModuleData;

    /// <param name="canJoin">Whether the player is looking for an alliance to join.</param>
    public void Show(Alliance alliance, bool canJoin)
    {
        if (_allianceId != 0 && _allianceId != alliance.allianceId)
        {
            // The list has been reloaded.
            m_JoinBtn.IgnoreLateClicks();
            m_ApplyBtn.IgnoreLateClicks();
        }
        _allianceId = alliance.allianceId;
        alliance.ShowFlag(m_FlagBg, m_FlagIcon, m_NativeIcon);
        m_AllianceName.PlainText = alliance.allianceName;
        m_LeaderName.PlainText = alliance.adminName;
        m_MemberNum.Text = MemberControls.FormatMemberCount(alliance.alliancePeople);
        m_CupNum.Text = $"{alliance.allianceCup}";

        bool isFull = alliance.alliancePeople >= ConfigDataMgr.Instance.AllianceMemberTop;
        JoinButtons.Show(alliance, canJoin && !isFull, m_JoinBtn, m_ApplyBtn, m_Applied);
        m_AllianceBtn.Clicked.Set(() =>
        {
            Model.GetAllianceInfo(isMy: false, alliance.allianceId);
            UIManager.Instance.Open(ComDef.AllianceInfoUI, push: false);
        });
    }
}

internal static class JoinButtons
{
    /// <summary>Shows the button for joining or applying, or a note that the player has already applied.</summary>
    /// <param name="canJoin">Whether the player can join an alliance now. If not, nothing is shown.</param>
    public static void Show(Alliance alliance, bool canJoin, Button joinButton, Button applyButton, Node appliedNote)
    {
        AllianceModuleData model = PlayerContext.Instance.AllianceModuleData;
        bool hasApplied = model.HasAppliedTo(alliance);
        bool isPublic = alliance.joinType == ALLIANCE_JOIN_TYPE.PUBLIC_JOIN;
        appliedNote.Visible = canJoin && hasApplied;
        joinButton.Visible = canJoin && !hasApplied && isPublic;
        applyButton.Visible = canJoin && !hasApplied && !isPublic;

        joinButton.Clicked.Set(Join);
        applyButton.Clicked.Set(Join);

        void Join() => model.SetAllianceJoin(alliance.allianceId);
    }
}
