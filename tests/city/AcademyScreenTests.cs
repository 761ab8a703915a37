/*
 * Tests the academy's technology trees and the pop-ups for starting, following and speeding up
 * research. The constructor brings Sharp Blades to level 2 on server and client and opens the
 * screen, so each test starts with the academy showing. Tests find technologies by their position
 * in the military tree through GetItem, tap them, and read the pop-up that opens. Where a request
 * goes to the server, they wait until the model has changed before they check the screen.
 */
using Common;
using UIPrefab;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests the academy's technology trees and pop-ups.</summary>
[Collection("Game")]
public sealed class AcademyScreenTests : CityScreens
{
    private readonly UI_Canvas_ResearchInstitute _screen;

    public AcademyScreenTests()
    {
        // The level is set on both sides: the server checks requests against its own save, while
        // the client draws the tree from its model. Both are set before the screen opens.
        Game.Online.Server.Edit(server => server.Save.City.Technologies[SharpBlades] = 2);
        Blades.m_Level = 2;
        Model.OnClickBuildingFunctionBtn(EMFunctionBtnType.Research, Academy);
        _screen = Panel<UI_Canvas_ResearchInstitute>(ComDef.ResearchUITask);
    }

    private static ResearchInstituteData Academy => City.m_ResearchInstituteData!;
    private static ResearchData Blades => City.GetResearchConfigByID(SharpBlades)!;

    private static UITaskBase Task => (UITaskBase)UIManager.Instance.GetTaskBaseByName(ComDef.ResearchUITask)!;

    /// <summary>The pop-up for starting research.</summary>
    private UI_UIPanelTechResearchPopup Popup => _screen.m_panelTechResearchPopup;

    [Fact]
    public void City_stays_visible_until_the_academy_has_faded_in()
    {
        // Close the academy first, because the game is still preparing other screens after its start.
        UIManager.Instance.CloseUI(ComDef.ResearchUITask);
        Game.App.Step(2);
        UIManager.Instance.Open(ComDef.ResearchUITask, push: true);
        Game.App.Step(0.1);
        // The city must still be drawn shortly after the academy opens, as it shows through while
        // the academy fades in. Half a second later it can be hidden.
        Assert.True(View.VisibleInTree);
        Game.App.Step(0.5);
        Assert.False(View.VisibleInTree);

        UIManager.Instance.CloseUI(ComDef.ResearchUITask);
        // No step before this check: the city has to be back at once when the academy closes.
        Assert.True(View.VisibleInTree);
    }

    [Fact]
    public void Technology_tree_shows_which_technologies_can_be_researched()
    {
        int[] positions = [1, 2, 3, 9];
        // Positions are those in the military tree, where 1 is Sharp Blades. The third waits for a
        // prerequisite, which another test follows through its pop-up.
        Assert.Equal(["ready", "ready", "waiting", "locked"], positions.Select(GetState));
    }

    [Fact]
    public void Technology_at_its_maximum_level_shows_its_effect()
    {
        Blades.m_Level = Blades.m_TopLevel;
        Tap(1);
        Game.App.Step();
        Assert.Equal("full", GetState(1));

        UI_UIPanelTechFullLvPopup popup = _screen.m_panelTechFullLvPopup;
        Assert.True(popup.Visible);
        // The effect grows by 1% per level, as the other tests show with 2% and 3%, so the maximum
        // of 10 levels gives 10%.
        Assert.Equal("10%", popup.m_EffectValue.Text);
        popup.m_Close.Press();
        Assert.False(popup.Visible);
    }

    [Fact]
    public void Research_pop_up_leads_to_the_missing_prerequisite()
    {
        Tap(3);
        Assert.True(Popup.Visible);
        Assert.False(Popup.m_StartResearch.Enabled);
        ((UI_UpgradeRequirementItem)Popup.m_Content.Item(0)!).m_JumpTo.Press();
        // The jump reuses the same pop-up for the prerequisite, so the Popup property now shows
        // another technology, one that can be started.
        Assert.Equal("Sharp Blades", Popup.m_Name.Text);
        Assert.True(Popup.m_StartResearch.Enabled);
    }

