using System.Text.RegularExpressions;
using Common;
using Develop;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests of the hero pages: levels, skills, draugs, bonds and inheritance.</summary>
[Collection("Game")]
public sealed class HeroScreenTests : HeroScreens
{
    [Fact]
    public void Hero_gains_the_previewed_levels_and_pays_once()
    {
        HeroDevelopData hero = OpenHero(2008);
        Tap(HeroPage.m_InformationPanel.m_BtnUpgrade);
        var lesson = Panel<UI_HeroLevelUpPanel>(ComDef.HeroLvUpUITask);
        // Who has chosen something and left begins anew.
        Tap(lesson.m_BtnAdd);
        Tap(lesson.m_Btn_Close);
        Tap(HeroPage.m_InformationPanel.m_BtnUpgrade);
        Assert.False(lesson.m_BtnLevelUp.Enabled);
        // No more books are taken than the top level needs.
        int exp = hero.m_Exp, book = ReadNumber(((UI_ItemCell)lesson.m_ExpItemList.Item(0)!).m_LabeText);
        Slide(lesson.m_ProgressSlider, 300);
        Assert.Equal((hero.m_TopLevelExp + book - 1) / book, ReadNumber(lesson.m_CurrNum));
        Slide(lesson.m_ProgressSlider, 0);
        for (int i = 0; i < 3; i++) Tap(lesson.m_BtnAdd);
        UIManager.ScheduleRefresh();
        Game.App.Step();
        long coins = PlayerContext.UserBase.Coin;
        int worth = 3 * book;
        int price = ConfigDataMgr.Instance.GetHeroLevels(hero.m_Rating, hero.m_Quality).GetPrice(exp, exp + worth);
        Assert.Contains($"]{price}[", lesson.m_Price.Text);
        int power = Power(), level = hero.m_Level;
        long attack = Attack();
        (string levels, string brings) = (lesson.m_LevelInfo.Text, lesson.m_Brings.Text);

        Game.Tap(lesson.m_BtnLevelUp);
        Game.Tap(lesson.m_BtnLevelUp);
        WaitUntil(() => !UIManager.Instance.IsUIShow(ComDef.HeroLvUpUITask));
        Assert.Equal((exp + worth, coins - price), (hero.m_Exp, PlayerContext.UserBase.Coin));
        Assert.StartsWith($"Lv.  {hero.m_Level}/", HeroPage.m_InformationPanel.m_Level.Text);
        Assert.Contains($"(+{hero.m_Level - level})", levels);
        Assert.Contains($"+{Attack() - attack} ", brings);

        // The page counts from what the hero was to what he is.
        Assert.InRange(Power(), power, hero.m_Power - 1);
        Game.App.Step(1);
        Assert.Equal(hero.m_Power, Power());
        Tap(HeroPage.m_InformationPanel.m_BtnUpgrade);
        Assert.Equal(HeroPage.m_InformationPanel.m_Experience.Text, PlainText(lesson.m_Experience));

        int Power() => int.Parse(HeroPage.m_InformationPanel.m_PowerValue.Text);
        long Attack() => hero.GetPorp(FightPropertyType.Attack)!._value;
    }

