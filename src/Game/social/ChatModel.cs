using Client;
using Common;
using Server;

namespace VelkGame;

/// <summary>The rooms of the chat and the alliance's, with all lines that came since the game started.</summary>
public sealed class ChatModel
{
    public const int AllianceRoom = 0;

    private const int TickerLines = 20;

    /// <summary>After so many seconds without a line, the next one gets its date.</summary>
    private const int Silence = 600;

    private const int MostLetters = 140, BytesOfWide = 3;

    private int _room;
    private IDisposable? refreshChatMessage;

    public enum ChatChannel { World, Alliance }

    private static PlayerContext Player => PlayerContext.Instance;
    private static IEnumerable<ChatroomListConfig> Table => ConfigDataMgr.Instance.ChatroomListConfigs.Value?.Values ?? [];

    /// <summary>How many lines the player may write in a day.</summary>
    public int talkAmountTop { get; private set; }

    /// <summary>Seconds from one question for new lines to the next.</summary>
    public int circleTime => Math.Max(PlayerContext.UserBase.ServerData?.chatRefreshTime ?? 0, 1);

    /// <summary>The lines of each room.</summary>
    public Dictionary<int, List<ChatItemData>> ChatItemListDic =>
        field ??= Table.Where(row => row.Type is >= 0 and <= 2).DistinctBy(row => row.RoomID)
            .ToDictionary(row => row.RoomID, _ => new List<ChatItemData>());

    /// <summary>Those whose lines the player doesn't want to see.</summary>
    public List<UserSummary> blackList { get; } = [];

    /// <summary>The tab that the player chose, kept on this machine. It counts only with an alliance.</summary>
    public ChatChannel ChatTab
    {
        get => Player.AllianceModuleData.haveAlliance
            ? (ChatChannel)App.Current.Store.GetInt(PlayerPrefsKey.ChatTab, 0) : ChatChannel.World;
        set => App.Current.Store.SetInt(PlayerPrefsKey.ChatTab, (int)value);
    }

    public int NowChannelId
    {
        get => ChatTab == ChatChannel.Alliance ? AllianceRoom : _room != 0 ? _room : Table.FirstOrDefault()?.RoomID ?? 0;
        set => _room = value;
    }

    /// <summary>The last line of the alliance that the player has seen.</summary>
    public int lastMessageId
    {
        get => App.Current.Store.GetInt(PlayerPrefsKey.AllianceChatRead, -1);
        set => App.Current.Store.SetInt(PlayerPrefsKey.AllianceChatRead, value);
    }

    /// <summary>The rooms that somebody of a level may choose.</summary>
    public static IEnumerable<ChatroomListConfig> RoomsFor(int level) =>
        Table.Where(row => row.Type == 1 || (row.Type == 2 && level >= row.ConditionValue));

    public List<ChatItemData> GetChatListByChannelId(int channelid)
    {
        if (ChatItemListDic.TryGetValue(channelid, out List<ChatItemData>? lines)) return lines;
        Debug.LogError($"channelid={channelid}的频道不存在!");
        return [];
    }

    /// <summary>The number of the last line that somebody said; 0 if nobody did.</summary>
    public int GetMessageIdByChannelId(int channelId) =>
        GetChatListByChannelId(channelId).FindLast(line => line.type != EMChatLine.Date)?.messageId ?? 0;

    /// <summary>Forgets what was said in a room.</summary>
    public void ClearChatListById(int id) => GetChatListByChannelId(id).Clear();

    /// <summary>
    /// Asks for new lines, and for a room again and again. The alliance's come by themselves, so one question is enough there.
    /// </summary>
    public void StartUpdateChatMessage(bool isAlliance)
    {
        CloseUpdateChatMessage();
        GetChatChannelLogs(isAlliance ? AllianceRoom : NowChannelId);
        if (isAlliance) return;
        // When the line dies, a server may know only the last request again: that one had better be the player's.
        refreshChatMessage = App.Current.Every(circleTime, () =>
        {
            if (!NetworkManager.Instance.IsSilent) GetChatChannelLogs(NowChannelId);
        }, Player.Session);
    }

    /// <summary>Asks for the lines of the chosen tab.</summary>
    public void StartUpdateChatMessage() => StartUpdateChatMessage(ChatTab == ChatChannel.Alliance);

    public void CloseUpdateChatMessage() => refreshChatMessage?.Dispose();

    public void GetChatChannelLogs(int channelId) => NetworkManager.Instance.SendProtobufMessage(new()
    {
        getChatChannelLogs = new()
        {
            channelId = channelId, messageId = GetMessageIdByChannelId(channelId), logType = CHAT_LOGS_TYPE.CHAT_LOGS_NEW,
        },
    });

    public void SendChatMessage(int channelId, string message) => NetworkManager.Instance.SendProtobufMessage(
        new() { sendChatMessage = new() { channelId = channelId, message = message } });

    public void SetChatBlacklist(int userId) => NetworkManager.Instance.Send<SetChatBlacklistReply>(
        new ClientMessage { setChatBlacklist = new() { banUserId = userId } },
        _ =>
        {
            StartUpdateChatMessage();
            TipsUtil.OpenTips(Texts.PlayerBlocked);
        }, ServerMessages.Log);

