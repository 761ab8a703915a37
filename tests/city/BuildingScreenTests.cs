using Common;
using UIPrefab;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The screens of the buildings, with the city behind them and the real server behind that.</summary>
[Collection("Game")]
public sealed class BuildingScreenTests : IDisposable
{
    private const int Field = 101, FiveMinutes = 300;

    private readonly MainScreenGame _game = new(server =>
    {
        foreach (CURRENCY_TYPE currency in (CURRENCY_TYPE[])
            [CURRENCY_TYPE.CURRENCY_TYPE_FOOD, CURRENCY_TYPE.CURRENCY_TYPE_ORE, CURRENCY_TYPE.CURRENCY_TYPE_POPULACE])
            server.Give(currency, 20_000 - server.Amount(currency));
        foreach (Building building in server.Save.City.Buildings)
            building.level = (EMBuildingType)building.buildingId switch
            {
                EMBuildingType.MainCastle => 5,
                EMBuildingType.ResearchInstitute => 3,
                _ => 4,
            };
        server.Save.City.Technologies[101] = 2;
        server.GiveItem(Hourglass.ItemID, 5);
    });

    public BuildingScreenTests()
    {
        App.App.Root.AddAt(new CityScene(), 0);
        App.Step();
    }

    private static ItemListConfig Hourglass => ConfigDataMgr.Instance
        .GetItemListByType((int)EMPanelPropItemType.BuildingSpeedUpItem).First(item => item.Value == $"{FiveMinutes}");

    private static CityModel Model => PlayerContext.Instance.cityModel;
    private static CityData City => PlayerContext.Instance.cityData;
    private static CityView View => ConstructionController.Instance!.m_CityView;
    private HeadlessApp App => _game.App;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_farm_is_chosen_seen_on_its_plot_and_built()
    {
        AreaItem plot = View.GetAreaItemByAddress(Field)!;
        Model.OnClickAreaItem(plot);
        var panel = Panel<UI_Canvas_ResourcesBuilding>(ComDef.CreateBuildingUITask);
        Assert.Equal("choosing", panel.m_state.SelectedPage);
        panel.m_btnMineBuild.Press();
        panel.m_btnFarmBuild.Press();
        Assert.Equal(("chosen", true, false),
            (panel.m_state.SelectedPage, panel.m_btnFarmBuild.Selected, panel.m_btnMineBuild.Selected));

        panel.m_btnNormalBuild.Press();
        panel.m_btnNormalBuild.Press();
        Until(() => !Shows(ComDef.CreateBuildingUITask));
        Assert.Equal(
            EMBuildingBuildState.InBuilding, City.GetBuildingsByType(EMBuildingType.Farmland).Single().m_BuildingBuildState);
        App.Step(1);
        Assert.False(Camera.m_IsInEnlarge);
        Assert.NotEqual("BUILDING_FAIL_BASE", MainScreenGame.Tip);
    }

    [Fact]
    public void What_the_rows_of_an_upgrade_say_is_what_the_button_and_the_server_do()
    {
        BuildingData warehouse = City.m_WarehouseData!;
        SetFood(0);
        Model.OnClickOpenUpgrade(warehouse);
        var panel = Panel<UI_Canvas_Upgrade>(ComDef.UpgradeBuildingUITask);
        Assert.Equal((1, false, false), (Missing(panel), panel.m_btnStartUpgrade.Enabled, panel.m_btnInstantFinish.Enabled));

        SetFood(warehouse.m_UpgradeResourcesNeeds[0].m_Value);
        App.Step();
        Assert.Equal((0, true, true), (Missing(panel), panel.m_btnStartUpgrade.Enabled, panel.m_btnInstantFinish.Enabled));
        panel.m_btnStartUpgrade.Press();
        Until(() => warehouse.Job != null);
        Assert.False(Shows(ComDef.UpgradeBuildingUITask));
    }

