/*
 * Checks how the three builder slots of the main screen react to upgrades, rentals and taps. The
 * game boots from a save with plenty of food, ore and diamonds, and most tests first put a slot
 * into some state through the server or directly in the client's data. They then let the app step
 * or refresh the screen, and read the slot back through GetState. Server clock and client timers
 * run separately, so a test that lets time pass moves both by the same number of seconds. City and
 * Warehouse read the static PlayerContext, so they need a booted game.
 */
using Common;
using MainUI;
using SkiaSharp;

namespace VelkGame.Tests;

/// <summary>Tests the builders on the main screen and their jobs in the city.</summary>
[Collection("Game")]
public sealed class BuilderTests : IDisposable
{
    private enum BuilderState { Idle, Busy, Locked }

    private readonly MainScreenGame _game = new(server =>
    {
        server.Give(CURRENCY_TYPE.CURRENCY_TYPE_FOOD, 1_000_000);
        server.Give(CURRENCY_TYPE.CURRENCY_TYPE_ORE, 1_000_000);
        server.Give(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 1000);
        server.Save.City.Buildings.Single(building => building.buildingId == (int)EMBuildingType.MainCastle).level = 8;
        server.Save.City.Buildings.Single(building => building.buildingId == (int)EMBuildingType.Warehouse).level = 6;
    });

    /// <summary>
    /// The index is the slot's position in the build queue: 0 is free from the start, 1 is rented
    /// with diamonds, 2 depends on the VIP level.
    /// </summary>
    private UI_Build FirstBuilder => _game.MainPanel.GetBuildQueueItem(0)!;
    private UI_Build RentedBuilder => _game.MainPanel.GetBuildQueueItem(1)!;
    private UI_Build VipBuilder => _game.MainPanel.GetBuildQueueItem(2)!;

    private static CityData City => PlayerContext.Instance.cityData;
    private static BuildingData Warehouse => City.m_WarehouseData!;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Only_the_first_builder_is_unlocked_at_the_start()
    {
        Assert.Equal(BuilderState.Idle, GetState(FirstBuilder));
        Assert.Equal(BuilderState.Locked, GetState(RentedBuilder));
    }

    [Fact]
    public void Busy_builder_shows_the_building_and_the_time_left()
    {
        UpgradeWarehouse();

        Assert.Equal(BuilderState.Busy, GetState(FirstBuilder));
        Assert.Equal(Duration.Full(Warehouse.Job!.SecondsLeft), FirstBuilder.m_Builder.m_Time.Text);
        // The save starts the warehouse at level 6. The "<" right after the number keeps a text
        // such as "Lv.60" from passing.
        Assert.StartsWith("Lv.6<", FirstBuilder.m_Builder.m_Lv.Text);
        Assert.False(FirstBuilder.m_Free.Visible);
    }

    [Fact]
    public void Upgrade_can_be_finished_for_free_near_its_end()
    {
        UpgradeWarehouse();
        while (!Warehouse.IsFreeToFinish) AdvanceJob(seconds: 60);
        // AdvanceJob changes the job but not the screen, so a step is needed before the button for
        // finishing can appear.
        _game.App.Step();
        Assert.True(FirstBuilder.m_Free.Visible);

        _game.Tap(FirstBuilder.m_Free);
        _game.Online.WaitUntil(() => Warehouse.Job == null);

        Assert.Equal(BuilderState.Idle, GetState(FirstBuilder));
        Assert.False(FirstBuilder.m_Free.Visible);
    }

