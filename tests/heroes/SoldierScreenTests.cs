/*
 * Checks the soldier screens through their own controls: soldiers gain levels and stars by using
 * up other soldiers, with badges, previews and confirmations along the way. A typical test takes a
 * soldier from Owned.SortedSoldiers, opens a screen with OpenSoldier, OpenQuickLevelUp or a call
 * to developModel, taps its buttons and compares the soldiers left in Owned with the texts shown.
 * Replies arrive later, so a test waits for a change or for all replies before it checks the
 * outcome. Tests of overlapping requests hold the replies back with ServerSilence.
 */
using CardTips;
using Common;
using Develop;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>
/// xUnit runs the classes of one collection one after another, which these tests need because they
/// share static state such as PlayerGame.Player, PlayerContext and UIManager.Instance.
/// </summary>
[Collection("Game")]
public sealed class SoldierScreenTests : HeroScreens
{
    private static UI_SoldierInfoPanel SoldierPage => Panel<UI_SoldierInfoPanel>(ComDef.SoldierInfoUITask);
    private static UI_SoldierLevelUpPanel LevelUpScreen => Panel<UI_SoldierLevelUpPanel>(ComDef.SoldierLvUpUITask);
    private static UI_SoldierFastLvUpPanel QuickScreen => Panel<UI_SoldierFastLvUpPanel>(ComDef.SoldierFastLvUpUITask);
    private static UI_SoldierStarUpChoosePanel StarScreen => Panel<UI_SoldierStarUpChoosePanel>(ComDef.SoldierStarUpUITask);

    [Fact]
    public void New_star_uses_up_soldiers_of_the_same_kind()
    {
        Tap(HeroList.m_BtnSoldier);
        SoldierDevelopData soldier = Owned.SortedSoldiers.Find(one => one.SameSoldierEnough && one.m_FormationList.Count == 0)!;
        // The counts, gains and price are read before the upgrade, because the checks below
        // compare them with the result.
        int available = soldier.SameSoldierNum;
        int needed = soldier.StarUpSameSoldierNeeds;
        Tap(GetCard(soldier));
        Tap(SoldierPage.m_BtnRiseStar);
        UI_RiseStar tab = SoldierPage.m_RiseStarPanel;
        string gains = PlainText(tab.m_Brings);
        string price = tab.m_Price.Text;
        Tap(tab.m_BtnStarUp);
        // ToList takes a snapshot, so the loop does not depend on the list staying unchanged while
        // cards are tapped.
        foreach (Node card in StarScreen.m_ItemList.Children.ToList()) Tap(((UI_SoldierCardSmall)card).m_BtnBG);
        Assert.True(StarScreen.m_BtnStarUp.Enabled);
        Assert.Equal(price, StarScreen.m_Price.Text);
        BuyWithCoins(
            StarScreen.m_BtnStarUp, StarScreen.m_Price, () => UIManager.Instance.IsUIShow(ComDef.QualityStarSuccUITask));
        Assert.Equal(2, soldier.m_Stars);
        Assert.Equal(available - needed, soldier.SameSoldierNum);

        Game.App.Step(3);
        var summary = Panel<UI_SuccessPanel>(ComDef.QualityStarSuccUITask);
        var row = (UI_BuildingLvUpListItem)summary.m_ItemList.Item(0)!;
        // The gain promised on the tab must equal the difference in the summary: 10% before and
        // 12.5% after require "+2.5%".
        Assert.Contains($"+{ReadPercentage(row.m_After) - ReadPercentage(row.m_Before)}%", gains);
        Tap(summary.m_PopupBtn);
        Tap(SoldierPage.m_BtnBack);
        Assert.False(SoldierPage.VisibleInTree);
        Assert.True(HeroList.m_SoldierListPanel.VisibleInTree);
        Assert.Equal(2, GetCard(soldier).m_StarList.ItemCount);
        Assert.Equal(Owned.GetSoldierData().Count, ReadNumber(HeroList.m_SoldierListPanel.m_SoldierNum.m_Collected));

        // Decimal keeps the difference exact. With double, 10.3 - 10.1 is slightly more than 0.2
        // and its text would not match.
        static decimal ReadPercentage(Text text) => decimal.Parse(text.Text.TrimEnd('%'));
    }

