using Common;

namespace VelkGame.LocalServer;

/// <summary>
/// The server's request handlers and event listeners. Each domain registers its own in <c>rules/&lt;Domain&gt;Rules.cs</c>. A
/// request without a handler gets an empty reply.
/// </summary>
public sealed class RuleBook
{
    private readonly Dictionary<Type, Func<GameSession, Record, Record>> _handlers = [];
    private readonly List<(string Domain, Action<GameSession> SetUp, int Step)> _playerSetups = [];
    private readonly List<(Action<GameSession, int> Simulate, int Step)> _progressSimulators = [];
    private readonly List<Action<GameSession, PlayerEventData>> _eventListeners = [];
    private readonly List<Action<GameSession>> _timeHandlers = [], _afterRequests = [];
    private readonly HashSet<Delegate> _faultyListeners = [];

    /// <summary>
    /// Creates a rule book and calls the <c>Register(RuleBook)</c> method of every class in this library that has one.
    /// </summary>
    public static RuleBook CreateWithAllDomains()
    {
        var rules = new RuleBook();
        foreach (Type type in typeof(RuleBook).Assembly.GetTypes().OrderBy(type => type.Name, StringComparer.Ordinal))
            type.GetMethod("Register", [typeof(RuleBook)])?.Invoke(null, [rules]);
        return rules;
    }

    /// <summary>
    /// Registers the handler of a request. If its reply isn't RESULT_SUCCESS, all its changes are undone, so handlers may pay
    /// before they have checked everything.
    /// </summary>
    public void On<TRequest, TReply>(Func<GameSession, TRequest, TReply> handler) where TRequest : Record where TReply : Record
    {
        int? number = Envelopes.Requests.FirstOrDefault(field => field.Type == typeof(TRequest))?.Number;
        bool hasReplyField = Envelopes.Replies.Any(field => field.Type == typeof(TReply) && Envelopes.GetRequestNumber(field) == number);
        if (!hasReplyField)
        {
            throw new ArgumentException(
                $"ClientMessage needs a field for {typeof(TRequest).Name}, and ServerMessage one for {typeof(TReply).Name}, with the same number.");
        }
        _handlers.Add(typeof(TRequest), (game, request) => handler(game, (TRequest)request));
    }

    /// <summary>
    /// Registers a function that sets up a domain for new players. If a domain is added to the game later, existing players are
    /// set up the next time they start the game.
    /// </summary>
    /// <param name="domain">Name of the domain in saved games.</param>
    /// <param name="step">
    /// Domains with lower numbers are set up first: 0 is for the player's profile, 2 for domains that need others.
    /// </param>
    public void OnNewPlayer(string domain, Action<GameSession> setUp, int step = 1) => _playerSetups.Add((domain, setUp, step));

    /// <summary>
    /// Registers a function that gives the player what a typical player has after a number of days. Developers use this to look
    /// at screens with content.
    /// </summary>
    /// <param name="step">The same order as in <see cref="OnNewPlayer"/>.</param>
    public void OnSimulateProgress(Action<GameSession, int> simulate, int step = 1) => _progressSimulators.Add((simulate, step));

    /// <summary>Subscribes to everything that is reported with <see cref="GameSession.Report"/>.</summary>
    public void OnPlayerEvent(Action<GameSession, PlayerEventData> listener) => _eventListeners.Add(listener);

    /// <summary>
    /// Registers a function that updates the player for the time that has passed, for example by finishing jobs. It runs before
    /// requests are handled, and with each ping.
    /// </summary>
    public void OnTimePassed(Action<GameSession> update) => _timeHandlers.Add(update);

    /// <summary>Registers a function that runs after each successful request and can add to the reply.</summary>
    public void AfterRequests(Action<GameSession> handler) => _afterRequests.Add(handler);

    /// <summary>Whether a request has a handler.</summary>
    public bool HasHandlerFor(Type request) => _handlers.ContainsKey(request);

    internal void SetUpPlayer(GameSession game)
    {
        game.Rules = this;
        foreach ((string domain, Action<GameSession> setUp, _) in _playerSetups.OrderBy(setup => setup.Step))
        {
            bool isNew = game.Save.Started.Add(domain);
            if (isNew) setUp(game);
        }
    }

    internal void SimulateProgress(GameSession game, int days)
    {
        foreach ((Action<GameSession, int> simulate, _) in _progressSimulators.OrderBy(simulator => simulator.Step))
            simulate(game, days);
    }

    internal void RaisePlayerEvent(GameSession game, PlayerEventData data) =>
        CallListeners(_eventListeners, listener => listener(game, data));

    internal void ApplyTimePassed(GameSession game)
    {
        game.AdjustWorldToClock();
        CallListeners(_timeHandlers, update => update(game));
    }

    internal void CallAfterRequestHandlers(GameSession game) => CallListeners(_afterRequests, handler => handler(game));

    /// <summary>
    /// Runs an action that calls listeners. If a listener throws, everything is undone and the action runs again without that
    /// listener, so that a single bug doesn't block all requests.
    /// </summary>
    internal void RunWithoutFaultyListeners(Action action, Action undo)
    {
        _faultyListeners.Clear();
        while (true)
        {
            try
            {
                action();
                return;
            }
            catch (ListenerException e)
            {
                // The listener is now in the list of faulty ones, so the next attempt leaves it out.
                Debug.LogError($"A listener has failed and is skipped: {e.InnerException}");
                undo();
            }
        }
    }

    /// <summary>
    /// Calls all listeners except the faulty ones. If another one fails, it counts as faulty, too, and
    /// <see cref="RunWithoutFaultyListeners"/> starts over.
    /// </summary>
    private void CallListeners<T>(List<T> listeners, Action<T> call) where T : Delegate
    {
        foreach (T listener in listeners)
        {
            if (_faultyListeners.Contains(listener)) continue;

            try
            {
                call(listener);
            }
            catch (Exception e) when (e is not ListenerException)
            {
                // This listener may have reported an event that made another listener fail. In that case, the filter above
                // ensures that only the other one counts as faulty.
                _faultyListeners.Add(listener);
                throw new ListenerException(e);
            }
        }
    }

    internal Record HandleRequest(GameSession game, Record request, Type replyType) =>
        _handlers.GetValueOrDefault(request.GetType())?.Invoke(game, request) ?? CreateEmptyReply(replyType);

    /// <summary>
    /// Creates the reply to a request without a handler. It's a success if the reply only contains lists, because an empty list
    /// is a valid answer.
    /// </summary>
    internal static Record CreateEmptyReply(Type replyType)
    {
        var record = (Record)Activator.CreateInstance(replyType)!;
        if (record is not IReply reply) return record;

        Field[] content = [.. RecordType.Get(replyType).Fields.Where(field => field.Name != nameof(IReply.result))];
        bool isList = content.Length > 0 && content.All(field => field.IsList);
        reply.result = isList ? RESULT.RESULT_SUCCESS : RESULT.RESULT_FAIL;
        return record;
    }

    private sealed class ListenerException(Exception cause) : Exception(cause.Message, cause);
}
