/*
 * Plays journeys between city and maps in the headless app and checks scene state, buttons, menus
 * and callbacks at each end. LeaveForCampaign starts a trip, ReportCampaignReady tells the main
 * screen that the map has loaded, and WaitFor steps the app until the scene state arrives. Trip
 * and report are separate calls, so a test decides which comes first or whether the player turns
 * back in between. The scene state is static, so each test has to end in the city, which Dispose
 * sees to.
 */
using System.Numerics;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests travel to the maps and back. A map may finish loading before or after the clouds have closed.</summary>
[Collection("Game")]
public sealed class TravelTests : IDisposable
{
    private readonly MainScreenGame _game = new();
    private bool _isMapShown;

    public TravelTests() => UIManager.Instance.RegisterUITaskWithGroup(ComDef.PVEUITask, group: 3);

    private HeadlessApp App => _game.App;
    private static MainUITask MainScreen => MainScreenGame.MainScreen;

    public void Dispose()
    {
        // The return has to be played out while the app still runs; only then can the game be
        // disposed. A test may stop anywhere, on a map or on the way to one.
        MainScreen.GoToCity();
        App.StepUntil(() => GameSceneMgr.CurState == GameSceneState.AtMain);
        _game.Dispose();
    }

    [Theory]
    [InlineData(0.05)]
    [InlineData(5)]
    public void Map_appears_once_the_clouds_have_closed_and_the_map_is_ready(double loadingTime)
    {
        LeaveForCampaign();
        App.Step(loadingTime);
        // The map hasn't reported yet, so the player must still be on the way after 0.05 as well
        // as after 5.
        Assert.Equal(GameSceneState.GoPve, GameSceneMgr.CurState);
        Assert.False(_isMapShown);

        ReportCampaignReady();
        WaitFor(GameSceneState.AtPve);
        Assert.True(_isMapShown);
        Assert.False(MainScreen.isInCity);
        Assert.Equal(1, _game.MainPanel.m_MainBoard.m_BackHome.Alpha);
        Assert.Equal(0, _game.MainPanel.m_MainBoard.m_Fight.Alpha);
    }

