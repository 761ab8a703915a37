/*
 * Plays the lucky draw from the list of pools to the drawn cards, against a local server whose
 * state and replies the tests can change. OpenPool opens the screen and picks a pool, DrawOne and
 * DrawTen pay for cards and wait until they're dealt, and CloseIntroduction and
 * WaitUntilAllAreTurned deal with what follows. The pool view and the cards view are both children
 * of one screen, and drawing moves the player from the first to the second. Client and server each
 * have their own copy of the player's money, and some tests change just one of them to bring about
 * a refusal.
 */
using UIPrefab;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class LuckyDrawTests : IDisposable
{
    private const int HeroToken = 1003, TenDrawsPrice = 2520;

    /// <summary>
    /// The diamonds are enough for three draws of ten cards, which cost 7,560, and the two tokens
    /// pay for two single draws.
    /// </summary>
    private readonly MainScreenGame _game = new(game =>
    {
        game.Give(Common.CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 10_000);
        game.GiveItem(HeroToken, 2);
    });

    /// <summary>
    /// The pools come from the server, so tests can't look into Model.datas until the first reply
    /// has arrived.
    /// </summary>
    public LuckyDrawTests() => _game.Online.WaitUntil(() => Model.datas.Count > 0);

    private static PlayerContext Player => PlayerContext.Instance;
    private static LuckyModel Model => Player.luckyModel;
    private static int Diamonds => PlayerContext.UserBase.Diamond;
    private static int Tokens => Player.GetItemNumByConfigID(HeroToken);

    private static UI_Canvas_Lucky Screen => Panel<UI_Canvas_Lucky>(ComDef.LuckyUITask);
    /// <summary>
    /// Found by type among the children of the screen. Single throws unless there's exactly one,
    /// and it also finds a view that is hidden, so tests can check that a view isn't visible.
    /// </summary>
    private static UI_LuckyTakeView PoolView => Screen.Children.OfType<UI_LuckyTakeView>().Single();
    private static UI_LuckTurnView CardsView => Screen.Children.OfType<UI_LuckTurnView>().Single();
    /// <summary>
    /// Copied into a new array on each access, so a loop over the cards isn't disturbed when taps
    /// change the screen.
    /// </summary>
    private static UI_LuckyTurnItem[] Cards => [.. CardsView.m_itemList.Children.Cast<UI_LuckyTurnItem>()];

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Cards_are_drawn_with_the_odds_shown_to_the_player()
    {
        const int draws = 100_000;
        foreach (LuckyData pool in Model.datas)
        {
            Dictionary<int, int> counts = [];
            // Draws directly on the server, without paying or using the screen. One PoolState
            // lasts through all draws of a pool, so whatever it carries from one draw to the next
            // is part of the measured odds.
            _game.Online.Server.Edit(game =>
            {
                var state = new PoolState();
                for (int i = 0; i < draws; i++)
                {
                    int item = state.DrawCard(game, pool.configData).m_Key;
                    counts[item] = counts.GetValueOrDefault(item) + 1;
                }
            });

            Assert.Equal(1, pool.preList.Sum(entry => entry.Chance), precision: 6);
            foreach (LuckyPreData entry in pool.preList)
            {
                double expected = entry.Chance * draws;
                // The standard deviation of a count is at most the square root of the expected
                // count, so this allows six of them and chance alone will hardly ever fail the
                // test. For a chance of 2%, 2,000 of 100,000 draws are expected and about 1,732 to
                // 2,268 are accepted.
                double tolerance = 6 * Math.Sqrt(expected);
                // An item that was never drawn counts as zero and so fails if its chance is high
                // enough.
                int count = counts.GetValueOrDefault(entry.itemListConfig.ItemID);
                Assert.InRange(count, expected - tolerance, expected + tolerance);
            }
        }
    }

    [Fact]
    public void First_hero_draw_is_free_and_gives_a_new_hero()
    {
        OpenPool(LuckyPool.Heroes);
        // With this toggle on, the card is dealt face up, as checked below. Otherwise the player
        // has to turn it over.
        Tap(PoolView.m_SkipToggle);
        Assert.True(PoolView.m_FreeIcon.Visible);
        int tokens = Tokens, diamonds = Diamonds;
        int heroCount = PlayerGame.Roster.GetHeroData().Count;

        DrawOne(PoolView.m_BuyBtn1);
        Assert.Equal((tokens, diamonds), (Tokens, Diamonds));
        Assert.Equal(heroCount + 1, PlayerGame.Roster.GetHeroData().Count);
        Assert.Equal(EMLuckyItemType.Hero, CardsView.m_item.Content.type);
        Assert.True(IsFaceUp(CardsView.m_item));

        Tap(CardsView.m_SureBtn);
        Assert.False(PoolView.m_FreeIcon.Visible);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Free_draw_is_used_up_even_if_the_reply_does_not_fully_describe_the_pool(bool omitsPool)
    {
        // Takes the pool, or its sort, out of the reply to a draw, so the client has to notice
        // without this help that the free draw is gone. Other replies stay as they are, because a
        // null-conditional assignment does nothing if its target is null.
        _game.Online.Server.Faults.EditReply = reply =>
        {
            if (omitsPool)
                reply.luckyDrawReply?.luckyDraw = null;
            else
                reply.luckyDrawReply?.luckyDraw?.sort = 0;
        };
        OpenPool(LuckyPool.Heroes);
        Tap(PoolView.m_SkipToggle);
        DrawOne(PoolView.m_BuyBtn1);
        // Read after the free draw, so the loss of exactly one token shows that the second draw
        // wasn't free again.
        int tokens = Tokens;
        DrawOne(CardsView.m_RepBtn);
        Assert.Equal(tokens - 1, Tokens);
        Tap(CardsView.m_SureBtn);
        Assert.False(PoolView.m_FreeIcon.Visible);
    }

    [Fact]
    public void Tokens_pay_for_single_draws()
    {
        // Otherwise the first tap would take the free draw and leave both tokens untouched.
        UseFreeHeroDraw();
        OpenPool(LuckyPool.Heroes);
        Tap(PoolView.m_SkipToggle);
        int tokens = Tokens, diamonds = Diamonds;

        DrawOne(PoolView.m_BuyBtn1);
        Assert.Equal((tokens - 1, diamonds), (Tokens, Diamonds));
        DrawOne(CardsView.m_RepBtn);
        Assert.Equal((tokens - 2, diamonds), (Tokens, Diamonds));
    }

    [Fact]
    public void Ten_draws_at_once_cost_diamonds_instead_of_tokens()
    {
        OpenPool(LuckyPool.Heroes);
        Tap(PoolView.m_SkipToggle);
        int tokens = Tokens;
        // DrawTen checks that the diamonds were paid, so all that's left to check here is that the
        // two tokens weren't touched.
        DrawTen(PoolView.m_BuyBtn10);
        Assert.Equal(tokens, Tokens);
    }

    [Fact]
    public void Ten_draws_from_the_hero_pool_include_a_hero()
    {
        // The very first draw gives a hero anyway. Marking it as done makes the test depend on the
        // guarantee for ten cards.
        UseFreeHeroDraw();
        OpenPool(LuckyPool.Heroes);
        Tap(PoolView.m_SkipToggle);
        DrawTen(PoolView.m_BuyBtn10);
        // Fragments of a hero satisfy the guarantee as well as a whole hero.
        Assert.Contains(Cards, card => card.Content.type is EMLuckyItemType.Hero or EMLuckyItemType.Hero_Debris);
    }

    [Fact]
    public void Tapping_outside_the_drawn_cards_closes_them()
    {
        OpenPool(LuckyPool.Heroes);
        Tap(PoolView.m_SkipToggle);
        DrawOne(PoolView.m_BuyBtn1);
        CardsView.m_Dusk.Click();
        _game.App.Step(1);
        Assert.False(CardsView.Visible);
    }

    [Fact]
    public void Player_gets_the_items_shown_on_the_drawn_cards()
    {
        OpenPool(LuckyPool.Heroes);
        // ToDictionary throws on duplicate keys, so this relies on the player having no more than
        // one stack of each item.
        Dictionary<int, int> oldCounts = Player.AllItems.ToDictionary(item => item.ConfigId, item => item.Count);
        DrawTen(PoolView.m_BuyBtn10);

        // Heroes join the roster instead of the items, so their cards can't be compared with item
        // counts.
        IEnumerable<UI_LuckyTurnItem> itemCards = Cards.Where(card => card.Content.type != EMLuckyItemType.Hero);
        Assert.All(itemCards.GroupBy(card => card.Content.serverItem.configId), sameItem =>
        {
            // A card without a number stands for one item, and several cards may show the same
            // item. For example, cards with "" and "5" add up to 6.
            int shownCount = sameItem.Sum(card => card.m_NumText.Text == "" ? 1 : int.Parse(card.m_NumText.Text));
            int newCount = Player.GetItemNumByConfigID(sameItem.Key);
            Assert.Equal(shownCount, newCount - oldCounts.GetValueOrDefault(sameItem.Key));
        });
    }

    [Fact]
    public void Drawn_cards_can_be_turned_over_one_by_one()
    {
        OpenPool(LuckyPool.Heroes);
        DrawTen(PoolView.m_BuyBtn10);
        Assert.DoesNotContain(Cards, IsFaceUp);

        foreach (UI_LuckyTurnItem card in Cards)
        {
            // Turning a card may open the introduction of a hero or soldier, which has to be
            // closed before the next card can be tapped.
            Tap(card);
            CloseIntroduction();
        }
        WaitUntilAllAreTurned();
        Tap(CardsView.m_SureBtn);
        Assert.False(CardsView.VisibleInTree);
    }

    [Fact]
    public void Tapping_repeatedly_does_not_close_a_new_hero_at_once()
    {
        const int heroId = 2001;
        TipsUtil.OpenLuckyObatinTips(LuckyTurnData.Create(new Common.Item { configId = heroId, count = 1 }));
        _game.App.Step(0.3);
        // These taps come about 0.3, 0.5 and 0.7 seconds after the pop-up opens, and it has to
        // ignore all of them. The tap a good second later must close it.
        for (int i = 0; i < 3; i++) _game.App.Click(375, 1200).Step(0.2);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.LuckyObtainTipsUITask));

        _game.App.Step(1);
        _game.App.Click(375, 1200).Step(0.2);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.LuckyObtainTipsUITask));
    }

    [Fact]
    public void Player_can_turn_over_all_remaining_cards_with_one_tap()
    {
        OpenPool(LuckyPool.Heroes);
        DrawTen(PoolView.m_BuyBtn10);
        Tap(Cards[4]);
        CloseIntroduction();
        // Comparing the whole list shows that the tapped card was turned and the other nine
        // weren't.
        Assert.Equal([Cards[4]], Cards.Where(IsFaceUp));

        Tap(CardsView.m_OneKeyBtn);
        WaitUntilAllAreTurned();
    }

    [Fact]
    public void Drawing_again_deals_new_cards_face_down()
    {
        OpenPool(LuckyPool.Heroes);
        DrawTen(PoolView.m_BuyBtn10);
        Tap(CardsView.m_OneKeyBtn);
        WaitUntilAllAreTurned();

        // The new cards appear in the view that showed the old ones, so a card that isn't reset
        // would still be face up.
        DrawTen(CardsView.m_RepBtn);
        Assert.DoesNotContain(Cards, IsFaceUp);
    }

    [Fact]
    public void Player_without_diamonds_can_still_use_the_free_draw()
    {
        // Only the client's data changes, and the server still has the diamonds. The refusal of
        // the ten draws below therefore comes from the client.
        RemoveItemsAndDiamonds();
        OpenPool(LuckyPool.Heroes);
        Tap(PoolView.m_BuyBtn10);
        Assert.Equal("Not enough diamonds.", MainScreenGame.Tip);

        Tap(PoolView.m_BuyBtn1);
        // The toggle for skipping wasn't tapped, so the new hero is introduced before the button
        // for closing the cards appears.
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.LuckyObtainTipsUITask));
        string introduction = Panel<UI_LuckyObtainTips>(ComDef.LuckyObtainTipsUITask).VisibleText();
        Assert.Contains("New Hero", introduction);
        Assert.Contains(CardsView.m_item.Content.heroDevelopData!.m_Name, introduction);

        CloseIntroduction();
        _game.Online.WaitUntil(() => CardsView.m_SureBtn.VisibleInTree);
    }

    [Fact]
    public void Lucky_draw_pools_show_their_prices_and_free_draws()
    {
        RemoveItemsAndDiamonds();
        // This records one draw, so the pool promises a hero by draw 9. Ten draws cost 2,520
        // diamonds, nine times the price of one.
        UseFreeHeroDraw();
        OpenPool(LuckyPool.Heroes);
        Assert.Contains(
            $"A hero by draw 9 Ten cards, one hero guaranteed Draw 280 Draw 10 {TenDrawsPrice}", PoolView.VisibleText());

        Tap(PoolView.m_Back);
        List pools = Screen.m_view.m_LuckyItemList;
        Assert.Equal("Clover Draw Tools, books and luck Free 1", pools.ChildAt(0).VisibleText());
        // The time left is a minute short of two days, and the text rounds it down to full hours.
        Assert.Equal("Hall of Heroes Heroes up to Free in 1d 23h", pools.ChildAt(2).VisibleText());
    }

    [Fact]
    public void Pools_only_show_an_element_if_all_their_heroes_have_it()
    {
        OpenLuckyDraw();
        foreach (LuckyData pool in Model.datas)
        {
            // Reduces the heroes of the pool to their different elements. Elements 3 and 3 become
            // a single 3 and call for its icon, while 3 and 5, or no heroes at all, call for none.
            int[] elements = [.. pool.GetPreListByHero().Select(entry => entry.heroDevelopData!.m_Element).Distinct()];
            string? expectedIcon = elements is [int element] ? ElementLook.GetIcon(element) : null;
            Image icon = ((UI_LuckyItem)Screen.m_view.m_LuckyItemList.ChildAt(pool.type - 1)).m_ElementIcon;
            // The type is on both sides just so that a failure tells which pool is wrong.
            Assert.Equal((pool.type, expectedIcon), (pool.type, icon.Visible ? icon.Icon : null));
        }
    }

    [Fact]
    public void Tapping_a_banner_opens_the_card_of_the_featured_hero()
    {
        OpenLuckyDraw();
        var banner = (UI_LuckyBannerItem)Screen.m_view.m_myListComponent.ChildAt(0);
        Tap(banner);
        Assert.Contains(banner.m_HeroName.Text, Panel<Component>(ComDef.CardTipsUITask).VisibleText());
    }

    [Fact]
    public void Preview_of_a_pool_shows_the_chance_of_drawing_each_item()
    {
        OpenPool(LuckyPool.Luck);
        Tap(PoolView.m_PreViewBtn);
        Assert.StartsWith("What's inside Items 6.6% 2%", Panel<Component>(ComDef.LuckyPreUITask).VisibleText());
    }

    [Fact]
    public void Refused_draw_shows_the_reason_and_returns_to_the_pool()
    {
        OpenPool(LuckyPool.Heroes);
        // Empties the purse on the server only. The client still counts its diamonds, so it asks
        // for confirmation and sends the request, which the server then refuses.
        _game.Online.Server.Edit(game => game.Save.Currencies.Clear());
        Tap(PoolView.m_BuyBtn10);
        Tap(BootedGame.MessageBox.m_Btn_ok);
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.PopUpPanel));
        Assert.Equal("You cannot afford this.", BootedGame.MessageBox.m_msg.Text);

        // The pool must appear even if another message replaces the error message.
        PopUpUtil.ShowMessage("");
        _game.App.Step(1);
        Tap(BootedGame.MessageBox.m_Btn_okm);
        _game.App.Step(2);
        // Full opacity and a visible Back button show that the pool view is back and the player
        // isn't stuck.
        Assert.Equal(1, PoolView.m_UI.Alpha);
        Assert.True(PoolView.m_Back.Visible);
    }

    [Fact]
    public void Weekly_pool_is_replaced_without_restarting_the_game()
    {
        LuckyData oldPool = Model.datas.Find(pool => pool.type == LuckyPool.Weekly)!;
        List<int> oldBanners = [.. Model.lucktBanners.Select(banner => banner.ID)];
        Model.currData = oldPool;
        // specialCardCd holds the seconds until the pool ends. The clock jumps to three seconds
        // before the end, and the ten seconds that follow take the client across it while it's
        // running.
        _game.Online.AdvanceTime(TimeSpan.FromSeconds(oldPool.specialCardCd - 3));
        _game.App.Step(10);

        Assert.NotEqual(oldPool.sort, Model.currData!.sort);
        // The new countdown must have started and can't exceed a week, which is 604,800 seconds.
        Assert.InRange(Model.currData.specialCardCd, 1, 7 * 86400);
        Assert.Empty(oldBanners.Intersect(Model.lucktBanners.Select(banner => banner.ID)));
    }

    [Fact]
    public void Player_cannot_draw_again_from_a_weekly_pool_that_has_ended()
    {
        OpenPool(LuckyPool.Weekly);
        Tap(PoolView.m_SkipToggle);
        Tap(PoolView.m_BuyBtn1);
        Tap(BootedGame.MessageBox.m_Btn_ok);
        _game.Online.WaitUntil(() => CardsView.Visible && CardsView.m_RepBtn.Visible);
        // Read after the first draw has been paid for, so that the comparison at the end covers
        // just the second one.
        int diamonds = Diamonds;
        _game.App.Step(1);

        // The week ends before the player confirms the draw.
        Tap(CardsView.m_RepBtn);
        // The message asking for confirmation is still open while the week ends, so the player
        // agrees to an offer that no longer exists. The draw must cost nothing and lead back to
        // the pool.
        _game.Online.AdvanceTime(TimeSpan.FromDays(7));
        _game.App.Step(10);
        Tap(BootedGame.MessageBox.m_Btn_ok);
        Assert.Equal("This offer has ended.", MainScreenGame.Tip);

        _game.App.Step(3);
        Assert.Equal(diamonds, Diamonds);
        Assert.True(PoolView.m_Back.Visible);
        Assert.False(CardsView.Visible);
    }

    [Fact]
    public void Next_weekly_pool_opens_even_if_the_current_one_does_not_end_at_midnight()
    {
        // Only the first list of pools to arrive claims that the weekly pool ends in five seconds.
        // When that time is up, the client has to fetch the list again, and that reply passes
        // through unchanged.
        bool isFirstReply = true;
        _game.Online.Server.Faults.EditReply = reply =>
        {
            if (reply.getLuckyDrawInfoReply is not { } info || !isFirstReply) return;

            isFirstReply = false;
            info.luckyDraw.Single(pool => pool.type == LuckyPool.Weekly).specialCardCd = 5;
        };
        OpenPool(LuckyPool.Weekly);
        _game.App.Step(10);
        Tap(PoolView.m_BuyBtn1);
        Assert.Equal("Draw for 280 diamonds?", BootedGame.MessageBox.m_msg.VisibleText());
    }

    [Fact]
    public void Only_the_first_of_several_pools_of_the_same_type_is_shown()
    {
        int firstRow = Model.datas.Single(pool => pool.type == LuckyPool.Weekly).sort;
        // Picks a row that differs from the real one, so the check at the end can tell which of
        // the two pools was kept.
        int otherRow = firstRow == 1 ? 2 : 1;
        _game.Online.Server.Faults.EditReply = reply =>
            reply.getLuckyDrawInfoReply?.luckyDraw.Add(new() { type = LuckyPool.Weekly, sort = otherRow });
        OpenLuckyDraw();
        Assert.Equal(4, Screen.m_view.m_LuckyItemList.ItemCount);
        Assert.Equal(firstRow, Model.datas.Single(pool => pool.type == LuckyPool.Weekly).sort);
    }

    /// <summary>
    /// The back must have faded out completely and the face must have its full width, so a card
    /// that is still turning doesn't count.
    /// </summary>
    private static bool IsFaceUp(UI_LuckyTurnItem card) => card.m_CardBg.Alpha == 0 && card.m_Face.ScaleX == 1;

    /// <summary>
    /// Replaces the client's items with an empty list and sets its diamonds to zero, since the
    /// amount in the message is left at its default. The server's data stays the same.
    /// </summary>
    private static void RemoveItemsAndDiamonds()
    {
        Player.InitAllItem4Server(new());
        Player.UpdateCurrencyManager4Server(
            new() { currency = { new() { type = Common.CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND } } });
    }

    /// <summary>Lets the server act as if the player had just used the free draw for heroes.</summary>
    private void UseFreeHeroDraw() => _game.Online.Server.Edit(game =>
    {
        // The missing minute keeps the remaining time safely below two days, so texts that show it
        // don't depend on how fast a test runs.
        int almostTwoDays = 2 * 86400 - 60;
        game.Save.Pools[LuckyPool.Heroes] = new PoolState { Draws = 1, FreeAt = game.Now + almostTwoDays };
    });

    private void OpenLuckyDraw()
    {
        UIManager.Instance.Open(ComDef.LuckyUITask, push: true);
        _game.App.Step(1);
    }

    private void OpenPool(int type)
    {
        OpenLuckyDraw();
        // Types count from 1 and list positions from 0, so type 1 is the first child.
        Tap(Screen.m_view.m_LuckyItemList.ChildAt(type - 1));
    }

    /// <summary>
    /// Callers turn on the toggle for skipping first. Without it, the button waited for here would
    /// not appear until the card had been turned over.
    /// </summary>
    private void DrawOne(Node button)
    {
        Tap(button);
        _game.Online.WaitUntil(() => CardsView.Visible && CardsView.m_SureBtn.Visible);
        // Wait, because the buttons ignore taps until the player has had time to see them.
        _game.App.Step(1);
    }

    /// <summary>Draws ten cards for diamonds, and waits until they've been dealt.</summary>
    private void DrawTen(Node button)
    {
        // Read before tapping, because the price is checked against it once the cards are there.
        // The player needs at least 2,520 diamonds, or no confirmation would appear.
        int diamonds = Diamonds;
        Tap(button);
        Assert.Equal($"Draw for {TenDrawsPrice} diamonds?", BootedGame.MessageBox.m_msg.VisibleText());
        Tap(BootedGame.MessageBox.m_Btn_ok);
        _game.Online.WaitUntil(() => CardsView.Visible);
        _game.App.Step(1);
        Assert.Equal(diamonds - TenDrawsPrice, Diamonds);
    }

    /// <summary>Closes the pop-up that introduces a new hero or soldier, if there's one.</summary>
    private void CloseIntroduction()
    {
        // The introduction needs a moment to open after a card is turned. Checking at once could
        // miss it and leave it lying over the cards.
        _game.App.Step(0.6);
        if (!UIManager.Instance.IsUIShow(ComDef.LuckyObtainTipsUITask)) return;

        // The pop-up ignores taps that come too early, so wait well beyond that time before
        // closing it.
        _game.App.Step(2);
        _game.App.Click(375, 1200);
        _game.App.Step(0.5);
    }

    private void WaitUntilAllAreTurned()
    {
        // Each round closes at most one introduction, and 20 rounds are plenty for ten cards. The
        // loop gives up without an error, so the check after it reports any card that is still
        // face down.
        for (int i = 0; i < 20 && !CardsView.m_SureBtn.VisibleInTree; i++) CloseIntroduction();
        Assert.All(Cards, card => Assert.True(IsFaceUp(card)));
    }

    /// <summary>
    /// Adds a pause to the tap of the game fixture, so that the next view or message has time to
    /// appear before the test goes on.
    /// </summary>
    private void Tap(Node node)
    {
        _game.Tap(node);
        _game.App.Step(0.6);
    }
}
