/*
 * Feeds replies of the login site directly to KernelEvent, without any web request, and checks the
 * session and the update state that the client derives from them. Each test changes fields of a
 * complete reply, and ProcessReply sends it as text. The handler added in the constructor stores
 * the outcome in _result before the call returns, so tests can read it at once. The last test
 * covers DataCenter instead, which picks the login site by country.
 */
using System.Text.Json.Nodes;

namespace VelkGame.Tests;

/// <summary>How the client processes the login site's reply.</summary>
[Collection("Game")]
public sealed class WebLoginTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    private readonly ScriptedUpdater _updater = new();
    /// <summary>
    /// A reply that is accepted as it stands. Numbers appear both as JSON numbers and as text, and
    /// the client has to take either form. paramSet is a text that itself contains JSON.
    /// </summary>
    private readonly JsonObject _reply = new()
    {
        ["error"] = "", ["sessionKey"] = "key", ["uin"] = 7, ["userId"] = "42", ["serverId"] = 3, ["serverIP"] = "10.0.0.1",
        ["serverPort"] = "99", ["deviceID"] = "device", ["uuid"] = "login", ["ISAUON"] = 0, ["ISLOGON"] = "1", ["ISDELJSON"] = 0,
        ["newbie"] = 0, ["paramSet"] = """{"updateInfo":""}""",
    };

    /// <summary>
    /// Null until the client has reported the outcome of a login.
    /// </summary>
    private (bool IsOK, bool NeedUpdate, string? Notice, int Size)? _result;

    public WebLoginTests()
    {
        PlayerContext.BeginSession();
        KernelEvent.Instance.onWebLogin += (ok, update, notice, size) => _result = (ok, update, notice, size);
    }

    public void Dispose()
    {
        // These values are static and would otherwise carry over into later tests.
        GateKeeper.ApkSize = GateKeeper.OptionalSize = 0;
        GateKeeper.ApkDownloadUrl = GateKeeper.ApkVersion = "";
        GateKeeper.NeedBinaryUpdate = false;
        _updater.Dispose();
        _app.Dispose();
    }

    [Fact]
    public void Complete_login_reply_opens_a_session()
    {
        // The two entries differ in the case of their names and in the type of the port, and both
        // have to be understood.
        _reply["game_server_arr"] = """[{"ip":"10.0.0.2","port":5},{"Ip":"10.0.0.3","Port":"6"}]""";
        _reply["third_bind"] = """{"100":"maker"}""";
        _reply["game_center_id"] = "";
        PlayerContext.Instance.bindGoogleOrAppleID = "known";
        ProcessReply();
        Assert.Equal((true, false, null, 0), _result);

        ServerSettingComponent session = PlayerContext.ServerSetting;
        Assert.Equal("key", session.SessionId);
        Assert.Equal("7", session.Uin);
        Assert.Equal("3", session.ServerId);
        Assert.Equal("10.0.0.1:99", $"{session.Address}:{session.Port}");
        Assert.Equal(["10.0.0.2:5", "10.0.0.3:6"], session.ProxyList!.Select(proxy => $"{proxy.Ip}:{proxy.Port}"));

        PlayerContext player = PlayerContext.Instance;
        Assert.Equal(42, PlayerContext.UserBase.UserID);
        Assert.Equal("maker", player.TovarinAccount);
        // The reply contains an empty game_center_id, which must not erase the ID that was already
        // known.
        Assert.Equal("known", player.bindGoogleOrAppleID);
    }

    [Theory]
    [InlineData("error", "0")]
    [InlineData("error", "\"wrong\"")]
    [InlineData("error", null)]
    [InlineData("ISSERVERDOWN", "1")]
    [InlineData("sessionKey", null)]
    [InlineData("userId", "\"many\"")]
    [InlineData("newbie", "\"\"")]
    [InlineData("serverIP", "\"game.example\"")]
    [InlineData("serverPort", "70000")]
    [InlineData("paramSet", "\"[]\"")]
    [InlineData("game_server_arr", "\"[{\"")]
    [InlineData("game_server_arr", "[{\"ip\":1,\"Ip\":2}]")]
    public void Login_fails_if_the_reply_contains_an_error_or_an_invalid_value(string name, string? json)
    {
        // Null stands for a missing field. Anything else is JSON source, so a text value needs its
        // own quotation marks.
        if (json == null)
            _reply.Remove(name);
        else
            _reply[name] = JsonNode.Parse(json);
        ProcessReply();
        Assert.Equal((false, false, null, 0), _result);
        // A rejected reply must not leave a session behind, even if most of its fields were valid.
        Assert.Null(PlayerContext.ServerSetting.SessionId);
    }

    [Theory]
    [InlineData("")]
    [InlineData("<html>")]
    [InlineData("[]")]
    [InlineData("null")]
    [InlineData("""{"error":"","error":""}""")]
    public void Login_fails_if_the_reply_is_not_a_JSON_object(string reply)
    {
        // These replies can't be built from _reply, because they aren't objects or, in the last
        // case, contain the same name twice.
        KernelEvent.Instance.notifyLoginResult(reply);
        Assert.False(_result!.Value.IsOK);
    }

    [Fact]
    public void Login_succeeds_if_the_list_of_proxies_is_an_empty_text()
    {
        // An empty text counts as no proxies, whereas the malformed list "[{" makes the login
        // fail.
        _reply["game_server_arr"] = "";
        ProcessReply();
        Assert.Equal((true, false, null, 0), _result);
    }

    [Theory]
    [InlineData("""{"needUpdate":"0"}""", false, 0, false, 0)]
    [InlineData("""{"needUpdate":"0"}""", true, 0, true, 0)]
    [InlineData("""{"needUpdate":"0"}""", false, 2, true, 0)]
    [InlineData("""{"needUpdate":"1","latest_version":"2","file_size":"500","active_file_nums":"3"}""", false, 0, true, 500)]
    [InlineData("""{"needUpdate":"1","latest_version":"2","file_size":"much","active_file_nums":"3"}""", false, 0, true, 0)]
    [InlineData("""{"needUpdate":"1","file_size":"500"}""", false, 0, true, 0)]
    public void Login_reply_determines_whether_game_data_must_be_updated(
        string updateInfo, bool hasMissingFiles, int filesToDelete, bool needUpdate, int size)
    {
        // Missing files, files to delete or the site's own flag each suffice for an update. The
        // size is reported only with the flag, a version and a valid number: "500" gives 500, but
        // "much" or a missing version gives 0.
        _updater.HasMissingFiles = hasMissingFiles;
        _reply["ISDELJSON"] = filesToDelete;
        _reply["paramSet"] = new JsonObject { ["updateInfo"] = JsonNode.Parse(updateInfo) }.ToJsonString();
        ProcessReply();
        Assert.Equal((true, needUpdate, null, size), _result);
        Assert.Equal(filesToDelete, _updater.DeletedFileKind);
    }

    [Fact]
    public void Size_of_the_optional_files_is_the_largest_one_that_was_reported()
    {
        (string Reply, int ExpectedSize)[] replies =
            [("500", 500), ("300", 500), ("800", 800), ("", 0), ("100", 800), ("0", 800), ("odd", 0)];
        // The empty and the odd reply give 0 without forgetting the maximum: after 800 and "", a
        // reply of 100 gives 800 again.
        foreach ((string reply, int expectedSize) in replies)
        {
            _reply["optional_file_size"] = reply;
            ProcessReply();
            Assert.Equal(expectedSize, GateKeeper.OptionalSize);
        }
    }

    [Fact]
    public void Saved_country_determines_the_login_site()
    {
        var center = new TestDataCenter(new() { ["us"] = ["a", "b", "c"], ["de"] = ["d"] });
        Assert.Equal("a", center.GetLoginURL());
        // The first site is already in use, so the rotation continues with b and c before it wraps
        // around to a.
        Assert.Equal(["b", "c", "a"], Enumerable.Range(0, 3).Select(_ => center.GetNextLoginURL()));

        center.CacheCountryCode("de");
        // The saved code takes effect here, as it would at the next start.
        center.InitNewCountry();
        Assert.Equal("d", center.GetLoginURL());

        // Countries without a site of their own use the default one.
        center.CacheCountryCode("jp");
        center.InitNewCountry();
        Assert.Equal("jp", center.GetCountryCode());
        Assert.Equal("a", center.GetLoginURL());
    }

    /// <summary>
    /// Serializes the reply anew on each call, so changes made since the previous call are
    /// included.
    /// </summary>
    private void ProcessReply() => KernelEvent.Instance.notifyLoginResult(_reply.ToJsonString());

    private sealed class TestDataCenter(Dictionary<string, List<string>> sites) : DataCenter(sites);
}
