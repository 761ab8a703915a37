/*
 * Plays fights through the running game and checks what the player sees, what is reported and what
 * is left behind afterwards. StartFight opens the fight screen, and the tests then click, drag or
 * press keys, advance the game by steps, and compare the screen with the model behind it. A
 * finished fight adds an entry to Reports, FightCopyOver plays the part of the server's reply, and
 * ExitFight returns the player. The session and the managers are static, so xUnit's shared
 * collection keeps these tests from running in parallel with others in it.
 */
using System.Text.RegularExpressions;
using UIPrefab;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Starting, watching, leaving and reporting fights.</summary>
[Collection("Game")]
public sealed class FightScreenTests : FightScreens
{
    [Theory]
    [InlineData(EmOperation.Click)]
    [InlineData(EmOperation.Slide)]
    public void Each_fight_reports_one_result_and_removes_its_screen(EmOperation mode)
    {
        const double speed = 9;
        NewSceneNodeListConfig[] nodes =
            [.. ConfigDataMgr.Instance.NewSceneNodeListConfigs.Value!.Values.SelectMany(dungeon => dungeon.Values)];
        // Counted before the first fight, as the baseline for finding nodes that fights leave in
        // the tree.
        int nodeCount = CountNodes(Game.App.Root);
        for (int i = 0; i < 100; i++)
        {
            bool isEasy = i % 4 == 0;
            // Steps of 37 that wrap around at the end of the list spread the fights over different
            // dungeons. Every fourth fight has weak enemies, so that the run contains both
            // victories and defeats, which is checked after the loop.
            StartFight(mode, nodes[i * 37 % nodes.Length], life: isEasy ? 20 : 2000);
            Fight.SetAutoBattleMode(EmAutoFightWay.All);
            Game.App.Clock.TimeScale = speed;
            WaitUntil(() => Reports.Count > i, timeout: 600);
            // Waits a little longer than necessary, so that a second report of the same fight
            // would be counted.
            Game.Step(0.3);
            Assert.Equal(i + 1, Reports.Count);

            FightUtil.FightCopyOver(Reports[i].Won);
            Controller.ExitFight(false);
            Assert.False(FightUtil.Session.isInFight);
            Assert.Equal(i + 1, ReturnCount);
            // The speed was changed during the fight, and leaving must not reset it.
            Assert.Equal(speed, Game.App.Clock.TimeScale);
        }
        Assert.Contains(Reports, report => report.Won);
        Assert.Contains(Reports, report => !report.Won);

        Game.Step(5);
        // The margin of 5 is small compared with 100 fights: a single node left behind by each
        // fight would already exceed it.
        Assert.InRange(CountNodes(Game.App.Root), 0, nodeCount + 5);

        // Counts the node itself and everything below it, so a node with two childless children
        // gives 1 + 1 + 1 = 3.
        static int CountNodes(Node node) => 1 + node.Children.Sum(CountNodes);
    }

    [Theory]
    [InlineData(EmOperation.Click)]
    [InlineData(EmOperation.Slide)]
    public void Replaying_a_fight_from_the_screen_gives_the_same_result(EmOperation mode)
    {
        const int seed = 42;
        // The seed has to be set before the fight starts, and the replay below gets the same one.
        FightUtil.Session.Seed = seed;
        StartFight(mode);
        FightModelBase shown = Fight;
        var random = new Random(1);
        for (int i = 0; i < 60; i++)
        {
            // Picks a square in rows 0 to 6 and columns 0 to 8, and a movement of -1, 0 or 1
            // columns. The fixed seed of the generator repeats the same gestures in each run.
            int row = random.Next(7);
            int column = random.Next(9);
            Drag(row, column, right: random.Next(-1, 2), down: 0, frames: 3);
            Game.Step(random.NextDouble());
        }
        // Makes sure that at least one round was played, as two untouched boards would match
        // without proving anything.
        Assert.True(shown.currBout > 0);

        FightModelBase replay = Fights.Create(mode, ConfigDataMgr.Instance.FightTables);
        // The replay receives the same data, seed and commands, and is then advanced to the same
        // tick. Comparing at different ticks could catch one of the boards in the middle of a
        // refill.
        replay.Replay(shown.enterData!, seed, shown.CommandLog);
        while (replay.Clock.Tick < shown.Clock.Tick) replay.Tick();
        Assert.Equal(GetColors(shown), GetColors(replay));
        Assert.Equal(shown.allStatisticsData.Select(row => row.hurt), replay.allStatisticsData.Select(row => row.hurt));

        static IEnumerable<(string, EMElementColor)> GetColors(FightModelBase fight) =>
            fight.Board.Items.Select(item => (item.key, item.currColor));
    }

