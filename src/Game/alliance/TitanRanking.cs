using Common;

namespace UIPrefab;

/// <summary>The members' damage to the Titan, and the reward for each rank.</summary>
public partial class UI_Panel_InjuryStatistics
{
    private static AllianceModuleData Model => PlayerContext.Instance.AllianceModuleData;

    protected override void OnBuilt()
    {
        m_BackBtn.Clicked.Set(() => Visible = false);
        m_HitReward.Clicked.Set(() =>
        {
            string? reward = ConfigDataMgr.Instance.AllianceBossInfoConfigs.Value?[Model.star]?.KillAward;
            TitanRankRow.OpenRewardPreview(reward, Texts.VictoryReward);
        });
        m_ListScro.SetRowRenderer<UI_InjuryRankItem2>((index, row) =>
            TitanRankRow.Show(row, index + 1, Model.AllianceTitanRanks[index], Model.star));
    }

    public void Refresh()
    {
        m_ListScro.ItemCount = Model.AllianceTitanRanks.Count;
        m_NoItem.Visible = m_ListScro.ItemCount == 0;
    }
}

public partial class UI_InjuryRankItem : ITitanRankRow;

public partial class UI_InjuryRankItem2 : ITitanRankRow;

internal interface ITitanRankRow : IMemberAvatar
{
    Group m_Rank1 { get; }
    Group m_Rank2 { get; }
    Group m_Rank3 { get; }
    Group m_PlainRank { get; }
    Text m_RankText { get; }
    Text m_MemberLv { get; }
    Text m_MemberName { get; }
    Text m_InjuryNum { get; }
    Button m_Box1 { get; }
    Button m_Box2 { get; }
    Button m_Box3 { get; }
    Button m_Box4 { get; }
}

internal static class TitanRankRow
{
    /// <param name="position">Position in the list, starting at 1.</param>
    /// <param name="titanLevel">Level of the Titan, which determines the rewards.</param>
    public static void Show(ITitanRankRow row, int position, AllianceTitanRank rank, int titanLevel)
    {
        Button[] rewardBoxes = [row.m_Box1, row.m_Box2, row.m_Box3, row.m_Box4];
        foreach (Button box in rewardBoxes)
            box.Clicked.Set(OpenReward);

        // The first three ranks have their own badges and reward boxes.
        ShowRankControl(rank.rankNumber, row.m_Rank1, row.m_Rank2, row.m_Rank3, row.m_PlainRank);
        ShowRankControl(rank.rankNumber, rewardBoxes);
        row.m_RankText.Text = $"{position}";
        row.m_InjuryNum.Text = $"{rank.attackDamage}";

        AllianceMember? member = rank.allianceMember;
        if (member == null) return;

        row.ShowAvatar(member.avatar, member.avatarFrame);
        row.m_MemberLv.Text = $"{member.userLevel}";
        row.m_MemberName.PlainText = member.userName;

        void OpenReward()
        {
            string? reward = ConfigDataMgr.Instance.GetTitanRankReward(titanLevel, rank.rankNumber);
            OpenRewardPreview(reward, Texts.RankingReward);
        }
    }

    /// <summary>
    /// Shows the control for a rank and hides the others. The last control is for all ranks that don't have one of their own.
    /// </summary>
    public static void ShowRankControl(int rank, params Node[] controls)
    {
        bool hasOwnControl = rank >= 1 && rank < controls.Length;
        int shown = hasOwnControl ? rank - 1 : controls.Length - 1;
        for (int i = 0; i < controls.Length; i++)
            controls[i].Visible = i == shown;
    }

    /// <summary>Opens a preview of a reward.</summary>
    public static void OpenRewardPreview(string? reward, string title)
    {
        if (reward == null) return;

        // Use the VIP screen's pop-up for the contents of chests.
        UIManager.Instance.Open(
            ComDef.VipUI, push: false,
            ("ChestInfoOutside", CityUtil.GetIntInt(reward)), ("ChestInfoName", title), ("HasGet", false));
    }
}
