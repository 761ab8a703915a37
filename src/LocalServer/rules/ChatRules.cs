using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>What the player has to do with the chat.</summary>
public sealed class ChatSave
{
    /// <summary>When the numbers of the lines begin.</summary>
    public int Began { get; set; }

    /// <summary>What the player wrote and what was told about the alliance, by room, the newest last.</summary>
    public Dictionary<int, List<ChatMessageInfo>> Lines { get; set; } = [];

    public HashSet<int> Blocked { get; set; } = [];

    /// <summary>The number of a line that is said at a time: later ones have higher numbers.</summary>
    public int IdAt(int time) => 2 * (time - Began);
}

public sealed partial class PlayerSave
{
    public ChatSave Chat { get; set; } = new();
}

/// <summary>The rooms of the chat, with others who talk there.</summary>
internal static class ChatRules
{
    private const int AllianceRoom = 0, BeginnersRoom = 2;

    /// <summary>Levels at which somebody still sits with the beginners.</summary>
    private const int BeginnersLevel = 15;

    private const int Day = GameSession.SecondsPerDay, Memory = 3 * 3600, KeptLines = 60, MostAtOnce = 50, Pause = 3, ReportReasons = 4;
    private const string Said = "chat";

    public static void Register(RuleBook rules)
    {
        rules.StartWith("chat", game => game.Save.Chat.Began = game.Now - Day);
        rules.On<GetChatChannelLogs, GetChatChannelLogsReply>((game, request) => Log(game, request.channelId, (int)request.messageId));
        rules.On<SendChatMessage, SendChatMessageReply>(Say);
        rules.On<SetChatBlacklist, SetChatBlacklistReply>((game, request) => new()
        {
            result = request.banUserId == game.Save.User.userId ? RESULT.CHAT_FAIL_BLACKLIST_SELF
                : game.World.Find(request.banUserId) == null ? RESULT.CHAT_FAIL_BLACKLIST_PLAYER
                : game.Save.Chat.Blocked.Add(request.banUserId) ? RESULT.RESULT_SUCCESS : RESULT.CHAT_FAIL_BLACKLIST_SAME,
        });
        rules.On<GetChatBlacklist, GetChatBlacklistReply>((game, _) =>
        {
            var reply = new GetChatBlacklistReply { result = RESULT.RESULT_SUCCESS };
            reply.chatBlackList.AddRange(
                game.Save.Chat.Blocked.Select(game.World.Find).OfType<Neighbour>().Select(one => one.Summary));
            return reply;
        });
        rules.On<RemoveChatBlacklist, RemoveChatBlacklistReply>((game, request) => new()
        {
            result = game.Save.Chat.Blocked.Remove(request.removeUserId) ? RESULT.RESULT_SUCCESS : RESULT.CHAT_FAIL_BLACKLIST_PLAYER,
            removeUserId = request.removeUserId,
        });
        rules.On<ReportChatMessage, ReportChatMessageReply>((game, request) => new()
        {
            result = request.reportUserId == game.Save.User.userId ? RESULT.CHAT_FAIL_REPORT_SELF
                : game.World.Find(request.reportUserId) == null ? RESULT.CHAT_FAIL_REPORT_PLAYER
                : request.reportOption is < 1 or > ReportReasons ? RESULT.CHAT_FAIL_REPORT_OPTION : RESULT.RESULT_SUCCESS,
        });
    }

    /// <summary>What was said in a room after a line; at first, what was said lately.</summary>
    private static GetChatChannelLogsReply Log(GameSession game, int room, int after)
    {
        if (Refusal(game, room) is { } refusal) return new() { result = refusal, channelId = room };
        ChatSave chat = game.Save.Chat;
        int since = Math.Max(after / 2 + chat.Began, game.Now - Memory);
        var talk = new ChatTalk(game, room, [.. SpeakersOf(game, room)]);
        List<ChatMessageInfo> kept = chat.Lines.GetValueOrDefault(room, []);
        IEnumerable<ChatMessageInfo> answers = kept.Where(line => line.sender?.id == game.Save.User.userId).Select(talk.AnswerTo)
            .OfType<ChatMessageInfo>().Where(answer => answer.messageTime <= game.Now);
        var reply = new GetChatChannelLogsReply { result = RESULT.RESULT_SUCCESS, channelId = room };
        reply.messageList.AddRange(talk.Between(since, game.Now).Concat(kept).Concat(answers)
            .Where(line => line.messageId > after && !chat.Blocked.Contains(line.sender?.id ?? 0))
            .OrderBy(line => line.messageId).TakeLast(MostAtOnce));
        return reply;
    }

