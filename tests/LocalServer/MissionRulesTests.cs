using Client;
using Common;
using Server;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

public sealed class MissionRulesTests : IDisposable
{
    private const CURRENCY_TYPE Diamonds = CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND;

    private readonly ServedPlayer _player = new();

    public void Dispose() => _player.Dispose();

    [Fact]
    public void What_a_day_asks_for_counts_once_and_its_chests_open_once_a_day()
    {
        Assert.Equal(0, Daily().score);
        _player.Edit(game => game.Report(Deed.Drawn, amount: 1));
        UpdateMissionReply told = Ask(new() { getVigorPoint = new() }).updateMissionReply!;
        Assert.Equal(10, told.dailyScore);
        Assert.Contains(
            told.missionList, mission => mission is { type: (int)MissionType.Daily, status: (int)MissionStatus.Done });
        _player.Edit(game => game.Report(Deed.Drawn, amount: 5));
        Assert.Equal(10, Daily().score);

        Assert.Equal(RESULT.RESULT_SUCCESS, OpenChest(0));
        Assert.Equal(RESULT.MISSION_FAIL_REWARD_GET, OpenChest(0));
        Assert.Equal(RESULT.MISSION_FAIL_NO_FINISH, OpenChest(1));

        _player.Clock.Advance(TimeSpan.FromDays(1));
        Daily();
        _player.Edit(game => game.Report(Deed.Drawn, amount: 1));
        Ask(new() { getVigorPoint = new() });
        Assert.Equal(RESULT.RESULT_SUCCESS, OpenChest(0));

        RESULT OpenChest(int place) => Ask(new() { scoreChestExchange = new() { configId = place } }).scoreChestExchangeReply!.result;
    }

    [Fact]
    public void Midnight_begins_anew_and_sends_what_was_left()
    {
        Daily();
        _player.Edit(game => game.Report(Deed.Drawn));
        Ask(new() { getVigorPoint = new() });
        _player.Clock.Advance(TimeSpan.FromDays(1));
        Assert.Equal(0, Daily().score);
        Assert.All(
            Daily().missionList, mission => Assert.Equal((0, (int)MissionStatus.Doing), (mission.progress, mission.status)));
        Assert.Equal(1, _player.Ask(game => game.Save.Letters.Count(letter => letter.Kind == "chests-left")));
    }

    [Fact]
    public void What_is_built_counts_as_soon_as_its_time_is_over()
    {
        Ask(new() { getStoryMissions = new() });
        RESULT built = Ask(new() { setPlayerBuildingCreate = new() { baseId = 101, buildingId = (int)EMBuildingType.Farmland } })
            .setPlayerBuildingCreateReply!.result;
        Assert.Equal(RESULT.RESULT_SUCCESS, built);
        _player.Clock.Advance(TimeSpan.FromMinutes(1));
        Assert.Contains(
            Ask(new() { getVigorPoint = new() }).updateMissionReply!.missionList,
            mission => mission is { type: (int)MissionType.Story, status: (int)MissionStatus.Done });
    }

    [Fact]
    public void Jobs_run_one_at_a_time_and_haste_has_its_price()
    {
        _player.Edit(game => game.Save.Alliance.Own = new Alliance());
        List<Missions> jobs = Ask(new() { getAllianceMissions = new() }).getAllianceMissionsReply!.missionList;
        Assert.True(jobs.Count >= 4);
        Assert.Equal(RESULT.RESULT_SUCCESS, Start(jobs[0]));
        Assert.Equal(RESULT.MISSION_FAIL_STATUS, Start(jobs[1]));
        Assert.Equal(RESULT.MISSION_FAIL_NO_FINISH, Claim(jobs[0]));

        _player.Edit(game => game.Give(Diamonds, 1000));
        int held = _player.Ask(game => game.Amount(Diamonds));
        Assert.Equal(RESULT.RESULT_SUCCESS, Ask(new() { speedAllianceMission = new() { instanceId = jobs[0].missionId } }).speedAllianceMissionReply!.result);
        Assert.InRange(held - _player.Ask(game => game.Amount(Diamonds)), 1, 240);
        Assert.Equal(RESULT.RESULT_SUCCESS, Claim(jobs[0]));
        Assert.Equal(RESULT.MISSION_FAIL_REWARD_GET, Claim(jobs[0]));
        Assert.Equal(RESULT.RESULT_SUCCESS, Start(jobs[1]));

        RESULT Start(Missions job) => Ask(new() { startAllianceMission = new() { instanceId = job.missionId } }).startAllianceMissionReply!.result;
        RESULT Claim(Missions job) => Ask(new() { missionAward = new() { instanceId = job.missionId } }).missionAwardReply!.result;
    }

    private GetDailyMissionsReply Daily() => Ask(new() { getDailyMissions = new() }).getDailyMissionsReply!;

    private ServerMessage Ask(ClientMessage request) => _player.Answer(request);
}
