using Common;
using Server;

namespace VelkGame.Tests;

public sealed class ChatRulesTests : IDisposable
{
    private const int Hall = 1, HighTable = 3;

    private readonly ServerGame _player = new();

    public void Dispose() => _player.Dispose();

    [Fact]
    public void Returning_player_finds_the_same_messages_and_new_ones()
    {
        List<ChatMessageInfo> before = GetLog(Hall).messageList;
        Assert.NotEmpty(before);
        Assert.DoesNotContain(before, line => line.messageText.Contains('{') || line.sender!.name == "");
        Assert.Empty(GetLog(Hall, before[^1].messageId).messageList);

        _player.Restart();
        _player.Clock.Advance(TimeSpan.FromHours(1));
        Assert.Equal(before.TakeLast(5).Select(Words), GetLog(Hall).messageList.Where(line => line.messageId <= before[^1].messageId).TakeLast(5).Select(Words));
        Assert.All(GetLog(Hall, before[^1].messageId).messageList, line => Assert.True(line.messageId > before[^1].messageId));

        static string Words(ChatMessageInfo line) => $"{line.sender!.name}: {line.messageText}";
    }

    [Fact]
    public void Chat_still_works_after_the_date_was_wrong_for_years()
    {
        foreach (int years in (int[])[0, 14, -14])
        {
            _player.Clock.Advance(TimeSpan.FromDays(365 * years));
            _player.Restart();
            List<ChatMessageInfo> lines = GetLog(Hall).messageList;
            Assert.NotEmpty(lines);
            Assert.All(lines, line => Assert.InRange(_player.Clock.Now - line.messageTime, -86400, 86400));
        }
    }

    [Fact]
    public void Players_who_wrote_recently_were_online_recently() => Assert.All(GetLog(Hall).messageList, line =>
    {
        GetPlayerInfoReply writer =
            _player.Send(new() { getPlayerInfo = new() { userId = line.sender!.id } }).getPlayerInfoReply!;
        Assert.True(writer.isOnline == 1 || writer.offline >= line.messageTime);
    });

    [Fact]
    public void Chat_rooms_require_a_level_and_limit_messages_per_day()
    {
        Assert.Equal(RESULT.CHAT_FAIL_CHANNEL_LEVEL, Say(HighTable));
        Assert.Equal(RESULT.CHAT_FAIL_CHANNEL_NOHAVE, Say(99));
        // The limit is reset at midnight, so start right after it.
        _player.Clock.Advance(TimeSpan.FromDays(1) - TimeUtils.GetDateTimeBySeconds(_player.Get(game => game.Now)).TimeOfDay);
        for (int said = 0; said < _player.Get(game => game.Save.User.talkAmountTop); said++)
        {
            Assert.Equal(RESULT.RESULT_SUCCESS, Say(Hall));
            if (said == 0) Assert.Equal(RESULT.CHAT_FAIL_SEND_SOON, Say(Hall));
            _player.Clock.Advance(TimeSpan.FromSeconds(10));
        }
        // Some simulated players answer.
        Assert.InRange(GetLog(Hall).messageList.Count(line => line.messageText != "Hello"), 10, 40);
        Assert.Equal(RESULT.CHAT_FAIL_AMOUNT_TOP, Say(Hall));

        RESULT Say(int room) => _player.Send(
            new() { sendChatMessage = new() { channelId = room, message = "Hello" } }).sendChatMessageReply!.result;
    }

    private GetChatChannelLogsReply GetLog(int room, int after = 0) =>
        _player.Send(new() { getChatChannelLogs = new() { channelId = room, messageId = after } }).getChatChannelLogsReply!;
}
