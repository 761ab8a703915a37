using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>The player's chat messages and blocked players.</summary>
public sealed class ChatSave
{
    /// <summary>Unix time that corresponds to the message ID 0.</summary>
    public int Began { get; set; }

    /// <summary>The player's own messages and the alliance's news, by room, oldest first.</summary>
    public Dictionary<int, List<ChatMessageInfo>> Lines { get; set; } = [];

    public HashSet<int> Blocked { get; set; } = [];

    /// <summary>Returns the ID of a message that's sent at the given time. Later messages have higher IDs.</summary>
    public int GetIdAt(int time) => 2 * (time - Began);

    /// <summary>Returns the time at which the message with the given ID was sent.</summary>
    public int GetTimeOf(int messageId) => messageId / 2 + Began;
}

public sealed partial class PlayerSave
{
    public ChatSave Chat { get; set; } = new();
}

public sealed partial class GameSession
{
    /// <summary>
    /// ID of the last alliance message that the client knows; null until the client has requested the alliance chat.
    /// </summary>
    internal int? LastSentAllianceMessageId { get; set; }
}

/// <summary>Runs the chat rooms, where the player talks with simulated players.</summary>
internal static class ChatRules
{
    public const int AllianceRoom = 0;
    private const int BeginnersRoom = 2;

    /// <summary>Level above which players no longer talk in the beginners' room.</summary>
    private const int MaxBeginnerLevel = 15;

    private const int MaxMessageAge = 3 * 3600;
    private const int MinSecondsBetweenMessages = 3;
    private const int MaxMessageLength = 140;
    private const int MaxSavedMessages = 60;
    private const int MaxMessagesPerReply = 50;
    private const int ReportReasonCount = 4;

    /// <summary>
    /// Key for <see cref="GameSession.GetDailyCount"/>, which returns how many messages the player has sent today.
    /// </summary>
    private const string MessagesKey = "chat";

    public static void Register(RuleBook rules)
    {
        rules.OnNewPlayer("chat", game => game.Save.Chat.Began = game.Now - GameSession.SecondsPerDay);
        rules.OnTimePassed(CorrectFutureChatTimes);
        rules.OnPlayerEvent((game, data) =>
        {
            if (data.Event == PlayerEvent.AllianceNews) AddAllianceNews(game, (AllianceMessage)data.Subject, data.Amount);
        });
        rules.AfterRequests(PushAllianceMessages);
        rules.On<GetChatChannelLogs, GetChatChannelLogsReply>((game, request) =>
        {
            GetChatChannelLogsReply reply = GetChatLog(game, request.channelId, (int)request.messageId);
            // This prevents PushAllianceMessages from adding a second log to the same message.
            game.Envelope.getChatChannelLogsReply = reply;
            return reply;
        });
        rules.On<SendChatMessage, SendChatMessageReply>(SendMessage);
        rules.On<SetChatBlacklist, SetChatBlacklistReply>(
            (game, request) => new() { result = BlockPlayer(game, request.banUserId) });
        rules.On<GetChatBlacklist, GetChatBlacklistReply>((game, _) => ListBlockedPlayers(game));
        rules.On<RemoveChatBlacklist, RemoveChatBlacklistReply>(UnblockPlayer);
        rules.On<ReportChatMessage, ReportChatMessageReply>(
            (game, request) => new() { result = CheckMessageReport(game, request) });
    }

    private static void CorrectFutureChatTimes(GameSession game)
    {
        // If the computer's clock was set back, some stored times are in the future. They would hide all new messages.
        ChatSave chat = game.Save.Chat;
        if (chat.Began > game.Now) chat.Began = game.Now - GameSession.SecondsPerDay;
        foreach (List<ChatMessageInfo> messages in chat.Lines.Values)
            messages.RemoveAll(message => message.messageTime > game.Now + MaxMessageAge);
    }

    private static RESULT BlockPlayer(GameSession game, int userId)
    {
        if (userId == game.Save.User.userId) return RESULT.CHAT_FAIL_BLACKLIST_SELF;
        if (game.World.Find(userId) == null) return RESULT.CHAT_FAIL_BLACKLIST_PLAYER;

        bool isNew = game.Save.Chat.Blocked.Add(userId);
        return isNew ? RESULT.RESULT_SUCCESS : RESULT.CHAT_FAIL_BLACKLIST_SAME;
    }

