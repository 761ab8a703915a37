/*
 * Drives the main screen's trips between the city and the maps in a headless app. A test sends the
 * player off with GoTo, reports the map as ready through OnPveShow or OnDailyCopyShow, and steps
 * the app until GameSceneMgr.CurState has the awaited value. The callback handed over with the
 * report sets _shown, which tells a map that was shown from one that was only reported. Scene
 * state and screens are reached through static members, so Dispose brings the player home before
 * it takes the game down.
 */
using System.Numerics;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The ways to a map and back. Clouds and map can be ready in any order.</summary>
[Collection("Game")]
public sealed class MovesTests : IDisposable
{
    private readonly MainScreenGame _game = new();
    private bool _shown;

    /// <summary>
    /// The field initializer has already created the game when this body runs, so the registration
    /// comes after the game's own setup.
    /// </summary>
    public MovesTests() => UIManager.Instance.RegisterUITaskWithGroup(ComDef.PVEUITask, 3);

    private HeadlessApp App => _game.App;
    private static MainUITask Task => MainScreenGame.MainScreen;

    public void Dispose()
    {
        // Going home needs a running app to step, so it must come before _game is disposed.
        // Without it, a test that ends on a map would leave the static scene state there for the
        // next one.
        Task.GoToCity();
        App.StepUntil(() => GameSceneMgr.CurState == GameSceneState.AtMain);
        _game.Dispose();
    }

    [Theory]
    [InlineData(0.05)]
    [InlineData(5)]
    public void The_clouds_open_when_they_were_closed_and_the_map_has_reported(double mapTakes)
    {
        Leave();
        App.Step(mapTakes);
        // However long the step was, 0.05 or 5, the state must still be GoPve: time alone doesn't
        // bring the player to the map, the report does.
        Assert.Equal((GameSceneState.GoPve, false), (GameSceneMgr.CurState, _shown));
        Task.OnPveShow(() => _shown = true);
        Assert.True(App.StepUntil(() => GameSceneMgr.CurState == GameSceneState.AtPve, 5));
        Assert.Equal((true, false), (_shown, Task.isInCity));
        // The two buttons trade places: on the map the way home is opaque and the fight button
        // transparent. After the return the fight button is back at 1.
        Assert.Equal((1, 0), (_game.MainPanel.m_MainBoard.m_BackHome.Alpha, _game.MainPanel.m_MainBoard.m_Fight.Alpha));

        _game.Tap(_game.MainPanel.m_MainBoard.m_BackHome);
        Assert.True(App.StepUntil(() => GameSceneMgr.CurState == GameSceneState.AtMain, 5));
        Assert.Equal((true, false), (Task.isInCity, UIManager.Instance.IsUIShow(ComDef.PVEUITask)));
        Assert.Equal((0, 1), (_game.MainPanel.m_Player.OffsetX, _game.MainPanel.m_MainBoard.m_Fight.Alpha));
    }

    [Fact]
    public void A_map_that_reports_after_the_player_has_turned_back_changes_nothing()
    {
        int arrived = 0;
        Leave();
        App.Step(5);
        Task.GoToCity(() => arrived++);
        // The map reports twice, first while the way back is under way and again after the city is
        // reached. Neither report may run the callback or change the state, and the city's own
        // callback must still run exactly once.
        Task.OnPveShow(() => _shown = true);
        Assert.True(App.StepUntil(() => GameSceneMgr.CurState == GameSceneState.AtMain, 5));
        Task.OnPveShow(() => _shown = true);
        App.Step(2);
        Assert.Equal((GameSceneState.AtMain, false, true), (GameSceneMgr.CurState, _shown, Task.isInCity));
        Assert.Equal(1, arrived);
    }

    [Fact]
    public void The_board_is_there_on_the_map_when_the_way_began_with_the_menus_out()
    {
        GameSceneMgr.CloudPrePare();
        Task.HideMenusFor(Leave);
        Task.OnPveShow(() => _shown = true);
        Assert.True(App.StepUntil(() => GameSceneMgr.CurState == GameSceneState.AtPve, 5));
        Assert.Equal(0, _game.MainPanel.m_MainBoard.OffsetY);

        // The action opens nothing, so the board has to come back to 0 by itself, while the player
        // panel stays moved aside.
        Task.HideMenusFor(() => { });
        App.Step(1);
        Assert.Equal(0, _game.MainPanel.m_MainBoard.OffsetY);
        Assert.NotEqual(0, _game.MainPanel.m_Player.OffsetX);
    }

