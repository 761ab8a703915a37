/*
 * Checks sweeps, which bring in the loot of a campaign node without entering its fight. The
 * constructor puts three stars into the progress of the first dungeon on the server. A test then
 * adjusts balances, calls OpenOffer to reach the node's page and its pop-up, and in the plain
 * cases hands a button to Sweep, which compares the price and loot on screen with the change in
 * the player's belongings. Other tests tap by themselves because they expect a refusal, a
 * different screen or a level-up. Server and client keep separate state, so edits on the server
 * have to reach the client before a test relies on them there.
 */
using Common;
using PVE;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Sweeps of nodes that were won with three stars.</summary>
[Collection("Game")]
public sealed class SweepTests : CampaignScreens
{
    /// <summary>
    /// xUnit creates a new instance for each test, so this runs before every one of them. Without
    /// the three stars, the nodes would not count as won well enough to be swept.
    /// </summary>
    public SweepTests() => EditServer(server => server.GetDungeonProgress(FirstDungeon).Stars.Add(3));

    /// <summary>
    /// Looked up on each access instead of being stored, so the property can be used before the
    /// pop-up exists and again after it was reopened.
    /// </summary>
    private static UI_SweepTip Offer => Panel<UI_SweepTip>(ComDef.SweepTip);
    private static UI_SweepAway Results => Panel<UI_SweepAway>(ComDef.SweepAway);

    [Fact]
    public void Cost_and_loot_of_a_single_sweep_match_what_is_shown()
    {
        OpenOffer(LastNode);
        // The text holds the attempts left inside a color tag, followed by the daily limit.
        // Comparing just the end keeps the color itself out of the test. One sweep takes it from
        // 3/3 to 2/3.
        Assert.EndsWith("3[/color]/3", FightPage.m_Times.Text);
        Sweep(Offer.m_Single, Offer.m_STCount, Offer.m_SVCount, times: 1);
        Assert.EndsWith("2[/color]/3", FightPage.m_Times.Text);
    }

    [Fact]
    public void All_remaining_attempts_can_be_swept_at_once()
    {
        // Vigor and tickets are set to exactly what three sweeps cost, so the multiple button has
        // to offer 3, the number of attempts left.
        SetAmount(Vigor, 3 * VigorCost);
        SetTickets(3);
        OpenOffer(LastNode);
        Sweep(Offer.m_Multiple, Offer.m_MTCount, Offer.m_MVCount, times: 3);

        // The list of item sources describes the same node in another place. After three sweeps it
        // has to show 0 of 3 attempts, while the node itself still counts as open.
        ItemSource source = ItemSources.Instance.Describe(new((int)JumpType.Node, FirstDungeon, LastNode))!;
        Assert.True(source.IsOpen);
        Assert.EndsWith("0[/color]/3", source.AttemptsLeft);
    }

    [Fact]
    public void Used_up_attempts_can_be_reset_for_diamonds()
    {
        // Paying for three fights on the server uses up the daily limit without playing. It comes
        // before OpenOffer, so the page opens with no attempts left.
        EditServer(server => server.PayForFights(Map.GetNodeById(FirstDungeon, LastNode)!.config, times: 3));
        OpenOffer(LastNode);
        // The balance equals the price of 20 that the message names below, so a correct payment
        // leaves exactly 0 diamonds.
        SetAmount(Diamonds, 20);
        Game.Tap(Offer.m_Reset);
        App.Step(1);
        Assert.EndsWith(" 20", BootedGame.Message);
        Game.TapOk();
        WaitUntil(() => FightPage.m_Times.Text.EndsWith("3[/color]/3"));
        Assert.Equal(0, PlayerContext.UserBase.Diamond);
    }

    [Fact]
    public void Sweeping_without_tickets_shows_where_to_get_some()
    {
        SetTickets(0);
        OpenOffer(LastNode);
        // Tapped directly rather than through Sweep, which would wait for results that don't come
        // without tickets.
        Game.Tap(Offer.m_Single);
        Assert.True(Screens.IsUIShow(ComDef.GetItemUITask));
    }

    [Fact]
    public void Sweeps_need_no_tickets_with_a_monthly_card()
    {
        SetTickets(0);
        // The card has to be valid on both sides. The server reads its end from the save, here
        // 1000 past its present time, while the client asks the SweepCardDays delegate for the
        // days left.
        EditServer(server => server.Save.SweepCardUntil = server.Now + 1000);
        Player.SweepCardDays = () => 1;
        OpenOffer(LastNode);
        // A hidden ticket count tells Sweep to expect a ticket price of 0, although it still
        // compares the hidden text with the number of sweeps.
        Assert.False(Offer.m_STCount.Visible);
        Sweep(Offer.m_Single, Offer.m_STCount, Offer.m_SVCount, times: 1);
    }

