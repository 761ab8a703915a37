using Client;
using Common;
using Server;
using VelkGame.LocalServer;
using static Common.RESULT;

namespace VelkGame.Tests;

public sealed class CityRulesTests : IDisposable
{
    private const CURRENCY_TYPE Food = CURRENCY_TYPE.CURRENCY_TYPE_FOOD, Ore = CURRENCY_TYPE.CURRENCY_TYPE_ORE,
        People = CURRENCY_TYPE.CURRENCY_TYPE_POPULACE, Diamonds = CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND;
    private const int Castle = 1, Market = 3, Stage = 4, HeroCamp = 7, SoldierCamp = 8, Academy = 9, Farm = 11, Mine = 13,
        House = 14;
    private const int FirstField = 101, SecondField = 102, LockedField = 103;

    private readonly ServerGame _player = new();

    public CityRulesTests() => Edit(game => SetAmounts(game, (Food, 1_000_000), (Ore, 1_000_000), (Diamonds, 1000), (People, 30)));

    public void Dispose() => _player.Dispose();

    [Theory]
    [InlineData(Farm, FirstField, RESULT_SUCCESS)]
    [InlineData(Farm, LockedField, BUILDING_FAIL_BASE)]
    [InlineData(Farm, Castle, BUILDING_FAIL_BASE)]
    [InlineData(Market, FirstField, BUILDING_FAIL_TYPE)]
    [InlineData(14, FirstField, BUILDING_FAIL_TOP)]
    public void Constructing_a_building_requires_a_free_plot_and_a_sufficient_castle(int type, int plot, RESULT result) =>
        Assert.Equal(result, Build(type, plot).result);

    [Fact]
    public void Builder_handles_one_job_at_a_time_and_finishes_it_while_the_player_is_away()
    {
        int food = GetAmount(Food);
        SetPlayerBuildingCreateReply farm = Build(Farm, FirstField);
        Assert.Equal((BUILDING_STATUS.BUILDING_STATUS_CREATE, 0), (farm.buildingInfo!.status, farm.buildingInfo.level));
        Assert.True(GetAmount(Food) < food);
        Assert.Equal(BUILDING_FAIL_BASE, Build(Farm, FirstField).result);
        Assert.Equal(BUILDING_FAIL_QUEUE, Build(Mine, SecondField).result);

        _player.Clock.Advance(TimeSpan.FromHours(1));
        Assert.Equal((1, BUILDING_STATUS.BUILDING_STATUS_NONE), GetBuildings().Where(b => b.buildingId == Farm).Select(b => (b.level, b.status)).Single());
        Assert.Equal(1, _player.Get(game => game.Save.Done[MissionKind.BuildingsGrown]));
        Assert.Equal(RESULT_SUCCESS, Build(Mine, SecondField).result);
    }

    [Fact]
    public void Canceled_upgrade_refunds_half_of_its_cost()
    {
        int castle = FindBuilding(Castle).id, before = GetAmount(Food);
        SetPlayerBuildingUpdateReply upgrade = Upgrade(castle);
        Assert.Equal((RESULT_SUCCESS, 2), (upgrade.result, upgrade.Level));
        int price = before - GetAmount(Food);
        Assert.Equal(BUILDING_FAIL_STATUS, Upgrade(castle).result);
        Assert.Equal(RESULT_SUCCESS, Send(new() { cancelBuildingUpdate = new() { instanceId = castle } }).cancelBuildingUpdateReply!.result);
        Assert.Equal(before - (price - price / 2), GetAmount(Food));

        Assert.Equal(BUILDING_FAIL_LEVEL, Upgrade(FindBuilding(SoldierCamp).id).result);
        Edit(game => SetAmounts(game, (Ore, 0)));
        int food = GetAmount(Food);
        Assert.Equal(BUILDING_FAIL_RESOURCE, Upgrade(castle).result);
        Assert.Equal(food, GetAmount(Food));

        // The castle can't be upgraded if other buildings are too far behind.
        Edit(game =>
        {
            SetAmounts(game, (Food, 10_000_000), (Ore, 10_000_000));
            game.Save.City.Buildings.Find(building => building.id == castle)!.level = 10;
        });
        Assert.Equal(BUILDING_FAIL_LEVEL, Upgrade(castle).result);
    }

