/*
 * Starts fights in the headless app and compares the controls of the fight screen with the state
 * of heroes and monsters. A test brings fighters into a state by console commands, by setting
 * their fields, or by calling IFightView on the view itself, and then reads texts, bars, icons or
 * hints. The fight and its view are reached through static members, so the tests share the "Game"
 * collection, whose tests don't run in parallel with each other. The properties for fighters and
 * their controls need a fight that has been started.
 */
using System.Numerics;
using Common;
using SkiaSharp;
using UIPrefab;

namespace VelkGame.Tests;

/// <summary>What the fight screen shows about heroes and monsters.</summary>
[Collection("Game")]
public sealed class FighterScreenTests : FightScreens
{
    /// <summary>Fight console commands.</summary>
    private const string LowerHitPointsOfHeroes = "2", FillEnergyOfHeroes = "3", FillEnergyOfMonsters = "4", AddBuffs = "5";

    /// <summary>
    /// Looked up again at each use, so it belongs to the current fight.
    /// </summary>
    private static HeroData Hero => Fight.Roles.heros[0];
    private static MonsterData Monster => Fight.Roles.monsters[0];
    /// <summary>
    /// Relies on the cards being in the same order as the heroes, whereas the monster's control is
    /// found by its key.
    /// </summary>
    private static UI_HeroItem HeroCard => (UI_HeroItem)View.m_heroPanel.ChildAt(0);
    private static UI_MonsterItem MonsterControl => (UI_MonsterItem)View.m_monsterPanel.Child(Monster.key)!;

    [Fact]
    public void Different_kinds_of_monsters_have_different_figures_and_portraits()
    {
        (NewSceneNodeListConfig node, int kindCount) = FindNodeWithDifferentMonsters();

        var page = PVE.UI_NodeDetailPanel.CreateInstance();
        var setup = new FightSetup(EMFightSource.DailyCopy) { Node = node, Heroes = Fights.CreateData().heroList };
        page.Open(setup);
        // The background has to show one figure for each kind, however many monsters of that kind
        // there are.
        Assert.Equal(kindCount, CountFigures(page.m_BackGround.m_Stage));
        IEnumerable<UI_MonsterCell> cells = page.m_MonsterList.m_MonsterList.Children.OfType<UI_MonsterCell>();
        Assert.Equal(kindCount, cells.DistinctBy(cell => cell.m_Head.Url).Count());

        // The same setup is used for the page and the fight, so both have to arrive at the same
        // number of kinds.
        StartFight(setup);
        Assert.Equal(kindCount, CountFigures(View.m_bgDown));
    }

    [Fact]
    public void Fighters_show_their_bars_and_buffs()
    {
        StartWithWeakenedFighters();
        Assert.Equal("1200", HeroCard.m_text.Text);
        // 1200 of 1500 hit points fill 0.8 of the bar, and 2500 energy fills a quarter, so a full
        // bar stands for 10000.
        Assert.Equal(0.8, HeroCard.m_sliderHp.Value);
        Assert.Equal(0.25, HeroCard.m_sliderMp.Value);
        // A hero's four buffs are split between two lists, one and three, while a monster shows
        // all four in a single list.
        Assert.Equal(1, HeroCard.m_buffList1.ItemCount);
        Assert.Equal(3, HeroCard.m_buffList2.ItemCount);

        // This is the number of rounds until the monster strikes, and not its hit points.
        Assert.Equal("2", MonsterControl.m_text.Text);
        Assert.Equal(0.2, MonsterControl.m_sliderHp.Value);
        Assert.Equal(0.75, MonsterControl.m_sliderMp.Value);
        Assert.Equal(4, MonsterControl.m_buffList.ItemCount);
    }

    [Fact]
    public void Each_fighter_shows_its_own_picture_and_element()
    {
        StartFight(EmOperation.Click);
        UI_HeroItem[] heroes = [.. View.m_heroPanel.Children.OfType<UI_HeroItem>()];
        Assert.Equal(5, heroes.DistinctBy(hero => hero.m_headImg.Icon).Count());
        // The frames are compared in order, so a card with its neighbor's element fails even if
        // all five elements are present.
        Assert.Equal(Enumerable.Range(1, 5).Select(ElementLook.GetFrame), heroes.Select(hero => hero.m_bg.Icon));

        IEnumerable<UI_MonsterItem> monsters = View.m_monsterPanel.Children.OfType<UI_MonsterItem>();
        Assert.Equal(Enumerable.Range(1, 3).Select(ElementLook.GetIcon), monsters.Select(monster => monster.m_Element.Icon));
    }

