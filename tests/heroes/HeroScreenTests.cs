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
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_MONEY, 1_000_000);
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 1000);
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_RINSE_POINTS, 1000);
        foreach (ItemListConfig item in game.Config.ItemListConfigs.Value!.Values)
            if (item.HeroExp > 0 || item.ItemID == GrowthRules.InheritanceCard || item.Type == (int)ItemBase.ItemType.HeroPart)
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
        Assert.False(lesson.m_BtnLevelUp.Enabled);
        for (int i = 0; i < 3; i++) Tap(lesson.m_BtnAdd);
        long coins = PlayerContext.UserBase.Coin;
        int exp = hero.m_Exp, worth = 3 * int.Parse(((UI_ItemCell)lesson.m_ExpItemList.Item(0)!).m_LabeText.Text);
        int price = ConfigDataMgr.Instance.HeroLevels(hero.m_Rating, hero.m_Quality).Price(exp, exp + worth);
        Assert.Contains($"]{price}[", lesson.m_Price.Text);
        int power = Power();

        _game.Tap(lesson.m_BtnLevelUp);
        _game.Tap(lesson.m_BtnLevelUp);
        Until(() => !UIManager.Instance.IsUIShow(ComDef.HeroLvUpUITask));
        Assert.Equal((exp + worth, coins - price), (hero.m_Exp, PlayerContext.UserBase.Coin));
        Assert.StartsWith($"Lv.  {hero.m_Level}/", Page.m_InformationPanel.m_Level.Text);

        // The page counts from what the hero was to what he is.
        Assert.InRange(Power(), power, hero.m_Power - 1);
        _game.App.Step(1);
        Assert.Equal(hero.m_Power, Power());

        int Power() => int.Parse(Page.m_InformationPanel.m_PowerValue.Text);
    }

    [Fact]
    public void A_new_star_is_celebrated_and_marks_the_skill_that_it_opens()
    {
        HeroDevelopData hero = Open(2007);
        int opening = hero.m_SkillList.Find(skill => !skill.m_UnlockState)!.m_UnlockStar;
        Tap(Page.m_BtnRiseStar);
        while (hero.m_Stars < opening)
        {
            int stars = hero.m_Stars;
            _game.Tap(Page.m_RiseStarPanel.m_BtnStarUp);
            Until(() => hero.m_Stars > stars);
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
        Pick(giver!);
        Tap(extend.m_ChoosePanel.m_Inner.m_BtnConfirm);
        Pick(other!);
        Tap(extend.m_ChoosePanel.m_Inner.m_Btn_Close);
        // The giver has no draug that could be lost.
        Assert.DoesNotContain("lost", extend.m_Tips1.Text);

        Tap(extend.m_BtnExtend);
        Assert.Contains("will lose a draug", Panel<UI_PopUpPanel>(ComDef.PopUpPanel).m_msg.Text);
        Tap(Panel<UI_PopUpPanel>(ComDef.PopUpPanel).m_Btn_ok);
        Until(() => taker.m_Quality == 3);
        Assert.Equal((0, 3), (giver!.m_Quality, other!.m_Quality));
        Until(() => UIManager.Instance.IsUIShow(ComDef.CardTipsUITask));

        static RoleDraugListConfig DraugOf(int stars) =>
            ConfigDataMgr.Instance.RoleDraugListConfigs.Value!.Values.First(draug => draug.Star == stars);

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
        Tap(Page.m_DraugListPanel.m_DraugList.ChildAt(1));
        Tap(Page.m_DraugListPanel.m_BtnUnlock);
        var call = Panel<UI_DraugRinsePanel>(ComDef.DraugRinseUITask);
        Tap(call.m_BtnUnlock);
        Until(() => call.IsUndecided);

        Tap(call.m_Btn_Close);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.DraugRinseUITask));
        Tap(Panel<UI_PopUpPanel>(ComDef.PopUpPanel).m_Btn_cancel);
        Tap(call.m_BtnReplace);
        Until(() => call.m_BtnRinse.Visible);
        Assert.Equal(EMDraugLockState.Unlocked, hero.m_HeroDraugList[1].m_UnlockState);

        // "Keep Old" comes where he taps to see the next one sooner.
        (float x, float y) = call.m_BtnRinse.LocalToGlobal(60, 36);
        for (int i = 0; i < 12; i++) _game.App.Click(x, y).Step(0.25);
        Assert.Equal((true, 2), (call.IsUndecided, Owned.DraugRinseTime));

        // It still waits where the game has ended before he decided.
        UIManager.Instance.CloseUI(ComDef.DraugRinseUITask);
        Tap(Page.m_DraugListPanel.m_BtnRinse);
        Assert.True(call.IsUndecided);
        _game.App.Step(1);
        Tap(call.m_BtnCancel);
        Tap(call.m_Btn_Close);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.DraugRinseUITask));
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
        EquipmentData slot = hero.m_EquipmentList.Find(slot => slot.m_ComposeList.Count > 0)!;
        _game.Online.Server.Edit(game => game.Give(slot.m_ComposeList));
        _game.Online.Ask<Server.GetItemListReply>(new Client.ClientMessage { getItemList = new() });
        PlayerGame.Player.developModel.OpenEquipmentInfo(hero.m_Uid, slot);
        _game.App.Step(0.8);
        var equipment = Panel<UI_EquipmentPanel>(ComDef.DevelopEquipmentUITask);
        Tap(equipment.m_EquipmentInfo.m_BtnCompose);
        string price = equipment.m_EquipmentCompose.m_Price.Text;
        int coins = PlayerContext.UserBase.Coin;
        Tap(equipment.m_EquipmentCompose.m_BtnCompose);
        Until(() => equipment.m_EquipmentInfo.m_BtnEquip.Enabled);
        Assert.Contains($"]{coins - PlayerContext.UserBase.Coin}[", price);
        Tap(equipment.m_EquipmentInfo.m_BtnEquip);
        Until(() => slot.m_Equiped);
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
        SoldierDevelopData soldier = Owned.SoldiersInOrder.Find(one => one.SameSoldierEnough && one.m_FormationList.Count == 0)!;
        Tap(Bag.SoldierAt(Owned.SoldiersInOrder.IndexOf(soldier))!);
        var page = Panel<UI_SoldierInfoPanel>(ComDef.SoldierInfoUITask);
        Tap(page.m_BtnRiseStar);
        Tap(page.m_RiseStarPanel.m_BtnStarUp);
        var choice = Panel<UI_SoldierStarUpChoosePanel>(ComDef.SoldierStarUpUITask);
        int comrades = soldier.SameSoldierNum;
        foreach (Node card in choice.m_ItemList.Children.ToList()) Tap(((UI_SoldierCardSmall)card).m_BtnBG);
        Assert.True(choice.m_BtnStarUp.Enabled);
        int needed = soldier.StarUpSameSoldierNeeds;
        Tap(choice.m_BtnStarUp);
        Until(() => UIManager.Instance.IsUIShow(ComDef.QualityStarSuccUITask));
        Assert.Equal((2, comrades - needed), (soldier.m_Stars, soldier.SameSoldierNum));
    }

    [Fact]
    public void Trained_soldiers_are_used_up_only_after_a_question()
    {
        SoldierDevelopData soldier = Owned.SoldiersInOrder[0];
        List<SoldierDevelopData> others = Owned.TeachersFor(soldier.m_Uid);
        foreach (SoldierDevelopData other in others) other.AddExp(other.m_LevelUpExp);
        UIManager.Instance.Open(ComDef.SoldierFastLvUpUITask, push: false, ("LvUp", soldier.m_Uid));
        _game.App.Step(0.8);
        Tap(Panel<UI_SoldierFastLvUpPanel>(ComDef.SoldierFastLvUpUITask).m_BtnUse);
        Assert.Equal(others.Count, Owned.TeachersFor(soldier.m_Uid).Count);
        Tap(Panel<UI_PopUpPanel>(ComDef.PopUpPanel).m_Btn_ok);
        Until(() => soldier.m_Exp > 0);
        Assert.True(Owned.TeachersFor(soldier.m_Uid).Count < others.Count);
    }

    private HeroDevelopData Open(int role)
    {
        Tap(Bag.HeroOf(role)!);
        return Page.Hero!;
    }

    private static T Panel<T>(string screen) where T : Component =>
        (T)UIManager.Instance.GetTaskBaseByName(screen)!.mWindow!.Content!;

    private void Until(Func<bool> condition) => _game.Online.Until(condition);

    private void Tap(Node node)
    {
        _game.Tap(node);
        _game.App.Step(0.8);
    }
}