    [Fact]
    public void Quick_level_up_reaches_the_selected_level()
    {
        HeroDevelopData hero = OpenHero(2007);
        HeroDraugData draug = hero.m_HeroDraugList[0];
        Tap(HeroPage.m_InformationPanel.m_BtnUpgrade);
        Lead(Panel<UI_HeroLevelUpPanel>(ComDef.HeroLvUpUITask).m_BtnFastUse, () => (hero.m_Level, hero.m_Exp));
        UIManager.Instance.CloseUI(ComDef.HeroLvUpUITask);
        Tap(HeroPage.m_BtnDraug);
        // One who has learnt already goes on from where he stands.
        for (int i = 0; i < 2; i++)
        {
            Tap(HeroPage.m_DraugListPanel.m_BtnLevelUpAlone);
            Lead(Panel<UI_DraugLevelUpPanel>(ComDef.DraugLvUpUITask).m_BtnFastUse, () => (draug.m_Level, draug.m_TotalExp));
        }

        // One book teaches him, too, though it doesn't lead to the next level.
        List<ItemListConfig> books = ConfigDataMgr.Instance.GetItemListByType((int)EMPanelPropItemType.HeroExpItem);
        SetItems([.. books.Select((book, i) => new IntInt(book.ItemID, i == 0 ? 1 : 0))]);
        int before = hero.m_Exp;
        PlayerGame.Player.developModel.OnClickHeroAddExp(hero.m_Uid);
        Game.App.Step(0.8);
        Tap(Panel<UI_HeroLevelUpPanel>(ComDef.HeroLvUpUITask).m_BtnFastUse);
        var last = Panel<UI_FastLvUpPanel>(ComDef.FastLvUpUITask);
        Assert.Equal($"{hero.m_Level + 1}", last.m_CurrNum.Text);
        Tap(last.m_BtnUse);
        WaitUntil(() => hero.m_Exp > before);
        Assert.Equal(books[0].HeroExp, hero.m_Exp - before);

        void Lead(Button quick, Func<(int Level, int Exp)> standing)
        {
            (int level, int exp) = standing();
            Tap(quick);
            var way = Panel<UI_FastLvUpPanel>(ComDef.FastLvUpUITask);
            // What he chose before he left is forgotten.
            foreach (Button step in (Button[])[way.m_BtnAdd, way.m_BtnAdd, way.m_Cancel, quick]) Tap(step);
            foreach (Button step in (Button[])[way.m_BtnAdd, way.m_BtnAdd, way.m_BtnMinus]) Tap(step);
            Assert.Equal($"{level + 2}", way.m_CurrNum.Text);
            int held = PlayerGame.Player.AllItems.Sum(item => item.Count);
            int used = way.m_ExpItemList.Children.Sum(cell => ReadNumber(((UI_ItemCell)cell).m_Count));
            BuyWithCoins(way.m_BtnUse, way.m_Price, () => standing().Exp > exp);
            Assert.Equal((level + 2, held - used), (standing().Level, PlayerGame.Player.AllItems.Sum(item => item.Count)));
            Assert.Contains($"{standing().Exp - exp}", way.m_ExpInfo.Text);
        }
    }

    [Fact]
    public void Draug_gains_the_previewed_levels()
    {
        HeroDraugData draug = OpenHero(2007).m_HeroDraugList[0];
        Tap(HeroPage.m_BtnDraug);
        // His own one stays with him.
        Assert.False(HeroPage.m_DraugListPanel.m_BtnRinse.Visible);
        Tap(HeroPage.m_DraugListPanel.m_BtnLevelUpAlone);
        var lesson = Panel<UI_DraugLevelUpPanel>(ComDef.DraugLvUpUITask);
        // Who has chosen something and left begins anew.
        foreach (Node step in (Node[])[lesson.m_BtnAdd, lesson.m_Btn_Close, HeroPage.m_DraugListPanel.m_BtnLevelUpAlone]) Tap(step);
        Assert.False(lesson.m_BtnLevelUp.Enabled);
        foreach (Node step in (Node[])[lesson.m_BtnAdd, lesson.m_BtnAdd, lesson.m_BtnMinus, Essence(1).m_BtnBG, lesson.m_BtnAdd])
            Tap(step);
        int worth = ReadNumber(Essence(0).m_LabeText) + ReadNumber(Essence(1).m_LabeText);
        string levels = lesson.m_LevelInfo.Text;
        decimal[] promised = Amounts(lesson.m_PropInfo);
        BuyWithCoins(lesson.m_BtnLevelUp, lesson.m_Price, () => draug.m_TotalExp == worth);
        Assert.Contains($"(+{draug.m_Level - 1})", levels);
        Game.App.Step();
        Assert.False(lesson.VisibleInTree);
        // Each of the texts is rounded.
        Assert.InRange(Assert.Single(Amounts(HeroPage.m_DraugListPanel.m_PropValue)) - promised.Sum(), -0.1m, 0.1m);

        // What he has none of leads to where it comes from.
        int lacking = Essence(0)._configId;
        SetItems(new IntInt(lacking, 0));
        Tap(HeroPage.m_DraugListPanel.m_BtnLevelUpAlone);
        Tap(Essence(0).m_BtnBG);
        Tap(lesson.m_BtnGet);
        Assert.Equal(lacking, CloseItemSources());

        // He learns no more than the quality of his hero allows.
        Tap(Essence(lesson.m_ExpItemList.ItemCount - 1).m_BtnBG);
        Slide(lesson.m_ProgressSlider, 300);
        BuyWithCoins(lesson.m_BtnLevelUp, lesson.m_Price, () => draug.m_Level == HeroPage.Hero!.m_TopLevel);
        Game.App.Step();
        Assert.Equal(
            (false, true), (HeroPage.m_DraugListPanel.m_BtnLevelUpAlone.Enabled, HeroPage.m_DraugListPanel.m_FullLvTips.VisibleInTree));

        UI_ItemCell Essence(int index) => (UI_ItemCell)lesson.m_ExpItemList.Item(index)!;

        static decimal[] Amounts(Text text) =>
            [.. Regex.Matches(PlainText(text), @"\+([\d.]+)").Select(amount => decimal.Parse(amount.Groups[1].Value))];
    }

