using BackPack;
using Common;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The bag and its pop-ups against the local server.</summary>
[Collection("Game")]
public sealed class BagTests : IDisposable
{
    private const int CoinPack = 1301, HeroBook = 1101, VigorDrink = 1121, VipMedal = 1402, Sword = 5101;

    private readonly PlayerGame _game = new(prepare: game => game.GiveItem(VipMedal, 3));
    private readonly UI_BackPack _bag;

    public BagTests()
    {
        Manager.Open(ComDef.BackPackUI, push: true);
        _bag = Panel<UI_BackPack>(ComDef.BackPackUI);
        _game.Online.App.Step();
    }

    private static UIManager Manager => UIManager.Instance;
    private static PlayerContext Player => PlayerContext.Instance;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Tabs_show_the_items_of_their_kind()
    {
        Player.UpdateItem(9001, Sword, 1);
        _bag.m_Btn_Equip.Press();
        _game.Online.App.Step();
        int[] shown = [.. Cells().Select(cell => cell._configId)];
        Assert.Contains(Sword, shown);
        Assert.All(shown, id => Assert.Equal((int)ItemBase.TableType.Equip, TabOf(id)));
        _bag.m_Btn_Other.Press();
        _game.Online.App.Step();
        Assert.All(Cells(), cell => Assert.Equal((int)ItemBase.TableType.Other, TabOf(cell._configId)));
        // The first banner leads to the lucky draw.
        Tap(_bag.m_LoopActiveList.Item(0)!);
        Assert.True(Manager.IsUIShow(ComDef.LuckyUITask));

        static int TabOf(int item) => ConfigDataMgr.Instance.GetItemListConfig(item)!.TabType;
    }

    [Fact]
    public void A_chosen_item_tells_about_itself_and_can_be_sold()
    {
        ItemBase book = Held(HeroBook);
        int coins = Player.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_MONEY), count = book.Count;
        Tap(Choose(HeroBook).m_Btn_Sell2);
        UI_ItemOperatePanel panel = Panel<UI_ItemOperatePanel>(ComDef.ItemOperateUI);
        Tap(panel.m_ProgressSlider);
        Assert.Equal("10/20", panel.m_CurrNum.Text);
        for (int i = 0; i < 7; i++) Tap(panel.m_BtnMinus);
        Assert.Equal(("3/20", "30"), (panel.m_CurrNum.Text, panel.m_Price.Text));

        Tap(panel.m_Use);

