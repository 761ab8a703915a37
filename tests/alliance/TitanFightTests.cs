/*
 * Plays the alliance's Titan fight through the client's screens against a local server, and checks
 * that both sides agree on health, damage, ranking, vigor and rewards. The constructor moves the
 * server's clock to a morning and joins an alliance, so a test begins with a Titan that can be
 * fought. Tests change the server's state directly with Attack or Edit, and the client catches up
 * through a request such as GetAllianceTitan. That's why an edit is usually followed by a request,
 * a WaitUntil and only then the assertions. The static properties read the client's singletons
 * anew on each access, so they depend on the running game that _game owns.
 */
using Common;
using UIPrefab;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests the fight against the Titan. Each test starts in the morning, so the Titan stays for most of the day.</summary>
[Collection("Game")]
public sealed class TitanFightTests : IDisposable
{
    private const CURRENCY_TYPE Vigor = CURRENCY_TYPE.CURRENCY_TYPE_TITANS_VIGOR;

    /// <summary>
    /// The fixed seed keeps whatever the server derives from it the same in each run.
    /// </summary>
    private readonly MainScreenGame _game = new(game => game.Save.World.Seed = 7);

    /// <summary>
    /// The order matters. The clock moves first, because the Titan can't be fought late in the day.
    /// The list of alliances is filled while the game runs, so its first element is only read after
    /// the wait.
    /// </summary>
    public TitanFightTests()
    {
        WaitUntilMorning();
        _game.Online.WaitUntil(() => Model.Alliances.Count > 0);
        Model.SetAllianceJoin(Model.Alliances[0].allianceId);
        _game.Online.WaitUntil(() => Model.CanFightTitan);
    }

    private static AllianceModuleData Model => PlayerContext.Instance.AllianceModuleData;
    private static UIManager Screens => UIManager.Instance;
    private static UI_Canvas_Alliance Hall => Panel<UI_Canvas_Alliance>(ComDef.AllianceUI);
    /// <summary>
    /// Part of the alliance screen, so tests use it after OpenTitanPage.
    /// </summary>
    private static UI_UIControllerAllianceBossUI Page => Hall.m_AllianceBossUI;

    private static int PlayerId => PlayerContext.UserBase.UserID;
    private static string PlayerName => PlayerContext.UserBase.Nickname!;
    /// <summary>
    /// First throws if the player is the only member, so the tests need an alliance with company.
    /// </summary>
    private static AllianceMember OtherMember =>
        Model.MyAllianceInfoData.allianceMembers.First(member => member.userId != PlayerId);

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Closing_the_team_editor_returns_to_the_Titan_page()
    {
        OpenTitanPage();
        _game.Tap(Page.m_TeamEditor);
        _game.App.Step(1);
        _game.Tap(Panel<UI_Canvas_Formation>(ComDef.FormationUITask).m_view.m_BackBtn);
        _game.App.Step(1);
        Assert.True(Page.m_ChallengeBtn.VisibleInTree);
    }

    [Fact]
    public void Titan_does_not_regain_health_between_fights()
    {
        OpenTitanPage();
        // Read before the fight, which lowers the value in the model.
        int health = Model.tiTanHp;
        Fight(Page.m_ChallengeBtn, ComDef.TitanLoseUITask);
        var defeat = Panel<UI_TitanLose>(ComDef.TitanLoseUITask);
        Assert.Equal(Page.m_BossName.Text, defeat.m_TitanName.Text);
        // The damage is at least 1 and can't exceed the health at the start. The next assertion
        // then shows that it was subtracted exactly once and that nothing was healed: 1,000 health
        // and 300 damage must leave 700.
        Assert.InRange(Model.onceDamage, 1, health);
        Assert.Equal(health - Model.onceDamage, Model.tiTanHp);
        Assert.Equal(PlayerId, Model.MyTitanRank!.allianceMember!.userId);
        Assert.Equal(Model.onceDamage, Model.MyTitanRank.attackDamage);

        // The other members leave the final blow to the player, who has just enough vigor for it.
        Attack(OtherMember.userId, Model.tiTanHp - 1);
        // Attack only changes the server, so the client has to ask for the Titan's state before
        // its own value drops to 1.
        Model.GetAllianceTitan();
        _game.Online.WaitUntil(() => Model.tiTanHp == 1);
        // Client and server must agree on the vigor. The server pays all but one, for example 29
        // of 30, and the next line sets the client's copy to 1 by hand.
        _game.Online.Server.Edit(game => game.Pay(Vigor, game.Amount(Vigor) - 1));
        PlayerContext.Instance.UpdateCurrency4Server(new Currency { type = Vigor, num = 1 });

        // The second fight starts from the defeat screen. Its return value is the health of the
        // monster in the fight itself, so a 1 proves that the earlier damage was carried over into
        // the fight and not just shown on the page.
        float healthAtStart = Fight(defeat.m_Again, ComDef.TitanWinUITask);
        var victory = Panel<UI_TitanWin>(ComDef.TitanWinUITask);
        Assert.Equal(1, healthAtStart);
        Assert.Equal(0, Model.tiTanHp);
        Assert.Equal(0, PlayerContext.UserBase.TaiTanStrength);
        // The brackets on both sides make the match exact: a damage of 10 or 21 wouldn't pass.
        Assert.Contains("]1[", victory.m_DamageOnce.Text);

        _game.Tap(victory.m_Confirm);
        _game.App.Step(1);
        Assert.Equal($"0/{Model.tiTanMaxHp}", Page.m_BooldText.Text);
        Assert.Contains(Localize("AllianceMessage_10"), Page.VisibleText());
    }

