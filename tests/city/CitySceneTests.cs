/*
 * Drives the city scene through simulated touches, keys and wheel turns on a canvas of 750 by
 * 1334, with a local server session behind it. xUnit creates the class anew for each test case, so
 * each one starts from the same prepared save and disposes its own game. The constructor waits for
 * the city data, then adds the scene; the static shortcuts read singletons that are only usable
 * after that. Tests on plots mostly turn the camera to a plot, project its ground center onto the
 * canvas and click there. They then check the client's data, the view or the last tip.
 */
using System.Numerics;
using Common;
using SkiaSharp;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests the city scene by tapping and dragging like a player, with the local server behind it.</summary>
[Collection("Game")]
public sealed class CitySceneTests : IDisposable
{
    /// <summary>The first of two empty plots, and the first of two plots with mines.</summary>
    private const int FirstPlot = 101, MinePlot = 103;

    private readonly PlayerGame _game = new(prepare: game =>
    {
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_FOOD, 10_000);
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_ORE, 10_000);
        // Level 4 is what several tests rest on: the arena opens at castle level 5 and the locked
        // land at 7, so both start locked, while the mines at level 2 still have room to grow.
        // Single throws if the save doesn't hold exactly one castle.
        game.Save.City.Buildings.Single(building => building.buildingId == (int)EMBuildingType.MainCastle).level = 4;
        for (int i = 0; i < 2; i++)
        {
            // Gives the mines the ids 900 and 901 on plots 103 and 104, with work that began 4000
            // seconds ago.
            game.Save.City.Buildings.Add(new Building
            {
                id = 900 + i,
                baseId = MinePlot + i,
                buildingId = (int)EMBuildingType.Mine,
                level = 2,
                startWork = game.Now - 4000,
            });
        }
    });

    public CitySceneTests()
    {
        LocalizationManager.Instance.Init();
        // The castle data is null until the client has loaded the city. Adding the scene earlier
        // would build it without the data it shows.
        WaitUntil(() => City.m_MainCastleData != null);
        App.App.Root.Add(new CityScene());
        App.Step();
    }

    private static CityData City => PlayerContext.Instance.cityData;
    private static CityModel Model => PlayerContext.Instance.cityModel;
    private static BuildCameraController Camera => BuildCameraController.Instance!;
    private static CityView View => ConstructionController.Instance!.m_CityView;
    /// <summary>
    /// Looks up the first mine on every access. Tests that move or dispose a mine keep the object
    /// in a local variable where they must go on with the same one.
    /// </summary>
    private static BuildingData Mine => City.GetBuildingsByType(EMBuildingType.Mine)[0];
    private HeadlessApp App => _game.Online.App;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Dragged_city_follows_the_finger_and_keeps_moving_when_released()
    {
        var finger = new Vector2(600, 900);
        // Remembers the ground point under the finger. If the city follows the drag, this same
        // point is still under the finger at its last position, (480, 810).
        Vector3 ground = Camera.WorldCamera.ToGround(finger);
        App.App.Input.Touch(0, finger, down: true);
        for (int i = 0; i < 10; i++)
        {
            // Steps before each move, so that the scene sees every position in turn instead of one
            // big jump. The step after the loop handles the last move.
            App.Step();
            finger -= new Vector2(12, 9);
            App.App.Input.Touch(0, finger, down: true);
        }
        App.Step();
        Assert.True(Vector3.Distance(ground, Camera.WorldCamera.ToGround(finger)) < 0.1f);

        Vector3 released = Camera.WorldCamera.Position;
        App.App.Input.Touch(0, finger, down: false);
        App.Step(0.2);
        Vector3 gliding = Camera.WorldCamera.Position;
        // The finger moved left, so the camera moves towards larger X and must keep going that way
        // after the release.
        Assert.True(gliding.X > released.X + 5);

        // Another touch stops the gliding city.
        App.App.Input.Touch(0, finger, down: true);
        App.Step(0.2);
        // Allows a drift of less than 2, well below the distance of more than 5 that the glide
        // covered in the same 0.2 seconds.
        Assert.True(Vector3.Distance(gliding, Camera.WorldCamera.Position) < 2);
    }

    [Fact]
    public void Zooming_stops_at_the_minimum_and_maximum_camera_height()
    {
        const float minHeight = 180, maxHeight = 450, tolerance = 0.5f;
        List<EMCityCameraState> states = [];
        // Records every change of state. Comparing the whole list below also proves that the event
        // isn't raised again while the state stays the same.
        Camera.StateChanged += states.Add;
        Zoom(20);
        Assert.Equal(minHeight, Camera.WorldCamera.Position.Y, tolerance);
        Assert.Equal([EMCityCameraState.Near], states);

        Zoom(-40);
        Assert.Equal(maxHeight, Camera.WorldCamera.Position.Y, tolerance);
        // The way from the lowest to the highest position raises one event, without any state in
        // between.
        Assert.Equal([EMCityCameraState.Near, EMCityCameraState.Farthest], states);
        Assert.Equal(EMCityCameraState.Farthest, Camera.m_CameraState);
    }

    [Theory]
    [InlineData(20)]
    [InlineData(-40)]
    public void Dragging_never_reveals_the_edge_of_the_map(float wheel)
    {
        // From the center of the screen at (375, 667), the first target pulls the city down and to
        // the right, the second up and to the left, so opposite edges of the map are tried.
        Vector2[] targets = [new(700, 1200), new(50, 100)];
        Vector2[] screenCorners = [new(0, 0), new(750, 0), new(0, 1334), new(750, 1334)];
        Zoom(wheel);
        foreach (Vector2 target in targets)
        {
            // Repeats the drag because a single one may not be long enough to reach the camera's
            // limit, above all when zoomed out.
            for (int i = 0; i < 4; i++) App.Drag(375, 667, target.X, target.Y);
            App.Step(1);
            foreach (Vector2 corner in screenCorners)
            {
                // Checking the four corners is enough, as they enclose the ground that the screen
                // shows.
                Vector3 ground = Camera.WorldCamera.ToGround(corner);
                Assert.InRange(ground.X, -540, 590);
                Assert.InRange(ground.Z, -700, 550);
            }
        }
    }

    [Fact]
    public void Player_can_build_a_farm_and_finish_it_for_free()
    {
        ShowAndTap(GetPlot(FirstPlot));
        TapButton("btnFarmBuild");
        TapButton("btnNormalBuild");
        // The farm exists on the client only after the server has answered, so the view can't be
        // asked for it earlier.
        WaitUntil(() => City.GetBuildingNumByType(EMBuildingType.Farmland) == 1);
        BuildingItem farm = View.GetBuildingItemByAddress(FirstPlot)!;
        Assert.Equal(EMBuildingBuildState.InBuilding, farm.m_Data.m_BuildingBuildState);

        Tap(farm.Area.FindDeep("Free")!);
        // A new building stays below level 1 until its construction is finished, so reaching level
        // 1 marks the end of the job.
        WaitUntil(() => farm.m_Data.m_Level == 1);
        Assert.False(farm.Area.FindDeep("Free")!.VisibleInTree);
    }

    [Fact]
    public void Collecting_from_one_mine_also_collects_from_all_others()
    {
        List<BuildingData> mines = City.GetBuildingsByType(EMBuildingType.Mine);
        foreach (BuildingData mine in mines)
        {
            // Sets the flag directly, so that the test doesn't depend on how much the mines have
            // produced. Refresh then brings the bubbles in line with it.
            mine.m_CanCollect = true;
            View.FindItem(mine)!.Refresh();
        }
        Node bubble = View.FindItem(mines[0])!.Area.FindDeep("Collect")!;
        // Tap clicks wherever the node is on the screen and doesn't move the camera, so the bubble
        // must be brought into view first.
        Camera.LookAt(View.FindItem(mines[0])!.GroundCenter);
        App.Step();
        Tap(bubble);
        // Waits for the second mine, although only the bubble of the first was tapped.
        WaitUntil(() => !mines[1].m_CanCollect);
        Assert.False(bubble.VisibleInTree);
    }

    [Fact]
    public void Moving_a_building_frees_its_old_plot()
    {
        BuildingData mine = Mine;
        // Starts the move; the next tap on an empty plot chooses the target.
        Model.OnClickMoveBuilding(mine);
        ShowAndTap(GetPlot(FirstPlot));
        WaitUntil(() => mine.m_AddressNumber == FirstPlot);
        Assert.Same(GetPlot(FirstPlot), View.FindItem(mine)!.Area);
        Assert.Equal(EMAreaState.Empty, City.GetAreaByAddress(MinePlot)!.m_AreaState);

        // Taps the old plot to show that it is free and that the move is over: the tap opens the
        // screen for new buildings, and the mine stays on plot 101.
        ShowAndTap(GetPlot(MinePlot));
        Assert.Null(View.Selected);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.CreateBuildingUITask));
        Assert.Equal(FirstPlot, mine.m_AddressNumber);
    }

    [Theory]
    [InlineData(Key.Escape)]
    [InlineData(Key.RightMouse)]
    public void Moving_a_building_can_be_canceled(Key key)
    {
        Model.OnClickMoveBuilding(Mine);
        // After the key press, the tap on the empty plot must no longer count as the target of the
        // move.
        App.Press(key);
        ShowAndTap(GetPlot(FirstPlot));
        Assert.Equal(MinePlot, Mine.m_AddressNumber);
    }

    [Fact]
    public void Plot_looks_empty_again_after_a_building_or_preview_has_left_it()
    {
        AreaItem plot = GetPlot(FirstPlot);
        BuildingItem mine = View.FindItem(Mine)!;
        AreaItem home = mine.Area;
        // The camera stays on this plot for the whole test, so that all colors are read from the
        // same place.
        Camera.LookAt(plot.GroundCenter);
        SKColor emptyColor = GetColor(plot);

        // The order matters: the second check returns the mine to its home, so that the third can
        // move it again. Disposing the mine has to come last, as it can't be shown afterwards.
        Check(() => plot.PreViewBuilding(EMBuildingType.Farmland), View.ClearPreviews);
        Check(() => mine.SetArea(plot), () => mine.SetArea(home));
        Check(() => mine.SetArea(plot), mine.Dispose);

        void Check(Action show, Action hide)
        {
            show();
            // Makes sure that the sampled pixel really shows the building. Without this, the
            // comparison with the empty color would pass even if nothing had ever been drawn
            // there.
            Assert.NotEqual(emptyColor, GetColor(plot));
            hide();
            Assert.Equal(emptyColor, GetColor(plot));
        }
    }

    [Fact]
    public void Camera_moves_to_unlocked_land_while_the_land_is_revealed()
    {
        AreaData area = GetLockedArea();
        var shadow = (CityShadow)Camera.FindDeep("ShadowGroup")!.Children.Single(shadow => shadow.Name == area.m_ShadowTag);
        // Announces the unlocked land on the client alone, without the server.
        EventManager.BrocastT(CityEvents.PlotUnlocked, area);
        App.Step(2);
        // After 2 seconds the shadow must be partly faded, and after 4 it must be gone. The camera
        // has to have the land in view in between, or the player would miss it.
        Assert.InRange(shadow.Alpha, 0.1f, 0.9f);
        Vector2 position = Camera.WorldCamera.ToCanvas(shadow.GroundCenter);
        Assert.True(position is { X: > 0 and < 750, Y: > 0 and < 1334 });

        App.Step(2);
        Assert.True(shadow.Disposed);
    }

    [Fact]
    public void Locked_building_shows_the_required_castle_level()
    {
        BuildingItem arena = View.FindItem(City.m_ArenaData!)!;
        arena.Refresh();
        Assert.Equal("Opens at castle level 5", ((Text)arena.Area.FindDeep("LockText")!).Text);
        ShowAndTap(arena.Area);
        Assert.Equal($"{arena.m_Data.m_BuildingName} opens at castle level 5.", MainScreenGame.Tip);
    }

    [Fact]
    public void Locked_land_shows_the_required_castle_level()
    {
        ShowAndTap(GetPlot(GetLockedArea().m_AddressNumber));
        Assert.Equal("Opens at castle level 7", MainScreenGame.Tip);
        // Sorts the names, so that the order of the shadows in the scene doesn't matter.
        Assert.Equal(
            ["gull-isles", "salt-shore"], Camera.FindDeep("ShadowGroup")!.Children.Select(shadow => shadow.Name).Order());
    }

    [Fact]
    public void Tapping_a_locked_building_or_its_lock_unlocks_the_building()
    {
        BuildingItem arena = View.FindItem(City.m_ArenaData!)!;
        // Forces the state in which a tap unlocks the building, because the castle at level 4
        // would keep the arena locked.
        arena.m_Data.SetLockState(EMBuildingLockState.NeedUnlock);
        arena.Refresh();
        ShowAndTap(arena.Area);
        Assert.Equal(EMBuildingLockState.Unlocked, arena.m_Data.m_BuildingLockState);
        Assert.NotNull(FindRingButton(EMFunctionBtnType.Arena));

        BuildingItem hall = View.FindItem(City.m_AllianceHallData!)!;
        hall.m_Data.SetLockState(EMBuildingLockState.NeedUnlock);
        hall.Refresh();
        Camera.LookAt(hall.GroundCenter);
        App.Step();
        // Taps the lock itself this time, a node with its own place on the screen, instead of the
        // ground of the building.
        Tap(hall.Area.FindDeep("Lock")!);
        Assert.Equal(EMBuildingLockState.Unlocked, hall.m_Data.m_BuildingLockState);
    }

    [Fact]
    public void Tapping_the_workshop_only_shows_a_message()
    {
        ShowAndTap(View.FindItem(City.m_WorkShopData!)!.Area);
        Assert.StartsWith("The smith is still setting up.", MainScreenGame.Tip);
    }

    [Theory]
    [InlineData(0.2)]
    [InlineData(0.8)]
    public void Touches_do_not_interrupt_the_camera_on_its_way_to_a_plot(double secondsBeforeTouch)
    {
        // The camera also has to show this unlocked land, but only after it has reached the plot.
        EventManager.BrocastT(CityEvents.PlotUnlocked, GetLockedArea());
        Model.JumpToArea4Build(EMBuildingType.Farmland, null);
        App.Step(secondsBeforeTouch);

        // Moves the finger 60 units to the right while the camera is traveling. This would
        // normally drag the city, but here the camera must still arrive and open the building
        // screen.
        App.App.Input.Touch(0, new Vector2(20, 900), down: true);
        App.Step(0.1);
        App.App.Input.Touch(0, new Vector2(80, 900), down: true);
        App.Step(0.1);
        App.App.Input.Touch(0, new Vector2(80, 900), down: false);
        App.Step(1);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.CreateBuildingUITask));
    }

    [Fact]
    public void Link_to_a_mine_selects_the_mine_with_the_highest_level()
    {
        List<BuildingData> mines = City.GetBuildingsByType(EMBuildingType.Mine);
        // Raises the second mine to level 3, so that picking simply the first one would fail.
        mines[1].m_Level++;
        // Leaves a move unfinished on purpose. Following the link must not put this mine
        // elsewhere, so it has to be on its old plot at the end.
        Model.OnClickMoveBuilding(mines[0]);
        Model.JumpToBuilding(EMBuildingType.Mine);
        App.Step(1);
        Assert.Same(View.FindItem(mines[1]), View.Selected);
        Assert.Equal(MinePlot, mines[0].m_AddressNumber);
    }

    [Fact]
    public void Upgrade_link_skips_buildings_at_their_maximum_level()
    {
        // With the castle at its top level, the link can't lead there and has to select some
        // building that still offers an upgrade.
        City.m_MainCastleData!.m_Level = City.m_MainCastleData.m_TopLevel;
        Model.JumpToBuilding4Upgrade(EMBuildingType.MainCastle, null);
        App.Step(1);
        Assert.Contains(View.Selected!.m_Data.GetFunctionBtnData(), button => button.m_Type == EMFunctionBtnType.Upgrade);
    }

    [Fact]
    public void Upgrade_icon_appears_only_if_the_building_can_be_upgraded()
    {
        BuildingData mine = Mine, castle = City.m_MainCastleData!;
        AreaItem plot = View.FindItem(mine)!.Area;
        Node mark = plot.FindDeep("InUpgrade")!;
        // A mine can't rise above the castle: with both at level 4 the icon is hidden, and with
        // the castle at 5 it appears.
        mine.m_Level = castle.m_Level;
        EventManager.BrocastT(CityEvents.BuildingChanged, mine);
        App.Step();
        Assert.False(mark.Visible);
        Assert.Equal("4", ((Text)plot.FindDeep("Level")!).Text);

        castle.m_Level++;
        // Reports a change of the castle, not of the mine, so the mine's icon must also react to
        // other buildings.
        EventManager.BrocastT(CityEvents.BuildingChanged, castle);
        App.Step();
        Assert.True(mark.Visible);

        // Without food the upgrade can't be paid, so the icon must vanish although no building has
        // changed.
        var noFood = new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_FOOD, num = 0 };
        PlayerContext.Instance.UpdateCurrencyManager4Server(new CurrencyManager { currency = { noFood } });
        App.Step();
        Assert.False(mark.Visible);
    }

    [Fact]
    public void Camera_moves_to_a_building_whose_job_is_finished_for_free()
    {
        Mine.StartUpgrade(total: 30, rest: 20);
        // Points the camera elsewhere first, so that the mine isn't in the center by chance.
        Camera.LookAt(View.FindItem(City.m_MainCastleData!)!.GroundCenter);
        Model.OnClickFreeBtn(Mine.m_InstanceID);
        App.Step(1);
        Vector2 position = Camera.WorldCamera.ToCanvas(View.FindItem(Mine)!.GroundCenter);
        Assert.True(Vector2.Distance(position, new Vector2(375, 667)) < 100);
    }

    [Fact]
    public void Tapping_a_building_that_is_being_removed_never_finishes_the_removal()
    {
        Mine.StartRemove(total: 30, rest: 20);
        // Confirms that the removal could be finished for free at this moment; otherwise the taps
        // below would prove nothing.
        Assert.True(Mine.IsFreeToFinish);
        ShowAndTap(View.FindItem(Mine)!.Area);
        Assert.NotNull(FindRingButton(EMFunctionBtnType.Info));

        // Needing the builder for an upgrade doesn't finish the removal, either.
        Model.CloseAllItemFunctionBtn();
        // Passes the removal as the job that occupies the builder. The ring was closed just
        // before, so finding its button again shows that the guide selected the mine.
        Model.GuideTo(new Requirement(EMRequirementType.QueueUsing, 0, "", "", "", IsMet: false, Mine.Job));
        Assert.NotNull(FindRingButton(EMFunctionBtnType.Info));
    }

    [Fact]
    public void Plot_can_be_used_again_after_its_building_is_removed()
    {
        Mine.StartRemove(total: 30, rest: 20);
        Mine.SpeedUpToFinish();
        ShowAndTap(GetPlot(MinePlot));
        Assert.True(UIManager.Instance.IsUIShow(ComDef.CreateBuildingUITask));
    }

    [Fact]
    public void City_can_be_tapped_during_tutorials_but_not_under_other_screens()
    {
        UIManager screens = UIManager.Instance;
        foreach (string screen in (string[])[ComDef.GuideUI, ComDef.ShopUI]) screens.RegisterUITaskWithGroup(screen, 4);
        screens.StartUITask(new UIIntent(ComDef.MainUI, typeof(TransparentScreen)), pushIntentToStack: true);
        screens.StartUITask(new UIIntent(ComDef.GuideUI, typeof(TransparentScreen)));
        BuildingItem castle = View.FindItem(City.m_MainCastleData!)!;
        // The tutorial screen lies on top of the main screen here, yet the tap must reach the
        // castle.
        ShowAndTap(castle.Area);
        Assert.Same(castle, View.Selected);
        Model.CloseAllItemFunctionBtn();
        Assert.Null(View.FindDeep("FunctionRing"));

        // Uses the same kind of see-through panel as the tutorial, so only the screen's name and
        // the way it is opened differ.
        screens.StartUITask(new UIIntent(ComDef.ShopUI, typeof(TransparentScreen)), pushIntentToStack: true);
        ShowAndTap(castle.Area);
        Assert.Null(View.Selected);
    }

    [Fact]
    public void Hidden_city_ignores_taps()
    {
        BuildingItem castle = View.FindItem(City.m_MainCastleData!)!;
        ConstructionController.Instance!.ShowOrHideCity(false);
        ShowAndTap(castle.Area);
        Assert.Null(View.Selected);

        // Repeats the same tap with the city shown, which proves that the first one failed only
        // because the city was hidden.
        ConstructionController.Instance.ShowOrHideCity(true);
        ShowAndTap(castle.Area);
        Assert.Same(castle, View.Selected);
    }

    private static AreaItem GetPlot(int address) => View.GetAreaItemByAddress(address)!;

    /// <summary>
    /// Throws if no land is locked, which would mean that the save no longer suits the tests.
    /// </summary>
    private static AreaData GetLockedArea() =>
        City.m_AreaDataDic.Values.First(area => area.m_AreaState == EMAreaState.Locked);

    /// <summary>
    /// Returns null both when no ring is open and when the ring lacks the button. The buttons are
    /// found by the name of their enum value.
    /// </summary>
    private static Node? FindRingButton(EMFunctionBtnType type) => View.FindDeep("FunctionRing")?.FindDeep(type.ToString());

    /// <summary>
    /// Returns the color that the screen shows at the center of a plot. It depends on whether there's a building on the plot.
    /// </summary>
    private SKColor GetColor(AreaItem plot)
    {
        // Lets movements and animations end, so that two screenshots of the same state have the
        // same color.
        App.Step(2);
        Vector2 position = Camera.WorldCamera.ToCanvas(plot.GroundCenter);
        using SKBitmap screenshot = SKBitmap.FromImage(App.Draw());
        // Reads a point 40 pixels above the center of the ground. The plot must be in view, or the
        // point would lie outside the screenshot.
        return screenshot.GetPixel((int)position.X, (int)position.Y - 40);
    }

    /// <summary>Turns the mouse wheel, and waits until the camera has stopped.</summary>
    private void Zoom(float wheel)
    {
        // Places the pointer over the city without pressing it, so that the wheel has a position
        // to act on.
        App.App.Input.Touch(0, new Vector2(375, 600), down: false);
        App.App.Input.Wheel = wheel;
        App.Step(3);
    }

    private void ShowAndTap(AreaItem plot)
    {
        Camera.LookAt(plot.GroundCenter);
        App.Step();
        // Projects the plot only after the step, when the camera has its new position.
        Vector2 position = Camera.WorldCamera.ToCanvas(plot.GroundCenter);
        App.Click(position.X, position.Y);
        App.Step(0.6);
    }

    /// <summary>Waits until a screen shows the button, and taps it.</summary>
    private void TapButton(string name)
    {
        // A button may exist before it can be used, so this waits until it is both visible and
        // enabled. The extra half second gives its screen time to settle before the click.
        WaitUntil(() => App.App.Root.FindDeep(name) is { VisibleInTree: true, Enabled: true });
        App.Step(0.5);
        Tap(App.App.Root.FindDeep(name)!);
    }

    private void Tap(Node node)
    {
        // Clicks the middle of the node's current bounds. A node outside the screen would be
        // missed.
        SKRect bounds = node.GlobalRect;
        App.Click(bounds.MidX, bounds.MidY);
        App.Step(0.3);
    }

    private void WaitUntil(Func<bool> condition) => _game.Online.WaitUntil(condition);

    private sealed class TransparentScreen(string name) : UITaskBase(name)
    {
        /// <summary>
        /// The hollow panel lets touches through, so it never catches a tap itself. Whether the
        /// city reacts is then decided by its own check for open screens.
        /// </summary>
        protected override Component PackageCreatePanel() => new() { Hollow = true };
    }
}
