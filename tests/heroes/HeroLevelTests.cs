/*
 * Plays the leveling of heroes, draugs and skills through the real screens and compares what a
 * screen promised with what hero data, items, coins and skill points become. Prices and previews
 * are read before the tap that spends something, because the hero objects and screens are live and
 * change with the server's reply. After such a tap the tests wait for a change in the data or on a
 * screen before they compare. SelectBooks, LevelUpTwice, OpenSkill and CheckQuickLevelUp hold the
 * shared routes and expect the hero page to be open. Player and configuration data sit in shared
 * objects, and the common xUnit collection keeps the test classes from running in parallel on
 * them.
 */
using Common;
using Develop;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests of leveling up heroes and their skills.</summary>
[Collection("Game")]
public sealed class HeroLevelTests : HeroScreens
{
    private static UI_HeroLevelUpPanel LevelUpScreen => Panel<UI_HeroLevelUpPanel>(ComDef.HeroLvUpUITask);
    private static UI_FastLvUpPanel QuickScreen => Panel<UI_FastLvUpPanel>(ComDef.FastLvUpUITask);

    [Fact]
    public void Double_tap_levels_up_a_hero_only_once()
    {
        HeroDevelopData hero = OpenHero(2008);
        int gain = SelectBooks(3);
        RefreshScreens();
        // These values must be saved before LevelUpTwice, since hero is the live object that is
        // compared with them afterwards.
        int exp = hero.m_Exp;
        int level = hero.m_Level;
        int coins = PlayerContext.UserBase.Coin;
        long attack = GetMainAttributes(hero)[0];
        // The price is asked for a range of experience, not just an amount, on the curve that
        // belongs to the hero's rating and quality.
        int price = ConfigDataMgr.Instance.GetHeroExpCurve(hero.m_Rating, hero.m_Quality).GetExpPrice(exp, exp + gain);
        // The brackets come from the markup around the number. They make it match as a whole, so
        // that 50 isn't found in 1500.
        Assert.Contains($"]{price}[", LevelUpScreen.m_Price.Text);
        string levelPreview = LevelUpScreen.m_LevelInfo.Text;
        string gainPreview = LevelUpScreen.m_Brings.Text;

        LevelUpTwice();
        Assert.Equal(exp + gain, hero.m_Exp);
        Assert.Equal(coins - price, PlayerContext.UserBase.Coin);
        // The preview dates from before the tap and is held against the real gain. A hero that
        // went from level 1 to 4 needs "(+3)" in it.
        Assert.Contains($"(+{hero.m_Level - level})", levelPreview);
        Assert.Contains($"+{GetMainAttributes(hero)[0] - attack} ", gainPreview);
        Assert.StartsWith($"Lv.  {hero.m_Level}/", HeroPage.m_InformationPanel.m_Level.Text);

        // The screen is reopened with nothing selected, so its experience text must be the plain
        // value of the hero page, without a preview.
        Tap(HeroPage.m_InformationPanel.m_BtnUpgrade);
        Assert.Equal(HeroPage.m_InformationPanel.m_Experience.Text, PlainText(LevelUpScreen.m_Experience));
    }

    [Fact]
    public void Books_are_used_only_once_if_the_player_selects_more_before_the_server_replies()
    {
        HeroDevelopData hero = OpenHero(2008);
        int gain = SelectBooks(3);
        // Replies are held back until the block ends, so the fourth book is added and the button
        // tapped again while the hero still has its old experience. WaitForReplies has to come
        // after the block for the same reason.
        using (new ServerSilence(Game.Online.Server))
        {
            Tap(LevelUpScreen.m_BtnLevelUp);
            Tap(LevelUpScreen.m_BtnAdd);
            Tap(LevelUpScreen.m_BtnLevelUp);
        }
        Game.Online.WaitForReplies();
        // Compares the total experience with the worth of three books, so it relies on this hero
        // starting without any.
        Assert.Equal(gain, hero.m_Exp);
    }

