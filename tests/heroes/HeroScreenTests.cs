/*
 * Compares the hero page with the hero list, the details sheet, the bond screen and the hero data
 * behind them. Tests open a hero by a tap or through developModel, move between heroes with the
 * left and right buttons, and check that the order wraps around at the ends. Conditions such as
 * player level or quality are set directly, at the limit and just beyond it, to see when a button
 * becomes usable. The local functions and the private methods at the end change one condition or
 * read one result, so that each check differs from the previous one in a single point.
 */
using Common;
using Develop;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests of the pages that show a hero and its details.</summary>
[Collection("Game")]
public sealed class HeroScreenTests : HeroScreens
{
    [Fact]
    public void Hero_pages_match_the_order_and_values_of_the_hero_list()
    {
        List list = HeroList.m_HeroListPanel.m_HeroList;
        // All cards are collected before the first tap, so the list's order is fixed before the
        // page is browsed.
        UI_HeroCard[] cards = [.. Enumerable.Range(0, Owned.GetHeroCount()).Select(index => (UI_HeroCard)list.Item(index)!)];
        Tap(HeroList.GetHeroCard(0)!);
        // The list has to start with the highest rating the player owns, though several heroes may
        // share it.
        Assert.Equal(Owned.GetHeroData().Values.Max(hero => hero.m_Rating), HeroPage.Hero!.m_Rating);
        foreach (UI_HeroCard card in cards)
        {
            HeroDevelopData hero = HeroPage.Hero!;
            UI_Information values = HeroPage.m_InformationPanel;
            Assert.Equal(card.m_Name.Text, hero.m_Name);
            Assert.Equal(card.m_Name.Text, HeroPage.m_HeroInfo.m_Name.Text);
            Assert.StartsWith($"Lv.  {card.m_HeroCard.m_Level.Text}/", values.m_Level.Text);
            Assert.Equal(hero.m_Power, ReadNumber(values.m_PowerValue));
            Text[] mainAttributes = [values.m_ATKValue, values.m_DEFValue, values.m_HPValue];
            // GetMainAttributes has to return attack, defense and life in the order of the array
            // above.
            Assert.Equal(GetMainAttributes(hero), mainAttributes.Select(text => (long)ReadNumber(text)));
            // All heroes have enough fragments for a star, but only those in teams have a badge.
            Assert.Equal(hero.m_FormationList.Count > 0, card.m_HeroCard.m_Red.Visible);
            // One tap for each card, so after the last one the page is back at the first hero.
            // With 5 cards, 5 taps lead to card 0, and one tap to the left then leads to card 4.
            Tap(HeroPage.m_BtnRight);
        }

        Assert.Equal(cards[0].m_Name.Text, HeroPage.m_HeroInfo.m_Name.Text);
        Tap(HeroPage.m_BtnLeft);
        Assert.Equal(cards[^1].m_Name.Text, HeroPage.m_HeroInfo.m_Name.Text);
    }

    [Fact]
    public void Hero_page_still_shows_the_same_hero_after_another_screen_is_closed()
    {
        HeroDevelopData first = OpenHero(2007);
        Tap(HeroPage.m_BtnRight);
        string name = HeroPage.m_HeroInfo.m_Name.Text;
        // The page must have left the hero it was opened with. Otherwise a page that falls back to
        // that hero would go unnoticed below.
        Assert.NotEqual(first.m_Name, name);
        UIManager.Instance.Open(ComDef.LuckyUITask, push: true);
        UIManager.Instance.CloseUI(ComDef.LuckyUITask);
        Game.App.Step(1);
        Assert.Equal(name, HeroPage.m_HeroInfo.m_Name.Text);
    }

    [Fact]
    public void Hero_details_list_more_attributes_than_the_hero_page()
    {
        HeroDevelopData hero = OpenHero(2007);
        List details = OpenDetails();
        UI_Information page = HeroPage.m_InformationPanel;
        Text[] valuesOnPage = [page.m_Level, page.m_PowerValue, page.m_ATKValue, page.m_DEFValue, page.m_HPValue];
        var attributes = (UI_PropDescCell)details.ChildAt(0);
        Text[] valuesInDetails =
        [
            attributes.m_LvValue, attributes.m_PowerValue, attributes.m_AttackValue, attributes.m_DefenseValue,
            attributes.m_LifeValue,
        ];
        // Compares only the numbers, so the two screens may write their texts differently.
        Assert.Equal(valuesOnPage.Select(ReadNumber), valuesInDetails.Select(ReadNumber));

        int others = attributes.m_ItemList.ItemCount;
        // The hero must not have this attribute yet, since the list is expected to grow by exactly
        // one row.
        hero.GetPorp(FightPropertyType.ReboundStrength)!.AddToE(500);
        RefreshScreens();
        Assert.Equal(others + 1, attributes.m_ItemList.ItemCount);

        Tap(Panel<UI_HeroDescPanel>(ComDef.HeroDescUITask).m_DescInfo.m_BtnBack);
        Assert.False(details.VisibleInTree);
        Assert.True(HeroPage.VisibleInTree);
    }

