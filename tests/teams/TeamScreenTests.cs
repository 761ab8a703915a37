/*
 * Plays the team screen through simulated taps and drags, with a prepared save on a local server.
 * The constructor opens the screen and waits for its view; a test then taps nodes and compares
 * what is shown with the team model, the roster or the server's save. The static properties look
 * up the current model and view on each use, so they follow a change of team or a reopened screen.
 * The Tap and Swipe helpers also step the app, so that a reaction has finished before the next
 * check. xUnit creates a new object, and so a new game, for each test case.
 */
using Common;
using UIPrefab;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests of the team screen, with the local server behind it.</summary>
[Collection("Game")]
public sealed class TeamScreenTests : IDisposable
{
    /// <summary>A hero that isn't in any team.</summary>
    private const int FreeHero = 2005;

    /// <summary>
    /// Set on FreeHero in the setup below, so that the level text in a slot can be compared with a
    /// known number.
    /// </summary>
    private const int FreeHeroLevel = 5;

    /// <summary>
    /// Field initializers run before the constructor body, so the save is complete by the time the
    /// screen opens.
    /// </summary>
    private readonly MainScreenGame _game = new(game =>
    {
        // Level 15 is below the 20 that the next helper slot asks for, which leaves just the first
        // helper slot open.
        game.Save.User.level = 15;
        foreach (int role in (int[])[2004, FreeHero, 2006, 2007, 2008]) game.GiveHero(role);
        // Give the heroes different levels and stars, so that each sort option leads to a different order.
        game.Save.Heroes.Find(hero => hero.mHeroId == FreeHero)!.level = FreeHeroLevel;
        game.Save.Heroes.Find(hero => hero.mHeroId == 2006)!.starLevel = 4;
        // The second hero's soldiers differ for the same reason: one has more stars, one has a higher level, and one is rarer.
        List<Warrior> soldiers = game.Save.Soldiers.FindAll(soldier => soldier.mWarriorId == 104001301);
        // The save must already hold two soldiers of this kind, or these lines throw. Together
        // with the rarer one added below, they are the three cards that the picker of slot 1 is
        // expected to list.
        soldiers[0].starLevel = 2;
        soldiers[1].level = 3;
        game.GiveSoldier(104001302);
        // Unlock the second stance, but not the third.
        List<int> unlock = CityUtil.GetInt(game.Config.EmbattleEffectConfigs.Value![2]![1].Unlock);
        game.Save.City.Technologies[unlock[1]] = unlock[2];
    });

    public TeamScreenTests()
    {
        FormationController.Open();
        // The tests use the view without a null check, so the constructor must not return before
        // it exists.
        _game.Online.WaitUntil(() => FormationController.GetView() != null);
        _game.App.Step(1);
    }

    private static FormationModel Teams => PlayerContext.Instance.formationModel;

    /// <summary>The IDs of the current team's heroes. The first team starts with three heroes.</summary>
    private static List<int> Heroes => Teams.GetCurrFormationData().heroList;

    private static UI_FormationView View => FormationController.GetView()!;

    /// <summary>
    /// Takes just the last character of the label, which is enough for team numbers of one digit.
    /// </summary>
    private static string ShownTeamNumber => View.m_paging.m_TeamNum.Text[^1..];

    /// <summary>
    /// These are the cards for fighters. The helper picker fills a list of its own,
    /// m_SelectHeroAssistPanelList.
    /// </summary>
    private static IEnumerable<UI_FormationSelectHeroItem> HeroCards =>
        View.m_SelectHeroPanelList.Children.Cast<UI_FormationSelectHeroItem>();

    /// <summary>
    /// xUnit calls this after each test case, which ends its game before the next test of the
    /// collection starts one.
    /// </summary>
    public void Dispose() => _game.Dispose();

    [Fact]
    public void Selected_hero_joins_the_team()
    {
        // The team starts with heroes in slots 0 to 2, so slot 3 is the first empty one.
        SelectHero(slot: 3, FreeHero);
        Assert.Equal(FreeHero, GetRole(Heroes[3]));
        // Single also fails if a second card is marked as selected.
        Assert.Equal(FreeHero, HeroCards.Single(card => card.m_Select.VisibleInTree).Hero!.m_RoleID);
        Assert.Equal($"{FreeHeroLevel}", GetHeroSlot(3).m_item.m_LvText.Text);
    }

