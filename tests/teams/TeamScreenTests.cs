using Common;
using UIPrefab;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The team screen, tapped and drawn as a player would, with the local server behind it.</summary>
[Collection("Game")]
public sealed class TeamScreenTests : IDisposable
{
    private readonly MainScreenGame _game = new(game =>
    {
        game.Save.User.level = 15;
        foreach (int role in (int[])[2004, 2005, 2006, 2007, 2008]) game.GiveHero(role);
        // One has come further than another, and that one has more stars than the rarest.
        game.Save.Heroes.Find(hero => hero.mHeroId == 2005)!.level = 5;
        game.Save.Heroes.Find(hero => hero.mHeroId == 2006)!.starLevel = 4;
        // Of the soldiers for the hero in the middle, one has another star, one more levels, and the new one is rarer.
        List<Warrior> soldiers = game.Save.Soldiers.FindAll(soldier => soldier.mWarriorId == 104001301);
        (soldiers[0].starLevel, soldiers[1].level) = (2, 3);
        game.GiveSoldier(104001302);
        // Besides the first stance the academy knows the second.
        List<int> unlock = CityUtil.GetInt(game.Config.EmbattleEffectConfigs.Value![2]![1].Unlock);
        game.Save.City.Technologies[unlock[1]] = unlock[2];
    });

    private static FormationModel Teams => PlayerContext.Instance.formationModel;
    private static List<int> Shown => Teams.GetCurrFormationData().heroList;
    private UI_FormationView View => FormationController.GetView()!;

    /// <summary>The number of the team, as the player reads it.</summary>
    private string Number => View.m_paging.m_TeamNum.Text[^1..];

    private IEnumerable<UI_FormationSelectHeroItem> Cards =>
        View.m_SelectHeroPanelList.Children.Cast<UI_FormationSelectHeroItem>();

