using Client;
using Common;
using Server;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

public sealed class MissionRulesTests : IDisposable
{
    private const CURRENCY_TYPE Diamonds = CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND;

    private readonly ServerGame _player = new();

    public void Dispose() => _player.Dispose();

    [Fact]
    public void Daily_missions_count_once_and_chests_can_be_opened_once_a_day()
    {
        Assert.Equal(0, Daily().score);
        _player.Edit(game => game.Report(PlayerEvent.CardsDrawn, amount: 1));
        UpdateMissionReply told = Ask(new() { getVigorPoint = new() }).updateMissionReply!;
        Assert.Equal(10, told.dailyScore);
        Assert.Contains(
            told.missionList, mission => mission is { type: (int)MissionType.Daily, status: (int)MissionStatus.Completed });
        _player.Edit(game => game.Report(PlayerEvent.CardsDrawn, amount: 5));
        Assert.Equal(10, Daily().score);

        Assert.Equal(RESULT.RESULT_SUCCESS, OpenChest(0));
        Assert.Equal(RESULT.MISSION_FAIL_REWARD_GET, OpenChest(0));
        Assert.Equal(RESULT.MISSION_FAIL_NO_FINISH, OpenChest(1));
        // The points of all missions add up. Now there are more than the 20 for the second chest.
        _player.Edit(game => game.Report(PlayerEvent.BuildingCompleted));
        Ask(new() { getVigorPoint = new() });
        Assert.Equal((25, RESULT.RESULT_SUCCESS), (Daily().score, OpenChest(1)));
        Assert.Equal(2, _player.Get(game => game.Save.Done[MissionKind.MissionsDone]));

        _player.Clock.Advance(TimeSpan.FromDays(1));
        Daily();
        Assert.DoesNotContain("chests-left", Letters().Select(letter => letter.Kind));
        _player.Edit(game => game.Report(PlayerEvent.CardsDrawn, amount: 1));
        Ask(new() { getVigorPoint = new() });
        Assert.Equal(RESULT.RESULT_SUCCESS, OpenChest(0));

        RESULT OpenChest(int place) => Ask(new() { scoreChestExchange = new() { configId = place } }).scoreChestExchangeReply!.result;
    }

    [Fact]
    public void Daily_missions_restart_at_midnight_and_unopened_chests_are_sent_by_mail()
    {
        Daily();
        _player.Edit(game => game.Report(PlayerEvent.CardsDrawn));
        Ask(new() { getVigorPoint = new() });
        _player.Clock.Advance(TimeSpan.FromDays(1));
        Assert.Equal(0, Daily().score);
        Assert.All(
            Daily().missionList, mission => Assert.Equal((0, (int)MissionStatus.InProgress), (mission.progress, mission.status)));
        Assert.Equal(
            ServerGame.FormatItems(CityUtil.GetIntInt(MissionUtil.GetDailyChests(new ConfigDataMgr(), castle: 1)[0].Award)),
            ServerGame.FormatItems(Letters().Single(letter => letter.Kind == "chests-left").Items
                .Select(item => new IntInt(item.configId, item.count))));
    }

    [Fact]
    public void Building_completes_a_story_mission_as_soon_as_it_is_finished()
    {
        Ask(new() { getStoryMissions = new() });
        RESULT built = Ask(new() { setPlayerBuildingCreate = new() { baseId = 101, buildingId = (int)EMBuildingType.Farmland } })
            .setPlayerBuildingCreateReply!.result;
        Assert.Equal(RESULT.RESULT_SUCCESS, built);
        _player.Clock.Advance(TimeSpan.FromMinutes(1));
        Assert.Contains(
            Ask(new() { getVigorPoint = new() }).updateMissionReply!.missionList,
            mission => mission is { type: (int)MissionType.Story, status: (int)MissionStatus.Completed });
    }

