using VelkGame.LocalServer;

namespace VelkGame.Tests;

internal static class SkippedRequests
{
    /// <summary>Makes the server leave out its next reply of the given type. It still answers all other requests.</summary>
    public static void OmitNextReply<TReply>(this GameServer server) where TReply : Record, IReply
    {
        IRecordField replyField = Envelopes.Replies.First(field => field.Type == typeof(TReply));
        server.Faults.EditReply = message =>
        {
            if (replyField.Get(message) == null) return;

            replyField.Set(message, null);
            server.Faults.EditReply = null;
        };
        server.ExpectMissingReplies();
    }
}
