using Common;

namespace VelkGame;

/// <summary>Type of a chat entry, which determines its layout.</summary>
public enum EMChatLine { Other, Own, Date, News, Ranking }

/// <summary>A chat message or date separator, ready for display.</summary>
public sealed class ChatItemData
{
    private const string Green = "18e558", Blue = "32cefe", Gray = "98976e", SystemColor = "d1c186";

    private static readonly string wideGap = new(' ', 15);

    public EMChatLine type { get; private init; }

    /// <summary>The sender's user ID; 0 if there's no sender.</summary>
    public int userId { get; private init; }

    /// <summary>The server's message ID; 0 for dates.</summary>
    public int messageId { get; private init; }

    /// <summary>Server time at which the message was sent, in Unix seconds.</summary>
    public long messageTime { get; private init; }

    public int avatar { get; private init; }
    public int avatarFrame { get; private init; }
    public int playerLv { get; private init; }

    /// <summary>The sender's rank in the alliance, such as "Deputy".</summary>
    public string alliancePower { get; private init; } = "";
    public string allianceName { get; private init; } = "";
    public string palyerName { get; private init; } = "";

    /// <summary>The sender's alliance or rank, followed by their name, such as "[Ravens] Jarl". Contains markup.</summary>
    public string titleStr { get; private init; } = "";

    /// <summary>The message text. Contains markup unless a player wrote it.</summary>
    public string chatMessage { get; private init; } = "";

    /// <summary>The first column of a ranking; empty for other messages.</summary>
    public string rankMessage1 { get; private init; } = "";

    /// <summary>The second column of a ranking; empty for other messages.</summary>
    public string rankMessage2 { get; private init; } = "";

    /// <summary>The alliance event that the message announces, if any.</summary>
    public AllianceMessage AllianceEvent { get; private init; }

    /// <summary>Whether a player wrote the message.</summary>
    public bool IsWrittenByPlayer => type is EMChatLine.Other or EMChatLine.Own;

    public static ChatItemData CreateChatItemData(ChatMessageInfo message, int channel)
    {
        UserSummary sender = message.sender ?? new();
        string position = AllianceModuleData.getPositionByPowerLevel(sender.alliancePower);
        // The tag before a name is the sender's rank in the alliance chat, and the sender's alliance everywhere else.
        string tag = channel == ChatModel.AllianceRoom ? position : sender.allianceName;
        AllianceMessage allianceEvent = GetAllianceEvent(message);
        (string firstColumn, string secondColumn) = SplitRanking(message);

        return new ChatItemData
        {
            type = GetLineType(message.messageType, sender.id),
            messageId = message.messageId,
            messageTime = message.messageTime,
            userId = sender.id,
            avatar = sender.avatar,
            avatarFrame = sender.avatarFrame,
            playerLv = sender.level,
            palyerName = sender.name,
            allianceName = sender.allianceName,
            alliancePower = position,
            titleStr = FormatTag(tag) + Markup.Escape(sender.name),
            chatMessage = FormatMessage(message, allianceEvent),
            rankMessage1 = firstColumn,
            rankMessage2 = secondColumn,
            AllianceEvent = allianceEvent,
        };
    }

    /// <summary>Creates a date separator.</summary>
    public static ChatItemData CreateTimeChatItemData(long time) => new()
    {
        type = EMChatLine.Date,
        messageTime = time,
        chatMessage = Localize("-- {0} --", TimeUtils.GetDate(time, Texts.DayAndTime)),
    };

    /// <summary>Creates the greeting that's shown above the first message in a chat room.</summary>
    public static ChatItemData CreateHeadChatItemData(long time) =>
        new() { type = EMChatLine.Date, messageTime = time, chatMessage = Texts.ChatGreeting };

    /// <summary>Colors the player's own name green and all other names blue.</summary>
    public static string PlayerNameAddColor(string name)
    {
        if (name == "") return "";

        bool isOwn = name == PlayerContext.UserBase.Nickname;
        return ColorUtil.AddColorF(Markup.Escape(name), isOwn ? Green : Blue);
    }

