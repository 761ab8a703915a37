using Common;
using PVP;
using UIPrefab;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests the arena's screens with the local server.</summary>
[Collection("Game")]
public sealed class ArenaScreenTests : IDisposable
{
    private readonly PlayerGame _game = new(prepare: game =>
    {
        LocalizationManager.Instance.Init();
        game.Save.World.Seed = 7;
    });
    private readonly UI_ArenaMainPanel _arena;

    public ArenaScreenTests()
    {
        UIManager.Instance.Open(ComDef.ArenaUI, push: true);
        _arena = Panel<UI_ArenaMainPanel>(ComDef.ArenaUI);
        // Opening the arena loads its data.
        _game.Online.WaitUntil(() => Player.arenaData.Endtime > 0);
    }

    private static PlayerContext Player => PlayerContext.Instance;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Searching_shows_an_opponent_and_going_back_returns_to_the_main_view()
    {
        Assert.True(_arena.m_Grade.Visible);
        Assert.False(_arena.m_Attack.Touchable);
        _arena.m_Find.Press();
        _game.Online.WaitUntil(() => _arena.m_Attack.Touchable);
        Assert.False(_arena.m_Grade.Visible);
        ArenaOpponent first = Player.curTargetArenaData!;
        UI_ReadyFight told = _arena.m_Ready;
        Assert.Equal(
            (first.User.name, $"{first.Heroes.Sum(hero => hero.m_Power)}"), (told.m_UserName.Text, told.m_FightPowText.Text));
        Assert.Equal(
            ($"{first.Reply.targetCup}", $"{first.Reply.targetRank}"), (told.m_Score.Text, told.m_GlobalRank.Text));
        Assert.Equal(5, first.Fighters.Select(fighter => fighter.Stance).Distinct().Count());

        // The selected team is kept when the opponent changes.
        _arena.m_TeamList.Page = 2;
        int tickets = PlayerContext.UserBase.PVPStrength;
        Assert.Equal("x1", _arena.m_Change.m_Count.Text);
        _arena.m_Change.Press();
        Assert.False(_arena.m_Attack.Touchable);
        _game.Online.WaitUntil(() => Player.curTargetArenaData != first && _arena.m_Attack.Touchable);
        Assert.Equal(tickets - 1, PlayerContext.UserBase.PVPStrength);
        _game.Online.WaitUntil(() => Player.GetSecondsToNextPoint(Regeneration.ArenaTickets) > 0);
        Assert.Equal((2, 3), (_arena.m_TeamList.Page, Player.formationModel.currPageIndex));
        Assert.EndsWith("3", _arena.m_TeamText.Text);
        Assert.Equal($"{Player.formationModel.GetFormationData(3).power}", _arena.m_FightPowText.Text);

        // The selected team has no heroes.
        _arena.m_Attack.Press();
        Assert.Equal(Localize(Texts.TeamNeedsHero), BootedGame.Message);
        UIManager.Instance.CloseUI(ComDef.PopUpPanel);

        _arena.m_Back.Press();
        Assert.True(_arena.m_Grade.Visible);
        // The revenge button in the battle log selects the attacker as the opponent.
        _game.Online.Server.Edit(game => game.Save.Arena.Log.Add(new PvpLog
        {
            pvpId = 7, UserInfo = game.World.GetPlayersNearPower(game.Power).Last().Summary,
            isShowRevenge = 1, createtime = game.Now,
        }));
        _arena.m_Grade.m_JiaoZhan.Click();
        _game.Online.WaitUntil(() => Player.WarLogList.Count == 1);
        _game.Online.App.Step();
        var attack = (UI_FightLogItem)Panel<UI_FightLog>(ComDef.FightLog).m_LogList.Item(0)!;
        Assert.True(attack.m_New.Visible);
        attack.m_FightBack.Press();
        _game.Online.WaitUntil(() => _arena.m_Attack.Touchable);
        Assert.Equal((false, attack.m_UserName.Text), (_arena.m_Grade.Visible, told.m_UserName.Text));
        _arena.m_Back.Press();
        Player.GetPvpLog();
        PlayerContext.WarLogData seen = Player.WarLogList[0];
        _game.Online.WaitUntil(() => Player.WarLogList[0] != seen);
        Assert.False(Player.WarLogList[0].isNew);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.ArenaUI));
        _arena.m_Back.Press();
        Assert.False(UIManager.Instance.IsUIShow(ComDef.ArenaUI));
    }

    [Fact]
    public void New_opponent_can_be_attacked_if_found_while_the_team_screen_was_open()
    {
        Player.formationModel.SetFightTeam(2);
        _arena.m_Find.Press();
        _game.Online.WaitUntil(() => _arena.m_Attack.Touchable);
        // The player's default team is preselected.
        Assert.EndsWith("2", _arena.m_TeamText.Text);
        Assert.Equal(1, _arena.m_TeamList.Page);
        ArenaOpponent first = Player.curTargetArenaData!;
        _arena.m_Change.Press();
        _arena.m_Use.Click();
        _game.Online.WaitUntil(() => Player.curTargetArenaData != first);
        UIManager.Instance.CloseUI(ComDef.FormationUITask);
        Assert.Equal((true, Player.curTargetArenaData!.User.name), (_arena.m_Attack.Touchable, _arena.m_Ready.m_UserName.Text));
    }

    [Fact]
    public void Editing_the_defense_team_does_not_change_the_default_attack_team()
    {
        FormationModel teams = Player.formationModel;
        teams.GetFormationData(2).UpdateHeroByIndex(0, teams.GetFormationData(1).heroList.First(hero => hero > 0));
        teams.SetDefend(2);
        _arena.Refresh();
        Assert.EndsWith("2", _arena.m_TeamText.Text);
        foreach (Node way in (Node[])[_arena.m_HeroList.m_HeroList.ChildAt(4), _arena.m_Use])
        {
            way.Click();
            _game.Online.WaitUntil(() => FormationController.GetView() != null);
            Assert.True(FormationController.GetView()!.SaveTeam());
            Assert.Equal((2, 1), (teams.GetDefFormationData()!.teamId, teams.GetDefaultFormationData().teamId));
            UIManager.Instance.CloseUI(ComDef.FormationUITask);
        }
    }

    [Fact]
    public void Clouds_cover_the_arena_until_the_server_answers_a_fight_request()
    {
        _arena.m_Find.Press();
        _game.Online.WaitUntil(() => _arena.m_Attack.Touchable);
        _game.Online.Server.Edit(game => game.Save.Currencies[CURRENCY_TYPE.CURRENCY_TYPE_ARENA_TICKET] = 0);
        _arena.m_Attack.Press();
        Assert.True(GameSceneMgr.AreCloudsClosed);
        _game.Online.WaitUntil(() => !GameSceneMgr.AreCloudsClosed);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.ArenaUI));
    }

    [Fact]
    public void Ticket_costs_and_cup_changes_match_what_the_arena_shows()
    {
        const CURRENCY_TYPE tickets = CURRENCY_TYPE.CURRENCY_TYPE_ARENA_TICKET;
        _game.Online.Server.Edit(game =>
        {
            ArenaRules.SetCups(game, 500);
            // Just enough for two fights.
            game.Pay(tickets, game.Amount(tickets) - 4);
        });
        _arena.m_Find.Press();
        _game.Online.WaitUntil(() => _arena.m_Attack.Touchable);
        Assert.Equal(("500", "x2"), (_arena.m_Score.Text, _arena.m_Attack.m_Count.Text));
        UI_ReadyFight stakes = _arena.m_Ready;
        string enemy = stakes.m_UserName.Text;
        int lost = int.Parse(stakes.m_LoseScore.Text);
        Assert.InRange(lost, -36, -1);

        FormationModel teams = Player.formationModel;
        foreach ((int place, int hero) in teams.GetFormationData(1).heroList.Index())
            teams.GetFormationData(2).UpdateHeroByIndex(place, hero);
        _arena.m_TeamList.Page = 1;
        _arena.m_Attack.Press();
        UI_FightView fight = WaitForFight();
        Assert.Equal(2, FightUtil.Session.Setup.Team?.teamId);
        // Meanwhile, the opponent wins cups elsewhere.
        _game.Online.Server.Edit(game => game.Save.World.AddCups(game.Save.Arena.Offer!.UserId, 300));
        fight.m_ExitBtn.Click();
        fight.Children.OfType<UI_FightPause>().Single().m_Leave.Click();
        UI_PvpLose defeat = WaitForResult<UI_PvpLose>(ComDef.PvpLoseUITask);
        Assert.Equal(($"{lost}", 2), (defeat.m_JiaBeishu.Text, PlayerContext.UserBase.PVPStrength));
        defeat.m_Confirm.Click();

        // The player can try again, with updated stakes.
        _game.Online.WaitUntil(() => _arena.m_Attack.Touchable && !GameSceneMgr.AreCloudsClosed);
        Assert.Equal((enemy, $"{500 + lost}"), (stakes.m_UserName.Text, _arena.m_Score.Text));
        int won = int.Parse(stakes.m_WinScore.Text);
        (string Food, string Ore) plunder = (stakes.m_Foodstuff.Text, stakes.m_Mineral.Text);
        (int food, int ore) = GetResources();
        Assert.InRange(won, 5, 45);
        _arena.m_Attack.Press();
        WaitForFight();
        FightUtil.FightContr.Model.KillMonsters();
        UI_PvpWin victory = WaitForResult<UI_PvpWin>(ComDef.PvpWinUITask);
        Assert.Equal(($"+{won}", 0), (victory.m_JiaBeishu.Text, PlayerContext.UserBase.PVPStrength));
        Assert.Equal(plunder, ($"{GetResources().Food - food}", $"{GetResources().Ore - ore}"));
        // The rewards of the defeat contained neither food nor ore.
        IEnumerable<string> rewards = victory.m_ResList.Children.Cast<UI_ResCell>().Select(cell => cell.m_ShuLiang.Text);
        Assert.Contains(plunder.Food, rewards);
        Assert.Contains(plunder.Ore, rewards);
        victory.m_Confirm.Click();
        _game.Online.WaitUntil(() => _arena.m_Grade.Visible && !GameSceneMgr.AreCloudsClosed);
        Assert.Equal($"{500 + lost + won}", _arena.m_Score.Text);

        // The battle log shows the newest fight first.
        _arena.m_Grade.m_JiaoZhan.Click();
        _game.Online.WaitUntil(() => Player.WarLogList.Count == 2);
        _game.Online.App.Step();
        List log = Panel<UI_FightLog>(ComDef.FightLog).m_LogList;
        Assert.Equal(
            [(enemy, Localize(Texts.Victory), $"+{won}", true), (enemy, Localize(Texts.Defeat), $"{lost}", false)],
            log.Children.Cast<UI_FightLogItem>()
                .Select(row => (row.m_UserName.Text, row.m_State.Text, row.m_DeltaCup.Text, row.m_Foodstuff.Visible)));
        UIManager.Instance.CloseUI(ComDef.FightLog);

        // One ticket is enough to change the opponent.
        _arena.m_Find.Press();
        _game.Online.WaitUntil(() => _arena.m_Attack.Touchable);
        _game.Online.Server.Edit(game => game.Give(tickets, 1));
        Player.GetVigorPoint();
        _game.Online.WaitUntil(() => PlayerContext.UserBase.PVPStrength == 1);
        _arena.m_Change.Press();
        _game.Online.WaitUntil(() => PlayerContext.UserBase.PVPStrength == 0 && _arena.m_Attack.Touchable);

        // Without tickets, the player is offered some and stays in the arena.
        foreach (Button wish in (Button[])[_arena.m_Change, _arena.m_Attack])
        {
            wish.Click();
            Assert.Equal((false, true), (GameSceneMgr.AreCloudsClosed, UIManager.Instance.IsUIShow(ComDef.PopUpPanel)));
            UIManager.Instance.CloseUI(ComDef.PopUpPanel);
        }

        static (int Food, int Ore) GetResources() => (
            Player.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_FOOD),
            Player.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_ORE));

        UI_FightView WaitForFight()
        {
            _game.Online.WaitUntil(() => FightUtil.Session.isInFight && FightUtil.FightContr.View != null);
            _game.Online.App.Step(5);
            return FightUtil.FightContr.View!;
        }

        T WaitForResult<T>(string screen) where T : Component
        {
            _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(screen));
            _game.Online.App.Step(3);
            return Panel<T>(screen);
        }
    }

    [Fact]
    public void Arena_closes_for_the_settlement_and_reopens_for_the_next_season()
    {
        int end = Player.arenaData.Endtime;
        _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(end - _game.Online.Server.Clock.Now - 90));
        Sync();
        Assert.True(_arena.m_Find.Visible);
        Assert.StartsWith(Localize(Texts.SeasonEndsIn) + 1 + Localize(Texts.MinuteUnit), _arena.m_Grade.m_time.Text);
        _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(95));
        Sync();
        Assert.Equal((false, true), (_arena.m_Find.Visible, _arena.m_Grade.m_Resulting.Visible));
        Assert.StartsWith("Counting ends in 59m", _arena.m_Grade.m_time.Text);
        _game.Online.Server.Clock.Advance(TimeSpan.FromHours(1));
        _game.Online.WaitUntil(() => _arena.m_Find.Visible);
        Assert.Equal(end + 7 * 86400, Player.arenaData.Endtime);

        void Sync()
        {
            _game.Online.Send<Server.GetVigorPointReply>(new Client.ClientMessage { getVigorPoint = new() });
            _game.Online.App.Step(2);
        }
    }

    [Fact]
    public void Attacking_after_the_season_ends_shows_a_message_and_returns_to_the_main_view()
    {
        _arena.m_Find.Press();
        _game.Online.WaitUntil(() => _arena.m_Attack.Touchable);
        _game.Online.AdvanceTime(TimeSpan.FromSeconds(Player.arenaData.Endtime - _game.Online.Server.Clock.Now + 5));
        _game.Online.App.Step(2);
        foreach (Button wish in (Button[])[_arena.m_Change, _arena.m_Attack])
        {
            wish.Click();
            Assert.Equal(Localize(Texts.SeasonBeingSettled), BootedGame.Message);
        }
        BootedGame.MessageBox.m_Btn_okm.Click();
        Assert.Equal((true, false), (_arena.m_Grade.Visible, FightUtil.Session.isInFight));
    }

    [Fact]
    public void New_grade_is_announced_once_after_the_daily_gift()
    {
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.JumpItemUI));
        _game.Online.App.Step(3);
        // The second grade's rewards: diamonds, coins, arena coins and books.
        var gift = Panel<UI_RankRewardTip>(ComDef.JumpItemUI);
        Assert.Equal(
            ["12", "2800", "43", "3"],
            gift.m_Middle.m_rewardList.Children.Cast<Common.UI_ItemCell>().Select(cell => cell.m_Count.Text));
        _game.Online.Server.Edit(game => ArenaRules.SetCups(game, 700));
        Player.ReloadPvpInfo();
        _game.Online.WaitUntil(() => Player.arenaData.Grade == 5);
        _game.Online.App.Step(1);
        gift.m_Anywhere.Click();
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ArenaDefine.GradeUp));
        var news = Panel<UI_Segment>(ArenaDefine.GradeUp);
        Assert.Equal(("700+", "Promoted to Gold!"), (news.m_RankLevelValue.Text, news.m_Word1.Text));
        news.m_Anywhere.Click();
        _arena.m_Grade.m_JiangLi.Click();
        _game.Online.App.Step(0.5);
        UI_LevlItem[] grades = [.. Panel<UI_RankReward>(ComDef.RankRewardUITask).m_LevelRewardList.m_LevelRewardList.Children
            .Cast<UI_LevlItem>()];
        Assert.Equal("700+", grades.Single(grade => grade.m_DiTu1.VisibleInTree).m_LevelValue.Text);
        Assert.Equal(
            ["12", "2800", "43", "3"],
            grades[1].m_rewardList.Children.Cast<Common.UI_ItemCell>().Select(cell => cell.m_Count.Text));
        _arena.Refresh();
        _game.Online.App.Step(2);
        Assert.False(UIManager.Instance.IsUIShow(ArenaDefine.GradeUp));
        UIManager.Instance.CloseUI(ComDef.RankRewardUITask);

        // The shop button opens the arena shop.
        _arena.m_Grade.m_ShangDian.Press();
        _game.Online.App.Step(1);
        Assert.True(Panel<Shop.UI_ShopPanel>(ComDef.ShopUI).m_ArenaBtn.Selected);
        UIManager.Instance.CloseUI(ComDef.ShopUI);
        _arena.m_Grade.m_PaiHang.Press();
        Assert.True(UIManager.Instance.IsUIShow(ComDef.RankUITask));
        UIManager.Instance.CloseUI(ComDef.RankUITask);

        // The highest grade works too, even though there's no next one.
        _game.Online.Server.Edit(game => ArenaRules.SetCups(game, 100_000));
        Player.ReloadPvpInfo();
        _game.Online.WaitUntil(() => Player.arenaData.Grade > 5);
        _arena.Refresh();
        Assert.Equal("100000", _arena.m_Score.Text);
    }

    [Fact]
    public void Searches_and_results_rejected_by_the_server_change_nothing()
    {
        Player.arenaData.Score = 700;
        _game.Online.Server.Edit(game => game.Save.Currencies[CURRENCY_TYPE.CURRENCY_TYPE_ARENA_TICKET] = 0);
        Player.GetPvpTarget(PlayerContext.ChangeOpponent);
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.TipsPanel));
        Assert.Null(Player.curTargetArenaData);
        Assert.True(_arena.m_Grade.Visible);

        Player.GetPvpReward(won: true);
        bool ended = false;
        EventManager.AddListener(EventNameConstant.EventOnOpenPvpLoseTask, _ => ended = true);
        _game.Online.WaitUntil(() => ended);
        Assert.Equal((700, 1), (Player.arenaData.Score, Player.arenaData.Grade));
    }
}
