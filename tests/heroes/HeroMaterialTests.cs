/*
 * Checks how heroes gain stars, how fragments are exchanged or turned into a new hero, and where
 * the game sends a player who lacks something. Most tests set exact amounts with SetItems or a
 * star level with EditHero, often right at a limit or one below it, and then tap through the star
 * tab, the exchange screen or the hero list. The reply of the server comes later, so they wait for
 * a change in the data before comparing stars, items and texts. Some hold back or alter that reply
 * to see that the hero page stays locked for as long as it should.
 */
using Common;
using Develop;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests of stars, fragments, and the lists that show where to get missing items.</summary>
[Collection("Game")]
public sealed class HeroMaterialTests : HeroScreens
{
    private static UI_FragmentExchangePanel ExchangeScreen => Panel<UI_FragmentExchangePanel>(ComDef.FragmentExchangeUITask);
    private static UI_AccessPanel SourceScreen => Panel<UI_AccessPanel>(ComDef.GetItemUITask);
    /// <summary>
    /// Counts anew on each use, so the same expression gives the amount before or after an
    /// exchange, depending on where it stands.
    /// </summary>
    private static int UniversalFragments => CountItem(ProgressionRules.UniversalFragment);

    private UI_RiseStar StarTab => HeroPage.m_RiseStarPanel;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Summary_of_a_new_star_shows_the_unlocked_skill(bool unlocksSkill)
    {
        HeroDevelopData hero = OpenHero(2007);
        HeroSkillData skill = hero.m_SkillList.Find(one => !one.m_UnlockState)!;
        // Puts the hero one or two stars below the unlocking star. For a skill that needs 4 stars,
        // the hero starts with 3 and unlocks it, or starts with 2 and gets a third star that
        // unlocks nothing.
        int stars = unlocksSkill ? skill.m_UnlockStar - 1 : skill.m_UnlockStar - 2;
        EditHero(hero, saved => saved.starLevel = stars);
        Tap(HeroPage.m_BtnRiseStar);
        Assert.Equal(unlocksSkill, StarTab.m_Brings.Text.Contains(skill.m_Name));

        // Tap the button twice. The second tap comes while the new star is still being celebrated, and must not add another one.
        Game.Tap(StarTab.m_BtnStarUp);
        WaitUntil(() => hero.m_Stars > stars);
        Game.App.Step(0.1);
        // Children count from zero, so the index equals the old number of stars: with 3 stars,
        // child 3 is the new fourth one. Its running animation proves that the second tap falls
        // into the celebration. A longer step above could miss it.
        Assert.True(((UI_WinStar)StarTab.m_StarList.ChildAt(stars)).m_WinStar.Playing);
        Game.Tap(StarTab.m_BtnStarUp);

        UI_SuccessPanel summary = WaitForSummary();
        Assert.Equal(stars + 1, hero.m_Stars);
        // Rows of other types and hidden rows don't count, so a skill row that is present but
        // invisible is treated as no unlocked skill.
        Assert.Equal(unlocksSkill, summary.m_ItemList.Children.Any(row => row is UI_SkillUnlockItem { Visible: true }));
        Tap(summary.m_PopupBtn);
        Assert.Equal(unlocksSkill, HeroPage.m_BtnSkill.m_New.Visible);
        Tap(HeroPage.m_BtnSkill);
        IEnumerable<UI_Skill> rows = HeroPage.m_SkillListPanel.m_SkillList.Children.Cast<UI_Skill>();
        // Compares the whole set of marked rows, so a mark on any other skill fails too.
        Assert.Equal(unlocksSkill ? [skill] : [], rows.Where(row => row.m_New.Visible).Select(row => row.Skill!));
    }