    [Fact]
    public void Hero_pages_have_the_same_order_and_values_as_the_cards()
    {
        List list = Overview.m_HeroListPanel.m_HeroList;
        UI_HeroCard[] cards = [.. Enumerable.Range(0, Owned.GetHeroCount()).Select(i => (UI_HeroCard)list.Item(i)!)];
        Tap(Overview.GetHeroCard(0)!);
        Assert.Equal(Owned.GetHeroData().Values.Max(hero => hero.m_Rating), HeroPage.Hero!.m_Rating);
        UI_Information told = HeroPage.m_InformationPanel;
        foreach (UI_HeroCard card in cards)
        {
            HeroDevelopData hero = HeroPage.Hero!;
            Assert.Equal((card.m_Name.Text, card.m_Name.Text), (hero.m_Name, HeroPage.m_HeroInfo.m_Name.Text));
            Assert.StartsWith($"Lv.  {card.m_HeroCard.m_Level.Text}/", told.m_Level.Text);
            // All have fragments for a star, but only who fights calls for it.
            Assert.Equal(hero.m_FormationList.Count > 0, card.m_HeroCard.m_Red.Visible);
            Assert.Equal(
                [hero.m_Power, .. HeroDevelopData.MainTypes.Select(type => (int)hero.GetPorp(type)!._value)],
                new[] { told.m_PowerValue, told.m_ATKValue, told.m_DEFValue, told.m_HPValue }.Select(ReadNumber));
            Tap(HeroPage.m_BtnRight);
        }
        Assert.Equal(cards[0].m_Name.Text, HeroPage.m_HeroInfo.m_Name.Text);
        Tap(HeroPage.m_BtnLeft);
        Assert.Equal(cards[^1].m_Name.Text, HeroPage.m_HeroInfo.m_Name.Text);
        // Whoever looks at another screen comes back to him.
        UIManager.Instance.Open(ComDef.LuckyUITask, push: true);
        UIManager.Instance.CloseUI(ComDef.LuckyUITask);
        Game.App.Step(1);
        Assert.Equal(cards[^1].m_Name.Text, HeroPage.m_HeroInfo.m_Name.Text);

        // All about him stands on a page of its own.
        Tap(told.m_BtnDesc);
        List all = Panel<UI_HeroDescPanel>(ComDef.HeroDescUITask).m_DescInfo.m_DescList;
        Assert.Equal(
            (HeroPage.Hero!.m_SkillList.Count, HeroPage.Hero.m_HeroDraugList.Count),
            (((UI_SkillDescCell)all.ChildAt(2)).m_ItemList.ItemCount, ((UI_DraugDescCell)all.ChildAt(3)).m_ItemList.ItemCount));
        var more = (UI_PropDescCell)all.ChildAt(0);
        Assert.Equal(
            new[] { told.m_Level, told.m_PowerValue, told.m_ATKValue, told.m_DEFValue, told.m_HPValue }.Select(ReadNumber),
            new[] { more.m_LvValue, more.m_PowerValue, more.m_AttackValue, more.m_DefenseValue, more.m_LifeValue }
                .Select(ReadNumber));
        // Whatever else he is good at stands below.
        int others = more.m_ItemList.ItemCount;
        HeroPage.Hero.GetPorp(FightPropertyType.ReboundStrength)!.AddToE(500);
        UIManager.ScheduleRefresh();
        Game.App.Step();
        Assert.Equal(others + 1, more.m_ItemList.ItemCount);
        // Each skill and each draug tells more of itself.
        foreach ((int index, HeroSkillData skill) in HeroPage.Hero.m_SkillList.Index())
        {
            ((UI_SkillCell)((UI_SkillDescCell)all.ChildAt(2)).m_ItemList.Item(index)!).m_SkillCellIcon.Press();
            Assert.Equal(skill.m_Name, Panel<UI_SkillPopUpPanel>(ComDef.SkillInfoUITask).m_Name.Text);
        }
        UIManager.Instance.CloseUI(ComDef.SkillInfoUITask);
        ((UI_DraugCell)((UI_DraugDescCell)all.ChildAt(3)).m_ItemList.Item(0)!).m_DraugIcon.Press();
        HeroDraugData draug = HeroPage.Hero.m_HeroDraugList[0];
        string said = Panel<UI_DraugPopUpPanel>(ComDef.DraugInfoUITask).VisibleText();
        Assert.Contains(draug.m_DraugName, said);
        Assert.Contains($"+{draug.m_DraugPorpStr.m_Value}", said);
        UIManager.Instance.CloseUI(ComDef.DraugInfoUITask);
        Game.App.Step(0.8);
        Tap(Panel<UI_HeroDescPanel>(ComDef.HeroDescUITask).m_DescInfo.m_BtnBack);
        Assert.Equal((false, true), (all.VisibleInTree, HeroPage.VisibleInTree));
    }