    private static GetChatBlacklistReply ListBlockedPlayers(GameSession game)
    {
        var reply = new GetChatBlacklistReply { result = RESULT.RESULT_SUCCESS };
        IEnumerable<SimulatedPlayer> blocked = game.Save.Chat.Blocked.Select(game.World.Find).OfType<SimulatedPlayer>();
        reply.chatBlackList.AddRange(blocked.Select(player => player.Summary));
        return reply;
    }

    private static RemoveChatBlacklistReply UnblockPlayer(GameSession game, RemoveChatBlacklist request)
    {
        bool wasBlocked = game.Save.Chat.Blocked.Remove(request.removeUserId);
        return new()
        {
            result = wasBlocked ? RESULT.RESULT_SUCCESS : RESULT.CHAT_FAIL_BLACKLIST_PLAYER,
            removeUserId = request.removeUserId,
        };
    }

    private static RESULT CheckMessageReport(GameSession game, ReportChatMessage report)
    {
        if (report.reportUserId == game.Save.User.userId) return RESULT.CHAT_FAIL_REPORT_SELF;
        if (game.World.Find(report.reportUserId) == null) return RESULT.CHAT_FAIL_REPORT_PLAYER;

        bool isReasonValid = report.reportOption is >= 1 and <= ReportReasonCount;
        return isReasonValid ? RESULT.RESULT_SUCCESS : RESULT.CHAT_FAIL_REPORT_OPTION;
    }

    /// <summary>
    /// Returns when a simulated player last wrote in a room that the player can read, or 0 if there's no recent message.
    /// </summary>
    public static int GetLastMessageTime(GameSession game, int userId)
    {
        int lastTime = 0;
        foreach (ChatroomListConfig row in game.Config.ChatroomListConfigs.Value!.Values)
        {
            if (CheckRoomAccess(game, row.RoomID) != RESULT.RESULT_SUCCESS) continue;

            foreach (ChatMessageInfo message in GetRoomMessages(game, row.RoomID, after: 0))
            {
                if (IsWrittenBy(message, userId)) lastTime = Math.Max(lastTime, message.messageTime);
            }
        }
        return lastTime;
    }

    /// <param name="after">ID of the last message that the client knows; 0 if it knows none.</param>
    private static GetChatChannelLogsReply GetChatLog(GameSession game, int room, int after)
    {
        RESULT access = CheckRoomAccess(game, room);
        if (access != RESULT.RESULT_SUCCESS) return new() { result = access, channelId = room };

        var reply = new GetChatChannelLogsReply { result = RESULT.RESULT_SUCCESS, channelId = room };
        reply.messageList.AddRange(GetRoomMessages(game, room, after));
        if (room == AllianceRoom) game.LastSentAllianceMessageId = reply.messageList.LastOrDefault()?.messageId ?? after;
        return reply;
    }

    /// <summary>
    /// Returns the newest messages in a room that follow the given one. Old messages from simulated players are left out, unless
    /// they answer the player.
    /// </summary>
    private static IEnumerable<ChatMessageInfo> GetRoomMessages(GameSession game, int room, int after)
    {
        ChatSave chat = game.Save.Chat;
        List<ChatMessageInfo> saved = chat.Lines.GetValueOrDefault(room, []);
        return GetSimulatedMessages(game, room, saved, since: chat.GetTimeOf(after))
            .Concat(saved)
            .Where(message => message.messageId > after && !IsBlocked(chat, message))
            .OrderBy(message => message.messageId)
            .TakeLast(MaxMessagesPerReply);
    }

    private static IEnumerable<ChatMessageInfo> GetSimulatedMessages(
        GameSession game, int room, List<ChatMessageInfo> saved, int since)
    {
        var chat = new SimulatedChat(game, room, [.. GetPossibleSpeakers(game, room)]);
        int startOfConversation = Math.Max(since, game.Now - MaxMessageAge);
        // Leave out messages that were sent before their authors joined the alliance.
        Dictionary<int, int> joinTimes = GetMemberJoinTimes(saved);
        return chat.GetMessages(startOfConversation, game.Now)
            .Concat(GetAnswersToPlayer(game, chat, saved, since))
            .Where(message => message.messageTime >= joinTimes.GetValueOrDefault(message.sender!.id));
    }

