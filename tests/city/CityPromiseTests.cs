/*
 * Plays the city as a whole against a server whose save the _game initializer prepares, and
 * compares what buttons and screens promise with what happens. A test usually puts a building into
 * a known state with AddBuilding or StartAllJobs, taps it with Select, acts through PressButton or
 * a screen returned by Panel, and waits with WaitUntil for the effect. DescribeSpending then turns
 * two snapshots of Balances into a text that can be compared with the price shown. SetAmount,
 * AddBuilding and AdvanceTime keep server and client in line; some tests change a building's level
 * or job on the client alone.
 */
using System.Text.RegularExpressions;
using Common;
using UIPrefab;
using VelkGame.UI;
using static VelkGame.EMBuildingType;

namespace VelkGame.Tests;

/// <summary>
/// Compares what the city's buttons and screens say with what happens, above all with what the player pays and gets.
/// </summary>
[Collection("Game")]
public sealed class CityPromiseTests : IDisposable
{
    /// <summary>
    /// Unrelated keys that share a number: the first is a plot address for CityView, the second an
    /// id in the technologies of the save and in the research config.
    /// </summary>
    private const int FirstPlot = 101, HeroAttackTechnology = 101;

    private readonly MainScreenGame _game = new(server =>
    {
        // Give adds a difference, so this brings a balance to exactly 60,000 whatever the save
        // held. For people that's far above the city's limit, so the test that collects them first
        // sets the amount to 0.
        foreach (CURRENCY_TYPE currency in currencies) server.Give(currency, 60_000 - server.Amount(currency));
        // Tests count on these levels: castle level 6 permits two houses, and the level-up texts
        // are expected to read "Lv.5" and "Lv.6".
        foreach (Building building in server.Save.City.Buildings)
            building.level = building.buildingId == (int)MainCastle ? 6 : 5;
        server.Save.City.Technologies[HeroAttackTechnology] = 4;
        // Each technology has a different level, so that a mix-up would change the results.
        for (int place = 1; place <= 15; place++) server.Save.City.Technologies[200 + place] = place % 10 + 1;
        // Four of each speed-up item worth 300 seconds. Value is text, hence the comparison with
        // "300"; the advice test relies on that length when it multiplies the count by 300.
        foreach (ItemListConfig item in server.Config.ItemListConfigs.Value!.Values)
            if (item is { Type: >= (int)EMPropType.CommonSpeedupProp and <= (int)EMPropType.ResearchSpeedupProp, Value: "300" })
                server.GiveItem(item.ItemID, 4);
    });

    /// <summary>
    /// The order matters: Balances and DescribeSpending follow it, and expected prices are built
    /// with resources first and diamonds appended at the end.
    /// </summary>
    private static readonly CURRENCY_TYPE[] currencies =
    [
        CURRENCY_TYPE.CURRENCY_TYPE_FOOD, CURRENCY_TYPE.CURRENCY_TYPE_ORE, CURRENCY_TYPE.CURRENCY_TYPE_POPULACE,
        CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND,
    ];

    public CityPromiseTests()
    {
        // Index 0 places the city before the other children of the root. The step gives it a frame
        // before a test reaches for View.
        _game.App.App.Root.AddAt(new CityScene(), 0);
        _game.App.Step();
    }

