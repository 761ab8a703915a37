/*
 * Plays through the VIP screens by tapping controls in a running MainScreenGame, then compares the
 * visible texts with the player's data. Every test starts from the same prepared save, and their
 * expected numbers build on its points, coin and medals. Open and Tap advance the app before they
 * return, so most results can be checked at once, and WaitUntil covers those that depend on an
 * answer from the server. OpenChest and ConfirmPrice check a whole purchase, from the contents
 * shown to what was paid and received.
 */
using Common;
using Shop;
using VelkGame.LocalServer;
using VelkGame.UI;
using VIP;

namespace VelkGame.Tests;

/// <summary>Tests the VIP levels, their chests, and the ways to gain VIP points, with a local server.</summary>
[Collection("Game")]
public sealed class VipTests : IDisposable
{
    /// <summary>
    /// Item IDs as the cells carry them in _configId, so the contents of a chest can be compared
    /// with what the screen shows.
    /// </summary>
    private const int Coin = 1401, Medal = 1402, AnyFragment = 1004, SoldierToken = 1002, SweepTicket = 1007;
    private const int Book = 1101, Minutes = 1200, Hour = 1201, Diamond = 1, Coins = 2, ChangePoints = 12;

    /// <summary>Rows of the VIP coin and the VIP medal in the list of items that give VIP points.</summary>
    private const int CoinRow = 0, MedalRow = 1;