    [Fact]
    public void Soldiers_in_teams_are_not_used_up_for_stars()
    {
        Tap(HeroList.m_BtnSoldier);
        // The fighter is in a team and has exactly one other soldier of its kind, so the fighter
        // is the only one of that kind the reserve could use up.
        SoldierDevelopData fighter = Owned.SortedSoldiers.Find(one => one is { m_FormationList.Count: > 0, SameSoldierNum: 1 })!;
        SoldierDevelopData reserve = fighter.SameSoldierList[0];
        // Only the soldier in the team has a badge, because it can use up the other one for a star.
        Assert.True(GetCard(fighter).m_Red.Visible);
        Assert.False(GetCard(reserve).m_Red.Visible);
        PlayerGame.Player.developModel.OnClickSoldierStarUp(reserve.m_Uid);
        Game.App.Step(0.8);
        // The fighter's card is offered, but tapping it must not count towards the star, so the
        // button stays disabled.
        Tap(((UI_SoldierCardSmall)StarScreen.m_ItemList.Item(0)!).m_BtnBG);
        Assert.False(StarScreen.m_BtnStarUp.Enabled);
    }

    [Fact]
    public void Soldiers_tab_has_a_badge_if_only_soldiers_can_be_improved()
    {
        Assert.True(HeroList.m_BtnHero_Badge.Visible);
        // Without any items, no hero can be improved.
        PlayerGame.Player.AllItems.Clear();
        // The items are cleared directly in the collection, so the test raises the refresh event
        // itself and lets the game take a step to update the badges.
        EventManager.Brocast(EventNameConstant.EventOnRefreshItemList);
        Game.App.Step();
        Assert.False(HeroList.m_BtnHero_Badge.Visible);
        Assert.True(HeroList.m_BtnSoldier_Badge.Visible);
        Assert.True(Owned.NeedShowHeroRedPoint());
    }

    [Fact]
    public void Star_tab_shows_where_to_get_more_soldiers_of_the_same_kind()
    {
        SoldierDevelopData soldier = Owned.SortedSoldiers[0];
        OpenSoldier(soldier);
        Tap(SoldierPage.m_BtnRiseStar);
        Tap(SoldierPage.m_RiseStarPanel.m_BtnGet);
        // CloseItemSources returns the ID of what the sources were shown for, here the soldier's
        // own kind.
        Assert.Equal(soldier.m_SoldierID, CloseItemSources());
    }

    [Fact]
    public void Soldier_stars_unlock_at_the_required_player_level()
    {
        OpenSoldier(Owned.SortedSoldiers[0]);
        Assert.True(SoldierPage.m_BtnRiseStar.Enabled);
        // One below the requirement is the highest level at which stars must still be locked. The
        // soldier is opened again so that the page takes the new level into account.
        PlayerContext.UserBase.Level = ConfigDataMgr.Instance.GetFunctionUnlockLevel(ProgressionRules.SoldierStarsFunction) - 1;
        OpenSoldier(Owned.SortedSoldiers[0]);
        Assert.False(SoldierPage.m_BtnRiseStar.Enabled);
    }