    [Theory]
    [InlineData(EmOperation.Click)]
    [InlineData(EmOperation.Slide)]
    public void Fight_screen_matches_the_state_of_the_fight_at_the_start_of_each_round(EmOperation mode)
    {
        FightUtil.Session.Seed = 5;
        StartFight(mode, life: 20000);
        for (int round = 1; round <= 10; round++)
        {
            // Auto-battle plays exactly one round per pass: it is on until the counter reaches the
            // round, and then off, so that the fight comes to rest at the player's move. The drag
            // in between must have no effect.
            Fight.SetAutoBattleMode(EmAutoFightWay.All);
            Drag(3, 4, right: mode == EmOperation.Slide ? 1 : 0, down: 0);
            WaitUntil(() => Fight.currBout == round, timeout: 60);
            Fight.SetAutoBattleMode(EmAutoFightWay.None);
            WaitUntil(() => Fight.gridType == EMGridType.Select, timeout: 60);
            // Gives the screen time to catch up with the model before the two are compared.
            Game.Step(1);

            CheckItems();
            CheckFighters();
        }
        // Touches during auto-battle are ignored.
        Assert.Equal("", Commands);

        // Two items must look the same if they're of the same kind, and different otherwise.
        static void CheckItems()
        {
            // Holds the distinct pairs of kind and picture. If two kinds shared a picture, there
            // would be 2 pairs but 1 picture, and if one kind had two pictures, 2 pairs but 1
            // kind. Equal counts therefore mean a one-to-one match.
            var looks = new HashSet<((EMElementType, EMElementColor) Kind, (string, string?) Picture)>();
            foreach (ItemCellData item in Fight.Board.Items)
            {
                Image picture = View.GetItemCell(item.key)!.m_bg;
                Assert.True(picture.VisibleInTree);
                ItemSnapshot snapshot = item.GetSnapshot();
                looks.Add(((snapshot.Type, snapshot.Color), (picture.Icon, picture.Colors)));
            }
            Assert.Equal(looks.Count, looks.DistinctBy(look => look.Kind).Count());
            Assert.Equal(looks.Count, looks.DistinctBy(look => look.Picture).Count());
        }

        static void CheckFighters()
        {
            foreach (UI_HeroItem card in View.m_heroPanel.Children.OfType<UI_HeroItem>())
                Assert.Equal($"{card.Hero.currHp:0}", card.m_text.Text);

            foreach (UI_MonsterItem enemy in View.m_monsterPanel.Children.OfType<UI_MonsterItem>())
            {
                Assert.Equal(enemy.Monster.currHp / enemy.Monster.maxHp, enemy.m_sliderHp.Value, 0.01);
                // An enemy shows at most four icons, so six buffs with icons still give a list of
                // 4.
                int iconCount = Math.Min(4, enemy.Monster.buffs.Count(buff => buff.isHaveIcon));
                Assert.Equal(iconCount, enemy.m_buffList.ItemCount);
            }
        }
    }

    [Fact]
    public void Next_wave_is_announced_and_marked_as_the_current_one()
    {
        StartFight(EmOperation.Click);
        UI_FightProgress progress = View.m_fightProgress;
        Assert.True(IsCurrent(progress.m_Point1));
        Assert.False(IsCurrent(progress.m_Boss));

        // Ends the first wave without playing a round. The next wave is the last one here, so the
        // boss version of the announcement has to appear instead of the ordinary one.
        Fight.KillMonsters();
        WaitUntil(() => View.m_fightWave.VisibleInTree);
        Assert.True(View.m_fightWave.m_boss.Visible);
        Assert.False(View.m_fightWave.m_wa.Visible);

        WaitUntil(() => Fight.gridType == EMGridType.Select);
        Assert.Equal(3, View.m_monsterPanel.ChildCount);
        Assert.False(IsCurrent(progress.m_Point1));
        Assert.True(IsCurrent(progress.m_Boss));
        Assert.True(progress.m_Point1.Child("Done")!.Visible);

        static bool IsCurrent(Node point) => point.Child("Select")!.Visible;
    }

    [Fact]
    public void Fight_screen_counts_down_the_rounds_until_the_heroes_withdraw()
    {
        // The counter shows the rounds that are left, so it runs from 2/2 through 1/2 to 0/2, and
        // the withdrawal follows with a report of -1 stars.
        StartFight(EmOperation.Click, new() { BoutRestrict = 2 });
        Assert.Equal("2/2", GetRoundsLeft());

        Fight.SetAutoBattleMode(EmAutoFightWay.All);
        WaitUntil(() => Fight.currBout == 1);
        Assert.Equal("1/2", GetRoundsLeft());

        WaitUntil(() => Reports.Count == 1, timeout: 60);
        Assert.Equal("0/2", GetRoundsLeft());
        Assert.Equal(Localize("FightNoMoves"), Hint);
        Assert.Equal(-1, Reports[0].ReportedStars);

        // Removes markup in square brackets, so "[b]1[/b]/2" becomes "1/2". The match has to be
        // the shortest possible, or it would reach to the last bracket and swallow the number.
        static string GetRoundsLeft() => Regex.Replace(View.m_residueBoutText.Text, @"\[.*?\]", "");
    }