    [Fact]
    public void Improvements_unlock_at_their_player_levels()
    {
        HeroDevelopData hero = OpenHero(2007);
        Assert.True(CanInherit());
        // Who has come far himself takes nothing over.
        Rise(Owned.m_ExtendedHeroMaxQuality + 1);
        Assert.False(CanInherit());
        Rise(Owned.m_ExtendedHeroMaxQuality);
        Assert.True(CanInherit());
        // The last quality is within reach, and nothing beyond it.
        Rise(hero.m_TopQuality - 1);
        Assert.True(HeroPage.m_InformationPanel.m_BtnQualityUp.VisibleInTree);
        Rise(hero.m_TopQuality);
        Assert.False(HeroPage.m_InformationPanel.m_BtnQualityUp.VisibleInTree);
        SetLevel(From(ProgressionRules.InheritanceFunction) - 1);
        Assert.False(CanInherit());
        foreach ((Button tab, int function) in new[]
        {
            (HeroPage.m_BtnDraug, ProgressionRules.DraugsFunction), (HeroPage.m_BtnRiseStar, ProgressionRules.HeroStarsFunction),
            (HeroPage.m_BtnSkill, ProgressionRules.SkillsFunction),
        })
        {
            SetLevel(From(function));
            Assert.True(tab.Enabled);
            SetLevel(From(function) - 1);
            Assert.False(tab.Enabled);
        }

        void Rise(int quality)
        {
            hero.UpdateHero(new Hero { heroId = hero.m_Uid, qualityLevel = quality, starLevel = hero.m_Stars, level = 1 });
            UIManager.ScheduleRefresh();
            Game.App.Step();
        }

        bool CanInherit()
        {
            Tap(HeroPage.m_BtnExtend);
            bool can = UIManager.Instance.IsUIShow(ComDef.HeroExtendUITask);
            UIManager.Instance.CloseUI(ComDef.HeroExtendUITask);
            Game.App.Step(0.8);
            return can;
        }

        static int From(int function) => ConfigDataMgr.Instance.GetFunctionUnlockLevel(function);

        void SetLevel(int level)
        {
            PlayerContext.UserBase.Level = level;
            UIManager.ScheduleRefresh();
            Game.App.Step();
        }
    }

