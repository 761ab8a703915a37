/*
 * Checks the rules of the player's city, such as construction, upgrades, training, research, trade
 * and resource collection, against an in-process server game. A test arranges its state with
 * direct edits of the game, sends the same messages a client would send, and compares the replies
 * and the resulting state with expected values. The helpers at the end of the class wrap each
 * request and unwrap its reply. Time passes by moving the player's clock, so amounts are set and
 * old values read before the clock moves or the request goes out. xUnit creates a new instance for
 * each test case, so no state carries over between them.
 */
using Client;
using Common;
using Server;
using VelkGame.LocalServer;
using static Common.RESULT;

namespace VelkGame.Tests;

public sealed class CityRulesTests : IDisposable
{
    /// <summary>
    /// These are constants because attribute arguments such as those of InlineData must be known at
    /// compile time.
    /// </summary>
    private const CURRENCY_TYPE Food = CURRENCY_TYPE.CURRENCY_TYPE_FOOD, Ore = CURRENCY_TYPE.CURRENCY_TYPE_ORE,
        People = CURRENCY_TYPE.CURRENCY_TYPE_POPULACE, Diamonds = CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND;
    /// <summary>
    /// These are building types, which the server calls buildingId. They differ from the instance
    /// ID in Building.id, so a helper with a type parameter takes one of these, and a helper with
    /// an id parameter takes the ID of a building that already exists.
    /// </summary>
    private const int Castle = 1, Market = 3, Stage = 4, HeroCamp = 7, SoldierCamp = 8, Academy = 9, Farm = 11, Mine = 13,
        House = 14;
    /// <summary>
    /// Plot numbers go into baseId. In a new city the first two accept a resource building, while
    /// the third is refused with BUILDING_FAIL_BASE.
    /// </summary>
    private const int FirstPlot = 101, SecondPlot = 102, LockedPlot = 103;
    /// <summary>
    /// Values of payType. Paying with items also needs an itemList in the request, paying with
    /// diamonds doesn't.
    /// </summary>
    private const int PayWithDiamonds = 1, PayWithItems = 2;
    /// <summary>
    /// A new city can train this soldier and research either of these technologies without any
    /// preparation. Tests that expect a refusal for a low level use other IDs.
    /// </summary>
    private const int Soldier = 104001101, Technology = 101, OtherTechnology = 102;

    /// <summary>Time that it takes to train <see cref="Soldier"/>, in seconds.</summary>
    private const int SoldierTime = 900;

    private readonly ServerGame _player = new();

    /// <summary>
    /// Food and ore cover the jobs of a new city, so a test that wants a shortage or a higher price
    /// sets its own amounts. The 30 residents are a small stock, and some training tests raise it
    /// to 100.
    /// </summary>
    public CityRulesTests() => SetAmounts((Food, 1_000_000), (Ore, 1_000_000), (Diamonds, 1000), (People, 30));

    public void Dispose() => _player.Dispose();

    /// <summary>
    /// The third case passes the number of the castle as a plot, which isn't one for farms. The
    /// market fails because of its type, even though the plot is free. The house fails because of
    /// the starting castle level; other tests raise the castle to 5 before they build one.
    /// </summary>
    [Theory]
    [InlineData(Farm, FirstPlot, RESULT_SUCCESS)]
    [InlineData(Farm, LockedPlot, BUILDING_FAIL_BASE)]
    [InlineData(Farm, Castle, BUILDING_FAIL_BASE)]
    [InlineData(Market, FirstPlot, BUILDING_FAIL_TYPE)]
    [InlineData(House, FirstPlot, BUILDING_FAIL_TOP)]
    public void Constructing_a_building_requires_a_free_plot_and_a_high_enough_castle_level(int type, int plot, RESULT result) =>
        Assert.Equal(result, Build(type, plot).result);

    [Fact]
    public void Builder_can_only_work_on_one_building_at_a_time()
    {
        int food = GetAmount(Food);
        Building farm = Build(Farm, FirstPlot).buildingInfo!;
        // A building exists from the moment its construction starts, at level 0, and reaches level
        // 1 when the job ends.
        Assert.Equal((BUILDING_STATUS.BUILDING_STATUS_CREATE, 0), (farm.status, farm.level));
        Assert.True(GetAmount(Food) < food);
        // Here the plot is taken and the builder is busy as well. The result shows that the plot
        // is reported first; the free second plot in the next request brings out the busy builder.
        Assert.Equal(BUILDING_FAIL_BASE, Build(Farm, FirstPlot).result);
        Assert.Equal(BUILDING_FAIL_QUEUE, Build(Mine, SecondPlot).result);

        // An hour is longer than the construction takes. The next request for the buildings then
        // shows the job as finished and the builder is free again.
        _player.Clock.Advance(TimeSpan.FromHours(1));
        farm = Assert.Single(GetBuildings(), building => building.buildingId == Farm);
        Assert.Equal((BUILDING_STATUS.BUILDING_STATUS_NONE, 1), (farm.status, farm.level));
        Assert.Equal(1, GetMissionCount(MissionKind.BuildingsGrown));
        Assert.Equal(RESULT_SUCCESS, Build(Mine, SecondPlot).result);
    }

    [Fact]
    public void Canceled_upgrade_refunds_half_of_its_cost()
    {
        int castle = FindBuilding(Castle).id;
        int food = GetAmount(Food);
        SetPlayerBuildingUpdateReply upgrade = Upgrade(castle);
        Assert.Equal((RESULT_SUCCESS, 2), (upgrade.result, upgrade.Level));
        // The price is measured from the player's stock instead of being read from the
        // configuration, so the food must be read before the upgrade starts.
        int price = food - GetAmount(Food);
        Assert.Equal(BUILDING_FAIL_STATUS, Upgrade(castle).result);

        CancelBuildingUpdateReply canceled =
            Send(new() { cancelBuildingUpdate = new() { instanceId = castle } }).cancelBuildingUpdateReply!;
        Assert.Equal(RESULT_SUCCESS, canceled.result);
        // Integer division rounds the refund down: a price of 101 gives back 50, and the player
        // ends up 51 short of the starting amount.
        int refund = price / 2;
        Assert.Equal(food - price + refund, GetAmount(Food));
    }