    [Fact]
    public void Tapping_a_control_of_the_fight_screen_explains_it()
    {
        StartFight(EmOperation.Click);
        var monster = (UI_MonsterItem)View.m_monsterPanel.ChildAt(0);
        Assert.Equal(Localize("FightTapMoves"), ClickAndGetHint(View.m_BoutBg));
        Assert.Equal(Localize("FightTapHero"), ClickAndGetHint(View.m_heroPanel.ChildAt(0)));
        // The card of a monster has two areas with different explanations: its background is about
        // choosing a target, and the countdown on it explains itself.
        Assert.Equal(Localize("FightTapTarget"), ClickAndGetHint(monster.m_bgClick));
        Assert.Equal(Localize("FightTapCountdown"), ClickAndGetHint(monster.m_Countdown));
    }

    [Fact]
    public void Auto_battle_can_be_turned_on_and_off()
    {
        StartFight(EmOperation.Click);
        Assert.Equal(Localize("FightTapAutoOn"), ClickAndGetHint(View.m_AutoBtn));
        Assert.True(View.m_AutoBtn.m_AllIcon.Visible);
        Assert.Equal(Localize("FightTapAutoOff"), ClickAndGetHint(View.m_AutoBtn));
        Assert.False(View.m_AutoBtn.m_AllIcon.Visible);
    }

    [Fact]
    public void First_fight_has_its_own_round_limit_and_cannot_be_left()
    {
        FightEnterData data = Fights.CreateData();
        // The limit of 7 from the setup has to win over the 30 of the node.
        StartFight(new FightSetup(EMFightSource.WorldMap)
        {
            DungeonId = 201010001,
            NodeId = 1,
            MaxBout = 7,
            Node = new() { BoutRestrict = 30 },
            Heroes = data.heroList,
            Enemies = data.tempMonsterList,
        });
        Assert.Equal(7, Fight.enterData!.maxBout);
        Assert.True(View.m_BoutBg.VisibleInTree);
        Assert.False(View.m_ExitBtn.VisibleInTree);
        Assert.False(View.m_AutoBtn.VisibleInTree);
    }

    [Fact]
    public void Difficulty_and_random_seed_from_the_server_only_apply_to_one_fight()
    {
        // Both values are set before the start, because the fight takes them over when it is
        // created. Leaving resets them to 0, so the next fight doesn't inherit them.
        FightUtil.serverDifficulty = 3;
        FightUtil.Session.Seed = 42;
        StartFight(EmOperation.Click);
        Assert.Equal(3, Fight.enterData!.Difficulty);

        Controller.ExitFight(false);
        Assert.Equal(0, FightUtil.serverDifficulty);
        Assert.Equal(0, FightUtil.Session.Seed);
    }

    [Fact]
    public void Level_ups_are_not_shown_during_a_fight()
    {
        StartFight(EmOperation.Click);
        Assert.False(PlayerContext.UserBase.CanShowLvChange);
        Controller.ExitFight(false);
        Assert.True(PlayerContext.UserBase.CanShowLvChange);
    }

    [Fact]
    public void Player_who_left_during_the_monsters_turn_can_move_again_after_reviving_the_heroes()
    {
        StartFight(EmOperation.Click);
        Fight.SetAutoBattleMode(EmAutoFightWay.All);
        // The mask covers the view during the monsters' turn. Leaving at this point interrupts the
        // turn, so the revival has to remove the mask, or the player couldn't touch the board.
        WaitUntil(() => View.IsMasked, timeout: 60);
        Fight.KillAllHero();
        WaitUntil(() => Reports.Count == 1);

        FightUtil.FightCopyOver(false);
        Fight.Resurgence();
        WaitUntil(() => Fight.gridType == EMGridType.Select);
        Assert.False(View.IsMasked);
    }

    [Fact]
    public void Escape_closes_tooltips_and_toggles_the_leave_dialog()
    {
        StartFight(EmOperation.Click);
        // Escape acts on the topmost element: the first press only closes this tooltip, the second
        // opens the leave dialog, and the third closes it again.
        Click(View.m_restrainBg);
        Assert.True(View.m_elementTips.Visible);
        Game.Press(Key.Escape).Step(0.2);
        Assert.False(View.m_elementTips.Visible);

        // The dialog pauses the fight.
        Game.Press(Key.Escape).Step(0.2);
        long tick = Fight.Clock.Tick;
        Game.Step(3);
        Assert.Equal(tick, Fight.Clock.Tick);

        Game.Press(Key.Escape).Step(0.2);
        Assert.True(Fight.Clock.Tick > tick);
    }