    [Fact]
    public void Skill_levels_up_for_a_point_and_the_price_shown()
    {
        HeroDevelopData hero = OpenHero(2007);
        Tap(HeroPage.m_BtnSkill);
        UI_SkillList skills = HeroPage.m_SkillListPanel;
        var row = (UI_Skill)skills.m_SkillList.Item(1)!;
        // One that isn't learnt yet says which star brings it.
        var locked = (UI_Skill)skills.m_SkillList.Item(2)!;
        Assert.Equal(
            (false, true, locked.Skill!.m_UnlockStar),
            (locked.m_LevelUpGroup.Visible, locked.m_UnlockTips.Visible, ReadNumber(locked.m_UnlockTips)));
        Assert.Contains("+", row.m_Brings.Text);
        int points = Owned.m_SkillPoint;
        // Who knows of only one more can use it.
        Owned.m_SkillPoint = 1;
        BuyWithCoins(row.m_BtnLevelUp, row.m_Price, () => hero.m_SkillList[1].m_Level == 2);
        Assert.StartsWith($"{points - 1} (", skills.m_SkillPoint.Text);
        Assert.Equal("2", row.m_SkillCell.m_SkillCellIcon.m_Level.Text);
        Tap(row.m_BtnBG);
        var info = Panel<UI_SkillPopUpPanel>(ComDef.SkillInfoUITask);
        Assert.Equal($"2/{hero.m_TopLevel}", info.m_Level.Text);
        Assert.Contains("+", info.m_Desc.Text);
        UIManager.Instance.CloseUI(ComDef.SkillInfoUITask);
        string wait = skills.m_SkillPoint.Text;
        Game.App.Step(2);
        Assert.NotEqual(wait, skills.m_SkillPoint.Text);

        Owned.m_SkillPoint = 0;
        Tap(row.m_BtnLevelUp);
        var question = BootedGame.MessageBox;
        int diamonds = PlayerContext.UserBase.Diamond;
        Tap(question.m_Btn_ok);
        WaitUntil(() => Owned.m_SkillPoint > 0);
        Assert.Contains($"{diamonds - PlayerContext.UserBase.Diamond} ", question.m_msg.Text);
        Assert.Equal(2, hero.m_SkillList[1].m_Level);

        // Whoever holds the button raises on.
        (float x, float y) = row.m_BtnLevelUp.LocalToGlobal(20, 20);
        Game.App.Drag(x, y, x, y, frames: 150);
        Assert.InRange(hero.m_SkillList[1].m_Level, 4, 10);
    }

    [Fact]
    public void Bond_levels_up_with_the_stars_of_its_other_hero()
    {
        HeroDevelopData hero = OpenHero(2007);
        Tap(HeroPage.m_InformationPanel.m_BtnRelation);
        var bonds = Panel<UI_RelationPanel>(ComDef.RelationUITask);
        var bond = (UI_RelationInfoCell)bonds.m_ItemList.Item(1)!;
        Assert.Contains(" I[", bond.m_NameLevel.Text);
        HeroDevelopData friend = Owned.GetHeroData().Values.Single(other => bond.m_RelationInfo.Text.Contains(other.m_Name));
        int needed = ReadNumber(bond.m_LevelUpTips);
        Assert.InRange(needed, friend.m_Stars + 1, friend.m_TopStars);
        string[] bonuses = PlainText(bond.m_PropInfo).Trim('(', ')').Split('/');
        Assert.Contains($"{DevelopTexts.GainColor}]{bonuses[0]}[", bond.m_PropInfo.Text);
        long life = Life();
        while (friend.m_Stars < needed)
        {
            Assert.Equal((true, life), (bond.m_NameLevel.Text.Contains(" I["), Life()));
            int stars = friend.m_Stars;
            PlayerGame.Player.developModel.HeroUpStar(friend.m_Uid);
            WaitUntil(() => friend.m_Stars > stars);
            Game.App.Step();
        }
        Assert.Contains(" II[", bond.m_NameLevel.Text);
        Assert.Contains($"{DevelopTexts.GainColor}]{bonuses[1]}[", bond.m_PropInfo.Text);
        Assert.Equal(PlainText(bond.m_NameLevel), PlainText(((UI_RelationCell)bonds.m_NameList.Item(1)!).m_Name));
        Assert.Contains(PlainText(bond.m_NameLevel), PlainText(HeroPage.m_InformationPanel.m_RelationInfo));
        Assert.InRange(Life(), life + 1, long.MaxValue);

        long Life() => hero.GetPorp(FightPropertyType.Life)!._value;
    }

