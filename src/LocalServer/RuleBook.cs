using Common;

namespace VelkGame.LocalServer;

/// <summary>
/// What the server does for each kind of request. A domain registers its rules in <c>rules/&lt;Domain&gt;Rules.cs</c>;
/// a request without a rule gets an empty reply.
/// </summary>
public sealed class RuleBook
{
    private readonly Dictionary<Type, Func<GameSession, Record, Record>> _handlers = [];
    private readonly List<(string Domain, Action<GameSession> Give, int Step)> _playerSetups = [];
    private readonly List<(Action<GameSession, int> Grow, int Step)> _progressSimulators = [];
    private readonly List<Action<GameSession, PlayerEventData>> _eventListeners = [];
    private readonly List<Action<GameSession>> _timeHandlers = [], _afterRequests = [];
    private readonly HashSet<Delegate> _faultyParts = [];

    /// <summary>The whole game: every static class of this library that has a method <c>Register(RuleBook)</c>.</summary>
    public static RuleBook CreateWithAllDomains()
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
    public void On<TRequest, TReply>(Func<GameSession, TRequest, TReply> handler) where TRequest : Record where TReply : Record =>
        _handlers.Add(typeof(TRequest), (game, request) => handler(game, (TRequest)request));

    /// <summary>What a player owns of a domain at first. A player from before the domain gets it at the next start.</summary>
    /// <param name="step">Those of a lower step come first: 0 for the player himself, 2 for what builds on other domains.</param>
    public void OnNewPlayer(string domain, Action<GameSession> setUp, int step = 1) => _playerSetups.Add((domain, setUp, step));

    /// <summary>
    /// What a player has of a domain after so many days of play, so that developers can look at screens that are full. Steps are
    /// those of <see cref="OnNewPlayer"/>.
    /// </summary>
    public void OnSimulateProgress(Action<GameSession, int> simulate, int step = 1) => _progressSimulators.Add((simulate, step));

    /// <summary>Hears of all that happens to the player: see <see cref="GameSession.Report"/>.</summary>
    public void OnPlayerEvent(Action<GameSession, PlayerEventData> listener) => _eventListeners.Add(listener);

    /// <summary>Catches up with the time that has passed: runs before each request, and now and then without one.</summary>
    public void OnTimePassed(Action<GameSession> update) => _timeHandlers.Add(update);

    /// <summary>Looks at what a request has changed: runs after each one that was done, and adds to its answer.</summary>
    public void AfterRequests(Action<GameSession> handler) => _afterRequests.Add(handler);

    public bool Handles(Type request) => _handlers.ContainsKey(request);

    internal void SetUpPlayer(GameSession game)
    {
        game.Rules = this;
        foreach ((string domain, Action<GameSession> setUp, _) in _playerSetups.OrderBy(start => start.Step))
            if (game.Save.Started.Add(domain)) setUp(game);
    }

    internal void SimulateProgress(GameSession game, int days)
    {
        foreach ((Action<GameSession, int> simulate, _) in _progressSimulators.OrderBy(simulator => simulator.Step))
            simulate(game, days);
    }

    internal void RaisePlayerEvent(GameSession game, PlayerEventData data) =>
        CallAll(_eventListeners, listener => listener(game, data));

    internal void ApplyTimePassed(GameSession game)
    {
        game.AdjustWorldToClock();
        CallAll(_timeHandlers, update => update(game));
    }

    internal void RunAfterRequest(GameSession game) => CallAll(_afterRequests, handler => handler(game));

    /// <summary>
    /// Does something of which listeners and followers are only a part. One that throws is undone with all the rest, and then
    /// all is done without it: a single fault must not refuse everything.
    /// </summary>
    internal void RunWithoutFaultyParts(Action action, Action undo)
    {
        _faultyParts.Clear();
        while (true)
        {
            try
            {
                action();
                return;
            }
            catch (PartException fault)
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
            if (_faultyParts.Contains(part)) continue;
            try { call(part); }
            catch (Exception e) when (e is not PartException)
            {
                _faultyParts.Add(part);
                throw new PartException(e);
            }
        }
    }

    internal Record Handle(GameSession game, Record request, Type replyType) =>
        _handlers.GetValueOrDefault(request.GetType())?.Invoke(game, request) ?? CreateEmptyReply(replyType);

    /// <summary>
    /// The reply to a request without a rule. "None" is an honest answer to a question for lists; anything else wasn't done.
    /// </summary>
    internal static Record CreateEmptyReply(Type replyType)
    {
        var reply = (Record)Activator.CreateInstance(replyType)!;
        if (reply is not IReply told) return reply;
        IEnumerable<Field> content = RecordType.Of(replyType).Fields.Where(field => field.Name != nameof(IReply.result));
        told.result = content.Any() && content.All(field => field.IsList) ? RESULT.RESULT_SUCCESS : RESULT.RESULT_FAIL;
        return reply;
    }

    private sealed class PartException(Exception cause) : Exception(cause.Message, cause);
}
