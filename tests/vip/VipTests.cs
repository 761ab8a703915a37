using Common;
using Shop;
using VelkGame.LocalServer;
using VelkGame.UI;
using VIP;

namespace VelkGame.Tests;

/// <summary>The VIP levels, their chests, and ways to gain VIP points, with a local server.</summary>
[Collection("Game")]
public sealed class VipTests : IDisposable
{
    private const int Coin = 1401, Medal = 1402, AnyFragment = 1004, SoldierToken = 1002, SweepTicket = 1007;
    private const int Book = 1101, Minutes = 1200, Hour = 1201, Diamond = 1, Coins = 2, ChangePoints = 12;

    /// <summary>With the points for the first login, the player has 560, which is level 2.</summary>
    private readonly MainScreenGame _game = new(game =>
    {
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP, 500);
        game.Save.User.level = 3;
        game.GiveItem(Coin, 1);
        game.GiveItem(Medal, 3);
    });

    private static PlayerContext Player => PlayerContext.Instance;
    private static int Diamonds => PlayerContext.UserBase.Diamond;
    private static UI_VIPPopUps PopUps => Panel<UI_VIPPopUps>(ComDef.VipUI);

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Vip_page_compares_levels_and_chests_contain_what_they_show()
    {
        UI_VIPInfoListPanel levels = Open<UI_VIPView>(ComDef.VipMainUI).m_ListPanel;
        Assert.Equal(15, levels.m_PanelChangeList.ItemCount);
        string page = Page(2).VisibleText();
        Assert.Contains("VIP 2 VIP 3 New Your own builder – Yes", page);
        Assert.Contains("Last minutes free on buildings 7 8 More room for vigor 20 30", page);
        Assert.Contains("Faster research 4% 6%", page);

        OpenChest(Page(2).m_LeftChest, Page(2).m_BtnLeftBuy, 130, (AnyFragment, 8), (SoldierToken, 1), (Hour, 3));
        Assert.Equal((true, false), (Page(2).m_BtnLeftFinished.VisibleInTree, Page(2).m_BtnRightFinished.VisibleInTree));
        OpenChest(Page(2).m_RightChest, Page(2).m_BtnRightBuy, 0,
            (Minutes, 2), (Diamond, 5), (Coins, 2400), (Book, 4), (SweepTicket, 3), (ChangePoints, 12));
        Assert.Equal((false, false), (Page(2).m_BtnLeftBuy.VisibleInTree, Page(2).m_BtnRightBuy.VisibleInTree));

        // Premium chests of lower levels can still be bought, but there's only one free chest a day.
        Tap(levels.m_PanelChangeList.Item(0)!);
        Tap(Page(1).m_BtnRightBuy);
        Assert.Equal("You get the daily chest of VIP 2.", MainScreenGame.Tip);
        OpenChest(Page(1).m_LeftChest, Page(1).m_BtnLeftBuy, 100, (AnyFragment, 6), (SoldierToken, 1), (Hour, 2));
        Tap(levels.m_BtnRight);
        Tap(levels.m_BtnRight);
        Tap(Page(3).m_BtnLeftBuy);
        Assert.Equal("Needs VIP 3", MainScreenGame.Tip);
        Assert.True(PopUps.m_Shop.VisibleInTree);

        UI_VIPInfoPanelItem Page(int level) => (UI_VIPInfoPanelItem)levels.GetPage(level)!;
    }

    [Fact]
    public void Vip_items_give_the_points_and_levels_shown()
    {
        UI_ShopPanel market = Open<UI_ShopPanel>(ComDef.ShopUI, ("Tag", (int)EMShopTagType.VIP));
        Assert.Contains("560/1400", market.VisibleText());
        Tap(market.m_BtnGetVIPPoint);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.VipUI));
        UI_VIPShop shop = PopUps.m_Shop;
        int diamonds = Diamonds;
        Tap(Item(0).m_Use);
        Assert.Equal("VIP points +50", MainScreenGame.Tip);
        Assert.Equal((610, 0, diamonds), (Player.vipData.m_VIPExp, CountItems(Coin), Diamonds));
        Tap(Item(0).m_Buy);
        ConfirmPrice(50);
        Assert.Equal((660, 0, diamonds - 50), (Player.vipData.m_VIPExp, CountItems(Coin), Diamonds));
        Assert.Contains("660/1400", shop.VisibleText());

        Tap(Item(1).m_ContinuityUse);
        Tap(PopUps.m_Choose.m_SliderNum);
        Tap(PopUps.m_Choose.m_Add);
        Tap(PopUps.m_Choose.m_Minus);
        Assert.Contains("VIP 2 (17%) VIP 3 (16%) 2/3", PopUps.m_Choose.VisibleText());
        Tap(PopUps.m_Choose.m_BtnUse);
        Assert.Equal((1660, 1, 3), (Player.vipData.m_VIPExp, CountItems(Medal), Player.vipData.m_VIPLevel));
        Assert.Contains("VIP 2 VIP 3", PopUps.m_LevelUp.VisibleText());
        Tap(PopUps.m_LevelUp.m_BtnCurrInfo);
        Assert.Equal(2, Panel<UI_VIPView>(ComDef.VipMainUI).m_ListPanel.m_PanelChangeList.SelectedIndex);

        UI_VIPPointItem Item(int row) => (UI_VIPPointItem)shop.m_ItemList.Item(row)!;
    }

    [Fact]
    public void Player_without_diamonds_for_vip_points_is_sent_to_the_shop()
    {
        UI_VIPView vip = Open<UI_VIPView>(ComDef.VipMainUI);
        Player.InitAllItem4Server(new());
        Player.UpdateCurrencyManager4Server(new() { currency = { new() { type = CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND } } });
        Tap(vip.m_BtnGetPoint);
        Tap(((UI_VIPPointItem)PopUps.m_Shop.m_ItemList.Item(0)!).m_Buy);
        Tap(BootedGame.MessageBox.m_Btn_ok);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.ShopUI));
        Assert.False(UIManager.Instance.IsUIShow(ComDef.VipUI));
    }

    [Fact]
    public void Vip_items_are_not_wasted_beyond_the_highest_level()
    {
        // The highest level is 400 points away, and a medal is worth 500.
        _game.Online.Server.Edit(game => game.Give(CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP, 123_600 - Player.vipData.m_VIPExp));
        Player.GetVIPInfo();
        _game.Online.WaitUntil(() => Player.vipData.m_VIPExp == 123_600);
        UI_VIPShop shop = Open<UI_VIPPopUps>(ComDef.VipUI, ("ExpShop", 1)).m_Shop;
        Tap(((UI_VIPPointItem)shop.m_ItemList.Item(1)!).m_ContinuityUse);
        Tap(PopUps.m_Choose.m_Add);
        Assert.Contains("VIP 15 (MAX) 1/1", PopUps.m_Choose.VisibleText());
        Tap(PopUps.m_Choose.m_BtnUse);
        Assert.Equal((15, 2), (Player.vipData.m_VIPLevel, CountItems(Medal)));
        Tap(PopUps.m_LevelUp.m_buttonClose);
        Tap(((UI_VIPPointItem)shop.m_ItemList.Item(0)!).m_Use);
        Assert.Equal(("Maximum reached", 1), (MainScreenGame.Tip, CountItems(Coin)));
    }

    [Fact]
    public void Escape_closes_the_daily_greeting()
    {
        Open<UI_VIPPopUps>(ComDef.VipUI, ("Login", 3));
        _game.App.Step(0.5).Press(Key.Escape);
        _game.App.Step(0.5);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.VipUI));
    }

    [Fact]
    public void New_vip_level_unlocks_its_chests_immediately()
    {
        UI_VIPView vip = Open<UI_VIPView>(ComDef.VipMainUI, ("Open", 1));
        Player.vipModel.UseExpItem(Medal, 3);
        _game.Online.WaitUntil(() => Player.vipData.m_VIPLevel == 3);
        _game.App.Step(1.5);
        UI_VIPPopUps popUps = Panel<UI_VIPPopUps>(ComDef.VipUI);
        Assert.Equal("VIP 3", popUps.m_LevelUp.m_AfterLevel.Text);
        // Level 3 unlocks an additional builder.
        _game.Online.WaitUntil(() => Player.cityData.m_QueueDataMgr.GetVIPUnlockQueueData() is not { m_Islocked: true });
        _game.Tap(popUps.m_LevelUp.m_buttonClose);

        int diamonds = PlayerContext.UserBase.Diamond;
        vip.m_ListPanel.ShowLevel(3);
        _game.App.Step(0.5);
        _game.Tap(Page().m_BtnRightBuy);
        _game.Online.WaitUntil(() => Page().m_BtnRightFinished.Visible);
        Assert.Equal(diamonds + 5, PlayerContext.UserBase.Diamond);
        // The premium chest can still be bought, even after the data has been loaded again.
        _game.Online.Send<Server.SetVipInfoReply>(new Client.ClientMessage { setVipInfo = new() });
        _game.App.Step(0.5);
        Assert.Equal((false, true), (Page().m_BtnLeftFinished.Visible, Page().m_BtnRightFinished.Visible));

        UI_VIPInfoPanelItem Page() => (UI_VIPInfoPanelItem)vip.m_ListPanel.GetPage(3)!;
    }

    [Fact]
    public void Vip_page_shows_a_level_gained_since_the_last_visit()
    {
        var vip = Open<UI_VIPView>(ComDef.VipMainUI);
        UIManager.Instance.CloseUI(ComDef.VipMainUI);
        Player.vipModel.UseExpItem(Medal, 2);
        _game.Online.WaitUntil(() => Player.vipData.m_VIPLevel == 3);
        _game.App.Step(0.5);
        Open<UI_VIPView>(ComDef.VipMainUI);
        Assert.Equal("3", vip.m_Level.Text);
    }

    [Fact]
    public void Daily_vip_points_and_chests_arrive_at_midnight_during_play()
    {
        ServerClock clock = _game.Online.Server.Clock;
        TimeSpan untilMidnight = TimeSpan.FromDays(1) - TimeUtils.GetDateTimeBySeconds(clock.Now).TimeOfDay;
        // With one more point, the player reaches level 3, which unlocks an additional builder.
        _game.Online.Server.Edit(game => game.Give(CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP, 1399 - Player.vipData.m_VIPExp));
        clock.Advance(untilMidnight - TimeSpan.FromSeconds(5));
        _game.Online.Send<Server.GetVigorPointReply>(new Client.ClientMessage { getVigorPoint = new() });
        // The server's clock may be slightly behind the client's.
        clock.Advance(TimeSpan.FromSeconds(-1));
        _game.App.Step(10);
        Assert.Equal((2, 3), (Player.vipData.m_LoginDays, Player.vipData.m_VIPLevel));
        Assert.False(Player.cityData.m_QueueDataMgr.GetVIPUnlockQueueData()!.m_Islocked);
        Assert.Contains("VIP points today: +70 Days in a row: 2 VIP points tomorrow: +80", PopUps.VisibleText());
        Tap(PopUps.m_Points.m_buttonClose);
        Assert.Contains("VIP 2 VIP 3", PopUps.VisibleText());
    }

    /// <summary>Opens a chest, and checks that the player receives the contents shown for the price shown.</summary>
    private void OpenChest(Node chest, Node take, int price, params (int Item, int Count)[] content)
    {
        Tap(chest);
        Assert.Equal(content, Shown(PopUps.m_Chest.m_ChestInfo.m_ChestInfoList.Children.Cast<UI_ChestInfoItem>()
            .Select(line => line.m_itemcell)));
        Tap(PopUps.m_Chest.m_Confirm);
        int diamonds = Diamonds;
        int[] before = [.. content.Select(part => CountItems(part.Item))];
        Tap(take);
        if (price > 0)
        {
            ConfirmPrice(price);
            Assert.Equal(diamonds - price, Diamonds);
        }
        Assert.Equal(content, content.Select((part, i) => (part.Item, CountItems(part.Item) - before[i])));
        Assert.Equal(content, Shown(Panel<UI_ObtainingItems>(ComDef.ObtainingItems).m_ItemList.Children.Cast<UI_ItemCell2>()
            .Select(cell => cell.m_Btn_ItemCell)));
        UIManager.Instance.CloseUI(ComDef.ObtainingItems);

        static IEnumerable<(int, int)> Shown(IEnumerable<UI_ItemCell> cells) =>
            cells.Select(cell => (cell._configId, int.Parse(cell.m_Count.Text)));
    }

    private static int CountItems(int item) => Player.cityData.GetItemCurrCount(item);

    /// <summary>Checks the price in the message box, and confirms it.</summary>
    private void ConfirmPrice(int price)
    {
        Assert.Equal($"Buy this for {price} ?", BootedGame.MessageBox.m_msg.VisibleText());
        Tap(BootedGame.MessageBox.m_Btn_ok);
    }

    private void Tap(Node node)
    {
        _game.Tap(node);
        _game.App.Step(1);
    }

    private TPanel Open<TPanel>(string screen, params (string, object?)[] parameters) where TPanel : Component
    {
        UIManager.Instance.Open(screen, push: true, parameters);
        _game.App.Step(1);
        return Panel<TPanel>(screen);
    }
}
