using Client;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

/// <summary>A client without a window that's logged in to its own server. For tests in the collection "Game".</summary>
public sealed class OnlineGame : IDisposable
{
    public OnlineGame(string? saveFile = null)
    {
        saveFile ??= Path.Combine(App.App.Host.DataFolder, "player.json");
        Server = App.StartServer(saveFile);
        LogIn();
    }

    public HeadlessApp App { get; } = new();
    public GameServer Server { get; }
    public Server.User? User { get; private set; }

    private static NetworkManager Net => NetworkManager.Instance;

    /// <summary>Logs in to a new session, as the client does whenever it starts.</summary>
    public void LogIn()
    {
        User = null;
        string key = Server.LogIn();
        Net.CryptKey = key;
        Net.Init("127.0.0.1", Server.Port);
        Net.OnConnect += (_, _) =>
        {
            Net.SendLoginMessage("1", "1", key, "");
            Net.SendProtobufMessage(new ClientMessage { login = new(), deviceInfo = new() }, mode: 1);
            Net.resendCurMessage();
        };
        MessagePublisher.Instance.Subscribe<Server.LoginReply>(reply => User = reply.user);
        Net.Connect();
        WaitUntil(() => User != null);
    }

    /// <summary>Sends a request and waits for the reply, whatever its result.</summary>
    public TReply Send<TReply>(ClientMessage request) where TReply : Record, IReply
    {
        TReply? reply = null;
        MessagePublisher.Instance.Subscribe<TReply>(OnReply);
        Net.SendProtobufMessage(request);
        WaitUntil(() => reply != null);
        MessagePublisher.Instance.Unsubscribe<TReply>(OnReply);
        return reply!;

        void OnReply(TReply received) => reply = received;
    }

    /// <summary>Skips time on the server, and waits until the client has been updated.</summary>
    public void AdvanceTime(TimeSpan time)
    {
        Server.Clock.Advance(time);
        WaitForReplies();
    }

    /// <summary>
    /// Waits until the server has replied to all earlier requests. It replies in order, so waiting for one more reply is enough.
    /// </summary>
    public void WaitForReplies() => Send<Server.GetVigorPointReply>(new ClientMessage { getVigorPoint = new() });

    /// <summary>Runs frames until a condition is met.</summary>
    public void WaitUntil(Func<bool> condition) => App.WaitUntil(condition);

    public void Dispose()
    {
        Singleton.Destroy(false);
        Server.Dispose();
        App.Dispose();
    }
}
