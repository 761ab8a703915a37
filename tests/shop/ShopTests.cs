using Common;
using Shop;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The shop, limited-time offers and the first purchase, with a local server.</summary>
[Collection("Game")]
public sealed class ShopTests : IDisposable
{
    private const int VipCoin = 1401, VipMedal = 1402;

    private readonly MainScreenGame _game = new(game =>
    {
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 10_000);
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_PVP_MONEY, 1000);
        game.GiveItem(VipMedal, 3);
        game.GiveItem(ProgressionRules.UniversalFragment, 5);
    });

    private static PlayerContext Player => PlayerContext.Instance;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Buying_the_whole_stock_marks_the_offer_as_sold_out()
    {
        const int noTab = 7;
        UI_ShopPanel shop = Open<UI_ShopPanel>(ComDef.ShopUI, ("Tag", noTab));
        _game.Online.WaitUntil(() => shop.m_GeneralPanel.m_ShopList.ItemCount > 0);
        _game.App.Step(0.5);
        var hourglass = (UI_ShopItem)shop.m_GeneralPanel.m_ShopList.Item(2)!;
        int item = hourglass.m_ItemCell._configId;
        int owned = Player.GetItemNumByConfigID(item), diamonds = PlayerContext.UserBase.Diamond;
        int price = Player.shopModel.GetGroups(EMShopTagType.General)[0].ShopItemList[2].PayNum;

        _game.Tap(hourglass.m_Btn_Shop);
        UI_ShopBuyItemPanel choice = Panel<UI_ShopBuyItemPanel>(ComDef.ShopBuyItemUI);
        _game.App.Step(0.5);
        for (int i = 1; i < 10; i++) _game.Tap(choice.m_Add);
        _game.Tap(choice.m_BtnUse);
        Assert.Equal($"Buy this for {10 * price} ?", BootedGame.MessageBox.m_msg.VisibleText());
        Confirm();
        _game.Online.WaitUntil(() => Player.GetItemNumByConfigID(item) == owned + 10);
        Assert.Equal(diamonds - 10 * price, PlayerContext.UserBase.Diamond);
        Assert.Contains("+10", MainScreenGame.Tip);
        _game.Online.WaitUntil(() => hourglass.m_LockGroup.Visible);
        Assert.Equal("Sold out", hourglass.m_LockTips.Text);
    }

    [Fact]
    public void Purchases_are_limited_by_what_the_player_can_afford()
    {
        const int heroToken = 9, books = 3, rune = 11, runeOfChange = 1008;
        UI_ShopPanel shop = Open<UI_ShopPanel>(ComDef.ShopUI);
        Select(heroToken);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.ShopBuyItemUI));
        UI_ShopBuyItemPanel choice = Panel<UI_ShopBuyItemPanel>(ComDef.ShopBuyItemUI);
        Tap(choice.m_SliderNum);
        Tap(choice.m_Add);
        Assert.Contains("Hero Draw Token Pays for a lucky draw of heroes. 20/37 Amount: 20 5600", choice.VisibleText());
        Tap(choice.m_buttonClose);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.ShopBuyItemUI));

        // This costs all of the player's coins.
        Select(rune);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.ShopBuyItemUI));
        Tap(choice.m_BtnUse);
        Assert.Equal("Buy this for 20000 ?", BootedGame.MessageBox.m_msg.VisibleText());
        Confirm();
        _game.Online.WaitUntil(() => Player.GetItemNumByConfigID(runeOfChange) == 1);
        Assert.Equal(0, PlayerContext.UserBase.Coin);

        Select(books);
        Tap(choice.m_BtnUse);
        Confirm();
        _game.App.Step(1);
        Select(books);
        Assert.Equal("Still missing: 3000 Food", MainScreenGame.Tip);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.ShopBuyItemUI));

        void Select(int place)
        {
            shop.m_GeneralPanel.m_ShopList.ScrollTo(place);
            _game.App.Step(0.5);
            Tap(((UI_ShopItem)shop.m_GeneralPanel.m_ShopList.Item(place)!).m_Btn_Shop);
        }
    }

    [Fact]
    public void Each_tab_shows_prices_requirements_and_time_to_the_next_restock()
    {
        UI_ShopPanel shop = Open<UI_ShopPanel>(ComDef.ShopUI);
        Tap(shop.m_ArenaBtn);
        Assert.Contains("Hero Draw Token 2800 Needs Silver", shop.m_ArenaPanel.VisibleText());
        Assert.Contains("Resets in 11h 59m", shop.m_ArenaPanel.VisibleText());
        Tap(shop.m_AllianceBtn);
        Assert.Contains("Hero Draw Token 2800 Needs Alliance Hall Lv.10", shop.m_AlliancePanel.VisibleText());
        Tap(shop.m_AlliancePanel.m_Reset);
        Assert.Equal("Restock this shelf for 20 Alliance Coins?", BootedGame.Message);
        UIManager.Instance.CloseUI(ComDef.PopUpPanel);
        Tap(shop.m_VIPBtn);
        var hours = (UI_ShopItem)shop.m_VIPPanel.m_ShopList.Item(0)!;
        // The discount is random.
        Assert.Contains(hours.VisibleText(), (string[])
        [
            "1h 5 Hourglass 75 Needs VIP 1", "1h 5 Hourglass 60 Needs VIP 1 −20%",
            "1h 5 Hourglass 52 Needs VIP 1 −30%", "1h 5 Hourglass 37 Needs VIP 1 −50%",
        ]);
        Tap(hours.m_Btn_Shop);
        Assert.Equal("Needs VIP 1", MainScreenGame.Tip);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.VipUI));

        UIManager.Instance.CloseUI(ComDef.VipUI);
        Tap(shop.m_ArenaBtn);
        // Offers are replaced at midnight, even while the player is looking at them.
        _game.Online.AdvanceTime(TimeSpan.FromHours(12));
        _game.App.Step(5);
        Assert.Contains("Resets in 23h 59m", shop.m_ArenaPanel.VisibleText());
    }

    [Fact]
    public void Offer_that_has_changed_meanwhile_is_not_bought()
    {
        Open<UI_ShopPanel>(ComDef.ShopUI);
        _game.Online.WaitUntil(() => Player.shopModel.GetGroups(EMShopTagType.General).Count > 0);
        ShopGroupList shop = Player.shopModel.GetGroups(EMShopTagType.General)[0];
        ShopItemList hourglass = shop.ShopItemList[2], seen = ProtocolSerializer.Clone(hourglass);
        seen.PayNum--;
        int diamonds = PlayerContext.UserBase.Diamond;
        Buy();
        Assert.Equal("This offer has ended.", MainScreenGame.Tip);
        seen.PayNum++;
        // More items for the same price are a different offer, too.
        seen.itemNum++;
        Buy();
        seen.itemNum--;
        // An identical offer can be bought, even if the list has been loaded again.
        Buy();
        Assert.Equal((diamonds - seen.PayNum, seen.maxBuyNum - 1), (PlayerContext.UserBase.Diamond, hourglass.maxBuyNum));

        void Buy()
        {
            Player.shopModel.Buy(EMShopTagType.General, shop.shopId, seen, 1);
            _game.App.Step(0.5);
        }
    }

    [Fact]
    public void Double_tap_on_restock_is_charged_once()
    {
        UI_ShopPanel shop = Open<UI_ShopPanel>(ComDef.ShopUI, ("Tag", (int)EMShopTagType.Arena));
        _game.Online.WaitUntil(() => shop.m_ArenaPanel.m_ShopList.ItemCount > 0);
        var silence = new TaskCompletionSource();
        _game.Online.Server.Faults.BeforeSending = () => silence.Task;
        shop.m_ArenaPanel.m_Reset.Press();
        Assert.Equal("Restock this shelf for 20 Arena Coins?", BootedGame.Message);
        Confirm();
        shop.m_ArenaPanel.m_Reset.Press();
        _game.Online.Server.Faults.BeforeSending = null;
        silence.SetResult();
        _game.Online.WaitUntil(() => Player.shopModel.GetGroups(EMShopTagType.Arena) is [{ refreshCount: 1 }]);
        if (UIManager.Instance.IsUIShow(ComDef.PopUpPanel)) Confirm();
        _game.App.Step(1);
        Assert.Equal(1000 - 20, Player.GetCurrencyNumById((int)CURRENCY_TYPE.CURRENCY_TYPE_PVP_MONEY));
        Assert.EndsWith("Restock 40", shop.m_ArenaPanel.VisibleText());
    }

    [Fact]
    public void Offers_are_kept_if_the_player_cannot_pay_for_a_restock()
    {
        UI_ShopPanel shop = Open<UI_ShopPanel>(ComDef.ShopUI, ("Tag", (int)EMShopTagType.Arena));
        _game.Online.WaitUntil(() => shop.m_ArenaPanel.m_ShopList.ItemCount > 0);
        _game.Online.Server.Edit(game => game.Save.Currencies.Clear());
        shop.m_ArenaPanel.m_Reset.Press();
        Confirm();
        _game.Online.WaitUntil(() => MainScreenGame.Tip == "You cannot afford this.");
        Assert.NotEmpty(Player.shopModel.GetGroups(EMShopTagType.Arena));
    }

    [Fact]
    public void Vigor_and_tickets_cost_what_the_confirmation_says()
    {
        const CURRENCY_TYPE vigor = CURRENCY_TYPE.CURRENCY_TYPE_VIGOR;
        Player.vipModel.UseExpItem(VipMedal, 1);
        _game.Online.WaitUntil(() => Player.vipData.m_VIPLevel == 2);
        _game.App.Step(1);
        UIManager.Instance.CloseUI(ComDef.VipUI);
        foreach ((CURRENCY_TYPE kind, int price, int size, string left) in ((CURRENCY_TYPE, int, int, string)[])
        [
            (vigor, 20, 50, "4/4"), (vigor, 20, 50, "3/4"), (vigor, 20, 50, "2/4"), (vigor, 40, 50, "1/4"),
            (CURRENCY_TYPE.CURRENCY_TYPE_ARENA_TICKET, 20, 1, "3/3"), (CURRENCY_TYPE.CURRENCY_TYPE_TITANS_VIGOR, 50, 1, "1/1"),
        ])
        {
            _game.Online.Server.Edit(game => game.Pay(kind, game.Amount(kind)));
            Player.UpdateCurrencyManager4Server(new CurrencyManager { currency = { new Currency { type = kind } } });
            PopUpUtil.OpenPopUp_BuyVigor((int)kind, fromPackage: false);
            int diamonds = PlayerContext.UserBase.Diamond;
            Assert.Equal(
                $"Spend  {price} to get  {size}?Purchases left today: {left}",
                BootedGame.MessageBox.m_msg.VisibleText());
            Confirm();
            _game.Online.WaitUntil(() => Player.GetCurrencyNumById((int)kind) > 0);
            Assert.Equal((diamonds - price, size), (PlayerContext.UserBase.Diamond, Player.GetCurrencyNumById((int)kind)));
        }

        // The count starts again the next day.
        _game.Online.AdvanceTime(TimeSpan.FromDays(1));
        _game.App.Step(10);
        Assert.Equal(0, Player.buyModel.GetBuyNumByType(EASY_BUY_TYPE.PVE_VIGOR));
    }

    [Fact]
    public void First_purchase_is_rewarded_and_limited_offers_expire()
    {
        Assert.False(_game.MainPanel.m_FirstGiftIcon.Visible);
        int diamonds = PlayerContext.UserBase.Diamond;
        // On a slow connection, the player taps twice.
        for (int tap = 0; tap < 2; tap++) Player.vipModel.UseExpItem(VipCoin, count: 0);
        _game.Online.WaitUntil(() => Player.firstChargeModel.IsRewardUnclaimed);
        _game.App.Step(0.5);
        Assert.Equal(diamonds - 50, PlayerContext.UserBase.Diamond);
        var gift = Open<FirstPay.UI_FirstPayPanel>(ComDef.FirstChargeUI);
        _game.Tap(gift.m_CloseYellow);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.FirstChargeUI));
        Open<FirstPay.UI_FirstPayPanel>(ComDef.FirstChargeUI);
        int coins = PlayerContext.UserBase.Coin;
        _game.Tap(gift.m_GoToPay);
        _game.Online.WaitUntil(() => !Player.firstChargeModel.IsRewardUnclaimed);
        Assert.Equal(coins + 10_000, PlayerContext.UserBase.Coin);
        Assert.Equal(5 + 10, Player.GetItemNumByConfigID(ProgressionRules.UniversalFragment));

        var offer = new Server.GetPushGiftReplay { pushGiftList = { new PushGiftList { configId = 2 } } };
        Player.giftNoticeModel.SetServerList(offer);
        var packs = Open<GiftNotice.UI_GiftNoticePanel>(ComDef.GiftNoticeUITask);
        Assert.IsType<GiftNotice.UI_Gift2>(packs.m_List.Item(0));
        Assert.StartsWith(
            "Heroes' Pack Ends in: 1d −30% 3 Hero Draw Token 20 Universal Fragment 5 Soldier Draw Token 1100",
            packs.VisibleText());
        Assert.Equal(2, new GiftNoticeModel().GetShowNotice()?.config.PushID);
        var news = Open<GiftNotice.UI_GiftNoticeTips>(ComDef.GiftNoticeTipsUITask);
        Assert.StartsWith("Heroes' Pack", news.VisibleText());
        _game.Tap(news.m_BtnClose);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.GiftNoticeTipsUITask));
        Player.giftNoticeModel.GetShowNotice()!.serverTime -= 2 * 86400;
        _game.App.Step(2.5);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.GiftNoticeUITask));
    }

    [Fact]
    public void Diamond_tab_shows_packs_but_does_not_sell_them()
    {
        UI_ShopPanel shop = Open<UI_ShopPanel>(ComDef.ShopUI);
        shop.m_Gems.Press();
        Assert.Equal("empty", shop.m_DiamondPanel.m_state.SelectedPage);
        // The tab shows where to earn diamonds instead.
        foreach ((Node way, string screen) in ((Node, string)[])
        [
            (shop.m_DiamondPanel.m_Missions, ComDef.FunctionalMissionsUI), (shop.m_DiamondPanel.m_Story, ComDef.StoryMissionsUI),
        ])
        {
            Tap(way);
            Assert.True(UIManager.Instance.IsUIShow(screen));
            UIManager.Instance.CloseUI(screen);
            _game.App.Step(0.5);
        }
        shop.m_DiamondPanel.Show([new DiamondShopItemList { payId = 3, payPrice = 5 }]);
        var pack = (UI_GemsItem)shop.m_DiamondPanel.m_ItemList.Item(0)!;
        Assert.Equal(("Diamond Pouch", "€ 5", true), (pack.m_GemsTitle.Text, pack.m_BtnBuy.Title, pack.m_LabelGroup.Visible));
        pack.m_BtnBuy.Press();
        _game.App.Step(0.5);
        Assert.Equal("Packs can't be bought in this version.", MainScreenGame.Tip);
    }

    private void Tap(Node node)
    {
        _game.Tap(node);
        _game.App.Step(1);
    }

    private void Confirm()
    {
        _game.App.Step(0.5);
        _game.Tap(BootedGame.MessageBox.m_Btn_ok);
    }

    private TPanel Open<TPanel>(string screen, params (string, object?)[] parameters) where TPanel : Component
    {
        UIManager.Instance.Open(screen, push: true, parameters);
        _game.App.Step(0.5);
        return Panel<TPanel>(screen);
    }
}
