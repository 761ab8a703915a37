using Client;
using Common;

namespace VelkGame;

/// <summary>A request that hasn't been answered yet. It's kept even if the connection is lost.</summary>
/// <param name="onEnd">Receives the reply if it has the type <paramref name="wantedReply"/>, or else null and the reason.</param>
internal sealed class PendingRequest(
    ClientMessage message, byte mode, int time, Type? wantedReply, Action<Record?, RESULT>? onEnd)
{
    private readonly IRecordField[] _requests = [.. Envelopes.GetRequests(message)];
    private readonly byte[] _data = ProtocolSerializer.Write(message);
    private readonly Type? _wantedReply = wantedReply;

    /// <summary>The data that this request keeps up to date: a chat room or vigor. Null for all other requests.</summary>
    private readonly object? _topic = message switch
    {
        { getChatChannelLogs: { } logs } => logs.channelId,
        { getVigorPoint: not null } => nameof(GetVigorPoint),
        _ => null,
    };

    private Record? _reply;
    private Action<Record?, RESULT>? _onCompleted = onEnd;

    private bool IsFightResult => Message
        is { getPveBattleReward: not null }
        or { getPveBattleRewardforNew: not null }
        or { getDailyBattleReward: not null }
        or { getAllianceTitanBattle: not null };

    /// <summary>
    /// Whether the price rises each time. If the player repeats such a request before the reply arrives, it isn't a second
    /// purchase, even if something else has been bought in between.
    /// </summary>
    private bool HasRisingPrice => Message
        is { setHeroSkillUp: not null }
        or { setHeroLevelUp: not null }
        or { setHeroDraugUp: not null }
        or { easyBuy: not null };

    public ClientMessage Message { get; } = message;
    public byte Mode { get; } = mode;

    /// <summary>
    /// Unix time of the request in seconds. If the request is sent again, the server recognizes it by this time.
    /// </summary>
    public int Time { get; } = time;

    /// <summary>The connection on which the request was last sent.</summary>
    public Connection? SentOn { get; set; }

    /// <summary>Whether this is a login. Logins are never sent again, because each connection starts with a new one.</summary>
    public bool IsLogin => Mode == 1;

    /// <summary>
    /// Connections on which the request was skipped: the server answered a newer request first, or this request ended the
    /// connection.
    /// </summary>
    public HashSet<Connection?> SkippedOn { get; } = [];

    /// <summary>Whether the request was skipped on its latest connection. The server may still answer it later.</summary>
    public bool IsSkipped => SkippedOn.Contains(SentOn);

    /// <summary>Whether the player is waiting for the reply. Chat messages and vigor are updated in the background.</summary>
    public bool IsForPlayer { get; } = Envelopes.GetRequests(message).Any(
        request => request.Get(message) is not (GetChatChannelLogs or SendChatMessage or GetVigorPoint));

    /// <summary>
    /// Whether the player can't do anything else until the reply arrives, because clouds or a mask block all input. In that case,
    /// only this reply ends the wait, and not replies to other requests.
    /// </summary>
    public bool BlocksPlayer { get; private set; } = message
        is { getBattleSeed: not null }
        or { getPvp: not null }
        or { luckyDraw: not null }
        or { setHeroDraugRinse: not null }
        or { setHeroQualityUp: not null }
        or { setHeroAutoQualityUp: not null }
        or { setHeroStarUp: not null }
        or { setWarriorLevelUp: not null }
        or { setWarriorStarUp: not null }
        or { setBuildingAcademy: not null }
        || (message.getPveDungeon != null && GameSceneMgr.AreCloudsClosed);

    /// <summary>
    /// Whether the server has responded since the player started to wait for this reply. If so, the player no longer counts as
    /// waiting.
    /// </summary>
    public bool HasServerResponded { get; set; }

    public bool ExpectsSameReplyAs(PendingRequest other) =>
        _wantedReply != null && other._wantedReply == _wantedReply && (!HasRisingPrice || IsSameAs(other));

    /// <summary>Whether this is the same as an older request. Fight results always count as different.</summary>
    public bool IsSameAs(PendingRequest older) => !IsFightResult && _data.AsSpan().SequenceEqual(older._data);

    /// <summary>
    /// Updates this request because the player has repeated it. The callback may have changed, and the wait for a reply starts
    /// again.
    /// </summary>
    public void UpdateFrom(PendingRequest repetition)
    {
        _onCompleted = repetition._onCompleted;
        BlocksPlayer = repetition.BlocksPlayer;
        HasServerResponded = false;
    }

    /// <summary>
    /// Whether this request makes an older one unnecessary, because both ask for the same data. If the server may already be
    /// answering the older request, that one is kept.
    /// </summary>
    public bool Replaces(PendingRequest older)
    {
        bool isSameTopic = _topic != null && _topic.Equals(older._topic);
        return isSameTopic && (older.SentOn == null || older.IsSkipped);
    }

    /// <summary>
    /// Whether an older request has already asked for messages from the same chat room, and the server may be answering it.
    /// Requests for vigor are always sent, because the client only sends them after vigor has changed.
    /// </summary>
    public bool IsAlreadyRequestedBy(PendingRequest older)
    {
        bool isSameRoom = Message.getChatChannelLogs != null && _topic!.Equals(older._topic);
        return isSameRoom && older is { SentOn: not null, IsSkipped: false };
    }

    /// <summary>Returns whether a reply belongs to this request.</summary>
    /// <param name="number">The field number of the request that this type of reply belongs to.</param>
    public bool IsAnsweredBy(Record reply, int number)
    {
        bool hasRequest = _requests.Any(request => request.Number == number);
        if (!hasRequest) return false;
        if (reply is not Server.GetChatChannelLogsReply chat) return true;

        // The server also sends messages from other chat rooms. If there are no messages, the reply may not say which room it's
        // for.
        bool isWithoutRoom = chat is { channelId: 0, messageList.Count: 0 };
        return isWithoutRoom || chat.channelId.Equals(_topic);
    }

    /// <summary>Keeps the reply if it has the expected type. Returns whether the request is complete.</summary>
    public bool AddReply(Record reply)
    {
        if (reply.GetType() == _wantedReply) _reply = reply;
        return _wantedReply == null || _reply != null;
    }

    public void Complete(RESULT resultWithoutReply) => _onCompleted?.Invoke(_reply, resultWithoutReply);
}
