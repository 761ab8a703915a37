using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

public sealed partial class PlayerSave
{
    /// <summary>The player's teams, sorted by number.</summary>
    public List<Team> Teams { get; set; } = [];
}

/// <summary>Lists and saves the player's teams.</summary>
internal static class TeamRules
{
    public static void Register(RuleBook rules)
    {
        rules.OnNewPlayer("teams", CreateTeams);
        rules.On<GetTeamList, GetTeamListReply>((game, _) =>
        {
            var reply = new GetTeamListReply { result = RESULT.RESULT_SUCCESS };
            reply.teamList.AddRange(game.Save.Teams);
            return reply;
        });
        rules.On<SetTeam, SetTeamReply>((game, request) => new SetTeamReply { result = SaveTeams(game, request.team) });
    }

    private static void CreateTeams(GameSession game)
    {
        IEnumerable<int> numbers = Enumerable.Range(1, FormationData.TeamCount);
        game.Save.Teams = [.. numbers.Select(number => FormationData.Create(number).Team)];
    }

    /// <summary>
    /// Saves changed teams. A hero can only be in one slot of a team. There must be exactly one attacking and one defending team.
    /// </summary>
    private static RESULT SaveTeams(GameSession game, List<Team> changed)
    {
        List<Team> teams = game.Save.Teams;
        foreach (Team changedTeam in changed)
        {
            // This conversion ensures that the saved team has five hero slots and five soldier slots.
            FormationData team = FormationData.Create(changedTeam);
            int index = teams.FindIndex(other => other.orderId == changedTeam.orderId);
            if (index < 0 || !HasValidHeroes(game, team)) return RESULT.RESULT_FAIL_PARAM;

            teams[index] = team.Team;
        }

        // The teams have already been replaced, but refusing the request restores the old ones.
        int attackingTeams = teams.Count(team => team.isFightTeam == Team.IS_FIGHT_TEAM.FIGHT_TEAM);
        int defendingTeams = teams.Count(team => team.isDefend == IS_DEFEND.DEFEND);
        return attackingTeams == 1 && defendingTeams == 1 ? RESULT.RESULT_SUCCESS : RESULT.RESULT_FAIL_PARAM;
    }

    private static bool HasValidHeroes(GameSession game, FormationData team)
    {
        int[] heroes = [.. team.heroList.Concat(team.helpHeroList).Where(uid => uid != 0)];
        bool hasDuplicates = heroes.Distinct().Count() != heroes.Length;
        return !hasDuplicates && heroes.All(uid => game.FindHero(uid) != null);
    }
}
