using UIPrefab;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The lucky draw, from the pools to the cards, with the local server behind it.</summary>
[Collection("Game")]
public sealed class LuckyDrawTests : IDisposable
{
    private readonly MainScreenGame _game = new(game =>
    {
        game.Give(Common.CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 10_000);
        game.GiveItem(1003, 2);
    });

    public LuckyDrawTests() => _game.Online.WaitUntil(() => Model.datas.Count > 0);

    private static PlayerContext Player => PlayerContext.Instance;
    private static LuckyModel Model => Player.luckyModel;
    private static UI_Canvas_Lucky Lucky => (UI_Canvas_Lucky)Window(ComDef.LuckyUITask).Content!;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_server_draws_by_the_chances_that_the_player_sees()
    {
        const int draws = 100_000;
        foreach (LuckyData pool in Model.datas)
        {
            Dictionary<int, int> drawn = [];
            _game.Online.Server.Edit(game =>
            {
                var state = new PoolState();
                for (int i = 0; i < draws; i++)
                {
                    int item = state.DrawCard(game, pool.configData).m_Key;
                    drawn[item] = drawn.GetValueOrDefault(item) + 1;
                }
            });
            Assert.Equal(1, pool.preList.Sum(entry => entry.Chance), 6);
            foreach (LuckyPreData entry in pool.preList)
            {
                double expected = entry.Chance * draws;
                Assert.InRange(
                    drawn.GetValueOrDefault(entry.itemListConfig.ItemID),
                    expected - 6 * Math.Sqrt(expected), expected + 6 * Math.Sqrt(expected));
            }
        }
    }

    [Fact]
    public void A_free_draw_leads_to_a_card_and_the_next_one_takes_the_token()
    {
        (UI_LuckyTakeView pool, UI_LuckTurnView cards) = OpenHeroes();
        Tap(pool.m_SkipToggle);
        Assert.True(pool.m_FreeIcon.Visible);
        int tokens = Tokens(), diamonds = PlayerContext.UserBase.Diamond;

        // The first one is somebody new.
        int heroes = PlayerContext.Instance.m_DevelopData.GetHeroData().Count;
        Draw(pool.m_BuyBtn1);
        Assert.Equal((tokens, diamonds), (Tokens(), PlayerContext.UserBase.Diamond));
        Assert.Equal(heroes + 1, PlayerContext.Instance.m_DevelopData.GetHeroData().Count);
        Assert.Equal((EMLuckyItemType.Hero, true), (cards.m_item.Card.type, IsOpen(cards.m_item)));
        _game.App.Step(1);
        Draw(cards.m_RepBtn);
        Assert.Equal((tokens - 1, diamonds), (Tokens(), PlayerContext.UserBase.Diamond));
        _game.App.Step(1);
        Tap(cards.m_SureBtn);
        Assert.False(pool.m_FreeIcon.Visible);
        Draw(pool.m_BuyBtn1);
        Assert.Equal((tokens - 2, diamonds), (Tokens(), PlayerContext.UserBase.Diamond));
        _game.App.Step(1);
        Tap(cards.m_SureBtn);

        // Seven draws later one is a hero for sure, and ten at once pay with diamonds.
        Draw(pool.m_BuyBtn10, asks: true);
        Assert.Equal((tokens - 2, diamonds - 2520), (Tokens(), PlayerContext.UserBase.Diamond));
        Assert.Contains(cards.m_itemList.Children.Cast<UI_LuckyTurnItem>(), card => card.Card.type is EMLuckyItemType.Hero or EMLuckyItemType.Hero_Debris);

        // A tap beside the cards goes on, too.
        cards.m_Dusk.Click();
        _game.App.Step(1);
        Assert.False(cards.Visible);

        void Draw(Node button, bool asks = false)
        {
            Tap(button);
            if (asks) Tap(BootedGame.MessageBox.m_Btn_ok);
            _game.Online.WaitUntil(() => cards.Visible && cards.m_SureBtn.Visible);
        }
    }