    [Fact]
    public void Node_without_a_daily_limit_can_be_swept_ten_times_at_once()
    {
        OpenOffer(1);
        Assert.False(FightPage.m_Times.Visible);
        // With no daily limit to cap it, the multiple button offers ten sweeps, so its price is
        // ten times the vigor of one.
        Assert.Equal($"{10 * VigorCost}", Offer.m_MVCount.Text);
    }

    [Fact]
    public void New_player_level_is_announced_after_the_sweep_results()
    {
        EditServer(server =>
        {
            int neededExperience = server.Config.PlayerLevelUpConfigs.Value![TrialStatus.UnlockLevel]!.UpExp;
            // Leaves the player one point short of the level. If 500 were needed and 120 owned,
            // this would give 379, for a total of 499, and a sweep that brings any experience
            // completes it.
            server.Give(Experience, neededExperience - 1 - server.Amount(Experience));
        });
        OpenOffer(LastNode);
        Game.Tap(Offer.m_Single);
        WaitUntil(() => Screens.IsUIShow(ComDef.PlayerUpgradeUITask));
        // Checks the order: by the time the level-up screen shows, the results must have run to
        // their end.
        Assert.True(Results.m_Finished.Visible);
    }

    [Fact]
    public void New_player_levels_are_still_announced_after_a_sweep()
    {
        OpenOffer(LastNode);
        Sweep(Offer.m_Single, Offer.m_STCount, Offer.m_SVCount, times: 1);
        // Raising the level by hand stands for a level gained elsewhere. It shows that a finished
        // sweep, whose results were confirmed, no longer holds back the announcement.
        PlayerContext.UserBase.Level++;
        App.Step(1);
        Assert.True(Screens.IsUIShow(ComDef.PlayerUpgradeUITask));
    }

    [Fact]
    public void New_player_level_is_announced_even_if_the_server_refuses_a_sweep()
    {
        OpenOffer(LastNode);
        // The vigor is taken away after the offer has opened, so the click still sends a request
        // and the refusal comes from the server, as the tip below confirms.
        EditServer(server => server.Pay(Vigor, server.Amount(Vigor)));
        Offer.m_Single.Click();
        WaitUntil(() => MainScreenGame.Tip == "Not enough resources.");
        PlayerContext.UserBase.Level++;
        App.Step(1);
        Assert.True(Screens.IsUIShow(ComDef.PlayerUpgradeUITask));
    }

    [Fact]
    public void Results_of_several_sweeps_end_with_the_total_loot()
    {
        List<List<Item>> rows = CreateLoot();
        Assert.Equal(3, rows.Count);
        // The last row adds up both sweeps: 2 + 2 pieces of item 5001, and 100 + 150 coins, which
        // are listed as item 2.
        Assert.Equal([(5001, 4), (2, 250)], rows[2].Select(item => (item.configId, item.count)));
    }

    [Fact]
    public void Sweep_results_count_the_item_that_the_player_is_tracking()
    {
        const int ownedCount = 1, neededCount = 6;
        Player.BackPackData.TrackedItem = new(5001, ownedCount, neededCount);
        // Both rounds use the same tracked item, so the count carries over: 1 + 4 = 5, then 5 + 4
        // = 9. If the row with the total were counted as well, the first round would already show
        // 9.
        foreach (string expected in (string[])["5/6", "9/6"])
        {
            Screens.Open(ComDef.SweepAway, push: false, ("itemlist", CreateLoot()));
            WaitUntil(() => Results.m_Finished.Visible);
            Assert.Equal(expected, Results.m_Compose.Text);
            Screens.CloseUI(ComDef.SweepAway);
        }
    }

    [Fact]
    public void Sweep_results_include_tracked_items_from_earlier_fights()
    {
        const int book = 1101, neededCount = 999;
        OpenOffer(1);
        Player.BackPackData.TrackedItem = new(book, 0, neededCount);
        EditServer(server => server.GiveItem(book, 5));
        // Asks for the item list again, so the five books given on the server are known to the
        // client before the sweep starts. The tracked item began with an owned count of 0.
        Player.BackPackData.GetItemList();
        Game.Online.WaitForReplies();

        Game.Tap(Offer.m_Single);
        WaitUntil(() => Screens.IsUIShow(ComDef.SweepAway) && Results.m_Finished.Visible);
        // The expected number is read from the belongings after the sweep, so it covers the five
        // books as well as any that the sweep itself dropped.
        Assert.Equal($"{GetBelongings()[book]}/{neededCount}", Results.m_Compose.Text);
    }

