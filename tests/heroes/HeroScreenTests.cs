using System.Text.RegularExpressions;
using Common;
using Develop;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The screens of heroes and soldiers, tapped as a player would, with the local server behind them.</summary>
[Collection("Game")]
public sealed class HeroScreenTests : IDisposable
{
    private readonly MainScreenGame _game = new(game =>
    {
        game.Save.User.level = 30;
        foreach (int role in (int[])[2005, 2006, 2007, 2008]) game.GiveHero(role);
        foreach (Hero hero in game.Save.Heroes.Where(hero => hero.mHeroId is 2006 or 2007))
            (hero.qualityLevel, hero.level) = (3, 10);
        // The first quality ends here.
        game.Save.Heroes.Find(hero => hero.mHeroId == 2005)!.level = 10;
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_MONEY, 1_000_000);
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 1000);
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_RINSE_POINTS, 1000);
        foreach (ItemListConfig item in game.Config.ItemListConfigs.Value!.Values)
            if (item.HeroExp > 0 || item.DraugExp > 0 || item.ItemID == GrowthRules.InheritanceCard
                || item.Type == (int)ItemBase.ItemType.HeroPart)
                game.GiveItem(item.ItemID, 300);
        foreach (int soldier in game.Config.SoldierListConfigs.Value!.Keys.Take(2)) game.GiveSoldier(soldier, 3);
    });

    private static DevelopDataMgr Owned => PlayerGame.Owned;
    private UI_TeamPanel Bag => Panel<UI_TeamPanel>(ComDef.DevelopUITask);
    private UI_HeroInfoPanel Page => Panel<UI_HeroInfoPanel>(ComDef.HeroInfoUITask);

    public HeroScreenTests()
    {
        UIManager.Instance.Open(ComDef.DevelopUITask, push: true);
        _game.App.Step(0.8);
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_hero_learns_what_the_screen_promised_and_pays_once()
    {
        HeroDevelopData hero = Open(2008);
        Tap(Page.m_InformationPanel.m_BtnUpgrade);
        var lesson = Panel<UI_HeroLevelUpPanel>(ComDef.HeroLvUpUITask);
        // Who has chosen something and left begins anew.
        Tap(lesson.m_BtnAdd);
        Tap(lesson.m_Btn_Close);
        Tap(Page.m_InformationPanel.m_BtnUpgrade);
        Assert.False(lesson.m_BtnLevelUp.Enabled);
        for (int i = 0; i < 3; i++) Tap(lesson.m_BtnAdd);
        long coins = PlayerContext.UserBase.Coin;
        int exp = hero.m_Exp, worth = 3 * int.Parse(((UI_ItemCell)lesson.m_ExpItemList.Item(0)!).m_LabeText.Text);
        int price = ConfigDataMgr.Instance.HeroLevels(hero.m_Rating, hero.m_Quality).Price(exp, exp + worth);
        Assert.Contains($"]{price}[", lesson.m_Price.Text);
        int power = Power(), level = hero.m_Level;
        long attack = Attack();
        (string levels, string brings) = (lesson.m_LevelInfo.Text, lesson.m_Brings.Text);

        _game.Tap(lesson.m_BtnLevelUp);
        _game.Tap(lesson.m_BtnLevelUp);
        Until(() => !UIManager.Instance.IsUIShow(ComDef.HeroLvUpUITask));
        Assert.Equal((exp + worth, coins - price), (hero.m_Exp, PlayerContext.UserBase.Coin));
        Assert.StartsWith($"Lv.  {hero.m_Level}/", Page.m_InformationPanel.m_Level.Text);
        Assert.Contains($"(+{hero.m_Level - level})", levels);
        Assert.Contains($"+{Attack() - attack} ", brings);

        // The page counts from what the hero was to what he is.
        Assert.InRange(Power(), power, hero.m_Power - 1);
        _game.App.Step(1);
        Assert.Equal(hero.m_Power, Power());

        int Power() => int.Parse(Page.m_InformationPanel.m_PowerValue.Text);
        long Attack() => hero.GetPorp(FightPropertyType.Attack)!._value;
    }

    [Fact]
    public void The_quick_way_leads_a_hero_and_his_draug_to_the_chosen_level()
    {
        HeroDevelopData hero = Open(2007);
        HeroDraugData draug = hero.m_HeroDraugList[0];
        Tap(Page.m_InformationPanel.m_BtnUpgrade);
        Lead(Panel<UI_HeroLevelUpPanel>(ComDef.HeroLvUpUITask).m_BtnFastUse, () => (hero.m_Level, hero.m_Exp));
        UIManager.Instance.CloseUI(ComDef.HeroLvUpUITask);
        Tap(Page.m_BtnDraug);
        Tap(Page.m_DraugListPanel.m_BtnLevelUpAlone);
        Lead(Panel<UI_DraugLevelUpPanel>(ComDef.DraugLvUpUITask).m_BtnFastUse, () => (draug.m_Level, draug.m_TotalExp));

        void Lead(Button quick, Func<(int Level, int Exp)> standing)
        {
            (int level, int exp) = standing();
            Tap(quick);
            var way = Panel<UI_FastLvUpPanel>(ComDef.FastLvUpUITask);
            foreach (Button step in (Button[])[way.m_BtnAdd, way.m_BtnAdd, way.m_BtnMinus]) Tap(step);
            Assert.Equal($"{level + 2}", way.m_CurrNum.Text);
            int held = PlayerGame.Player.AllItems.Sum(item => item.Count);
            int used = way.m_ExpItemList.Children.Sum(cell => Number(((UI_ItemCell)cell).m_Count));
            Buy(way.m_BtnUse, way.m_Price, () => standing().Exp > exp);
            Assert.Equal((level + 2, held - used), (standing().Level, PlayerGame.Player.AllItems.Sum(item => item.Count)));
            Assert.Contains($"{standing().Exp - exp}", way.m_ExpInfo.Text);
        }
    }

    [Fact]
    public void Each_page_shows_its_own_hero_in_the_order_of_the_cards()
    {
        List list = Bag.m_HeroListPanel.m_HeroList;
        string[] cards = [.. Enumerable.Range(0, Owned.GetHeroCount()).Select(i => ((UI_HeroCard)list.Item(i)!).m_Name.Text)];
        Tap(Bag.HeroAt(0)!);
        UI_Information told = Page.m_InformationPanel;
        foreach (string name in cards)
        {
            HeroDevelopData hero = Page.Hero!;
            Assert.Equal((name, name), (hero.m_Name, Page.m_HeroInfo.m_Name.Text));
            Assert.Equal(
                [hero.m_Power, .. HeroDevelopData.MainTypes.Select(type => (int)hero.GetPorp(type)!._value)],
                new[] { told.m_PowerValue, told.m_ATKValue, told.m_DEFValue, told.m_HPValue }.Select(Number));
            Tap(Page.m_BtnRight);
        }
        Assert.Equal(cards[0], Page.m_HeroInfo.m_Name.Text);
        Tap(Page.m_BtnLeft);
        Assert.Equal(cards[^1], Page.m_HeroInfo.m_Name.Text);

        // All about him stands on a page of its own.
        Tap(told.m_BtnDesc);
        var more = (UI_PropDescCell)Panel<UI_HeroDescPanel>(ComDef.HeroDescUITask).m_DescInfo.m_DescList.ChildAt(0);
        Assert.Equal(
            new[] { told.m_PowerValue, told.m_ATKValue, told.m_DEFValue, told.m_HPValue }.Select(Number),
            new[] { more.m_PowerValue, more.m_AttackValue, more.m_DefenseValue, more.m_LifeValue }.Select(Number));
    }

    [Fact]
    public void A_skill_rises_for_a_point_and_the_price_that_stands_there()
    {
        HeroDevelopData hero = Open(2007);
        Tap(Page.m_BtnSkill);
        UI_SkillList skills = Page.m_SkillListPanel;
        var row = (UI_Skill)skills.m_SkillList.Item(1)!;
        // One that isn't learnt yet says which star brings it.
        var locked = (UI_Skill)skills.m_SkillList.Item(2)!;
        Assert.Equal((false, locked.Skill!.m_UnlockStar), (locked.m_LevelUpGroup.Visible, Number(locked.m_UnlockTips)));
        int points = Owned.m_SkillPoint;
        Buy(row.m_BtnLevelUp, row.m_Price, () => hero.m_SkillList[1].m_Level == 2);
        Assert.StartsWith($"{points - 1} (", skills.m_SkillPoint.Text);
        Assert.Equal("2", row.m_SkillCell.m_SkillCellIcon.m_Level.Text);
        string wait = skills.m_SkillPoint.Text;
        _game.App.Step(2);
        Assert.NotEqual(wait, skills.m_SkillPoint.Text);

        Owned.m_SkillPoint = 0;
        Tap(row.m_BtnLevelUp);
        var question = Panel<UI_PopUpPanel>(ComDef.PopUpPanel);
        int diamonds = PlayerContext.UserBase.Diamond;
        Tap(question.m_Btn_ok);
        Until(() => Owned.m_SkillPoint > 0);
        Assert.Contains($"{diamonds - PlayerContext.UserBase.Diamond} ", question.m_msg.Text);
        Assert.Equal(2, hero.m_SkillList[1].m_Level);
    }

    [Fact]
    public void A_bond_grows_with_the_stars_of_the_friend_whom_it_names()
    {
        HeroDevelopData hero = Open(2007);
        Tap(Page.m_InformationPanel.m_BtnRelation);
        var bond = (UI_RelationInfoCell)Panel<UI_RelationPanel>(ComDef.RelationUITask).m_ItemList.Item(1)!;
        Assert.Contains(" I[", bond.m_NameLevel.Text);
        HeroDevelopData friend = Owned.GetHeroData().Values.Single(other => bond.m_RelationInfo.Text.Contains(other.m_Name));
        int needed = Number(bond.m_LevelUpTips);
        Assert.InRange(needed, friend.m_Stars + 1, friend.m_TopStars);
        long life = Life();
        while (friend.m_Stars < needed)
        {
            Assert.Equal((true, life), (bond.m_NameLevel.Text.Contains(" I["), Life()));
            int stars = friend.m_Stars;
            PlayerGame.Player.developModel.HeroUpStar(friend.m_Uid);
            Until(() => friend.m_Stars > stars);
            _game.App.Step();
        }
        Assert.Contains(" II[", bond.m_NameLevel.Text);
        Assert.InRange(Life(), life + 1, long.MaxValue);

        long Life() => hero.GetPorp(FightPropertyType.Life)!._value;
    }

    [Fact]
    public void The_next_quality_takes_what_its_offer_lists()
    {
        // Who wears all but lacks levels is led to them.
        foreach (EquipmentData slot in Open(2008).m_EquipmentList) slot.m_Equiped = true;
        Tap(Page.m_InformationPanel.m_BtnQualityUp);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.DevelopEquipmentUITask));
        UI_CanQuickQualityUp offer = Panel<UI_EquipmentPanel>(ComDef.DevelopEquipmentUITask).m_CanQuickQualityUp;
        Tap(offer.m_BtnQualityUp);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.HeroLvUpUITask));
        UIManager.Instance.CloseUI(ComDef.HeroLvUpUITask);
        Tap(offer.m_Btn_Close);
        Tap(Page.m_BtnBack);

        HeroDevelopData hero = Open(2005);
        int power = hero.m_Power;
        Tap(Page.m_InformationPanel.m_BtnQualityUp);
        Dictionary<int, int> left = offer.m_ItemList.Children.Cast<UI_ItemCell>()
            .ToDictionary(cell => cell._configId, cell => Held(cell._configId) - Number(cell.m_Count));
        Assert.NotEmpty(left);
        Buy(offer.m_BtnQualityUp, offer.m_Price, () => hero.m_Quality == 1);
        Assert.All(left, item => Assert.Equal(item.Value, Held(item.Key)));

        Until(() => UIManager.Instance.IsUIShow(ComDef.QualityStarSuccUITask));
        _game.App.Step(3);
        var row = (UI_BuildingLvUpListItem)Panel<UI_SuccessPanel>(ComDef.QualityStarSuccUITask).m_ItemList.Item(0)!;
        Assert.Equal((power, hero.m_Power), (Number(row.m_Before), Number(row.m_After)));

        static int Held(int item) => PlayerGame.Player.GetItemNumByConfigID(item);
    }

    [Fact]
    public void A_new_star_is_celebrated_and_marks_the_skill_that_it_opens()
    {
        HeroDevelopData hero = Open(2007);
        int opening = hero.m_SkillList.Find(skill => !skill.m_UnlockState)!.m_UnlockStar;
        Tap(Page.m_BtnRiseStar);
        while (hero.m_Stars < opening)
        {
            int stars = hero.m_Stars, coins = PlayerContext.UserBase.Coin, fragments = hero.FragmentNum;
            (string price, string needed) = (Plain(Page.m_RiseStarPanel.m_Price), Plain(Page.m_RiseStarPanel.m_Experience));
            _game.Tap(Page.m_RiseStarPanel.m_BtnStarUp);
            Until(() => hero.m_Stars > stars);
            Assert.Equal(
                (price, needed), ($"{coins - PlayerContext.UserBase.Coin}", $"{fragments}/{fragments - hero.FragmentNum}"));
            _game.App.Step(0.1);
            Assert.True(((UI_WinStar)Page.m_RiseStarPanel.m_StarList.ChildAt(stars)).m_WinStar.Playing);
            _game.Tap(Page.m_RiseStarPanel.m_BtnStarUp);
            Until(() => UIManager.Instance.IsUIShow(ComDef.QualityStarSuccUITask));
            Assert.Equal(stars + 1, hero.m_Stars);
            _game.App.Step(3);
            var summary = Panel<UI_SuccessPanel>(ComDef.QualityStarSuccUITask);
            Assert.Equal(
                hero.m_Stars == opening, summary.m_ItemList.Children.Any(row => row is UI_SkillUnlockItem { Visible: true }));
            Tap(summary.m_PopupBtn);
        }
        Assert.True(Page.m_BtnSkill.m_New.Visible);
        Tap(Page.m_BtnSkill);
        Assert.Single(Page.m_SkillListPanel.m_SkillList.Children, row => ((UI_Skill)row).m_New.Visible);
    }

    [Fact]
    public void Only_the_confirmed_hero_passes_his_growth_on()
    {
        HeroDevelopData taker = Open(2008);
        Owned.GetHero4RoleId(2006, out HeroDevelopData? giver);
        Owned.GetHero4RoleId(2007, out HeroDevelopData? other);
        // The taker has been luckier with one of his draugs.
        taker.GetDraugData(1)!.UpdateDraugInfo(DraugOf(stars: 4));
        giver!.GetDraugData(1)!.UpdateDraugInfo(DraugOf(stars: 2));
        Tap(Page.m_BtnExtend);
        var extend = Panel<UI_HeroExtendPanel>(ComDef.HeroExtendUITask);
        // Nobody gains from an equal.
        Owned.GetHero4RoleId(2005, out HeroDevelopData? equal);
        Pick(equal!);
        Assert.False(extend.m_ChoosePanel.m_Inner.m_BtnConfirm.Enabled);
        Tap(extend.m_ChoosePanel.m_Inner.m_Btn_Close);
        Pick(giver!);
        // One who fights in a team is given up only after a question.
        giver!.m_FormationList = [2];
        Tap(extend.m_ChoosePanel.m_Inner.m_BtnConfirm);
        Assert.Equal("empty", extend.m_c1.SelectedPage);
        Tap(Panel<UI_PopUpPanel>(ComDef.PopUpPanel).m_Btn_ok);
        Pick(other!);
        Tap(extend.m_ChoosePanel.m_Inner.m_Btn_Close);
        // The giver has no draug that could be lost.
        Assert.DoesNotContain("lost", extend.m_Tips1.Text);
        (string level, string giversLevel) = (extend.m_ToHeroItem.m_AfterLevel.Text, extend.m_FromHeroItem.m_AfterLevel.Text);
        IEnumerable<UI_DraugCell> draugs = extend.m_ToHeroItem.m_AfterDraugList.Children.Cast<UI_DraugCell>();
        Assert.Equal([taker.GetDraugData(0)!.m_DraugStar, 2], draugs.Select(draug => draug.m_DraugIcon.m_StarList.ItemCount));
        int cards = Cards(), price = Number(extend.m_Price);

        Tap(extend.m_BtnExtend);
        Assert.Contains("will lose a draug", Panel<UI_PopUpPanel>(ComDef.PopUpPanel).m_msg.Text);
        Tap(Panel<UI_PopUpPanel>(ComDef.PopUpPanel).m_Btn_ok);
        Until(() => taker.m_Quality == 3);
        Assert.Equal((0, 3), (giver!.m_Quality, other!.m_Quality));
        Assert.Equal((level, giversLevel), ($"Lv.{taker.m_Level}", $"Lv.{giver.m_Level}"));
        Assert.Equal(cards - price, Cards());
        Until(() => UIManager.Instance.IsUIShow(ComDef.CardTipsUITask));

        static int Cards() => PlayerGame.Player.GetItemNumByConfigID(GrowthRules.InheritanceCard);

        void Pick(HeroDevelopData hero)
        {
            Tap(extend.m_FromHeroItem.m_BtnChoose);
            int place = Owned.GetCanExtendHeroList(taker).IndexOf(hero);
            Tap(((UI_HeroExtendChooseItem)extend.m_ChoosePanel.m_Inner.m_HeroListPanel.m_HeroList.Item(place)!).m_HeroIcon);
        }
    }

    [Fact]
    public void A_draug_that_was_paid_for_isnt_lost_by_closing_or_tapping_on()
    {
        HeroDevelopData hero = Open(2007);
        Tap(Page.m_BtnDraug);
        // A slot says which quality opens it.
        Tap(Page.m_DraugListPanel.m_DraugList.ChildAt(3));
        Tap(Page.m_DraugListPanel.m_BtnUnlock);
        Assert.StartsWith(DevelopTexts.Quality(hero.m_HeroDraugList[3].m_UnlockValue), MainScreenGame.Tip);
        Tap(Page.m_DraugListPanel.m_DraugList.ChildAt(1));
        Tap(Page.m_DraugListPanel.m_BtnUnlock);
        var call = Panel<UI_DraugRinsePanel>(ComDef.DraugRinseUITask);
        int points = Points();
        string price = call.m_Price.Text;
        Tap(call.m_BtnUnlock);
        Until(() => call.IsUndecided);
        Assert.EndsWith($"/{points - Points()}", price);
        (string name, string bonus) = (call.m_NewName.Text, call.m_NewProp.Text);

        Tap(call.m_Btn_Close);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.DraugRinseUITask));
        Tap(Panel<UI_PopUpPanel>(ComDef.PopUpPanel).m_Btn_cancel);
        Tap(call.m_BtnReplace);
        Until(() => call.m_BtnRinse.Visible);
        Assert.Equal(EMDraugLockState.Unlocked, hero.m_HeroDraugList[1].m_UnlockState);
        Assert.Equal((name, bonus), (call.m_CurrName.Text, call.m_CurrProp.Text));

        // "Keep Old" comes where he taps to see the next one sooner.
        (float x, float y) = call.m_BtnRinse.LocalToGlobal(60, 36);
        for (int i = 0; i < 12; i++) _game.App.Click(x, y).Step(0.25);
        Assert.Equal((true, 2), (call.IsUndecided, Owned.DraugRinseTime));

        // It still waits where the game has ended before he decided.
        UIManager.Instance.CloseUI(ComDef.DraugRinseUITask);
        Tap(Page.m_DraugListPanel.m_BtnRinse);
        Assert.True(call.IsUndecided);
        _game.App.Step(1);
        // No better one is given up without a question.
        hero.m_HeroDraugList[1].UpdateDraugInfo(DraugOf(stars: 5));
        Tap(call.m_BtnReplace);
        Tap(Panel<UI_PopUpPanel>(ComDef.PopUpPanel).m_Btn_cancel);
        Assert.True(call.IsUndecided);
        Tap(call.m_BtnCancel);
        Tap(call.m_Btn_Close);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.DraugRinseUITask));

        static int Points() => PlayerGame.Player.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_RINSE_POINTS);
    }

    [Fact]
    public void No_more_fragments_are_exchanged_than_all_stars_take()
    {
        HeroDevelopData hero = Open(2007);
        _game.Online.Server.Edit(game => game.GiveItem(GrowthRules.UniversalFragment, 5000));
        _game.Online.Ask<Server.GetItemListReply>(new Client.ClientMessage { getItemList = new() });
        UIManager.Instance.Open(ComDef.FragmentExchangeUITask, push: false, ("Exchange", hero.m_Uid));
        _game.App.Step(0.8);
        var exchange = Panel<UI_FragmentExchangePanel>(ComDef.FragmentExchangeUITask);
        exchange.Choose(int.MaxValue);
        Tap(exchange.m_BtnExchange);
        Tap(Panel<UI_PopUpPanel>(ComDef.PopUpPanel).m_Btn_ok);
        int all = ConfigDataMgr.Instance.GetRoleStarUpConfigByRoleIDStar(hero.m_RoleID, hero.m_TopStars)!.TotalFragment;
        Until(() => hero.FragmentNum == all - hero.m_StarUpConfig!.TotalFragment);
    }

    [Fact]
    public void A_hero_to_be_found_comes_for_the_fragments_that_his_page_asks_for()
    {
        RoleListConfig sought = Owned.NotOwnedInOrder[0].m_Config;
        Hold(new IntInt(sought.FragmentID, 0));
        Tap(Card().m_HeroCard);
        var sheet = Panel<UI_HeroDescPanel>(ComDef.HeroDescUITask);
        string asked = Plain(sheet.m_DescInfo.m_Experience);
        Assert.StartsWith("0/", asked);
        int needed = int.Parse(asked[2..]);
        Tap(sheet.m_BtnBackNoHero);

        Hold(new IntInt(sought.FragmentID, needed - 1));
        Assert.False(Card().m_BtnCompose.Visible);
        Hold(new IntInt(sought.FragmentID, needed));
        Tap(Card().m_BtnCompose);
        Until(() => Owned.HasHero(sought.RoleID));
        Assert.Equal(0, PlayerGame.Player.GetItemNumByConfigID(sought.FragmentID));

        UI_HeroCard Card() => (UI_HeroCard)Bag.HeroOf(sought.RoleID)!;
    }

    [Fact]
    public void The_quick_way_to_a_star_exchanges_the_fragments_that_are_missing()
    {
        HeroDevelopData hero = Open(2007);
        int stars = hero.m_Stars, lacking = hero.StarUpFragmentNeeds - 3, price = lacking * hero.m_FragmentExchangeRate;
        Hold(new(hero.m_FragmentID, 3), new(GrowthRules.UniversalFragment, price));
        Tap(Page.m_BtnRiseStar);
        Tap(Page.m_RiseStarPanel.m_BtnExchange);
        var exchange = Panel<UI_FragmentExchangePanel>(ComDef.FragmentExchangeUITask);
        Assert.Equal(price, Number(exchange.m_StarFragments));
        Buy(exchange.m_BtnQuickStarUp, exchange.m_StarCoins, () => hero.m_Stars == stars + 1);
        Assert.Equal((0, 0), (hero.FragmentNum, PlayerGame.Player.GetItemNumByConfigID(GrowthRules.UniversalFragment)));
    }

    [Fact]
    public void What_a_quality_lacks_leads_to_the_way_to_make_it()
    {
        Open(2007);
        Tap(Page.m_InformationPanel.m_BtnQualityUp);
        var equipment = Panel<UI_EquipmentPanel>(ComDef.DevelopEquipmentUITask);
        UI_EquipmentCompose way = equipment.m_EquipmentCompose;
        Assert.False(way.Shown);
        Tap(((UI_ItemCell)equipment.m_NoQuickQualityUp.m_ItemList.Item(0)!).m_BtnBG);
        Assert.True(way.Shown);

        // Back leads up to what is missing, and all that is missing to the next quality.
        Tap(way.m_BtnCancel);
        Assert.Equal((false, true), (way.Shown, equipment.m_NoQuickQualityUp.Shown));
        Tap(((UI_ItemCell)equipment.m_NoQuickQualityUp.m_ItemList.Item(0)!).m_BtnBG);
        _game.Online.Server.Edit(game =>
        {
            foreach (ItemListConfig item in game.Config.ItemListConfigs.Value!.Values)
                if (item.Type == (int)ItemBase.ItemType.EquipPart) game.GiveItem(item.ItemID, 300);
        });
        _game.Online.Ask<Server.GetItemListReply>(new Client.ClientMessage { getItemList = new() });
        _game.App.Step();
        Assert.Equal((false, true), (way.Shown, equipment.m_CanQuickQualityUp.Shown));
        Tap(equipment.m_CanQuickQualityUp.m_Btn_Close);
        Tap(Page.m_BtnBack);

        // A beginner has all that he needs: the same screen offers the next quality.
        Open(2008);
        Tap(Page.m_InformationPanel.m_BtnQualityUp);
        Assert.True(equipment.m_CanQuickQualityUp.Shown);
        Assert.False(way.Shown);
    }

    [Fact]
    public void A_piece_is_made_for_the_price_that_stands_there_and_put_on()
    {
        HeroDevelopData hero = Open(2007);
        EquipmentData slot = hero.m_EquipmentList[0];
        List<IntInt> recipe =
            CityUtil.GetIntInt(ConfigDataMgr.Instance.GetEquipmentComposeConfigByID(slot.m_EquipmentID)!.CompoundList);
        Hold([.. recipe]);
        PlayerGame.Player.developModel.OpenEquipmentInfo(hero.m_Uid, slot);
        _game.App.Step(0.8);
        var equipment = Panel<UI_EquipmentPanel>(ComDef.DevelopEquipmentUITask);
        Tap(equipment.m_EquipmentInfo.m_BtnCompose);
        UI_EquipmentCompose way = equipment.m_EquipmentCompose;
        Assert.Equal(
            recipe.Select(part => $"{part.m_Value}/{part.m_Value}"),
            way.m_ComposeItemList.Children.Select(part => Plain(((UI_ComposeEquipItem)part).m_ItemCell.m_Count)));
        // A material leads on to what it is made of, and the row above back again.
        Tap(((UI_ComposeEquipItem)way.m_ComposeItemList.Item(0)!).m_ItemCell.m_BtnBG);
        Assert.Equal(2, way.m_GuideItemList.ItemCount);
        Tap(((UI_ItemCell)way.m_GuideItemList.Item(0)!).m_BtnBG);

        Buy(way.m_BtnCompose, way.m_Price, () => equipment.m_EquipmentInfo.m_BtnEquip.Enabled);
        Assert.All(recipe, part => Assert.Equal(0, PlayerGame.Player.GetItemNumByConfigID(part.m_Key)));
        int power = hero.m_Power;
        Tap(equipment.m_EquipmentInfo.m_BtnEquip);
        Until(() => slot.m_Equiped);
        Assert.InRange(hero.m_Power, power + 1, int.MaxValue);
    }

    [Fact]
    public void Who_lacks_coins_or_rinse_points_is_led_to_where_they_come_from()
    {
        foreach (CurrencyBase currency in PlayerContext.Instance.AllCurrency) currency.Num = 1;
        HeroDevelopData hero = Open(2007);
        int stars = hero.m_Stars;
        Tap(Page.m_BtnRiseStar);
        Tap(Page.m_RiseStarPanel.m_BtnStarUp);
        var ways = Panel<UI_AccessPanel>(ComDef.GetItemUITask);
        Assert.Equal(["Campaign", "Daily Trials", "Shop"], Ways());
        Tap(ways.m_buttonClose);

        Tap(Page.m_BtnDraug);
        Tap(Page.m_DraugListPanel.m_DraugList.ChildAt(1));
        Tap(Page.m_DraugListPanel.m_BtnUnlock);
        Tap(Panel<UI_DraugRinsePanel>(ComDef.DraugRinseUITask).m_BtnUnlock);
        Assert.Equal(["Daily Trials"], Ways());
        Assert.Equal((stars, EMDraugLockState.NeedUnlock), (hero.m_Stars, hero.m_HeroDraugList[1].m_UnlockState));

        // The way leads out of the screens that lie above the hero's page.
        Tap(((UI_AccessCell)ways.m_GetItemList.Item(0)!).m_Goto);
        Assert.Equal((false, false), (Page.Shown, UIManager.Instance.IsUIShow(ComDef.DraugRinseUITask)));

        IEnumerable<string> Ways() => ways.m_GetItemList.Children.Select(way => ((UI_AccessCell)way).m_Name.Text);
    }

    [Fact]
    public void The_ways_to_an_item_lie_over_the_page_that_asked_for_them()
    {
        UIManager screens = UIManager.Instance;
        PlayerGame.Player.developModel.OpenGetItem(Owned.HeroesInOrder[0].m_FragmentID, 5);
        var ways = Panel<UI_AccessPanel>(ComDef.GetItemUITask);
        Tap(ways.m_GetItemList.Children.Cast<UI_AccessCell>().First(way => way.m_Name.Text == "Lucky Draw").m_Goto);
        Assert.Equal((true, false), (screens.IsUIShow(ComDef.LuckyUITask), ways.Shown));
        screens.CloseUI(ComDef.LuckyUITask);
        _game.App.Step(1);
        Assert.True(ways.Shown);

        PlayerGame.Player.developModel.OpenHasSoldierInfo(Owned.SoldiersInOrder[0].m_Uid);
        _game.App.Step(1);
        Assert.False(ways.Shown);
        screens.CloseAllOverMain();
        Assert.False(screens.IsUIShow(ComDef.GetItemUITask));
    }

    [Fact]
    public void Who_finds_a_hero_on_the_way_comes_back_to_his_page()
    {
        DevelopModel model = PlayerGame.Player.developModel;
        NotOwnedHeroData sought = Owned.NotOwnedInOrder[0];
        model.OpenNoHeroInfo(sought);
        UIManager.Instance.Open(ComDef.LuckyUITask, push: true);
        model.OnHeroCompose(sought);
        Until(() => Owned.HasHero(sought.m_Config.RoleID));
        UIManager.Instance.CloseUI(ComDef.LuckyUITask);
        _game.App.Step(1);
        Assert.Equal((sought.m_Config.RoleID, true), (Page.Hero!.m_RoleID, Page.m_InformationPanel.Shown));
        Assert.False(UIManager.Instance.IsUIShow(ComDef.HeroDescUITask));
    }

    [Fact]
    public void Skill_points_never_cost_more_than_the_question_said()
    {
        HeroDevelopData hero = Open(2007);
        Owned.m_SkillPoint = 0;
        var answers = new TaskCompletionSource();
        _game.Online.Server.Faults.BeforeSending = () => answers.Task;
        // The player agrees, sees nothing happen and begins again.
        Ask();
        Tap(Panel<UI_PopUpPanel>(ComDef.PopUpPanel).m_Btn_ok);
        Ask();
        _game.Online.Server.Faults.BeforeSending = null;
        answers.SetResult();
        Until(() => Owned.m_SkillPoint > 0);
        int points = Owned.m_SkillPoint;
        Tap(Panel<UI_PopUpPanel>(ComDef.PopUpPanel).m_Btn_ok);
        Assert.Equal((points, 1), (Owned.m_SkillPoint, Owned.m_SkillPointBuyTime));

        void Ask()
        {
            PlayerGame.Player.developModel.HeroSkillLevelUp(hero.m_Uid, hero.m_SkillList[0].m_SkillID);
            _game.App.Step(0.8);
        }
    }

    [Fact]
    public void Soldiers_give_up_their_names_for_a_star()
    {
        Tap(Bag.m_BtnSoldier);
        // One whose only comrade fights in a team gets none.
        SoldierDevelopData fighter = Owned.SoldiersInOrder.Find(one => one is { m_FormationList.Count: > 0, SameSoldierNum: 1 })!;
        PlayerGame.Player.developModel.OnClickSoldierStarUp(fighter.SameSoldierList[0].m_Uid);
        _game.App.Step(0.8);
        var choice = Panel<UI_SoldierStarUpChoosePanel>(ComDef.SoldierStarUpUITask);
        Tap(((UI_SoldierCardSmall)choice.m_ItemList.Item(0)!).m_BtnBG);
        Assert.False(choice.m_BtnStarUp.Enabled);
        Tap(choice.m_Btn_Close);

        SoldierDevelopData soldier = Owned.SoldiersInOrder.Find(one => one.SameSoldierEnough && one.m_FormationList.Count == 0)!;
        Tap(Bag.SoldierAt(Owned.SoldiersInOrder.IndexOf(soldier))!);
        var page = Panel<UI_SoldierInfoPanel>(ComDef.SoldierInfoUITask);
        Tap(page.m_BtnRiseStar);
        Tap(page.m_RiseStarPanel.m_BtnStarUp);
        int comrades = soldier.SameSoldierNum;
        foreach (Node card in choice.m_ItemList.Children.ToList()) Tap(((UI_SoldierCardSmall)card).m_BtnBG);
        Assert.True(choice.m_BtnStarUp.Enabled);
        int needed = soldier.StarUpSameSoldierNeeds;
        Buy(choice.m_BtnStarUp, choice.m_Price, () => UIManager.Instance.IsUIShow(ComDef.QualityStarSuccUITask));
        Assert.Equal((2, comrades - needed), (soldier.m_Stars, soldier.SameSoldierNum));
    }

    [Fact]
    public void Trained_soldiers_are_used_up_only_after_a_question()
    {
        SoldierDevelopData soldier = Owned.SoldiersInOrder[0];
        List<SoldierDevelopData> others = Owned.TeachersFor(soldier.m_Uid);
        foreach (SoldierDevelopData other in others) other.AddExp(other.m_LevelUpExp);
        // He has learned much already, and lacks next to nothing for another level.
        soldier.AddExp(ConfigDataMgr.Instance.SoldierLevels(soldier.m_Rating).StartOf(20) - 1);
        UIManager.Instance.Open(ComDef.SoldierFastLvUpUITask, push: false, ("LvUp", soldier.m_Uid));
        _game.App.Step(0.8);
        Tap(Panel<UI_SoldierFastLvUpPanel>(ComDef.SoldierFastLvUpUITask).m_BtnUse);
        Assert.Equal(others.Count, Owned.TeachersFor(soldier.m_Uid).Count);
        Tap(Panel<UI_PopUpPanel>(ComDef.PopUpPanel).m_Btn_ok);
        Until(() => soldier.m_Level >= 20);
        Assert.Equal(others.Count - 1, Owned.TeachersFor(soldier.m_Uid).Count);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.SoldierFastLvUpUITask));
    }

    [Fact]
    public void A_soldier_learns_from_those_who_were_chosen_and_his_card_tells_it()
    {
        SoldierDevelopData soldier = Owned.SoldiersInOrder[0];
        PlayerGame.Player.developModel.OpenHasSoldierInfo(soldier.m_Uid);
        _game.App.Step(0.8);
        string[] before = Card(soldier);
        var page = Panel<UI_SoldierInfoPanel>(ComDef.SoldierInfoUITask);
        Tap(page.m_InformationPanel.m_BtnLevelUp);
        var lesson = Panel<UI_SoldierLevelUpPanel>(ComDef.SoldierLvUpUITask);
        List<SoldierDevelopData> others = Owned.TeachersFor(soldier.m_Uid);
        foreach (int chosen in (int[])[0, 1, 2, 1]) Tap(((UI_SoldierCardSmall)lesson.m_ItemList.Item(chosen)!).m_BtnBG);
        string levels = lesson.m_LevelInfo.Text;
        Buy(lesson.m_BtnLevelUp, lesson.m_Price, () => soldier.m_Exp > 0);
        Assert.Equal([others[1], .. others[3..]], Owned.TeachersFor(soldier.m_Uid));
        Assert.Contains($"(+{soldier.m_Level - 1})", levels);
        Assert.StartsWith($"Lv.  {soldier.m_Level}/", page.m_InformationPanel.m_Level.Text);
        string[] after = Card(soldier);
        Assert.Equal((before.Length, false), (after.Length, before.SequenceEqual(after)));

        string[] Card(SoldierDevelopData shown)
        {
            CardTips.UI_CardTipsPanel.Open(shown);
            _game.App.Step(0.8);
            List bonuses = Panel<CardTips.UI_CardTipsPanel>(ComDef.CardTipsUITask).m_SoldierCard.m_AttributesList;
            UIManager.Instance.CloseUI(ComDef.CardTipsUITask);
            return [.. bonuses.Children.Select(row => ((CardTips.UI_Attributes)row).m_Property1.Text)];
        }
    }

    private static RoleDraugListConfig DraugOf(int stars) =>
        ConfigDataMgr.Instance.RoleDraugListConfigs.Value!.Values.First(draug => draug.Star == stars);

    private HeroDevelopData Open(int role)
    {
        Tap(Bag.HeroOf(role)!);
        return Page.Hero!;
    }

    private static T Panel<T>(string screen) where T : Component =>
        (T)UIManager.Instance.GetTaskBaseByName(screen)!.mWindow!.Content!;

    /// <summary>Lets the player hold just so many of some items.</summary>
    private void Hold(params IntInt[] items)
    {
        _game.Online.Server.Edit(game =>
        {
            foreach (IntInt item in items)
            {
                game.Save.Items.RemoveAll(held => held.configId == item.m_Key);
                game.GiveItem(item.m_Key, item.m_Value);
            }
        });
        _game.Online.Ask<Server.GetItemListReply>(new Client.ClientMessage { getItemList = new() });
        _game.App.Step();
    }

    /// <summary>
    /// Taps what costs coins. Without any the player is shown where they come from; with them he pays what stands there.
    /// </summary>
    private void Buy(Node button, Text price, Func<bool> isDone)
    {
        string said = Plain(price);
        int coins = PlayerContext.UserBase.Coin;
        Own(0);
        Tap(button);
        Assert.Equal((true, false), (UIManager.Instance.IsUIShow(ComDef.GetItemUITask), isDone()));
        UIManager.Instance.CloseUI(ComDef.GetItemUITask);
        Own(coins);
        _game.App.Step(0.8);
        Tap(button);
        Until(isDone);
        Assert.Equal(CityUtil.GetFixedResourcesNum(coins - PlayerContext.UserBase.Coin), said);

        static void Own(int coins) =>
            PlayerGame.Player.UpdateCurrency4Server(new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_MONEY, num = coins });
    }

    /// <summary>A text without its colours.</summary>
    private static string Plain(Text text) => Regex.Replace(text.Text, @"\[.*?\]", "");

    private static int Number(Text text) => int.Parse(Regex.Match(Plain(text), @"\d+").Value);

    private void Until(Func<bool> condition) => _game.Online.Until(condition);

    private void Tap(Node node)
    {
        _game.Tap(node);
        _game.App.Step(0.8);
    }
}
