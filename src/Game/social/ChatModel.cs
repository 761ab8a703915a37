using Client;
using Common;
using Server;

namespace VelkGame;

/// <summary>The chat rooms and the alliance chat, with all messages received since the game started.</summary>
public sealed class ChatModel
{
    public const int AllianceRoom = 0;

    /// <summary>Types of chat rooms.</summary>
    private const int AllianceOnly = 0, PublicRoom = 1, RoomWithMinLevel = 2;

    private const int MaxPreviewMessages = 20;

    /// <summary>A date is shown between messages that are more than this many seconds apart.</summary>
    private const int MaxPause = 600;

    private const int MaxMessageLength = 140, NonLatinLength = 3;

    private int _room;
    private IDisposable? refreshChatMessage;

    public enum ChatChannel { World, Alliance }

    private static PlayerContext Player => PlayerContext.Instance;
    private static IEnumerable<ChatroomListConfig> Table => ConfigDataMgr.Instance.ChatroomListConfigs.Value?.Values ?? [];

    /// <summary>Number of messages the player can send per day.</summary>
    public int talkAmountTop { get; private set; }

    /// <summary>Polling interval for new messages, in seconds.</summary>
    public int circleTime => Math.Max(PlayerContext.UserBase.ServerData?.chatRefreshTime ?? 0, 1);

    /// <summary>Messages by room ID.</summary>
    public Dictionary<int, List<ChatItemData>> ChatItemListDic => field ??= CreateRooms();

    public List<UserSummary> blackList { get; } = [];

    /// <summary>The selected tab, which is saved on this device. Always World if the player has no alliance.</summary>
    public ChatChannel ChatTab
    {
        get
        {
            bool hasAlliance = Player.AllianceModuleData.haveAlliance;
            return hasAlliance ? (ChatChannel)App.Current.Store.GetInt(PlayerPrefsKey.ChatTab, 0) : ChatChannel.World;
        }
        set => App.Current.Store.SetInt(PlayerPrefsKey.ChatTab, (int)value);
    }

    public int NowChannelId
    {
        get
        {
            if (ChatTab == ChatChannel.Alliance) return AllianceRoom;
            if (_room != 0) return _room;

            // Use the first room until the player selects one.
            return Table.FirstOrDefault()?.RoomID ?? 0;
        }
        set => _room = value;
    }

    /// <summary>ID of the last alliance message that the player has seen.</summary>
    public int lastMessageId
    {
        get => App.Current.Store.GetInt(PlayerPrefsKey.AllianceChatRead, -1);
        set => App.Current.Store.SetInt(PlayerPrefsKey.AllianceChatRead, value);
    }

    /// <summary>Returns the chat rooms that a player of a certain level can use.</summary>
    public static IEnumerable<ChatroomListConfig> GetRoomsForLevel(int level) =>
        Table.Where(row => row.Type == PublicRoom || (row.Type == RoomWithMinLevel && level >= row.ConditionValue));

    public List<ChatItemData> GetChatListByChannelId(int channelid)
    {
        if (ChatItemListDic.TryGetValue(channelid, out List<ChatItemData>? lines)) return lines;

        Debug.LogError($"channelid={channelid}的频道不存在!");
        return [];
    }

    /// <summary>Returns the ID of the latest message in a room; 0 if there are none.</summary>
    public int GetMessageIdByChannelId(int channelId) =>
        GetChatListByChannelId(channelId).FindLast(line => line.type != EMChatLine.Date)?.messageId ?? 0;

    public void ClearChatListById(int id) => GetChatListByChannelId(id).Clear();

    /// <summary>
    /// Requests new messages and keeps polling for them. The server pushes alliance messages, so those are only requested once.
    /// </summary>
    public void StartUpdateChatMessage(bool isAlliance)
    {
        CloseUpdateChatMessage();
        GetChatChannelLogs(isAlliance ? AllianceRoom : NowChannelId);
        if (isAlliance) return;

        refreshChatMessage = App.Current.Every(circleTime, PollMessages, Player.Session);
    }