    [Fact]
    public void An_upgrade_waits_for_the_builder_and_for_what_runs_in_the_building()
    {
        City.m_WarehouseData!.StartUpgrade(6000, 5000);
        City.m_QueueDataMgr.AddToQueue(City.m_WarehouseData);
        City.m_SoldierCampData!.StartTraining(City.m_SoldierCampData.m_TrainDataDic.Values.First().m_Config.TrainingItem, 1);
        Model.OnClickOpenUpgrade(City.m_SoldierCampData);
        var panel = Panel<UI_Canvas_Upgrade>(ComDef.UpgradeBuildingUITask);
        App.Step();
        Assert.Equal(2, Missing(panel));
        var busy = (UI_UpgradeRequirementItem)panel.m_RequirementItemGroup.Item(0)!;
        Assert.Equal(("Warehouse", Duration.Full(5000)), (busy.m_Name.Text, busy.m_Requirement.Text));
        Assert.Equal((true, false), (busy.m_Speedup.Visible, busy.m_JumpTo.Visible));

        busy.m_Speedup.Press();
        Panel<UI_PopUpWithSkip>(ComDef.PopUpPanelWithSkipUITask).m_Btn_cancel.Press();

        // Who wants no questions sees the price before he pays it.
        City.CityPopupPanelNeedSkip = true;
        busy.m_Speedup.Press();
        Panel<UI_Canvas_ItemSpeedUp>(ComDef.SpeedUpUITask);

        City.m_WarehouseData.SpeedUpToFinish();
        App.Step();
        Assert.Equal((1, false), (Missing(panel), panel.m_btnStartUpgrade.Enabled));
    }

    [Fact]
    public void Who_stops_an_upgrade_leaves_the_building_but_its_end_does_not_close_the_screen()
    {
        BuildingData warehouse = City.m_WarehouseData!;
        Model.OnClickUpgradeBuilding(warehouse);
        Until(() => warehouse.Job != null);
        Model.ShowBuildingInfo(warehouse);
        var panel = Panel<UI_Canvas_BuildingInfo>(ComDef.BuildingInfoUITask);
        Assert.Equal((true, false, 20), (panel.m_btnUpgradeCancel.Visible, panel.m_btnMove.Visible, panel.m_BuildingInfoItemGroup.ItemCount));
        panel.m_btnUpgradeCancel.Press();
        Panel<UI_PopUpPanel>(ComDef.PopUpPanel).m_Btn_ok.Press();
        Until(() => !Shows(ComDef.BuildingInfoUITask));
        Assert.Null(warehouse.Job);

        warehouse.StartUpgrade(100, 50);
        Model.ShowBuildingInfo(warehouse);
        warehouse.SpeedUpToFinish();
        App.Step();
        Assert.Equal(("Lv.5", false), (panel.m_txtLevel.Text, panel.m_btnUpgradeCancel.Visible));
        App.Step(1);
        App.Press(Key.Escape);
        Assert.False(Shows(ComDef.BuildingInfoUITask));
    }

