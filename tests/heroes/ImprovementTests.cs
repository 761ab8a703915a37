/*
 * Runs improvements of heroes, skills, draugs, equipment and soldiers through the client's model
 * against a local server, and checks both sides afterwards. The constructor builds a game whose
 * player Prepare has supplied. A test typically saves the old values, starts a request inside
 * DoAndWaitFor or waits for the replies, then reads the same roster objects again, because they
 * are updated in place. AssertSameAsServer finally asks the server for its heroes and soldiers and
 * compares them with the client's as text. Model, roster and tables are reached through static
 * members, so the shared "Game" collection keeps these classes from running in parallel. A derived
 * class repeats the tests with a differently prepared server.
 */
using Client;
using Common;
using Server;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests that improving heroes and soldiers has the same result in the client and on the server.</summary>
[Collection("Game")]
public class ImprovementTests : IDisposable
{
    /// <summary>A book that gives enough experience for all levels of the first quality.</summary>
    private const int LargeBook = 1104;

    private const int MediumBook = 1102;
    /// <summary>
    /// Three of these must leave a hero below the top level of its quality. Otherwise the test of
    /// simultaneous level-ups could not tell the two heroes' results apart.
    /// </summary>
    private const int SmallBook = 1101;

    /// <summary>An item that gives enough experience for all levels of a draug.</summary>
    private const int LargeEssence = 1114;

    /// <summary>
    /// The refund test gives the player seven of these and uses up seven, so that the experience
    /// invested in a draug is known.
    /// </summary>
    private const int SmallEssence = 1111;

    private readonly PlayerGame _game;

    /// <summary>
    /// xUnit creates a new instance for each test case, so no test sees another's heroes or items.
    /// Prepare is virtual: the override of a derived class is what gets passed here, before that
    /// class's own constructor body has run, so an override must not depend on state set there.
    /// </summary>
    public ImprovementTests() => _game = new(prepare: Prepare);

    private static DevelopModel Model => PlayerGame.Player.developModel;
    private static DevelopDataMgr Owned => PlayerGame.Roster;
    /// <summary>
    /// Must start at quality 0 and level 1: the tests expect one promotion to give quality 1, and a
    /// refused level-up to leave level 1.
    /// </summary>
    private static HeroDevelopData FirstHero => Owned.GetHeroData().Values.First();

    /// <summary>
    /// xUnit calls this after each test, even a failed one, so the next test can start its own
    /// game.
    /// </summary>
    public void Dispose() => _game.Dispose();

    [Fact]
    public void Level_up_makes_a_hero_stronger()
    {
        HeroDevelopData hero = FirstHero;
        // The level-up changes this same hero object, so the old power has to be saved first.
        int power = hero.m_Power;
        LevelUp(hero);
        Assert.True(hero.AtTopLevel);
        AssertStronger(hero, power);
    }

    [Fact]
    public void Equipment_makes_a_hero_stronger()
    {
        HeroDevelopData hero = FirstHero;
        int power = hero.m_Power;
        EquipmentData slot = hero.m_EquipmentList[0];
        CraftAndEquip(hero, slot);
        // The slot object taken before the request must itself report the change; it is not looked
        // up again.
        Assert.True(slot.m_Equiped);
        AssertStronger(hero, power);
    }

    /// <summary>
    /// Pays with the coins and the 500 fragments of each kind that Prepare hands out.
    /// </summary>
    [Fact]
    public void New_star_makes_a_hero_stronger()
    {
        HeroDevelopData hero = FirstHero;
        int power = hero.m_Power;
        int stars = hero.m_Stars;
        _game.DoAndWaitFor(DevelopEvents.HeroImproved, () => Model.HeroUpStar(hero.m_Uid));
        Assert.Equal(stars + 1, hero.m_Stars);
        AssertStronger(hero, power);
    }

    [Fact]
    public void Promotion_makes_a_hero_stronger_and_resets_level_and_equipment()
    {
        HeroDevelopData hero = FirstHero;
        LevelUp(hero);
        // The normal promotion gets a hero at the top level with all slots filled. The quick one,
        // tested next, has to fill the gaps itself.
        foreach (EquipmentData slot in hero.m_EquipmentList) CraftAndEquip(hero, slot);
        // Measured with full level and equipment. The higher quality alone must therefore outweigh
        // the loss of both when the hero falls back to level 1 with empty slots.
        int power = hero.m_Power;
        _game.DoAndWaitFor(DevelopEvents.HeroImproved, () => Model.HeroUpQuality(hero.m_Uid));
        Assert.Equal(1, hero.m_Quality);
        Assert.Equal(1, hero.m_Level);
        Assert.DoesNotContain(hero.m_EquipmentList, slot => slot.m_Equiped);
        AssertStronger(hero, power);
    }

