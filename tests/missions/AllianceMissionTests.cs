/*
 * Plays the alliance missions from joining to claiming against the test server, and checks the
 * list on the screen, the model and the player's balance. Most tests begin with JoinAlliance;
 * StartMission and CompleteMission then bring the first mission to the state a test needs by way
 * of the model and the server's clock. Requests are answered later, so tests wait for the model to
 * change and then step the app until the list has followed. Paid actions go through a dialog,
 * which ConfirmPrice checks and accepts.
 */
using Common;
using MissionsUI;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Missions of the player's alliance. They take hours, and only one can be in progress.</summary>
[Collection("Game")]
public sealed class AllianceMissionTests : MissionScreens
{
    private const int VipMedal = 1402;

    private static UI_FunctionMissionsPanel Screen => Panel<UI_FunctionMissionsPanel>(ComDef.FunctionalMissionsUI);
    private static UI_AllianceMissionsPanel Missions => Screen.m_AllianceMissionsList;
    /// <summary>
    /// Looked up anew at each use, so after a claim it is the row of the mission that has moved to
    /// the top.
    /// </summary>
    private static UI_MissionsItem FirstRow => GetRow(0);

    [Fact]
    public void Player_without_an_alliance_can_look_for_one()
    {
        OpenMissions("alliance");
        Assert.False(Missions.m_Btn_Refresh.VisibleInTree);
        Missions.m_AddUnionTip.m_AddUnion.Press();
        App.Step(1);
        Assert.True(Screens.IsUIShow(ComDef.AllianceUI));
    }

    [Fact]
    public void Each_refresh_of_the_alliance_missions_costs_more_diamonds()
    {
        JoinAlliance();
        foreach (int price in (int[])[10, 20])
        {
            // Counts the refreshes already used, whatever its name says: at 0 the label shows 5 of
            // 5 left, at 1 it shows 4. The price rises with it from 10 to 20.
            int refreshCount = Model.AllianceMissionsFreeRefreshCount;
            int diamonds = PlayerContext.UserBase.Diamond;
            Assert.Equal(Localize(Texts.RefreshesLeft, 5 - refreshCount, 5), Missions.m_Refresh.Text);
            Game.Tap(Missions.m_Btn_Refresh);
            ConfirmPrice(price);
            WaitUntil(() => Model.AllianceMissionsFreeRefreshCount == refreshCount + 1);
            App.Step(1);
            Assert.Equal(diamonds - price, PlayerContext.UserBase.Diamond);
        }
    }

    [Theory]
    [InlineData(1)]
    [InlineData(5)]
    public void Refresh_is_not_bought_if_new_missions_are_due_by_then(int secondsAfterMidnight)
    {
        JoinAlliance();
        // Stops the clock's jump 2 seconds before the daily refresh. The dialog opens in time, but
        // the step below carries the player past the refresh, by 1 or 5 seconds, before he
        // confirms.
        Game.Online.AdvanceTime(TimeSpan.FromSeconds(TimeUtils.RefreshCountDown(0) - 2));
        int diamonds = PlayerContext.UserBase.Diamond;
        Game.Tap(Missions.m_Btn_Refresh);
        App.Step(2 + secondsAfterMidnight);
        Game.TapOk();
        App.Step(1);
        Assert.Equal("This offer has ended.", MainScreenGame.Tip);
        // The offer was refused, so nothing may have been charged.
        Assert.Equal(diamonds, PlayerContext.UserBase.Diamond);
    }

    [Fact]
    public void Alliance_missions_can_be_refreshed_five_times_a_day()
    {
        JoinAlliance();
        EditServer(server => server.AddToDailyCount("alliance jobs", 5));
        // The count was changed only on the server, so the client has to load it before the button
        // can know that the limit is reached.
        Model.GetAllianceMissions();
        WaitUntil(() => Model.AllianceMissionsFreeRefreshCount == 5);
        Game.Tap(Missions.m_Btn_Refresh);
        Assert.Equal("No refreshes left today.", MainScreenGame.Tip);
    }

    [Fact]
    public void Only_one_alliance_mission_can_be_in_progress()
    {
        JoinAlliance();
        // Starts the second mission, so that the first row shows the effect on a mission that is
        // not in progress.
        UI_MissionsDetails details = OpenDetails(GetRow(1));
        Game.Tap(details.m_Start);
        WaitUntil(() => GetRow(1).m_BtnFast.Visible);
        Assert.False(details.m_Start.Visible);
        Assert.True(details.m_GoOn.Visible);
        Game.Tap(details.m_Btn_Close);
        Assert.False(FirstRow.m_Start.Visible);
    }

