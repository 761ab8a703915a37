/*
 * Plays through the draug tab of a hero by tapping its buttons, then compares the texts and
 * buttons on the screens with the hero's data and the player's saved state. The constructor runs
 * before each test and leaves the draug tab of hero 2007 open. From there, the helpers at the end
 * add a draug to a slot, open the reroll screen for an empty or a filled slot, and request a new
 * draug. Server replies arrive later than the taps that cause them, so tests wait for a visible
 * result before they read it. ServerSilence holds replies back where a test needs taps to happen
 * before the answer.
 */
using System.Text.RegularExpressions;
using Common;
using Develop;
using Server;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests of leveling up and rerolling a hero's draugs.</summary>
[Collection("Game")]
public sealed class DraugScreenTests : HeroScreens
{
    private readonly HeroDevelopData _hero;

    public DraugScreenTests()
    {
        _hero = OpenHero(2007);
        Tap(HeroPage.m_BtnDraug);
    }

    private UI_DraugList DraugTab => HeroPage.m_DraugListPanel;
    private static UI_DraugLevelUpPanel LevelUpScreen => Panel<UI_DraugLevelUpPanel>(ComDef.DraugLvUpUITask);
    private static UI_DraugRinsePanel RerollScreen => Panel<UI_DraugRinsePanel>(ComDef.DraugRinseUITask);
    /// <summary>
    /// Read anew on each access, so a test can compare the balance before and after a reroll.
    /// </summary>
    private static int RerollPoints => PlayerGame.Player.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_RINSE_POINTS);

    [Fact]
    public void Draug_gains_the_previewed_levels()
    {
        HeroDraugData draug = _hero.m_HeroDraugList[0];
        // Two additions and one removal leave one piece of the first essence, then one piece of
        // the second is added. The draug must therefore gain the sum of both labels.
        Tap(DraugTab.m_BtnLevelUpAlone);
        Tap(LevelUpScreen.m_BtnAdd);
        Tap(LevelUpScreen.m_BtnAdd);
        Tap(LevelUpScreen.m_BtnMinus);
        Tap(GetEssence(1).m_BtnBG);
        Tap(LevelUpScreen.m_BtnAdd);
        int exp = ReadNumber(GetEssence(0).m_LabeText) + ReadNumber(GetEssence(1).m_LabeText);
        // The previews have to be read before the purchase, because buying closes the screen.
        string levelPreview = LevelUpScreen.m_LevelInfo.Text;
        // The numbers with a plus sign in the preview add up to the one total that the tab shows
        // afterwards.
        decimal bonusPreview = ReadBonuses(LevelUpScreen.m_PropInfo).Sum();

        BuyWithCoins(LevelUpScreen.m_BtnLevelUp, LevelUpScreen.m_Price, () => draug.m_TotalExp == exp);
        // The draug starts at level 1, so reaching level 5, for example, must have been announced
        // as (+4).
        Assert.Contains($"(+{draug.m_Level - 1})", levelPreview);
        Game.App.Step();
        Assert.False(LevelUpScreen.VisibleInTree);
        // Allow a small difference, because both texts contain rounded numbers.
        Assert.InRange(Assert.Single(ReadBonuses(DraugTab.m_PropValue)) - bonusPreview, -0.1m, 0.1m);

        // Takes only numbers that follow a plus sign: "+12.5%" yields 12.5, and a number without a
        // plus is ignored.
        static decimal[] ReadBonuses(Text text) =>
            [.. Regex.Matches(PlainText(text), @"\+([\d.]+)").Select(bonus => decimal.Parse(bonus.Groups[1].Value))];
    }

    [Fact]
    public void Selected_essences_are_cleared_when_the_level_up_screen_is_closed()
    {
        Tap(DraugTab.m_BtnLevelUpAlone);
        Tap(LevelUpScreen.m_BtnAdd);
        // Shows that the selection did enable the button, so finding it disabled later means that
        // the selection is gone.
        Assert.True(LevelUpScreen.m_BtnLevelUp.Enabled);
        Tap(LevelUpScreen.m_Btn_Close);
        Tap(DraugTab.m_BtnLevelUpAlone);
        Assert.False(LevelUpScreen.m_BtnLevelUp.Enabled);
    }

    [Fact]
    public void Player_sees_where_to_get_a_missing_essence()
    {
        int essence = ConfigDataMgr.Instance.GetItemListByType((int)EMPanelPropItemType.DraugExpItem)[0].ItemID;
        // The stock is emptied before the screen opens, so the first essence is shown as missing.
        SetItems(new IntInt(essence, 0));
        Tap(DraugTab.m_BtnLevelUpAlone);
        Tap(GetEssence(0).m_BtnBG);
        Tap(LevelUpScreen.m_BtnGet);
        Assert.Equal(essence, CloseItemSources());
    }

    [Fact]
    public void Draug_cannot_exceed_the_maximum_level_of_its_hero()
    {
        Tap(DraugTab.m_BtnLevelUpAlone);
        Tap(GetEssence(LevelUpScreen.m_ExpItemList.ItemCount - 1).m_BtnBG);
        MoveSlider(LevelUpScreen.m_ProgressSlider, 300);
        // The level is compared for equality, so a draug that overshoots the hero's limit would
        // not pass.
        BuyWithCoins(
            LevelUpScreen.m_BtnLevelUp, LevelUpScreen.m_Price, () => _hero.m_HeroDraugList[0].m_Level == _hero.m_TopLevel);
        Game.App.Step();
        Assert.False(DraugTab.m_BtnLevelUpAlone.Enabled);
        Assert.True(DraugTab.m_FullLvTips.VisibleInTree);
    }

    [Fact]
    public void Draug_that_comes_with_a_hero_cannot_be_rerolled()
    {
        PutDraugIntoSlot(1, stars: 1);
        // The hero's own draug in slot 0 is selected at first. Slot 1 then shows that the button
        // depends on the selected draug.
        Assert.False(DraugTab.m_BtnRinse.Visible);
        Tap(DraugTab.m_DraugList.ChildAt(1));
        Assert.True(DraugTab.m_BtnRinse.Visible);
    }

    [Fact]
    public void Rerolled_draug_can_be_leveled_up()
    {
        PutDraugIntoSlot(1, stars: 1);
        Tap(DraugTab.m_DraugList.ChildAt(1));
        // An added draug is leveled up with this button, whereas the other tests use
        // m_BtnLevelUpAlone for the hero's own draug.
        Tap(DraugTab.m_BtnLevelUp);
        Tap(LevelUpScreen.m_BtnAdd);
        Tap(LevelUpScreen.m_BtnLevelUp);
        WaitUntil(() => _hero.m_HeroDraugList[1].m_TotalExp > 0);
    }

    [Fact]
    public void Locked_draug_slot_shows_which_quality_unlocks_it()
    {
        Tap(DraugTab.m_DraugList.ChildAt(3));
        Tap(DraugTab.m_BtnUnlock);
        Assert.StartsWith(DevelopTexts.GetQualityName(_hero.m_HeroDraugList[3].m_UnlockValue), MainScreenGame.Tip);
    }

    [Fact]
    public void Draug_for_an_empty_slot_costs_the_price_shown()
    {
        OpenEmptySlot(1);
        // The balance has to be noted before the reroll. If it falls from 500 to 450, for example,
        // the price must end with "/50".
        int points = RerollPoints;
        string price = RerollScreen.m_Price.Text;
        Reroll();
        Assert.EndsWith($"/{points - RerollPoints}", price);
        // An empty slot has no old draug that could be kept instead.
        Assert.False(RerollScreen.m_BtnCancel.Visible);
        string name = RerollScreen.m_NewName.Text;
        string bonus = RerollScreen.m_NewProp.Text;

        Tap(RerollScreen.m_BtnReplace);
        // The reroll button returns once the new draug has been saved and has become the current
        // one.
        WaitUntil(() => RerollScreen.m_BtnRinse.Visible);
        Assert.Equal(EMDraugLockState.Unlocked, _hero.m_HeroDraugList[1].m_UnlockState);
        Assert.Equal(name, RerollScreen.m_CurrName.Text);
        Assert.Equal(bonus, RerollScreen.m_CurrProp.Text);
    }

    [Fact]
    public void Player_can_leave_the_reroll_screen_if_the_server_refuses_a_reroll()
    {
        OpenEmptySlot(1);
        // Spends the whole balance in the server's game, so the server can't accept the reroll
        // requested next.
        Game.Online.Server.Edit(game => game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_RINSE_POINTS, RerollPoints));
        Tap(RerollScreen.m_BtnUnlock);
        Tap(RerollScreen.m_Btn_Close);
        Assert.False(RerollScreen.VisibleInTree);
    }

    [Fact]
    public void Closing_the_reroll_screen_requires_confirmation_if_a_new_draug_would_be_lost()
    {
        OpenEmptySlot(1);
        Reroll();
        Tap(RerollScreen.m_Btn_Close);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.DraugRinseUITask));
        Tap(BootedGame.MessageBox.m_Btn_cancel);
        Assert.True(RerollScreen.IsDecisionPending);
    }

    [Fact]
    public void Rapid_taps_do_not_accidentally_reject_a_new_draug()
    {
        PutDraugIntoSlot(1, stars: 1);
        OpenFilledSlot(1);
        // The button for keeping the old draug appears where players tap to skip the animation.
        (float x, float y) = RerollScreen.m_BtnRinse.LocalToGlobal(60, 36);
        // The position is calculated once, so later taps hit whatever button has appeared there.
        // The first tap starts a reroll, and the others must neither answer the offer nor start a
        // second one.
        for (int i = 0; i < 12; i++) Game.App.Click(x, y).Step(0.25);
        Assert.True(RerollScreen.IsDecisionPending);
        Assert.Equal(1, Owned.DraugRinseTime);
    }

    [Fact]
    public void New_draug_can_still_be_accepted_after_reopening_the_reroll_screen()
    {
        OpenEmptySlot(1);
        Reroll();
        string name = RerollScreen.m_NewName.Text;
        // Unlike a tap on the close button, this leaves the screen without a question and keeps
        // the offer.
        CloseScreen(ComDef.DraugRinseUITask);
        OpenEmptySlot(1);
        Assert.True(RerollScreen.IsDecisionPending);
        Assert.Equal(name, RerollScreen.m_NewName.Text);
    }

    [Fact]
    public void Rerolling_a_different_slot_requires_confirmation_if_a_new_draug_would_be_lost()
    {
        OpenEmptySlot(1);
        Reroll();
        CloseScreen(ComDef.DraugRinseUITask);
        OpenEmptySlot(2);
        // The offer belongs to slot 1, so slot 2 must still look empty.
        Assert.Equal("empty", RerollScreen.m_slot.SelectedPage);
        Tap(RerollScreen.m_BtnUnlock);
        Tap(BootedGame.MessageBox.m_Btn_cancel);
        Assert.Equal(1, Owned.DraugRinseTime);
    }

    [Fact]
    public void Confirmed_reroll_does_not_discard_a_draug_that_has_just_arrived()
    {
        OpenEmptySlot(1);
        Reroll();
        CloseScreen(ComDef.DraugRinseUITask);
        OpenEmptySlot(2);
        using (new ServerSilence(Game.Online.Server))
        {
            // The first tap asks whether the draug for slot 1 may be lost, and OK sends the second
            // reroll. The next tap asks again while the reply is still held back.
            Tap(RerollScreen.m_BtnUnlock);
            Game.TapOk();
            Tap(RerollScreen.m_BtnUnlock);
        }
        WaitUntil(() => RerollScreen.IsDecisionPending);
        // This confirms a question that was asked before the second draug arrived. Waiting for
        // replies afterwards ensures that a wrongly sent third reroll would be counted.
        Game.TapOk();
        Game.Online.WaitForReplies();
        Assert.Equal(2, Owned.DraugRinseTime);
    }

    [Fact]
    public void Replacing_a_draug_with_a_worse_one_requires_confirmation()
    {
        OpenBetterDraug();
        Assert.True(RerollScreen.m_IsWorse.Visible);
        Assert.False(RerollScreen.m_IsBetter.Visible);
        Tap(RerollScreen.m_BtnReplace);
        Tap(BootedGame.MessageBox.m_Btn_cancel);
        Assert.True(RerollScreen.IsDecisionPending);
    }

    [Fact]
    public void Accepted_draug_cannot_be_rejected_before_the_server_has_replied()
    {
        PutDraugIntoSlot(1, stars: 1);
        OpenFilledSlot(1);
        // Reroll() can't be used here, because a filled slot has a different button from an empty
        // one.
        Tap(RerollScreen.m_BtnRinse);
        WaitUntil(() => RerollScreen.IsDecisionPending);
        Game.App.Step(1);
        string newDraug = RerollScreen.m_NewName.Text;
        using (new ServerSilence(Game.Online.Server))
        {
            Tap(RerollScreen.m_BtnReplace);
            // The acceptance is still unanswered at this point, so this tap must have no effect.
            Tap(RerollScreen.m_BtnCancel);
        }
        WaitUntil(() => RerollScreen.m_BtnRinse.Visible);
        Assert.Equal(newDraug, RerollScreen.m_CurrName.Text);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void New_draug_can_be_accepted_again_if_the_server_has_skipped_the_request(bool reopensScreen)
    {
        OpenEmptySlot(1);
        Reroll();
        string newDraug = RerollScreen.m_NewName.Text;
        // Without this reply the offer stays open, and the same draug has to be acceptable a
        // second time, either on the same screen or after reopening it.
        Game.Online.Server.OmitNextReply<SetHeroDraugRinseSaveReply>();
        Tap(RerollScreen.m_BtnReplace);
        Game.Online.WaitForReplies();
        if (reopensScreen)
        {
            CloseScreen(ComDef.DraugRinseUITask);
            OpenEmptySlot(1);
            Game.App.Step(1);
        }

        Tap(RerollScreen.m_BtnReplace);
        WaitUntil(() => RerollScreen.m_BtnRinse.Visible);
        Assert.Equal(newDraug, RerollScreen.m_CurrName.Text);
    }

    [Fact]
    public void New_draug_can_be_accepted_even_if_it_arrives_together_with_the_previous_one()
    {
        OpenEmptySlot(1);
        Reroll();
        using (new ServerSilence(Game.Online.Server))
        {
            Tap(RerollScreen.m_BtnReplace);
            CloseScreen(ComDef.DraugRinseUITask);
            // The client hasn't heard that the first draug was saved, so the slot still opens like
            // an empty one. Both replies arrive when the silence ends.
            OpenEmptySlot(1);
            Tap(RerollScreen.m_BtnUnlock);
        }
        WaitUntil(() => RerollScreen.IsDecisionPending);
        Game.App.Step(1);
        // Read only now, because the name has to be that of the second draug, not the one accepted
        // before.
        string newDraug = RerollScreen.m_NewName.Text;
        Tap(RerollScreen.m_BtnReplace);
        WaitUntil(() => RerollScreen.m_BtnRinse.Visible);
        Assert.Equal(newDraug, RerollScreen.m_CurrName.Text);
    }

    [Fact]
    public void Rejected_draug_is_not_offered_again()
    {
        OpenBetterDraug();
        Tap(RerollScreen.m_BtnCancel);
        // Closing without a question shows that no offer is pending. Slot 1 is still selected, so
        // the reroll button below opens it again.
        Tap(RerollScreen.m_Btn_Close);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.DraugRinseUITask));
        Tap(DraugTab.m_BtnRinse);
        Assert.False(RerollScreen.IsDecisionPending);
    }

    [Fact]
    public void Reopening_the_hero_page_does_not_reset_the_number_of_draug_rerolls()
    {
        OpenEmptySlot(1);
        Reroll();
        CloseScreen(ComDef.DraugRinseUITask);
        Tap(HeroPage.m_BtnBack);
        OpenHero(2007);
        Assert.Equal(1, Owned.DraugRinseTime);
    }

    private static UI_ItemCell GetEssence(int index) => (UI_ItemCell)LevelUpScreen.m_ExpItemList.Item(index)!;

    /// <summary>
    /// Adds the draug at level 1 without experience. Slot 0 already holds the hero's own draug, so
    /// tests use slot 1.
    /// </summary>
    private void PutDraugIntoSlot(int slot, int stars) => EditHero(_hero, hero => hero.draugList.Add(
        new Draug { draugId = 1, mDraugId = GetDraugWithStars(stars).DraugID, grid = slot, level = 1 }));

    /// <summary>
    /// Expects a slot that is unlocked but empty. For a locked slot, the same button only shows a
    /// tip about the required quality.
    /// </summary>
    private void OpenEmptySlot(int slot)
    {
        Tap(DraugTab.m_DraugList.ChildAt(slot));
        Tap(DraugTab.m_BtnUnlock);
    }

    private void OpenFilledSlot(int slot)
    {
        Tap(DraugTab.m_DraugList.ChildAt(slot));
        Tap(DraugTab.m_BtnRinse);
    }

    /// <summary>
    /// Works only while the screen shows an empty slot, because it taps the unlock button.
    /// </summary>
    private void Reroll()
    {
        Tap(RerollScreen.m_BtnUnlock);
        WaitUntil(() => RerollScreen.IsDecisionPending);
        // Wait, because the buttons ignore clicks at first.
        Game.App.Step(1);
    }

    /// <summary>Opens a slot that contains a better draug than the one being offered.</summary>
    private void OpenBetterDraug()
    {
        PutDraugIntoSlot(1, stars: 5);
        // Stores an offer as if it had been left open earlier, which fixes the quality of the new
        // draug without a reroll. It has to be stored before the screen opens.
        App.Current.Store.SetString(PlayerPrefsKey.NewDraug, $"{_hero.m_Uid};1;2;{GetDraugWithStars(1).DraugID}");
        OpenFilledSlot(1);
        // Wait, because the buttons ignore clicks at first.
        Game.App.Step(1);
    }
}