    [Fact]
    public void The_market_gives_as_much_as_purse_warehouse_and_day_allow()
    {
        Model.OnClickBuildingFunctionBtn(EMFunctionBtnType.MarketExchange, City.m_MarketData!);
        var panel = Panel<UI_Canvas_Market>(ComDef.MarketUITask);
        long room = City.m_WarehouseData!.GetTotalLimitByType(EMResourcesType.Mineral) - 20_000;
        panel.m_togFoodMine.Press();
        Assert.Equal(Math.Min(room, City.m_MarketData!.m_DailyExchangeLimit) / 100, (long)panel.m_sliderNum.Max);
        Assert.True(panel.m_BtnLock.Visible);
        panel.m_sliderNum.Value = 3;
        panel.m_sliderNum.Changed.Raise(panel.m_sliderNum);
        Assert.Equal(("-600", "+300", false), (panel.m_txtFromNum.Text, panel.m_txtToNum.Text, panel.m_BtnLock.Visible));

        panel.m_btnConfirm.Press();
        Until(() => City.m_MarketData.m_DailyExchangeNum == 300);
        Assert.Equal((19_400, 20_300), (Held(EMResourcesType.Foodstuff), Held(EMResourcesType.Mineral)));
        Assert.Equal((true, 0.0), (panel.m_togFoodMine.Selected, panel.m_sliderNum.Value));
        App.Step();
        Assert.Contains($"]300[/color]/{City.m_MarketData.m_DailyExchangeLimit}", panel.m_txtLimit.Text);
        Assert.Equal("Exchange rate 2:1", panel.m_txtRuleInfo.Text);

        SetFood(100);
        App.Step();
        panel.m_BtnLock.Press();
        App.Step(0.5);
        Assert.Equal("You do not have enough to exchange.", MainScreenGame.Tip);
        SetFood(500);
        App.Step(1);
        Assert.StartsWith("Resets in 13h 59m", panel.m_txtResetTime.Text);
        Assert.Equal(2, panel.m_sliderNum.Max);
        panel.m_togMineFood.Press();
        panel.m_sliderNum.Value = 1;
        panel.m_sliderNum.Changed.Raise(panel.m_sliderNum);
        panel.m_btnConfirm.Press();
        Until(() => City.m_MarketData.m_DailyExchangeNum == 400);
        Assert.Equal((600, 20_100), (Held(EMResourcesType.Foodstuff), Held(EMResourcesType.Mineral)));

        City.m_MarketData.SetExchangeNum(City.m_MarketData.m_DailyExchangeLimit);
        panel.m_togFoodMine.Press();
        Assert.Equal((true, "You have reached today's exchange limit."), (panel.m_BtnLock.Visible, panel.m_txtTips.Text));
    }

    [Fact]
    public void Items_shorten_an_upgrade_and_the_screen_goes_with_its_job()
    {
        BuildingData academy = City.m_ResearchInstituteData!;
        Model.OnClickUpgradeBuilding(academy);
        Until(() => academy.Job != null);
        Model.OnClickSpeedupByItem(academy, EMPropSpeedupType.Upgrading);
        var panel = Panel<UI_Canvas_ItemSpeedUp>(ComDef.SpeedUpUITask);
        App.Step();
        Assert.Equal(Duration.Full(academy.Job!.SecondsLeft), panel.m_txtRestTime.Text);
        int before = academy.Job.SecondsLeft;
        Assert.False(panel.m_btnUseProp.Enabled);
        for (int i = 0; i < 3; i++) panel.m_btnAdd.Press();
        Assert.Equal("2", panel.m_txtAmont.Text);
        panel.m_btnMinus.Press();
        // Who comes back to an item may still choose as many.
        Button[] items = [.. panel.m_PropItemGroup.Children.Cast<Button>()];
        int chosen = Array.FindIndex(items, item => ((UI_PanelPropItem)item).m_Mark.Visible);
        items[chosen + 1].Press();
        items[chosen].Press();
        panel.m_btnAdd.Press();
        Assert.Equal("2", panel.m_txtAmont.Text);
        panel.m_btnMinus.Press();
        panel.m_btnUseProp.Press();
        Until(() => academy.Job.SecondsLeft < before - FiveMinutes / 2);
        Assert.InRange(academy.Job.SecondsLeft, before - FiveMinutes - 5, before - FiveMinutes);
        Assert.Equal(("0", "Last minutes free: 5m"), (panel.m_txtAmont.Text, panel.m_txtCurrFreeTime.Text));
        panel.m_sliderAmont.Value = 1;
        panel.m_sliderAmont.Changed.Raise(panel.m_sliderAmont);
        Assert.Equal(("1", "5m"), (panel.m_txtAmont.Text, panel.m_txtCurrSpeedupTime.Text));

        // What he has none of can be got elsewhere.
        UI_PanelPropItem missing = panel.m_PropItemGroup.Children.Cast<UI_PanelPropItem>()
            .Last(item => item.m_Count.Text.Contains("]0["));
        missing.Press();
        panel.m_btnGetProp.Press();
        Assert.Equal(missing.m_Name.Text, Panel<UI_AccessPanel>(ComDef.GetItemUITask).m_ItemName.Text);
        UIManager.Instance.CloseUI(ComDef.GetItemUITask);

        academy.SpeedUpToFinish();
        App.Step();
        Assert.False(Shows(ComDef.SpeedUpUITask));
    }