    [Fact]
    public void Long_press_on_a_hero_shows_properties_and_buffs()
    {
        StartWithWeakenedFighters();
        UI_HeroTips tooltip = View.m_heroTips;
        string text = GetTooltip(HeroCard.m_head, tooltip);
        Assert.Contains("1200/ 1500", text);
        Assert.Contains(Localize(Hero.ActiveSkill!.Config.Name), text);
        // The amount is read from the hero, because it's the result of the buff. The number of
        // rounds is fixed by the console command.
        Assert.Contains($"SHIELD {Hero.Shield} (Rounds left: 3)", text);
        Assert.Contains("ATTACK UP 20.0% (Rounds left: 3)", text);

        // The bonus from buffs is shown next to the total.
        Assert.Contains($"{tooltip.m_atkText.Text} {tooltip.m_AtkBuffText.Text}", text);
        Assert.Contains($"{tooltip.m_DefenseText.Text} {tooltip.m_defenseBuffText.Text}", text);
        // Total minus bonus has to leave the hero's own value: a total of 120 with a bonus of 20
        // leaves 100. Parsing also accepts a bonus that's written with a plus sign.
        Assert.Equal(100, int.Parse(tooltip.m_atkText.Text) - int.Parse(tooltip.m_AtkBuffText.Text));
        Assert.Equal(40, int.Parse(tooltip.m_DefenseText.Text) - int.Parse(tooltip.m_defenseBuffText.Text));
    }

    [Fact]
    public void Long_press_on_a_monster_shows_its_skill_and_buffs()
    {
        StartWithWeakenedFighters();
        string skill = Localize(Monster.ActiveSkill!.Config.Name);
        string shield = $"SHIELD {Monster.Shield} (Rounds left: 3)";
        string text = GetTooltip(MonsterControl.m_bgClick, View.m_monsterTips);
        Assert.Contains($"1000/ 5000 {Localize("FightStrikesIn")} 2 {skill}", text);
        Assert.Contains(shield, text);
        // Tapping the list of buffs has to give the same line as the tooltip.
        Assert.Contains(shield, ClickAndGetHint(MonsterControl.m_buffList));
    }

    /// <summary>
    /// The percentage grows with the level: 546 is 1.3 times 420, so 60 more levels add 30%.
    /// </summary>
    [Theory]
    [InlineData(1, "420")]
    [InlineData(61, "546")]
    public void Tooltip_describes_the_skill_at_its_current_level(int level, string percentage)
    {
        // The description only needs a hero that belongs to a fight, so neither the fight nor its
        // screen is started.
        FightModelBase fight = Fights.Create(EmOperation.Click);
        var hero = new HeroData(fight, Fights.Hero(1) with { ActiveSkillLevel = level });
        Assert.Contains(percentage, FightTips.DescribeSkill(hero));
    }

    [Fact]
    public void Monster_with_full_energy_announces_its_skill()
    {
        StartFight(EmOperation.Click);
        Controller.Console.Run(FillEnergyOfMonsters);
        // With full energy, the letter replaces the number of rounds, and the hint for the same
        // control changes from the countdown to the skill.
        Assert.Equal("S", MonsterControl.m_text.Text);
        Assert.Equal(Localize("FightTapSkill"), ClickAndGetHint(MonsterControl.m_Countdown));
    }

    [Fact]
    public void Monsters_of_the_lowest_grade_never_use_skills()
    {
        StartFight(EmOperation.Click, grade: 0);
        // The same command that makes other monsters announce their skill must have no effect on
        // the countdown here.
        Controller.Console.Run(FillEnergyOfMonsters);
        Assert.Equal("2", MonsterControl.m_text.Text);
        Assert.False(MonsterControl.m_sliderMp.Visible);
        Assert.Equal(Localize("FightTapCountdown"), ClickAndGetHint(MonsterControl.m_Countdown));

        // Opens the tooltip directly, without a long press. The line for the description stays
        // visible, but there's no name of a skill.
        View.SetTooltipVisible(Monster, isVisible: true);
        Assert.True(View.m_monsterTips.m_SkillDesc.VisibleInTree);
        Assert.False(View.m_monsterTips.m_SkillName.VisibleInTree);
    }

