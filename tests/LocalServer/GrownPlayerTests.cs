/*
 * Grows one player by 1, 30 and then 120 further days and checks after each step that all measured
 * numbers have risen. It also sends the player's teams back to the server, which must accept them
 * as valid.
 */
using Client;
using Common;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

public sealed class GrownPlayerTests : IDisposable
{
    private readonly ServerGame _player = new();

    public void Dispose() => _player.Dispose();

    [Fact]
    public void Simulated_progress_grows_with_the_number_of_days_and_leaves_valid_teams()
    {
        // The baseline is the new player, so even a single day has to raise all the numbers.
        int[] before = Measure();
        foreach (int days in (int[])[1, 30, 120])
        {
            _player.Edit(game => game.SimulateProgress(days));
            int[] now = Measure();
            // Zip pairs each number with its previous value, and equality fails too. A number that
            // reaches its maximum early would break this test.
            Assert.All(now.Zip(before), grown => Assert.True(grown.First > grown.Second, $"{days} days: {grown}"));
            before = now;

            List<Team> teams = _player.Send(new ClientMessage { getTeamList = new() }).getTeamListReply!.teamList;
            // Saving the teams unchanged puts them through the server's own validation.
            var saved = new SetTeam();
            saved.team.AddRange(teams);
            Assert.Equal(RESULT.RESULT_SUCCESS, _player.Send(new ClientMessage { setTeam = saved }).setTeamReply!.result);
            // A hero id of 0 marks an empty position, so the first team must be completely filled.
            Assert.Equal(FormationData.Positions, FormationData.Create(teams[0]).heroList.Count(hero => hero != 0));
        }
    }

    /// <summary>Returns numbers that grow with the player's progress.</summary>
    private int[] Measure()
    {
        // Edit returns no value here, so the lambda hands its result over through this captured
        // variable.
        int[] state = [];
        _player.Edit(game => state =
        [
            game.Save.User.level, game.Save.Items.Sum(item => item.count), game.GetUnlockedDungeons().Count,
            game.Save.City.Buildings.Sum(building => building.level), game.Save.City.Technologies.Values.Sum(),
            game.Save.Heroes.Sum(hero => hero.starLevel + hero.qualityLevel), game.Save.Soldiers.Sum(soldier => soldier.level),
        ]);
        return state;
    }
}