    [Fact]
    public void A_camp_trains_what_the_player_confirms_and_hands_it_over()
    {
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        Model.OnClickBuildingFunctionBtn(EMFunctionBtnType.SoldierCampTrain, camp);
        var panel = Panel<UI_Canvas_Training>(ComDef.TrainingUITask);
        var task = (UITaskBase)UIManager.Instance.GetTaskBaseByName(ComDef.TrainingUITask)!;
        var first = (UI_TrainingItem)panel.m_TrainingItemContent.Item(0)!;
        Assert.Same(first.m_Train, task.GetUIByFunc("IdxItemByName", "0;Train"));
        // At level 4 the third one has just opened.
        Assert.Equal([true, true, true, false, false],
            panel.m_TrainingItemContent.Children.OfType<UI_TrainingItem>().Take(5).Select(unit => unit.m_Train.Visible));
        Assert.Equal($"Unlocks at {camp.m_BuildingName} level 6",
            ((UI_TrainingItem)panel.m_TrainingItemContent.Item(3)!).m_UnlockInfo.Text);
        first.m_Train.Press();
        panel.m_btnTrainConfirmClose.Press();
        Assert.False(panel.m_panelTrainConfirm.Visible);
        first.m_Train.Press();
        Assert.Equal(first.m_TrainingName.Text, panel.m_txtTrainName.Text);
        panel.m_btnTrainConfirm.Press();
        Until(() => camp.IsWorking);
        Assert.Equal((true, false, false), (first.m_Training.Visible, first.m_Info.Visible, panel.m_panelTrainConfirm.Visible));
        Assert.Same(first, task.GetUIByFunc("IdxItem", ""));
        int price = 20_000 - Held(EMResourcesType.Foodstuff);
        first.m_Add.Press();
        Until(() => camp.m_RestTrainCount == 2);
        Hold(first.m_Add, until: 4);
        // The last one isn't taken back without a question.
        Hold(first.m_Minus, until: 1);
        Assert.False(Shows(ComDef.PopUpPanel));
        Hold(first.m_Add, until: 5);
        Assert.Equal(20_000 - 5 * price, Held(EMResourcesType.Foodstuff));

        App.Step(1);
        Assert.Contains("]5[", first.m_Num.Text);
        Assert.Equal($"{Held(EMResourcesType.Foodstuff) / price}", first.m_CanAdd.Text);
        first.m_ItemSpeedUp.Press();
        Assert.Equal("Soldier Training", Panel<UI_Canvas_ItemSpeedUp>(ComDef.SpeedUpUITask).m_txtTitle.Text);
        UIManager.Instance.CloseUI(ComDef.SpeedUpUITask);

        // Who can't pay for another one hears where to get what is missing.
        SetFood(0);
        App.Step(1);
        first.m_Add.Press();
        panel.m_btnLackResourcesClose.Press();
        Assert.False(panel.m_panelLackResources.Visible);
        first.m_Add.Press();
        Assert.True(panel.m_panelLackResources.Visible);
        panel.m_btnLackResourcesConfirm.Press();
        Assert.Equal((false, "Food"),
            (panel.m_panelLackResources.Visible, Panel<UI_AccessPanel>(ComDef.GetItemUITask).m_ItemName.Text));
        UIManager.Instance.CloseUI(ComDef.GetItemUITask);

        camp.MinusTrainTime(camp.m_TrainRestTime);
        App.Step();
        Assert.Equal((true, true, "5"), (first.m_Finish.Visible, panel.m_CollectBG.Visible, panel.m_txtCollectCount.Text[^1..]));
        Assert.True(((UI_TrainingItem)panel.m_TrainingItemContent.Item(1)!).m_Mask.Visible);
        first.m_Finish.Press();
        Until(() => !camp.HasSomethingToCollect);

        void Hold(Button button, int until)
        {
            (float x, float y) = button.LocalToGlobal(20, 20);
            App.App.Input.Touch(0, new(x, y), down: true);
            Until(() => camp.m_RestTrainCount == until);
            App.App.Input.Touch(0, new(x, y), down: false);
            App.Step();
        }
    }