    /// <summary>Requests new messages for the selected tab.</summary>
    public void StartUpdateChatMessage() => StartUpdateChatMessage(ChatTab == ChatChannel.Alliance);

    public void CloseUpdateChatMessage() => refreshChatMessage?.Dispose();

    /// <summary>Requests all messages that are newer than the latest known message in a room.</summary>
    public void GetChatChannelLogs(int channelId)
    {
        var request = new GetChatChannelLogs
        {
            channelId = channelId,
            messageId = GetMessageIdByChannelId(channelId),
            logType = CHAT_LOGS_TYPE.CHAT_LOGS_NEW,
        };
        NetworkManager.Instance.SendProtobufMessage(new() { getChatChannelLogs = request });
    }

    public void SendChatMessage(int channelId, string message) => NetworkManager.Instance.SendProtobufMessage(
        new() { sendChatMessage = new() { channelId = channelId, message = message } });

    public void SetChatBlacklist(int userId) => NetworkManager.Instance.Send<SetChatBlacklistReply>(
        new ClientMessage { setChatBlacklist = new() { banUserId = userId } },
        _ =>
        {
            StartUpdateChatMessage();
            TipsUtil.OpenTips(Texts.PlayerBlocked);
        },
        ServerMessages.LogError);

    public void GetChatBlacklist() => NetworkManager.Instance.SendProtobufMessage(
        new() { getChatBlacklist = new() { userId = PlayerContext.UserBase.UserID } });

    public void RemoveChatBlacklist(int userId) => NetworkManager.Instance.Send<RemoveChatBlacklistReply>(
        new ClientMessage { removeChatBlacklist = new() { removeUserId = userId } },
        reply =>
        {
            blackList.RemoveAll(player => player.id == reply.removeUserId);
            StartUpdateChatMessage();
        },
        ServerMessages.LogError);

    /// <param name="reportOption">The reason, from 1 to 4.</param>
    public void ReportChatMessage(int userId, int reportOption, int reportMessageId)
    {
        var request = new ReportChatMessage
        {
            reportUserId = userId,
            reportOption = reportOption,
            reportMessageId = reportMessageId,
        };
        NetworkManager.Instance.Send<ReportChatMessageReply>(
            new ClientMessage { reportChatMessage = request },
            _ => TipsUtil.OpenTips(Texts.ReportSentThankYou),
            ServerMessages.LogError);
    }

    /// <summary>Adds new messages to a room, with a date after each long pause.</summary>
    public void UpdateChatList(GetChatChannelLogsReply reply)
    {
        List<ChatItemData> lines = GetChatListByChannelId(reply.channelId);
        List<ChatItemData> newLines = GetNewLines(lines, reply);
        foreach (ChatItemData line in newLines)
            AddLine(lines, line);
        EventManager.Brocast(EventNameConstant.EventOnRefreshNowChat);

        if (reply.channelId == AllianceRoom)
        {
            Player.AllianceModuleData.UpdateFromChat(newLines);
            EventManager.Brocast(EventNameConstant.EventOnUpdateAllianceChat);
        }
    }

    /// <summary>Returns the selected tab's latest messages, for the preview on the main screen.</summary>
    public List<string> GetLoopChatList() => GetPreviews(NowChannelId, ChatTab == ChatChannel.Alliance);

    /// <summary>Returns the latest alliance messages, for the preview on the alliance screen.</summary>
    public List<string> GetLoopChatList2() => GetPreviews(AllianceRoom, showRank: true);

    /// <summary>
    /// Cuts off the end of a message that's too long. A message is too long if it exceeds the limit both in UTF-8 bytes and in
    /// characters, where each non-Latin character counts as three.
    /// </summary>
    public static string Truncate(string text)
    {
        int byteCount = 0;
        int characterCount = 0;
        int end = 0;
        foreach (System.Text.Rune rune in text.EnumerateRunes())
        {
            bool isLatin = rune.Value < 256;
            byteCount += rune.Utf8SequenceLength;
            characterCount += isLatin ? 1 : NonLatinLength * rune.Utf16SequenceLength;
            if (byteCount > MaxMessageLength && characterCount > MaxMessageLength) break;

            end += rune.Utf16SequenceLength;
        }
        return text[..end];
    }