    [Fact]
    public void Dead_monster_is_hidden_until_its_revival()
    {
        StartFight(EmOperation.Click);
        // Setting the field doesn't go through the fight's own damage handling, so the view is
        // told by hand. It then gets a second to hide the monster.
        Monster.currHp = 0;
        ((IFightView)View).UpdateRole(Monster);
        Game.Step(1);
        Assert.False(MonsterControl.Visible);

        Monster.currHp = 1000;
        ((IFightView)View).Recover(Monster);
        // Checked without a step in between, so the monster has to be visible as soon as Recover
        // returns.
        Assert.True(MonsterControl.Visible);
    }

    [Fact]
    public void Tapped_monster_stays_selected_until_the_player_taps_elsewhere()
    {
        StartFight(EmOperation.Click);
        MonsterData monster = Fight.Roles.monsters[1];
        var control = (UI_MonsterItem)View.m_monsterPanel.Child(monster.key)!;
        Click(control);
        Game.Step(0.1);
        // The fight stores the target by its Uid, and 0 means that none is selected.
        Assert.Equal(monster.data.Uid, Fight.Roles.pointFireId);
        Assert.True(control.m_selectIcon.Visible);

        // This point has to stay clear of the monsters, since a tap on one of them would select it
        // instead.
        Game.Click(375, 150).Step(0.1);
        Assert.Equal(0, Fight.Roles.pointFireId);
        Assert.False(control.m_selectIcon.Visible);
    }

    [Fact]
    public void Tapping_a_hero_with_full_energy_uses_the_skill()
    {
        StartFight(EmOperation.Click);
        Controller.Console.Run(FillEnergyOfHeroes);
        Assert.Equal("full", HeroCard.m_energy.SelectedPage);

        Click(HeroCard.m_head);
        // The skill doesn't hit at once, so wait until any monster has lost hit points. The
        // skill's name is still shown then.
        WaitUntil(() => Fight.Roles.monsters.Exists(monster => monster.currHp < monster.maxHp));
        Assert.Equal(Localize(Hero.ActiveSkill!.Config.Name), View.m_HeroSkillText.Text);
        // Using the skill spends the energy, which takes the card back from "full".
        Assert.Equal("filling", HeroCard.m_energy.SelectedPage);
    }

    [Fact]
    public void Tapping_a_silenced_hero_explains_why_the_skill_cannot_be_used()
    {
        StartFight(EmOperation.Click);
        Controller.Console.Run(FillEnergyOfHeroes);
        // The energy is full at this point, so silence is the only thing that can hold the skill
        // back.
        Hero.IsSilencing = true;
        Assert.Equal(Localize("FightTapHeld"), ClickAndGetHint(HeroCard));
    }

    [Fact]
    public void Tapping_a_hero_during_a_round_explains_that_the_skill_has_to_wait()
    {
        StartFight(EmOperation.Click);
        Controller.Console.Run(FillEnergyOfHeroes);
        // The board is random, so a known pair makes sure that the tap on 3_4 removes items and
        // starts a round.
        PlaceRedPair();
        TapSquare(3, 4);
        // Has to be clicked while the round is still running. With full energy, the hint is about
        // waiting and not about missing energy.
        Assert.Equal(Localize("FightTapWait"), ClickAndGetHint(HeroCard));
    }

    [Fact]
    public void Hero_card_warns_of_low_hit_points_and_shows_death()
    {
        StartFight(EmOperation.Click);
        // Checked before the command too, to show that the warning comes from the loss of hit
        // points.
        Assert.False(HeroCard.m_HpImg.Visible);
        Controller.Console.Run(LowerHitPointsOfHeroes);
        Assert.True(HeroCard.m_HpImg.Visible);

        Hero.currHp = 0;
        ((IFightView)View).UpdateRole(Hero);
        Assert.Equal("fallen", HeroCard.m_energy.SelectedPage);
        Assert.Equal(Localize("FightTapFallen"), ClickAndGetHint(HeroCard));
    }

