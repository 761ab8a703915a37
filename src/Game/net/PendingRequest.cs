using Client;
using Common;

namespace VelkGame;

/// <summary>A request from the moment it is made until its reply comes, whatever happens to the connection meanwhile.</summary>
/// <param name="onEnd">Gets the reply of the wanted type; without one null, and what became of the request.</param>
internal sealed class PendingRequest(
    ClientMessage message, byte mode, int time, Type? wantedReply, Action<Record?, RESULT>? onEnd)
{
    private readonly IRecordField[] _carried = [.. Envelopes.GetRequests(message)];
    private readonly byte[] _content = ProtocolSerializer.Write(message);
    private readonly Type? _wantedReply = wantedReply;
    private readonly object? _topic = message switch
    {
        { getChatChannelLogs: { } logs } => logs.channelId,
        { getVigorPoint: not null } => nameof(GetVigorPoint),
        _ => null,
    };
    private Record? _reply;
    private Action<Record?, RESULT>? _onEnd = onEnd;

    private bool TellsOfFight => Message is { getPveBattleReward: not null } or { getPveBattleRewardforNew: not null }
        or { getDailyBattleReward: not null } or { getAllianceTitanBattle: not null };

    public ClientMessage Message { get; } = message;
    public byte Mode { get; } = mode;

    /// <summary>Unix seconds; the server knows a request that comes again by them.</summary>
    public int Time { get; } = time;

    /// <summary>The last connection that took it.</summary>
    public Connection? SentOn { get; set; }

    /// <summary>Each connection begins with a login of its own, so it isn't sent again on another.</summary>
    public bool IsLogin => Mode == 1;

    /// <summary>The connections on which a newer request was answered before it, or which its answer has ended.</summary>
    public HashSet<Connection?> SkippedOn { get; } = [];

    /// <summary>The server has skipped it, or takes its time.</summary>
    public bool PassedOver => SkippedOn.Contains(SentOn);

    /// <summary>Whether the player asked for it: chat and stamina are asked for in the background.</summary>
    public bool IsPlayers { get; } = Envelopes.GetRequests(message).Any(
        carried => carried.Get(message) is not (GetChatChannelLogs or SendChatMessage or GetVigorPoint));

    /// <summary>
    /// Whether the player can do nothing else until it is answered: closed clouds or a mask keep him from tapping, so another answer
    /// doesn't help him.
    /// </summary>
    public bool HoldsPlayer { get; private set; } = message is
        { getBattleSeed: not null } or { getPvp: not null } or { luckyDraw: not null } or { setHeroDraugRinse: not null }
        || (message.getPveDungeon != null && GameSceneMgr.AreCloudsClosed);

    /// <summary>The server has spoken since, so nobody waits any longer for a sign of it.</summary>
    public bool HadSign { get; set; }

    public bool WantsTheSameReply(PendingRequest other) => _wantedReply != null && other._wantedReply == _wantedReply;

    /// <summary>Whether an older one already asks the same. Fights that ended alike are told one by one.</summary>
    public bool Repeats(PendingRequest older) => !TellsOfFight && _content.AsSpan().SequenceEqual(older._content);

    /// <summary>
    /// The player asks for the same again: he may want something else with it by now, or be held. And the server may have spoken of
    /// something else since the first tap, and then fallen silent.
    /// </summary>
    public void Renew(PendingRequest again) => (_onEnd, HoldsPlayer, HadSign) = (again._onEnd, again.HoldsPlayer, false);

    /// <summary>
    /// Whether it makes an older one needless: both ask for news again and again, whether or not an answer comes. One that the
    /// server may be answering just now stays.
    /// </summary>
    public bool Replaces(PendingRequest older) =>
        _topic != null && _topic.Equals(older._topic) && (older.SentOn == null || older.PassedOver);

    /// <summary>Whether the lines of its room may be on their way. Vigor is only asked for when it has changed.</summary>
    public bool IsAskedBy(PendingRequest older) =>
        Message.getChatChannelLogs != null && _topic!.Equals(older._topic) && older is { SentOn: not null, PassedOver: false };

    /// <param name="number">
    /// The number of the request that the reply answers. Lines of other rooms come by themselves; where there are none, the room
    /// needn't be said.
    /// </param>
    public bool IsAnsweredBy(Record reply, int number) => _carried.Any(field => field.Number == number)
        && (reply is not Server.GetChatChannelLogsReply lines || lines.channelId.Equals(_topic)
            || lines is { channelId: 0, messageList.Count: 0 });

    /// <summary>Takes one of the replies; false while the wanted one is missing.</summary>
    public bool Take(Record reply)
    {
        if (reply.GetType() == _wantedReply) _reply = reply;
        return _wantedReply == null || _reply != null;
    }

    public void End(RESULT withoutReply) => _onEnd?.Invoke(_reply, withoutReply);
}