    [Fact]
    public void Rented_builder_can_be_rented_again_after_the_rental_has_ended()
    {
        // Both rounds use this same queue entry, so the second one proves that an expired rental
        // leaves the entry rentable. The 1000 diamonds of the save cover the two payments of 150.
        QueueData builder = City.m_QueueDataMgr.GetQueueItemByID(RentedBuilder.m_ID)!;
        for (int i = 0; i < 2; i++)
        {
            int diamonds = PlayerContext.UserBase.Diamond;
            _game.Tap(RentedBuilder.m_HummerLock);
            _game.App.Step(0.5);
            Assert.Contains("150 diamonds", BootedGame.MessageBox.m_msg.Text);
            _game.TapOk();
            _game.Online.WaitUntil(() => !builder.m_Islocked);
            _game.App.Step();
            Assert.Equal(BuilderState.Idle, GetState(RentedBuilder));
            Assert.Equal(diamonds - 150, PlayerContext.UserBase.Diamond);

            // Clicking the idle builder reveals how long the rental still lasts.
            RentedBuilder.m_Sleep.Click();
            Assert.Equal(Duration.Full(builder.m_UnlockRestTime), RentedBuilder.m_UnlockTime.m_UnlockTime.m_Time.Text);

            // Ends the rental on both sides: the server's clock and the client's countdown each
            // move by the full remaining time.
            _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(builder.m_UnlockRestTime));
            builder.m_UnlockTimeEvent!.UpdateTime(builder.m_UnlockRestTime);
            _game.App.Step();
            Assert.Equal(BuilderState.Locked, GetState(RentedBuilder));
        }
    }

    [Fact]
    public void Frame_of_a_locked_builder_shows_whether_a_rental_has_ended()
    {
        SKColor neverRented = GetFrameColor(RentedBuilder);
        QueueData builder = City.m_QueueDataMgr.GetQueueItemByID(RentedBuilder.m_ID)!;
        // Rents and locks the slot in the client's data alone. The refresh after each change lets
        // the screen see both states, not just the final one.
        builder.UnlockItem(restTime: 60);
        MainScreenGame.MainScreen.Refresh();
        builder.LockItem();
        MainScreenGame.MainScreen.Refresh();

        Assert.Equal(BuilderState.Locked, GetState(RentedBuilder));
        Assert.NotEqual(neverRented, GetFrameColor(RentedBuilder));
        // The VIP slot has had no rental, so its frame must keep the first color. This shows that
        // the color belongs to the slot and not to the whole queue.
        Assert.Equal(neverRented, GetFrameColor(VipBuilder));
    }

    [Fact]
    public void Tapping_an_idle_builder_selects_a_building_to_upgrade()
    {
        CityView view = ShowCity();
        _game.Tap(FirstBuilder);
        Assert.Same(City.GetSuggestUpgradeBuilding(), view.Selected?.m_Data);
    }

    [Fact]
    public void Tapping_a_busy_builder_selects_the_building_that_is_being_upgraded()
    {
        CityView view = ShowCity();
        // Starts the job without the server, with 1000 of its 6000 seconds already gone. The queue
        // entry has to be added by hand, because it ties the warehouse to a builder.
        Warehouse.StartUpgrade(total: 6000, rest: 5000);
        City.m_QueueDataMgr.AddToQueue(Warehouse);
        MainScreenGame.MainScreen.Refresh();
        _game.App.Step(1);

        _game.Tap(FirstBuilder);
        Assert.Same(Warehouse, view.Selected?.m_Data);
    }

    [Fact]
    public void Tapping_a_locked_builder_shows_the_required_VIP_level()
    {
        _game.Tap(VipBuilder.m_HummerLock);
        _game.App.Step(0.5);
        Assert.Equal("This builder comes with VIP 3.", MainScreenGame.Tip);
    }

    private static BuilderState GetState(UI_Build builder)
    {
        (Node Control, BuilderState State)[] states =
        [
            (builder.m_Sleep, BuilderState.Idle),
            (builder.m_Builder, BuilderState.Busy),
            (builder.m_HummerLock, BuilderState.Locked),
        ];
        // Single throws if none or several of the three controls are visible, so reading the state
        // also checks that they exclude each other.
        return states.Single(state => state.Control.Visible).State;
    }

    /// <summary>Returns the color that the screen shows at the left edge of a builder's frame.</summary>
    private SKColor GetFrameColor(UI_Build builder)
    {
        (float x, float y) = builder.m_Fr.LocalToGlobal(5, builder.m_Fr.Height / 2);
        using SKBitmap screenshot = SKBitmap.FromImage(_game.App.Draw());
        // The casts drop fractions, so a point at 12.7 reads pixel 12. Global coordinates serve
        // directly as pixel positions in the screenshot.
        return screenshot.GetPixel((int)x, (int)y);
    }

    private CityView ShowCity()
    {
        // Index 0 puts the city behind the main screen, which therefore still receives the taps.
        // The step comes before the controller is read, so that the scene can set itself up.
        _game.App.App.Root.AddAt(new CityScene(), 0);
        _game.App.Step();
        return ConstructionController.Instance!.m_CityView;
    }

    /// <summary>
    /// Sends the upgrade through the city model and waits until the job exists, so callers may use
    /// Warehouse.Job right away.
    /// </summary>
    private void UpgradeWarehouse()
    {
        PlayerContext.Instance.cityModel.OnClickUpgradeBuilding(Warehouse);
        _game.Online.WaitUntil(() => Warehouse.Job != null);
    }

    /// <summary>
    /// Moves server and client together. If just the client's job were sped up, the server would
    /// still see the old time left when asked to finish it.
    /// </summary>
    private void AdvanceJob(int seconds)
    {
        _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(seconds));
        Warehouse.SpeedUp(seconds);
    }
}