    [Fact]
    public void Hero_cannot_be_in_a_team_twice()
    {
        List<int> before = [.. Heroes];
        SelectHero(slot: 3, GetRole(before[0]));
        Assert.Equal(before, Heroes);
        Assert.StartsWith("Already in this team", MainScreenGame.Tip);
    }

    [Fact]
    public void Hero_can_be_in_several_teams()
    {
        int hero = Heroes[0];
        // Team 2 starts empty, so its power below is the sum of just the two heroes added here.
        OpenTeam(2);
        SelectHero(slot: 0, GetRole(hero));
        SelectHero(slot: 1, FreeHero);
        Assert.Equal(hero, Heroes[0]);
        // The card lists the numbers of the teams that the hero is in, so adding it to team 2
        // turns "1" into "1 2".
        Assert.Contains("1 2", HeroCards.Single(card => card.Hero!.m_Uid == hero).m_TeamText.Text);
        Assert.Equal($"{GetPower(hero) + GetPower(Heroes[1])}", View.m_FightNum.Text);
    }

    [Fact]
    public void Hero_can_be_removed_from_the_team()
    {
        List<int> before = [.. Heroes];
        // The remove icons can be used while the hero picker is open. It is opened for slot 0
        // here, to show that the icon clears its own slot 1 and not the current one.
        Tap(View.GetHeroItemAdd(0)!);
        Tap(GetHeroSlot(1).m_DelectIcon);
        // The other heroes keep their slots: a removal leaves a 0 behind and doesn't move anyone
        // up.
        Assert.Equal([before[0], 0, before[2], 0, 0], Heroes);
        Assert.Empty(GetHeroSlot(1).m_Model.Children);
    }

    [Fact]
    public void Info_button_opens_the_hero_card()
    {
        Tap(GetHeroSlot(0).m_item.m_ShowIcon);
        string name = PlayerGame.Roster.GetHeroData()[Heroes[0]].m_Name;
        Assert.Contains(name, Panel<Component>(ComDef.CardTipsUITask).VisibleText());
    }

    [Fact]
    public void Selected_soldier_joins_the_hero()
    {
        int oldSoldier = Teams.GetSoldierIdByIndex(0);
        Tap(View.GetSoldierItemAdd(0)!);
        // The card at index 1 must not be the soldier that is already in the slot. The next
        // assertion ensures this, as the later checks would otherwise pass without any change.
        Tap(View.GetSoldierItemSelect(1)!);
        Assert.NotEqual(oldSoldier, Teams.GetSoldierIdByIndex(0));

        SoldierDevelopData soldier = GetSoldier(slot: 0);
        // A soldier has to share the element of the hero it stands next to.
        Assert.Equal(PlayerGame.Roster.GetHeroData()[Heroes[0]].m_Element, soldier.m_Element);
        var slot = (UI_FormationSoldierItem)View.GetSoldierItemAdd(0)!.Parent!;
        Assert.Single(slot.m_Model.Children);
        Assert.StartsWith(soldier.m_Name + " +", slot.m_PropertyBg.VisibleText());
    }

    [Fact]
    public void Soldier_can_only_be_added_next_to_a_hero()
    {
        // Slot 0 holds a hero in the starting team, while slot 4 is empty and so offers no button
        // for a soldier.
        Assert.True(View.GetSoldierItemAdd(0)!.VisibleInTree);
        Assert.False(View.GetSoldierItemAdd(4)!.VisibleInTree);
    }

    [Fact]
    public void Soldier_can_be_in_several_teams()
    {
        int hero = Heroes[0];
        int soldier = Teams.GetSoldierIdByIndex(0);
        OpenTeam(2);
        SelectHero(slot: 0, GetRole(hero));
        Tap(View.GetSoldierItemAdd(0)!);
        // The label has a no-break space between the word and the number, so a search with a
        // normal space would find nothing.
        Assert.Contains("Team\u00A01 +", View.m_SelectSoldierPanelList.VisibleText());

        // The position of team 1's soldier in the list isn't known here, so the first two cards
        // are tried in turn and one of them must be that soldier.
        List<int> selected = [];
        for (int i = 0; i < 2; i++)
        {
            Tap(View.GetSoldierItemSelect(i)!);
            selected.Add(Teams.GetSoldierIdByIndex(0));
        }
        Assert.Contains(soldier, selected);
    }

