/*
 * Compares the price and time on a screen with what is deducted and with the length of the job
 * that starts. CheckPriceAndDuration covers an ordinary start, CheckInstantPrice a purchase for
 * diamonds and CheckFinishPrice the ending of a running job; they read the text first, press the
 * button, wait for the city or the balance to change and compare. The later tests deal with
 * timing: they hold back or drop server replies while further requests are made, then check the
 * level, the job or the confirmation box.
 */
using Common;
using Server;
using UIPrefab;
using VelkGame.UI;
using static VelkGame.EMBuildingType;

namespace VelkGame.Tests;

/// <summary>Compares the prices and durations on the city's screens with what the player pays and waits for.</summary>
[Collection("Game")]
public sealed class CityPriceTests : CityScreens
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Construction_costs_what_the_screen_shows(bool instantly)
    {
        Model.OnClickAreaItem(View.GetAreaItemByAddress(FirstPlot)!);
        var screen = Panel<UI_Canvas_ResourcesBuilding>(ComDef.CreateBuildingUITask);
        screen.m_btnMineBuild.Press();
        if (instantly)
            CheckInstantPrice(screen.m_RequirementItemGroup, screen.m_btnInstantlyBuild);
        else
            CheckPriceAndDuration(screen.m_RequirementItemGroup, screen.m_btnNormalBuild, Mine);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Upgrade_costs_what_the_screen_shows(bool instantly)
    {
        Model.OnClickOpenUpgrade(City.m_WarehouseData!);
        var screen = Panel<UI_Canvas_Upgrade>(ComDef.UpgradeBuildingUITask);
        Assert.Equal("Free when 5m or less is left", screen.m_txtFreeTime.Text);
        if (instantly)
        {
            CheckInstantPrice(screen.m_RequirementItemGroup, screen.m_btnInstantFinish);
            // An instant upgrade finishes the level on the spot, so the level-up screen follows;
            // an ordinary start ends with a running job instead.
            WaitUntil(() => IsOpen(ComDef.BuildingLvUpPop));
        }
        else
        {
            CheckPriceAndDuration(screen.m_RequirementItemGroup, screen.m_btnStartUpgrade, Warehouse);
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Research_costs_what_the_screen_shows(bool instantly)
    {
        Model.OnClickResearchItem(City.GetResearchConfigByID(SharpBlades)!);
        UI_UIPanelTechResearchPopup popUp =
            Panel<UI_Canvas_ResearchInstitute>(ComDef.ResearchUITask).m_panelTechResearchPopup;
        if (instantly)
        {
            CheckInstantPrice(popUp.m_Content, popUp.m_ResearchInstantly);
            WaitUntil(() => IsOpen(ComDef.BuildingLvUpPop));
        }
        else
        {
            CheckPriceAndDuration(popUp.m_Content, popUp.m_StartResearch, ResearchInstitute);
        }
    }

    [Fact]
    public void Training_costs_what_the_screen_shows_and_canceling_refunds_it()
    {
        UI_Canvas_Training screen = OpenHeroTraining();
        HeroTrainingCampData camp = City.m_HeroCampData!;
        var unit = (UI_TrainingItem)screen.m_TrainingItemContent.Item(0)!;
        unit.m_Train.Press();
        // Read before the confirmation, because the comparison needs the amounts as the player saw
        // them when deciding.
        string cost = ReadTrainingCost(screen);
        int[] balances = Balances;
        Game.App.Step(1);
        screen.m_btnTrainConfirm.Press();
        WaitUntil(() => camp.IsWorking);
        Assert.Equal(cost, DescribeSpending(balances));
        Assert.Equal($"Time: {Duration.Full(camp.CurrentJob!.Total)}", RemoveTags(screen.m_txtTime.Text));

        unit.m_Minus.Press();
        Confirm("This is the last order. Stop it?");
        WaitUntil(() => !camp.IsWorking);
        // Equal balances mean a full refund: the description lists just currencies that differ
        // from the snapshot.
        Assert.Equal("", DescribeSpending(balances));
    }

    [Fact]
    public void Training_without_enough_people_shows_where_to_get_them()
    {
        SetAmount(CURRENCY_TYPE.CURRENCY_TYPE_POPULACE, 0);
        UI_Canvas_Training screen = OpenHeroTraining();
        ((UI_TrainingItem)screen.m_TrainingItemContent.Item(0)!).m_Train.Press();
        Game.App.Step(1);
        Game.Tap(screen.m_btnTrainConfirm);
        Assert.Equal("People", Panel<UI_AccessPanel>(ComDef.GetItemUITask).m_ItemName.Text);
    }

    [Fact]
    public void Finishing_a_job_instantly_costs_the_displayed_price()
    {
        StartAllJobs();
        // CheckFinishPrice advances the shared clock by half of a job's rest, so the shortest job
        // goes first. With 100 and 400 seconds left, 50 pass for the first and 350 remain for the
        // second; the other way round, 200 seconds would end the short job unpaid.
        foreach (BuildingData building in WorkingBuildings.OrderBy(building => building.CurrentJob!.SecondsLeft))
            CheckFinishPrice(building);
    }

    [Fact]
    public void Finishing_a_removal_instantly_costs_the_displayed_price()
    {
        // Level 8 gives the removal a price. At level 1 it takes 10 seconds and costs nothing,
        // which CheckFinishPrice would reject.
        BuildingData farm = AddBuilding(Farmland, level: 8);
        Model.OnClickRemoveBuilding(farm);
        Game.App.Step(1);
        BootedGame.MessageBox.m_Btn_ok.Press();
        WaitUntil(() => farm.CurrentJob != null);
        CheckFinishPrice(farm);
    }

    [Fact]
    public void Price_confirmation_closes_when_the_job_ends()
    {
        BuildingData farm = AddBuilding(Farmland, level: 3);
        farm.StartUpgrade(total: 6000, rest: 5000);
        Model.OnClickSpeedupByCoin(EMPropSpeedupType.Upgrading, farm);
        Panel<UI_PopUpWithSkip>(ComDef.PopUpPanelWithSkipUITask);

        // Starting a new upgrade replaces the one whose price is shown.
        farm.StartUpgrade(total: 6000, rest: 5000);
        Game.App.Step(1);
        Assert.False(IsOpen(ComDef.PopUpPanelWithSkipUITask));
    }

    [Fact]
    public void Price_confirmation_closes_when_an_earlier_request_has_finished_the_level()
    {
        // Replies are held back inside this block, so the client still sees the old level when it
        // asks for the second upgrade, and the confirmation opens again. Once the first reply
        // arrives, the price on display belongs to a level already bought.
        using (new ServerSilence(Game.Online.Server))
        {
            Model.OnClickInstantUpgrade(City.m_WarehouseData!);
            Panel<UI_PopUpWithSkip>(ComDef.PopUpPanelWithSkipUITask).m_Btn_ok.Press();
            Model.OnClickInstantUpgrade(City.m_WarehouseData!);
            Game.App.Step(1);
            Assert.True(IsOpen(ComDef.PopUpPanelWithSkipUITask));
        }
        Game.Online.WaitForReplies();
        Game.App.Step(1);
        Assert.False(IsOpen(ComDef.PopUpPanelWithSkipUITask));
    }

    [Fact]
    public void Upgrade_does_not_start_before_an_instant_upgrade_is_confirmed()
    {
        BuildingData farm = AddBuilding(Farmland, level: 3);
        // Skips the price confirmation, so the purchase goes out right away.
        City.CityPopupPanelNeedSkip = true;
        using (new ServerSilence(Game.Online.Server))
        {
            Model.OnClickInstantUpgrade(farm);
            Model.OnClickUpgradeBuilding(farm);
            Game.App.Step(1);
        }
        Game.Online.WaitForReplies();
        // One level up from 3 and no job: the ordinary request made meanwhile must not start level
        // 5.
        Assert.Equal((4, null), (farm.m_Level, farm.Job));
    }

    [Fact]
    public void Instant_upgrade_is_repeated_if_the_server_has_skipped_it()
    {
        BuildingData farm = AddBuilding(Farmland, level: 3);
        City.CityPopupPanelNeedSkip = true;
        // The purchase stays without its reply, so the client has to settle it before the next
        // request counts. That is why the result is level 4 without a job, rather than an upgrade
        // in progress.
        Game.Online.Server.OmitNextReply<SetPlayerBuildingUpdateReply>();
        Model.OnClickInstantUpgrade(farm);
        Game.Online.WaitForReplies();

        Model.OnClickUpgradeBuilding(farm);
        Game.Online.WaitForReplies();
        Assert.Equal((4, null), (farm.m_Level, farm.Job));
    }

    [Fact]
    public void Next_level_is_not_sold_if_the_current_one_finishes_before_its_start_is_confirmed()
    {
        BuildingData farm = AddBuilding(Farmland, level: 3);
        City.CityPopupPanelNeedSkip = true;
        // The expected final balance: the level is paid with time, not with diamonds.
        int diamonds = PlayerContext.UserBase.Diamond;
        using (new ServerSilence(Game.Online.Server))
        {
            Model.OnClickUpgradeBuilding(farm);
            Game.App.Step();
            // The client can't report the start, because replies are held back, so the test polls
            // the server's save. Without this wait the clock could advance before the job exists,
            // and the job would then end an hour later.
            Assert.True(SpinWait.SpinUntil(HasJobOnServer, TimeSpan.FromSeconds(30)));
            // The computer sleeps until the job is done.
            Game.Online.Server.Clock.Advance(TimeSpan.FromHours(1));
            // The client still believes that the upgrade is pending, while on the server its time
            // is over. Selling an instant upgrade now would buy level 5.
            Model.OnClickInstantUpgrade(farm);
            Game.App.Step();
        }
        Game.Online.WaitForReplies();
        Game.App.Step(3);
        Assert.Equal((4, diamonds), (farm.m_Level, PlayerContext.UserBase.Diamond));

        bool HasJobOnServer()
        {
            bool hasJob = false;
            Game.Online.Server.Edit(server =>
                hasJob = server.Save.City.Buildings.Single(saved => saved.id == farm.m_InstanceID).endTime > 0);
            return hasJob;
        }
    }

    private UI_Canvas_Training OpenHeroTraining()
    {
        Model.OnClickBuildingFunctionBtn(EMFunctionBtnType.HeroCampTrain, City.m_HeroCampData!);
        return Panel<UI_Canvas_Training>(ComDef.TrainingUITask);
    }

    /// <summary>Returns the cost of a unit, such as "Food 600, Ore 300, ".</summary>
    private static string ReadTrainingCost(UI_Canvas_Training screen)
    {
        IEnumerable<UI_TrainResNeedItem> costs = screen.m_TrainConfirmResourcesGroup.Children.Cast<UI_TrainResNeedItem>();
        return string.Concat(costs.Select(cost =>
        {
            // The text has the form held/required, so the part after the slash is the cost:
            // "60000/600" gives "600".
            string required = RemoveTags(cost.m_Text.Text).Split('/')[1];
            return $"{GetCurrencyName(cost.m_Icon.Icon)} {required}, ";
        }));

        static string GetCurrencyName(string icon)
        {
            CURRENCY_TYPE currency =
                Currencies.Single(currency => ConfigDataMgr.Instance.GetItemIconByID((int)currency) == icon);
            return ConfigDataMgr.Instance.GetItemNameByID((int)currency)!;
        }
    }

    /// <summary>Starts a job, and checks its price and duration.</summary>
    private void CheckPriceAndDuration(List requirements, UI_StartButton start, EMBuildingType building)
    {
        Game.App.Step(1);
        string price = ReadResources(requirements);
        string duration = start.m_Time.Text;
        int[] balances = Balances;
        start.Press();
        // For a construction the building doesn't exist until the order is accepted, hence the
        // null check.
        WaitUntil(() => City.GetBuildingByType(building)?.CurrentJob != null);
        Assert.Equal(price, DescribeSpending(balances));
        // Total is the full length of the job; the seconds left have already begun to fall.
        Assert.Equal(duration, Duration.Full(City.GetBuildingByType(building)!.CurrentJob!.Total));
    }

    /// <summary>Builds, upgrades or researches something instantly, and checks its price.</summary>
    private void CheckInstantPrice(List requirements, UI_InstantButton finish)
    {
        City.CityPopupPanelNeedSkip = true;
        Game.App.Step(1);
        string price = ReadResources(requirements);
        // The resources in the list are paid as well; diamonds come on top unless the button says
        // Free.
        if (finish.m_Cost.Text != "Free") price += $"Diamonds {finish.m_Cost.Text}, ";
        int[] balances = Balances;
        finish.Press();
        WaitUntil(() => DescribeSpending(balances) != "");
        Assert.Equal(price, DescribeSpending(balances));

        // The screen may already offer the next level. The second click of a double click must not buy that, too.
        if (finish.VisibleInTree)
        {
            finish.Press();
            Game.App.Step(1);
            Assert.Equal(price, DescribeSpending(balances));
        }
    }

    /// <summary>Returns the resources in a list of requirements, such as "Food 600, Ore 300, ".</summary>
    private static string ReadResources(List requirements) => string.Concat(
        from row in requirements.Children.Cast<UI_UpgradeRequirementItem>()
        where row.m_Requirement.Text.Contains('/')
        select $"{row.m_Name.Text} {row.m_Requirement.Text.Split('/')[1]}, ");

    /// <summary>Finishes a job for diamonds after half of its time has passed, and checks the countdown and the price.</summary>
    private void CheckFinishPrice(BuildingData building)
    {
        TimedJob job = building.CurrentJob!;
        int fullPrice = job.Price;
        AdvanceTime(job.SecondsLeft / 2);
        Select(building);
        // Whole minutes in two digits: 754 seconds give 12 and the text "12:". The seconds are
        // left out because they run on.
        Assert.StartsWith($"{job.SecondsLeft / 60:00}:", ((Text)GetBubble(building, "BuildTime").FindDeep("Time")!).Text);

        UI_FunctionButton finish = RingButtons.Single(button => button.m_Name.Text == "Finish Now");
        string price = finish.m_Amount.Text;
        // Half the time is gone, so the price may be at most 60% of the full one. The integer
        // division rounds down: 24 × 6 / 10 = 14.
        Assert.InRange(int.Parse(price), 1, fullPrice * 6 / 10);
        int[] balances = Balances;
        finish.Press();
        ConfirmPrice(price);
        WaitUntil(() => building.CurrentJob == null);
        Assert.Equal($"Diamonds {price}, ", DescribeSpending(balances));
    }
}
