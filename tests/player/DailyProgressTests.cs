/*
 * Prepares a save with a day's progress in it, starts the game from that save up to the main
 * screen, and compares what the screens show with the prepared numbers. The field initializer
 * writes the save before the client logs in, so the tests see what a player would see after a
 * restart. The result of the Titan battle opens by itself, so one test reads it, and the others go
 * through OpenScreen, which closes it first.
 */
using Activities;
using Common;
using MissionsUI;
using UIPrefab;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests that today's progress is kept when the game is restarted.</summary>
[Collection("Game")]
public sealed class DailyProgressTests : IDisposable
{
    /// <summary>
    /// The order matters. The seed is set before the days are simulated, so that whatever they draw
    /// from it is the same in each run. The remaining steps come after the simulation because they
    /// replace parts of its result, and AddTitanResult needs the Titan of the alliance that it
    /// leaves behind.
    /// </summary>
    private readonly MainScreenGame _game = new(game =>
    {
        game.Save.World.Seed = 7;
        game.SimulateProgress(days: 30);
        ArenaRules.SetArenaCups(game, 900);
        AddMissions(game);
        AddTitanResult(game);
        game.AddToDailyCount("allianceHelp", 60);

        // Five days signed with the last one today means five received cells and no button to sign
        // in.
        game.Save.SignedDays = 5;
        game.Save.LastSignIn = game.Today;
        // The first card has 3 * 86400 seconds left, shown as 3 days. The second isn't active: 700
        // diamonds are spent, and the screen asks for 1300 more, so it takes 2000.
        game.Save.MonthCards = new() { [1] = new() { Until = game.Now + 3 * 86400 }, [2] = new() { Spent = 700 } };
        // The whole-number division gives a season number that stays the same for seven days, so
        // this progress belongs to the current season.
        game.Save.ChestSeasons[1] = new() { Number = game.Today / 7, Spent = 350, Opened = [1] };
    });

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Result_of_the_last_Titan_battle_is_shown_after_a_restart()
    {
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.AllianceBossResultUI));
        // Gives the panel time to fill in its texts after it has opened.
        _game.App.Step(1);
        var result = Panel<UI_Canvas_AllianceBossResult>(ComDef.AllianceBossResultUI);
        Assert.Equal("4321", result.m_InjuryText.Text);
        Assert.Equal("2", result.m_InjuryRankText.Text);
        Assert.Equal("0/9000", result.m_BooldText.Text);
        // One kind of item was won, so there's one icon, although its count is 17.
        Assert.Equal(1, result.m_RewardParent.ChildCount);
    }

    [Fact]
    public void Daily_mission_score_and_claimed_chests_are_kept_after_a_restart()
    {
        var screen = OpenScreen<UI_FunctionMissionsPanel>(ComDef.FunctionalMissionsUI, page: 0);
        UI_DailyMissionsPanel missions = screen.m_DailyMissionsPanel;
        Assert.Equal("Score: 36", missions.m_MyScores.Text);
        // The saved chest numbers start at 0, so chests 0 and 2 are the first and third box. The
        // second box stays closed although 36 points would be enough for its 20, because it hasn't
        // been claimed.
        Assert.True(missions.m_Box1.m_BoxOpen.Visible);
        Assert.False(missions.m_Box2.m_BoxOpen.Visible);
        Assert.True(missions.m_Box3.m_BoxOpen.Visible);
        Assert.False(missions.m_Box4.m_BoxOpen.Visible);
        Assert.True(screen.m_Btn_DailyMissions_Part3.Visible);
    }

    [Fact]
    public void Alliance_missions_continue_after_a_restart()
    {
        var screen = OpenScreen<UI_FunctionMissionsPanel>(ComDef.FunctionalMissionsUI, page: 0);
        screen.m_Task_btn.SelectedPage = "alliance";
        // The list is read after a step, because the page has just been switched.
        _game.App.Step(1);
        UI_AllianceMissionsPanel missions = screen.m_AllianceMissionsList;
        // Two of the five daily refreshes were used in AddMissions, which leaves 3.
        Assert.Equal("Refreshes left: 3/5", missions.m_Refresh.Text);
        Assert.Equal(
            "Mend the nets at the pier Duration: 01:00:00 12 600 1 Later", missions.m_MissionsList.Item(0)!.VisibleText());
        // This job was saved with 1800 seconds to go. A little time has passed since then, so the
        // rest has dropped from 30 minutes to 29 and some seconds. The first job hasn't been
        // started and shows its full duration.
        Assert.Matches("^Stack wood for the winter .*29:", missions.m_MissionsList.Item(1)!.VisibleText());
    }

    [Fact]
    public void Daily_limit_for_alliance_help_rewards_is_kept_after_a_restart()
    {
        var screen = OpenScreen<UI_Canvas_AllianceHelp>(ComDef.AllianceHelpUI, page: 0);
        Assert.Equal("60/200", screen.m_AllianceCurrency.Text);
    }

    [Fact]
    public void Arena_shows_the_cups_and_alliance_of_the_player()
    {
        var arena = OpenScreen<PVP.UI_ArenaMainPanel>(ComDef.ArenaUI, page: 0);
        Alliance alliance = PlayerContext.Instance.AllianceModuleData.MyAllianceInfoData.alliance!;
        Assert.Equal("900", arena.m_Score.Text);
        Assert.Equal(alliance.allianceName, arena.m_LianMengName.Text);
        Assert.True(arena.m_Flag.VisibleInTree);
    }

    [Fact]
    public void Player_who_has_signed_in_today_cannot_sign_in_again()
    {
        var events = OpenScreen<UI_ActivitiesPanel>(ComDef.Activityies, ActivitiesModel.SignInTab);
        // Single also fails if the page is missing or was added twice.
        UI_DailySignin calendar = events.Children.OfType<UI_DailySignin>().Single();
        IEnumerable<UI_SignCell> days = calendar.m_DailySigninList.m_IconList.Children.Cast<UI_SignCell>();
        Assert.Equal(5, days.Count(day => day.m_ReceivedGroup.Visible));
        Assert.False(calendar.m_Btn_SingIn.Visible);
    }

    [Fact]
    public void Monthly_cards_show_the_time_left_or_the_diamonds_needed_to_activate_them()
    {
        var events = OpenScreen<UI_ActivitiesPanel>(ComDef.Activityies, ActivitiesModel.CardsTab);
        string text = events.Children.OfType<UI_MonthlyCard>().Single().VisibleText();
        Assert.Contains("3 days left Active", text);
        Assert.Contains("Spend 1300 more diamonds", text);
    }

    [Fact]
    public void Diamond_chests_show_the_progress_and_whether_they_have_been_claimed()
    {
        // The 1 is the key under which the chest season was saved.
        var events = OpenScreen<UI_ActivitiesPanel>(ComDef.Activityies, ActivitiesModel.TabOffset + 1);
        UI_RechargeReward page = events.Children.OfType<UI_RechargeReward>().Single();
        UI_ActivityAward[] chests = [.. page.m_IconList.Children.Cast<UI_ActivityAward>()];
        Assert.All(chests, chest => Assert.Equal("Progress: 350", chest.m_Schedule.Text));
        // The last word of each chest is the caption of its button or its state. A chest that can
        // be claimed comes first, then one that needs more diamonds, then the one already opened.
        Assert.Equal(["Claim", "Go", "Received"], chests.Select(chest => chest.VisibleText().Split(' ')[^1]));
    }

    /// <summary>Finishes all daily missions, and claims the chests for 10 and 35 points, but not the one for 20 points.</summary>
    private static void AddMissions(GameSession game)
    {
        MissionSave missions = game.Save.Missions;
        missions.DailyDone.UnionWith(game.Config.EverydayTaskListConfigs.Value!.Keys);
        missions.Score = 36;
        missions.Chests = [0, 2];
        // The value is the time when a job ends, and 0 stands for a job that hasn't been started.
        missions.Jobs = new() { [1] = 0, [4] = game.Now + 1800 };
        missions.JobsDay = game.Today;
        game.AddToDailyCount("alliance jobs", 2);
    }

    /// <summary>
    /// Describes a won battle in the form in which the server reports it. The dungeon is taken from
    /// the alliance's current Titan, so this throws if the save has none.
    /// </summary>
    private static void AddTitanResult(GameSession game) => game.Save.Alliance.LastTitan = new()
    {
        result = RESULT.RESULT_SUCCESS,
        titanState = ALLIANCE_TITAN_STATE.TITAN_DIED,
        titanLevel = 3,
        titanMaxHp = 9000,
        dungeonId = game.Save.Alliance.Titan!.Dungeon,
        myRank = new() { rankNumber = 2, attackDamage = 4321 },
        itemList = new() { item = { new Item { configId = 1, count = 17 } } },
    };

    /// <summary>Opens a screen after closing the result of the Titan fight, which would cover it.</summary>
    private T OpenScreen<T>(string screen, int page) where T : Component
    {
        // The result opens some time after the login. Closing it has to wait for that, or it would
        // appear later on top of the screen under test.
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.AllianceBossResultUI));
        UIManager.Instance.CloseUI(ComDef.AllianceBossResultUI);
        // The page is passed under both names, so callers can give a single number for any of the
        // screens used here.
        UIManager.Instance.Open(screen, push: true, ("Open", page), ("Tag", page));
        _game.App.Step(2);
        return Panel<T>(screen);
    }
}
