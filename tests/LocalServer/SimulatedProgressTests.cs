/*
 * Simulates 1, 30 and 120 days of progress on the same player, one after the other. One test
 * compares measurements between the steps, the other sends the resulting teams back to the server.
 */
using Client;
using Common;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

public sealed class SimulatedProgressTests : IDisposable
{
    private readonly ServerGame _player = new();

    public void Dispose() => _player.Dispose();

    [Fact]
    public void Simulated_progress_grows_with_the_number_of_days()
    {
        int[] before = MeasureProgress();
        foreach (int days in (int[])[1, 30, 120])
        {
            _player.Edit(game => game.SimulateProgress(days));
            int[] now = MeasureProgress();
            // Zip pairs the numbers by position, and each must rise: a level that stays at 5 fails
            // even if the other numbers grow.
            Assert.All(
                now.Zip(before),
                values => Assert.True(values.First > values.Second, $"After {days} days, {values.Second} became {values.First}"));
            before = now;
        }
    }

    [Fact]
    public void Simulated_progress_creates_a_complete_team_that_can_be_saved()
    {
        foreach (int days in (int[])[1, 30, 120])
        {
            _player.Edit(game => game.SimulateProgress(days));
            List<Team> teams = _player.Send(new ClientMessage { getTeamList = new() }).getTeamListReply!.teamList;
            // A 0 marks an empty slot, so this count proves that the first team is full.
            Assert.Equal(FormationData.SlotCount, FormationData.Create(teams[0]).heroList.Count(hero => hero != 0));

            // The server must accept its own teams unchanged, or the player couldn't save them.
            var request = new SetTeam();
            request.team.AddRange(teams);
            Assert.Equal(RESULT.RESULT_SUCCESS, _player.Send(new ClientMessage { setTeam = request }).setTeamReply!.result);
        }
    }

    /// <summary>Returns numbers that grow with the player's progress.</summary>
    private int[] MeasureProgress() => _player.Get<int[]>(game =>
    [
        game.Save.User.level,
        game.Save.Items.Sum(item => item.count),
        game.GetUnlockedDungeons().Count,
        game.Save.City.Buildings.Sum(building => building.level),
        game.Save.City.Technologies.Values.Sum(),
        game.Save.Heroes.Sum(hero => hero.starLevel + hero.qualityLevel),
        game.Save.Soldiers.Sum(soldier => soldier.level),
    ]);
}
