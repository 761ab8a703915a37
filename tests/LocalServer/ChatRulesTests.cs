/*
 * Checks the chat rooms, including the messages of simulated players, by sending requests to a
 * ServerGame and reading the logs it returns. SendHello posts as the player, and GetLog reads the
 * messages that follow a given ID. Tests move _player.Clock between these calls, because message
 * age, the daily limit and the pause between messages depend on the time. Restart is used to check
 * that the chat survives a new start of the server.
 */
using Client;
using Common;
using Server;

namespace VelkGame.Tests;

public sealed class ChatRulesTests : IDisposable
{
    private const int Hall = 1, Stove = 2, HighTable = 3;

    private readonly ServerGame _player = new();

    public void Dispose() => _player.Dispose();

    [Fact]
    public void Returning_player_finds_the_old_chat_messages_and_new_ones()
    {
        List<ChatMessageInfo> before = GetLog(Hall).messageList;
        Assert.NotEmpty(before);
        // A brace would reveal a placeholder in the text that wasn't filled in.
        Assert.DoesNotContain(before, message => message.messageText.Contains('{') || message.sender!.name == "");
        int lastId = before[^1].messageId;
        // The given ID is excluded, so asking for messages after the last one returns nothing.
        Assert.Empty(GetLog(Hall, after: lastId).messageList);

        _player.Restart();
        _player.Clock.Advance(TimeSpan.FromHours(1));
        IEnumerable<ChatMessageInfo> old = GetLog(Hall).messageList.Where(message => message.messageId <= lastId);
        // Only the last five are compared, so the oldest messages may drop out of the log during
        // the hour.
        Assert.Equal(before.TakeLast(5).Select(Format), old.TakeLast(5).Select(Format));
        Assert.All(GetLog(Hall, after: lastId).messageList, message => Assert.True(message.messageId > lastId));

        static string Format(ChatMessageInfo message) => $"{message.sender!.name}: {message.messageText}";
    }

    [Fact]
    public void Answers_to_the_player_stay_in_the_chat_as_long_as_the_players_messages()
    {
        // The pauses of five minutes avoid the refusal for sending too soon and give others time
        // to answer.
        for (int sent = 0; sent < 10; sent++)
        {
            Assert.Equal(RESULT.RESULT_SUCCESS, SendHello(Hall));
            _player.Clock.Advance(TimeSpan.FromMinutes(5));
        }
        // Remembering the IDs keeps messages written during the following day out of the counts
        // below.
        HashSet<int> idsBefore = [.. GetLog(Hall).messageList.Select(message => message.messageId)];

        _player.Clock.Advance(TimeSpan.FromDays(1));
        List<ChatMessageInfo> old = GetLog(Hall).messageList.FindAll(message => idsBefore.Contains(message.messageId));
        Assert.Equal(10, old.Count(message => message.messageText == "Hello"));
        Assert.Contains(old, message => message.messageText != "Hello");
    }

    [Fact]
    public void Chat_room_of_the_beginners_is_still_busy_after_a_year()
    {
        _player.Edit(game => game.SimulateProgress(30));
        for (int month = 0; month < 12; month++)
        {
            _player.Clock.Advance(TimeSpan.FromDays(30));
            Assert.NotEmpty(GetLog(Stove).messageList);
        }
    }

    [Fact]
    public void Chat_still_works_after_the_date_was_wrong_for_years()
    {
        // The shifts add up: the clock stays, jumps 14 years ahead and then returns to the
        // starting date, with a restart after each step.
        foreach (int years in (int[])[0, 14, -14])
        {
            _player.Clock.Advance(TimeSpan.FromDays(365 * years));
            _player.Restart();
            List<ChatMessageInfo> messages = GetLog(Hall).messageList;
            Assert.NotEmpty(messages);
            // The times are in seconds, so a message may be at most one day older or newer than
            // the clock.
            Assert.All(messages, message => Assert.InRange(_player.Clock.Now - message.messageTime, -86400, 86400));
        }
    }

    /// <summary>
    /// An author who is offline now must have left no earlier than the message was written: for a
    /// message at 1000, leaving at 1200 passes and 900 fails.
    /// </summary>
    [Fact]
    public void Chat_authors_were_online_when_they_wrote_their_messages() => Assert.All(GetLog(Hall).messageList, message =>
    {
        var request = new GetPlayerInfo { userId = message.sender!.id };
        GetPlayerInfoReply sender = _player.Send(new() { getPlayerInfo = request }).getPlayerInfoReply!;
        Assert.True(sender.isOnline == 1 || sender.offline >= message.messageTime);
    });

    [Fact]
    public void Some_chat_rooms_require_a_minimum_level()
    {
        // The first room exists but demands a higher level, while room 99 doesn't exist, so the
        // errors differ.
        Assert.Equal(RESULT.CHAT_FAIL_CHANNEL_LEVEL, SendHello(HighTable));
        Assert.Equal(RESULT.CHAT_FAIL_CHANNEL_NOHAVE, SendHello(room: 99));
    }

    [Fact]
    public void Chat_has_a_daily_message_limit_and_a_minimum_time_between_messages()
    {
        // The limit is reset at midnight, so start right after it.
        TimeSpan timeOfDay = TimeUtils.GetDateTimeBySeconds(_player.Get(game => game.Now)).TimeOfDay;
        // At 18:30, for example, this advances the clock by 5:30 to midnight.
        _player.Clock.Advance(TimeSpan.FromDays(1) - timeOfDay);

        Assert.Equal(RESULT.RESULT_SUCCESS, SendHello(Hall));
        Assert.Equal(RESULT.CHAT_FAIL_SEND_SOON, SendHello(Hall));

        int maxMessages = _player.Get(game => game.Save.User.talkAmountTop);
        // Counting starts at 1 because one message has already been accepted; the one refused for
        // haste doesn't count towards the limit.
        for (int sent = 1; sent < maxMessages; sent++)
        {
            _player.Clock.Advance(TimeSpan.FromSeconds(10));
            Assert.Equal(RESULT.RESULT_SUCCESS, SendHello(Hall));
        }

        // Waiting again makes sure that the refusal comes from the daily limit and not from the
        // minimum pause.
        _player.Clock.Advance(TimeSpan.FromSeconds(10));
        Assert.Equal(RESULT.CHAT_FAIL_AMOUNT_TOP, SendHello(Hall));
        // Some simulated players answer.
        Assert.InRange(GetLog(Hall).messageList.Count(message => message.messageText != "Hello"), 10, 40);
    }

    /// <summary>
    /// The tests recognize the player's own messages by this exact text, so changing it here means
    /// changing their comparisons too.
    /// </summary>
    private RESULT SendHello(int room)
    {
        var request = new SendChatMessage { channelId = room, message = "Hello" };
        return _player.Send(new() { sendChatMessage = request }).sendChatMessageReply!.result;
    }

    /// <param name="after">ID of the last known message.</param>
    private GetChatChannelLogsReply GetLog(int room, int after = 0) =>
        _player.Send(new() { getChatChannelLogs = new() { channelId = room, messageId = after } }).getChatChannelLogsReply!;
}
