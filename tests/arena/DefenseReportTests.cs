/*
 * Plays the arena's defense report through the real UI against a local server whose save holds one
 * lost defense. xUnit creates the class anew for each test, so the field initializer seeds a fresh
 * save every time and Dispose ends that game. Each test first waits for the report to open by
 * itself, then follows one way on from it: revenge, closing, a repeated reply or a new attack.
 * Entries added through Server.Edit change only the server's save, so a test must then cause or
 * await an exchange before it checks the client. TakeRevenge and WinFight carry the revenge test
 * from the report to the win screen.
 */
using Common;
using PVP;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests the report of attacks while the player was away.</summary>
[Collection("Game")]
public sealed class DefenseReportTests : IDisposable
{
    private readonly MainScreenGame _game = new(game =>
    {
        // WinFight relies on this building: without it the team would have no entry buffs and its
        // check would fail.
        game.Save.City.Buildings.Add(new() { id = 77, buildingId = (int)EMBuildingType.Arena, level = 8 });
        // The attacker is picked from the generated world, so the name isn't known in advance.
        // First throws if nobody is near the player's power.
        SimulatedPlayer attacker = game.World.GetPlayersNearPower(game.Power).First();
        // The values return in the texts checked below: -12 cups, -500 food, and 60 seconds of age
        // as "1 min ago". Setting isShowRevenge to 1 is what offers the Revenge button.
        game.Save.Arena.Log.Add(new PvpLog
        {
            pvpId = 7, UserInfo = attacker.Summary, addCup = -12, addFood = -500, isShowRevenge = 1, createtime = game.Now - 60,
        });
    });

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Revenge_button_in_the_defense_report_offers_a_fight_against_the_attacker()
    {
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.FightLog));
        _game.App.Step(0.5);
        var report = Panel<UI_FightLog>(ComDef.FightLog);
        Assert.Equal("Defense Report", report.m_BoxName.Text);
        Assert.Equal(Localize(Texts.CupsLost), report.m_Def.m_Title.Text);
        Assert.Equal("-12", report.m_Def.m_Cup.Text);

        var attack = (UI_FightLogItem)report.m_LogList.Item(0)!;
        // Read from the row and compared later with the opponent in the arena, which proves that
        // revenge targets this attacker and not just any player.
        string attacker = attack.m_UserName.Text;
        Assert.Equal(Localize(Texts.Defeat), attack.m_State.Text);
        Assert.Equal("-12", attack.m_DeltaCup.Text);
        Assert.Equal("-500", attack.m_Foodstuff.Text);
        Assert.True(attack.m_Foodstuff.Visible);
        // Checks the whole row at once, so a label that wrongly appears or disappears fails here
        // even if the single fields above are right.
        Assert.Equal($"{attacker} Defense (normal) Defeat 1 min ago -12 -500 0 Revenge New", attack.VisibleText());

        UI_ArenaMainPanel arena = TakeRevenge(attack);
        Assert.True(arena.m_Ready.Visible);
        Assert.True(arena.m_Attack.Touchable);
        Assert.True(PlayerContext.Instance.curTargetArenaData!.IsRevenge);
        Assert.Equal(attacker, arena.m_Ready.m_UserName.Text);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.FightLog));

        // Must be read before the fight, because the win screen has to show the same number of
        // cups as was promised here.
        string cupsToWin = arena.m_Ready.m_WinScore.Text;
        WinFight(arena);
        Assert.Equal(cupsToWin, Panel<UI_PvpWin>(ComDef.PvpWinUITask).m_JiaBeishu.Text);

        // The player can only take revenge once.
        PlayerContext.Instance.GetPvpLog();
        // The two entries are the seeded defense and the revenge fight just won. The seeded one
        // started with isShowRevenge at 1, so the zero below shows that the chance has been used
        // up.
        _game.Online.WaitUntil(() => PlayerContext.Instance.WarLogList.Count == 2);
        Assert.All(PlayerContext.Instance.WarLogList, fight => Assert.Equal(0, fight.log.isShowRevenge));
    }

    [Fact]
    public void Defense_report_is_only_shown_once_if_the_server_repeats_it()
    {
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.FightLog));
        UIManager.Instance.CloseUI(ComDef.FightLog);

        // Raises a reply directly on the client with the same log entries it already holds, so the
        // result doesn't depend on whether the server would send it twice.
        var report = new Server.GetDefPvpLogReply { result = RESULT.RESULT_SUCCESS, display = 1 };
        report.pvpList.AddRange(PlayerContext.Instance.DefLogList.Select(fight => fight.log));
        MessagePublisher.Instance.RaiseEvent(report);
        // Gives a repeated report time to open; without this step the check below could pass too
        // early.
        _game.App.Step(1);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.FightLog));
    }

    [Fact]
    public void Closing_the_defense_report_hides_the_arena_notification_badges()
    {
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.FightLog));
        _game.App.Step(0.5);
        // Checks that the badge is on beforehand, so that its absence after closing proves a
        // change.
        Assert.True(PlayerContext.Instance.GetArenaRedPoint);
        _game.Tap(Panel<UI_FightLog>(ComDef.FightLog).m_Def.m_Close);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.FightLog));
        Assert.False(PlayerContext.Instance.GetArenaRedPoint);

        // The flag in PlayerContext and the red point on the arena's button are separate, so the
        // panel is opened to check the button as well.
        UIManager.Instance.Open(ComDef.ArenaUI, push: true);
        Assert.False(Panel<UI_ArenaMainPanel>(ComDef.ArenaUI).m_Grade.m_JiaoZhan.m_RedPoint.Visible);
    }

    [Fact]
    public void Closing_the_defense_report_keeps_the_badge_for_the_daily_gift()
    {
        // From the first visit on, the arena has a gift for the player every day.
        _game.Online.Server.Edit(game =>
        {
            game.Save.Arena.Season = ArenaSeason.At(game.Now).Id;
            game.Save.Arena.Defended = game.Now;
        });
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.FightLog));
        _game.App.Step(0.5);
        // The report isn't shown again, even if somebody has just attacked.
        _game.Online.Server.Edit(game => game.Save.Arena.Log.Add(
            new PvpLog { pvpId = 8, UserInfo = game.Save.Arena.Log[0].UserInfo, createtime = game.Now }));
        _game.Tap(Panel<UI_FightLog>(ComDef.FightLog).m_Def.m_Close);
        // Closing may lead to requests. Only when they're answered does a closed report mean that
        // the new attack didn't open it again.
        _game.Online.WaitForReplies();
        Assert.False(UIManager.Instance.IsUIShow(ComDef.FightLog));
        // Unlike in the test above, a badge remains after closing, this time for the gift.
        Assert.True(_game.MainPanel.m_Sports.m_Read.Visible);

        PlayerContext.Instance.GetPvpInfo();
        // The gift appears in JumpItemUI once the arena's data has been requested. Only after that
        // is the badge expected to go out.
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.JumpItemUI));
        _game.Online.WaitForReplies();
        Assert.False(PlayerContext.Instance.GetArenaRedPoint);
    }

    [Fact]
    public void Attack_is_added_to_the_battle_log_while_the_player_is_reading_it()
    {
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.FightLog));
        UIManager.Instance.CloseUI(ComDef.FightLog);
        PlayerContext.Instance.GetPvpInfo();
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.ArenaUI));
        Panel<UI_ArenaMainPanel>(ComDef.ArenaUI).m_Grade.m_JiaoZhan.Click();
        _game.Online.WaitForReplies();
        // Changes the server's save only. The open log learns of the attack through the notice
        // raised next, which makes the client fetch the entries again.
        _game.Online.Server.Edit(game => game.Save.Arena.Log.Add(new PvpLog { pvpId = 8, addCup = -9, createtime = game.Now }));

        MessagePublisher.Instance.RaiseEvent(new Server.SystemNoticeReply
        {
            result = RESULT.RESULT_SUCCESS, noticeInfo = "Eydis", noticeTextId = "ArenaDefenceLost",
        });
        _game.Online.WaitForReplies();
        _game.App.Step();
        // The newest attack comes first. Showing -9 instead of the seeded -12 proves both the
        // update and the order.
        var latest = (UI_FightLogItem)Panel<UI_FightLog>(ComDef.FightLog).m_LogList.Item(0)!;
        Assert.Equal("-9", latest.m_DeltaCup.Text);
        Assert.True(latest.m_New.Visible);
    }

    /// <summary>
    /// Taps the row's revenge button and waits for an end time above zero, the sign that the
    /// arena's data has arrived, before it hands out the panel.
    /// </summary>
    private UI_ArenaMainPanel TakeRevenge(UI_FightLogItem attack)
    {
        _game.Tap(attack.m_FightBack);
        _game.Online.WaitUntil(() => PlayerContext.Instance.arenaData.Endtime > 0);
        return Panel<UI_ArenaMainPanel>(ComDef.ArenaUI);
    }

    /// <summary>
    /// Starts the fight for real but reports a three-star win instead of playing it. The caller
    /// must have an opponent ready in the arena panel.
    /// </summary>
    private void WinFight(UI_ArenaMainPanel arena)
    {
        arena.m_Attack.Click();
        // The session can be in a fight before its view exists, so both are awaited before an
        // outcome is reported.
        _game.Online.WaitUntil(() => FightUtil.Session.isInFight && FightUtil.FightContr.View != null);
        // The player's arena building gives their team buffs.
        Assert.NotEmpty(FightUtil.Session.Setup.EntryBuffs);

        FightUtil.FightContr.Report(new FightOutcome(Won: true, Stars: 3, HasWithdrawn: false));
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.PvpWinUITask));
        _game.App.Step(3);
    }
}