    [Fact]
    public void Gains_of_a_level_up_are_not_shown_on_the_next_hero()
    {
        OpenHero(2008);
        SelectBooks(3);
        Game.Tap(LevelUpScreen.m_BtnLevelUp);
        // Waits until the gains are really on the screen. Otherwise the check for an empty text
        // below could pass without testing anything.
        WaitUntil(() => HeroPage.m_FloatItem.m_Info.Text != "");
        Assert.NotEqual(0, HeroPage.Stage.m_Effects.ChildCount);

        Game.Tap(HeroPage.m_BtnRight);
        Game.App.Step(0.6);
        Assert.Equal(("", 0), (HeroPage.m_FloatItem.m_Info.Text, HeroPage.Stage.m_Effects.ChildCount));
    }

    [Fact]
    public void Gains_of_a_skill_are_not_shown_on_the_next_hero()
    {
        OpenHero(2007);
        // The row is kept across the change of hero, so the last check reads the same object that
        // showed the gain.
        UI_Skill row = OpenSkill(1);
        Game.Tap(row.m_BtnLevelUp);
        WaitUntil(() => row.m_FloatItem.m_Info.Text != "");
        Game.Tap(HeroPage.m_BtnRight);
        Assert.Equal("", row.m_FloatItem.m_Info.Text);
    }

    [Fact]
    public void Power_counts_up_to_its_new_value_after_a_level_up()
    {
        HeroDevelopData hero = OpenHero(2008);
        SelectBooks(3);
        int before = GetShownPower();
        LevelUpTwice();
        // The counter must still be running here. If power rises from 1000 to 1200, 1000 to 1199
        // are accepted, so any longer wait in LevelUpTwice could break this test.
        Assert.InRange(GetShownPower(), before, hero.m_Power - 1);
        Game.App.Step(1);
        Assert.Equal(hero.m_Power, GetShownPower());

        int GetShownPower() => int.Parse(HeroPage.m_InformationPanel.m_PowerValue.Text);
    }

    [Fact]
    public void Selected_books_are_cleared_when_the_level_up_screen_is_closed()
    {
        OpenHero(2008);
        SelectBooks(1);
        // The enabled button is the sign that books are selected. Seeing it first gives the
        // disabled button after reopening its meaning.
        Assert.True(LevelUpScreen.m_BtnLevelUp.Enabled);
        Tap(LevelUpScreen.m_Btn_Close);
        Tap(HeroPage.m_InformationPanel.m_BtnUpgrade);
        Assert.False(LevelUpScreen.m_BtnLevelUp.Enabled);
    }

    [Fact]
    public void Player_cannot_select_more_books_than_the_maximum_level_requires()
    {
        HeroDevelopData hero = OpenHero(2008);
        int exp = SelectBooks(1);
        MoveSlider(LevelUpScreen.m_ProgressSlider, 300);
        // Rounds up, because the last book may be needed only in part. With 1000 experience to the
        // top and 300 per book, (1000 + 299) / 300 gives 4, while 3 books would reach just 900. No
        // experience is deducted, so the hero has to start at zero.
        Assert.Equal((hero.m_TopLevelExp + exp - 1) / exp, ReadNumber(LevelUpScreen.m_CurrNum));
    }

    [Fact]
    public void Quick_level_up_reaches_the_selected_level()
    {
        HeroDevelopData hero = OpenHero(2007);
        Tap(HeroPage.m_InformationPanel.m_BtnUpgrade);
        CheckQuickLevelUp(LevelUpScreen.m_BtnFastUse, () => (hero.m_Level, hero.m_Exp));
    }

    [Fact]
    public void Quick_level_up_of_a_draug_continues_from_its_current_experience()
    {
        HeroDraugData draug = OpenHero(2007).m_HeroDraugList[0];
        Tap(HeroPage.m_BtnDraug);
        // The second pass starts with the level and experience that the first one left, which is
        // the case this test is about.
        for (int i = 0; i < 2; i++)
        {
            Tap(HeroPage.m_DraugListPanel.m_BtnLevelUpAlone);
            Button quickButton = Panel<UI_DraugLevelUpPanel>(ComDef.DraugLvUpUITask).m_BtnFastUse;
            CheckQuickLevelUp(quickButton, () => (draug.m_Level, draug.m_TotalExp));
        }
    }