    /// <summary>
    /// The expected text joins the items in the order in which they're shown. "WEAK 120 grey" is a
    /// label followed by a grey number, and a lone "SHIELD!" means that no number appears.
    /// </summary>
    [Theory]
    [InlineData(EMDamageType.Attack, EMRestrainType.Weak, "WEAK 120 grey")]
    [InlineData(EMDamageType.Attack, EMRestrainType.Strong, "STRONG! 120 orange")]
    [InlineData(EMDamageType.Crit, EMRestrainType.None, "CRITICAL! 120 red")]
    [InlineData(EMDamageType.Parry, EMRestrainType.None, "BLOCKED! 120 blue")]
    [InlineData(EMDamageType.Rebound, EMRestrainType.None, "THORNS! 120 yellow")]
    [InlineData(EMDamageType.AddHP, EMRestrainType.None, "120 green")]
    [InlineData(EMDamageType.Shield, EMRestrainType.None, "SHIELD!")]
    [InlineData(EMDamageType.Immune, EMRestrainType.None, "IMMUNE!")]
    public void Each_kind_of_damage_has_its_own_label_or_color(
        EMDamageType type, EMRestrainType element, string expected)
    {
        StartFight(EmOperation.Click);
        ShowDamage(new DamageData(type, 120, Hero, Monster, element));
        Assert.Equal(expected, string.Join(' ', GetDamageTexts().Select(Describe)));

        static string Describe(UI_FlutterTextItem item)
        {
            // An item shows either a label or a number. A label is described by the name of its
            // icon and has no color.
            if (item.m_Icon.Visible) return item.m_Icon.Icon;

            // The color is the third part of the look's name when it's split at hyphens and
            // spaces, so renaming the looks breaks this.
            string color = item.m_text.LookName.Split('-', ' ')[2];
            return $"{item.m_text.Text} {color}";
        }
    }

    [Theory]
    [InlineData(EMDamageType.Attack, 1)]
    [InlineData(EMDamageType.Crit, 1.3)]
    [InlineData(EMDamageType.Parry, 0.7)]
    public void Critical_hits_have_larger_numbers_than_blocked_ones(EMDamageType type, double expectedScale)
    {
        StartFight(EmOperation.Click);
        ShowDamage(new DamageData(type, 120, Hero, Monster));
        // Wait until the number has popped up.
        Game.Step(0.5);

        // A critical hit also adds a label, whose text is hidden. Single fails if there's no
        // visible number or more than one.
        Text number = GetDamageTexts().Select(item => item.m_text).Single(text => text.Visible);
        // Measures how long 100 units of the number are on the screen, which includes the scale of
        // its parents. A length of 130 gives 1.3.
        float width = number.LocalToGlobal(100, 0).X - number.LocalToGlobal(0, 0).X;
        Assert.Equal(expectedScale, width / 100, tolerance: 0.01);
    }

    [Fact]
    public void Damage_numbers_next_to_each_other_do_not_touch_while_they_pop_up()
    {
        StartFight(EmOperation.Click);
        var hit = new DamageData(EMDamageType.Attack, 12345, Hero, Monster, EMRestrainType.Strong);
        ShowDamage(hit, hit);
        Text[] numbers = [.. GetDamageTexts().Select(item => item.m_text).Where(text => text.Visible)];
        Assert.Equal(2, numbers.Length);

        // Checks each frame of a third of a second, because numbers that are apart in the end
        // could still overlap while their size changes.
        for (int frame = 0; frame < 20; frame++)
        {
            Game.Step(1 / 60.0);
            // The text is centered in its control: with a width of 200 and a text width of 80, the
            // edges are at 60 and 140, before scaling.
            Assert.True(GetEdge(numbers[0], side: 1) < GetEdge(numbers[1], side: -1));
        }

        // Returns the position of a number's left (-1) or right (1) edge.
        static float GetEdge(Text number, int side) =>
            number.LocalToGlobal((number.Width + side * number.TextWidth) / 2, 0).X;
    }

