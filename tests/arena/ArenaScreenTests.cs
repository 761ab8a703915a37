/*
 * Checks the arena from the player's side: finding and changing opponents, fights, the battle log,
 * seasons, grades and rewards. The constructor opens the arena and waits for its data. A test then
 * presses buttons or calls the shared PlayerContext, lets WaitUntil run the game until the effect
 * arrives, and compares the screen with the client's data. Tests with a fight go from FindOpponent
 * through StartFight to WaitForResult, and confirm the result to return to the arena. Edits of the
 * server's save don't show in the client until a later reply brings them.
 */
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
    /// <summary>
    /// Expected texts come from Localize or are literals such as "Promoted to Gold!", so
    /// localization is initialized as part of the preparation.
    /// </summary>
    private readonly PlayerGame _game = new(prepare: game =>
    {
        LocalizationManager.Instance.Init();
        game.Save.World.Seed = 7;
    });
    /// <summary>
    /// Looked up once and used for the whole test, even while other screens cover the arena.
    /// </summary>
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
    public void Searching_for_an_arena_opponent_shows_their_details()
    {
        Assert.True(_arena.m_Grade.Visible);
        // The attack button can only be touched when an opponent is ready, which is why the other
        // tests wait for this property.
        Assert.False(_arena.m_Attack.Touchable);

        FindOpponent();
        Assert.False(_arena.m_Grade.Visible);
        ArenaOpponent opponent = Player.curTargetArenaData!;
        Assert.Equal(opponent.User.name, _arena.m_Ready.m_UserName.Text);
        // The displayed power isn't a value of its own but the sum over the opponent's heroes.
        Assert.Equal($"{opponent.Heroes.Sum(hero => hero.m_Power)}", _arena.m_Ready.m_FightPowText.Text);
        Assert.Equal($"{opponent.Reply.targetCup}", _arena.m_Ready.m_Score.Text);
        Assert.Equal($"{opponent.Reply.targetRank}", _arena.m_Ready.m_GlobalRank.Text);
        // Each hero has a position of their own.
        Assert.Equal(5, opponent.Fighters.Select(fighter => fighter.Stance).Distinct().Count());
    }

    [Fact]
    public void Back_button_returns_from_an_arena_opponent_to_the_main_view_of_the_arena()
    {
        FindOpponent();
        // The same button works in two stages: the first press only leaves the opponent, the
        // second closes the arena. Both take effect without a wait.
        _arena.m_Back.Press();
        Assert.True(_arena.m_Grade.Visible);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.ArenaUI));

        _arena.m_Back.Press();
        Assert.False(UIManager.Instance.IsUIShow(ComDef.ArenaUI));
    }

    [Fact]
    public void Attack_button_stays_hidden_if_the_player_goes_back_while_it_is_appearing()
    {
        _arena.m_Find.Press();
        // Catches the moment when the animation has started but the button isn't ready. An
        // animation that kept running after the player went back would show the button during the
        // step that follows.
        _game.Online.WaitUntil(() => _arena.m_RerollAlpha.Playing);
        _arena.m_Back.Press();
        _game.Online.App.Step(1);
        Assert.Equal(0, _arena.m_Btn.Alpha);
        Assert.False(_arena.m_Attack.Touchable);
    }

    [Fact]
    public void Changing_the_arena_opponent_costs_a_ticket_and_keeps_the_selected_team()
    {
        FindOpponent();
        // Pages count from 0 and teams from 1, so page 2 stands for team 3 in the assertions
        // below.
        _arena.m_TeamList.Page = 2;
        int tickets = PlayerContext.UserBase.PVPStrength;
        Assert.Equal("x1", _arena.m_Change.m_Count.Text);

        // Kept to notice the change. The wait needs both conditions: a different opponent shows
        // that the reply has arrived, and the touchable button that the screen is ready again.
        ArenaOpponent first = Player.curTargetArenaData!;
        _arena.m_Change.Press();
        Assert.False(_arena.m_Attack.Touchable);
        _game.Online.WaitUntil(() => Player.curTargetArenaData != first && _arena.m_Attack.Touchable);
        Assert.Equal(tickets - 1, PlayerContext.UserBase.PVPStrength);
        // A spent ticket grows back, so the countdown to the next one has to be running.
        _game.Online.WaitUntil(() => Player.GetSecondsToNextPoint(Regeneration.ArenaTickets) > 0);

        Assert.Equal(2, _arena.m_TeamList.Page);
        Assert.Equal(3, Player.formationModel.currPageIndex);
        Assert.EndsWith("3", _arena.m_TeamText.Text);
        Assert.Equal($"{Player.formationModel.GetFormationData(3).power}", _arena.m_FightPowText.Text);
    }

    [Fact]
    public void Team_without_heroes_cannot_attack_an_arena_opponent()
    {
        FindOpponent();
        // Team 3 is still empty in this new game, so it needs no preparation.
        _arena.m_TeamList.Page = 2;
        _arena.m_Attack.Press();
        Assert.Equal(Localize(Texts.TeamNeedsHero), BootedGame.Message);
    }

    [Fact]
    public void Revenge_button_in_the_battle_log_shows_the_attacker()
    {
        AddAttackToLog(id: 7);
        UI_FightLogItem attack = OpenBattleLog(fightCount: 1)[0];
        attack.m_FightBack.Press();
        // The attacker appears in the same view as an opponent from a search, though Find was
        // never pressed.
        _game.Online.WaitUntil(() => _arena.m_Attack.Touchable);
        Assert.False(_arena.m_Grade.Visible);
        Assert.Equal(attack.m_UserName.Text, _arena.m_Ready.m_UserName.Text);
    }

    [Fact]
    public void Battle_log_only_says_that_it_is_empty_after_it_has_been_loaded()
    {
        // As long as the server is silent, the client can't know whether there are any fights, so
        // it mustn't claim that there are none. The end of the block lets the server answer, and
        // only then may the tip appear.
        using (new ServerSilence(_game.Online.Server))
        {
            _arena.m_Grade.m_JiaoZhan.Click();
            _game.Online.App.Step(0.5);
            Assert.False(Panel<UI_FightLog>(ComDef.FightLog).m_Tip.Visible);
        }
        _game.Online.WaitUntil(() => Panel<UI_FightLog>(ComDef.FightLog).m_Tip.Visible);
    }

    [Fact]
    public void Attacks_are_no_longer_marked_as_new_after_the_player_has_seen_them_in_the_battle_log()
    {
        AddAttackToLog(id: 7);
        AddAttackToLog(id: 8);
        Assert.All(OpenBattleLog(fightCount: 2), attack => Assert.True(attack.m_New.Visible));

        // The log is updated if another attack follows while it's open.
        AddAttackToLog(id: 9);
        // The log stays open during this request. The two attacks that are already on display have
        // to remain new along with the third.
        Player.GetPvpLog();
        _game.Online.WaitForReplies();
        Assert.Equal([true, true, true], Player.WarLogList.Select(attack => attack.isNew));

        // Closing the log is what counts as having seen the attacks, so the next request has to
        // return them without the mark.
        Panel<UI_FightLog>(ComDef.FightLog).m_closeButton.Click();
        Player.GetPvpLog();
        _game.Online.WaitForReplies();
        Assert.DoesNotContain(Player.WarLogList, attack => attack.isNew);
    }

    [Fact]
    public void Arena_opponent_found_while_the_team_editor_is_open_can_be_attacked()
    {
        // Chosen before the search, so that the arena has a default other than team 1 to
        // preselect. Team 2 is page 1.
        Player.formationModel.SetFightTeam(2);
        FindOpponent();
        // The player's default team is preselected.
        Assert.EndsWith("2", _arena.m_TeamText.Text);
        Assert.Equal(1, _arena.m_TeamList.Page);

        ArenaOpponent firstOpponent = Player.curTargetArenaData!;
        // The editor opens right after the request, before its reply is handled, so the new
        // opponent arrives while the arena is covered. Once the editor closes, the button has to
        // work without another wait.
        _arena.m_Change.Press();
        _arena.m_Use.Click();
        _game.Online.WaitUntil(() => Player.curTargetArenaData != firstOpponent);
        UIManager.Instance.CloseUI(ComDef.FormationUITask);
        Assert.True(_arena.m_Attack.Touchable);
        Assert.Equal(Player.curTargetArenaData!.User.name, _arena.m_Ready.m_UserName.Text);
    }

    [Fact]
    public void Editing_the_defense_team_does_not_change_the_default_attack_team()
    {
        FormationModel teams = Player.formationModel;
        // Empty positions hold no positive id and are skipped. The hero goes to team 2, which
        // needs one to serve as the defense.
        int heroId = teams.GetFormationData(1).heroList.First(hero => hero > 0);
        teams.GetFormationData(2).UpdateHeroByIndex(0, heroId);
        // Defense and attack now use different teams, 2 and 1, so a mix-up between them would
        // show.
        teams.SetDefend(2);
        _arena.Refresh();
        Assert.EndsWith("2", _arena.m_TeamText.Text);

        // The editor can be opened from a hero's slot or with the button. Both ways have to save
        // the defense team and leave the default team alone.
        Node heroSlot = _arena.m_HeroList.m_HeroList.ChildAt(4);
        EditTeam(heroSlot);
        EditTeam(_arena.m_Use);

        void EditTeam(Node editButton)
        {
            editButton.Click();
            _game.Online.WaitUntil(() => FormationController.GetView() != null);
            Assert.True(FormationController.GetView()!.SaveTeam());
            Assert.Equal(2, teams.GetDefFormationData()!.teamId);
            Assert.Equal(1, teams.GetDefaultFormationData().teamId);
            UIManager.Instance.CloseUI(ComDef.FormationUITask);
        }
    }

    [Fact]
    public void Clouds_cover_the_arena_until_the_server_replies_to_a_fight_request()
    {
        FindOpponent();
        // Only the server's tickets are removed. The client still believes that it can pay, so it
        // closes the clouds and sends the request, and the refusal has to open them again.
        _game.Online.Server.Edit(game => game.Save.Currencies[CURRENCY_TYPE.CURRENCY_TYPE_ARENA_TICKET] = 0);
        _arena.m_Attack.Press();
        Assert.True(GameSceneMgr.AreCloudsClosed);
        _game.Online.WaitUntil(() => !GameSceneMgr.AreCloudsClosed);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.ArenaUI));
    }

    [Fact]
    public void Players_can_attack_the_same_arena_opponent_again_after_a_defeat()
    {
        // An attack costs two tickets, so four are just enough for the two fights of this test.
        SetCupsAndTickets(cups: 500, tickets: 4);
        FindOpponent();
        UI_ReadyFight stakes = _arena.m_Ready;
        string opponent = stakes.m_UserName.Text;
        // The text includes the minus sign, so the number can be added later: with -12, the score
        // falls from 500 to 500 + -12 = 488.
        int lostCups = int.Parse(stakes.m_LoseScore.Text);
        Assert.InRange(lostCups, -36, -1);
        Assert.Equal("500", _arena.m_Score.Text);
        Assert.Equal("x2", _arena.m_Attack.m_Count.Text);

        // Team 2 gets the heroes of team 1 so that it can fight. Selecting it instead of the
        // default team shows that the choice on the screen reaches the fight.
        CopyFirstTeamToSecond();
        _arena.m_TeamList.Page = 1;
        UI_FightView fight = StartFight();
        Assert.Equal(2, FightUtil.Session.Setup.Team?.teamId);
        // Cups that the opponent wins elsewhere in the meantime don't change the result.
        _game.Online.Server.Edit(game => game.Save.World.AddCups(game.Save.Arena.Offer!.UserId, 300));
        // Leaving the fight from the pause menu counts as a defeat.
        fight.m_ExitBtn.Click();
        fight.Children.OfType<UI_FightPause>().Single().m_Leave.Click();
        UI_PvpLose defeat = WaitForResult<UI_PvpLose>(ComDef.PvpLoseUITask);
        Assert.Equal($"{lostCups}", defeat.m_JiaBeishu.Text);
        Assert.Equal(2, PlayerContext.UserBase.PVPStrength);

        defeat.m_Confirm.Click();
        _game.Online.WaitUntil(() => _arena.m_Attack.Touchable && !GameSceneMgr.AreCloudsClosed);
        // The opponent stays after a defeat, so the second fight starts without another search.
        Assert.Equal(opponent, stakes.m_UserName.Text);
        Assert.Equal($"{500 + lostCups}", _arena.m_Score.Text);
        // The arena now shows the stakes of the next fight.
        int cupsToWin = int.Parse(stakes.m_WinScore.Text);
        StartFight();
        FightUtil.FightContr.Model.KillMonsters();
        UI_PvpWin victory = WaitForResult<UI_PvpWin>(ComDef.PvpWinUITask);
        Assert.Equal($"+{cupsToWin}", victory.m_JiaBeishu.Text);
        victory.m_Confirm.Click();
        _game.Online.WaitUntil(() => _arena.m_Grade.Visible && !GameSceneMgr.AreCloudsClosed);

        // The battle log starts with the newest fight.
        UI_FightLogItem[] log = OpenBattleLog(fightCount: 2);
        // The won cups carry a plus sign and the lost ones their minus sign. Only the victory has
        // plunder.
        AssertLogEntry(log[0], opponent, Texts.Victory, $"+{cupsToWin}", hasPlunder: true);
        AssertLogEntry(log[1], opponent, Texts.Defeat, $"{lostCups}", hasPlunder: false);
    }

    [Fact]
    public void Winning_an_arena_fight_earns_the_displayed_cups_and_resources()
    {
        // Two tickets pay for exactly one attack, which is why none are left after the victory.
        SetCupsAndTickets(cups: 500, tickets: 2);
        FindOpponent();
        UI_ReadyFight stakes = _arena.m_Ready;
        int wonCups = int.Parse(stakes.m_WinScore.Text);
        string plunderedFood = stakes.m_Foodstuff.Text;
        string plunderedOre = stakes.m_Mineral.Text;
        Assert.InRange(wonCups, 5, 45);

        // Noted before the fight, because the plunder is checked as the difference between the
        // amounts before and after it. The difference is compared as text, so the screen has to
        // show the plunder unabbreviated.
        int food = Player.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_FOOD);
        int ore = Player.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_ORE);
        StartFight();
        FightUtil.FightContr.Model.KillMonsters();
        UI_PvpWin victory = WaitForResult<UI_PvpWin>(ComDef.PvpWinUITask);
        Assert.Equal($"+{wonCups}", victory.m_JiaBeishu.Text);
        Assert.Equal(0, PlayerContext.UserBase.PVPStrength);
        Assert.Equal(plunderedFood, $"{Player.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_FOOD) - food}");
        Assert.Equal(plunderedOre, $"{Player.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_ORE) - ore}");
        IEnumerable<string> rewards = victory.m_ResList.Children.Cast<UI_ResCell>().Select(cell => cell.m_ShuLiang.Text);
        Assert.Contains(plunderedFood, rewards);
        Assert.Contains(plunderedOre, rewards);

        victory.m_Confirm.Click();
        _game.Online.WaitUntil(() => _arena.m_Grade.Visible && !GameSceneMgr.AreCloudsClosed);
        Assert.Equal($"{500 + wonCups}", _arena.m_Score.Text);
    }

    [Fact]
    public void Players_without_arena_tickets_can_buy_some_when_they_attack_or_switch_opponents()
    {
        SetCupsAndTickets(cups: 500, tickets: 1);
        FindOpponent();
        // The server's edit doesn't reach the client by itself. This request brings the new number
        // of tickets, and the wait makes sure that the client starts with exactly one.
        Player.GetVigorPoint();
        _game.Online.WaitUntil(() => PlayerContext.UserBase.PVPStrength == 1);
        // One ticket is enough to change the opponent.
        _arena.m_Change.Press();
        _game.Online.WaitUntil(() => PlayerContext.UserBase.PVPStrength == 0 && _arena.m_Attack.Touchable);

        // Changing the opponent costs one ticket and attacking costs two, but with none left, both
        // have to offer a purchase.
        AssertOffersTickets(_arena.m_Change);
        AssertOffersTickets(_arena.m_Attack);

        static void AssertOffersTickets(Button button)
        {
            button.Click();
            Assert.False(GameSceneMgr.AreCloudsClosed);
            Assert.True(UIManager.Instance.IsUIShow(ComDef.PopUpPanel));
            // Closed again so that the popup of the first button can't make the check of the
            // second one pass.
            UIManager.Instance.CloseUI(ComDef.PopUpPanel);
        }
    }

    [Fact]
    public void Arena_is_closed_for_an_hour_between_seasons()
    {
        int seasonEnd = Player.arenaData.Endtime;
        ServerClock clock = _game.Online.Server.Clock;
        // Stops 90 seconds before the end. That's shown as one minute, with enough seconds to
        // spare for the steps in between.
        clock.Advance(TimeSpan.FromSeconds(seasonEnd - clock.Now - 90));
        SyncClock();
        Assert.True(_arena.m_Find.Visible);
        Assert.StartsWith(Localize(Texts.SeasonEndsIn) + 1 + Localize(Texts.MinuteUnit), _arena.m_Grade.m_time.Text);

        // 95 seconds later, the season has been over for about five seconds. Of the hour's break,
        // 59 minutes and some seconds remain, which are shown as 59m.
        clock.Advance(TimeSpan.FromSeconds(95));
        SyncClock();
        Assert.False(_arena.m_Find.Visible);
        Assert.True(_arena.m_Grade.m_Resulting.Visible);
        Assert.StartsWith("Counting ends in 59m", _arena.m_Grade.m_time.Text);

        clock.Advance(TimeSpan.FromHours(1));
        _game.Online.WaitUntil(() => _arena.m_Find.Visible);
        // The hour's break is part of the week: the next season ends exactly seven days after the
        // last one, not seven days and an hour.
        int nextSeasonEnd = seasonEnd + 7 * 86400;
        Assert.Equal(nextSeasonEnd, Player.arenaData.Endtime);

        // Any reply from the server updates the client's clock.
        void SyncClock()
        {
            // The request itself doesn't matter here, only that there is a reply. The steps that
            // follow let the screen's countdown catch up.
            _game.Online.Send<Server.GetVigorPointReply>(new Client.ClientMessage { getVigorPoint = new() });
            _game.Online.App.Step(2);
        }
    }

    [Fact]
    public void Arena_opens_by_itself_even_if_the_server_settles_the_season_later_than_announced()
    {
        // Lies in the past, so the server claims to be still counting although the announced time
        // is over.
        int announcedEnd = _game.Online.Server.Clock.Now - 10;
        bool isSettled = false;
        _game.Online.Server.Faults.EditReply = reply =>
        {
            // The callback reads the flag at each reply. Setting it to true below is enough to let
            // the server's real data through again.
            if (isSettled) return;
            reply.getPvpInfoReply?.seasonSettlementStatus = 1;
            reply.getPvpInfoReply?.seasonSettlementEndtime = announcedEnd;
        };
        Player.ReloadPvpInfo();
        _game.Online.WaitUntil(() => !_arena.m_Find.Visible);
        // The client has to keep asking during this time. The test sends no further request, so
        // the arena can only reopen if the client does so by itself.
        _game.Online.App.Step(5);
        isSettled = true;
        _game.Online.WaitUntil(() => _arena.m_Find.Visible);
    }

    [Fact]
    public void Arena_shows_no_errors_if_the_server_refuses_to_start_the_next_season_yet()
    {
        int announcedEnd = _game.Online.Server.Clock.Now - 10;
        int replies = 0;
        _game.Online.Server.Faults.EditReply = reply =>
        {
            // Other kinds of replies are neither changed nor counted.
            if (reply.getPvpInfoReply is not { } info) return;

            info.seasonSettlementStatus = 1;
            info.seasonSettlementEndtime = announcedEnd;
            // The first reply still succeeds and tells the client about the settlement. The later
            // ones are refusals, so at three replies the client has received two.
            if (replies > 0) info.result = RESULT.PVP_FAIL_SEASON_NOSTART;
            replies++;
        };
        Player.ReloadPvpInfo();
        _game.Online.WaitUntil(() => replies == 3);
        // Gives an error message time to appear before the test checks that there is none.
        _game.Online.App.Step(0.5);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.TipsPanel));
    }

    [Fact]
    public void Arena_opponents_cannot_be_attacked_after_the_season_ends()
    {
        FindOpponent();
        // Ends five seconds after the season while the opponent is still on the screen, so the
        // buttons are pressed in a view that is out of date.
        _game.Online.AdvanceTime(TimeSpan.FromSeconds(Player.arenaData.Endtime - _game.Online.Server.Clock.Now + 5));
        _game.Online.App.Step(2);
        _arena.m_Change.Click();
        Assert.Equal(Localize(Texts.SeasonBeingSettled), BootedGame.Message);
        _arena.m_Attack.Click();
        Assert.Equal(Localize(Texts.SeasonBeingSettled), BootedGame.Message);

        // Confirming the message has to take the player from the opponent back to the main view,
        // without a fight.
        BootedGame.MessageBox.m_Btn_okm.Click();
        Assert.True(_arena.m_Grade.Visible);
        Assert.False(FightUtil.Session.isInFight);
    }

    [Fact]
    public void Promotion_to_a_higher_arena_grade_is_announced_only_once()
    {
        // The daily gift comes first and covers the arena. The promotion happens while it is open,
        // and its announcement is only expected after the gift is closed.
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.JumpItemUI));
        _game.Online.App.Step(3);
        ReachGrade(5, cups: 700);
        _game.Online.App.Step(1);
        Panel<UI_RankRewardTip>(ComDef.JumpItemUI).m_Anywhere.Click();
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ArenaDefine.GradeUp));
        var news = Panel<UI_Segment>(ArenaDefine.GradeUp);
        Assert.Equal("700+", news.m_RankLevelValue.Text);
        Assert.Equal("Promoted to Gold!", news.m_Word1.Text);

        news.m_Anywhere.Click();
        // A refresh compares the grades again, so it would repeat the announcement if the client
        // hadn't remembered it.
        _arena.Refresh();
        _game.Online.App.Step(2);
        Assert.False(UIManager.Instance.IsUIShow(ArenaDefine.GradeUp));
    }

    [Fact]
    public void Daily_arena_gift_waits_until_the_player_is_back_in_the_arena()
    {
        // Opened right after the arena, before the gift can appear. The three seconds would be
        // enough for it to open if the shop weren't in the way.
        UIManager.Instance.Open(ComDef.ShopUI, push: true);
        _game.Online.App.Step(3);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.JumpItemUI));
        UIManager.Instance.CloseUI(ComDef.ShopUI);
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.JumpItemUI));
    }

    [Fact]
    public void Daily_arena_gift_matches_the_reward_for_the_next_grade()
    {
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.JumpItemUI));
        _game.Online.App.Step(3);
        var gift = Panel<UI_RankRewardTip>(ComDef.JumpItemUI);
        // The numbers of diamonds, coins, arena coins and books.
        string[] expected = ["12", "2800", "43", "3"];
        Assert.Equal(expected, GetCounts(gift.m_Middle.m_rewardList));
        gift.m_Anywhere.Click();
        // The rewards are listed by grade. The player starts with grade 1 at index 0, so index 1
        // is the next grade.
        Assert.Equal(expected, GetCounts(OpenGradeRewards()[1].m_rewardList));

        static IEnumerable<string> GetCounts(List items) =>
            items.Children.Cast<Common.UI_ItemCell>().Select(cell => cell.m_Count.Text);
    }

    [Fact]
    public void Arena_reward_list_highlights_the_players_grade()
    {
        ReachGrade(5, cups: 700);
        // Single also makes sure that no second row is highlighted.
        UI_LevlItem highlighted = OpenGradeRewards().Single(row => row.m_DiTu1.VisibleInTree);
        Assert.Equal("700+", highlighted.m_LevelValue.Text);
    }

    [Fact]
    public void Buttons_on_the_arena_screen_open_the_arena_shop_and_the_ranking()
    {
        _arena.m_Grade.m_ShangDian.Press();
        _game.Online.App.Step(1);
        Assert.True(Panel<Shop.UI_ShopPanel>(ComDef.ShopUI).m_ArenaBtn.Selected);
        UIManager.Instance.CloseUI(ComDef.ShopUI);

        _arena.m_Grade.m_PaiHang.Press();
        Assert.True(UIManager.Instance.IsUIShow(ComDef.RankUITask));
    }

    [Fact]
    public void Arena_screen_shows_the_cups_of_a_player_with_the_highest_grade()
    {
        // Grades count from 1, so the number of configured grades is also the highest grade.
        int gradeCount = ConfigDataMgr.Instance.GetArenaLevelConfigList().Count;
        ReachGrade(gradeCount, cups: 100_000);
        _arena.Refresh();
        Assert.Equal("100000", _arena.m_Score.Text);
    }

    [Fact]
    public void Arena_data_does_not_change_if_the_server_rejects_a_request()
    {
        // Set on the client only. The server knows nothing of these cups, so a rejected reply that
        // was applied anyway would overwrite the 700 or change the grade from 1.
        Player.arenaData.Score = 700;
        _game.Online.Server.Edit(game => game.Save.Currencies[CURRENCY_TYPE.CURRENCY_TYPE_ARENA_TICKET] = 0);
        // Changing the opponent costs a ticket, and the server has none left for the player, so it
        // refuses.
        Player.GetPvpTarget(PlayerContext.ChangeOpponent);
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.TipsPanel));
        Assert.Null(Player.curTargetArenaData);
        Assert.True(_arena.m_Grade.Visible);

        bool isDefeatShown = false;
        // Claims a victory without a fight. The server rejects that, and the client has to show a
        // defeat while leaving cups and grade alone.
        Player.GetPvpReward(won: true);
        EventManager.AddListener(EventNameConstant.EventOnOpenPvpLoseTask, _ => isDefeatShown = true);
        _game.Online.WaitUntil(() => isDefeatShown);
        Assert.Equal(700, Player.arenaData.Score);
        Assert.Equal(1, Player.arenaData.Grade);
    }

    /// <summary>
    /// Returns once the opponent can be attacked, not merely when the reply has arrived.
    /// </summary>
    private void FindOpponent()
    {
        _arena.m_Find.Press();
        _game.Online.WaitUntil(() => _arena.m_Attack.Touchable);
    }

    /// <summary>
    /// Changes the server only. FindOpponent or another request has to follow before the client
    /// works with the new numbers.
    /// </summary>
    private void SetCupsAndTickets(int cups, int tickets) => _game.Online.Server.Edit(game =>
    {
        ArenaRules.SetArenaCups(game, cups);
        game.Save.Currencies[CURRENCY_TYPE.CURRENCY_TYPE_ARENA_TICKET] = tickets;
    });

    /// <summary>
    /// The cups have to belong to the grade, as 700 do to grade 5; otherwise the wait can't
    /// succeed. The reload is needed because the client doesn't see the server's edit.
    /// </summary>
    private void ReachGrade(int grade, int cups)
    {
        _game.Online.Server.Edit(game => ArenaRules.SetArenaCups(game, cups));
        Player.ReloadPvpInfo();
        _game.Online.WaitUntil(() => Player.arenaData.Grade == grade);
    }

    private static void CopyFirstTeamToSecond()
    {
        FormationModel teams = Player.formationModel;
        // Empty positions are copied, too, so each hero keeps their place and the second team
        // matches the first.
        foreach ((int position, int heroId) in teams.GetFormationData(1).heroList.Index())
            teams.GetFormationData(2).UpdateHeroByIndex(position, heroId);
    }

    private UI_FightView StartFight()
    {
        // Requires an opponent and enough tickets. The server's answer and the loading of the
        // fight take a while, so the view is only returned once it exists and has run for five
        // seconds.
        _arena.m_Attack.Press();
        _game.Online.WaitUntil(() => FightUtil.Session.isInFight && FightUtil.FightContr.View != null);
        _game.Online.App.Step(5);
        return FightUtil.FightContr.View!;
    }

    private T WaitForResult<T>(string screen) where T : Component
    {
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(screen));
        // Lets the result screen finish opening, so that its texts are final and its button
        // reacts.
        _game.Online.App.Step(3);
        return Panel<T>(screen);
    }

    /// <summary>
    /// The attacker is a player from the server's world with a power near the player's own. The
    /// entry is added to the save only, so the log must be requested before the client knows about
    /// it.
    /// </summary>
    private void AddAttackToLog(int id) => _game.Online.Server.Edit(game => game.Save.Arena.Log.Add(new PvpLog
    {
        pvpId = id,
        UserInfo = game.World.GetPlayersNearPower(game.Power).Last().Summary,
        isShowRevenge = 1,
        createtime = game.Now,
    }));

    private UI_FightLogItem[] OpenBattleLog(int fightCount)
    {
        _arena.m_Grade.m_JiaoZhan.Click();
        // Waits for the exact number of fights, as the list is filled by a reply after the screen
        // opens. With a wrong count, the wait can't succeed.
        _game.Online.WaitUntil(() => Player.WarLogList.Count == fightCount);
        _game.Online.App.Step();
        return [.. Panel<UI_FightLog>(ComDef.FightLog).m_LogList.Children.Cast<UI_FightLogItem>()];
    }

    private static void AssertLogEntry(UI_FightLogItem entry, string opponent, string result, string cups, bool hasPlunder)
    {
        Assert.Equal(opponent, entry.m_UserName.Text);
        Assert.Equal(Localize(result), entry.m_State.Text);
        Assert.Equal(cups, entry.m_DeltaCup.Text);
        // Food stands for the plunder as a whole: it's visible after a victory and hidden after a
        // defeat.
        Assert.Equal(hasPlunder, entry.m_Foodstuff.Visible);
    }

    /// <summary>
    /// Returns one row for each grade in the order of the list, so callers can pick a grade by its
    /// index, starting at 0.
    /// </summary>
    private UI_LevlItem[] OpenGradeRewards()
    {
        _arena.m_Grade.m_JiangLi.Click();
        _game.Online.App.Step(0.5);
        List rewards = Panel<UI_RankReward>(ComDef.RankRewardUITask).m_LevelRewardList.m_LevelRewardList;
        return [.. rewards.Children.Cast<UI_LevlItem>()];
    }
}
