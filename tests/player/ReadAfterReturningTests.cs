/*
 * Prepares a saved game in the middle of a day and checks that the screens show that state after
 * the start. The callback given to MainScreenGame simulates a month and then sets the values under
 * test: missions, alliance jobs and help, a defeated titan, sign-ins, cards and chests. The single
 * test walks through the screens in one session and compares their texts with these values. Its
 * helper Open closes and reopens a screen on a given page and steps the app, since the panels are
 * read after they have been filled.
 */
using Activities;
using Common;
using MissionsUI;
using UIPrefab;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>What a player reads who closed the game in the middle of his day and starts it again.</summary>
[Collection("Game")]
public sealed class ReadAfterReturningTests : IDisposable
{
    private readonly MainScreenGame _game = new(game =>
    {
        game.Save.World.Seed = 7;
        // Has to run before the lines below, which replace parts of its result and read others,
        // such as the dungeon of the alliance's titan.
        game.SimulateProgress(days: 30);
        ArenaRules.SetCups(game, 900);
        MissionSave missions = game.Save.Missions;
        // All is done, and of the chests for 10, 20 and 35 points the second waits.
        missions.DailyDone.UnionWith(game.Config.EverydayTaskListConfigs.Value!.Keys);
        (missions.Score, missions.Chests) = (36, [0, 2]);
        (missions.Jobs, missions.JobsDay) = (new() { [1] = 0, [4] = game.Now + 1800 }, game.Today);
        // Counts what is used up today: 2 of 5 refreshes are gone, which the jobs page shows as
        // "3/5" left. The help below is shown as it is counted, "60/200".
        game.AddToDailyCount("alliance jobs", 2);
        game.AddToDailyCount("allianceHelp", 60);
        // The titan has died, so its health reads "0/9000", and the single item gives one child in
        // the reward list.
        game.Save.Alliance.LastTitan = new()
        {
            result = RESULT.RESULT_SUCCESS, titanState = ALLIANCE_TITAN_STATE.TITAN_DIED, titanLevel = 3, titanMaxHp = 9000,
            dungeonId = game.Save.Alliance.Titan!.Dungeon, myRank = new() { rankNumber = 2, attackDamage = 4321 },
            itemList = new() { item = { new Item { configId = 1, count = 17 } } },
        };
        (game.Save.SignedDays, game.Save.LastSignIn) = (5, game.Today);
        // The first card runs for 3 more days. The second isn't active yet: 700 are spent and the
        // screen asks for 1300 more, 2000 together.
        game.Save.MonthCards = new() { [1] = new() { Until = game.Now + 3 * 86400 }, [2] = new() { Spent = 700 } };
        // The season's number is the day divided by 7, so it has to be computed from today for the
        // spending to count.
        game.Save.ChestSeasons[1] = new() { Number = game.Today / 7, Spent = 350, Opened = [1] };
    });

    public void Dispose() => _game.Dispose();

    [Fact]
    public void His_day_goes_on_where_he_left_it()
    {
        // The result of the titan opens by itself after the start, so the test waits for it
        // instead of opening it.
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.AllianceBossResultUI));
        _game.App.Step(1);
        var titan = Panel<UI_Canvas_AllianceBossResult>(ComDef.AllianceBossResultUI);
        Assert.Equal(
            ("4321", "2", "0/9000", 1),
            (titan.m_InjuryText.Text, titan.m_InjuryRankText.Text, titan.m_BooldText.Text, titan.m_RewardParent.ChildCount));
        UIManager.Instance.CloseUI(ComDef.AllianceBossResultUI);

        var book = Open<UI_FunctionMissionsPanel>(ComDef.FunctionalMissionsUI, page: 0);
        UI_DailyMissionsPanel day = book.m_DailyMissionsPanel;
        Assert.Equal("Score: 36", day.m_MyScores.Text);
        // Chests are saved by index from 0, so [0, 2] opens the first and third box. The second is
        // earned with 36 points but unclaimed, and the fourth stays closed.
        Assert.Equal(
            [true, false, true, false],
            new[] { day.m_Box1, day.m_Box2, day.m_Box3, day.m_Box4 }.Select(box => box.m_BoxOpen.Visible));
        Assert.True(book.m_Btn_DailyMissions_Part3.Visible);
        book.m_Task_btn.SelectedPage = "alliance";
        _game.App.Step(1);
        UI_AllianceMissionsPanel jobs = book.m_AllianceMissionsList;
        Assert.Equal("Refreshes left: 3/5", jobs.m_Refresh.Text);
        // The running job ends 1800 seconds after the save was made. A little time has passed
        // since, so the pattern accepts 29 minutes with whatever seconds. The job saved with 0
        // hasn't started and shows its full duration.
        Assert.Matches("^Stack wood for the winter .*29:", jobs.m_MissionsList.Item(0)!.VisibleText());
        Assert.Equal("Mend the nets at the pier Duration: 01:00:00 12 600 1 Later", jobs.m_MissionsList.Item(1)!.VisibleText());

        var help = Open<UI_Canvas_AllianceHelp>(ComDef.AllianceHelpUI, page: 0);
        Assert.Equal("60/200", help.m_AllianceCurrency.Text);

        var arena = Open<PVP.UI_ArenaMainPanel>(ComDef.ArenaUI, page: 0);
        Assert.Equal(
            ("900", PlayerContext.Instance.AllianceModuleData.MyAllianceInfoData.alliance!.allianceName, true),
            (arena.m_Score.Text, arena.m_LianMengName.Text, arena.m_Flag.VisibleInTree));
        UIManager.Instance.CloseUI(ComDef.ArenaUI);

        var events = Open<UI_ActivitiesPanel>(ComDef.Activityies, ActivitiesModel.SignInTab);
        UI_DailySignin calendar = events.Children.OfType<UI_DailySignin>().Single();
        Assert.Equal(
            5, calendar.m_DailySigninList.m_IconList.Children.Cast<UI_SignCell>().Count(gift => gift.m_ReceivedGroup.Visible));
        // The last sign-in is today, so there is nothing left to sign.
        Assert.False(calendar.m_Btn_SingIn.Visible);
        // The returned panel is dropped and events is read again, which relies on the reopened
        // screen using the same panel object.
        Open<UI_ActivitiesPanel>(ComDef.Activityies, ActivitiesModel.CardsTab);
        string cards = events.Children.OfType<UI_MonthlyCard>().Single().VisibleText();
        Assert.Contains("3 days left Active", cards);
        Assert.Contains("Spend 1300 more diamonds", cards);
        Open<UI_ActivitiesPanel>(ComDef.Activityies, ActivitiesModel.TabsBefore + 1);
        UI_ActivityAward[] chests =
            [.. events.Children.OfType<UI_RechargeReward>().Single().m_IconList.Children.Cast<UI_ActivityAward>()];
        Assert.All(chests, chest => Assert.Equal("Progress: 350", chest.m_Schedule.Text));
        // The last word of a chest's text is its button or state. The opened chest comes last,
        // behind the one to claim and the one that needs more spending.
        Assert.Equal(["Claim", "Go", "Received"], chests.Select(chest => chest.VisibleText().Split(' ')[^1]));
    }

    /// <summary>
    /// Closes the screen first, so that it starts on the requested page even if it is already open.
    /// The page is passed under both names, "Open" and "Tag".
    /// </summary>
    private T Open<T>(string screen, int page) where T : Component
    {
        UIManager.Instance.CloseUI(screen);
        UIManager.Instance.Open(screen, push: true, ("Open", page), ("Tag", page));
        _game.App.Step(2);
        return Panel<T>(screen);
    }
}
