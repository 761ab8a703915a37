/*
 * Opens the screens that follow a fight or a building upgrade in a running test game, and checks
 * their texts, lists, buttons and timing. A test first writes the outcome into shared state, such
 * as the fight session, the arena or alliance data or the drop, and then opens the screen through
 * a helper like ShowResult or OpenTitanResult. Animations advance with Step, so a check depends on
 * the seconds stepped before it, including those inside Click. The state is reached through static
 * properties; the tests of one xUnit collection don't run in parallel, and Dispose restores the
 * level-up flag.
 */
using Common;
using SkiaSharp;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The result screens of all kinds of fights.</summary>
[Collection("Game")]
public sealed class ResultTests : IDisposable
{
    /// <summary>
    /// Used in two ways: ShowResult takes it as the longest time in which the content may appear,
    /// while OpenTitanResult steps through all of it.
    /// </summary>
    private const double BannerSeconds = 1;
    /// <summary>
    /// Item ids for the drop. Entries with the first id are added up in the victory screen's
    /// experience text, and those with the second one appear in its currency list.
    /// </summary>
    private const int PlayerExperience = 9, Coins = 2;

    private readonly PlayerGame _game = new();

    /// <summary>
    /// Field initializers run before this body, so the game exists when User is read. Equal levels
    /// mean that nothing was gained during the fight; the level-up test sets them apart, 5 at the
    /// start and 7 at the end.
    /// </summary>
    public ResultTests() => Session.playLevel = User.Level;

    private static UserBase User => PlayerContext.UserBase;
    private static FightSession Session => FightUtil.Session;
    private static PlayerContext.ArenaData Arena => PlayerContext.Instance.arenaData;
    private static bool IsLevelUpShown => UIManager.Instance.IsUIShow(ComDef.PlayerUpgradeUITask);

    /// <summary>
    /// xUnit calls this after a failed test as well. Two tests switch the flag off, and it is
    /// reached through a static property, so it is switched on again before the game goes away.
    /// </summary>
    public void Dispose()
    {
        User.CanShowLvChange = true;
        _game.Dispose();
    }

    /// <summary>
    /// With two stars earned, the first one is visible as soon as ShowResult returns, the second
    /// one appears within the next 0.6 seconds, and the third one is still hidden a second later.
    /// </summary>
    [Fact]
    public void Victory_screen_shows_the_stars_one_after_another()
    {
        Session.fightStart = 2;
        UI_PveWin victory = ShowResult<UI_PveWin>();
        Assert.Equal([true, false, false], GetVisibleStars(victory));
        Step(0.6);
        Assert.Equal([true, true, false], GetVisibleStars(victory));
        Step(1);
        Assert.Equal([true, true, false], GetVisibleStars(victory));
    }

