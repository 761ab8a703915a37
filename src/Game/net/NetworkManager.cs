using Client;
using Common;

namespace VelkGame;

/// <summary>
/// The client's connection to the game server. It sends requests, processes replies, and reconnects whenever the connection is
/// lost. Requests are kept until they've been answered.
/// </summary>
public sealed partial class NetworkManager : BehaviourSingleton<NetworkManager>
{
    private readonly PendingRequests _pending = new();
    private readonly Dictionary<int, int> _lastRequestTimes = [];

    /// <summary>The key that encrypts the messages: the first 16 characters of the session key.</summary>
    public string CryptKey
    {
        get;
        set => field = value[..Math.Min(value.Length, 16)];
    } = "";

    /// <summary>Whether the client is still connecting for the first time, and hasn't sent a login request yet.</summary>
    public bool firstConnect { get; private set; } = true;

    /// <summary>
    /// Whether the player can't do anything else until a reply arrives. Screens with an input mask show it in the meantime.
    /// </summary>
    public bool IsPlayerBlocked => _pending.All.Any(request => request.BlocksPlayer);

    /// <summary>Whether nothing has arrived since the last request.</summary>
    public bool IsAwaitingReply => _connection?.WaitingSince != null;

    public void SendLoginMessage(string userid, string server, string sessionKey, string version) =>
        _connection?.Send(PackageLogin.EncodePackage(userid, server, sessionKey, version));

    /// <summary>Sends a request without a callback. Its reply only goes to subscribers.</summary>
    /// <param name="mode">1 for the login, otherwise 0.</param>
    public void SendProtobufMessage(ClientMessage msg, byte mode = 0) => Send(msg, mode, wantedReply: null, onEnd: null);

    /// <summary>
    /// Sends a request. When the reply arrives, its items and currencies are applied first, then <paramref name="onReply"/> is
    /// called. An identical request isn't sent again while the first one is pending.
    /// </summary>
    /// <param name="onFailure">
    /// Receives the server's error, or RESULT_NONE if the request was lost. If null, the player sees the error.
    /// </param>
    public void Send<TReply>(ClientMessage message, Action<TReply> onReply, Action<RESULT>? onFailure = null)
        where TReply : Record, IReply
    {
        Send(message, mode: 0, typeof(TReply), OnEnd);

        void OnEnd(Record? record, RESULT resultWithoutReply)
        {
            var reply = record as TReply;
            if (reply?.result != RESULT.RESULT_SUCCESS)
            {
                Action<RESULT> reportFailure = onFailure ?? ServerMessages.ShowError;
                reportFailure(reply?.result ?? resultWithoutReply);
                return;
            }

            if (!PlayerContext.IsAppliedBySubscriber(reply)) PlayerContext.Instance.ApplyHoldings(reply);
            onReply(reply);
        }
    }

    /// <summary>Returns whether an identical request is waiting for its reply.</summary>
    public bool IsPending(ClientMessage message)
    {
        var request = new PendingRequest(message, mode: 0, time: 0, wantedReply: null, onEnd: null);
        return _pending.All.Any(request.IsSameAs);
    }

    /// <summary>
    /// Returns whether a request that meets a condition is waiting for its reply. Requests that the server has skipped don't
    /// count, because their replies may never arrive.
    /// </summary>
    public bool IsPending(Predicate<ClientMessage> condition) =>
        _pending.All.Any(request => !request.IsSkipped && condition(request.Message));

    /// <summary>
    /// Returns whether the server has answered all requests that meet a condition, and tells the player if not. Call this before
    /// the player pays for something if a pending request may change its price.
    /// </summary>
    public bool CheckIsAnswered(Predicate<ClientMessage> condition)
    {
        PendingRequest[] unanswered = [.. _pending.All.Where(request => condition(request.Message))];
        if (unanswered.Length == 0) return true;

        // If the server has skipped a request, the player would wait forever. Send it again.
        foreach (PendingRequest request in unanswered)
        {
            if (request.IsSkipped && Connected) SendAgain(request);
        }
        ServerMessages.ShowError(RESULT.RESULT_NONE);
        return false;
    }

    /// <summary>
    /// Sends all unanswered requests again after a reconnection, oldest first. Call this after sending the login.
    /// </summary>
    public void resendCurMessage()
    {
        // Give up on requests that have already failed on two connections.
        _pending.CancelSkipped();
        foreach (PendingRequest request in _pending.All)
        {
            // The login has already been sent on this connection.
            if (request.SentOn != _connection) SendNow(request);
        }
    }