    [Fact]
    public void Skill_and_draug_icons_in_the_hero_details_open_descriptions()
    {
        HeroDevelopData hero = OpenHero(2007);
        List details = OpenDetails();
        // The parts of the sheet are found by position: attributes at 0, skills at 2 and draugs at
        // 3. A change in their order breaks these casts.
        List skills = ((UI_SkillDescCell)details.ChildAt(2)).m_ItemList;
        Assert.Equal(hero.m_SkillList.Count, skills.ItemCount);
        foreach ((int index, HeroSkillData skill) in hero.m_SkillList.Index())
        {
            ((UI_SkillCell)skills.Item(index)!).m_SkillCellIcon.Press();
            // The description isn't closed between two icons, so each press must replace the skill
            // shown before.
            Assert.Equal(skill.m_Name, Panel<UI_SkillPopUpPanel>(ComDef.SkillInfoUITask).m_Name.Text);
        }
        UIManager.Instance.CloseUI(ComDef.SkillInfoUITask);

        List draugs = ((UI_DraugDescCell)details.ChildAt(3)).m_ItemList;
        Assert.Equal(hero.m_HeroDraugList.Count, draugs.ItemCount);
        ((UI_DraugCell)draugs.Item(0)!).m_DraugIcon.Press();
        string description = Panel<UI_DraugPopUpPanel>(ComDef.DraugInfoUITask).VisibleText();
        Assert.Contains(hero.m_HeroDraugList[0].m_DraugName, description);
        Assert.Contains($"+{hero.m_HeroDraugList[0].m_DraugPorpStr.m_Value}", description);
    }

    [Fact]
    public void Hero_page_tabs_unlock_at_the_required_player_level()
    {
        OpenHero(2007);
        CheckTab(HeroPage.m_BtnDraug, ProgressionRules.DraugsFunction);
        CheckTab(HeroPage.m_BtnRiseStar, ProgressionRules.HeroStarsFunction);
        CheckTab(HeroPage.m_BtnSkill, ProgressionRules.SkillsFunction);

        void CheckTab(Button tab, int function)
        {
            // The required level itself must be enough and one below must not be: for level 10,
            // the tab is enabled at 10 and disabled at 9.
            int level = ConfigDataMgr.Instance.GetFunctionUnlockLevel(function);
            SetPlayerLevel(level);
            Assert.True(tab.Enabled);
            SetPlayerLevel(level - 1);
            Assert.False(tab.Enabled);
        }
    }

    [Fact]
    public void Inheritance_requires_a_minimum_player_level_and_a_hero_of_low_quality()
    {
        HeroDevelopData hero = OpenHero(2007);
        // Shows that the screen opens without any changes, so a later refusal comes from the
        // condition that was changed.
        Assert.True(CanOpenInheritance());
        EditHero(hero, saved => saved.qualityLevel = Owned.m_ExtendedHeroMaxQuality + 1);
        Assert.False(CanOpenInheritance());
        // The highest permitted quality still counts as low enough. Setting it back also leaves
        // the player level as the only possible reason for the last refusal.
        EditHero(hero, saved => saved.qualityLevel = Owned.m_ExtendedHeroMaxQuality);
        Assert.True(CanOpenInheritance());
        SetPlayerLevel(ConfigDataMgr.Instance.GetFunctionUnlockLevel(ProgressionRules.InheritanceFunction) - 1);
        Assert.False(CanOpenInheritance());

        bool CanOpenInheritance()
        {
            Tap(HeroPage.m_BtnExtend);
            bool isOpen = UIManager.Instance.IsUIShow(ComDef.HeroExtendUITask);
            // Closes the screen even if it never opened, so every call starts from the hero page.
            CloseScreen(ComDef.HeroExtendUITask);
            return isOpen;
        }
    }

    [Fact]
    public void Hero_of_the_highest_quality_cannot_be_promoted()
    {
        HeroDevelopData hero = OpenHero(2007);
        EditHero(hero, saved => saved.qualityLevel = hero.m_TopQuality - 1);
        Assert.True(HeroPage.m_InformationPanel.m_BtnQualityUp.VisibleInTree);
        EditHero(hero, saved => saved.qualityLevel = hero.m_TopQuality);
        Assert.False(HeroPage.m_InformationPanel.m_BtnQualityUp.VisibleInTree);
    }