    [Fact]
    public void Cards_are_turned_one_by_one_or_all_at_once_and_hold_what_the_player_gets()
    {
        (UI_LuckyTakeView pool, UI_LuckTurnView cards) = OpenHeroes();
        DrawTen(pool.m_BuyBtn10);
        Tap(Cards()[4]);
        Greet();
        Assert.Equal([4], Enumerable.Range(0, 10).Where(i => IsOpen(Cards()[i])));
        Tap(cards.m_OneKeyBtn);
        GreetUntilTheEnd();

        DrawTen(cards.m_RepBtn);
        foreach (UI_LuckyTurnItem card in Cards())
        {
            Tap(card);
            Greet();
        }
        GreetUntilTheEnd();
        Tap(cards.m_SureBtn);
        Assert.False(cards.VisibleInTree);

        UI_LuckyTurnItem[] Cards() => [.. cards.m_itemList.Children.Cast<UI_LuckyTurnItem>()];

        void DrawTen(Node button)
        {
            int diamonds = PlayerContext.UserBase.Diamond;
            Dictionary<int, int> bag = Player.AllItems.ToDictionary(item => item.ConfigId, item => item.Count);
            Tap(button);
            Assert.Equal("Draw for 2520 diamonds?", BootedGame.MessageBox.m_msg.VisibleText());
            Tap(BootedGame.MessageBox.m_Btn_ok);
            _game.Online.WaitUntil(() => cards.Visible);
            _game.App.Step(1);
            Assert.Equal(diamonds - 2520, PlayerContext.UserBase.Diamond);
            Assert.DoesNotContain(Cards(), IsOpen);
            Assert.All(
                Cards().Where(card => card.Card.type != EMLuckyItemType.Hero).GroupBy(card => card.Card.serverItem.configId),
                kind => Assert.Equal(
                    kind.Sum(card => card.m_NumText.Text == "" ? 1 : int.Parse(card.m_NumText.Text)),
                    Player.GetItemNumByConfigID(kind.Key) - bag.GetValueOrDefault(kind.Key)));
        }

        void GreetUntilTheEnd()
        {
            for (int i = 0; i < 20 && !cards.m_SureBtn.VisibleInTree; i++) Greet();
            Assert.All(Cards(), card => Assert.True(IsOpen(card)));
        }
    }