    private void Send(ClientMessage message, byte mode, Type? wantedReply, Action<Record?, RESULT>? onEnd)
    {
        var request = new PendingRequest(message, mode, GetUniqueRequestTime(message), wantedReply, onEnd);
        PendingRequest? repeated = _pending.FindAndUpdateRepeatedRequest(request);
        if (repeated != null)
        {
            // Don't send the same request twice, unless the server has skipped the first one.
            if (repeated.IsSkipped && Connected) SendAgain(repeated);
            return;
        }

        _pending.Add(request);
        if (request.IsLogin) firstConnect = false;
        // Let the screens show their input masks right away.
        if (request.BlocksPlayer) UIManager.ScheduleRefresh();

        if (_sessionEnded)
            // The client won't reconnect, so all requests have failed.
            _pending.CancelAll();
        else if (Connected)
            SendNow(request);
        else
            Debug.Log("Connect Server befor Send Message!");
    }

    /// <summary>
    /// Resends a request that the server has skipped, because either the request or its reply may have been lost. The server
    /// recognizes the request by its time, so it won't process it twice.
    /// </summary>
    private void SendAgain(PendingRequest request)
    {
        request.SkippedOn.Remove(request.SentOn);
        // The server answers in order, so adding the request again moves it to the end of the list.
        _pending.Add(request);
        SendNow(request);
    }

    private void SendNow(PendingRequest request)
    {
        const int desktopPlatform = 2;
        request.Message.protoHead = new ProtoHead
        {
            resend = request.SentOn != null ? 1 : 0,
            userId = PlayerContext.UserBase.UserID,
            version = GateKeeper.AppVersion,
            resVer = GateKeeper.GAME_VERSION,
            hd = GateKeeper.GAME_HD,
            plat = desktopPlatform,
            time = request.Time,
        };
        request.SentOn = _connection;

        byte[] data = ProtocolSerializer.Write(request.Message);
        _connection!.Send(PackageProtobuf.EncodePackage(data, Setting.Uin ?? "", request.Mode, CryptKey));
    }

    /// <summary>
    /// Returns a time for a request, by which the server recognizes it if it's sent again. Requests of the same type never get
    /// the same time, even if they're sent in the same second.
    /// </summary>
    private int GetUniqueRequestTime(ClientMessage message)
    {
        int type = Envelopes.GetRequests(message).FirstOrDefault()?.Number ?? 0;
        int earliestTime = _lastRequestTimes.GetValueOrDefault(type) + 1;
        int time = Math.Max((int)EngineUtil.GetSystemTime(), earliestTime);
        _lastRequestTimes[type] = time;
        return time;
    }

    /// <summary>Processes everything that has arrived, in order.</summary>
    private void Receive()
    {
        for (int reads = 0; reads < MaxReadsPerFrame && _connection is { } connection; reads++)
        {
            int count = connection.Receive();
            if (count < 0) return;

            if (count == 0)
                CloseConnection(NET_ERROR_ZERO_BYTE);
            else
                HandleFrames(connection);
        }
    }

    /// <summary>Processes complete frames until there are no more, or until one of them ends the connection.</summary>
    private void HandleFrames(Connection connection)
    {
        while (_connection == connection && connection.TryReadFrame(out Frame frame)) HandleFrame(frame);
    }

    private void HandleFrame(Frame frame)
    {
        switch (frame.Command)
        {
            case PackageProtobuf.ReplyCmd:
                byte[]? reply = PackageProtobuf.DecodePackage(frame, CryptKey, out int errCode);
                if (errCode == 0)
                    ProcessReply(reply);
                else
                    CloseAfterError(errCode);
                break;
            case PackageProtobuf.ZipReplyCmd:
                ProcessReply(PackageProtobuf.DecodeZipPackage(frame, CryptKey));
                break;
            case PackageKickOut.cmd when PackageKickOut.DecodePackage(frame) == PackageKickOut.FinalReason:
                CloseConnection(NET_ERROR_ON_KICKOUT);
                break;
            case PackageKickOut.cmd:
                // After any other reason, the client may reconnect. With this error code, it does so without showing a message.
                Debug.LogWarning("user kickout by self,try reconnect");
                CloseConnection(NET_ERROR_PROXY_TIMEOUT);
                break;
            case ProxyErrorCommand:
                CloseConnection(NET_ERROR_PROXY_ERROR);
                break;
        }
    }

    /// <summary>
    /// Closes the connection because of an error. The next request in line may have caused the error, so that request is canceled
    /// if this happens twice.
    /// </summary>
    private void CloseAfterError(int errCode)
    {
        _pending.MarkNextAsSkipped();
        CloseConnection(errCode);
    }

    private void ProcessReply(byte[]? data)
    {
        // Ignore damaged replies. They have already been logged.
        if (data == null) return;

        var message = ProtocolSerializer.Read<Server.ServerMessage>(data);
        _attemptsWithoutReply = 0;
        // The login reply doesn't count, because the server may still end the connection after that.
        if (message.loginReply == null) _loginRefusals = 0;
        _pending.OnServerResponded(message);
        if (!_pending.IsPlayerWaiting)
        {
            _lastResponseTime = Now;
            // The reply may open a screen, so close the one that covers the game first.
            RaiseResumeEvent();
        }

        bool isProcessed = MessagePublisher.Instance.Distribute(message);
        if (isProcessed) _pending.CompleteAnswered(message);
    }
}
