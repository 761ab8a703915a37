using System.Collections.Specialized;
using System.Net;
using System.Text.Json;
using System.Web;

namespace VelkGame.LocalServer;

/// <summary>
/// Answers the game's web requests in place of the network, so that nothing leaves this computer. It handles logins to the local
/// server, and discards usage statistics and crash reports.
/// </summary>
public sealed class LoginSite : HttpMessageHandler
{
    private readonly Func<GameServer> _startServer;
    private readonly Action<string> _notifyPlayer;
    private readonly Lock _lock = new();
    private Task<GameServer> _server;

    /// <param name="start">
    /// Starts the game server. It's called immediately on a background thread, because the first login needs the server soon.
    /// </param>
    /// <param name="notifyPlayer">Shows a message to the player. It can be called on any thread.</param>
    public LoginSite(Func<GameServer> start, Action<string> notifyPlayer)
    {
        _startServer = start;
        _notifyPlayer = notifyPlayer;
        _server = Task.Run(start);
    }

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancel)
    {
        string body = request.Content == null ? "" : await request.Content.ReadAsStringAsync(cancel);
        NameValueCollection query = HttpUtility.ParseQueryString(request.RequestUri!.Query);

        bool isLogin = query["r"] == "hero/DeviceID";
        object reply = isLogin ? await LogIn(body, query["game_language"]) : new { error = "" };
        return new HttpResponseMessage(HttpStatusCode.OK) { Content = new StringContent(JsonSerializer.Serialize(reply)) };
    }

    protected override void Dispose(bool disposing)
    {
        // The server may still be starting, so dispose of it as soon as it has started.
        _server.ContinueWith(started => started.Result.Dispose(),
            TaskContinuationOptions.OnlyOnRanToCompletion | TaskContinuationOptions.ExecuteSynchronously);
        base.Dispose(disposing);
    }

    private async Task<object> LogIn(string body, string? language)
    {
        GameServer server;
        try
        {
            server = await GetServer();
        }
        catch (Exception e)
        {
            Debug.LogError($"The local server can't start: {e}");
            return new { error = GetErrorTextKey(e) };
        }

        server.SubscribeToNotices(_notifyPlayer);
        using JsonDocument device = JsonDocument.Parse(body);
        string deviceId = device.RootElement.GetProperty("deviceID").GetString()!;
        string uuid = device.RootElement.GetProperty("uuid").GetString()!;
        // The client requires all of these fields.
        return new
        {
            error = "",
            sessionKey = server.LogIn(language),
            uin = "1",
            userId = server.PlayerId,
            serverId = "1",
            serverIP = "127.0.0.1",
            serverPort = server.Port,
            deviceID = deviceId != "" ? deviceId : uuid,
            uuid,
            ISAUON = 0,
            ISLOGON = 1,
            ISDELJSON = 0,
            newbie = 0,
            paramSet = """{"updateInfo":"","user_country":""}""",
        };
    }

    /// <summary>Returns the text that tells the player why the server couldn't start.</summary>
    private static string GetErrorTextKey(Exception e) => e switch
    {
        InvalidDataException => "StartSaveIsNewer",
        SaveInaccessibleException => "StartSaveUnread",
        IOException and not (FileNotFoundException or DirectoryNotFoundException) => "StartPlayerInUse",
        UnauthorizedAccessException => "StartSaveClosed",
        _ => "StartFailed",
    };

    /// <summary>Returns the running server. If it couldn't start, this tries again.</summary>
    private Task<GameServer> GetServer()
    {
        lock (_lock)
        {
            if (_server.IsFaulted) _server = Task.Run(_startServer);
            return _server;
        }
    }
}
