using Client;
using Common;

namespace VelkGame;

/// <summary>
/// The client's connection to its game server: sends requests, hands out replies, and connects again whenever the connection is
/// lost. Every request is kept until its reply has come.
/// </summary>
public sealed partial class NetworkManager : BehaviourSingleton<NetworkManager>
{
    private readonly PendingRequests _pending = new();
    private readonly Dictionary<int, int> _lastRequestTimes = [];

    /// <summary>The first 16 characters of the session key, which encipher the messages.</summary>
    public string CryptKey
    {
        get;
        set => field = value[..Math.Min(value.Length, 16)];
    } = "";

    /// <summary>Whether no login request has been sent since the game started.</summary>
    public bool firstConnect { get; private set; } = true;

    /// <summary>Whether nothing has arrived since the last request.</summary>
    public bool IsAwaitingReply => _connection?.WaitingSince != null;

    public void SendLoginMessage(string userid, string server, string sessionKey, string version) =>
        _connection?.Send(PackageLogin.EncodePackage(userid, server, sessionKey, version));

    /// <summary>Sends a request whose reply goes to those who subscribed to it. Mode 1 is the login request.</summary>
    public void SendProtobufMessage(ClientMessage msg, byte mode = 0) => Send(msg, mode, null, null);

    /// <summary>
    /// Sends a request. When the reply arrives, its items and currencies are applied first, then <paramref name="onReply"/> is
    /// called. An identical request isn't sent again while the first one is pending.
    /// </summary>
    /// <param name="onFailure">
    /// Receives the server's error, or RESULT_NONE if the request was lost. If null, the player sees the error.
    /// </param>
    public void Send<TReply>(ClientMessage message, Action<TReply> onReply, Action<RESULT>? onFailure = null)
        where TReply : Record, IReply =>
        Send(message, 0, typeof(TReply), (answer, withoutReply) =>
        {
            var reply = answer as TReply;
            if (reply?.result == RESULT.RESULT_SUCCESS)
            {
                if (!PlayerContext.IsAppliedBySubscriber(reply)) PlayerContext.Instance.ApplyHoldings(reply);
                onReply(reply);
            }
            else (onFailure ?? ServerMessages.ShowError)(reply?.result ?? withoutReply);
        });

    /// <summary>
    /// After a reconnection, sends all requests that haven't been answered, oldest first. The login must have been sent before.
    /// </summary>
    public void resendCurMessage()
    {
        _pending.CancelSkipped();
        foreach (PendingRequest request in _pending.All)
            if (request.SentOn != _connection) Transmit(request);
    }

    private void Send(ClientMessage message, byte mode, Type? wantedReply, Action<Record?, RESULT>? onEnd)
    {
        var request = new PendingRequest(message, mode, GetRequestTime(message), wantedReply, onEnd);
        if (_pending.FindRepeated(request) is { } first)
        {
            if (!first.IsSkipped || !Connected) return;
            // Either the request or its reply may have been lost. The server recognizes the request by its time, and won't
            // process it twice.
            first.SkippedOn.Remove(first.SentOn);
            _pending.Add(first);
            Transmit(first);
            return;
        }
        _pending.Add(request);
        if (request.IsLogin) firstConnect = false;
        if (_sessionEnded) _pending.CancelAll();
        else if (Connected) Transmit(request);
        else Debug.Log("Connect Server befor Send Message!");
    }

    private void Transmit(PendingRequest request)
    {
        request.Message.protoHead = new ProtoHead
        {
            resend = request.SentOn != null ? 1 : 0,
            userId = PlayerContext.UserBase.UserID,
            version = GateKeeper.AppVersion,
            resVer = GateKeeper.GAME_VERSION,
            hd = GateKeeper.GAME_HD,
            plat = 2,
            time = request.Time,
        };
        request.SentOn = _connection;
        byte[] data = ProtocolSerializer.Write(request.Message);
        _connection!.Send(PackageProtobuf.EncodePackage(data, Setting.Uin ?? "", request.Mode, CryptKey));
    }

    /// <summary>
    /// Returns the time by which the server recognizes a request that's sent again. If there are several requests of the same
    /// type in one second, the later ones get later times.
    /// </summary>
    private int GetRequestTime(ClientMessage message)
    {
        int kind = Envelopes.GetRequests(message).FirstOrDefault()?.Number ?? 0;
        return _lastRequestTimes[kind] = Math.Max((int)EngineUtil.GetSystemTime(), _lastRequestTimes.GetValueOrDefault(kind) + 1);
    }

    /// <summary>Processes everything that has arrived, in order.</summary>
    private void Receive()
    {
        for (int reads = 0; reads < MaxReadsPerFrame && _connection is { } connection; reads++)
        {
            int count = connection.Receive();
            if (count < 0) return;
            if (count == 0) CloseConnection(NET_ERROR_ZERO_BYTE);
            else while (_connection == connection && connection.TryReadFrame(out Frame frame)) HandleFrame(frame);
        }
    }

    private void HandleFrame(Frame frame)
    {
        switch (frame.Command)
        {
            case PackageProtobuf.ReplyCmd:
                byte[]? reply = PackageProtobuf.DecodePackage(frame, CryptKey, out int errCode);
                if (errCode == 0) Distribute(reply);
                else CloseAfterError(errCode);
                break;
            case PackageProtobuf.ZipReplyCmd:
                Distribute(PackageProtobuf.DecodeZipPackage(frame, CryptKey));
                break;
            case PackageKickOut.cmd when PackageKickOut.DecodePackage(frame) == PackageKickOut.FinalReason:
                CloseConnection(NET_ERROR_ON_KICKOUT);
                break;
            case PackageKickOut.cmd:
                Debug.LogWarning("user kickout by self,try reconnect");
                CloseConnection(NET_ERROR_PROXY_TIMEOUT);
                break;
            case ProxyErrorCommand:
                CloseConnection(NET_ERROR_PROXY_ERROR);
                break;
        }
    }

    /// <summary>
    /// Closes the connection because of an error. The oldest request may have caused it, so it isn't sent again and again.
    /// </summary>
    private void CloseAfterError(int errCode)
    {
        _pending.MarkNextAsSkipped();
        CloseConnection(errCode);
    }

    private void Distribute(byte[]? data)
    {
        if (data == null) return;
        var message = ProtocolSerializer.Read<Server.ServerMessage>(data);
        _attempts = 0;
        if (message.loginReply == null) _loginRefusals = 0;
        _pending.OnServerResponded(message);
        if (!_pending.IsPlayerWaiting) _lastResponseTime = Now;
        if (MessagePublisher.Instance.Distribute(message)) _pending.HandleReplies(message);
    }
}
