using Client;
using Common;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

public sealed class TeamRulesTests : IDisposable
{
    private readonly ServerGame _player = new();

    public void Dispose() => _player.Dispose();

    [Fact]
    public void New_players_have_a_team_of_heroes_with_matching_soldiers() => _player.Edit(game =>
    {
        FormationData team = FormationData.Create(game.Save.Teams[0]);
        Assert.Equal([.. game.Save.Heroes.Select(hero => hero.heroId), 0, 0], team.heroList);
        Assert.Equal(
            game.Save.Heroes.Select(hero => game.Config.GetRoleListConfig4ID(hero.mHeroId)!.Element),
            team.soldierList.Take(3).Select(uid => game.Config.GetSoldierConfigByID(
                game.Save.Soldiers.Find(soldier => soldier.warriorId == uid)?.mWarriorId ?? 0)?.Element ?? 0));
    });

    [Fact]
    public void Valid_teams_are_saved_and_invalid_ones_are_refused()
    {
        List<Hero> held = _player.Send(new ClientMessage { getHeroList = new() }).getHeroListReply!.hero;
        int[] heroes = [.. held.Select(hero => hero.heroId)];
        string formation = $"{heroes[0]};{heroes[1]};0;0;0|21;0;0;0;0|0;0;0;0;0";
        var wanted = new Team { orderId = 3, formation = formation, fid = 2, isDefend = IS_DEFEND.UNDEFENDED };
        Assert.Equal(RESULT.RESULT_SUCCESS, Save(wanted));
        foreach (string impossible in (string[])[$"{heroes[0]};{heroes[0]}", "987654"])
        {
            var team = new Team { orderId = 3, formation = impossible, isDefend = IS_DEFEND.UNDEFENDED };
            Assert.Equal(RESULT.RESULT_FAIL_PARAM, Save(team));
        }
        Assert.Equal(RESULT.RESULT_FAIL_PARAM, Save(new Team { orderId = 2, isDefend = IS_DEFEND.DEFEND }));
        Assert.Equal(RESULT.RESULT_FAIL_PARAM, Save(new Team { orderId = 6 }));
        Assert.Equal(RESULT.RESULT_FAIL_PARAM, Save(new Team { orderId = 2, isFightTeam = Team.IS_FIGHT_TEAM.FIGHT_TEAM }));

        _player.Restart();
        List<Team> teams = _player.Send(new ClientMessage { getTeamList = new() }).getTeamListReply!.teamList;
        Assert.Equal([1, 2, 3, 4, 5], teams.Select(team => team.orderId));
        Assert.Equal((wanted.formation, wanted.fid), (teams[2].formation, teams[2].fid));
        Assert.Equal([1], teams.Where(team => team.isFightTeam == Team.IS_FIGHT_TEAM.FIGHT_TEAM).Select(team => team.orderId));
    }

    private RESULT Save(Team team)
    {
        var request = new SetTeam();
        request.team.Add(team);
        return _player.Send(new ClientMessage { setTeam = request }).setTeamReply!.result;
    }
}