    [Fact]
    public void Alliance_jobs_run_one_at_a_time_and_can_be_finished_for_diamonds()
    {
        _player.Edit(game => game.Save.Alliance.Own = new Alliance());
        List<Missions> jobs = Ask(new() { getAllianceMissions = new() }).getAllianceMissionsReply!.missionList;
        Assert.True(jobs.Count >= 4);
        Assert.Equal(RESULT.RESULT_SUCCESS, Start(jobs[0]));
        Assert.Equal(RESULT.MISSION_FAIL_STATUS, Start(jobs[1]));
        Assert.Equal(RESULT.MISSION_FAIL_NO_FINISH, Claim(jobs[0]));

        _player.Edit(game => game.Give(Diamonds, 1000));
        int held = _player.Get(game => game.Amount(Diamonds));
        Assert.Equal(RESULT.RESULT_SUCCESS, Ask(new() { speedAllianceMission = new() { instanceId = jobs[0].missionId } }).speedAllianceMissionReply!.result);
        Assert.InRange(held - _player.Get(game => game.Amount(Diamonds)), 1, 240);
        Assert.Equal(RESULT.RESULT_SUCCESS, Claim(jobs[0]));
        Assert.Equal(RESULT.MISSION_FAIL_REWARD_GET, Claim(jobs[0]));
        Assert.Equal(RESULT.RESULT_SUCCESS, Start(jobs[1]));

        // New jobs replace all others except the running one.
        List<Missions> renewed = Ask(new() { refreshAllianceMission = new() }).refreshAllianceMissionReply!.missionList;
        Assert.Equal((jobs.Count, (int)MissionStatus.InProgress),
            (renewed.Count, renewed.Find(job => job.missionId == jobs[1].missionId)?.status));
        AllianceTaskListConfig row = new ConfigDataMgr().AllianceTaskListConfigs.Value![jobs[1].configId]!;
        _player.Clock.Advance(TimeSpan.FromSeconds(row.FinishTime));
        Ask(new() { getVigorPoint = new() });
        Assert.Equal(
            ServerGame.FormatItems(CityUtil.GetIntInt(row.Award)),
            _player.SendAndGetChanges(new() { missionAward = new() { instanceId = jobs[1].missionId } }));
        _player.Clock.Advance(TimeSpan.FromDays(1));
        Assert.Equal(jobs.Count, Ask(new() { getAllianceMissions = new() }).getAllianceMissionsReply!.missionList.Count);
        Assert.Equal(
            [.. Enumerable.Repeat(RESULT.RESULT_SUCCESS, 5), RESULT.MISSION_FAIL_REFRESH_NO_ENOUGH],
            Enumerable.Range(0, 6).Select(_ =>
                Ask(new() { refreshAllianceMission = new() }).refreshAllianceMissionReply!.result));
        // At the highest VIP levels, jobs are finished instantly.
        Missions offered = Ask(new() { getAllianceMissions = new() }).getAllianceMissionsReply!.missionList[0];
        Assert.Equal(RESULT.MISSION_FAIL_NO_FINISH, Claim(offered));
        _player.Edit(game => game.Give(CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP, 10_000_000));
        Assert.Equal(RESULT.RESULT_SUCCESS, Claim(offered));

        RESULT Start(Missions job) => Ask(new() { startAllianceMission = new() { instanceId = job.missionId } }).startAllianceMissionReply!.result;
        RESULT Claim(Missions job) => Ask(new() { missionAward = new() { instanceId = job.missionId } }).missionAwardReply!.result;
    }

    [Fact]
    public void Deed_gives_a_reward_for_each_step()
    {
        GloryTaskSubListConfig[] steps = [.. new ConfigDataMgr().GloryTaskSubListConfigs.Value!.Values
            .Select(chain => chain.Values.ToArray()).First(chain => chain[0].Describe == "MissionCardsDrawn")];
        _player.Edit(game => game.Report(PlayerEvent.CardsDrawn, amount: MissionUtil.GetGoal(steps[^1].Value)));
        foreach (GloryTaskSubListConfig step in steps)
        {
            Assert.Equal((step.TaskID, (int)MissionStatus.Completed), (Cards().configId, Cards().status));
            Assert.Equal(ServerGame.FormatItems(CityUtil.GetIntInt(step.Award)), Claim());
        }
        Assert.Equal(((int)MissionStatus.Claimed, ""), (Cards().status, Claim()));

        string Claim() => _player.SendAndGetChanges(new() { missionAward = new() { instanceId = Cards().missionId } });
        Missions Cards() => Ask(new() { getAchievementMissions = new() }).getAchievementMissionsReply!.missionList
            .Find(deed => steps.Any(step => step.TaskID == deed.configId))!;
    }

