using Common;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The result screens of all kinds of fights.</summary>
[Collection("Game")]
public sealed class ResultTests : IDisposable
{
    private const double BannerSeconds = 1;

    private readonly PlayerGame _game = new();

    public ResultTests() => Fight.playLevel = User.Level;

    private static UserBase User => PlayerContext.UserBase;
    private static FightSession Fight => FightUtil.Session;

    public void Dispose()
    {
        User.CanShowLvChange = true;
        _game.Dispose();
    }

    [Fact]
    public void Stars_appear_one_after_another_and_are_reset_for_the_next_victory()
    {
        Fight.fightStart = 2;
        UI_PveWin win = Show<UI_PveWin>(EventNameConstant.EventOnOpenPveWinTask);
        Assert.Equal([true, false, false], Lit(win));
        Step(0.6);
        Assert.Equal([true, true, false], Lit(win));
        Step(1);
        Assert.False(win.m_Star3.m_Foreground.Alpha > 0);

        Click(win.m_Confirm);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.PveWinUITask));

        // A screen that was closed during its banner must not affect the next one.
        EventManager.Brocast(EventNameConstant.EventOnOpenPveWinTask);
        UIManager.Instance.CloseUI(ComDef.PveWinUITask);
        Step(BannerSeconds);

        Fight.fightStart = 0;
        Assert.Same(win, Show<UI_PveWin>(EventNameConstant.EventOnOpenPveWinTask));
        Step(1);
        Assert.Equal([false, false, false], Lit(win));
    }

    [Theory]
    [InlineData(EMFightSource.WorldMap, true)]
    [InlineData(EMFightSource.DailyCopy, false)]
    public void Only_campaign_victories_show_stars_and_can_be_repeated(EMFightSource source, bool isCampaign)
    {
        Fight.Setup = new FightSetup(source);
        int quarter = PlayerContext.Instance.InfoSettingData.getUpLevelExp() / 4;
        PlayerContext.Instance.UpdateCurrency4Server(new() { type = CURRENCY_TYPE.CURRENCY_TYPE_EXP, num = quarter });
        WorldMap.Instance.SetDrop([Gain(9, 5), Gain(2, 100), Gain(9, 7), Gain(1000, 1), Gain(1001, 3)]);
        UI_PveWin win = Show<UI_PveWin>(EventNameConstant.EventOnOpenPveWinTask);
        Assert.Equal((isCampaign, isCampaign, true), (
            win.m_Stars.VisibleInTree, win.m_Again.VisibleInTree, win.m_Confirm.VisibleInTree));
        Step(2);
        Assert.Equal("12", win.m_EmpiricalValue.Text);
        Assert.Equal(0.25, win.m_levelProgress.Value / win.m_levelProgress.Max, 0.02);
        Assert.Equal((1, 1), (win.m_ResList.ItemCount, win.m_ItemList2.m_ItemList.ItemCount));
        Assert.Equal("100", ((UI_ResCell)win.m_ResList.Item(0)!).m_ShuLiang.Text);
        UI_ItemCell item = ((UI_ItemCell2)win.m_ItemList2.m_ItemList.Item(0)!).m_Btn_ItemCell;
        Assert.Equal((1001, "3", true), (item._configId, item.m_Count.Text, item.Visible));
        Assert.True(win.m_ResList.Height >= win.m_ResList.Item(0)!.Height);
        Assert.False(win.m_NoLoot.Visible);
        Click(win.m_View);
        Assert.NotNull(win.Child(FightResult.StatisticsName));
        // The statistics must not cover the next result.
        UIManager.Instance.CloseUI(ComDef.PveWinUITask);
        Assert.Null(win.Child(FightResult.StatisticsName));
    }

    [Fact]
    public void Level_gained_in_a_fight_is_shown_with_the_result()
    {
        LocalizationManager.Instance.Init();
        (User.Level, Fight.playLevel) = (5, 5);
        UIManager.Instance.CloseUI(ComDef.PlayerUpgradeUITask);
        User.CanShowLvChange = false;
        User.Level = 7;
        Assert.False(IsLevelUpShown);

        UI_PveWin win = Show<UI_PveWin>(EventNameConstant.EventOnOpenPveWinTask);
        Assert.Equal("5", win.m_Level.Text);
        Step(2);
        Assert.True(IsLevelUpShown);
        var levelUp = Panel<UI_BuildingUpgrade>(ComDef.PlayerUpgradeUITask);
        var row = (UI_PlayerLvUp)levelUp.m_ItemList3.Item(0)!;
        Assert.EndsWith("5", row.m_Before.Text);
        Assert.EndsWith("7", row.m_After.Text);
        Step(2);
        Assert.Matches("Vigor limit 70 74 Gift 60 +10$", levelUp.m_ItemList3.VisibleText());
        Assert.Equal(
            ("7", PlayerContext.Instance.InfoSettingData.getUpLevelExp()), (win.m_Level.Text, (int)win.m_levelProgress.Max));
    }

    [Fact]
    public void Level_ups_are_shown_again_after_a_defeat()
    {
        User.Level = 3;
        UIManager.Instance.CloseUI(ComDef.PlayerUpgradeUITask);
        User.CanShowLvChange = false;
        Show<UI_PveLose>(EventNameConstant.EventOnOpenPveLoseTask);
        Step(0.7);
        _game.Online.App.Press(Key.Escape);
        User.Level = 4;
        Assert.True(IsLevelUpShown);
    }

    [Fact]
    public void Defeat_screen_links_to_ways_to_improve_the_team()
    {
        Assert.Equal("hero", Development(lose => lose.m_HeroFormation));
        Assert.Equal("soldier", Development(lose => lose.m_SummonSoldiers));
        Follow(lose => lose.m_SummonHeroes, ComDef.LuckyUITask);

        string Development(Func<UI_PveLose, Button> way) =>
            ((Develop.UI_TeamPanel)Follow(way, ComDef.DevelopUITask).Content!).m_c1.SelectedPage;

        UIWindow Follow(Func<UI_PveLose, Button> way, string screen)
        {
            Click(way(Show<UI_PveLose>(EventNameConstant.EventOnOpenPveLoseTask)));
            Assert.Equal((true, false), (UIManager.Instance.IsUIShow(screen), UIManager.Instance.IsUIShow(ComDef.PveLoseUITask)));
            var window = UIManager.Instance.GetTaskBaseByName(screen)!.mWindow!;
            UIManager.Instance.CloseUI(screen);
            return window;
        }
    }

    [Fact]
    public void Heroes_can_be_revived_with_the_required_VIP_level()
    {
        const int composedName = 20131;
        FightModelBase fight = PlayerContext.Instance.fightModel;
        FightEnterData data = Fights.CreateData() with { tempMonsterList = [Fights.Monster() with { RoleId = composedName }] };
        foreach (FighterData hero in data.heroList) hero.Properties[(int)FightPropertyType.Life] = 1;
        fight.Enter(data, 1);
        fight.SetFightWay(EmAutoFightWay.All);
        for (int i = 0; i < 60 * 600 && fight.gridType != EMGridType.ClearIng; i++) fight.Tick();
        for (int i = 0; i < 60; i++) fight.Tick();
        int needed = ConfigDataMgr.Instance.GetVipLvByUnLockFun(EMVipFunType.DungeonCombatResSwitch);
        PlayerContext.Instance.vipData.AddVIPExp(0, needed - 1);
        UI_PveLose lose = Show<UI_PveLose>(EventNameConstant.EventOnOpenPveLoseTask);

        Click(lose.m_View);
        var statistics = (global::Fight.UI_Statistics)lose.Child(FightResult.StatisticsName)!;
        var enemy = (global::Fight.UI_HeroList)statistics.m_Lab2.m_HeroList.Item(0)!;
        Assert.DoesNotContain('|', enemy.m_UserName.Text);
        // The damage that one side dealt is the damage that the other side took.
        (int Dealt, int Taken) heroes = Sums(statistics.m_Lab1.m_HeroList), enemies = Sums(statistics.m_Lab2.m_HeroList);
        Assert.Equal((enemies.Taken, enemies.Dealt), heroes);
        Assert.Equal(fight.Roles.monsters[0].maxHp - fight.Roles.monsters[0].currHp, heroes.Dealt);
        statistics.m_Sure.Click();

        Assert.NotEqual(Texts.Free, lose.m_Resurrection.m_Count.Text);
        Click(lose.m_Resurrection);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.PopUpPanel));

        PlayerContext.Instance.vipData.AddVIPExp(0, needed);
        Click(lose.m_Resurrection);
        Click(BootedGame.MessageBox.m_Btn_ok);
        fight.Tick();
        Assert.Equal(1, fight.resurgenceNum);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.PveLoseUITask));

        // A victory that the server refused is shown as a defeat, but without a revival.
        fight.KillMonsters();
        Assert.False(Show<UI_PveLose>(EventNameConstant.EventOnOpenPveLoseTask).m_Resurrection.Visible);

        static (int Dealt, int Taken) Sums(List fighters)
        {
            global::Fight.UI_HeroList[] rows =
                [.. Enumerable.Range(0, fighters.ItemCount).Select(i => (global::Fight.UI_HeroList)fighters.Item(i)!)];
            Assert.Single(rows, row => row.m_Mvp.Visible);
            return (rows.Sum(row => int.Parse(row.m_Count1.Text)), rows.Sum(row => int.Parse(row.m_Count2.Text)));
        }
    }

    [Theory]
    [InlineData(800, 12, 25, true, "775", "800", "+25", true)]
    [InlineData(799, 12, 0, true, "799", "799", "0", false)]
    [InlineData(900, 0, 25, true, "875", "900", "+25", false)]
    [InlineData(900, 12, 25, false, "875", "875", "+25", true)]
    public void Arena_victory_adds_cups_during_a_season(
        int score, int rank, int change, bool season, string before, string after, string shown, bool ranked)
    {
        PlayerContext.ArenaData arena = PlayerContext.Instance.arenaData;
        (arena.Score, arena.GlobalRank, arena.WinScore, arena.seasoning) = (score, rank, change, season);
        WorldMap.Instance.SetDrop([Gain(2, 100)]);
        UI_PvpWin win = Show<UI_PvpWin>(EventNameConstant.EventOnOpenPvpWinTask);
        Assert.Equal((shown, ranked, $"{rank}"), (win.m_JiaBeishu.Text, win.m_GlobalRank.Visible, win.m_GlobalRank.Text));
        Assert.Equal((season, season, !season), (win.m_JiaBeishu.Visible, win.m_ResList.Visible, win.m_Resulting.Visible));
        Assert.InRange(int.Parse(win.m_Score.Text), int.Parse(before), int.Parse(before) + change / 2);
        Step(2.5);
        Assert.Equal((after, "100"), (win.m_Score.Text, ((UI_ResCell)win.m_ResList.Item(0)!).m_ShuLiang.Text));
    }

    [Fact]
    public void Arena_defeat_costs_cups_unless_the_grade_is_protected()
    {
        PlayerContext.ArenaData arena = PlayerContext.Instance.arenaData;
        WorldMap.Instance.SetDrop([Gain(2, 100), Gain(3, 0)]);
        (arena.Score, arena.LoseScore, arena.gradeSafe) = (780, -20, GRADESAFE.GRADE_NONE);
        PlayerContext.Instance.AllianceModuleData.MyAllianceInfoData.alliance = new() { allianceName = "Ravens" };
        UI_PvpLose lose = Show<UI_PvpLose>(EventNameConstant.EventOnOpenPvpLoseTask);
        Assert.Equal(("Ravens", true, false), (lose.m_LianMengName.Text, lose.m_LianMengName.Visible, lose.m_NoLoot.Visible));
        Assert.Equal(1, lose.m_ResList.ItemCount);
        Assert.Equal(("-20", "100"), (lose.m_JiaBeishu.Text, ((UI_ResCell)lose.m_ResList.Item(0)!).m_ShuLiang.Text));
        Step(2.5);
        Assert.Equal((User.Nickname, "780"), (lose.m_UserName.Text, lose.m_Score.Text));
        Click(lose.m_Confirm);

        (arena.LoseScore, arena.gradeSafe) = (0, GRADESAFE.GRADE_SAFE);
        lose = Show<UI_PvpLose>(EventNameConstant.EventOnOpenPvpLoseTask);
        Assert.Equal((Texts.LeagueProtected, "780"), (lose.m_JiaBeishu.Text, lose.m_Score.Text));
    }

    [Fact]
    public void Titan_results_show_the_damage_and_whether_another_fight_is_possible()
    {
        AllianceModuleData alliance = PlayerContext.Instance.AllianceModuleData;
        alliance.AllianceTitanRanks =
            [new() { rankNumber = 1, attackDamage = 900, allianceMember = new() { userName = "Freya" } }];
        alliance.MyTitanRank = new() { rankNumber = 7, attackDamage = 350 };
        (alliance.tiTanHp, alliance.tiTanMaxHp, alliance.onceDamage, alliance.lastTime) = (500, 2000, 50, 1);
        alliance.star = 3;
        var win = (UI_TitanWin)Told(ComDef.TitanWinUITask);
        Assert.True(win.m_Wings.m_Win1.m_Victory.VisibleInTree);
        Click(win.m_Confirm);
        var lose = (UI_TitanLose)Told(ComDef.TitanLoseUITask);
        Assert.True(lose.m_Wings.m_Win1.m_Defense.VisibleInTree);
        Step(2);
        Assert.Equal(Texts.TimeIsUp, lose.m_ResetColdDown.Text);
        Assert.StartsWith($"{User.TaiTanStrength}/", lose.m_Price.Text);

        Click(lose.m_Again);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.TipsPanel));
        Assert.True(UIManager.Instance.IsUIShow(ComDef.TitanLoseUITask));

        ITitanResult Told(string screen)
        {
            UIManager.Instance.Open(screen, push: false);
            var result = (ITitanResult)UIManager.Instance.GetTaskBaseByName(screen)!.mWindow!.Content!;
            Step(BannerSeconds);
            Assert.Equal((3, 500.0 / 2000), (result.m_star.ItemCount, result.m_BloodStrip.Value / result.m_BloodStrip.Max));
            Assert.Matches($@"^{Texts.ThisBattle}.*\b50\b", result.m_DamageOnce.Text);
            Assert.Matches($@"^{Texts.TotalDamage}.*\b350\b", result.m_DamageTotal.Text);
            Assert.Matches($@"^{Texts.TitanRank}.*\b7\b", result.m_Rank.Text);
            var best = (UI_TitanRankCell)result.m_PayNamelist.Item(0)!;
            Assert.Equal(("1. Freya", "900"), (best.m_RowLeft.Text, best.m_RowRight.Text));
            return result;
        }
    }

    [Fact]
    public void Building_upgrade_lists_what_has_changed()
    {
        _game.Online.WaitUntil(() => PlayerContext.Instance.cityData.m_WarehouseData != null);
        BuildingData warehouse = PlayerContext.Instance.cityData.m_WarehouseData!;
        warehouse.m_Level = 2;
        (int before, int after) = (Capacity(1), Capacity(2));
        UI_BuildingUpgrade popup = Announce(warehouse);
        Step(0.4);
        Assert.Equal([true, false, false], Rows(popup).Select(row => row.Visible));
        Step(1);
        Assert.Equal(($"{before}", $"{after}"), (Rows(popup)[1].m_Before.Text, Rows(popup)[1].m_After.Text));

        // Rows of the first building that haven't appeared yet must not overwrite those of the next one.
        Announce(warehouse);
        BuildingData castle = PlayerContext.Instance.cityData.m_MainCastleData!;
        Announce(castle);
        Step(2);
        Assert.StartsWith(castle.m_BuildingName, Rows(popup)[0].m_Attribute1.Text);
        Assert.DoesNotContain(Rows(popup), row => row.m_After.Text == $"{after}" && row.m_DoubleProp.Visible);

        // The pop-up has no close button, so Escape does the same as a click outside.
        _game.Online.App.Press(Key.Escape);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.BuildingLvUpPop));

        static int Capacity(int level) => CityUtil.GetIntFloat(
            ConfigDataMgr.Instance.GetBuildingLevelConfigByIDLv((int)EMBuildingType.Warehouse, level)!.Efficacy)[0].m_Key;
    }

    private static bool IsLevelUpShown => UIManager.Instance.IsUIShow(ComDef.PlayerUpgradeUITask);

    private static Item Gain(int id, int count) => new() { configId = id, count = count };

    private static bool[] Lit(UI_PveWin win) =>
        [.. new[] { win.m_Star1, win.m_Star2, win.m_Star3 }.Select(star => star.m_Foreground.Alpha > 0)];

    private static UI_BuildingLvUpListItem[] Rows(UI_BuildingUpgrade popup) =>
        [.. Enumerable.Range(0, popup.m_ItemList1.ItemCount).Select(i => (UI_BuildingLvUpListItem)popup.m_ItemList1.Item(i)!)];

    private static UI_BuildingUpgrade Announce(BuildingData building) =>
        (UI_BuildingUpgrade)UIManager.Instance
            .Open(ComDef.BuildingLvUpPop, push: false, ("building", building))!.mWindow!.Content!;

    private void Step(double seconds) => _game.Online.App.Step(seconds);

    /// <summary>Raises the event that opens a result screen, and waits for its content to appear.</summary>
    private TPanel Show<TPanel>(string result) where TPanel : Component
    {
        EventManager.Brocast(result);
        string name = typeof(TPanel).Name["UI_".Length..] + "UITask";
        var panel = Panel<TPanel>(name);
        Assert.False(panel.Find("Confirm")!.Visible);
        Assert.True(_game.Online.App.StepUntil(() => panel.Find("Confirm")!.Visible, BannerSeconds));
        Step(0.05);
        return panel;
    }

    private void Click(Button button)
    {
        Step(0.7);
        (float x, float y) = button.LocalToGlobal(button.Width / 2, button.Height / 2);
        _game.Online.App.Click(x, y);
        Step(0.1);
    }
}