    public void GetChatBlacklist() =>
        NetworkManager.Instance.SendProtobufMessage(
            new() { getChatBlacklist = new() { userId = PlayerContext.UserBase.UserID } });

    public void RemoveChatBlacklist(int userId) => NetworkManager.Instance.Send<RemoveChatBlacklistReply>(
        new ClientMessage { removeChatBlacklist = new() { removeUserId = userId } },
        reply =>
        {
            blackList.RemoveAll(player => player.id == reply.removeUserId);
            StartUpdateChatMessage();
        }, ServerMessages.Log);

    /// <param name="reportOption">Why: 1 to 4.</param>
    public void ReportChatMessage(int userId, int reportOption, int reportMessageId) =>
        NetworkManager.Instance.Send<ReportChatMessageReply>(
        new ClientMessage
        {
            reportChatMessage = new() { reportUserId = userId, reportOption = reportOption, reportMessageId = reportMessageId },
        },
        _ => TipsUtil.OpenTips(Texts.ReportSentThankYou), ServerMessages.Log);

    /// <summary>Adds the new lines of a room, with the date where a while has passed.</summary>
    public void UpdateChatList(GetChatChannelLogsReply reply)
    {
        List<ChatItemData> lines = GetChatListByChannelId(reply.channelId);
        HashSet<int> held = [.. lines.Where(line => line.type != EMChatLine.Date).Select(line => line.messageId)];
        ChatItemData[] news =
        [
            .. reply.messageList.Where(message => held.Add(message.messageId)).OrderBy(message => message.messageId)
                .Select(message => ChatItemData.CreateChatItemData(message, reply.channelId)),
        ];
        foreach (ChatItemData line in news)
        {
            if (lines.Count == 0) lines.Add(ChatItemData.CreateHeadChatItemData(line.messageTime));
            if (lines.Count == 1 || line.messageTime - lines[^1].messageTime > Silence)
                lines.Add(ChatItemData.CreateTimeChatItemData(line.messageTime));
            lines.Add(line);
        }
        EventManager.Brocast(EventNameConstant.EventOnRefreshNowChat);
        if (reply.channelId != AllianceRoom) return;
        Player.AllianceModuleData.Hear(news);
        EventManager.Brocast(EventNameConstant.EventOnUpdateAllianceChat);
    }

    /// <summary>The last lines of the chosen tab, for the strip on the main screen.</summary>
    public List<string> GetLoopChatList() => LastLines(NowChannelId, ChatTab == ChatChannel.Alliance);

    /// <summary>The last lines of the alliance.</summary>
    public List<string> GetLoopChatList2() => LastLines(AllianceRoom, inAlliance: true);

    /// <summary>
    /// The longest beginning that a line has room for: in bytes, or in letters, of which those beyond the Latin ones count three
    /// times. Whichever gives more room counts.
    /// </summary>
    public static string Fit(string text)
    {
        int bytes = 0, letters = 0, end = 0;
        foreach (System.Text.Rune rune in text.EnumerateRunes())
        {
            bytes += rune.Utf8SequenceLength;
            letters += rune.Value < 256 ? 1 : BytesOfWide * rune.Utf16SequenceLength;
            if (Math.Min(bytes, letters) > MostLetters) break;
            end += rune.Utf16SequenceLength;
        }
        return text[..end];
    }

    public void Register()
    {
        ServerMessages.On<LoginReply>(reply => talkAmountTop = reply.user?.talkAmountTop ?? talkAmountTop);
        ServerMessages.On<GetChatChannelLogsReply>(UpdateChatList, _ => { });
        MessagePublisher.Instance.Subscribe<SendChatMessageReply>(TakeAnswer);
        ServerMessages.On<GetChatBlacklistReply>(reply =>
        {
            blackList.Clear();
            blackList.AddRange(reply.chatBlackList);
        });
    }

    private void TakeAnswer(SendChatMessageReply reply)
    {
        switch (reply.result)
        {
            case RESULT.RESULT_SUCCESS:
                talkAmountTop = reply.talkAmountTop;
                if (ChatTab == ChatChannel.World) StartUpdateChatMessage();
                break;
            case RESULT.CHAT_FAIL_AMOUNT_TOP:
                TipsUtil.OpenTips(Texts.ChatLimitReached);
                EventManager.Brocast(EventNameConstant.EventOnChatAmountTop);
                break;
            case RESULT.CHAT_FAIL_SEND_SOON:
                TipsUtil.OpenTips(Words.Of(Texts.ChatAgainIn, reply.banTime));
                EventManager.Brocast(EventNameConstant.EventOnChatSendSoon);
                break;
            default:
                ServerMessages.Show(reply.result);
                break;
        }
    }

    private List<string> LastLines(int room, bool inAlliance) =>
        [.. GetChatListByChannelId(room).Where(line => line.type != EMChatLine.Date).TakeLast(TickerLines)
            .Select(line => line.ForTicker(inAlliance))];
}
