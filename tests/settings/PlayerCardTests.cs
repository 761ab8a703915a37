/*
 * Checks how profiles are loaded and shown, which buttons an alliance rank allows, and what
 * happens to replies that are late, missing or no longer wanted. Most tests send real requests to
 * the local server and alter its replies through Faults; two fill a view directly from a handmade
 * reply. The player's own ID serves as the profile to look up, so the expected values can be taken
 * from the client's data.
 */
using PlayerInfo;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests the profiles of other players, and screens that wait for data from the server.</summary>
[Collection("Game")]
public sealed class PlayerCardTests : IDisposable
{
    private readonly MainScreenGame _game = new();

    private static PlayerContext Player => PlayerContext.Instance;
    private static UserBase User => PlayerContext.UserBase;
    private static UIManager Screens => UIManager.Instance;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Profile_is_hidden_until_it_has_been_loaded()
    {
        PlayerInfoUITask.Open(User.UserID);
        var card = Panel<UI_PlayerInfo>(ComDef.PlayerInfoUI);
        Assert.False(card.Visible);
        // While the hidden profile loads, its window must not be modal, or the player would be
        // blocked by something invisible.
        Assert.False(((UIWindow)card.Parent!).Modal);

        _game.Online.WaitUntil(() => card.Visible);
        Assert.Equal(User.Nickname, card.m_Board.m_Player.m_Name.Text);
        Assert.Equal("Online", card.m_Board.m_Player.m_Time.Text);
        Assert.True(card.m_Board.m_Tip.Visible);
    }

    [Fact]
    public void Profile_shows_the_defense_team_and_its_power()
    {
        PlayerInfoUITask.Open(User.UserID);
        var card = Panel<UI_PlayerInfo>(ComDef.PlayerInfoUI);
        _game.Online.WaitUntil(() => card.Visible);

        FormationData team = Player.formationModel.GetDefaultFormationData();
        UI_FormationListItem shown = card.m_Board.m_DefendFormation;
        UI_FormationCardItem[] slots =
            [shown.m_HeroItem1, shown.m_HeroItem2, shown.m_HeroItem3, shown.m_HeroItem4, shown.m_HeroItem5];
        Assert.Equal($"{team.power}", card.m_Board.m_DfendNumber.Text);
        // A hero ID of 0 marks an empty slot. Comparing the sequences checks the position of each
        // hero and also requires as many list entries as slots.
        Assert.Equal(team.heroList.Select(hero => hero > 0), slots.Select(slot => slot.m_Btn_Hero.Visible));
    }

    [Fact]
    public void Profile_shows_arena_results_and_the_time_since_the_last_login()
    {
        // Two hours are 7200 seconds, counted back from the server's time rather than the local
        // clock.
        int twoHoursAgo = (int)EngineUtil.GetServerTime() - 7200;
        var card = UI_Player.CreateInstance();
        card.Refresh(new(new Server.GetPlayerInfoReply { cup = 2000, rank = 17, offline = twoHoursAgo }));
        Assert.Equal("17", card.m_RankNumber.Text);
        Assert.Equal("2000", card.m_Cupber.Text);
        // The escape takes exactly four hex digits, so this is a no-break space followed by "2h".
        Assert.Equal("Last seen\u00A02h ago", card.m_Time.Text);
    }

    [Fact]
    public void Profile_closes_with_a_message_if_the_player_does_not_exist()
    {
        // No player has a negative ID, so the reply reports nobody and the screen closes itself.
        PlayerInfoUITask.Open(-5);
        _game.Online.WaitUntil(() => !Screens.IsUIShow(ComDef.PlayerInfoUI));
        Assert.Equal("This player could not be found.", MainScreenGame.Tip);
    }

