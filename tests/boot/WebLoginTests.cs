using System.Text.Json.Nodes;

namespace VelkGame.Tests;

/// <summary>How the client processes the login site's reply.</summary>
[Collection("Game")]
public sealed class WebLoginTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    private readonly ScriptedUpdater _updater = new();
    private readonly JsonObject _reply = new()
    {
        ["error"] = "", ["sessionKey"] = "key", ["uin"] = 7, ["userId"] = "42", ["serverId"] = 3, ["serverIP"] = "10.0.0.1",
        ["serverPort"] = "99", ["deviceID"] = "device", ["uuid"] = "login", ["ISAUON"] = 0, ["ISLOGON"] = "1", ["ISDELJSON"] = 0,
        ["newbie"] = 0, ["paramSet"] = """{"updateInfo":""}""",
    };

    private (bool IsOK, bool NeedUpdate, string? Notice, int Size)? _result;

    public WebLoginTests()
    {
        PlayerContext.BeginSession();
        KernelEvent.Instance.onWebLogin += (ok, update, notice, size) => _result = (ok, update, notice, size);
    }

    public void Dispose()
    {
        GateKeeper.ApkSize = GateKeeper.OptionalSize = 0;
        GateKeeper.ApkDownloadUrl = GateKeeper.ApkVersion = "";
        GateKeeper.NeedBinaryUpdate = false;
        _updater.Dispose();
        _app.Dispose();
    }

    [Fact]
    public void Complete_reply_opens_the_session()
    {
        _reply["game_server_arr"] = """[{"ip":"10.0.0.2","port":5},{"Ip":"10.0.0.3","Port":"6"}]""";
        _reply["third_bind"] = """{"100":"maker"}""";
        _reply["game_center_id"] = "";
        PlayerContext.Instance.bindGoogleOrAppleID = "known";
        ProcessReply();
        Assert.Equal((true, false, null, 0), _result);
        ServerSettingComponent session = PlayerContext.ServerSetting;
        Assert.Equal(
            ("key", "7", "3", "10.0.0.1", 99), (session.SessionId, session.Uin, session.ServerId, session.Address, session.Port));
        Assert.Equal(["10.0.0.2:5", "10.0.0.3:6"], session.ProxyList!.Select(proxy => $"{proxy.Ip}:{proxy.Port}"));
        PlayerContext player = PlayerContext.Instance;
        Assert.Equal((42, "maker", "known"), (PlayerContext.UserBase.UserID, player.TovarinAccount, player.bindGoogleOrAppleID));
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
    public void Login_fails_if_the_reply_contains_an_error_or_an_invalid_value(string member, string? value)
    {
        if (value == null) _reply.Remove(member);
        else _reply[member] = JsonNode.Parse(value);
        ProcessReply();
        Assert.Equal((false, false, null, 0), _result);
        Assert.Null(PlayerContext.ServerSetting.SessionId);
    }

    [Theory]
    [InlineData("")]
    [InlineData("<html>")]
    [InlineData("[]")]
    [InlineData("null")]
    [InlineData("""{"error":"","error":""}""")]
    public void Login_fails_if_the_reply_is_not_a_JSON_object(string answer)
    {
        KernelEvent.Instance.notifyLoginResult(answer);
        Assert.False(_result!.Value.IsOK);
    }

    [Theory]
    [InlineData("""{"needUpdate":"0"}""", false, 0, false, 0)]
    [InlineData("""{"needUpdate":"0"}""", true, 0, true, 0)]
    [InlineData("""{"needUpdate":"0"}""", false, 2, true, 0)]
    [InlineData("""{"needUpdate":"1","latest_version":"2","file_size":"500","active_file_nums":"3"}""", false, 0, true, 500)]
    [InlineData("""{"needUpdate":"1","latest_version":"2","file_size":"much","active_file_nums":"3"}""", false, 0, true, 0)]
    [InlineData("""{"needUpdate":"1","file_size":"500"}""", false, 0, true, 0)]
    public void Reply_determines_whether_game_data_must_be_updated_first(string info, bool missingFiles, int forget, bool needed, int size)
    {
        _updater.HasMissingFiles = missingFiles;
        _reply["ISDELJSON"] = forget;
        _reply["paramSet"] = new JsonObject { ["updateInfo"] = JsonNode.Parse(info) }.ToJsonString();
        ProcessReply();
        Assert.Equal((true, needed, null, size), _result);
        Assert.Equal(forget, _updater.DeletedFileKind);
    }

    [Fact]
    public void Size_of_the_optional_files_does_not_decrease_unless_the_reply_is_invalid()
    {
        (string, int)[] answers = [("500", 500), ("300", 500), ("800", 800), ("", 0), ("100", 800), ("0", 800), ("odd", 0)];
        foreach ((string said, int counts) in answers)
        {
            _reply["optional_file_size"] = said;
            ProcessReply();
            Assert.Equal(counts, GateKeeper.OptionalSize);
        }
    }

    [Fact]
    public void Country_is_saved_and_determines_the_login_site()
    {
        var center = new TestDataCenter(new() { ["us"] = ["a", "b", "c"], ["de"] = ["d"] });
        Assert.Equal("a", center.GetLoginURL());
        Assert.Equal(["b", "c", "a"], Enumerable.Range(0, 3).Select(_ => center.GetNextLoginURL()));
        center.CacheCountryCode("de");
        center.InitNewCountry();
        Assert.Equal("d", center.GetLoginURL());
        center.CacheCountryCode("jp");
        center.InitNewCountry();
        Assert.Equal(("jp", "a"), (center.GetCountryCode(), center.GetLoginURL()));
    }

    private void ProcessReply() => KernelEvent.Instance.notifyLoginResult(_reply.ToJsonString());

    private sealed class TestDataCenter(Dictionary<string, List<string>> sites) : DataCenter(sites);
}