    [Fact]
    public void Diamonds_and_speedup_items_shorten_a_job()
    {
        SetLevels(Castle, 9);
        int castle = FindBuilding(Castle).id;
        SetPlayerBuildingUpdateReply upgrade = Upgrade(castle);
        int total = upgrade.endTime - upgrade.startTime;
        var request = new SetUpSpeedBuildingUpdate { instanceId = castle, payType = 2 };
        request.itemList.Add(new Item { configId = 1211, count = 1 });
        Edit(game => game.GiveItem(1211, 1));
        Assert.Equal(3600, Send(new() { setUpSpeedBuildingUpdate = request }).setUpSpeedBuildingUpdateReply!.UpspeedTime);
        Assert.Equal(PAY_FAIL_ITEM, Send(new() { setUpSpeedBuildingUpdate = request }).setUpSpeedBuildingUpdateReply!.result);
        Assert.InRange(FindBuilding(Castle).endTime - upgrade.endTime, -3600, -3599);

        int diamonds = GetAmount(Diamonds);
        request = new SetUpSpeedBuildingUpdate { instanceId = castle, payType = 1 };
        Assert.InRange(Send(new() { setUpSpeedBuildingUpdate = request }).setUpSpeedBuildingUpdateReply!.UpspeedTime, total - 3660, total - 3600);
        Assert.Equal(10, FindBuilding(Castle).level);
        int shown = _player.Get(game => CityRules.GetFinishPrice(
            game.Config.GetBuildingLevelConfigByIDLv(Castle, 10)!.PayFinish, total - 3600, total, game.Vip!.CityBuildingFreeTime));
        Assert.InRange(diamonds - GetAmount(Diamonds), shown - 1, shown);
        // Missions count the minutes saved with items.
        Assert.Equal(60, _player.Get(game => game.Save.Done[MissionKind.MinutesSaved]));
        Assert.Equal(
            BUILDING_FAIL_STATUS, Send(new() { setUpSpeedBuildingUpdate = request }).setUpSpeedBuildingUpdateReply!.result);
    }

    [Fact]
    public void Speedup_items_shorten_only_their_own_kind_of_job()
    {
        Dictionary<EMPropType, int> works = new()
        {
            [EMPropType.ConstructionSpeedupProp] = Castle, [EMPropType.HeroTrainSpeedupProp] = HeroCamp,
            [EMPropType.SoldierTrainSpeedupProp] = SoldierCamp, [EMPropType.ResearchSpeedupProp] = Academy,
        };
        foreach (ClientMessage work in CreateJobRequests()) Send(work);
        Edit(game => game.Save.City.Buildings.FindAll(building => building.endTime > 0)
            .ForEach(building => building.endTime += GameSession.SecondsPerDay));
        foreach (EMPropType kind in works.Keys.Append(EMPropType.CommonSpeedupProp))
        {
            int hourglass = new ConfigDataMgr().ItemListConfigs.Value!.Values.First(item => item.Type == (int)kind).ItemID;
            Edit(game => game.GiveItem(hourglass, works.Count));
            int[] before = Ends();
            foreach (int building in works.Values) Shorten(building, new Item { configId = hourglass, count = 1 });
            Assert.Equal(
                works.Keys.Select(own => (kind, own, kind == own || kind == EMPropType.CommonSpeedupProp ? 300 : 0)),
                works.Keys.Zip(before.Zip(Ends()), (own, end) => (kind, own, end.First - end.Second)));
        }

        int[] Ends() => [.. works.Values.Select(building => FindBuilding(building).endTime)];

        void Shorten(int type, Item item) => Send(type switch
        {
            Castle => new() { setUpSpeedBuildingUpdate = new() { instanceId = FindBuilding(type).id, payType = 2, itemList = { item } } },
            Academy => new() { setUpSpeedBuildingAcademy = new() { payType = 2, itemList = { item } } },
            _ => new() { setUpSpeedBuildingWork = new() { instanceId = FindBuilding(type).id, payType = 2, itemList = { item } } },
        });
    }