    [Fact]
    public void Star_tab_shows_as_many_stars_as_the_hero_has()
    {
        HeroDevelopData hero = OpenHero(2007);
        Tap(HeroPage.m_BtnRiseStar);
        IEnumerable<UI_WinStar> stars = StarTab.m_StarList.Children.Cast<UI_WinStar>();
        // A star counts only if its foreground is fully opaque. The number of children alone would
        // say nothing about the hero.
        Assert.Equal(hero.m_Stars, stars.Count(star => star.m_Foreground.Alpha == 1));
    }

    [Fact]
    public void Hero_star_costs_the_fragments_and_coins_shown()
    {
        HeroDevelopData hero = OpenHero(2007);
        int stars = hero.m_Stars;
        // Read before the star is added, as the need belongs to the star level that the hero has
        // now.
        int needed = hero.StarUpFragmentNeeds;
        // Give the player exactly as many fragments as the star costs.
        SetItems(new IntInt(hero.m_FragmentID, needed));
        Tap(HeroPage.m_BtnRiseStar);
        int coins = PlayerContext.UserBase.Coin;
        string price = PlainText(StarTab.m_Price);
        Assert.Equal($"{needed}/{needed}", PlainText(StarTab.m_Experience));
        Tap(StarTab.m_BtnStarUp);
        WaitUntil(() => hero.m_Stars > stars);
        // The cost is the difference in coins, compared as text, so the price on the button must
        // consist of plain digits once its markup is removed.
        Assert.Equal(price, $"{coins - PlayerContext.UserBase.Coin}");
        Assert.Equal(0, hero.FragmentNum);
    }

    [Fact]
    public void Hero_with_all_stars_needs_no_more_fragments()
    {
        HeroDevelopData hero = OpenHero(2007);
        EditHero(hero, saved => saved.starLevel = hero.m_TopStars);
        Tap(HeroPage.m_BtnRiseStar);
        Assert.False(StarTab.m_BtnStarUp.VisibleInTree);
        Assert.Equal("MAX", PlainText(StarTab.m_Experience));
        // The exchange screen still opens for a complete hero, but neither of its buttons may be
        // usable.
        Tap(StarTab.m_BtnExchange);
        Assert.False(ExchangeScreen.m_BtnExchange.Enabled);
        Assert.False(ExchangeScreen.m_BtnQuickStarUp.Enabled);
    }

    [Fact]
    public void Player_cannot_exchange_more_fragments_than_the_hero_can_use()
    {
        HeroDevelopData hero = OpenHero(2007);
        SetItems(new IntInt(ProgressionRules.UniversalFragment, 5000));
        PlayerGame.Player.developModel.OpenExchangeFragmentPanel(hero.m_Uid);
        Game.App.Step(0.8);
        // Asks for far more than is possible, so the screen itself has to limit the number.
        ExchangeScreen.SelectFragmentCount(int.MaxValue);
        string price = PlainText(ExchangeScreen.m_FromItem.m_Count);
        // One step down must change the price, which shows that the selection is at a real number
        // and not beyond the limit. The step up afterwards has to restore it, since the price read
        // before is compared at the end.
        Tap(ExchangeScreen.m_BtnMinus);
        Assert.NotEqual(price, PlainText(ExchangeScreen.m_FromItem.m_Count));
        Tap(ExchangeScreen.m_BtnAdd);

        Tap(ExchangeScreen.m_BtnExchange);
        Tap(BootedGame.MessageBox.m_Btn_ok);
        // TotalFragment adds up all stars to the given one. If the top star has 300 and the
        // current one 50, the hero can still use 250, and the exchange must leave it with just
        // that many.
        int allStars = ConfigDataMgr.Instance.GetRoleStarUpConfigByRoleIDStar(hero.m_RoleID, hero.m_TopStars)!.TotalFragment;
        WaitUntil(() => hero.FragmentNum == allStars - hero.m_StarUpConfig!.TotalFragment);
        // The text is the amount owned and the cost. The cost is taken from what is really gone:
        // with 4000 left, it must read "5000/1000".
        Assert.Equal($"5000/{5000 - UniversalFragments}", price);
        Assert.False(ExchangeScreen.VisibleInTree);
    }

