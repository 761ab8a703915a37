using Common;

namespace VelkGame.LocalServer;

/// <summary>
/// What the server does for each kind of request. A domain registers its rules in <c>rules/&lt;Domain&gt;Rules.cs</c>;
/// a request without a rule gets an empty reply.
/// </summary>
public sealed class RuleBook
{
    private readonly Dictionary<Type, Func<GameSession, Record, Record>> _rules = [];
    private readonly List<(string Domain, Action<GameSession> Give, int Step)> _starts = [];
    private readonly List<(Action<GameSession, int> Grow, int Step)> _growth = [];
    private readonly List<Action<GameSession, Happening>> _listeners = [];
    private readonly List<Action<GameSession>> _timed = [], _followers = [];
    private readonly HashSet<Delegate> _leftOut = [];

    /// <summary>The whole game: every static class of this library that has a method <c>Register(RuleBook)</c>.</summary>
    public static RuleBook OfAllDomains()
    {
        var rules = new RuleBook();
        foreach (Type type in typeof(RuleBook).Assembly.GetTypes().OrderBy(type => type.Name, StringComparer.Ordinal))
            type.GetMethod("Register", [typeof(RuleBook)])?.Invoke(null, [rules]);
        return rules;
    }

    /// <summary>
    /// Adds the rule for one request. A reply whose result isn't RESULT_SUCCESS undoes whatever the rule changed,
    /// so a rule may pay first and find out later.
    /// </summary>
    public void On<TRequest, TReply>(Func<GameSession, TRequest, TReply> rule) where TRequest : Record where TReply : Record =>
        _rules.Add(typeof(TRequest), (game, request) => rule(game, (TRequest)request));

    /// <summary>What a player owns of a domain at first. A player from before the domain gets it at the next start.</summary>
    /// <param name="step">Those of a lower step come first: 0 for the player himself, 2 for what builds on other domains.</param>
    public void StartWith(string domain, Action<GameSession> give, int step = 1) => _starts.Add((domain, give, step));

    /// <summary>
    /// What a player has of a domain after so many days of play, so that developers can look at screens that are full. Steps are
    /// those of <see cref="StartWith"/>.
    /// </summary>
    public void GrowWith(Action<GameSession, int> grow, int step = 1) => _growth.Add((grow, step));

    /// <summary>Hears of all that happens to the player: see <see cref="GameSession.Report"/>.</summary>
    public void Listen(Action<GameSession, Happening> listener) => _listeners.Add(listener);

    /// <summary>Catches up with the time that has passed: runs before each request, and now and then without one.</summary>
    public void OnTime(Action<GameSession> catchUp) => _timed.Add(catchUp);

    /// <summary>Looks at what a request has changed: runs after each one that was done, and adds to its answer.</summary>
    public void AfterRequests(Action<GameSession> follow) => _followers.Add(follow);

    public bool Knows(Type request) => _rules.ContainsKey(request);

    internal void Start(GameSession game)
    {
        game.Rules = this;
        foreach ((string domain, Action<GameSession> give, _) in _starts.OrderBy(start => start.Step))
            if (game.Save.Started.Add(domain)) give(game);
    }

    internal void Grow(GameSession game, int days)
    {
        foreach ((Action<GameSession, int> grow, _) in _growth.OrderBy(growth => growth.Step)) grow(game, days);
    }

    internal void Tell(GameSession game, Happening happening) => CallAll(_listeners, listener => listener(game, happening));

    internal void CatchUp(GameSession game)
    {
        game.KeepWorldToTheClock();
        CallAll(_timed, catchUp => catchUp(game));
    }

    internal void Follow(GameSession game) => CallAll(_followers, follow => follow(game));

    /// <summary>
    /// Does something of which listeners and followers are only a part. One that throws is undone with all the rest, and then
    /// all is done without it: a single fault must not refuse everything.
    /// </summary>
    internal void Do(Action action, Action undo)
    {
        _leftOut.Clear();
        while (true)
        {
            try
            {
                action();
                return;
            }
            catch (PartFault fault)
            {
                Debug.LogError($"The rules go on without a part: {fault.InnerException}");
                undo();
            }
        }
    }

    private void CallAll<T>(List<T> parts, Action<T> call) where T : Delegate
    {
        foreach (T part in parts)
        {
            if (_leftOut.Contains(part)) continue;
            try { call(part); }
            catch (Exception e) when (e is not PartFault)
            {
                _leftOut.Add(part);
                throw new PartFault(e);
            }
        }
    }

    internal Record Answer(GameSession game, Record request, Type replyType) =>
        _rules.GetValueOrDefault(request.GetType())?.Invoke(game, request) ?? Empty(replyType);

    /// <summary>
    /// The reply to a request without a rule. "None" is an honest answer to a question for lists; anything else wasn't done.
    /// </summary>
    internal static Record Empty(Type replyType)
    {
        var reply = (Record)Activator.CreateInstance(replyType)!;
        if (reply is not IReply told) return reply;
        IEnumerable<Field> content = RecordType.Of(replyType).Fields.Where(field => field.Name != nameof(IReply.result));
        told.result = content.Any() && content.All(field => field.IsList) ? RESULT.RESULT_SUCCESS : RESULT.RESULT_FAIL;
        return reply;
    }

    private sealed class PartFault(Exception cause) : Exception(cause.Message, cause);
}
