using Common;
using Server;

namespace VelkGame;

/// <summary>The requests that haven't been answered yet, oldest first.</summary>
internal sealed class PendingRequests
{
    private readonly List<PendingRequest> _requests = [];

    public IReadOnlyList<PendingRequest> All => _requests;

    public bool IsPlayerWaiting => _requests.Exists(request => request is { IsForPlayer: true, HasServerResponded: false });

    /// <summary>
    /// Returns the request that a new one repeats, or null. Only the latest request of the same type counts after a second tap:
    /// if the player chose something else in between, the first choice has to be sent again.
    /// </summary>
    public PendingRequest? FindRepeated(PendingRequest request)
    {
        if (_requests.FindLast(request.ExpectsSameReplyAs) is not { } newest || !request.IsSameAs(newest))
            return _requests.Find(request.IsAlreadyRequestedBy);
        newest.UpdateFrom(request);
        return newest;
    }

    /// <summary>
    /// Adds a request at the end, because the server answers in order. A request that's sent again moves there, too. Logins go
    /// first.
    /// </summary>
    public void Add(PendingRequest request)
    {
        _requests.RemoveAll(older => older == request || request.Replaces(older));
        _requests.Insert(request.IsLogin ? 0 : _requests.Count, request);
    }

    /// <summary>
    /// Removes the login, which has to be sent again on a new connection. The player is waiting again for all other replies.
    /// </summary>
    public void OnDisconnected()
    {
        _requests.RemoveAll(request => request.IsLogin);
        _requests.ForEach(request => request.HasServerResponded = false);
    }

    /// <summary>
    /// Ends the wait for replies, because the server is responding. A request that blocks the player only stops waiting for its
    /// own reply.
    /// </summary>
    public void OnServerResponded(ServerMessage sign) => _requests.ForEach(request => request.HasServerResponded = !request.BlocksPlayer
        || Envelopes.Replies.Any(
            field => field.Get(sign) is { } reply && request.IsAnsweredBy(reply, Envelopes.GetRequestNumber(field))));

    /// <summary>
    /// Ends the requests that the server has answered, which may not be in order. An error without a reply refuses the next
    /// request.
    /// </summary>
    public void HandleReplies(ServerMessage envelope)
    {
        HashSet<PendingRequest> ended = [];
        bool errorAlone = envelope.errorInfo != null;
        foreach (IRecordField field in Envelopes.Replies)
        {
            if (field.Get(envelope) is not { } reply) continue;
            errorAlone &= reply == envelope.errorInfo;
            int number = Envelopes.GetRequestNumber(field);
            if (FindNext(_requests.Where(request => request.IsAnsweredBy(reply, number))) is not { } request) continue;
            if (request.AddReply(reply)) ended.Add(request);
        }
        if (errorAlone && FindNext(_requests) is { } refused) ended.Add(refused);

        // Only count requests before the first answered one as skipped, because other messages may just look like replies.
        foreach (PendingRequest older in _requests.Take(_requests.FindIndex(ended.Contains)))
            older.SkippedOn.Add(older.SentOn);
        Complete(ended.Contains, RESULT.RESULT_FAIL);
    }

    /// <summary>Assumes that the next request caused the error that ended the connection.</summary>
    public void MarkNextAsSkipped()
    {
        if (FindNext(_requests) is { } next) next.SkippedOn.Add(next.SentOn);
    }

    /// <summary>Cancels requests that the server has skipped on two connections, or that have ended two of them.</summary>
    public void CancelSkipped() => Complete(request => request.SkippedOn.Count > 1, RESULT.RESULT_NONE);

    /// <summary>Cancels all requests.</summary>
    public void CancelAll() => Complete(_ => true, RESULT.RESULT_NONE);

    /// <summary>
    /// Returns the request that the server will probably answer next. It answers in order, and skipped requests last.
    /// </summary>
    private static PendingRequest? FindNext(IEnumerable<PendingRequest> requests) => requests.MinBy(request => request.IsSkipped);

    private void Complete(Predicate<PendingRequest> which, RESULT withoutReply)
    {
        List<PendingRequest> ended = _requests.FindAll(which);
        _requests.RemoveAll(which);
        foreach (PendingRequest request in ended) Guard.Call(() => request.Complete(withoutReply), "A reply's continuation");
    }
}