    [Fact]
    public void Adding_a_star_exchanges_only_the_missing_fragments()
    {
        HeroDevelopData hero = OpenHero(2007);
        int stars = hero.m_Stars;
        // The hero gets 3 of its own fragments, so only the rest is exchanged. With a need of 20
        // and a rate of 2, that is (20 - 3) * 2 = 34.
        int price = (hero.StarUpFragmentNeeds - 3) * hero.m_FragmentExchangeRate;
        SetItems(new(hero.m_FragmentID, 3), new(ProgressionRules.UniversalFragment, price));
        OpenExchange();
        Assert.Equal(price, ReadNumber(ExchangeScreen.m_StarFragments));
        Assert.StartsWith($"{price}/", PlainText(ExchangeScreen.m_FromItem.m_Count));
        BuyWithCoins(ExchangeScreen.m_BtnQuickStarUp, ExchangeScreen.m_StarCoins, () => hero.m_Stars == stars + 1);
        // Both stocks were set to the exact need, so anything left over, or a star that fails to
        // come, points to a wrong amount.
        Assert.Equal((0, 0), (hero.FragmentNum, UniversalFragments));
    }

    [Fact]
    public void Adding_a_star_exchanges_no_fragments_if_the_hero_has_enough()
    {
        HeroDevelopData hero = OpenHero(2007);
        int stars = hero.m_Stars;
        SetItems(new(hero.m_FragmentID, hero.StarUpFragmentNeeds), new(ProgressionRules.UniversalFragment, 1000));
        OpenExchange();
        Tap(ExchangeScreen.m_BtnQuickStarUp);
        WaitUntil(() => hero.m_Stars == stars + 1);
        // The universal fragments must be untouched, since the hero's own were enough.
        Assert.Equal((0, 1000), (hero.FragmentNum, UniversalFragments));
    }

