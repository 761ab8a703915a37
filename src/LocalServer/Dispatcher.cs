using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>
/// Processes messages: runs the request handlers, undoes the changes of refused requests, saves the player, and sends the same
/// reply again if a message is repeated.
/// </summary>
public sealed class Dispatcher
{
    private const int MaxCachedReplies = 2000;

    private readonly RuleBook _rules;
    private readonly GameSession _game;
    private readonly SaveFile _file;
    private readonly Queue<(int Time, byte[] Content, ServerMessage Reply)> _replyCache = new();
    private byte[] _savedState = [];

    public Dispatcher(RuleBook rules, GameSession game, SaveFile file)
    {
        _rules = rules;
        _game = game;
        _file = file;
        file.Load(save =>
        {
            game.Save = save;
            if (save.Started.Count == 0) game.AlignWithPlayerTimeZone();
            rules.SetUpPlayer(game);
            _savedState = SaveFile.Serialize(game.Save);
        });
    }

    /// <summary>Deletes the cached replies, which belong to the previous session.</summary>
    public void ClearReplyCache() => _replyCache.Clear();

    /// <summary>
    /// Changes the player's data without a request from the client. The client only sees the change in later replies.
    /// </summary>
    public void Edit(Action<GameSession> change)
    {
        change(_game);
        SaveIfChanged();
    }

    /// <summary>Processes all requests in a message and returns their replies.</summary>
    public ServerMessage HandleMessage(ClientMessage message)
    {
        _file.RetryWrite();
        ProtoHead head = message.protoHead ?? new ProtoHead();
        // When the client repeats a message, the header changes, so only compare the rest.
        message.protoHead = null;
        byte[] content = ProtocolSerializer.Write(message);

        // Two requests of the same kind never have the same time. If a message has the same time and content as an earlier one,
        // it's a repetition, even if it isn't marked as one.
        ServerMessage? reply = head.time == 0 ? null : FindCachedReply(head.time, content);
        if (reply != null)
        {
            RefreshCachedAmounts(reply);
        }
        else
        {
            reply = ProcessRequests(message);
            _replyCache.Enqueue((head.time, content, reply));
            if (_replyCache.Count > MaxCachedReplies) _replyCache.Dequeue();
        }

        reply.serverTime = _game.Now;
        return reply;
    }

    private ServerMessage ProcessRequests(ClientMessage message)
    {
        var reply = new ServerMessage { serverTimeZone = $"{GameSession.TimeZone}" };
        ApplyTimePassed(reply, runAfterRequests: false);
        foreach (IRecordField request in Envelopes.GetRequests(message)) HandleRequest(request, request.Get(message)!, reply);
        return reply;
    }

    /// <summary>
    /// Returns the changes that the passing of time has caused since the last message, or null if there are none.
    /// </summary>
    public ServerMessage? GetUpdates()
    {
        var updates = new ServerMessage { serverTimeZone = $"{GameSession.TimeZone}", serverTime = _game.Now };
        ApplyTimePassed(updates, runAfterRequests: true);

        bool hasUpdates = Envelopes.Replies.Any(field => field.Get(updates) != null);
        return hasUpdates ? updates : null;
    }

    /// <summary>Updates the player for the time that has passed, and adds the changes to the reply.</summary>
    /// <param name="runAfterRequests">
    /// Whether to run the handlers that normally run after each request. Use this if there are no requests.
    /// </param>
    private void ApplyTimePassed(ServerMessage reply, bool runAfterRequests)
    {
        _game.Envelope = new ServerMessage();
        _rules.RunWithoutFaultyListeners(() =>
        {
            _rules.ApplyTimePassed(_game);
            if (runAfterRequests) _rules.CallAfterRequestHandlers(_game);
        }, undo: Undo);

        SaveIfChanged();
        AddEnvelopeTo(reply);
    }

    private ServerMessage? FindCachedReply(int time, byte[] content) =>
        _replyCache.FirstOrDefault(cached => cached.Time == time && cached.Content.AsSpan().SequenceEqual(content)).Reply;

    /// <summary>Updates the amounts in a cached reply, because they may have changed since it was sent.</summary>
    private void RefreshCachedAmounts(ServerMessage reply)
    {
        foreach (Currency currency in reply.updateCurrencyReply?.currencyManager?.currency ?? [])
            currency.num = _game.Save.Currencies.GetValueOrDefault(currency.type);

        foreach (Item item in reply.updateItemReply?.itemList?.item ?? [])
        {
            Item? owned = _game.Save.Items.Find(other => other.instanceId == item.instanceId);
            item.count = owned?.count ?? 0;
        }
    }

    /// <summary>Runs the handler of a request and adds its reply to the message.</summary>
    private void HandleRequest(IRecordField requestField, Record request, ServerMessage message)
    {
        IRecordField replyField = Envelopes.Replies.First(field => Envelopes.GetRequestNumber(field) == requestField.Number);
        Record reply = null!;
        bool isAccepted = false;
        _game.Envelope = new ServerMessage();
        try
        {
            _rules.RunWithoutFaultyListeners(() =>
            {
                // If a listener fails, all of this is undone and runs again without that listener.
                reply = _rules.HandleRequest(_game, request, replyField.Type);
                bool isRefused = reply is IReply { result: not RESULT.RESULT_SUCCESS };
                isAccepted = !isRefused;
                if (isAccepted) _rules.CallAfterRequestHandlers(_game);
            }, undo: Undo);
        }
        catch (Exception e)
        {
            Debug.LogError($"The handler of {requestField.Name} has failed: {e}");
            isAccepted = false;
            reply = RuleBook.CreateEmptyReply(replyField.Type);
            if (reply is IReply failure) failure.result = RESULT.RESULT_FAIL;
        }

        if (isAccepted) SaveIfChanged();
        else Undo();

        replyField.Set(_game.Envelope, reply);
        AddEnvelopeTo(message);
    }

    /// <summary>Adds the contents of the game's envelope, such as changed items and currencies, to the reply.</summary>
    private void AddEnvelopeTo(ServerMessage message) =>
        ProtocolSerializer.Read(ProtocolSerializer.Write(_game.Envelope), message);

    private void Undo()
    {
        _game.Save = SaveFile.Deserialize(_savedState);
        _game.Envelope = new ServerMessage();
    }

    private void SaveIfChanged()
    {
        byte[] state = SaveFile.Serialize(_game.Save);
        if (state.AsSpan().SequenceEqual(_savedState)) return;

        _savedState = state;
        _file.Write(state);
    }
}