    [Fact]
    public void Research_makes_all_jobs_faster_and_cheaper()
    {
        const int firstOfCity = 201, lastOfCity = 215;
        Edit(game => SetAmounts(game, (People, 100)));
        int[] before = Measure();
        Edit(game =>
        {
            var city = new City(game);
            foreach (Building building in city.Buildings)
            {
                city.ClearJob(building);
                (building.workId, building.workCount, building.workStatus) = (0, 0, WORK_STATUS.WORK_STATUS_NONE);
            }
            for (int id = firstOfCity; id <= lastOfCity; id++) game.Save.City.Technologies[id] = 3;
        });
        Assert.All(before.Zip(Measure()), work => Assert.InRange(work.Second, 1, work.First - 1));

        // Costs of the jobs, followed by their durations.
        int[] Measure() =>
        [
            .. CreateJobRequests().Select(work => -CityUtil.GetIntInt(_player.SendAndGetChanges(work)).Sum(taken => taken.m_Value)),
            .. new[] { Castle, HeroCamp, SoldierCamp, Academy }.Select(type => FindBuilding(type).endTime - FindBuilding(type).startTime),
        ];
    }

    [Fact]
    public void Instant_upgrade_costs_additional_diamonds()
    {
        SetLevels(Castle, 9);
        int diamonds = GetAmount(Diamonds);
        int price = _player.Get(game =>
            CityRules.GetInstantUpgradePrice(game.Config.GetBuildingLevelConfigByIDLv(Castle, 10), new City(game).Bonuses));
        Send(new() { setPlayerBuildingUpdate = new() { instanceId = FindBuilding(Castle).id, isSkip = 1 } });
        Assert.Equal((10, diamonds - price), (FindBuilding(Castle).level, GetAmount(Diamonds)));
    }

    [Fact]
    public void Removal_can_be_finished_instantly_at_its_own_price()
    {
        SetLevels(Castle, 10);
        int farm = Build(Farm, FirstField, instantly: true).buildingInfo!.id;
        Edit(game => game.Save.City.Buildings.Find(building => building.id == farm)!.level = 10);
        Send(new() { setPlayerBuildingRemove = new() { instanceId = farm } });
        Edit(game => SetAmounts(game, (Diamonds, 1000)));
        Send(new() { setUpSpeedBuildingUpdate = new() { instanceId = farm, payType = 1 } });
        Assert.DoesNotContain(farm, GetBuildings().Select(building => building.id));
        int shown = _player.Get(game =>
        {
            CityBuildingLevelUpConfig row = game.Config.GetBuildingLevelConfigByIDLv(Farm, 10)!;
            return CityRules.GetFinishPrice(
                row.PayDismantle, row.DismantleTime, row.DismantleTime, game.Vip!.CityBuildingFreeTime);
        });
        Assert.InRange(1000 - GetAmount(Diamonds), Math.Max(shown - 1, 1), shown);
    }

    [Fact]
    public void Job_shown_as_free_a_second_early_costs_nothing()
    {
        SetLevels(Castle, 9);
        SetPlayerBuildingUpdateReply upgrade = Upgrade(FindBuilding(Castle).id);
        int freeTime = _player.Get(game => game.Vip!.CityBuildingFreeTime);
        _player.Clock.Advance(TimeSpan.FromSeconds(upgrade.endTime - freeTime - 1 - _player.Clock.Now));
        Edit(game => SetAmounts(game, (Diamonds, 0)));
        var request = new SetUpSpeedBuildingUpdate { instanceId = upgrade.instanceId, payType = 1 };
        Assert.Equal(RESULT_SUCCESS, Send(new() { setUpSpeedBuildingUpdate = request }).setUpSpeedBuildingUpdateReply!.result);
    }