        _game.Online.WaitUntil(() => book.Count == count - 3);
        _game.Online.WaitUntil(() => Player.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_MONEY) == coins + 30);
        Assert.False(Manager.IsUIShow(ComDef.ItemOperateUI));
        Assert.Empty(Details());
    }

    [Fact]
    public void Items_are_used_as_many_as_the_player_says()
    {
        int coins = Player.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_MONEY);
        UseSome(CoinPack, "1/2", more: 1);
        Assert.Equal((coins + 10_000, null), (Player.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_MONEY), Held(CoinPack)));

        // Vigor that has come back is no limit for drinks.
        int vigor = Player.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR);
        // 999 is the most that can be held.
        Hold(950);
        Tap(Choose(VigorDrink).m_Btn_Use);
        Assert.Equal("1/1", Panel<UI_ItemOperatePanel>(ComDef.ItemOperateUI).m_CurrNum.Text);
        Manager.CloseUI(ComDef.ItemOperateUI);
        Hold(vigor);
        UseSome(VigorDrink, "1/2", more: 0);
        Assert.Equal((vigor + 30, 1), (Player.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR), Held(VigorDrink).Count));
        // The last one goes without a question.
        Tap(Choose(VigorDrink).m_Btn_Use);
        Assert.Equal((vigor + 60, null), (Player.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR), Held(VigorDrink)));
        Manager.CloseUI(ComDef.ObtainingItems);

        int points = Player.vipData.m_VIPExp;
        _bag.m_ItemList.ScrollTo(_bag.m_ItemList.ItemCount - 1);
        UseSome(VipMedal, "1/3", more: 1);
        Assert.Equal((points + 1000, 1), (Player.vipData.m_VIPExp, Held(VipMedal).Count));

        static void Hold(int vigor) =>
            Player.UpdateCurrency4Server(new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_VIGOR, num = vigor });

        void UseSome(int item, string count, int more)
        {
            Tap(Choose(item).m_Btn_Use);
            UI_ItemOperatePanel panel = Panel<UI_ItemOperatePanel>(ComDef.ItemOperateUI);
            Assert.Equal(count, panel.m_CurrNum.Text);
            for (int i = 0; i < more; i++) Tap(panel.m_BtnAdd);
            Tap(panel.m_Use);
            Manager.CloseUI(ComDef.ObtainingItems);
        }
    }

    [Fact]
    public void Nothing_is_sold_when_the_count_is_none()
    {
        int count = Held(HeroBook).Count;
        Choose(HeroBook).m_Btn_Sell2.Press();
        UI_ItemOperatePanel panel = Panel<UI_ItemOperatePanel>(ComDef.ItemOperateUI);
        for (int i = 0; i < 3; i++) panel.m_BtnMinus.Press();
        Assert.Equal($"0/{count}", panel.m_CurrNum.Text);
        panel.m_Use.Press();
        _game.Online.Send<Server.GetVigorPointReply>(new Client.ClientMessage { getVigorPoint = new() });
        Assert.Equal(count, Held(HeroBook).Count);
    }

    [Fact]
    public void A_box_about_a_stack_that_is_used_up_meanwhile_closes()
    {
        ItemBase packs = Held(CoinPack);
        Player.BackPackData.UseItem(packs.InstanceId, packs.Count);
        PopUpUtil.OpenItemOperate(UI_ItemOperatePanel.Use, packs);
        Assert.True(Manager.IsUIShow(ComDef.ItemOperateUI));
        _game.Online.WaitUntil(() => Player.GetItemByConfigID(CoinPack) == null);
        _game.Online.App.Step();
        Assert.False(Manager.IsUIShow(ComDef.ItemOperateUI));
    }

    [Fact]
    public void A_count_that_runs_under_a_finger_stops_where_the_finger_lets_go()
    {
        Choose(HeroBook).m_Btn_Sell2.Press();
        UI_ItemOperatePanel panel = Panel<UI_ItemOperatePanel>(ComDef.ItemOperateUI);
        _game.Online.App.Step(0.5);
        System.Numerics.Vector2 plus = new(panel.m_BtnAdd.GlobalRect.MidX, panel.m_BtnAdd.GlobalRect.MidY);
        Engine.Input input = _game.Online.App.App.Input;
        input.Touch(0, plus, down: true);
        _game.Online.App.Step(1.5);
        string count = panel.m_CurrNum.Text;
        Assert.NotEqual($"1/{Held(HeroBook).Count}", count);
        input.Touch(0, plus, down: false);
        _game.Online.App.Step();
        Assert.Equal(count, panel.m_CurrNum.Text);
    }

    [Fact]
    public void What_a_used_item_gave_is_revealed_at_the_first_tap_and_closed_at_the_next()
    {
        Player.BackPackData.UseItem(Held(CoinPack).InstanceId, 1);
        _game.Online.WaitUntil(() => Manager.IsUIShow(ComDef.ObtainingItems));
        UI_ObtainingItems panel = Panel<UI_ObtainingItems>(ComDef.ObtainingItems);
        Assert.False(panel.m_ItemList.Touchable);

        panel.m_BtnAnywhere.Press();

        Assert.All(panel.m_ItemList.Children, cell => Assert.True(cell.Visible));
        Assert.True(panel.m_ItemList.Touchable);
        panel.m_BtnAnywhere.Press();
        Assert.False(Manager.IsUIShow(ComDef.ObtainingItems));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Leaving_the_bag_takes_the_marks_of_new_items_away(bool byABanner)
    {
        Player.UpdateItem(Held(HeroBook).InstanceId, HeroBook, Held(HeroBook).Count + 1);
        Assert.True(Player.BackPackData.CheckBackPackRedPoint());
        if (byABanner) Manager.CloseUI(ComDef.BackPackUI);
        else _bag.m_Back.Press();
        Assert.False(Player.BackPackData.CheckBackPackRedPoint());
        Assert.False(Manager.IsUIShow(ComDef.BackPackUI));
    }

    [Fact]
    public void Escape_leaves_one_window_after_the_other()
    {
        Choose(HeroBook).m_Btn_Sell2.Press();
        _game.Online.App.Step(0.5);
        _game.Online.App.Press(Key.Escape);
        Assert.False(Manager.IsUIShow(ComDef.ItemOperateUI));
        Assert.True(Manager.IsUIShow(ComDef.BackPackUI));
        _game.Online.App.Press(Key.Escape);
        Assert.False(Manager.IsUIShow(ComDef.BackPackUI));
    }

    private static ItemBase Held(int configId) => Player.GetItemByConfigID(configId)!;

    private IEnumerable<UI_ItemCell> Cells() =>
        _bag.m_ItemList.Children.OfType<UI_ItemGroup>().SelectMany(row => row.Children).OfType<UI_ItemCell>()
            .Where(cell => cell.Visible);

    private IEnumerable<UI_ItemOperation> Details() => _bag.m_ItemList.Children.OfType<UI_ItemOperation>();

    private void Tap(Node node)
    {
        _game.Online.App.Step(0.5);
        Assert.True(node.VisibleInTree);
        (float x, float y) = node.LocalToGlobal(node.Width / 2, node.Height / 2);
        _game.Online.App.Click(x, y);
        _game.Online.App.Step(0.5);
    }

    private UI_ItemOperation Choose(int configId)
    {
        Cells().First(cell => cell._configId == configId).Press();
        _game.Online.App.Step();
        return Details().Single();
    }
}
