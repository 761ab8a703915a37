/*
 * Checks the teams that a new player gets and the rules for saving changed ones. Save sends a
 * single team and returns the server's verdict, and getTeamList shows what was really stored.
 * Formations refer to the player's own heroes by heroId, whereas the configuration is looked up by
 * mHeroId.
 */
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
        // A new player has three heroes, so the last two of the five slots stay 0. That is also
        // why only three soldiers are compared.
        Assert.Equal([.. game.Save.Heroes.Select(hero => hero.heroId), 0, 0], team.heroList);
        Assert.Equal(
            game.Save.Heroes.Select(hero => game.Config.GetRoleListConfig4ID(hero.mHeroId)!.Element),
            team.soldierList.Take(3).Select(GetElement));

        // The slot holds the ID of an owned soldier, which must first be translated to its
        // mWarriorId to find the configuration.
        int GetElement(int soldierId)
        {
            Warrior soldier = game.Save.Soldiers.Single(soldier => soldier.warriorId == soldierId);
            return game.Config.GetSoldierConfigByID(soldier.mWarriorId)!.Element;
        }
    });

    [Fact]
    public void Saved_team_is_kept_after_a_restart()
    {
        int[] heroes = GetHeroes();
        // Groups are separated by "|" and slots by ";". The first group places two heroes and
        // leaves three slots empty.
        var team = new Team
        {
            orderId = 3,
            formation = $"{heroes[0]};{heroes[1]};0;0;0|21;0;0;0;0|0;0;0;0;0",
            fid = 2,
            isDefend = IS_DEFEND.UNDEFENDED,
        };
        Assert.Equal(RESULT.RESULT_SUCCESS, Save(team));

        _player.Restart();
        List<Team> teams = _player.Send(new ClientMessage { getTeamList = new() }).getTeamListReply!.teamList;
        // Saving team 3 must neither add nor reorder teams, so it is found at index 2.
        Assert.Equal([1, 2, 3, 4, 5], teams.Select(team => team.orderId));
        Assert.Equal((team.formation, team.fid), (teams[2].formation, teams[2].fid));
    }

    [Fact]
    public void Invalid_teams_are_refused()
    {
        int[] heroes = GetHeroes();
        // Covers a hero that is used twice, an ID that isn't among the player's heroes, and an
        // orderId beyond the five teams.
        Team[] invalidTeams =
        [
            new() { orderId = 3, formation = $"{heroes[0]};{heroes[0]}", isDefend = IS_DEFEND.UNDEFENDED },
            new() { orderId = 3, formation = "987654", isDefend = IS_DEFEND.UNDEFENDED },
            new() { orderId = 6 },
            // Only one team can attack, and only one can defend.
            new() { orderId = 2, isFightTeam = Team.IS_FIGHT_TEAM.FIGHT_TEAM },
            new() { orderId = 2, isDefend = IS_DEFEND.DEFEND },
        ];
        Assert.All(invalidTeams, team => Assert.Equal(RESULT.RESULT_FAIL_PARAM, Save(team)));

        List<Team> teams = _player.Send(new ClientMessage { getTeamList = new() }).getTeamListReply!.teamList;
        // Team 1 is still the only attacking team, so the refused request didn't take effect.
        Assert.Equal(1, teams.Single(team => team.isFightTeam == Team.IS_FIGHT_TEAM.FIGHT_TEAM).orderId);
    }

    private int[] GetHeroes() => _player.Get<int[]>(game => [.. game.Save.Heroes.Select(hero => hero.heroId)]);

    private RESULT Save(Team team)
    {
        var request = new SetTeam();
        request.team.Add(team);
        return _player.Send(new ClientMessage { setTeam = request }).setTeamReply!.result;
    }
}