    [Fact]
    public void Home_button_on_the_map_returns_to_the_city()
    {
        LeaveForCampaign();
        ReportCampaignReady();
        WaitFor(GameSceneState.AtPve);

        _game.Tap(_game.MainPanel.m_MainBoard.m_BackHome);
        WaitFor(GameSceneState.AtMain);
        Assert.True(MainScreen.isInCity);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.PVEUITask));
        // An offset of 0 means that the player panel is back in its place, and the fight button is
        // opaque again.
        Assert.Equal(0, _game.MainPanel.m_Player.OffsetX);
        Assert.Equal(1, _game.MainPanel.m_MainBoard.m_Fight.Alpha);
    }

    [Fact]
    public void Map_that_is_ready_after_the_player_has_turned_back_is_not_shown()
    {
        int arrivals = 0;
        LeaveForCampaign();
        App.Step(5);
        MainScreen.GoToCity(() => arrivals++);
        // This report arrives during the return, the next one after it. Both come too late and
        // must be ignored, while the callback of the return runs once.
        ReportCampaignReady();
        WaitFor(GameSceneState.AtMain);
        ReportCampaignReady();
        // Gives a map that was wrongly accepted time to appear before the state is checked.
        App.Step(2);

        Assert.Equal(GameSceneState.AtMain, GameSceneMgr.CurState);
        Assert.False(_isMapShown);
        Assert.True(MainScreen.isInCity);
        Assert.Equal(1, arrivals);
    }

    [Fact]
    public void Bottom_menu_is_visible_on_a_map_even_if_it_was_hidden_before()
    {
        GameSceneMgr.CloudPrePare();
        // The trip itself is the action that runs with the menus hidden, so nothing but the
        // arrival on the map can bring the bottom menu back.
        MainScreen.HideMenusAndOpen(LeaveForCampaign);
        ReportCampaignReady();
        WaitFor(GameSceneState.AtPve);
        Assert.Equal(0, _game.MainPanel.m_MainBoard.OffsetY);
    }

    [Fact]
    public void Hidden_bottom_menu_reappears_on_a_map_if_no_screen_opens()
    {
        LeaveForCampaign();
        ReportCampaignReady();
        WaitFor(GameSceneState.AtPve);

        // No screen follows the empty action. The bottom menu must return to 0, but the player
        // panel has to stay off its place on a map.
        MainScreen.HideMenusAndOpen(() => { });
        App.Step(1);
        Assert.Equal(0, _game.MainPanel.m_MainBoard.OffsetY);
        Assert.NotEqual(0, _game.MainPanel.m_Player.OffsetX);
    }

    [Fact]
    public void Player_cannot_leave_for_a_map_while_already_on_the_way_there()
    {
        // No step lies between the two calls: the first one alone must change the state so that
        // the second is refused.
        Assert.True(MainScreen.GoTo(MainUITask.Campaign with { Task = typeof(FakeMap) }));
        Assert.False(MainScreen.GoTo(MainUITask.Campaign with { Task = typeof(FakeMap) }));
    }

    [Fact]
    public void Player_cannot_leave_for_a_map_before_its_data_has_arrived()
    {
        // IsLoaded is asked before the trip begins. When it returns false, GoTo changes nothing
        // and shows a tip.
        MainUITask.Destination destination = MainUITask.Campaign with { Task = typeof(FakeMap), IsLoaded = () => false };
        Assert.False(MainScreen.GoTo(destination));
        Assert.Equal(GameSceneState.AtMain, GameSceneMgr.CurState);
        Assert.True(MainScreen.isInCity);
        Assert.NotNull(MainScreenGame.Tip);
    }

    [Fact]
    public void Player_can_change_the_destination_on_the_way_to_the_city()
    {
        LeaveForCampaign();
        ReportCampaignReady();
        WaitFor(GameSceneState.AtPve);
        // Arriving at the campaign has set the flag, so it is cleared to let the second map prove
        // that it was shown.
        _isMapShown = false;

        bool hasArrivedInCity = false;
        MainScreen.GoToCity(() => hasArrivedInCity = true);
        // Just long enough for the return to begin but not to end.
        App.Step(0.1);
        MainScreen.GoTo(MainUITask.Trials with { Task = typeof(FakeMap) });
        MainScreen.OnDailyCopyShow(() => _isMapShown = true);
        WaitFor(GameSceneState.AtDailyCopy);
        Assert.True(_isMapShown);
        Assert.False(MainScreen.isInCity);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.DailyCopyUITask));

        // The callback for the canceled return to the city doesn't run after a later return, either.
        MainScreen.EventOnCityBtnClick();
        WaitFor(GameSceneState.AtMain);
        Assert.False(hasArrivedInCity);
    }

    [Fact]
    public void City_is_hidden_and_pop_ups_wait_while_the_player_is_on_a_map()
    {
        App.App.Root.AddAt(new CityScene(), 0);
        App.Step(1);
        BuildCameraController city = BuildCameraController.Instance!;
        LeaveForCampaign();
        ReportCampaignReady();
        WaitFor(GameSceneState.AtPve);

        // Queued while the player is on the map. It opens nothing and returns null; the flag alone
        // records that its turn has come.
        bool isPopUpOpened = false;
        UIManager.Instance.AddMainPopupAction(() =>
        {
            isPopUpOpened = true;
            return null;
        });
        // On the map the city must be invisible and deaf to drags; the same three checks turn
        // around after the return.
        Assert.False(city.Visible);
        Assert.False(CanDragCity());
        Assert.False(isPopUpOpened);

        MainScreen.GoToCity();
        WaitFor(GameSceneState.AtMain);
        App.Step(1);
        Assert.True(city.Visible);
        Assert.True(CanDragCity());
        Assert.True(isPopUpOpened);

        // Drags 150 to the left and compares the camera's position before and after. It moves the
        // view when it succeeds, so it isn't a mere query.
        bool CanDragCity()
        {
            Vector3 before = city.WorldCamera.Position;
            App.Drag(400, 700, 250, 700);
            return city.WorldCamera.Position != before;
        }
    }

    /// <summary>
    /// Ignores GoTo's result; a refused trip shows up later, when WaitFor doesn't reach the map.
    /// </summary>
    private static void LeaveForCampaign() => MainScreen.GoTo(MainUITask.Campaign with { Task = typeof(FakeMap) });

    /// <summary>
    /// The callback runs when the map is shown and not at the report, so the flag stays false if
    /// the report is ignored.
    /// </summary>
    private void ReportCampaignReady() => MainScreen.OnPveShow(() => _isMapShown = true);

    /// <summary>
    /// Fails after 5 with the name of the missing state.
    /// </summary>
    private void WaitFor(GameSceneState state) =>
        Assert.True(App.StepUntil(() => GameSceneMgr.CurState == state, 5), $"The player doesn't arrive: {state}");

    /// <summary>
    /// Has an empty panel and never reports that it is ready, so the map's loading time is in the
    /// hands of the test.
    /// </summary>
    private sealed class FakeMap(string name) : UITaskBase(name), IMapScreen
    {
        public bool ShowsOverview => true;

        public void ShowOverview()
        {
        }

        public void Leave()
        {
        }

        protected override Component PackageCreatePanel() => new() { Hollow = true };
    }
}