    [Fact]
    public void Killing_the_Titan_counts_even_if_only_the_full_ranking_contains_the_player()
    {
        // Replies of other kinds have no Titan battle reply and pass unchanged. Without the
        // player's own rank in the reply, the client has to find the player in the full ranking to
        // recognize the victory.
        _game.Online.Server.Faults.EditReply = reply => reply.getAllianceTitanBattleReply?.mytitanRank.Clear();
        OpenTitanPage();
        Attack(OtherMember.userId, Model.tiTanHp - 1);
        Model.GetAllianceTitan();
        _game.Online.WaitUntil(() => Model.tiTanHp == 1);
        Fight(Page.m_ChallengeBtn, ComDef.TitanWinUITask);
        // The Titan had 1 health left, so no more than that may count as damage, however hard the
        // heroes hit.
        Assert.Equal(1, Model.onceDamage);
        Assert.False(Screens.IsUIShow(ComDef.PopUpPanel));
    }

    [Fact]
    public void Titan_page_shows_the_players_damage_above_that_of_other_members()
    {
        OpenTitanPage();
        // Both blows and the expected texts are derived from this value. With 5,050 health,
        // integer division gives 50 damage for the player and 2,525 for the other member, which
        // leaves at most 2,475.
        int health = Model.tiTanHp;
        Attack(PlayerId, health / 100);
        Attack(OtherMember.userId, health / 2);
        // The page is updated every minute, because other members fight the Titan, too.
        _game.App.Step(61);
        // This is a range because further blows by other members may lower the health during the
        // minute. The text has the form "current/maximum", and only the first part is compared.
        Assert.InRange(int.Parse(Page.m_BooldText.Text.Split('/')[0]), 1, health - health / 2 - health / 100);
        Assert.Equal(1, Page.m_StarList.Children.Count(star => star.Visible));

        Assert.Contains(PlayerName, Page.m_RankName0.Text);
        Assert.Contains($"{health / 100}", Page.m_AttackDamage0.Text);
        // Row 0 is reserved for the player whatever their rank, so the best entry of the ranking
        // follows in row 1.
        AllianceTitanRank best = Model.AllianceTitanRanks[0];
        Assert.Contains(best.allianceMember!.userName, Page.m_RankName1.Text);
        Assert.Equal($"{best.attackDamage}", Page.m_AttackDamage1.Text);
        Assert.DoesNotContain(PlayerName, Page.m_RankName1.Text + Page.m_RankName2.Text + Page.m_RankName3.Text);

        UI_InjuryRankItem2 ownRow = FindOwnRow(OpenDamageRanking());
        Assert.Equal($"{health / 100}", ownRow.m_InjuryNum.Text);
    }