    [Fact]
    public void Building_upgrade_fails_if_one_of_its_resources_is_missing()
    {
        // Only the ore is missing. The food must stay untouched, which shows that a refused
        // upgrade doesn't take a part of its price.
        SetAmounts((Ore, 0));
        int food = GetAmount(Food);
        Assert.Equal(BUILDING_FAIL_RESOURCE, Upgrade(FindBuilding(Castle).id).result);
        Assert.Equal(food, GetAmount(Food));
    }

    [Fact]
    public void Castle_and_other_buildings_limit_each_others_levels()
    {
        Assert.Equal(BUILDING_FAIL_LEVEL, Upgrade(FindBuilding(SoldierCamp).id).result);

        // Ten times the starting amounts make sure that the level rule refuses the castle, and not
        // a lack of resources.
        SetAmounts((Food, 10_000_000), (Ore, 10_000_000));
        // Raises the castle alone. The other buildings stay at their starting levels and hold it
        // back.
        SetLevel(Castle, 10);
        Assert.Equal(BUILDING_FAIL_LEVEL, Upgrade(FindBuilding(Castle).id).result);
    }

    [Fact]
    public void Speedup_items_shorten_a_building_upgrade()
    {
        const int hourglass = 1211;
        SetLevels(Castle, 9);
        SetPlayerBuildingUpdateReply upgrade = Upgrade(FindBuilding(Castle).id);
        // The player gets exactly one item, so the second attempt at the end of the test has
        // nothing left to pay with.
        _player.Edit(game => game.GiveItem(hourglass, 1));
        Assert.Equal(3600, SpeedUp(upgrade.instanceId, hourglass).UpspeedTime);
        // The end time moves by the 3600 seconds of the item. One second less is accepted because
        // the two times come from separate requests.
        Assert.InRange(upgrade.endTime - FindBuilding(Castle).endTime, 3599, 3600);
        // Missions count the minutes saved with items.
        Assert.Equal(60, GetMissionCount(MissionKind.MinutesSaved));
        Assert.Equal(PAY_FAIL_ITEM, SpeedUp(upgrade.instanceId, hourglass).result);
    }

    [Fact]
    public void Shortened_upgrade_costs_fewer_diamonds_to_finish()
    {
        const int savedSeconds = 3600;
        SetLevels(Castle, 9);
        SetPlayerBuildingUpdateReply upgrade = Upgrade(FindBuilding(Castle).id);
        int totalSeconds = upgrade.endTime - upgrade.startTime;
        _player.Edit(game =>
        {
            // Moves both ends of the job into the past, as if an hour had gone by. The difference
            // between them stays at totalSeconds, so the price can still be worked out from the
            // share of the time that is left.
            Building castle = new City(game).Find(upgrade.instanceId)!;
            castle.startTime -= savedSeconds;
            castle.endTime -= savedSeconds;
        });

        int diamonds = GetAmount(Diamonds);
        int secondsLeft = totalSeconds - savedSeconds;
        // UpspeedTime reports the seconds that were skipped, here all the remaining ones. The
        // range allows up to a minute to be lost between starting the upgrade and finishing it.
        Assert.InRange(FinishWithDiamonds(upgrade.instanceId).UpspeedTime, secondsLeft - 60, secondsLeft);
        Assert.Equal(10, FindBuilding(Castle).level);
        // Uses the configuration of level 10, the level that the upgrade leads to, and not that of
        // level 9, where it starts.
        int price = _player.Get(game => CityRules.GetFinishPrice(
            GetLevelConfig(Castle, 10).PayFinish, secondsLeft, totalSeconds, game.Vip!.CityBuildingFreeTime));
        // A second that passes before the payment can make the job one diamond cheaper than
        // calculated.
        Assert.InRange(diamonds - GetAmount(Diamonds), price - 1, price);
        Assert.Equal(BUILDING_FAIL_STATUS, FinishWithDiamonds(upgrade.instanceId).result);
    }

    [Theory]
    [InlineData(EMPropType.ConstructionSpeedupProp, Castle)]
    [InlineData(EMPropType.HeroTrainSpeedupProp, HeroCamp)]
    [InlineData(EMPropType.SoldierTrainSpeedupProp, SoldierCamp)]
    [InlineData(EMPropType.ResearchSpeedupProp, Academy)]
    [InlineData(EMPropType.CommonSpeedupProp, Castle, HeroCamp, SoldierCamp, Academy)]
    public void Speedup_items_shorten_only_their_own_kind_of_job(EMPropType kind, params int[] shortenedBuildings)
    {
        const int secondsPerItem = 300;
        int[] buildings = [Castle, HeroCamp, SoldierCamp, Academy];
        // Takes the first configured item of the given kind. The test relies on it being worth 300
        // seconds.
        int itemId = new ConfigDataMgr().ItemListConfigs.Value!.Values.First(item => item.Type == (int)kind).ItemID;
        // All four jobs must be running before the first item is used, because the test also
        // checks which jobs an item leaves alone.
        foreach (ClientMessage request in CreateJobRequests()) Send(request);
        _player.Edit(game =>
        {
            // One item for each of the four buildings, so that a missing item can't be the reason
            // why a job isn't shortened.
            game.GiveItem(itemId, buildings.Length);
            // Make the jobs so long that the items don't finish them.
            foreach (Building building in game.Save.City.Buildings)
            {
                // An endTime of 0 means that the building has no job. Adding a day to it would
                // make an idle building look busy.
                if (building.endTime > 0) building.endTime += GameSession.SecondsPerDay;
            }
        });

        foreach (int building in buildings)
        {
            int endTime = FindBuilding(building).endTime;
            UseItem(building);
            int expectedSeconds = shortenedBuildings.Contains(building) ? secondsPerItem : 0;
            // The building type is part of both tuples so that a failed assertion tells which
            // building it was about. An item of the wrong kind must leave the end time exactly as
            // it was.
            Assert.Equal((building, expectedSeconds), (building, endTime - FindBuilding(building).endTime));
        }

        // Each kind of job has its own request: upgrades go through SpeedUp, research needs no
        // instance ID because it doesn't name the academy, and both camps share the request for
        // work.
        void UseItem(int type)
        {
            int id = FindBuilding(type).id;
            var item = new Item { configId = itemId, count = 1 };
            if (type == Castle)
                SpeedUp(id, itemId);
            else if (type == Academy)
                Send(new() { setUpSpeedBuildingAcademy = new() { payType = PayWithItems, itemList = { item } } });
            else
                Send(new() { setUpSpeedBuildingWork = new() { instanceId = id, payType = PayWithItems, itemList = { item } } });
        }
    }

