using System.Text;
using System.Text.Json;
using Client;
using Common;
using Server;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

public sealed class DispatcherTests : IDisposable
{
    private const CURRENCY_TYPE Money = CURRENCY_TYPE.CURRENCY_TYPE_MONEY;

    private readonly string _folder = Directory.CreateTempSubdirectory("velkgame-").FullName;
    private readonly RuleBook _rules = new();
    private readonly ServerClock _clock = new(new Clock(HeadlessApp.Noon));
    private readonly List<string> _told = [];
    private int _calls;

    public DispatcherTests()
    {
        _rules.OnNewPlayer("money", game =>
        {
            if (game.NewId() <= 0) throw new InvalidOperationException("a strange player");
            game.Give(Money, 100);
        });
        _rules.On<BuyItem, BuyItemReply>((game, _) =>
        {
            _calls++;
            return new() { result = game.Pay(Money, 60) ? RESULT.RESULT_SUCCESS : RESULT.PAY_FAIL_COST };
        });
        _rules.On<SellItem, SellItemReply>((game, _) =>
        {
            game.Pay(Money, 10);
            return new() { result = RESULT.FAIL_ITEM_EMPTY };
        });
        _rules.On<UseItem, UseItemReply>((game, _) =>
        {
            game.Pay(Money, 10);
            throw new InvalidOperationException("a rule's fault");
        });
    }

    private string SavePath => Path.Combine(_folder, "player.json");

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void Refused_request_does_not_affect_others_in_the_same_message()
    {
        Dispatcher server = Start();
        ServerMessage answer = server.Handle(new ClientMessage { useItem = new(), sellItem = new(), buyItem = new() });
        Assert.Equal(RESULT.RESULT_FAIL, answer.useItemReply!.result);
        Assert.Equal(RESULT.FAIL_ITEM_EMPTY, answer.sellItemReply!.result);
        Assert.Equal(RESULT.RESULT_SUCCESS, answer.buyItemReply!.result);
        Assert.Equal([40], answer.updateCurrencyReply!.currencyManager!.currency.Select(currency => currency.num));
    }

    [Fact]
    public void Repeated_request_gets_the_same_reply_with_current_amounts()
    {
        Dispatcher server = Start();
        ServerMessage first = server.Handle(Buy(time: 7, resend: 0));
        _clock.Advance(TimeSpan.FromHours(1));
        server.Edit(game => game.Give(Money, 5));
        ServerMessage again = server.Handle(Buy(time: 7, resend: 1));
        Assert.Equal(RESULT.RESULT_SUCCESS, again.buyItemReply!.result);
        Assert.Equal([45], again.updateCurrencyReply!.currencyManager!.currency.Select(currency => currency.num));
        Assert.InRange(again.serverTime, _clock.Now - 5, _clock.Now);
        server.Handle(Buy(time: 7, resend: 0));
        Assert.Equal(1, _calls);

        Assert.Equal(RESULT.PAY_FAIL_COST, server.Handle(Buy(time: 8, resend: 1)).buyItemReply!.result);
    }

    [Fact]
    public void Handler_that_throws_is_skipped_and_the_others_run_once()
    {
        void Break(GameSession game)
        {
            game.Pay(Money, 1);
            throw new InvalidOperationException("a part's fault");
        }
        _rules.OnTimePassed(Break);
        _rules.OnTimePassed(game => game.Give(Money, 5));
        _rules.OnPlayerEvent((game, _) => Break(game));
        _rules.AfterRequests(Break);
        _rules.AfterRequests(game => game.Give(Money, 20));
        _rules.On<GetMailList, GetMailListReply>((game, _) =>
        {
            game.Report(default);
            game.Give(Money, 300);
            return new() { result = RESULT.RESULT_SUCCESS };
        });
        Dispatcher server = Start();
        Assert.Equal(RESULT.RESULT_SUCCESS, server.Handle(new ClientMessage { getMailList = new() }).getMailListReply!.result);
        Assert.Equal(425, Held(server));
    }

    [Fact]
    public void Saved_game_is_kept_if_the_game_cannot_set_up_new_players()
    {
        Start().Edit(game => game.Give(Money, 1));
        var broken = new RuleBook();
        broken.OnNewPlayer("broken", _ => throw new InvalidOperationException("a table is missing"));
        Assert.Throws<InvalidOperationException>(() =>
            new Dispatcher(broken, new GameSession(new ConfigDataMgr(_ => null), _clock), new SaveFile(SavePath, _told.Add)));
        Assert.Equal(101, Held(Start()));
    }

    [Fact]
    public void Request_without_a_handler_only_succeeds_if_its_reply_contains_nothing_but_lists()
    {
        var request = new ClientMessage { getMailList = new(), setHeroStarUp = new(), deviceInfo = new() };
        ServerMessage answer = Start().Handle(request);
        Assert.Equal(RESULT.RESULT_SUCCESS, answer.getMailListReply!.result);
        Assert.Equal(RESULT.RESULT_FAIL, answer.setHeroStarUpReply!.result);
        Assert.NotNull(answer.deviceInfoReply);
    }

