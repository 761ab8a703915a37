/*
 * Checks daily, story and alliance missions, deeds, and the counts behind them. Tests make
 * progress by reporting a PlayerEvent or changing the saved game inside Edit, or by sending the
 * messages that a client would send. Edit returns no reply, so a test then sends some request,
 * whose reply carries the mission updates, or asks for the mission list. Time passes only when a
 * test advances the player's clock, and a new day or a finished building takes effect with a later
 * request. The helpers at the end wrap one request each or prepare a state that several tests
 * need.
 */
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
    public void Daily_mission_counts_only_once_a_day()
    {
        Assert.Equal(0, GetDailyMissions().score);
        _player.Edit(game => game.Report(PlayerEvent.CardsDrawn));
        // The update isn't an answer to this request. It comes with the next reply, whatever the
        // client asked for.
        UpdateMissionReply update = SendAnyRequest().updateMissionReply!;
        Assert.Equal(10, update.dailyScore);
        Assert.Contains(
            update.missionList, mission => mission is { type: (int)MissionType.Daily, status: (int)MissionStatus.Completed });

        // The mission is already completed, so five more cards on the same day leave the score at
        // 10.
        _player.Edit(game => game.Report(PlayerEvent.CardsDrawn, amount: 5));
        Assert.Equal(10, GetDailyMissions().score);
    }

    [Fact]
    public void Daily_chest_opens_once_when_its_score_is_reached()
    {
        GetDailyMissions();
        CompleteDailyMission(PlayerEvent.CardsDrawn);
        Assert.Equal(RESULT.RESULT_SUCCESS, OpenChest(0));
        Assert.Equal(RESULT.MISSION_FAIL_REWARD_GET, OpenChest(0));
        // The score is 10, which is enough for the first chest, while the second needs 20. Opening
        // a chest twice and opening it too early give different results.
        Assert.Equal(RESULT.MISSION_FAIL_NO_FINISH, OpenChest(1));

        // The points of all missions add up, so there are now more than the 20 that the second chest requires.
        CompleteDailyMission(PlayerEvent.BuildingCompleted);
        // Drawing cards gives 10 points and completing a building gives 15.
        Assert.Equal(25, GetDailyMissions().score);
        Assert.Equal(RESULT.RESULT_SUCCESS, OpenChest(1));
        Assert.Equal(2, _player.Get(game => game.Save.Done[MissionKind.MissionsDone]));
    }

    [Fact]
    public void Daily_chest_can_be_opened_again_on_the_next_day()
    {
        GetDailyMissions();
        CompleteDailyMission(PlayerEvent.CardsDrawn);
        OpenChest(0);

        _player.Clock.Advance(TimeSpan.FromDays(1));
        GetDailyMissions();
        // With 10 points only the first chest was reached, and it was opened, so nothing is left
        // over to be mailed.
        Assert.DoesNotContain("chests-left", _player.Get(game => game.Save.Letters).Select(mail => mail.Kind));
        CompleteDailyMission(PlayerEvent.CardsDrawn);
        Assert.Equal(RESULT.RESULT_SUCCESS, OpenChest(0));
    }

    [Fact]
    public void Daily_missions_restart_at_midnight_and_unopened_chests_are_sent_by_mail()
    {
        GetDailyMissions();
        CompleteDailyMission(PlayerEvent.CardsDrawn);
        CompleteDailyMission(PlayerEvent.BuildingCompleted);
        // Both chests that 25 points reach are still closed when the day ends.
        _player.Clock.Advance(TimeSpan.FromDays(1));

        GetDailyMissionsReply missions = GetDailyMissions();
        Assert.Equal(0, missions.score);
        Assert.All(
            missions.missionList,
            mission => Assert.Equal((0, (int)MissionStatus.InProgress), (mission.progress, mission.status)));

        // The expected mail holds the rewards of the first two chests only, because the score
        // didn't reach a third. The castle level is that of a new player.
        IEnumerable<string> rewards =
            MissionUtil.GetDailyChests(new ConfigDataMgr(), castleLevel: 1).Take(2).Select(chest => chest.Award);
        // Single requires one mail for both chests, not one for each.
        Letter mail = _player.Get(game => game.Save.Letters.Single(mail => mail.Kind == "chests-left"));
        Assert.Equal(
            ServerGame.FormatItems(rewards.SelectMany(CityUtil.GetIntInt)),
            ServerGame.FormatItems(mail.Items.Select(item => new IntInt(item.configId, item.count))));
    }

    [Fact]
    public void Building_that_is_finished_overnight_counts_toward_the_daily_missions_of_the_new_day()
    {
        GetDailyMissions();
        BuildFarm();
        // The farm takes at most a minute, as the story test below shows, but the server hears
        // from the player again only on the next day. The 15 points must go to that day instead of
        // being lost with the old one.
        _player.Clock.Advance(TimeSpan.FromDays(1));
        SendAnyRequest();
        Assert.Equal(15, GetDailyMissions().score);
    }

    [Fact]
    public void Collecting_resources_still_counts_toward_daily_missions_after_years()
    {
        // This brings the total to the highest int. Adding 2000 to it as an int would wrap around
        // to -2147481649, and the daily mission would then see no progress.
        CollectFood(int.MaxValue);
        _player.Clock.Advance(TimeSpan.FromDays(1));
        // The new day's missions are requested before more food is collected, so the 2000 are
        // progress made within that day.
        GetDailyMissions();
        CollectFood(2000);
        Assert.Equal(10, GetDailyMissions().score);

        void CollectFood(int amount)
        {
            _player.Edit(game =>
                game.Report(PlayerEvent.ResourceCollected, (int)CURRENCY_TYPE.CURRENCY_TYPE_FOOD, amount));
            SendAnyRequest();
        }
    }

    [Fact]
    public void Finished_building_completes_a_story_mission_immediately()
    {
        _player.Send(new() { getStoryMissions = new() });
        BuildFarm();
        // BuildFarm only starts the work. A minute is enough to finish it, and the next request
        // reports the result without asking for story missions.
        _player.Clock.Advance(TimeSpan.FromMinutes(1));
        Assert.Contains(
            SendAnyRequest().updateMissionReply!.missionList,
            mission => mission is { type: (int)MissionType.Story, status: (int)MissionStatus.Completed });
    }

    [Fact]
    public void Alliance_jobs_run_one_at_a_time()
    {
        List<Missions> jobs = JoinAllianceAndGetJobs();
        Assert.True(jobs.Count >= 4, $"There are only {jobs.Count} jobs");
        Assert.Equal(RESULT.RESULT_SUCCESS, StartJob(jobs[0]));
        // The first job is still running, so a second one can't start, and the first can't be
        // claimed yet.
        Assert.Equal(RESULT.MISSION_FAIL_STATUS, StartJob(jobs[1]));
        Assert.Equal(RESULT.MISSION_FAIL_NO_FINISH, ClaimJob(jobs[0]));
    }

    [Fact]
    public void Alliance_job_can_be_finished_for_diamonds()
    {
        List<Missions> jobs = JoinAllianceAndGetJobs();
        _player.Edit(game => game.Give(Diamonds, 1000));
        StartJob(jobs[0]);

        int diamonds = _player.Get(game => game.Amount(Diamonds));
        var request = new SpeedAllianceMission { instanceId = jobs[0].missionId };
        RESULT result = _player.Send(new() { speedAllianceMission = request }).speedAllianceMissionReply!.result;
        Assert.Equal(RESULT.RESULT_SUCCESS, result);
        // The price is measured as the difference in diamonds and only has to lie within limits:
        // it can't be free, and it can't exceed 240.
        Assert.InRange(diamonds - _player.Get(game => game.Amount(Diamonds)), 1, 240);

        // Paying finishes the job but doesn't claim it. The reward can be claimed once, and
        // afterwards another job may start.
        Assert.Equal(RESULT.RESULT_SUCCESS, ClaimJob(jobs[0]));
        Assert.Equal(RESULT.MISSION_FAIL_REWARD_GET, ClaimJob(jobs[0]));
        Assert.Equal(RESULT.RESULT_SUCCESS, StartJob(jobs[1]));
    }

    [Fact]
    public void Completed_alliance_job_gives_its_reward_and_is_replaced_on_the_next_day()
    {
        List<Missions> jobs = JoinAllianceAndGetJobs();
        AllianceTaskListConfig config = new ConfigDataMgr().AllianceTaskListConfigs.Value![jobs[0].configId]!;
        StartJob(jobs[0]);
        // The clock moves by exactly the job's duration, so this also checks that a job is
        // finished at its last second and not one later.
        _player.Clock.Advance(TimeSpan.FromSeconds(config.FinishTime));
        SendAnyRequest();
        // The changes must equal the award in the table, so any other gain or loss would fail the
        // test too.
        Assert.Equal(
            FormatCell(config.Award),
            _player.SendAndGetChanges(new() { missionAward = new() { instanceId = jobs[0].missionId } }));

        _player.Clock.Advance(TimeSpan.FromDays(1));
        // Only the number of jobs is compared: a claimed job that wasn't replaced would leave the
        // list one shorter.
        Assert.Equal(jobs.Count, GetJobs().Count);
    }

    [Fact]
    public void Alliance_job_can_be_claimed_and_replaced_if_the_clients_clock_is_a_second_behind()
    {
        List<Missions> jobs = JoinAllianceAndGetJobs();
        int duration = new ConfigDataMgr().AllianceTaskListConfigs.Value![jobs[0].configId]!.FinishTime;
        StartJob(jobs[0]);
        // The client calculates the end time with its own clock.
        _player.Clock.Advance(TimeSpan.FromSeconds(duration - 1));
        // One second before its end, the first job no longer blocks another. It also has to stay
        // claimable after the second one has started.
        Assert.Equal(RESULT.RESULT_SUCCESS, StartJob(jobs[1]));
        Assert.Equal(RESULT.RESULT_SUCCESS, ClaimJob(jobs[0]));
    }

    [Fact]
    public void Refreshing_alliance_jobs_keeps_the_one_in_progress()
    {
        List<Missions> jobs = JoinAllianceAndGetJobs();
        // The second job is started so that keeping just the first entry of the list wouldn't
        // pass.
        StartJob(jobs[1]);
        List<Missions> newJobs = RefreshJobs().missionList;
        Assert.Equal(jobs.Count, newJobs.Count);
        // If the job were gone, Find would return null, and the comparison with its status would
        // fail.
        Assert.Equal((int)MissionStatus.InProgress, newJobs.Find(job => job.missionId == jobs[1].missionId)?.status);
    }

    [Fact]
    public void Alliance_jobs_can_be_replaced_five_times_a_day()
    {
        JoinAllianceAndGetJobs();
        // The second round shows that the limit of five starts again on the next day. The refused
        // sixth attempt doesn't use up a replacement of that day.
        for (int day = 0; day < 2; day++)
        {
            for (int i = 0; i < 5; i++) Assert.Equal(RESULT.RESULT_SUCCESS, RefreshJobs().result);
            Assert.Equal(RESULT.MISSION_FAIL_REFRESH_NO_ENOUGH, RefreshJobs().result);
            _player.Clock.Advance(TimeSpan.FromDays(1));
        }
    }

    [Fact]
    public void Players_with_a_high_vip_level_finish_alliance_jobs_instantly()
    {
        Missions job = JoinAllianceAndGetJobs()[0];
        // The job is never started in this test. The same claim is refused before the VIP points
        // are given and succeeds right after them.
        Assert.Equal(RESULT.MISSION_FAIL_NO_FINISH, ClaimJob(job));
        _player.Edit(game => game.Give(CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP, 10_000_000));
        Assert.Equal(RESULT.RESULT_SUCCESS, ClaimJob(job));
    }

    [Fact]
    public void Deed_gives_a_reward_for_each_step()
    {
        // A deed is a row of steps, and the one about drawing cards is recognized by the text of
        // its first step. The test relies on the table listing the steps in ascending order.
        GloryTaskSubListConfig[] steps = new ConfigDataMgr().GloryTaskSubListConfigs.Value!.Values
            .Select(deed => deed.Values.ToArray())
            .First(steps => steps[0].Describe == "MissionCardsDrawn");
        int finalGoal = MissionUtil.GetGoal(steps[^1].Value);
        // A single report reaches the goal of the last step, so all steps are completed at once
        // and can be claimed one after another.
        _player.Edit(game => game.Report(PlayerEvent.CardsDrawn, amount: finalGoal));

        foreach (GloryTaskSubListConfig step in steps)
        {
            Missions deed = GetDeed();
            // The list shows one step of a deed at a time. Each claim moves it on to the next
            // step, which is already completed here.
            Assert.Equal((step.TaskID, (int)MissionStatus.Completed), (deed.configId, deed.status));
            Assert.Equal(FormatCell(step.Award), Claim());
        }
        // After the last step the deed stays in the list as claimed, and claiming it again changes
        // nothing.
        Assert.Equal((int)MissionStatus.Claimed, GetDeed().status);
        Assert.Equal("", Claim());

        // The mission is looked up again for each claim, because the entry in the list changes
        // from step to step.
        string Claim() => _player.SendAndGetChanges(new() { missionAward = new() { instanceId = GetDeed().missionId } });

        Missions GetDeed() => _player.Send(new() { getAchievementMissions = new() }).getAchievementMissionsReply!.missionList
            .Find(deed => steps.Any(step => step.TaskID == deed.configId))!;
    }

    [Fact]
    public void Completing_a_story_chapter_also_claims_the_rewards_of_its_tasks()
    {
        Assert.Equal("", CompleteChapter());
        CompleteTasksOfFirstChapter();

        var config = new ConfigDataMgr();
        // None of the tasks was claimed on its own, so completing the chapter has to pay all their
        // rewards together with the chapter's own.
        IEnumerable<string> taskRewards = config.StageTaskSubListConfigs.Value![1]!.Values.Select(task => task.Award);
        string chapterReward = config.StageTaskGroupListConfigs.Value![1]!.Award;
        Assert.Equal(
            ServerGame.FormatItems(taskRewards.Append(chapterReward).SelectMany(CityUtil.GetIntInt)), CompleteChapter());

        // The reply's configId is the current chapter. Its tasks aren't done yet, so the next
        // attempt to complete a chapter gives nothing.
        Assert.Equal(2, _player.Send(new() { getStoryMissions = new() }).getStoryMissionsReply!.configId);
        Assert.Equal("", CompleteChapter());

        string CompleteChapter() => _player.SendAndGetChanges(new() { storyMissionAward = new() });
    }

    [Fact]
    public void Removing_a_building_does_not_undo_a_story_task_that_was_claimed()
    {
        CompleteTasksOfFirstChapter();
        Missions farmTask = _player.Send(new() { getStoryMissions = new() }).getStoryMissionsReply!.missionList[0];
        // The claim has to come before the farm is removed, since it is what protects the task
        // from being undone.
        _player.Send(new() { missionAward = new() { instanceId = farmTask.missionId } });
        _player.Edit(game => game.Save.City.Buildings.RemoveAll(
            building => building.buildingId == (int)EMBuildingType.Farmland));

        farmTask = _player.Send(new() { getStoryMissions = new() }).getStoryMissionsReply!.missionList[0];
        // No farm is left, yet the task keeps its status and its progress of 1. Otherwise the
        // chapter below couldn't be completed.
        Assert.Equal(((int)MissionStatus.Claimed, 1), (farmTask.status, farmTask.progress));
        Assert.Equal(
            RESULT.RESULT_SUCCESS, _player.Send(new() { storyMissionAward = new() }).storyMissionAwardReply!.result);
    }

    [Fact]
    public void Missions_track_the_players_progress()
    {
        var config = new ConfigDataMgr();
        int firstChapter = CampaignRules.GetChapters(config).First().ChapterID;
        int[] dungeons = [.. config.NewSceneDungeonListConfigs.Value![firstChapter]!.Keys];
        int nodes = dungeons.Sum(dungeon => CampaignRules.GetNodes(config, dungeon).Count);
        _player.Edit(game =>
        {
            // Every node of the chapter gets two stars, which is why the expected number of stars
            // is 2 * nodes.
            foreach (int dungeon in dungeons)
                game.GetDungeonProgress(dungeon).Stars = [.. CampaignRules.GetNodes(config, dungeon).Select(_ => 2)];

            game.Save.City.Buildings[0].level = 5;
            // This farm has no level, so it is still under construction and the expected number of
            // farms is 0. The market that is expected below isn't added here: a new player already
            // has it.
            game.Save.City.Buildings.Add(new() { buildingId = (int)EMBuildingType.Farmland });
            game.Save.User.level = 7;
            game.Save.Heroes[1].level = 9;
            game.Save.Heroes[1].starLevel = 4;
            // This hero has been promoted, which decides the expected top level: the maximum of
            // the first curve counts, not the level 9 of the other hero.
            game.Save.Heroes[2].qualityLevel = 2;

            game.Report(PlayerEvent.ResourceCollected, (int)CURRENCY_TYPE.CURRENCY_TYPE_ORE, 30);
            // The subject tells whether the fight was won: 0 is a defeat and 1 a victory. Two
            // fights and one victory are expected.
            game.Report(PlayerEvent.ArenaFought, subject: 0);
            game.Report(PlayerEvent.ArenaFought, subject: 1);
            // Report this twice, because missions only count the first alliance that the player joins.
            for (int i = 0; i < 2; i++)
                game.Report(PlayerEvent.AllianceNews, (int)AllianceMessage.Founded, game.Save.User.userId);
        });

        (MissionKind Kind, int Which, int Count)[] expected =
        [
            (MissionKind.NodesWon, 0, nodes),
            (MissionKind.Stars, 0, 2 * nodes),
            (MissionKind.ChaptersDone, 0, 1),
            (MissionKind.ChaptersDone, 1, 1),
            (MissionKind.ChaptersDone, 2, 0),
            (MissionKind.Heroes, 0, 3),
            (MissionKind.TeamSize, 0, 3),
            (MissionKind.TopHeroStar, 0, 4),
            (MissionKind.TopHeroQuality, 0, 2),
            // The last promotion reset the level, but the hero had to reach the maximum level for it.
            (MissionKind.TopHeroLevel, 0, config.GetHeroExpCurve(1, 1).MaxLevel),
            (MissionKind.ArenaFought, 0, 2),
            (MissionKind.ArenaWon, 0, 1),
            (MissionKind.InAlliance, 0, 1),
            (MissionKind.PlayerLevel, 0, 7),
            (MissionKind.BuildingLevel, 0, 5),
            (MissionKind.Buildings, (int)EMBuildingType.Farmland, 0),
            (MissionKind.Buildings, (int)EMBuildingType.Market, 1),
            (MissionKind.Collected, (int)CURRENCY_TYPE.CURRENCY_TYPE_ORE, 30),
            (MissionKind.Collected, (int)CURRENCY_TYPE.CURRENCY_TYPE_FOOD, 0),
        ];
        // Which narrows a count down to one chapter, building or resource. For chapters, 0 counts
        // all finished ones, 1 is the finished first chapter, and 2 gives none.
        Assert.All(expected, mission =>
        {
            int count = _player.Get(game => MissionCounts.GetMissionCount(game, mission.Kind, mission.Which));
            // Comparing the whole tuple makes a failure show which mission had the wrong count.
            Assert.Equal(mission, (mission.Kind, mission.Which, count));
        });
    }

    [Fact]
    public void Promotions_in_an_older_saved_game_count_toward_missions_about_equipment()
    {
        // Earlier versions didn't count the equipment that "Raise Quality" adds.
        _player.Edit(game => game.Save.Done[MissionKind.HeroQualities] = 2);
        // The two promotions count as 12 items, six for each. A piece of equipment put on
        // afterwards adds one.
        Assert.Equal(12, CountItemsWorn());

        _player.Edit(game => game.Report(PlayerEvent.Equipped));
        Assert.Equal(13, CountItemsWorn());

        int CountItemsWorn() => _player.Get(game => MissionCounts.GetMissionCount(game, MissionKind.ItemsWorn, subject: 0));
    }

    [Fact]
    public void Only_time_spent_in_the_game_counts_as_playing_time()
    {
        // Each number is the time since the previous request. The three gaps of one minute count,
        // which makes 180 seconds, while the gaps of 60 and 600 minutes are absences and add
        // nothing, not even a part.
        foreach (int minutes in (int[])[0, 1, 1, 60, 1, 600])
        {
            _player.Clock.Advance(TimeSpan.FromMinutes(minutes));
            SendAnyRequest();
        }
        Assert.Equal(3 * 60, _player.Get(game => MissionCounts.GetMissionCount(game, MissionKind.SecondsPlayed, subject: 0)));
    }

    /// <summary>
    /// Turns a reward cell of a table into the same text that SendAndGetChanges returns, so the two
    /// can be compared.
    /// </summary>
    private static string FormatCell(string cell) => ServerGame.FormatItems(CityUtil.GetIntInt(cell));

    /// <summary>
    /// The request itself doesn't matter. It makes the server catch up with the clock and gives it
    /// a reply to attach mission updates to.
    /// </summary>
    private ServerMessage SendAnyRequest() => _player.Send(new() { getVigorPoint = new() });

    private GetDailyMissionsReply GetDailyMissions() =>
        _player.Send(new() { getDailyMissions = new() }).getDailyMissionsReply!;

    /// <summary>
    /// Starts the construction and checks that the server accepted it. The caller has to advance
    /// the clock before the farm is finished.
    /// </summary>
    private void BuildFarm()
    {
        var request = new SetPlayerBuildingCreate { baseId = 101, buildingId = (int)EMBuildingType.Farmland };
        RESULT result = _player.Send(new() { setPlayerBuildingCreate = request }).setPlayerBuildingCreateReply!.result;
        Assert.Equal(RESULT.RESULT_SUCCESS, result);
    }

    /// <summary>
    /// Reaches the goals by changing the saved game, without claiming anything. The farm is added
    /// after the loop, so it stays at level 1 while the older buildings are raised to 8.
    /// </summary>
    private void CompleteTasksOfFirstChapter() => _player.Edit(game =>
    {
        game.Save.Done[MissionKind.BattlesWon] = 2;
        game.Save.City.Buildings.ForEach(building => building.level = 8);
        game.Save.City.Buildings.Add(new() { buildingId = (int)EMBuildingType.Farmland, level = 1 });
        game.Report(PlayerEvent.HeroLeveledUp, subject: 2001, amount: 3);
    });

    /// <summary>
    /// A single event is enough for the missions about drawing cards and completing buildings. The
    /// request afterwards lets the server send the update before the test goes on.
    /// </summary>
    private void CompleteDailyMission(PlayerEvent playerEvent)
    {
        _player.Edit(game => game.Report(playerEvent));
        SendAnyRequest();
    }

    private RESULT OpenChest(int index) =>
        _player.Send(new() { scoreChestExchange = new() { configId = index } }).scoreChestExchangeReply!.result;

    /// <summary>
    /// Puts an empty alliance straight into the saved game instead of joining one from the list.
    /// The jobs are requested only afterwards, as they belong to members.
    /// </summary>
    private List<Missions> JoinAllianceAndGetJobs()
    {
        _player.Edit(game => game.Save.Alliance.Own = new Alliance());
        return GetJobs();
    }

    private List<Missions> GetJobs() =>
        _player.Send(new() { getAllianceMissions = new() }).getAllianceMissionsReply!.missionList;

    /// <summary>
    /// Returns the whole reply, because one test needs the new list and another the result.
    /// </summary>
    private RefreshAllianceMissionReply RefreshJobs() =>
        _player.Send(new() { refreshAllianceMission = new() }).refreshAllianceMissionReply!;

    /// <summary>
    /// Doesn't check the result itself. Tests that ignore it notice a failed start only through the
    /// calls that follow.
    /// </summary>
    private RESULT StartJob(Missions job) =>
        _player.Send(new() { startAllianceMission = new() { instanceId = job.missionId } }).startAllianceMissionReply!.result;

    /// <summary>
    /// Deeds, story tasks and alliance jobs are all claimed with this same message, and only the
    /// instance ID tells them apart.
    /// </summary>
    private RESULT ClaimJob(Missions job) =>
        _player.Send(new() { missionAward = new() { instanceId = job.missionId } }).missionAwardReply!.result;
}