    [Fact]
    public void Farms_keep_their_food_while_the_warehouse_is_full()
    {
        Build(Farm, FirstField, instantly: true);
        Edit(game => SetAmounts(game, (Food, 0)));
        _player.Clock.Advance(TimeSpan.FromMinutes(10));
        int first = Collect(Farm).itemList.Single().count;
        Assert.InRange(first, 600, 605);
        Assert.Equal((first, first), (GetAmount(Food), _player.Get(game => game.Save.Collected[Food])));

        _player.Clock.Advance(TimeSpan.FromMinutes(10));
        Edit(game => SetAmounts(game, (Food, 1_000_000)));
        Assert.Equal(RESOURCE_FAIL_MAX, Collect(Farm).result);
        Edit(game => SetAmounts(game, (Food, 0)));
        Assert.InRange(Collect(Farm).itemList.Single().count, 600, 605);

        int farm = FindBuilding(Farm).id;
        Assert.Equal(RESULT_SUCCESS, Boost(farm));
        Assert.Equal(BUILDING_POWERING, Boost(farm));
        Assert.Equal(
            CityUtil.GetFirstIntInt(new ConfigDataMgr().GetBuildingLevelConfigByIDLv(Farm, 1)!.DoubleEffect).m_Key,
            FindBuilding(Farm).endPower - FindBuilding(Farm).startPower);
        _player.Clock.Advance(TimeSpan.FromMinutes(10));
        Assert.InRange(Collect(Farm).itemList.Single().count, 1200, 1210);
    }

    [Theory]
    [InlineData(Farm, Food)]
    [InlineData(Mine, Ore)]
    [InlineData(House, People)]
    public void Resource_buildings_produce_their_own_resource(int type, CURRENCY_TYPE resource)
    {
        SetLevels(Castle, 5);
        Edit(game => SetAmounts(game, (Food, 100_000), (Ore, 100_000)));
        Build(type, FirstField, instantly: true);
        Edit(game => SetAmounts(game, (Food, 0), (Ore, 0), (People, 0)));
        _player.Clock.Advance(TimeSpan.FromHours(2));
        Assert.Matches(
            $"^{(int)resource};[1-9][0-9]*$", _player.SendAndGetChanges(
                new() { getPlayerBuildingReward = new() { buildingId = type } }));
    }

    [Fact]
    public void Full_farm_produces_nothing_while_the_warehouse_has_no_room()
    {
        Build(Farm, FirstField, instantly: true);
        _player.Clock.Advance(TimeSpan.FromDays(2));
        Edit(game => SetAmounts(game, (Food, 50_500)));
        int first = Collect(Farm).itemList.Single().count;
        Edit(game => SetAmounts(game, (Food, 0)));
        const int capacity = 1900;
        Assert.InRange(first, 1, capacity - 1);
        Assert.InRange(Collect(Farm).itemList.Single().count, capacity - first, capacity - first + 5);

        // Two farms can't store more in the warehouse than one.
        Edit(game => game.Save.City.Buildings.Single(building => building.buildingId == Castle).level = 5);
        Assert.Equal(RESULT_SUCCESS, Build(Farm, SecondField, instantly: true).result);
        _player.Clock.Advance(TimeSpan.FromDays(2));
        Edit(game => SetAmounts(game, (Food, 50_500)));
        Assert.Equal(first, Collect(Farm).itemList.Single().count);
    }

    [Fact]
    public void Setting_the_clock_back_costs_no_food()
    {
        Build(Farm, FirstField, instantly: true);
        Edit(game => SetAmounts(game, (Food, 5000)));
        _player.Clock.Advance(TimeSpan.FromHours(-1));
        Collect(Farm);
        Assert.Equal(5000, GetAmount(Food));
        _player.Clock.Advance(TimeSpan.FromMinutes(10));
        Assert.InRange(Collect(Farm).itemList.Single().count, 600, 605);
    }

    [Fact]
    public void Checking_a_house_too_early_does_not_delay_its_residents()
    {
        SetLevels(Castle, 5);
        Assert.Equal(RESULT_SUCCESS, Build(14, FirstField, instantly: true).result);
        Edit(game => SetAmounts(game, (People, 0)));
        _player.Clock.Advance(TimeSpan.FromMinutes(40));
        Assert.Equal(0, Collect(14).itemList.Single().count);
        _player.Clock.Advance(TimeSpan.FromSeconds(ComDef.CitizenHouseCollectTime - 2401));
        int family = Collect(House).itemList.Single().count;
        Assert.True(family > 0);
        // The city has room for some residents in addition to those in the house.
        Edit(game => SetAmounts(game, (People, CityRules.BasePopulationLimit)));
        _player.Clock.Advance(TimeSpan.FromHours(2));
        Assert.Equal(family, Collect(House).itemList.Single().count);
        Assert.Equal(RESOURCE_FAIL_MAX, Collect(House).result);
        // Another house adds room for more.
        Edit(game => new City(game).Find(EMBuildingType.MainCastle)!.level = 10);
        Assert.Equal(RESULT_SUCCESS, Build(House, SecondField, instantly: true).result);
        _player.Clock.Advance(TimeSpan.FromHours(2));
        Assert.Equal(RESULT_SUCCESS, Collect(House).result);
    }

