using Client;
using Server;

namespace VelkGame;

/// <summary>The requests and replies that a <see cref="ClientMessage"/> and a <see cref="ServerMessage"/> can contain.</summary>
public static class Envelopes
{
    private static readonly string[] ProcessedLast =
    [
        nameof(ServerMessage.getDailyDungeonReply), nameof(ServerMessage.getDailyDungeonNodeReply),
        nameof(ServerMessage.getDailyBattleRewardReply), nameof(ServerMessage.getCdkeyRewardReply),
        nameof(ServerMessage.getUrlRewardReply),
    ];

    /// <summary>The fields of all requests.</summary>
    public static IRecordField[] Requests { get; } =
        [.. RecordType.Get(typeof(ClientMessage)).Fields.OfType<IRecordField>().Where(field => field.Type != typeof(ProtoHead))];

    /// <summary>
    /// The fields of all server messages, in the order in which the client processes them. Changes to items and currencies come
    /// first.
    /// </summary>
    public static IRecordField[] Replies { get; } =
    [
        .. RecordType.Get(typeof(ServerMessage)).Fields.OfType<IRecordField>()
            .OrderBy(field => ProcessedLast.Contains(field.Name)),
    ];

    public static IEnumerable<IRecordField> GetRequests(ClientMessage message) =>
        Requests.Where(field => field.Get(message) != null);

    /// <summary>
    /// Returns the field number of the request that a reply belongs to. Messages that the server sends on its own have a number
    /// that no request has.
    /// </summary>
    public static int GetRequestNumber(IRecordField reply) => reply.Number switch
    {
        2 => 0, // reply 2 is an error; the reply to request 2, the description of the device, has the number 7
        7 => 2,
        _ => reply.Number,
    };
}