    /// <summary>
    /// A lower number is a higher rank. Rank 1 can act on all lower ranks, rank 2 can only remove
    /// rank 3, and nobody can act on an equal or higher rank.
    /// </summary>
    [Theory]
    [InlineData(1, 2, "Demote Member, Hand Over Leadership")]
    [InlineData(1, 3, "Promote Member, Remove Member")]
    [InlineData(1, 4, "Promote Member, Remove Member")]
    [InlineData(2, 1, "")]
    [InlineData(2, 2, "")]
    [InlineData(2, 3, "Remove Member")]
    [InlineData(3, 4, "")]
    public void Alliance_rank_determines_what_the_player_can_do_with_other_members(int ownRank, int memberRank, string expected)
    {
        AllianceModuleData alliances = Player.AllianceModuleData;
        // Sets the rank directly in the server's save; the client learns of it only through the
        // request below.
        _game.Online.Server.Edit(game =>
        {
            AllianceRules.JoinAlliance(game, game.World.Alliances.First());
            game.Save.Alliance.Position = ownRank;
        });
        alliances.GetAllianceInfo(isMy: true, allianceId: 0);
        // The buttons depend on the player's own rank, so the views can't be filled before it has
        // arrived.
        _game.Online.WaitUntil(() => alliances.MyMemberdata?.powerLevel == ownRank);

        Assert.Equal(expected, GetButtons(alliances.MyAllianceInfoData.alliance!));
        // Members of a different alliance get no buttons, whatever the ranks are.
        var otherAlliance = new Common.Alliance { allianceId = -1 };
        Assert.Equal("", GetButtons(otherAlliance));

        string GetButtons(Common.Alliance memberAlliance)
        {
            var reply = new Server.GetPlayerInfoReply { alliancePowerLevel = memberRank, AllianceInfo = memberAlliance };
            var card = UI_PlayerAlliance.CreateInstance();
            card.Refresh(new(reply), alliances);
            // The order of this array sets the order of the texts in the expected string.
            Button[] buttons = [card.m_Btn_DownPosition, card.m_Btn_ChangeAdmin, card.m_Btn_UpPosition, card.m_Btn_Leave];
            return string.Join(", ", buttons.Where(button => button.Visible).Select(button => button.Text));
        }
    }

    [Theory]
    [InlineData(ComDef.PlayerInfoUI, false)]
    [InlineData(ComDef.PlayerInfoUI, true)]
    [InlineData(ComDef.AllianceInfoUI, false)]
    [InlineData(ComDef.AllianceInfoUI, true)]
    [InlineData(ComDef.ArenaUI, false)]
    [InlineData(ComDef.ArenaUI, true)]
    public void Late_reply_only_opens_a_screen_if_the_player_is_still_waiting(string screen, bool doesSomethingElse)
    {
        var delay = new TaskCompletionSource();
        // Each reply waits for this task, so nothing arrives until SetResult is called.
        _game.Online.Server.Faults.BeforeSending = () => delay.Task;
        Request(screen);
        _game.App.Step(1);
        // Opening the map shows that the player has moved on, so the late reply must not open the
        // screen.
        if (doesSomethingElse) _game.Tap(_game.MainPanel.m_BtnMap);

        _game.Online.Server.Faults.BeforeSending = null;
        delay.SetResult();
        // Steps for a fixed time, because in half of the cases nothing is supposed to happen that
        // one could wait for.
        _game.App.Step(2);
        Assert.Equal(!doesSomethingElse, Screens.IsUIShow(screen));

        static void Request(string screen)
        {
            // A screen without a case here sends no request, so new test data needs its own case.
            switch (screen)
            {
                case ComDef.ArenaUI:
                    MainScreenGame.MainScreen.EventOnArenaBtnClick();
                    break;
                case ComDef.PlayerInfoUI:
                    PlayerInfoUITask.Open(User.UserID);
                    break;
                case ComDef.AllianceInfoUI:
                    Player.AllianceModuleData.GetAllianceInfo(isMy: false, allianceId: 1001);
                    Screens.Open(ComDef.AllianceInfoUI, push: false);
                    break;
            }
        }
    }

    [Fact]
    public void Missing_reply_does_not_affect_the_next_profile_or_alliance()
    {
        NetworkFaults faults = _game.Online.Server.Faults;
        // Announces the gaps to the server before the replies are stripped of their content.
        _game.Online.Server.ExpectMissingReplies();
        faults.EditReply = reply =>
        {
            reply.getPlayerInfoReply = null;
            reply.getAllianceInfoReply = null;
        };
        // Uses other IDs than the second request, so that the final values can only come from the
        // second one.
        Request(User.UserID + 1, alliance: 1001);

        faults.EditReply = null;
        Request(User.UserID, alliance: 1002);
        Assert.Equal(User.UserID, Player.PlayerInfo.userId);
        Assert.Equal(1002, Player.AllianceModuleData.CheckAllianceInfoData.alliance?.allianceId);

        void Request(int player, int alliance)
        {
            Player.GetPlayerInfo(player, targetIsRobot: false);
            Player.AllianceModuleData.GetAllianceInfo(isMy: false, alliance);
            // Both requests have to be finished before EditReply changes, or the wrong replies
            // would be edited.
            _game.Online.WaitForReplies();
        }
    }

    [Fact]
    public void Profile_that_arrives_after_it_was_closed_is_discarded()
    {
        // Some servers omit the player's ID.
        _game.Online.Server.Faults.EditReply = reply => reply.getPlayerInfoReply?.userId = 0;
        PlayerInfoUITask.Open(User.UserID);
        // Closes the profile before any reply can arrive. With an ID of 0, the reply can't be
        // recognized as outdated by its ID, so the closing itself has to discard it.
        Screens.CloseUI(ComDef.PlayerInfoUI);
        _game.Online.WaitForReplies();
        Assert.False(Player.PlayerInfo.IsFound);
    }
}