    [Fact]
    public void Rewards_for_a_defeated_Titan_match_the_chests_in_the_damage_ranking()
    {
        OpenTitanPage();
        int coins = PlayerContext.UserBase.AllianceCoin;
        // Both amounts come from the client's health value, which the first blow doesn't change.
        // With 1,000 health, the blows deal 500 and 1,000, so the Titan is certainly defeated and
        // the player has a share in it.
        Attack(PlayerId, Model.tiTanHp / 2);
        Attack(OtherMember.userId, Model.tiTanHp);
        Model.GetAllianceTitan();
        _game.Online.WaitUntil(() => PlayerContext.UserBase.AllianceCoin > coins);

        UI_Panel_InjuryStatistics ranking = OpenDamageRanking();
        UI_InjuryRankItem2 ownRow = FindOwnRow(ranking);
        // Exactly one of the four boxes is expected to be visible in a row; Single throws
        // otherwise.
        Button[] chests = [ownRow.m_Box1, ownRow.m_Box2, ownRow.m_Box3, ownRow.m_Box4];
        (int Id, int Count)[] promised =
            [.. OpenChest(chests.Single(chest => chest.Visible)), .. OpenChest(ranking.m_HitReward)];
        _game.Tap(ranking.m_BackBtn);

        // The result of the Titan fight opens on the main screen.
        _game.Tap(Hall.m_BackBtn);
        _game.Online.WaitUntil(() => Screens.IsUIShow(ComDef.AllianceBossResultUI));
        _game.App.Step(1);
        var result = Panel<UI_Canvas_AllianceBossResult>(ComDef.AllianceBossResultUI);
        Assert.True(result.m_BossResult_Suc.Visible);
        Assert.False(result.m_BossResult_Fail.Visible);
        Assert.Equal($"{Model.LastTitanResult!.myRank!.attackDamage}", result.m_InjuryText.Text);

        List<Item> rewards = Model.LastTitanResult.itemList!.item;
        // Both chests can contain the same item, so counts are added up by id: (5, 10) and (5, 20)
        // become (5, 30). Both sides are sorted, because the order of the items doesn't matter
        // here.
        IEnumerable<(int Id, int Count)> promisedTotals =
            promised.GroupBy(item => item.Id).Select(items => (items.Key, items.Sum(item => item.Count)));
        Assert.Equal(promisedTotals.Order(), rewards.Select(item => (item.configId, item.count)).Order());

        // VisibleInTree also skips texts whose parent is hidden. Unlike above, the order counts:
        // the cells have to follow the list of rewards.
        IEnumerable<Text> countTexts = result.m_RewardParent.Children.Select(cell => ((UI_PropItemCell)cell).m_ItemBtn.m_Count);
        IEnumerable<string> shownCounts = countTexts.Where(text => text.VisibleInTree).Select(text => text.Text);
        Assert.Equal(rewards.Select(item => $"{item.count}"), shownCounts);

        // Compares the balance with the one from before the victory, so coins that were paid twice
        // would be noticed.
        int coinReward = rewards.Find(item => item.configId == (int)CURRENCY_TYPE.CURRENCY_TYPE_UNION_MONEY)!.count;
        Assert.Equal(coins + coinReward, PlayerContext.UserBase.AllianceCoin);

        _game.App.Press(Key.Escape);
        _game.App.Step(1);
        Assert.False(Screens.IsUIShow(ComDef.AllianceBossResultUI));
    }

    [Fact]
    public void Result_of_the_last_Titan_is_only_shown_once_if_the_server_repeats_it()
    {
        // The game may have requested the result after joining the alliance. Until that's refused, it doesn't ask again.
        _game.Online.WaitForReplies();
        // Turns each reply about the reward into a success. The second request therefore gets a
        // result again, and it's up to the client not to show it.
        _game.Online.Server.Faults.EditReply = reply => reply.getAllianceTitanRewardReply?.result = RESULT.RESULT_SUCCESS;
        Model.GetAllianceTitanReward();
        _game.Online.WaitUntil(() => Screens.IsUIShow(ComDef.AllianceBossResultUI));
        Screens.CloseUI(ComDef.AllianceBossResultUI);

        Model.GetAllianceTitanReward();
        // There is no screen to wait for if all goes well. The test waits for the reply instead,
        // and the step gives an unwanted screen time to open.
        _game.Online.WaitForReplies();
        _game.App.Step(1);
        Assert.False(Screens.IsUIShow(ComDef.AllianceBossResultUI));
    }

