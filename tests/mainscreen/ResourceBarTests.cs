using Common;
using MainUI;
using VelkGame.UI;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class ResourceBarTests : IDisposable
{
    /// <summary>The items that a chip shows: of each the player has another number.</summary>
    private static readonly int[] counted = [1, 2, 3, 4, 5, 7, 8, 12, 13, 14, 15, 1001, 1002, 1003, 1007, 1009];

    private readonly MainScreenGame _game =
        new(server => server.Give(counted.Select((item, i) => new IntInt(item, 11 * (i + 1)))));

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Each_kind_of_screen_gets_its_chips_side_by_side_up_to_the_right_edge()
    {
        foreach (ResourceLabShowType mode in Enum.GetValues<ResourceLabShowType>())
        {
            if (mode is ResourceLabShowType.None or ResourceLabShowType.Hide) continue;
            UIManager.Instance.RefreshResourceLabShow(mode);
            _game.App.Step();
            float[] lefts = [.. Chips(_game.ResourceBar).Select(chip => chip.GlobalRect.Left).Order()];
            Assert.True(lefts.Length is >= 2 and <= 5, $"{mode} shows {lefts.Length} chips");
            Assert.Equal(600, lefts[^1]);
            for (int i = 1; i < lefts.Length; i++) Assert.Equal(146, lefts[i] - lefts[i - 1]);
        }
    }

    [Fact]
    public void Each_chip_counts_what_it_names_when_it_is_tapped()
    {
        PlayerContext.Instance.MainScreenContent.MissionScore = () => 7;
        var seen = new Dictionary<ResourceLabShowType, List<string>>();
        foreach (ResourceLabShowType mode in Enum.GetValues<ResourceLabShowType>())
        {
            if (mode is ResourceLabShowType.None or ResourceLabShowType.Hide) continue;
            seen[mode] = [];
            UIManager.Instance.RefreshResourceLabShow(mode);
            foreach (Node chip in Chips(_game.ResourceBar).ToArray())
            {
                // Closing the last tip has brought back the chips of the city.
                UIManager.Instance.RefreshResourceLabShow(mode);
                _game.App.Step(1);
                _game.Tap(chip);
                UITaskBase tip = UIManager.Instance.GetTaskBaseByName(ComDef.ItemTipUI)!;
                string name = ((ItemTip.UI_Tip)tip.mWindow!.Content!).m_Name.Text;
                Assert.Equal((name, Held(name)), (name, Number(chip)));
                seen[mode].Add(name);
                UIManager.Instance.CloseUI(tip);
            }
        }
        Assert.Equal(["Arena Ticket", "Arena Coins", "Coins", "Diamonds"], seen[ResourceLabShowType.Arena]);
        Assert.Equal(["Titan Vigor", "Alliance Coins", "Coins", "Diamonds"], seen[ResourceLabShowType.Alliance]);
        Assert.Equal(["Sweep Ticket", "Vigor", "Coins", "Diamonds"], seen[ResourceLabShowType.PVE]);
    }

    [Fact]
    public void Above_a_screen_stands_what_one_pays_with_there()
    {
        string[] city = ["Food", "Ore", "People", "Coins", "Diamonds"];
        Assert.Equal(Amounts(city), Above());
        foreach ((string screen, int tab, string[] chips) in ((string, int, string[])[])
        [
            (ComDef.ShopUI, (int)EMShopTagType.General, city),
            (ComDef.ShopUI, (int)EMShopTagType.Arena, ["Alliance Coins", "Arena Coins", "Coins", "Diamonds"]),
            (ComDef.LuckyUITask, 0, ["Item Draw Token", "Soldier Draw Token", "Hero Draw Token", "Coins", "Diamonds"]),
            (ComDef.DevelopUITask, 1, ["Inheritance Card", "Reroll Points", "Coins", "Diamonds"]),
            (ComDef.Activityies, 0, ["Coins", "Diamonds"]),
        ])
        {
            UIManager.Instance.Open(screen, push: true, ("Tag", tab));
            _game.App.Step(1);
            Assert.Equal((screen, Amounts(chips)), (screen, Above()));
            UIManager.Instance.CloseUI(screen);
            _game.App.Step(1);
            Assert.Equal(Amounts(city), Above());
        }
        // So it does when another page over it has closed.
        UIManager.Instance.Open(ComDef.LuckyUITask, push: true);
        _game.App.Step(1);
        string tokens = Above();
        UIManager.Instance.Open(ComDef.Activityies, push: true, ("Open", 0));
        _game.App.Step(1);
        Assert.NotEqual(tokens, Above());
        UIManager.Instance.CloseUI(ComDef.Activityies);
        _game.App.Step(1);
        Assert.Equal(tokens, Above());

        string Amounts(string[] names) => string.Join(' ', names.Select(Held));
        string Above() => string.Join(' ', Chips(_game.ResourceBar).OrderBy(chip => chip.GlobalRect.Left).Select(Number));
    }

    [Fact]
    public void A_store_says_how_much_it_holds_and_when_it_is_full()
    {
        const CURRENCY_TYPE food = CURRENCY_TYPE.CURRENCY_TYPE_FOOD;
        UI_ResItemBtn1 chip = _game.ResourceBar.m_MainUIRes.m_resBtn0;
        int top = (int)PlayerContext.Instance.cityData.m_WarehouseData!.GetTotalLimitByType(food);
        foreach (int held in (int[])[top / 2, top])
        {
            PlayerContext.Instance.UpdateCurrency4Server(new Currency { type = food, num = held });
            MainScreenGame.Screens.RefreshResourceLabShow(ResourceLabShowType.City);
            _game.App.Step(3);
            bool isFull = held == top;
            Assert.Equal((isFull ? "full" : "not-full", isFull ? 100 : 50),
                (chip.m_ValueBar.m_c1.SelectedPage, Math.Round(chip.m_ValueBar.Value)));
            _game.Tap(chip);
            string told = Panel<ItemTip.UI_Tip>(ComDef.ItemTipUI).m_Text3.Text;
            Assert.Equal(
                (isFull, $"{CityUtil.GetFixedResourcesNum(held)}/{CityUtil.GetFixedResourcesNum(top)}"),
                (told.Contains("FF0000"), Markup.Parse(told).Text));
            MainScreenGame.Screens.CloseUI(ComDef.ItemTipUI);
        }
    }

    [Fact]
    public void Points_that_come_back_tell_when_the_next_one_does()
    {
        foreach ((ResourceLabShowType mode, Regeneration kind) in ((ResourceLabShowType, Regeneration)[])
            [(ResourceLabShowType.PVE, Regeneration.Vigor), (ResourceLabShowType.Arena, Regeneration.ArenaTickets)])
        {
            _game.Online.Server.Edit(server => server.Pay(kind.Currency, server.Amount(kind.Currency) - 1));
            PlayerContext.Instance.GetVigorPoint();
            _game.Online.WaitUntil(() => PlayerContext.Instance.GetSecondsToNextPoint(kind) > 0);
            _game.App.Step(1);
            UIManager.Instance.RefreshResourceLabShow(mode);
            _game.App.Step();
            _game.Tap(Chips(_game.ResourceBar).Single(chip => Number(chip) == "1"));
            Assert.Contains(
                Duration.Full(PlayerContext.Instance.GetSecondsToNextPoint(kind)),
                Panel<ItemTip.UI_Tip>(ComDef.ItemTipUI).m_Text3.Text);
            UIManager.Instance.CloseUI(ComDef.ItemTipUI);
        }
    }

    /// <summary>How much the server knows of the item that the player reads here as a name.</summary>
    private string Held(string name)
    {
        if (name == Localize(Texts.MissionScoreName)) return "7";
        int item = counted.Single(item => Localize(ConfigDataMgr.Instance.GetItemListConfig(item)!.Name) == name), held = 0;
        _game.Online.Server.Edit(server =>
            held = server.IsCurrency(item) ? server.Amount((CURRENCY_TYPE)item) : server.ItemCount(item));
        return $"{held}";
    }

    /// <summary>How much a chip says that there is; behind a stroke some tell how much there can be.</summary>
    private static string Number(Node chip) => Markup.Parse(chip switch
    {
        UI_Diamond right => right.m_Number3.Text,
        UI_ResItemBtn1 store => store.m_ValueBar.m_Number1.Text,
        _ => ((UI_ResItemBtn2)chip).m_Number1.Text,
    }).Text.Split('/')[0];

    private static IEnumerable<Node> Chips(Node part) => !part.IsSelfVisible ? []
        : part is UI_Diamond or UI_ResItemBtn1 or UI_ResItemBtn2 ? [part] : part.Children.SelectMany(Chips);

    [Fact]
    public void Only_what_has_changed_counts_to_its_new_amount()
    {
        UI_MainUIRes stores = _game.ResourceBar.m_MainUIRes;
        int ore = PlayerContext.Instance.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_ORE);
        var change = new CurrencyManager();
        change.currency.Add(new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_ORE, num = ore + 1000 });
        PlayerContext.Instance.UpdateCurrencyManager4Server(change);
        _game.App.Step(0.7);
        Assert.Equal(("idle", "counting"), (stores.m_resBtn0.m_cScale.SelectedPage, stores.m_resBtn1.m_cScale.SelectedPage));
        int halfway = Shown();
        Assert.InRange(halfway, ore + 1, ore + 999);

        // Other news refresh the bar, too: it neither begins again nor jumps.
        EventManager.Brocast(EventNameConstant.EventOnRefreshDailyMissions);
        Assert.InRange(Shown(), halfway, ore + 999);
        _game.App.Step(1.7);
        Assert.Equal("idle", stores.m_resBtn1.m_cScale.SelectedPage);
        Assert.Equal(ore + 1000, Shown());
        EventManager.Brocast(EventNameConstant.EventOnRefreshDailyMissions);
        _game.App.Step(0.1);
        Assert.Equal((ore + 1000, "idle"), (Shown(), stores.m_resBtn1.m_cScale.SelectedPage));

        int Shown() => int.Parse(stores.m_resBtn1.m_ValueBar.m_Number1.Text);
    }
}
