using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>
/// Answers one envelope after another: runs the rules, undoes what a refused request changed, saves what is left, and repeats its
/// answer to an envelope that comes again.
/// </summary>
public sealed class Dispatcher
{
    private const int RememberedAnswers = 2000;

    private readonly RuleBook _rules;
    private readonly GameSession _game;
    private readonly SaveFile _file;
    private readonly Queue<(int Time, byte[] Content, ServerMessage Answer)> _answers = new();
    private byte[] _state = [];

    public Dispatcher(RuleBook rules, GameSession game, SaveFile file)
    {
        _rules = rules;
        _game = game;
        _file = file;
        file.Start(save =>
        {
            game.Save = save;
            if (save.Started.Count == 0) game.SetClock();
            rules.Start(game);
            _state = SaveFile.Pack(game.Save);
        });
    }

    /// <summary>Begins a session: nothing of an earlier one comes again.</summary>
    public void ForgetAnswers() => _answers.Clear();

    /// <summary>Changes the player without a request. The client hears of it when it asks.</summary>
    public void Edit(Action<GameSession> change)
    {
        change(_game);
        if (TryPack(out byte[] state)) Save(state);
    }

    public ServerMessage Answer(ClientMessage message)
    {
        _file.WriteRest();
        ProtoHead head = message.protoHead ?? new ProtoHead();
        message.protoHead = null;
        byte[] content = ProtocolSerializer.Write(message);

        // Each request of a kind has a time of its own, so an equal one is the same, even if nobody says that it comes again.
        ServerMessage? answer = head.time == 0 ? null : Remembered(head.time, content);
        if (answer == null)
        {
            answer = new ServerMessage { serverTimeZone = $"{GameSession.TimeZone}" };
            CatchUp(answer);
            foreach (IRecordField request in Envelopes.Carried(message)) Answer(request, request.Get(message)!, answer);
            _answers.Enqueue((head.time, content, answer));
            if (_answers.Count > RememberedAnswers) _answers.Dequeue();
        }
        else TellAnew(answer);
        answer.serverTime = _game.Now;
        return answer;
    }

    /// <summary>What the client should know though it hasn't asked; null for nothing.</summary>
    public ServerMessage? News()
    {
        var news = new ServerMessage { serverTimeZone = $"{GameSession.TimeZone}", serverTime = _game.Now };
        CatchUp(news, alone: true);
        return Envelopes.Replies.Any(field => field.Get(news) != null) ? news : null;
    }

    /// <summary>Lets the rules look at the clock; what they tell the client goes into the answer.</summary>
    /// <param name="alone">No request follows that would add what has changed.</param>
    private void CatchUp(ServerMessage answer, bool alone = false)
    {
        _game.Envelope = new ServerMessage();
        _rules.Do(() =>
        {
            _rules.CatchUp(_game);
            if (alone) _rules.Follow(_game);
        }, Undo);
        if (TryPack(out byte[] state)) Save(state);
        ProtocolSerializer.Read(ProtocolSerializer.Write(_game.Envelope), answer);
    }

    private ServerMessage? Remembered(int time, byte[] content) =>
        _answers.FirstOrDefault(known => known.Time == time && known.Content.AsSpan().SequenceEqual(content)).Answer;

    /// <summary>Lets an earlier answer tell what the player has now: much may have happened since.</summary>
    private void TellAnew(ServerMessage answer)
    {
        foreach (Currency told in answer.updateCurrencyReply?.currencyManager?.currency ?? [])
            told.num = _game.Save.Currencies.GetValueOrDefault(told.type);
        foreach (Item told in answer.updateItemReply?.itemList?.item ?? [])
            told.count = _game.Save.Items.Find(item => item.instanceId == told.instanceId)?.count ?? 0;
    }

    private void Answer(IRecordField field, Record request, ServerMessage answer)
    {
        IRecordField replyField = Envelopes.Replies.First(reply => Envelopes.Answered(reply) == field.Number);
        _game.Envelope = new ServerMessage();
        Record reply = null!;
        bool stands = false;
        try
        {
            _rules.Do(() =>
            {
                reply = _rules.Answer(_game, request, replyField.Type);
                stands = reply is not IReply { result: not RESULT.RESULT_SUCCESS };
                if (stands) _rules.Follow(_game);
            }, Undo);
        }
        catch (Exception e)
        {
            Debug.LogError($"Rule for {field.Name}: {e}");
            stands = false;
            reply = RuleBook.Empty(replyField.Type);
            if (reply is IReply told) told.result = RESULT.RESULT_FAIL;
        }

        if (!stands) Undo();
        else if (TryPack(out byte[] state)) Save(state);
        replyField.Set(_game.Envelope, reply);
        ProtocolSerializer.Read(ProtocolSerializer.Write(_game.Envelope), answer);
    }

    private void Undo()
    {
        _game.Save = SaveFile.Unpack(_state);
        _game.Envelope = new ServerMessage();
    }

    /// <summary>Packs the player; false if nothing has changed since the last time.</summary>
    private bool TryPack(out byte[] state)
    {
        state = SaveFile.Pack(_game.Save);
        return !state.AsSpan().SequenceEqual(_state);
    }

    private void Save(byte[] state)
    {
        _state = state;
        _file.Write(state);
    }
}
