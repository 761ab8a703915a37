using Common;
using UIPrefab;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The fight of an alliance against its Titan, from the challenge to the next one.</summary>
[Collection("Game")]
public sealed class TitanFightTests : IDisposable
{
    private readonly MainScreenGame _game = new(game => game.Save.World.Seed = 7);

    public TitanFightTests()
    {
        WaitUntilMorning();
        _game.Online.WaitUntil(() => Model.Alliances.Count > 0);
        Model.SetAllianceJoin(Model.Alliances[0].allianceId);
        _game.Online.WaitUntil(() => Model.CanFightTitan);
    }

    private static AllianceModuleData Model => PlayerContext.Instance.AllianceModuleData;
    private static UIManager Screens => UIManager.Instance;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_Titan_is_worn_down_falls_pays_and_sends_a_stronger_one()
    {
        Screens.Open(ComDef.AllianceUI, push: true);
        var hall = Panel<UI_Canvas_Alliance>(ComDef.AllianceUI);
        hall.SelectTitanTab();
        // The gift for the newcomer lies over the hall.
        _game.Online.WaitUntil(() => Screens.IsUIShow(ComDef.JumpItemUI));
        _game.App.Step(3);
        _game.App.Click(375, 1000).Step(1);
        // The way to the team that shall fight him leads back here.
        _game.Tap(hall.m_AllianceBossUI.m_TeamEditor);
        _game.App.Step(1);
        _game.Tap(Panel<UI_Canvas_Formation>(ComDef.FormationUITask).m_view.m_BackBtn);
        _game.App.Step(1);
        (int life, int coins) = (Model.tiTanHp, PlayerContext.UserBase.AllianceCoin);
        Fight(hall.m_AllianceBossUI.m_ChallengeBtn, ComDef.TitanLoseUITask);
        var defeat = Panel<UI_TitanLose>(ComDef.TitanLoseUITask);
        Assert.Equal(hall.m_AllianceBossUI.m_BossName.Text, defeat.m_TitanName.Text);
        Assert.InRange(Model.onceDamage, 1, life);
        Assert.Equal(life - Model.onceDamage, Model.tiTanHp);
        Assert.Equal(PlayerContext.UserBase.UserID, Model.MyTitanRank!.allianceMember!.userId);
        Assert.Equal(Model.onceDamage, Model.MyTitanRank.attackDamage);

        // The others leave him the last blow.
        int last = Model.MyAllianceInfoData.allianceMembers[0].userId;
        _game.Online.Server.Edit(game => game.Save.Alliance.Titan!.Blows.Add(new TitanBlow(last, game.Now, Model.tiTanHp - 1)));
        Model.GetAllianceTitan();
        _game.Online.WaitUntil(() => Model.tiTanHp == 1);
        // The last point is enough for another fight.
        const CURRENCY_TYPE points = CURRENCY_TYPE.CURRENCY_TYPE_TITANS_VIGOR;
        _game.Online.Server.Edit(game => game.Pay(points, game.Amount(points) - 1));
        PlayerContext.Instance.UpdateCurrency4Server(new Currency { type = points, num = 1 });
        // He begins with the life that he has left.
        Assert.Equal(1, Fight(defeat.m_Again, ComDef.TitanWinUITask));
        Assert.Equal((0, 0), (Model.tiTanHp, PlayerContext.UserBase.TaiTanStrength));
        Assert.Contains("]1[", Panel<UI_TitanWin>(ComDef.TitanWinUITask).m_DamageOnce.Text);
        _game.Tap(Panel<UI_TitanWin>(ComDef.TitanWinUITask).m_Confirm);
        _game.App.Step(1);
        Assert.Equal($"0/{Model.tiTanMaxHp}", hall.m_AllianceBossUI.m_BooldText.Text);
        Assert.Contains(Localize("AllianceMessage_10"), hall.m_AllianceBossUI.VisibleText());
        AllianceTitanRank friend = Model.AllianceTitanRanks.First(rank => rank.rankNumber != Model.MyTitanRank!.rankNumber);
        UI_UIControllerAllianceBossUI page = hall.m_AllianceBossUI;
        Assert.Contains(PlayerContext.UserBase.Nickname!, page.m_RankName0.Text);
        Assert.Contains($"{Model.MyTitanRank!.attackDamage}", page.m_AttackDamage0.Text);
        Assert.Contains(friend.allianceMember!.userName, page.m_RankName1.Text);
        Assert.Equal($"{friend.attackDamage}", page.m_AttackDamage1.Text);
        Assert.Equal(1, hall.m_AllianceBossUI.m_StarList.Children.Count(star => star.Visible));
        _game.Tap(hall.m_AllianceBossUI.m_InjuryRankingBtn);
        _game.App.Step(1);
        UI_Panel_InjuryStatistics damage = hall.m_PanelChild.Children.OfType<UI_Panel_InjuryStatistics>().Single();
        Assert.Contains(
            (PlayerContext.UserBase.Nickname!, $"{Model.MyTitanRank.attackDamage}"),
            damage.m_ListScro.Children.Cast<UI_InjuryRankItem2>().Select(row => (row.m_MemberName.Text, row.m_InjuryNum.Text)));
        UI_InjuryRankItem2 own = damage.m_ListScro.Children.Cast<UI_InjuryRankItem2>()
            .Single(row => row.m_MemberName.Text == PlayerContext.UserBase.Nickname);
        Button chest = new[] { own.m_Box1, own.m_Box2, own.m_Box3, own.m_Box4 }.Single(box => box.Visible);
        (int Id, int Count)[] promised = [.. LookInto(chest), .. LookInto(damage.m_HitReward)];
        _game.Tap(damage.m_BackBtn);

        // The main screen sums it up.
        _game.Online.WaitUntil(() => PlayerContext.UserBase.AllianceCoin > coins);
        _game.Tap(hall.m_BackBtn);
        _game.Online.WaitUntil(() => Screens.IsUIShow(ComDef.AllianceBossResultUI));
        _game.App.Step(1);
        var settled = Panel<UI_Canvas_AllianceBossResult>(ComDef.AllianceBossResultUI);
        Assert.Equal((true, false), (settled.m_BossResult_Suc.Visible, settled.m_BossResult_Fail.Visible));
        List<Item> reward = Model.LastTitanResult!.itemList!.item;
        Assert.Equal(
            promised.GroupBy(part => part.Id).Select(parts => (parts.Key, parts.Sum(part => part.Count))).Order(),
            reward.Select(item => (item.configId, item.count)).Order());
        Assert.Equal(
            reward.Select(item => $"{item.count}"),
            settled.m_RewardParent.Children.Select(cell => ((UI_PropItemCell)cell).m_ItemBtn.m_Count)
                .Where(count => count.VisibleInTree)
                .Select(count => count.Text));
        int paid = reward.Find(item => item.configId == (int)CURRENCY_TYPE.CURRENCY_TYPE_UNION_MONEY)!.count;
        Assert.Equal(coins + paid, PlayerContext.UserBase.AllianceCoin);
        Assert.Equal($"{Model.LastTitanResult.myRank!.attackDamage}", settled.m_InjuryText.Text);
        _game.App.Press(Key.Escape);
        _game.App.Step(1);
        Assert.False(Screens.IsUIShow(ComDef.AllianceBossResultUI));

        // The alliance's news tell of the next one.
        WaitUntilMorning();
        _game.Online.Send<Server.GetVigorPointReply>(new Client.ClientMessage { getVigorPoint = new() });
        _game.Online.WaitUntil(() => Model.CanFightTitan);
        Assert.Equal(2, Model.star);
        // To this one he has done nothing yet.
        Assert.Null(Model.MyTitanRank);
        _game.Online.WaitUntil(() => Model.HasGift);
    }