    [Fact]
    public void A_song_is_rewarded_once_and_only_when_heard_to_its_end()
    {
        AdvBuildingData stage = City.m_AdvBuildingData!;
        int[] purse = [];
        Sing();
        Panel<UI_Canvas_AdvBuilding>(ComDef.AdvBuildingUITask).m_btnClose.Press();
        App.Step(6);
        Assert.Equal(EMAdvColdDownState.CanWatch, stage.m_ColdDownState);

        Sing();
        App.Step(6);
        Assert.False(Shows(ComDef.AdvBuildingUITask));
        Until(() => stage.m_ColdDownState == EMAdvColdDownState.InColdDown);
        // What he sees is what he gets.
        int gift = Purse().Zip(purse, (now, before) => now - before).Single(gained => gained != 0);
        Assert.Contains($"{gift}", Panel<UI_ObtainingItems>(ComDef.ObtainingItems).VisibleText());
        Model.OnClickBuildingFunctionBtn(EMFunctionBtnType.InAdvColdDown, stage);
        App.Step(0.5);
        Assert.StartsWith("Again in 7h 19m", MainScreenGame.Tip);
        string rest = Duration.Full((stage.m_ColdDownTimeEvent!.m_Time + 59) / 60 * 60);
        Model.ShowBuildingInfo(stage);
        List levels = Panel<UI_Canvas_BuildingInfo>(ComDef.BuildingInfoUITask).m_BuildingInfoItemGroup;
        Assert.Equal(((UI_BuildingInfoItem)levels.Item(stage.m_Level - 1)!).m_Value2.Text, rest);
        Assert.DoesNotContain(stage.GetFunctionBtnData(), button => button.m_Type == EMFunctionBtnType.WatchAdv);

        void Sing()
        {
            Model.OnClickBuildingFunctionBtn(EMFunctionBtnType.WatchAdv, stage);
            UI_Canvas_AdvBuilding panel = Panel<UI_Canvas_AdvBuilding>(ComDef.AdvBuildingUITask);
            Assert.Equal(["Coins", "Food", "Ore", "Diamonds"],
                panel.m_propItemContent.Children.Cast<UI_PanelPropItem>().Select(gift => gift.m_Name.Text));
            purse = Purse();
            panel.m_btnWatchAdv.Press();
            panel.m_btnWatchAdv.Press();
            Assert.True(panel.m_Anim.Visible);
        }

        static int[] Purse() => [.. Enum.GetValues<EMResourcesType>().Select(Held)];
    }

