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
    private readonly Queue<(int Time, byte[] Content, ServerMessage Answer)> _replyCache = new();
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

    /// <summary>Forgets the replies of the previous session.</summary>
    public void ClearReplyCache() => _replyCache.Clear();

    /// <summary>Changes the player without a request. The client only sees it in later replies.</summary>
    public void Edit(Action<GameSession> change)
    {
        change(_game);
        if (TrySerialize(out byte[] state)) Save(state);
    }

    /// <summary>Processes all requests in a message and returns their replies.</summary>
    public ServerMessage Handle(ClientMessage message)
    {
        _file.RetryWrite();
        ProtoHead head = message.protoHead ?? new ProtoHead();
        message.protoHead = null;
        byte[] content = ProtocolSerializer.Write(message);

        // Requests of the same kind never have the same time, so a message with equal time and content is a repetition, even if
        // it isn't marked as one.
        ServerMessage? answer = head.time == 0 ? null : FindCachedReply(head.time, content);
        if (answer == null)
        {
            answer = new ServerMessage { serverTimeZone = $"{GameSession.TimeZone}" };
            ApplyTimePassed(answer);
            foreach (IRecordField request in Envelopes.GetRequests(message)) Handle(request, request.Get(message)!, answer);
            _replyCache.Enqueue((head.time, content, answer));
            if (_replyCache.Count > MaxCachedReplies) _replyCache.Dequeue();
        }
        else RefreshAmounts(answer);
        answer.serverTime = _game.Now;
        return answer;
    }

    /// <summary>Returns what has changed without a request, or null if nothing has.</summary>
    public ServerMessage? GetUpdates()
    {
        var news = new ServerMessage { serverTimeZone = $"{GameSession.TimeZone}", serverTime = _game.Now };
        ApplyTimePassed(news, alone: true);
        return Envelopes.Replies.Any(field => field.Get(news) != null) ? news : null;
    }

    /// <summary>Updates the player for the time that has passed, and adds the changes to the reply.</summary>
    /// <param name="alone">Whether no request follows that would report further changes.</param>
    private void ApplyTimePassed(ServerMessage answer, bool alone = false)
    {
        _game.Envelope = new ServerMessage();
        _rules.RunWithoutFaultyListeners(() =>
        {
            _rules.ApplyTimePassed(_game);
            if (alone) _rules.RunAfterRequest(_game);
        }, Undo);
        if (TrySerialize(out byte[] state)) Save(state);
        ProtocolSerializer.Read(ProtocolSerializer.Write(_game.Envelope), answer);
    }

    private ServerMessage? FindCachedReply(int time, byte[] content) =>
        _replyCache.FirstOrDefault(known => known.Time == time && known.Content.AsSpan().SequenceEqual(content)).Answer;

    /// <summary>Updates the amounts in a cached reply, because they may have changed since.</summary>
    private void RefreshAmounts(ServerMessage answer)
    {
        foreach (Currency told in answer.updateCurrencyReply?.currencyManager?.currency ?? [])
            told.num = _game.Save.Currencies.GetValueOrDefault(told.type);
        foreach (Item told in answer.updateItemReply?.itemList?.item ?? [])
            told.count = _game.Save.Items.Find(item => item.instanceId == told.instanceId)?.count ?? 0;
    }

    private void Handle(IRecordField field, Record request, ServerMessage answer)
    {
        IRecordField replyField = Envelopes.Replies.First(reply => Envelopes.GetRequestNumber(reply) == field.Number);
        _game.Envelope = new ServerMessage();
        Record reply = null!;
        bool stands = false;
        try
        {
            _rules.RunWithoutFaultyListeners(() =>
            {
                reply = _rules.Handle(_game, request, replyField.Type);
                stands = reply is not IReply { result: not RESULT.RESULT_SUCCESS };
                if (stands) _rules.RunAfterRequest(_game);
            }, Undo);
        }
        catch (Exception e)
        {
            Debug.LogError($"Rule for {field.Name}: {e}");
            stands = false;
            reply = RuleBook.CreateEmptyReply(replyField.Type);
            if (reply is IReply told) told.result = RESULT.RESULT_FAIL;
        }

        if (!stands) Undo();
        else if (TrySerialize(out byte[] state)) Save(state);
        replyField.Set(_game.Envelope, reply);
        ProtocolSerializer.Read(ProtocolSerializer.Write(_game.Envelope), answer);
    }

    private void Undo()
    {
        _game.Save = SaveFile.Deserialize(_savedState);
        _game.Envelope = new ServerMessage();
    }

    /// <summary>Serializes the player. Returns false if nothing has changed since the last save.</summary>
    private bool TrySerialize(out byte[] state)
    {
        state = SaveFile.Serialize(_game.Save);
        return !state.AsSpan().SequenceEqual(_savedState);
    }

    private void Save(byte[] state)
    {
        _savedState = state;
        _file.Write(state);
    }
}