    [Fact]
    public void The_page_notices_when_the_Titan_leaves()
    {
        Screens.Open(ComDef.AllianceUI, push: true, AllianceTask.TitanTab);
        UI_UIControllerAllianceBossUI page = Panel<UI_Canvas_Alliance>(ComDef.AllianceUI).m_AllianceBossUI;
        // He sees how all of them fight, and stands there once.
        int half = Model.tiTanHp / 2, friend = Model.MyAllianceInfoData.allianceMembers[0].userId;
        _game.Online.Server.Edit(game => game.Save.Alliance.Titan!.Blows.AddRange(
            [new(game.Save.User.userId, game.Now, half), new(friend, game.Now, 10)]));
        _game.App.Step(61);
        Assert.InRange(int.Parse(page.m_BooldText.Text.Split('/')[0]), 1, half - 9);
        Assert.Contains(PlayerContext.UserBase.Nickname!, page.m_RankName0.Text);
        Assert.DoesNotContain(PlayerContext.UserBase.Nickname!, page.m_RankName1.Text + page.m_RankName2.Text);
        // So much would kill him before he leaves.
        _game.Online.Server.Edit(game => game.Save.Alliance.Titan!.Blows = [new(game.Save.User.userId, game.Now, 1)]);

        // Who has no vigor is offered some.
        const CURRENCY_TYPE points = CURRENCY_TYPE.CURRENCY_TYPE_TITANS_VIGOR;
        PlayerContext.Instance.UpdateCurrency4Server(new Currency { type = points, num = 0 });
        page.m_ChallengeBtn.Press();
        Assert.Equal((false, true), (FightUtil.Session.isInFight, Screens.IsUIShow(ComDef.PopUpPanel)));
        Screens.CloseUI(ComDef.PopUpPanel);
        const int rest = 10;
        _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(Model.lastTime - rest));
        Model.GetAllianceTitan();
        _game.Online.WaitUntil(() => Model.lastTime <= rest);
        Assert.InRange(TimeSpan.Parse(page.m_RemainingTimeText.Text).TotalSeconds, 1, rest);
        Assert.True(page.m_ChallengeBtn.Visible);
        _game.App.Step(rest + 1);
        Assert.False(page.m_ChallengeBtn.Visible);
        // The next one comes at midnight, two hours later.
        Assert.InRange(TimeSpan.Parse(page.m_RemainingTimeText.Text).TotalMinutes, 119, 121);
        Assert.Contains(Localize("AllianceTitanAway"), page.VisibleText());
        Model.ChallengeTitan();
        Assert.False(FightUtil.Session.isInFight);
        _game.Online.WaitUntil(() => page.m_RewardWaits.Visible);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_fights_on_when_the_Titan_is_gone_hears_that_it_costs_nothing(bool othersWon)
    {
        Screens.Open(ComDef.AllianceUI, push: true, AllianceTask.TitanTab);
        _game.App.Step(3);
        int vigor = PlayerContext.UserBase.TaiTanStrength;
        Model.ChallengeTitan();
        _game.Online.WaitUntil(() => FightUtil.Session.isInFight && FightUtil.FightContr.View != null);
        int last = Model.MyAllianceInfoData.allianceMembers[0].userId;
        if (othersWon)
            _game.Online.Server.Edit(game => game.Save.Alliance.Titan!.Blows.Add(new(last, game.Now, Model.tiTanMaxHp)));
        else _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(Model.lastTime + 60));
        // The gift for the newcomer lies over the fight.
        _game.App.Step(5);
        _game.App.Click(375, 1000).Step(1);
        UI_FightView fight = FightUtil.FightContr.View!;
        _game.Tap(fight.m_ExitBtn);
        UI_FightPause question = fight.Children.OfType<UI_FightPause>().Single();
        _game.Online.WaitUntil(() => question.m_Words.Text == Localize(Texts.FightTitanGone));
        _game.App.Step(1);
        _game.Tap(question.m_Leave);
        _game.Online.WaitUntil(() => Screens.IsUIShow(ComDef.PopUpPanel));
        _game.App.Step(3);
        Assert.Equal(othersWon, Screens.IsUIShow(ComDef.TitanWinUITask));
        _game.Tap(BootedGame.MessageBox.m_Btn_okm);
        _game.App.Step(1);
        if (othersWon) _game.Tap(Panel<UI_TitanWin>(ComDef.TitanWinUITask).m_Confirm);
        _game.Online.WaitUntil(() => !FightUtil.Session.isInFight && Screens.IsUIShow(ComDef.AllianceUI));
        Assert.Equal(vigor, PlayerContext.UserBase.TaiTanStrength);
    }

    /// <summary>Taps the challenge, lets the heroes fight by themselves, and waits for the result.</summary>
    /// <returns>The life of the Titan as the fight begins.</returns>
    private float Fight(Node challenge, string result)
    {
        _game.Tap(challenge);
        _game.Online.WaitUntil(() => FightUtil.Session.isInFight && FightUtil.FightContr.Model?.Roles.monsters.Count > 0);
        float life = FightUtil.FightContr.Model.Roles.monsters.Single().currHp;
        FightUtil.FightContr.Model.SetFightWay(EmAutoFightWay.All);
        App.Current.Clock.TimeScale = 9;
        _game.Online.WaitUntil(() => Screens.IsUIShow(result));
        App.Current.Clock.TimeScale = 1;
        _game.App.Step(3);
        return life;
    }

    /// <summary>Reads what lies in a chest.</summary>
    private (int Id, int Count)[] LookInto(Button chest)
    {
        _game.Tap(chest);
        _game.App.Step(1);
        (int, int)[] content = [.. Panel<VIP.UI_VIPPopUps>(ComDef.VipUI).m_Chest.m_ChestInfo.m_ChestInfoList.Children
            .Cast<VIP.UI_ChestInfoItem>().Select(line => (line.m_itemcell._configId, int.Parse(line.m_itemcell.m_Count.Text)))];
        Screens.CloseUI(ComDef.VipUI);
        _game.App.Step(1);
        return content;
    }

    /// <summary>Titans come at midnight and go two hours before the next.</summary>
    private void WaitUntilMorning()
    {
        const int day = 86400, zone = 28800, morning = 6 * 3600;
        ServerClock clock = _game.Online.Server.Clock;
        clock.Advance(TimeSpan.FromSeconds(day - (clock.Now + zone) % day + morning));
    }
}
