using Common;
using MainUI;

namespace VelkGame.Tests;

/// <summary>The builders on the main screen follow the jobs of the city.</summary>
[Collection("Game")]
public sealed class BuilderTests : IDisposable
{
    private readonly MainScreenGame _game = new(server =>
    {
        server.Give(CURRENCY_TYPE.CURRENCY_TYPE_FOOD, 1_000_000);
        server.Give(CURRENCY_TYPE.CURRENCY_TYPE_ORE, 1_000_000);
        server.Give(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 1000);
        server.Save.City.Buildings.Single(building => building.buildingId == (int)EMBuildingType.MainCastle).level = 8;
        server.Save.City.Buildings.Single(building => building.buildingId == (int)EMBuildingType.Warehouse).level = 6;
    });

    private UI_Build First => _game.MainPanel.GetBuildQueueItem(0)!;
    private static CityData City => PlayerContext.Instance.cityData;
    private static BuildingData Warehouse => City.m_WarehouseData!;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_builder_is_busy_counts_down_and_may_end_the_job_for_nothing()
    {
        Assert.Equal((true, false, false), Faces(First));
        Assert.Equal((false, false, true), Faces(_game.MainPanel.GetBuildQueueItem(1)!));

        PlayerContext.Instance.cityModel.OnClickUpgradeBuilding(Warehouse);
        _game.Online.WaitUntil(() => Warehouse.Job != null);
        Assert.Equal((false, true, false), Faces(First));
        Assert.Equal((Duration.Full(Warehouse.Job!.SecondsLeft), false), (First.m_Builder.m_Time.Text, First.m_Free.Visible));
        Assert.StartsWith("Lv.6<", First.m_Builder.m_Lv.Text);

        _game.Online.WaitUntil(() => Warehouse.IsFreeToFinish || Pass(60));
        _game.App.Step();
        Assert.True(First.m_Free.Visible);
        _game.Tap(First.m_Free);
        _game.Online.WaitUntil(() => Warehouse.Job == null);
        Assert.Equal((true, false, false), Faces(First));
        Assert.False(First.m_Free.Visible);
    }

    [Fact]
    public void A_rented_builder_leaves_when_his_time_is_over_and_can_be_rented_again()
    {
        UI_Build second = _game.MainPanel.GetBuildQueueItem(1)!;
        QueueData builder = PlayerContext.Instance.cityData.m_QueueDataMgr.GetQueueItemByID(second.m_ID)!;
        for (int rent = 1; rent <= 2; rent++)
        {
            int diamonds = PlayerContext.UserBase.Diamond;
            _game.Tap(second.m_HummerLock);
            _game.App.Step(0.5);
            Assert.Contains("150 diamonds", BootedGame.MessageBox.m_msg.Text);
            _game.Tap(BootedGame.MessageBox.m_Btn_ok);
            _game.Online.WaitUntil(() => !builder.m_Islocked);
            _game.App.Step();
            Assert.Equal((true, false, false), Faces(second));
            Assert.Equal(diamonds - 150, PlayerContext.UserBase.Diamond);
            second.m_Sleep.Click();
            Assert.Equal(Duration.Full(builder.m_UnlockRestTime), second.m_UnlockTime.m_UnlockTime.m_Time.Text);

            _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(builder.m_UnlockRestTime));
            builder.m_UnlockTimeEvent!.UpdateTime(builder.m_UnlockRestTime);
            _game.App.Step();
            Assert.Equal((false, false, true), Faces(second));
        }
    }

    [Fact]
    public void A_tap_on_a_builder_leads_to_his_work_and_on_an_idle_one_to_what_can_grow()
    {
        _game.App.App.Root.AddAt(new CityScene(), 0);
        CityView view = ConstructionController.Instance!.m_CityView;
        _game.App.Step();
        _game.Tap(First);
        Assert.Same(City.GetSuggestUpgradeBuilding(), view.Selected?.m_Data);

        Warehouse.StartUpgrade(6000, 5000);
        City.m_QueueDataMgr.AddToQueue(Warehouse);
        MainScreenGame.MainScreen.Refresh();
        _game.App.Step(1);
        _game.Tap(First);
        Assert.Same(Warehouse, view.Selected?.m_Data);

        _game.Tap(_game.MainPanel.GetBuildQueueItem(2)!.m_HummerLock);
        _game.App.Step(0.5);
        Assert.Equal("This builder comes with VIP 3.", MainScreenGame.Tip);
    }

    private static (bool Idle, bool Busy, bool Locked) Faces(UI_Build builder) =>
        (builder.m_Sleep.Visible, builder.m_Builder.Visible, builder.m_HummerLock.Visible);

    private bool Pass(int seconds)
    {
        _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(seconds));
        Warehouse.SpeedUp(seconds);
        return false;
    }
}
