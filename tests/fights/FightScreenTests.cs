using System.Numerics;
using System.Text.RegularExpressions;
using SkiaSharp;
using UIPrefab;
using VelkGame.UI;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class FightScreenTests : IDisposable
{
    private const float Cell = FightUtil.gridCellSize, BoardX = 15, BoardY = 547;

    private readonly HeadlessApp _app = new();
    private readonly List<FightOutcome> _reports = [];
    private int _returns;

    public FightScreenTests()
    {
        LocalizationManager.Instance.Init();
        UIManager.CreteUIMgr().Initlize();
    }

    private static FightControllerBase Controller => FightUtil.FightContr;
    private static FightModelBase Fight => Controller.Model;
    private static UI_FightView View => Controller.View!;

    public void Dispose()
    {
        UIManager.Instance.Uninitlize();
        TaskManager.Instance?.Uninitlize();
        Singleton.Destroy(false);
        _app.Dispose();
    }

    [Theory]
    [InlineData(EmOperation.Click)]
    [InlineData(EmOperation.Slide)]
    public void Each_fight_reports_one_result_and_leaves_no_controls_behind(EmOperation mode)
    {
        NewSceneNodeListConfig[] nodes =
            [.. ConfigDataMgr.Instance.NewSceneNodeListConfigs.Value!.Values.SelectMany(dungeon => dungeon.Values)];
        int nodesBefore = Count(_app.App.Root);
        for (int i = 0; i < 100; i++)
        {
            Enter(mode, nodes[i * 37 % nodes.Length], life: i % 4 == 0 ? 20 : 2000);
            Fight.SetFightWay(EmAutoFightWay.All);
            _app.App.Clock.TimeScale = 9;
            Assert.True(_app.StepUntil(() => _reports.Count > i, 600), $"Fight {i} hangs in {Fight.gridType}");
            _app.Step(0.3);
            Assert.Equal(i + 1, _reports.Count);
            FightUtil.FightCopyOver(_reports[i].Won);
            Controller.ExitFight(false);
            Assert.Equal((false, i + 1, 9.0), (FightUtil.Session.isInFight, _returns, _app.App.Clock.TimeScale));
        }
        Assert.Contains(_reports, report => report.Won);
        Assert.Contains(_reports, report => !report.Won);
        _app.Step(5);
        Assert.InRange(Count(_app.App.Root), 0, nodesBefore + 5);
    }

    [Theory]
    [InlineData(EmOperation.Click)]
    [InlineData(EmOperation.Slide)]
    public void Replaying_the_commands_of_a_shown_fight_gives_the_same_fight(EmOperation mode)
    {
        FightUtil.Session.Seed = 42;
        Enter(mode);
        FightModelBase shown = Fight;
        var chance = new Random(1);
        for (int i = 0; i < 60; i++)
        {
            (int row, int column) = (chance.Next(7), chance.Next(9));
            Drag(row, column, chance.Next(-1, 2), 0, steps: 3);
            _app.Step(chance.NextDouble());
        }
        FightModelBase again = Fights.Create(mode, ConfigDataMgr.Instance.FightTables);
        again.Replay(shown.enterData!, 42, shown.CommandLog);
        while (again.Clock.Tick < shown.Clock.Tick) again.Tick();
        Assert.True(shown.currBout > 0);
        Assert.Equal(Squares(shown), Squares(again));
        Assert.Equal(shown.allStatisticsData.Select(row => row.hurt), again.allStatisticsData.Select(row => row.hurt));
    }

    [Theory]
    [InlineData(EmOperation.Click, 0, 0, "ItemClick 3_4")]
    [InlineData(EmOperation.Click, 0.4f, 0, "ItemClick 3_4")]
    [InlineData(EmOperation.Click, 1, 0, "")]
    [InlineData(EmOperation.Slide, 0, 0, "ItemClick 3_4")]
    [InlineData(EmOperation.Slide, 1, 0, "ItemDown 3_4 3_5")]
    [InlineData(EmOperation.Slide, -1, 0, "ItemDown 3_4 3_3")]
    [InlineData(EmOperation.Slide, 0, 1, "ItemDown 3_4 2_4")]
    [InlineData(EmOperation.Slide, 0, -1, "ItemDown 3_4 4_4")]
    [InlineData(EmOperation.Slide, 0, 8, "ItemDown 3_4 2_4")]
    public void Touch_on_the_board_sends_one_command(EmOperation mode, float right, int down, string expected)
    {
        Enter(mode);
        Drag(3, 4, right, down);
        // If a tap or swipe weren't finished, the next touch, which starts outside of the board, would send another command.
        _app.Drag(375, 300, 375, 700).Step();
        Assert.Equal(expected, Heard());
    }

    [Fact]
    public void Tapping_a_monster_selects_it_as_the_target_until_the_player_taps_elsewhere()
    {
        Enter(EmOperation.Click);
        MonsterData monster = Fight.Roles.monsters[1];
        var shown = (UI_MonsterItem)View.m_monsterPanel.Child(monster.key)!;
        Click(shown);
        _app.Step(0.1);
        Assert.Equal((monster.data.Uid, true), (Fight.Roles.pointFireId, shown.m_selectIcon.Visible));
        _app.Click(375, 150).Step(0.1);
        Assert.Equal((0, false), (Fight.Roles.pointFireId, shown.m_selectIcon.Visible));
    }

    [Theory]
    [InlineData(1, "420")]
    [InlineData(61, "546")]
    public void Tooltip_describes_the_skill_at_its_current_level(int level, string percent)
    {
        FightModelBase fight = Fights.Create(EmOperation.Click);
        Assert.Contains(percent, FightTips.DescribeSkill(new HeroData(fight, Fights.Hero(1) with { ActiveSkillLevel = level })));
    }

    [Fact]
    public void Tapping_a_control_explains_it()
    {
        Enter(EmOperation.Click);
        var monster = (UI_MonsterItem)View.m_monsterPanel.ChildAt(0);
        Assert.Equal(Localize("FightTapMoves"), AnswerOf(View.m_BoutBg));
        Assert.Equal(Localize("FightTapHero"), AnswerOf(View.m_heroPanel.ChildAt(0)));
        Assert.Equal(Localize("FightTapTarget"), AnswerOf(monster.m_bgClick));
        Assert.Equal(Localize("FightTapCountdown"), AnswerOf(monster.m_Countdown));
        Assert.Equal((Localize("FightTapAutoOn"), true), (AnswerOf(View.m_AutoBtn), View.m_AutoBtn.m_AllIcon.Visible));
        Assert.Equal((Localize("FightTapAutoOff"), false), (AnswerOf(View.m_AutoBtn), View.m_AutoBtn.m_AllIcon.Visible));
    }

    [Fact]
    public void Damage_numbers_and_labels_do_not_cover_each_other()
    {
        Enter(EmOperation.Click);
        (HeroData hero, MonsterData foe) = (Fight.Roles.heros[0], Fight.Roles.monsters[0]);
        for (int i = 0; i < 2; i++)
        {
            var hurt = new HurtData();
            hurt.DamageDataList.Add(new(EMDamageType.Crit, 1234, hero, foe));
            hurt.DamageDataList.Add(new(EMDamageType.Attack, 800, hero, foe, EMRestrainType.Strong));
            ((IFightView)View).PlaySrtikeShow(foe, hurt);
            _app.Step(0.1);
        }
        _app.Step(0.3);
        SKRect[] shown = [.. View.m_soliderContainer.Children.OfType<UI_FlutterTextItem>().Select(Letters)];
        Assert.Equal(7, shown.Length);
        Assert.DoesNotContain(shown, one => shown.Count(one.IntersectsWith) > 1);

        static SKRect Letters(UI_FlutterTextItem item)
        {
            (float x, float y) = item.LocalToGlobal(item.Width / 2, item.Height / 2);
            float width = item.m_text.Visible ? item.m_text.TextWidth * item.ScaleX : item.m_Icon.Width;
            return SKRect.Create(x - width / 2, y - 15, width, 30);
        }
    }

    [Theory]
    [InlineData("1", "ice", "d1 ice", "FightTapIce")]
    [InlineData("2", "vines", "d2 vines", "FightTapVines")]
    [InlineData("3", "chain", "d3 chain", "FightTapChain")]
    [InlineData("crate", "", "crate", "FightTapCrate")]
    [InlineData("rock", "", "rock", "FightTapRock")]
    [InlineData("6_1", "", "bomb red", "FightTapBomb")]
    [InlineData("7_2", "", "rocket-row purple", "FightTapRocket")]
    [InlineData("8_3", "", "rocket-column green", "FightTapRocket")]
    [InlineData("9_4", "", "orb yellow", "FightTapOrb")]
    public void Item_shows_its_picture_and_is_explained_when_tapped(string piece, string cover, string look, string answer)
    {
        Enter(EmOperation.Slide);
        // Start with a different item and cover.
        Fight.PlaceItem("3_4", "5", cover == "ice" ? "chain" : "ice");
        Fight.PlaceItem("3_4", piece, cover);
        UI_ItemCell cell = View.GetItemCell("3_4")!;
        Image[] shown = [.. new[] { cell.m_bg, cell.m_coexistBg }.Where(image => image.VisibleInTree)];
        Assert.Equal(look, string.Join(' ', shown.SelectMany(image => new[] { image.Icon, image.Colors }).OfType<string>()));
        Drag(3, 4, 0, 0);
        Assert.Equal(Localize(answer), View.m_Answer.m_PromptText.Text);
    }

    [Fact]
    public void Fighters_show_their_state_and_a_long_press_shows_the_details()
    {
        Enter(EmOperation.Click);
        (HeroData hero, MonsterData monster) = (Fight.Roles.heros[0], Fight.Roles.monsters[0]);
        (hero.currHp, hero.currMp, monster.currHp, monster.currMp) = (1200, 2500, 1000, 7500);
        Controller.Console.Run("5");
        _app.Step(1);
        var card = (UI_HeroItem)View.m_heroPanel.ChildAt(0);
        var enemy = (UI_MonsterItem)View.m_monsterPanel.Child(monster.key)!;
        Assert.Equal(("1200", 0.8, 0.25), (card.m_text.Text, card.m_sliderHp.Value, card.m_sliderMp.Value));
        Assert.Equal(("2", 0.2, 0.75), (enemy.m_text.Text, enemy.m_sliderHp.Value, enemy.m_sliderMp.Value));
        Assert.Equal((1, 3, 4), (card.m_buffList1.ItemCount, card.m_buffList2.ItemCount, enemy.m_buffList.ItemCount));

        UI_HeroItem[] team = [.. View.m_heroPanel.Children.OfType<UI_HeroItem>()];
        Assert.Equal(5, team.DistinctBy(member => member.m_headImg.Icon).Count());
        Assert.Equal(Enumerable.Range(1, 5).Select(ElementLook.GetFrame), team.Select(member => member.m_bg.Icon));
        Assert.Equal(
            Enumerable.Range(1, 3).Select(ElementLook.GetIcon),
            View.m_monsterPanel.Children.OfType<UI_MonsterItem>().Select(foe => foe.m_Element.Icon));

        string[] tip = TipOf(card.m_head, View.m_heroTips);
        Assert.Equal(["1200/", "1500"], tip[1..3]);
        // The bonus from buffs is shown beside the total.
        Assert.Equal((100, 40), (int.Parse(tip[3]) - int.Parse(tip[4]), int.Parse(tip[5]) - int.Parse(tip[6])));
        Assert.Equal(Localize(hero.ActiveSkill!.Config.Name), tip[7]);
        Assert.Contains($"SHIELD {hero.Shield} (Rounds left: 3)", tip[^4..]);
        Assert.Contains("ATTACK UP 20.0% (Rounds left: 3)", tip[^4..]);

        tip = TipOf(enemy.m_bgClick, View.m_monsterTips);
        Assert.Equal(["1000/", "5000", Localize("FightStrikesIn"), "2", Localize(monster.ActiveSkill!.Config.Name)], tip[1..6]);
        Assert.Contains($"SHIELD {monster.Shield} (Rounds left: 3)", tip[^4..]);
        Assert.Contains($"SHIELD {monster.Shield} (Rounds left: 3)", AnswerOf(enemy.m_buffList));

        Controller.Console.Run("4");
        Assert.Equal(("S", Localize("FightTapSkill")), (enemy.m_text.Text, AnswerOf(enemy.m_Countdown)));
        monster.currHp = 0;
        ((IFightView)View).UpdateRole(monster);
        _app.Step(1);
        Assert.False(enemy.Visible);
        monster.currHp = 1000;
        ((IFightView)View).Recover(monster);
        Assert.True(enemy.Visible);

        string[] TipOf(Node fighter, Component tip)
        {
            (float x, float y) = fighter.LocalToGlobal(fighter.Width / 2, fighter.Height / 2);
            _app.App.Input.Touch(1, new Vector2(x, y), down: true);
            _app.Step(0.5);
            string[] lines = [.. Lines(tip)];
            _app.App.Input.Touch(1, new Vector2(x, y), down: false);
            _app.Step();
            Assert.False(tip.Visible);
            return lines;
        }

        static IEnumerable<string> Lines(Node node) => !node.Visible ? []
            : node is Text { Text: not "" } text ? [text.Text] : node.Children.SelectMany(Lines);
    }

    [Fact]
    public void Weakest_monsters_never_use_skills()
    {
        Enter(EmOperation.Click, grade: 0);
        Controller.Console.Run("4");
        var enemy = (UI_MonsterItem)View.m_monsterPanel.ChildAt(0);
        Assert.Equal(("2", false), (enemy.m_text.Text, enemy.m_sliderMp.Visible));
        Assert.Equal(Localize("FightTapCountdown"), AnswerOf(enemy.m_Countdown));
        View.ShowTips(enemy.Monster, isOn: true);
        Assert.Equal((true, false), (View.m_monsterTips.m_SkillDesc.VisibleInTree, View.m_monsterTips.m_SkillName.VisibleInTree));
    }

    [Fact]
    public void Hero_with_full_energy_uses_the_skill_or_explains_why_not()
    {
        Enter(EmOperation.Click);
        HeroData hero = Fight.Roles.heros[0];
        var card = (UI_HeroItem)View.m_heroPanel.ChildAt(0);
        Controller.Console.Run("3");
        Assert.Equal(("full", false), (card.m_energy.SelectedPage, card.m_HpImg.Visible));
        hero.IsSilencing = true;
        Assert.Equal(Localize("FightTapHeld"), AnswerOf(card));
        hero.IsSilencing = false;
        Click(card.m_head);
        Assert.True(_app.StepUntil(() => Fight.Roles.monsters.Exists(monster => monster.currHp < monster.maxHp), 5));
        Assert.Equal(Localize(hero.ActiveSkill!.Config.Name), View.m_HeroSkillText.Text);
        Assert.Equal("filling", card.m_energy.SelectedPage);
        _app.Step(1);
        Controller.Console.Run("2");
        Assert.True(card.m_HpImg.Visible);
        hero.currHp = 0;
        ((IFightView)View).UpdateRole(hero);
        Assert.Equal((Localize("FightTapFallen"), "fallen"), (AnswerOf(card), card.m_energy.SelectedPage));

        // The next hero has full energy, too, but has to wait for the end of the round.
        foreach (string key in (string[])["3_4", "3_5"]) Fight.PlaceItem(key, "1", "");
        Drag(3, 4, 0, 0);
        Assert.Equal(Localize("FightTapWait"), AnswerOf(View.m_heroPanel.ChildAt(1)));
    }

    [Fact]
    public void Remaining_rounds_and_current_wave_are_shown()
    {
        Enter(EmOperation.Click, new() { BoutRestrict = 2 });
        UI_FightProgress road = View.m_fightProgress;
        Assert.Equal(("2/2", true, false), (Plain(View.m_residueBoutText), IsAt(road.m_Point1), IsAt(road.m_Boss)));
        Controller.Console.Run("1");
        Assert.True(_app.StepUntil(
            () => View.m_fightWave is { VisibleInTree: true, m_boss.Visible: true, m_wa.Visible: false }, 10));
        Assert.True(_app.StepUntil(() => Fight.gridType == EMGridType.Select, 10));
        Assert.Equal((3, false, true), (View.m_monsterPanel.ChildCount, IsAt(road.m_Point1), IsAt(road.m_Boss)));
        Assert.True(road.m_Point1.Child("Done")!.Visible);
        Fight.SetFightWay(EmAutoFightWay.All);
        Assert.True(_app.StepUntil(() => Fight.currBout == 1, 20));
        Assert.Equal("1/2", Plain(View.m_residueBoutText));
        Assert.True(_app.StepUntil(() => _reports.Count == 1, 60));
        Assert.Equal(("0/2", Localize("FightNoMoves")), (Plain(View.m_residueBoutText), View.m_Answer.m_PromptText.Text));
        Assert.Equal(-1, _reports[0].ReportedStars);

        static bool IsAt(Node point) => point.Child("Select")!.Visible;

        static string Plain(Text text) => Regex.Replace(text.Text, @"\[.*?\]", "");
    }

    [Fact]
    public void Two_fingers_can_swipe_at_the_same_time()
    {
        Enter(EmOperation.Slide);
        Input input = _app.App.Input;
        input.Touch(1, Middle(1, 1), down: true);
        input.Touch(2, Middle(5, 7), down: true);
        _app.Step();
        input.Touch(1, Middle(1, 2), down: true);
        input.Touch(2, Middle(4, 7), down: true);
        _app.Step();
        input.Touch(1, Middle(1, 2), down: false);
        input.Touch(2, Middle(4, 7), down: false);
        _app.Step();
        Assert.Equal("ItemDown 1_1 1_2, ItemDown 5_7 4_7", Heard());
    }

    [Fact]
    public void Tutorial_limits_the_squares_that_can_be_touched()
    {
        Enter(EmOperation.Click);
        Controller.SetFightLimit(3, list: ["2_3", "2_4"]);
        Drag(5, 5, 0, 0);
        Drag(2, 3, 0, 0);
        Assert.Equal("ItemClick 2_3", Heard());
        Controller.ExitFight(true);

        Enter(EmOperation.Slide);
        Controller.SetFightLimit(2, "2_3", "2_4");
        Drag(2, 3, 0, 0);
        Drag(2, 3, 0, 1);
        Drag(2, 4, -1, 0);
        Assert.Equal("ItemDown 2_4 2_3", Heard());
        _app.Step(1);
        // The limit ends when the player has made the swap.
        Drag(5, 5, 0, 1);
        Assert.Equal("ItemDown 2_4 2_3, ItemDown 5_5 4_5", Heard());
        _app.Step(1);
        Controller.SetFightLimit(1, "1_1");
        Drag(2, 3, 1, 0);
        Drag(3, 3, 0, 0);
        Drag(1, 1, 0, 0);
        Assert.Equal("ItemDown 2_4 2_3, ItemDown 5_5 4_5, ItemClick 1_1", Heard());
    }

    [Fact]
    public void Possible_move_is_shown_after_a_while_and_the_selected_item_is_marked()
    {
        Enter(EmOperation.Slide);
        Assert.True(_app.StepUntil(() => Where(cell => cell.m_Hint.Visible).Length > 0, 20));
        string[] hinted = Where(cell => cell.m_Hint.Visible);
        Click(View.GetItemCell(hinted[0])!);
        Assert.Equal([hinted[0]], Where(cell => cell.m_Select.Visible));
        // Tap an item that's too far away to swap.
        string far = hinted[0][0] < '3' ? "6_4" : "0_4";
        Click(View.GetItemCell(far)!);
        Assert.Equal([far], Where(cell => cell.m_Select.Visible));

        static string[] Where(Func<UI_ItemCell, bool> isSo) =>
            [.. View.m_itemPanel.Children.OfType<UI_ItemCell>().Where(isSo).Select(cell => cell.Name)];
    }

    [Theory]
    [InlineData(EmOperation.Click)]
    [InlineData(EmOperation.Slide)]
    public void Screen_matches_the_fight_at_the_start_of_each_round(EmOperation mode)
    {
        FightUtil.Session.Seed = 5;
        Enter(mode, life: 20000);
        for (int bout = 1; bout <= 10; bout++)
        {
            Fight.SetFightWay(EmAutoFightWay.All);
            Drag(3, 4, mode == EmOperation.Slide ? 1 : 0, 0);
            Assert.True(_app.StepUntil(() => Fight.currBout == bout, 60));
            Fight.SetFightWay(EmAutoFightWay.None);
            Assert.True(_app.StepUntil(() => Fight.gridType == EMGridType.Select, 60));
            _app.Step(1);

            // Items of the same kind look the same, and different from all others.
            (ItemSnapshot Item, Image Picture)[] board =
                [.. Fight.Board.Items.Select(item => (item.GetSnapshot(), View.GetItemCell(item.key)!.m_bg))];
            Assert.All(board, square => Assert.True(square.Picture.VisibleInTree));
            var looks = board.Select(square => (
                Kind: (square.Item.Type, square.Item.Color), Look: (square.Picture.Icon, square.Picture.Colors))).ToHashSet();
            Assert.Equal(looks.Count, looks.DistinctBy(one => one.Kind).Count());
            Assert.Equal(looks.Count, looks.DistinctBy(one => one.Look).Count());

            Assert.All(
                View.m_heroPanel.Children.OfType<UI_HeroItem>(), card => Assert.Equal($"{card.Hero.currHp:0}", card.m_text.Text));
            Assert.All(View.m_monsterPanel.Children.OfType<UI_MonsterItem>(), enemy =>
            {
                Assert.Equal(enemy.Monster.currHp / enemy.Monster.maxHp, enemy.m_sliderHp.Value, 0.01);
                Assert.Equal(Math.Min(4, enemy.Monster.buffs.Count(buff => buff.isHaveIcon)), enemy.m_buffList.ItemCount);
            });
        }
        // Taps during auto-battle are ignored.
        Assert.Equal("", Heard());
    }

    [Theory]
    [InlineData(EMDamageType.Attack, EMRestrainType.Weak, "WEAK 120 grey")]
    [InlineData(EMDamageType.Attack, EMRestrainType.Strong, "STRONG! 120 orange")]
    [InlineData(EMDamageType.Crit, EMRestrainType.None, "CRITICAL! 120 red")]
    [InlineData(EMDamageType.Parry, EMRestrainType.None, "BLOCKED! 120 blue")]
    [InlineData(EMDamageType.Rebound, EMRestrainType.None, "THORNS! 120 yellow")]
    [InlineData(EMDamageType.AddHP, EMRestrainType.None, "120 green")]
    [InlineData(EMDamageType.Shield, EMRestrainType.None, "SHIELD!")]
    [InlineData(EMDamageType.Immune, EMRestrainType.None, "IMMUNE!")]
    public void Number_and_label_above_a_fighter_show_what_has_happened(EMDamageType type, EMRestrainType element, string expected)
    {
        Enter(EmOperation.Click);
        MonsterData foe = Fight.Roles.monsters[0];
        var hurt = new HurtData();
        hurt.DamageDataList.Add(new(type, 120, Fight.Roles.heros[0], foe, element));
        ((IFightView)View).PlaySrtikeShow(foe, hurt);
        Assert.Equal(expected, string.Join(' ', View.m_soliderContainer.Children.OfType<UI_FlutterTextItem>().Select(
            item => item.m_Icon.Visible ? item.m_Icon.Icon : $"{item.m_text.Text} {item.m_text.LookName.Split('-', ' ')[2]}")));
    }

    [Fact]
    public void Combo_counter_is_shown_for_a_second()
    {
        Enter(EmOperation.Slide);
        ((IFightView)View).Combo(23);
        Assert.Equal(("2", "3"), (View.m_comboView2.m_Icon1.Icon, View.m_comboView2.m_Icon2.Icon));
        _app.Step(1.1);
        Assert.False(View.m_comboView2.Visible);
        Controller.ExitFight(true);
        Enter(EmOperation.Click);
        ((IFightView)View).Combo(2);
        Assert.Equal((false, true), (View.m_comboView.m_ComboIcon1.VisibleInTree, View.m_comboView.m_ComboIcon2.VisibleInTree));
        ((IFightView)View).Combo(3);
        Assert.True(View.m_comboView.m_ComboIcon3.VisibleInTree);
        _app.Step(1.1);
        Assert.False(View.m_comboView.Visible);
    }

    [Fact]
    public void First_fight_has_its_own_limits_and_cannot_be_left()
    {
        (FightUtil.serverDifficulty, FightUtil.Session.Seed) = (3, 42);
        FightUtil.EnterFight(new FightSetup(EMFightSource.WorldMap)
        {
            DungeonId = 201010001, NodeId = 1, MaxBout = 7, Node = new() { BoutRestrict = 30 },
            Heroes = Fights.CreateData().heroList, Enemies = Fights.CreateData().tempMonsterList,
        });
        Assert.True(_app.StepUntil(() => Fight.gridType == EMGridType.Select));
        Assert.Equal((false, false, true), (
            View.m_ExitBtn.VisibleInTree, View.m_AutoBtn.VisibleInTree, View.m_BoutBg.VisibleInTree));
        Assert.Equal((7, 3), (Fight.enterData!.maxBout, Fight.enterData.Difficulty));
        // The result screen shows level-ups later.
        Assert.False(PlayerContext.UserBase.CanShowLvChange);
        Controller.ExitFight(false);
        Assert.Equal(
            (0, 0, true), (FightUtil.serverDifficulty, FightUtil.Session.Seed, PlayerContext.UserBase.CanShowLvChange));
    }

    [Theory]
    [InlineData(EmOperation.Click, 0, "FightTapAlone")]
    [InlineData(EmOperation.Slide, 1, "FightTapNoRow")]
    public void Move_that_clears_nothing_is_explained_once(EmOperation mode, int right, string answer)
    {
        Enter(mode);
        // Create a board without groups and without possible swaps.
        foreach (ItemCellData item in Fight.Board.Items) Fight.PlaceItem(item.key, $"{(item.row + 2 * item.column) % 5 + 1}", "");
        Drag(3, 4, right, 0);
        Assert.Equal((Localize(answer), 0), (View.m_Answer.m_PromptText.Text, Fight.currBout));
        Assert.True(_app.StepUntil(() => View.m_Answer.Alpha == 0, 10));
        Drag(3, 4, right, 0);
        Assert.Equal(0, View.m_Answer.Alpha);
    }

    [Fact]
    public void Soldiers_without_a_hero_of_their_color_are_explained()
    {
        Enter(EmOperation.Click, withoutRed: true);
        Fight.PlaceItem("3_4", "1", "");
        Fight.PlaceItem("3_5", "1", "");
        Drag(3, 4, 0, 0);
        Assert.True(_app.StepUntil(() => View.m_Answer.m_PromptText.Text == Localize("FightTapNoHero"), 5));
    }

    [Fact]
    public void Player_who_leaves_during_the_monsters_turn_can_move_after_a_revival()
    {
        Enter(EmOperation.Click);
        Fight.SetFightWay(EmAutoFightWay.All);
        Assert.True(_app.StepUntil(() => View.IsMasked, 60));
        Fight.KillAllHero();
        Assert.True(_app.StepUntil(() => _reports.Count == 1));
        FightUtil.FightCopyOver(false);
        Fight.Resurgence();
        Assert.True(_app.StepUntil(() => Fight.gridType == EMGridType.Select, 10));
        Assert.False(View.IsMasked);
    }

    [Fact]
    public void Breaking_crate_does_not_hide_the_next_item()
    {
        const int crates = 103;
        FightUtil.Session.Seed = 3;
        Enter(EmOperation.Click, new() { BoutRestrict = 30, ChessboardInitialize = crates }, life: 1000000);
        Fight.SetFightWay(EmAutoFightWay.All);
        for (int bout = 1; bout <= 12; bout++)
        {
            Assert.True(_app.StepUntil(() => Fight.currBout == bout && Fight.gridType == EMGridType.Select, 60));
            Assert.All(
                Fight.Board.Items.Where(item => item.currActive == EMItemActive.Norm),
                item => Assert.True(View.GetItemCell(item.key)!.m_bg.Visible));
        }
    }

    [Fact]
    public void Player_confirms_leaving_and_can_continue_after_a_revival()
    {
        Enter(EmOperation.Click);
        Fight.SetFightWay(EmAutoFightWay.All);
        _app.Step(1);
        Click(View.m_restrainBg);
        _app.Press(Key.Escape).Step(0.2);
        Assert.False(View.m_elementTips.Visible);
        _app.Press(Key.Escape).Step(0.2);
        long asked = Fight.Clock.Tick;
        _app.Step(3);
        Assert.Equal(asked, Fight.Clock.Tick);
        _app.Press(Key.Escape).Step(0.2);
        Assert.True(Fight.Clock.Tick > asked);
        Click(View.m_ExitBtn);
        Click(Question.m_Leave);
        Assert.True(_app.StepUntil(() => _reports.Count == 1));
        Assert.Equal(-1, _reports[0].ReportedStars);

        FightUtil.FightCopyOver(false);
        Fight.Resurgence();
        _app.Step(1);
        Assert.Equal((EMGridType.Select, 0), (Fight.gridType, View.m_Answer.Alpha));
        foreach (MonsterData monster in Fight.Roles.monsters) monster.currHp = 1;
        Fight.SetFightWay(EmAutoFightWay.All);
        Assert.True(_app.StepUntil(() => _reports.Count == 2, 300));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Player_can_leave_if_the_server_does_not_confirm_the_result(bool answersLate)
    {
        Enter(EmOperation.Click);
        Fight.KillAllHero();
        Assert.True(_app.StepUntil(() => _reports.Count == 1));
        _app.Step(4.5);
        Assert.Null(BootedGame.Message);
        _app.Step(1);
        Assert.NotNull(BootedGame.Message);
        if (answersLate)
        {
            FightUtil.FightCopyOver(false);
            Assert.Null(BootedGame.Message);
            Assert.True(FightUtil.Session.isInFight);
            return;
        }
        Click(BootedGame.MessageBox.m_Btn_okm);
        Assert.Equal((false, 1), (FightUtil.Session.isInFight, _returns));
    }

    [Fact]
    public void Fight_that_fails_to_start_does_not_block_the_next_one()
    {
        FighterData broken = Fights.Hero(1) with { ReadyTurns = [] };
        FightUtil.EnterFight(new FightSetup(EMFightSource.Arena) { Heroes = [broken], ReturnToOrigin = () => _returns++ });
        _app.Step(0.1);
        Assert.Equal((false, 1, false), (FightUtil.Session.isInFight, _returns, UIManager.Instance.IsUIShow(ComDef.FightUITask)));
        Enter(EmOperation.Click);
    }

    [Fact]
    public void Fight_pauses_while_another_screen_covers_it()
    {
        Enter(EmOperation.Click);
        (UI_FightView view, long tick) = (View, Fight.Clock.Tick);
        UIManager.Instance.Open(ComDef.PlayerSettingUI, push: true);
        _app.Step(2);
        Assert.InRange(Fight.Clock.Tick, tick, tick + 2);
        UIManager.Instance.CloseUI(ComDef.PlayerSettingUI);
        _app.Step(0.5);
        Assert.Same(view, View);
        Assert.InRange(Fight.Clock.Tick, tick + 25, tick + 35);
        Drag(3, 4, 0, 0);
        Assert.Equal("ItemClick 3_4", Heard());
    }

    [Theory]
    [InlineData(EmOperation.Click)]
    [InlineData(EmOperation.Slide)]
    public void Double_click_that_closes_the_leave_dialog_does_not_reach_the_board(EmOperation mode)
    {
        Enter(mode);
        Click(View.m_ExitBtn);
        (float x, float y) = Question.m_Close.LocalToGlobal(100, 30);
        _app.Click(x, y).Step();
        _app.Click(x, y).Step();
        Assert.Empty(View.Children.OfType<UI_FightPause>());
        Assert.Equal("", Heard());
    }

    private static IEnumerable<(string, EMElementColor)> Squares(FightModelBase fight) =>
        fight.Board.Items.Select(item => (item.key, item.currColor));

    private static UI_FightPause Question => View.Children.OfType<UI_FightPause>().Single();

    private static int Count(Node node) => 1 + node.Children.Sum(Count);

    private static Vector2 Middle(int row, int column) =>
        new(BoardX + (column + 0.5f) * Cell, BoardY + (FightBoard.Rows - row - 0.5f) * Cell);

    private static string Heard() => string.Join(", ", Fight.CommandLog.Select(entry => entry.Command)
        .Where(command => command.Kind is FightCommandKind.ItemClick or FightCommandKind.ItemDown)
        .Select(command => $"{command.Kind} {command.Key} {command.Key2}".Trim()));

    /// <summary>Starts a fight and waits until the board accepts touches.</summary>
    private void Enter(
        EmOperation mode, NewSceneNodeListConfig? node = null, float life = 5000, bool withoutRed = false, int grade = 1)
    {
        PlayerContext.UserBase.fightOperation = mode;
        FightEnterData sides = Fights.CreateData(monsterLife: life);
        FightUtil.EnterFight(new FightSetup(EMFightSource.DailyCopy)
        {
            Node = node ?? new() { BoutRestrict = 30 },
            Heroes = [.. sides.heroList.Skip(withoutRed ? 1 : 0)],
            Enemies = [.. sides.tempMonsterList.Select(monster => monster with { Grade = grade })],
            Report = _reports.Add,
            ReturnToOrigin = () => _returns++,
        });
        Assert.True(_app.StepUntil(() => Fight.gridType == EMGridType.Select));
    }

    private void Drag(int row, int column, float right, float down, int steps = 6)
    {
        Vector2 from = Middle(row, column), to = from + Cell * new Vector2(right, down);
        _app.Drag(from.X, from.Y, to.X, to.Y, steps).Step(0.15);
    }

    private string AnswerOf(Node node)
    {
        Click(node);
        return View.m_Answer.m_PromptText.Text;
    }

    private void Click(Node node)
    {
        (float x, float y) = node.LocalToGlobal(node.Width / 2, node.Height / 2);
        _app.Click(x, y).Step();
    }
}