    /// <summary>Formats the message for chat previews, such as the one on the main screen.</summary>
    /// <param name="showRank">Whether to show the sender's rank in the alliance instead of the alliance's name.</param>
    public string FormatForPreview(bool showRank)
    {
        if (!IsWrittenByPlayer)
        {
            string prefix = ColorUtil.AddColorF($"{Localize(Texts.System)}: ", SystemColor);
            return prefix + chatMessage;
        }

        string tag = showRank ? alliancePower : allianceName;
        string nameColor = type == EMChatLine.Own ? Green : Blue;
        string name = ColorUtil.AddColorF($"{Markup.Escape(palyerName)}: ", nameColor);
        return FormatTag(tag) + name + Markup.Escape(chatMessage);
    }

    private static EMChatLine GetLineType(MESSAGE_TYPE messageType, int senderId)
    {
        if (messageType == MESSAGE_TYPE.MSG_RANK) return EMChatLine.Ranking;
        if (messageType != MESSAGE_TYPE.MSG_NONE) return EMChatLine.News;
        return senderId == PlayerContext.UserBase.UserID ? EMChatLine.Own : EMChatLine.Other;
    }

    private static string FormatMessage(ChatMessageInfo message, AllianceMessage allianceEvent) => message.messageType switch
    {
        MESSAGE_TYPE.MSG_ALLIANCE => FormatAllianceMessage(allianceEvent, message),
        MESSAGE_TYPE.MSG_RANK => message.messageText.Replace("\\r\\n", "\n").Replace("&nbsp", wideGap),
        // Remove line breaks, which could be used to fake messages from others.
        MESSAGE_TYPE.MSG_NONE => message.messageText.ReplaceLineEndings(" "),
        _ => message.messageText,
    };

    private static string FormatTag(string tag) =>
        string.IsNullOrWhiteSpace(tag) ? "" : ColorUtil.AddColorF(Markup.Escape($"[{tag}] "), Gray);

    /// <summary>
    /// Returns the alliance event that a message announces, if any. The text of such a message is a key like
    /// "AllianceMessage_12".
    /// </summary>
    private static AllianceMessage GetAllianceEvent(ChatMessageInfo message)
    {
        if (message.messageType != MESSAGE_TYPE.MSG_ALLIANCE) return AllianceMessage.None;

        bool hasNumber = int.TryParse(message.messageText.Replace("AllianceMessage_", ""), out int number);
        return hasNumber ? (AllianceMessage)number : AllianceMessage.None;
    }

    private static string FormatAllianceMessage(AllianceMessage allianceEvent, ChatMessageInfo message)
    {
        string key = $"AllianceMessage_{(int)allianceEvent:00}";
        LocalizationManager texts = LocalizationManager.Instance;
        if (!texts.HasKey(key)) return "";

        string name = PlayerNameAddColor(message.sender?.name ?? "");
        switch (allianceEvent)
        {
            case AllianceMessage.FinalBlow:
                UserSummary winner = message.toUser ?? new();
                return texts.Format(key, Markup.Escape(winner.allianceName), PlayerNameAddColor(winner.name));
            case AllianceMessage.Gift:
                // The data contains the gift's name and an item with its amount, such as "Horn|2;500".
                string[] gift = message.messageData.Split('|');
                if (gift.Length != 2) return "";

                string giftName = ColorUtil.AddColorF(Markup.Escape(gift[0]), Green);
                int itemCount = CityUtil.GetFirstIntInt(gift[1]).m_Value;
                return texts.Format(key, name, giftName, $"+{itemCount}");
            default:
                return texts.Format(key, name);
        }
    }

    /// <summary>
    /// Splits the ranking in a message into two columns. Both are empty if the message doesn't contain a ranking.
    /// </summary>
    private static (string First, string Second) SplitRanking(ChatMessageInfo message)
    {
        if (message.messageType != MESSAGE_TYPE.MSG_RANK) return ("", "");

        List<string> firstColumn = [];
        List<string> secondColumn = [];
        // The server writes the line breaks between rows as "\r\n" with backslashes, and the gaps between columns as "&nbsp".
        string text = message.messageText.Replace("\\r\\n", "\n").Replace("&nbsp", "&");
        foreach (string row in text.Split('\n'))
        {
            if (row == "") continue;

            string[] cells = row.Split('&');
            firstColumn.Add(cells[0]);
            secondColumn.Add(cells.Length > 1 ? cells[1] : "");
        }
        return (string.Join('\n', firstColumn), string.Join('\n', secondColumn));
    }
}
