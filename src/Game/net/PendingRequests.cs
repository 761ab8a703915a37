using Common;
using Server;

namespace VelkGame;

/// <summary>The requests without a reply, oldest first.</summary>
internal sealed class PendingRequests
{
    private readonly List<PendingRequest> _requests = [];

    public IReadOnlyList<PendingRequest> All => _requests;

    public bool PlayerWaits => _requests.Exists(request => request is { IsPlayers: true, HadSign: false });

    /// <summary>
    /// What a request repeats: the newest one of its kind, after a second tap, or a question for chat that is on its way. An older
    /// tap doesn't count: the player has chosen something else since, and now goes back.
    /// </summary>
    public PendingRequest? Repeated(PendingRequest request)
    {
        if (_requests.FindLast(request.WantsTheSameReply) is not { } newest || !request.Repeats(newest))
            return _requests.Find(request.IsAskedBy);
        newest.Renew(request);
        return newest;
    }

    /// <summary>
    /// A login goes before whatever waits from an earlier connection. What goes out again is answered after all that went before.
    /// </summary>
    public void Add(PendingRequest request)
    {
        _requests.RemoveAll(older => older == request || request.Replaces(older));
        _requests.Insert(request.IsLogin ? 0 : _requests.Count, request);
    }

    /// <summary>The connection has ended, and its login with it. Whatever came before, the player waits again.</summary>
    public void Disconnect()
    {
        _requests.RemoveAll(request => request.IsLogin);
        _requests.ForEach(request => request.HadSign = false);
    }

    /// <summary>The server has spoken: only who can't do anything goes on waiting, unless it is his answer.</summary>
    public void EndWait(ServerMessage sign) => _requests.ForEach(request => request.HadSign = !request.HoldsPlayer
        || Envelopes.Replies.Any(
            field => field.Get(sign) is { } reply && request.IsAnsweredBy(reply, Envelopes.GetRequestNumber(field))));

    /// <summary>
    /// Ends the requests that an envelope answers; an error that comes alone refuses the next one. Replies may come in another
    /// order than the requests.
    /// </summary>
    public void Answer(ServerMessage envelope)
    {
        HashSet<PendingRequest> ended = [];
        bool errorAlone = envelope.errorInfo != null;
        foreach (IRecordField field in Envelopes.Replies)
        {
            if (field.Get(envelope) is not { } reply) continue;
            errorAlone &= reply == envelope.errorInfo;
            int number = Envelopes.GetRequestNumber(field);
            if (Next(_requests.Where(request => request.IsAnsweredBy(reply, number))) is not { } request) continue;
            if (request.Take(reply)) ended.Add(request);
        }
        if (errorAlone && Next(_requests) is { } refused) ended.Add(refused);

        // What else an envelope tells may only look like an answer.
        foreach (PendingRequest older in _requests.Take(_requests.FindIndex(ended.Contains)))
            older.SkippedOn.Add(older.SentOn);
        End(ended.Contains, RESULT.RESULT_FAIL);
    }

    /// <summary>The answer that ended the connection was the next one's.</summary>
    public void SuspectNext()
    {
        if (Next(_requests) is { } next) next.SkippedOn.Add(next.SentOn);
    }

    /// <summary>Ends as lost what the server has skipped on two connections, and what has ended two.</summary>
    public void GiveUp() => End(request => request.SkippedOn.Count > 1, RESULT.RESULT_NONE);

    /// <summary>Ends all as lost.</summary>
    public void Lose() => End(_ => true, RESULT.RESULT_NONE);

    /// <summary>Servers answer in turn: the oldest one first, and last, if ever, what they have passed over.</summary>
    private static PendingRequest? Next(IEnumerable<PendingRequest> requests) => requests.MinBy(request => request.PassedOver);

    private void End(Predicate<PendingRequest> which, RESULT withoutReply)
    {
        List<PendingRequest> ended = _requests.FindAll(which);
        _requests.RemoveAll(which);
        foreach (PendingRequest request in ended) Guard.Call(() => request.End(withoutReply), "A reply's continuation");
    }
}