    /// <summary>Returns the answers of simulated players to the player's messages.</summary>
    private static IEnumerable<ChatMessageInfo> GetAnswersToPlayer(
        GameSession game, SimulatedChat chat, List<ChatMessageInfo> saved, int since)
    {
        // Players take a while to answer, so a new answer can belong to a message from shortly before the period.
        int firstMessageTime = since - SimulatedChat.MaxAnswerDelay;
        return saved
            .Where(message => IsOwnMessage(game, message) && message.messageTime >= firstMessageTime)
            .Select(chat.FindAnswer)
            .OfType<ChatMessageInfo>()
            .Where(answer => answer.messageTime <= game.Now);
    }

    /// <summary>
    /// Returns when players joined the alliance, by user ID. The times come from the news in the alliance chat.
    /// </summary>
    private static Dictionary<int, int> GetMemberJoinTimes(List<ChatMessageInfo> messages)
    {
        string joinedText = GetAllianceNewsTextKey(AllianceMessage.Joined);
        var joinTimes = new Dictionary<int, int>();
        foreach (ChatMessageInfo message in messages)
        {
            if (message.messageText != joinedText) continue;

            int userId = message.sender?.id ?? 0;
            joinTimes[userId] = Math.Max(joinTimes.GetValueOrDefault(userId), message.messageTime);
        }
        return joinTimes;
    }

    private static bool IsBlocked(ChatSave chat, ChatMessageInfo message) =>
        message.messageType == MESSAGE_TYPE.MSG_NONE && chat.Blocked.Contains(message.sender!.id);

    private static string GetAllianceNewsTextKey(AllianceMessage message) => $"AllianceMessage_{(int)message}";

    /// <summary>Adds new alliance messages to the reply, unless the reply already contains messages from another room.</summary>
    private static void PushAllianceMessages(GameSession game)
    {
        if (game.LastSentAllianceMessageId == null || game.Envelope.getChatChannelLogsReply != null) return;

        GetChatChannelLogsReply log = GetChatLog(game, AllianceRoom, game.LastSentAllianceMessageId.Value);
        if (log.messageList.Count > 0) game.Envelope.getChatChannelLogsReply = log;
    }

    /// <summary>Adds alliance news to the alliance's chat room.</summary>
    private static void AddAllianceNews(GameSession game, AllianceMessage message, int userId)
    {
        bool isPlayer = userId == game.Save.User.userId;
        bool isNewAlliance = isPlayer && message is (AllianceMessage.Joined or AllianceMessage.Founded);
        // Don't show the messages of the previous alliance.
        if (isNewAlliance) game.Save.Chat.Lines.Remove(AllianceRoom);

        UserSummary? user = isPlayer ? GetPlayerSummary(game) : game.World.Find(userId)?.Summary;
        SaveChatMessage(game, AllianceRoom, new ChatMessageInfo
        {
            messageType = MESSAGE_TYPE.MSG_ALLIANCE,
            messageText = GetAllianceNewsTextKey(message),
            sender = user,
            // The news about the final blow against a Titan names this player instead of the sender.
            toUser = user,
        });
    }

    private static SendChatMessageReply SendMessage(GameSession game, SendChatMessage request)
    {
        int room = request.channelId;
        RESULT access = CheckRoomAccess(game, room);
        if (access != RESULT.RESULT_SUCCESS) return new() { result = access };

        bool isValid = !string.IsNullOrWhiteSpace(request.message) && request.message.Length <= MaxMessageLength;
        if (!isValid) return new() { result = RESULT.RESULT_FAIL };

        int maxMessagesPerDay = game.Save.User.talkAmountTop;
        if (game.GetDailyCount(MessagesKey) >= maxMessagesPerDay) return new() { result = RESULT.CHAT_FAIL_AMOUNT_TOP };

        // If this is negative, the computer's clock was set back, so don't make the player wait.
        int secondsSinceLastMessage = game.Now - GetLastOwnMessageTime(game);
        bool mustWait = secondsSinceLastMessage is >= 0 and < MinSecondsBetweenMessages;
        if (mustWait)
            return new() { result = RESULT.CHAT_FAIL_SEND_SOON, banTime = MinSecondsBetweenMessages - secondsSinceLastMessage };

        game.AddToDailyCount(MessagesKey);
        ChatMessageInfo message = SaveChatMessage(game, room, new ChatMessageInfo
        {
            messageText = game.Config.ReplaceDirtyWords(request.message),
            sender = GetPlayerSummary(game),
        });
        return new() { result = RESULT.RESULT_SUCCESS, messageId = message.messageId, talkAmountTop = maxMessagesPerDay };
    }