    [Fact]
    public void Quick_level_up_uses_exactly_the_items_shown()
    {
        HeroDevelopData hero = OpenHero(2007);
        // Give the player too few books for a level, so that a different item is needed as well.
        const int otherItem = ProgressionRules.InheritanceCard;
        // Client and server have their own configuration, so the same value is set in both.
        // Otherwise the client would show items for one value while the server counts with
        // another.
        ConfigDataMgr.Instance.GetItemListConfig(otherItem)!.HeroExp = 1000;
        Game.Online.Server.Edit(game => game.Config.GetItemListConfig(otherItem)!.HeroExp = 1000);
        // One book each of the first two kinds, and none of the others.
        SetItems([.. Books.Select((book, index) => new IntInt(book.ItemID, index < 2 ? 1 : 0))]);
        Tap(HeroPage.m_InformationPanel.m_BtnUpgrade);
        Tap(LevelUpScreen.m_BtnFastUse);

        IEnumerable<Node> cells = QuickScreen.m_ExpItemList.Children.Concat(QuickScreen.m_FragmentItemList.Children);
        // ToDictionary throws on a repeated key, so an item shown in two cells fails the test
        // here.
        Dictionary<int, int> shownCounts =
            cells.Cast<UI_ItemCell>().ToDictionary(cell => cell._configId, cell => ReadNumber(cell.m_Count));
        Assert.Equal([Books[0].ItemID, Books[1].ItemID, otherItem], shownCounts.Keys);

        Dictionary<int, int> before = CountItems();
        int exp = hero.m_Exp;
        Tap(QuickScreen.m_BtnUse);
        WaitUntil(() => hero.m_Exp > exp);
        Dictionary<int, int> after = CountItems();
        foreach ((int item, int count) in before)
        {
            // An item that is used up may be missing afterwards and then counts as 0: one before
            // and none after means 1 used. Items that weren't shown are expected to have a use of
            // 0, so nothing else may disappear.
            int usedCount = count - after.GetValueOrDefault(item);
            Assert.Equal(shownCounts.GetValueOrDefault(item), usedCount);
        }

        static Dictionary<int, int> CountItems() =>
            PlayerGame.Player.AllItems.ToDictionary(item => item.Config.ItemID, item => item.Count);
    }

    [Fact]
    public void Quick_level_up_uses_a_book_even_if_it_is_not_enough_for_a_level()
    {
        HeroDevelopData hero = OpenHero(2007);
        SetItems([.. Books.Select((book, index) => new IntInt(book.ItemID, index == 0 ? 1 : 0))]);
        Tap(HeroPage.m_InformationPanel.m_BtnUpgrade);
        Tap(LevelUpScreen.m_BtnFastUse);
        // The next level is selected although the single book doesn't reach it. The check below
        // therefore looks at the experience, not at the level.
        Assert.Equal($"{hero.m_Level + 1}", QuickScreen.m_CurrNum.Text);
        int before = hero.m_Exp;
        Tap(QuickScreen.m_BtnUse);
        WaitUntil(() => hero.m_Exp > before);
        Assert.Equal(Books[0].HeroExp, hero.m_Exp - before);
    }