    [Fact]
    public void Quick_promotion_crafts_missing_equipment()
    {
        HeroDevelopData hero = FirstHero;
        LevelUp(hero);
        // Only the first slot is filled, so the promotion meets both a slot that is done and slots
        // whose items it still has to craft.
        CraftAndEquip(hero, hero.m_EquipmentList[0]);
        int power = hero.m_Power;
        // Saved because the promotion sets m_Level back to 1, while the server's mission count
        // must still give this value.
        int level = hero.m_Level;
        _game.DoAndWaitFor(DevelopEvents.HeroImproved, () => Model.FastHeroUpQuality(hero.m_Uid));
        Assert.Equal(1, hero.m_Quality);
        Assert.Equal(1, hero.m_Level);
        Assert.DoesNotContain(hero.m_EquipmentList, slot => slot.m_Equiped);
        AssertStronger(hero, power);

        // Missions still count the level that the hero had before the promotion.
        _game.Online.Server.Edit(game => Assert.Equal(level, MissionCounts.GetMissionCount(game, MissionKind.TopHeroLevel, 0)));
    }

    [Fact]
    public void Selected_equipment_slot_is_filled_if_two_slots_need_the_same_item()
    {
        HeroDevelopData hero = FirstHero;
        // Both sides' tables get the same change, because client and server would otherwise
        // disagree on what the slots need. The promotion comes afterwards, since the changed row
        // applies to quality 1.
        _game.Online.Server.Edit(game => RepeatItem(game.Config));
        RepeatItem(ConfigDataMgr.Instance);
        Promote(hero, quality: 1);
        // The second slot is the interesting one: code that looked for a slot by item ID alone
        // would find the first and fill that instead.
        EquipmentData second = hero.m_EquipmentList[1];
        Assert.Equal(hero.m_EquipmentList[0].m_EquipmentID, second.m_EquipmentID);
        CraftAndEquip(hero, second);
        Assert.True(second.m_Equiped);
        AssertSameAsServer();

        void RepeatItem(ConfigDataMgr tables)
        {
            RoleQualityUpConfig row = tables.GetRoleQualityUpConfigByRoleIDQuality(hero.m_RoleID, 1)!;
            string[] items = row.EquipList.Split(';');
            // The second item replaces the first, and the rest stays. For example, "a;b;c" becomes
            // "b;b;c". The row needs at least two items.
            row.EquipList = string.Join(';', [items[1], .. items[1..]]);
        }
    }

    [Fact]
    public void Simultaneous_level_ups_improve_the_right_heroes()
    {
        HeroDevelopData[] heroes = [.. Owned.GetHeroData().Values.Take(2)];
        var improved = new List<HeroDevelopData>();
        EventManager.AddListenerT(DevelopEvents.HeroImproved, improvement => improved.Add(improvement.Hero));

        // The second request follows without waiting for the first reply. The amounts differ on
        // purpose: three small books leave the first hero below its top level, and one large book
        // takes the second to it, so mixed-up replies would be noticed.
        Model.AddHeroExp(heroes[0].m_Uid, SelectItems(SmallBook, 3));
        Model.AddHeroExp(heroes[1].m_Uid, SelectItems(LargeBook, 1));
        _game.Online.WaitUntil(() => improved.Count == 2);
        // Also checks the order: the events must name the heroes in the order of the requests.
        Assert.Equal(heroes, improved);
        Assert.False(heroes[0].AtTopLevel);
        Assert.True(heroes[1].AtTopLevel);
        AssertSameAsServer();
    }

    [Fact]
    public void Hero_is_not_promoted_while_another_one_may_be_putting_on_the_same_equipment()
    {
        HeroDevelopData[] heroes = [.. Owned.GetHeroData().Values.Take(2)];
        // At its top level, the second hero could be promoted, so only the pending request for the
        // other hero can hold it back.
        LevelUp(heroes[1]);
        EquipmentData slot = heroes[0].m_EquipmentList[0];
        Craft(heroes[0], slot);
        // Both calls are made during the silence, so the promotion is attempted while the answer
        // about the equipment is still outstanding.
        using (new ServerSilence(_game.Online.Server))
        {
            Model.OnEquipEquipment(heroes[0].m_Uid, slot);
            Model.FastHeroUpQuality(heroes[1].m_Uid);
        }
        _game.Online.WaitUntil(() => slot.m_Equiped);
        // Something that must not happen has no event to wait for. Two more seconds give a
        // promotion that was wrongly requested time to arrive.
        _game.Online.App.Step(2);
        Assert.Equal(0, heroes[1].m_Quality);
    }

    [Fact]
    public void Repeated_tap_levels_up_a_skill_only_once_even_if_another_one_is_leveled_up_in_between()
    {
        ReloadSkillPoints();
        HeroDevelopData[] heroes = [.. Owned.GetHeroData().Values.Take(2)];
        using (new ServerSilence(_game.Online.Server))
        {
            // The order is first, second, first. A guard that remembered only the latest request
            // would let the third call through and raise the first hero's skill to level 3 instead
            // of 2.
            foreach (HeroDevelopData hero in (HeroDevelopData[])[heroes[0], heroes[1], heroes[0]])
                Model.HeroSkillLevelUp(hero.m_Uid, hero.m_ActiveSkill!.m_SkillID);
        }
        _game.Online.WaitForReplies();
        Assert.Equal([2, 2], heroes.Select(hero => hero.m_ActiveSkill!.m_Level));
    }