    [Fact]
    public void Next_Titan_is_stronger_after_a_victory()
    {
        OpenTitanPage();
        Attack(PlayerId, Model.tiTanHp);
        Model.GetAllianceTitan();
        // Waiting for the player's rank gives the Assert.Null below its meaning: there was a rank,
        // and it went away with the old Titan.
        _game.Online.WaitUntil(() => !Model.CanFightTitan && Model.MyTitanRank != null);

        WaitUntilMorning();
        _game.Online.WaitForReplies();
        _game.Online.WaitUntil(() => Model.CanFightTitan);
        Assert.Equal(2, Model.star);
        // The player hasn't fought the new Titan yet.
        Assert.Null(Model.MyTitanRank);
        // The alliance also has a new gift every day.
        _game.Online.WaitUntil(() => Model.HasGift);
    }

    [Fact]
    public void Players_without_vigor_can_buy_some_when_they_challenge_the_Titan()
    {
        OpenTitanPage();
        PlayerContext.Instance.UpdateCurrency4Server(new Currency { type = Vigor, num = 0 });
        // No wait follows, so the client has to refuse the fight and open the popup at once.
        Page.m_ChallengeBtn.Press();
        Assert.False(FightUtil.Session.isInFight);
        Assert.True(Screens.IsUIShow(ComDef.PopUpPanel));
    }

    [Fact]
    public void Titan_cannot_be_fought_after_it_has_left()
    {
        OpenTitanPage();
        Attack(PlayerId, damage: 1);
        // Leaves ten seconds until the Titan goes.
        _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(Model.lastTime - 10));
        Model.GetAllianceTitan();
        _game.Online.WaitForReplies();
        // The client's clock can be up to a second behind the server's, and the countdown is updated once a second.
        _game.App.Step(2);
        Assert.InRange(GetCountdown().TotalSeconds, 1, 10);
        Assert.True(Page.m_ChallengeBtn.Visible);

        // Twelve seconds are more than the countdown had left, so the page has to change without
        // another request from the test.
        _game.App.Step(12);
        Assert.False(Page.m_ChallengeBtn.Visible);
        Assert.Contains(Localize("AllianceTitanAway"), Page.VisibleText());
        // The next Titan appears at midnight, two hours later.
        Assert.InRange(GetCountdown().TotalMinutes, 119, 121);

        // Calls the model directly because the button is hidden by now; the model has to refuse as
        // well.
        Model.ChallengeTitan();
        Assert.False(FightUtil.Session.isInFight);
        _game.Online.WaitUntil(() => Page.m_RewardWaits.Visible);

        // Expects a text such as 01:59:58, which is parsed as hours, minutes and seconds.
        static TimeSpan GetCountdown() => TimeSpan.Parse(Page.m_RemainingTimeText.Text);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Fight_costs_no_vigor_if_the_Titan_is_gone_before_the_fight_ends(bool isDefeatedByOthers)
    {
        OpenTitanPage();
        int vigor = PlayerContext.UserBase.TaiTanStrength;
        Model.ChallengeTitan();
        _game.Online.WaitUntil(() => FightUtil.Session.isInFight && FightUtil.FightContr.View != null);
        // Either another member deals the Titan's full health in one blow, or the clock jumps to a
        // minute after its departure. The player's own fight goes on in both cases until they
        // leave it.
        if (isDefeatedByOthers)
            Attack(OtherMember.userId, Model.tiTanMaxHp);
        else
            _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(Model.lastTime + 60));
        _game.App.Step(5);

        UI_FightView fight = FightUtil.FightContr.View!;
        _game.Tap(fight.m_ExitBtn);
        UI_FightPause pauseMenu = fight.Children.OfType<UI_FightPause>().Single();
        _game.Online.WaitUntil(() => pauseMenu.m_Words.Text == Localize(Texts.FightTitanGone));
        _game.App.Step(1);
        _game.Tap(pauseMenu.m_Leave);