    [Fact]
    public void Hero_inherits_only_from_the_confirmed_hero()
    {
        HeroDevelopData taker = OpenHero(2008);
        Owned.GetHero4RoleId(2006, out HeroDevelopData? giver);
        Owned.GetHero4RoleId(2007, out HeroDevelopData? other);
        // The taker has been luckier with one of his draugs.
        taker.GetDraugData(1)!.UpdateDraugInfo(DraugOf(stars: 4));
        giver!.GetDraugData(1)!.UpdateDraugInfo(DraugOf(stars: 2));
        Tap(HeroPage.m_BtnExtend);
        var extend = Panel<UI_HeroExtendPanel>(ComDef.HeroExtendUITask);
        // Before anybody gives, the button leads to the choice.
        Tap(extend.m_BtnExtend);
        Assert.True(extend.m_ChoosePanel.VisibleInTree);
        Tap(extend.m_ChoosePanel.m_Inner.m_Btn_Close);
        // Nobody gains from an equal.
        Owned.GetHero4RoleId(2005, out HeroDevelopData? equal);
        Pick(equal!);
        Assert.EndsWith(DevelopTexts.Quality(taker.m_Quality), PlainText(extend.m_ChoosePanel.m_Inner.m_Title));
        Assert.False(extend.m_ChoosePanel.m_Inner.m_BtnConfirm.Enabled);
        Tap(extend.m_ChoosePanel.m_Inner.m_Btn_Close);
        Pick(giver!);
        // One who fights in a team is given up only after a question.
        giver!.m_FormationList = [2];
        Tap(extend.m_ChoosePanel.m_Inner.m_BtnConfirm);
        Assert.Equal("empty", extend.m_c1.SelectedPage);
        Tap(BootedGame.MessageBox.m_Btn_ok);
        Pick(other!);
        Tap(extend.m_ChoosePanel.m_Inner.m_Btn_Close);
        // The giver has no draug that could be lost.
        Assert.DoesNotContain("lost", extend.m_Tips1.Text);
        (string level, string giversLevel) = (extend.m_ToHeroItem.m_AfterLevel.Text, extend.m_FromHeroItem.m_AfterLevel.Text);
        IEnumerable<UI_DraugCell> draugs = extend.m_ToHeroItem.m_AfterDraugList.Children.Cast<UI_DraugCell>();
        Assert.Equal([taker.GetDraugData(0)!.m_DraugStar, 2], draugs.Select(draug => draug.m_DraugIcon.m_StarList.ItemCount));
        // One for whom the quality doesn't reach would be.
        giver.GetDraugData(3)!.UpdateDraugInfo(DraugOf(stars: 1));
        Pick(giver);
        Tap(extend.m_ChoosePanel.m_Inner.m_BtnConfirm);
        Tap(BootedGame.MessageBox.m_Btn_ok);
        Assert.Contains("lost", extend.m_Tips1.Text);
        // Diamonds pay where there are no cards.
        SetItems(new IntInt(ProgressionRules.InheritanceCard, 0));
        PlayerGame.Player.UpdateCurrency4Server(
            new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, num = Owned.m_ExtendDiamondCost });
        Tap(extend.m_BtnExtend);
        Assert.Contains($"{ReadNumber(extend.m_Price)} diamonds", PlainText(BootedGame.MessageBox.m_msg));
        Tap(BootedGame.MessageBox.m_Btn_cancel);
        // Just enough is enough.
        SetItems(new IntInt(ProgressionRules.InheritanceCard, Owned.m_ExtendItemCost));
        int cards = Cards(), price = ReadNumber(extend.m_Price);