    [Fact]
    public void Bond_levels_up_when_the_other_hero_has_enough_stars()
    {
        HeroDevelopData hero = OpenHero(2007);
        Tap(HeroPage.m_InformationPanel.m_BtnRelation);
        var screen = Panel<UI_RelationPanel>(ComDef.RelationUITask);
        var bond = (UI_RelationInfoCell)screen.m_ItemList.Item(1)!;
        // Single throws unless exactly one of the player's heroes is named in the text, so the
        // bond must be with a hero the player owns.
        HeroDevelopData other = Owned.GetHeroData().Values.Single(one => bond.m_RelationInfo.Text.Contains(one.m_Name));
        int neededStars = ReadNumber(bond.m_LevelUpTips);
        // The other hero must lack at least one star and be able to reach the number. This makes
        // the loop below run at least once and come to an end.
        Assert.InRange(neededStars, other.m_Stars + 1, other.m_TopStars);
        string[] bonuses = PlainText(bond.m_PropInfo).Trim('(', ')').Split('/');

        long life = GetLife();
        while (other.m_Stars < neededStars)
        {
            // Both the space and the bracket are needed: " I" would also match level II, and so
            // would "I[".
            Assert.Contains(" I[", bond.m_NameLevel.Text);
            Assert.Contains($"{DevelopTexts.GainColor}]{bonuses[0]}[", bond.m_PropInfo.Text);
            // A star that doesn't complete the requirement must not change the hero's life yet.
            Assert.Equal(life, GetLife());
            AddStar(other);
        }
        Assert.Contains(" II[", bond.m_NameLevel.Text);
        Assert.Contains($"{DevelopTexts.GainColor}]{bonuses[1]}[", bond.m_PropInfo.Text);
        Assert.InRange(GetLife(), life + 1, long.MaxValue);

        string name = PlainText(bond.m_NameLevel);
        Assert.Equal(name, PlainText(((UI_RelationCell)screen.m_NameList.Item(1)!).m_Name));
        Assert.Contains(name, PlainText(HeroPage.m_InformationPanel.m_RelationInfo));

        long GetLife() => hero.GetPorp(FightPropertyType.Life)!._value;
    }

    [Fact]
    public void Browsing_back_from_the_first_missing_hero_shows_the_last_one()
    {
        List<NotOwnedHeroData> missing = Owned.SortedNotOwnedHeroes;
        PlayerGame.Player.developModel.OpenNoHeroInfo(missing[0]);
        Game.App.Step(0.8);
        Tap(HeroPage.m_BtnLeft);
        // Browsing stays among the missing heroes: left from the first one leads to the last
        // missing one, not to a hero the player owns.
        Assert.Equal(missing[^1].m_Config.RoleID, HeroPage.Hero!.m_RoleID);
        Tap(HeroPage.m_BtnRight);
        Assert.Equal(missing[0].m_Config.RoleID, HeroPage.Hero!.m_RoleID);
    }

    [Fact]
    public void Missing_hero_gets_a_regular_page_as_soon_as_the_player_owns_it()
    {
        NotOwnedHeroData missing = Owned.SortedNotOwnedHeroes[0];
        PlayerGame.Player.developModel.OpenNoHeroInfo(missing);
        Game.App.Step(0.8);
        // Another screen covers the page while the hero is being called, so the page has to notice
        // the new owner when it reappears.
        UIManager.Instance.Open(ComDef.LuckyUITask, push: true);
        PlayerGame.Player.developModel.OnHeroCompose(missing);
        WaitUntil(() => Owned.HasHero(missing.m_Config.RoleID));
        UIManager.Instance.CloseUI(ComDef.LuckyUITask);
        Game.App.Step(1);
        Assert.Equal(missing.m_Config.RoleID, HeroPage.Hero!.m_RoleID);
        Assert.True(HeroPage.m_InformationPanel.VisibleInTree);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.HeroDescUITask));
    }

    private List OpenDetails()
    {
        Tap(HeroPage.m_InformationPanel.m_BtnDesc);
        return Panel<UI_HeroDescPanel>(ComDef.HeroDescUITask).m_DescInfo.m_DescList;
    }

    private void SetPlayerLevel(int level)
    {
        // Changes the level on the client only, then refreshes the screens so that they are
        // checked against the new value.
        PlayerContext.UserBase.Level = level;
        RefreshScreens();
    }

    private void AddStar(HeroDevelopData hero)
    {
        int stars = hero.m_Stars;
        // Goes through the model, so the bond screen can stay open while the other hero gets its
        // star.
        PlayerGame.Player.developModel.HeroUpStar(hero.m_Uid);
        WaitUntil(() => hero.m_Stars > stars);
        // The data has changed by now. One more step lets the open screens follow before the
        // caller reads them.
        Game.App.Step();
    }
}
