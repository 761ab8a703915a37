/*
 * Plays through the shop, packs of vigor and tickets, VIP items, limited offers and the
 * first-purchase reward against a server in the same process. Tests act through the screens, or
 * call the models directly where timing or an outdated offer matters, and then wait until the
 * client's data shows the server's reply. Several tests use the server's Faults, ServerSilence and
 * the adjustable clock to make replies late or missing or to pass the daily reset. The amounts
 * given to the player at the start are the basis for many expected numbers.
 */
using Common;
using Server;
using Shop;
using VelkGame.LocalServer;
using VelkGame.UI;
using static Common.CURRENCY_TYPE;

namespace VelkGame.Tests;

/// <summary>Tests the shop, limited-time offers and the reward for the first purchase, with a local server.</summary>
[Collection("Game")]
public sealed class ShopTests : IDisposable
{
    /// <summary>
    /// Item IDs. The player starts with medals but is given no coins, so using a coin costs
    /// diamonds.
    /// </summary>
    private const int VipCoin = 1401, VipMedal = 1402;
    /// <summary>
    /// Amounts the player starts with. The arena coins pay for exactly five fragments at 200 each,
    /// and one test depends on that.
    /// </summary>
    private const int ArenaCoins = 1000, Fragments = 5;

    /// <summary>Positions of offers on the shop's general tab, starting with 0.</summary>
    private const int HourglassSlot = 2, BookSlot = 3, HeroTokenSlot = 9;

    private readonly MainScreenGame _game = new(game =>
    {
        game.Give(CURRENCY_TYPE_DIAMOND, 10_000);
        game.Give(CURRENCY_TYPE_PVP_MONEY, ArenaCoins);
        game.GiveItem(VipMedal, 3);
        game.GiveItem(ProgressionRules.UniversalFragment, Fragments);
    });

    private static PlayerContext Player => PlayerContext.Instance;
    /// <summary>
    /// Reads the current balance on each access, so tests must copy it to a variable before a
    /// purchase to have something to compare with.
    /// </summary>
    private static int Diamonds => PlayerContext.UserBase.Diamond;

    /// <summary>The pop-up in which players select how many times to buy an offer.</summary>
    private static UI_ShopBuyItemPanel PurchasePopUp => Panel<UI_ShopBuyItemPanel>(ComDef.ShopBuyItemUI);

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Unknown_tab_number_opens_the_general_tab_of_the_shop()
    {
        const int unknownTab = 7;
        UI_ShopPanel shop = Open<UI_ShopPanel>(ComDef.ShopUI, ("Tag", unknownTab));
        Assert.True(shop.m_GeneralPanel.Visible);
        // Showing the general tab isn't enough: its offers must also be requested, although the
        // number passed was a different one.
        _game.Online.WaitUntil(() => shop.m_GeneralPanel.m_ShopList.ItemCount > 0);
    }

    [Fact]
    public void Shop_tab_already_has_its_offers_when_it_appears()
    {
        UI_ShopPanel shop = Open<UI_ShopPanel>(ComDef.ShopUI);
        _game.App.Step(1);
        _game.Tap(shop.m_ArenaBtn);
        // There is no wait for a reply after the tap, so the offers must have been loaded while
        // the general tab was still showing.
        Assert.True(shop.m_ArenaPanel.m_ShopList.ItemCount > 0);
    }

    [Fact]
    public void Buying_the_whole_stock_marks_the_offer_as_sold_out()
    {
        Open<UI_ShopPanel>(ComDef.ShopUI);
        UI_ShopItem hourglass = ScrollToOffer(HourglassSlot);
        int itemId = hourglass.m_ItemCell._configId;
        int itemCount = Player.GetItemNumByConfigID(itemId);
        // PayNum is the price of a single purchase, and the whole stock consists of ten.
        int price = 10 * Player.shopModel.GetGroups(EMShopTagType.General)[0].ShopItemList[HourglassSlot].PayNum;
        int diamonds = Diamonds;

        Tap(hourglass.m_Btn_Shop);
        // The pop-up starts at 1, so nine taps select 10. The plain _game.Tap avoids the extra
        // second that this class's own Tap adds each time.
        for (int count = 1; count < 10; count++) _game.Tap(PurchasePopUp.m_Add);
        Tap(PurchasePopUp.m_BtnUse);
        Confirm($"Buy this for {price} ?");

        _game.Online.WaitUntil(() => Player.GetItemNumByConfigID(itemId) == itemCount + 10);
        Assert.Equal(diamonds - price, Diamonds);
        Assert.Contains("+10", MainScreenGame.Tip);
        // The offer may be redrawn later than the items arrive, so the lock has a wait of its own.
        _game.Online.WaitUntil(() => hourglass.m_LockGroup.Visible);
        Assert.Equal("Sold out", hourglass.m_LockTips.Text);
    }