    [Fact]
    public void Skill_level_up_costs_a_skill_point_and_the_price_shown()
    {
        HeroDevelopData hero = OpenHero(2007);
        UI_Skill row = OpenSkill(1);
        Assert.Contains("+", row.m_Brings.Text);
        // The real number has to be read before it is overwritten. With 10 points, the text must
        // later start with "9 (", which the client can't work out from its false 1.
        int points = Owned.m_SkillPoint;
        // Let the client believe that only one skill point is left. The server's reply has to correct this.
        Owned.m_SkillPoint = 1;
        BuyWithCoins(row.m_BtnLevelUp, row.m_Price, () => hero.m_SkillList[1].m_Level == 2);
        Assert.StartsWith($"{points - 1} (", HeroPage.m_SkillListPanel.m_SkillPoint.Text);
        Assert.Equal("2", row.m_SkillCell.m_SkillCellIcon.m_Level.Text);

        Tap(row.m_BtnBG);
        var details = Panel<UI_SkillPopUpPanel>(ComDef.SkillInfoUITask);
        Assert.Equal($"2/{hero.m_TopLevel}", details.m_Level.Text);
        Assert.Contains("+", details.m_Desc.Text);
    }

    [Fact]
    public void Skill_tab_counts_down_to_the_next_skill_point()
    {
        HeroDevelopData hero = OpenHero(2007);
        Tap(OpenSkill(1).m_BtnLevelUp);
        WaitUntil(() => hero.m_SkillList[1].m_Level == 2);
        Game.App.Step();
        string before = HeroPage.m_SkillListPanel.m_SkillPoint.Text;
        Assert.Contains("(", before);
        Game.App.Step(2);
        // Compares whole texts, so the test doesn't depend on how the remaining time is written.
        Assert.NotEqual(before, HeroPage.m_SkillListPanel.m_SkillPoint.Text);
    }

    [Fact]
    public void Locked_skill_shows_how_many_stars_unlock_it()
    {
        OpenHero(2007);
        UI_Skill row = OpenSkill(2);
        Assert.False(row.m_LevelUpGroup.Visible);
        Assert.True(row.m_UnlockTips.Visible);
        Assert.Equal(row.Skill!.m_UnlockStar, ReadNumber(row.m_UnlockTips));
    }

    [Fact]
    public void Missing_skill_points_can_be_bought_at_the_price_shown()
    {
        HeroDevelopData hero = OpenHero(2007);
        UI_Skill row = OpenSkill(1);
        Owned.m_SkillPoint = 0;
        Tap(row.m_BtnLevelUp);
        // Diamonds and question are read before the purchase is confirmed, because the real cost
        // is known only from the difference afterwards.
        int diamonds = PlayerContext.UserBase.Diamond;
        string question = BootedGame.MessageBox.m_msg.Text;
        Tap(BootedGame.MessageBox.m_Btn_ok);
        WaitUntil(() => Owned.m_SkillPoint > 0);
        Assert.Contains($"{diamonds - PlayerContext.UserBase.Diamond} ", question);
        // Buying points must not level up the skill as well.
        Assert.Equal(1, hero.m_SkillList[1].m_Level);
    }

    [Fact]
    public void Skill_points_are_not_bought_twice_if_the_reply_is_late()
    {
        HeroDevelopData hero = OpenHero(2007);
        Owned.m_SkillPoint = 0;
        var answers = new TaskCompletionSource();
        // The server waits for this task before it sends, so the reply to the purchase is held
        // until SetResult is called.
        Game.Online.Server.Faults.BeforeSending = () => answers.Task;
        // The player confirms the purchase, but nothing happens yet, so they try again.
        LevelUpSkill();
        Tap(BootedGame.MessageBox.m_Btn_ok);
        LevelUpSkill();
        Game.Online.Server.Faults.BeforeSending = null;
        answers.SetResult();
        WaitUntil(() => Owned.m_SkillPoint > 0);
        int points = Owned.m_SkillPoint;
        // If the second attempt had left another offer open, this tap would accept it and change
        // the points or the number of purchases.
        Tap(BootedGame.MessageBox.m_Btn_ok);
        Assert.Equal(points, Owned.m_SkillPoint);
        Assert.Equal(1, Owned.m_SkillPointBuyTime);

        void LevelUpSkill()
        {
            // Calls the model directly, so the skill tab needn't be open.
            PlayerGame.Player.developModel.HeroSkillLevelUp(hero.m_Uid, hero.m_SkillList[0].m_SkillID);
            Game.App.Step(0.8);
        }
    }

