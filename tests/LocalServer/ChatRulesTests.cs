using Common;
using Server;

namespace VelkGame.Tests;

public sealed class ChatRulesTests : IDisposable
{
    private const int Hall = 1, HighTable = 3;

    private readonly ServerGame _player = new();

    public void Dispose() => _player.Dispose();

    [Fact]
    public void A_player_who_comes_back_finds_the_same_talk_and_hears_what_is_new()
    {
        List<ChatMessageInfo> before = Log(Hall).messageList;
        Assert.NotEmpty(before);
        Assert.DoesNotContain(before, line => line.messageText.Contains('{') || line.sender!.name == "");
        Assert.Empty(Log(Hall, before[^1].messageId).messageList);

        _player.Restart();
        _player.Clock.Advance(TimeSpan.FromHours(1));
        Assert.Equal(before.TakeLast(5).Select(Words), Log(Hall).messageList.Where(line => line.messageId <= before[^1].messageId).TakeLast(5).Select(Words));
        Assert.All(Log(Hall, before[^1].messageId).messageList, line => Assert.True(line.messageId > before[^1].messageId));

        static string Words(ChatMessageInfo line) => $"{line.sender!.name}: {line.messageText}";
    }

    [Fact]
    public void A_computer_that_dreams_of_the_year_2040_hears_the_talk_then_and_afterwards()
    {
        foreach (int years in (int[])[0, 14, -14])
        {
            _player.Clock.Advance(TimeSpan.FromDays(365 * years));
            _player.Restart();
            List<ChatMessageInfo> lines = Log(Hall).messageList;
            Assert.NotEmpty(lines);
            Assert.All(lines, line => Assert.InRange(_player.Clock.Now - line.messageTime, -86400, 86400));
        }
    }

    [Fact]
    public void Who_wrote_lately_was_seen_lately() => Assert.All(Log(Hall).messageList, line =>
    {
        GetPlayerInfoReply writer =
            _player.Send(new() { getPlayerInfo = new() { userId = line.sender!.id } }).getPlayerInfoReply!;
        Assert.True(writer.isOnline == 1 || writer.offline >= line.messageTime);
    });

    [Fact]
    public void A_room_has_its_door_and_a_day_its_limit()
    {
        Assert.Equal(RESULT.CHAT_FAIL_CHANNEL_LEVEL, Say(HighTable));
        Assert.Equal(RESULT.CHAT_FAIL_CHANNEL_NOHAVE, Say(99));
        // The limit begins anew at midnight, so all this happens in one day.
        _player.Clock.Advance(TimeSpan.FromDays(1) - TimeUtils.GetDateTimeBySeconds(_player.Get(game => game.Now)).TimeOfDay);
        for (int said = 0; said < _player.Get(game => game.Save.User.talkAmountTop); said++)
        {
            Assert.Equal(RESULT.RESULT_SUCCESS, Say(Hall));
            if (said == 0) Assert.Equal(RESULT.CHAT_FAIL_SEND_SOON, Say(Hall));
            _player.Clock.Advance(TimeSpan.FromSeconds(10));
        }
        // Some of the others answer him.
        Assert.InRange(Log(Hall).messageList.Count(line => line.messageText != "Hello"), 10, 40);
        Assert.Equal(RESULT.CHAT_FAIL_AMOUNT_TOP, Say(Hall));

        RESULT Say(int room) => _player.Send(
            new() { sendChatMessage = new() { channelId = room, message = "Hello" } }).sendChatMessageReply!.result;
    }

    private GetChatChannelLogsReply Log(int room, int after = 0) =>
        _player.Send(new() { getChatChannelLogs = new() { channelId = room, messageId = after } }).getChatChannelLogsReply!;
}