    private static CityModel Model => PlayerContext.Instance.cityModel;
    private static CityData City => PlayerContext.Instance.cityData;
    private static CityView View => ConstructionController.Instance!.m_CityView;
    private static BuildingData[] WorkingBuildings =>
        [City.m_WarehouseData!, City.m_HeroCampData!, City.m_SoldierCampData!, City.m_ResearchInstituteData!];
    /// <summary>
    /// Builds a new array at each access, so a stored result stays a snapshot while the balances
    /// change.
    /// </summary>
    private static int[] Balances => [.. currencies.Select(PlayerContext.Instance.GetCurrencyNumById)];
    /// <summary>
    /// Reads the ring anew whenever it's enumerated and expects the button as the first child of an
    /// entry. It describes the last tapped building, so Select has to come first.
    /// </summary>
    private static IEnumerable<UI_FunctionButton> RingButtons =>
        View.FindDeep("FunctionRing")!.Children.Select(button => (UI_FunctionButton)button.ChildAt(0));

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Buttons_around_a_building_open_the_right_screens()
    {
        foreach ((EMBuildingType type, string functions, string page) in new[]
        {
            (MainCastle, "Info, Upgrade", ComDef.UpgradeBuildingUITask),
            (Market, "Info, Upgrade, Exchange", ComDef.MarketUITask),
            (AdvBuilding, "Info, Upgrade, Rewards", ComDef.AdvBuildingUITask),
            (Arena, "Info, Upgrade, Arena", ComDef.ArenaUI),
            (AllianceHall, "Info, Upgrade, Alliance", ComDef.AllianceUI),
            (HeroTrainingCamp, "Info, Upgrade, Train", ComDef.TrainingUITask),
            (SoldierTrainingCamp, "Info, Upgrade, Train", ComDef.TrainingUITask),
            (ResearchInstitute, "Info, Upgrade, Research", ComDef.ResearchUITask),
            (Warehouse, "Info, Upgrade", ComDef.UpgradeBuildingUITask),
        })
        {
            BuildingData building = City.GetBuildingsByType(type).Single();
            Assert.Equal((type, functions), (type, Select(building)));
            PressButton("Info");
            Assert.Equal(building.m_BuildingName, Panel<UI_Canvas_BuildingInfo>(ComDef.BuildingInfoUITask).m_txtName.Text);
            Leave();
            Select(building);
            // The last function is the building's own page; the castle and the warehouse have
            // none, so for them it's Upgrade.
            PressButton(functions.Split(", ")[^1]);
            WaitUntil(() => IsOpen(page));
            Leave();
            if (type is MainCastle or Warehouse) continue;
            // Missions lead there, too.
            VelkUtil.Goto($"20;{(int)type}");
            WaitUntil(() => IsOpen(page));
            UIManager.Instance.CloseAllAboveMainScreen();
            _game.App.Step(1);
        }

        // Some greet the player with another page.
        void Leave()
        {
            _game.App.Step(1);
            // Because of the ||, Escape is pressed just while the main screen is covered, once per
            // check, until the pages have closed one after another.
            WaitUntil(() => UIManager.Instance.IsShowMainUI(true) || _game.App.Press(Key.Escape) == null);
            _game.App.Step(1);
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Construction_upgrades_and_research_cost_what_the_screen_shows(bool atOnce)
    {
        // Without this flag the instant purchases would wait for an answer to the price question.
        City.CityPopupPanelNeedSkip = true;
        Model.OnClickAreaItem(View.GetAreaItemByAddress(FirstPlot)!);
        var plot = Panel<UI_Canvas_ResourcesBuilding>(ComDef.CreateBuildingUITask);
        plot.m_btnMineBuild.Press();
        Take(plot.m_RequirementItemGroup, plot.m_btnNormalBuild, plot.m_btnInstantlyBuild, Mine);
        // So short a job ends for nothing.
        Model.OnClickFreeBtn(City.GetBuildingByType(Mine)!.m_InstanceID);
        // The builder has to be free again: with one job running, the warehouse upgrade below
        // would be refused.
        WaitUntil(() => City.GetBuildingByType(Mine)!.Job == null);

        Model.OnClickOpenUpgrade(City.m_WarehouseData!);
        var upgrade = Panel<UI_Canvas_Upgrade>(ComDef.UpgradeBuildingUITask);
        Assert.Equal("Free when 5m or less is left", upgrade.m_txtFreeTime.Text);
        Take(upgrade.m_RequirementItemGroup, upgrade.m_btnStartUpgrade, upgrade.m_btnInstantFinish, Warehouse);
        if (atOnce) WaitUntil(() => IsOpen(ComDef.BuildingLvUpPop));
        // Closed here so that the wait after the research sees the research's own pop-up, not this
        // one left open.
        UIManager.Instance.CloseUI(ComDef.BuildingLvUpPop);

        Model.OnClickResearchItem(City.GetResearchConfigByID(HeroAttackTechnology)!);
        UI_UIPanelTechResearchPopup research =
            Panel<UI_Canvas_ResearchInstitute>(ComDef.ResearchUITask).m_panelTechResearchPopup;
        Take(research.m_Content, research.m_StartResearch, research.m_ResearchInstantly, ResearchInstitute);
        if (atOnce) WaitUntil(() => IsOpen(ComDef.BuildingLvUpPop));

        if (!atOnce) TrainAndCancel();

        // Reads price and time from the page, presses the button that atOnce selects and compares.
        // For "60000/600" in the Food row and 5 on the diamond button the expected text is "Food
        // 600, Diamonds 5, ". Rows without a slash, which aren't amounts, are left out.
        void Take(List rows, UI_StartButton start, UI_InstantButton finish, EMBuildingType type)
        {
            _game.App.Step(1);
            string price = string.Concat(rows.Children.Cast<UI_UpgradeRequirementItem>()
                .Where(row => row.m_Requirement.Text.Contains('/'))
                .Select(row => $"{row.m_Name.Text} {row.m_Requirement.Text.Split('/')[1]}, "));
            if (atOnce && finish.m_Cost.Text != "Free") price += $"Diamonds {finish.m_Cost.Text}, ";
            string time = start.m_Time.Text;
            int[] before = Balances;
            if (atOnce) finish.Press();
            else start.Press();
            // Two effects are awaited for an ordinary start, since the price check needs the
            // deduction and the time check needs the job.
            WaitUntil(() => DescribeSpending(before) != "" && (atOnce || City.GetBuildingByType(type)!.CurrentJob != null));
            Assert.Equal(price, DescribeSpending(before));
            if (atOnce && finish.VisibleInTree)
            {
                // The page offers the next level already when the second half of a double click comes.
                finish.Press();
                _game.App.Step(1);
                Assert.Equal(price, DescribeSpending(before));
            }
            if (!atOnce) Assert.Equal(time, Duration.Full(City.GetBuildingByType(type)!.CurrentJob!.Total));
        }
    }

    [Fact]
    public void Finishing_a_job_costs_the_price_on_its_button()
    {
        StartAllJobs();
        // The shortest job comes first, because End moves the clock for the others, too. If 400
        // seconds remained on the first and 100 on another, advancing by 200 would finish the
        // other without payment.
        foreach (BuildingData building in WorkingBuildings.OrderBy(building => building.CurrentJob!.SecondsLeft)) End(building);

        // A removal at level 8 still has a price of at least 1 diamond after half its time; at
        // level 1 it's free.
        BuildingData farm = AddBuilding(Farmland, 8);
        Model.OnClickRemoveBuilding(farm);
        _game.App.Step(1);
        BootedGame.MessageBox.m_Btn_ok.Press();
        WaitUntil(() => farm.CurrentJob != null);
        End(farm);

        void End(BuildingData building)
        {
            int full = building.CurrentJob!.Price;
            AdvanceTime(building.CurrentJob.SecondsLeft / 2);
            Select(building);
            Assert.StartsWith(
                $"{building.CurrentJob.SecondsLeft / 60:00}:", ((Text)GetBubble(building, "BuildTime").FindDeep("Time")!).Text);
            UI_FunctionButton button = RingButtons.Single(button => button.m_Name.Text == "Finish Now");
            int[] before = Balances;
            string price = button.m_Amount.Text;
            Assert.True(int.TryParse(price, out int diamonds));
            // With half the time left, 1 to 60% of the full price is accepted; integer arithmetic
            // turns a full price of 24 into 14.
            Assert.InRange(diamonds, 1, full * 6 / 10);
            button.Press();
            UI_PopUpWithSkip question = Panel<UI_PopUpWithSkip>(ComDef.PopUpPanelWithSkipUITask);
            // The brackets belong to the surrounding markup and delimit the number: "]12[" isn't
            // found in "]112[".
            Assert.Contains($"]{price}[", question.m_msg.Text);
            question.m_Btn_ok.Press();
            WaitUntil(() => building.CurrentJob == null);
            Assert.Equal($"Diamonds {price}, ", DescribeSpending(before));
        }
    }

    [Fact]
    public void Speed_up_items_shorten_every_kind_of_job_without_other_costs()
    {
        StartAllJobs();
        foreach (BuildingData building in WorkingBuildings)
        {
            Select(building);
            PressButton("Use Items");
            var panel = Panel<UI_Canvas_ItemSpeedUp>(ComDef.SpeedUpUITask);
            _game.App.Step(1);
            (int rest, int[] before) = (building.CurrentJob!.SecondsLeft, Balances);
            panel.m_btnAdd.Press();
            string time = panel.m_txtCurrSpeedupTime.Text;
            // What was chosen counts while the player looks at other items.
            ILookup<bool, UI_PanelPropItem> items =
                panel.m_PropItemGroup.Children.Cast<UI_PanelPropItem>().ToLookup(item => item.m_Mark.Visible);
            Assert.Contains("1h Hourglass", panel.m_PropItemGroup.VisibleText());
            // The lookup was filled when the marks were read, so it still tells the first choice
            // from the others after a press moves the mark.
            UI_PanelPropItem other = items[false].First();
            other.Press();
            Assert.Equal((true, time), (other.m_Mark.Visible, panel.m_txtCurrSpeedupTime.Text));
            items[true].First().Press();
            panel.m_btnUseProp.Press();
            // A drop of more than 30 seconds is larger than the few that pass during the wait, so
            // it shows that the item took effect.
            WaitUntil(() => building.CurrentJob is not { } job || job.SecondsLeft < rest - 30);
            Assert.Equal((time, ""), (Duration.Full(rest - building.CurrentJob?.SecondsLeft ?? 0), DescribeSpending(before)));
            UIManager.Instance.CloseUI(ComDef.SpeedUpUITask);
        }

        // Those that the game advises end the work.
        Select(City.m_WarehouseData!);
        PressButton("Use Items");
        var advice = Panel<UI_Canvas_ItemSpeedUp>(ComDef.SpeedUpUITask);
        _game.App.Step(1);
        advice.m_btnInstantUse.Press();
        advice.m_btnCancelSuggest.Press();
        Assert.False(advice.m_panelSuggest.Visible);
        advice.m_btnInstantUse.Press();
        (int[] purse, int held) = (Balances, Hourglasses());
        // The list may name several kinds of item, so their counts are added. At 300 seconds each,
        // 5 items must be announced as 25 minutes.
        int advised = advice.m_SuggestGroup.Children.Cast<UI_PanelPropItem>().Sum(item => int.Parse(RemoveTags(item.m_Count.Text)));
        Assert.Equal(Duration.Full(300 * advised), advice.m_txtSuggestSpeedUpTime.Text);
        // A friend helps while he thinks about it: one less will do.
        _game.Online.Server.Edit(game =>
            game.Save.City.Buildings.Single(known => known.id == City.m_WarehouseData!.m_InstanceID).endTime -= 300);
        // The server and the client both lose 300 seconds of work, equal to one item. If 5 were
        // advised, 4 now suffice, and the count must fall by 4.
        City.m_WarehouseData!.SpeedUp(300);
        advice.m_btnUseSuggest.Press();
        WaitUntil(() => City.m_WarehouseData!.CurrentJob == null);
        Assert.Equal(("", held - advised + 1), (DescribeSpending(purse), Hourglasses()));

        Select(City.m_HeroCampData!);
        PressButton("Use Items");
        _game.App.Step(1);
        string price = advice.m_txtCoinCost.Text;
        advice.m_btnSpeedupByCoin.Press();
        Panel<UI_PopUpWithSkip>(ComDef.PopUpPanelWithSkipUITask).m_Btn_ok.Press();
        WaitUntil(() => City.m_HeroCampData!.CurrentJob == null);
        Assert.Equal($"Diamonds {price}, ", DescribeSpending(purse));

        // A camp's own page ends its work, too, and hands over what was trained.
        Model.OnClickBuildingFunctionBtn(EMFunctionBtnType.SoldierCampTrain, City.m_SoldierCampData!);
        var camp = Panel<UI_Canvas_Training>(ComDef.TrainingUITask);
        _game.App.Step(1);
        UI_TrainingItem unit =
            camp.m_TrainingItemContent.Children.OfType<UI_TrainingItem>().Single(row => row.m_Training.Visible);
        (purse, price) = (Balances, unit.m_Cost.Text);
        unit.m_SpeedUp.Press();
        Panel<UI_PopUpWithSkip>(ComDef.PopUpPanelWithSkipUITask).m_Btn_ok.Press();
        WaitUntil(() => City.m_SoldierCampData!.CurrentJob == null);
        Assert.Equal($"Diamonds {price}, ", DescribeSpending(purse));
        // Counted after the job has ended and before Collect, so the increase by one belongs to
        // the collecting.
        int soldiers = PlayerGame.Roster.GetSoldierData().Count;
        _game.App.Step(1);
        camp.m_btnCollect.Press();
        WaitUntil(() => PlayerGame.Roster.GetSoldierData().Count == soldiers + 1);
        Assert.False(City.m_SoldierCampData!.HasSomethingToCollect);

        // Adds up the whole inventory, not just one kind. The test compares two results, so
        // unrelated items cancel out.
        static int Hourglasses() => PlayerContext.Instance.AllItems.Sum(item => item.Count);
    }

    [Fact]
    public void Buttons_of_a_building_match_its_current_job()
    {
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        // Changes the client alone; the checks here look at buttons and bubbles and need no
        // matching level on the server.
        camp.m_Level = camp.m_TopLevel;
        Assert.Equal("Info, Max Level, Train", Select(camp));
        PressButton("Max Level");
        _game.App.Step(0.5);
        Assert.Equal("The building is at max level.", MainScreenGame.Tip);
        camp.m_Level--;
        Assert.Equal("Info, Upgrade, Train", Select(camp));
        camp.StartTraining(camp.m_TrainDataDic.Values.First().m_Config.TrainingItem, 1);
        Assert.Equal("Info, Finish Now, Use Items, Train", Select(camp));
        // A total of 6000 seconds with 5000 left keeps the job out of the free range, where other
        // bubbles and a direct finish apply.
        City.m_ResearchInstituteData!.StartUpgrade(6000, 5000);
        Assert.Equal("Info, Finish Now, Use Items", Select(City.m_ResearchInstituteData));
        BuildingData farm = AddBuilding(Farmland, 3);
        farm.StartUpgrade(6000, 5000);
        Assert.Equal("Info, Finish Now, Use Items, Boost", Select(farm));
        farm.StartRemove(6000, 5000);
        Assert.Equal("Info, Finish Now, Use Items", Select(farm));
        // What is over can't be tapped any more.
        farm.CancelRemove();
        EventManager.BrocastT(CityEvents.BuildingChanged, farm);
        // The event tells the view that the farm changed; a selection made for the removal must
        // not outlive it.
        Assert.Null(View.Selected);

        // In its last minutes work on a building may end for nothing.
        foreach (Action<int, int> start in (Action<int, int>[])[farm.StartBuild, farm.StartUpgrade, farm.StartRemove])
        {
            // 150 seconds above the limit are 2.5 minutes and are shown as 3. After SpeedUp(150)
            // the rest equals FreeTime exactly, and that boundary already counts as free.
            start(6000, City.FreeTime + 150);
            EventManager.BrocastT(CityEvents.BuildingChanged, farm);
            _game.App.Step();
            Assert.Equal((false, "Free in 3m"), (GetBubble(farm, "Free").Visible, ((Text)GetBubble(farm, "FreeTime")).Text));
            farm.SpeedUp(150);
            Assert.True(GetBubble(farm, "Free").Visible);
        }

        // Who is trained needn't wait for the rest of the batch.
        camp.StartTraining(camp.m_TrainDataDic.Values.First().m_Config.TrainingItem, 2);
        EventManager.BrocastT(CityEvents.BuildingChanged, camp);
        _game.App.Step();
        Assert.Equal((false, camp.m_CurrTrainingData!.m_Name),
            (GetBubble(camp, "Collect").Visible, ((Text)GetBubble(camp, "FreeTime")).Text));
        // Removes half the rest plus one second, which completes the first of two units. With 100
        // seconds per unit, 101 of 200 pass: one is ready and the other has 99 to go.
        camp.MinusTrainTime(camp.m_TrainRestTime / 2 + 1);
        Assert.True(GetBubble(camp, "Collect").Visible);

        // Nobody pays for work that has ended while he was asked.
        farm.StartUpgrade(6000, 5000);
        Model.OnClickSpeedupByCoin(EMPropSpeedupType.Upgrading, farm);
        Panel<UI_PopUpWithSkip>(ComDef.PopUpPanelWithSkipUITask);
        // The replacement has identical times, so the closing must depend on which job it is, not
        // on its numbers.
        farm.StartUpgrade(6000, 5000);
        _game.App.Step(1);
        Assert.False(IsOpen(ComDef.PopUpPanelWithSkipUITask));
    }

    [Fact]
    public void Farms_and_houses_produce_the_amounts_shown()
    {
        const int wait = 600;
        BuildingData farm = AddBuilding(Farmland, 19), house = AddBuilding(Citizenhouse, 5);
        int output = ReadValues(farm)[0], people = ReadValues(house)[1];
        AdvanceTime(wait);
        Assert.False(GetBubble(house, "Collect").Visible);
        Assert.Equal(output, Math.Round((double)Collect(farm, CURRENCY_TYPE.CURRENCY_TYPE_FOOD) / wait));

        Assert.Equal("Info, Upgrade, Boost", Select(farm));
        PressButton("Boost");
        int[] before = Balances;
        Confirm("Boost the output by 19 per second for 4h?\nThe price is 24 diamonds.");
        WaitUntil(() => farm.m_IncreaseRestTime > 0);
        Assert.Equal(("Diamonds 24, ", "Info, Upgrade, Boosted"), (DescribeSpending(before), Select(farm)));
        Assert.StartsWith("3h 59m", RingButtons.Last().m_Amount.Text);
        PressButton("Boosted");
        _game.App.Step(0.5);
        Assert.Equal("Again in 3h 59m", MainScreenGame.Tip);
        AdvanceTime(wait);
        Assert.Equal(output + 19, Math.Round((double)Collect(farm, CURRENCY_TYPE.CURRENCY_TYPE_FOOD) / wait));

        AdvanceTime((int)CityRules.CitizenHouseCollectTime);
        ((Button)GetBubble(house, "Collect")).Press();
        _game.App.Step(1);
        // The population is still near its 60,000 from the setup, above the limit. The refused
        // people stay in the house, and the bubble yields them once the amount is 0.
        Assert.Equal("Your city has no room for more people.", MainScreenGame.Tip);
        SetAmount(CURRENCY_TYPE.CURRENCY_TYPE_POPULACE, 0);
        Assert.Equal(people, Collect(house, CURRENCY_TYPE.CURRENCY_TYPE_POPULACE));
        // Together with the waits above, these three hours outlast the four-hour boost.
        AdvanceTime(3 * 3600);
        // Makes room in the storage, so the tap inside the next check can collect the food.
        SetAmount(CURRENCY_TYPE.CURRENCY_TYPE_FOOD, 0);
        Assert.Equal("Info, Upgrade, Boost", Select(farm));
        // A tap on the field is enough to bring in its harvest.
        WaitUntil(() => !farm.m_CanCollect);
        // Of these, 30 need no house.
        Assert.Equal(90, City.m_WarehouseData!.GetTotalLimitByType(EMResourcesType.Population));

        int Collect(BuildingData building, CURRENCY_TYPE currency)
        {
            int held = PlayerContext.Instance.GetCurrencyNumById(currency);
            Assert.True(GetBubble(building, "Collect").Visible);
            ((Button)GetBubble(building, "Collect")).Press();
            WaitUntil(() => !building.m_CanCollect);
            int harvest = PlayerContext.Instance.GetCurrencyNumById(currency) - held;
            _game.App.Step(1);
            Assert.Contains($"{harvest}", MainScreenGame.Tip);
            return harvest;
        }
    }

    [Fact]
    public void Market_offers_no_more_than_the_warehouse_can_hold()
    {
        const CURRENCY_TYPE ore = CURRENCY_TYPE.CURRENCY_TYPE_ORE;
        // A stock of 350 below capacity leaves space for three units of 100, not for four, so the
        // slider ends at 3.
        int room = ReadValues(City.m_WarehouseData!)[0] - 350;
        SetAmount(ore, room);
        VelkUtil.Goto($"20;{(int)Market};{(int)ore}");
        var panel = Panel<UI_Canvas_Market>(ComDef.MarketUITask);
        Assert.Equal(3, panel.m_sliderNum.Max);
        panel.m_sliderNum.Value = 3;
        panel.m_sliderNum.Changed.Raise(panel.m_sliderNum);
        int[] before = Balances;
        panel.m_btnConfirm.Press();
        WaitUntil(() => DescribeSpending(before) != "");
        _game.App.Step();
        Assert.Equal(("Food 600, Ore -300, ", "Your storage is full."), (DescribeSpending(before), panel.m_txtTips.Text));
    }

    [Fact]
    public void All_screens_agree_about_the_effects_of_a_level()
    {
        // With what technologies add, too.
        int[] storage = ReadValues(City.m_WarehouseData!);
        Model.ShowBuildingInfo(City.m_WarehouseData!);
        // Rows count from 0 and levels from 1, so the present level is in row m_Level - 1.
        var present = (UI_BuildingInfoItem)Panel<UI_Canvas_BuildingInfo>(ComDef.BuildingInfoUITask)
            .m_BuildingInfoItemGroup.Item(City.m_WarehouseData!.m_Level - 1)!;
        Assert.True(present.m_Here.Visible);
        Assert.Equal(string.Join(' ', storage), $"{present.m_Value2.Text} {present.m_Value3.Text}");

        // Bonuses from technologies are switched off on the client, because the texts below are
        // compared letter by letter and a bonus would add a part such as "+6" to the upgrade
        // screen.
        City.GetResearchDataListByType(EMResearchType.Development).ForEach(technology => technology.m_Level = 0);
        foreach (BuildingData building in new[] { City.m_MarketData!, City.m_AdvBuildingData!, City.m_AllianceHallData!,
            City.m_WarehouseData!, AddBuilding(Farmland, 5), AddBuilding(Citizenhouse, 5) })
        {
            Model.OnClickOpenUpgrade(building);
            var upgrade = Panel<UI_Canvas_Upgrade>(ComDef.UpgradeBuildingUITask);
            (string, string) promised = (RemoveTags(upgrade.m_txtCurrLevelData.Text), RemoveTags(upgrade.m_txtNextLevelData.Text));
            Assert.Equal((building.m_BuildingName, "more"), (upgrade.m_txtTitleName.Text, upgrade.m_gains.SelectedPage));
            Model.ShowBuildingInfo(building);
            var about = Panel<UI_Canvas_BuildingInfo>(ComDef.BuildingInfoUITask);
            List levels = about.m_BuildingInfoItemGroup;
            Assert.Equal(promised, (Row(building.m_Level), Row(building.m_Level + 1)));
            Assert.Equal(upgrade.m_txtNextLevelInfo.Text, $"{about.m_Title2.Text}\n{about.m_Title3.Text}".Trim());

            // The screens have been read for the old level, so raising it now on the client lets
            // GetChanges describe the step from 5 to 6 against the promise made before.
            building.m_Level++;
            List<BuildingLvUpPopupItem> news = BuildingLvUpPopupItem.GetChanges(building);
            Assert.Equal(new(building.m_BuildingName, "Lv.5", "Lv.6"), news[0]);
            news.RemoveAt(0);
            // Its time is written out there.
            if (building is AllianceHallData) continue;
            Assert.Equal(promised,
                (string.Join('\n', news.Select(row => row.Before)), string.Join('\n', news.Select(row => row.After))));
            if (building is MarketData market) Assert.Equal(ReadValues(market)[0], market.m_DailyExchangeLimit);
            if (building is WarehouseData house)
                Assert.Equal(ReadValues(house)[0], house.GetTotalLimitByType(EMResourcesType.Mineral));

            // Returns an empty text for a level without a row, and Trim removes the line break
            // when a building has one value.
            string Row(int level) => levels.Item(level - 1) is UI_BuildingInfoItem row
                ? $"{row.m_Value2.Text}\n{row.m_Value3.Text}".Trim() : "";
        }

        // The arena's are told in words.
        ArenaData arena = City.m_ArenaData!;
        Model.OnClickOpenUpgrade(arena);
        string words = Panel<UI_Canvas_Upgrade>(ComDef.UpgradeBuildingUITask).m_txtNextLevelInfo.VisibleText();
        Model.ShowBuildingInfo(arena);
        arena.m_Level++;
        // The arena was at level 5 when its page was filled, so row 5, counted from 0, describes
        // level 6.
        Assert.Equal((words, words), (BuildingLvUpPopupItem.GetChanges(arena)[1].Before, ((UI_BuildingInfoItem)
            Panel<UI_Canvas_BuildingInfo>(ComDef.BuildingInfoUITask).m_BuildingInfoItemGroup.Item(5)!).m_Value2.Text));
    }

    [Fact]
    public void Building_shows_which_level_unlocks_something_and_what()
    {
        foreach ((BuildingData building, int level, string opens) in new (BuildingData, int, string)[]
        {
            (City.m_MainCastleData!, 5, "Arena"),
            (City.m_HeroCampData!, 6, "Call of the Sun"),
            (City.m_ResearchInstituteData!, 5, "Fell the Leaf, Dim the Sun, Tame the Tide, High Shelves"),
        })
        {
            // Starting from level 4 tests the search for the next level that unlocks something:
            // the hero camp has nothing at 5, so its screen must name 6.
            building.m_Level = 4;
            Model.OnClickOpenUpgrade(building);
            var upgrade = Panel<UI_Canvas_Upgrade>(ComDef.UpgradeBuildingUITask);
            Assert.Equal(($"Unlocks at level {level}", opens), (upgrade.m_txtUnlockLevel.Text, string.Join(", ",
                upgrade.m_UnlockItemGroup.Children.Cast<UI_UnlockItem>().Select(item => item.m_Name.Text))));

            Model.ShowBuildingInfo(building);
            List levels = Panel<UI_Canvas_BuildingInfo>(ComDef.BuildingInfoUITask).m_BuildingInfoItemGroup;
            var row = (UI_BuildingInfoItem)levels.Item(level - 1)!;
            // The castle lists its unlocks as separate items; the other two put them into one text
            // with line breaks.
            Assert.Equal(opens, building is MainCastleData
                ? string.Join(", ", row.m_ValueLvInfo.Children.Cast<UI_BuildingInfoUnlock>().Select(item => item.m_Name.Text))
                : row.m_Value2.Text.Replace("\n", ", "));

            building.m_Level = level;
            // Entry 0 is the level, entry 1 the unlocks. The pattern drops a tag and the space
            // behind it, so "<x> Arena" becomes "Arena".
            Assert.Equal(
                opens, Regex.Replace(BuildingLvUpPopupItem.GetChanges(building)[1].Before, "<.*?> ", "").Replace("\n", ", "));
        }
    }

    [Fact]
    public void Resource_building_can_be_moved_and_removed()
    {
        BuildingData mine = AddBuilding(Mine, 1);
        AreaData other = City.GetFreeArea()!;
        Page().m_btnMove.Press();
        Model.OnTap(View.GetAreaItemByAddress(other.m_AddressNumber)!.Child("Base"));
        WaitUntil(() => mine.m_AreaData == other);
        // Two fields can change their places.
        BuildingData farm = AddBuilding(Farmland, 1);
        AreaData old = farm.m_AreaData!;
        Page().m_btnMove.Press();
        Model.OnTap(View.ItemOf(farm));
        WaitUntil(() => mine.m_AreaData == old);
        Assert.Equal((other, mine, farm), (farm.m_AreaData, old.m_BuildingData, other.m_BuildingData));

        // Occupies the builder, so that the removal is refused first; the cancellation below
        // releases him again.
        Model.OnClickUpgradeBuilding(City.m_WarehouseData!);
        WaitUntil(() => City.m_WarehouseData!.Job != null);
        Page().m_btnRemove.Press();
        Confirm("All builders are busy. You can hire another one.");
        Model.OnClickUpgradeCancel(City.m_WarehouseData!);
        Confirm("Stop this upgrade?\nHalf of its resources will be lost.");
        WaitUntil(() => City.m_WarehouseData!.Job == null);

        Page().m_btnRemove.Press();
        Confirm("Remove this building? Level 1 will be lost, and it takes a builder 10s.");
        WaitUntil(() => mine.m_BuildingBuildState == EMBuildingBuildState.InRemoving);
        Assert.Equal(10, mine.Job!.Total);
        Page().m_btnRemoveCancel.Press();
        Confirm("Stop the removal of this building?");
        WaitUntil(() => mine.Job == null);
        Assert.Equal((1, old), (mine.m_Level, mine.m_AreaData));

        Page().m_btnRemove.Press();
        Confirm("Remove this building? Level 1 will be lost, and it takes a builder 10s.");
        WaitUntil(() => mine.Job != null);
        // So short a removal takes no items.
        Select(mine);
        PressButton("Use Items");
        // Accepts a missing job or 5 seconds or fewer. If the button did nothing, the 10 seconds
        // would run down to 5 with the job still there, and the next check would fail.
        WaitUntil(() => mine.Job is not { SecondsLeft: > 5 });
        Assert.Equal((null, EMAreaState.Empty), (mine.Job, old.m_AreaState));
        Assert.Null(View.GetBuildingItemByAddress(old.m_AddressNumber));

        // Opens the page of the mine afresh, since the buttons the test needs depend on the mine's
        // current state.
        UI_Canvas_BuildingInfo Page()
        {
            _game.App.Step(1);
            Model.ShowBuildingInfo(mine);
            return Panel<UI_Canvas_BuildingInfo>(ComDef.BuildingInfoUITask);
        }
    }

    [Fact]
    public void Alliance_can_be_asked_for_help_once_per_job()
    {
        var asked = new List<BuildingData>();
        // Records the requests in a list instead of passing them on, so the test sees which
        // buildings asked and in what order.
        Model.RequestHelp = asked.Add;
        StartAllJobs();
        // Upgrade and research can get help, the trainings can't. The order matches
        // WorkingBuildings, because Assert.Equal compares sequences.
        BuildingData[] helped = [City.m_WarehouseData!, City.m_ResearchInstituteData!];
        Assert.Equal(helped, WorkingBuildings.Where(building => GetBubble(building, "Help").Visible));
        foreach (BuildingData building in helped) ((Button)GetBubble(building, "Help")).Press();
        Assert.Equal(helped, asked);
        Assert.DoesNotContain(WorkingBuildings, building => GetBubble(building, "Help").Visible);

        int[] rests = [.. helped.Select(building => building.CurrentJob!.SecondsLeft)];
        _game.Online.Server.Edit(game => game.Save.City.Buildings.ForEach(building =>
        {
            // Moves start and end together, so the total length stays the same while 300 seconds
            // of the rest disappear. Idle buildings have endTime 0 and are left alone.
            if (building.endTime > 0) (building.startTime, building.endTime) = (building.startTime - 300, building.endTime - 300);
        }));
        Model.UpdateBuildingTime();
        Model.UpdateResearchTime();
        WaitUntil(() => helped.Zip(rests).All(part => part.First.CurrentJob!.SecondsLeft <= part.Second - 299));
        // A drop of 299 to 302 seconds is accepted: the 300 of help, a second of rounding and up
        // to two that pass meanwhile.
        Assert.All(
            helped.Zip(rests), part => Assert.InRange(part.First.CurrentJob!.SecondsLeft, part.Second - 302, part.Second - 299));

        // They may help again with what begins then.
        City.CityPopupPanelNeedSkip = true;
        Model.OnClickSpeedUpResearchByDiamond();
        Model.OnClickUpgradeCancel(City.m_WarehouseData!);
        Confirm("Stop this upgrade?\nHalf of its resources will be lost.");
        // Both jobs must be gone before new ones start; otherwise the wait after them would be met
        // by the old jobs.
        WaitUntil(() => Array.TrueForAll(helped, building => building.CurrentJob == null));
        Model.OnClickResearch(City.GetResearchConfigByID(HeroAttackTechnology)!);
        Model.OnClickUpgradeBuilding(City.m_WarehouseData!);
        WaitUntil(() => Array.TrueForAll(helped, building => building.CurrentJob != null));
        Assert.All(helped, building => Assert.True(GetBubble(building, "Help").Visible));
    }

    [Fact]
    public void Job_finished_by_the_tutorial_is_finished_on_the_server()
    {
        using var lesson = new Scope();
        Model.OnClickStartBuild(City.GetFreeArea()!, Mine);
        WaitUntil(() => City.GetBuildingByType(Mine) != null);
        BuildingData mine = City.GetBuildingByType(Mine)!;
        Model.ForceBuildSpeedUp(mine.m_InstanceID, lesson);
        ((Button)GetBubble(mine, "Free")).Press();
        // No wait before this: after the forced speed-up the client ends the job at once, so the
        // server is asked separately whether it knows.
        Assert.Null(mine.Job);
        Assert.Equal(1, _game.Online.Send<Server.GetPlayerBuildingInfoReply>(
            new() { getPlayerBuildingInfo = new() { instanceId = mine.m_InstanceID } }).buildingInfo!.level);

        // Other work that ends for nothing takes no more than a tap on the building.
        Model.OnClickUpgradeBuilding(mine);
        WaitUntil(() => mine.Job != null);
        Model.OnTap(View.ItemOf(mine));
        Assert.Null(View.Selected);
        WaitUntil(() => mine.m_Level == 2);
    }

    [Fact]
    public void Building_limit_message_names_the_castle_level_that_raises_it()
    {
        // At castle level 6 there may be two houses, from 11 on three.
        AddBuilding(Citizenhouse, 1);
        Assert.True(Model.CheckCanBuild(Citizenhouse));
        AddBuilding(Citizenhouse, 1);
        Assert.False(Model.CheckCanBuild(Citizenhouse));
        _game.App.Step(0.5);
        Assert.Equal("Castle level 11 allows another one.", MainScreenGame.Tip);

        Model.OnClickAreaItem(View.GetAreaItemByAddress(City.GetFreeArea()!.m_AddressNumber)!);
        var plot = Panel<UI_Canvas_ResourcesBuilding>(ComDef.CreateBuildingUITask);
        UI_ChooseBuildingItem[] cards = [plot.m_btnFarmBuild, plot.m_btnMineBuild, plot.m_btnHouseBuild];
        Assert.Equal(["Farm   0/3", "Mine   0/2", "House   2/2"], cards.Select(card => card.m_Text.Text));
        Assert.Equal([false, false, true], cards.Select(card => card.m_Limit.Visible));
        Assert.Equal("Opens at castle level 10 Opens at castle level 7", string.Join(' ',
            BuildCameraController.Instance!.FindDeep("ShadowGroup")!.Children.Select(land => land.VisibleText()).Order()));
        _game.App.Step(1).Press(Key.Escape);
        Assert.False(IsOpen(ComDef.CreateBuildingUITask));

        // No mission leads to what can't be built.
        Assert.False(Model.JumpToArea4Build(Citizenhouse, null));
        // With no plot empty, the refusal for a mine has a different cause than that for a house:
        // its limit of two isn't used up.
        foreach (AreaData area in City.m_AreaDataDic.Values) area.ChangeAreaState(EMAreaState.Constructed);
        Assert.False(Model.JumpToArea4Build(Mine, null));
        _game.App.Step(0.5);
        Assert.Equal("There is no free plot.", MainScreenGame.Tip);
    }

    /// <summary>Starts training a unit and cancels it.</summary>
    private void TrainAndCancel()
    {
        Model.OnClickBuildingFunctionBtn(EMFunctionBtnType.HeroCampTrain, City.m_HeroCampData!);
        var camp = Panel<UI_Canvas_Training>(ComDef.TrainingUITask);
        var unit = (UI_TrainingItem)camp.m_TrainingItemContent.Item(0)!;
        unit.m_Train.Press();
        string price = string.Concat(camp.m_TrainConfirmResourcesGroup.Children.Cast<UI_TrainResNeedItem>().Select(row =>
            $"{Named(row.m_Icon.Icon)} {RemoveTags(row.m_Text.Text).Split('/')[1]}, "));
        int[] before = Balances;
        _game.App.Step(1);
        camp.m_btnTrainConfirm.Press();
        WaitUntil(() => City.m_HeroCampData!.IsWorking);
        Assert.Equal((price, $"Time: {Duration.Full(City.m_HeroCampData!.CurrentJob!.Total)}"),
            (DescribeSpending(before), RemoveTags(camp.m_txtTime.Text)));

        unit.m_Minus.Press();
        Confirm("This is the last order. Cancel it?");
        WaitUntil(() => !City.m_HeroCampData.IsWorking);
        // Canceling training returns everything, unlike an upgrade, which loses half of its
        // resources.
        Assert.Equal("", DescribeSpending(before));

        // Who lacks something for it is led there.
        SetAmount(CURRENCY_TYPE.CURRENCY_TYPE_POPULACE, 0);
        unit.m_Train.Press();
        _game.App.Step(1);
        _game.Tap(camp.m_btnTrainConfirm);
        Assert.Equal("People", Panel<UI_AccessPanel>(ComDef.GetItemUITask).m_ItemName.Text);

        // Single expects an icon to belong to one currency and throws for an unknown one.
        static string Named(string icon) => currencies.Select(currency => (int)currency)
            .Where(currency => ConfigDataMgr.Instance.GetItemIconByID(currency) == icon)
            .Select(ConfigDataMgr.Instance.GetItemNameByID).Single()!;
    }

    /// <summary>Sets the amount of a currency on both server and client.</summary>
    private void SetAmount(CURRENCY_TYPE currency, int amount)
    {
        // Give takes a difference: going from 60,000 to 0 passes -60,000. The client gets the
        // absolute amount. Updating one side alone would leave a screen and the server's decisions
        // at odds.
        _game.Online.Server.Edit(game => game.Give(currency, amount - game.Amount(currency)));
        PlayerContext.Instance.UpdateCurrencyManager4Server(
            new CurrencyManager { currency = { new Currency { type = currency, num = amount } } });
    }

    /// <summary>Builds something instantly and sets its level on both server and client.</summary>
    private BuildingData AddBuilding(EMBuildingType type, int level)
    {
        // Remembered because the building appears after a reply. The new one is taken from the end
        // of the list, which relies on additions being appended.
        int count = City.GetBuildingNumByType(type);
        // Needs a free plot. It also spends currency, so a test takes Balances after this call.
        Model.OnClickInstantBuild(City.GetFreeArea()!, type);
        WaitUntil(() => City.GetBuildingNumByType(type) > count);
        BuildingData building = City.GetBuildingsByType(type)[^1];
        _game.Online.Server.Edit(game =>
            game.Save.City.Buildings.Single(known => known.id == building.m_InstanceID).level = level);
        building.m_Level = level;
        return building;
    }

    /// <summary>Returns the values that the upgrade screen shows for a building's current level, including bonuses.</summary>
    private int[] ReadValues(BuildingData building)
    {
        Model.OnClickOpenUpgrade(building);
        string text = RemoveTags(Panel<UI_Canvas_Upgrade>(ComDef.UpgradeBuildingUITask).m_txtCurrLevelData.Text);
        UIManager.Instance.CloseAllAboveMainScreen();
        // A line is one value and may carry a bonus: "120+6" and "60" give 126 and 60. A part that
        // isn't a whole number throws.
        return [.. text.Split('\n').Select(line => line.Split('+').Sum(int.Parse))];
    }

    /// <summary>Checks the text of the message box and confirms it.</summary>
    private void Confirm(string question)
    {
        _game.App.Step(1);
        Assert.Equal(question, RemoveTags(BootedGame.Message ?? ""));
        BootedGame.MessageBox.m_Btn_ok.Press();
    }

    /// <summary>
    /// [br] must be replaced first, or the general pattern for tags would swallow the line break:
    /// "[b]5[/b][br]6" becomes "5" and "6" on two lines.
    /// </summary>
    private static string RemoveTags(string text) => Regex.Replace(text.Replace("[br]", "\n"), @"\[.*?\]|\u00A0", "");

    private static Node GetBubble(BuildingData building, string name) => View.ItemOf(building)!.Area.FindDeep(name)!;

    /// <summary>Starts an upgrade, training in both camps, and research.</summary>
    private void StartAllJobs()
    {
        Model.OnClickUpgradeBuilding(City.m_WarehouseData!);
        foreach (TrainingCampData camp in WorkingBuildings.OfType<TrainingCampData>())
            Model.OnClickStartTrain(camp.m_BuildingType, camp.m_TrainDataDic.Values.First().m_Config.TrainingItem);
        Model.OnClickResearch(City.GetResearchConfigByID(HeroAttackTechnology)!);
        // The starts are requests and take effect at different times; returning earlier would let
        // a caller meet a CurrentJob that is null.
        WaitUntil(() => Array.TrueForAll(WorkingBuildings, building => building.CurrentJob != null));
    }

    /// <summary>Advances the time on the server. The client's clock follows with the next reply.</summary>
    private void AdvanceTime(int seconds)
    {
        _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(seconds));
        // The request is sent for its reply, whose time moves the client's clock. Without it, the
        // client would keep counting from the old time.
        _game.Online.Send<Server.GetPlayerBuildingInfoReply>(new() { getPlayerBuildingInfo = new() });
        _game.App.Step(1);
    }

    /// <summary>
    /// Leaves out unchanged balances and subtracts new from old, so spending is positive and a gain
    /// negative: Food 1000 to 400 and Ore 0 to 300 give "Food 600, Ore -300, ".
    /// </summary>
    private static string DescribeSpending(int[] before) => string.Concat(currencies.Zip(before, Balances)
        .Where(part => part.Second != part.Third)
        .Select(part => $"{ConfigDataMgr.Instance.GetItemNameByID((int)part.First)} {part.Second - part.Third}, "));

    /// <summary>Taps a building, and returns the names of the buttons around it.</summary>
    private string Select(BuildingData building)
    {
        // Besides opening the ring, a tap can collect a harvest or finish free work, so it isn't a
        // pure query.
        Model.OnTap(View.ItemOf(building));
        _game.App.Step(0.5);
        return string.Join(", ", RingButtons.Select(button => button.m_Name.Text));
    }

    /// <summary>
    /// Throws when the ring lacks the button or has it twice, so a missing button fails here.
    /// </summary>
    private static void PressButton(string function) => RingButtons.Single(button => button.m_Name.Text == function).Press();

    private static bool IsOpen(string screen) => UIManager.Instance.IsUIShow(screen);

    private T Panel<T>(string screen) where T : Component
    {
        // A screen may be registered before its window exists, so both the window and its display
        // are awaited.
        WaitUntil(() => UIManager.Instance.GetTaskBaseByName(screen) is { mWindow: not null, IsShow: true });
        return Panels.Panel<T>(screen);
    }

    private void WaitUntil(Func<bool> condition) => _game.Online.WaitUntil(condition);
}