    [Fact]
    public void Refused_level_up_costs_nothing()
    {
        HeroDevelopData hero = FirstHero;
        int books = CountItem(LargeBook);
        const CURRENCY_TYPE coins = CURRENCY_TYPE.CURRENCY_TYPE_MONEY;
        // Pays exactly the amount that the player has, which leaves zero coins on the server.
        _game.Online.Server.Edit(game => game.Pay(coins, game.Amount(coins)));
        Model.AddHeroExp(hero.m_Uid, SelectItems(LargeBook, 1));
        // A refused request raises no improvement event to wait for. Loading the items again gives
        // the server time to answer, and makes the following count the server's rather than a
        // guess of the client.
        ReloadItems();
        Assert.Equal(1, hero.m_Level);
        Assert.Equal(books, CountItem(LargeBook));
        AssertSameAsServer();
    }

    [Fact]
    public void Fragments_are_not_exchanged_if_the_player_has_too_few_coins_for_the_star()
    {
        HeroDevelopData hero = FirstHero;
        int fragments = CountItem(ProgressionRules.UniversalFragment);
        // The currency has no amount, so it counts as zero. Only the client is changed; the
        // server's player could still pay, so it is the client that has to stop the exchange
        // before any fragment is spent.
        PlayerGame.Player.UpdateCurrency4Server(new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_MONEY });
        Model.OnExchangeFragment(hero.m_Uid, hero.StarUpFragmentNeeds, needStarUp: true);
        ReloadItems();
        Assert.Equal(fragments, CountItem(ProgressionRules.UniversalFragment));
        AssertSameAsServer();
    }

    [Fact]
    public void Universal_fragments_can_be_exchanged_for_a_star()
    {
        HeroDevelopData hero = FirstHero;
        int stars = hero.m_Stars;
        int fragments = CountItem(ProgressionRules.UniversalFragment);
        // Read beforehand, because the need belongs to the next star and the hero is about to
        // receive it.
        int count = hero.StarUpFragmentNeeds;
        // With needStarUp, one call both exchanges the fragments and adds the star, so the test
        // waits for the improved hero and not for the exchange.
        _game.DoAndWaitFor(
            DevelopEvents.HeroImproved, () => Model.OnExchangeFragment(hero.m_Uid, count, needStarUp: true));
        Assert.Equal(stars + 1, hero.m_Stars);
        Assert.True(CountItem(ProgressionRules.UniversalFragment) < fragments);
        AssertSameAsServer();
    }

    [Fact]
    public void Fragments_can_be_exchanged_for_a_new_hero()
    {
        NotOwnedHeroData missing = Owned.GetNotOwnedHeroData().Values.First(hero => hero.m_CanCompose);
        _game.DoAndWaitFor(DevelopEvents.HeroReceived, () => Model.OnHeroCompose(missing));
        // The new hero is a different object from the entry for the missing one, so it is looked
        // up by its role.
        Assert.True(Owned.GetHero4RoleId(missing.m_Config.RoleID, out HeroDevelopData? hero));
        Assert.True(hero.m_IsNew);
        AssertSameAsServer();
    }

    /// <summary>
    /// Describe has no field for bonds. A bond that the client failed to update can show only
    /// through the values it affects, such as a hero's power, which is why the comparison covers
    /// all heroes and not just the new one.
    /// </summary>
    [Fact]
    public void Bonds_improve_with_new_heroes_and_their_stars()
    {
        foreach (NotOwnedHeroData missing in Owned.GetNotOwnedHeroData().Values)
            _game.DoAndWaitFor(DevelopEvents.HeroReceived, () => Model.OnHeroCompose(missing));
        AssertSameAsServer();

        // Heroes with all stars are skipped, because they would never raise the awaited event.
        // ToList fixes the selection before the first star changes it.
        foreach (HeroDevelopData hero in Owned.GetHeroData().Values.Where(hero => hero.m_Stars < hero.m_TopStars).ToList())
            _game.DoAndWaitFor(DevelopEvents.HeroImproved, () => Model.HeroUpStar(hero.m_Uid));
        AssertSameAsServer();
    }

    [Fact]
    public void Research_makes_heroes_stronger()
    {
        PlayerGame.Player.cityModel.StartCityModule();
        PlayerGame.Player.cityData.CityPopupPanelNeedSkip = true;
        HeroDevelopData hero = FirstHero;
        // Give the hero all stars first, because the small research bonus would be less than 1 for a weak hero.
        _game.Online.Server.Edit(game =>
        {
            // The server's hero is changed and then passed to the client's hero, so both start the
            // research with equal stars.
            Hero save = game.FindHero(hero.m_Uid)!;
            save.starLevel = hero.m_TopStars;
            hero.UpdateHero(save);
        });
        int power = hero.m_Power;
        // Takes the last military research that is not locked.
        PlayerGame.Player.cityModel.OnClickInstanceResearch(
            PlayerGame.Player.cityData.GetResearchDataListByType(EMResearchType.Military)
                .Last(research => !research.m_Islocked));
        // Waits for the power itself, so the wait is also the check that research raises it.
        _game.Online.WaitUntil(() => hero.m_Power > power);
        AssertSameAsServer();
    }

    [Fact]
    public void Skill_level_up_costs_a_skill_point()
    {
        HeroDevelopData hero = FirstHero;
        // Fetches the count from the server. The final check expects it to be full at this moment:
        // total minus one after a single level-up.
        ReloadSkillPoints();
        LevelUpSkill(hero, hero.m_ActiveSkill!);
        Assert.Equal(2, hero.m_ActiveSkill!.m_Level);
        Assert.Equal(Owned.m_SkillPointTotal - 1, Owned.m_SkillPoint);
        AssertSameAsServer();
    }

    [Fact]
    public void Skill_points_regenerate_one_by_one()
    {
        HeroDevelopData hero = FirstHero;
        ReloadSkillPoints();
        LevelUpSkill(hero, hero.m_ActiveSkill!);
        LevelUpSkill(hero, hero.m_ActiveSkill!);
        // Two points were spent, so the rounds expect the total minus 2, minus 1 and minus 0. Each
        // round runs the game one second longer than an interval, so that the next point is surely
        // due.
        for (int missing = 2; missing >= 0; missing--)
        {
            Assert.Equal(Owned.m_SkillPointTotal - missing, Owned.m_SkillPoint);
            _game.Online.App.Step(Owned.m_SkillPointCD + 1);
        }
    }

    [Theory]
    [InlineData(1.5, 1)]
    [InlineData(2.5, 2)]
    public void Skill_points_regenerate_while_the_computer_is_asleep(double intervals, int regeneratedPoints)
    {
        HeroDevelopData hero = FirstHero;
        ReloadSkillPoints();
        // Spending four points leaves room below the cap. The longest case regains two points and
        // then one more, so the cap never hides a point.
        for (int i = 0; i < 4; i++) LevelUpSkill(hero, hero.m_ActiveSkill!);
        int skillPoints = Owned.m_SkillPoint;

        // Moves the clock in one jump, while Step lets the game run. After 1.5 intervals one point
        // is due and half an interval must be carried over; after 2.5 intervals it is two points
        // and again a half.
        _game.Online.AdvanceTime(intervals * TimeSpan.FromSeconds(Owned.m_SkillPointCD));
        _game.Online.App.Step(1);
        Assert.Equal(skillPoints + regeneratedPoints, Owned.m_SkillPoint);

        // The next point is due after the other half of the interval.
        _game.Online.App.Step(Owned.m_SkillPointCD / 2 + 2);
        // Had the jump restarted the interval instead of keeping the elapsed half, this point
        // would still be missing.
        Assert.Equal(skillPoints + regeneratedPoints + 1, Owned.m_SkillPoint);
    }

    [Fact]
    public void Reloading_the_skill_points_does_not_change_them()
    {
        HeroDevelopData hero = FirstHero;
        ReloadSkillPoints();
        LevelUpSkill(hero, hero.m_ActiveSkill!);
        // Replaces the client's count with the server's. The spent point must be missing there
        // too, and loading must not bring the next one forward.
        ReloadSkillPoints();
        _game.Online.App.Step(1);
        Assert.Equal(Owned.m_SkillPointTotal - 1, Owned.m_SkillPoint);
    }

    [Fact]
    public void Skill_points_do_not_regenerate_beyond_the_cap()
    {
        HeroDevelopData hero = FirstHero;
        ReloadSkillPoints();
        // Spends a point, so that the purchase begins below the cap.
        LevelUpSkill(hero, hero.m_ActiveSkill!);
        _game.DoAndWaitFor(DevelopEvents.SkillPointsChanged, Model.BuySkillPoint);
        int skillPoints = Owned.m_SkillPoint;
        // A condition for the rest of the test: below the total, another point would rightly
        // regenerate during the next step.
        Assert.True(skillPoints >= Owned.m_SkillPointTotal);
        _game.Online.App.Step(Owned.m_SkillPointCD + 1);
        Assert.Equal(skillPoints, Owned.m_SkillPoint);
    }

    [Fact]
    public void Skill_points_are_not_sold_if_one_regenerates_before_the_player_confirms()
    {
        _game.Online.Server.Edit(game => game.Save.Currencies[CURRENCY_TYPE.CURRENCY_TYPE_SKILL_POINTS] = 0);
        ReloadSkillPoints();
        // Without points, the level-up opens a message box that offers to sell some. It stays open
        // while the next step lets one point regenerate.
        Model.HeroSkillLevelUp(FirstHero.m_Uid, FirstHero.m_ActiveSkill!.m_SkillID);
        _game.Online.App.Step(Owned.m_SkillPointCD + 1);
        int diamonds = PlayerContext.UserBase.Diamond;
        BootedGame.MessageBox.m_Btn_ok.Click();
        _game.Online.WaitForReplies();
        // One point and unchanged diamonds show that confirming neither bought points nor spent
        // the regenerated one on the skill.
        Assert.Equal((1, diamonds), (Owned.m_SkillPoint, PlayerContext.UserBase.Diamond));
    }

    [Fact]
    public void Number_of_skill_point_purchases_is_reset_every_day()
    {
        // Start with the highest VIP level, because reaching a new one would also reload the number of purchases.
        _game.Online.Server.Edit(game => game.Give(CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP, 1_000_000));
        _game.Online.WaitForReplies();
        _game.Online.App.Step(1);

        _game.DoAndWaitFor(DevelopEvents.SkillPointsChanged, Model.BuySkillPoint);
        Assert.Equal(1, Owned.m_SkillPointBuyTime);
        _game.Online.AdvanceTime(TimeSpan.FromDays(1));
        // The test sends no request after the clock has moved, so the game has to notice the new
        // day by itself.
        _game.Online.WaitUntil(() => Owned.m_SkillPointBuyTime == 0);
    }

    [Fact]
    public void Draug_can_be_leveled_up()
    {
        HeroDevelopData hero = FirstHero;
        // Slot 0 already holds a draug at quality 0, whereas the tests of new draugs promote the
        // hero first to use slot 1.
        AddDraugExp(hero, slot: 0, LargeEssence, count: 1);
        Assert.Equal(hero.m_TopLevel, hero.m_HeroDraugList[0].m_Level);
        AssertSameAsServer();
    }

    [Fact]
    public void New_draug_fills_its_slot_only_if_the_player_keeps_it()
    {
        HeroDevelopData hero = FirstHero;
        Promote(hero, quality: 1);
        HeroDraugData slot = hero.m_HeroDraugList[1];
        Assert.Equal(EMDraugLockState.NeedUnlock, slot.m_UnlockState);

        Draug draug = RequestDraug(hero, slot);
        // An ID of -1 marks a slot without a draug. The offer alone must not change it; only
        // accepting does.
        Assert.Equal(-1, slot.m_DraugID);
        KeepDraug(hero, slot, draug);
        Assert.Equal(draug.mDraugId, slot.m_DraugID);
        AssertSameAsServer();
    }

    [Fact]
    public void New_draug_starts_at_the_level_of_the_draug_it_replaces()
    {
        HeroDevelopData hero = FirstHero;
        Promote(hero, quality: 1);
        HeroDraugData slot = hero.m_HeroDraugList[1];
        KeepDraug(hero, slot, RequestDraug(hero, slot));

        Draug newDraug = RequestDraug(hero, slot);
        // The old draug gains its levels after the new one was offered. The new one must therefore
        // take over the level at the moment of replacement, not the level at the time of the
        // offer.
        AddDraugExp(hero, slot.m_DraugIndex, LargeEssence, count: 1);
        KeepDraug(hero, slot, newDraug);
        Assert.Equal(newDraug.mDraugId, slot.m_DraugID);
        Assert.Equal(hero.m_TopLevel, slot.m_Level);
        AssertSameAsServer();
    }

    [Fact]
    public void Power_is_already_updated_when_an_event_reports_a_new_skill_or_draug_level()
    {
        HeroDevelopData hero = FirstHero;
        // The skill must be unlocked and raise at least one attribute, otherwise its level-up
        // might leave the power unchanged.
        HeroSkillData skill = hero.m_SkillList.First(skill => skill.m_UnlockState && skill.m_UpPropList.Count > 0);
        var powers = new List<int> { hero.m_Power };
        // Reads the power inside the event handler. If the event came before the update, the list
        // would hold an old value, for example 100, 100, 105, which has only two distinct numbers
        // instead of three.
        EventManager.AddListenerT(EMDevelopEventType.OnUpdateHero_SkillLevel, () => powers.Add(hero.m_Power));
        EventManager.AddListenerT(EMDevelopEventType.OnUpdateHero_DraugLevelUp, () => powers.Add(hero.m_Power));
        ReloadSkillPoints();
        LevelUpSkill(hero, skill);
        AddDraugExp(hero, slot: 0, LargeEssence, count: 1);
        Assert.Equal(3, powers.Distinct().Count());
        Assert.Equal(powers.Order(), powers);
    }

    [Fact]
    public void Quick_crafting_costs_the_coins_that_are_shown()
    {
        // Remove everything that can be crafted, so that the components have to be crafted, too.
        HashSet<int> craftable = [.. ConfigDataMgr.Instance.EquipCompoundConfigs.Value!.Keys];
        _game.Online.Server.Edit(game => game.Save.Items.RemoveAll(item => craftable.Contains(item.configId)));
        ReloadItems();
        // Looks for an item that cannot be crafted directly, because its components are missing,
        // but can be crafted together with them. Three pieces are needed, so the price has to
        // include the quantity.
        EquipmentData item = craftable.Select(id => new EquipmentData(-1, id, needNum: 3, ConfigDataMgr.Instance))
            .First(item => item is { CanCompose: false, CanQuickCompose: true });

        var screen = Develop.UI_EquipmentCompose.CreateInstance();
        screen.Open(FirstHero.m_Uid, item);
        int coins = PlayerContext.UserBase.Coin;
        _game.DoAndWaitFor(DevelopEvents.ItemCrafted, () => screen.m_BtnQuickCompose.Click());
        // The number stands between two markup tags in square brackets: if 1200 coins were paid,
        // the text must contain "]1200[". Including the brackets keeps a longer number from
        // matching.
        Assert.Contains($"]{coins - PlayerContext.UserBase.Coin}[", screen.m_Price.Text);
        Assert.Equal(item.m_NeedNum, CountItem(item.m_EquipmentID));
    }

    [Fact]
    public void Hero_inheritance_transfers_quality_and_level_for_the_confirmed_price()
    {
        HeroDevelopData giver = FirstHero;
        HeroDevelopData receiver = Owned.GetHeroData().Values.Last();
        Promote(giver, quality: 2);
        _game.DoAndWaitFor(DevelopEvents.HeroImproved, () => Model.AddHeroExp(giver.m_Uid, SelectItems(MediumBook, 1)));
        int level = giver.m_Level;
        // At level 1 the transfer could not be told from a hero that had merely been reset.
        Assert.True(level > 1);

        int diamonds = PlayerContext.UserBase.Diamond;
        string question = Inherit(receiver, giver);
        // The price in the question is compared with the diamonds that were really paid.
        Assert.Contains($"{diamonds - PlayerContext.UserBase.Diamond} diamonds", question);
        Assert.Equal((2, level), (receiver.m_Quality, receiver.m_Level));
        Assert.Equal((0, 1), (giver.m_Quality, giver.m_Level));
        AssertSameAsServer();
    }

    [Fact]
    public void Inheritance_refunds_equipment_and_essences()
    {
        HeroDevelopData giver = FirstHero;
        HeroDevelopData receiver = Owned.GetHeroData().Values.Last();
        Promote(giver, quality: 2);
        HeroDevelopData[] heroes = [giver, receiver];
        // Crafting comes before the snapshot, because inheritance returns the equipment itself and
        // not the coins spent on making it.
        foreach (HeroDevelopData hero in heroes) Craft(hero, hero.m_EquipmentList[0]);
        _game.Online.Server.Edit(game => game.GiveItem(SmallEssence, 7));
        ReloadItems();

        (int Coins, int DraugExp, int Equipment) before = GetBelongings();
        AddDraugExp(giver, slot: 0, SmallEssence, count: 7);
        foreach (HeroDevelopData hero in heroes) Equip(hero, hero.m_EquipmentList[0]);
        // Makes sure that the investment took something away; otherwise the equality below would
        // prove nothing.
        Assert.NotEqual(before, GetBelongings());
        Inherit(receiver, giver);
        Assert.Equal(before, GetBelongings());
        AssertSameAsServer();

        // Counts essences by the experience they hold, so a refund in other sizes with the same
        // total is accepted. Diamonds are left out, since they pay for the inheritance.
        static (int Coins, int DraugExp, int Equipment) GetBelongings()
        {
            List<ItemBase> items = [.. PlayerGame.Player.AllItems];
            int draugExp = items.Sum(item => item.Count * item.Config.DraugExp);
            int equipment = items.Where(item => item.Config.Type == (int)ItemBase.ItemType.Equip).Sum(item => item.Count);
            return (PlayerContext.UserBase.Coin, draugExp, equipment);
        }
    }

    [Fact]
    public void Soldier_in_a_team_cannot_be_used_up()
    {
        SoldierDevelopData teamMember = Owned.GetSoldierData().Values.First(soldier => soldier.m_FormationList.Count > 0);
        SoldierDevelopData other = Owned.GetSoldierData().Values.First(soldier => soldier != teamMember);
        Model.AddSoldierExp(other.m_Uid, [teamMember.m_Uid]);
        // The request must not improve anything, so there is no event to wait for, only the
        // replies.
        _game.Online.WaitForReplies();
        Assert.True(Owned.GetSoldier(teamMember.m_Uid, out _));
        AssertSameAsServer();
    }

    [Fact]
    public void Soldier_gets_a_star_by_using_up_one_of_the_same_kind()
    {
        // Needs at least two soldiers in the first group, one of them outside all teams, because a
        // team member cannot be used up.
        SoldierDevelopData[] sameKind = [.. Owned.GetSoldierData().Values.GroupBy(soldier => soldier.m_SoldierID).First()];
        SoldierDevelopData usedUp = sameKind.First(soldier => soldier.m_FormationList.Count == 0);
        SoldierDevelopData soldier = sameKind.First(soldier => soldier != usedUp);
        _game.DoAndWaitFor(DevelopEvents.SoldierImproved, () => Model.SoldierUpStar(soldier.m_Uid, [usedUp.m_Uid]));
        Assert.Equal(2, soldier.m_Stars);
        Assert.False(Owned.GetSoldier(usedUp.m_Uid, out _));
        AssertSameAsServer();
    }

    [Fact]
    public void Soldier_gains_experience_by_using_up_another_one()
    {
        SoldierDevelopData soldier = Owned.GetSoldierData().Values.First();
        // Keeps the ID and not the soldier, since the roster no longer contains it afterwards.
        int usedUp = Owned.GetOtherSoldierListWithoutInTeam(soldier.m_Uid)[0].m_Uid;
        _game.DoAndWaitFor(DevelopEvents.SoldierImproved, () => Model.AddSoldierExp(soldier.m_Uid, [usedUp]));
        Assert.True(soldier.m_Exp > 0);
        Assert.False(Owned.GetSoldier(usedUp, out _));
        AssertSameAsServer();
    }

    [Fact]
    public void Level_up_can_increase_an_attribute_by_both_a_percentage_and_a_flat_amount()
    {
        // Chooses a soldier whose level-ups raise nothing but life, so that the percentage and the
        // flat amount belong to the same attribute and are reported as a single gain.
        SoldierDevelopData soldier = Owned.GetSoldierData().Values.First(soldier =>
        {
            List<IntIntFloat> gains = CityUtil.GetIntIntFloat(soldier.m_SoldierListConfig.UpAttribute);
            return gains.TrueForAll(gain => gain.m_Key1 == (int)FightPropertyType.Life);
        });
        var shownGains = new List<string>();
        EventManager.AddListenerT(
            DevelopEvents.SoldierImproved, improvement => shownGains.AddRange(improvement.Gains.Select(gain => gain.m_Value)));

        List<int> usedUp = [.. Owned.GetOtherSoldierListWithoutInTeam(soldier.m_Uid).Take(3).Select(other => other.m_Uid)];
        _game.DoAndWaitFor(DevelopEvents.SoldierImproved, () => Model.AddSoldierExp(soldier.m_Uid, usedUp));
        // Expects one text with both parts, such as "+1.50% +12": a percentage with two decimals,
        // then a whole number.
        Assert.Matches(@"^\+\d+\.\d\d% \+\d+$", Assert.Single(shownGains));
    }

    /// <summary>Gives the player everything that improvements cost.</summary>
    protected virtual void Prepare(GameSession game)
    {
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_MONEY, 10_000_000);
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 10_000);
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_RINSE_POINTS, 10_000);
        foreach (ItemListConfig item in game.Config.ItemListConfigs.Value!.Values)
        {
            // Covers the parts of equipment and the fragments of heroes. The items named in the
            // condition below are given whatever their type.
            bool isComponent = (ItemBase.ItemType)item.Type is ItemBase.ItemType.EquipPart or ItemBase.ItemType.HeroPart;
            if (isComponent || item.ItemID is LargeBook or LargeEssence or ProgressionRules.UniversalFragment)
                game.GiveItem(item.ItemID, 500);
        }
    }

    /// <summary>
    /// Reads the client's count. After a change made directly on the server, ReloadItems has to
    /// come first.
    /// </summary>
    private static int CountItem(int itemId) => PlayerGame.Player.GetItemNumByConfigID(itemId);

    /// <summary>Selects a number of one item. The result maps the item's instance ID to that number.</summary>
    private static Dictionary<int, int> SelectItems(int itemId, int count) =>
        new() { [PlayerGame.Player.GetItemByConfigID(itemId)!.InstanceId] = count };

    /// <summary>
    /// Send returns the reply, so the server has answered by the time this method ends. Needed
    /// after Server.Edit has changed items, and as a way to wait after a request that should have
    /// no effect.
    /// </summary>
    private void ReloadItems() => _game.Online.Send<GetItemListReply>(new ClientMessage { getItemList = new() });

    private void ReloadSkillPoints() => _game.DoAndWaitFor(DevelopEvents.SkillPointsChanged, Model.GetSKillPoint);

    /// <summary>Raises a hero to the maximum level of its quality.</summary>
    private void LevelUp(HeroDevelopData hero) =>
        _game.DoAndWaitFor(DevelopEvents.HeroImproved, () => Model.AddHeroExp(hero.m_Uid, SelectItems(LargeBook, 20)));

    /// <summary>
    /// Waits for the change of the points and not of the hero, so that callers can check the
    /// remaining points at once.
    /// </summary>
    private void LevelUpSkill(HeroDevelopData hero, HeroSkillData skill) =>
        _game.DoAndWaitFor(DevelopEvents.SkillPointsChanged, () => Model.HeroSkillLevelUp(hero.m_Uid, skill.m_SkillID));

    private void Promote(HeroDevelopData hero, int quality)
    {
        // Each promotion puts the hero back to level 1, so every round has to level it up again.
        // From quality 0 to 2 takes two rounds; a hero that is already there is left alone.
        while (hero.m_Quality < quality)
        {
            LevelUp(hero);
            _game.DoAndWaitFor(DevelopEvents.HeroImproved, () => Model.FastHeroUpQuality(hero.m_Uid));
        }
    }

    /// <summary>
    /// Uses quick crafting, so missing components are made as well. The result goes to the player's
    /// items, not into the slot; that takes Equip.
    /// </summary>
    private void Craft(HeroDevelopData hero, EquipmentData slot) =>
        _game.DoAndWaitFor(DevelopEvents.ItemCrafted, () => Model.OnQuickComposeEquipment(hero.m_Uid, slot));

    private void Equip(HeroDevelopData hero, EquipmentData slot) =>
        _game.DoAndWaitFor(DevelopEvents.HeroEquipped, () => Model.OnEquipEquipment(hero.m_Uid, slot));

    /// <summary>
    /// The order matters: equipping takes the item from the player's belongings, so it must have
    /// been crafted before.
    /// </summary>
    private void CraftAndEquip(HeroDevelopData hero, EquipmentData slot)
    {
        Craft(hero, slot);
        Equip(hero, slot);
    }

    private void AddDraugExp(HeroDevelopData hero, int slot, int itemId, int count) => _game.DoAndWaitFor(
        EMDevelopEventType.OnUpdateHero_DraugAddExp, () => Model.AddDraugExp(hero.m_Uid, slot, SelectItems(itemId, count)));

    private Draug RequestDraug(HeroDevelopData hero, HeroDraugData slot)
    {
        Draug? offered = null;
        using var scope = new Scope();
        // The listener is added before the request, so the offer cannot be missed, and the scope
        // removes it when the method ends.
        EventManager.AddListenerT(DevelopEvents.DraugOffered, draug => { offered = draug; }, scope);
        Model.DraugRinse(hero.m_Uid, slot.m_DraugIndex);
        _game.Online.WaitUntil(() => offered != null);
        return offered!;
    }

    private void KeepDraug(HeroDevelopData hero, HeroDraugData slot, Draug draug)
    {
        // A draug carries two IDs: mDraugId finds its row in the tables and is what the slot shows
        // later, while draugId is passed to the model separately.
        RoleDraugListConfig row = ConfigDataMgr.Instance.GetDraugConfigByID(draug.mDraugId)!;
        _game.DoAndWaitFor(
            DevelopEvents.DraugAccepted, () => Model.ReplaceDraug(hero.m_Uid, slot.m_DraugIndex, row, draug.draugId));
    }

    /// <summary>Lets a hero inherit from another one for diamonds. Returns the text of the confirmation.</summary>
    private string Inherit(HeroDevelopData receiver, HeroDevelopData giver)
    {
        // Loads the texts before the question is built, because a caller searches it for the word
        // "diamonds".
        LocalizationManager.Instance.Init();
        string question = "";
        _game.DoAndWaitFor(DevelopEvents.LevelsInherited, () =>
        {
            // Opens the confirmation instead of inheriting right away. Its parameters are read
            // from the panel's intent, and calling OkAction takes the place of a tap on the
            // button.
            Model.OnClickExtend((int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, receiver, giver);
            var intent = (UIIntentCustom)UIManager.Instance.GetTaskBaseByName(ComDef.PopUpPanel)!.Intent!;
            PopUpPanelParams messageBox = intent.GetClassParam<PopUpPanelParams>("params")!;
            // A message that is computed on demand takes precedence over the fixed one. It is read
            // before confirming, while it still describes the state that the player agrees to.
            question = messageBox.GetCurrentMsg?.Invoke() ?? messageBox.Msg!;
            messageBox.OkAction!();
        });
        return question;
    }

    private void AssertStronger(HeroDevelopData hero, int oldPower)
    {
        // InRange includes its limits, so the lower one is oldPower + 1: from 100, the hero needs
        // at least 101, and equal power fails.
        Assert.InRange(hero.m_Power, oldPower + 1, int.MaxValue);
        AssertSameAsServer();
    }

    /// <summary>Checks that the client's heroes and soldiers match the server's data.</summary>
    private void AssertSameAsServer()
    {
        // Described before the server is asked, because the reply could also update the client's
        // heroes and thereby hide a difference.
        string[] heroes = [.. Owned.GetHeroData().Values.Select(Describe)];
        GetHeroListReply heroReply = _game.Online.Send<GetHeroListReply>(new ClientMessage { getHeroList = new() });
        // Builds new client objects from the server's data, so derived values such as power are
        // calculated from scratch and compared with those the client updated step by step. The
        // order of the heroes has to match as well.
        Assert.Equal(heroReply.hero.Select(hero => Describe(new HeroDevelopData(hero, HeroOwner.Player))), heroes);

        GetWarriorListReply soldierReply = _game.Online.Send<GetWarriorListReply>(new ClientMessage { getWarriorList = new() });
        // Both sides are sorted, so the order of the soldiers does not matter.
        Assert.Equal(
            soldierReply.warrior.Select(soldier => Describe(new SoldierDevelopData(soldier, ConfigDataMgr.Instance))).Order(),
            Owned.GetSoldierData().Values.Select(Describe).Order());
    }

    /// <summary>
    /// Only what appears in this text is compared, so a new property of heroes has to be added here
    /// to be checked. Text also makes a failed comparison readable.
    /// </summary>
    private static string Describe(HeroDevelopData hero)
    {
        string skills = string.Join(',', hero.m_SkillList.Select(skill => skill.m_Level));
        string draugs = string.Join(',', hero.m_HeroDraugList.Select(
            slot => (slot.m_DraugID, slot.m_Level, slot.m_CurrLvExp, slot.m_UnlockState)));
        string equipment = string.Join(',', hero.m_EquipmentList.Select(slot => slot.m_Equiped));
        return $"Hero {hero.m_RoleID}: quality {hero.m_Quality}, level {hero.m_Level}, experience {hero.m_Exp}, "
            + $"stars {hero.m_Stars}, power {hero.m_Power}, skills {skills}, draugs {draugs}, equipment {equipment}";
    }

    /// <summary>
    /// Includes the instance ID, because a player can have several soldiers of the same kind.
    /// </summary>
    private static string Describe(SoldierDevelopData soldier) =>
        $"Soldier {soldier.m_Uid} {soldier.m_SoldierID}: level {soldier.m_Level}, experience {soldier.m_Exp}, "
        + $"stars {soldier.m_Stars}";
}

/// <summary>Runs the same tests with a server that adds the data of all heroes and soldiers to each reply.</summary>
[Collection("Game")]
public sealed class ImprovementWithUpdatesTests : ImprovementTests
{
    protected override void Prepare(GameSession game)
    {
        base.Prepare(game);
        // The action runs after a request has been handled, so the lists already contain the
        // improvement that the same reply reports. The client must cope with getting both, without
        // applying the gain twice or losing track of the objects that the tests hold.
        game.Rules!.AfterRequests(session =>
        {
            session.Envelope.updateHeroReply = new() { result = RESULT.RESULT_SUCCESS };
            session.Envelope.updateHeroReply.heroList.AddRange(session.Save.Heroes);
            session.Envelope.updateWarriorReply = new() { result = RESULT.RESULT_SUCCESS };
            session.Envelope.updateWarriorReply.warriorList.AddRange(session.Save.Soldiers);
        });
    }
}