    [Fact]
    public void Hero_page_cannot_be_used_until_the_server_has_replied_to_a_new_star()
    {
        HeroDevelopData hero = OpenHero(2007);
        int stars = hero.m_Stars;
        Tap(HeroPage.m_BtnRiseStar);
        using (new ServerSilence(Game.Online.Server))
        {
            // Tries a second star, another hero and the way back while the reply is missing.
            // Escape follows as the other way to leave.
            foreach (Node button in (Node[])[StarTab.m_BtnStarUp, HeroPage.m_BtnRight, StarTab.m_BtnStarUp, HeroPage.m_BtnBack])
                Tap(button);
            Game.App.Press(Key.Escape).Step(1);
            // Compares a pair, so both the hero and the visible page must be unchanged.
            Assert.Equal((hero, true), (HeroPage.Hero, HeroPage.VisibleInTree));
        }
        Tap(WaitForSummary().m_PopupBtn);
        // Only one star for two taps, although the server could answer both by now.
        Assert.Equal(stars + 1, hero.m_Stars);
        Tap(HeroPage.m_BtnRight);
        Assert.NotEqual(hero, HeroPage.Hero);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Hero_page_can_be_used_again_if_the_server_does_not_confirm_a_new_star(bool isRefused)
    {
        HeroDevelopData hero = OpenHero(2007);
        Tap(HeroPage.m_BtnRiseStar);
        // Replaces only the reply to the new star, either by a failure or by nothing at all. Other
        // messages pass unchanged.
        Game.Online.Server.Faults.EditReply = message =>
        {
            if (message.setHeroStarUpReply != null)
                message.setHeroStarUpReply = isRefused ? new() { result = RESULT.RESULT_FAIL } : null;
        };
        Game.Online.Server.ExpectMissingReplies();
        Tap(StarTab.m_BtnStarUp);
        // Runs only if the reply is missing, as a refusal has to free the page at once. The page
        // is still locked before the first reconnection and again before the second. After the
        // second it must be free, which the lines below the loop check.
        for (int connection = 1; connection <= 2 && !isRefused; connection++)
        {
            Game.Online.WaitForReplies();
            Tap(HeroPage.m_BtnRight);
            Assert.Equal(hero, HeroPage.Hero);
            NetworkManager.Instance.ReTryConnect4User();
        }
        Game.Online.WaitForReplies();
        Tap(HeroPage.m_BtnRight);
        Assert.NotEqual(hero, HeroPage.Hero);
    }

    [Fact]
    public void Player_sees_where_to_get_missing_fragments()
    {
        HeroDevelopData hero = OpenHero(2007);
        int price = (hero.StarUpFragmentNeeds - 3) * hero.m_FragmentExchangeRate;
        // One universal fragment too few: for a price of 34 the player gets 33. So neither the
        // star nor the exchange can succeed, and both must lead to the list of sources.
        SetItems(new(hero.m_FragmentID, 3), new(ProgressionRules.UniversalFragment, price - 1));
        Tap(HeroPage.m_BtnRiseStar);
        Tap(StarTab.m_BtnStarUp);
        Assert.Equal(hero.m_FragmentID, CloseItemSources());
        Tap(StarTab.m_BtnGet);
        Assert.Equal(hero.m_FragmentID, CloseItemSources());
        Tap(StarTab.m_BtnExchange);
        Tap(ExchangeScreen.m_BtnQuickStarUp);
        // The exchange screen lacks universal fragments, not the hero's own, so the list must be
        // about a different item than before.
        Assert.Equal(ProgressionRules.UniversalFragment, CloseItemSources());
    }

    [Fact]
    public void Player_can_get_a_missing_hero_for_the_fragments_shown()
    {
        RoleListConfig missing = Owned.SortedNotOwnedHeroes[0].m_Config;
        SetItems(new IntInt(missing.FragmentID, 0));
        string[] progress = GetCard(missing).m_FragmentProgress.m_num.Text.Split('/');
        Assert.Equal("0", progress[0]);
        // The need is taken from the card and not from the configuration, so the test fails if the
        // card shows a number that isn't enough.
        int needed = int.Parse(progress[1]);
        SetItems(new IntInt(missing.FragmentID, needed - 1));
        // One fragment below the need, the button must still be hidden.
        Assert.False(GetCard(missing).m_BtnCompose.Visible);
        SetItems(new IntInt(missing.FragmentID, needed));
        Tap(GetCard(missing).m_BtnCompose);
        WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.LuckyObtainTipsUITask));
        Game.App.Step(1);
        Assert.Contains(
            ConfigDataMgr.Instance.GetItemNameByID(missing.RoleID)!,
            Panel<UIPrefab.UI_LuckyObtainTips>(ComDef.LuckyObtainTipsUITask).VisibleText());
        Assert.Equal(0, CountItem(missing.FragmentID));