    [Fact]
    public void The_academy_leads_from_a_locked_technology_to_what_it_needs_and_lights_the_branch()
    {
        Model.OnClickBuildingFunctionBtn(EMFunctionBtnType.Research, City.m_ResearchInstituteData!);
        var panel = Panel<UI_Canvas_ResearchInstitute>(ComDef.ResearchUITask);
        var task = (UITaskBase)UIManager.Instance.GetTaskBaseByName(ComDef.ResearchUITask)!;
        ResearchData blades = City.GetResearchConfigByID(101)!;
        Assert.Equal(["ready", "ready", "waiting", "locked"], new[] { 1, 2, 3, 4 }.Select(Page));
        ((UI_ResearchItem)task.GetUIByFunc("MilitaryItem", "3")!).Press();
        UI_UIPanelTechResearchPopup popup = panel.m_panelTechResearchPopup;
        Assert.Equal((true, false), (popup.Visible, popup.m_StartResearch.Enabled));

        ((UI_UpgradeRequirementItem)popup.m_Content.Item(0)!).m_JumpTo.Press();
        Assert.Equal(("Sharp Blades", true), (popup.m_Name.Text, popup.m_StartResearch.Enabled));
        var light = (Image)panel.m_panelChooseTech.FindDeep("Line1_3")!;
        Assert.Equal(0, light.Fill);
        popup.m_Info.Press();
        var third = (UI_TechInfoItem)panel.m_panelTechInfoPopup.m_Content.Item(2)!;
        Assert.Equal(("Lv.3", "3%"), (third.m_Level.Text, third.m_Increase.Text));
        panel.m_panelTechInfoPopup.m_Close.Press();
        Assert.False(panel.m_panelTechInfoPopup.Visible);
        popup.m_ResearchInstantly.Press();
        Panel<UI_PopUpWithSkip>(ComDef.PopUpPanelWithSkipUITask).m_Btn_ok.Press();
        Until(() => blades.m_Level == 3);
        Assert.Equal([new("Sharp Blades", "Lv.2", "Lv.3"), new(Localize(Texts.Effect), "2%", "3%")],
            BuildingLvUpPopupItem.GetChanges(blades));
        Assert.Equal((true, "3/10", "3%", "4%"),
            (popup.Visible, popup.m_Level.Text, popup.m_EffectValue.Text, popup.m_EffectValueNextLv.Text));
        App.Step(1);
        Assert.Equal(1, light.Fill);

        popup.m_StartResearch.Press();
        Until(() => City.m_ResearchInstituteData!.IsWorking);
        Assert.False(popup.Visible);
        Assert.Equal("researching", Page(1));
        Assert.Null(task.GetUIByFunc("MilitaryItem", "none"));

        // The next one has to wait for it.
        ((UI_ResearchItem)task.GetUIByFunc("MilitaryItem", "2")!).Press();
        App.Step();
        var busy = (UI_UpgradeRequirementItem)popup.m_Content.Item(0)!;
        Assert.Equal(("Sharp Blades", Duration.Full(City.m_ResearchInstituteData!.CurrentJob!.SecondsLeft), false),
            (busy.m_Name.Text, busy.m_Requirement.Text, popup.m_StartResearch.Enabled));
        // What it takes can be got.
        SetFood(0);
        App.Step();
        popup.m_Content.Children.Cast<UI_UpgradeRequirementItem>().Single(
            need => need.VisibleText().Contains("Food")).m_JumpTo.Press();
        Assert.Equal("Food", Panel<UI_AccessPanel>(ComDef.GetItemUITask).m_ItemName.Text);
        UIManager.Instance.CloseUI(ComDef.GetItemUITask);
        popup.m_Close.Press();

        ((UI_ResearchItem)task.GetUIByFunc("MilitaryItem", "1")!).Press();
        App.Step(1);
        Assert.Equal((true, Duration.Full(City.m_ResearchInstituteData!.CurrentJob!.SecondsLeft)),
            (panel.m_panelTechResearchingPopup.Visible, panel.m_panelTechResearchingPopup.m_Time.Text));
        PlayerContext.Instance.AllItems.Clear();
        panel.m_panelTechResearchingPopup.m_FinishByItem.Press();
        var items = Panel<UI_Canvas_ItemSpeedUp>(ComDef.SpeedUpUITask);
        Assert.Equal("Research", items.m_txtTitle.Text);
        // Where there are none, diamonds can do it.
        items.m_btnInstantUse.Press();
        App.Step(1);
        Assert.Contains($"]{items.m_txtCoinCost.Text}[", BootedGame.Message);
        BootedGame.MessageBox.m_Btn_ok.Press();
        Assert.True(Shows(ComDef.PopUpPanelWithSkipUITask));
        UIManager.Instance.CloseUI(ComDef.PopUpPanelWithSkipUITask);
        UIManager.Instance.CloseUI(ComDef.SpeedUpUITask);
        (string price, int diamonds) = (panel.m_panelTechResearchingPopup.m_Cost.Text, Held(EMResourcesType.Diamond));
        panel.m_panelTechResearchingPopup.m_FinishByCoin.Press();
        Panel<UI_PopUpWithSkip>(ComDef.PopUpPanelWithSkipUITask).m_Btn_ok.Press();
        Until(() => blades.m_Level == 4);
        Assert.Equal(price, $"{diamonds - Held(EMResourcesType.Diamond)}");

        blades.m_Level = 10;
        ((UI_ResearchItem)task.GetUIByFunc("MilitaryItem", "1")!).Press();
        Assert.Equal((true, "10%"), (panel.m_panelTechFullLvPopup.Visible, panel.m_panelTechFullLvPopup.m_EffectValue.Text));
        panel.m_panelTechFullLvPopup.m_Close.Press();
        Assert.Equal("full", Page(1));

        // Each tree holds its own technologies.
        foreach ((EMResearchType type, string tree) in new[]
            { (EMResearchType.Military, "MilitaryItem"), (EMResearchType.Development, "DevelopItem") })
            foreach (ResearchData technology in City.GetResearchDataListByType(type))
                Assert.Equal(technology.m_Icon, (task.GetUIByFunc(tree, $"{technology.m_Node}") as UI_ResearchItem)?.m_Icon.Icon);

        string Page(int place) => ((UI_ResearchItem)task.GetUIByFunc("MilitaryItem", $"{place}")!).m_state.SelectedPage;
    }

