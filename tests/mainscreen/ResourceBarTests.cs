using Common;
using MainUI;
using VelkGame.UI;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class ResourceBarTests : IDisposable
{
    private readonly MainScreenGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Each_kind_of_screen_gets_its_chips_side_by_side_up_to_the_right_edge()
    {
        foreach (ResourceLabShowType mode in Enum.GetValues<ResourceLabShowType>())
        {
            if (mode is ResourceLabShowType.None or ResourceLabShowType.Hide) continue;
            UIManager.Instance.RefreshResourceLabShow(mode);
            _game.App.Step();
            UI_ResourceLab bar = _game.Bar;
            var chips = new List<Node>();
            void Collect(Node part)
            {
                if (!part.WantsToShow) return;
                if (part is UI_Diamond or UI_ResItemBtn1 or UI_ResItemBtn2) chips.Add(part);
                else foreach (Node child in part.Children) Collect(child);
            }
            Collect(bar);
            float[] lefts = [.. chips.Select(chip => chip.GlobalRect.Left).Order()];
            Assert.True(lefts.Length is >= 2 and <= 5, $"{mode} shows {lefts.Length} chips");
            Assert.Equal(600, lefts[^1]);
            for (int i = 1; i < lefts.Length; i++) Assert.Equal(146, lefts[i] - lefts[i - 1]);
        }
    }

    [Fact]
    public void Only_what_has_changed_counts_to_its_new_amount()
    {
        UI_MainUIRes stores = _game.Bar.m_MainUIRes;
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