    private static SendChatMessageReply Say(GameSession game, SendChatMessage request)
    {
        int room = request.channelId, most = game.Save.User.talkAmountTop;
        if (Refusal(game, room) is { } refusal) return new() { result = refusal };
        if (string.IsNullOrWhiteSpace(request.message)) return new() { result = RESULT.RESULT_FAIL };
        if (game.DoneToday(Said) >= most) return new() { result = RESULT.CHAT_FAIL_AMOUNT_TOP };
        int last = game.Save.Chat.Lines.Values.SelectMany(lines => lines)
            .Where(line => line.sender?.id == game.Save.User.userId).Select(line => line.messageTime).DefaultIfEmpty().Max();
        int wait = last + Pause - game.Now;
        if (wait is > 0 and <= Pause) return new() { result = RESULT.CHAT_FAIL_SEND_SOON, banTime = wait };

        game.NoteToday(Said);
        ChatMessageInfo line = Keep(game, room, new ChatMessageInfo
        {
            messageText = game.Config.ReplaceDirtyWords(request.message), sender = Myself(game),
        });
        // Those in the alliance hear it without asking, the player among them.
        if (room == AllianceRoom) game.Envelope.getChatChannelLogsReply = Told(room, line);
        return new() { result = RESULT.RESULT_SUCCESS, messageId = line.messageId, talkAmountTop = most };
    }

    private static ChatMessageInfo Keep(GameSession game, int room, ChatMessageInfo line)
    {
        if (!game.Save.Chat.Lines.TryGetValue(room, out List<ChatMessageInfo>? lines)) game.Save.Chat.Lines[room] = lines = [];
        line.messageTime = game.Now;
        // Between what others say at this moment and at the next.
        line.messageId = Math.Max(game.Save.Chat.IdAt(game.Now) + 1, lines.Count > 0 ? lines[^1].messageId + 2 : 0);
        lines.Add(line);
        if (lines.Count > KeptLines) lines.RemoveAt(0);
        return line;
    }

    private static GetChatChannelLogsReply Told(int room, ChatMessageInfo line)
    {
        var told = new GetChatChannelLogsReply { result = RESULT.RESULT_SUCCESS, channelId = room };
        told.messageList.Add(line);
        return told;
    }

    private static RESULT? Refusal(GameSession game, int room)
    {
        ChatroomListConfig? row = game.Config.ChatroomListConfigs.Value!.Values.FirstOrDefault(row => row.RoomID == room);
        if (row == null || room == AllianceRoom) return RESULT.CHAT_FAIL_CHANNEL_NOHAVE;
        return row.ConditionValue > game.Save.User.level ? RESULT.CHAT_FAIL_CHANNEL_LEVEL : null;
    }

    private static IEnumerable<Neighbour> SpeakersOf(GameSession game, int room)
    {
        int level = game.Config.ChatroomListConfigs.Value!.Values.First(row => row.RoomID == room).ConditionValue;
        return game.World.Neighbours.Where(one => one.Level >= level && (room != BeginnersRoom || one.Level <= BeginnersLevel));
    }

    private static UserSummary Myself(GameSession game)
    {
        User user = game.Save.User;
        return new UserSummary
        {
            id = user.userId, name = user.nickname, avatar = user.avatar, avatarFrame = user.avatarFrame, level = user.level,
            vip = game.Vip?.VipLevel ?? 0,
        };
    }
}
