using System.Numerics;
using Common;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

/// <summary>The city scene, tapped and dragged like a player would, with the real server.</summary>
[Collection("Game")]
public sealed class CitySceneTests : IDisposable
{
    private const int FirstPlot = 101;

    private readonly PlayerGame _game = new(prepare: game =>
    {
        foreach (CURRENCY_TYPE currency in (CURRENCY_TYPE[])[CURRENCY_TYPE.CURRENCY_TYPE_FOOD, CURRENCY_TYPE.CURRENCY_TYPE_ORE])
            game.Give(currency, 10_000);
        for (int i = 0; i < 2; i++)
        {
            game.Save.City.Buildings.Add(new Building
            {
                id = 900 + i, baseId = FirstPlot + 2 + i, buildingId = (int)EMBuildingType.Mine, level = 2,
                startWork = game.Now - 4000,
            });
        }
        game.Save.City.Buildings.Single(building => building.buildingId == (int)EMBuildingType.MainCastle).level = 4;
    });

    public CitySceneTests()
    {
        _game.Online.WaitUntil(() => City.m_MainCastleData != null);
        App.App.Root.Add(new CityScene());
        App.Step();
    }

    private static CityData City => PlayerContext.Instance.cityData;
    private static BuildCameraController Camera => BuildCameraController.Instance!;
    private static CityView View => ConstructionController.Instance!.m_CityView;
    private HeadlessApp App => _game.Online.App;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Ground_follows_the_finger_and_glides_on()
    {
        var finger = new Vector2(600, 900);
        Vector3 ground = Camera.WorldCamera.ToGround(finger);
        App.App.Input.Touch(0, finger, down: true);
        for (int i = 0; i < 10; i++)
        {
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
        Assert.True(gliding.X > released.X + 5);
        App.App.Input.Touch(0, finger, down: true);
        App.Step(0.2);
        Assert.True(Vector3.Distance(gliding, Camera.WorldCamera.Position) < 2);
    }

    [Fact]
    public void Zooming_changes_the_state_once_and_never_shows_what_is_beyond_the_map()
    {
        int told = 0;
        Camera.StateChanged += _ => told++;
        foreach ((float turn, float height, EMCityCameraState state) in
            new[] { (20f, 180f, EMCityCameraState.Near), (-40f, 450f, EMCityCameraState.Farthest) })
        {
            told = 0;
            App.App.Input.Touch(0, new Vector2(375, 600), down: false);
            App.App.Input.Wheel = turn;
            App.Step(3);
            Assert.Equal((1, state), (told, Camera.m_CameraState));
            Assert.Equal(height, Camera.WorldCamera.Position.Y, 0.5);

            // However far the player drags, nothing beyond the map is visible.
            foreach ((float x, float y) in new (float, float)[] { (700, 1200), (50, 100) })
            {
                for (int i = 0; i < 4; i++) App.Drag(375, 667, x, y);
                App.Step(1);
                foreach (Vector2 corner in new Vector2[] { new(0, 0), new(750, 0), new(0, 1334), new(750, 1334) })
                {
                    Vector3 seen = Camera.WorldCamera.ToGround(corner);
                    Assert.InRange(seen.X, -540, 590);
                    Assert.InRange(seen.Z, -700, 550);
                }
            }
        }
    }

    [Fact]
    public void Farm_can_be_built_and_finished_for_free()
    {
        ShowAndClick(View.GetAreaItemByAddress(FirstPlot)!);
        ClickPart("btnFarmBuild");
        ClickPart("btnNormalBuild");
        WaitUntil(() => City.GetBuildingNumByType(EMBuildingType.Farmland) == 1);
        BuildingItem farm = View.GetBuildingItemByAddress(FirstPlot)!;
        Assert.Equal(EMBuildingBuildState.InBuilding, farm.m_Data.m_BuildingBuildState);

        // Such a short job can be finished for free.
        Click(farm.Area.FindDeep("Free")!);
        WaitUntil(() => farm.m_Data.m_Level == 1);
        Assert.False(farm.Area.FindDeep("Free")!.VisibleInTree);
    }

    [Fact]
    public void Collecting_from_one_mine_collects_from_all()
    {
        BuildingData[] mines = [.. City.GetBuildingsByType(EMBuildingType.Mine)];
        foreach (BuildingData mine in mines)
        {
            mine.m_CanCollect = true;
            View.ItemOf(mine)!.Refresh();
        }
        Node bubble = View.ItemOf(mines[0])!.Area.FindDeep("Collect")!;
        Camera.LookAt(View.ItemOf(mines[0])!.GroundCenter);
        App.Step();
        Click(bubble);
        WaitUntil(() => !mines[1].m_CanCollect);
        Assert.False(bubble.VisibleInTree);
    }

    [Fact]
    public void Building_moves_to_the_tapped_plot_unless_the_player_cancels()
    {
        BuildingData mine = City.GetBuildingsByType(EMBuildingType.Mine)[0];
        foreach (Key back in new[] { Key.Escape, Key.RightMouse })
        {
            PlayerContext.Instance.cityModel.OnClickMoveBuilding(mine);
            App.Press(back);
            ShowAndClick(View.GetAreaItemByAddress(FirstPlot)!);
            Assert.Equal(FirstPlot + 2, mine.m_AddressNumber);
            UI.UIManager.Instance.CloseUI(ComDef.CreateBuildingUITask);
        }

        PlayerContext.Instance.cityModel.OnClickMoveBuilding(mine);
        ShowAndClick(View.GetAreaItemByAddress(FirstPlot)!);
        WaitUntil(() => mine.m_AddressNumber == FirstPlot);
        Assert.Same(View.GetAreaItemByAddress(FirstPlot), View.ItemOf(mine)!.Area);
        Assert.Equal(EMAreaState.Empty, City.GetAreaByAddress(FirstPlot + 2)!.m_AreaState);

        // The next tap on a plot is for a new building.
        ShowAndClick(View.GetAreaItemByAddress(FirstPlot + 1)!);
        Assert.Equal((true, FirstPlot), (UI.UIManager.Instance.IsUIShow(ComDef.CreateBuildingUITask), mine.m_AddressNumber));
    }

    [Fact]
    public void Pictures_disappear_when_a_building_or_preview_leaves_its_plot()
    {
        AreaItem plot = View.GetAreaItemByAddress(FirstPlot)!;
        BuildingItem mine = View.ItemOf(City.GetBuildingsByType(EMBuildingType.Mine)[0])!;
        AreaItem home = mine.Area;
        Camera.LookAt(plot.GroundCenter);
        SkiaSharp.SKColor empty = Seen();
        Check(() => plot.PreViewBuilding(EMBuildingType.Farmland), View.ClearPreviews);
        Check(() => mine.SetArea(plot), () => mine.SetArea(home));
        Check(() => mine.SetArea(plot), mine.Dispose);

        void Check(Action comes, Action leaves)
        {
            comes();
            Assert.NotEqual(empty, Seen());
            leaves();
            Assert.Equal(empty, Seen());
        }

        // Returns the color on the screen where a building on the plot has its center.
        SkiaSharp.SKColor Seen()
        {
            App.Step(2);
            Vector2 place = Camera.WorldCamera.ToCanvas(plot.GroundCenter);
            using var all = SkiaSharp.SKBitmap.FromImage(App.Draw());
            return all.GetPixel((int)place.X, (int)place.Y - 40);
        }
    }

    [Fact]
    public void Unlocked_land_is_revealed_while_the_player_watches()
    {
        AreaData area = City.m_AreaDataDic.Values.First(area => area.m_AreaState == EMAreaState.Locked);
        Node shadow = Camera.FindDeep("ShadowGroup")!.Children.Single(shadow => shadow.Name == area.m_ShadowTag);
        EventManager.BrocastT(CityEvents.PlotUnlocked, area);
        App.Step(2);
        Assert.InRange(shadow.Alpha, 0.1f, 0.9f);
        Vector2 seen = Camera.WorldCamera.ToCanvas(((CityShadow)shadow).GroundCenter);
        Assert.True(seen is { X: > 0 and < 750, Y: > 0 and < 1334 });
        App.Step(2);
        Assert.True(shadow.Disposed);
    }

    [Fact]
    public void Locked_land_and_buildings_show_the_required_castle_level()
    {
        LocalizationManager.Instance.Init();
        BuildingItem arena = View.ItemOf(City.m_ArenaData!)!;
        arena.Refresh();
        Assert.Equal("Opens at castle level 5", ((Text)arena.Area.FindDeep("LockText")!).Text);
        ShowAndClick(arena.Area);
        Assert.Equal($"{arena.m_Data.m_BuildingName} opens at castle level 5.", MainScreenGame.Tip);
        arena.m_Data.SetLockState(EMBuildingLockState.NeedUnlock);
        arena.Refresh();
        ShowAndClick(arena.Area);
        Assert.Equal(EMBuildingLockState.Unlocked, arena.m_Data.m_BuildingLockState);
        Assert.NotNull(View.FindDeep("FunctionRing")?.FindDeep(nameof(EMFunctionBtnType.Arena)));
        // Tapping the sign above a building unlocks it, too.
        BuildingItem hall = View.ItemOf(City.m_AllianceHallData!)!;
        hall.m_Data.SetLockState(EMBuildingLockState.NeedUnlock);
        hall.Refresh();
        Camera.LookAt(hall.GroundCenter);
        App.Step();
        Click(hall.Area.FindDeep("Lock")!);
        Assert.Equal(EMBuildingLockState.Unlocked, hall.m_Data.m_BuildingLockState);
        PlayerContext.Instance.cityModel.CloseAllItemFunctionBtn();
        ShowAndClick(View.ItemOf(City.m_WorkShopData!)!.Area);
        Assert.StartsWith("The smith is still setting up.", MainScreenGame.Tip);
        AreaData shore = City.m_AreaDataDic.Values.First(area => area.m_AreaState == EMAreaState.Locked);
        ShowAndClick(View.GetAreaItemByAddress(shore.m_AddressNumber)!);
        Assert.Equal("Opens at castle level 7", MainScreenGame.Tip);
        Assert.Equal(
            ["gull-isles", "salt-shore"], Camera.FindDeep("ShadowGroup")!.Children.Select(shadow => shadow.Name).Order());
    }

    [Theory]
    [InlineData(0.2)]
    [InlineData(0.8)]
    public void Jump_to_a_plot_is_not_interrupted_by_touches_or_unlocked_land(double after)
    {
        AreaData locked = City.m_AreaDataDic.Values.First(area => area.m_AreaState == EMAreaState.Locked);
        EventManager.BrocastT(CityEvents.PlotUnlocked, locked);
        PlayerContext.Instance.cityModel.JumpToArea4Build(EMBuildingType.Farmland, null);
        App.Step(after);
        App.App.Input.Touch(0, new Vector2(20, 900), down: true);
        App.Step(0.1);
        App.App.Input.Touch(0, new Vector2(80, 900), down: true);
        App.Step(0.1);
        App.App.Input.Touch(0, new Vector2(80, 900), down: false);
        App.Step(1);
        Assert.True(UI.UIManager.Instance.IsUIShow(ComDef.CreateBuildingUITask));
    }

    [Fact]
    public void Jump_to_a_building_cancels_moving_another_one()
    {
        List<BuildingData> mines = City.GetBuildingsByType(EMBuildingType.Mine);
        mines[1].m_Level++;
        PlayerContext.Instance.cityModel.OnClickMoveBuilding(mines[0]);
        PlayerContext.Instance.cityModel.JumpToBuilding(EMBuildingType.Mine);
        App.Step(1);
        // The camera goes to the mine with the highest level.
        Assert.Same(View.ItemOf(mines[1]), View.Selected);
        Assert.Equal(FirstPlot + 2, mines[0].m_AddressNumber);
    }

    [Fact]
    public void Jump_to_an_upgrade_skips_buildings_at_their_maximum_level()
    {
        City.m_MainCastleData!.m_Level = City.m_MainCastleData.m_TopLevel;
        PlayerContext.Instance.cityModel.JumpToBuilding4Upgrade(EMBuildingType.MainCastle, null);
        App.Step(1);
        Assert.Contains(View.Selected!.m_Data.GetFunctionBtnData(), button => button.m_Type == EMFunctionBtnType.Upgrade);
    }

    [Fact]
    public void Upgrade_mark_appears_when_the_castle_allows_it_and_the_player_can_pay()
    {
        BuildingData mine = City.GetBuildingsByType(EMBuildingType.Mine)[0], castle = City.m_MainCastleData!;
        Node mark = View.ItemOf(mine)!.Area.FindDeep("InUpgrade")!;
        mine.m_Level = castle.m_Level;
        EventManager.BrocastT(CityEvents.BuildingChanged, mine);
        App.Step();
        Assert.Equal((false, "4"), (mark.Visible, ((Text)View.ItemOf(mine)!.Area.FindDeep("Level")!).Text));
        castle.m_Level++;
        EventManager.BrocastT(CityEvents.BuildingChanged, castle);
        App.Step();
        Assert.True(mark.Visible);

        // The upgrade isn't possible without food, either.
        PlayerContext.Instance.UpdateCurrencyManager4Server(
            new CurrencyManager { currency = { new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_FOOD, num = 0 } } });
        App.Step();
        Assert.False(mark.Visible);
    }