    private static int GetLastOwnMessageTime(GameSession game) => game.Save.Chat.Lines.Values
        .SelectMany(messages => messages)
        .Where(message => IsOwnMessage(game, message))
        .Select(message => message.messageTime)
        .DefaultIfEmpty()
        .Max();

    /// <summary>Saves a message with the current time and a new ID.</summary>
    private static ChatMessageInfo SaveChatMessage(GameSession game, int room, ChatMessageInfo message)
    {
        ChatSave chat = game.Save.Chat;
        if (!chat.Lines.TryGetValue(room, out List<ChatMessageInfo>? messages))
        {
            messages = [];
            chat.Lines[room] = messages;
        }

        // Simulated messages have even IDs, so use odd ones. If several messages are sent within a second, their IDs get ahead of
        // the time.
        int minId = messages.Count > 0 ? messages[^1].messageId + 2 : 0;
        message.messageId = Math.Max(chat.GetIdAt(game.Now) + 1, minId);
        message.messageTime = game.Now;
        messages.Add(message);
        if (messages.Count > MaxSavedMessages) messages.RemoveAt(0);
        return message;
    }

    private static bool IsOwnMessage(GameSession game, ChatMessageInfo message) => IsWrittenBy(message, game.Save.User.userId);

    /// <summary>Whether a player wrote a message. Alliance news has a sender, too, but isn't written by anybody.</summary>
    private static bool IsWrittenBy(ChatMessageInfo message, int userId) =>
        message.messageType == MESSAGE_TYPE.MSG_NONE && message.sender!.id == userId;

    /// <summary>Checks whether the player can use a room.</summary>
    private static RESULT CheckRoomAccess(GameSession game, int room)
    {
        ChatroomListConfig? row = game.Config.ChatroomListConfigs.Value!.Values.FirstOrDefault(other => other.RoomID == room);
        bool isMissing = row == null || (room == AllianceRoom && game.Save.Alliance.Own == null);
        if (isMissing) return RESULT.CHAT_FAIL_CHANNEL_NOHAVE;

        int minLevel = row!.ConditionValue;
        return game.Save.User.level >= minLevel ? RESULT.RESULT_SUCCESS : RESULT.CHAT_FAIL_CHANNEL_LEVEL;
    }

    private static IEnumerable<SimulatedPlayer> GetPossibleSpeakers(GameSession game, int room)
    {
        if (room == AllianceRoom) return AllianceMembers.GetOtherMembers(game);

        int minLevel = game.Config.ChatroomListConfigs.Value!.Values.First(row => row.RoomID == room).ConditionValue;
        SimulatedPlayer[] speakers = [.. game.World.Players.Where(player => !player.HasQuit && player.Level >= minLevel)];
        if (room != BeginnersRoom) return speakers;

        // No new players join after the first half year. Once there are no beginners left, the others talk here.
        SimulatedPlayer[] beginners = [.. speakers.Where(player => player.Level <= MaxBeginnerLevel)];
        return beginners.Length > 0 ? beginners : speakers;
    }

    private static UserSummary GetPlayerSummary(GameSession game)
    {
        User user = game.Save.User;
        return new UserSummary
        {
            id = user.userId,
            name = user.nickname,
            avatar = user.avatar,
            avatarFrame = user.avatarFrame,
            level = user.level,
            vip = game.Vip?.VipLevel ?? 0,
            allianceName = game.Save.Alliance.Own?.allianceName ?? "",
            alliancePower = game.Save.Alliance.Position,
        };
    }
}
