using Client;
using Common;
using Server;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

/// <summary>Checks the price and the gain of everything that players can buy.</summary>
public sealed class DealTests : IDisposable
{
    private const int Diamonds = (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND,
        Tickets = (int)CURRENCY_TYPE.CURRENCY_TYPE_ARENA_TICKET, TitanVigor = (int)CURRENCY_TYPE.CURRENCY_TYPE_TITANS_VIGOR,
        SkillPoints = (int)CURRENCY_TYPE.CURRENCY_TYPE_SKILL_POINTS, VipPoints = (int)CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP,
        Coins = (int)CURRENCY_TYPE.CURRENCY_TYPE_MONEY, RunesOfChange = (int)CURRENCY_TYPE.CURRENCY_TYPE_RINSE_POINTS;
    private const int VipCoin = 1401, Book = 1101, Essence = 1111, Farm = 11, Camp = 8;

    private readonly ConfigDataMgr _config = new();
    private readonly ServerGame _player = new();

    public void Dispose() => _player.Dispose();

    [Fact]
    public void Purchases_cost_the_shown_price_and_nothing_is_sold_for_less()
    {
        int node = 0, farm = 0;
        ArenaDanGradingConfig grade = null!;
        _player.Edit(game =>
        {
            game.SimulateProgress(30);
            foreach (int currency in (int[])[Diamonds, Tickets, TitanVigor, SkillPoints]) SetAmount(game, currency, 0);
            farm = game.Save.City.Buildings.First(building => building.buildingId == Farm).id;
            node = CampaignRules.GetDungeons(_config).First().DungeonID;
            grade = ArenaRanks.Grade(_config, game.Save.Arena.Cups);
        });
        VipPrivilegeConfig vip = _config.GetVIPLevelConfigByLevel(1)!;
        NewbieActivityContentCommodityConfig offer = _config.NewbieActivityContentCommodityConfigs.Value!.Values.First();
        int level = _player.Get(game => game.Save.City.Buildings.Find(building => building.id == farm)!.level);
        NewSceneNodeListConfig fight = CampaignRules.GetNodes(_config, node)[1];
        CheckDeals(
            new(() => new() { getPveBattleReward = new() { dungeonId = node, nodeId = 1, star = 3 } }, fight.Consume,
                answer => FormatItems(answer.getPveBattleRewardReply?.itemList), MissionKind.BattlesWon),
            new(() => new() { getPveFastReward = new() { dungeonId = node, nodeId = 1, times = 2 } },
                $"{fight.Consume}|{fight.Consume}|{CampaignRules.SweepTicket};2",
                answer => answer.getPveFastRewardReply is not { } swept ? "" : ServerGame.FormatItems(
                    swept.allItemList.SelectMany(found => found.item).Select(item => new IntInt(item.configId, item.count))
                        .Concat(swept.allCurrencyList.SelectMany(found => found.currency)
                            .Select(found => new IntInt((int)found.type, found.num)))),
                MissionKind.Swept, 2),
            new(() => new() { getPveBattleRewardforNew = new() { dungeonId = node, nodeId = 1, star = 3 } }, "",
                answer => FormatItems(answer.getPveBattleRewardforNewReply!.itemList)),
            new(() => new() { getDailyBattleReward = new() { dungeonType = 1, star = 3 } }, TrialPrice(),
                answer => FormatItems(answer.getDailyBattleRewardReply?.itemList), MissionKind.TrialsWon),
            new(() => new() { getPlayerBuildingReward = new() { buildingId = (int)EMBuildingType.AdvBuilding } }, "",
                answer => ServerGame.FormatItems(
                    answer.getPlayerBuildingRewardReply!.itemList.Select(item => new IntInt(item.configId, item.count))),
                MissionKind.SongsHeard),
            Draw(10), Draw(1),
            new(() => new() { getVipLevelGift = new() { vipLevel = 1 } }, $"{Diamonds};{vip.PayBoxPrice}",
                _ => GetChestContents(vip.PayBox)),
            new(() => new() { setVipExp = new() { configId = VipCoin } }, $"{Diamonds};50", _ => $"{VipPoints};50"),
            new(() => new() { setVipExp = new() { configId = VipCoin, count = 3 } }, $"{VipCoin};3", _ => $"{VipPoints};150"),
            new(() => new() { setDaysSale = new() { instanceId = offer.GoodsId } }, offer.NewCost, _ => offer.ItemNum),
            new(() => new() { setNickname = new() { nickname = "Newcomer" } }, ""),
            new(() => new() { setNickname = new() { nickname = "Wanderer" } },
                $"{Diamonds};{_config.GetCoefficient("PlayerRenameConsume")}"),
            new(() => new() { buySkillPoint = new() }, GetPrices(1).SkillPointsBuy, _ => $"{SkillPoints};20"),
            new(() => new() { buySkillPoint = new() }, GetPrices(2).SkillPointsBuy, _ => $"{SkillPoints};20"),
            new(() => new() { easyBuy = new() { type = EASY_BUY_TYPE.PVP_VIGOR } }, GetPrices(1).PVPStaminaBuy, _ => $"{Tickets};1"),
            new(() => new() { easyBuy = new() { type = EASY_BUY_TYPE.PVP_VIGOR } }, GetPrices(2).PVPStaminaBuy, _ => $"{Tickets};1"),
            new(() => new() { easyBuy = new() { type = EASY_BUY_TYPE.ALLIANCE_BOSS_VIGOR } },
                GetPrices(1).TitanStaminaBuy, _ => $"{TitanVigor};1"),
            new(() => new() { refreshAllianceMission = new() }, GetPrices(1).AllianceTaskRefresh),
            new(() => new() { refreshAllianceMission = new() }, GetPrices(2).AllianceTaskRefresh),
            new(() => new() { setUnLockBuildingQueue = new() { queueId = 2 } },
                _config.CityBuildingQueueConfigs.Value![2]!.UnlockCost),
            new(() => new() { setBuildingPower = new() { instanceId = farm } },
                _config.GetBuildingLevelConfigByIDLv(Farm, level)!.DoubleConsume),
            new(() => new() { getPvpTarget = new() { type = 2 } }, $"{Tickets};{grade.RefreshConsume}"),
            new(() => new() { getPvp = new() }, $"{Tickets};{grade.ChallengeConsume}"),
            new(() => new() { getPvpReward = new() { pvpId = _player.Get(game => game.Save.Arena.Granted), isWin = 1 } }, "",
                answer => FormatItems(answer.getPvpRewardReply!.itemList), MissionKind.ArenaWon),
            new(() => new() { getAllianceTitanBattle = new() }, $"{TitanVigor};1", Counts: MissionKind.TitanFought),
            new(() => new() { setAllianceQuit = new() }, ""),
            new(() => new() { setAllianceCreate = new() { allianceName = "Nightwatch" } },
                $"{Diamonds};{_config.GetCoefficient("AllianceCreateConsume")}"));

        // The next price depends on today's purchases, so they are sent again after a restart.
        _player.Restart();
        Assert.Equal("Wanderer", _player.Send(new() { login = new() }).loginReply!.user!.nickname);
        Assert.Equal(2, _player.Send(new() { getHeroSkillCdInfo = new() }).getHeroSkillCdInfoReply!.skillPointBuyNum);
        Assert.Equal(2, _player.Send(new() { getAllianceMissions = new() }).getAllianceMissionsReply!.useFreeNum);
        Assert.Equal(
            [(EASY_BUY_TYPE.PVE_VIGOR, 0), (EASY_BUY_TYPE.PVP_VIGOR, 2), (EASY_BUY_TYPE.ALLIANCE_BOSS_VIGOR, 1)],
            _player.Send(new() { easyBuyInfo = new() }).easyBuyInfoReply!.easyBuyList.Select(pack => (pack.type, pack.buyNum)));

        string TrialPrice()
        {
            DailyDungeon trial = _player.Send(new() { getDailyDungeon = new() }).getDailyDungeonReply!.dungeonList[0];
            return _config.DailyRaidConfigs.Value![trial.dungeonType]![trial.dungeonID][trial.nodeId].Consume;
        }

        Deal Draw(int times)
        {
            LuckyDrawConfig pool = _config.LuckyDrawConfigs.Value![LuckyPool.Heroes]!.Values.First();
            IntInt price = LuckyPool.GetPrice(pool, times, _ => times);
            return new(
                () => new() { luckyDraw = new() { type = LuckyPool.Heroes, num = times } }, $"{price.m_Key};{price.m_Value}",
                answer => ServerGame.FormatItems(
                    answer.luckyDrawReply!.itemList.Select(drawn => new IntInt(drawn.configId, drawn.count))),
                MissionKind.CardsDrawn, times);
        }
    }

    [Fact]
    public void Improving_heroes_and_soldiers_costs_the_shown_price()
    {
        HeroDevelopData[] heroes = [];
        List<Warrior> soldiers = [];
        int camp = 0;
        _player.Edit(game =>
        {
            game.Save.Items.Clear();
            SetAmount(game, Diamonds, 0);
            game.Save.Teams[0] = FormationData.Create(1).Team;
            soldiers = game.Save.Soldiers;
            camp = game.Save.City.Buildings.First(building => building.buildingId == Camp).id;
            // One hero has the maximum level. Another one also wears a full set of equipment, and is about to reach the highest
            // quality.
            Hero best = game.Save.Heroes[2];
            best.qualityLevel = _config.GetTopQualityByRoleId(best.mHeroId) - 1;
            foreach (Hero top in game.Save.Heroes.Skip(1)) top.level = HeroRules.GetExpCurve(game, top).MaxLevel;
            heroes = [.. game.Save.Heroes.Select(hero => new HeroDevelopData(hero, game.HeroOwner))];
            game.Save.Heroes[2].equipList.AddRange(
                Set(heroes[2]).Select((piece, i) => new Equip { orderId = i + 1, configId = piece }));
        });
        (HeroDevelopData hero, HeroDevelopData ready) = (heroes[0], heroes[1]);
        ExpCurve levels = _config.GetHeroLevels(hero.m_Rating, 0);
        int taught = _config.GetItemListConfig(Book)!.HeroExp, fed = _config.GetItemListConfig(Essence)!.DraugExp;
        RoleListConfig friend = _config.RoleListConfigs.Value!.Values.First(role =>
            role.Type == ProgressionRules.CollectableHero && Array.TrueForAll(heroes, known => known.m_RoleID != role.RoleID));
        (Warrior soldier, Warrior twin, Warrior other) = (soldiers[0], soldiers[1], soldiers[2]);
        CityBuildingTrainingCampConfig unit = _config.GetTrainingDicByType(Camp).Values.First();
        int worth = ProgressionRules.GetExpFromSoldier(_config, _config.GetSoldierConfigByID(other.mWarriorId)!, 1, 1);
        CheckDeals(
            new(() => new() { setHeroLevelUp = new() { heroId = hero.m_Uid, itemList = { Stack(Book) } } },
                $"{Book};1|{Coins};{levels.GetPrice(0, taught)}", Counts: MissionKind.HeroLevels, 
                Times: levels.LevelAt(taught) - 1),
            new(() => new() { setHeroStarUp = new() { heroId = hero.m_Uid } },
                $"{hero.m_FragmentID};{hero.StarUpFragmentNeeds}|{Coins};{hero.StarUpConsume}", Counts: MissionKind.HeroStars),
            new(() => new() { setHeroSkillUp = new() { heroId = hero.m_Uid, mSkillId = hero.m_ActiveSkill!.m_SkillID } },
                $"{SkillPoints};1|{Coins};{hero.m_ActiveSkill!.m_LevelUpCost}", Counts: MissionKind.SkillLevels),
            new(() => new() { setHeroEquip = new() { heroId = hero.m_Uid, gridId = 2, itemId = Stack(Set(hero)[1]).instanceId } },
                $"{Set(hero)[1]};1", Counts: MissionKind.ItemsWorn),
            new(() => new() { setHeroFragment = new() { mHeroId = hero.m_RoleID, exchangeNum = 2 } },
                $"{ProgressionRules.UniversalFragment};{2 * hero.m_FragmentExchangeRate}", _ => $"{hero.m_FragmentID};2"),
            new(() => new() { setHeroMerge = new() { mHeroId = friend.RoleID } },
                $"{friend.FragmentID};{ProgressionRules.GetFragmentsToCompose(_config, friend)}", _ => $"{friend.RoleID};1",
                MissionKind.Heroes),
            new(() => new() { setHeroAutoQualityUp = new() { heroId = ready.m_Uid } },
                string.Join('|', Set(ready).Select(piece => $"{piece};1")), Counts: MissionKind.HeroQualities),
            new(() => new() { setHeroQualityUp = new() { heroId = heroes[2].m_Uid } }, "", Counts: MissionKind.HeroQualities),
            new(() => new() { setHeroDraugUp = new() { heroId = ready.m_Uid, itemList = { Stack(Essence) } } },
                $"{Essence};1|{Coins};{_config.DraugLevels.GetPrice(0, fed)}"),
            new(() => new() { setHeroDraugRinse = new() { heroId = ready.m_Uid, gridId = 1 } },
                $"{RunesOfChange};{GetPrices(1).DraugRinseCon}"),
            new(() => new() { setHeroDraugRinse = new() { heroId = ready.m_Uid, gridId = 1 } },
                $"{RunesOfChange};{GetPrices(2).DraugRinseCon}"),
            new(() => new() { setHeroDraugRinseSave = new() { draugId = DrawnDraug() } }, "", Counts: MissionKind.Draugs),
            // A second draug replaces the first one.
            new(() => new() { setHeroDraugRinse = new() { heroId = ready.m_Uid, gridId = 1 } },
                $"{RunesOfChange};{GetPrices(3).DraugRinseCon}"),
            new(() => new() { setHeroDraugRinseSave = new() { draugId = DrawnDraug() } }, "",
                Counts: MissionKind.Draugs, Times: 0),
            new(() => new() { setWarriorStarUp = new() { warriorId = soldier.warriorId, warriorList = { twin } } },
                _config.GetSoldierStarUpConfigBySoldierIDStar(soldier.mWarriorId, 2)!.ConsumeList,
                _ => $"{twin.mWarriorId};-1", MissionKind.SoldierStars),
            new(() => new() { setWarriorLevelUp = new() { warriorId = soldier.warriorId, warriorList = { other } } },
                $"{Coins};{_config.GetSoldierLevels(1).GetPrice(0, worth)}", _ => $"{other.mWarriorId};-1"),
            new(() => new() { setPlayerBuildingWork = new() { instanceId = camp, workId = unit.TrainingItem, count = 1 } },
                unit.TrainConsume),
            new(() => new() { cancelBuildingWork = new() { instanceId = camp } }, "", _ => unit.TrainConsume),
            new(() => new() { setHeroExtend = new() { heroId1 = ready.m_Uid, heroId2 = hero.m_Uid } },
                $"{ProgressionRules.InheritanceCard};1",
                _ => $"{Set(hero)[1]};1|{Essence};1|{Coins};{_config.DraugLevels.GetPrice(0, fed)}"),
            // Without a card, it costs diamonds.
            new(() => new() { setHeroExtend = new() { heroId1 = heroes[2].m_Uid, heroId2 = IdOf(friend) } }, $"{Diamonds};500"));

        _player.Edit(game => Assert.Equal(
            (hero.m_Stars + 1, 2, soldier.starLevel + 1),
            (game.FindHero(hero.m_Uid)!.starLevel, game.FindHero(hero.m_Uid)!.skillList.Single().level,
                game.Save.Soldiers.Find(grown => grown.warriorId == soldier.warriorId)!.starLevel)));
        // The soldier has received all the experience of the other one.
        _player.Edit(game =>
        {
            Warrior grown = game.Save.Soldiers.Find(grown => grown.warriorId == soldier.warriorId)!;
            Assert.Equal(worth, _config.GetSoldierLevels(1).GetStartExp(grown.level) + grown.exp);
        });

        int DrawnDraug() => _player.Get(game => game.Save.OfferedDraug!.Draug.draugId);
        int IdOf(RoleListConfig role) => _player.Get(game => game.Save.Heroes.Find(held => held.mHeroId == role.RoleID)!.heroId);

        List<int> Set(HeroDevelopData hero) =>
            CityUtil.GetInt(_config.GetRoleQualityUpConfigByRoleIDQuality(hero.m_RoleID, 0)!.EquipList);

        Item Stack(int item) => new()
        {
            instanceId = _player.Get(game => game.Save.Items.Find(held => held.configId == item)?.instanceId ?? 0), count = 1,
        };
    }

    [Fact]
    public void Locked_things_cannot_be_bought_at_any_price()
    {
        Hero hero = null!;
        Warrior fighting = null!, free = null!;
        _player.Edit(game =>
        {
            foreach (int thing in game.Config.ItemListConfigs.Value!.Keys)
                if (thing is not VipPoints && game.Config.GetItemListConfig(thing)!.Type is not
                    ((int)ItemBase.ItemType.Hero or (int)ItemBase.ItemType.Soldier)) SetAmount(game, thing, 10_000_000);
            hero = game.Save.Heroes[0];
            fighting = game.Save.Soldiers.Find(soldier => game.IsInTeam(soldier.warriorId))!;
            free = game.Save.Soldiers.Find(soldier => soldier.mWarriorId == fighting.mWarriorId && soldier != fighting)!;
        });
        RoleListConfig role = _config.GetRoleListConfig4ID(hero.mHeroId)!, stranger = _config.RoleListConfigs.Value!.Values.Last(
            other => other.Type == ProgressionRules.CollectableHero);
        int locked = CityUtil.GetIntInt(role.AutoSkillList).Last().m_Value;
        int dungeon = CampaignRules.GetDungeons(_config).First().DungeonID;
        (ClientMessage Request, RESULT Refusal)[] cases =
        [
            (new() { setHeroSkillUp = new() { heroId = hero.heroId, mSkillId = locked } }, RESULT.FAIL_HERO_NOT_SKILL),
            (new() { setHeroMerge = new() { mHeroId = hero.mHeroId } }, RESULT.FAIL_HERO_EXIST),
            (new() { setHeroQualityUp = new() { heroId = hero.heroId } }, RESULT.FAIL_HERO_NOT_UPMAX),
            (new() { setHeroFragment = new() { mHeroId = stranger.RoleID, exchangeNum = 1 } }, RESULT.RESULT_FAIL_PARAM),
            (new() { setHeroDraugRinse = new() { heroId = hero.heroId, gridId = 1 } }, RESULT.FAIL_DRAUG_UNLOCK),
            (new() { setWarriorStarUp = new() { warriorId = free.warriorId, warriorList = { fighting } } },
                RESULT.FAIL_WARRIOR_NO_USER),
            (new() { setWarriorStarUp = new() { warriorId = free.warriorId, warriorList = { free } } },
                RESULT.FAIL_WARRIOR_NO_USE_SELF),
            (new() { setAvatar = new() { avatarId = stranger.RoleID } }, RESULT.FAIL_AVATAR_FRAME_NOT_GET),
            (new() { getVipLevelGift = new() { vipLevel = 1 } }, RESULT.VIP_FAIL_LEVEL_NO_ENOUGH),
            (new() { getPveStarReward = new() { dungeonId = dungeon, rewardId = 1 } }, RESULT.SCENE_FAIL_REWARD_CONDITION),
            (new() { getPveNodeReward = new() { dungeonId = dungeon, nodeId = 1 } }, RESULT.SCENE_FAIL_REWARD_CONDITION),
            (new() { setDaysSale = new() { instanceId = 38 } }, RESULT.NEWBIE_ACTIVITY_FAIL_TIMEOUT),
            (new() { getDaysActivityReward = new() { instanceId = 31 } }, RESULT.NEWBIE_ACTIVITY_FAIL_NO_FINISH),
            (new() { luckyDraw = new() { type = LuckyPool.Heroes, num = 10, is_free = LUCKY_DRAW_IS_FREE.FREE } },
                RESULT.RESULT_FAIL_TIMES),
        ];
        foreach ((ClientMessage request, RESULT refusal) in cases)
        {
            string name = Envelopes.GetRequests(request).Single().Name;
            string traded = _player.SendAndGetChanges(request, out ServerMessage answer);
            Record reply = Envelopes.Replies.First(field => field.Name == name + "Reply").Get(answer)!;
            Assert.Equal((name, refusal, ""), (name, ((IReply)reply).result, traded));
        }
    }

    /// <summary>Offers each deal for one less of everything that it costs, and then for the exact price.</summary>
    private void CheckDeals(params Deal[] deals)
    {
        foreach (Deal deal in deals)
        {
            string name = Envelopes.GetRequests(deal.Request()).Single().Name;
            List<IntInt> price = [.. CityUtil.GetIntInt(deal.Price).GroupBy(part => part.m_Key)
                .Select(part => new IntInt(part.Key, part.Sum(times => times.m_Value)))];
            foreach (IntInt lacking in price)
            {
                _player.Edit(game => price.ForEach(part => SetAmount(game, part.m_Key, part.m_Value - (part == lacking ? 1 : 0))));
                Assert.Equal((name, ""), (name, _player.SendAndGetChanges(deal.Request())));
            }
            _player.Edit(game => price.ForEach(part => SetAmount(game, part.m_Key, part.m_Value)));
            int done = Done();
            string traded = _player.SendAndGetChanges(deal.Request(), out ServerMessage answer);
            string expected = ServerGame.FormatItems(price.Select(part => new IntInt(part.m_Key, -part.m_Value))
                .Concat(CityUtil.GetIntInt(deal.Gain?.Invoke(answer))));
            Assert.Equal((name, expected, deal.Times), (name, traded, deal.Counts == default ? deal.Times : Done() - done));

            int Done() => _player.Get(game => MissionCounts.GetCount(game, deal.Counts, 0));
        }
    }

    private static void SetAmount(GameSession game, int thing, int amount)
    {
        if (game.IsCurrency(thing)) game.Give((CURRENCY_TYPE)thing, amount - game.Amount((CURRENCY_TYPE)thing));
        else game.GiveItem(thing, amount - game.ItemCount(thing));
    }

    private CommonTimeConsumeConfig GetPrices(int times) => _config.GetTimeConsumeConfigByTimes(times)!;

    private string GetChestContents(int chest) => string.Join('|', _config.GetChestOutputByItemID(chest).Values.Select(row => row.ItemID));

    private static string FormatItems(ItemManager? items) =>
        ServerGame.FormatItems((items?.item ?? []).Select(item => new IntInt(item.configId, item.count)));

    /// <param name="Gain">Returns the gain that's shown to the player.</param>
    /// <param name="Counts">The kind of mission that counts the deal.</param>
    /// <param name="Times">How often the mission counts it.</param>
    private sealed record Deal(
        Func<ClientMessage> Request, string Price, Func<ServerMessage, string>? Gain = null, MissionKind Counts = default,
        int Times = 1);
}