    public TeamScreenTests()
    {
        FormationController.Open();
        _game.Online.WaitUntil(() => FormationController.GetView() != null);
        _game.App.Step(1);
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Heroes_and_soldiers_are_chosen_moved_and_saved()
    {
        List<int> before = [.. Shown];
        Tap(View.GetHeroItemAdd(3)!);
        // The player taps one that stands in the team already, then one who is free.
        Tap(View.GetHeroItemSelectById(Role(before[0]))!);
        Assert.Equal(before, Shown);
        Assert.StartsWith("Already in this team", MainScreenGame.Tip);
        Tap(View.GetHeroItemSelectById(2005)!);
        Assert.Equal(2005, Role(Shown[3]));
        Assert.Equal(2005, Cards.Single(card => card.m_Select.VisibleInTree).Hero!.m_RoleID);
        UI_FormationCustomHeroItem plate = ((UI_FormationHeroItem)View.GetHeroItemAdd(3)!.Parent!).m_item;
        Assert.Equal("5", plate.m_LvText.Text);
        Tap(plate.m_ShowIcon);
        Assert.Contains(
            PlayerGame.Roster.GetHeroData()[Shown[3]].m_Name,
            Panel<Component>(ComDef.CardTipsUITask).VisibleText());
        UIManager.Instance.CloseUI(ComDef.CardTipsUITask);
        // Nobody stands beside a free place.
        Assert.False(View.GetSoldierItemAdd(4)!.VisibleInTree);

        // Another kind of picker comes when the first has gone; it offers soldiers of the hero's element.
        Tap(View.GetSoldierItemAdd(0)!);
        Assert.Equal(EmFormationOpeation.SelectSoldier, Teams.currOperation);
        int old = Teams.GetSoldierIdByIndex(0);
        Tap(View.GetSoldierItemSelect(1)!);
        Assert.NotEqual(old, Teams.GetSoldierIdByIndex(0));
        var beside = (UI_FormationSoldierItem)View.GetSoldierItemAdd(0)!.Parent!;
        Assert.Single(beside.m_Model.Children);
        Assert.StartsWith(
            PlayerGame.Roster.GetSoldierData()[Teams.GetSoldierIdByIndex(0)].m_Name + " +", beside.m_PropertyBg.VisibleText());
        Assert.Equal(
            PlayerGame.Roster.GetHeroData()[Shown[0]].m_Element,
            PlayerGame.Roster.GetSoldierData()[Teams.GetSoldierIdByIndex(0)].m_Element);
        // Whoever is quicker than the picker gets the next one, and can still close it.
        _game.Tap(View.m_DownBtn);
        _game.App.Step(0.1);
        Tap(View.GetHeroItemAdd(1)!);
        Assert.Equal((EmFormationOpeation.SelectHero, 1, true), (Teams.currOperation, Teams.currIdnex, View.m_DownBtn.Visible));
        Tap(View.m_DownBtn);
        Assert.False(((UI_FormationHeroItem)View.GetHeroItemAdd(0)!.Parent!).m_DelectIcon.VisibleInTree);

        Tap(View.m_FormationManageBtn);
        var stances = (UI_FormationAdjustView)View.Parent!.Children[^1];
        Tap(stances.m_paging.m_Btn2);
        Assert.Equal(
            (2, "2", "0"), (Teams.currPageIndex, stances.m_paging.m_TeamNum.Text[^1..], stances.m_FightNum.Text));
        Tap(stances.m_paging.m_Btn1);
        Node places = stances.m_formatinModelPanel.m_Formation_12;
        (float fromX, float fromY) = Middle(places.ChildAt(0));
        (float toX, float toY) = Middle(places.ChildAt(4));
        // Who is dropped beside all places goes home.
        _game.App.Drag(fromX, fromY, 2 * toX - fromX, 2 * toY - fromY).Step(0.5);
        Assert.Equal(before[0], Shown[0]);
        _game.App.Drag(fromX, fromY, toX, toY).Step(0.5);
        Assert.Equal([0, before[1], before[2], Shown[3], before[0]], Shown);
        List<int> changed = [.. Shown];
        // Each place tells who stands there now.
        Assert.Equal(
            changed.Select(uid => uid == 0 ? "" : $"{Power(uid)}"),
            Enumerable.Range(0, changed.Count).Select(i => (UI_FormationModelItem)places.Child($"{i}")!)
                .Select(place => place.m_AtkText.Visible ? place.m_AtkText.Text.Split(' ')[^1] : ""));
        Assert.Single(
            places.Children.Cast<UI_FormationModelItem>().Select(place => (place.m_Model.X, place.m_Model.Y)).Distinct());

        // A stance that isn't known says what it takes.
        Tap(stances.m_formatinList.Item(2)!);
        Assert.Equal("Needs Strong Hearts level 2", MainScreenGame.Tip);
        Assert.Equal(1, Teams.GetCurrFormationData().EmbattleID);
        Tap(stances.m_formatinList.Item(1)!);
        Assert.True(stances.m_formatinModelPanel.m_Formation_13.Visible);
        Assert.Equal(
            [false, true, false],
            stances.m_formatinList.Children.Select(stance => ((UI_FormatinPreItem)stance).m_SelectIcon.VisibleInTree));
        // There heroes change places as well.
        places = stances.m_formatinModelPanel.m_Formation_13;
        ((fromX, fromY), (toX, toY)) = (Middle(places.Child("4")!), Middle(places.Child("0")!));
        _game.App.Drag(fromX, fromY, toX, toY).Step(0.5);
        changed = [changed[4], .. changed[1..4], 0];
        Assert.Equal(changed, Shown);

        string stance = stances.m_formatinList.Item(1)!.VisibleText();
        Tap(stances.m_SureBtn);
        Assert.Equal(stance, $"{View.m_FormationName.Text} {View.m_FormationAdd1.Text} {View.m_FormationAdd2.Text}");
        // Each hero is seen where he will fight, the third one behind.
        foreach (Func<int, Node> stand in (ReadOnlySpan<Func<int, Node>>)[
            i => ((UI_FormationHeroItem)View.GetHeroItemAdd(i)!.Parent!).m_Model,
            i => ((UI_FormationModelItem)places.Child($"{i}")!).m_Model])
        {
            Assert.Equal(
                changed.Select(uid => uid == 0 ? null : $"hero-{Role(uid)}"),
                Enumerable.Range(0, changed.Count).Select(i => stand(i).Children.SingleOrDefault()?.Name));
        }
        Assert.True(Middle(View.GetHeroItemAdd(2)!).Y < Middle(View.GetHeroItemAdd(1)!).Y);
        Assert.Empty(Teams.GetOperationList());
        _game.Online.Send<Server.GetVigorPointReply>(new Client.ClientMessage { getVigorPoint = new() });
        Assert.Equal(changed, Shown);
        _game.Online.Server.Edit(game => Assert.Equal(
            (2, Teams.GetCurrFormationData().Team.formation), (game.Save.Teams[0].fid, game.Save.Teams[0].formation)));
        // Their own pages know it, too.
        Assert.Equal([1], PlayerGame.Roster.GetHeroData()[Shown[3]].m_FormationList);
        Assert.Equal([1], PlayerGame.Roster.GetSoldierData()[Teams.GetSoldierIdByIndex(0)].m_FormationList);
    }

    [Fact]
    public void A_team_of_its_own_defends_with_heroes_who_also_fight()
    {
        int fighter = Shown[0];
        Tap(View.m_BackBtn);
        FormationController.Open(2, forDefense: true);
        _game.App.Step(1);
        Tap(View.GetHeroItemAdd(0)!);
        Tap(View.GetHeroItemSelectById(Role(fighter))!);
        Tap(View.GetHeroItemAdd(1)!);
        Tap(View.GetHeroItemSelectById(Role(fighter))!);
        Tap(View.GetHeroItemSelectById(2005)!);
        Assert.Equal((fighter, 2005), (Shown[0], Role(Shown[1])));
        Assert.Contains("1 2", Cards.Single(card => card.Hero!.m_Uid == fighter).m_TeamText.Text);
        Assert.Equal($"{Power(Shown[0]) + Power(Shown[1])}", View.m_FightNum.Text);
        // The cross takes one out again.
        Tap(((UI_FormationHeroItem)View.GetHeroItemAdd(1)!.Parent!).m_DelectIcon);
        Assert.Equal([fighter, 0, 0, 0, 0], Shown);
        Assert.Empty(((UI_FormationHeroItem)View.GetHeroItemAdd(1)!.Parent!).m_Model.Children);
        // Soldiers of other teams can stand here, too.
        Tap(View.GetSoldierItemAdd(0)!);
        Assert.Contains("Team\u00A01 +", View.m_SelectSoldierPanelList.VisibleText());
        int[] soldiers = [Choose(0), Choose(1)];
        Assert.Contains(Teams.GetFormationData(1).GetSoldierByIndex(0), soldiers);
        Tap(View.m_DownBtn);
        // But nobody stands beside two heroes.
        foreach ((int place, HeroDevelopData hero) in PlayerGame.Roster.GetHeroData().Values
            .GroupBy(hero => hero.m_Element).First(alike => alike.Count() > 1).Take(2).Index())
        {
            Tap(View.GetHeroItemAdd(place + 1)!);
            Tap(View.GetHeroItemSelectById(hero.m_RoleID)!);
            Tap(View.GetSoldierItemAdd(place + 1)!);
            Tap(View.GetSoldierItemSelect(0)!);
            Assert.Equal(place == 0, Teams.GetSoldierIdByIndex(place + 1) > 0);
        }
        Tap(View.m_DownBtn);

        Tap(View.m_DefineBtn);
        Assert.True(View.m_defense.Visible && View.m_paging.m_Defends.Visible && !View.m_paging.m_Fights.Visible);
        Tap(View.m_DefineBtn);
        Assert.StartsWith("This is already your defense team", MainScreenGame.Tip);
        Tap(View.m_SureBtn);
        _game.Online.Send<Server.GetVigorPointReply>(new Client.ClientMessage { getVigorPoint = new() });
        _game.Online.Server.Edit(game => Assert.Equal(
            (2, 1),
            (game.Save.Teams.Single(team => team.isDefend == IS_DEFEND.DEFEND).orderId,
             game.Save.Teams.Single(team => team.isFightTeam == Team.IS_FIGHT_TEAM.FIGHT_TEAM).orderId)));

        int Choose(int index)
        {
            Tap(View.GetSoldierItemSelect(index)!);
            return Teams.GetSoldierIdByIndex(0);
        }
    }

    [Fact]
    public void The_picker_puts_the_best_first()
    {
        Tap(View.GetHeroItemAdd(3)!);
        UI_FormationScreenPanel orders = View.m_screenPanel;
        foreach ((Node order, Func<HeroDevelopData, int> worth) in (ReadOnlySpan<(Node, Func<HeroDevelopData, int>)>)[
            (orders.m_Buttons3, hero => hero.m_Level), (orders.m_Buttons1, hero => hero.m_Stars),
            (orders.m_Buttons2, hero => hero.m_Rating), (orders.m_Buttons0, hero => hero.m_Power)])
        {
            Tap(orders.m_ScreenBtn);
            Tap(order);
            int[] shown = [.. Cards.Select(card => worth(card.Hero!))];
            Assert.Equal(shown.OrderDescending(), shown);
            Assert.Equal(PlayerGame.Roster.GetHeroData().Values.Max(worth), shown[0]);
        }

        // What a card shows stands for one thing.
        StandsFor(card => card.m_Head.Icon, hero => hero.m_RoleID);
        StandsFor(card => card.m_ElementIcon.Icon, hero => hero.m_Element);
        StandsFor(card => card.m_RatingIcon.Icon, hero => hero.m_Rating);
        StandsFor(card => card.m_LvText.Text, hero => hero.m_Level);
        StandsFor(card => $"{StarsOf(card.m_StarGroup)}", hero => hero.m_Stars);

        Tap(View.GetSoldierItemAdd(1)!);
        Assert.False(orders.m_Buttons0.VisibleInTree);
        foreach ((Node order, int level, int stars) in (ReadOnlySpan<(Node, int, int)>)[
            (orders.m_Buttons3, 3, 1), (orders.m_Buttons1, 1, 2), (orders.m_Buttons2, 1, 1)])
        {
            Tap(orders.m_ScreenBtn);
            Tap(order);
            var best = (UI_FormationSelectSoldierItem)View.GetSoldierItemSelect(0)!;
            Assert.Equal(($"{level}", stars), (best.m_LvText.Text, StarsOf(best.m_StarGroup)));
            Tap(best);
            UI_FormationCustomSoldierItem plate = ((UI_FormationSoldierItem)View.GetSoldierItemAdd(1)!.Parent!).m_item;
            Assert.Equal(($"{level}", stars), (plate.m_LvText.Text, StarsOf(plate.m_StarGroup)));
        }
        // The rarer soldier looks different from the two others.
        var soldiers = View.m_SelectSoldierPanelList.Children.Cast<UI_FormationSelectSoldierItem>().ToList();
        Assert.Equal(
            (3, 2, 2),
            (soldiers.Count, soldiers.DistinctBy(card => card.m_Head.Icon).Count(),
             soldiers.DistinctBy(card => card.m_RatingIcon.Icon).Count()));

        // Whoever was led away from it finds it closed.
        UIManager.Instance.CloseAllAboveMainScreen();
        FormationController.Open();
        _game.App.Step(1);
        Assert.Equal((EmFormationOpeation.None, false), (Teams.currOperation, View.m_SelectSoldierPanel.Visible));

        void StandsFor(Func<UI_FormationCustomHeroItem, string> sign, Func<HeroDevelopData, int> meaning)
        {
            var pairs = Cards.Select(card => (Sign: sign(card.m_item), Meaning: meaning(card.Hero!))).Distinct().ToList();
            Assert.Distinct(pairs.Select(pair => pair.Sign));
            Assert.Distinct(pairs.Select(pair => pair.Meaning));
        }
    }

    [Fact]
    public void Each_team_is_told_apart_and_an_empty_one_never_fights()
    {
        string strength = $"{Shown.Where(uid => uid > 0).Sum(Power)}";
        for (int team = 1; team <= 5; team++)
        {
            Assert.Equal(
                ($"{team}", team == 1 ? strength : "0", team == 1, team == 1),
                (Number, View.m_FightNum.Text, View.m_paging.m_Fights.VisibleInTree, View.m_paging.m_Defends.VisibleInTree));
            Assert.Equal((team > 1, team < 5), (View.m_paging.m_Btn1.VisibleInTree, View.m_paging.m_Btn2.VisibleInTree));
            if (team < 5) Tap(View.m_paging.m_Btn2);
        }
        // A finger turns them as well, but not while somebody is chosen.
        Tap(View.GetHeroItemAdd(0)!);
        Swipe();
        Assert.Equal(5, Teams.currPageIndex);
        Tap(View.m_DownBtn);
        Swipe();
        Assert.Equal("4", Number);

        Tap(View.m_FormationManageBtn);
        var stances = (UI_FormationAdjustView)View.Parent!.Children[^1];
        Tap(stances.m_BackBtn);
        Assert.False(stances.VisibleInTree);
        Tap(View.m_SureBtn);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.FormationUITask));
        FormationController.Open();
        _game.App.Step(1);
        Assert.Equal(("1", strength), (Number, View.m_FightNum.Text));

