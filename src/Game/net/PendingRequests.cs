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
    /// If a new request repeats a pending one, updates and returns the pending one. Otherwise, returns null. Only the latest
    /// request of the same type is compared: if the player selects A, B and then A again, the second A must be sent, too.
    /// </summary>
    public PendingRequest? FindAndUpdateRepeatedRequest(PendingRequest request)
    {
        PendingRequest? latest = _requests.FindLast(request.ExpectsSameReplyAs);
        if (latest != null && request.IsSameAs(latest))
        {
            latest.UpdateFrom(request);
            return latest;
        }

        // If messages from the same chat room have already been requested, that request will do.
        return _requests.Find(request.IsAlreadyRequestedBy);
    }

    /// <summary>
    /// Adds a request at the end, because the server answers in order, or moves it there if it's already in the list. Logins are
    /// added at the start instead. Older requests that are no longer necessary are removed.
    /// </summary>
    public void Add(PendingRequest request)
    {
        _requests.RemoveAll(older => older == request || request.Replaces(older));
        _requests.Insert(request.IsLogin ? 0 : _requests.Count, request);
    }

    /// <summary>
    /// Removes the login request, because each new connection starts with a new login. For all other requests, the player starts
    /// to wait again.
    /// </summary>
    public void OnDisconnected()
    {
        _requests.RemoveAll(request => request.IsLogin);
        _requests.ForEach(request => request.HasServerResponded = false);
    }

    /// <summary>
    /// Ends the wait for replies, because the server is responding. Only requests that block the player keep waiting until their
    /// own reply arrives.
    /// </summary>
    public void OnServerResponded(ServerMessage message)
    {
        foreach (PendingRequest request in _requests)
            request.HasServerResponded = !request.BlocksPlayer || HasReply(message, request);
    }

    /// <summary>
    /// Completes all requests that the server has answered with this message. If the message only contains an error, the server
    /// has refused the next request.
    /// </summary>
    public void CompleteAnswered(ServerMessage message)
    {
        HashSet<PendingRequest> answered = AddReplies(message);
        PendingRequest? refused = IsOnlyError(message) ? FindNextExpected(_requests) : null;
        if (refused != null) answered.Add(refused);
        if (answered.Count == 0) return;

        // Only requests before the first answered one count as skipped. Ignore the later answers, because they may just be
        // additional data that looks like a reply.
        int firstAnswered = _requests.FindIndex(answered.Contains);
        foreach (PendingRequest older in _requests.Take(firstAnswered)) older.SkippedOn.Add(older.SentOn);

        CompleteWhere(answered.Contains, resultWithoutReply: RESULT.RESULT_FAIL);
    }

    /// <summary>Assigns the replies in a message to their requests. Returns the requests that are now complete.</summary>
    private HashSet<PendingRequest> AddReplies(ServerMessage message)
    {
        HashSet<PendingRequest> complete = [];
        foreach (IRecordField field in Envelopes.Replies)
        {
            Record? reply = field.Get(message);
            if (reply == null) continue;

            int number = Envelopes.GetRequestNumber(field);
            PendingRequest? request = FindNextExpected(_requests.Where(pending => pending.IsAnsweredBy(reply, number)));
            if (request == null) continue;

            bool isComplete = request.AddReply(reply);
            if (isComplete) complete.Add(request);
        }
        return complete;
    }

    private static bool IsOnlyError(ServerMessage message)
    {
        if (message.errorInfo == null) return false;

        IEnumerable<Record> contents = Envelopes.Replies.Select(field => field.Get(message)).OfType<Record>();
        return contents.All(content => content == message.errorInfo);
    }

    /// <summary>Marks the next request as skipped, because it probably caused the error that ended the connection.</summary>
    public void MarkNextAsSkipped()
    {
        PendingRequest? next = FindNextExpected(_requests);
        next?.SkippedOn.Add(next.SentOn);
    }

    /// <summary>
    /// Cancels requests that the server has skipped on two connections, or that have caused two connections to end.
    /// </summary>
    public void CancelSkipped() => CompleteWhere(request => request.SkippedOn.Count > 1, RESULT.RESULT_NONE);

    /// <summary>Cancels all requests.</summary>
    public void CancelAll() => CompleteWhere(_ => true, RESULT.RESULT_NONE);

    /// <summary>
    /// Returns the request that the server will probably answer next. The server answers in order, but skipped requests come
    /// last.
    /// </summary>
    private static PendingRequest? FindNextExpected(IEnumerable<PendingRequest> requests) =>
        requests.MinBy(request => request.IsSkipped);

    private static bool HasReply(ServerMessage message, PendingRequest request)
    {
        foreach (IRecordField field in Envelopes.Replies)
        {
            Record? reply = field.Get(message);
            if (reply != null && request.IsAnsweredBy(reply, Envelopes.GetRequestNumber(field))) return true;
        }
        return false;
    }

    /// <param name="resultWithoutReply">The result that's reported for requests without a reply.</param>
    private void CompleteWhere(Predicate<PendingRequest> condition, RESULT resultWithoutReply)
    {
        List<PendingRequest> completed = _requests.FindAll(condition);
        _requests.RemoveAll(condition);
        foreach (PendingRequest request in completed)
            Guard.Call(() => request.Complete(resultWithoutReply), "A reply's continuation");
    }
}
