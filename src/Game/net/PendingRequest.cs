using Client;

namespace VelkGame;

/// <summary>A request from the moment it is made until its reply comes, whatever happens to the connection meanwhile.</summary>
/// <param name="onEnd">Gets the reply of the wanted type; null if the request was lost for good.</param>
internal sealed class PendingRequest(ClientMessage message, byte mode, int time, double since, Type? wantedReply, Action<Record?>? onEnd)
{
    private Record? _reply;

    public ClientMessage Message { get; } = message;
    public byte Mode { get; } = mode;

    /// <summary>Unix seconds; the server knows a request that comes again by them.</summary>
    public int Time { get; } = time;

    /// <summary>When it was made, on the clock of the frames.</summary>
    public double Since { get; } = since;

    /// <summary>The last connection that took it.</summary>
    public Connection? SentOn { get; set; }

    /// <summary>Each connection begins with a login of its own, so it isn't sent again on another.</summary>
    public bool IsLogin => Mode == 1;

    /// <summary>Numbers of the envelope's requests without a reply.</summary>
    public List<int> Open { get; } = [.. Envelopes.Carried(message).Select(field => field.Number)];

    /// <summary>Whether the player waits for it: chat and stamina are asked for in the background.</summary>
    public bool InForeground { get; } =
        Envelopes.Carried(message).Any(field => field.Get(message) is not (GetChatChannelLogs or SendChatMessage or GetVigorPoint));

    public void Take(int number, Record reply)
    {
        Open.Remove(number);
        if (reply.GetType() == wantedReply) _reply = reply;
    }

    public void End() => onEnd?.Invoke(_reply);
}
