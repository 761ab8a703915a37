using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>The player's chat messages and blocked players.</summary>
public sealed class ChatSave
{
    /// <summary>Time at which message IDs start.</summary>
    public int Began { get; set; }

    /// <summary>The player's own messages and the alliance's news, by room, oldest first.</summary>
    public Dictionary<int, List<ChatMessageInfo>> Lines { get; set; } = [];

    public HashSet<int> Blocked { get; set; } = [];

    /// <summary>Returns the ID of a message that's sent at this time. Later messages have higher IDs.</summary>
    public int GetIdAt(int time) => 2 * (time - Began);
}

public sealed partial class PlayerSave
{
    public ChatSave Chat { get; set; } = new();
}

public sealed partial class GameSession
{
    /// <summary>ID of the last alliance message that the client knows; null until it requests them.</summary>
    internal int? LastSentAllianceMessageId { get; set; }
}

/// <summary>The chat rooms, in which simulated players talk as well.</summary>
internal static class ChatRules
{
    public const int AllianceRoom = 0;
    private const int BeginnersRoom = 2;

    /// <summary>Level above which players no longer talk in the beginners' room.</summary>
    private const int MaxBeginnerLevel = 15;

    private const int Day = GameSession.SecondsPerDay, MaxMessageAge = 3 * 3600, MinSecondsBetweenMessages = 3;
    private const int MaxMessageLength = 140, MaxSavedMessages = 60, MaxMessagesPerReply = 50, ReportReasonCount = 4;
    private const string MessagesKey = "chat";

