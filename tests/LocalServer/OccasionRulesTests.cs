/*
 * Checks which occasions send the player a mail, what is attached to it, and how long it is
 * listed. The constructor first brings each test to a date without festivals and with an empty
 * mailbox. Tests then report events, send messages or move the clock, and look at the mail in two
 * ways: GetMails reads the kinds from the saved game, and GetMailList asks the server as a client
 * would. The two can differ, because an expired mail is no longer listed but stays in the saved
 * game.
 */
using Common;
using Server;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

public sealed class OccasionRulesTests : IDisposable
{
    private readonly ServerGame _player = new();

    public OccasionRulesTests()
    {
        // There are no festivals at this time of the year.
        DateTime today = GetDate();
        // Going to February of the next year always moves the clock forward, whatever the date is
        // when the test runs.
        _player.Clock.Advance(new DateTime(today.Year + 1, 2, 1) - today);
        _player.Edit(game =>
        {
            game.Save.Letters.Clear();
            // The event of the first days is counted from this date. Without the change, the jump
            // above would already have used up its days.
            game.Save.FirstDay = game.Now;
        });
    }

    public void Dispose() => _player.Dispose();

    [Fact]
    public void Player_gets_mail_on_special_occasions()
    {
        const int lastDungeon = 201010003; // The last dungeon of the first chapter.
        int lastNode = _player.Get(game => CampaignRules.GetNodes(game.Config, lastDungeon).Keys.Max());
        int playerId = _player.Get(game => game.Save.User.userId);
        // Someone else's final blow must not bring the mail that the player gets for their own.
        int otherId = _player.Get(game => game.World.Players[0].Id);
        (PlayerEvent Event, int Subject, int Amount, string? Mail)[] cases =
        [
            (PlayerEvent.NodeWon, lastDungeon, lastNode - 1, null),
            (PlayerEvent.NodeWon, lastDungeon, lastNode, "chapter-finished"),
            (PlayerEvent.NodeWon, lastDungeon, lastNode, null),
            (PlayerEvent.DailyLogin, 3, 1, null),
            (PlayerEvent.DailyLogin, 7, 1, "welcome-back"),
            (PlayerEvent.PlayerLeveledUp, 0, 10, "player-level"),
            (PlayerEvent.PlayerLeveledUp, 0, 11, null),
            (PlayerEvent.PlayerLeveledUp, 0, 12, "old-grim"),
            (PlayerEvent.BuildingCompleted, (int)EMBuildingType.MainCastle, 6, "alliance-invitation"),
            (PlayerEvent.AllianceNews, (int)AllianceMessage.FinalBlow, otherId, null),
            (PlayerEvent.AllianceNews, (int)AllianceMessage.FinalBlow, playerId, "titan-last-blow"),
        ];
        // The cases share one player and run in order. The second victory at the last node
        // therefore sends nothing, because the chapter was already finished in the case before it.
        Assert.All(cases, occasion =>
        {
            _player.Edit(game =>
            {
                // Each case starts with an empty mailbox, so GetMails returns only its own mail. A
                // mail that is sent once must be remembered elsewhere than in the letters.
                game.Save.Letters.Clear();
                game.Report(occasion.Event, occasion.Subject, occasion.Amount);
            });
            Assert.Equal(occasion.Mail == null ? [] : [occasion.Mail], GetMails());
        });
    }

    [Fact]
    public void New_mail_arrives_with_the_next_reply()
    {
        // Without new mail, a reply to another request has no mail list at all. Asking for the
        // list gives an empty one instead.
        Assert.Null(SendAnyRequest().getMailListReply);
        Assert.Empty(GetMailList());
        _player.Edit(game => game.Report(PlayerEvent.PlayerLeveledUp, amount: 10));
        Assert.Single(SendAnyRequest().getMailListReply!.mailList);
        // The mail was delivered with the reply before, so it isn't sent along again.
        Assert.Null(SendAnyRequest().getMailListReply);

        // Joining an alliance sends another mail.
        Assert.Equal(2, JoinAlliance().getMailListReply!.mailList.Count);
    }