    [Fact]
    public void Camp_trains_one_unit_after_another()
    {
        int camp = FindBuilding(SoldierCamp).id, soldier = 104001101, held = CountSoldiers();
        Assert.Equal(1, Train(camp, soldier).workCount);
        Assert.Equal(3, Train(camp, soldier, 2).workCount);
        Assert.Equal(WORK_FAIL_EMPTY, Collect(SoldierCamp).result);
        Assert.Equal(BUILDING_FAIL_LEVEL, Train(camp, soldier + 100).result);

        int people = GetAmount(People);
        Assert.Equal(
            RESULT_SUCCESS, Send(new() { cancelBuildingWork = new() { instanceId = camp } }).cancelBuildingWorkReply!.result);
        Assert.Equal(people + 2, GetAmount(People));

        _player.Clock.Advance(TimeSpan.FromSeconds(910));
        Assert.Single(Collect(SoldierCamp).itemList);
        Assert.Equal(WORK_FAIL_EMPTY, Collect(SoldierCamp).result);
        _player.Clock.Advance(TimeSpan.FromSeconds(910));
        Assert.Equal((WORK_STATUS.WORK_STATUS_REWARD, 1), (FindBuilding(SoldierCamp).workStatus, FindBuilding(SoldierCamp).workCount));
        Assert.Single(Collect(SoldierCamp).itemList);
        Assert.Equal(WORK_FAIL_EMPTY, Collect(SoldierCamp).result);
        Assert.Equal(held + 2, CountSoldiers());
    }

    [Theory]
    [InlineData(HeroCamp, MissionKind.HeroesCalled)]
    [InlineData(SoldierCamp, MissionKind.SoldiersTrained)]
    public void Large_unit_counts_as_three_for_missions(int camp, MissionKind kind)
    {
        const int great = 6;
        SetLevels(camp, 11);
        Edit(game => SetAmounts(game, (People, 100)));
        Assert.Equal(RESULT_SUCCESS, Train(FindBuilding(camp).id, great).result);
        Assert.Equal(WORK_FAIL_REWARD, Train(FindBuilding(camp).id, GetPlainUnit(camp)).result);
        _player.Clock.Advance(TimeSpan.FromHours(7));
        Assert.Equal(RESULT_SUCCESS, Collect(camp).result);
        Assert.Equal(3, _player.Get(game => game.Save.Done[kind]));
    }

    [Fact]
    public void Finished_units_can_be_collected_while_the_camp_is_upgraded()
    {
        SetLevels(Castle, 3);
        int camp = FindBuilding(SoldierCamp).id;
        Train(camp, 104001101);
        _player.Clock.Advance(TimeSpan.FromSeconds(910));
        Edit(game => game.Save.City.Buildings.Single(building => building.id == camp).level = 2);
        Assert.Equal(RESULT_SUCCESS, Upgrade(camp).result);
        Assert.Single(Collect(SoldierCamp).itemList);
        Assert.Equal((BUILDING_STATUS.BUILDING_STATUS_UPDATE, 0), (FindBuilding(SoldierCamp).status, FindBuilding(SoldierCamp).workCount));
        Assert.Equal(BUILDING_FAIL_QUEUE, Build(Farm, FirstField).result);
        _player.Clock.Advance(TimeSpan.FromHours(1));
        Assert.Equal(3, FindBuilding(SoldierCamp).level);
    }