    public static void Register(RuleBook rules)
    {
        rules.OnNewPlayer("chat", game => game.Save.Chat.Began = game.Now - Day);
        rules.OnTimePassed(game =>
        {
            // After the computer's clock was set back, stored times in the future would hide all new messages.
            ChatSave chat = game.Save.Chat;
            if (chat.Began > game.Now) chat.Began = game.Now - Day;
            foreach (List<ChatMessageInfo> lines in chat.Lines.Values)
                lines.RemoveAll(line => line.messageTime > game.Now + MaxMessageAge);
        });
        rules.OnPlayerEvent((game, data) =>
        {
            if (data.Event == PlayerEvent.AllianceNews) AddAllianceNews(game, (AllianceMessage)data.Subject, data.Amount);
        });
        rules.AfterRequests(PushAllianceMessages);
        rules.On<GetChatChannelLogs, GetChatChannelLogsReply>((game, request) =>
            game.Envelope.getChatChannelLogsReply = GetLog(game, request.channelId, (int)request.messageId));
        rules.On<SendChatMessage, SendChatMessageReply>(SendMessage);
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
                game.Save.Chat.Blocked.Select(game.World.Find).OfType<SimulatedPlayer>().Select(one => one.Summary));
            return reply;
        });
        rules.On<RemoveChatBlacklist, RemoveChatBlacklistReply>((game, request) => new()
        {
            result = game.Save.Chat.Blocked.Remove(request.removeUserId)
                ? RESULT.RESULT_SUCCESS : RESULT.CHAT_FAIL_BLACKLIST_PLAYER,
            removeUserId = request.removeUserId,
        });
        rules.On<ReportChatMessage, ReportChatMessageReply>((game, request) => new()
        {
            result = request.reportUserId == game.Save.User.userId ? RESULT.CHAT_FAIL_REPORT_SELF
                : game.World.Find(request.reportUserId) == null ? RESULT.CHAT_FAIL_REPORT_PLAYER
                : request.reportOption is < 1 or > ReportReasonCount ? RESULT.CHAT_FAIL_REPORT_OPTION : RESULT.RESULT_SUCCESS,
        });
    }

    /// <summary>Returns when somebody last wrote where the player can read it, or 0 if there's no recent message.</summary>
    public static int GetLastMessageTime(GameSession game, int userId) =>
        game.Config.ChatroomListConfigs.Value!.Values.Where(row => CheckAccess(game, row.RoomID) == null)
            .SelectMany(row => GetMessages(game, row.RoomID, after: 0))
            .Where(line => line.messageType == MESSAGE_TYPE.MSG_NONE && line.sender!.id == userId)
            .Select(line => line.messageTime).DefaultIfEmpty().Max();

    private static GetChatChannelLogsReply GetLog(GameSession game, int room, int after)
    {
        if (CheckAccess(game, room) is { } refusal) return new() { result = refusal, channelId = room };
        var reply = new GetChatChannelLogsReply { result = RESULT.RESULT_SUCCESS, channelId = room };
        reply.messageList.AddRange(GetMessages(game, room, after));
        if (room == AllianceRoom) game.LastSentAllianceMessageId = reply.messageList.LastOrDefault()?.messageId ?? after;
        return reply;
    }

    /// <summary>Returns the messages in a room that are newer than the given one, but no old ones.</summary>
    private static IEnumerable<ChatMessageInfo> GetMessages(GameSession game, int room, int after)
    {
        ChatSave chat = game.Save.Chat;
        int since = Math.Max(after / 2 + chat.Began, game.Now - MaxMessageAge);
        var talk = new SimulatedChat(game, room, [.. GetSpeakers(game, room)]);
        List<ChatMessageInfo> kept = chat.Lines.GetValueOrDefault(room, []);
        IEnumerable<ChatMessageInfo> answers = kept
            .Where(line => IsOwn(game, line) && line.messageTime >= since - SimulatedChat.MaxAnswerDelay).Select(talk.FindAnswer)
            .OfType<ChatMessageInfo>().Where(answer => answer.messageTime <= game.Now);
        // Nobody talks in an alliance before joining it.
        string joining = GetTextKey(AllianceMessage.Joined);
        Dictionary<int, int> joined = kept.Where(line => line.messageText == joining).GroupBy(line => line.sender?.id ?? 0)
            .ToDictionary(news => news.Key, news => news.Max(line => line.messageTime));
        return talk.GetMessages(since, game.Now).Where(line => line.messageTime >= joined.GetValueOrDefault(line.sender!.id))
            .Concat(kept).Concat(answers)
            .Where(line => line.messageId > after)
            .Where(line => line.messageType != MESSAGE_TYPE.MSG_NONE || !chat.Blocked.Contains(line.sender!.id))
            .OrderBy(line => line.messageId).TakeLast(MaxMessagesPerReply);
    }

    private static string GetTextKey(AllianceMessage message) => $"AllianceMessage_{(int)message}";

    /// <summary>Adds new alliance messages to the reply, unless it already contains those of another room.</summary>
    private static void PushAllianceMessages(GameSession game)
    {
        if (game.LastSentAllianceMessageId is not { } heard || game.Envelope.getChatChannelLogsReply != null) return;
        GetChatChannelLogsReply news = GetLog(game, AllianceRoom, heard);
        if (news.messageList.Count > 0) game.Envelope.getChatChannelLogsReply = news;
    }

    /// <summary>Adds alliance news to the alliance's chat room.</summary>
    private static void AddAllianceNews(GameSession game, AllianceMessage message, int userId)
    {
        bool isPlayer = userId == game.Save.User.userId;
        // Don't show the messages of the previous alliance.
        if (isPlayer && message is AllianceMessage.Joined or AllianceMessage.Founded)
            game.Save.Chat.Lines.Remove(AllianceRoom);
        UserSummary? person = isPlayer ? GetPlayerSummary(game) : game.World.Find(userId)?.Summary;
        SaveMessage(game, AllianceRoom, new ChatMessageInfo
        {
            messageType = MESSAGE_TYPE.MSG_ALLIANCE, messageText = GetTextKey(message),
            sender = person, toUser = person,
        });
    }

    private static SendChatMessageReply SendMessage(GameSession game, SendChatMessage request)
    {
        int room = request.channelId, most = game.Save.User.talkAmountTop;
        if (CheckAccess(game, room) is { } refusal) return new() { result = refusal };
        if (string.IsNullOrWhiteSpace(request.message) || request.message.Length > MaxMessageLength)
            return new() { result = RESULT.RESULT_FAIL };
        if (game.GetDailyCount(MessagesKey) >= most) return new() { result = RESULT.CHAT_FAIL_AMOUNT_TOP };
        int last = game.Save.Chat.Lines.Values.SelectMany(lines => lines)
            .Where(line => IsOwn(game, line)).Select(line => line.messageTime).DefaultIfEmpty().Max();
        int wait = last + MinSecondsBetweenMessages - game.Now;
        if (wait is > 0 and <= MinSecondsBetweenMessages) return new() { result = RESULT.CHAT_FAIL_SEND_SOON, banTime = wait };

        game.AddToDailyCount(MessagesKey);
        ChatMessageInfo line = SaveMessage(game, room, new ChatMessageInfo
        {
            messageText = game.Config.ReplaceDirtyWords(request.message), sender = GetPlayerSummary(game),
        });
        return new() { result = RESULT.RESULT_SUCCESS, messageId = line.messageId, talkAmountTop = most };
    }

    private static ChatMessageInfo SaveMessage(GameSession game, int room, ChatMessageInfo line)
    {
        if (!game.Save.Chat.Lines.TryGetValue(room, out List<ChatMessageInfo>? lines)) game.Save.Chat.Lines[room] = lines = [];
        line.messageTime = game.Now;
        // Simulated messages have even IDs, so use odd ones.
        line.messageId = Math.Max(game.Save.Chat.GetIdAt(game.Now) + 1, lines.Count > 0 ? lines[^1].messageId + 2 : 0);
        lines.Add(line);
        if (lines.Count > MaxSavedMessages) lines.RemoveAt(0);
        return line;
    }

    private static bool IsOwn(GameSession game, ChatMessageInfo line) =>
        line.messageType == MESSAGE_TYPE.MSG_NONE && line.sender!.id == game.Save.User.userId;

    private static RESULT? CheckAccess(GameSession game, int room)
    {
        ChatroomListConfig? row = game.Config.ChatroomListConfigs.Value!.Values.FirstOrDefault(row => row.RoomID == room);
        if (row == null || (room == AllianceRoom && game.Save.Alliance.Own == null)) return RESULT.CHAT_FAIL_CHANNEL_NOHAVE;
        return row.ConditionValue > game.Save.User.level ? RESULT.CHAT_FAIL_CHANNEL_LEVEL : null;
    }

    private static IEnumerable<SimulatedPlayer> GetSpeakers(GameSession game, int room)
    {
        if (room == AllianceRoom) return AllianceMembers.GetOthers(game);
        int level = game.Config.ChatroomListConfigs.Value!.Values.First(row => row.RoomID == room).ConditionValue;
        return game.World.Players.Where(one =>
            !one.HasQuit && one.Level >= level && (room != BeginnersRoom || one.Level <= MaxBeginnerLevel));
    }

    private static UserSummary GetPlayerSummary(GameSession game)
    {
        User user = game.Save.User;
        return new UserSummary
        {
            id = user.userId, name = user.nickname, avatar = user.avatar, avatarFrame = user.avatarFrame, level = user.level,
            vip = game.Vip?.VipLevel ?? 0, allianceName = game.Save.Alliance.Own?.allianceName ?? "",
            alliancePower = game.Save.Alliance.Position,
        };
    }
}