        // The hero is marked as new until the player opens its page.
        Assert.True(Owned.GetHero4RoleId(missing.RoleID, out HeroDevelopData? hero));
        Assert.True(hero.m_IsNew);
        PlayerGame.Player.developModel.OpenHasHeroInfo(hero.m_Uid);
        Assert.False(hero.m_IsNew);
    }

    [Fact]
    public void Page_of_a_missing_hero_shows_its_power_and_the_fragments_needed()
    {
        RoleListConfig missing = Owned.SortedNotOwnedHeroes[0].m_Config;
        SetItems(new IntInt(missing.FragmentID, 0));
        // The list starts with heroes that the player has enough fragments for.
        Assert.NotEqual(missing, Owned.SortedNotOwnedHeroes[0].m_Config);
        Tap(GetCard(missing).m_BtnGetFragment);
        Assert.Equal(missing.FragmentID, CloseItemSources());

        Tap(GetCard(missing).m_HeroCard);
        Assert.False(HeroPage.m_InformationPanel.VisibleInTree);
        var sheet = Panel<UI_HeroDescPanel>(ComDef.HeroDescUITask);
        Assert.Equal(GetCard(missing).m_FragmentProgress.m_num.Text, PlainText(sheet.m_DescInfo.m_Experience));
        Tap(sheet.m_DescInfo.m_BtnGet);
        Assert.Equal(missing.FragmentID, CloseItemSources());
        // Remembers the power promised for the missing hero. It is compared with the real hero at
        // the end of the test.
        int power = ReadNumber(((UI_PropDescCell)sheet.m_DescInfo.m_DescList.ChildAt(0)).m_PowerValue);
        Tap(HeroPage.m_BtnRight);
        Assert.NotEqual(missing.RoleID, HeroPage.Hero!.m_RoleID);
        Tap(sheet.m_BtnBackNoHero);

        SetItems(new IntInt(missing.FragmentID, 300));
        // Looks the hero up by its configuration, because its place in the list changes with the
        // number of fragments.
        PlayerGame.Player.developModel.OnHeroCompose(Owned.SortedNotOwnedHeroes.Find(hero => hero.m_Config == missing)!);
        WaitUntil(() => Owned.HasHero(missing.RoleID));
        Owned.GetHero4RoleId(missing.RoleID, out HeroDevelopData? called);
        Assert.Equal(power, called!.m_Power);
    }

    [Fact]
    public void Hero_in_a_team_has_a_badge_if_it_can_be_improved()
    {
        HeroDevelopData hero = Owned.SortedHeroes.Find(one => one.m_FormationList.Count > 0)!;
        // Remove all soldiers that aren't in a team, so that no soldier can get a star.
        foreach (SoldierDevelopData soldier in Owned.GetOtherSoldierListWithoutInTeam(0)) Owned.RemoveSoldier(soldier.m_Uid);
        // Takes away every item, so that nothing can cause a badge except what is added below.
        SetItems([.. PlayerGame.Player.AllItems.Select(item => new IntInt(item.Config.ItemID, 0))]);
        CheckBadge(isVisible: false);
        SetItems(new IntInt(hero.m_FragmentID, hero.StarUpFragmentNeeds - 1));
        CheckBadge(isVisible: false);
        SetItems(new IntInt(hero.m_FragmentID, hero.StarUpFragmentNeeds));
        CheckBadge(isVisible: true);
        // Fragments are taken away again, so the single piece of equipment must be enough for a
        // badge on its own.
        SetItems(new IntInt(hero.m_FragmentID, 0), new IntInt(hero.m_EquipmentList[1].m_EquipmentID, 1));
        CheckBadge(isVisible: true);

        void CheckBadge(bool isVisible)
        {
            Assert.Equal(isVisible, ((UI_HeroIcon)HeroList.ScrollToHero(hero.m_RoleID)!).m_Red.Visible);
            // The main screen shows a badge as well if any hero or soldier has one.
            Assert.Equal(isVisible, Owned.NeedShowHeroRedPoint());
        }
    }

    [Fact]
    public void Player_sees_where_to_get_missing_currencies()
    {
        // With 1 of each currency, both purchases below must fail for lack of money.
        foreach (CurrencyBase currency in PlayerContext.Instance.AllCurrency) currency.Num = 1;
        HeroDevelopData hero = OpenHero(2007);
        int stars = hero.m_Stars;
        Tap(HeroPage.m_BtnRiseStar);
        Tap(StarTab.m_BtnStarUp);
        Assert.Equal(["Campaign", "Daily Trials", "Shop"], GetSourceNames());
        Tap(SourceScreen.m_buttonClose);

        Tap(HeroPage.m_BtnDraug);
        Tap(HeroPage.m_DraugListPanel.m_DraugList.ChildAt(1));
        Tap(HeroPage.m_DraugListPanel.m_BtnUnlock);
        Tap(Panel<UI_DraugRinsePanel>(ComDef.DraugRinseUITask).m_BtnUnlock);
        Assert.Equal(["Daily Trials"], GetSourceNames());
        // Neither failed purchase may have changed the hero or its draug.
        Assert.Equal(stars, hero.m_Stars);
        Assert.Equal(EMDraugLockState.NeedUnlock, hero.m_HeroDraugList[1].m_UnlockState);

        // Following the link hides the hero's page and closes the screens above it.
        Tap(((UI_AccessCell)SourceScreen.m_GetItemList.Item(0)!).m_Goto);
        Assert.False(HeroPage.VisibleInTree);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.DraugRinseUITask));
    }

    [Theory]
    [InlineData(2003, "Hero Camp", "Lucky Draw", "Shop")] // sold for arena coins
    [InlineData(2004, "Hero Camp", "Lucky Draw")]
    public void Player_sees_all_places_to_get_fragments_of_a_hero(int hero, params string[] places)
    {
        int fragment = ConfigDataMgr.Instance.GetRoleListConfig4ID(hero)!.FragmentID;
        PlayerGame.Player.developModel.OpenGetItem(fragment, need: 1);
        // The campaign's nodes come last.
        string[] names = [.. GetSourceNames()];
        // The first entries must match in number and order. The slice throws if the list is
        // shorter than expected.
        Assert.Equal(places, names[..places.Length]);
        Assert.True(names.Length > places.Length);
        // For hero 2004 the shop isn't among the expected places, so together with the check above
        // this proves that it isn't listed at all.
        Assert.DoesNotContain("Shop", names[places.Length..]);
    }

    [Fact]
    public void List_of_item_sources_reappears_when_the_player_returns_from_a_source()
    {
        UIManager screens = UIManager.Instance;
        PlayerGame.Player.developModel.OpenGetItem(Owned.SortedHeroes[0].m_FragmentID, 5);
        // Keeps the panel itself, so that its visibility can be checked while another screen
        // covers it.
        UI_AccessPanel sources = SourceScreen;
        Tap(sources.m_GetItemList.Children.Cast<UI_AccessCell>().First(source => source.m_Name.Text == "Lucky Draw").m_Goto);
        Assert.True(screens.IsUIShow(ComDef.LuckyUITask));
        Assert.False(sources.VisibleInTree);
        screens.CloseUI(ComDef.LuckyUITask);
        Game.App.Step(1);
        Assert.True(sources.VisibleInTree);

        PlayerGame.Player.developModel.OpenHasSoldierInfo(Owned.SortedSoldiers[0].m_Uid);
        Game.App.Step(1);
        Assert.False(sources.VisibleInTree);
        // The list is only hidden at this point. Closing everything must remove it too, instead of
        // bringing it back.
        screens.CloseAllAboveMainScreen();
        Assert.False(screens.IsUIShow(ComDef.GetItemUITask));
    }

    /// <summary>
    /// The names are read only when the sequence is enumerated, so it has to be used while the
    /// screen still shows the list.
    /// </summary>
    private static IEnumerable<string> GetSourceNames() =>
        SourceScreen.m_GetItemList.Children.Select(source => ((UI_AccessCell)source).m_Name.Text);

    /// <summary>
    /// Scrolls to the card on each call instead of keeping it, because a change in fragments can
    /// move the hero within the list.
    /// </summary>
    private UI_HeroCard GetCard(RoleListConfig missingHero) => (UI_HeroCard)HeroList.ScrollToHero(missingHero.RoleID)!;

    private void OpenExchange()
    {
        Tap(HeroPage.m_BtnRiseStar);
        Tap(StarTab.m_BtnExchange);
    }

    private UI_SuccessPanel WaitForSummary()
    {
        WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.QualityStarSuccUITask));
        // Goes on for a while after the screen has opened, so callers read its rows and tap its
        // button in a later state than the first frame.
        Game.App.Step(3);
        return Panel<UI_SuccessPanel>(ComDef.QualityStarSuccUITask);
    }
}
