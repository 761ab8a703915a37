using Client;
using Server;

namespace VelkGame;

/// <summary>What the two envelopes can carry, and which reply answers which request.</summary>
public static class Envelopes
{
    private static readonly int[] HandedOutLast = [451, 452, 453, 1828, 1829];

    /// <summary>The requests, without the envelope's head.</summary>
    public static IRecordField[] Requests { get; } =
        [.. RecordType.Of(typeof(ClientMessage)).Fields.OfType<IRecordField>().Where(field => field.Type != typeof(ProtoHead))];

    /// <summary>
    /// All that the server sends, in the order in which it is handed out: changes of items and currencies come first.
    /// </summary>
    public static IRecordField[] Replies { get; } =
    [
        .. RecordType.Of(typeof(ServerMessage)).Fields.OfType<IRecordField>()
            .OrderBy(field => HandedOutLast.Contains(field.Number)),
    ];

    public static IEnumerable<IRecordField> GetRequests(ClientMessage message) =>
        Requests.Where(field => field.Get(message) != null);

    /// <summary>
    /// The number of the request that a reply answers. No request has the number of what the server sends on its own.
    /// </summary>
    public static int GetRequestNumber(IRecordField reply) => reply.Number switch
    {
        2 => 0, // an error; the device's description, which has this number as a request, is answered by 7
        7 => 2,
        _ => reply.Number,
    };
}
