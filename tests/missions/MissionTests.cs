/*
 * Runs the client against a local server and checks daily missions, achievements, chests and
 * mission links through the model and the visible screens. A test usually changes the server with
 * EditServer, waits until Model shows the result, then opens a tab and taps or reads its rows.
 * Waiting before opening matters, because the row texts and badges are compared exactly. Some
 * tests raise a server reply on MessagePublisher instead, to control precisely which fields the
 * client receives.
 */
using Common;
using MissionsUI;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Daily missions and achievements, and the links of all missions.</summary>
[Collection("Game")]
public sealed class MissionTests : MissionScreens
{
    /// <summary>
    /// Looks the achievement up again on each access, so after a claim it yields the next step of
    /// the chain and not the claimed one.
    /// </summary>
    private static MissionsDataItem CardAchievement => FindAchievement("MissionCardsDrawn");

    [Fact]
    public void No_mission_link_leads_to_a_locked_feature()
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        IEnumerable<string> daily = config.EverydayTaskListConfigs.Value!.Values.Select(row => row.Trace);
        IEnumerable<string> achievements =
            config.GloryTaskSubListConfigs.Value!.Values.SelectMany(chain => chain.Values).Select(row => row.Trace);
        IEnumerable<string> story =
            config.StageTaskSubListConfigs.Value!.Values.SelectMany(chapter => chapter.Values).Select(row => row.Trace);
        // Keeps the links that the client itself considers followable and tries each distinct one
        // once, since many missions can share a link.
        string[] links = [.. daily.Concat(achievements).Concat(story).Where(MissionsModelData.CanGoTo).Distinct()];
        // Guards against an empty or nearly empty list, with which the loop below would pass
        // without testing anything.
        Assert.True(links.Length > 15);

