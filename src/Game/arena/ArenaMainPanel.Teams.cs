using Common;

namespace PVP;

// The player's teams: the defense team in the main view, the five attack teams in the opponent view.
public partial class UI_ArenaMainPanel
{
    /// <summary>ID of the displayed team, starting at 1.</summary>
    private int _team;

    private void SetUpTeams()
    {
        m_TeamList.SetRowRenderer<UI_HeroList>((index, item) =>
            item.Refresh(index, Player.formationModel.GetFormationData(index + 1)));
        m_TeamList.ItemCount = FormationData.TeamCount;
        m_TeamList.PageTurned.Add(_ => SelectAttackTeam(m_TeamList.Page + 1));
    }

    private void ShowTeam()
    {
        m_DuiWu.Text = _isInMain ? Texts.DefenseTeam : Texts.AttackTeam;
        m_HeroList.Visible = _isInMain;
        m_Tab1.Visible = !_isInMain;
        m_TeamList.Visible = !_isInMain;
        if (_isInMain)
            ShowDefenseTeam();
        else
            ShowAttackTeams();
    }

    private void ShowDefenseTeam()
    {
        FormationData? team = Player.formationModel.GetDefFormationData();
        m_HeroList.Refresh(index: 0, team, defends: true);
        ShowTeamInfo(team?.teamId ?? 1, team?.power ?? 0);
    }

    private void ShowAttackTeams()
    {
        FormationModel teams = Player.formationModel;
        for (int i = 0; i < m_TeamList.ItemCount; i++)
        {
            var row = (UI_HeroList)m_TeamList.Item(i)!;
            row.Refresh(i, teams.GetFormationData(i + 1));
        }

        // Teams are numbered from 1, pages from 0.
        int selectedTeam = teams.currPageIndex;
        int page = selectedTeam - 1;
        // Setting the same page again would interrupt a swipe.
        if (m_TeamList.Page != page)
            m_TeamList.Page = page;
        SelectAttackTeam(selectedTeam);
    }

    private static void SelectDefaultTeam() =>
        Player.formationModel.currPageIndex = Player.formationModel.GetDefaultFormationData().teamId;

    /// <summary>Selects the team for the attack. Ignored in the main view, which shows the defense team.</summary>
    private void SelectAttackTeam(int team)
    {
        if (_isInMain) return;

        Player.formationModel.currPageIndex = team;
        for (int i = 0; i < m_Tab1.ItemCount; i++)
        {
            Node unselectedLook = m_Tab1.Item(i)!.Child("n4")!;
            unselectedLook.Visible = i != team - 1;
        }
        ShowTeamInfo(team, Player.formationModel.GetFormationData(team).power);
    }

    private void ShowTeamInfo(int team, int power)
    {
        _team = team;
        m_TeamText.Text = Localize(Texts.Team) + team;
        m_FightPowText.Text = $"{power}";
    }
}