    [Fact]
    public void Research_makes_all_jobs_in_the_city_faster_and_cheaper()
    {
        const int firstCityTechnology = 201, lastCityTechnology = 215;
        // Both measurements train a unit in each camp, so the residents must last for two rounds.
        SetAmounts((People, 100));
        int[] before = MeasureJobs();
        _player.Edit(game =>
        {
            var city = new City(game);
            foreach (Building building in city.Buildings)
            {
                // Frees every building for the second round. The work fields are reset too,
                // because units left in a camp would still be there when the same requests are
                // sent again.
                city.ClearJob(building);
                building.workId = 0;
                building.workCount = 0;
                building.workStatus = WORK_STATUS.WORK_STATUS_NONE;
            }
            for (int id = firstCityTechnology; id <= lastCityTechnology; id++) game.Save.City.Technologies[id] = 3;
        });
        int[] after = MeasureJobs();
        // Pairs each value with its counterpart from before the research: four costs, then four
        // durations. Each must drop by at least 1 but stay above 0.
        Assert.All(before.Zip(after), job => Assert.InRange(job.Second, 1, job.First - 1));

        // Returns the costs of the jobs, followed by their durations.
        int[] MeasureJobs()
        {
            List<int> results = [];
            // The changes come as pairs of currency and amount, and spending is negative, so the
            // sum is negated. Losing 300 food and 200 ore counts as a cost of 500. The requests
            // are created anew in each round.
            foreach (ClientMessage request in CreateJobRequests())
                results.Add(-CityUtil.GetIntInt(_player.SendAndGetChanges(request)).Sum(change => change.m_Value));
            foreach (int type in (int[])[Castle, HeroCamp, SoldierCamp, Academy])
                results.Add(FindBuilding(type).endTime - FindBuilding(type).startTime);
            return [.. results];
        }
    }

    [Fact]
    public void Instant_upgrade_costs_diamonds_in_addition_to_resources()
    {
        SetLevels(Castle, 9);
        int diamonds = GetAmount(Diamonds);
        // The price must be read before the upgrade is sent, while the city is still in the state
        // that the server will base its own price on.
        int price =
            _player.Get(game => CityRules.GetInstantUpgradePrice(GetLevelConfig(Castle, 10), new City(game).Bonuses));
        Send(new() { setPlayerBuildingUpdate = new() { instanceId = FindBuilding(Castle).id, isSkip = 1 } });
        Assert.Equal((10, diamonds - price), (FindBuilding(Castle).level, GetAmount(Diamonds)));
    }

    [Fact]
    public void Building_removal_can_be_finished_with_diamonds()
    {
        // The farm doesn't exist yet, so this only prepares the other buildings. It is built at
        // level 1 afterwards and then raised on its own.
        SetLevels(Castle, 10);
        int farm = Build(Farm, FirstPlot, instantly: true).buildingInfo!.id;
        SetLevel(Farm, 10);
        Remove(farm);
        // Brings the diamonds back to a round number after the instant construction, so that the
        // difference from 1000 below is the price of the removal alone.
        SetAmounts((Diamonds, 1000));
        FinishWithDiamonds(farm);
        Assert.DoesNotContain(farm, GetBuildings().Select(building => building.id));

        CityBuildingLevelUpConfig row = GetLevelConfig(Farm, 10);
        // DismantleTime is passed both as the time left and as the total time, which gives the
        // full price of a removal that has just begun.
        int price = _player.Get(game => CityRules.GetFinishPrice(
            row.PayDismantle, row.DismantleTime, row.DismantleTime, game.Vip!.CityBuildingFreeTime));
        // Allows for one second that may have passed, but the lower limit never falls below 1, so
        // a removal that costs nothing fails the test.
        Assert.InRange(1000 - GetAmount(Diamonds), Math.Max(price - 1, 1), price);
    }

    [Fact]
    public void Building_upgrade_can_be_finished_for_free_one_second_before_it_ends()
    {
        SetLevels(Castle, 9);
        SetPlayerBuildingUpdateReply upgrade = Upgrade(FindBuilding(Castle).id);
        int freeTime = _player.Get(game => game.Vip!.CityBuildingFreeTime);
        // Stops the clock when one second more than the free time is left. With an end time of
        // 10,000 and a free time of 300, the clock is set to 9,699, which leaves 301 seconds.
        _player.Clock.Advance(TimeSpan.FromSeconds(upgrade.endTime - freeTime - 1 - _player.Clock.Now));
        // Without any diamonds, the request can only succeed if the price is 0.
        SetAmounts((Diamonds, 0));
        Assert.Equal(RESULT_SUCCESS, FinishWithDiamonds(upgrade.instanceId).result);
    }

    [Fact]
    public void Farms_keep_their_food_while_the_warehouse_is_full()
    {
        Build(Farm, FirstPlot, instantly: true);
        SetAmounts((Food, 0));
        _player.Clock.Advance(TimeSpan.FromMinutes(10));
        int food = CollectResource(Farm);
        // A farm at level 1 makes one unit of food per second, so ten minutes give 600. The small
        // margin covers seconds that pass while the test runs.
        Assert.InRange(food, 600, 605);
        Assert.Equal(food, GetAmount(Food));
        Assert.Equal(food, _player.Get(game => game.Save.Collected[Food]));

        _player.Clock.Advance(TimeSpan.FromMinutes(10));
        // Fills the warehouse only after the farm has produced for ten minutes. The refused
        // attempt must leave that food in the farm, where the last assertion finds it.
        SetAmounts((Food, 1_000_000));
        Assert.Equal(RESOURCE_FAIL_MAX, Collect(Farm).result);
        SetAmounts((Food, 0));
        Assert.InRange(CollectResource(Farm), 600, 605);
    }

