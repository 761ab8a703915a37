/*
 * Checks which resources the bar of the main screen shows, in what order and with what amounts.
 * The server starts with a different amount for each item, so a number in the bar is enough to
 * identify its resource. Tests choose a mode or open a screen, step the app, collect the visible
 * resource nodes from the tree and compare their texts with amounts that are looked up on the
 * server by localized name. Further tests cover the storage bar, the regeneration countdown in
 * tooltips and the counting animation.
 */
using Common;
using MainUI;
using VelkGame.UI;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class ResourceBarTests : IDisposable
{
    /// <summary>
    /// Not a multiple of 11, so it can't be confused with the amounts given to the items.
    /// </summary>
    private const int MissionScore = 7;

    /// <summary>All items in the resource bar. The player has a different amount of each.</summary>
    private static readonly int[] items = [1, 2, 3, 4, 5, 7, 8, 12, 13, 14, 15, 1001, 1002, 1003, 1007, 1009];

    /// <summary>
    /// Listed from left to right, because the tests compare it element by element with ReadAmounts.
    /// </summary>
    private static readonly string[] cityResources = ["Food", "Ore", "People", "Coins", "Diamonds"];

    /// <summary>
    /// The amounts are multiples of 11 by position: item 1 gets 11, item 7, the sixth, gets 66, and
    /// item 1009, the last of 16, gets 176.
    /// </summary>
    private readonly MainScreenGame _game = new(server => server.Give(items.Select((item, i) => new IntInt(item, 11 * (i + 1)))));

    private static PlayerContext Player => PlayerContext.Instance;
    private static UIManager Screens => UIManager.Instance;

    /// <summary>
    /// Built from the enum, so a mode that is added later is tested without a change here. None and
    /// Hide are left out because the tests expect resources in each mode.
    /// </summary>
    private static IEnumerable<ResourceLabShowType> VisibleModes =>
        Enum.GetValues<ResourceLabShowType>().Except([ResourceLabShowType.None, ResourceLabShowType.Hide]);

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Resources_are_aligned_to_the_right_without_gaps()
    {
        // Left edges on the canvas. Three resources must stand at 308, 454 and 600; five begin at
        // 600 - 4 * 146 = 16.
        const float rightmost = 600, distance = 146;
        foreach (ResourceLabShowType mode in VisibleModes)
        {
            Screens.RefreshResourceLabShow(mode);
            _game.App.Step();
            float[] positions = [.. FindResources(_game.ResourceBar).Select(resource => resource.GlobalRect.Left).Order()];
            // Checking the count first also keeps positions[^1] from failing on an empty bar, and
            // the message names the mode.
            Assert.True(positions.Length is >= 2 and <= 5, $"{mode} shows {positions.Length} resources");
            Assert.Equal(rightmost, positions[^1]);
            for (int i = 1; i < positions.Length; i++) Assert.Equal(distance, positions[i] - positions[i - 1]);
        }
    }

    [Fact]
    public void Each_resource_shows_the_amount_of_the_item_in_its_tooltip()
    {
        // The score isn't an item on the server, so the test supplies it through this delegate and
        // GetAmountOnServer answers with the same constant.
        Player.MainScreenContent.MissionScore = () => MissionScore;
        foreach (ResourceLabShowType mode in VisibleModes)
        {
            Screens.RefreshResourceLabShow(mode);
            // FindResources is lazy, and the loop changes what is visible. The array fixes the set
            // of nodes before the first tooltip opens.
            foreach (Node resource in FindResources(_game.ResourceBar).ToArray())
            {
                // Closing the last tooltip has brought back the city's resources.
                Screens.RefreshResourceLabShow(mode);
                _game.App.Step(1);
                _game.Tap(resource);
                string name = Panel<ItemTip.UI_Tip>(ComDef.ItemTipUI).m_Name.Text;
                // Both sides carry the name so that a failure tells which resource is wrong.
                Assert.Equal($"{name}: {GetAmountOnServer(name)}", $"{name}: {ReadAmount(resource)}");
                Screens.CloseUI(ComDef.ItemTipUI);
            }
        }
    }

    [Theory]
    [InlineData(ResourceLabShowType.Arena, "Arena Ticket", "Arena Coins", "Coins", "Diamonds")]
    [InlineData(ResourceLabShowType.Alliance, "Titan Vigor", "Alliance Coins", "Coins", "Diamonds")]
    [InlineData(ResourceLabShowType.PVE, "Sweep Ticket", "Vigor", "Coins", "Diamonds")]
    public void Resource_bar_shows_what_can_be_spent_in_the_current_part_of_the_game(
        ResourceLabShowType mode, params string[] expected)
    {
        Screens.RefreshResourceLabShow(mode);
        _game.App.Step();
        Assert.Equal(GetAmountsOnServer(expected), ReadAmounts());
    }

    [Theory]
    [InlineData(ComDef.ShopUI, (int)EMShopTagType.General, "Food", "Ore", "People", "Coins", "Diamonds")]
    [InlineData(ComDef.ShopUI, (int)EMShopTagType.Arena, "Alliance Coins", "Arena Coins", "Coins", "Diamonds")]
    [InlineData(ComDef.LuckyUITask, 0, "Item Draw Token", "Soldier Draw Token", "Hero Draw Token", "Coins", "Diamonds")]
    [InlineData(ComDef.DevelopUITask, 1, "Inheritance Card", "Reroll Points", "Coins", "Diamonds")]
    [InlineData(ComDef.Activityies, 0, "Coins", "Diamonds")]
    public void Resource_bar_shows_what_can_be_spent_on_the_open_screen(string screen, int tab, params string[] expected)
    {
        // The bar is compared with the city's resources before and after the visit, so the test
        // covers the change and the way back.
        Assert.Equal(GetAmountsOnServer(cityResources), ReadAmounts());

        Screens.Open(screen, push: true, ("Tag", tab));
        _game.App.Step(1);
        Assert.Equal(GetAmountsOnServer(expected), ReadAmounts());

        Screens.CloseUI(screen);
        _game.App.Step(1);
        Assert.Equal(GetAmountsOnServer(cityResources), ReadAmounts());
    }

    /// <summary>The market doesn't choose the resources in the bar. It shows the same ones as the city.</summary>
    [Theory]
    [InlineData(ComDef.LuckyUITask)]
    [InlineData(ComDef.MarketUITask)]
    public void Resource_bar_changes_back_when_the_top_screen_closes(string screen)
    {
        Screens.Open(screen, push: true);
        _game.App.Step(1);
        string[] amounts = ReadAmounts();

        Screens.Open(ComDef.Activityies, push: true, ("Open", 0));
        _game.App.Step(1);
        // Without this check the last comparison would also hold if the second screen had never
        // changed the bar.
        Assert.NotEqual(amounts, ReadAmounts());

        Screens.CloseUI(ComDef.Activityies);
        _game.App.Step(1);
        Assert.Equal(amounts, ReadAmounts());
    }

    [Theory]
    [InlineData(50)]
    [InlineData(100)]
    public void Food_display_shows_how_full_the_storage_is(int percentage)
    {
        const CURRENCY_TYPE food = CURRENCY_TYPE.CURRENCY_TYPE_FOOD;
        UI_ResItemBtn1 resource = _game.ResourceBar.m_MainUIRes.m_resBtn0;
        int capacity = (int)Player.cityData.m_WarehouseData!.GetTotalLimitByType(food);
        // Multiplying first keeps the integer division from dropping the percentage; the result is
        // rounded down.
        int amount = capacity * percentage / 100;
        bool isFull = percentage == 100;

        Player.UpdateCurrency4Server(new Currency { type = food, num = amount });
        Screens.RefreshResourceLabShow(ResourceLabShowType.City);
        _game.App.Step(3);
        Assert.Equal(isFull ? "full" : "not-full", resource.m_ValueBar.m_c1.SelectedPage);
        // Rounding makes up for the truncated amount: with a capacity of 1001, 50 percent is 500,
        // which fills the bar to 49.95.
        Assert.Equal(percentage, Math.Round(resource.m_ValueBar.Value));

        _game.Tap(resource);
        string text = Panel<ItemTip.UI_Tip>(ComDef.ItemTipUI).m_Text3.Text;
        Assert.Equal(
            $"{CityUtil.GetFixedResourcesNum(amount)}/{CityUtil.GetFixedResourcesNum(capacity)}", Markup.Parse(text).Text);
        // The color is part of the markup, so it is looked for in the raw text and not in the
        // parsed one. It must be absent when the storage isn't full.
        Assert.Equal(isFull, text.Contains("FF0000"));
    }

    [Fact]
    public void Tooltip_of_vigor_shows_when_the_next_point_regenerates() =>
        CheckNextPoint(Regeneration.Vigor, ResourceLabShowType.PVE);

    [Fact]
    public void Tooltip_of_arena_tickets_shows_when_the_next_one_regenerates() =>
        CheckNextPoint(Regeneration.ArenaTickets, ResourceLabShowType.Arena);

    [Fact]
    public void Refreshing_the_resource_bar_does_not_interrupt_a_number_that_is_counting_up()
    {
        UI_MainUIRes resources = _game.ResourceBar.m_MainUIRes;
        int ore = Player.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_ORE);
        // A gain of 1000 leaves enough numbers in between to catch the display halfway.
        var change = new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_ORE, num = ore + 1000 };
        Player.UpdateCurrencyManager4Server(new CurrencyManager { currency = { change } });
        _game.App.Step(0.7);
        // Only the ore button may count; food next to it hasn't changed.
        Assert.Equal("idle", resources.m_resBtn0.m_cScale.SelectedPage);
        Assert.Equal("counting", resources.m_resBtn1.m_cScale.SelectedPage);
        int halfway = ReadOre();
        Assert.InRange(halfway, ore + 1, ore + 999);

        EventManager.Brocast(EventNameConstant.EventOnRefreshDailyMissions);
        // The refresh may neither set the number back nor jump to the final amount, so it has to
        // stay between the value just read and ore + 999.
        Assert.InRange(ReadOre(), halfway, ore + 999);

        _game.App.Step(1.7);
        Assert.Equal("idle", resources.m_resBtn1.m_cScale.SelectedPage);
        Assert.Equal(ore + 1000, ReadOre());

        // After the count has ended, a refresh must not start it again.
        EventManager.Brocast(EventNameConstant.EventOnRefreshDailyMissions);
        _game.App.Step(0.1);
        Assert.Equal("idle", resources.m_resBtn1.m_cScale.SelectedPage);
        Assert.Equal(ore + 1000, ReadOre());

        // int.Parse accepts no group separators or suffixes here, so this works only while the bar
        // shows plain digits.
        int ReadOre() => int.Parse(resources.m_resBtn1.m_ValueBar.m_Number1.Text);
    }

    /// <summary>
    /// Spends all but one point, waits until the client knows of a countdown, and compares the
    /// tooltip with the time the client reports. With 66 points on the server, 65 are paid and 1
    /// remains.
    /// </summary>
    private void CheckNextPoint(Regeneration kind, ResourceLabShowType mode)
    {
        _game.Online.Server.Edit(server => server.Pay(kind.Currency, server.Amount(kind.Currency) - 1));
        // Asks for the points again, since the payment was made on the server behind the client's
        // back. The wait below ends when the countdown is above zero.
        Player.GetVigorPoint();
        _game.Online.WaitUntil(() => Player.GetSecondsToNextPoint(kind) > 0);
        _game.App.Step(1);
        Screens.RefreshResourceLabShow(mode);
        _game.App.Step();

        // Single relies on the other amounts in the bar differing from 1; it throws if none or
        // several match.
        _game.Tap(FindResources(_game.ResourceBar).Single(resource => ReadAmount(resource) == "1"));
        string text = Panel<ItemTip.UI_Tip>(ComDef.ItemTipUI).m_Text3.Text;
        Assert.Contains(Duration.Full(Player.GetSecondsToNextPoint(kind)), text);
    }

    private string[] GetAmountsOnServer(string[] names) => [.. names.Select(GetAmountOnServer)];

    /// <summary>
    /// Finds the item whose localized name matches and returns its amount as text. Single demands
    /// that the name belongs to exactly one entry of items, so a resource that is missing there
    /// makes the test fail with an exception.
    /// </summary>
    private string GetAmountOnServer(string name)
    {
        if (name == Localize(Texts.MissionScoreName)) return $"{MissionScore}";

        int item = items.Single(item => Localize(ConfigDataMgr.Instance.GetItemListConfig(item)!.Name) == name);
        int amount = 0;
        // Currencies and other items are counted separately on the server. The lambda hands its
        // result out through the captured variable, which is read after Edit has returned.
        _game.Online.Server.Edit(server =>
            amount = server.IsCurrency(item) ? server.Amount((CURRENCY_TYPE)item) : server.GetItemCount(item));
        return $"{amount}";
    }

    /// <summary>Returns the amounts in the bar from left to right.</summary>
    private string[] ReadAmounts() =>
        [.. FindResources(_game.ResourceBar).OrderBy(resource => resource.GlobalRect.Left).Select(ReadAmount)];

    /// <summary>
    /// Each kind of node keeps its number in a different text field. A node that is none of the
    /// three fails at the last cast.
    /// </summary>
    private static string ReadAmount(Node resource)
    {
        string text = resource switch
        {
            UI_Diamond diamond => diamond.m_Number3.Text,
            UI_ResItemBtn1 stored => stored.m_ValueBar.m_Number1.Text,
            _ => ((UI_ResItemBtn2)resource).m_Number1.Text,
        };
        // Some amounts are followed by their cap, such as "60/62".
        return Markup.Parse(text).Text.Split('/')[0];
    }

    /// <summary>
    /// Walks the tree from the given node. A hidden node ends its branch, so resources under a
    /// hidden parent are left out, and a resource isn't searched any further. The result is in tree
    /// order, which is why callers sort by position where order matters.
    /// </summary>
    private static IEnumerable<Node> FindResources(Node node)
    {
        if (!node.IsSelfVisible) return [];
        return node is UI_Diamond or UI_ResItemBtn1 or UI_ResItemBtn2 ? [node] : node.Children.SelectMany(FindResources);
    }
}