    [Fact]
    public void Holding_the_level_up_button_improves_a_skill_repeatedly()
    {
        HeroDevelopData hero = OpenHero(2007);
        UI_Skill row = OpenSkill(1);
        (float x, float y) = row.m_BtnLevelUp.LocalToGlobal(20, 20);
        // A drag that ends where it starts keeps the button pressed for 150 frames.
        Game.App.Drag(x, y, x, y, frames: 150);
        // The skill starts at level 1, so 3 proves more than one improvement from a single press.
        // The upper limit keeps the repetition from running too fast.
        Assert.InRange(hero.m_SkillList[1].m_Level, 3, 9);
    }

    private static List<ItemListConfig> Books =>
        ConfigDataMgr.Instance.GetItemListByType((int)EMPanelPropItemType.HeroExpItem);

    /// <summary>Opens the level-up screen and selects books of the first kind. Returns how much experience they give.</summary>
    private int SelectBooks(int count)
    {
        Tap(HeroPage.m_InformationPanel.m_BtnUpgrade);
        for (int i = 0; i < count; i++) Tap(LevelUpScreen.m_BtnAdd);
        // Takes the worth of a book from the label of the first cell: 3 books labeled 100 give
        // 300. This holds as long as each tap on the button adds one book of that kind.
        return count * ReadNumber(((UI_ItemCell)LevelUpScreen.m_ExpItemList.Item(0)!).m_LabeText);
    }

    /// <summary>Taps the button twice, as impatient players do.</summary>
    private void LevelUpTwice()
    {
        Game.Tap(LevelUpScreen.m_BtnLevelUp);
        Game.Tap(LevelUpScreen.m_BtnLevelUp);
        // The closing of the screen marks the end of the level-up, so callers can compare the
        // hero's data right away.
        WaitUntil(() => !UIManager.Instance.IsUIShow(ComDef.HeroLvUpUITask));
    }

    private UI_Skill OpenSkill(int index)
    {
        Tap(HeroPage.m_BtnSkill);
        return (UI_Skill)HeroPage.m_SkillListPanel.m_SkillList.Item(index)!;
    }

    /// <summary>Gains two levels with the quick level-up, and checks that they cost the items and coins shown.</summary>
    private void CheckQuickLevelUp(Button quickButton, Func<(int Level, int Exp)> getState)
    {
        (int level, int exp) = getState();
        // The state comes as a function because it is read before and after the purchase, and
        // because heroes and draugs keep their experience in different fields.
        Tap(quickButton);
        // Check that the selected level is forgotten when the player leaves the screen.
        Tap(QuickScreen.m_BtnAdd);
        Tap(QuickScreen.m_BtnAdd);
        Tap(QuickScreen.m_Cancel);
        Tap(quickButton);

        Tap(QuickScreen.m_BtnAdd);
        Tap(QuickScreen.m_BtnAdd);
        Tap(QuickScreen.m_BtnMinus);
        // The screen starts one level above the current one. From level 5 it goes 6, 7, 8 and back
        // to 7. Had it remembered the 8 of the first visit, it would show 9 here.
        Assert.Equal($"{level + 2}", QuickScreen.m_CurrNum.Text);
        int owned = PlayerGame.Player.AllItems.Sum(item => item.Count);
        // Counts only the items in this list, so the player must own enough of them that the
        // level-up needs nothing from m_FragmentItemList.
        int used = QuickScreen.m_ExpItemList.Children.Sum(cell => ReadNumber(((UI_ItemCell)cell).m_Count));
        BuyWithCoins(QuickScreen.m_BtnUse, QuickScreen.m_Price, () => getState().Exp > exp);
        Assert.Equal(level + 2, getState().Level);
        Assert.Equal(owned - used, PlayerGame.Player.AllItems.Sum(item => item.Count));
        Assert.Contains($"{getState().Exp - exp}", QuickScreen.m_ExpInfo.Text);
    }
}