    /// <summary>
    /// The player starts with 500 VIP points and gets 60 for the first login. With 560 points, they're at VIP level 2.
    /// </summary>
    private readonly MainScreenGame _game = new(game =>
    {
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP, 500);
        game.Save.User.level = 3;
        // The tests count on exactly one coin and three medals: using the coin leaves none, and
        // using two medals leaves one.
        game.GiveItem(Coin, 1);
        game.GiveItem(Medal, 3);
    });

    private static PlayerContext Player => PlayerContext.Instance;
    private static VIPDataMgr Vip => Player.vipData;
    private static int Diamonds => PlayerContext.UserBase.Diamond;
    /// <summary>
    /// The shop for points, the choice of a number, the chest contents and the level-up message are
    /// all parts of this one panel.
    /// </summary>
    private static UI_VIPPopUps PopUps => Panel<UI_VIPPopUps>(ComDef.VipUI);
    private static UI_VIPInfoListPanel Levels => Panel<UI_VIPView>(ComDef.VipMainUI).m_ListPanel;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Vip_page_compares_the_privileges_of_two_consecutive_levels()
    {
        Open<UI_VIPView>(ComDef.VipMainUI);
        // One entry per level, the highest being 15.
        Assert.Equal(15, Levels.m_PanelChangeList.ItemCount);
        string page = GetPage(2).VisibleText();
        // The visible texts are joined by spaces, so a single string checks a privilege's name
        // together with its values at both levels.
        Assert.Contains("VIP 2 VIP 3 New Your own builder – Yes", page);
        Assert.Contains("Last minutes free on buildings 7 8 More room for vigor 20 30", page);
        Assert.Contains("Faster research 4% 6%", page);
    }

    [Fact]
    public void Vip_chests_contain_the_items_shown()
    {
        Open<UI_VIPView>(ComDef.VipMainUI);
        UI_VIPInfoPanelItem page = GetPage(2);
        OpenChest(page.m_LeftChest, page.m_BtnLeftBuy, price: 110, (AnyFragment, 8), (SoldierToken, 1), (Hour, 3));
        // Buying the left chest must not mark the right one as opened.
        Assert.True(page.m_BtnLeftFinished.VisibleInTree);
        Assert.False(page.m_BtnRightFinished.VisibleInTree);

        OpenChest(page.m_RightChest, page.m_BtnRightBuy, price: 0,
            (Minutes, 2), (Diamond, 5), (Coins, 2400), (Book, 4), (SweepTicket, 3), (ChangePoints, 12));
        Assert.False(page.m_BtnLeftBuy.VisibleInTree);
        Assert.False(page.m_BtnRightBuy.VisibleInTree);
    }

    [Fact]
    public void Lower_vip_levels_have_a_premium_chest_but_no_daily_chest()
    {
        Open<UI_VIPView>(ComDef.VipMainUI);
        // The list counts from 0, so entry 0 is level 1.
        Tap(Levels.m_PanelChangeList.Item(0)!);
        UI_VIPInfoPanelItem page = GetPage(1);
        // Only a tip appears, because the daily chest belongs to the player's current level, 2.
        // The premium chest of level 1 is still for sale.
        Tap(page.m_BtnRightBuy);
        Assert.Equal("You get the daily chest of VIP 2.", MainScreenGame.Tip);
        OpenChest(page.m_LeftChest, page.m_BtnLeftBuy, price: 82, (AnyFragment, 6), (SoldierToken, 1), (Hour, 2));
    }

    [Fact]
    public void Tapping_a_locked_chest_shows_where_to_get_vip_points()
    {
        Open<UI_VIPView>(ComDef.VipMainUI);
        // The page opens at the player's level, 2, so one tap to the right leads to level 3, which
        // is locked.
        Tap(Levels.m_BtnRight);
        Tap(GetPage(3).m_BtnLeftBuy);
        Assert.Equal("Needs VIP 3", MainScreenGame.Tip);
        Assert.True(PopUps.m_Shop.VisibleInTree);
    }

    [Fact]
    public void Vip_tab_of_the_shop_shows_the_vip_points()
    {
        UI_ShopPanel shop = Open<UI_ShopPanel>(ComDef.ShopUI, ("Tag", (int)EMShopTagType.VIP));
        // Level 3 starts at 1400 points.
        Assert.Contains("560/1400", shop.VisibleText());
        Tap(shop.m_BtnGetVIPPoint);
        Assert.True(PopUps.m_Shop.VisibleInTree);
    }

    [Fact]
    public void Vip_coins_give_vip_points_when_used_or_bought()
    {
        OpenPointShop();
        int diamonds = Diamonds;
        // The player owns a coin, so this costs no diamonds.
        Tap(GetItem(CoinRow).m_Use);
        Assert.Equal("VIP points +50", MainScreenGame.Tip);
        Assert.Equal(610, Vip.m_VIPExp);
        Assert.Equal(0, CountItems(Coin));
        Assert.Equal(diamonds, Diamonds);

        // No coin is left, so one is bought for 50 diamonds and used at once: the points rise from
        // 610 to 660 and the number of coins stays 0.
        Tap(GetItem(CoinRow).m_Buy);
        ConfirmPrice(50);
        Assert.Equal(660, Vip.m_VIPExp);
        Assert.Equal(0, CountItems(Coin));
        Assert.Equal(diamonds - 50, Diamonds);
        Assert.Contains("660/1400", PopUps.m_Shop.VisibleText());
    }

    [Fact]
    public void Using_several_vip_medals_leads_to_the_level_that_the_pop_up_predicted()
    {
        OpenPointShop();
        Tap(GetItem(MedalRow).m_ContinuityUse);
        // Taps each of the controls that change the number. Together they must end at 2 of the 3
        // medals.
        Tap(PopUps.m_Choose.m_SliderNum);
        Tap(PopUps.m_Choose.m_Add);
        Tap(PopUps.m_Choose.m_Minus);
        Assert.Contains("VIP 2 (6%) VIP 3 (10%) 2/3", PopUps.m_Choose.VisibleText());

        Tap(PopUps.m_Choose.m_BtnUse);
        // 560 points and two medals of 500 make 1560, which is past the 1400 for level 3.
        Assert.Equal(1560, Vip.m_VIPExp);
        Assert.Equal(3, Vip.m_VIPLevel);
        Assert.Equal(1, CountItems(Medal));
        Assert.Contains("VIP 2 VIP 3", PopUps.m_LevelUp.VisibleText());

        Tap(PopUps.m_LevelUp.m_BtnCurrInfo);
        // Index 2 is level 3, the one just reached.
        Assert.Equal(2, Levels.m_PanelChangeList.SelectedIndex);
    }

    [Fact]
    public void Player_who_cannot_afford_vip_points_is_sent_to_the_shop()
    {
        UI_VIPView vip = Open<UI_VIPView>(ComDef.VipMainUI);
        // Empties only the client's data: no items, and a diamond entry without an amount. The
        // player then has neither a coin to use nor diamonds to buy one.
        Player.InitAllItem4Server(new());
        Player.UpdateCurrencyManager4Server(new() { currency = { new() { type = CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND } } });
        Tap(vip.m_BtnGetPoint);
        Tap(GetItem(CoinRow).m_Buy);
        Tap(BootedGame.MessageBox.m_Btn_ok);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.ShopUI));
        // The pop-up has to make way for the shop.
        Assert.False(UIManager.Instance.IsUIShow(ComDef.VipUI));
    }

    [Fact]
    public void Vip_items_cannot_be_used_beyond_the_highest_level()
    {
        // The highest level is 400 points away, and a medal is worth 500.
        const int points = 123_600;
        // Give adds points, so only the difference from the current number is passed.
        _game.Online.Server.Edit(game => game.Give(CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP, points - Vip.m_VIPExp));
        // The client doesn't learn of a change made directly on the server until it asks, and the
        // pop-up would calculate with the old points.
        Player.GetVIPInfo();
        _game.Online.WaitUntil(() => Vip.m_VIPExp == points);

        OpenPointShop();
        Tap(GetItem(MedalRow).m_ContinuityUse);
        Tap(PopUps.m_Choose.m_Add);
        // A single medal covers the missing 400 points, so the choice stops at 1, although the
        // player owns three.
        Assert.Contains("VIP 15 (MAX) 1/1", PopUps.m_Choose.VisibleText());
        Tap(PopUps.m_Choose.m_BtnUse);
        Assert.Equal(15, Vip.m_VIPLevel);
        Assert.Equal(2, CountItems(Medal));

        Tap(PopUps.m_LevelUp.m_buttonClose);
        Tap(GetItem(CoinRow).m_Use);
        Assert.Equal("Maximum reached", MainScreenGame.Tip);
        // A refused coin must not be used up.
        Assert.Equal(1, CountItems(Coin));
    }

    [Fact]
    public void Escape_closes_the_pop_up_with_the_daily_login_points()
    {
        Open<UI_VIPPopUps>(ComDef.VipUI, ("Login", 3));
        // The first half second lets the pop-up appear before the key is pressed, the second one
        // lets it close.
        _game.App.Step(0.5).Press(Key.Escape);
        _game.App.Step(0.5);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.VipUI));
    }

    [Fact]
    public void New_vip_level_unlocks_a_builder_and_chests_immediately()
    {
        Open<UI_VIPView>(ComDef.VipMainUI);
        ReachLevel3();
        _game.App.Step(1.5);
        Assert.Equal("VIP 3", PopUps.m_LevelUp.m_AfterLevel.Text);
        // The builder is unlocked by a separate answer, which can come later than the new level.
        // The condition also holds if there is no locked queue left to return.
        _game.Online.WaitUntil(() => Player.cityData.m_QueueDataMgr.GetVIPUnlockQueueData() is not { m_Islocked: true });
        Tap(PopUps.m_LevelUp.m_buttonClose);

        int diamonds = Diamonds;
        Levels.ShowLevel(3);
        _game.App.Step(0.5);
        Tap(GetPage(3).m_BtnRightBuy);
        _game.Online.WaitUntil(() => GetPage(3).m_BtnRightFinished.Visible);
        // The daily chest is free and contains 5 diamonds, so the balance goes up.
        Assert.Equal(diamonds + 5, Diamonds);

        // The premium chest can still be bought, even after the VIP data has been loaded again.
        _game.Online.Send<Server.SetVipInfoReply>(new Client.ClientMessage { setVipInfo = new() });
        _game.App.Step(0.5);
        Assert.False(GetPage(3).m_BtnLeftFinished.Visible);
        Assert.True(GetPage(3).m_BtnRightFinished.Visible);
    }

    [Fact]
    public void Vip_page_shows_a_level_gained_since_the_last_visit()
    {
        UI_VIPView vip = Open<UI_VIPView>(ComDef.VipMainUI);
        UIManager.Instance.CloseUI(ComDef.VipMainUI);
        ReachLevel3();
        _game.App.Step(0.5);
        Open<UI_VIPView>(ComDef.VipMainUI);
        // Reads the panel returned by the first visit, which works because closing the screen
        // keeps the panel for the next time.
        Assert.Equal("3", vip.m_Level.Text);
    }

    [Fact]
    public void Player_gets_the_daily_vip_points_if_the_game_is_running_at_midnight()
    {
        // One more point leads to level 3, which unlocks an additional builder.
        _game.Online.Server.Edit(game => game.Give(CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP, 1399 - Vip.m_VIPExp));
        ServerClock clock = _game.Online.Server.Clock;
        // Midnight by the server's time zone, in which GetDateTimeBySeconds gives the date.
        TimeSpan untilMidnight = TimeSpan.FromDays(1) - TimeUtils.GetDateTimeBySeconds(clock.Now).TimeOfDay;
        // Stops 5 seconds short, so that the day changes while the game is running and not within
        // the jump.
        clock.Advance(untilMidnight - TimeSpan.FromSeconds(5));
        // Lets the client take over the new time before midnight comes.
        _game.Online.WaitForReplies();
        // The server's clock may be slightly behind the client's.
        clock.Advance(TimeSpan.FromSeconds(-1));
        // After the step back, 6 seconds are left until midnight, so 10 are enough to pass it.
        _game.App.Step(10);

        Assert.Equal(2, Vip.m_LoginDays);
        // The 70 points of the second day bring 1399 to 1469, past the 1400 for level 3.
        Assert.Equal(3, Vip.m_VIPLevel);
        Assert.False(Player.cityData.m_QueueDataMgr.GetVIPUnlockQueueData()!.m_Islocked);
        Assert.Contains("VIP points today: +70 Days in a row: 2 VIP points tomorrow: +80", PopUps.VisibleText());
        // The message about the new level waits until the one about the points is closed.
        Tap(PopUps.m_Points.m_buttonClose);
        Assert.Contains("VIP 2 VIP 3", PopUps.VisibleText());
    }

    /// <summary>
    /// Checks the list of a chest's contents, then opens the chest and checks what the player pays and receives.
    /// </summary>
    private void OpenChest(Node chest, Node openButton, int price, params (int Item, int Count)[] contents)
    {
        // The contents must be given in the order of the rows, because the lists are compared
        // entry by entry. For a chest with a price they must not include diamonds, which would
        // upset the check of what was paid.
        Tap(chest);
        var rows = PopUps.m_Chest.m_ChestInfo.m_ChestInfoList.Children.Cast<UI_ChestInfoItem>();
        Assert.Equal(contents, rows.Select(row => ReadCell(row.m_itemcell)));
        Tap(PopUps.m_Chest.m_Confirm);

        int diamonds = Diamonds;
        // Counted into an array now. A query without it would run only after the chest is opened
        // and find no difference.
        int[] oldCounts = [.. contents.Select(content => CountItems(content.Item))];
        Tap(openButton);
        // A free chest opens without a message box, so there is nothing to confirm.
        if (price > 0)
        {
            ConfirmPrice(price);
            Assert.Equal(diamonds - price, Diamonds);
        }
        Assert.Equal(contents, contents.Select((content, i) => (content.Item, CountItems(content.Item) - oldCounts[i])));

        var rewards = Panel<UI_ObtainingItems>(ComDef.ObtainingItems).m_ItemList.Children.Cast<UI_ItemCell2>();
        Assert.Equal(contents, rewards.Select(reward => ReadCell(reward.m_Btn_ItemCell)));
        // Closed so that the window doesn't cover what is tapped next.
        UIManager.Instance.CloseUI(ComDef.ObtainingItems);

        static (int Item, int Count) ReadCell(UI_ItemCell cell) => (cell._configId, int.Parse(cell.m_Count.Text));
    }

    private static int CountItems(int item) => Player.cityData.GetItemCurrCount(item);

    /// <summary>
    /// Takes a level, which counts from 1, unlike the indexes of the lists. The page has to exist
    /// already.
    /// </summary>
    private static UI_VIPInfoPanelItem GetPage(int level) => (UI_VIPInfoPanelItem)Levels.GetPage(level)!;

    private static UI_VIPPointItem GetItem(int row) => (UI_VIPPointItem)PopUps.m_Shop.m_ItemList.Item(row)!;

    private void OpenPointShop() => Open<UI_VIPPopUps>(ComDef.VipUI, ("ExpShop", 1));

    /// <summary>
    /// Two medals take the player from 560 to 1560 points and leave one medal. The level comes with
    /// the server's answer, so the method waits for it.
    /// </summary>
    private void ReachLevel3()
    {
        Player.vipModel.UseExpItem(Medal, count: 2);
        _game.Online.WaitUntil(() => Vip.m_VIPLevel == 3);
    }

    /// <summary>Checks the price in the message box, and confirms it.</summary>
    private void ConfirmPrice(int price)
    {
        Assert.Equal($"Buy this for {price} ?", BootedGame.MessageBox.m_msg.VisibleText());
        Tap(BootedGame.MessageBox.m_Btn_ok);
    }

    private void Tap(Node node)
    {
        // The second after each tap gives the reply and the animations time to finish, so that
        // callers can check the result directly.
        _game.Tap(node);
        _game.App.Step(1);
    }

    private TPanel Open<TPanel>(string screen, params (string, object?)[] parameters) where TPanel : Component
    {
        // The panel is looked up only after a step, when the screen has had time to open.
        UIManager.Instance.Open(screen, push: true, parameters);
        _game.App.Step(1);
        return Panel<TPanel>(screen);
    }
}