    [Fact]
    public void Work_shown_as_finished_a_second_early_can_be_collected()
    {
        Train(FindBuilding(SoldierCamp).id, 104001101, 2);
        _player.Clock.Advance(TimeSpan.FromSeconds(899));
        Assert.Single(Collect(SoldierCamp).itemList);

        Collect(Stage);
        _player.Clock.Advance(TimeSpan.FromSeconds(FindBuilding(Stage).endWork - _player.Clock.Now - 1));
        Assert.Equal(RESULT_SUCCESS, Collect(Stage).result);
    }

    [Fact]
    public void Academy_researches_one_technology_at_a_time()
    {
        SetBuildingAcademyReply begun = Research(101);
        Assert.Equal((RESULT_SUCCESS, 0, 2), (begun.result, begun.science!.scienceLevel, begun.science.scienceStatus));
        Assert.Equal(BUILDING_FAIL_STATUS, Research(102).result);
        Assert.Equal(101, Send(new() { getBuildingAcademying = new() }).getBuildingAcademyingReply!.Science!.scienceId);
        _player.Clock.Advance(TimeSpan.FromHours(1));
        Assert.Null(Send(new() { getBuildingAcademying = new() }).getBuildingAcademyingReply!.Science);
        Assert.Equal((101, 1), Send(new() { getBuildingAcademy = new() }).getBuildingAcademyReply!.ScienceManager!.Science
            .Select(science => (science.scienceId, science.scienceLevel)).Single());
        Assert.Equal(BUILDING_FAIL_LEVEL, Research(103).result);
        SetBuildingAcademyReply done = Research(102, instantly: true);
        Assert.Equal((RESULT_SUCCESS, 1), (done.result, done.science!.scienceLevel));
        Assert.Equal(2, _player.Get(game => game.Save.Done[MissionKind.Researched]));

        // Technologies require their prerequisites.
        SetLevels(Academy, 20);
        CityBuildingAcademyConfig later = new ConfigDataMgr().CityBuildingAcademyConfigs.Value!.Values
            .Last(technology => CityUtil.GetIntInt(technology.PreconditionNode).Count > 0);
        Edit(game => SetAmounts(game, (Food, 100_000_000), (Ore, 100_000_000)));
        Assert.Equal(BUILDING_FAIL_LEVEL, Research(later.ScienceID).result);
    }

    [Fact]
    public void Market_exchanges_resources_up_to_a_daily_limit()
    {
        Edit(game => SetAmounts(game, (Food, 0), (Ore, 10_000)));
        SetBuildingMarketReply reply = Exchange(Ore, Food, 600);
        Assert.Equal((RESULT_SUCCESS, 600, 8800), (reply.result, GetAmount(Food), GetAmount(Ore)));
        Assert.Equal(600, _player.Get(game => game.Save.Done[MissionKind.Traded]));
        Assert.Equal(RESULT_FAIL_PARAM, Exchange(Ore, Food, reply.balance + 100).result);
        Assert.Equal(RESULT_FAIL_PARAM, Exchange(Diamonds, Food, 100).result);
        _player.Clock.Advance(TimeSpan.FromDays(1));
        Assert.Equal(reply.balance, Exchange(Ore, Food, 600).balance);
        Edit(game => SetAmounts(game, (Food, 1_000_000)));
        Assert.Equal(RESOURCE_FAIL_MAX, Exchange(Ore, Food, 100).result);
    }

    [Fact]
    public void Rented_builder_takes_jobs_until_the_rent_expires()
    {
        Upgrade(FindBuilding(Castle).id);
        Assert.Equal(
            RESULT_SUCCESS, Send(new() { setUnLockBuildingQueue = new() { queueId = 2 } }).setUnLockBuildingQueueReply!.result);
        Assert.Equal(BUILDING_FAIL_STATUS, Send(new() { setUnLockBuildingQueue = new() { queueId = 2 } }).setUnLockBuildingQueueReply!.result);
        Assert.Equal(RESULT_SUCCESS, Build(Farm, FirstField).result);
        Assert.Equal(BUILDING_FAIL_QUEUE, Build(Mine, SecondField).result);
        Assert.Equal([1, 2], GetActiveBuilders());
        _player.Clock.Advance(TimeSpan.FromDays(4));
        Assert.Equal([1], GetActiveBuilders());
        Send(new() { setUnLockBuildingQueue = new() { queueId = 2 } });
        Assert.Equal([1, 2], GetActiveBuilders());
    }