        Tap(extend.m_BtnExtend);
        Assert.Contains("will lose a draug", BootedGame.MessageBox.m_msg.Text);
        Tap(BootedGame.MessageBox.m_Btn_ok);
        WaitUntil(() => taker.m_Quality == 3);
        Assert.Equal((0, 3), (giver!.m_Quality, other!.m_Quality));
        Assert.Equal((level, giversLevel), ($"Lv.{taker.m_Level}", $"Lv.{giver.m_Level}"));
        Assert.Equal(cards - price, Cards());
        WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.CardTipsUITask));
        var card = Panel<CardTips.UI_CardTipsPanel>(ComDef.CardTipsUITask);
        Assert.Equal((taker.m_Name, $"{taker.m_Level}"), (card.m_HeroCard.m_HeroName.Text, card.m_HeroCard.m_Level.Text));
        Assert.Equal(
            HeroDevelopData.MainTypes.Select(type => $"{taker.GetPorp(type)!._value}"),
            card.m_HeroCard.m_HeroAttributes.Children.Select(row => ((CardTips.UI_HeroAttributes)row).m_Property1.Text));
        // Behind it stands his page.
        Game.App.Step(1).Click(5, 5).Step(1);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.HeroExtendUITask));
        Assert.StartsWith($"Lv.  {taker.m_Level}/", HeroPage.m_InformationPanel.m_Level.Text);

        // What lies beyond a certain quality doesn't pass.
        int top = Owned.m_MaxHeroQualityExtend;
        var far = new Hero { heroId = other.m_Uid, mHeroId = other.m_RoleID, qualityLevel = top + 1, starLevel = 1, level = 2 };
        Game.Online.Server.Edit(game => game.Save.Heroes[game.Save.Heroes.FindIndex(hero => hero.heroId == far.heroId)] = far);
        other.UpdateHero(far);
        Tap(HeroPage.m_BtnExtend);
        Pick(other);
        Tap(extend.m_ChoosePanel.m_Inner.m_BtnConfirm);
        level = extend.m_ToHeroItem.m_AfterLevel.Text;
        Tap(extend.m_BtnExtend);
        Tap(BootedGame.MessageBox.m_Btn_ok);
        WaitUntil(() => taker.m_Quality == top);
        Assert.Equal(level, $"Lv.{taker.m_Level}");

        static int Cards() => PlayerGame.Player.GetItemNumByConfigID(ProgressionRules.InheritanceCard);

        void Pick(HeroDevelopData hero)
        {
            Tap(extend.m_FromHeroItem.m_BtnChoose);
            int place = Owned.GetCanExtendHeroList(taker).IndexOf(hero);
            Tap(((UI_HeroExtendChooseItem)extend.m_ChoosePanel.m_Inner.m_HeroListPanel.m_HeroList.Item(place)!).m_HeroIcon);
        }
    }

    [Fact]
    public void New_draug_is_not_lost_by_closing_the_screen_or_tapping_on()
    {
        HeroDevelopData hero = OpenHero(2007);
        Tap(HeroPage.m_BtnDraug);
        // A slot says which quality opens it.
        Tap(HeroPage.m_DraugListPanel.m_DraugList.ChildAt(3));
        Tap(HeroPage.m_DraugListPanel.m_BtnUnlock);
        Assert.StartsWith(DevelopTexts.Quality(hero.m_HeroDraugList[3].m_UnlockValue), MainScreenGame.Tip);
        Tap(HeroPage.m_DraugListPanel.m_DraugList.ChildAt(1));
        Tap(HeroPage.m_DraugListPanel.m_BtnUnlock);
        var call = Panel<UI_DraugRinsePanel>(ComDef.DraugRinseUITask);
        int points = Points();
        string price = call.m_Price.Text;
        // Who is refused can leave.
        const CURRENCY_TYPE pays = CURRENCY_TYPE.CURRENCY_TYPE_RINSE_POINTS;
        Game.Online.Server.Edit(game => game.Pay(pays, points));
        Tap(call.m_BtnUnlock);
        Tap(call.m_Btn_Close);
        Assert.False(call.VisibleInTree);
        Game.Online.Server.Edit(game => game.Give(pays, points));
        Tap(HeroPage.m_DraugListPanel.m_BtnUnlock);
        Tap(call.m_BtnUnlock);
        WaitUntil(() => call.IsDecisionPending);
        Assert.EndsWith($"/{points - Points()}", price);
        Assert.False(call.m_BtnCancel.Visible);
        (string name, string bonus) = (call.m_NewName.Text, call.m_NewProp.Text);

        Tap(call.m_Btn_Close);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.DraugRinseUITask));
        Tap(BootedGame.MessageBox.m_Btn_cancel);
        Tap(call.m_BtnReplace);
        WaitUntil(() => call.m_BtnRinse.Visible);
        Assert.Equal(EMDraugLockState.Unlocked, hero.m_HeroDraugList[1].m_UnlockState);
        Assert.Equal((name, bonus), (call.m_CurrName.Text, call.m_CurrProp.Text));

        // "Keep Old" comes where he taps to see the next one sooner.
        (float x, float y) = call.m_BtnRinse.LocalToGlobal(60, 36);
        for (int i = 0; i < 12; i++) Game.App.Click(x, y).Step(0.25);
        Assert.Equal((true, 2), (call.IsDecisionPending, Owned.DraugRinseTime));

        // It still waits where the game has ended before he decided, and a call for another slot would lose it.
        UIManager.Instance.CloseUI(ComDef.DraugRinseUITask);
        Tap(HeroPage.m_DraugListPanel.m_DraugList.ChildAt(2));
        Tap(HeroPage.m_DraugListPanel.m_BtnUnlock);
        Assert.Equal("empty", call.m_slot.SelectedPage);
        Tap(call.m_BtnUnlock);
        Tap(BootedGame.MessageBox.m_Btn_cancel);
        Assert.Equal(2, Owned.DraugRinseTime);
        UIManager.Instance.CloseUI(ComDef.DraugRinseUITask);
        Tap(HeroPage.m_DraugListPanel.m_DraugList.ChildAt(1));
        // No better one is given up without a word.
        hero.m_HeroDraugList[1].UpdateDraugInfo(DraugOf(stars: 5));
        Tap(HeroPage.m_DraugListPanel.m_BtnRinse);
        Assert.Equal((true, true, false), (call.IsDecisionPending, call.m_IsWorse.Visible, call.m_IsBetter.Visible));
        Game.App.Step(1);
        Tap(call.m_BtnReplace);
        Tap(BootedGame.MessageBox.m_Btn_cancel);
        Assert.True(call.IsDecisionPending);
        Tap(call.m_BtnCancel);
        Tap(call.m_Btn_Close);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.DraugRinseUITask));
        // The one that he didn't want is gone.
        Tap(HeroPage.m_DraugListPanel.m_BtnRinse);
        Assert.False(call.IsDecisionPending);
        Tap(call.m_Btn_Close);

        // It learns like his own one.
        Tap(HeroPage.m_DraugListPanel.m_BtnLevelUp);
        var lesson = Panel<UI_DraugLevelUpPanel>(ComDef.DraugLvUpUITask);
        Tap(lesson.m_BtnAdd);
        Tap(lesson.m_BtnLevelUp);
        WaitUntil(() => hero.m_HeroDraugList[1].m_TotalExp > 0);

        // Whoever comes back later pays for the third of the day.
        Tap(HeroPage.m_BtnBack);
        OpenHero(2007);
        Assert.Equal(2, Owned.DraugRinseTime);

        static int Points() => PlayerGame.Player.GetCurrencyNumById(pays);
    }

    [Fact]
    public void Page_of_a_missing_hero_is_replaced_once_the_player_gets_it()
    {
        DevelopModel model = PlayerGame.Player.developModel;
        NotOwnedHeroData sought = Owned.SortedNotOwnedHeroes[0];
        model.OpenNoHeroInfo(sought);
        Game.App.Step(0.8);
        // Before the first stands the last.
        Tap(HeroPage.m_BtnLeft);
        Assert.Equal(Owned.SortedNotOwnedHeroes[^1].m_Config.RoleID, HeroPage.Hero!.m_RoleID);
        Tap(HeroPage.m_BtnRight);
        Assert.Equal(sought.m_Config.RoleID, HeroPage.Hero!.m_RoleID);
        UIManager.Instance.Open(ComDef.LuckyUITask, push: true);
        model.OnHeroCompose(sought);
        WaitUntil(() => Owned.HasHero(sought.m_Config.RoleID));
        UIManager.Instance.CloseUI(ComDef.LuckyUITask);
        Game.App.Step(1);
        Assert.Equal((sought.m_Config.RoleID, true), (HeroPage.Hero!.m_RoleID, HeroPage.m_InformationPanel.VisibleInTree));
        Assert.False(UIManager.Instance.IsUIShow(ComDef.HeroDescUITask));
    }

    [Fact]
    public void Skill_points_are_not_bought_twice_if_the_reply_is_late()
    {
        HeroDevelopData hero = OpenHero(2007);
        Owned.m_SkillPoint = 0;
        var answers = new TaskCompletionSource();
        Game.Online.Server.Faults.BeforeSending = () => answers.Task;
        // The player agrees, sees nothing happen and begins again.
        Ask();
        Tap(BootedGame.MessageBox.m_Btn_ok);
        Ask();
        Game.Online.Server.Faults.BeforeSending = null;
        answers.SetResult();
        WaitUntil(() => Owned.m_SkillPoint > 0);
        int points = Owned.m_SkillPoint;
        Tap(BootedGame.MessageBox.m_Btn_ok);
        Assert.Equal((points, 1), (Owned.m_SkillPoint, Owned.m_SkillPointBuyTime));

        void Ask()
        {
            PlayerGame.Player.developModel.HeroSkillLevelUp(hero.m_Uid, hero.m_SkillList[0].m_SkillID);
            Game.App.Step(0.8);
        }
    }

    private static void Slide(Slider slider, int count)
    {
        slider.Value = count;
        slider.Changed.Raise(slider);
    }

    private static RoleDraugListConfig DraugOf(int stars) =>
        ConfigDataMgr.Instance.RoleDraugListConfigs.Value!.Values.First(draug => draug.Star == stars);
}
