using Server;

namespace VelkGame;

/// <summary>The requests without a reply, oldest first.</summary>
internal sealed class PendingRequests
{
    private readonly List<PendingRequest> _requests = [];

    public IReadOnlyList<PendingRequest> All => _requests;

    public bool PlayerWaits => _requests.Exists(request => request.InForeground);

    /// <summary>A login goes before whatever waits from an earlier connection.</summary>
    public void Add(PendingRequest request) => _requests.Insert(request.IsLogin ? 0 : _requests.Count, request);

    public void ForgetLogin() => _requests.RemoveAll(request => request.IsLogin);

    /// <summary>
    /// Ends the requests that an envelope answers. Replies keep the order of the requests, so older ones without one are lost.
    /// </summary>
    public void Answer(ServerMessage envelope)
    {
        int ended = 0;
        foreach (IRecordField field in Envelopes.Replies)
        {
            if (field.Get(envelope) is not { } reply) continue;
            int number = Envelopes.Answered(field);
            int index = _requests.FindIndex(request => request.IsAnsweredBy(number));
            if (index >= 0) ended = Math.Max(ended, _requests[index].Take(reply) ? index + 1 : index);
        }
        End(ended);
    }

    /// <summary>Ends all as lost.</summary>
    public void Lose() => End(_requests.Count);

    private void End(int count)
    {
        List<PendingRequest> ended = _requests.GetRange(0, count);
        _requests.RemoveRange(0, count);
        foreach (PendingRequest request in ended) Guard.Call(request.End, "A reply's continuation");
    }
}