    [Fact]
    public void Damage_numbers_and_labels_do_not_cover_each_other()
    {
        StartFight(EmOperation.Click);
        // The second hit comes after a tenth of a second, while the numbers of the first are still
        // on the screen.
        for (int i = 0; i < 2; i++)
        {
            ShowDamage(
                new DamageData(EMDamageType.Crit, 1234, Hero, Monster),
                new DamageData(EMDamageType.Attack, 800, Hero, Monster, EMRestrainType.Strong));
            Game.Step(0.1);
        }
        Game.Step(0.3);

        SKRect[] areas = [.. GetDamageTexts().Select(GetArea)];
        // Assert.All accepts an empty list, so the number of areas has to be checked as well.
        Assert.Equal(7, areas.Length);
        // Each area only intersects with itself.
        Assert.All(areas, area => Assert.Single(areas, area.IntersectsWith));

        // Uses the drawn width instead of the control's: a text of 80 at scale 1.3 is 104 wide.
        // The height is always 30, so a center at 100 covers 85 to 115.
        static SKRect GetArea(UI_FlutterTextItem item)
        {
            (float x, float y) = item.LocalToGlobal(item.Width / 2, item.Height / 2);
            float width = item.m_text.Visible ? item.m_text.TextWidth * item.ScaleX : item.m_Icon.Width;
            return SKRect.Create(x - width / 2, y - 15, width, 30);
        }
    }

    /// <summary>Returns a node that has several kinds of monsters, all in its first wave, and their number.</summary>
    private static (NewSceneNodeListConfig Node, int KindCount) FindNodeWithDifferentMonsters()
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        foreach (NewSceneNodeListConfig node in config.NewSceneNodeListConfigs.Value!.Values.SelectMany(rows => rows.Values))
        {
            List<SceneDungeonMonsterConfig> monsters = config.GetSceneDungeonMonstersConfig4GroupId(node.MonsterGroupID);
            int kindCount = CountKinds(monsters);
            // If a third kind only came in the second wave, the counts would be 2 and 3, and the
            // node would be skipped. The start of the fight couldn't show all kinds then.
            bool areAllInFirstWave = CountKinds(monsters.FindAll(monster => monster.Wave == 1)) == kindCount;
            if (kindCount > 1 && areAllInFirstWave) return (node, kindCount);
        }
        // Without such a node the test would have nothing to compare, so it fails with a clear
        // reason.
        throw new InvalidOperationException("All nodes have only one kind of monster in the first wave.");

        static int CountKinds(List<SceneDungeonMonsterConfig> monsters) =>
            monsters.DistinctBy(monster => monster.MonsterID).Count();
    }

    /// <summary>Returns how many different figures a part of the screen shows.</summary>
    private static int CountFigures(Node node)
    {
        return GetFigures(node).Distinct().Count();

        // The search doesn't go below a figure. Figures are told apart by name, so two with the
        // same name count as one.
        static IEnumerable<string> GetFigures(Node node) =>
            node is Figure ? [node.Name] : node.Children.SelectMany(GetFigures);
    }

    /// <summary>
    /// The query runs again on each use and sees the current children. Tests that compare the same
    /// items over several frames store them in an array first.
    /// </summary>
    private static IEnumerable<UI_FlutterTextItem> GetDamageTexts() =>
        View.m_soliderContainer.Children.OfType<UI_FlutterTextItem>();

    /// <summary>
    /// Hands the damage straight to the view, so the numbers on the screen are exactly the given
    /// ones and no hit is calculated. All of it appears at the first monster.
    /// </summary>
    private static void ShowDamage(params DamageData[] damage)
    {
        var hurt = new HurtData();
        hurt.DamageDataList.AddRange(damage);
        ((IFightView)View).PlaySrtikeShow(Monster, hurt);
    }

    /// <summary>Starts a fight in which the first hero and monster have lost hit points and have four buffs.</summary>
    private void StartWithWeakenedFighters()
    {
        StartFight(EmOperation.Click);
        Hero.currHp = 1200;
        Hero.currMp = 2500;
        Monster.currHp = 1000;
        Monster.currMp = 7500;
        // Runs after the fields are set, so that whatever it redraws already has the lowered
        // values.
        Controller.Console.Run(AddBuffs);
        Game.Step(1);
    }

    /// <summary>Returns the text of the tooltip that's open while a finger is held on a fighter.</summary>
    private string GetTooltip(Node fighter, Component tooltip)
    {
        (float x, float y) = fighter.LocalToGlobal(fighter.Width / 2, fighter.Height / 2);
        Game.App.Input.Touch(1, new Vector2(x, y), down: true);
        // Half a second is long enough to count as a long press instead of a tap.
        Game.Step(0.5);
        // The text has to be read before the finger is lifted, because lifting it closes the
        // tooltip, as checked below.
        string text = tooltip.VisibleText();
        Game.App.Input.Touch(1, new Vector2(x, y), down: false);
        Game.Step();
        Assert.False(tooltip.Visible);
        return text;
    }
}