    [Fact]
    public void Rented_builder_finishes_the_last_job_after_the_rent_has_expired()
    {
        SetLevels(Castle, 10);
        int camp = FindBuilding(SoldierCamp).id;
        Edit(game => game.Save.City.Buildings.Single(building => building.id == camp).level = 9);
        Send(new() { setUnLockBuildingQueue = new() { queueId = 2 } });
        _player.Clock.Advance(TimeSpan.FromHours(71.5));
        Assert.Equal(RESULT_SUCCESS, Upgrade(FindBuilding(Castle).id).result);
        Assert.Equal(RESULT_SUCCESS, Upgrade(camp).result);
        _player.Clock.Advance(TimeSpan.FromHours(1));
        Assert.Equal([1, 2], GetActiveBuilders());
        _player.Clock.Advance(TimeSpan.FromHours(6));
        Assert.Equal([1], GetActiveBuilders());
        Assert.Equal(10, FindBuilding(SoldierCamp).level);
        // The client reads in the builder's data that the job is finished.
        Assert.Equal(0, Send(new() { getBuildingQueue = new() }).getBuildingQueueReply!.buildingQueue.Single(queue => queue.queueId == 2).instanceId);
    }

    [Fact]
    public void Setting_the_clock_back_does_not_block_jobs()
    {
        _player.Clock.Advance(TimeSpan.FromDays(400));
        int castle = FindBuilding(Castle).id;
        Upgrade(castle);
        Assert.Single(Collect(Stage).itemList);
        Exchange(Food, Ore, 100);
        _player.Clock.Advance(TimeSpan.FromDays(-400));
        Building growing = FindBuilding(Castle);
        Assert.Equal(_player.Clock.Now, growing.startTime);
        Assert.Equal(BUILDING_FAIL_STATUS, Upgrade(castle).result);
        _player.Clock.Advance(TimeSpan.FromHours(1));
        Assert.Equal(2, FindBuilding(Castle).level);
        Assert.Single(Collect(Stage).itemList);
        Assert.Equal(0, FindBuilding(Market).workCount);
    }

    [Fact]
    public void Removing_a_building_takes_time_and_can_be_canceled()
    {
        int farm = Build(Farm, FirstField, instantly: true).buildingInfo!.id;
        Remove();
        Assert.Equal(BUILDING_FAIL_QUEUE, Build(Mine, SecondField).result);
        Send(new() { cancelBuildingRemove = new() { instanceId = farm } });
        Assert.Equal(RESULT_SUCCESS, Build(Mine, SecondField).result);
        _player.Clock.Advance(TimeSpan.FromDays(1));
        Assert.Equal((farm, 1), (FindBuilding(Farm).id, FindBuilding(Farm).level));

        Remove();
        _player.Clock.Advance(TimeSpan.FromDays(1));
        Assert.Equal(RESULT_SUCCESS, Build(Farm, FirstField).result);

        void Remove() => Assert.Equal(
            RESULT_SUCCESS,
            Send(new() { setPlayerBuildingRemove = new() { instanceId = farm } }).setPlayerBuildingRemoveReply!.result);
    }

    [Fact]
    public void Resource_buildings_can_swap_plots()
    {
        int farm = Build(Farm, FirstField, instantly: true).buildingInfo!.id, mine = Build(Mine, SecondField, instantly: true).buildingInfo!.id;
        Assert.Equal(RESULT_SUCCESS, Move(farm, SecondField));
        Assert.Equal(
            [(farm, SecondField), (mine, FirstField)], GetBuildings().Where(b => b.baseId > 100).Select(b => (b.id, b.baseId)));
        Assert.Equal(BUILDING_FAIL_BASE, Move(farm, LockedField));
        Assert.Equal(BUILDING_FAIL_BASE, Move(FindBuilding(Castle).id, SecondField));
    }

    [Fact]
    public void Skald_has_a_cooldown_after_each_reward()
    {
        Assert.Single(Collect(Stage).itemList);
        Assert.Equal(WORK_FAIL_TIMEOUT, Collect(Stage).result);
        _player.Clock.Advance(TimeSpan.FromHours(8));
        Assert.Equal(RESULT_SUCCESS, Collect(Stage).result);
    }

