using Common;
using Develop;
using VelkGame.UI;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class SoldierScreenTests : HeroScreens
{
    [Fact]
    public void Soldier_uses_up_others_of_its_kind_for_a_star()
    {
        Tap(Overview.m_BtnSoldier);
        // One whose only comrade fights in a team gets none.
        SoldierDevelopData fighter = Owned.SortedSoldiers.Find(one => one is { m_FormationList.Count: > 0, SameSoldierNum: 1 })!;
        // The fighter himself calls for the star that his comrade can give.
        Assert.Equal((true, false), (Card(fighter).m_Red.Visible, Card(fighter.SameSoldierList[0]).m_Red.Visible));
        PlayerGame.Player.developModel.OnClickSoldierStarUp(fighter.SameSoldierList[0].m_Uid);
        Game.App.Step(0.8);
        var choice = Panel<UI_SoldierStarUpChoosePanel>(ComDef.SoldierStarUpUITask);
        Tap(((UI_SoldierCardSmall)choice.m_ItemList.Item(0)!).m_BtnBG);
        Assert.False(choice.m_BtnStarUp.Enabled);
        Tap(choice.m_Btn_Close);

        SoldierDevelopData soldier = Owned.SortedSoldiers.Find(one => one.SameSoldierEnough && one.m_FormationList.Count == 0)!;
        Tap(Overview.GetSoldierCard(Owned.SortedSoldiers.IndexOf(soldier))!);
        var page = Panel<UI_SoldierInfoPanel>(ComDef.SoldierInfoUITask);
        Tap(page.m_BtnRiseStar);
        Tap(page.m_RiseStarPanel.m_BtnGet);
        Assert.Equal(soldier.m_SoldierID, CloseItemSources());
        (string brings, string price) = (PlainText(page.m_RiseStarPanel.m_Brings), page.m_RiseStarPanel.m_Price.Text);
        Tap(page.m_RiseStarPanel.m_BtnStarUp);
        int comrades = soldier.SameSoldierNum;
        foreach (Node card in choice.m_ItemList.Children.ToList()) Tap(((UI_SoldierCardSmall)card).m_BtnBG);
        Assert.True(choice.m_BtnStarUp.Enabled);
        int needed = soldier.StarUpSameSoldierNeeds;
        Assert.Equal(price, choice.m_Price.Text);
        BuyWithCoins(choice.m_BtnStarUp, choice.m_Price, () => UIManager.Instance.IsUIShow(ComDef.QualityStarSuccUITask));
        Assert.Equal((2, comrades - needed), (soldier.m_Stars, soldier.SameSoldierNum));
        Game.App.Step(3);
        var summary = Panel<UI_SuccessPanel>(ComDef.QualityStarSuccUITask);
        var row = (UI_BuildingLvUpListItem)summary.m_ItemList.Item(0)!;
        Assert.Contains($"+{Rate(row.m_After) - Rate(row.m_Before)}%", brings);
        Tap(summary.m_PopupBtn);
        Tap(page.m_BtnBack);
        Assert.Equal((false, true), (page.VisibleInTree, Overview.m_SoldierListPanel.VisibleInTree));
        Assert.Equal(2, Card(soldier).m_StarList.ItemCount);
        Assert.Equal(Owned.GetSoldierData().Count, ReadNumber(Overview.m_SoldierListPanel.m_SoldierNum.m_Collected));

        // Now he is worth more than others, and teaches them only after a question.
        PlayerGame.Player.developModel.AddSoldierExp(Owned.GetSoldiersToConsume(soldier.m_Uid)[0].m_Uid, [soldier.m_Uid]);
        Game.App.Step(0.8);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.PopUpPanel));
        Tap(BootedGame.MessageBox.m_Btn_cancel);

        Tap(Overview.m_BtnFormation);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.FormationUITask));

        Develop.UI_SoldierIcon Card(SoldierDevelopData one) =>
            (Develop.UI_SoldierIcon)Overview.GetSoldierCard(Owned.SortedSoldiers.IndexOf(one))!;

        static decimal Rate(Text text) => decimal.Parse(text.Text.TrimEnd('%'));
    }

    [Fact]
    public void Trained_soldiers_are_used_up_only_after_a_confirmation()
    {
        SoldierDevelopData soldier = Owned.SortedSoldiers[0];
        List<SoldierDevelopData> others = Owned.GetSoldiersToConsume(soldier.m_Uid);
        foreach (SoldierDevelopData other in others) other.AddExp(other.m_LevelUpExp);
        // He has learned much already, and lacks next to nothing for another level.
        soldier.AddExp(ConfigDataMgr.Instance.GetSoldierLevels(soldier.m_Rating).GetStartExp(20) - 1);
        UIManager.Instance.Open(ComDef.SoldierFastLvUpUITask, push: false, ("LvUp", soldier.m_Uid));
        Game.App.Step(0.8);
        var way = Panel<UI_SoldierFastLvUpPanel>(ComDef.SoldierFastLvUpUITask);
        Tap(way.m_BtnAdd);
        Assert.Equal("21", way.m_CurrLevel.Text);
        Tap(way.m_Cancel);
        UIManager.Instance.Open(ComDef.SoldierFastLvUpUITask, push: false, ("LvUp", soldier.m_Uid));
        Game.App.Step(0.8);
        Assert.Equal("20", way.m_CurrLevel.Text);
        Tap(way.m_BtnAdd);
        Tap(way.m_BtnMinus);
        int coins = PlayerContext.UserBase.Coin;
        SetCoins(0);
        Tap(way.m_BtnUse);
        Assert.Equal((int)CURRENCY_TYPE.CURRENCY_TYPE_MONEY, CloseItemSources());
        SetCoins(coins);
        Tap(way.m_BtnUse);
        Assert.Equal(others.Count, Owned.GetSoldiersToConsume(soldier.m_Uid).Count);
        Tap(BootedGame.MessageBox.m_Btn_ok);
        WaitUntil(() => soldier.m_Level >= 20);
        Assert.Equal(others.Count - 1, Owned.GetSoldiersToConsume(soldier.m_Uid).Count);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.SoldierFastLvUpUITask));
    }

    [Fact]
    public void Soldier_gains_experience_from_the_selected_soldiers()
    {
        SoldierDevelopData soldier = Owned.SortedSoldiers[0];
        Assert.Equal(Owned.GetSoldierData().Values.Max(other => other.m_Rating), soldier.m_Rating);
        PlayerGame.Player.developModel.OpenHasSoldierInfo(soldier.m_Uid);
        Game.App.Step(0.8);
        string[] before = Card(soldier);
        var page = Panel<UI_SoldierInfoPanel>(ComDef.SoldierInfoUITask);
        Tap(page.m_InformationPanel.m_BtnLevelUp);
        var lesson = Panel<UI_SoldierLevelUpPanel>(ComDef.SoldierLvUpUITask);
        // Those who are worth least stand first, and those who were trained last.
        SoldierDevelopData trained = Owned.GetSoldiersToConsume(soldier.m_Uid)[0];
        trained.AddExp(trained.m_LevelUpExp);
        List<SoldierDevelopData> others = Owned.GetSoldiersToConsume(soldier.m_Uid);
        Assert.Equal(others.OrderBy(other => other.m_Level).ThenBy(other => other.FurnishExp), others);
        UIManager.ScheduleRefresh();
        Game.App.Step();
        foreach (int chosen in (int[])[0, 1, 2, 1]) Tap(((UI_SoldierCardSmall)lesson.m_ItemList.Item(chosen)!).m_BtnBG);
        // Who turns to another soldier begins anew.
        Tap(lesson.m_Btn_Close);
        Tap(page.m_InformationPanel.m_BtnLevelUp);
        Assert.DoesNotContain(lesson.m_ItemList.Children, card => ((UI_SoldierCardSmall)card).m_Mark.Visible);
        foreach (int chosen in (int[])[0, 2])
        {
            Game.Tap(((UI_SoldierCardSmall)lesson.m_ItemList.Item(chosen)!).m_BtnBG);
            Assert.True(lesson.m_BtnLevelUp.Enabled);
        }
        string levels = lesson.m_LevelInfo.Text;
        BuyWithCoins(lesson.m_BtnLevelUp, lesson.m_Price, () => soldier.m_Exp > 0);
        Assert.Equal([others[1], .. others[3..]], Owned.GetSoldiersToConsume(soldier.m_Uid));
        Assert.Contains($"(+{soldier.m_Level - 1})", levels);
        Assert.StartsWith($"Lv.  {soldier.m_Level}/", page.m_InformationPanel.m_Level.Text);
        Tap(page.m_InformationPanel.m_BtnLevelUp);
        Assert.Equal(page.m_InformationPanel.m_Experience.Text, PlainText(lesson.m_Experience));
        Tap(lesson.m_Btn_Close);
        string[] after = Card(soldier);
        Assert.Equal((before.Length, false), (after.Length, before.SequenceEqual(after)));
        // His page tells the same, amounts apart from rates.
        List amounts = page.m_InformationPanel.m_BasicPropList;
        Assert.Equal(after.Length, amounts.ItemCount + page.m_InformationPanel.m_AdvancePropList.ItemCount);
        Assert.All(amounts.Children, row => Assert.Contains(((UI_PropItem)row).m_Value.Text, after));

        // His stars wait for the player's level.
        Assert.True(page.m_BtnRiseStar.Enabled);
        PlayerContext.UserBase.Level = ConfigDataMgr.Instance.GetFunctionUnlockLevel(ProgressionRules.SoldierStarsFunction) - 1;
        PlayerGame.Player.developModel.OpenHasSoldierInfo(soldier.m_Uid);
        Assert.False(page.m_BtnRiseStar.Enabled);

        string[] Card(SoldierDevelopData shown)
        {
            CardTips.UI_CardTipsPanel.Open(shown);
            Game.App.Step(0.8);
            List bonuses = Panel<CardTips.UI_CardTipsPanel>(ComDef.CardTipsUITask).m_SoldierCard.m_AttributesList;
            UIManager.Instance.CloseUI(ComDef.CardTipsUITask);
            return [.. bonuses.Children.Select(row => ((CardTips.UI_Attributes)row).m_Property1.Text)];
        }
    }
}
