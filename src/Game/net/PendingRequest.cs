using Client;

namespace VelkGame;

/// <summary>A request from the moment it is made until its reply comes, whatever happens to the connection meanwhile.</summary>
/// <param name="onEnd">Gets the reply of the wanted type; null if the request was lost for good.</param>
internal sealed class PendingRequest(ClientMessage message, byte mode, int time, Type? wantedReply, Action<Record?>? onEnd)
{
    private readonly IRecordField[] _carried = [.. Envelopes.Carried(message)];
    private Record? _reply;

    public ClientMessage Message { get; } = message;
    public byte Mode { get; } = mode;

    /// <summary>Unix seconds; the server knows a request that comes again by them.</summary>
    public int Time { get; } = time;

    /// <summary>The last connection that took it.</summary>
    public Connection? SentOn { get; set; }

    /// <summary>Each connection begins with a login of its own, so it isn't sent again on another.</summary>
    public bool IsLogin => Mode == 1;

    /// <summary>Whether the player waits for it: chat and stamina are asked for in the background.</summary>
    public bool InForeground { get; } = Envelopes.Carried(message).Any(
        carried => carried.Get(message) is not (GetChatChannelLogs or SendChatMessage or GetVigorPoint));

    public bool IsAnsweredBy(int number) => _carried.Any(field => field.Number == number);

    /// <summary>Takes one of the replies; false while the wanted one is missing.</summary>
    public bool Take(Record reply)
    {
        if (reply.GetType() == wantedReply) _reply = reply;
        return wantedReply == null || _reply != null;
    }

    public void End() => onEnd?.Invoke(_reply);
}