    [Theory]
    [InlineData("")]
    [InlineData("null")]
    [InlineData("{ \"Version\": 1, \"User\": null }")]
    [InlineData("{ \"Version\": 1, \"Items\": [null] }")]
    [InlineData("{ \"Version\": 1, \"Currencies\": {")]
    [InlineData("{ \"Version\": \"1\" }")]
    [InlineData("{ \"Version\": 0 }")]
    [InlineData("{ \"Version\": 99999999999 }")]
    [InlineData("{ \"Version\": 1, \"Started\": [], \"LastId\": -1 }")]
    public void Previous_version_is_loaded_if_the_saved_game_is_damaged(string damaged)
    {
        Start().Handle(new ClientMessage { buyItem = new() });
        Assert.Equal(40, Held(Start()));

        Dispatcher server = Start();
        for (int i = 0; i < 3; i++) server.Edit(game => game.Give(Money, 1));
        Assert.Equal(43, Held(Start()));

        // Only the last change is lost.
        File.WriteAllText(SavePath, damaged);
        Assert.Equal(42, Held(Start()));
        Assert.Equal([damaged], Damaged());
        Assert.Empty(_told);

        File.WriteAllText(SavePath, damaged);
        File.WriteAllText(SavePath + ".previous", damaged);
        Assert.Equal(100, Held(Start()));
        Assert.Equal([damaged, damaged, damaged], Damaged());
        Assert.Equal(["SaveDamaged"], _told);

        string[] Damaged() => [.. Directory.EnumerateFiles(_folder, "*.damaged-*").Select(File.ReadAllText)];
    }

    [Fact]
    public void Saved_game_of_a_newer_version_stays_unchanged()
    {
        string newer = $"{{ \"Version\": {SaveUpgrades.LatestVersion + 1} }}";
        File.WriteAllText(SavePath, newer);
        Assert.Throws<InvalidDataException>(() => Start());
        Assert.Equal(newer, File.ReadAllText(SavePath));
    }

    [Theory]
    [InlineData("{}", "first second")]
    [InlineData("{ \"Version\": 1 }", "first second")]
    [InlineData("{ \"Version\": 2 }", "second")]
    [InlineData("{ \"Version\": 3 }", "")]
    public void Saved_game_of_an_older_version_goes_through_the_missing_upgrades(string save, string steps)
    {
        var taken = new List<string>();
        byte[] today = SaveUpgrades.Apply(Encoding.UTF8.GetBytes(save), [_ => taken.Add("first"), _ => taken.Add("second")]);
        Assert.Equal(steps, string.Join(' ', taken));
        Assert.Equal(3, JsonSerializer.Deserialize<PlayerSave>(today)!.Version);
    }

    /// <summary>The files as they are after a crash at different moments of a save, with a half-written new file.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Crash_while_saving_keeps_the_last_saved_state(bool beforeTheOldFileIsPutAside)
    {
        Start().Edit(game => game.Give(Money, 1));
        File.WriteAllText(SavePath + ".new", "{ \"User\":");
        if (!beforeTheOldFileIsPutAside) File.Move(SavePath, SavePath + ".previous", overwrite: true);
        Assert.Equal(101, Held(Start()));
    }

    [Fact]
    public void Failed_save_is_repeated_with_the_next_request()
    {
        Dispatcher server = Start();
        server.Edit(game => game.Give(Money, 1));
        Directory.CreateDirectory(SavePath + ".new");
        server.Handle(new ClientMessage { buyItem = new() });
        server.Handle(new ClientMessage { getMailList = new() });
        Assert.False(File.Exists(SavePath));
        Assert.Equal(["SaveBlocked"], _told);
        Directory.Delete(SavePath + ".new");
        server.Handle(new ClientMessage { getMailList = new() });
        Assert.Equal(41, Held(Start()));
    }

    [Fact]
    public void World_starts_at_the_players_local_time_and_keeps_its_clock()
    {
        const int noon = 12;
        Assert.Equal(noon, HourOf(At(-5)));
        // The player travels six time zones to the east, but the world's clock isn't changed.
        Assert.Equal(noon - 6, HourOf(At(1)));

        static ServerClock At(int zone) => new(new Clock(new DateTimeOffset(2026, 1, 5, noon, 0, 0, TimeSpan.FromHours(zone))));
        int HourOf(ServerClock clock)
        {
            int now = 0;
            Start(clock).Edit(game =>
            {
                now = game.Now;
                game.Give(Money, 1);
            });
            return TimeUtils.GetDateTimeBySeconds(now).Hour;
        }
    }

    private static ClientMessage Buy(int time, int resend) =>
        new() { protoHead = new ProtoHead { time = time, resend = resend }, buyItem = new() };

    private static int Held(Dispatcher server)
    {
        int held = 0;
        server.Edit(game => held = game.Amount(Money));
        return held;
    }

    private Dispatcher Start(ServerClock? clock = null) =>
        new(_rules, new GameSession(new ConfigDataMgr(_ => null), clock ?? _clock), new SaveFile(SavePath, _told.Add));
}