    [Fact]
    public void Jumps_lead_to_a_plot_to_an_upgrade_and_to_what_a_building_does_unless_it_grows()
    {
        VelkUtil.Goto($"22;{(int)EMBuildingType.Mine}");
        var choice = Panel<UI_Canvas_ResourcesBuilding>(ComDef.CreateBuildingUITask);
        Assert.Equal(("chosen", true), (choice.m_state.SelectedPage, choice.m_btnMineBuild.Selected));
        VelkUtil.Goto($"21;{(int)EMBuildingType.Warehouse}");
        Assert.Equal("Lv.5", Panel<UI_Canvas_Upgrade>(ComDef.UpgradeBuildingUITask).m_txtNextLv.Text);
        UIManager.Instance.CloseAllAboveMainScreen();
        // Any building will do.
        VelkUtil.Goto("21;0");
        Assert.Equal(City.GetSuggestUpgradeBuilding()!.m_BuildingName,
            Panel<UI_Canvas_Upgrade>(ComDef.UpgradeBuildingUITask).m_txtTitleName.Text);
        UIManager.Instance.CloseAllAboveMainScreen();

        VelkUtil.Goto($"20;{(int)EMBuildingType.HeroTrainingCamp}");
        Panel<UI_Canvas_Training>(ComDef.TrainingUITask).m_btnTrainingBack.Press();
        City.m_HeroCampData!.StartUpgrade(2000, 1900);
        VelkUtil.Goto($"20;{(int)EMBuildingType.HeroTrainingCamp}");
        Assert.False(Shows(ComDef.TrainingUITask));
        Assert.Same(City.m_HeroCampData, View.Selected?.m_Data);

        foreach ((int jump, BuildingData locked) in new (int, BuildingData)[]
            { (20, City.m_ArenaData!), (21, City.m_MarketData!) })
        {
            locked.SetLockState(EMBuildingLockState.Locked);
            VelkUtil.Goto($"{jump};{(int)locked.m_BuildingType}");
            App.Step(1);
            Assert.Equal($"{locked.m_BuildingName} opens at castle level {locked.m_UnlockLevel}.", MainScreenGame.Tip);
            Assert.True(UIManager.Instance.IsShowMainUI(true));
        }
    }