    [Fact]
    public void Soldier_cannot_fight_next_to_two_heroes_of_the_same_team()
    {
        // Two heroes of the same element are offered the same soldiers, so tapping the first card
        // for both tries to use one soldier twice. First throws if no element has two heroes.
        HeroDevelopData[] heroes = PlayerGame.Roster.GetHeroData().Values
            .GroupBy(hero => hero.m_Element).First(sameElement => sameElement.Count() > 1).Take(2).ToArray();
        OpenTeam(2);
        for (int slot = 0; slot < 2; slot++)
        {
            SelectHero(slot, heroes[slot].m_RoleID);
            Tap(View.GetSoldierItemAdd(slot)!);
            Tap(View.GetSoldierItemSelect(0)!);
        }
        // Without this check, the test would also pass if no soldier could be selected at all.
        Assert.True(Teams.GetSoldierIdByIndex(0) > 0);
        Assert.Equal(0, Teams.GetSoldierIdByIndex(1));
    }

    [Fact]
    public void Opening_the_soldier_picker_closes_the_hero_picker()
    {
        Tap(View.GetHeroItemAdd(3)!);
        Tap(View.GetSoldierItemAdd(0)!);
        Assert.Equal(EmFormationOpeation.SelectSoldier, Teams.currOperation);
        Assert.False(View.m_SelectHeroPanel.Visible);
        Assert.True(View.m_SelectSoldierPanel.Visible);
    }

    [Fact]
    public void Hero_picker_can_be_opened_while_the_soldier_picker_closes()
    {
        Tap(View.GetSoldierItemAdd(0)!);
        // Calls the game directly because the Tap helper would step the app by 0.8, long enough
        // for the picker to close. After 0.1 it is still closing when the next picker opens.
        _game.Tap(View.m_DownBtn);
        _game.App.Step(0.1);
        Tap(View.GetHeroItemAdd(1)!);
        Assert.Equal(EmFormationOpeation.SelectHero, Teams.currOperation);
        Assert.Equal(1, Teams.currIdnex);

        // The end of the first picker's closing must not hide the button that the second picker
        // needs.
        Assert.True(View.m_DownBtn.Visible);
        Tap(View.m_DownBtn);
        Assert.False(GetHeroSlot(0).m_DelectIcon.VisibleInTree);
    }

    [Fact]
    public void Soldier_picker_is_closed_when_the_team_screen_is_reopened()
    {
        Tap(View.GetSoldierItemAdd(1)!);
        // This closes the screen without its own buttons, so the soldier picker is still the
        // current operation at that moment. Reopening has to reset it.
        UIManager.Instance.CloseAllAboveMainScreen();
        ReopenScreen();
        Assert.Equal(EmFormationOpeation.None, Teams.currOperation);
        Assert.False(View.m_SelectSoldierPanel.Visible);
    }

    [Fact]
    public void Hero_picker_can_be_sorted()
    {
        Tap(View.GetHeroItemAdd(3)!);
        UI_FormationScreenPanel options = View.m_screenPanel;
        CheckOrder(options.m_Buttons3, hero => hero.m_Level);
        CheckOrder(options.m_Buttons1, hero => hero.m_Stars);
        CheckOrder(options.m_Buttons2, hero => hero.m_Rating);
        CheckOrder(options.m_Buttons0, hero => hero.m_Power);
        Tap(options.m_ScreenBtn);
        // Power was the last order chosen, and the options must still show it as selected when
        // they are opened again.
        Assert.True(options.m_Buttons0.Selected);

        void CheckOrder(Node button, Func<HeroDevelopData, int> getValue)
        {
            Tap(options.m_ScreenBtn);
            Tap(button);
            // Compares values and not heroes, so ties may come in any order: 5, 5, 3 passes.
            // Comparing the first value with the roster's maximum also shows that the best hero is
            // in the list.
            int[] values = [.. HeroCards.Select(card => getValue(card.Hero!))];
            Assert.Equal(values.OrderDescending(), values);
            Assert.Equal(PlayerGame.Roster.GetHeroData().Values.Max(getValue), values[0]);
        }
    }

