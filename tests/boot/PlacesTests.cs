/*
 * Checks how the player moves between city and maps, as states in GameSceneMgr and as clouds that
 * close, hold and open. A journey begins with a BeginGo call and ends with the matching OnAt call,
 * while CloudIn and CloudOut take callbacks that run when the clouds are closed or open. The first
 * class needs only a UI manager and steps frames itself; the second boots the whole game to follow
 * links.
 */
using VelkGame.UI;
using static VelkGame.GameSceneState;

namespace VelkGame.Tests;

/// <summary>Travel between the city and the maps, the clouds that hide it, and loading levels.</summary>
[Collection("Game")]
public sealed class PlacesTests : IDisposable
{
    private readonly HeadlessApp _app = new();

    /// <summary>
    /// Runs after the field initializer, so the app already exists when the UI manager is set up.
    /// </summary>
    public PlacesTests() => UIManager.CreteUIMgr().Initlize();

    private static (GameSceneState Previous, GameSceneState Current) Place => (GameSceneMgr.PreState, GameSceneMgr.CurState);

    private static bool AreCloudsShown => UIManager.Instance.IsUIShow(ComDef.SwitchCloudUITask);

    public void Dispose()
    {
        UIManager.Instance.Uninitlize();
        TaskManager.Instance?.Uninitlize();
        _app.Dispose();
    }

    [Fact]
    public void Turning_back_on_the_way_to_a_map_does_not_change_the_previous_place()
    {
        Assert.Equal((AtMain, AtMain), Place);
        Assert.False(GameSceneMgr.BeginGoMain());
        Assert.True(GameSceneMgr.BeginGoPve());
        // Returns false because the journey is already under way; a caller can use the result to
        // avoid starting it twice.
        Assert.False(GameSceneMgr.BeginGoPve());
        Assert.True(GameSceneMgr.BeginGoMain());
        // Only places that were reached count as previous. The map was never reached, so AtMain
        // stays, whereas the daily copy below is reached and does become the previous place.
        Assert.Equal((AtMain, GoMain), Place);
        GameSceneMgr.OnAtMain();
        Assert.True(GameSceneMgr.BeginGoDailyCopy());
        GameSceneMgr.OnAtDailyCopy();
        Assert.True(GameSceneMgr.BeginGoPve());
        Assert.Equal((AtDailyCopy, GoPve), Place);
    }

    [Fact]
    public void Opening_the_clouds_runs_the_callback_immediately_if_there_are_none()
    {
        bool isCalled = false;
        GameSceneMgr.CloudOut(() => isCalled = true);
        Assert.True(isCalled);
    }

    [Fact]
    public void Clouds_finish_closing_before_they_open_again()
    {
        GameSceneMgr.CloudPrePare();
        Assert.False(AreCloudsShown);

        var steps = new List<string>();
        GameSceneMgr.CloudIn(() => steps.Add("closed"));
        // Called while the clouds are still closing, so the opening has to wait. That is why
        // "closed" comes first and the clouds are still closed after half a second.
        GameSceneMgr.CloudOut(() => steps.Add("open"));
        _app.Step(0.5);
        Assert.True(GameSceneMgr.AreCloudsClosed);
        Assert.True(_app.StepUntil(() => steps.Count == 2));
        Assert.Equal(["closed", "open"], steps);
        Assert.False(AreCloudsShown);
    }

    [Fact]
    public void Clouds_can_be_shown_without_their_closing_animation()
    {
        GameSceneMgr.CloudHold();
        Assert.True(GameSceneMgr.AreCloudsClosed);
        GameSceneMgr.CloudOut(null);
        Assert.True(_app.StepUntil(() => !AreCloudsShown));
    }

    [Fact]
    public void Clouds_stay_closed_if_they_are_closed_again_before_they_open()
    {
        var steps = new List<string>();
        GameSceneMgr.CloudIn(() => steps.Add("first"));
        GameSceneMgr.CloudOut(() => steps.Add("open"));
        // Cancels the opening that was waiting, so its callback never runs, while both closing
        // callbacks do.
        GameSceneMgr.CloudIn(() => steps.Add("second"));
        _app.Step(3);
        Assert.Equal(["first", "second"], steps);
        Assert.True(GameSceneMgr.AreCloudsClosed);

        // With the clouds closed there is nothing to wait for, so the callback runs within the
        // call, before any frame.
        GameSceneMgr.CloudIn(() => steps.Add("already closed"));
        Assert.Equal("already closed", steps[^1]);
    }

    [Fact]
    public void Player_has_arrived_even_if_a_fight_begins_before_the_clouds_are_open()
    {
        bool hasArrived = false;
        GameSceneMgr.CloudHold();
        GameSceneMgr.CloudOut(() => hasArrived = true);
        // Stops in the middle of the opening: the clouds are no longer closed, but the callback is
        // still pending.
        Assert.True(_app.StepUntil(() => !GameSceneMgr.AreCloudsClosed));
        Assert.False(hasArrived);

        // Once the opening has begun, closing again completes its callback at once instead of
        // dropping it. Otherwise code waiting for the arrival would never continue.
        GameSceneMgr.CloudHold();
        Assert.True(hasArrived);
    }

    [Fact]
    public void Loading_an_unknown_level_fails()
    {
        LevelLoader.Instance.LoadLevel("Nowhere", autoActive: true);
        // A failed load leaves isDone false, so whoever waits for a level must look at Failed too.
        Assert.Equal((true, false), (LevelLoader.Instance.Failed, LevelLoader.Instance.isDone));
    }
}

/// <summary>Links that take the player from one place to another. These tests require the whole game.</summary>
[Collection("Game")]
public sealed class LongJumpTests
{
    [Fact]
    public void Link_from_a_map_to_a_building_returns_to_the_city_first()
    {
        using BootedGame game = new BootedGame().WaitUntilPlayable();
        VelkUtil.Goto("2");
        game.WaitUntil(() => GameSceneMgr.CurState == AtPve);
        // Sent from the map, this link has to bring the player back to the city before the
        // building's panel can open.
        VelkUtil.Goto("21;1");
        game.WaitUntil(() => GameSceneMgr.CurState == AtMain);
        // The state becomes AtMain before the link is finished, so a few more frames are needed
        // for the panel.
        game.App.Step(2);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.UpgradeBuildingUITask));
    }
}
