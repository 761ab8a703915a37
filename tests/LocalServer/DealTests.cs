/*
 * Sends purchases to a test server and compares the changes in what the player owns with prices
 * and contents from the game's tables. A typical test brings the player to a suitable state,
 * describes purchases as Deal records and passes them to CheckDeals. For a deal, CheckDeals first
 * tries the request with one part of the price short, for each part in turn, and then with the
 * exact price. The deals of a test run in order on the same player, so a later one can depend on
 * an earlier one, for example when prices rise with each purchase. The test for locked purchases
 * compares exact result codes instead.
 */
using Client;
using Common;
using Server;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

/// <summary>
/// Checks the price and the gain of everything that players can buy. If you add a purchase, add it to the table that fits best.
/// </summary>
public sealed class DealTests : IDisposable
{
    /// <summary>
    /// Currencies are cast to int because prices name currencies and items alike by a number, as
    /// "id;amount" parts that are joined by "|". SetAmount tells the two apart again.
    /// </summary>
    private const int Diamonds = (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND,
        Coins = (int)CURRENCY_TYPE.CURRENCY_TYPE_MONEY,
        Tickets = (int)CURRENCY_TYPE.CURRENCY_TYPE_ARENA_TICKET,
        TitanVigor = (int)CURRENCY_TYPE.CURRENCY_TYPE_TITANS_VIGOR,
        SkillPoints = (int)CURRENCY_TYPE.CURRENCY_TYPE_SKILL_POINTS,
        VipPoints = (int)CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP,
        RunesOfChange = (int)CURRENCY_TYPE.CURRENCY_TYPE_RINSE_POINTS;
    /// <summary>
    /// IDs from the item table. They serve both in requests and in the expected prices.
    /// </summary>
    private const int VipCoin = 1401, Book = 1101, Essence = 1111;
    /// <summary>
    /// IDs of kinds of buildings. A request needs the instance ID of the player's own building
    /// instead, so the tests look that up in the save.
    /// </summary>
    private const int Farm = 11, SoldierCamp = 8;

    /// <summary>
    /// The expected prices are read from these tables, so a changed price in the tables needs no
    /// change here unless a test spells the number out.
    /// </summary>
    private readonly ConfigDataMgr _config = new();
    /// <summary>
    /// xUnit creates a new instance of the class for each test, so purchases and daily counts don't
    /// carry over from one test to another.
    /// </summary>
    private readonly ServerGame _player = new();

    public void Dispose() => _player.Dispose();

    /// <summary>
    /// The rewards are taken from the reply, so these deals check that the player really receives
    /// what the reply displays, and not which rewards a fight should give.
    /// </summary>
    [Fact]
    public void Campaign_and_trial_fights_have_the_displayed_costs_and_rewards()
    {
        SimulateProgress();
        int dungeon = CampaignRules.GetDungeons(_config).First().DungeonID;
        string vigor = CampaignRules.GetNodes(_config, dungeon)[1].Consume;
        // The trial comes from the server's own list, so its type, dungeon and node fit the
        // progress that was just simulated.
        DailyDungeon trial = _player.Send(new() { getDailyDungeon = new() }).getDailyDungeonReply!.dungeonList[0];
        CheckDeals(
            new(() => new() { getPveBattleReward = new() { dungeonId = dungeon, nodeId = 1, star = 3 } })
            {
                Price = vigor,
                GetGain = reply => FormatItems(reply.getPveBattleRewardReply?.itemList?.item),
                Mission = MissionKind.BattlesWon,
            },
            new(() => new() { getPveFastReward = new() { dungeonId = dungeon, nodeId = 1, times = 2 } })
            {
                // Two sweeps cost the vigor of the node twice plus two tickets. CheckDeals must
                // turn the repeated vigor into one part, so that a node for 6 vigor needs 12, and
                // the refusal is tried with 11.
                Price = $"{vigor}|{vigor}|{CampaignRules.SweepTicket};2",
                GetGain = reply => FormatSweep(reply.getPveFastRewardReply!),
                Mission = MissionKind.Swept,
                MissionCount = 2,
            },
            new(() => new() { getPveBattleRewardforNew = new() { dungeonId = dungeon, nodeId = 1, star = 3 } })
            {
                // This request has no price and no mission, so nothing is refused first, and the
                // changes must consist of just the items in the reply.
                GetGain = reply => FormatItems(reply.getPveBattleRewardforNewReply!.itemList?.item),
            },
            new(() => new() { getDailyBattleReward = new() { dungeonType = trial.dungeonType, star = 3 } })
            {
                Price = _config.DailyRaidConfigs.Value![trial.dungeonType]![trial.dungeonID][trial.nodeId].Consume,
                GetGain = reply => FormatItems(reply.getDailyBattleRewardReply?.itemList?.item),
                Mission = MissionKind.TrialsWon,
            });

        // A sweep reply keeps a list of items and a list of currencies for each fight. They are
        // flattened into one list of IDs and amounts, because the changes of the player are
        // compared as a single text.
        static string FormatSweep(GetPveFastRewardReply sweep)
        {
            IEnumerable<IntInt> items =
                sweep.allItemList.SelectMany(fight => fight.item).Select(item => new IntInt(item.configId, item.count));
            IEnumerable<IntInt> currencies = sweep.allCurrencyList.SelectMany(fight => fight.currency)
                .Select(currency => new IntInt((int)currency.type, currency.num));
            return ServerGame.FormatItems(items.Concat(currencies));
        }
    }

    [Fact]
    public void Arena_fights_have_the_displayed_costs_and_rewards()
    {
        SimulateProgress();
        // Both arena prices depend on the grade that belongs to the player's cups, so the grade is
        // read after the simulated progress has set them.
        ArenaDanGradingConfig grade = _player.Get(game => ArenaRanks.GetGrade(_config, game.Save.Arena.Cups));
        // The order matters: the ID of the fight is read from the save when the reward request is
        // created, which happens after the deal that starts the fight.
        CheckDeals(
            new(() => new() { getPvpTarget = new() { type = 2 } }) { Price = $"{Tickets};{grade.RefreshConsume}" },
            new(() => new() { getPvp = new() }) { Price = $"{Tickets};{grade.ChallengeConsume}" },
            new(() => new() { getPvpReward = new() { pvpId = _player.Get(game => game.Save.Arena.Granted), isWin = 1 } })
            {
                GetGain = reply => FormatItems(reply.getPvpRewardReply!.itemList?.item),
                Mission = MissionKind.ArenaWon,
            });
    }

    [Fact]
    public void Lucky_draws_have_the_displayed_costs_and_rewards()
    {
        SimulateProgress();
        CheckDeals(CreateDraw(10), CreateDraw(1));

        // The number of draws goes into the request, the price and the expected mission progress,
        // so ten draws in one request must count as 10.
        Deal CreateDraw(int times)
        {
            LuckyDrawConfig pool = _config.LuckyDrawConfigs.Value![LuckyPool.Heroes]!.Values.First();
            // The callback answers with the number of draws whatever it is asked, so this price
            // doesn't depend on what the player owns at the moment.
            IntInt price = LuckyPool.GetPrice(pool, times, _ => times);
            return new(() => new() { luckyDraw = new() { type = LuckyPool.Heroes, num = times } })
            {
                Price = $"{price.m_Key};{price.m_Value}",
                GetGain = reply => ServerGame.FormatItems(
                    reply.luckyDrawReply!.itemList.Select(item => new IntInt(item.configId, item.count))),
                Mission = MissionKind.CardsDrawn,
                MissionCount = times,
            };
        }
    }

    [Fact]
    public void Diamond_purchases_have_the_displayed_prices_and_contents()
    {
        SimulateProgress();
        VipPrivilegeConfig vip = _config.GetVIPLevelConfigByLevel(1)!;
        // Any offer would do here. The request, the price and the contents are all taken from the
        // same row.
        NewbieActivityContentCommodityConfig offer = _config.NewbieActivityContentCommodityConfigs.Value!.Values.First();
        string renamePrice = $"{Diamonds};{_config.GetCoefficient("PlayerRenameConsume")}";
        // The two name changes must stay in this order. The free one has an empty price, so it
        // uses up the free change without a refusal being tried, and the next one has to cost
        // diamonds.
        CheckDeals(
            new(() => new() { getVipLevelGift = new() { vipLevel = 1 } })
            {
                Price = $"{Diamonds};{vip.PayBoxPrice}",
                GetGain = _ => GetChestContents(vip.PayBox),
            },
            new(() => new() { setVipExp = new() { configId = VipCoin } })
            {
                // Without a count, the request buys VIP points for diamonds instead of using up
                // coins that the player owns.
                Price = $"{Diamonds};50",
                GetGain = _ => $"{VipPoints};50",
            },
            new(() => new() { setVipExp = new() { configId = VipCoin, count = 3 } })
            {
                // With a count, the same request takes coins from the bag. Each is worth 50
                // points, so 3 coins give 150.
                Price = $"{VipCoin};3",
                GetGain = _ => $"{VipPoints};150",
            },
            new(() => new() { setDaysSale = new() { instanceId = offer.GoodsId } })
            {
                Price = offer.NewCost,
                GetGain = _ => offer.ItemNum,
            },
            // The first new name is free.
            new(() => new() { setNickname = new() { nickname = "Newcomer" } }),
            new(() => new() { setNickname = new() { nickname = "Wanderer" } }) { Price = renamePrice });

        // The deals only compare what was paid and gained, so the name itself is checked here. The
        // restart shows that it was saved, too.
        _player.Restart();
        Assert.Equal("Wanderer", _player.Send(new() { login = new() }).loginReply!.user!.nickname);
    }

    /// <summary>
    /// The row of the price table is the number of the purchase on that day, and each kind of
    /// purchase has its own count. That is why the first ticket uses row 1 again after two
    /// purchases of skill points.
    /// </summary>
    [Fact]
    public void Skill_points_and_tickets_cost_more_with_each_purchase_of_the_day()
    {
        SimulateProgress();
        // Each deal is also refused at least once before it succeeds. A refused attempt must not
        // raise the count, or the second purchase would no longer cost what row 2 says.
        CheckDeals(
            new(BuySkillPoints) { Price = GetPrices(1).SkillPointsBuy, GetGain = _ => $"{SkillPoints};20" },
            new(BuySkillPoints) { Price = GetPrices(2).SkillPointsBuy, GetGain = _ => $"{SkillPoints};20" },
            new(BuyTicket) { Price = GetPrices(1).PVPStaminaBuy, GetGain = _ => $"{Tickets};1" },
            new(BuyTicket) { Price = GetPrices(2).PVPStaminaBuy, GetGain = _ => $"{Tickets};1" },
            new(BuyTitanVigor) { Price = GetPrices(1).TitanStaminaBuy, GetGain = _ => $"{TitanVigor};1" });

        // The next price depends on the number of purchases today, so a restart must not reset that number.
        _player.Restart();
        Assert.Equal(2, _player.Send(new() { getHeroSkillCdInfo = new() }).getHeroSkillCdInfoReply!.skillPointBuyNum);
        // Expects the counts of the deals above: two tickets, one titan vigor, and no campaign
        // vigor, which is listed although none was bought.
        Assert.Equal(
            [(EASY_BUY_TYPE.PVE_VIGOR, 0), (EASY_BUY_TYPE.PVP_VIGOR, 2), (EASY_BUY_TYPE.ALLIANCE_BOSS_VIGOR, 1)],
            _player.Send(new() { easyBuyInfo = new() }).easyBuyInfoReply!.easyBuyList.Select(pack => (pack.type, pack.buyNum)));

        static ClientMessage BuySkillPoints() => new() { buySkillPoint = new() };
        static ClientMessage BuyTicket() => new() { easyBuy = new() { type = EASY_BUY_TYPE.PVP_VIGOR } };
        static ClientMessage BuyTitanVigor() => new() { easyBuy = new() { type = EASY_BUY_TYPE.ALLIANCE_BOSS_VIGOR } };
    }

    /// <summary>
    /// The three tabs all expect the price of a first purchase, although they are refreshed one
    /// after another. This fails if the tabs share one daily count.
    /// </summary>
    [Fact]
    public void Each_tab_of_the_shop_has_its_own_price_for_new_offers()
    {
        CheckDeals(
            new(() => ReplaceOffers(EMShopTagType.Arena)) { Price = GetPrices(1).ArenaShopRefresh },
            new(() => ReplaceOffers(EMShopTagType.Alliance)) { Price = GetPrices(1).AllianceShopRefresh },
            new(() => ReplaceOffers(EMShopTagType.VIP)) { Price = GetPrices(1).VipShopRefresh });

        // The value of the tab is also the ID of its group of offers in the request.
        static ClientMessage ReplaceOffers(EMShopTagType tab) => new() { resetShopGroupInfo = new() { groupId = (int)tab } };
    }

    [Fact]
    public void Alliance_purchases_have_the_displayed_prices()
    {
        SimulateProgress();
        // The two refreshes use rows 1 and 2 of the price table, so they must stay in this order.
        // The titan fight costs a fixed single vigor.
        CheckDeals(
            new(() => new() { refreshAllianceMission = new() }) { Price = GetPrices(1).AllianceTaskRefresh },
            new(() => new() { refreshAllianceMission = new() }) { Price = GetPrices(2).AllianceTaskRefresh },
            new(() => new() { getAllianceTitanBattle = new() })
            {
                Price = $"{TitanVigor};1",
                Mission = MissionKind.TitanFought,
            });

        // The next price depends on the number of purchases today, so a restart must not reset that number.
        _player.Restart();
        Assert.Equal(2, _player.Send(new() { getAllianceMissions = new() }).getAllianceMissionsReply!.useFreeNum);

        // The player has to leave the current alliance before founding one. Leaving is expected to
        // change nothing that the player owns.
        CheckDeals(
            new(() => new() { setAllianceQuit = new() }),
            new(() => new() { setAllianceCreate = new() { allianceName = "Nightwatch" } })
            {
                Price = $"{Diamonds};{_config.GetCoefficient("AllianceCreateConsume")}",
            });
    }

    [Fact]
    public void City_purchases_have_the_displayed_prices_and_contents()
    {
        SimulateProgress();
        // The level of the farm is read before the deals, because it selects the row with the
        // price. The request below needs the instance ID of this farm, while the table is searched
        // by the kind of building.
        Building farm = _player.Get(game => game.Save.City.Buildings.First(building => building.buildingId == Farm));
        CheckDeals(
            new(() => new() { getPlayerBuildingReward = new() { buildingId = (int)EMBuildingType.AdvBuilding } })
            {
                // The expected gain is whatever the reply lists, so the table of rewards isn't
                // checked here.
                GetGain = reply => FormatItems(reply.getPlayerBuildingRewardReply!.itemList),
                Mission = MissionKind.SongsHeard,
            },
            new(() => new() { setUnLockBuildingQueue = new() { queueId = 2 } })
            {
                Price = _config.CityBuildingQueueConfigs.Value![2]!.UnlockCost,
            },
            new(() => new() { setBuildingPower = new() { instanceId = farm.id } })
            {
                Price = _config.GetBuildingLevelConfigByIDLv(Farm, farm.level)!.DoubleConsume,
            });
    }

    /// <summary>
    /// The second deal cancels the training that the first one has started, so they can't be
    /// swapped. The refund must equal the full price, which is why the same table value is the
    /// price of one deal and the gain of the other.
    /// </summary>
    [Fact]
    public void Training_costs_the_displayed_price_and_canceling_refunds_it()
    {
        int camp = _player.Get(game => game.Save.City.Buildings.First(building => building.buildingId == SoldierCamp).id);
        CityBuildingTrainingCampConfig unit = _config.GetTrainingDicByType(SoldierCamp).Values.First();
        // One request object serves the refusals and the purchase. That works because its instance
        // ID belongs to the building and doesn't change between attempts.
        var training = new SetPlayerBuildingWork { instanceId = camp, workId = unit.TrainingItem, count = 1 };
        CheckDeals(
            new(() => new() { setPlayerBuildingWork = training }) { Price = unit.TrainConsume },
            new(() => new() { cancelBuildingWork = new() { instanceId = camp } }) { GetGain = _ => unit.TrainConsume });
    }

    [Fact]
    public void Improving_heroes_costs_the_displayed_price()
    {
        // Each hero suits different deals: the new one can gain levels, stars, a skill level and
        // equipment, the second has no equipment yet, and the third can be promoted without buying
        // any.
        HeroDevelopData[] heroes = PrepareHeroes();
        HeroDevelopData hero = heroes[0], maxLevelHero = heroes[1], equippedHero = heroes[2];
        ExpCurve levels = _config.GetHeroExpCurve(hero.m_Rating, 0);
        int bookExp = _config.GetItemListConfig(Book)!.HeroExp;
        int skill = hero.m_ActiveSkill!.m_SkillID;
        // The second piece of the list belongs in slot 2, because the list counts from 0 and the
        // slots from 1. The deal below therefore sends gridId 2.
        int equipment = GetEquipment(hero)[1];
        CheckDeals(
            new(() => new() { setHeroLevelUp = new() { heroId = hero.m_Uid, itemList = { GetStack(Book) } } })
            {
                // The hero starts without experience, so the coins are those for going from 0 to
                // the experience of one book. It also starts at level 1, which doesn't count as
                // gained: if a book is enough for level 4, the mission advances by 3.
                Price = $"{Book};1|{Coins};{levels.GetExpPrice(0, bookExp)}",
                Mission = MissionKind.HeroLevels,
                MissionCount = levels.GetLevelForExp(bookExp) - 1,
            },
            new(() => new() { setHeroStarUp = new() { heroId = hero.m_Uid } })
            {
                Price = $"{hero.m_FragmentID};{hero.StarUpFragmentNeeds}|{Coins};{hero.StarUpConsume}",
                Mission = MissionKind.HeroStars,
            },
            new(() => new() { setHeroSkillUp = new() { heroId = hero.m_Uid, mSkillId = skill } })
            {
                Price = $"{SkillPoints};1|{Coins};{hero.m_ActiveSkill!.m_LevelUpCost}",
                Mission = MissionKind.SkillLevels,
            },
            new(() => new()
            {
                setHeroEquip = new() { heroId = hero.m_Uid, gridId = 2, itemId = GetStack(equipment).instanceId },
            })
            {
                Price = $"{equipment};1",
                Mission = MissionKind.ItemsWorn,
            },
            new(() => new() { setHeroAutoQualityUp = new() { heroId = maxLevelHero.m_Uid } })
            {
                // This hero wears nothing, so the instant promotion has to take one of each
                // required piece from the bag. Each piece is also tried as the missing one.
                Price = string.Join('|', GetEquipment(maxLevelHero).Select(piece => $"{piece};1")),
                Mission = MissionKind.HeroQualities,
            },
            new(() => new() { setHeroQualityUp = new() { heroId = equippedHero.m_Uid } })
            {
                // The pieces are already worn and the promotion itself is free, so no change to
                // the bag is expected, only progress in the mission.
                Mission = MissionKind.HeroQualities,
            });

        // The deals check what was paid, so the effect on the hero is checked separately. Single
        // also makes the test fail if the hero has more than one skill in the save.
        Hero improved = _player.Get(game => game.FindHero(hero.m_Uid)!);
        Assert.Equal(hero.m_Stars + 1, improved.starLevel);
        Assert.Equal(2, improved.skillList.Single().level);
    }

    /// <summary>
    /// A deal can check one kind of mission, and the one for instant promotions already checks the
    /// promotion. This test covers the pieces that are put on along the way.
    /// </summary>
    [Fact]
    public void Equipment_added_by_an_instant_promotion_counts_toward_missions()
    {
        HeroDevelopData hero = PrepareHeroes()[1];
        List<int> equipment = GetEquipment(hero);
        _player.Edit(game => equipment.ForEach(item => game.GiveItem(item, 1)));

        _player.Send(new() { setHeroAutoQualityUp = new() { heroId = hero.m_Uid } });
        // Compares the total instead of a difference. That works because the equipment that
        // PrepareHeroes writes straight into the save isn't reported as worn.
        Assert.Equal(equipment.Count, GetMissionCount(MissionKind.ItemsWorn));
    }

    [Fact]
    public void Fragments_can_be_exchanged_and_combined_into_a_new_hero()
    {
        HeroDevelopData hero = PrepareHeroes()[0];
        RoleListConfig newHero = FindNewHero();
        CheckDeals(
            new(() => new() { setHeroFragment = new() { mHeroId = hero.m_RoleID, exchangeNum = 2 } })
            {
                // The price grows with the number of fragments: at a rate of 3, two fragments of
                // the hero would cost 6 universal ones.
                Price = $"{ProgressionRules.UniversalFragment};{2 * hero.m_FragmentExchangeRate}",
                GetGain = _ => $"{hero.m_FragmentID};2",
            },
            new(() => new() { setHeroMerge = new() { mHeroId = newHero.RoleID } })
            {
                // A hero appears among the changes like an item, with its role ID and the amount
                // 1.
                Price = $"{newHero.FragmentID};{ProgressionRules.GetFragmentsToCompose(_config, newHero)}",
                GetGain = _ => $"{newHero.RoleID};1",
                Mission = MissionKind.Heroes,
            });
    }

    [Fact]
    public void Leveling_up_and_drawing_draugs_costs_the_displayed_price()
    {
        HeroDevelopData hero = PrepareHeroes()[1];
        int essenceExp = _config.GetItemListConfig(Essence)!.DraugExp;
        // Heroes need a promotion to unlock draugs.
        _player.Edit(game => game.FindHero(hero.m_Uid)!.qualityLevel = 1);
        // The prices follow rows 1, 2 and 3 although a draug is kept in between, so keeping one
        // must not reset the count of draws. Keeping is free and must add 0 to the mission,
        // because the draw has already counted.
        CheckDeals(
            new(() => new() { setHeroDraugUp = new() { heroId = hero.m_Uid, itemList = { GetStack(Essence) } } })
            {
                Price = $"{Essence};1|{Coins};{_config.DraugLevels.GetExpPrice(0, essenceExp)}",
            },
            new(DrawDraug) { Price = $"{RunesOfChange};{GetPrices(1).DraugRinseCon}", Mission = MissionKind.Draugs },
            new(DrawDraug) { Price = $"{RunesOfChange};{GetPrices(2).DraugRinseCon}", Mission = MissionKind.Draugs },
            new(KeepDraug) { Mission = MissionKind.Draugs, MissionCount = 0 },
            new(DrawDraug) { Price = $"{RunesOfChange};{GetPrices(3).DraugRinseCon}", Mission = MissionKind.Draugs },
            new(KeepDraug) { Mission = MissionKind.Draugs, MissionCount = 0 });

        ClientMessage DrawDraug() => new() { setHeroDraugRinse = new() { heroId = hero.m_Uid, gridId = 1 } };

        ClientMessage KeepDraug()
        {
            // The offered draug exists only after a draw. Its ID is looked up when the request is
            // created, so a KeepDraug deal must directly follow a DrawDraug deal.
            int draug = _player.Get(game => game.Save.OfferedDraug!.Draug.draugId);
            return new() { setHeroDraugRinseSave = new() { draugId = draug } };
        }
    }

    [Fact]
    public void Hero_inheritance_costs_a_card_or_diamonds_and_returns_the_equipment()
    {
        HeroDevelopData[] heroes = PrepareHeroes();
        // The first hero inherits from the draug hero, and the new hero from the other one. Using
        // two separate pairs keeps the first inheritance from affecting the second.
        HeroDevelopData hero = heroes[0], draugHero = heroes[1], otherHero = heroes[2];
        RoleListConfig newHero = FindNewHero();
        int equipment = GetEquipment(hero)[1];
        int essenceExp = _config.GetItemListConfig(Essence)!.DraugExp;
        // Serves first as the price for improving the draug, and then as part of the gain, because
        // the inheritance must give back everything that was spent on it.
        string draugPrice = $"{Essence};1|{Coins};{_config.DraugLevels.GetExpPrice(0, essenceExp)}";
        _player.Edit(game =>
        {
            // Heroes can only inherit from those of a higher quality.
            game.FindHero(draugHero.m_Uid)!.qualityLevel = 1;
            // The other hero must come without equipment, because its inheritance is expected to
            // return nothing. The first hero wears one piece, so that there is something to give
            // back.
            game.FindHero(otherHero.m_Uid)!.equipList.Clear();
            game.FindHero(hero.m_Uid)!.equipList.Add(new Equip { orderId = 2, configId = equipment });
            game.GiveItem(newHero.RoleID, 1);
        });
        // Giving the role ID has added a hero to the save. Requests name heroes by their own ID,
        // which is known only after that edit.
        int newHeroId = _player.Get(game => game.Save.Heroes.Find(owned => owned.mHeroId == newHero.RoleID)!.heroId);
        // The order matters. The draug must have been improved before there is anything to refund,
        // and the first inheritance must use up the card, so that the second one has to be paid in
        // diamonds.
        CheckDeals(
            new(() => new() { setHeroDraugUp = new() { heroId = draugHero.m_Uid, itemList = { GetStack(Essence) } } })
            {
                Price = draugPrice,
            },
            new(() => new() { setHeroExtend = new() { heroId1 = draugHero.m_Uid, heroId2 = hero.m_Uid } })
            {
                Price = $"{ProgressionRules.InheritanceCard};1",
                GetGain = _ => $"{equipment};1|{draugPrice}",
            },
            // Without a card, the inheritance costs diamonds.
            new(() => new() { setHeroExtend = new() { heroId1 = otherHero.m_Uid, heroId2 = newHeroId } })
            {
                Price = $"{Diamonds};500",
            });
    }

    /// <summary>
    /// The consumed soldiers are written as a gain of -1 instead of as a part of the price.
    /// CheckDeals would otherwise try to set their amount, although the request needs these
    /// particular soldiers.
    /// </summary>
    [Fact]
    public void Improving_soldiers_costs_coins_and_other_soldiers()
    {
        // Soldiers in a team can't be consumed, so the team is replaced before any are used up.
        _player.Edit(game => game.Save.Teams[0] = FormationData.Create(1).Team);
        // Relies on the order of the soldiers that a new player has: the first two must be of the
        // same kind, because only such a soldier can be used for a star.
        List<Warrior> soldiers = _player.Get(game => game.Save.Soldiers);
        Warrior soldier = soldiers[0], sameKind = soldiers[1], other = soldiers[2];
        int oldStars = soldier.starLevel;
        int exp = ProgressionRules.GetExpFromSoldier(_config, _config.GetSoldierConfigByID(other.mWarriorId)!, 1, 1);
        ExpCurve levels = _config.GetSoldierExpCurve(1);
        CheckDeals(
            new(() => new() { setWarriorStarUp = new() { warriorId = soldier.warriorId, warriorList = { sameKind } } })
            {
                Price = _config.GetSoldierStarUpConfigBySoldierIDStar(soldier.mWarriorId, 2)!.ConsumeList,
                GetGain = _ => $"{sameKind.mWarriorId};-1",
                Mission = MissionKind.SoldierStars,
            },
            new(() => new() { setWarriorLevelUp = new() { warriorId = soldier.warriorId, warriorList = { other } } })
            {
                Price = $"{Coins};{levels.GetExpPrice(0, exp)}",
                GetGain = _ => $"{other.mWarriorId};-1",
            });

        // The soldier has received all the experience of the soldier that it consumed.
        Warrior improved = _player.Get(game => game.Save.Soldiers.Find(owned => owned.warriorId == soldier.warriorId)!);
        Assert.Equal(oldStars + 1, improved.starLevel);
        // The soldier keeps only the experience beyond its level, so the start of the level is
        // added back. If it consumed 250 and reached a level that starts at 200, it would show 50.
        Assert.Equal(exp, levels.GetLevelStartExp(improved.level) + improved.exp);
    }

    /// <summary>
    /// The player can afford everything here, so a refusal can't come from the price. Each case
    /// must fail with its own result code and leave the player unchanged.
    /// </summary>
    [Fact]
    public void Rich_player_cannot_buy_anything_that_is_locked()
    {
        _player.Edit(GiveEverything);
        Hero hero = _player.Get(game => game.Save.Heroes[0]);
        Warrior soldierInTeam = _player.Get(game => game.Save.Soldiers.Find(soldier => game.IsInTeam(soldier.warriorId))!);
        // This soldier has the same kind as the one in the team but is a different one. The team
        // is then the only reason to refuse the first star request, and the soldier consuming
        // itself the reason for the second.
        Warrior soldier = _player.Get(game => game.Save.Soldiers.Find(other =>
            other.mWarriorId == soldierInTeam.mWarriorId && other.warriorId != soldierInTeam.warriorId)!);
        // Takes the last skill in the hero's list, which a hero without promotions hasn't unlocked
        // yet.
        int lockedSkill = CityUtil.GetIntInt(_config.GetRoleListConfig4ID(hero.mHeroId)!.AutoSkillList).Last().m_Value;
        // Takes the last collectable hero of the table. The player must not own it, or its
        // fragments and avatar would no longer be refused.
        int missingHero = _config.RoleListConfigs.Value!.Values
            .Last(role => role.Type == ProgressionRules.CollectableHero).RoleID;
        int dungeon = CampaignRules.GetDungeons(_config).First().DungeonID;
        (ClientMessage Request, RESULT Result)[] cases =
        [
            (new() { setHeroSkillUp = new() { heroId = hero.heroId, mSkillId = lockedSkill } }, RESULT.FAIL_HERO_NOT_SKILL),
            (new() { setHeroMerge = new() { mHeroId = hero.mHeroId } }, RESULT.FAIL_HERO_EXIST),
            (new() { setHeroQualityUp = new() { heroId = hero.heroId } }, RESULT.FAIL_HERO_NOT_UPMAX),
            (new() { setHeroFragment = new() { mHeroId = missingHero, exchangeNum = 1 } }, RESULT.RESULT_FAIL_PARAM),
            (new() { setHeroDraugRinse = new() { heroId = hero.heroId, gridId = 1 } }, RESULT.FAIL_DRAUG_UNLOCK),
            (new() { setWarriorStarUp = new() { warriorId = soldier.warriorId, warriorList = { soldierInTeam } } },
                RESULT.FAIL_WARRIOR_NO_USER),
            (new() { setWarriorStarUp = new() { warriorId = soldier.warriorId, warriorList = { soldier } } },
                RESULT.FAIL_WARRIOR_NO_USE_SELF),
            (new() { setAvatar = new() { avatarId = missingHero } }, RESULT.FAIL_AVATAR_FRAME_NOT_GET),
            (new() { getVipLevelGift = new() { vipLevel = 1 } }, RESULT.VIP_FAIL_LEVEL_NO_ENOUGH),
            (new() { getPveStarReward = new() { dungeonId = dungeon, rewardId = 1 } }, RESULT.SCENE_FAIL_REWARD_CONDITION),
            (new() { getPveNodeReward = new() { dungeonId = dungeon, nodeId = 1 } }, RESULT.SCENE_FAIL_REWARD_CONDITION),
            (new() { setDaysSale = new() { instanceId = 38 } }, RESULT.NEWBIE_ACTIVITY_FAIL_TIMEOUT),
            (new() { getDaysActivityReward = new() { instanceId = 31 } }, RESULT.NEWBIE_ACTIVITY_FAIL_NO_FINISH),
            (new() { luckyDraw = new() { type = LuckyPool.Heroes, num = 10, is_free = LUCKY_DRAW_IS_FREE.FREE } },
                RESULT.RESULT_FAIL_TIMES),
        ];
        foreach ((ClientMessage request, RESULT expectedResult) in cases)
        {
            string name = GetName(request);
            string changes = _player.SendAndGetChanges(request, out ServerMessage message);
            // A reply field has the name of its request plus "Reply", such as setAvatarReply for
            // setAvatar. First throws if no such field exists, so a wrong name can't pass
            // unnoticed.
            var reply = (IReply)Envelopes.Replies.First(field => field.Name == name + "Reply").Get(message)!;
            Assert.Equal((name, expectedResult, ""), (name, reply.result, changes));
        }
    }

    /// <summary>Gives the player a lot of all currencies and items, but no VIP points, heroes or soldiers.</summary>
    private static void GiveEverything(GameSession game)
    {
        foreach ((int id, ItemListConfig item) in game.Config.ItemListConfigs.Value!)
        {
            // Heroes and soldiers are in the item table as well. Giving them would unlock the
            // missing hero, and VIP points would raise the VIP level, so some of the expected
            // refusals would turn into purchases.
            bool isUnit = item.Type is (int)ItemBase.ItemType.Hero or (int)ItemBase.ItemType.Soldier;
            if (!isUnit && id != VipPoints) SetAmount(game, id, 10_000_000);
        }
    }

    /// <summary>Simulates a month of progress, and then takes away the currencies that the tests pay with.</summary>
    private void SimulateProgress() => _player.Edit(game =>
    {
        game.SimulateProgress(30);
        foreach (int currency in (int[])[Diamonds, Tickets, TitanVigor, SkillPoints]) SetAmount(game, currency, 0);
    });

    /// <summary>
    /// Prepares three heroes: a new one, and two at the maximum level. The last one also wears a full set of equipment and is
    /// about to reach the highest quality.
    /// </summary>
    private HeroDevelopData[] PrepareHeroes()
    {
        HeroDevelopData[] heroes = [];
        _player.Edit(game =>
        {
            game.Save.Items.Clear();
            // An inheritance without a card is paid in diamonds. If the player kept 500 of them,
            // the deal with the missing card would succeed instead of being refused.
            SetAmount(game, Diamonds, 0);
            game.Save.Teams[0] = FormationData.Create(1).Team;

            // The maximum level depends on the quality.
            Hero equippedHero = game.Save.Heroes[2];
            equippedHero.qualityLevel = _config.GetTopQualityByRoleId(equippedHero.mHeroId) - 1;
            foreach (Hero hero in game.Save.Heroes.Skip(1)) hero.level = HeroRules.GetExpCurve(game, hero).MaxLevel;
            // The data is created after quality and level have been set, so the prices that the
            // tests read from it belong to the prepared heroes.
            heroes = [.. game.Save.Heroes.Select(hero => new HeroDevelopData(hero, game.HeroOwner))];

            List<int> equipment = GetEquipment(heroes[2]);
            // Slots are numbered from 1, so the piece at index 0 goes into slot 1.
            for (int i = 0; i < equipment.Count; i++)
                equippedHero.equipList.Add(new Equip { orderId = i + 1, configId = equipment[i] });
        });
        return heroes;
    }

    /// <summary>Returns a hero that the player doesn't have yet.</summary>
    private RoleListConfig FindNewHero()
    {
        // Collects role IDs, not the IDs of the player's own heroes, because they are compared
        // with the rows of the role table.
        HashSet<int> owned = _player.Get<HashSet<int>>(game => [.. game.Save.Heroes.Select(hero => hero.mHeroId)]);
        return _config.RoleListConfigs.Value!.Values.First(role =>
            role.Type == ProgressionRules.CollectableHero && !owned.Contains(role.RoleID));
    }

    /// <summary>Returns the equipment that a hero needs for the first promotion.</summary>
    private List<int> GetEquipment(HeroDevelopData hero) =>
        CityUtil.GetInt(_config.GetRoleQualityUpConfigByRoleIDQuality(hero.m_RoleID, 0)!.EquipList);

    /// <summary>Returns one item from the player's bag, for a request. Its ID is 0 if the player has none.</summary>
    private Item GetStack(int configId) => new()
    {
        instanceId = _player.Get(game => game.Save.Items.Find(item => item.configId == configId)?.instanceId ?? 0),
        count = 1,
    };

    /// <summary>Checks that each deal is refused if any part of the price is missing, and accepted for the exact price.</summary>
    private void CheckDeals(params Deal[] deals)
    {
        foreach (Deal deal in deals)
        {
            // The price is formatted and parsed again to get one part for each ID. SetAmounts sets
            // absolute amounts, so with "5;6|5;6" the player would otherwise have 6 instead of 12.
            List<IntInt> price = CityUtil.GetIntInt(ServerGame.FormatItems(CityUtil.GetIntInt(deal.Price)));
            // An empty price has no parts, so a free deal goes straight to the purchase.
            foreach (IntInt part in price) CheckRefusal(deal, price, missingPart: part);
            CheckPurchase(deal, price);
        }
    }

    /// <summary>Checks that a deal is refused if one currency or item is missing from the price.</summary>
    private void CheckRefusal(Deal deal, List<IntInt> price, IntInt missingPart)
    {
        SetAmounts(price);
        // Takes away a single unit, so a price of 500 is tried with 499. The other parts stay
        // complete, which leaves this one as the only reason for the refusal.
        _player.Edit(game => SetAmount(game, missingPart.m_Key, missingPart.m_Value - 1));

        // The request is created after the amounts are set, because it can contain the ID of a
        // stack that exists only since then.
        ClientMessage request = deal.Request();
        string name = GetName(request);
        // The name is compared with itself so that a failed test shows which request it was. An
        // empty text means that the player's belongings haven't changed.
        Assert.Equal((name, ""), (name, _player.SendAndGetChanges(request)));
    }

    /// <summary>Checks what a deal costs, what the player gets for it, and whether missions count it.</summary>
    private void CheckPurchase(Deal deal, List<IntInt> price)
    {
        SetAmounts(price);
        // Counted before the purchase, since progress or earlier deals can already have advanced
        // the mission.
        int missionCount = GetMissionCount(deal.Mission);
        ClientMessage request = deal.Request();
        string name = GetName(request);
        string changes = _player.SendAndGetChanges(request, out ServerMessage reply);

        IEnumerable<IntInt> cost = price.Select(part => new IntInt(part.m_Key, -part.m_Value));
        // Costs are negative gains, so both can be formatted together. The comparison covers the
        // whole text, so an unexpected extra change fails the test as well.
        string expectedChanges = ServerGame.FormatItems(cost.Concat(CityUtil.GetIntInt(deal.GetGain(reply))));
        Assert.Equal((name, expectedChanges), (name, changes));

        if (deal.Mission == default) return;

        Assert.Equal((name, deal.MissionCount), (name, GetMissionCount(deal.Mission) - missionCount));
    }

    /// <summary>
    /// Single requires that a message contains exactly one request. Otherwise the changes couldn't
    /// be attributed to one deal.
    /// </summary>
    private static string GetName(ClientMessage request) => Envelopes.GetRequests(request).Single().Name;

    private int GetMissionCount(MissionKind kind) => _player.Get(game => MissionCounts.GetMissionCount(game, kind, subject: 0));

    private void SetAmounts(List<IntInt> items) =>
        _player.Edit(game => items.ForEach(item => SetAmount(game, item.m_Key, item.m_Value)));

    /// <summary>
    /// Sets an absolute amount by giving the difference, which is negative if the player has too
    /// much: to get from 30 to 10, it gives -20.
    /// </summary>
    private static void SetAmount(GameSession game, int id, int amount)
    {
        if (game.IsCurrency(id)) game.Give((CURRENCY_TYPE)id, amount - game.Amount((CURRENCY_TYPE)id));
        else game.GiveItem(id, amount - game.GetItemCount(id));
    }

    /// <param name="times">Number of the purchase on that day, starting at 1.</param>
    private CommonTimeConsumeConfig GetPrices(int times) => _config.GetTimeConsumeConfigByTimes(times)!;

    /// <summary>
    /// The rows are joined unchanged, so each one already has to be in the format of a price.
    /// </summary>
    private string GetChestContents(int chest) =>
        string.Join('|', _config.GetChestOutputByItemID(chest).Values.Select(row => row.ItemID));

    /// <summary>
    /// A missing list counts as empty, so a reply without items means that no gain is expected.
    /// </summary>
    private static string FormatItems(IEnumerable<Item>? items) =>
        ServerGame.FormatItems((items ?? []).Select(item => new IntInt(item.configId, item.count)));

    /// <summary>Something that the player can buy. Prices and gains have the format of the tables.</summary>
    /// <param name="Request">Creates the request.</param>
    private sealed record Deal(Func<ClientMessage> Request)
    {
        /// <summary>
        /// Empty for a free deal, for which no refusal is checked.
        /// </summary>
        public string Price { get; init; } = "";

        /// <summary>Returns the expected gain, which can depend on the reply.</summary>
        public Func<ServerMessage, string> GetGain { get; init; } = _ => "";

        /// <summary>The kind of mission that the deal counts toward, if any.</summary>
        public MissionKind Mission { get; init; }

        /// <summary>How much progress the deal adds to the mission.</summary>
        public int MissionCount { get; init; } = 1;
    }
}