    [Fact]
    public void Boosted_farm_produces_twice_as_much()
    {
        Build(Farm, FirstPlot, instantly: true);
        SetAmounts((Food, 0));
        Assert.Equal(RESULT_SUCCESS, Boost());
        // A second boost is refused while the first one is still active.
        Assert.Equal(BUILDING_POWERING, Boost());
        Building farm = FindBuilding(Farm);
        // The key of the first pair in DoubleEffect is the length of the boost in seconds.
        int boostSeconds = CityUtil.GetFirstIntInt(GetLevelConfig(Farm, 1).DoubleEffect).m_Key;
        Assert.Equal(boostSeconds, farm.endPower - farm.startPower);

        _player.Clock.Advance(TimeSpan.FromMinutes(10));
        // Twice the 600 of an ordinary farm, with twice the margin.
        Assert.InRange(CollectResource(Farm), 1200, 1210);

        RESULT Boost() =>
            Send(new() { setBuildingPower = new() { instanceId = FindBuilding(Farm).id } }).setBuildingPowerReply!.result;
    }

    [Theory]
    [InlineData(Farm, Food)]
    [InlineData(Mine, Ore)]
    [InlineData(House, People)]
    public void Resource_buildings_produce_their_own_resource(int type, CURRENCY_TYPE resource)
    {
        // A house needs a higher castle than the one in a new city, while the farm and the mine
        // would do without this.
        SetLevels(Castle, 5);
        SetAmounts((Food, 100_000), (Ore, 100_000));
        Build(type, FirstPlot, instantly: true);
        // Empties the stocks after the construction has been paid, so that all of the production
        // fits.
        SetAmounts((Food, 0), (Ore, 0), (People, 0));
        _player.Clock.Advance(TimeSpan.FromHours(2));

        string changes = _player.SendAndGetChanges(new() { getPlayerBuildingReward = new() { buildingId = type } });
        // The pattern covers the whole string, so a second changed currency, a loss or an amount
        // of 0 doesn't match.
        Assert.Matches($"^{(int)resource};[1-9][0-9]*$", changes);
    }

    [Fact]
    public void Food_that_does_not_fit_in_the_warehouse_stays_in_the_farm()
    {
        const int farmCapacity = 1900, almostFullWarehouse = 50_500;
        Build(Farm, FirstPlot, instantly: true);
        // Two days are far more than the farm needs to fill up: at one unit per second, 1900 units
        // take about 32 minutes.
        _player.Clock.Advance(TimeSpan.FromDays(2));
        SetAmounts((Food, almostFullWarehouse));
        int room = CollectResource(Farm);
        // The farm must hand over a part of its food, neither nothing nor everything. Otherwise
        // the next step would have no remainder to check.
        Assert.InRange(room, 1, farmCapacity - 1);

        SetAmounts((Food, 0));
        // If 500 units fit, 1400 must still be in the farm. It keeps producing after the first
        // collection, hence the margin of 5.
        int rest = farmCapacity - room;
        Assert.InRange(CollectResource(Farm), rest, rest + 5);

        // Two farms can't store more in the warehouse than one.
        SetLevel(Castle, 5);
        Assert.Equal(RESULT_SUCCESS, Build(Farm, SecondPlot, instantly: true).result);
        _player.Clock.Advance(TimeSpan.FromDays(2));
        SetAmounts((Food, almostFullWarehouse));
        // The request names a building type and can't single out one of the two farms. Together
        // they must deliver exactly what one farm could, because the free space in the warehouse
        // is the limit.
        Assert.Equal(room, CollectResource(Farm));
    }

    [Fact]
    public void Setting_the_clock_back_does_not_cost_any_food()
    {
        Build(Farm, FirstPlot, instantly: true);
        SetAmounts((Food, 5000));
        _player.Clock.Advance(TimeSpan.FromHours(-1));
        // The result doesn't matter here. With the farm's last collection an hour in the future,
        // the elapsed time is negative, and the stock must not shrink because of it.
        Collect(Farm);
        Assert.Equal(5000, GetAmount(Food));
        _player.Clock.Advance(TimeSpan.FromMinutes(10));
        // Production resumes from the earlier time at once. If the farm waited for the clock to
        // catch up, ten minutes would yield nothing.
        Assert.InRange(CollectResource(Farm), 600, 605);
    }

    [Fact]
    public void Trying_to_collect_residents_too_early_does_not_delay_them()
    {
        SetLevels(Castle, 5);
        Assert.Equal(RESULT_SUCCESS, Build(House, FirstPlot, instantly: true).result);
        SetAmounts((People, 0));
        _player.Clock.Advance(TimeSpan.FromMinutes(40));
        // Coming too early is answered with an item whose count is 0, and not with an empty list.
        Assert.Equal(0, CollectResource(House));

        // The client's countdown may be a second ahead.
        float secondsLeft = ComDef.CitizenHouseCollectTime - 2400;
        // Together with the first 2400 seconds, this is one second short of the full waiting time.
        // Had the early attempt restarted the wait, the house would still be empty now.
        _player.Clock.Advance(TimeSpan.FromSeconds(secondsLeft - 1));
        Assert.True(CollectResource(House) > 0);
    }

    [Fact]
    public void Each_house_adds_room_for_more_residents()
    {
        SetLevels(Castle, 5);
        Build(House, FirstPlot, instantly: true);
        SetAmounts((People, 0));
        _player.Clock.Advance(TimeSpan.FromHours(2));
        int residents = CollectResource(House);

        // The city has room for some residents in addition to those in the house.
        SetAmounts((People, CityRules.BasePopulationLimit));
        _player.Clock.Advance(TimeSpan.FromHours(2));
        // The city is already at its base limit, yet the whole load from the house fits, because
        // the house adds its own room. This uses up that room, so the next attempt is refused.
        Assert.Equal(residents, CollectResource(House));
        Assert.Equal(RESOURCE_FAIL_MAX, Collect(House).result);

        SetLevel(Castle, 10);
        Assert.Equal(RESULT_SUCCESS, Build(House, SecondPlot, instantly: true).result);
        _player.Clock.Advance(TimeSpan.FromHours(2));
        // Only the second house has changed the limit since the refusal, so success here means
        // that it made room.
        Assert.Equal(RESULT_SUCCESS, Collect(House).result);
    }