    [Fact]
    public void Player_cannot_select_more_items_than_they_can_afford()
    {
        Open<UI_ShopPanel>(ComDef.ShopUI);
        Tap(ScrollToOffer(HeroTokenSlot).m_Btn_Shop);
        // The tap on the middle of the slider selects about half of the 37 affordable tokens, and
        // the next one adds another. The result is 20 tokens, which cost 5600 at 280 each.
        Tap(PurchasePopUp.m_SliderNum);
        Tap(PurchasePopUp.m_Add);
        Assert.Contains(
            "Hero Draw Token Pays for a lucky draw of heroes. 20/37 Amount: 20 5600", PurchasePopUp.VisibleText());

        Tap(PurchasePopUp.m_buttonClose);
        Assert.False(IsOpen(ComDef.ShopBuyItemUI));
    }

    [Fact]
    public void Player_can_spend_their_last_arena_coins()
    {
        const int fragmentSlot = 1;
        UI_ShopListItem arenaTab = OpenArenaTab();
        Tap(((UI_ShopItem)arenaTab.m_ShopList.Item(fragmentSlot)!).m_Btn_Shop);
        // Four taps raise the amount from 1 to 5, and 5 × 200 is exactly the player's 1000 arena
        // coins. A price equal to the balance must still be accepted.
        for (int count = 1; count < 5; count++) _game.Tap(PurchasePopUp.m_Add);
        Tap(PurchasePopUp.m_BtnUse);
        Confirm($"Buy this for {ArenaCoins} ?");
        _game.Online.WaitUntil(() => Player.GetCurrencyNumById((int)CURRENCY_TYPE_PVP_MONEY) == 0);
    }

    [Fact]
    public void Tapping_an_unaffordable_offer_shows_the_missing_amount()
    {
        Open<UI_ShopPanel>(ComDef.ShopUI);
        UI_ShopItem book = ScrollToOffer(BookSlot);
        // The first purchase succeeds and uses up food. The second tap must then be refused before
        // the pop-up opens.
        Tap(book.m_Btn_Shop);
        Tap(PurchasePopUp.m_BtnUse);
        Confirm();
        _game.App.Step(1);

        Tap(book.m_Btn_Shop);
        Assert.Equal("Still missing: 3000 Food", MainScreenGame.Tip);
        Assert.False(IsOpen(ComDef.ShopBuyItemUI));
    }

    [Fact]
    public void Locked_offers_show_their_price_and_requirement()
    {
        UI_ShopPanel shop = Open<UI_ShopPanel>(ComDef.ShopUI);
        Tap(shop.m_ArenaBtn);
        // The player starts in the lowest league and without an alliance, so both tabs contain
        // locked offers, each with its own kind of requirement.
        Assert.Contains("Hero Draw Token 2800 Needs Silver", shop.m_ArenaPanel.VisibleText());
        Tap(shop.m_AllianceBtn);
        Assert.Contains("Hero Draw Token 2800 Needs Alliance Hall Lv.10", shop.m_AlliancePanel.VisibleText());
    }

    [Fact]
    public void Tapping_a_locked_vip_offer_shows_where_to_get_vip_points()
    {
        UI_ShopPanel shop = Open<UI_ShopPanel>(ComDef.ShopUI);
        Tap(shop.m_VIPBtn);
        // The full price is 75. Discounts of 20, 30 and 50 percent make it 60, 52.5 and 37.5, and
        // the fractions are dropped, which leaves 60, 52 and 37.
        var hourglass = (UI_ShopItem)shop.m_VIPPanel.m_ShopList.Item(0)!;
        // The discount is random.
        Assert.Contains(hourglass.VisibleText(), (string[])
        [
            "1h 5 Hourglass 75 Needs VIP 1", "1h 5 Hourglass 60 Needs VIP 1 −20%",
            "1h 5 Hourglass 52 Needs VIP 1 −30%", "1h 5 Hourglass 37 Needs VIP 1 −50%",
        ]);

        Tap(hourglass.m_Btn_Shop);
        Assert.Equal("Needs VIP 1", MainScreenGame.Tip);
        Assert.True(IsOpen(ComDef.VipUI));
    }

    [Fact]
    public void Shop_that_is_open_at_midnight_loads_new_offers()
    {
        UI_ShopPanel shop = Open<UI_ShopPanel>(ComDef.ShopUI);
        Tap(shop.m_ArenaBtn);
        Assert.Contains("Resets in 11h 59m", shop.m_ArenaPanel.VisibleText());
        // The offers have just under twelve hours left, so this jump passes their reset. Only
        // newly loaded offers can then show almost a full day.
        _game.Online.AdvanceTime(TimeSpan.FromHours(12));
        _game.App.Step(5);
        Assert.Contains("Resets in 23h 59m", shop.m_ArenaPanel.VisibleText());
    }