    [Theory]
    [InlineData(20, EMBuildingType.Warehouse)]
    [InlineData(20, EMBuildingType.SoldierTrainingCamp)]
    [InlineData(21, EMBuildingType.SoldierTrainingCamp)]
    public void A_way_to_a_building_that_only_shows_itself_leaves_no_page_over_it(int jump, EMBuildingType type)
    {
        City.m_SoldierCampData!.StartUpgrade(2000, 1900);
        UIManager.Instance.Open(ComDef.BackPackUI, push: true);
        UIManager.Instance.Open(ComDef.FunctionalMissionsUI, push: true);
        App.Step(1);
        VelkUtil.Goto($"{jump};{(int)type}", ComDef.FunctionalMissionsUI);
        App.Step(1);
        Assert.True(UIManager.Instance.IsShowMainUI(true));
        Assert.Equal(type, View.Selected?.m_Data.m_BuildingType);
    }

    [Fact]
    public void A_locked_button_leads_to_what_is_missing()
    {
        SetFood(0);
        Model.OnClickOpenUpgrade(City.m_WarehouseData!);
        var panel = Panel<UI_Canvas_Upgrade>(ComDef.UpgradeBuildingUITask);
        App.Step(1);
        _game.Tap(panel.m_btnStartUpgrade);
        Assert.Equal(("Food", true),
            (Panel<UI_AccessPanel>(ComDef.GetItemUITask).m_ItemName.Text, Shows(ComDef.UpgradeBuildingUITask)));
        UIManager.Instance.CloseUI(ComDef.GetItemUITask);

        City.m_WarehouseData!.m_Level = City.m_MainCastleData!.m_Level;
        SetFood(20_000);
        App.Step();
        _game.Tap(panel.m_btnStartUpgrade);
        App.Step(1);
        Assert.Same(City.m_MainCastleData, View.Selected?.m_Data);
        Assert.Contains("Castle", MainScreenGame.Tip);

        // What is torn down goes on, even where its end is free.
        BuildingData leaving = City.m_SoldierCampData!;
        leaving.StartRemove(30, 20);
        City.m_QueueDataMgr.AddToQueue(leaving);
        Model.OnClickOpenUpgrade(City.m_WarehouseData);
        App.Step(1);
        _game.Tap(panel.m_btnStartUpgrade);
        App.Step(1);
        Assert.Same(leaving, View.Selected?.m_Data);
        Assert.Equal((true, "All builders are busy."), (leaving.Job != null, MainScreenGame.Tip));
    }

    private static BuildCameraController Camera => BuildCameraController.Instance!;

    private static int Held(EMResourcesType type) => PlayerContext.Instance.GetCurrencyNumById((int)type);

    private static bool Shows(string screen) => UIManager.Instance.IsUIShow(screen);

    private T Panel<T>(string screen) where T : Component
    {
        Until(() => UIManager.Instance.GetTaskBaseByName(screen) is { mWindow: not null, IsShow: true });
        return Panels.Panel<T>(screen);
    }

    private static int Missing(UI_Canvas_Upgrade panel) =>
        panel.m_RequirementItemGroup.Children.Count(row => ((UI_UpgradeRequirementItem)row).m_No.Visible);

    /// <summary>Changes what both sides know the player to have.</summary>
    private void SetFood(int amount)
    {
        const CURRENCY_TYPE food = CURRENCY_TYPE.CURRENCY_TYPE_FOOD;
        _game.Online.Server.Edit(game =>
        {
            game.Pay(food, game.Amount(food));
            game.Give(food, amount);
        });
        PlayerContext.Instance.UpdateCurrencyManager4Server(
            new CurrencyManager { currency = { new Currency { type = food, num = amount } } });
    }

    private void Until(Func<bool> condition) => _game.Online.WaitUntil(condition);
}