    [Fact]
    public void Camera_moves_to_a_job_that_is_finished_for_free()
    {
        BuildingData mine = City.GetBuildingsByType(EMBuildingType.Mine)[0];
        mine.StartUpgrade(30, 20);
        Camera.LookAt(View.ItemOf(City.m_MainCastleData!)!.GroundCenter);
        PlayerContext.Instance.cityModel.OnClickFreeBtn(mine.m_InstanceID);
        App.Step(1);
        Vector2 seen = Camera.WorldCamera.ToCanvas(View.ItemOf(mine)!.GroundCenter);
        Assert.True(Vector2.Distance(seen, new Vector2(375, 667)) < 100);
    }

    [Fact]
    public void Removal_can_be_canceled_even_if_finishing_it_is_free()
    {
        BuildingData mine = City.GetBuildingsByType(EMBuildingType.Mine)[0];
        mine.StartRemove(30, 20);
        Assert.True(mine.IsFreeToFinish);
        ShowAndClick(View.ItemOf(mine)!.Area);
        Assert.NotNull(View.FindDeep("FunctionRing")?.FindDeep(nameof(EMFunctionBtnType.Info)));

        // The same happens if another building needs the builder.
        PlayerContext.Instance.cityModel.CloseAllItemFunctionBtn();
        PlayerContext.Instance.cityModel.GuideTo(
            new Requirement(EMRequirementType.QueueUsing, 0, "", "", "", IsMet: false, mine.Job));
        Assert.NotNull(View.FindDeep("FunctionRing")?.FindDeep(nameof(EMFunctionBtnType.Info)));

        // After the removal, the plot is free for another building.
        PlayerContext.Instance.cityModel.CloseAllItemFunctionBtn();
        mine.SpeedUpToFinish();
        ShowAndClick(View.GetAreaItemByAddress(FirstPlot + 2)!);
        Assert.True(UI.UIManager.Instance.IsUIShow(ComDef.CreateBuildingUITask));
    }