    [Fact]
    public void Shop_opened_just_before_midnight_loads_new_offers_even_if_the_old_ones_arrive_late()
    {
        OpenArenaTab();
        UIManager.Instance.CloseUI(ComDef.ShopUI);
        _game.Online.AdvanceTime(TimeSpan.FromHours(12) - TimeSpan.FromSeconds(3));
        UI_ShopPanel shop;
        // The shop requests its offers less than about three seconds before the reset, and six
        // seconds pass without a reply. The old offers thus arrive when they have already expired,
        // and the client must request offers again instead of keeping them.
        using (new ServerSilence(_game.Online.Server))
        {
            shop = Open<UI_ShopPanel>(ComDef.ShopUI, ("Tag", (int)EMShopTagType.Arena));
            _game.App.Step(6);
        }
        _game.Online.WaitForReplies();
        _game.App.Step(2);
        Assert.Contains("Resets in 23h 59m", shop.m_ArenaPanel.VisibleText());
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Open_tab_loads_new_offers_even_if_one_of_its_shops_never_has_any(int refreshTime)
    {
        // This shop has no offers, and its reset time lies far in the past. The tab must still
        // show the countdown of its real shop and reload when that one ends.
        var permanentShop = new ShopGroupList { shopId = 99, refreshTime = refreshTime };
        // Runs for each reply and leaves those without offers alone. The extra shop is therefore
        // also part of the reply that brings the new offers.
        _game.Online.Server.Faults.EditReply = reply => reply.getShopGroupInfoReply?.shopGroupList.Add(permanentShop);
        UI_ShopListItem arenaTab = OpenArenaTab();
        _game.App.Step(5);
        Assert.Contains("Resets in 11h 59m", arenaTab.VisibleText());
        _game.Online.AdvanceTime(TimeSpan.FromHours(12));
        _game.App.Step(5);
        Assert.Contains("Resets in 23h 59m", arenaTab.VisibleText());
    }

    [Theory]
    [InlineData(-1, 0)]
    [InlineData(0, 1)]
    public void Offer_is_not_bought_if_its_price_or_amount_has_changed(int priceDifference, int amountDifference)
    {
        ShopItemList offer = LoadHourglassOffer();
        // The offer belongs to the model's own list. Without the copy, the changes below would
        // also alter the data that the purchase is compared with.
        ShopItemList seenOffer = ProtocolSerializer.Clone(offer);
        // The player has seen a price that is 1 too low or an amount that is 1 too high, so buying
        // would give them less than they expect.
        seenOffer.PayNum += priceDifference;
        seenOffer.itemNum += amountDifference;
        int diamonds = Diamonds;
        Buy(seenOffer);
        Assert.Equal("This offer has ended.", MainScreenGame.Tip);
        Assert.Equal(diamonds, Diamonds);
    }

    [Fact]
    public void Offer_cannot_be_bought_while_the_server_is_replacing_it()
    {
        ShopItemList offer = LoadHourglassOffer();
        int diamonds = Diamonds;
        long secondsLeft = Player.shopModel.GetGroups(EMShopTagType.General)[0].refreshTime - EngineUtil.GetServerTime();
        // Stops three seconds before the offers expire. The six seconds below then end three
        // seconds after that, when the new offers have been requested but can't have arrived.
        _game.Online.AdvanceTime(TimeSpan.FromSeconds(secondsLeft - 3));
        using (new ServerSilence(_game.Online.Server))
        {
            // The client requests the new offers two seconds after the old ones have expired.
            _game.App.Step(6);
            Buy(offer);
            Assert.Equal("This offer has ended.", MainScreenGame.Tip);
        }

        // Lets the delayed replies arrive first. Otherwise, a purchase that was sent after all
        // wouldn't show in the balance yet.
        _game.Online.WaitForReplies();
        Assert.Equal(diamonds, Diamonds);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Nothing_is_sold_if_a_slow_server_may_replace_the_offers_first(bool wasAsleep)
    {
        OpenArenaTab();
        ShopGroupList shop = Player.shopModel.GetGroups(EMShopTagType.Arena)[0];
        // Picks an offer without a lock reason, so that the refusal below is due to the time and
        // not to a missing requirement.
        ShopItemList offer = shop.ShopItemList.Find(item => ShopModel.GetLockReason(item) == RESULT.RESULT_SUCCESS)!;
        // An awake client knows that the reset is ten seconds away. In the other case, the clock
        // stays twelve hours before the reset until it is shifted below.
        if (!wasAsleep) _game.Online.AdvanceTime(TimeSpan.FromHours(12) - TimeSpan.FromSeconds(10));
        using (new ServerSilence(_game.Online.Server))
        {
            // While the server is sending this reply, it doesn't process any other requests.
            Player.buyModel.EasyBuyInfo();
            _game.App.Step(0.5);
            // After the computer was asleep, the client doesn't know the server's time until a reply arrives.
            if (wasAsleep) _game.App.App.Clock.ShiftDate(TimeSpan.FromHours(12));
            // This request, like the restock below, has to wait until the server has finished its
            // slow reply.
            Player.shopModel.LoadOffers(EMShopTagType.Arena);
            Player.shopModel.Buy(EMShopTagType.Arena, shop.shopId, offer, count: 1);
            Assert.Equal("This offer has ended.", MainScreenGame.Tip);
            Player.shopModel.ConfirmRestock(EMShopTagType.Arena);
            Confirm("Restock this shelf for 20 Arena Coins?");
            // Moves the server's clock past the reset before it gets to the waiting requests. In
            // the case without sleep, it was ten seconds away.
            _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(10));
        }

        _game.Online.WaitForReplies();
        // Neither the refused purchase nor the confirmed restock may cost a coin.
        Assert.Equal(ArenaCoins, Player.GetCurrencyNumById((int)CURRENCY_TYPE_PVP_MONEY));
    }

    [Fact]
    public void Unchanged_offer_can_still_be_bought_after_the_offers_have_been_reloaded()
    {
        ShopItemList offer = LoadHourglassOffer();
        // The copy stands for an offer the player saw before a reload: the same content in a
        // different object. The purchase must therefore match offers by content and not by
        // reference.
        ShopItemList seenOffer = ProtocolSerializer.Clone(offer);
        int diamonds = Diamonds;
        Buy(seenOffer);
        Assert.Equal(diamonds - seenOffer.PayNum, Diamonds);
        // The purchase is counted in the model's own offer, while the copy keeps the old number.
        Assert.Equal(seenOffer.maxBuyNum - 1, offer.maxBuyNum);
    }

    [Fact]
    public void Restocking_the_alliance_tab_of_the_shop_costs_alliance_coins()
    {
        UI_ShopPanel shop = Open<UI_ShopPanel>(ComDef.ShopUI);
        Tap(shop.m_AllianceBtn);
        Tap(shop.m_AlliancePanel.m_Reset);
        // Only the question is checked. The player was given no alliance coins, and nothing is
        // paid here.
        Assert.Equal("Restock this shelf for 20 Alliance Coins?", BootedGame.Message);
    }

    [Fact]
    public void Player_pays_only_once_after_a_double_tap_on_restock()
    {
        UI_ShopListItem arenaTab = OpenArenaTab();
        var delay = new TaskCompletionSource();
        // Holds back the server's reply until the task is completed, so that the second press
        // falls into the time when the first restock is still under way.
        _game.Online.Server.Faults.BeforeSending = () => delay.Task;
        arenaTab.m_Reset.Press();
        Confirm("Restock this shelf for 20 Arena Coins?");
        arenaTab.m_Reset.Press();
        _game.Online.Server.Faults.BeforeSending = null;
        delay.SetResult();

        // The pattern requires exactly one shop with one restock, so it doesn't match while the
        // list is empty or still has the old offers.
        _game.Online.WaitUntil(() => Player.shopModel.GetGroups(EMShopTagType.Arena) is [{ refreshCount: 1 }]);
        // The second press may or may not have opened another question. If it has, even confirming
        // it must not cost anything.
        if (IsOpen(ComDef.PopUpPanel)) Confirm();
        _game.App.Step(1);
        Assert.Equal(ArenaCoins - 20, Player.GetCurrencyNumById((int)CURRENCY_TYPE_PVP_MONEY));
        // One restock raises the price of the next from 20 to 40. A second payment would have
        // raised it further.
        Assert.EndsWith("Restock 40", arenaTab.VisibleText());
    }

    [Fact]
    public void Player_does_not_pay_more_than_shown_if_the_old_offers_reappear_during_a_restock()
    {
        OpenArenaTab();
        UIManager.Instance.CloseUI(ComDef.ShopUI);
        _game.App.Step(1);

        // The server sends the reply to the restock some time after the one with the old offers.
        TaskCompletionSource oldOffers = new(), newOffers = new();
        // Contains one task for each expected reply: the first reply waits for oldOffers, the
        // second for newOffers.
        Queue<Task> delays = new([oldOffers.Task, newOffers.Task]);
        _game.Online.Server.Faults.BeforeSending = () => delays.Dequeue();
        // The offers from the first visit are still there, so this returns although the new reply
        // is being held back.
        UI_ShopListItem arenaTab = OpenArenaTab();
        // Otherwise, the server could answer both requests together.
        WaitForServer(remainingDelays: 1);
        arenaTab.m_Reset.Press();
        Confirm("Restock this shelf for 20 Arena Coins?");
        oldOffers.SetResult();
        WaitForServer(remainingDelays: 0);
        // The tab has no offers during the restock. This waits for the late reply to bring back
        // the old ones, which still show the price of 20.
        _game.Online.WaitUntil(() => Player.shopModel.GetGroups(EMShopTagType.Arena).Count > 0);
        arenaTab.m_Reset.Press();
        // Must come before the release of the second reply: the queue is empty now, and Dequeue
        // would throw for any further reply.
        _game.Online.Server.Faults.BeforeSending = null;
        newOffers.SetResult();
        _game.Online.WaitUntil(() => Player.shopModel.GetGroups(EMShopTagType.Arena) is [{ refreshCount: 1 }]);

        // Wait, because "OK" ignores taps until the player has had time to see it.
        _game.App.Step(1);
        // The question still promises a price of 20, but the first restock is complete, and
        // another would cost 40. Confirming it must therefore not lead to a payment.
        Confirm("Restock this shelf for 20 Arena Coins?");
        _game.Online.WaitForReplies();
        Assert.Equal(ArenaCoins - 20, Player.GetCurrencyNumById((int)CURRENCY_TYPE_PVP_MONEY));

        // The server takes the tasks from the queue on its own thread, so the test can block here
        // without running the game. After 30 seconds, it fails instead of hanging.
        void WaitForServer(int remainingDelays) =>
            Assert.True(SpinWait.SpinUntil(() => delays.Count == remainingDelays, TimeSpan.FromSeconds(30)));
    }

    [Fact]
    public void New_offers_can_be_bought_even_if_the_server_has_skipped_the_restock()
    {
        UI_ShopListItem arenaTab = OpenArenaTab();
        _game.Online.Server.OmitNextReply<ResetShopGroupInfoReply>();
        arenaTab.m_Reset.Press();
        Confirm();
        // Opening the shop again loads the new offers.
        UIManager.Instance.CloseUI(ComDef.ShopUI);
        OpenArenaTab();
        ShopGroupList shop = Player.shopModel.GetGroups(EMShopTagType.Arena)[0];
        Player.shopModel.Buy(EMShopTagType.Arena, shop.shopId, shop.ShopItemList[0], count: 1);
        _game.Online.WaitForReplies();
        // The 20 coins for the restock are charged even though its reply never arrives, so they
        // are part of the expected total.
        int price = 20 + shop.ShopItemList[0].PayNum;
        Assert.Equal(ArenaCoins - price, Player.GetCurrencyNumById((int)CURRENCY_TYPE_PVP_MONEY));
    }

    [Fact]
    public void Offers_are_kept_if_the_player_cannot_pay_for_a_restock()
    {
        UI_ShopListItem arenaTab = OpenArenaTab();
        // Empties the balance on the server only. The client still believes that it has enough
        // coins and sends the request, so the refusal comes from the server.
        _game.Online.Server.Edit(game => game.Save.Currencies.Clear());
        arenaTab.m_Reset.Press();
        Confirm();
        _game.Online.WaitUntil(() => MainScreenGame.Tip == "You cannot afford this.");
        // The refusal must leave the tab with its offers, since no new ones will arrive to replace
        // them.
        Assert.NotEmpty(Player.shopModel.GetGroups(EMShopTagType.Arena));
    }

    [Fact]
    public void Vigor_costs_more_after_several_purchases_in_a_day()
    {
        ReachVipLevel2();
        // The number of purchases left is read before buying, so it starts at 4/4. The first three
        // packs cost 20 diamonds each and the fourth costs 40.
        BuyWhenEmpty(CURRENCY_TYPE_VIGOR, amount: 50, price: 20, purchasesLeft: "4/4");
        BuyWhenEmpty(CURRENCY_TYPE_VIGOR, amount: 50, price: 20, purchasesLeft: "3/4");
        BuyWhenEmpty(CURRENCY_TYPE_VIGOR, amount: 50, price: 20, purchasesLeft: "2/4");
        BuyWhenEmpty(CURRENCY_TYPE_VIGOR, amount: 50, price: 40, purchasesLeft: "1/4");

        _game.Online.AdvanceTime(TimeSpan.FromDays(1));
        // Gives the client time to learn about the new day, on which its count of purchases starts
        // at 0 again.
        _game.App.Step(10);
        Assert.Equal(0, Player.buyModel.GetBuyNumByType(EASY_BUY_TYPE.PVE_VIGOR));
    }

    [Fact]
    public void Player_does_not_pay_more_than_shown_if_vigor_is_bought_again_before_the_reply()
    {
        ReachVipLevel2();
        foreach (string purchasesLeft in (string[])["4/4", "3/4"])
            BuyWhenEmpty(CURRENCY_TYPE_VIGOR, amount: 50, price: 20, purchasesLeft);
        Empty(CURRENCY_TYPE_VIGOR);
        Empty(CURRENCY_TYPE_ARENA_TICKET);
        // Receives all pending replies first, so that the balance read below no longer changes
        // because of earlier actions.
        _game.Online.WaitForReplies();

        // The next pack of vigor costs 20 diamonds, and the one after it costs 40.
        int diamonds = Diamonds;
        using (new ServerSilence(_game.Online.Server))
        {
            // No reply arrives between these purchases, so the client still shows 20 for the
            // second pack of vigor. The ticket in between checks that the first purchase of vigor
            // isn't forgotten when something else is bought.
            foreach (CURRENCY_TYPE currency in (CURRENCY_TYPE[])
                [CURRENCY_TYPE_VIGOR, CURRENCY_TYPE_ARENA_TICKET, CURRENCY_TYPE_VIGOR])
            {
                PopUpUtil.OpenPopUp_BuyVigor((int)currency, fromPackage: false);
                _game.App.Step(0.5);
                Assert.StartsWith("Spend  20 to get", BootedGame.MessageBox.m_msg.VisibleText());
                _game.TapOk();
            }
        }
        _game.Online.WaitUntil(() => Diamonds < diamonds);
        // Leaves time for a further payment to show up before the balance is checked.
        _game.App.Step(1);
        // Pays 20 for one pack of vigor and 20 for the ticket. The repeated purchase, which would
        // really cost 40, must not go through.
        Assert.Equal(diamonds - 40, Diamonds);
    }

    [Fact]
    public void Arena_tickets_and_titan_vigor_can_be_bought()
    {
        ReachVipLevel2();
        // These packs contain a single piece, and each kind has its own daily limit: three for
        // tickets and one for titan vigor at this VIP level.
        BuyWhenEmpty(CURRENCY_TYPE_ARENA_TICKET, amount: 1, price: 20, purchasesLeft: "3/3");
        BuyWhenEmpty(CURRENCY_TYPE_TITANS_VIGOR, amount: 1, price: 50, purchasesLeft: "1/1");
    }

    [Fact]
    public void Double_tap_on_a_vip_item_buys_only_one()
    {
        int diamonds = Diamonds;
        Player.vipModel.UseExpItem(VipCoin, count: 0);
        // Comes before any reply to the first call, so the client must ignore it. Otherwise, the
        // player would pay 100 diamonds instead of 50.
        Player.vipModel.UseExpItem(VipCoin, count: 0);
        _game.Online.WaitUntil(() => Diamonds < diamonds);
        _game.App.Step(0.5);
        Assert.Equal(diamonds - 50, Diamonds);
    }

    [Fact]
    public void Player_can_claim_a_reward_after_spending_diamonds_for_the_first_time()
    {
        Assert.False(_game.MainPanel.m_FirstGiftIcon.Visible);
        // Using a VIP coin that the player doesn't own costs diamonds, which counts as the first
        // purchase.
        Player.vipModel.UseExpItem(VipCoin, count: 0);
        _game.Online.WaitUntil(() => Player.firstChargeModel.IsRewardUnclaimed);

        var reward = Open<FirstPay.UI_FirstPayPanel>(ComDef.FirstChargeUI);
        _game.Tap(reward.m_CloseYellow);
        Assert.False(IsOpen(ComDef.FirstChargeUI));

        // The result isn't needed, because the screen reuses its panel and the variable from the
        // first opening still refers to it.
        Open<FirstPay.UI_FirstPayPanel>(ComDef.FirstChargeUI);
        int coins = PlayerContext.UserBase.Coin;
        _game.Tap(reward.m_GoToPay);
        _game.Online.WaitUntil(() => !Player.firstChargeModel.IsRewardUnclaimed);
        Assert.Equal(coins + 10_000, PlayerContext.UserBase.Coin);
        Assert.Equal(Fragments + 10, Player.GetItemNumByConfigID(ProgressionRules.UniversalFragment));
    }

    [Fact]
    public void Limited_offer_shows_its_contents_and_time_left()
    {
        StartLimitedOffer();
        var offers = Open<GiftNotice.UI_GiftNoticePanel>(ComDef.GiftNoticeUITask);
        // The type of the row shows which layout the list has chosen for this pack.
        Assert.IsType<GiftNotice.UI_Gift2>(offers.m_List.Item(0));
        Assert.StartsWith(
            "Heroes' Pack Ends in: 1d −30% 3 Hero Draw Token 20 Universal Fragment 5 Soldier Draw Token 920",
            offers.VisibleText());
    }

    [Fact]
    public void Limited_offer_continues_after_a_restart()
    {
        int offerId = StartLimitedOffer();
        // A new model has only the saved data to work with, as after a restart. If no offer was
        // restored, the null makes the assertion fail.
        var restartedModel = new GiftNoticeModel();
        Assert.Equal(offerId, restartedModel.GetShowNotice()?.config.PushID);
    }

    [Fact]
    public void Limited_offer_is_announced_in_a_pop_up()
    {
        StartLimitedOffer();
        var announcement = Open<GiftNotice.UI_GiftNoticeTips>(ComDef.GiftNoticeTipsUITask);
        Assert.StartsWith("Heroes' Pack", announcement.VisibleText());
        _game.Tap(announcement.m_BtnClose);
        Assert.False(IsOpen(ComDef.GiftNoticeTipsUITask));
    }

    [Fact]
    public void Limited_offers_screen_closes_when_the_last_offer_expires()
    {
        StartLimitedOffer();
        Open<GiftNotice.UI_GiftNoticePanel>(ComDef.GiftNoticeUITask);
        // Moves the start of the offer back by two days of 86,400 seconds. It had about one day
        // left, so it has now expired.
        Player.giftNoticeModel.GetShowNotice()!.serverTime -= 2 * 86400;
        // The screen isn't closed by the change itself but notices the expired offer as time
        // passes.
        _game.App.Step(2.5);
        Assert.False(IsOpen(ComDef.GiftNoticeUITask));
    }

    [Fact]
    public void Offers_appear_on_the_right_tab_even_if_the_server_has_skipped_a_request()
    {
        // Must come before the shop is opened, because opening it already requests the offers of
        // the general tab.
        SkipRequestsForGeneralTab();
        UI_ShopPanel shop = Open<UI_ShopPanel>(ComDef.ShopUI);
        Tap(shop.m_ArenaBtn);
        _game.Online.WaitUntil(() => Player.shopModel.GetGroups(EMShopTagType.Arena).Count > 0);
        // The client must not take the first reply that arrives as the answer to its oldest
        // request, which would put the arena's offers here.
        Assert.Empty(Player.shopModel.GetGroups(EMShopTagType.General));
    }

    [Fact]
    public void Returning_to_a_shop_tab_loads_its_offers_if_they_have_not_arrived()
    {
        SkipRequestsForGeneralTab();
        UI_ShopPanel shop = Open<UI_ShopPanel>(ComDef.ShopUI);
        Tap(shop.m_ArenaBtn);
        _game.Online.WaitUntil(() => Player.shopModel.GetGroups(EMShopTagType.Arena).Count > 0);

        // From here on, replies get through again. Since the skipped one is never sent later, only
        // a new request can fill the tab.
        _game.Online.Server.Faults.EditReply = null;
        Tap(shop.m_GeneralBtn);
        _game.Online.WaitUntil(() => Player.shopModel.GetGroups(EMShopTagType.General).Count > 0);
    }

    [Fact]
    public void Diamond_tab_of_the_shop_links_to_the_missions()
    {
        UI_ShopPanel shop = Open<UI_ShopPanel>(ComDef.ShopUI);
        shop.m_Gems.Press();
        Assert.Equal("empty", shop.m_DiamondPanel.m_state.SelectedPage);

        Tap(shop.m_DiamondPanel.m_Missions);
        Assert.True(IsOpen(ComDef.FunctionalMissionsUI));
        // The missions have to be closed first, so that the second link can be tapped.
        UIManager.Instance.CloseUI(ComDef.FunctionalMissionsUI);
        _game.App.Step(0.5);

        Tap(shop.m_DiamondPanel.m_Story);
        Assert.True(IsOpen(ComDef.StoryMissionsUI));
    }

    [Fact]
    public void Diamond_packs_are_shown_but_cannot_be_bought()
    {
        UI_ShopPanel shop = Open<UI_ShopPanel>(ComDef.ShopUI);
        shop.m_Gems.Press();
        // The server has no packs to sell, so the test passes one directly to the panel. Its name
        // comes from payId, and a payPrice of 5 is shown as "€ 5".
        shop.m_DiamondPanel.Show([new DiamondShopItemList { payId = 3, payPrice = 5 }]);
        var pack = (UI_GemsItem)shop.m_DiamondPanel.m_ItemList.Item(0)!;
        Assert.Equal("Diamond Pouch", pack.m_GemsTitle.Text);
        Assert.Equal("€ 5", pack.m_BtnBuy.Title);
        Assert.True(pack.m_LabelGroup.Visible);

        pack.m_BtnBuy.Press();
        _game.App.Step(0.5);
        Assert.Equal("Packs can't be bought in this version.", MainScreenGame.Tip);
    }

    /// <summary>Makes the server skip all requests for offers on the general tab.</summary>
    private void SkipRequestsForGeneralTab()
    {
        _game.Online.Server.Faults.EditReply = reply =>
        {
            // For replies of other kinds, the left side is null and the comparison is false, so
            // they stay unchanged, as do the offers for other tabs.
            if (reply.getShopGroupInfoReply?.groupId == (int)EMShopTagType.General) reply.getShopGroupInfoReply = null;
        };
        _game.Online.Server.ExpectMissingReplies();
    }

    private static bool IsOpen(string screen) => UIManager.Instance.IsUIShow(screen);

    /// <summary>
    /// Adds a second after the tap so that screens, tabs and pop-ups can finish opening before the
    /// next check.
    /// </summary>
    private void Tap(Node node)
    {
        _game.Tap(node);
        _game.App.Step(1);
    }

    /// <summary>Taps OK in the message box. If a question is given, first checks that the message box asks it.</summary>
    private void Confirm(string? question = null)
    {
        if (question != null) Assert.Equal(question, BootedGame.MessageBox.m_msg.VisibleText());
        // The OK button ignores taps right after it appears, so the message box needs a moment
        // first.
        _game.App.Step(0.5);
        _game.TapOk();
    }

    /// <summary>
    /// The parameters are pairs of a name and a value, such as "Tag" and the number of a tab. The
    /// step lets the screen build its panel before it is looked up.
    /// </summary>
    private TPanel Open<TPanel>(string screen, params (string, object?)[] parameters) where TPanel : Component
    {
        UIManager.Instance.Open(screen, push: true, parameters);
        _game.App.Step(0.5);
        return Panel<TPanel>(screen);
    }

    /// <summary>Scrolls to an offer on the general tab.</summary>
    private UI_ShopItem ScrollToOffer(int slot)
    {
        List offers = Panel<UI_ShopPanel>(ComDef.ShopUI).m_GeneralPanel.m_ShopList;
        // Slots start with 0, so slot 9 needs at least ten offers in the list.
        _game.Online.WaitUntil(() => offers.ItemCount > slot);
        offers.ScrollTo(slot);
        _game.App.Step(0.5);
        return (UI_ShopItem)offers.Item(slot)!;
    }

    /// <summary>
    /// Returns as soon as the tab has any offers, which may be those from an earlier visit rather
    /// than from a new reply.
    /// </summary>
    private UI_ShopListItem OpenArenaTab()
    {
        UI_ShopPanel shop = Open<UI_ShopPanel>(ComDef.ShopUI, ("Tag", (int)EMShopTagType.Arena));
        _game.Online.WaitUntil(() => shop.m_ArenaPanel.m_ShopList.ItemCount > 0);
        return shop.m_ArenaPanel;
    }

    /// <summary>
    /// Returns the model's own object and not a copy, so it reflects later purchases, and changing
    /// it changes the client's data.
    /// </summary>
    private ShopItemList LoadHourglassOffer()
    {
        Open<UI_ShopPanel>(ComDef.ShopUI);
        _game.Online.WaitUntil(() => Player.shopModel.GetGroups(EMShopTagType.General).Count > 0);
        return Player.shopModel.GetGroups(EMShopTagType.General)[0].ShopItemList[HourglassSlot];
    }

    /// <summary>
    /// Bypasses the screen and calls the model, so that tests can pass an offer that is outdated or
    /// altered. The half second is enough for a refusal to show its tip.
    /// </summary>
    private void Buy(ShopItemList offer)
    {
        int shopId = Player.shopModel.GetGroups(EMShopTagType.General)[0].shopId;
        Player.shopModel.Buy(EMShopTagType.General, shopId, offer, count: 1);
        _game.App.Step(0.5);
    }

    /// <summary>Reaches VIP level 2, which allows more purchases of vigor and tickets.</summary>
    private void ReachVipLevel2()
    {
        Player.vipModel.UseExpItem(VipMedal, count: 1);
        _game.Online.WaitUntil(() => Player.vipData.m_VIPLevel == 2);
        _game.App.Step(1);
        UIManager.Instance.CloseUI(ComDef.VipUI);
    }

    /// <summary>Removes all of the player's vigor or tickets, buys new ones, and checks the price and the amount.</summary>
    private void BuyWhenEmpty(CURRENCY_TYPE currency, int amount, int price, string purchasesLeft)
    {
        // Starting from 0 makes the new balance equal to the size of the pack, and lets the wait
        // below end with the first piece that arrives.
        Empty(currency);
        int diamonds = Diamonds;

        PopUpUtil.OpenPopUp_BuyVigor((int)currency, fromPackage: false);
        Confirm($"Spend  {price} to get  {amount}?Purchases left today: {purchasesLeft}");
        _game.Online.WaitUntil(() => Player.GetCurrencyNumById((int)currency) > 0);
        Assert.Equal(amount, Player.GetCurrencyNumById((int)currency));
        Assert.Equal(diamonds - price, Diamonds);
    }

    private void Empty(CURRENCY_TYPE currency)
    {
        // Both sides must be emptied: the server by paying the whole balance, and the client by an
        // update whose amount is left at its default of 0. Otherwise, the two would disagree about
        // the balance.
        _game.Online.Server.Edit(game => game.Pay(currency, game.Amount(currency)));
        Player.UpdateCurrencyManager4Server(new CurrencyManager { currency = { new Currency { type = currency } } });
    }

    /// <summary>Starts an offer, as if the server had just sent it, and returns its ID.</summary>
    private static int StartLimitedOffer()
    {
        const int heroesPack = 2;
        // Goes straight to the client's model without involving the server, so no wait is needed
        // before the offer can be used.
        Player.giftNoticeModel.SetServerList(new() { pushGiftList = { new PushGiftList { configId = heroesPack } } });
        return heroesPack;
    }
}