    [Fact]
    public void Soldier_picker_can_be_sorted_but_not_by_power()
    {
        Tap(View.GetSoldierItemAdd(1)!);
        UI_FormationScreenPanel options = View.m_screenPanel;
        Assert.False(options.m_Buttons0.VisibleInTree);
        // Each order brings a different soldier to the top: the one at level 3, the one with two
        // stars, and the rarer one, which has level 1 and one star.
        CheckFirst(options.m_Buttons3, level: 3, stars: 1);
        CheckFirst(options.m_Buttons1, level: 1, stars: 2);
        CheckFirst(options.m_Buttons2, level: 1, stars: 1);

        void CheckFirst(Node button, int level, int stars)
        {
            Tap(options.m_ScreenBtn);
            Tap(button);
            var card = (UI_FormationSelectSoldierItem)View.GetSoldierItemSelect(0)!;
            Assert.Equal(($"{level}", stars), (card.m_LvText.Text, CountStars(card.m_StarGroup)));

            // Selecting the card puts the soldier into slot 1, where the same level and stars must
            // appear. The picker stays open, so the next order can be checked right away.
            Tap(card);
            UI_FormationCustomSoldierItem selected = ((UI_FormationSoldierItem)View.GetSoldierItemAdd(1)!.Parent!).m_item;
            Assert.Equal(($"{level}", stars), (selected.m_LvText.Text, CountStars(selected.m_StarGroup)));
        }
    }

    [Fact]
    public void Hero_cards_show_picture_element_rating_level_and_stars()
    {
        Tap(View.GetHeroItemAdd(3)!);
        CheckLook(card => card.m_Head.Icon, hero => hero.m_RoleID);
        CheckLook(card => card.m_ElementIcon.Icon, hero => hero.m_Element);
        CheckLook(card => card.m_RatingIcon.Icon, hero => hero.m_Rating);
        CheckLook(card => card.m_LvText.Text, hero => hero.m_Level);
        CheckLook(card => $"{CountStars(card.m_StarGroup)}", hero => hero.m_Stars);

        void CheckLook(Func<UI_FormationCustomHeroItem, string> getLook, Func<HeroDevelopData, int> getValue)
        {
            // Distinct reduces cards with the same look and value to one pair. If two ratings
            // shared an icon, that icon would remain in two pairs and the next check would fail;
            // one rating with two icons fails the check after it.
            var pairs = HeroCards.Select(card => (Look: getLook(card.m_item), Value: getValue(card.Hero!))).Distinct().ToList();
            Assert.Distinct(pairs.Select(pair => pair.Look));
            Assert.Distinct(pairs.Select(pair => pair.Value));
        }
    }

    [Fact]
    public void Rare_soldier_has_a_different_picture_than_a_common_one()
    {
        Tap(View.GetSoldierItemAdd(1)!);
        var cards = View.m_SelectSoldierPanelList.Children.Cast<UI_FormationSelectSoldierItem>().ToList();
        Assert.Equal(3, cards.Count);
        // Three cards with two pictures: the two soldiers of the same kind share one, and the
        // rarer soldier has its own.
        Assert.Equal(2, cards.DistinctBy(card => card.m_Head.Icon).Count());
        Assert.Equal(2, cards.DistinctBy(card => card.m_RatingIcon.Icon).Count());
    }

    [Fact]
    public void Arrow_buttons_switch_between_the_teams()
    {
        // Calculated while team 1 is open, since Heroes follows the current team. Empty slots hold
        // 0, which isn't a hero in the roster, so they are filtered out.
        string power = $"{Heroes.Where(uid => uid > 0).Sum(GetPower)}";
        UI_FormationPagingPanel paging = View.m_paging;
        for (int team = 1; team <= FormationData.TeamCount; team++)
        {
            bool isFirst = team == 1;
            bool isLast = team == FormationData.TeamCount;
            Assert.Equal($"{team}", ShownTeamNumber);
            // Only team 1 has heroes, and it is both the fight and the defense team, so the other
            // pages show a power of 0 and neither mark.
            Assert.Equal(isFirst ? power : "0", View.m_FightNum.Text);
            Assert.Equal(isFirst, paging.m_Fights.VisibleInTree);
            Assert.Equal(isFirst, paging.m_Defends.VisibleInTree);
            Assert.Equal(!isFirst, paging.m_Btn1.VisibleInTree);
            Assert.Equal(!isLast, paging.m_Btn2.VisibleInTree);
            if (!isLast) Tap(paging.m_Btn2);
        }
    }

    [Fact]
    public void Swiping_across_the_heroes_switches_between_the_teams()
    {
        // Dragging to the left leads to the next team. The drag starts on a hero's button, and the
        // last assertion checks that this doesn't count as a tap that opens the picker.
        Swipe(View.GetHeroItemAdd(1)!, distance: -450);
        Assert.Equal("2", ShownTeamNumber);
        Swipe(View.GetHeroItemAdd(1)!, distance: 450);
        Assert.Equal("1", ShownTeamNumber);
        Assert.Equal(EmFormationOpeation.None, Teams.currOperation);
    }