    [Fact]
    public void Taps_reach_the_city_through_pop_ups_on_the_main_screen_only()
    {
        UI.UIManager screens = UI.UIManager.Instance;
        foreach (string screen in (string[])[ComDef.GuideUI, ComDef.ShopUI]) screens.RegisterUITaskWithGroup(screen, 4);
        screens.StartUITask(new UI.UIIntent(ComDef.MainUI, typeof(TransparentScreen)), pushIntentToStack: true);
        screens.StartUITask(new UI.UIIntent(ComDef.GuideUI, typeof(TransparentScreen)));
        BuildingItem castle = View.ItemOf(City.m_MainCastleData!)!;
        ShowAndClick(castle.Area);
        Assert.Same(castle, View.Selected);
        PlayerContext.Instance.cityModel.CloseAllItemFunctionBtn();
        Assert.Null(View.FindDeep("FunctionRing"));

        screens.StartUITask(new UI.UIIntent(ComDef.ShopUI, typeof(TransparentScreen)), pushIntentToStack: true);
        ShowAndClick(castle.Area);
        Assert.Null(View.Selected);
    }

    [Fact]
    public void Hidden_city_ignores_taps()
    {
        BuildingItem castle = View.ItemOf(City.m_MainCastleData!)!;
        ConstructionController.Instance!.ShowOrHideCity(false);
        ShowAndClick(castle.Area);
        Assert.Null(View.Selected);
        ConstructionController.Instance.ShowOrHideCity(true);
        ShowAndClick(castle.Area);
        Assert.Same(castle, View.Selected);
    }

    private sealed class TransparentScreen(string name) : UI.UITaskBase(name)
    {
        protected override Component PackageCreatePanel() => new() { Hollow = true };
    }

    private void ShowAndClick(AreaItem plot)
    {
        Camera.LookAt(plot.GroundCenter);
        App.Step();
        Vector2 place = Camera.WorldCamera.ToCanvas(plot.GroundCenter);
        App.Click(place.X, place.Y);
        App.Step(0.6);
    }

    private void ClickPart(string button)
    {
        WaitUntil(() => App.App.Root.FindDeep(button) is { VisibleInTree: true, Enabled: true });
        App.Step(0.5);
        Click(App.App.Root.FindDeep(button)!);
    }

    private void Click(Node node)
    {
        SkiaSharp.SKRect box = node.GlobalRect;
        App.Click(box.MidX, box.MidY);
        App.Step(0.3);
    }

    private void WaitUntil(Func<bool> condition) => _game.Online.WaitUntil(condition);
}