    /// <summary>
    /// Assert.Same proves that the second victory reuses the first one's panel. Stars left visible
    /// on it would therefore show up in the second result, which has earned none.
    /// </summary>
    [Fact]
    public void Victory_screen_does_not_keep_the_stars_of_the_previous_victory()
    {
        Session.fightStart = 2;
        UI_PveWin victory = ShowResult<UI_PveWin>();
        Step(1);
        Click(victory.m_Confirm);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.PveWinUITask));

        Session.fightStart = 0;
        Assert.Same(victory, ShowResult<UI_PveWin>());
        Step(1);
        Assert.Equal([false, false, false], GetVisibleStars(victory));
    }

    /// <summary>
    /// The first screen is closed without a single step, so its animation has had no time to run.
    /// Stepping through the banner's duration afterwards gives any leftover of it the chance to
    /// disturb the second opening.
    /// </summary>
    [Fact]
    public void Victory_screen_plays_its_banner_even_if_the_previous_one_was_closed_early()
    {
        EventManager.Brocast(EventNameConstant.EventOnOpenPveWinTask);
        UIManager.Instance.CloseUI(ComDef.PveWinUITask);
        Step(BannerSeconds);
        // ShowResult also checks that the content is hidden during the banner's animation.
        ShowResult<UI_PveWin>();
    }

    [Theory]
    [InlineData(EMFightSource.WorldMap, true)]
    [InlineData(EMFightSource.DailyCopy, false)]
    public void Victory_screen_shows_stars_and_a_repeat_button_only_in_the_campaign(EMFightSource source, bool isCampaign)
    {
        Session.Setup = new FightSetup(source);
        UI_PveWin victory = ShowResult<UI_PveWin>();
        Assert.Equal(isCampaign, victory.m_Stars.VisibleInTree);
        Assert.Equal(isCampaign, victory.m_Again.VisibleInTree);
        Assert.True(victory.m_Confirm.VisibleInTree);
    }

    /// <summary>
    /// The five entries end up in different places: 5 + 7 = 12 experience, 100 coins in the
    /// currency list, and three potions in the item list. The entry with id 1000 appears in neither
    /// list, which the exact list contents check.
    /// </summary>
    [Theory]
    [InlineData(EMFightSource.WorldMap)]
    [InlineData(EMFightSource.DailyCopy)]
    public void Victory_screen_shows_all_rewards(EMFightSource source)
    {
        const int potion = 1001;
        Session.Setup = new FightSetup(source);
        // Integer division can round the quarter down, which is why the progress bar is compared
        // with 0.25 within a tolerance of 0.02.
        int quarterLevel = PlayerContext.Instance.InfoSettingData.getUpLevelExp() / 4;
        PlayerContext.Instance.UpdateCurrency4Server(new() { type = CURRENCY_TYPE.CURRENCY_TYPE_EXP, num = quarterLevel });
        WorldMap.Instance.SetDrop(
        [
            CreateItem(PlayerExperience, 5),
            CreateItem(Coins, 100),
            CreateItem(PlayerExperience, 7),
            CreateItem(1000, 1),
            CreateItem(potion, 3),
        ]);
        UI_PveWin victory = ShowResult<UI_PveWin>();
        Step(2);
        Assert.Equal("12", victory.m_EmpiricalValue.Text);
        Assert.Equal(0.25, victory.m_levelProgress.Value / victory.m_levelProgress.Max, 0.02);

        Assert.Equal(["100"], GetCurrencies(victory.m_ResList));
        // The list must be at least as tall as its first cell; a list with the right content could
        // still have collapsed to no height.
        Assert.True(victory.m_ResList.Height >= victory.m_ResList.Item(0)!.Height);
        Assert.False(victory.m_NoLoot.Visible);

        Assert.Equal(1, victory.m_ItemList2.m_ItemList.ItemCount);
        UI_ItemCell item = ((UI_ItemCell2)victory.m_ItemList2.m_ItemList.Item(0)!).m_Btn_ItemCell;
        Assert.True(item.Visible);
        Assert.Equal(potion, item._configId);
        Assert.Equal("3", item.m_Count.Text);
    }

    /// <summary>
    /// The statistics are a child of the victory panel and are found by name. As the panel is
    /// reused for later victories, a child that stayed behind would appear there again.
    /// </summary>
    [Fact]
    public void Closing_the_victory_screen_also_closes_the_statistics()
    {
        UI_PveWin victory = ShowResult<UI_PveWin>();
        Click(victory.m_View);
        Assert.NotNull(victory.Child(FightResult.StatisticsName));
        UIManager.Instance.CloseUI(ComDef.PveWinUITask);
        Assert.Null(victory.Child(FightResult.StatisticsName));
    }

    [Fact]
    public void Level_gained_in_a_fight_is_announced_on_the_victory_screen()
    {
        LocalizationManager.Instance.Init();
        // The order matters. The level is set to 5 while announcements are still allowed, so an
        // upgrade screen that this may open is closed next. Then the flag holds back the
        // announcement of level 7, which the victory screen has to make up for.
        User.Level = 5;
        Session.playLevel = 5;
        UIManager.Instance.CloseUI(ComDef.PlayerUpgradeUITask);
        User.CanShowLvChange = false;
        User.Level = 7;
        Assert.False(IsLevelUpShown);

        UI_PveWin victory = ShowResult<UI_PveWin>();
        // The screen begins with the level from the start of the fight. Level 7 and its larger
        // experience bar are checked after the upgrade screen has appeared.
        Assert.Equal("5", victory.m_Level.Text);
        Step(2);
        Assert.True(IsLevelUpShown);
        var levelUp = Panel<UI_BuildingUpgrade>(ComDef.PlayerUpgradeUITask);
        var levels = (UI_PlayerLvUp)levelUp.m_ItemList3.Item(0)!;
        Assert.EndsWith("5", levels.m_Before.Text);
        Assert.EndsWith("7", levels.m_After.Text);

        Step(2);
        // The text is a regular expression: its plus sign repeats the space before it, so one or
        // more spaces may stand between 60 and 10, and the dollar sign demands that nothing
        // follows.
        Assert.Matches("Vigor limit 70 74 Gift 60 +10$", levelUp.m_ItemList3.VisibleText());
        Assert.Equal("7", victory.m_Level.Text);
        Assert.Equal(PlayerContext.Instance.InfoSettingData.getUpLevelExp(), victory.m_levelProgress.Max);
    }

    /// <summary>
    /// The expected gift isn't written down but measured: the server's save is put on level 9 and
    /// given the experience of config entry 9, and the diamonds gained by that are the gift. The
    /// upgrade screen for levels 9 to 10 must then show the same amount.
    /// </summary>
    [Fact]
    public void Level_up_screen_shows_the_gift_that_the_player_receives()
    {
        const CURRENCY_TYPE diamonds = CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND;
        LocalizationManager.Instance.Init();
        int gift = 0;
        _game.Online.Server.Edit(game =>
        {
            game.Save.User.level = 9;
            int diamondsBefore = game.Amount(diamonds);
            game.Give(CURRENCY_TYPE.CURRENCY_TYPE_EXP, game.Config.PlayerLevelUpConfigs.Value![9]!.UpExp);
            gift = game.Amount(diamonds) - diamondsBefore;
        });

        Common.Common.OnUpgradePlayerLevel(beforeLevel: 9, afterLevel: 10);
        Step(3);
        var levelUp = Panel<UI_BuildingUpgrade>(ComDef.PlayerUpgradeUITask);
        Assert.Matches($"Gift 30 +{gift} ", levelUp.m_ItemList3.VisibleText());
    }

    /// <summary>
    /// The flag is switched off and the test doesn't switch it on again. Level 4 can therefore be
    /// announced at the end only if closing the defeat screen has lifted the suppression.
    /// </summary>
    [Fact]
    public void Level_up_screen_can_appear_again_after_the_defeat_screen_is_closed()
    {
        User.Level = 3;
        UIManager.Instance.CloseUI(ComDef.PlayerUpgradeUITask);
        User.CanShowLvChange = false;
        ShowResult<UI_PveLose>();
        // Waits as long as Click does before a tap, so that the screen already accepts input when
        // Escape is pressed.
        Step(0.7);
        _game.Online.App.Press(Key.Escape);
        User.Level = 4;
        Assert.True(IsLevelUpShown);
    }

    [Fact]
    public void Defeat_screen_links_to_screens_for_improving_the_team()
    {
        Assert.Equal("hero", GetTab(FollowLink(defeat => defeat.m_HeroFormation, ComDef.DevelopUITask)));
        Assert.Equal("soldier", GetTab(FollowLink(defeat => defeat.m_SummonSoldiers, ComDef.DevelopUITask)));
        FollowLink(defeat => defeat.m_SummonHeroes, ComDef.LuckyUITask);

        static string GetTab(UIWindow window) => ((Develop.UI_TeamPanel)window.Content!).m_c1.SelectedPage;

        // Following a link closes the defeat screen, so each call opens a new one. The window is
        // fetched while the linked screen is still open, and its selected tab is read after the
        // screen has been closed.
        UIWindow FollowLink(Func<UI_PveLose, Button> getButton, string screen)
        {
            Click(getButton(ShowResult<UI_PveLose>()));
            Assert.True(UIManager.Instance.IsUIShow(screen));
            Assert.False(UIManager.Instance.IsUIShow(ComDef.PveLoseUITask));
            UIWindow window = UIManager.Instance.GetTaskBaseByName(screen)!.mWindow!;
            UIManager.Instance.CloseUI(screen);
            return window;
        }
    }

    /// <summary>
    /// Compares the table with the fight itself and both halves of the table with each other.
    /// Heroes are listed in the first half and monsters in the second; in a row, the first count is
    /// damage dealt and the second one damage taken.
    /// </summary>
    [Fact]
    public void Statistics_show_the_damage_of_both_sides()
    {
        FightModelBase fight = LoseFight();
        UI_PveLose defeat = ShowResult<UI_PveLose>();
        Click(defeat.m_View);
        var statistics = (global::Fight.UI_Statistics)defeat.Child(FightResult.StatisticsName)!;
        global::Fight.UI_HeroList[] heroes = GetRows(statistics.m_Lab1.m_HeroList);
        global::Fight.UI_HeroList[] enemies = GetRows(statistics.m_Lab2.m_HeroList);

        // The damage that one side dealt is the damage that the other side took.
        MonsterData monster = fight.Roles.monsters[0];
        // The lost life of one monster equals the heroes' whole damage because LoseFight puts a
        // single monster into the fight.
        Assert.Equal(monster.maxHp - monster.currHp, GetDamageDealt(heroes));
        Assert.Equal(GetDamageTaken(enemies), GetDamageDealt(heroes));
        Assert.Equal(GetDamageDealt(enemies), GetDamageTaken(heroes));
        Assert.Single(heroes, row => row.m_Mvp.Visible);
        Assert.Single(enemies, row => row.m_Mvp.Visible);
        // The name in the configuration contains the separator, so a raw name in the first enemy
        // row would fail here.
        Assert.DoesNotContain('|', enemies[0].m_UserName.Text);

        static global::Fight.UI_HeroList[] GetRows(List list) =>
            [.. Enumerable.Range(0, list.ItemCount).Select(i => (global::Fight.UI_HeroList)list.Item(i)!)];

        static int GetDamageDealt(global::Fight.UI_HeroList[] rows) => rows.Sum(row => int.Parse(row.m_Count1.Text));
        static int GetDamageTaken(global::Fight.UI_HeroList[] rows) => rows.Sum(row => int.Parse(row.m_Count2.Text));
    }

    /// <summary>
    /// The needed level comes from the configuration, so the test follows changes to it. One level
    /// below, the button shows a price other than the free text and opens no message box; at the
    /// needed level, on the same open screen, it does.
    /// </summary>
    [Fact]
    public void Heroes_can_be_revived_with_the_required_VIP_level()
    {
        FightModelBase fight = LoseFight();
        int neededLevel = ConfigDataMgr.Instance.GetVipLvByUnLockFun(EMVipFunType.DungeonCombatResSwitch);
        PlayerContext.Instance.vipData.AddVIPExp(0, neededLevel - 1);
        UI_PveLose defeat = ShowResult<UI_PveLose>();
        Assert.NotEqual(Texts.Free, defeat.m_Resurrection.m_Count.Text);
        Click(defeat.m_Resurrection);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.PopUpPanel));

        PlayerContext.Instance.vipData.AddVIPExp(0, neededLevel);
        Click(defeat.m_Resurrection);
        Click(BootedGame.MessageBox.m_Btn_ok);
        // The confirmed revival is checked after one tick of the fight model, which the test
        // drives by itself.
        fight.Tick();
        Assert.Equal(1, fight.resurgenceNum);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.PveLoseUITask));
    }

    /// <summary>
    /// Shows the defeat screen twice during one fight. While the monster lives, the heroes can be
    /// revived; once it is dead there is nothing left to fight, so the button must be hidden
    /// although the screen is still the one for a defeat.
    /// </summary>
    [Fact]
    public void Heroes_cannot_be_revived_after_a_victory_that_the_server_refused()
    {
        FightModelBase fight = PlayerContext.Instance.fightModel;
        fight.Enter(Fights.CreateData() with { tempMonsterList = [Fights.Monster()] }, seed: 1);
        fight.TickUntil(() => fight.gridType == EMGridType.Select);
        Assert.True(ShowResult<UI_PveLose>().m_Resurrection.Visible);
        // The screen has to be closed in between, because ShowResult expects to find the content
        // hidden right after raising the event.
        UIManager.Instance.CloseUI(ComDef.PveLoseUITask);

        fight.KillMonsters();
        Assert.False(ShowResult<UI_PveLose>().m_Resurrection.Visible);
    }

    /// <summary>
    /// Arena.Score already includes the win, and the screen counts up to it. With 900 and a gain of
    /// 25 the count starts at 875, and the early check allows 875 to 888, since 25 / 2 is 12 in
    /// integers. A gain of 0 leaves just 900 and is shown without a plus sign.
    /// </summary>
    [Theory]
    [InlineData(25, "+25")]
    [InlineData(0, "0")]
    public void Arena_victory_adds_cups_during_a_season(int gainedCups, string change)
    {
        UI_PvpWin victory = ShowArenaVictory(score: 900, gainedCups);
        Assert.Equal(change, victory.m_JiaBeishu.Text);
        Assert.True(victory.m_JiaBeishu.Visible);
        Assert.False(victory.m_Resulting.Visible);
        Assert.InRange(int.Parse(victory.m_Score.Text), 900 - gainedCups, 900 - gainedCups / 2);

        Step(2.5);
        Assert.Equal("900", victory.m_Score.Text);
        Assert.True(victory.m_ResList.Visible);
        Assert.Equal(["100"], GetCurrencies(victory.m_ResList));
    }

    /// <summary>
    /// The same numbers as during a season end differently here: the score stays at 900 - 25 = 875
    /// after the time in which it would have counted up, and a notice replaces the change and the
    /// currencies.
    /// </summary>
    [Fact]
    public void Arena_victory_adds_no_cups_between_seasons()
    {
        UI_PvpWin victory = ShowArenaVictory(score: 900, gainedCups: 25, isSeasonRunning: false);
        Assert.False(victory.m_JiaBeishu.Visible);
        Assert.False(victory.m_ResList.Visible);
        Assert.True(victory.m_Resulting.Visible);
        Step(2.5);
        Assert.Equal("875", victory.m_Score.Text);
    }

    /// <summary>
    /// Both conditions are tested at their edge: 800 cups are enough and 799 are not, and rank 0
    /// counts as unranked even with 900 cups. The text is filled in whether or not it is visible.
    /// </summary>
    [Theory]
    [InlineData(800, 12, true)]
    [InlineData(799, 12, false)]
    [InlineData(900, 0, false)]
    public void Arena_rank_is_only_shown_to_ranked_players_with_enough_cups(int score, int rank, bool isShown)
    {
        Arena.GlobalRank = rank;
        UI_PvpWin victory = ShowArenaVictory(score, gainedCups: 25);
        Assert.Equal(isShown, victory.m_GlobalRank.Visible);
        Assert.Equal($"{rank}", victory.m_GlobalRank.Text);
    }

    /// <summary>
    /// As with a victory, the score is the one after the fight, so 780 is the final number and -20
    /// is shown beside it. The drop's second entry has a count of 0 and must not take up a cell in
    /// the currency list.
    /// </summary>
    [Fact]
    public void Arena_defeat_costs_cups()
    {
        WorldMap.Instance.SetDrop([CreateItem(Coins, 100), CreateItem(3, 0)]);
        Arena.Score = 780;
        Arena.LoseScore = -20;
        Arena.gradeSafe = GRADESAFE.GRADE_NONE;
        PlayerContext.Instance.AllianceModuleData.MyAllianceInfoData.alliance = new() { allianceName = "Ravens" };
        UI_PvpLose defeat = ShowResult<UI_PvpLose>();
        Assert.Equal("-20", defeat.m_JiaBeishu.Text);
        Assert.Equal(["100"], GetCurrencies(defeat.m_ResList));
        Assert.False(defeat.m_NoLoot.Visible);
        Assert.Equal("Ravens", defeat.m_LianMengName.Text);
        Assert.True(defeat.m_LianMengName.Visible);

        Step(2.5);
        Assert.Equal(User.Nickname, defeat.m_UserName.Text);
        Assert.Equal("780", defeat.m_Score.Text);
    }

    /// <summary>
    /// The protection text takes the place of the number. With a loss of 0 there is nothing to
    /// count down, so the score is right without further steps.
    /// </summary>
    [Fact]
    public void Arena_defeat_costs_no_cups_if_the_grade_is_protected()
    {
        Arena.Score = 780;
        Arena.LoseScore = 0;
        Arena.gradeSafe = GRADESAFE.GRADE_SAFE;
        UI_PvpLose defeat = ShowResult<UI_PvpLose>();
        Assert.Equal(Texts.LeagueProtected, defeat.m_JiaBeishu.Text);
        Assert.Equal("780", defeat.m_Score.Text);
    }

    /// <summary>
    /// Both screens implement ITitanResult, so one test covers them. The life bar must show 500 /
    /// 2000 = 0.25. The word boundaries in the patterns keep the 50 of this battle from matching
    /// inside the total of 350.
    /// </summary>
    [Theory]
    [InlineData(ComDef.TitanWinUITask)]
    [InlineData(ComDef.TitanLoseUITask)]
    public void Titan_result_screen_shows_the_damage_and_the_ranking(string screen)
    {
        AllianceModuleData alliance = PlayerContext.Instance.AllianceModuleData;
        alliance.star = 3;
        alliance.tiTanHp = 500;
        alliance.tiTanMaxHp = 2000;
        alliance.onceDamage = 50;
        alliance.MyTitanRank = new() { rankNumber = 7, attackDamage = 350 };
        alliance.AllianceTitanRanks =
            [new() { rankNumber = 1, attackDamage = 900, allianceMember = new() { userName = "Freya" } }];

        var result = (ITitanResult)OpenTitanResult(screen);
        Assert.Equal(3, result.m_star.ItemCount);
        Assert.Equal(0.25, result.m_BloodStrip.Value / result.m_BloodStrip.Max);
        Assert.Matches($@"^{Texts.ThisBattle}.*\b50\b", result.m_DamageOnce.Text);
        Assert.Matches($@"^{Texts.TotalDamage}.*\b350\b", result.m_DamageTotal.Text);
        Assert.Matches($@"^{Texts.TitanRank}.*\b7\b", result.m_Rank.Text);
        var best = (UI_TitanRankCell)result.m_PayNamelist.Item(0)!;
        Assert.Equal("1. Freya", best.m_RowLeft.Text);
        Assert.Equal("900", best.m_RowRight.Text);
    }

    [Theory]
    [InlineData(ComDef.PvpWinUITask)]
    [InlineData(ComDef.TitanWinUITask)]
    public void Result_stays_visible_until_the_next_screen_has_been_drawn(string screen)
    {
        UIManager.Instance.Open(screen, push: false);
        // Lets the opening animation finish first; otherwise the banner's color could change by
        // itself between two screenshots.
        Step(3);
        Node banner = Panel<Component>(screen).Find("Wings")!;
        SKColor color = GetColor();
        Click((Button)Panel<Component>(screen).Find("Confirm")!);
        Assert.False(UIManager.Instance.IsUIShow(screen));
        // The click ends with 0.1 seconds of stepping, so the manager already reports the screen
        // as closed while the picture must still show it. The color may change during the 0.3
        // seconds after that.
        Assert.Equal(color, GetColor());
        Step(0.3);
        Assert.NotEqual(color, GetColor());

        // Renders the current frame and reads the pixel in the middle of the banner, so the
        // comparison depends on what is really drawn and not on the state of the nodes.
        SKColor GetColor()
        {
            (float x, float y) = banner.LocalToGlobal(banner.Width / 2, banner.Height / 2);
            using SKBitmap screenshot = SKBitmap.FromImage(_game.Online.App.Draw());
            return screenshot.GetPixel((int)x, (int)y);
        }
    }

    [Fact]
    public void Killing_the_Titan_is_a_victory()
    {
        var victory = (UI_TitanWin)OpenTitanResult(ComDef.TitanWinUITask);
        Assert.True(victory.m_Wings.m_Win1.m_Victory.VisibleInTree);
        Click(victory.m_Confirm);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.TitanWinUITask));
    }

    /// <summary>
    /// The remaining time of one second has to be set before the screen opens. It runs out during
    /// the three seconds of waiting that follow, and then the button for another fight brings up a
    /// tip and leaves the result open.
    /// </summary>
    [Fact]
    public void Titan_that_survived_can_be_fought_again_until_the_time_is_up()
    {
        PlayerContext.Instance.AllianceModuleData.lastTime = 1;
        var defense = (UI_TitanLose)OpenTitanResult(ComDef.TitanLoseUITask);
        Assert.True(defense.m_Wings.m_Win1.m_Defense.VisibleInTree);
        Step(2);
        Assert.Equal(Texts.TimeIsUp, defense.m_ResetColdDown.Text);
        Assert.StartsWith($"{User.TaiTanStrength}/", defense.m_Price.Text);

        Click(defense.m_Again);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.TipsPanel));
        Assert.True(UIManager.Instance.IsUIShow(ComDef.TitanLoseUITask));
    }

    /// <summary>
    /// The building already has its new level when the pop-up opens, so the pop-up compares it with
    /// the level below: for level 2, the capacities of levels 1 and 2. The three rows appear in
    /// turn, and just the first is visible after 0.4 seconds.
    /// </summary>
    [Fact]
    public void Building_upgrade_pop_up_lists_the_old_and_new_values()
    {
        UI_BuildingUpgrade popup = OpenUpgrade(GetWarehouse(level: 2));
        Step(0.4);
        Assert.Equal([true, false, false], GetRows(popup).Select(row => row.Visible));
        Step(1);
        Assert.Equal($"{GetCapacity(1)}", GetRows(popup)[1].m_Before.Text);
        Assert.Equal($"{GetCapacity(2)}", GetRows(popup)[1].m_After.Text);
    }

    [Fact]
    public void Building_upgrade_pop_up_does_not_mix_the_values_of_two_buildings()
    {
        // Rows of the first building that haven't appeared yet must not overwrite those of the next one.
        OpenUpgrade(GetWarehouse(level: 2));
        BuildingData castle = PlayerContext.Instance.cityData.m_MainCastleData!;
        UI_BuildingUpgrade popup = OpenUpgrade(castle);
        Step(2);
        Assert.StartsWith(castle.m_BuildingName, GetRows(popup)[0].m_Attribute1.Text);
        Assert.DoesNotContain(GetRows(popup), row => row.m_After.Text == $"{GetCapacity(2)}" && row.m_DoubleProp.Visible);

        // The pop-up has no close button, so Escape does the same as a click outside.
        _game.Online.App.Press(Key.Escape);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.BuildingLvUpPop));
    }

    private static Item CreateItem(int id, int count) => new() { configId = id, count = count };

    /// <summary>
    /// A star counts as visible as soon as its foreground is no longer fully transparent, so one
    /// that is still fading in is included. The result is in the order of the stars.
    /// </summary>
    private static bool[] GetVisibleStars(UI_PveWin victory)
    {
        UI_WinStar[] stars = [victory.m_Star1, victory.m_Star2, victory.m_Star3];
        return [.. stars.Select(star => star.m_Foreground.Alpha > 0)];
    }

    /// <summary>
    /// Returns the amounts as displayed, in list order. The cast makes a test fail if the list
    /// holds another kind of cell.
    /// </summary>
    private static string[] GetCurrencies(List list) =>
        [.. Enumerable.Range(0, list.ItemCount).Select(i => ((UI_ResCell)list.Item(i)!).m_ShuLiang.Text)];

    /// <summary>Plays a fight that the heroes can't win.</summary>
    private static FightModelBase LoseFight()
    {
        // The monster's name consists of two parts, separated by "|".
        const int monsterWithLongName = 20131;
        FightEnterData data =
            Fights.CreateData() with { tempMonsterList = [Fights.Monster() with { RoleId = monsterWithLongName }] };
        // With one life point each, the heroes fall to the first damage they take. This must
        // happen before Enter, which receives the data.
        foreach (FighterData hero in data.heroList) hero.Properties[(int)FightPropertyType.Life] = 1;

        FightModelBase fight = PlayerContext.Instance.fightModel;
        fight.Enter(data, seed: 1);
        // Nobody taps during the run below, so the automatic battle has to play the rounds in
        // which the monster can strike.
        fight.SetAutoBattleMode(EmAutoFightWay.All);
        Fights.Run(fight, seconds: 600);
        fight.Tick(60);
        return fight;
    }

    /// <summary>
    /// The city data arrives some time after the start, hence the wait. The level is changed on the
    /// shared building object itself, not on a copy, which the pop-up then receives.
    /// </summary>
    private BuildingData GetWarehouse(int level)
    {
        _game.Online.WaitUntil(() => PlayerContext.Instance.cityData.m_WarehouseData != null);
        BuildingData warehouse = PlayerContext.Instance.cityData.m_WarehouseData!;
        warehouse.m_Level = level;
        return warehouse;
    }

    /// <summary>
    /// The capacity is the key of the first pair in the level's parsed Efficacy value.
    /// </summary>
    private static int GetCapacity(int warehouseLevel) => CityUtil.GetIntFloat(
        ConfigDataMgr.Instance.GetBuildingLevelConfigByIDLv((int)EMBuildingType.Warehouse, warehouseLevel)!.Efficacy)[0].m_Key;

    /// <summary>
    /// Includes rows that are still hidden, so callers check Visible themselves.
    /// </summary>
    private static UI_BuildingLvUpListItem[] GetRows(UI_BuildingUpgrade popup) =>
        [.. Enumerable.Range(0, popup.m_ItemList1.ItemCount).Select(i => (UI_BuildingLvUpListItem)popup.m_ItemList1.Item(i)!)];

    /// <summary>
    /// Returns without stepping, so the caller decides how many rows have appeared. Opening a
    /// second building right after the first one depends on that.
    /// </summary>
    private static UI_BuildingUpgrade OpenUpgrade(BuildingData building)
    {
        UIManager.Instance.Open(ComDef.BuildingLvUpPop, push: false, ("building", building));
        return Panel<UI_BuildingUpgrade>(ComDef.BuildingLvUpPop);
    }

    private Component OpenTitanResult(string screen)
    {
        UIManager.Instance.Open(screen, push: false);
        Step(BannerSeconds);
        return Panel<Component>(screen);
    }

    /// <summary>
    /// The score is meant to be the one after the win; the screen derives the earlier one by
    /// subtracting the gained cups.
    /// </summary>
    private UI_PvpWin ShowArenaVictory(int score, int gainedCups, bool isSeasonRunning = true)
    {
        Arena.Score = score;
        Arena.WinScore = gainedCups;
        Arena.seasoning = isSeasonRunning;
        WorldMap.Instance.SetDrop([CreateItem(Coins, 100)]);
        return ShowResult<UI_PvpWin>();
    }

    /// <summary>Raises the event that opens a result screen, and waits for its content to appear.</summary>
    private TPanel ShowResult<TPanel>() where TPanel : Component
    {
        // The panel's type name yields both names: UI_PveWin becomes PveWin, which gives the event
        // EventOnOpenPveWinTask and the screen PveWinUITask. A panel that doesn't follow this
        // pattern can't be opened here.
        string name = typeof(TPanel).Name["UI_".Length..];
        EventManager.Brocast($"EventOnOpen{name}Task");
        var panel = Panel<TPanel>($"{name}UITask");
        Assert.False(panel.Find("Confirm")!.Visible);
        // StepUntil returns false if the button hasn't appeared in time, which fails the test. The
        // short step after it gives the content's own animations a start, such as that of the
        // first star.
        Assert.True(_game.Online.App.StepUntil(() => panel.Find("Confirm")!.Visible, BannerSeconds));
        Step(0.05);
        return panel;
    }

    private void Step(double seconds) => _game.Online.App.Step(seconds);

    /// <summary>
    /// Taps the middle of the button in screen coordinates, as a player would. Each call moves the
    /// game on by 0.8 seconds in all, which counts in tests that check timing.
    /// </summary>
    private void Click(Button button)
    {
        // Buttons ignore clicks at first, so that players don't tap them by accident.
        Step(0.7);
        (float x, float y) = button.LocalToGlobal(button.Width / 2, button.Height / 2);
        _game.Online.App.Click(x, y);
        Step(0.1);
    }
}
