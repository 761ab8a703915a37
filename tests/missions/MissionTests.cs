using Common;
using MissionsUI;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The mission screens, with the local server behind them.</summary>
[Collection("Game")]
public sealed class MissionTests : IDisposable
{
    private const int Castle = 8, VipMedal = 1402;

    private readonly MainScreenGame _game = new(game =>
    {
        game.Save.World.Seed = 7;
        game.Save.User.level = 30;
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 1000);
        foreach (Building building in game.Save.City.Buildings) building.level = Castle;
    });

    public MissionTests() =>
        _game.Online.WaitUntil(() => Model.StoryMissionsList.Count > 0 && Model.AchievementMissionsList.Count > 0);

    private static MissionsModelData Model => PlayerContext.Instance.MissionsModelData;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Every_link_of_a_mission_leads_somewhere()
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        string[] ways =
        [
            .. config.EverydayTaskListConfigs.Value!.Values.Select(row => row.Trace)
                .Concat(config.GloryTaskSubListConfigs.Value!.Values.SelectMany(chain => chain.Values).Select(row => row.Trace))
                .Concat(config.StageTaskSubListConfigs.Value!.Values.SelectMany(chapter => chapter.Values)
                    .Select(row => row.Trace))
                .Where(MissionsModelData.CanGoTo).Distinct(),
        ];
        Assert.True(ways.Length > 15);
        string[] refusals = [Localize(Texts.NotOpenYet), Localize(Texts.AreaLocked)];
        foreach (string way in ways)
        {
            UIManager.Instance.CloseUI(ComDef.TipsPanel);
            VelkUtil.Goto(way, ComDef.FunctionalMissionsUI);
            _game.App.Step(0.1);
            Assert.False(refusals.Contains(MainScreenGame.Tip), $"{way} leads nowhere");
        }
    }

    [Theory]
    [InlineData("3", ComDef.ArenaUI)]
    [InlineData("20;5", ComDef.ArenaUI)]
    [InlineData("20;6", ComDef.AllianceUI)]
    [InlineData("8", ComDef.DevelopUITask)]
    public void Following_a_link_closes_the_mission_screen(string way, string screen)
    {
        _game.Tap(_game.MainPanel.m_MainBoard.m_BtnTeam1.m_Task);
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.FunctionalMissionsUI));
        _game.App.Step(1);
        VelkUtil.Goto(way, ComDef.FunctionalMissionsUI);
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(screen));
        _game.App.Step(1);
        UIManager.Instance.CloseUI(screen);
        Assert.True(UIManager.Instance.IsShowMainUI(false));
    }

    [Fact]
    public void Arena_can_be_reopened_after_leaving_it_while_loading()
    {
        var silence = new TaskCompletionSource();
        _game.Online.Server.Faults.BeforeSending = () => silence.Task;
        VelkUtil.Goto("3");
        _game.App.Step(1);
        UIManager.Instance.CloseUI(ComDef.ArenaUI);
        _game.App.Step(1);
        MainScreenGame.MainScreen.EventOnArenaBtnClick();
        _game.Online.Server.Faults.BeforeSending = null;
        silence.SetResult();
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.ArenaUI));
    }

    [Fact]
    public void Completing_a_story_chapter_brings_its_rewards_and_the_next_chapter()
    {
        var book = Open<UI_StoryMissionsPanel>(ComDef.StoryMissionsUI);
        _game.Tap(book.m_CollectAll);
        Assert.Equal("Finish everything in this chapter first.", MainScreenGame.Tip);
        _game.App.Step(1);
        int ofHeroes = Model.StoryMissionsList.FindIndex(task => task.Trace == "8");
        _game.Tap(((UI_StoryMissionsItem)book.m_StoryMissionsList.Item(ofHeroes)!).m_GoTo);
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.DevelopUITask));
        UIManager.Instance.CloseUI(ComDef.DevelopUITask);
        Open<UI_StoryMissionsPanel>(ComDef.StoryMissionsUI);
        // A completed task shows a badge even if the chapter isn't finished.
        _game.Online.Server.Edit(game => game.Report(PlayerEvent.HeroLeveledUp, 2001, 3));
        FetchUpdates();
        _game.Online.WaitUntil(Model.CheckStoryMissionsRedPoint);
        Assert.False(Model.CheckChapterDone());
        _game.Online.Server.Edit(game =>
        {
            game.Save.Done[MissionKind.BattlesWon] = 2;
            game.Save.City.Buildings.Add(new() { buildingId = (int)EMBuildingType.Farmland, level = 1 });
        });
        FetchUpdates();
        _game.Online.WaitUntil(() => Model.CheckChapterDone());
        _game.App.Step(1);
        int diamonds = PlayerContext.UserBase.Diamond, reward = book.m_StoryMissionsList.Children.Cast<UI_StoryMissionsItem>()
            .Sum(task => int.Parse(task.m_Reward.m_Mineral.Text));
        (int Id, int Count)[] ofChapter = [.. book.m_ItemRewards.m_ItemRewards.Children.Cast<UI_ItemCell>()
            .Select(cell => (cell._configId, int.Parse(cell.m_Count.Text)))];
        int[] held = [.. ofChapter.Select(part => Held(part.Id))];
        Assert.Equal("Build a farm (1/1) 3 Claim", book.m_StoryMissionsList.Item(0)!.VisibleText());
        _game.Tap(((UI_StoryMissionsItem)book.m_StoryMissionsList.Item(0)!).m_Receive);
        _game.Online.WaitUntil(() => Model.StoryMissionsList[0].Status == MissionStatus.Claimed);
        _game.App.Step();
        Assert.Equal("Build a farm (1/1) 3 Received", book.m_StoryMissionsList.Item(0)!.VisibleText());
        int tasks = Model.StoryMissionsList.Count;
        Assert.EndsWith($"({tasks}/{tasks})", Model.GetChapterText().Progress);
        UIManager.Instance.CloseUI(ComDef.ObtainingItems);
        _game.App.Step(0.5);

        // Claiming the chapter also claims the remaining tasks.
        _game.Tap(book.m_CollectAll);
        _game.Online.WaitUntil(() => Model.chapterConfigId == 2);
        Assert.Equal(diamonds + reward, PlayerContext.UserBase.Diamond);
        _game.App.Step(1);
        Assert.Equal(reward - 3, Panel<UI_ObtainingItems>(ComDef.ObtainingItems).m_ItemList.Children.Cast<UI_ItemCell2>()
            .Select(cell => cell.m_Btn_ItemCell).Where(cell => cell._configId == (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND)
            .Sum(cell => int.Parse(cell.m_Count.Text)));
        Assert.Equal(ofChapter.Select(part => part.Count), ofChapter.Select((part, i) => Held(part.Id) - held[i]));
        Assert.Equal(("Chapter 2", Localize("Saga2Name")), (book.m_Part.Text, book.m_Name.Text));

        static int Held(int id) => PlayerContext.Instance.cityData.GetItemCurrCount(id);
    }

    [Fact]
    public void Last_story_chapter_can_be_claimed_once()
    {
        int last = ConfigDataMgr.Instance.StageTaskGroupListConfigs.Value!.Keys.Max();
        foreach (bool isTold in (bool[])[false, true])
        {
            _game.Online.Server.Edit(game =>
            {
                (game.Save.Missions.Chapter, game.Save.Missions.IsSagaTold) = (last, isTold);
                game.Save.Missions.TasksTaken.UnionWith(game.Config.StageTaskSubListConfigs.Value![last]!.Keys);
            });
            _game.Online.Send<Server.GetStoryMissionsReply>(new Client.ClientMessage { getStoryMissions = new() });
            Assert.Equal((last, !isTold), (Model.chapterConfigId, Model.CheckChapterDone()));
        }
    }

    [Fact]
    public void Claimed_achievement_is_replaced_by_its_next_step()
    {
        MissionsDataItem deed = Cards();
        _game.Online.Server.Edit(game => game.Report(PlayerEvent.CardsDrawn, amount: 12));
        FetchUpdates();
        _game.Online.WaitUntil(() => Cards().Status == MissionStatus.Completed);
        var screen = Open<UI_FunctionMissionsPanel>(ComDef.FunctionalMissionsUI);
        screen.m_Task_btn.SelectedPage = "achievement";
        _game.App.Step(0.5);
        Assert.True(screen.m_Btn_AchievementMissions_Part3.Visible);
        (int diamonds, int coins) = (PlayerContext.UserBase.Diamond, PlayerContext.UserBase.Coin);
        UI_MissionsItem row = screen.m_AchievementMissionsList.m_MissionsList.Children.Cast<UI_MissionsItem>()
            .First(row => row.m_MissionsDes.Text.StartsWith(Localize("MissionCardsDrawn")));
        Assert.Equal("Draw cards in the lucky draw (10/10) 5 1000 1 Claim", row.VisibleText());
        _game.Tap(row.m_Btn_MissionsItem);
        _game.App.Step(0.5);
        List rewards = GetOpenDetails().Single().m_ItemRewards;
        Assert.True(rewards.VisibleInTree);
        Assert.Equal(["5", "1000", "1"], rewards.Children.Cast<UI_ItemCell>().Select(cell => cell.m_Count.Text));
        _game.Tap(GetOpenDetails().Single().m_Receive);
        _game.Online.WaitUntil(() => Cards().Goal > deed.Goal);
        Assert.StartsWith("You received:", MainScreenGame.Tip);
        Assert.Equal((diamonds + 5, coins + 1000), (PlayerContext.UserBase.Diamond, PlayerContext.UserBase.Coin));
        UIManager.Instance.CloseUI(ComDef.FunctionalMissionsUI);
        Open<UI_FunctionMissionsPanel>(ComDef.FunctionalMissionsUI);
        Assert.Equal("achievement", screen.m_Task_btn.SelectedPage);

        static MissionsDataItem Cards() => Model.AchievementMissionsList.Find(item => item.Describe == "MissionCardsDrawn")!;
    }

    [Fact]
    public void Missions_show_their_progress_rewards_and_requirements()
    {
        _game.Online.Server.Edit(game =>
        {
            game.Save.Done[MissionKind.BattlesWon] = 2;
            game.Report(PlayerEvent.CardsDrawn, amount: 3);
        });
        FetchUpdates();
        _game.Online.WaitUntil(() => Model.Score == 10);
        Assert.Equal("Done: Draw cards in the lucky draw", MainScreenGame.Tip);
        var book = Open<UI_FunctionMissionsPanel>(ComDef.FunctionalMissionsUI);
        _game.App.Step(2);
        List day = book.m_DailyMissionsPanel.m_MissionsList;
        Assert.Equal("Win battles in the campaign (2/5) +15 points Go", day.Item(0)!.VisibleText());
        _game.Tap(((UI_MissionsItem)day.Item(0)!).m_Btn_MissionsItem);
        _game.App.Step(1);
        Assert.Equal(
            "Out into the Field Win battles in the campaign (2/5) 40% Progress Completed: 2/5 Score: 0/15 Go",
            GetOpenDetails().Single().VisibleText());
        _game.Tap(GetOpenDetails().Single().m_Btn_Close);

        ((UI_MissionsItem)day.Item(0)!).m_GoTo.Press();
        _game.Online.WaitUntil(() => !book.VisibleInTree);

        // Locked missions are listed below those that can be done. Their button opens the castle.
        PlayerContext.Instance.cityData.m_MainCastleData!.m_Level = 2;
        Open<UI_FunctionMissionsPanel>(ComDef.FunctionalMissionsUI);
        day.ScrollToBottom();
        _game.App.Step(1);
        UI_MissionsItem[] last = [.. day.Children.Cast<UI_MissionsItem>().OrderBy(row => row.Y).TakeLast(6)];
        Assert.StartsWith("Win daily trials (0/1) +15", last[0].VisibleText());
        Assert.Equal(
            ["Help allies (0/5) Castle level 6 +10 points Go", "Draw cards in the lucky draw (1/1) +10 points Done"],
            last.TakeLast(2).Select(VisibleTextExtensions.VisibleText));
        last[4].m_GoTo.Press();
        Assert.Equal("Castle level 6", MainScreenGame.Tip);
        _game.Online.WaitUntil(() => !book.VisibleInTree);
    }

    [Fact]
    public void Update_can_assign_an_ID_to_a_mission_and_end_an_alliance_mission()
    {
        _game.Online.Server.Edit(game => game.Save.Alliance.Own = new Common.Alliance());
        Model.GetAllianceMissions();
        _game.Online.WaitUntil(() => Model.AllianceMissionsList.Count > 1);
        MissionsDataItem job = Model.AllianceMissionsList[1], battles = Model.DailyMissionsList[0];
        MessagePublisher.Instance.RaiseEvent(new Server.UpdateMissionReply
        {
            result = Common.RESULT.RESULT_SUCCESS,
            missionList =
            {
                new() { missionId = 77, configId = battles.missions.configId, type = 1, status = 2, progress = 4 },
                new() { missionId = job.missions.missionId, configId = job.missions.configId, type = 3, status = 4 },
            },
        });
        Assert.Equal(4, battles.Progress);
        Assert.DoesNotContain(job, Model.AllianceMissionsList);
    }

    [Fact]
    public void Daily_chests_contain_what_they_show()
    {
        _game.Online.Server.Edit(game => game.Report(PlayerEvent.CardsDrawn, amount: 1));
        FetchUpdates();
        _game.Online.WaitUntil(() => Model.Score == 10);
        var book = Open<UI_FunctionMissionsPanel>(ComDef.FunctionalMissionsUI);
        UI_DailyMissionsPanel day = book.m_DailyMissionsPanel;
        _game.App.Step(2);
        Assert.Equal((Localize(Texts.ScoreN, 10), "10", "20"), (day.m_MyScores.Text, day.m_Text2.Text, day.m_Text3.Text));
        Assert.True(book.m_Btn_DailyMissions_Part3.Visible);

        int stored = Food();
        // Chests that can't be claimed yet and those that were claimed show their content.
        Assert.Equal(["2600", "1"], Look(day.m_Box2));
        _game.Tap(day.m_Box1);
        _game.Online.WaitUntil(() => Food() == stored + 5000);
        UIManager.Instance.CloseUI(ComDef.ObtainingItems);
        _game.App.Step(1);
        Assert.False(book.m_Btn_DailyMissions_Part3.Visible);
        Assert.Equal((true, false), (day.m_Box1.m_BoxOpen.Visible, day.m_Box2.m_BoxOpen.Visible));
        Assert.Equal(["5000", "5000"], Look(day.m_Box1));
        Assert.Equal(stored + 5000, Food());

        MissionsDataItem trials = Model.DailyMissionsList.Find(mission => mission.Describe == "MissionTrialsWon")!;
        foreach (int missing in (int[])[1, 0])
        {
            PlayerContext.UserBase.Level = TrialWindow.UnlockLevel - missing;
            Assert.Equal(missing == 0, MissionsModelData.CheckMissionUnLock(trials));
        }
        Assert.Equal(
            Localize(Texts.ReachPlayerLevel, TrialWindow.UnlockLevel), MissionsModelData.GetMissionsUnLockText(trials));

        // Half of the way to the second of eight chests.
        MessagePublisher.Instance.RaiseEvent(new Server.UpdateMissionReply { result = RESULT.RESULT_SUCCESS, dailyScore = 15 });
        _game.App.Step(2);
        Assert.Equal(1.5f / 8, day.m_LineLight.Fill, 0.001f);

        static int Food() => PlayerContext.Instance.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_FOOD);

        string[] Look(UI_Box chest)
        {
            _game.Tap(chest);
            _game.App.Step(1);
            Assert.True(UIManager.Instance.IsUIShow(ComDef.VipUI));
            string[] amounts = [.. Panel<VIP.UI_VIPPopUps>(ComDef.VipUI).m_Chest.m_ChestInfo.m_ChestInfoList.Children
                .Cast<VIP.UI_ChestInfoItem>().Select(line => line.m_itemcell.m_Count.Text)];
            UIManager.Instance.CloseUI(ComDef.VipUI);
            _game.App.Step(1);
            return amounts;
        }
    }

    [Fact]
    public void Alliance_missions_cost_and_bring_what_is_shown()
    {
        var book = Open<UI_FunctionMissionsPanel>(ComDef.FunctionalMissionsUI);
        book.m_Task_btn.SelectedPage = "alliance";
        _game.App.Step(1);
        UI_AllianceMissionsPanel jobs = book.m_AllianceMissionsList;
        // Without an alliance, the button opens the alliance screen.
        Assert.False(jobs.m_Btn_Refresh.VisibleInTree);
        jobs.m_AddUnionTip.m_AddUnion.Press();
        _game.App.Step(1);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.AllianceUI));
        UIManager.Instance.CloseUI(ComDef.AllianceUI);
        AllianceModuleData alliance = PlayerContext.Instance.AllianceModuleData;
        alliance.SetAllianceJoin(alliance.Alliances.First(one => one.joinType == ALLIANCE_JOIN_TYPE.PUBLIC_JOIN).allianceId);
        _game.Online.WaitUntil(() => alliance.haveAlliance && Model.AllianceMissionsList.Count > 1);
        _game.App.Step(1);
        int diamonds = PlayerContext.UserBase.Diamond;
        for (int time = 1; time <= 2; time++)
        {
            Assert.Equal(Localize(Texts.RefreshesLeft, 6 - time, 5), jobs.m_Refresh.Text);
            _game.Tap(jobs.m_Btn_Refresh);
            AgreeTo(10 * time);
            _game.Online.WaitUntil(() => Model.AllianceMissionsFreeRefreshCount == time);
            _game.App.Step(1);
        }
        Assert.Equal(diamonds - 10 - 20, PlayerContext.UserBase.Diamond);
        _game.Online.Server.Edit(game => game.AddToDailyCount("alliance jobs", 3));
        Model.GetAllianceMissions();
        _game.Online.WaitUntil(() => Model.AllianceMissionsFreeRefreshCount == 5);
        _game.Tap(jobs.m_Btn_Refresh);
        Assert.Equal("No refreshes left today.", MainScreenGame.Tip);
        _game.App.Step(1);

        int offered = jobs.m_MissionsList.ItemCount, coins = PlayerContext.UserBase.AllianceCoin;
        _game.Tap(Row(1).m_Btn_MissionsItem);
        _game.App.Step(1);
        UI_MissionsDetails full = GetOpenDetails().Single();
        _game.Tap(full.m_Start);
        // Missions in progress are at the top of the list.
        _game.Online.WaitUntil(() => Row(0).m_BtnFast.Visible);
        Assert.Equal((false, true), (full.m_Start.Visible, full.m_GoOn.Visible));
        _game.Tap(full.m_Btn_Close);
        Assert.False(Row(1).m_Start.Visible);
        _game.App.Step(1);
        // Finishing costs 20 diamonds per hour left. Half of the time is over.
        MissionsDataItem job = Model.AllianceMissionsList.Find(job => job.Status == MissionStatus.InProgress)!;
        int half = job.AllianceRow!.FinishTime / 2, price = half / 1800 * 10;
        _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(half));
        FetchUpdates();
        _game.App.Step(1);
        double left = SecondsLeft();
        Assert.InRange(left, half - 10, half);
        _game.App.Step(3);
        Assert.InRange(SecondsLeft(), left - 4, left - 2);
        _game.Tap(Row(0).m_BtnFast);
        AgreeTo(price);
        _game.Online.WaitUntil(() => Row(0).m_Receive.Visible);
        Assert.Equal(diamonds - 10 - 20 - price, PlayerContext.UserBase.Diamond);
        int pay = int.Parse(Row(0).m_Reward2.m_Des1.Text);
        Assert.InRange(pay, 12, 41);
        Assert.True(book.m_Btn_AllianceMissions_Part3.Visible);
        _game.App.Step(1);
        _game.Tap(Row(0).m_Receive);
        _game.Online.WaitUntil(() => PlayerContext.UserBase.AllianceCoin == coins + pay);
        _game.App.Step(1);
        Assert.Equal((offered - 1, true), (jobs.m_MissionsList.ItemCount, Row(0).m_Start.Visible));
        Assert.False(book.m_Btn_AllianceMissions_Part3.Visible);

        // From VIP level 6, alliance missions can be completed instantly.
        _game.Online.Server.Edit(game => game.GiveItem(VipMedal, 50));
        PlayerContext.Instance.vipModel.UseExpItem(VipMedal, 50);
        _game.Online.WaitUntil(() => Row(0).m_AutoSuc.Visible);
        _game.App.Step(1);
        UIManager.Instance.CloseUI(ComDef.VipUI);
        coins = PlayerContext.UserBase.AllianceCoin;
        pay = int.Parse(Row(0).m_Reward2.m_Des1.Text);
        _game.Tap(Row(0).m_AutoSuc);
        _game.Online.WaitUntil(() => PlayerContext.UserBase.AllianceCoin == coins + pay);
        _game.App.Step(1);
        pay += int.Parse(Row(0).m_Reward2.m_Des1.Text);
        _game.Tap(Row(0).m_Btn_MissionsItem);
        _game.App.Step(1);
        _game.Tap(GetOpenDetails().Single().m_AutoSuc);
        _game.Online.WaitUntil(() => PlayerContext.UserBase.AllianceCoin == coins + pay);

        UI_MissionsItem Row(int index) => (UI_MissionsItem)jobs.m_MissionsList.Item(index)!;

        double SecondsLeft() => TimeSpan.Parse(Row(0).m_MissionsExperience.m_Experience_2.Text).TotalSeconds;

        void AgreeTo(int diamonds)
        {
            _game.App.Step(1);
            Assert.Contains($"{diamonds}", BootedGame.Message);
            _game.Tap(BootedGame.MessageBox.m_Btn_ok);
            _game.App.Step(0.5);
        }
    }

    [Fact]
    public void Mission_details_close_with_the_mission_list()
    {
        var book = Open<UI_FunctionMissionsPanel>(ComDef.FunctionalMissionsUI);
        _game.Tap(((UI_MissionsItem)book.m_DailyMissionsPanel.m_MissionsList.Item(0)!).m_Btn_MissionsItem);
        _game.App.Step(0.5);
        Assert.True(IsInFull());
        UIManager.Instance.CloseUI(ComDef.FunctionalMissionsUI);
        Assert.False(IsInFull());

        // The same happens after following a link.
        Open<UI_FunctionMissionsPanel>(ComDef.FunctionalMissionsUI);
        _game.App.Step(1);
        _game.Tap(((UI_MissionsItem)book.m_DailyMissionsPanel.m_MissionsList.Item(0)!).m_Btn_MissionsItem);
        _game.App.Step(0.5);
        _game.Tap(GetOpenDetails().Single().m_Ok);
        _game.App.Step(1);
        Assert.Equal((false, false), (IsInFull(), book.VisibleInTree));

        bool IsInFull() => GetOpenDetails().Any();
    }

    [Fact]
    public void Link_to_another_tab_keeps_the_mission_screen_open()
    {
        var book = Open<UI_FunctionMissionsPanel>(ComDef.FunctionalMissionsUI);
        book.m_Task_btn.SelectedPage = "achievement";
        MissionsDataItem deed = Model.AchievementMissionsList.Find(item => item.Describe == "MissionMissionsDone")!;
        VelkUtil.Goto(deed.Trace, ComDef.FunctionalMissionsUI);
        Assert.Equal((true, "daily"), (book.VisibleInTree, book.m_Task_btn.SelectedPage));

        book.m_Task_btn.SelectedPage = "achievement";
        UIManager.Instance.Open(ComDef.ShopUI, push: true);
        UIManager.Instance.CloseUI(ComDef.ShopUI);
        Assert.Equal("achievement", book.m_Task_btn.SelectedPage);
    }

    [Fact]
    public void Finished_alliance_mission_shows_a_badge_on_the_main_screen()
    {
        _game.Online.Server.Edit(game => game.Save.Alliance.Own = new Common.Alliance());
        Model.GetAllianceMissions();
        _game.Online.WaitUntil(() => Model.AllianceMissionsList.Count > 0);
        MissionsDataItem job = Model.AllianceMissionsList[0];
        Model.StartAllianceMission(job);
        _game.Online.WaitUntil(() => job.Status == MissionStatus.InProgress);
        Assert.False(Model.CheckAllianceMissionsRedPoint());
        _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(job.AllianceRow!.FinishTime));
        FetchUpdates();
        _game.Online.WaitUntil(Model.CheckAllianceMissionsRedPoint);
        Assert.Equal(MissionStatus.Completed, job.Status);
    }

    [Fact]
    public void Daily_score_is_reset_the_next_day()
    {
        _game.Online.Server.Edit(game => game.Report(PlayerEvent.CardsDrawn, amount: 1));
        FetchUpdates();
        _game.Online.WaitUntil(() => Model.Score > 0);
        _game.App.Step(2);
        Assert.Contains(Model.DailyMissionsList, mission => mission.Status == MissionStatus.Completed);
        Model.ScoreChestExchange(0);
        _game.Online.WaitUntil(() => !Model.CheckDailyMissionsRedPoint());
        // Updates without a score don't change it.
        int score = Model.Score;
        MessagePublisher.Instance.RaiseEvent(new Server.UpdateMissionReply { result = Common.RESULT.RESULT_SUCCESS });
        Assert.Equal(score, Model.Score);
        _game.Online.Server.Clock.Advance(TimeSpan.FromDays(1));
        FetchUpdates();
        _game.Online.WaitUntil(() => Model.Score == 0);
        Assert.DoesNotContain(Model.DailyMissionsList, mission => mission.Status == MissionStatus.Completed);
        // The first chest can be earned again.
        _game.Online.Server.Edit(game => game.Report(PlayerEvent.CardsDrawn, amount: 1));
        FetchUpdates();
        _game.Online.WaitUntil(Model.CheckDailyMissionsRedPoint);
    }

    private IEnumerable<UI_MissionsDetails> GetOpenDetails() =>
        _game.App.App.Root.Children.OfType<UIWindow>().Select(window => window.Content).OfType<UI_MissionsDetails>();

    /// <summary>Sends any request, because the server adds pending updates to its next reply.</summary>
    private void FetchUpdates() => _game.Online.Send<Server.GetVigorPointReply>(new Client.ClientMessage { getVigorPoint = new() });

    private static T Open<T>(string screen) where T : Component
    {
        UIManager.Instance.Open(screen, push: true);
        return Panels.Panel<T>(screen);
    }
}
