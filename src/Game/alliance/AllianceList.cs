using Common;

namespace UIPrefab;

/// <summary>A list of alliances, which can be searched by name.</summary>
public partial class UI_UIControllerAllianceListUI
{
    private bool _joins;

    private static AllianceModuleData Model => PlayerContext.Instance.AllianceModuleData;

    /// <summary>Whether the player is the only member, so that leaving disbands the alliance.</summary>
    private static bool IsAlone =>
        Model.MyAllianceInfoData.allianceMembers.Count == 1 && Model.MyMemberdata?.powerLevel == AllianceModuleData.Leader;

    protected override void OnBuilt()
    {
        m_SearchBtn.Clicked.Set(Search);
        m_SearchText.Submitted.Add(_ => Search());
        m_ExitAllianceBtn.Clicked.Set(Exit);
        m_ListScro.SetRowRenderer<UI_AllianceItem>((index, row) => row.Show(Model.Alliances[index], _joins));
    }

    /// <param name="joins">Whether the player is looking for an alliance to join.</param>
    public void Show(bool joins)
    {
        _joins = joins;
        m_ExitAllianceBtn.Visible = !joins;
        m_ExitAllianceBtn.Title = IsAlone ? Texts.Disband : Texts.Leave;
        Refresh();
    }

    public void Refresh()
    {
        m_NoAlliance.Visible = Model.Alliances.Count == 0;
        m_ListScro.ItemCount = Model.Alliances.Count;
    }

    private void Search()
    {
        string name = m_SearchText.Text.Trim();
        if (_joins && name == "") Model.GetJoinableAlliances();
        else Model.SearchAlliances(name);
        m_ListScro.ScrollToTop();
    }

    private static void Exit()
    {
        (string title, string question, Action leave) = IsAlone
            ? (Texts.Disband, Texts.AskDisband, (Action)Model.SetAllianceRemove)
            : (Texts.Leave, Texts.AskLeaveAlliance, Model.SetAllianceQuit);
        PopUpUtil.Confirm(question, leave, title);
    }
}

public partial class UI_AllianceItem
{
    private static AllianceModuleData Model => PlayerContext.Instance.AllianceModuleData;

    public void Show(Alliance alliance, bool joins)
    {
        alliance.ShowFlag(m_FlagBg, m_FlagIcon, m_NativeIcon);
        m_AllianceName.PlainText = alliance.allianceName;
        m_LeaderName.PlainText = alliance.adminName;
        m_MemberNum.Text = MemberFace.MembersOf(alliance.alliancePeople);
        m_CupNum.Text = $"{alliance.allianceCup}";
        JoinButtons.Show(alliance, joins && alliance.alliancePeople < ConfigDataMgr.Instance.AllianceMemberTop,
            m_JoinBtn, m_ApplyBtn, m_Applied);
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
    /// <param name="offers">Whether the player can join an alliance now. If not, nothing is shown.</param>
    public static void Show(Alliance alliance, bool offers, Button join, Button apply, Node applied)
    {
        bool hasApplied = alliance.joinState == ALLIANCE_MY_STATE.STATE_APPLY;
        applied.Visible = offers && hasApplied;
        join.Visible = offers && !hasApplied && alliance.joinType == ALLIANCE_JOIN_TYPE.PUBLIC_JOIN;
        apply.Visible = offers && !hasApplied && alliance.joinType != ALLIANCE_JOIN_TYPE.PUBLIC_JOIN;
        foreach (Button button in new[] { join, apply })
            button.Clicked.Set(() => PlayerContext.Instance.AllianceModuleData.SetAllianceJoin(alliance.allianceId));
    }
}