        string[] refusals = [Localize(Texts.NotOpenYet), Localize(Texts.AreaLocked)];
        foreach (string link in links)
        {
            // Removes the tip of the previous link. Otherwise a refusal shown for one link could
            // be blamed on the next one.
            Screens.CloseUI(ComDef.TipsPanel);
            VelkUtil.Goto(link, ComDef.FunctionalMissionsUI);
            App.Step(0.1);
            Assert.False(refusals.Contains(MainScreenGame.Tip), $"{link} leads nowhere");
        }
    }

    [Theory]
    [InlineData("3", ComDef.ArenaUI)]
    [InlineData("20;5", ComDef.ArenaUI)]
    [InlineData("20;6", ComDef.AllianceUI)]
    [InlineData("8", ComDef.DevelopUITask)]
    public void Following_a_link_closes_the_mission_screen(string link, string screen)
    {
        Game.Tap(Game.MainPanel.m_MainBoard.m_BtnTeam1.m_Task);
        WaitUntil(() => Screens.IsUIShow(ComDef.FunctionalMissionsUI));
        App.Step(1);
        VelkUtil.Goto(link, ComDef.FunctionalMissionsUI);
        WaitUntil(() => Screens.IsUIShow(screen));
        App.Step(1);
        // Closing the target must reveal the main screen. If the link had left the mission screen
        // open beneath it, that screen would appear here instead.
        Screens.CloseUI(screen);
        Assert.True(Screens.IsShowMainUI(false));
    }

    [Fact]
    public void Link_to_another_tab_keeps_the_mission_screen_open()
    {
        UI_FunctionMissionsPanel panel = OpenMissions("achievement");
        // This achievement's link points to the daily tab of the screen that is already open, so
        // following it has to switch tabs without closing the panel.
        VelkUtil.Goto(FindAchievement("MissionMissionsDone").Trace, ComDef.FunctionalMissionsUI);
        Assert.True(panel.VisibleInTree);
        Assert.Equal("daily", panel.m_Task_btn.SelectedPage);

        // The link isn't followed again when the player returns to the screen later.
        panel.m_Task_btn.SelectedPage = "achievement";
        // Covers the mission screen with the shop and uncovers it again, which is the moment when
        // a remembered link could wrongly switch the tab back to daily.
        Screens.Open(ComDef.ShopUI, push: true);
        Screens.CloseUI(ComDef.ShopUI);
        Assert.Equal("achievement", panel.m_Task_btn.SelectedPage);
    }

    [Fact]
    public void Achievement_link_does_not_open_a_locked_alliance_hall()
    {
        // Locks the hall in the client's own city data, because the base class sets up a player
        // who has everything unlocked.
        Player.cityData.m_AllianceHallData!.SetLockState(EMBuildingLockState.Locked);
        UI_FunctionMissionsPanel panel = OpenMissions("achievement");
        ScrollToAchievement(panel, "MissionTitanFought").m_GoTo.Press();
        App.Step(1);
        Assert.Contains("Alliance Hall", MainScreenGame.Tip);
        Assert.False(Screens.IsUIShow(ComDef.AllianceUI));
    }

    [Fact]
    public void Arena_can_be_opened_again_after_it_was_closed_while_loading()
    {
        var delay = new TaskCompletionSource();
        // Holds back the server's replies until delay completes, so the arena stays in its loading
        // state while the test closes it.
        Game.Online.Server.Faults.BeforeSending = () => delay.Task;
        VelkUtil.Goto("3");
        App.Step(1);
        Screens.CloseUI(ComDef.ArenaUI);
        App.Step(1);
        // Asks for the arena a second time while the first request is still unanswered. A leftover
        // loading state from the closed attempt would make this call do nothing.
        MainScreenGame.MainScreen.EventOnArenaBtnClick();
        // Removes the hook before releasing the held replies, so replies sent from now on aren't
        // delayed.
        Game.Online.Server.Faults.BeforeSending = null;
        delay.SetResult();
        WaitUntil(() => Screens.IsUIShow(ComDef.ArenaUI));
    }

    [Fact]
    public void Claimed_achievement_is_replaced_by_its_next_step()
    {
        // Remembers the goal of the current step. The next step has the same text, so a higher
        // goal is what tells the two apart after the claim.
        int firstGoal = CardAchievement.Goal;
        // Draws more cards than the first step needs. The row must still show 10/10, which means
        // the displayed progress stops at the goal.
        EditServer(server => server.Report(PlayerEvent.CardsDrawn, amount: 12));
        WaitUntil(() => CardAchievement.Status == MissionStatus.Completed);
        UI_FunctionMissionsPanel panel = OpenMissions("achievement");
        Assert.True(panel.m_Btn_AchievementMissions_Part3.Visible);
        UI_MissionsItem row = ScrollToAchievement(panel, "MissionCardsDrawn");
        // The three numbers after the progress are the reward amounts. The details must list the
        // same ones, and the first two are checked below as 5 diamonds and 1000 coins.
        Assert.Equal("Draw cards in the lucky draw (10/10) 5 1000 1 Claim", row.VisibleText());

        UI_MissionsDetails details = OpenDetails(row);
        Assert.True(details.m_ItemRewards.VisibleInTree);
        Assert.Equal(
            ["5", "1000", "1"], details.m_ItemRewards.Children.Cast<UI_ItemCell>().Select(cell => cell.m_Count.Text));

        int diamonds = PlayerContext.UserBase.Diamond;
        int coins = PlayerContext.UserBase.Coin;
        Game.Tap(details.m_Receive);
        WaitUntil(() => CardAchievement.Goal > firstGoal);
        Assert.StartsWith("You received:", MainScreenGame.Tip);
        Assert.Equal(diamonds + 5, PlayerContext.UserBase.Diamond);
        Assert.Equal(coins + 1000, PlayerContext.UserBase.Coin);
    }

    [Fact]
    public void Link_is_not_followed_if_it_has_just_moved_under_the_finger()
    {
        EditServer(server => server.Report(PlayerEvent.CardsDrawn, amount: 12));
        UI_FunctionMissionsPanel panel = OpenMissions("achievement");
        // Copies the row objects before anything is claimed, so the test keeps tapping the same
        // rows even if the list changes its children.
        UI_MissionsItem[] rows = [.. panel.m_AchievementMissionsList.m_MissionsList.Children.Cast<UI_MissionsItem>()];
        Game.Tap(rows[1].m_Receive);
        WaitUntil(() => !rows[1].m_Receive.Visible);
        // Taps right after the claim has changed the list, when a player aiming at the old content
        // could hit this link by accident. The tap must be ignored.
        Game.Tap(rows[2].m_GoTo);
        App.Step(1);
        Assert.True(panel.VisibleInTree);

        // The same tap works after the list has been still for the step above, so the protection
        // is temporary and doesn't disable the row.
        Game.Tap(rows[2].m_GoTo);
        WaitUntil(() => !panel.VisibleInTree);
    }

    [Fact]
    public void Mission_screen_reopens_on_the_tab_that_was_selected_last()
    {
        UI_FunctionMissionsPanel panel = OpenMissions("achievement");
        Screens.CloseUI(ComDef.FunctionalMissionsUI);
        // Opens the screen directly, because OpenMissions would select a tab itself and hide
        // whether the last one was remembered.
        Screens.Open(ComDef.FunctionalMissionsUI, push: true);
        Assert.Equal("achievement", panel.m_Task_btn.SelectedPage);
    }

    [Fact]
    public void Completed_daily_mission_is_announced()
    {
        EditServer(server => server.Report(PlayerEvent.CardsDrawn, amount: 3));
        // The mission needs one card and is worth 10 points. Drawing three completes it once, so
        // the score is 10 and not 30.
        WaitUntil(() => Model.Score == 10);
        Assert.Equal("Done: Draw cards in the lucky draw", MainScreenGame.Tip);
    }

    [Fact]
    public void Daily_mission_shows_its_progress_and_its_link_closes_the_mission_screen()
    {
        // Writes the counter straight into the save without reporting an event, so the client has
        // to request the daily missions to learn about it.
        EditServer(server => server.Save.Done[MissionKind.BattlesWon] = 2);
        Model.GetDailyMissions();
        WaitUntil(() => Model.DailyMissionsList[0].Progress == 2);
        UI_FunctionMissionsPanel panel = OpenMissions("daily");
        var row = (UI_MissionsItem)panel.m_DailyMissionsPanel.m_MissionsList.Item(0)!;
        Assert.Equal("Win battles in the campaign (2/5) +15 points Go", row.VisibleText());

        UI_MissionsDetails details = OpenDetails(row);
        // The percentage follows from the progress: 2 of 5 battles is 40%. The score stays at 0 of
        // 15, as points aren't given for partial progress.
        Assert.Equal(
            "Out into the Field Win battles in the campaign (2/5) 40% Progress Completed: 2/5 Score: 0/15 Go",
            details.VisibleText());
        Game.Tap(details.m_Btn_Close);

        row.m_GoTo.Press();
        WaitUntil(() => !panel.VisibleInTree);
    }

    [Fact]
    public void Locked_daily_missions_are_listed_between_available_and_completed_ones()
    {
        EditServer(server => server.Report(PlayerEvent.CardsDrawn, amount: 1));
        WaitUntil(() => Model.Score == 10);
        // Lowers the castle level on the client after the card mission is done, which locks the
        // missions that require a higher level.
        Player.cityData.m_MainCastleData!.m_Level = 2;
        UI_FunctionMissionsPanel panel = OpenMissions("daily");
        List missions = panel.m_DailyMissionsPanel.m_MissionsList;
        missions.ScrollToBottom();
        App.Step(1);

        // Sorts the rows by their vertical position, so the check follows what the player sees and
        // doesn't depend on the order of the children.
        UI_MissionsItem[] lastRows = [.. missions.Children.Cast<UI_MissionsItem>().OrderBy(row => row.Y).TakeLast(6)];
        // A locked row shows its requirement between progress and points, as in the row for
        // helping allies. Here the points follow directly, so this is the last available mission
        // before the locked ones.
        Assert.StartsWith("Win daily trials (0/1) +15", lastRows[0].VisibleText());
        Assert.Equal("Help allies (0/5) Castle level 6 +10 points Go", lastRows[4].VisibleText());
        Assert.Equal("Draw cards in the lucky draw (1/1) +10 points Done", lastRows[5].VisibleText());

        // The link of a locked mission first names the missing requirement in a tip and then still
        // leaves the mission screen.
        lastRows[4].m_GoTo.Press();
        Assert.Equal("Castle level 6", MainScreenGame.Tip);
        WaitUntil(() => !panel.VisibleInTree);
    }

    [Fact]
    public void Daily_trials_mission_is_unlocked_together_with_the_trials()
    {
        MissionsDataItem mission = Model.DailyMissionsList.Find(mission => mission.Describe == "MissionTrialsWon")!;
        // Tests both sides of the boundary: one level below the unlock level is refused with a
        // text naming that level, and the exact level is enough.
        PlayerContext.UserBase.Level = TrialStatus.UnlockLevel - 1;
        Assert.False(MissionsModelData.CheckMissionUnLock(mission));
        Assert.Equal(
            Localize(Texts.ReachPlayerLevel, TrialStatus.UnlockLevel), MissionsModelData.GetMissionsUnLockText(mission));

        PlayerContext.UserBase.Level = TrialStatus.UnlockLevel;
        Assert.True(MissionsModelData.CheckMissionUnLock(mission));
    }

    /// <summary>
    /// The details are a separate window under the root, not a child of the mission panel, so
    /// closing the panel has to close them explicitly.
    /// </summary>
    [Fact]
    public void Mission_details_close_with_the_mission_list()
    {
        UI_FunctionMissionsPanel panel = OpenMissions("daily");
        OpenDetails((UI_MissionsItem)panel.m_DailyMissionsPanel.m_MissionsList.Item(0)!);
        Screens.CloseUI(ComDef.FunctionalMissionsUI);
        Assert.Null(Details);
    }

    [Fact]
    public void Following_a_link_in_the_mission_details_closes_the_mission_screen()
    {
        UI_FunctionMissionsPanel panel = OpenMissions("daily");
        UI_MissionsDetails details = OpenDetails((UI_MissionsItem)panel.m_DailyMissionsPanel.m_MissionsList.Item(0)!);
        // Following the link from the details has two windows to close, the details and the
        // mission screen behind them.
        Game.Tap(details.m_Ok);
        App.Step(1);
        Assert.Null(Details);
        Assert.False(panel.VisibleInTree);
    }

    [Fact]
    public void Daily_chest_gives_the_items_in_its_preview()
    {
        EditServer(server => server.Report(PlayerEvent.CardsDrawn, amount: 1));
        WaitUntil(() => Model.Score == 10);
        UI_FunctionMissionsPanel panel = OpenMissions("daily");
        UI_DailyMissionsPanel daily = panel.m_DailyMissionsPanel;
        // The badge on the daily tab is visible while a reached chest is unclaimed. With 10 points
        // that is the first chest alone, so claiming it must clear the badge.
        Assert.True(panel.m_Btn_DailyMissions_Part3.Visible);

        int food = Player.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_FOOD);
        Game.Tap(daily.m_Box1);
        WaitUntil(() => Screens.IsUIShow(ComDef.ObtainingItems));
        Screens.CloseUI(ComDef.ObtainingItems);
        App.Step(1);
        int gainedFood = Player.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_FOOD) - food;
        Assert.False(panel.m_Btn_DailyMissions_Part3.Visible);
        Assert.True(daily.m_Box1.m_BoxOpen.Visible);
        Assert.False(daily.m_Box2.m_BoxOpen.Visible);

        // Reads the preview after the claim, because tapping the chest earlier would have claimed
        // it. The castle is at level 8, for which the first chest holds 5000 of each item.
        Assert.Equal(["5000", "5000"], GetChestContent(daily.m_Box1));
        Assert.Equal(5000, gainedFood);
        // Tapping the opened chest for its preview must not pay out again, so the food is
        // unchanged since the claim.
        Assert.Equal(food + gainedFood, Player.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_FOOD));
    }

    [Fact]
    public void Second_daily_chest_gives_its_own_reward()
    {
        EditServer(server =>
        {
            server.Report(PlayerEvent.CardsDrawn);
            server.Report(PlayerEvent.BuildingCompleted);
        });
        // The card mission gives 10 points and the building mission 15. The total of 25 passes the
        // second chest's threshold of 20.
        WaitUntil(() => Model.Score == 25);
        int coins = PlayerContext.UserBase.Coin;

        Game.Tap(OpenMissions("daily").m_DailyMissionsPanel.m_Box2);
        WaitUntil(() => Screens.IsUIShow(ComDef.ObtainingItems));
        App.Step(1);
        Assert.StartsWith(
            "Received 2600 Coins 1 Item Draw Token", Panel<Common.UI_ObtainingItems>(ComDef.ObtainingItems).VisibleText());
        // Both chests are claimable here, but tapping the second adds exactly its own 2600 coins.
        Assert.Equal(coins + 2600, PlayerContext.UserBase.Coin);
    }

    [Fact]
    public void Locked_daily_chest_shows_its_contents()
    {
        UI_DailyMissionsPanel daily = OpenMissions("daily").m_DailyMissionsPanel;
        // No points have been earned, so the tap shows the contents and leaves the chest closed.
        Assert.Equal(["2600", "1"], GetChestContent(daily.m_Box2));
        Assert.False(daily.m_Box2.m_BoxOpen.Visible);
    }

    [Fact]
    public void Daily_score_fills_the_bar_toward_the_next_chest()
    {
        EditServer(server => server.Report(PlayerEvent.CardsDrawn, amount: 1));
        WaitUntil(() => Model.Score == 10);
        UI_DailyMissionsPanel daily = OpenMissions("daily").m_DailyMissionsPanel;
        App.Step(1);
        Assert.Equal(Localize(Texts.ScoreN, 10), daily.m_MyScores.Text);
        Assert.Equal(["10", "20"], [daily.m_Text2.Text, daily.m_Text3.Text]);

        // The first of eight chests needs 10 points and the second needs 20, so 15 points fill one and a half eighths of the bar.
        MessagePublisher.Instance.RaiseEvent(new Server.UpdateMissionReply { result = RESULT.RESULT_SUCCESS, dailyScore = 15 });
        App.Step(2);
        // Each chest covers one eighth. With 15 points the first is full and the second is (15 -
        // 10) / (20 - 10) = 0.5 full, so the fill is 1.5 / 8 = 0.1875.
        Assert.Equal(1.5f / 8, daily.m_LineLight.Fill, 0.001f);
    }

    [Fact]
    public void Daily_score_and_chests_are_reset_the_next_day()
    {
        EditServer(server => server.Report(PlayerEvent.CardsDrawn, amount: 1));
        WaitUntil(() => Model.Score > 0);
        App.Step(2);
        Assert.Contains(Model.DailyMissionsList, mission => mission.Status == MissionStatus.Completed);
        // Claims the first chest, which has index 0. Without this the test couldn't tell whether
        // the new day also resets claimed chests.
        Model.ScoreChestExchange(0);
        WaitUntil(() => !Model.CheckDailyMissionsRedPoint());

        Game.Online.AdvanceTime(TimeSpan.FromDays(1));
        WaitUntil(() => Model.Score == 0);
        Assert.DoesNotContain(Model.DailyMissionsList, mission => mission.Status == MissionStatus.Completed);

        // The first chest can be earned again.
        EditServer(server => server.Report(PlayerEvent.CardsDrawn, amount: 1));
        // The badge returns only if the mission's progress, the score and the chest's claimed
        // state were all reset.
        WaitUntil(Model.CheckDailyMissionsRedPoint);
    }

    [Fact]
    public void Mission_update_without_a_score_keeps_the_daily_score()
    {
        EditServer(server => server.Report(PlayerEvent.CardsDrawn, amount: 1));
        WaitUntil(() => Model.Score == 10);
        // This reply leaves dailyScore unset. The client must treat that as no news about the
        // score and not as a score of zero.
        MessagePublisher.Instance.RaiseEvent(new Server.UpdateMissionReply { result = RESULT.RESULT_SUCCESS });
        Assert.Equal(10, Model.Score);
    }

    [Fact]
    public void Daily_mission_is_updated_even_if_the_update_has_an_unknown_mission_ID()
    {
        // The update matches this mission by type and configId but carries a different missionId.
        // The client has to fall back on those two and change the existing item in place.
        MissionsDataItem mission = Model.DailyMissionsList[0];
        var update = new Missions
        {
            missionId = 77,
            configId = mission.missions.configId,
            type = (int)MissionType.Daily,
            status = (int)MissionStatus.InProgress,
            progress = 4,
        };
        MessagePublisher.Instance.RaiseEvent(
            new Server.UpdateMissionReply { result = RESULT.RESULT_SUCCESS, missionList = { update } });
        Assert.Equal(4, mission.Progress);
    }

    /// <summary>
    /// Searches by the text key, not the translated text. If no achievement has the key the result
    /// is null, despite the non-null return type, and the caller fails when it uses it.
    /// </summary>
    private static MissionsDataItem FindAchievement(string text) =>
        Model.AchievementMissionsList.Find(mission => mission.Describe == text)!;

    /// <summary>Scrolls to an achievement and returns its row.</summary>
    private UI_MissionsItem ScrollToAchievement(UI_FunctionMissionsPanel panel, string text)
    {
        List list = panel.m_AchievementMissionsList.m_MissionsList;
        // The list shows achievements in the order of SortList, so the index must come from there.
        // An index into AchievementMissionsList could point to another row.
        int index = Model.SortList().ToList().FindIndex(mission => mission.Describe == text);
        list.ScrollTo(index);
        App.Step(1);
        return (UI_MissionsItem)list.Item(index)!;
    }

    /// <summary>Taps a chest that can't be claimed, and returns the amounts of the items in it.</summary>
    private string[] GetChestContent(UI_Box chest)
    {
        // Call this only for a chest that is locked or already opened. A claimable one would be
        // claimed, and the pop-up read below wouldn't be there.
        Game.Tap(chest);
        App.Step(1);
        List content = Panel<VIP.UI_VIPPopUps>(ComDef.VipUI).m_Chest.m_ChestInfo.m_ChestInfoList;
        string[] amounts = [.. content.Children.Cast<VIP.UI_ChestInfoItem>().Select(line => line.m_itemcell.m_Count.Text)];
        // Closes the pop-up so that the caller can tap the mission screen again.
        Screens.CloseUI(ComDef.VipUI);
        App.Step(1);
        return amounts;
    }
}