        void Swipe() => _game.App.Drag(150, 300, 600, 300).Step(1);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Whoever_leaves_with_changes_is_asked(bool saves)
    {
        List<int> before = [.. Shown];
        Tap(View.m_paging.m_Btn2);
        Assert.Equal(2, Teams.currPageIndex);
        Tap(View.GetHeroItemAdd(FormationData.SlotCount - 1)!);
        Tap(View.GetHeroItemSelectById(2005)!);
        Tap(View.m_BackBtn);

        Assert.True(UIManager.Instance.IsUIShow(ComDef.FormationUITask));
        Tap(saves ? BootedGame.MessageBox.m_Btn_ok : BootedGame.MessageBox.m_Btn_cancel);

        Assert.False(UIManager.Instance.IsUIShow(ComDef.FormationUITask));
        Assert.Empty(Teams.GetOperationList());
        Assert.Equal((saves ? 2 : 1, saves), (Teams.GetDefaultFormationData().teamId, !Teams.GetFormationData(2).HeroIsNull));
        Assert.Equal(before, Teams.GetFormationData(1).heroList);
        // He comes back to the team that fights.
        FormationController.Open();
        _game.App.Step(1);
        Assert.Equal(saves ? "2" : "1", Number);
    }

    [Fact]
    public void Places_for_helpers_open_with_the_level_and_an_empty_team_cant_defend()
    {
        Assert.Equal(
            [false, true, true, true, true],
            View.m_HeroAssistPanel.Children.Select(place => ((UI_FormationHelpHeroItem)place).m_LockBg.VisibleInTree));
        Assert.Equal("Unlocks at level 20", View.m_HeroAssistPanel.VisibleText());
        Tap(View.GetAssistHeroItemAdd(1)!);
        Assert.Equal((EmFormationOpeation.None, "Unlocks at level 20"), (Teams.currOperation, MainScreenGame.Tip));
        Tap(View.GetAssistHeroItemAdd(0)!);
        Tap(View.GetAssistHeroItemSelect(0)!);
        HeroDevelopData helper = PlayerGame.Roster.GetHeroData()[Teams.GetHelpHeroIdByIndex(0)];
        UI_FormationSelectHeroItem chosen = View.m_SelectHeroAssistPanelList.Children.Cast<UI_FormationSelectHeroItem>()
            .Single(card => card.m_Select.VisibleInTree);
        Assert.Equal(helper, chosen.Hero);
        // He lends a hundredth of what he can do.
        Assert.Contains($"+{helper.GetPorp(FightPropertyType.Attack)!._value / 100}<", View.m_HelpAdd1.Text);
        Assert.Contains($"+{helper.GetPorp(FightPropertyType.Defense)!._value / 100}<", View.m_HelpAdd2.Text);
        Assert.Contains($"+{helper.GetPorp(FightPropertyType.Life)!._value / 100}<", View.m_HelpAdd3.Text);
        var place = (UI_FormationHelpHeroItem)View.GetAssistHeroItemAdd(0)!.Parent!;
        Assert.Equal($"{helper.m_Level}", place.m_item.VisibleText());
        Assert.Equal(
            (chosen.m_item.m_Head.Icon, chosen.m_item.m_ElementIcon.Icon, StarsOf(chosen.m_item.m_StarGroup)),
            (place.m_item.m_Head.Icon, place.m_item.m_ElementIcon.Icon, StarsOf(place.m_item.m_StarGroup)));
        Tap(place.m_DelectIcon);
        Assert.Equal((0, false, false), (
            Teams.GetHelpHeroIdByIndex(0), place.m_item.VisibleInTree, place.m_DelectIcon.VisibleInTree));
        Tap(View.m_DownBtn);

        Tap(View.m_paging.m_Btn2);
        Tap(View.m_DefineBtn);
        Assert.Equal((1, true), (Teams.GetDefFormationData()!.teamId, UIManager.Instance.IsUIShow(ComDef.PopUpPanel)));
        UIManager.Instance.CloseUI(ComDef.PopUpPanel);

        // Nor can the one that defends be saved without anybody.
        Tap(View.m_paging.m_Btn1);
        Tap(View.GetHeroItemAdd(0)!);
        for (int i = 0; i < 3; i++) Tap(((UI_FormationHeroItem)View.GetHeroItemAdd(i)!.Parent!).m_DelectIcon);
        Assert.Equal("", View.m_ScrollPage.Item(0)!.VisibleText());
        Tap(View.m_DownBtn);
        Tap(View.m_SureBtn);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.PopUpPanel));
        UIManager.Instance.CloseUI(ComDef.PopUpPanel);
        Tap(View.m_BackBtn);
        Tap(BootedGame.MessageBox.m_Btn_ok);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.FormationUITask));
    }

    private static int StarsOf(Node group) => group.Children.Count(star => ((UI_FormationStar)star).m_Mark.VisibleInTree);

    private static int Power(int uid) => PlayerGame.Roster.GetHeroData()[uid].m_Power;

    private static int Role(int uid) => PlayerGame.Roster.GetHeroData()[uid].m_RoleID;

    private static (float X, float Y) Middle(Node node) => node.LocalToGlobal(node.Width / 2, node.Height / 2);

    private void Tap(Node node)
    {
        _game.Tap(node);
        _game.App.Step(0.8);
    }
}
