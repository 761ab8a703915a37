using Common;
using Server;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

public sealed class OccasionRulesTests : IDisposable
{
    private const int FirstChapterEnds = 201010003;

    private readonly ServerGame _player = new();

    public OccasionRulesTests()
    {
        // There are no festivals at this time of the year.
        DateTime today = TimeUtils.GetDateTimeBySeconds(_player.Get(game => game.Now));
        _player.Clock.Advance(new DateTime(today.Year + 1, 2, 1) - today);
        _player.Edit(game =>
        {
            game.Save.Letters.Clear();
            game.Save.FirstDay = game.Now;
        });
    }

    public void Dispose() => _player.Dispose();

    [Fact]
    public void Mails_on_special_occasions_arrive_with_the_next_reply()
    {
        Assert.Null(Poll());
        Assert.Empty(_player.Send(new() { getMailList = new() }).getMailListReply!.mailList);
        _player.Edit(game =>
        {
            int lastNode = CampaignRules.GetNodes(game.Config, FirstChapterEnds).Keys.Max();
            game.Report(PlayerEvent.NodeWon, FirstChapterEnds, lastNode - 1);
            for (int win = 0; win < 2; win++) game.Report(PlayerEvent.NodeWon, FirstChapterEnds, lastNode);
            foreach (int days in (int[])[3, 7]) game.Report(PlayerEvent.DailyLogin, days);
            foreach (int level in (int[])[10, 11, 12]) game.Report(PlayerEvent.PlayerLeveledUp, amount: level);
            game.Report(PlayerEvent.BuildingCompleted, (int)EMBuildingType.MainCastle, 6);
            foreach (int hero in (int[])[game.World.Players[0].Id, game.Save.User.userId])
                game.Report(PlayerEvent.AllianceNews, (int)AllianceMessage.FinalBlow, hero);
        });
        Assert.Equal(
            ["chapter-finished", "welcome-back", "player-level", "old-grim", "alliance-invitation", "titan-last-blow"],
            Letters());
        Assert.Equal(6, Poll()!.mailList.Count);
        Assert.Null(Poll());
        Assert.Equal(7, JoinAlliance().getMailListReply!.mailList.Count);
    }

    [Fact]
    public void Festival_mail_arrives_once_a_year_with_a_gift()
    {
        const string festival = "festival-midsummer";
        string gift = new ConfigDataMgr().MailListConfigs.Value!.Values.First(row => row.Title == "letter-" + festival).ItemList;
        for (int year = 0; year < 2; year++)
        {
            DateTime today = TimeUtils.GetDateTimeBySeconds(_player.Get(game => game.Now));
            _player.Clock.Advance(new DateTime(today.Year + year, 6, 21, 12, 0, 0) - today);
            for (int day = 0; day < 2; day++)
            {
                Poll();
                _player.Clock.Advance(TimeSpan.FromDays(1));
            }
            int letter = _player.Get(game => game.Save.Letters.Single(letter => letter.Kind == festival).Id);
            Assert.Equal(
                ServerGame.FormatItems(CityUtil.GetIntInt(gift)),
                _player.SendAndGetChanges(new() { getMailReward = new() { mailId = letter } }));
            _player.Edit(game => game.Save.Letters.Clear());
        }
    }

    [Fact]
    public void Unclaimed_rewards_are_sent_by_mail()
    {
        JoinAlliance();
        _player.Edit(game =>
        {
            game.Save.Letters.Clear();
            game.Save.Alliance.LastTitan = new()
            {
                itemList = new() { item = { new Item { configId = 1, count = 7 } } }, myRank = new() { attackDamage = 500, rankNumber = 2 },
            };
        });
        _player.Send(new() { setAllianceQuit = new() });
        // The player has completed two tasks, but claimed only one.
        _player.Edit(game =>
        {
            game.Save.FirstDaysTaken.Add(11);
            game.Save.SecondsPlayed = 1800;
        });
        _player.Clock.Advance(TimeSpan.FromDays(6));
        Poll();
        Assert.Equal(1, _player.Get(game => game.Save.Letters.Count));
        _player.Clock.Advance(TimeSpan.FromDays(1));
        Poll();
        Poll();
        Assert.Equal(["titan-escaped", "challenge-gifts", "challenge-prize"], Letters());
        Assert.Equal(3, _player.Get(game => game.Save.Letters.Count(letter => letter.Items.Count > 0)));
    }

    [Fact]
    public void Mail_that_expired_because_of_a_wrong_clock_comes_back()
    {
        _player.Edit(game => game.SendMail("challenge-prize", [new IntInt(1, 7)]));
        foreach ((int days, int there) in new[] { (0, 1), (72, 0), (-72, 1) })
        {
            _player.Clock.Advance(TimeSpan.FromDays(days));
            Assert.Equal(there, _player.Send(new() { getMailList = new() }).getMailListReply!.mailList
                .Count(mail => mail.itemList == "1;7"));
        }
    }

    private GetMailListReply? Poll() => _player.Send(new() { getVigorPoint = new() }).getMailListReply;

    private ServerMessage JoinAlliance()
    {
        int open = _player.Send(
            new() { getAllianceList = new() { canJoin = 1 } }).getAllianceListReply!.allianceList[0].allianceId;
        return _player.Send(new() { setAllianceJoin = new() { allianceId = open } });
    }

    private List<string> Letters()
    {
        List<string> kinds = [];
        _player.Edit(game => kinds = [.. game.Save.Letters.Select(letter => letter.Kind)]);
        return kinds;
    }
}