    [Fact]
    public void Using_up_a_soldier_with_more_stars_than_the_improved_one_requires_confirmation()
    {
        SoldierDevelopData soldier = Owned.SortedSoldiers[0];
        SoldierDevelopData better = Owned.GetSoldiersToConsume(soldier.m_Uid)[0];
        // The extra star puts this soldier above the improved one, which is what calls for the
        // confirmation.
        better.SoldierUpStar();
        PlayerGame.Player.developModel.AddSoldierExp(soldier.m_Uid, [better.m_Uid]);
        Game.App.Step(0.8);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.PopUpPanel));
    }

    [Fact]
    public void Open_confirmation_does_not_use_up_a_soldier_after_the_improved_one_has_gained_experience()
    {
        SoldierDevelopData soldier = Owned.SortedSoldiers[0];
        List<SoldierDevelopData> others = Owned.GetSoldiersToConsume(soldier.m_Uid);
        others[1].SoldierUpStar();
        using (new ServerSilence(Game.Online.Server))
        {
            // The first request is sent without a question. The second opens the message box,
            // because others[1] has gained a star.
            PlayerGame.Player.developModel.AddSoldierExp(soldier.m_Uid, [others[0].m_Uid]);
            PlayerGame.Player.developModel.AddSoldierExp(soldier.m_Uid, [others[1].m_Uid]);
        }
        WaitUntil(() => soldier.m_Exp > 0);
        Game.App.Step(1);
        // The soldier has gained experience since the question was asked, so accepting it now must
        // not use up others[1].
        Tap(BootedGame.MessageBox.m_Btn_ok);
        Game.Online.WaitForReplies();
        Assert.Contains(others[1], Owned.GetSoldiersToConsume(soldier.m_Uid));
    }

    [Fact]
    public void Using_up_a_soldier_that_has_been_leveled_up_requires_confirmation()
    {
        SoldierDevelopData soldier = Owned.SortedSoldiers[0];
        List<SoldierDevelopData> others = Owned.GetSoldiersToConsume(soldier.m_Uid);
        // Each candidate gains a level, so the confirmation is due whichever one the quick
        // level-up picks.
        foreach (SoldierDevelopData other in others) other.AddExp(other.m_LevelUpExp);
        // At one point short of level 20, a single soldier is enough, hence the count of one less
        // at the end. PutBeforeLevel adds to the experience the soldier already has, so it is
        // exact only for a soldier with none.
        PutBeforeLevel(soldier, 20);
        OpenQuickLevelUp(soldier);
        int coins = PlayerContext.UserBase.Coin;
        // Without coins, the button must lead to the sources of coins. The coins are put back
        // afterwards so that the second attempt can be paid for.
        SetCoins(0);
        Tap(QuickScreen.m_BtnUse);
        Assert.Equal((int)CURRENCY_TYPE.CURRENCY_TYPE_MONEY, CloseItemSources());
        SetCoins(coins);

        Tap(QuickScreen.m_BtnUse);
        Assert.Equal(others.Count, Owned.GetSoldiersToConsume(soldier.m_Uid).Count);
        Tap(BootedGame.MessageBox.m_Btn_ok);
        WaitUntil(() => soldier.m_Level >= 20);
        Assert.Equal(others.Count - 1, Owned.GetSoldiersToConsume(soldier.m_Uid).Count);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.SoldierFastLvUpUITask));
    }

    [Fact]
    public void Both_level_up_screens_close_if_the_server_refuses_quick_training()
    {
        SoldierDevelopData soldier = Owned.SortedSoldiers[0];
        OpenSoldier(soldier);
        Tap(SoldierPage.m_InformationPanel.m_BtnLevelUp);
        OpenQuickLevelUp(soldier);
        // The null-conditional assignment changes only replies that contain a soldier level-up;
        // others pass through as they are.
        Game.Online.Server.Faults.EditReply = reply => reply.setWarriorLevelUpReply?.result = RESULT.RESULT_FAIL;
        Tap(QuickScreen.m_BtnUse);
        Game.Online.WaitForReplies();
        Game.App.Step(0.8);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.SoldierFastLvUpUITask));
        Assert.True(SoldierPage.VisibleInTree);
    }

    [Fact]
    public void Quick_level_up_screen_always_starts_at_the_next_level()
    {
        SoldierDevelopData soldier = Owned.SortedSoldiers[0];
        foreach (SoldierDevelopData other in Owned.GetSoldiersToConsume(soldier.m_Uid)) other.AddExp(other.m_LevelUpExp);
        // One point short of level 20, the next level is 20. Adding one selects 21, and cancelling
        // must discard that choice, so the reopened screen starts at 20 again.
        PutBeforeLevel(soldier, 20);
        OpenQuickLevelUp(soldier);
        Tap(QuickScreen.m_BtnAdd);
        Assert.Equal("21", QuickScreen.m_CurrLevel.Text);
        Tap(QuickScreen.m_Cancel);
        OpenQuickLevelUp(soldier);
        Assert.Equal("20", QuickScreen.m_CurrLevel.Text);
        Tap(QuickScreen.m_BtnAdd);
        Tap(QuickScreen.m_BtnMinus);
        Assert.Equal("20", QuickScreen.m_CurrLevel.Text);
    }

    [Fact]
    public void Least_valuable_soldiers_are_offered_first_for_a_level_up()
    {
        SoldierDevelopData soldier = Owned.SortedSoldiers[0];
        Assert.Equal(Owned.GetSoldierData().Values.Max(other => other.m_Rating), soldier.m_Rating);
        SoldierDevelopData trained = Owned.GetSoldiersToConsume(soldier.m_Uid)[0];
        // One trained soldier makes the levels differ, so that the order by level is really
        // tested.
        trained.AddExp(trained.m_LevelUpExp);
        List<SoldierDevelopData> others = Owned.GetSoldiersToConsume(soldier.m_Uid);
        // OrderBy is stable, so soldiers with equal level and experience keep the game's order and
        // cannot fail the comparison.
        Assert.Equal(others.OrderBy(other => other.m_Level).ThenBy(other => other.FurnishExp), others);
    }

    [Fact]
    public void Soldier_gains_experience_from_the_selected_soldiers()
    {
        SoldierDevelopData soldier = Owned.SortedSoldiers[0];
        List<SoldierDevelopData> others = Owned.GetSoldiersToConsume(soldier.m_Uid);
        OpenSoldier(soldier);
        Tap(SoldierPage.m_InformationPanel.m_BtnLevelUp);
        ToggleSoldier(0);
        Assert.True(LevelUpScreen.m_BtnLevelUp.Enabled);
        // Soldier 1 is selected and then deselected. Only 0 and 2 are used up, which leaves
        // others[1] and everything from others[3] on.
        ToggleSoldier(1);
        ToggleSoldier(2);
        ToggleSoldier(1);
        Assert.True(LevelUpScreen.m_BtnLevelUp.Enabled);
        string levelPreview = LevelUpScreen.m_LevelInfo.Text;
        BuyWithCoins(LevelUpScreen.m_BtnLevelUp, LevelUpScreen.m_Price, () => soldier.m_Exp > 0);
        // Wait until the animation is finished.
        Game.App.Step(1);
        Assert.Equal([others[1], .. others[3..]], Owned.GetSoldiersToConsume(soldier.m_Uid));
        // The soldier starts at level 1, so reaching level 4, for example, must have been
        // previewed as "(+3)".
        Assert.Contains($"(+{soldier.m_Level - 1})", levelPreview);
        Assert.StartsWith($"Lv.  {soldier.m_Level}/", SoldierPage.m_InformationPanel.m_Level.Text);
        Tap(SoldierPage.m_InformationPanel.m_BtnLevelUp);
        Assert.Equal(SoldierPage.m_InformationPanel.m_Experience.Text, PlainText(LevelUpScreen.m_Experience));
    }

    [Fact]
    public void Selected_soldiers_are_cleared_when_the_level_up_screen_is_closed()
    {
        OpenSoldier(Owned.SortedSoldiers[0]);
        Tap(SoldierPage.m_InformationPanel.m_BtnLevelUp);
        ToggleSoldier(0);
        Assert.Contains(LevelUpScreen.m_ItemList.Children, card => ((UI_SoldierCardSmall)card).m_Mark.Visible);
        Tap(LevelUpScreen.m_Btn_Close);
        Tap(SoldierPage.m_InformationPanel.m_BtnLevelUp);
        Assert.DoesNotContain(LevelUpScreen.m_ItemList.Children, card => ((UI_SoldierCardSmall)card).m_Mark.Visible);
    }

    [Fact]
    public void Soldier_card_and_page_show_the_same_bonuses()
    {
        SoldierDevelopData soldier = Owned.SortedSoldiers[0];
        OpenSoldier(soldier);
        string[] before = GetBonusesOnCard();
        soldier.AddExp(soldier.m_LevelUpExp);
        // The experience was added directly to the data, so the screens have to be refreshed
        // before the page is compared with the card.
        RefreshScreens();
        string[] after = GetBonusesOnCard();
        Assert.Equal(before.Length, after.Length);
        Assert.NotEqual(before, after);

        // The page lists amounts and percentages separately.
        List amounts = SoldierPage.m_InformationPanel.m_BasicPropList;
        // Percentages are compared only by their number of rows, amounts also by their text.
        Assert.Equal(after.Length, amounts.ItemCount + SoldierPage.m_InformationPanel.m_AdvancePropList.ItemCount);
        Assert.All(amounts.Children, row => Assert.Contains(((UI_PropItem)row).m_Value.Text, after));

        string[] GetBonusesOnCard()
        {
            UI_CardTipsPanel.Open(soldier);
            Game.App.Step(0.8);
            List bonuses = Panel<UI_CardTipsPanel>(ComDef.CardTipsUITask).m_SoldierCard.m_AttributesList;
            UIManager.Instance.CloseUI(ComDef.CardTipsUITask);
            // The texts are copied into an array at once. A lazy query kept in "before" would be
            // evaluated after the next call has filled the panel again, and both results would be
            // the same.
            return [.. bonuses.Children.Select(row => ((UI_Attributes)row).m_Property1.Text)];
        }
    }

    [Fact]
    public void Soldier_page_cannot_be_used_until_the_gains_of_a_level_up_appear()
    {
        SoldierDevelopData soldier = Owned.SortedSoldiers[0];
        PutBeforeLevel(soldier, 2);
        OpenSoldier(soldier);
        OpenQuickLevelUp(soldier);
        using (new ServerSilence(Game.Online.Server))
        {
            Tap(QuickScreen.m_BtnUse);
            // The player tries to leave while the reply is still outstanding. The page must stay
            // open, or the gains would have nowhere to appear.
            Tap(QuickScreen.m_Btn_Close);
            Tap(SoldierPage.m_BtnBack);
            Assert.True(SoldierPage.VisibleInTree);
        }
        WaitUntil(() => SoldierPage.m_SuccAnim.Playing);
        // The first tap skips the animation.
        Tap(SoldierPage.m_BtnBack);
        Assert.True(SoldierPage.VisibleInTree);
        Tap(SoldierPage.m_BtnBack);
        Assert.False(SoldierPage.VisibleInTree);
    }

    [Fact]
    public void Gains_of_a_level_up_are_not_shown_on_the_next_soldier()
    {
        SoldierDevelopData soldier = Owned.SortedSoldiers[0];
        PutBeforeLevel(soldier, 2);
        OpenSoldier(soldier);
        OpenQuickLevelUp(soldier);
        Game.Tap(QuickScreen.m_BtnUse);
        // Once this text is filled, opening the next soldier shows whether it is cleared.
        WaitUntil(() => SoldierPage.m_FloatItem.m_Info.Text != "");

        Game.Tap(SoldierPage.m_BtnBack);
        OpenSoldier(Owned.SortedSoldiers[1]);
        Assert.Equal("", SoldierPage.m_FloatItem.m_Info.Text);
    }

    [Fact]
    public void Card_of_a_soldier_does_not_show_the_previous_hero()
    {
        // Heroes and soldiers share one card panel, so a hero is shown first to reveal whether its
        // part stays visible.
        UI_CardTipsPanel.Open(Owned.GetHeroData().Values.First(), ad: "", callBack: null);
        Game.App.Step(0.8);
        CloseScreen(ComDef.CardTipsUITask);
        UI_CardTipsPanel.Open(Owned.SortedSoldiers[0]);
        Game.App.Step(0.8);
        Assert.False(Panel<UI_CardTipsPanel>(ComDef.CardTipsUITask).m_HeroCard.Visible);
    }

    [Fact]
    public void Teams_button_in_the_hero_list_opens_the_team_screen()
    {
        Tap(HeroList.m_BtnFormation);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.FormationUITask));
    }

    /// <summary>
    /// The card is found by the soldier's position in SortedSoldiers, so the list on the screen
    /// must have the same order. A soldier that has been used up gets index -1 and has no card.
    /// </summary>
    private Develop.UI_SoldierIcon GetCard(SoldierDevelopData soldier) =>
        (Develop.UI_SoldierIcon)HeroList.GetSoldierCard(Owned.SortedSoldiers.IndexOf(soldier))!;

    /// <summary>
    /// Goes through the model instead of the list, so the soldier's card need not be on the screen.
    /// The step gives the page time to open.
    /// </summary>
    private void OpenSoldier(SoldierDevelopData soldier)
    {
        PlayerGame.Player.developModel.OpenHasSoldierInfo(soldier.m_Uid);
        Game.App.Step(0.8);
    }

    /// <summary>
    /// Works with or without the soldier page open beneath, since only the soldier's ID is passed.
    /// </summary>
    private void OpenQuickLevelUp(SoldierDevelopData soldier)
    {
        PlayerGame.Player.developModel.OnClickSoldierExpFastUse(soldier.m_Uid);
        Game.App.Step(0.8);
    }

    /// <summary>
    /// A second tap on the same card deselects it. The index matches GetSoldiersToConsume only
    /// while the screen lists the soldiers in that order.
    /// </summary>
    private void ToggleSoldier(int index) => Tap(((UI_SoldierCardSmall)LevelUpScreen.m_ItemList.Item(index)!).m_BtnBG);

    /// <summary>Gives a soldier enough experience to be one point short of a level.</summary>
    private static void PutBeforeLevel(SoldierDevelopData soldier, int level) =>
        soldier.AddExp(ConfigDataMgr.Instance.GetSoldierExpCurve(soldier.m_Rating).GetLevelStartExp(level) - 1);
}
