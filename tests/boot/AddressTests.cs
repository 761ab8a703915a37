/*
 * Checks the addresses and texts that the client builds for web services, from platform parameters
 * through GateKeeper to login URLs, tracking pixels, support mail and crash reports. GateKeeper,
 * Logger and Web hold static state, so the class runs in the "Game" collection and puts back the
 * parameters and logger settings it changes. Crash reports are caught by a handler that takes the
 * place of the network.
 */
using System.Web;

namespace VelkGame.Tests;

/// <summary>The URLs of the game's web services, and the data that it sends to them.</summary>
[Collection("Game")]
public sealed class AddressTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    private readonly string _parameters = GateKeeper.savedAppParam;

    public void Dispose()
    {
        // The last value of a repeated key wins, so the leading empty PixelUUID clears the one a
        // test has set, unless the saved parameters bring their own.
        GateKeeper.ReadAppParam("PixelUUID=&" + (_parameters == "" ? PlatformTools.NqGetAppParam() : _parameters));
        _app.Dispose();
    }

    /// <summary>
    /// Each part after the first takes three digits: 1.5.23 becomes 1 * 1000000 + 5 * 1000 + 23 =
    /// 1005023. Versions without three parts give 0. The last row shows that keys without a value
    /// are skipped, the last appVersion wins, and text after a second equals sign is dropped.
    /// </summary>
    [Theory]
    [InlineData("appVersion=1.5.23", "1.5.23", 1005023)]
    [InlineData("appVersion=1.5", "1.5", 0)]
    [InlineData("appVersion=1.0.0&appVersion&odd&appVersion=2.0.1=3", "2.0.1", 2000001)]
    public void App_version_is_read_from_the_platform_parameters(string parameters, string version, int number)
    {
        GateKeeper.ReadAppParam(parameters);
        Assert.Equal((version, number), (GateKeeper.AppVersion, GateKeeper.AppVersionNumber));
    }

    [Fact]
    public void Web_addresses_identify_the_client()
    {
        GateKeeper.ClearGameVersion();
        string parameters = $"&ct=2&APP_HD=0&client_version={PlatformTools.Version}&device_type={PlatformTools.PlatformName}" +
            "&game_language=en-US";
        Assert.Equal($"https://{GateKeeper.SITE_DOMAIN}/index.php?r=hero/DeviceID{parameters}", GateKeeper.DEVICE_LOGIN_URL);
        Assert.DoesNotContain("client_version", GateKeeper.CHECK_VERSION_URL);
        Assert.EndsWith("r=hero/Google", GateKeeper.AMAZON_GOOGLE_ACCOUNT_LOGIN_URL);
    }

    [Fact]
    public void Tracking_pixels_describe_the_client_and_the_player()
    {
        PlayerContext.BeginSession();
        GateKeeper.ReadAppParam("is50mClient=0&appVersion=1.2.3&obbVersion=4&Channel=dev&isHD=0&PixelUUID=me");
        Assert.Equal(
            $"http://{GateKeeper.SITE_DOMAIN}/pixel.jpg?client=velkgame&os=1&type=LoginStart&is50mClient=0&hd=0" +
            $"&version={PlatformTools.Version}&appVersion=1.2.3&obbVersion=4&channel=dev&uuid=me&user_id=0&newbie=0" +
            "&sn=0&f=dotnet",
            TrackUtil.GetPixelUrl("LoginStart"));
    }

    /// <summary>
    /// Parts are separated by underscores and the leading v is removed. A name with fewer than
    /// three parts gives an empty string.
    /// </summary>
    [Theory]
    [InlineData("a_b_v1.4", "1.4")]
    [InlineData("a_b", "")]
    public void Version_is_the_third_part_of_the_build_name(string build, string version) =>
        Assert.Equal(version, TrackUtil.ParseCsVersion(build));

    [Fact]
    public void Support_email_contains_details_about_the_player()
    {
        PlayerContext.BeginSession();
        PlayerContext.UserBase.Nickname = "Åsa & Björn";
        string[] parts = KernelEvent.GetSupportMailUrl().Split("&body=");
        Assert.Equal(2, parts.Length);
        Assert.Contains("Player Name=Åsa & Björn\r\n", HttpUtility.UrlDecode(parts[1]));
        // Spaces must be written as %20, since mail programs may show a plus as it is. UrlDecode
        // turns both into spaces, so the check above wouldn't notice.
        Assert.DoesNotContain('+', parts[1]);
    }

    /// <summary>
    /// GetReports throws both exceptions from the same statement, so their stack traces match
    /// although the messages differ, and only the first is sent.
    /// </summary>
    [Fact]
    public void Exceptions_with_the_same_stack_trace_are_only_reported_once() =>
        Assert.Contains("first", Assert.Single(GetReports("\"first\"", "second")));

    [Fact]
    public void Exceptions_are_reported_even_if_the_login_site_has_turned_off_the_log()
    {
        Logger.Enable = false;
        try
        {
            Assert.Single(GetReports("not logged"));
        }
        finally
        {
            // Enable is static, so it's restored even if the assertion fails; otherwise later
            // tests would run without a log.
            Logger.Enable = true;
        }
    }

    /// <summary>Throws an exception for each message, and returns what's sent to the crash log.</summary>
    private static List<string> GetReports(params string[] messages)
    {
        var reports = new List<string>();
        // The handler must be in place before anything is thrown, or the reports would go
        // elsewhere.
        Web.UseHandler(new CrashLog(reports));
        Logger.Init([]);
        Report.Init("http://log/?r=CrashLog/", "1.0.0");
        foreach (string message in messages)
            Engine.Guard.Call(() => throw new InvalidOperationException(message), "A test");
        // Restores console output for the tests that follow, after the empty list above has
        // silenced it.
        Logger.Init([new LogConfig { Type = "Console" }]);
        return reports;
    }

    /// <summary>
    /// Answers every request with an empty 200 response, after storing its decoded body in the list
    /// that GetReports returns.
    /// </summary>
    private sealed class CrashLog(List<string> reports) : HttpMessageHandler
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancel)
        {
            string content = await request.Content!.ReadAsStringAsync(cancel);
            reports.Add(HttpUtility.UrlDecode(content));
            return new HttpResponseMessage();
        }
    }
}