    [Fact]
    public void Completed_chapter_also_gives_the_unclaimed_rewards_of_its_tasks()
    {
        var config = new ConfigDataMgr();
        Assert.Equal("", Turn());
        _player.Edit(game =>
        {
            game.Save.Done[MissionKind.BattlesWon] = 2;
            game.Save.City.Buildings.ForEach(building => building.level = 8);
            game.Save.City.Buildings.Add(new() { buildingId = (int)EMBuildingType.Farmland, level = 1 });
            game.Report(PlayerEvent.HeroLeveledUp, 2001, 3);
        });
        Assert.Equal(
            ServerGame.FormatItems(config.StageTaskSubListConfigs.Value![1]!.Values.Select(task => task.Award)
                .Append(config.StageTaskGroupListConfigs.Value![1]!.Award).SelectMany(CityUtil.GetIntInt)),
            Turn());
        Assert.Equal((2, ""), (Ask(new() { getStoryMissions = new() }).getStoryMissionsReply!.configId, Turn()));

        string Turn() => _player.SendAndGetChanges(new() { storyMissionAward = new() });
    }

    [Fact]
    public void Missions_count_the_players_progress()
    {
        var config = new ConfigDataMgr();
        int[] dungeons = [.. config.NewSceneDungeonListConfigs.Value![CampaignRules.GetChapters(config).First().ChapterID]!.Keys];
        int nodes = dungeons.Sum(dungeon => CampaignRules.GetNodes(config, dungeon).Count);
        _player.Edit(game =>
        {
            foreach (int dungeon in dungeons)
                game.GetDungeonProgress(dungeon).Stars = [.. CampaignRules.GetNodes(config, dungeon).Select(_ => 2)];
            game.Save.City.Buildings[0].level = 5;
            game.Save.City.Buildings.Add(new() { buildingId = (int)EMBuildingType.Farmland });
            (game.Save.Heroes[1].level, game.Save.Heroes[1].starLevel, game.Save.User.level) = (9, 4, 7);
            game.Save.Heroes[2].qualityLevel = 2;
            game.Report(PlayerEvent.ResourceCollected, (int)CURRENCY_TYPE.CURRENCY_TYPE_ORE, 30);
            for (int won = 0; won <= 1; won++) game.Report(PlayerEvent.ArenaFought, won);
            // Joining a different alliance doesn't count again.
            for (int i = 0; i < 2; i++) game.Report(
                PlayerEvent.AllianceNews, (int)AllianceMessage.Founded, game.Save.User.userId);
            (MissionKind, int Which, int)[] known =
            [
                (MissionKind.NodesWon, 0, nodes), (MissionKind.Stars, 0, 2 * nodes), (MissionKind.ChaptersDone, 0, 1),
                (MissionKind.ChaptersDone, 1, 1), (MissionKind.ChaptersDone, 2, 0), (MissionKind.Heroes, 0, 3),
                (MissionKind.TeamSize, 0, 3), (MissionKind.TopHeroStar, 0, 4),
                // The last promotion reset the level, but the hero had to reach the maximum level for it.
                (MissionKind.TopHeroQuality, 0, 2), (MissionKind.TopHeroLevel, 0, config.GetHeroLevels(1, 1).MaxLevel),
                (MissionKind.ArenaFought, 0, 2), (MissionKind.ArenaWon, 0, 1), (MissionKind.InAlliance, 0, 1),
                (MissionKind.PlayerLevel, 0, 7), (MissionKind.BuildingLevel, 0, 5),
                (MissionKind.Buildings, (int)EMBuildingType.Farmland, 0), (MissionKind.Buildings, (int)EMBuildingType.Market, 1),
                (MissionKind.Collected, (int)CURRENCY_TYPE.CURRENCY_TYPE_ORE, 30),
                (MissionKind.Collected, (int)CURRENCY_TYPE.CURRENCY_TYPE_FOOD, 0),
            ];
            Assert.Equal(known, known.Select(one => (one.Item1, one.Which, MissionCounts.GetCount(game, one.Item1, one.Which))));
        });
    }

    [Fact]
    public void Only_time_spent_in_the_game_counts_as_playing_time()
    {
        foreach (int minutes in (int[])[0, 1, 1, 60, 1, 600])
        {
            _player.Clock.Advance(TimeSpan.FromMinutes(minutes));
            Ask(new() { getVigorPoint = new() });
        }
        Assert.Equal(3 * 60, _player.Get(game => MissionCounts.GetCount(game, MissionKind.SecondsPlayed, 0)));
    }

    private List<Letter> Letters()
    {
        List<Letter> letters = [];
        _player.Edit(game => letters = game.Save.Letters);
        return letters;
    }

    private GetDailyMissionsReply Daily() => Ask(new() { getDailyMissions = new() }).getDailyMissionsReply!;

    private ServerMessage Ask(ClientMessage request) => _player.Send(request);
}
