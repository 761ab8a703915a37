using Common;
using Server;

namespace PVP;

/// <summary>Details of the opponent and what's at stake in the fight.</summary>
public partial class UI_ReadyFight
{
    public void Refresh()
    {
        if (PlayerContext.Instance.curTargetArenaData is not { } opponent) return;
        GetPvpTargetReply about = opponent.Reply;
        UserSummary user = opponent.User;
        m_FlagCell.Visible = m_LianMengName.Visible = about.targetFlagDP != 0;
        if (m_FlagCell.Visible) m_FlagCell.Show(about.targetFlagBG, about.targetFlagDP);
        m_LianMengName.PlainText = user.allianceName;
        m_SimpleHead.Show(user.avatar, user.avatarFrame, user.level);
        StaticUtil.AddButtonClick(
            m_SimpleHead, () => PlayerInfoUITask.Open(user.id, about.targetIsRobot != 0), showClickEffect: false);
        m_UserName.PlainText = user.name;
        m_nquanqiu.Visible = m_GlobalRank.Visible =
            about.targetRank > 0 && ArenaRanks.HasRank(PlayerContext.Instance.arenaData.Score);
        m_GlobalRank.Text = $"{about.targetRank}";
        m_Score.Text = $"{about.targetCup}";
        m_Foodstuff.Text = CityUtil.GetFixedResourcesNum(about.showAddFood);
        m_Mineral.Text = CityUtil.GetFixedResourcesNum(about.showAddOre);
        ShowStake(m_WinScore, $"+{about.showWinCup}", about.showWinCup, "good");
        ShowStake(m_LoseScore, $"{about.showLoseCup}", about.showLoseCup, "cream");
        m_FightPowText.Text = $"{opponent.Power}";

        var team = (List)m_Team.Child("List0")!;
        team.RenderRows<UI_HeroCell>((index, cell) => cell.Refresh(index, opponent.Heroes[index]));
        team.ItemCount = opponent.Heroes.Count;
    }

    /// <summary>Shows how many cups are at stake, in gold if there are none.</summary>
    private static void ShowStake(Text text, string label, int cups, string colour)
    {
        text.Text = label;
        text.Color = Theme.Colour(cups == 0 ? "gold" : colour);
    }
}