    [Fact]
    public void Who_has_nothing_still_has_his_free_draw()
    {
        Player.InitAllItem4Server(new());
        Player.UpdateCurrencyManager4Server(new() { currency = { new() { type = Common.CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND } } });
        (UI_LuckyTakeView pool, UI_LuckTurnView cards) = OpenHeroes();
        Tap(pool.m_BuyBtn10);
        Assert.Equal("Not enough diamonds.", MainScreenGame.Tip);
        Tap(pool.m_BuyBtn1);
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.LuckyObtainTipsUITask));
        string greeting = Window(ComDef.LuckyObtainTipsUITask).VisibleText();
        Assert.Contains("New Hero", greeting);
        Assert.Contains(cards.m_item.Card.heroDevelopData!.m_Name, greeting);
        Greet();
        _game.Online.WaitUntil(() => cards.m_SureBtn.VisibleInTree);
        Tap(cards.m_SureBtn);
        Assert.Contains("A hero by draw 9 Ten cards, one hero guaranteed Draw 280 Draw 10 2520", pool.VisibleText());
        Tap(pool.m_Back);
        Assert.Equal("Clover Draw Tools, books and luck Free 1", Lucky.m_view.m_LuckyItemList.ChildAt(0).VisibleText());
        Assert.Equal("Hall of Heroes Heroes up to Free in 1d 23h", Lucky.m_view.m_LuckyItemList.ChildAt(2).VisibleText());
        var banner = (UI_LuckyBannerItem)Lucky.m_view.m_myListComponent.ChildAt(0);
        Tap(banner);
        Assert.Contains(banner.m_HeroName.Text, Window(ComDef.CardTipsUITask).VisibleText());
        UIManager.Instance.CloseUI(ComDef.CardTipsUITask);
        Tap(Lucky.m_view.m_LuckyItemList.ChildAt(0));
        Tap(pool.m_PreViewBtn);
        // Of each ten draws one comes from the better things.
        Assert.StartsWith("What's inside Items 6.6% 2%", Window(ComDef.LuckyPreUITask).VisibleText());
    }

    [Fact]
    public void A_refused_draw_tells_why_and_leads_back_to_its_pool()
    {
        (UI_LuckyTakeView pool, _) = OpenHeroes();
        _game.Online.Server.Edit(game => game.Save.Currencies.Clear());
        Tap(pool.m_BuyBtn10);
        Tap(BootedGame.MessageBox.m_Btn_ok);
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.PopUpPanel));
        Assert.Equal("You cannot afford this.", BootedGame.MessageBox.m_msg.Text);
        // Another message may take its place.
        PopUpUtil.ShowMessage("");
        _game.App.Step(1);
        Tap(BootedGame.MessageBox.m_Btn_okm);
        _game.App.Step(2);
        Assert.Equal((1, true), (pool.m_UI.Alpha, pool.m_Back.Visible));
    }

    [Fact]
    public void A_new_week_brings_another_pool_to_who_looks_at_it()
    {
        LuckyData old = Model.datas.Find(pool => pool.type == LuckyPool.Weekly)!;
        List<int> heroes = [.. Model.lucktBanners.Select(banner => banner.ID)];
        Model.currData = old;
        _game.Online.AdvanceTime(TimeSpan.FromSeconds(old.specialCardCd - 3));
        _game.App.Step(10);
        Assert.NotEqual(old.sort, Model.currData!.sort);
        Assert.InRange(Model.currData.specialCardCd, 1, 7 * 86400);
        Assert.Empty(heroes.Intersect(Model.lucktBanners.Select(banner => banner.ID)));
    }

    [Fact]
    public void Nobody_draws_again_from_a_pool_whose_week_is_over()
    {
        int weekly = Model.datas.FindIndex(pool => pool.type == LuckyPool.Weekly);
        (UI_LuckyTakeView pool, UI_LuckTurnView cards) = Open(weekly);
        Tap(pool.m_SkipToggle);
        Tap(pool.m_BuyBtn1);
        Tap(BootedGame.MessageBox.m_Btn_ok);
        _game.Online.WaitUntil(() => cards.Visible && cards.m_RepBtn.Visible);
        int diamonds = PlayerContext.UserBase.Diamond;
        _game.App.Step(1);
        Tap(cards.m_RepBtn);
        _game.Online.AdvanceTime(TimeSpan.FromDays(7));
        _game.App.Step(10);
        Tap(BootedGame.MessageBox.m_Btn_ok);
        Assert.Equal("This offer has ended.", MainScreenGame.Tip);
        _game.App.Step(3);
        Assert.Equal((diamonds, true, false), (PlayerContext.UserBase.Diamond, pool.m_Back.Visible, cards.Visible));
    }

    private static bool IsOpen(UI_LuckyTurnItem card) => card.m_CardBg.Alpha == 0 && card.m_Face.ScaleX == 1;

    /// <summary>Sends on whoever steps forward.</summary>
    private void Greet()
    {
        _game.App.Step(0.6);
        if (!UIManager.Instance.IsUIShow(ComDef.LuckyObtainTipsUITask)) return;
        _game.App.Step(2);
        _game.App.Click(375, 1200);
        _game.App.Step(0.5);
    }

    /// <summary>Opens the pool of heroes.</summary>
    private (UI_LuckyTakeView Pool, UI_LuckTurnView Cards) OpenHeroes() => Open(2);

    private (UI_LuckyTakeView Pool, UI_LuckTurnView Cards) Open(int pool)
    {
        UIManager.Instance.Open(ComDef.LuckyUITask, push: true);
        _game.App.Step(1);
        Tap(Lucky.m_view.m_LuckyItemList.ChildAt(pool));
        return (Lucky.Children.OfType<UI_LuckyTakeView>().Single(), Lucky.Children.OfType<UI_LuckTurnView>().Single());
    }

    private static UIWindow Window(string screen) => UIManager.Instance.GetTaskBaseByName(screen)!.mWindow!;

    private static int Tokens() => PlayerContext.Instance.GetItemNumByConfigID(1003);

    private void Tap(Node node)
    {
        _game.Tap(node);
        _game.App.Step(0.6);
    }
}