    /// <summary>Creates the requests for an upgrade, a hero, a soldier and a research.</summary>
    private ClientMessage[] CreateJobRequests()
    {
        const int technology = 101;
        return
        [
            new() { setPlayerBuildingUpdate = new() { instanceId = FindBuilding(Castle).id } }, Train(HeroCamp), Train(SoldierCamp),
            new() { setBuildingAcademy = new() { scienceId = technology } },
        ];

        ClientMessage Train(int camp) => new()
        {
            setPlayerBuildingWork = new()
            {
                instanceId = FindBuilding(camp).id, workId = GetPlainUnit(camp), count = 1,
            },
        };
    }

    private static int GetPlainUnit(int camp) => new ConfigDataMgr().GetTrainingDicByType(camp).Values.First().TrainingItem;

    private static void SetAmounts(GameSession game, params (CURRENCY_TYPE Currency, int Amount)[] amounts)
    {
        foreach ((CURRENCY_TYPE currency, int amount) in amounts) game.Give(currency, amount - game.Amount(currency));
    }

    private void Edit(Action<GameSession> change) => _player.Edit(change);

    private ServerMessage Send(ClientMessage message) => _player.Send(message);

    private int GetAmount(CURRENCY_TYPE currency) => _player.Get(game => game.Amount(currency));

    private int CountSoldiers() => _player.Get(game => game.Save.Soldiers.Count);

    private List<Building> GetBuildings() => Send(new() { getPlayerBuildings = new() }).getPlayerBuildingsReply!.buildingList;

    private Building FindBuilding(int type) => GetBuildings().First(building => building.buildingId == type);

    private void SetLevels(int type, int level) => Edit(game =>
    {
        foreach (Building building in game.Save.City.Buildings) building.level = building.buildingId == type ? level : level + 1;
    });

    /// <summary>Returns the builders that can take jobs or still have one.</summary>
    private IEnumerable<int> GetActiveBuilders() => Send(new() { getBuildingQueue = new() }).getBuildingQueueReply!.buildingQueue
        .Where(queue => queue.instanceId > 0 || queue.validityTime == 0 || queue.validityTime > _player.Clock.Now)
        .Select(queue => queue.queueId);

    private SetPlayerBuildingCreateReply Build(int type, int plot, bool instantly = false) => Send(new()
    {
        setPlayerBuildingCreate = new() { buildingId = type, baseId = plot, isSkip = instantly ? 1 : 0 },
    }).setPlayerBuildingCreateReply!;

    private SetPlayerBuildingUpdateReply Upgrade(int id) =>
        Send(new() { setPlayerBuildingUpdate = new() { instanceId = id } }).setPlayerBuildingUpdateReply!;

    private GetPlayerBuildingRewardReply Collect(int type) =>
        Send(new() { getPlayerBuildingReward = new() { buildingId = type } }).getPlayerBuildingRewardReply!;

    private RESULT Boost(int id) => Send(new() { setBuildingPower = new() { instanceId = id } }).setBuildingPowerReply!.result;

    private SetPlayerBuildingWorkReply Train(int camp, int unit, int count = 1) =>
        Send(new() { setPlayerBuildingWork = new() { instanceId = camp, workId = unit, count = count } }).setPlayerBuildingWorkReply!;

    private SetBuildingAcademyReply Research(int id, bool instantly = false) =>
        Send(new() { setBuildingAcademy = new() { scienceId = id, isSkip = instantly ? 1 : 0 } }).setBuildingAcademyReply!;

    private RESULT Move(int id, int plot) =>
        Send(new() { moveBuildingBase = new() { instanceId = id, baseId = plot } }).moveBuildingBaseReply!.result;

    private SetBuildingMarketReply Exchange(CURRENCY_TYPE given, CURRENCY_TYPE wanted, int count)
    {
        var request = new SetBuildingMarket();
        request.orderList.Add(new MarketOrder { consumeId = (int)given, demandId = (int)wanted, count = count });
        return Send(new() { setBuildingMarket = request }).setBuildingMarketReply!;
    }
}
