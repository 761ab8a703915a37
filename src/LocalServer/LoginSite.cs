using System.Collections.Specialized;
using System.Net;
using System.Text.Json;
using System.Web;

namespace VelkGame.LocalServer;

/// <summary>
/// The login site for the local server. It takes the place of the network under the game's web requests, so none of them leaves
/// this machine: usage pixels and crash reports end here.
/// </summary>
public sealed class LoginSite : HttpMessageHandler
{
    private readonly Func<GameServer> _startServer;
    private readonly Action<string> _notifyPlayer;
    private readonly Lock _lock = new();
    private Task<GameServer> _server;

    /// <param name="start">Starts the game server, on a thread of its own and at once: the first login needs it soon.</param>
    /// <param name="notifyPlayer">Shows the player what the server must tell him, whatever thread it comes on.</param>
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
        object? answer = query["r"] == "hero/DeviceID" ? await LogIn(body, query["game_language"]) : new { error = "" };
        return new HttpResponseMessage(HttpStatusCode.OK) { Content = new StringContent(JsonSerializer.Serialize(answer)) };
    }

    protected override void Dispose(bool disposing)
    {
        // It may still be starting.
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
            string reason = e switch
            {
                InvalidDataException => "StartSaveIsNewer",
                SaveInaccessibleException => "StartSaveUnread",
                IOException and not (FileNotFoundException or DirectoryNotFoundException) => "StartPlayerInUse",
                UnauthorizedAccessException => "StartSaveClosed",
                _ => "StartFailed",
            };
            return new { error = reason };
        }
        server.SubscribeToNotices(_notifyPlayer);
        using JsonDocument device = JsonDocument.Parse(body);
        string known = device.RootElement.GetProperty("deviceID").GetString()!;
        string uuid = device.RootElement.GetProperty("uuid").GetString()!;
        return new
        {
            error = "", sessionKey = server.LogIn(language), uin = "1", userId = server.PlayerId, serverId = "1",
            serverIP = "127.0.0.1", serverPort = server.Port, deviceID = known != "" ? known : uuid, uuid,
            ISAUON = 0, ISLOGON = 1, ISDELJSON = 0, newbie = 0, paramSet = """{"updateInfo":"","user_country":""}""",
        };
    }

    /// <summary>The running server; one that couldn't start tries again.</summary>
    private Task<GameServer> GetServer()
    {
        lock (_lock)
        {
            if (_server.IsFaulted) _server = Task.Run(_startServer);
            return _server;
        }
    }
}