    public void Register()
    {
        ServerMessages.On<LoginReply>(reply => talkAmountTop = reply.user?.talkAmountTop ?? talkAmountTop);
        ServerMessages.On<GetChatChannelLogsReply>(UpdateChatList, onFailure: _ => { });
        MessagePublisher.Instance.Subscribe<SendChatMessageReply>(HandleSendReply);
        ServerMessages.On<GetChatBlacklistReply>(reply =>
        {
            blackList.Clear();
            blackList.AddRange(reply.chatBlackList);
        });
    }

    private static Dictionary<int, List<ChatItemData>> CreateRooms()
    {
        var rooms = new Dictionary<int, List<ChatItemData>>();
        foreach (ChatroomListConfig row in Table)
        {
            if (row.Type is AllianceOnly or PublicRoom or RoomWithMinLevel)
                rooms.TryAdd(row.RoomID, []);
        }
        return rooms;
    }

    /// <summary>Returns the messages in a reply that aren't in the room yet, oldest first.</summary>
    private static List<ChatItemData> GetNewLines(List<ChatItemData> lines, GetChatChannelLogsReply reply)
    {
        HashSet<int> knownIds = [.. lines.Where(line => line.type != EMChatLine.Date).Select(line => line.messageId)];
        List<ChatItemData> newLines = [];
        foreach (ChatMessageInfo message in reply.messageList.OrderBy(message => message.messageId))
        {
            bool isNew = knownIds.Add(message.messageId);
            if (isNew)
                newLines.Add(ChatItemData.CreateChatItemData(message, reply.channelId));
        }
        return newLines;
    }

    private void PollMessages()
    {
        // Don't poll while waiting for the reply to another request. If the connection is lost, that request is sent again, and
        // some servers only recognize the duplicate if they haven't received a different request since.
        if (!NetworkManager.Instance.IsAwaitingReply)
            GetChatChannelLogs(NowChannelId);
    }

    /// <summary>
    /// Adds a message to a room. A greeting and a date come before the first message, and another date after each long pause.
    /// </summary>
    private static void AddLine(List<ChatItemData> lines, ChatItemData line)
    {
        bool isFirstMessage = lines.Count == 0;
        bool isAfterPause = !isFirstMessage && line.messageTime - lines[^1].messageTime > MaxPause;
        if (isFirstMessage)
            lines.Add(ChatItemData.CreateHeadChatItemData(line.messageTime));
        if (isFirstMessage || isAfterPause)
            lines.Add(ChatItemData.CreateTimeChatItemData(line.messageTime));
        lines.Add(line);
    }

    private void HandleSendReply(SendChatMessageReply reply)
    {
        switch (reply.result)
        {
            case RESULT.RESULT_SUCCESS:
                talkAmountTop = reply.talkAmountTop;
                // Load the new message. In the alliance chat, the server sends it without being asked.
                if (ChatTab == ChatChannel.World)
                    StartUpdateChatMessage();
                break;
            case RESULT.CHAT_FAIL_AMOUNT_TOP:
                TipsUtil.OpenTips(Texts.ChatLimitReached);
                EventManager.Brocast(EventNameConstant.EventOnChatAmountTop);
                break;
            case RESULT.CHAT_FAIL_SEND_SOON:
                TipsUtil.OpenTips(Localize(Texts.ChatAgainIn, reply.banTime));
                EventManager.Brocast(EventNameConstant.EventOnChatSendSoon);
                break;
            default:
                ServerMessages.ShowError(reply.result);
                break;
        }
    }

    private List<string> GetPreviews(int room, bool showRank)
    {
        IEnumerable<ChatItemData> messages = GetChatListByChannelId(room).Where(line => line.type != EMChatLine.Date);
        return [.. messages.TakeLast(MaxPreviewMessages).Select(message => message.FormatForPreview(showRank))];
    }
}