    [Fact]
    public void Every_level_of_Wider_Longhouses_brings_more_people_into_the_city()
    {
        const int widerLonghouses = 210, maxLevel = 10;
        SetLevels(Castle, 5);
        Assert.Equal(RESULT_SUCCESS, Build(House, FirstPlot, instantly: true).result);
        SetLevel(House, 20);
        int previousPeople = 0;
        for (int level = 0; level <= maxLevel; level++)
        {
            // Changes the technology directly in the save, so neither its price nor its research
            // time plays a part.
            _player.Edit(game => game.Save.City.Technologies[widerLonghouses] = level);
            SetAmounts((People, 0));
            _player.Clock.Advance(TimeSpan.FromHours(2));
            int people = CollectResource(House);
            // Each level must beat the one before it, and an equal number fails too. Level 0 is
            // compared with 0, so the house must also work without the technology.
            Assert.True(people > previousPeople, $"Level {level} adds nobody");
            previousPeople = people;
        }
    }

    [Fact]
    public void Training_camp_trains_one_unit_after_another()
    {
        int soldierCount = CountSoldiers();
        // Both units belong to one order, but only one is trained at a time. The first is ready
        // after 900 seconds and the second after 1800.
        Assert.Equal(2, Train(SoldierCamp, Soldier, count: 2).workCount);
        Assert.Equal(WORK_FAIL_EMPTY, Collect(SoldierCamp).result);

        _player.Clock.Advance(TimeSpan.FromSeconds(SoldierTime + 10));
        Assert.Single(Collect(SoldierCamp).itemList);
        Assert.Equal(WORK_FAIL_EMPTY, Collect(SoldierCamp).result);

        _player.Clock.Advance(TimeSpan.FromSeconds(SoldierTime + 10));
        Building camp = FindBuilding(SoldierCamp);
        // workCount includes units that are finished but not yet collected, so the last one still
        // counts as 1.
        Assert.Equal((WORK_STATUS.WORK_STATUS_REWARD, 1), (camp.workStatus, camp.workCount));
        Assert.Single(Collect(SoldierCamp).itemList);
        Assert.Equal(WORK_FAIL_EMPTY, Collect(SoldierCamp).result);
        Assert.Equal(soldierCount + 2, CountSoldiers());

        int CountSoldiers() => _player.Get(game => game.Save.Soldiers.Count);
    }

    [Fact]
    public void Canceling_a_unit_in_training_refunds_its_cost()
    {
        Assert.Equal(1, Train(SoldierCamp, Soldier).workCount);
        Assert.Equal(3, Train(SoldierCamp, Soldier, count: 2).workCount);

        int people = GetAmount(People);
        var request = new CancelBuildingWork { instanceId = FindBuilding(SoldierCamp).id };
        Assert.Equal(RESULT_SUCCESS, Send(new() { cancelBuildingWork = request }).cancelBuildingWorkReply!.result);
        // A soldier costs two residents. Only one of the three units is canceled, so the residents
        // of the other two stay spent.
        Assert.Equal(people + 2, GetAmount(People));
        Assert.Equal(2, FindBuilding(SoldierCamp).workCount);
    }

    /// <summary>
    /// Adding 100 leads to the unit 104001201, which the camp of a new city can't train yet.
    /// </summary>
    [Fact]
    public void Better_units_require_a_higher_training_camp_level() =>
        Assert.Equal(BUILDING_FAIL_LEVEL, Train(SoldierCamp, Soldier + 100).result);

    [Theory]
    [InlineData(HeroCamp, MissionKind.HeroesCalled)]
    [InlineData(SoldierCamp, MissionKind.SoldiersTrained)]
    public void Large_unit_counts_as_three_units_for_missions(int camp, MissionKind kind)
    {
        const int largeUnit = 6;
        SetLevels(camp, 11);
        SetAmounts((People, 100));
        Assert.Equal(RESULT_SUCCESS, Train(camp, largeUnit).result);
        // While the large unit is in training, the camp refuses an order for a different unit.
        // More units of the same kind can be added, as the cancellation test shows.
        Assert.Equal(WORK_FAIL_REWARD, Train(camp, GetPlainUnit(camp)).result);
        _player.Clock.Advance(TimeSpan.FromHours(7));
        Assert.Equal(RESULT_SUCCESS, Collect(camp).result);
        Assert.Equal(3, GetMissionCount(kind));
    }

    [Fact]
    public void Finished_units_can_be_collected_while_the_camp_is_upgraded()
    {
        SetLevels(Castle, 3);
        Train(SoldierCamp, Soldier);
        _player.Clock.Advance(TimeSpan.FromSeconds(SoldierTime + 10));
        // The previous SetLevels call put the camp at 4, above the castle. At level 2 it is below
        // the castle's 3 and may be upgraded.
        SetLevel(SoldierCamp, 2);
        Assert.Equal(RESULT_SUCCESS, Upgrade(FindBuilding(SoldierCamp).id).result);

        Assert.Single(Collect(SoldierCamp).itemList);
        Building camp = FindBuilding(SoldierCamp);
        // Collecting clears the work of the camp but not its upgrade, so the builder is still busy
        // in the next step.
        Assert.Equal((BUILDING_STATUS.BUILDING_STATUS_UPDATE, 0), (camp.status, camp.workCount));
        Assert.Equal(BUILDING_FAIL_QUEUE, Build(Farm, FirstPlot).result);
        _player.Clock.Advance(TimeSpan.FromHours(1));
        Assert.Equal(3, FindBuilding(SoldierCamp).level);
    }

    [Fact]
    public void Soldiers_and_song_rewards_can_be_collected_one_second_early()
    {
        Train(SoldierCamp, Soldier, count: 2);
        _player.Clock.Advance(TimeSpan.FromSeconds(SoldierTime - 1));
        Assert.Single(Collect(SoldierCamp).itemList);

        Collect(Stage);
        // The first reward starts a wait that lasts until endWork. The distance is measured from
        // the current time because the training step has already moved the clock.
        _player.Clock.Advance(TimeSpan.FromSeconds(FindBuilding(Stage).endWork - _player.Clock.Now - 1));
        Assert.Equal(RESULT_SUCCESS, Collect(Stage).result);
    }