    [Fact]
    public void Festival_mail_arrives_once_a_year_with_a_gift()
    {
        const string festival = "festival-midsummer";
        string gift = new ConfigDataMgr().MailListConfigs.Value!.Values.First(row => row.Title == "letter-" + festival).ItemList;
        for (int year = 0; year < 2; year++)
        {
            DateTime today = GetDate();
            // In the first round this is June of the current year. The clock then stays in that
            // year, so the second round adds 1 to reach the next June.
            _player.Clock.Advance(new DateTime(today.Year + year, 6, 21, 12, 0, 0) - today);
            for (int day = 0; day < 2; day++)
            {
                SendAnyRequest();
                _player.Clock.Advance(TimeSpan.FromDays(1));
            }

            // Requests were sent on two days in a row, and Single fails if the second one brought
            // the mail again.
            int mailId = _player.Get(game => game.Save.Letters.Single(mail => mail.Kind == festival).Id);
            Assert.Equal(
                ServerGame.FormatItems(CityUtil.GetIntInt(gift)),
                _player.SendAndGetChanges(new() { getMailReward = new() { mailId = mailId } }));
            // Last year's mail has to go, or Single would find two in the second round.
            _player.Edit(game => game.Save.Letters.Clear());
        }
    }

    [Fact]
    public void Unclaimed_Titan_reward_is_sent_by_mail_when_the_player_leaves_the_alliance()
    {
        JoinAlliance();
        _player.Edit(game =>
        {
            // Joining sent a mail of its own, which would otherwise appear beside the one about
            // the Titan.
            game.Save.Letters.Clear();
            game.Save.Alliance.LastTitan = new()
            {
                itemList = new() { item = { new Item { configId = 1, count = 7 } } },
                myRank = new() { attackDamage = 500, rankNumber = 2 },
            };
        });
        _player.Send(new() { setAllianceQuit = new() });
        Assert.Equal(["titan-escaped"], GetMails());
        Assert.Equal("1;7", Assert.Single(GetMailList()).itemList);
    }

    [Fact]
    public void Unclaimed_Five_Days_rewards_are_sent_by_mail_after_the_event()
    {
        // The player has completed two tasks, but claimed only one.
        _player.Edit(game =>
        {
            game.Save.FirstDaysTaken.Add(11);
            game.Save.SecondsPlayed = 1800;
        });
        _player.Clock.Advance(TimeSpan.FromDays(6));
        SendAnyRequest();
        // Six days after the start, the rewards can still be claimed in the event, so nothing is
        // mailed yet.
        Assert.Empty(GetMails());

        _player.Clock.Advance(TimeSpan.FromDays(1));
        SendAnyRequest();
        // The second request checks that the mails aren't sent twice.
        SendAnyRequest();
        Assert.Equal(["challenge-gifts", "challenge-prize"], GetMails());
        Assert.All(GetMailList(), mail => Assert.NotEqual("", mail.itemList));
    }

    [Fact]
    public void Mail_that_expired_because_of_a_wrong_clock_comes_back()
    {
        _player.Edit(game => game.SendMail("challenge-prize", [new IntInt(1, 7)]));
        Assert.True(IsMailListed());
        _player.Clock.Advance(TimeSpan.FromDays(72));
        // After 72 days the mail is hidden but not deleted, so it can be listed again once the
        // clock is turned back.
        Assert.False(IsMailListed());
        _player.Clock.Advance(TimeSpan.FromDays(-72));
        Assert.True(IsMailListed());

        bool IsMailListed() => GetMailList().Exists(mail => mail.itemList == "1;7");
    }

    [Fact]
    public void Mail_sent_on_a_wrong_date_does_not_expire_when_the_date_is_corrected()
    {
        SendAnyRequest();
        _player.Clock.Advance(TimeSpan.FromDays(-6000));
        SendAnyRequest();
        _player.Edit(game => game.SendMail("challenge-prize", [new IntInt(1, 7)]));
        // By its date the mail is now 6000 days old, far more than the 72 days after which the
        // mail in the test above was no longer listed. It must still be there, since the player
        // never had time to read it.
        _player.Clock.Advance(TimeSpan.FromDays(6000));
        Assert.Contains(GetMailList(), mail => mail.itemList == "1;7");
    }

    private DateTime GetDate() => TimeUtils.GetDateTimeBySeconds(_player.Get(game => game.Now));

    private ServerMessage SendAnyRequest() => _player.Send(new() { getVigorPoint = new() });

    /// <summary>
    /// Joins the first alliance that the server offers, so the list must not be empty. Returns the
    /// reply to the joining itself, because new mail may come with it.
    /// </summary>
    private ServerMessage JoinAlliance()
    {
        var request = new Client.GetAllianceList { canJoin = 1 };
        int allianceId = _player.Send(new() { getAllianceList = request }).getAllianceListReply!.allianceList[0].allianceId;
        return _player.Send(new() { setAllianceJoin = new() { allianceId = allianceId } });
    }

    private List<Mail> GetMailList() => _player.Send(new() { getMailList = new() }).getMailListReply!.mailList;

    /// <summary>Returns the kinds of all mails that the player has received.</summary>
    private string[] GetMails() => _player.Get<string[]>(game => [.. game.Save.Letters.Select(mail => mail.Kind)]);
}