    [Fact]
    public void Info_pop_up_lists_the_effect_of_each_technology_level()
    {
        Tap(1);
        Popup.m_Info.Press();
        // Rows start at level 1, so index 2 is the third level.
        var thirdLevel = (UI_TechInfoItem)_screen.m_panelTechInfoPopup.m_Content.Item(2)!;
        Assert.Equal(("Lv.3", "3%"), (thirdLevel.m_Level.Text, thirdLevel.m_Increase.Text));
        _screen.m_panelTechInfoPopup.m_Close.Press();
        Assert.False(_screen.m_panelTechInfoPopup.Visible);
    }

    [Fact]
    public void Instant_research_updates_the_pop_up_and_the_technology_tree()
    {
        // The line between technologies 1 and 3 is empty at level 2. It fills when Sharp Blades
        // reaches level 3, which is checked after a second.
        var line = (Image)_screen.m_panelChooseTech.FindDeep("Line1_3")!;
        Assert.Equal(0, line.Fill);
        Tap(1);
        Popup.m_ResearchInstantly.Press();
        Panel<UI_PopUpWithSkip>(ComDef.PopUpPanelWithSkipUITask).m_Btn_ok.Press();
        WaitUntil(() => Blades.m_Level == 3);
        Assert.True(Popup.Visible);
        Assert.Equal(
            ("3/10", "3%", "4%"), (Popup.m_Level.Text, Popup.m_EffectValue.Text, Popup.m_EffectValueNextLv.Text));
        // The message about the new level is built after the level has changed, so it has to work
        // out the old values from the new ones: level 2 with 2% before, level 3 with 3% now.
        Assert.Equal(
            [new("Sharp Blades", "Lv.2", "Lv.3"), new(Localize(Texts.Effect), "2%", "3%")],
            BuildingLvUpPopupItem.GetChanges(Blades));
        Game.App.Step(1);
        Assert.Equal(1, line.Fill);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Research_pop_up_cannot_be_used_until_the_server_has_replied(bool instantly)
    {
        // Turns off the question about the price, so a tap on the instant button sends its request
        // straight away.
        City.CityPopupPanelNeedSkip = true;
        Tap(1);
        Game.App.Step(1);
        Node[] buttons = [Popup.m_ResearchInstantly, Popup.m_StartResearch];
        // While the server is silent, the first tap leaves a request open. The other button and
        // the close button must do nothing until it's answered, even after more than a second.
        using (new ServerSilence(Game.Online.Server))
        {
            Game.Tap(buttons[instantly ? 0 : 1]);
            Game.App.Step(1.2);
            Game.Tap(buttons[instantly ? 1 : 0]);
            Game.Tap(Popup.m_Close);
            Assert.True(Popup.Visible);
        }
        Game.Online.WaitForReplies();
        // Just the first tap may have an effect. Instant research gives level 3 and an idle
        // academy; a normal start leaves level 2 and a busy one.
        Assert.Equal((instantly ? 3 : 2, !instantly), (Blades.m_Level, Academy.IsWorking));
    }

    [Fact]
    public void Only_one_technology_can_be_researched_at_a_time()
    {
        Tap(1);
        Popup.m_StartResearch.Press();
        WaitUntil(() => Academy.IsWorking);
        Assert.False(Popup.Visible);
        Assert.Equal("researching", GetState(1));

        Tap(2);
        Game.App.Step();
        // While research is running, the first requirement of any other technology here is the
        // running one, with the time it still needs.
        var currentResearch = (UI_UpgradeRequirementItem)Popup.m_Content.Item(0)!;
        Assert.Equal("Sharp Blades", currentResearch.m_Name.Text);
        Assert.Equal(Duration.Full(Academy.CurrentJob!.SecondsLeft), currentResearch.m_Requirement.Text);
        Assert.False(Popup.m_StartResearch.Enabled);
    }

    [Fact]
    public void Research_pop_up_shows_where_to_get_missing_food()
    {
        SetAmount(CURRENCY_TYPE.CURRENCY_TYPE_FOOD, 0);
        Tap(2);
        Game.App.Step();
        // Rows are searched by their text, and Single fails if food is missing from the list or
        // appears twice.
        UI_UpgradeRequirementItem food = Popup.m_Content.Children.Cast<UI_UpgradeRequirementItem>()
            .Single(requirement => requirement.VisibleText().Contains("Food"));
        food.m_JumpTo.Press();
        Assert.Equal("Food", Panel<UI_AccessPanel>(ComDef.GetItemUITask).m_ItemName.Text);
    }

    [Fact]
    public void Finishing_the_current_research_costs_what_the_pop_up_shows()
    {
        UI_UIPanelTechResearchingPopup popup = OpenCurrentResearch();
        Assert.True(popup.Visible);
        Assert.Equal(Duration.Full(Academy.CurrentJob!.SecondsLeft), popup.m_Time.Text);

        // Price and balances are noted before the payment. The final text lists what was spent, so
        // a charge in any other currency would make it differ.
        string price = popup.m_Cost.Text;
        int[] balances = Balances;
        popup.m_FinishByCoin.Press();
        ConfirmPrice(price);
        WaitUntil(() => Blades.m_Level == 3);
        Assert.Equal($"Diamonds {price}, ", DescribeSpending(balances));
    }

    [Fact]
    public void Players_without_items_can_speed_up_research_with_diamonds()
    {
        UI_UIPanelTechResearchingPopup popup = OpenCurrentResearch();
        // Without items, the speed-up screen has to offer its diamond price, which the message
        // then repeats between color tags.
        PlayerContext.Instance.AllItems.Clear();
        popup.m_FinishByItem.Press();
        var items = Panel<UI_Canvas_ItemSpeedUp>(ComDef.SpeedUpUITask);
        Assert.Equal("Research", items.m_txtTitle.Text);

        items.m_btnInstantUse.Press();
        Game.App.Step(1);
        Assert.Contains($"]{items.m_txtCoinCost.Text}[", BootedGame.Message);
        BootedGame.MessageBox.m_Btn_ok.Press();
        Assert.True(IsOpen(ComDef.PopUpPanelWithSkipUITask));
    }

    [Fact]
    public void Each_technology_appears_in_the_right_tree()
    {
        CheckTree(EMResearchType.Military, "MilitaryItem");
        CheckTree(EMResearchType.Development, "DevelopItem");
        Assert.Null(Task.GetUIByFunc("MilitaryItem", "none"));

        static void CheckTree(EMResearchType type, string tree)
        {
            foreach (ResearchData technology in City.GetResearchDataListByType(type))
            {
                // A missing item, or one of another kind, becomes null here, so the comparison of
                // icons fails with a clear message instead of an exception.
                var item = Task.GetUIByFunc(tree, $"{technology.m_Node}") as UI_ResearchItem;
                Assert.Equal(technology.m_Icon, item?.m_Icon.Icon);
            }
        }
    }

    private static UI_ResearchItem GetItem(int position) => (UI_ResearchItem)Task.GetUIByFunc("MilitaryItem", $"{position}")!;

    private static string GetState(int position) => GetItem(position).m_state.SelectedPage;

    /// <summary>Taps a technology in the military tree.</summary>
    private static void Tap(int position) => GetItem(position).Press();

    private UI_UIPanelTechResearchingPopup OpenCurrentResearch()
    {
        // Starts the research through the model rather than the pop-up. Tapping the technology
        // afterwards opens the pop-up for running research, because the academy is already
        // working.
        Model.OnClickResearch(Blades);
        WaitUntil(() => Academy.IsWorking);
        Tap(1);
        Game.App.Step(1);
        return _screen.m_panelTechResearchingPopup;
    }
}
