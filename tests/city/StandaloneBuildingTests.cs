/*
 * Places single buildings, plots and effects in a city scene and checks how they react to taps,
 * time and the camera. The constructor loads the texts, waits for the city's data, adds the scene
 * and then looks up one plot, and this order matters because each step uses the one before. Tests
 * put their objects on that plot and advance the app to let animations run. The game is created
 * anew for each test and disposed after it.
 */
using System.Numerics;

namespace VelkGame.Tests;

/// <summary>Tests buildings and plots that a scene controls itself. They're shown on an empty plot of the city.</summary>
[Collection("Game")]
public sealed class StandaloneBuildingTests : IDisposable
{
    private const int EmptyPlot = 101;

    private readonly PlayerGame _game = new();
    private readonly AreaItem _plot;

    public StandaloneBuildingTests()
    {
        LocalizationManager.Instance.Init();
        // Tests read the castle's and the market's data directly, so the city must have arrived
        // before the scene is built.
        _game.Online.WaitUntil(() => City.m_MainCastleData != null);
        App.App.Root.Add(new CityScene());
        // The plot comes from the controller's city view, so this lookup has to follow the adding
        // of the scene.
        _plot = ConstructionController.Instance!.m_CityView.GetAreaItemByAddress(EmptyPlot)!;
        LookAtPlot();
    }

    private static CityData City => PlayerContext.Instance.cityData;
    private HeadlessApp App => _game.Online.App;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Tapping_a_building_unlocks_it_before_its_functions_are_shown()
    {
        BuildingData market = City.GetBuildingsByType(EMBuildingType.Market)[0];
        BasicBuildingItem item = CityCacheUtil.GetBasicBuildingByType(market, _plot);
        Assert.IsType<MarketItem>(item);
        market.SetLockState(EMBuildingLockState.Locked);
        Assert.False(item.ShowFunctionButton());
        App.Step(0.5);
        Assert.Equal($"{market.m_BuildingName} opens at castle level {market.m_UnlockLevel}.", MainScreenGame.Tip);

        market.SetLockState(EMBuildingLockState.NeedUnlock);
        // The first tap on a building that waits for unlocking only unlocks it and returns false.
        // The second finds it unlocked and shows the functions.
        Assert.False(item.ShowFunctionButton());
        Assert.True(item.ShowFunctionButton());
    }

    [Fact]
    public void Construction_effects_are_shown_until_construction_stops()
    {
        BasicBuildingItem castle = CityCacheUtil.GetBasicBuildingByType(City.m_MainCastleData!, _plot);
        App.Step();
        // Taken after one step and before the animation, as the reference for both the change
        // during construction and the return to normal.
        float width = castle.Width;
        castle.BuildingAnim();
        App.Step(0.5);
        Assert.NotEqual(width, castle.Width);
        Assert.NotNull(castle.Child(ComDef.FX_InBuilding2));

        castle.StopBuildingAnim();
        castle.BuildFinishAnim();
        App.Step();
        Assert.NotNull(castle.Child(ComDef.FX_UpgradeFinish));
        App.Step(6);
        // No children left means that both the construction effect and the finishing effect have
        // removed themselves. The width needs to match to one decimal only.
        Assert.Equal(0, castle.ChildCount);
        Assert.Equal(width, castle.Width, 1);
    }

    [Fact]
    public void Resource_buildings_tilt_less_in_the_lower_half_of_the_screen()
    {
        var farm = new ResourcesBuildingItem(City.m_MainCastleData!, _plot);
        float shapeInUpperHalf = GetShape(offset: 0);
        float shapeInLowerHalf = GetShape(offset: 70);
        float shapeBelowScreen = GetShape(offset: 400);
        // The shape is height divided by width, so a smaller value means a flatter building. The
        // upper half must give at least a tenth more than the lower.
        Assert.True(shapeInUpperHalf > shapeInLowerHalf * 1.1f);
        // Moving the plot further down, even off the screen, must not flatten the building any
        // more.
        Assert.Equal(shapeInLowerHalf, shapeBelowScreen, 3);

        float GetShape(float offset)
        {
            // Aiming the camera away from the plot shifts the plot on the screen while the
            // building itself stays where it is.
            LookAtPlot(offset);
            return farm.Height / farm.Width;
        }
    }

    [Fact]
    public void Collected_resource_falls_on_the_plot_and_disappears()
    {
        var wood = new ResourcesCollectItem(EMResourcesType.Wood);
        _plot.Add(wood);
        App.Step(0.4);
        float start = wood.Y;
        App.Step(0.6);
        // Y grows downwards, so falling raises it. The piece must drop more than 50 within 0.6
        // seconds and be gone 0.4 seconds later.
        Assert.True(wood.Y > start + 50);
        App.Step(0.4);
        Assert.True(wood.Disposed);
    }

    [Fact]
    public void Empty_plot_ignores_taps_while_a_building_is_being_moved()
    {
        var plot = new ConstructableAreaData(_plot);
        ConstructionController city = ConstructionController.Instance!;
        plot.UnlockArea();
        // With the move action set, showing the plot's state must not focus it; after the reset,
        // the same call does.
        plot.SetMoveAction();
        plot.ShowAreaState();
        Assert.Null(city.m_currFocusArea);

        plot.ResetMoveAction();
        plot.ShowAreaState();
        Assert.Same(plot, city.m_currFocusArea);
    }

    [Fact]
    public void Camera_stays_registered_while_its_scene_is_loaded()
    {
        var screens = UI.UIManager.Instance;
        SceneCamera camera = new(0, 60), other = new(0, 60);
        var first = new RegCamera("FightCamera", camera);
        // A second registration under the same key comes and goes while the first is still alive.
        // Its disposal must not take the first camera away.
        new RegCamera("FightCamera", other).Dispose();
        Assert.Same(camera, screens.GetCameraByKey("FightCamera"));
        first.Dispose();
        Assert.Null(screens.GetCameraByKey("FightCamera"));
    }

    private void LookAtPlot(float offset = 0)
    {
        // The offset moves the camera's target along Z, and the short step lets the buildings
        // adapt to the new view.
        BuildCameraController.Instance!.LookAt(_plot.GroundCenter + new Vector3(0, 0, offset));
        App.Step(0.1);
    }
}
