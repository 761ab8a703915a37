using Common;
using Server;

namespace PVP;

/// <summary>Details of the opponent and what's at stake in the fight.</summary>
public partial class UI_ReadyFight
{
    public void Refresh()
    {
        ArenaOpponent? opponent = PlayerContext.Instance.curTargetArenaData;
        if (opponent == null) return;

        ShowOpponent(opponent.User, opponent.Reply);
        ShowStakes(opponent.Reply);
        m_FightPowText.Text = $"{opponent.Power}";

        var team = (List)m_Team.Child("List0")!;
        team.SetRowRenderer<UI_HeroCell>((index, cell) => cell.Refresh(index, opponent.Heroes[index]));
        team.ItemCount = opponent.Heroes.Count;
    }

    private void ShowOpponent(UserSummary user, GetPvpTargetReply reply)
    {
        bool isRobot = reply.targetIsRobot != 0;
        m_SimpleHead.Show(user.avatar, user.avatarFrame, user.level);
        StaticUtil.AddButtonClick(m_SimpleHead, () => PlayerInfoUITask.Open(user.id, isRobot), showClickEffect: false);
        m_UserName.PlainText = user.name;
        m_Score.Text = $"{reply.targetCup}";
        ShowAlliance(user.allianceName, reply.targetFlagBG, reply.targetFlagDP);

        // The opponent's world rank is only shown if the player has enough cups for a world rank, too.
        bool showRank = reply.targetRank > 0 && ArenaRanks.HasEnoughCups(PlayerContext.Instance.arenaData.Score);
        Text worldRankLabel = m_nquanqiu;
        worldRankLabel.Visible = showRank;
        m_GlobalRank.Visible = showRank;
        m_GlobalRank.Text = $"{reply.targetRank}";
    }

    /// <param name="flagSymbol">ID of the symbol on the alliance's flag; 0 if the opponent has no alliance.</param>
    private void ShowAlliance(string name, int flagBackground, int flagSymbol)
    {
        bool hasAlliance = flagSymbol != 0;
        m_LianMengName.Visible = hasAlliance;
        m_LianMengName.PlainText = name;
        m_FlagCell.Visible = hasAlliance;
        if (hasAlliance)
            m_FlagCell.Show(flagBackground, flagSymbol);
    }

    private void ShowStakes(GetPvpTargetReply reply)
    {
        m_Foodstuff.Text = CityUtil.GetFixedResourcesNum(reply.showAddFood);
        m_Mineral.Text = CityUtil.GetFixedResourcesNum(reply.showAddOre);

        // Gold means that no cups are at stake.
        m_WinScore.Text = $"+{reply.showWinCup}";
        m_WinScore.Color = Theme.Color(reply.showWinCup == 0 ? "gold" : "good");
        m_LoseScore.Text = $"{reply.showLoseCup}";
        m_LoseScore.Color = Theme.Color(reply.showLoseCup == 0 ? "gold" : "cream");
    }
}