    [Fact]
    public void Academy_researches_one_technology_at_a_time()
    {
        SetBuildingAcademyReply research = Research(Technology);
        Assert.Equal(RESULT_SUCCESS, research.result);
        // During the research the technology keeps its old level, 0, with status 2.
        Assert.Equal((0, 2), (research.science!.scienceLevel, research.science.scienceStatus));
        Assert.Equal(BUILDING_FAIL_STATUS, Research(OtherTechnology).result);
        Assert.Equal(Technology, GetCurrentResearch()!.scienceId);

        _player.Clock.Advance(TimeSpan.FromHours(1));
        // Once the research is over, the reply holds no technology at all.
        Assert.Null(GetCurrentResearch());
        ScienceManager technologies = Send(new() { getBuildingAcademy = new() }).getBuildingAcademyReply!.ScienceManager!;
        Science researched = Assert.Single(technologies.Science);
        Assert.Equal((Technology, 1), (researched.scienceId, researched.scienceLevel));

        Science? GetCurrentResearch() => Send(new() { getBuildingAcademying = new() }).getBuildingAcademyingReply!.Science;
    }

    [Fact]
    public void Research_can_be_finished_instantly()
    {
        SetBuildingAcademyReply research = Research(Technology, instantly: true);
        Assert.Equal((RESULT_SUCCESS, 1), (research.result, research.science!.scienceLevel));
        // The academy is free right after an instant research, so the second one needs no wait.
        Assert.Equal(RESULT_SUCCESS, Research(OtherTechnology, instantly: true).result);
        Assert.Equal(2, GetMissionCount(MissionKind.Researched));
    }

    /// <summary>
    /// These are the seconds left on the server. A client whose countdown is one second ahead shows
    /// 128 or 60.
    /// </summary>
    [Theory]
    [InlineData(SoldierCamp, 129)]
    [InlineData(Academy, 61)]
    public void Finishing_training_or_research_costs_the_displayed_price_if_the_countdown_is_a_second_ahead(
        int type, int secondsLeft)
    {
        if (type == Academy) Research(Technology);
        else Train(type, Soldier);
        Building building = FindBuilding(type);
        // Training takes 900 seconds, so the soldier case moves the clock by about 771 to leave
        // 129.
        _player.Clock.Advance(TimeSpan.FromSeconds(building.endTime - secondsLeft - _player.Clock.Now));

        // The price has just dropped from 2 diamonds to 1 on the player's screen.
        int diamonds = GetAmount(Diamonds);
        Send(type == Academy
            ? new() { setUpSpeedBuildingAcademy = new() { payType = PayWithDiamonds } }
            : new() { setUpSpeedBuildingWork = new() { instanceId = building.id, payType = PayWithDiamonds } });
        // An endTime of 0 shows that the job is done, and the price must be exactly one diamond.
        Assert.Equal((0, diamonds - 1), (FindBuilding(type).endTime, GetAmount(Diamonds)));
    }

    [Fact]
    public void Technologies_require_an_academy_level_and_their_prerequisites()
    {
        const int laterTechnology = 103;
        Assert.Equal(BUILDING_FAIL_LEVEL, Research(laterTechnology).result);

        // A missing prerequisite gives the same result as a low academy level, so the academy is
        // raised first, along with the resources.
        SetLevels(Academy, 20);
        SetAmounts((Food, 100_000_000), (Ore, 100_000_000));
        CityBuildingAcademyConfig withPrerequisites = new ConfigDataMgr().CityBuildingAcademyConfigs.Value!.Values
            .Last(technology => CityUtil.GetIntInt(technology.PreconditionNode).Count > 0);
        Assert.Equal(BUILDING_FAIL_LEVEL, Research(withPrerequisites.ScienceID).result);
    }

    [Fact]
    public void Market_exchanges_resources_up_to_a_daily_limit()
    {
        SetAmounts((Food, 0), (Ore, 10_000));
        SetBuildingMarketReply exchange = Exchange(Ore, Food, 600);
        Assert.Equal(RESULT_SUCCESS, exchange.result);
        // The count is the amount that the player wants, and it costs twice as much: 600 food take
        // 1200 of the 10,000 ore.
        Assert.Equal((600, 8800), (GetAmount(Food), GetAmount(Ore)));
        Assert.Equal(600, GetMissionCount(MissionKind.Traded));
        // The balance is what may still be exchanged today, so asking for 100 more than that is
        // refused.
        Assert.Equal(RESULT_FAIL_PARAM, Exchange(Ore, Food, exchange.balance + 100).result);

        _player.Clock.Advance(TimeSpan.FromDays(1));
        // The same exchange leaves the same balance as on the day before, so the limit has started
        // afresh.
        Assert.Equal(exchange.balance, Exchange(Ore, Food, 600).balance);
    }

    [Fact]
    public void Market_refuses_diamonds_and_resources_that_cannot_be_stored()
    {
        Assert.Equal(RESULT_FAIL_PARAM, Exchange(Diamonds, Food, 100).result);
        SetAmounts((Food, 1_000_000));
        Assert.Equal(RESOURCE_FAIL_MAX, Exchange(Ore, Food, 100).result);
    }

    [Fact]
    public void Rented_builder_takes_jobs_until_the_rental_expires()
    {
        // Keeps the permanent builder busy, so the farm below can only be built by the rented one.
        Upgrade(FindBuilding(Castle).id);
        Assert.Equal(RESULT_SUCCESS, RentBuilder());
        Assert.Equal(BUILDING_FAIL_STATUS, RentBuilder());
        Assert.Equal(RESULT_SUCCESS, Build(Farm, FirstPlot).result);
        Assert.Equal(BUILDING_FAIL_QUEUE, Build(Mine, SecondPlot).result);
        Assert.Equal([1, 2], GetActiveBuilders());

        _player.Clock.Advance(TimeSpan.FromDays(4));
        Assert.Equal([1], GetActiveBuilders());
        RentBuilder();
        Assert.Equal([1, 2], GetActiveBuilders());
    }