    [Fact]
    public void Alliance_mission_in_progress_shows_the_time_left()
    {
        JoinAlliance();
        int halfTime = StartMission().AllianceRow!.FinishTime / 2;
        Game.Online.AdvanceTime(TimeSpan.FromSeconds(halfTime));
        App.Step(1);
        double secondsLeft = GetSecondsLeft();
        // Half the time has passed, so about half is left. The margin of 10 seconds allows for the
        // time the test itself has used up.
        Assert.InRange(secondsLeft, halfTime - 10, halfTime);
        App.Step(3);
        // After a step of 3 seconds the display must have fallen by 2 to 4, since it shows whole
        // seconds.
        Assert.InRange(GetSecondsLeft(), secondsLeft - 4, secondsLeft - 2);

        static double GetSecondsLeft() => TimeSpan.Parse(FirstRow.m_MissionsExperience.m_Experience_2.Text).TotalSeconds;
    }

    [Fact]
    public void Finishing_an_alliance_mission_instantly_gets_cheaper_over_time()
    {
        JoinAlliance();
        int halfTime = StartMission().AllianceRow!.FinishTime / 2;
        Game.Online.AdvanceTime(TimeSpan.FromSeconds(halfTime));
        App.Step(1);

        int diamonds = PlayerContext.UserBase.Diamond;
        // Four diamonds for each hour left, rounded down. With 5400 seconds left the price is
        // 21600 / 3600 = 6; dividing before multiplying would give 4.
        int price = 4 * halfTime / 3600;
        Game.Tap(FirstRow.m_BtnFast);
        ConfirmPrice(price);
        WaitUntil(() => FirstRow.m_Receive.Visible);
        Assert.Equal(diamonds - price, PlayerContext.UserBase.Diamond);
    }

    [Fact]
    public void Alliance_mission_can_be_finished_even_if_the_list_is_reloaded_before_the_player_confirms()
    {
        JoinAlliance();
        StartMission();
        Game.Tap(FirstRow.m_BtnFast);
        // This happens at midnight.
        Model.GetAllianceMissions();
        // The new list must have arrived while the dialog is still open, or the confirmation
        // wouldn't be put to the test.
        Game.Online.WaitForReplies();
        App.Step(1);
        Game.TapOk();
        App.Step(1);
        Assert.True(FirstRow.m_Receive.Visible);
    }

    [Fact]
    public void Claiming_an_alliance_mission_awards_its_coins_and_removes_it()
    {
        JoinAlliance();
        CompleteMission(StartMission());
        App.Step(1);
        int missionCount = Missions.m_MissionsList.ItemCount;
        int coins = PlayerContext.UserBase.AllianceCoin;
        // Read before the claim, because the row is gone or shows another mission afterwards.
        int reward = GetReward();
        Assert.InRange(reward, 12, 41);
        Assert.True(Screen.m_Btn_AllianceMissions_Part3.Visible);

        Game.Tap(FirstRow.m_Receive);
        WaitUntil(() => PlayerContext.UserBase.AllianceCoin == coins + reward);
        App.Step(1);
        Assert.Equal(missionCount - 1, Missions.m_MissionsList.ItemCount);
        // The next mission has moved up and can be started, since none is in progress any more.
        Assert.True(FirstRow.m_Start.Visible);
        Assert.False(Screen.m_Btn_AllianceMissions_Part3.Visible);
    }

    [Fact]
    public void Mission_does_not_start_if_it_has_just_moved_under_the_finger()
    {
        JoinAlliance();
        CompleteMission(StartMission());
        App.Step(1);
        Game.Tap(FirstRow.m_Receive);
        WaitUntil(() => !FirstRow.m_Receive.Visible);
        // The claim has just removed the first row and the others move up, so this tap must be
        // ignored. Waiting for replies makes sure that a start request, had one been sent, would
        // be visible in the model.
        Game.Tap(GetRow(1).m_Start);
        Game.Online.WaitForReplies();
        Assert.True(Model.CheckMissionsNoDoing());

        // Once the list has rested for a second, the same tap counts.
        App.Step(1);
        Game.Tap(GetRow(1).m_Start);
        WaitUntil(() => !Model.CheckMissionsNoDoing());
    }