        _game.Online.WaitUntil(() => Screens.IsUIShow(ComDef.PopUpPanel));
        _game.App.Step(3);
        // The victory screen is only expected if other members killed the Titan. The message is
        // confirmed first, then that screen, and both lead back to the alliance.
        Assert.Equal(isDefeatedByOthers, Screens.IsUIShow(ComDef.TitanWinUITask));
        _game.Tap(BootedGame.MessageBox.m_Btn_okm);
        _game.App.Step(1);
        if (isDefeatedByOthers)
            _game.Tap(Panel<UI_TitanWin>(ComDef.TitanWinUITask).m_Confirm);
        _game.Online.WaitUntil(() => !FightUtil.Session.isInFight && Screens.IsUIShow(ComDef.AllianceUI));
        Assert.Equal(vigor, PlayerContext.UserBase.TaiTanStrength);
    }

    /// <summary>Opens the alliance screen on the Titan's tab, and closes the gift for new members that covers it.</summary>
    private void OpenTitanPage()
    {
        Screens.Open(ComDef.AllianceUI, push: true, AllianceTask.TitanTab);
        _game.Online.WaitUntil(() => Screens.IsUIShow(ComDef.JumpItemUI));
        _game.App.Step(3);
        // The steps before the click give the gift time to finish opening. The click aims at a
        // point on the screen, not at a node of the Titan's page.
        _game.App.Click(375, 1000).Step(1);
    }

    /// <summary>Adds damage to the Titan on the server, as if a member had just fought it.</summary>
    private void Attack(int userId, int damage) => _game.Online.Server.Edit(game =>
        game.Save.Alliance.Titan!.Blows.Add(new TitanBlow(userId, game.Now, damage)));

    /// <summary>Starts a fight, lets the heroes fight on their own, and waits for the result.</summary>
    /// <returns>The Titan's health at the start of the fight.</returns>
    private float Fight(Node startButton, string resultScreen)
    {
        _game.Tap(startButton);
        // The fight is set up over several frames, and there's no health to read until the monster
        // exists.
        _game.Online.WaitUntil(() => FightUtil.Session.isInFight && FightUtil.FightContr.Model?.Roles.monsters.Count > 0);
        float health = FightUtil.FightContr.Model.Roles.monsters.Single().currHp;
        FightUtil.FightContr.Model.SetAutoBattleMode(EmAutoFightWay.All);
        // Shortens the wait for the result. The scale has to return to 1 afterwards, or the rest
        // of the test would run at nine times the speed.
        App.Current.Clock.TimeScale = 9;
        _game.Online.WaitUntil(() => Screens.IsUIShow(resultScreen));
        App.Current.Clock.TimeScale = 1;
        _game.App.Step(3);
        return health;
    }

    private UI_Panel_InjuryStatistics OpenDamageRanking()
    {
        _game.Tap(Page.m_InjuryRankingBtn);
        _game.App.Step(1);
        return Hall.m_PanelChild.Children.OfType<UI_Panel_InjuryStatistics>().Single();
    }

    /// <summary>
    /// Rows are recognized by name, so Single also fails if another member has the player's name.
    /// </summary>
    private static UI_InjuryRankItem2 FindOwnRow(UI_Panel_InjuryStatistics ranking) =>
        ranking.m_ListScro.Children.Cast<UI_InjuryRankItem2>().Single(row => row.m_MemberName.Text == PlayerName);

    /// <summary>Returns the items that a chest's preview shows.</summary>
    private (int Id, int Count)[] OpenChest(Button chest)
    {
        _game.Tap(chest);
        _game.App.Step(1);
        List preview = Panel<VIP.UI_VIPPopUps>(ComDef.VipUI).m_Chest.m_ChestInfo.m_ChestInfoList;
        (int, int)[] items = [.. preview.Children.Cast<VIP.UI_ChestInfoItem>()
            .Select(row => (row.m_itemcell._configId, int.Parse(row.m_itemcell.m_Count.Text)))];
        // The items were copied into an array before, so closing the preview doesn't affect them.
        // It has to close so that the next chest can be tapped.
        Screens.CloseUI(ComDef.VipUI);
        _game.App.Step(1);
        return items;
    }

    /// <summary>Waits until the next morning. Titans appear at midnight and leave at 10 p.m.</summary>
    private void WaitUntilMorning()
    {
        const int day = 86400, timeZone = 28800, morning = 6 * 3600;
        ServerClock clock = _game.Online.Server.Clock;
        // The time zone's 28,800 seconds shift the clock by eight hours, so that the remainder
        // counts from local midnight. At 8 p.m. it is 72,000, and the clock advances by 86,400 -
        // 72,000 + 21,600 = 36,000 seconds to 6 a.m. At 1 a.m. it advances by 29 hours, to the
        // following day, so each call passes midnight exactly once.
        int sinceMidnight = (clock.Now + timeZone) % day;
        clock.Advance(TimeSpan.FromSeconds(day - sinceMidnight + morning));
    }
}