    /// <summary>Returns the loot of two sweeps, with two items each, followed by the total.</summary>
    private static List<List<Item>> CreateLoot()
    {
        var reply = new Server.GetPveFastRewardReply();
        foreach (int coins in (int[])[100, 150])
        {
            var items = new ItemManager { item = { new Item { configId = 5001, count = 2 } } };
            var money = new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_MONEY, num = coins };
            reply.allItemList.Add(items);
            reply.allCurrencyList.Add(new CurrencyManager { currency = { money } });
        }
        // Items and coins arrive in two parallel lists with one entry per sweep. GetLoot joins
        // them into rows and adds the total.
        return PVEMessage.GetLoot(reply);
    }

    private void SetTickets(int count)
    {
        // Removes the difference between what the server has and what the test wants. With 5
        // tickets and a count of 3 it removes 2; with none it passes -3, which has to add three
        // for the wait below to end.
        EditServer(server =>
            server.RemoveItem(CampaignRules.SweepTicket, server.GetItemCount(CampaignRules.SweepTicket) - count));
        Player.BackPackData.GetItemList();
        WaitUntil(() => Player.SweepTickets == count);
    }

    /// <summary>Opens the page of a fight in the first dungeon, and the pop-up that offers to sweep the node.</summary>
    private void OpenOffer(int node)
    {
        VelkUtil.Goto(GetNodeLink(node));
        // The page loads over several frames, so the tap has to wait until this button shows, plus
        // a second for the page to settle.
        WaitUntil(() => FightPage.m_Double.Visible);
        App.Step(1);
        Game.Tap(FightPage.m_Clean);
        App.Step(1);
    }

    /// <summary>
    /// Taps a sweep button, and checks that the player pays the price shown and receives the loot in the results.
    /// </summary>
    private void Sweep(Button button, Text tickets, Text vigor, int times)
    {
        Assert.Contains($"{times}", button.Title);
        Assert.Equal($"{times}", tickets.Text);
        Assert.Equal($"{VigorCost * times}", vigor.Text);
        // Tickets are part of the price only while their count is shown; with a monthly card it's
        // hidden and they cost nothing.
        int ticketCost = tickets.Visible ? times : 0;

        Dictionary<int, int> before = GetBelongings();
        Game.Tap(button);
        WaitUntil(() => Screens.IsUIShow(ComDef.SweepAway));
        WaitUntil(() => Results.m_Finished.Visible);
        App.Step(2);
        UI_FightResult[] rows = [.. Results.m_ResultLab.Children.Cast<UI_FightResult>()];
        // A single sweep has one row and no total. Several have one row each plus the total, so
        // three sweeps make four rows. In both cases the last row holds the whole loot, which the
        // comparison below relies on.
        Assert.Equal(times == 1 ? 1 : times + 1, rows.Length);
        Assert.All(rows.SelectMany(row => row.m_ItemList.Children), cell => Assert.Equal(1, cell.Alpha));

        (int Id, int Count)[] costs = [((int)Vigor, -VigorCost * times), (CampaignRules.SweepTicket, -ticketCost)];
        // Price and loot are merged per item and compared in order of item id. Experience is left
        // out, because GetLoot reads just coins and items from the row.
        Assert.Equal(
            GetTotals([.. costs, .. GetLoot(rows[^1])]),
            GetChangesSince(before).Where(change => change.Id != (int)Experience));

        Game.Tap(Results.m_Sure);
        App.Step(1);
    }

    /// <summary>Returns the coins and items in a row of the results.</summary>
    private static (int Id, int Count)[] GetLoot(UI_FightResult row)
    {
        // The first cell of the resource list has to be the coins, written as a plain number, or
        // parsing fails.
        int coins = int.Parse(((UI_ResCell)row.m_ResList.Item(0)!).m_ShuLiang.Text);
        return [((int)CURRENCY_TYPE.CURRENCY_TYPE_MONEY, coins), .. GetItems(row.m_ItemList)];
    }

    /// <summary>Adds up the changes of each item, because a sweep that costs tickets may also give tickets.</summary>
    private static IEnumerable<(int Id, int Count)> GetTotals((int Id, int Count)[] changes) =>
        from change in changes
        group change.Count by change.Id into counts
        where counts.Sum() != 0
        orderby counts.Key
        select (counts.Key, counts.Sum());
}