    [Fact]
    public void Players_with_VIP_level_6_can_claim_alliance_missions_instantly()
    {
        JoinAlliance();
        // The medals are placed on the server and then used through the model, which raises the
        // VIP level until the instant claim button appears.
        EditServer(server => server.GiveItem(VipMedal, 50));
        Player.vipModel.UseExpItem(VipMedal, 50);
        WaitUntil(() => FirstRow.m_AutoSuc.Visible);
        App.Step(1);
        // Closes the VIP screen, so that the taps below reach the mission list.
        Screens.CloseUI(ComDef.VipUI);

        int coins = PlayerContext.UserBase.AllianceCoin + GetReward();
        Game.Tap(FirstRow.m_AutoSuc);
        WaitUntil(() => PlayerContext.UserBase.AllianceCoin == coins);
        App.Step(1);

        // The first row now belongs to another mission, so its reward is read again. This second
        // claim goes through the details instead of the row.
        coins += GetReward();
        Game.Tap(OpenDetails(FirstRow).m_AutoSuc);
        WaitUntil(() => PlayerContext.UserBase.AllianceCoin == coins);
    }

    [Fact]
    public void Completed_alliance_mission_shows_a_badge_on_the_main_screen()
    {
        JoinAlliance();
        Screens.CloseUI(ComDef.FunctionalMissionsUI);
        MissionsDataItem mission = StartMission();
        // A running mission isn't enough for the badge; only the completed one below sets it.
        Assert.False(Model.CheckAllianceMissionsRedPoint());
        CompleteMission(mission);
        Assert.True(Model.CheckAllianceMissionsRedPoint());
    }

    [Fact]
    public void Alliance_mission_that_was_claimed_by_the_server_disappears()
    {
        JoinAlliance();
        MissionsDataItem mission = Model.AllianceMissionsList[1];
        // Carries the ids of a mission in the list but the status Claimed. It is raised on the
        // client as if the server had sent it, without a request from the player.
        var update = new Missions
        {
            missionId = mission.missions.missionId,
            configId = mission.missions.configId,
            type = (int)MissionType.Alliance,
            status = (int)MissionStatus.Claimed,
        };
        MessagePublisher.Instance.RaiseEvent(
            new Server.UpdateMissionReply { result = RESULT.RESULT_SUCCESS, missionList = { update } });
        Assert.DoesNotContain(mission, Model.AllianceMissionsList);
    }

    /// <summary>
    /// The index counts from 0 at the top. The row must exist, so callers make sure that the list
    /// is long enough.
    /// </summary>
    private static UI_MissionsItem GetRow(int index) => (UI_MissionsItem)Missions.m_MissionsList.Item(index)!;

    /// <summary>Returns the number of alliance coins in the reward of the first mission.</summary>
    private static int GetReward() => int.Parse(FirstRow.m_Reward2.m_Des1.Text);

    /// <summary>Joins an alliance and opens its missions.</summary>
    private void JoinAlliance()
    {
        AllianceModuleData model = Player.AllianceModuleData;
        OpenMissions("alliance");
        model.GetFirstAlliances();
        WaitUntil(() => model.Alliances.Count > 0);
        // Picks an alliance with open entry, so that the wait below needs nobody's approval.
        Alliance alliance = model.Alliances.First(alliance => alliance.joinType == ALLIANCE_JOIN_TYPE.PUBLIC_JOIN);
        model.SetAllianceJoin(alliance.allianceId);
        // More than one mission is required because several tests use the second row.
        WaitUntil(() => model.haveAlliance && Model.AllianceMissionsList.Count > 1);
        App.Step(1);
    }

    /// <summary>
    /// Starts the mission through the model and not by a tap, so it also works while the screen is
    /// closed. The returned item is updated in place, which is how callers follow its status.
    /// </summary>
    private MissionsDataItem StartMission()
    {
        MissionsDataItem mission = Model.AllianceMissionsList[0];
        Model.StartAllianceMission(mission);
        WaitUntil(() => mission.Status == MissionStatus.InProgress);
        App.Step(1);
        return mission;
    }

    /// <summary>
    /// Expects a mission that has been started. Advancing by its whole duration is enough at any
    /// point of its progress.
    /// </summary>
    private void CompleteMission(MissionsDataItem mission)
    {
        Game.Online.AdvanceTime(TimeSpan.FromSeconds(mission.AllianceRow!.FinishTime));
        WaitUntil(() => mission.Status == MissionStatus.Completed);
    }

    /// <summary>
    /// Expects that the button which costs diamonds has just been pressed. The first step lets the
    /// dialog open, the last one lets it close before the test goes on.
    /// </summary>
    private void ConfirmPrice(int price)
    {
        App.Step(1);
        Assert.Contains($"{price}", BootedGame.Message);
        Game.TapOk();
        App.Step(0.5);
    }
}