    [Fact]
    public void Swiping_does_not_switch_teams_while_a_picker_is_open()
    {
        Tap(View.GetHeroItemAdd(0)!);
        // The same swipe leads to team 2 when no picker is open.
        Swipe(View.GetHeroItemAdd(1)!, distance: -450);
        Assert.Equal(1, Teams.currPageIndex);
    }

    [Fact]
    public void Saving_an_empty_team_does_not_make_it_the_fight_team()
    {
        Tap(View.m_paging.m_Btn2);
        // This button saves and closes the screen. The screen reopens with the fight team, so a
        // "1" afterwards shows that the empty team 2 wasn't selected.
        Tap(View.m_SureBtn);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.FormationUITask));
        ReopenScreen();
        Assert.Equal("1", ShownTeamNumber);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Player_can_save_or_discard_changes_when_leaving_the_team_screen(bool saves)
    {
        // Copied now because Heroes refers to team 2 once the page has changed.
        List<int> firstTeam = [.. Heroes];
        Tap(View.m_paging.m_Btn2);
        SelectHero(slot: 4, FreeHero);
        Tap(View.m_BackBtn);
        // With unsaved changes, the back button only asks. The screen stays until the message box
        // is answered: OK saves, and cancel restores the teams.
        Assert.True(UIManager.Instance.IsUIShow(ComDef.FormationUITask));
        Tap(saves ? BootedGame.MessageBox.m_Btn_ok : BootedGame.MessageBox.m_Btn_cancel);

        Assert.False(UIManager.Instance.IsUIShow(ComDef.FormationUITask));
        Assert.Empty(Teams.GetOperationList());
        Assert.Equal(saves, !Teams.GetFormationData(2).HeroIsNull);
        Assert.Equal(firstTeam, Teams.GetFormationData(1).heroList);

        // Saving a team selects it for fights, and the team screen opens with the selected team.
        int fightTeam = saves ? 2 : 1;
        Assert.Equal(fightTeam, Teams.GetDefaultFormationData().teamId);
        ReopenScreen();
        Assert.Equal($"{fightTeam}", ShownTeamNumber);
    }

    [Fact]
    public void Saved_team_is_stored_on_the_server()
    {
        SelectHero(slot: 3, FreeHero);
        Tap(View.GetSoldierItemAdd(0)!);
        Tap(View.GetSoldierItemSelect(1)!);
        Tap(View.m_DownBtn);
        UI_FormationAdjustView stances = OpenStances();
        Tap(stances.m_formatinList.Item(1)!);
        // Confirming the stance also saves the hero and the soldier selected before, so no unsaved
        // team is left.
        Tap(stances.m_SureBtn);
        Assert.Empty(Teams.GetOperationList());

        List<int> heroes = [.. Heroes];
        // The server handles the changes later, so its save can be compared only after the
        // replies. These must not alter the heroes shown either.
        _game.Online.WaitForReplies();
        Assert.Equal(heroes, Heroes);
        string formation = Teams.GetCurrFormationData().Team.formation;
        _game.Online.Server.Edit(game => Assert.Equal((2, formation), (game.Save.Teams[0].fid, game.Save.Teams[0].formation)));
        // The roster's own lists of teams must include team 1 for the new hero and the new
        // soldier, as the pickers show these numbers.
        Assert.Equal([1], PlayerGame.Roster.GetHeroData()[Heroes[3]].m_FormationList);
        Assert.Equal([1], GetSoldier(slot: 0).m_FormationList);
    }

    [Fact]
    public void Defense_team_can_be_different_from_the_fight_team()
    {
        Tap(View.m_BackBtn);
        FormationController.Open(2, forDefense: true);
        _game.App.Step(1);
        SelectHero(slot: 0, FreeHero);
        Tap(View.m_DownBtn);

        // The first tap gives team 2 the defense role. The second one has nothing to change and
        // just shows a tip.
        Tap(View.m_DefineBtn);
        Assert.True(View.m_defense.Visible);
        Assert.True(View.m_paging.m_Defends.Visible);
        Assert.False(View.m_paging.m_Fights.Visible);
        Tap(View.m_DefineBtn);
        Assert.StartsWith("This is already your defense team", MainScreenGame.Tip);

        Tap(View.m_SureBtn);
        _game.Online.WaitForReplies();
        _game.Online.Server.Edit(game =>
        {
            // Single also proves that team 1 lost the defense role when team 2 got it, while the
            // next line shows that team 1 is still the fight team.
            Assert.Equal(2, game.Save.Teams.Single(team => team.isDefend == IS_DEFEND.DEFEND).orderId);
            Assert.Equal(1, game.Save.Teams.Single(team => team.isFightTeam == Team.IS_FIGHT_TEAM.FIGHT_TEAM).orderId);
        });
    }

    [Fact]
    public void Empty_team_cannot_defend()
    {
        Tap(View.m_paging.m_Btn2);
        Tap(View.m_DefineBtn);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.PopUpPanel));
        // The refused tap must leave the role with team 1.
        Assert.Equal(1, Teams.GetDefFormationData()!.teamId);
    }

    [Fact]
    public void Defense_team_cannot_be_saved_without_heroes()
    {
        // Opens the hero picker because the remove icons can't be used without it. The loop then
        // removes all three starting heroes.
        Tap(View.GetHeroItemAdd(0)!);
        for (int i = 0; i < 3; i++) Tap(GetHeroSlot(i).m_DelectIcon);
        Assert.Equal("", View.m_ScrollPage.Item(0)!.VisibleText());
        Tap(View.m_DownBtn);
        Tap(View.m_SureBtn);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.PopUpPanel));
        // The popup has to go before the back button below it is tapped.
        UIManager.Instance.CloseUI(ComDef.PopUpPanel);

        // The empty team can't be saved when leaving the screen, either.
        Tap(View.m_BackBtn);
        Tap(BootedGame.MessageBox.m_Btn_ok);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.FormationUITask));
    }

    [Fact]
    public void Helper_slots_unlock_at_the_required_player_level()
    {
        Assert.Equal(
            [false, true, true, true, true],
            View.m_HeroAssistPanel.Children.Select(slot => ((UI_FormationHelpHeroItem)slot).m_LockBg.VisibleInTree));
        string hint = View.m_HeroAssistPanel.VisibleText();
        // The text of the whole panel equals a single hint, so just one of the four locked slots
        // shows its level.
        Assert.Equal("Unlocks at level 20", hint);

        Tap(View.GetAssistHeroItemAdd(1)!);
        Assert.Equal(EmFormationOpeation.None, Teams.currOperation);
        Assert.Equal(hint, MainScreenGame.Tip);
    }

    [Fact]
    public void Helper_adds_one_percent_of_its_attributes_to_the_team()
    {
        HeroDevelopData helper = SelectHelper();
        // The "<" of the markup that follows pins the end of the number: "+12<" doesn't match
        // "+123<".
        Assert.Contains($"+{helper.GetPorp(FightPropertyType.Attack)!._value / 100}<", View.m_HelpAdd1.Text);
        Assert.Contains($"+{helper.GetPorp(FightPropertyType.Defense)!._value / 100}<", View.m_HelpAdd2.Text);
        Assert.Contains($"+{helper.GetPorp(FightPropertyType.Life)!._value / 100}<", View.m_HelpAdd3.Text);
    }

    [Fact]
    public void Helper_is_shown_in_its_slot_until_it_is_removed()
    {
        HeroDevelopData helper = SelectHelper();
        UI_FormationSelectHeroItem card = View.m_SelectHeroAssistPanelList.Children.Cast<UI_FormationSelectHeroItem>()
            .Single(card => card.m_Select.VisibleInTree);
        Assert.Equal(helper, card.Hero);

        var slot = (UI_FormationHelpHeroItem)View.GetAssistHeroItemAdd(0)!.Parent!;
        // The level must be the only text in the slot. Picture, element and stars are compared
        // with the selected card instead.
        Assert.Equal($"{helper.m_Level}", slot.m_item.VisibleText());
        Assert.Equal(card.m_item.m_Head.Icon, slot.m_item.m_Head.Icon);
        Assert.Equal(card.m_item.m_ElementIcon.Icon, slot.m_item.m_ElementIcon.Icon);
        Assert.Equal(CountStars(card.m_item.m_StarGroup), CountStars(slot.m_item.m_StarGroup));

        Tap(slot.m_DelectIcon);
        Assert.Equal(0, Teams.GetHelpHeroIdByIndex(0));
        Assert.False(slot.m_item.VisibleInTree);
        Assert.False(slot.m_DelectIcon.VisibleInTree);
    }

    [Fact]
    public void Selected_stance_is_shown_on_the_team_screen()
    {
        UI_FormationAdjustView stances = OpenStances();
        // Index 1 is the second stance, which the setup unlocked. Index 2 is still locked.
        Tap(stances.m_formatinList.Item(1)!);
        Assert.True(stances.m_formatinModelPanel.m_Formation_13.Visible);
        Assert.Equal(
            [false, true, false],
            stances.m_formatinList.Children.Select(stance => ((UI_FormatinPreItem)stance).m_SelectIcon.VisibleInTree));

        // Read before confirming, since that closes the stance screen. The item shows the name and
        // two bonuses, which the team screen spreads over three labels.
        string description = stances.m_formatinList.Item(1)!.VisibleText();
        Tap(stances.m_SureBtn);
        Assert.Equal(description, $"{View.m_FormationName.Text} {View.m_FormationAdd1.Text} {View.m_FormationAdd2.Text}");
        // In this stance, the third hero stands behind the second.
        Assert.True(GetCenter(View.GetHeroItemAdd(2)!).Y < GetCenter(View.GetHeroItemAdd(1)!).Y);
    }

    [Fact]
    public void Locked_stance_shows_what_it_requires()
    {
        Tap(OpenStances().m_formatinList.Item(2)!);
        Assert.Equal("Needs Strong Hearts level 2", MainScreenGame.Tip);
        // The tap on the locked stance must leave the team with stance 1.
        Assert.Equal(1, Teams.GetCurrFormationData().EmbattleID);
    }

    [Fact]
    public void Stance_screen_can_switch_to_other_teams()
    {
        UI_FormationAdjustView stances = OpenStances();
        Tap(stances.m_paging.m_Btn2);
        // Both screens share the page index in the model, so the team screen must show team 2 as
        // well after going back.
        Assert.Equal(2, Teams.currPageIndex);
        Assert.Equal("2", stances.m_paging.m_TeamNum.Text[^1..]);
        Assert.Equal("0", stances.m_FightNum.Text);

        Tap(stances.m_BackBtn);
        Assert.False(stances.VisibleInTree);
        Assert.Equal("2", ShownTeamNumber);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Hero_can_be_dragged_to_a_different_slot(int stance)
    {
        List<int> before = [.. Heroes];
        UI_FormationAdjustView stances = OpenStances();
        Tap(stances.m_formatinList.Item(stance)!);
        UI_FormationModelPanel panel = stances.m_formatinModelPanel;
        // Each stance has its own group of slots, whose children are named "0" to "4" after the
        // slot index.
        Node slots = stance == 0 ? panel.m_Formation_12 : panel.m_Formation_13;
        (float fromX, float fromY) = GetCenter(slots.Child("0")!);
        (float toX, float toY) = GetCenter(slots.Child("4")!);
        _game.App.Drag(fromX, fromY, toX, toY).Step(0.5);
        // Slot 4 was empty, so the swap leaves a 0 in slot 0: 11, 12, 13, 0, 0 would become 0, 12,
        // 13, 0, 11.
        Assert.Equal([0, before[1], before[2], 0, before[0]], Heroes);

        UI_FormationModelItem[] items = [.. Heroes.Select((_, index) => (UI_FormationModelItem)slots.Child($"{index}")!)];
        IEnumerable<string> powers = Heroes.Select(uid => uid == 0 ? "" : $"{GetPower(uid)}");
        // The last word of the label is the hero's power. Empty slots must hide the label, which
        // counts as "" here.
        Assert.Equal(powers, items.Select(item => item.m_AtkText.Visible ? item.m_AtkText.Text.Split(' ')[^1] : ""));
        // This query runs anew each time it is compared, so the check after confirming uses the
        // heroes that the team has then.
        IEnumerable<string?> figures = Heroes.Select(uid => uid == 0 ? null : $"hero-{GetRole(uid)}");
        Assert.Equal(figures, items.Select(item => GetFigure(item.m_Model)));
        // The dragged figure has returned to its position within the slot.
        Assert.Single(items.Select(item => (item.m_Model.X, item.m_Model.Y)).Distinct());

        Tap(stances.m_SureBtn);
        Assert.Equal(figures, Heroes.Select((_, index) => GetFigure(GetHeroSlot(index).m_Model)));

        // SingleOrDefault gives null for an empty slot and throws if an old figure was left next
        // to the new one.
        static string? GetFigure(Node model) => model.Children.SingleOrDefault()?.Name;
    }

    [Fact]
    public void Hero_dropped_outside_all_slots_returns_to_its_own_slot()
    {
        List<int> before = [.. Heroes];
        Node slots = OpenStances().m_formatinModelPanel.m_Formation_12;
        (float fromX, float fromY) = GetCenter(slots.Child("0")!);
        (float lastX, float lastY) = GetCenter(slots.Child("4")!);
        // Drops the hero as far beyond slot 4 as slot 0 is before it: from 100 with slot 4 at 300,
        // the drag ends at 500.
        _game.App.Drag(fromX, fromY, 2 * lastX - fromX, 2 * lastY - fromY).Step(0.5);
        Assert.Equal(before, Heroes);
    }

    [Fact]
    public void Hero_returns_to_its_place_even_if_it_is_dragged_again_on_the_way_back()
    {
        Node slots = OpenStances().m_formatinModelPanel.m_Formation_12;
        Node figure = ((UI_FormationModelItem)slots.Child("0")!).m_Model;
        (float figureX, float figureY) = (figure.X, figure.Y);
        (float x, float y) = GetCenter(slots.Child("0")!);

        // The short step leaves the figure on its way back when the second drag grabs it. The
        // place to return to must still be the original one, not the point where it was grabbed.
        _game.App.Drag(x, y, x, y - 200).Step(0.05);
        _game.App.Drag(x, y, x, y - 200).Step(0.5);
        Assert.Equal((figureX, figureY), (figure.X, figure.Y));
    }

    /// <summary>
    /// The view hands out the button within a slot, and the button's parent is the slot itself.
    /// </summary>
    private static UI_FormationHeroItem GetHeroSlot(int index) => (UI_FormationHeroItem)View.GetHeroItemAdd(index)!.Parent!;

    private static SoldierDevelopData GetSoldier(int slot) =>
        PlayerGame.Roster.GetSoldierData()[Teams.GetSoldierIdByIndex(slot)];

    /// <summary>
    /// A group also contains the stars that aren't earned, so only visible marks count. The result
    /// is 0 while the group itself is hidden.
    /// </summary>
    private static int CountStars(Node group) => group.Children.Count(star => ((UI_FormationStar)star).m_Mark.VisibleInTree);

    private static int GetPower(int uid) => PlayerGame.Roster.GetHeroData()[uid].m_Power;

    /// <summary>
    /// Teams store the ID of an owned hero, while the picker is searched by role, so tests convert
    /// between the two here.
    /// </summary>
    private static int GetRole(int uid) => PlayerGame.Roster.GetHeroData()[uid].m_RoleID;

    private static (float X, float Y) GetCenter(Node node) => node.LocalToGlobal(node.Width / 2, node.Height / 2);

    private void ReopenScreen()
    {
        FormationController.Open();
        _game.App.Step(1);
    }

    private void OpenTeam(int team)
    {
        // Jumps straight to the page, so tests of other features don't depend on the arrows or on
        // swiping.
        View.GoToTeam(team);
        _game.App.Step();
    }

    private UI_FormationAdjustView OpenStances()
    {
        Tap(View.m_FormationManageBtn);
        // The stance screen is the last child of the shared parent right after it opens. Once
        // another panel is added, this lookup would return the wrong node.
        return (UI_FormationAdjustView)View.Parent!.Children[^1];
    }

    /// <summary>
    /// Takes a role, not the ID stored in the team. The picker stays open afterwards, so callers
    /// close it with m_DownBtn where the next step needs that.
    /// </summary>
    private void SelectHero(int slot, int role)
    {
        Tap(View.GetHeroItemAdd(slot)!);
        Tap(View.GetHeroItemSelectById(role)!);
    }

    /// <summary>Selects the first hero in the list as a helper.</summary>
    private HeroDevelopData SelectHelper()
    {
        Tap(View.GetAssistHeroItemAdd(0)!);
        Tap(View.GetAssistHeroItemSelect(0)!);
        return PlayerGame.Roster.GetHeroData()[Teams.GetHelpHeroIdByIndex(0)];
    }

    /// <summary>Swipes horizontally, starting at the center of a node.</summary>
    private void Swipe(Node node, float distance)
    {
        (float x, float y) = GetCenter(node);
        _game.App.Drag(x, y, x + distance, y).Step(1);
    }

    private void Tap(Node node)
    {
        _game.Tap(node);
        // Gives panels time to open or close before the next check. Tests that need to act in
        // between call _game.Tap and step the app themselves.
        _game.App.Step(0.8);
    }
}
