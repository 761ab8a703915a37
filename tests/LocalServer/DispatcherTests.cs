/*
 * Checks how the dispatcher handles requests, listeners and saved games, with a few simple rules
 * instead of those of the real game. The constructor registers handlers that work on a single
 * currency, so that the remaining money shows which changes were kept and which were undone. Each
 * call of StartServer creates a new session on the same save file, which is how the tests simulate
 * a restart. Tests of damaged files and interrupted saves write to the folder directly before
 * starting the next server.
 */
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
    private const int StartMoney = 100;
    /// <summary>
    /// The start money is enough for one purchase but not for two: 100 - 60 leaves 40. A request
    /// that wrongly runs twice is therefore noticed.
    /// </summary>
    private const int Price = 60;

    private readonly string _folder = Directory.CreateTempSubdirectory("velkgame-").FullName;
    private readonly RuleBook _rules = new();
    private readonly ServerClock _clock = new(new Clock(HeadlessApp.Noon));
    /// <summary>
    /// Collects the notices of the save file, so that tests can check what would be reported and
    /// how often.
    /// </summary>
    private readonly List<string> _notices = [];
    /// <summary>
    /// Counts the runs of the handler outside the saved game, so undoing a request or repeating its
    /// reply doesn't hide a run.
    /// </summary>
    private int _purchases;

    /// <summary>Registers a request that succeeds, one that is refused, and one whose handler throws.</summary>
    public DispatcherTests()
    {
        _rules.OnNewPlayer("money", game =>
        {
            // A damaged save can contain a negative last ID. The exception makes such a save fail
            // while it is loaded, even though its JSON can be read.
            if (game.NewId() <= 0) throw new InvalidOperationException("The player is invalid");
            game.Give(Money, StartMoney);
        });
        _rules.On<BuyItem, BuyItemReply>((game, _) =>
        {
            // Counted before the payment, so refused purchases count as well.
            _purchases++;
            bool isPaid = game.Pay(Money, Price);
            return new() { result = isPaid ? RESULT.RESULT_SUCCESS : RESULT.PAY_FAIL_COST };
        });
        _rules.On<SellItem, SellItemReply>((game, _) =>
        {
            // Pays before refusing, so there is a change that must be undone. The handler below
            // does the same before it throws.
            game.Pay(Money, 10);
            return new() { result = RESULT.FAIL_ITEM_EMPTY };
        });
        _rules.On<UseItem, UseItemReply>((game, _) =>
        {
            game.Pay(Money, 10);
            throw new InvalidOperationException("The handler has failed");
        });
    }

    /// <summary>Contents of damaged saved games.</summary>
    public static TheoryData<string> DamagedContents =>
    [
        "",
        "null",
        "{ \"Version\": 1, \"User\": null }",
        "{ \"Version\": 1, \"Items\": [null] }",
        "{ \"Version\": 1, \"Currencies\": {",
        "{ \"Version\": \"1\" }",
        "{ \"Version\": 0 }",
        "{ \"Version\": 99999999999 }",
        "{ \"Version\": 1, \"Started\": [], \"LastId\": -1 }",
    ];

    private string SavePath => Path.Combine(_folder, "player.json");
    private string PreviousPath => SavePath + ".previous";

    /// <summary>The file that is written during a save. A folder with this name makes saving fail.</summary>
    private string TempPath => SavePath + ".new";

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void Refused_request_does_not_affect_other_requests_in_the_same_message()
    {
        ServerMessage reply = StartServer().HandleMessage(
            new ClientMessage { useItem = new(), sellItem = new(), buyItem = new() });

        // An exception becomes the general failure, while a refusal keeps the result that its
        // handler chose. Only the purchase may change the money, so 40 remain and not 20.
        Assert.Equal(RESULT.RESULT_FAIL, reply.useItemReply!.result);
        Assert.Equal(RESULT.FAIL_ITEM_EMPTY, reply.sellItemReply!.result);
        Assert.Equal(RESULT.RESULT_SUCCESS, reply.buyItemReply!.result);
        Assert.Equal([StartMoney - Price], GetChangedAmounts(reply));
    }

    /// <summary>
    /// The reply is repeated without running the handler again, but money and time must be current.
    /// After the purchase and the extra 5, that is 45 instead of the 40 of the first reply.
    /// </summary>
    [Fact]
    public void Repeated_request_gets_the_same_reply_with_current_amounts()
    {
        Dispatcher server = StartServer();
        server.HandleMessage(CreatePurchase(time: 7, resend: 0));
        _clock.Advance(TimeSpan.FromHours(1));
        server.Edit(game => game.Give(Money, 5));

        ServerMessage reply = server.HandleMessage(CreatePurchase(time: 7, resend: 1));
        Assert.Equal(RESULT.RESULT_SUCCESS, reply.buyItemReply!.result);
        Assert.Equal([StartMoney - Price + 5], GetChangedAmounts(reply));
        // The first reply is an hour old by now, so a copied time would be far outside this range.
        Assert.InRange(reply.serverTime, _clock.Now - 5, _clock.Now);

        // The same time is enough to recognize the repetition, even if the request isn't marked as
        // resent.
        server.HandleMessage(CreatePurchase(time: 7, resend: 0));
        Assert.Equal(1, _purchases);
    }

    /// <summary>
    /// The mark for resending doesn't make a request a repetition if its time is new. The purchase
    /// really runs and fails, because only 40 are left.
    /// </summary>
    [Fact]
    public void Request_with_a_new_time_is_not_treated_as_a_repetition()
    {
        Dispatcher server = StartServer();
        server.HandleMessage(CreatePurchase(time: 7, resend: 0));
        Assert.Equal(RESULT.PAY_FAIL_COST, server.HandleMessage(CreatePurchase(time: 8, resend: 1)).buyItemReply!.result);
    }

    /// <summary>
    /// The failing listeners come first and pay 1 before they throw. The total is only right if
    /// these payments are undone and each of the other listeners runs once: 100 + 5 + 20 + 300 =
    /// 425.
    /// </summary>
    [Fact]
    public void Listener_that_throws_is_skipped_without_running_the_others_twice()
    {
        _rules.OnTimePassed(Fail);
        _rules.OnTimePassed(game => game.Give(Money, 5));
        _rules.OnPlayerEvent((game, _) => Fail(game));
        _rules.AfterRequests(Fail);
        _rules.AfterRequests(game => game.Give(Money, 20));
        _rules.On<GetMailList, GetMailListReply>((game, _) =>
        {
            // Triggers the failing event listener in the middle of the request, which must still
            // succeed and keep its 300.
            game.Report(default);
            game.Give(Money, 300);
            return new() { result = RESULT.RESULT_SUCCESS };
        });

        Dispatcher server = StartServer();
        ServerMessage reply = server.HandleMessage(new ClientMessage { getMailList = new() });
        Assert.Equal(RESULT.RESULT_SUCCESS, reply.getMailListReply!.result);
        Assert.Equal(StartMoney + 5 + 20 + 300, GetMoney(server));

        static void Fail(GameSession game)
        {
            game.Pay(Money, 1);
            throw new InvalidOperationException("The listener has failed");
        }
    }

    [Fact]
    public void Request_without_a_handler_only_succeeds_if_its_reply_consists_of_lists()
    {
        // None of these requests has a handler here. An empty list is a valid answer for the mail,
        // but a hero's new star can't be confirmed without a handler.
        var request = new ClientMessage { getMailList = new(), setHeroStarUp = new(), deviceInfo = new() };
        ServerMessage reply = StartServer().HandleMessage(request);
        Assert.Equal(RESULT.RESULT_SUCCESS, reply.getMailListReply!.result);
        Assert.Equal(RESULT.RESULT_FAIL, reply.setHeroStarUpReply!.result);
        Assert.NotNull(reply.deviceInfoReply);
    }

    [Fact]
    public void Player_is_saved_after_each_request()
    {
        StartServer().HandleMessage(new ClientMessage { buyItem = new() });
        Assert.Equal(StartMoney - Price, GetMoney(StartServer()));
    }

    /// <summary>
    /// Setup steps that a saved game hasn't had yet also run when it is loaded. If such a step
    /// fails for a new player too, the rules are at fault and not the file, so the file must not be
    /// set aside as damaged.
    /// </summary>
    [Fact]
    public void Saved_game_is_kept_if_the_game_cannot_set_up_new_players()
    {
        StartServer().Edit(game => game.Give(Money, 1));
        var brokenRules = new RuleBook();
        brokenRules.OnNewPlayer("broken", _ => throw new InvalidOperationException("A table is missing"));

        Assert.Throws<InvalidOperationException>(() => StartServer(brokenRules, _clock));
        Assert.Equal(StartMoney + 1, GetMoney(StartServer()));
    }

    [Theory]
    [MemberData(nameof(DamagedContents))]
    public void Previous_version_is_loaded_if_the_saved_game_is_damaged(string content)
    {
        // The money goes to 101, and after a restart to 102, 103 and 104. The previous version
        // then holds 103, which is the expected amount.
        StartServer().Edit(game => game.Give(Money, 1));
        Dispatcher server = StartServer();
        for (int i = 0; i < 3; i++) server.Edit(game => game.Give(Money, 1));

        File.WriteAllText(SavePath, content);
        // The previous version lacks only the last change.
        Assert.Equal(StartMoney + 3, GetMoney(StartServer()));
        // The damaged file is renamed instead of deleted, with its contents intact. The player
        // gets no notice, because the previous version could be loaded.
        Assert.Equal([content], ReadDamagedFiles());
        Assert.Empty(_notices);
    }

    [Theory]
    [MemberData(nameof(DamagedContents))]
    public void Player_starts_over_if_both_versions_of_the_saved_game_are_damaged(string content)
    {
        File.WriteAllText(SavePath, content);
        File.WriteAllText(PreviousPath, content);
        Assert.Equal(StartMoney, GetMoney(StartServer()));
        // Both files are kept. Their order in the folder doesn't matter, because they have the
        // same content.
        Assert.Equal([content, content], ReadDamagedFiles());
        Assert.Equal(["SaveDamaged"], _notices);
    }

    /// <summary>
    /// An unknown newer version isn't damage: the server refuses to start instead of falling back
    /// to the previous file or starting over.
    /// </summary>
    [Fact]
    public void Saved_game_from_a_newer_version_is_left_unchanged()
    {
        string content = $"{{ \"Version\": {SaveUpgrades.LatestVersion + 1} }}";
        File.WriteAllText(SavePath, content);
        Assert.Throws<InvalidDataException>(() => StartServer());
        Assert.Equal(content, File.ReadAllText(SavePath));
    }

    /// <summary>
    /// A save without a version counts as version 1. Step n leads from version n to n + 1, so two
    /// steps end at version 3, and a save of version 2 only needs the second one.
    /// </summary>
    [Theory]
    [InlineData("{}", "first second")]
    [InlineData("{ \"Version\": 1 }", "first second")]
    [InlineData("{ \"Version\": 2 }", "second")]
    [InlineData("{ \"Version\": 3 }", "")]
    public void Saved_game_from_an_older_version_is_upgraded_step_by_step(string content, string expectedSteps)
    {
        var steps = new List<string>();
        byte[] upgraded = SaveUpgrades.UpgradeToLatestVersion(
            Encoding.UTF8.GetBytes(content), [_ => steps.Add("first"), _ => steps.Add("second")]);
        Assert.Equal(expectedSteps, string.Join(' ', steps));
        Assert.Equal(3, JsonSerializer.Deserialize<PlayerSave>(upgraded)!.Version);
    }

    /// <summary>
    /// Recreates the files that a crash leaves behind at different moments of a save, including a half-written new file.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Crash_while_saving_keeps_the_last_saved_state(bool isOldFileInPlace)
    {
        StartServer().Edit(game => game.Give(Money, 1));
        File.WriteAllText(TempPath, "{ \"User\":");
        // Recreates the moment when the old file has been moved away and the new one isn't in
        // place yet. The state must then come from the previous file.
        if (!isOldFileInPlace) File.Move(SavePath, PreviousPath, overwrite: true);
        Assert.Equal(StartMoney + 1, GetMoney(StartServer()));
    }

    [Fact]
    public void Failed_save_is_retried_with_the_next_request()
    {
        Dispatcher server = StartServer();
        server.Edit(game => game.Give(Money, 1));
        Directory.CreateDirectory(TempPath);
        server.HandleMessage(new ClientMessage { buyItem = new() });
        server.HandleMessage(new ClientMessage { getMailList = new() });
        Assert.False(File.Exists(SavePath));
        // Two saves have failed, but the player is told only once.
        Assert.Equal(["SaveBlocked"], _notices);

        Directory.Delete(TempPath);
        // This request changes nothing itself, but it must still write the purchase that couldn't
        // be saved before: 100 + 1 - 60 = 41.
        server.HandleMessage(new ClientMessage { getMailList = new() });
        Assert.Equal(StartMoney + 1 - Price, GetMoney(StartServer()));
    }

    [Fact]
    public void World_clock_keeps_the_time_zone_in_which_the_player_started()
    {
        const int noon = 12;
        Assert.Equal(noon, StartAtNoon(timeZone: -5));
        // The player travels six time zones to the east, but the world's clock isn't changed.
        Assert.Equal(noon - 6, StartAtNoon(timeZone: 1));

        int StartAtNoon(int timeZone)
        {
            var time = new DateTimeOffset(2026, 1, 5, noon, 0, 0, TimeSpan.FromHours(timeZone));
            int now = 0;
            StartServer(_rules, new ServerClock(new Clock(time))).Edit(game =>
            {
                now = game.Now;
                game.Give(Money, 1); // Change something, so that the player is saved.
            });
            return TimeUtils.GetDateTimeBySeconds(now).Hour;
        }
    }

    private static ClientMessage CreatePurchase(int time, int resend) =>
        new() { protoHead = new ProtoHead { time = time, resend = resend }, buyItem = new() };

    private static IEnumerable<int> GetChangedAmounts(ServerMessage reply) =>
        reply.updateCurrencyReply!.currencyManager!.currency.Select(currency => currency.num);

    /// <summary>
    /// Reads the amount inside an edit that changes nothing, because that gives access to the
    /// current session.
    /// </summary>
    private static int GetMoney(Dispatcher server)
    {
        int amount = 0;
        server.Edit(game => amount = game.Amount(Money));
        return amount;
    }

    /// <summary>Returns the contents of the files that were renamed because they couldn't be loaded.</summary>
    private string[] ReadDamagedFiles() =>
        [.. Directory.EnumerateFiles(_folder, "*.damaged-*").Select(File.ReadAllText)];

    private Dispatcher StartServer() => StartServer(_rules, _clock);

    /// <summary>
    /// The tables are loaded by a function that returns null, so these tests don't depend on the
    /// game's data. The session is new each time, so anything it knows about the player comes from
    /// the file.
    /// </summary>
    private Dispatcher StartServer(RuleBook rules, ServerClock clock) =>
        new(rules, new GameSession(new ConfigDataMgr(_ => null), clock), new SaveFile(SavePath, _notices.Add));
}