    [Fact]
    public void Fight_continues_after_a_revival_and_reports_another_result()
    {
        StartFight(EmOperation.Click);
        Fight.SetAutoBattleMode(EmAutoFightWay.All);
        Game.Step(1);
        Click(View.m_ExitBtn);
        Click(LeaveDialog.m_Leave);
        WaitUntil(() => Reports.Count == 1);
        Assert.Equal(-1, Reports[0].ReportedStars);

        // The reply to the first result comes before the revival, so the fight continues with
        // nothing left to confirm.
        FightUtil.FightCopyOver(false);
        Fight.Resurgence();
        Game.Step(1);
        Assert.Equal(EMGridType.Select, Fight.gridType);
        Assert.Equal(0, View.m_Answer.Alpha);

        // With 1 life left, the monsters die quickly, and the second result arrives within the
        // time limit.
        foreach (MonsterData monster in Fight.Roles.monsters) monster.currHp = 1;
        Fight.SetAutoBattleMode(EmAutoFightWay.All);
        WaitUntil(() => Reports.Count == 2, timeout: 300);
    }

    [Theory]
    [InlineData(EmOperation.Click)]
    [InlineData(EmOperation.Slide)]
    public void Double_click_that_closes_the_leave_dialog_does_not_reach_the_board(EmOperation mode)
    {
        StartFight(mode);
        Click(View.m_ExitBtn);
        (float x, float y) = LeaveDialog.m_Close.LocalToGlobal(100, 30);
        // Both clicks use the position that was read while the dialog was open. The first closes
        // it, and the second hits whatever lies beneath, where it must not become a command.
        Game.Click(x, y).Step();
        Game.Click(x, y).Step();
        Assert.Empty(View.Children.OfType<UI_FightPause>());
        Assert.Equal("", Commands);
    }

    [Fact]
    public void Player_can_leave_if_the_server_does_not_confirm_the_result()
    {
        // The button of the message has to end the session and return the player, although no
        // reply has arrived.
        LoseWithoutReply();
        Click(BootedGame.MessageBox.m_Btn_okm);
        Assert.False(FightUtil.Session.isInFight);
        Assert.Equal(1, ReturnCount);
    }

    [Fact]
    public void Late_reply_closes_the_message_about_the_unconfirmed_result()
    {
        LoseWithoutReply();
        FightUtil.FightCopyOver(false);
        Assert.Null(BootedGame.Message);
        Assert.True(FightUtil.Session.isInFight);
    }

    [Fact]
    public void Fight_that_fails_to_start_does_not_block_the_next_one()
    {
        // A fighter without any countdown makes the start fail. The player must be returned once,
        // with neither a session nor a screen left over, so that the next fight can begin.
        FighterData invalidHero = Fights.Hero(1) with { ReadyTurns = [] };
        EnterFight(new FightSetup(EMFightSource.Arena) { Heroes = [invalidHero] });
        Game.Step(0.1);
        Assert.False(FightUtil.Session.isInFight);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.FightUITask));
        Assert.Equal(1, ReturnCount);

        StartFight(EmOperation.Click);
    }

    [Fact]
    public void Fight_pauses_while_another_screen_covers_it()
    {
        StartFight(EmOperation.Click);
        UI_FightView view = View;
        long tick = Fight.Clock.Tick;
        UIManager.Instance.Open(ComDef.PlayerSettingUI, push: true);
        Game.Step(2);
        // A running fight would advance by far more than this in the same time; up to 2 ticks may
        // still pass while the other screen opens.
        Assert.InRange(Fight.Clock.Tick, tick, tick + 2);

        UIManager.Instance.CloseUI(ComDef.PlayerSettingUI);
        Game.Step(0.5);
        Assert.Same(view, View);
        // Half a second corresponds to about 30 ticks. The upper limit also shows that the fight
        // doesn't catch up on the time it was covered.
        Assert.InRange(Fight.Clock.Tick, tick + 25, tick + 35);
        TapSquare(3, 4);
        Assert.Equal("ItemClick 3_4", Commands);
    }

    /// <summary>Loses a fight, and waits for the message that the server hasn't confirmed the result.</summary>
    private void LoseWithoutReply()
    {
        StartFight(EmOperation.Click);
        Fight.KillAllHero();
        WaitUntil(() => Reports.Count == 1);
        // No reply is sent here. The message must still be absent after 4.5 seconds and present
        // after 5.5, which puts the waiting time between these two.
        Game.Step(4.5);
        Assert.Null(BootedGame.Message);
        Game.Step(1);
        Assert.NotNull(BootedGame.Message);
    }
}
