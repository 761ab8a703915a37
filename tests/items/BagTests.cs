/*
 * Plays through the bag screen as a player would and checks both what appears on screen and what
 * changes in the player's data. For each test, the constructor has a fresh game with three medals
 * and a chest added, opens the bag and runs a frame. SelectItem then presses a cell and returns
 * the description that unfolds in the list, whose buttons either act at once or open the pop-up
 * for choosing a count. The game's state sits in the singletons behind Manager and Player, so the
 * static properties read it anew on each access. Dispose has to end the game before another test
 * starts one.
 */
using BackPack;
using Common;
using VelkGame.UI;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class BagTests : IDisposable
{
    private const int CoinPack = 1301, HeroBook = 1101, VigorDrink = 1121, VipMedal = 1402, GiftChest = 1500, Sword = 5101;

    /// <summary>
    /// xUnit creates a new instance of the class for each test, and field initializers run before
    /// the constructor body, so the game already exists when the constructor opens the bag.
    /// </summary>
    private readonly PlayerGame _game = new(prepare: game =>
    {
        game.GiveItem(VipMedal, 3);
        game.GiveItem(GiftChest, 1);
    });
    private readonly UI_BackPack _bag;

    /// <summary>
    /// The bag has to be open before Panel can fetch it, and a frame has to run before tests look
    /// for cells.
    /// </summary>
    public BagTests()
    {
        Manager.Open(ComDef.BackPackUI, push: true);
        _bag = Panel<UI_BackPack>(ComDef.BackPackUI);
        _game.Online.App.Step();
    }

    private static UIManager Manager => UIManager.Instance;
    private static PlayerContext Player => PlayerContext.Instance;
    private static int Coins => Player.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_MONEY);
    private static int Vigor => Player.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR);
    /// <summary>
    /// Looked up on each access instead of being stored, because the pop-up only opens in the
    /// course of a test.
    /// </summary>
    private static UI_ItemOperatePanel CountPopup => Panel<UI_ItemOperatePanel>(ComDef.ItemOperateUI);
    private static UI_ObtainingItems RewardPopup => Panel<UI_ObtainingItems>(ComDef.ObtainingItems);

    /// <summary>
    /// Evaluated lazily, so each use reflects the current tab and scroll position. The list holds
    /// rows of cells and, between them, the description of the selected item, which the type filter
    /// leaves out.
    /// </summary>
    private IEnumerable<UI_ItemCell> Cells =>
        _bag.m_ItemList.Children.OfType<UI_ItemGroup>().SelectMany(row => row.Children).OfType<UI_ItemCell>()
            .Where(cell => cell.Visible);

    private IEnumerable<UI_ItemOperation> Descriptions => _bag.m_ItemList.Children.OfType<UI_ItemOperation>();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Each_tab_of_the_bag_shows_one_kind_of_item()
    {
        // Puts a sword straight into the client's data so that the equipment tab has something to
        // show. The Contains check matters because Assert.All also passes on an empty sequence.
        Player.UpdateItem(9001, Sword, 1);
        _bag.m_Btn_Equip.Press();
        _game.Online.App.Step();
        Assert.Contains(Cells, cell => cell._configId == Sword);
        Assert.All(Cells, cell => Assert.Equal((int)ItemBase.TableType.Equip, GetTab(cell)));

        _bag.m_Btn_Other.Press();
        _game.Online.App.Step();
        Assert.All(Cells, cell => Assert.Equal((int)ItemBase.TableType.Other, GetTab(cell)));

        static int GetTab(UI_ItemCell cell) => ConfigDataMgr.Instance.GetItemListConfig(cell._configId)!.TabType;
    }

    [Fact]
    public void First_banner_in_the_bag_opens_the_lucky_draw()
    {
        Tap(_bag.m_LoopActiveList.Item(0)!);
        Assert.True(Manager.IsUIShow(ComDef.LuckyUITask));
    }

    [Fact]
    public void Part_of_a_stack_can_be_sold()
    {
        ItemBase book = GetStack(HeroBook);
        int coins = Coins, count = book.Count;
        Tap(SelectItem(HeroBook).m_Btn_Sell2);
        // Tap hits the middle of a node, so this sets the slider to half of the 20 books. Seven
        // taps on minus then leave 3, and the price of 30 means 10 coins for each book.
        Tap(CountPopup.m_ProgressSlider);
        Assert.Equal("10/20", CountPopup.m_CurrNum.Text);
        for (int i = 0; i < 7; i++) Tap(CountPopup.m_BtnMinus);
        Assert.Equal("3/20", CountPopup.m_CurrNum.Text);
        Assert.Equal("30", CountPopup.m_Price.Text);

        Tap(CountPopup.m_Use);
        // The stack isn't looked up again, so this wait only ends if the client updates the same
        // ItemBase object when the reply comes in. Coins get a wait of their own, as they needn't
        // change in the same frame.
        _game.Online.WaitUntil(() => book.Count == count - 3);
        _game.Online.WaitUntil(() => Coins == coins + 30);
        Assert.False(Manager.IsUIShow(ComDef.ItemOperateUI));
        Assert.Empty(Descriptions);
    }

    [Fact]
    public void Several_items_can_be_used_at_once()
    {
        int coins = Coins;
        Tap(SelectItem(CoinPack).m_Btn_Use);
        Assert.Equal("1/2", CountPopup.m_CurrNum.Text);
        Tap(CountPopup.m_BtnAdd);
        Tap(CountPopup.m_Use);
        // The count starts at 1 and one tap on plus makes it 2, so both packs together give 10,000
        // coins. A used-up stack disappears from the player's data instead of staying with a count
        // of zero.
        Assert.Equal(coins + 10_000, Coins);
        Assert.Null(Player.GetItemByConfigID(CoinPack));
    }

    [Fact]
    public void Opened_gift_chest_shows_its_contents()
    {
        // Cells only yields visible cells that are in the list, so the chest has to be scrolled
        // into view before SelectItem can find it.
        ScrollToEnd();
        Tap(SelectItem(GiftChest).m_Btn_Use);
        Assert.True(Manager.IsUIShow(ComDef.ObtainingItems), "The contents aren't shown.");
        // The first press reveals all the rewards and leaves the pop-up open, so its cells can be
        // read below.
        RewardPopup.m_BtnAnywhere.Press();

        const int heroToken = 1003, hourglass = 1201;
        (int Item, int Count)[] expected =
        [
            (heroToken, 1), ((int)CURRENCY_TYPE.CURRENCY_TYPE_MONEY, 10_000), (ProgressionRules.UniversalFragment, 10),
            (hourglass, 2),
        ];
        IEnumerable<UI_ItemCell> cells =
            RewardPopup.m_ItemList.Children.Cast<UI_ItemCell2>().Select(cell => cell.m_Btn_ItemCell);
        // Comparing sequences also checks the order and number of the rewards. int.Parse throws if
        // a count is abbreviated, for example as 10K.
        Assert.Equal(expected, cells.Select(cell => (cell._configId, int.Parse(cell.m_Count.Text))));
    }

    [Fact]
    public void Player_cannot_select_more_vigor_drinks_than_the_maximum_vigor_allows()
    {
        // The player can have up to 999 vigor, so there's only room for one drink.
        Player.UpdateCurrency4Server(new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_VIGOR, num = 950 });
        // A drink gives 30 vigor: 950 + 30 = 980 still fits, but a second drink would make 1010.
        // Without the limit, the pop-up would offer both drinks and show 1/2.
        Tap(SelectItem(VigorDrink).m_Btn_Use);
        Assert.Equal("1/1", CountPopup.m_CurrNum.Text);
    }

    [Fact]
    public void Last_vigor_drink_is_used_without_asking_how_many_to_use()
    {
        int vigor = Vigor;
        Tap(SelectItem(VigorDrink).m_Btn_Use);
        Assert.Equal("1/2", CountPopup.m_CurrNum.Text);
        Tap(CountPopup.m_Use);
        // The pop-up with the reward would otherwise lie over the bag and catch the next tap.
        Manager.CloseUI(ComDef.ObtainingItems);
        Assert.Equal(vigor + 30, Vigor);
        Assert.Equal(1, GetStack(VigorDrink).Count);

        // With a single drink left, this tap alone uses it and no count is confirmed. The total of
        // 60 is twice the 30 vigor of one drink.
        Tap(SelectItem(VigorDrink).m_Btn_Use);
        Assert.Equal(vigor + 60, Vigor);
        Assert.Null(Player.GetItemByConfigID(VigorDrink));
    }

    [Fact]
    public void Vip_medals_give_vip_points()
    {
        int points = Player.vipData.m_VIPExp;
        ScrollToEnd();
        Tap(SelectItem(VipMedal).m_Btn_Use);
        Assert.Equal("1/3", CountPopup.m_CurrNum.Text);
        Tap(CountPopup.m_BtnAdd);
        Tap(CountPopup.m_Use);
        // Two of the three medals are used, at 500 points each, which leaves one in the bag.
        Assert.Equal(points + 1000, Player.vipData.m_VIPExp);
        Assert.Equal(1, GetStack(VipMedal).Count);
    }

    [Fact]
    public void Nothing_is_sold_if_the_selected_count_is_zero()
    {
        int count = GetStack(HeroBook).Count;
        SelectItem(HeroBook).m_Btn_Sell2.Press();
        // The count starts at 1, so the first press reaches zero and the other two check that it
        // doesn't go below.
        for (int i = 0; i < 3; i++) CountPopup.m_BtnMinus.Press();
        Assert.Equal($"0/{count}", CountPopup.m_CurrNum.Text);

        CountPopup.m_Use.Press();
        // If the game had sent a request to sell, the server would have processed that request before sending this reply.
        _game.Online.Send<Server.GetVigorPointReply>(new Client.ClientMessage { getVigorPoint = new() });
        Assert.Equal(count, GetStack(HeroBook).Count);
    }

    [Fact]
    public void Pop_up_for_using_items_closes_when_none_are_left()
    {
        ItemBase packs = GetStack(CoinPack);
        Player.BackPackData.UseItem(packs.InstanceId, packs.Count);
        // The reply to UseItem hasn't been handled yet, so the pop-up opens for packs that are
        // about to vanish. It has to close by itself once they do.
        PopUpUtil.OpenItemOperate(UI_ItemOperatePanel.Use, packs);
        Assert.True(Manager.IsUIShow(ComDef.ItemOperateUI));

        _game.Online.WaitUntil(() => Player.GetItemByConfigID(CoinPack) == null);
        _game.Online.App.Step();
        Assert.False(Manager.IsUIShow(ComDef.ItemOperateUI));
    }

    [Fact]
    public void Holding_the_plus_button_keeps_increasing_the_count()
    {
        SelectItem(HeroBook).m_Btn_Sell2.Press();
        _game.Online.App.Step(0.5);
        // Measured only after half a second, so that the button has come to rest where the touch
        // will land.
        SkiaSharp.SKRect button = CountPopup.m_BtnAdd.GlobalRect;
        System.Numerics.Vector2 center = new(button.MidX, button.MidY);
        Engine.Input input = _game.Online.App.App.Input;

        // The finger stays down while time passes, unlike with Press or Click. The count is read
        // before the finger is lifted, so the last check also fails if the release itself adds one
        // more.
        input.Touch(0, center, down: true);
        _game.Online.App.Step(1.5);
        string count = CountPopup.m_CurrNum.Text;
        Assert.NotEqual($"1/{GetStack(HeroBook).Count}", count);

        input.Touch(0, center, down: false);
        _game.Online.App.Step();
        Assert.Equal(count, CountPopup.m_CurrNum.Text);
    }

    [Fact]
    public void First_tap_reveals_all_rewards_and_the_second_closes_the_pop_up()
    {
        Player.BackPackData.UseItem(GetStack(CoinPack).InstanceId, 1);
        _game.Online.WaitUntil(() => Manager.IsUIShow(ComDef.ObtainingItems));
        UI_ObtainingItems popup = RewardPopup;
        // The list can't be touched until all rewards are revealed, so this shows that the first
        // press really cuts the reveal short.
        Assert.False(popup.m_ItemList.Touchable);

        popup.m_BtnAnywhere.Press();
        Assert.All(popup.m_ItemList.Children, cell => Assert.True(cell.Visible));
        Assert.True(popup.m_ItemList.Touchable);

        popup.m_BtnAnywhere.Press();
        Assert.False(Manager.IsUIShow(ComDef.ObtainingItems));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Leaving_the_bag_clears_the_badges_for_new_items(bool isClosedByOtherScreen)
    {
        ItemBase book = GetStack(HeroBook);
        // A count above the known one marks the item as new, which turns the badge on.
        Player.UpdateItem(book.InstanceId, HeroBook, book.Count + 1);
        Assert.True(Player.BackPackData.CheckBackPackRedPoint());

        // The badges must be cleared however the bag closes, not just by its own Back button.
        if (isClosedByOtherScreen)
            Manager.CloseUI(ComDef.BackPackUI);
        else
            _bag.m_Back.Press();
        Assert.False(Player.BackPackData.CheckBackPackRedPoint());
        Assert.False(Manager.IsUIShow(ComDef.BackPackUI));
    }

    [Fact]
    public void Escape_closes_one_window_at_a_time()
    {
        SelectItem(HeroBook).m_Btn_Sell2.Press();
        _game.Online.App.Step(0.5);
        _game.Online.App.Press(Key.Escape);
        Assert.False(Manager.IsUIShow(ComDef.ItemOperateUI));
        Assert.True(Manager.IsUIShow(ComDef.BackPackUI));

        _game.Online.App.Press(Key.Escape);
        Assert.False(Manager.IsUIShow(ComDef.BackPackUI));
    }

    private static ItemBase GetStack(int configId) => Player.GetItemByConfigID(configId)!;

    private void ScrollToEnd() => _bag.m_ItemList.ScrollTo(_bag.m_ItemList.ItemCount - 1);

    /// <summary>
    /// Clicks the screen at the centre of the node, so whatever lies on top of the node gets the
    /// click, as it would for a player. Press skips this and acts on the node itself. The steps
    /// before and after leave time for animations and for replies from the server.
    /// </summary>
    private void Tap(Node node)
    {
        _game.Online.App.Step(0.5);
        Assert.True(node.VisibleInTree);
        (float x, float y) = node.LocalToGlobal(node.Width / 2, node.Height / 2);
        _game.Online.App.Click(x, y);
        _game.Online.App.Step(0.5);
    }

    /// <summary>Selects an item in the bag and returns its description.</summary>
    private UI_ItemOperation SelectItem(int configId)
    {
        // First throws if no visible cell has the item, and Single throws unless exactly one
        // description is open.
        Cells.First(cell => cell._configId == configId).Press();
        _game.Online.App.Step();
        return Descriptions.Single();
    }
}