    [Fact]
    public void Rented_builder_finishes_the_current_job_after_the_rental_has_expired()
    {
        SetLevels(Castle, 10);
        // The camp must be below the castle to be upgraded, and SetLevels has just put it above.
        SetLevel(SoldierCamp, 9);
        RentBuilder();
        _player.Clock.Advance(TimeSpan.FromHours(71.5));
        // The order matters: the castle takes the permanent builder, which leaves the camp's
        // upgrade to the rented one.
        Assert.Equal(RESULT_SUCCESS, Upgrade(FindBuilding(Castle).id).result);
        Assert.Equal(RESULT_SUCCESS, Upgrade(FindBuilding(SoldierCamp).id).result);

        _player.Clock.Advance(TimeSpan.FromHours(1));
        Assert.Equal([1, 2], GetActiveBuilders());
        _player.Clock.Advance(TimeSpan.FromHours(6));
        // The camp is finished after these seven hours, and the rented builder disappears from the
        // list along with its last job.
        Assert.Equal([1], GetActiveBuilders());
        Assert.Equal(10, FindBuilding(SoldierCamp).level);
        // An instance ID of 0 tells the client that the builder has finished the job.
        Assert.Equal(0, GetBuilders().Single(builder => builder.queueId == 2).instanceId);
    }

    [Fact]
    public void Setting_the_clock_back_does_not_block_work_in_the_city()
    {
        // Starts the upgrade, the reward's wait and the exchange far ahead, so that their times
        // lie 400 days in the future once the clock is set back.
        _player.Clock.Advance(TimeSpan.FromDays(400));
        int castle = FindBuilding(Castle).id;
        Upgrade(castle);
        Assert.Single(Collect(Stage).itemList);
        Exchange(Food, Ore, 100);

        _player.Clock.Advance(TimeSpan.FromDays(-400));
        // The upgrade's start is pulled back to the current time, so it needs its normal duration
        // and not another 400 days. It still counts as running, as the refused second upgrade
        // shows.
        Assert.Equal(_player.Clock.Now, FindBuilding(Castle).startTime);
        Assert.Equal(BUILDING_FAIL_STATUS, Upgrade(castle).result);

        _player.Clock.Advance(TimeSpan.FromHours(1));
        Assert.Equal(2, FindBuilding(Castle).level);
        Assert.Single(Collect(Stage).itemList);
        Assert.Equal(0, FindBuilding(Market).workCount);
    }

    [Fact]
    public void Removing_a_building_takes_time_and_can_be_canceled()
    {
        int farm = Build(Farm, FirstPlot, instantly: true).buildingInfo!.id;
        Assert.Equal(RESULT_SUCCESS, Remove(farm));
        Assert.Equal(BUILDING_FAIL_QUEUE, Build(Mine, SecondPlot).result);

        Send(new() { cancelBuildingRemove = new() { instanceId = farm } });
        // The mine can only be started if canceling the removal has released the builder.
        Assert.Equal(RESULT_SUCCESS, Build(Mine, SecondPlot).result);
        _player.Clock.Advance(TimeSpan.FromDays(1));
        // After a day the farm is still there with the same ID and level, so the canceled removal
        // didn't run on in the background.
        Assert.Equal((farm, 1), (FindBuilding(Farm).id, FindBuilding(Farm).level));

        Assert.Equal(RESULT_SUCCESS, Remove(farm));
        _player.Clock.Advance(TimeSpan.FromDays(1));
        // This works only if the removal has freed both the plot and the builder.
        Assert.Equal(RESULT_SUCCESS, Build(Farm, FirstPlot).result);
    }

    [Fact]
    public void Resource_buildings_can_swap_plots()
    {
        int farm = Build(Farm, FirstPlot, instantly: true).buildingInfo!.id;
        int mine = Build(Mine, SecondPlot, instantly: true).buildingInfo!.id;
        // The target plot is taken by the mine, so the two buildings change places. Both keep
        // their instance IDs.
        Assert.Equal(RESULT_SUCCESS, Move(farm, SecondPlot));
        Assert.Equal((farm, SecondPlot), (FindBuilding(Farm).id, FindBuilding(Farm).baseId));
        Assert.Equal((mine, FirstPlot), (FindBuilding(Mine).id, FindBuilding(Mine).baseId));

        Assert.Equal(BUILDING_FAIL_BASE, Move(farm, LockedPlot));
        Assert.Equal(BUILDING_FAIL_BASE, Move(FindBuilding(Castle).id, SecondPlot));

        RESULT Move(int id, int plot) =>
            Send(new() { moveBuildingBase = new() { instanceId = id, baseId = plot } }).moveBuildingBaseReply!.result;
    }

    [Fact]
    public void Skald_has_a_cooldown_after_each_reward()
    {
        Assert.Single(Collect(Stage).itemList);
        Assert.Equal(WORK_FAIL_TIMEOUT, Collect(Stage).result);
        _player.Clock.Advance(TimeSpan.FromHours(8));
        Assert.Equal(RESULT_SUCCESS, Collect(Stage).result);
    }

    /// <summary>Creates the requests that upgrade a building, train a hero and a soldier, and research a technology.</summary>
    private ClientMessage[] CreateJobRequests()
    {
        // The requests are only created here, and the caller sends them. Instance IDs are looked
        // up at once. The order of castle, hero camp, soldier camp and academy is the one in which
        // MeasureJobs lists its costs.
        return
        [
            new() { setPlayerBuildingUpdate = new() { instanceId = FindBuilding(Castle).id } },
            CreateTrainingRequest(HeroCamp),
            CreateTrainingRequest(SoldierCamp),
            new() { setBuildingAcademy = new() { scienceId = Technology } },
        ];

        ClientMessage CreateTrainingRequest(int camp)
        {
            int campId = FindBuilding(camp).id;
            return new() { setPlayerBuildingWork = new() { instanceId = campId, workId = GetPlainUnit(camp), count = 1 } };
        }
    }

    /// <summary>
    /// Takes the first unit in the camp's training table.
    /// </summary>
    private static int GetPlainUnit(int camp) => new ConfigDataMgr().GetTrainingDicByType(camp).Values.First().TrainingItem;

    private static CityBuildingLevelUpConfig GetLevelConfig(int type, int level) =>
        new ConfigDataMgr().GetBuildingLevelConfigByIDLv(type, level)!;