    [Fact]
    public void A_jump_to_the_map_closes_its_screen_only_when_the_player_can_go()
    {
        // GoTo returns whether the trip has begun. The first call puts the player on the way, so
        // the second, made without a step in between, is refused.
        Assert.True(Task.GoTo(MainUITask.Campaign with { Task = typeof(Map) }));
        Assert.False(Task.GoTo(MainUITask.Campaign with { Task = typeof(Map) }));
    }

    [Fact]
    public void Nobody_sets_out_for_a_map_of_which_the_server_has_not_told()
    {
        // A refused trip must leave state and city flag as they were and give the player a tip.
        Assert.False(Task.GoTo(MainUITask.Campaign with { Task = typeof(Map), IsLoaded = () => false }));
        Assert.Equal((GameSceneState.AtMain, true), (GameSceneMgr.CurState, Task.isInCity));
        Assert.NotNull(MainScreenGame.Tip);
    }

    [Fact]
    public void Who_turns_from_the_way_home_to_another_map_comes_there()
    {
        Leave();
        // This callback is empty so that _shown stays false until the second map sets it.
        Task.OnPveShow(() => { });
        App.StepUntil(() => GameSceneMgr.CurState == GameSceneState.AtPve, 5);
        bool arrived = false;
        Task.GoToCity(() => arrived = true);
        // A short step keeps the return unfinished, so the next GoTo meets a player who is still
        // on the way.
        App.Step(0.1);
        Task.GoTo(MainUITask.Trials with { Task = typeof(Map) });
        Task.OnDailyCopyShow(() => _shown = true);
        Assert.True(App.StepUntil(() => GameSceneMgr.CurState == GameSceneState.AtDailyCopy, 5));
        Assert.Equal((true, false), (_shown, Task.isInCity));
        Assert.True(UIManager.Instance.IsUIShow(ComDef.DailyCopyUITask));

        // What he wanted at home is forgotten.
        Task.EventOnCityBtnClick();
        Assert.True(App.StepUntil(() => GameSceneMgr.CurState == GameSceneState.AtMain, 5));
        Assert.False(arrived);
    }

    [Fact]
    public void Who_comes_home_sees_his_city_moves_over_it_and_hears_what_has_happened()
    {
        App.App.Root.AddAt(new CityScene(), 0);
        App.Step(1);
        BuildCameraController city = BuildCameraController.Instance!;
        Leave();
        Task.OnPveShow(() => { });
        Assert.True(App.StepUntil(() => GameSceneMgr.CurState == GameSceneState.AtPve, 5));
        bool told = false;
        UIManager.Instance.AddMainPopupAction(() =>
        {
            told = true;
            return null;
        });
        // Moves() really drags the screen, so this line also proves that input over the hidden
        // city has no effect. The pop-up action was queued on the map and must not have run yet.
        Assert.Equal((false, false, false), (city.Visible, Moves(), told));

        Task.GoToCity();
        Assert.True(App.StepUntil(() => GameSceneMgr.CurState == GameSceneState.AtMain, 5));
        App.Step(1);
        Assert.Equal((true, true, true), (city.Visible, Moves(), told));

        bool Moves()
        {
            Vector3 before = city.WorldCamera.Position;
            App.Drag(400, 700, 250, 700);
            return city.WorldCamera.Position != before;
        }
    }

    /// <summary>
    /// The copy made by "with" keeps the campaign's other settings and swaps in only the screen
    /// type.
    /// </summary>
    private static void Leave() => Task.GoTo(MainUITask.Campaign with { Task = typeof(Map) });

    /// <summary>
    /// A map screen with an empty panel that does nothing on its own, which leaves the moment of
    /// the report to the test.
    /// </summary>
    private sealed class Map(string name) : UITaskBase(name), IMapScreen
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
