using System.Text.RegularExpressions;
using Common;
using Develop;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests of everything that uses up items: promotions, stars, crafting, and calling new heroes.</summary>
[Collection("Game")]
public sealed class HeroMaterialTests : HeroScreens
{
    [Fact]
    public void Quick_promotion_uses_up_the_listed_items_and_coins()
    {
        // Who wears all but lacks levels is led to them.
        foreach (EquipmentData slot in OpenHero(2008).m_EquipmentList) slot.m_Equiped = true;
        Tap(HeroPage.m_InformationPanel.m_BtnQualityUp);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.DevelopEquipmentUITask));
        UI_CanQuickQualityUp offer = Panel<UI_EquipmentPanel>(ComDef.DevelopEquipmentUITask).m_CanQuickQualityUp;
        Assert.Equal((true, 0), (offer.m_EquipEnoughTips.VisibleInTree, offer.m_ItemList.ItemCount));
        Tap(offer.m_BtnQualityUp);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.HeroLvUpUITask));
        UIManager.Instance.CloseUI(ComDef.HeroLvUpUITask);
        Tap(offer.m_Btn_Close);
        Tap(HeroPage.m_BtnBack);

        HeroDevelopData hero = OpenHero(2005);
        long[] before = Figures();
        Assert.Equal("quality", HeroPage.m_InformationPanel.m_next.SelectedPage);
        Tap(HeroPage.m_InformationPanel.m_BtnQualityUp);
        Dictionary<int, int> left = offer.m_ItemList.Children.Cast<UI_ItemCell>()
            .ToDictionary(cell => cell._configId, cell => Held(cell._configId) - ReadNumber(cell.m_Count));
        Assert.NotEmpty(left);
        string brings = PlainText(offer.m_WarningTips);
        BuyWithCoins(offer.m_BtnQualityUp, offer.m_Price, () => hero.m_Quality == 1);
        Assert.All(left, item => Assert.Equal(item.Value, Held(item.Key)));
        Assert.Contains($"{hero.m_TopLevel}", brings);
        Assert.Equal(EMDraugLockState.NeedUnlock, hero.m_HeroDraugList[1].m_UnlockState);
        Assert.Contains("draug", brings);

        WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.QualityStarSuccUITask));
        Game.App.Step(3);
        Assert.Equal(
            [.. new[] { "Power", "Attack", "Defense", "Life" }.Zip(before, Figures())],
            Panel<UI_SuccessPanel>(ComDef.QualityStarSuccUITask).m_ItemList.Children.Cast<UI_BuildingLvUpListItem>()
                .Select(row => (row.m_Attribute1.Text, (long)ReadNumber(row.m_Before), (long)ReadNumber(row.m_After))));
        // Then his page goes on with him as he is now.
        Tap(Panel<UI_SuccessPanel>(ComDef.QualityStarSuccUITask).m_PopupBtn);
        Assert.StartsWith("Lv.  1/", HeroPage.m_InformationPanel.m_Level.Text);
        // He can be dressed anew.
        Tap(HeroPage.GetSlot(1)!.m_EquipmengIcon);
        Assert.Equal(
            hero.m_EquipmentList[1].m_Name, Panel<UI_EquipmentPanel>(ComDef.DevelopEquipmentUITask).m_EquipmentInfo.m_Name.Text);
        UIManager.Instance.CloseUI(ComDef.DevelopEquipmentUITask);
        Game.App.Step(0.8);
        Tap(HeroPage.m_BtnRight);
        Assert.NotEqual(hero, HeroPage.Hero);

        long[] Figures() => [hero.m_Power, .. Values(hero)];

        static int Held(int item) => PlayerGame.Player.GetItemNumByConfigID(item);
    }

    [Fact]
    public void New_star_is_celebrated_and_unlocks_a_skill()
    {
        HeroDevelopData hero = OpenHero(2007);
        int opening = hero.m_SkillList.Find(skill => !skill.m_UnlockState)!.m_UnlockStar;
        Tap(HeroPage.m_BtnRiseStar);
        while (hero.m_Stars < opening)
        {
            // Just enough is enough.
            if (hero.m_Stars + 1 == opening) SetItems(new IntInt(hero.m_FragmentID, hero.StarUpFragmentNeeds));
            int stars = hero.m_Stars, coins = PlayerContext.UserBase.Coin, fragments = hero.FragmentNum;
            (string price, string needed) = (PlainText(HeroPage.m_RiseStarPanel.m_Price), PlainText(HeroPage.m_RiseStarPanel.m_Experience));
            string brings = HeroPage.m_RiseStarPanel.m_Brings.Text;
            Assert.Equal(stars + 1 == opening, brings.Contains(hero.m_SkillList.Find(skill => !skill.m_UnlockState)!.m_Name));
            Game.Tap(HeroPage.m_RiseStarPanel.m_BtnStarUp);
            WaitUntil(() => hero.m_Stars > stars);
            Assert.Equal(
                (price, needed), ($"{coins - PlayerContext.UserBase.Coin}", $"{fragments}/{fragments - hero.FragmentNum}"));
            Game.App.Step(0.1);
            Assert.True(((UI_WinStar)HeroPage.m_RiseStarPanel.m_StarList.ChildAt(stars)).m_WinStar.Playing);
            Game.Tap(HeroPage.m_RiseStarPanel.m_BtnStarUp);
            WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.QualityStarSuccUITask));
            Assert.Equal(stars + 1, hero.m_Stars);
            Game.App.Step(3);
            var summary = Panel<UI_SuccessPanel>(ComDef.QualityStarSuccUITask);
            Assert.Equal(
                hero.m_Stars == opening, summary.m_ItemList.Children.Any(row => row is UI_SkillUnlockItem { Visible: true }));
            Tap(summary.m_PopupBtn);
        }
        Assert.True(HeroPage.m_BtnSkill.m_New.Visible);
        Tap(HeroPage.m_BtnSkill);
        Assert.Single(HeroPage.m_SkillListPanel.m_SkillList.Children, row => ((UI_Skill)row).m_New.Visible);

        // Beyond the last star there is nothing to buy.
        hero.UpdateHero(new Hero
        {
            heroId = hero.m_Uid, qualityLevel = hero.m_Quality, level = hero.m_Level, starLevel = hero.m_TopStars,
        });
        Tap(HeroPage.m_BtnRiseStar);
        Assert.Equal((false, "MAX"), (HeroPage.m_RiseStarPanel.m_BtnStarUp.VisibleInTree, PlainText(HeroPage.m_RiseStarPanel.m_Experience)));
        Tap(HeroPage.m_RiseStarPanel.m_BtnExchange);
        var exchange = Panel<UI_FragmentExchangePanel>(ComDef.FragmentExchangeUITask);
        Assert.Equal((false, false), (exchange.m_BtnExchange.Enabled, exchange.m_BtnQuickStarUp.Enabled));
    }

    [Fact]
    public void No_more_fragments_are_exchanged_than_the_hero_can_use()
    {
        HeroDevelopData hero = OpenHero(2007);
        Game.Online.Server.Edit(game => game.GiveItem(ProgressionRules.UniversalFragment, 5000));
        Game.Online.Send<Server.GetItemListReply>(new Client.ClientMessage { getItemList = new() });
        UIManager.Instance.Open(ComDef.FragmentExchangeUITask, push: false, ("Exchange", hero.m_Uid));
        Game.App.Step(0.8);
        var exchange = Panel<UI_FragmentExchangePanel>(ComDef.FragmentExchangeUITask);
        exchange.SelectCount(int.MaxValue);
        string price = PlainText(exchange.m_FromItem.m_Count);
        Tap(exchange.m_BtnMinus);
        Assert.NotEqual(price, PlainText(exchange.m_FromItem.m_Count));
        Tap(exchange.m_BtnAdd);
        int held = PlayerGame.Player.GetItemNumByConfigID(ProgressionRules.UniversalFragment);
        Tap(exchange.m_BtnExchange);
        Tap(BootedGame.MessageBox.m_Btn_ok);
        int all = ConfigDataMgr.Instance.GetRoleStarUpConfigByRoleIDStar(hero.m_RoleID, hero.m_TopStars)!.TotalFragment;
        WaitUntil(() => hero.FragmentNum == all - hero.m_StarUpConfig!.TotalFragment);
        Assert.Equal($"{held}/{held - PlayerGame.Player.GetItemNumByConfigID(ProgressionRules.UniversalFragment)}", price);
        Assert.False(exchange.VisibleInTree);
    }

    [Fact]
    public void Missing_hero_can_be_called_for_the_fragments_shown()
    {
        RoleListConfig sought = Owned.SortedNotOwnedHeroes[0].m_Config;
        SetItems(new IntInt(sought.FragmentID, 0));
        // Who can come at once stands before him.
        Assert.NotEqual(sought, Owned.SortedNotOwnedHeroes[0].m_Config);
        Tap(Card().m_BtnGetFragment);
        Assert.Equal(sought.FragmentID, CloseItemSources());
        Tap(Card().m_HeroCard);
        Assert.False(HeroPage.m_InformationPanel.VisibleInTree);
        var sheet = Panel<UI_HeroDescPanel>(ComDef.HeroDescUITask);
        string asked = PlainText(sheet.m_DescInfo.m_Experience);
        Assert.StartsWith("0/", asked);
        Assert.Equal(asked, Card().m_FragmentProgress.m_num.Text);
        Tap(sheet.m_DescInfo.m_BtnGet);
        Assert.Equal(sought.FragmentID, CloseItemSources());
        int needed = int.Parse(asked[2..]);
        int power = ReadNumber(((UI_PropDescCell)sheet.m_DescInfo.m_DescList.ChildAt(0)).m_PowerValue);
        Tap(HeroPage.m_BtnRight);
        Assert.NotEqual(sought.RoleID, HeroPage.Hero!.m_RoleID);
        Tap(sheet.m_BtnBackNoHero);

        SetItems(new IntInt(sought.FragmentID, needed - 1));
        Assert.False(Card().m_BtnCompose.Visible);
        SetItems(new IntInt(sought.FragmentID, needed));
        Tap(Card().m_BtnCompose);
        WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.LuckyObtainTipsUITask));
        Game.App.Step(1);
        Assert.Contains(
            ConfigDataMgr.Instance.GetItemNameByID(sought.RoleID)!,
            Panel<UIPrefab.UI_LuckyObtainTips>(ComDef.LuckyObtainTipsUITask).VisibleText());
        Assert.Equal(0, PlayerGame.Player.GetItemNumByConfigID(sought.FragmentID));
        // He is new until somebody looks at him.
        Assert.True(Owned.GetHero4RoleId(sought.RoleID, out HeroDevelopData? hero) && hero.m_IsNew);
        Assert.Equal(power, hero.m_Power);
        PlayerGame.Player.developModel.OpenHasHeroInfo(hero.m_Uid);
        Assert.False(hero.m_IsNew);

        UI_HeroCard Card() => (UI_HeroCard)Overview.ScrollToHero(sought.RoleID)!;
    }

    [Fact]
    public void Quick_star_exchanges_only_the_missing_fragments()
    {
        HeroDevelopData hero = OpenHero(2007);
        int stars = hero.m_Stars, lacking = hero.StarUpFragmentNeeds - 3, price = lacking * hero.m_FragmentExchangeRate;
        SetItems(new(hero.m_FragmentID, 3), new(ProgressionRules.UniversalFragment, price - 1));
        Tap(HeroPage.m_BtnRiseStar);
        Tap(HeroPage.m_RiseStarPanel.m_BtnStarUp);
        Assert.Equal(hero.m_FragmentID, CloseItemSources());
        Tap(HeroPage.m_RiseStarPanel.m_BtnGet);
        Assert.Equal(hero.m_FragmentID, CloseItemSources());
        Tap(HeroPage.m_RiseStarPanel.m_BtnExchange);
        var exchange = Panel<UI_FragmentExchangePanel>(ComDef.FragmentExchangeUITask);
        Tap(exchange.m_BtnQuickStarUp);
        Assert.Equal(ProgressionRules.UniversalFragment, CloseItemSources());
        SetItems(new IntInt(ProgressionRules.UniversalFragment, price));
        Assert.Equal(price, ReadNumber(exchange.m_StarFragments));
        Assert.StartsWith($"{price}/", PlainText(exchange.m_FromItem.m_Count));
        BuyWithCoins(exchange.m_BtnQuickStarUp, exchange.m_StarCoins, () => hero.m_Stars == stars + 1);
        Assert.Equal((0, 0), (hero.FragmentNum, PlayerGame.Player.GetItemNumByConfigID(ProgressionRules.UniversalFragment)));

        // Who has enough of the hero's own pays with them alone.
        SetItems(new(hero.m_FragmentID, hero.StarUpFragmentNeeds), new(ProgressionRules.UniversalFragment, 1000));
        WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.QualityStarSuccUITask));
        Game.App.Step(3);
        Tap(Panel<UI_SuccessPanel>(ComDef.QualityStarSuccUITask).m_PopupBtn);
        Tap(HeroPage.m_RiseStarPanel.m_BtnExchange);
        Tap(exchange.m_BtnQuickStarUp);
        WaitUntil(() => hero.m_Stars == stars + 2);
        Assert.Equal((0, 1000), (hero.FragmentNum, PlayerGame.Player.GetItemNumByConfigID(ProgressionRules.UniversalFragment)));
    }

    [Fact]
    public void Promotion_screen_shows_how_to_craft_missing_items()
    {
        OpenHero(2007);
        // The slot that he looked at before has nothing to do with it.
        Tap(((UI_EquipmentItem)HeroPage.GetSlot(0)!).m_EquipmengIcon);
        var equipment = Panel<UI_EquipmentPanel>(ComDef.DevelopEquipmentUITask);
        Tap(equipment.m_EquipmentInfo.m_Btn_Close);
        Tap(HeroPage.m_InformationPanel.m_BtnQualityUp);
        UI_EquipmentCompose way = equipment.m_EquipmentCompose;
        Assert.False(way.VisibleInTree);
        for (int i = 0; i < 2; i++)
        {
            Tap(((UI_ItemCell)equipment.m_NoQuickQualityUp.m_ItemList.Item(i)!).m_BtnBG);
            Assert.True(way.VisibleInTree);

            // Back leads up to what is missing, and all that is missing to the next quality.
            Tap(way.m_BtnCancel);
            Assert.Equal((false, true), (way.VisibleInTree, equipment.m_NoQuickQualityUp.VisibleInTree));
        }
        Tap(((UI_ItemCell)equipment.m_NoQuickQualityUp.m_ItemList.Item(0)!).m_BtnBG);
        Game.Online.Server.Edit(game =>
        {
            foreach (ItemListConfig item in game.Config.ItemListConfigs.Value!.Values)
                if (item.Type == (int)ItemBase.ItemType.EquipPart) game.GiveItem(item.ItemID, 300);
        });
        Game.Online.Send<Server.GetItemListReply>(new Client.ClientMessage { getItemList = new() });
        Game.App.Step();
        Assert.Equal((false, true), (way.VisibleInTree, equipment.m_CanQuickQualityUp.VisibleInTree));
        Tap(equipment.m_CanQuickQualityUp.m_Btn_Close);
        Tap(((UI_EquipmentItem)HeroPage.GetSlot(0)!).m_EquipmengIcon);
        Assert.True(equipment.m_EquipmentInfo.VisibleInTree);
        Tap(equipment.m_EquipmentInfo.m_Btn_Close);
        Tap(HeroPage.m_BtnBack);

        // A beginner has all that he needs: the same screen offers the next quality.
        OpenHero(2008);
        Tap(HeroPage.m_InformationPanel.m_BtnQualityUp);
        Assert.True(equipment.m_CanQuickQualityUp.VisibleInTree);
        Assert.False(way.VisibleInTree);
    }

    [Fact]
    public void Item_is_crafted_for_the_price_shown_and_equipped()
    {
        HeroDevelopData hero = OpenHero(2007);
        EquipmentData slot = hero.m_EquipmentList[2];
        List<IntInt> recipe =
            CityUtil.GetIntInt(ConfigDataMgr.Instance.GetEquipmentComposeConfigByID(slot.m_EquipmentID)!.CompoundList);
        SetItems([.. recipe.Select(part => new IntInt(part.m_Key, part.m_Value + 1))]);
        Tap(((UI_EquipmentItem)HeroPage.GetSlot(2)!).m_EquipmengIcon);
        var equipment = Panel<UI_EquipmentPanel>(ComDef.DevelopEquipmentUITask);
        Tap(equipment.m_EquipmentInfo.m_BtnCompose);
        UI_EquipmentCompose way = equipment.m_EquipmentCompose;
        Assert.Equal(
            recipe.Select(part => $"{part.m_Value + 1}/{part.m_Value}"),
            way.m_ComposeItemList.Children.Select(part => PlainText(((UI_ComposeEquipItem)part).m_ItemCell.m_Count)));
        // A material leads on to what it is made of, and the row above back again.
        Tap(((UI_ComposeEquipItem)way.m_ComposeItemList.Item(0)!).m_ItemCell.m_BtnBG);
        Assert.Equal(2, way.m_GuideItemList.ItemCount);
        Tap(((UI_ItemCell)way.m_GuideItemList.Item(0)!).m_BtnBG);

        BuyWithCoins(way.m_BtnCompose, way.m_Price, () => equipment.m_EquipmentInfo.m_BtnEquip.Enabled);
        Assert.All(recipe, part => Assert.Equal(1, PlayerGame.Player.GetItemNumByConfigID(part.m_Key)));
        int power = hero.m_Power;
        long[] before = Values(hero);
        MatchCollection told = Regex.Matches(PlainText(equipment.m_EquipmentInfo.m_PropDesc), @"\d+");
        Tap(equipment.m_EquipmentInfo.m_BtnEquip);
        WaitUntil(() => slot.m_Equiped);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.DevelopEquipmentUITask));
        Assert.InRange(hero.m_Power, power + 1, int.MaxValue);
        Assert.Equal(
            told.Select(gain => long.Parse(gain.Value)),
            Values(hero).Zip(before, (now, then) => now - then).Where(gain => gain != 0));
        // Nobody can put on another.
        SetItems(new IntInt(slot.m_EquipmentID, 1));
        Tap(((UI_EquipmentItem)HeroPage.GetSlot(2)!).m_EquipmengIcon);
        Assert.Equal((false, true), (
            equipment.m_EquipmentInfo.m_BtnEquip.VisibleInTree, equipment.m_EquipmentInfo.m_BtnConfirm.VisibleInTree));
    }

    [Fact]
    public void Hero_in_a_team_has_a_badge_if_it_can_be_improved()
    {
        HeroDevelopData hero = Owned.SortedHeroes.Find(one => one.m_FormationList.Count > 0)!;
        // No soldier has a comrade for a star.
        foreach (SoldierDevelopData soldier in Owned.GetOtherSoldierListWithoutInTeam(0)) Owned.RemoveSoldier(soldier.m_Uid);
        IntInt[] nothing = [.. PlayerGame.Player.AllItems.Select(item => new IntInt(item.Config.ItemID, 0))];
        SetItems(nothing);
        Assert.False(Calls());
        SetItems(new IntInt(hero.m_FragmentID, hero.StarUpFragmentNeeds - 1));
        Assert.False(Calls());
        SetItems(new IntInt(hero.m_FragmentID, hero.StarUpFragmentNeeds));
        Assert.True(Calls());
        SetItems(new IntInt(hero.m_FragmentID, 0), new IntInt(hero.m_EquipmentList[1].m_EquipmentID, 1));
        Assert.True(Calls());

        bool Calls()
        {
            bool calls = ((UI_HeroIcon)Overview.ScrollToHero(hero.m_RoleID)!).m_Red.Visible;
            // The main screen leads to him.
            Assert.Equal(calls, Owned.NeedShowHeroRedPoint());
            return calls;
        }
    }

    [Fact]
    public void Missing_currencies_open_the_list_of_their_sources()
    {
        foreach (CurrencyBase currency in PlayerContext.Instance.AllCurrency) currency.Num = 1;
        HeroDevelopData hero = OpenHero(2007);
        int stars = hero.m_Stars;
        Tap(HeroPage.m_BtnRiseStar);
        Tap(HeroPage.m_RiseStarPanel.m_BtnStarUp);
        var ways = Panel<UI_AccessPanel>(ComDef.GetItemUITask);
        Assert.Equal(["Campaign", "Daily Trials", "Shop"], Ways());
        Tap(ways.m_buttonClose);

        Tap(HeroPage.m_BtnDraug);
        Tap(HeroPage.m_DraugListPanel.m_DraugList.ChildAt(1));
        Tap(HeroPage.m_DraugListPanel.m_BtnUnlock);
        Tap(Panel<UI_DraugRinsePanel>(ComDef.DraugRinseUITask).m_BtnUnlock);
        Assert.Equal(["Daily Trials"], Ways());
        Assert.Equal((stars, EMDraugLockState.NeedUnlock), (hero.m_Stars, hero.m_HeroDraugList[1].m_UnlockState));

        // The way leads out of the screens that lie above the hero's page.
        Tap(((UI_AccessCell)ways.m_GetItemList.Item(0)!).m_Goto);
        Assert.Equal((false, false), (HeroPage.VisibleInTree, UIManager.Instance.IsUIShow(ComDef.DraugRinseUITask)));

        IEnumerable<string> Ways() => ways.m_GetItemList.Children.Select(way => ((UI_AccessCell)way).m_Name.Text);
    }

    [Fact]
    public void Item_sources_reappear_when_the_player_returns_from_one()
    {
        UIManager screens = UIManager.Instance;
        PlayerGame.Player.developModel.OpenGetItem(Owned.SortedHeroes[0].m_FragmentID, 5);
        var ways = Panel<UI_AccessPanel>(ComDef.GetItemUITask);
        Tap(ways.m_GetItemList.Children.Cast<UI_AccessCell>().First(way => way.m_Name.Text == "Lucky Draw").m_Goto);
        Assert.Equal((true, false), (screens.IsUIShow(ComDef.LuckyUITask), ways.VisibleInTree));
        screens.CloseUI(ComDef.LuckyUITask);
        Game.App.Step(1);
        Assert.True(ways.VisibleInTree);

        PlayerGame.Player.developModel.OpenHasSoldierInfo(Owned.SortedSoldiers[0].m_Uid);
        Game.App.Step(1);
        Assert.False(ways.VisibleInTree);
        screens.CloseAllAboveMainScreen();
        Assert.False(screens.IsUIShow(ComDef.GetItemUITask));
    }

    /// <summary>The hero's attack, defense and life.</summary>
    private static long[] Values(HeroDevelopData hero) =>
        [.. HeroDevelopData.MainTypes.Select(type => hero.GetPorp(type)!._value)];
}