    private ServerMessage Send(ClientMessage message) => _player.Send(message);

    /// <summary>
    /// Gives the difference to the current amount, which may be negative: going from 1000 to 300
    /// gives -700. Currencies that aren't listed stay as they are.
    /// </summary>
    private void SetAmounts(params (CURRENCY_TYPE Currency, int Amount)[] amounts) => _player.Edit(game =>
    {
        foreach ((CURRENCY_TYPE currency, int amount) in amounts) game.Give(currency, amount - game.Amount(currency));
    });

    private int GetAmount(CURRENCY_TYPE currency) => _player.Get(game => game.Amount(currency));

    private int GetMissionCount(MissionKind kind) => _player.Get(game => game.Save.Done[kind]);

    /// <summary>
    /// Asks the server instead of reading the save, so a test sees what a client would see,
    /// including jobs that ended when the clock was moved.
    /// </summary>
    private List<Building> GetBuildings() => Send(new() { getPlayerBuildings = new() }).getPlayerBuildingsReply!.buildingList;

    /// <summary>
    /// Returns the first match if there are several buildings of the type, and throws if there is
    /// none.
    /// </summary>
    private Building FindBuilding(int type) => GetBuildings().First(building => building.buildingId == type);

    /// <summary>
    /// Writes the level without a price, a job or a check of the level rules. The building must
    /// already exist.
    /// </summary>
    private void SetLevel(int type, int level) =>
        _player.Edit(game => new City(game).Find((EMBuildingType)type)!.level = level);

    /// <summary>Sets the level of a building, and puts all others one level ahead so that they don't block its upgrade.</summary>
    private void SetLevels(int type, int level) => _player.Edit(game =>
    {
        // SetLevels(Castle, 9) gives level 9 to the castle and 10 to the rest. For any other type,
        // the castle is among the buildings that end up one level higher. Buildings added later
        // aren't affected.
        foreach (Building building in game.Save.City.Buildings)
            building.level = building.buildingId == type ? level : level + 1;
    });

    private List<BuildingQueue> GetBuilders() => Send(new() { getBuildingQueue = new() }).getBuildingQueueReply!.buildingQueue;

    /// <summary>Returns the IDs of the builders that can take jobs or still have one.</summary>
    private IEnumerable<int> GetActiveBuilders() => GetBuilders()
        .Where(builder =>
            builder.instanceId > 0 || builder.validityTime == 0 || builder.validityTime > _player.Clock.Now)
        .Select(builder => builder.queueId);

    /// <summary>
    /// The rented builder has the queue ID 2, and the permanent one has 1.
    /// </summary>
    private RESULT RentBuilder() =>
        Send(new() { setUnLockBuildingQueue = new() { queueId = 2 } }).setUnLockBuildingQueueReply!.result;

    /// <summary>
    /// Returns the whole reply because tests need the result of a refused request as well as the
    /// buildingInfo of a successful one. With instantly set, the building is finished at once.
    /// </summary>
    private SetPlayerBuildingCreateReply Build(int type, int plot, bool instantly = false)
    {
        var request = new SetPlayerBuildingCreate { buildingId = type, baseId = plot, isSkip = instantly ? 1 : 0 };
        return Send(new() { setPlayerBuildingCreate = request }).setPlayerBuildingCreateReply!;
    }

    private SetPlayerBuildingUpdateReply Upgrade(int id) =>
        Send(new() { setPlayerBuildingUpdate = new() { instanceId = id } }).setPlayerBuildingUpdateReply!;

    private RESULT Remove(int id) =>
        Send(new() { setPlayerBuildingRemove = new() { instanceId = id } }).setPlayerBuildingRemoveReply!.result;

    /// <summary>
    /// Uses a single item on an upgrade. The player must own the item, or the reply is
    /// PAY_FAIL_ITEM.
    /// </summary>
    private SetUpSpeedBuildingUpdateReply SpeedUp(int id, int itemId)
    {
        var item = new Item { configId = itemId, count = 1 };
        var request = new SetUpSpeedBuildingUpdate { instanceId = id, payType = PayWithItems, itemList = { item } };
        return Send(new() { setUpSpeedBuildingUpdate = request }).setUpSpeedBuildingUpdateReply!;
    }

    /// <summary>
    /// Ends an upgrade or a removal, since both go through the same request.
    /// </summary>
    private SetUpSpeedBuildingUpdateReply FinishWithDiamonds(int id)
    {
        var request = new SetUpSpeedBuildingUpdate { instanceId = id, payType = PayWithDiamonds };
        return Send(new() { setUpSpeedBuildingUpdate = request }).setUpSpeedBuildingUpdateReply!;
    }

    private GetPlayerBuildingRewardReply Collect(int type) =>
        Send(new() { getPlayerBuildingReward = new() { buildingId = type } }).getPlayerBuildingRewardReply!;

    /// <summary>
    /// Throws unless the reply holds exactly one item, so it suits only collections that are
    /// expected to be accepted. Tests of a refusal check the result of Collect instead.
    /// </summary>
    private int CollectResource(int type) => Collect(type).itemList.Single().count;

    /// <summary>
    /// Looks up the camp by its type first, which takes a request of its own. Units ordered while
    /// others of the same kind are in training join them.
    /// </summary>
    private SetPlayerBuildingWorkReply Train(int camp, int unit, int count = 1)
    {
        var request = new SetPlayerBuildingWork { instanceId = FindBuilding(camp).id, workId = unit, count = count };
        return Send(new() { setPlayerBuildingWork = request }).setPlayerBuildingWorkReply!;
    }

    private SetBuildingAcademyReply Research(int id, bool instantly = false) =>
        Send(new() { setBuildingAcademy = new() { scienceId = id, isSkip = instantly ? 1 : 0 } }).setBuildingAcademyReply!;

    /// <summary>
    /// The count refers to the wanted currency, not to the given one.
    /// </summary>
    private SetBuildingMarketReply Exchange(CURRENCY_TYPE given, CURRENCY_TYPE wanted, int count)
    {
        var order = new MarketOrder { consumeId = (int)given, demandId = (int)wanted, count = count };
        return Send(new() { setBuildingMarket = new() { orderList = { order } } }).setBuildingMarketReply!;
    }
}
