using Common;

namespace VelkGame;

/// <summary>Type of a chat entry, which determines its layout.</summary>
public enum EMChatLine { Other, Own, Date, News, Ranking }

/// <summary>A chat message or date separator, ready for display.</summary>
public sealed class ChatItemData
{
    private const string Green = "18e558", Blue = "32cefe", Gray = "98976e";

    private static readonly string wideGap = new(' ', 15);

    public EMChatLine type { get; private init; }

    /// <summary>The sender's user ID; 0 if there's no sender.</summary>
    public int userId { get; private init; }

    /// <summary>The server's message ID; 0 for dates.</summary>
    public int messageId { get; private init; }

    /// <summary>Server time in Unix seconds.</summary>
    public long messageTime { get; private init; }

    public int avatar { get; private init; }
    public int avatarFrame { get; private init; }
    public int playerLv { get; private init; }

    /// <summary>The sender's rank in the alliance, such as "Deputy".</summary>
    public string alliancePower { get; private init; } = "";
    public string allianceName { get; private init; } = "";
    public string palyerName { get; private init; } = "";

    /// <summary>Header of another player's message, with markup.</summary>
    public string titleStr { get; private init; } = "";

    /// <summary>The message text. Contains markup unless a player wrote it.</summary>
    public string chatMessage { get; private init; } = "";

    /// <summary>The two columns of a ranking.</summary>
    public string rankMessage1 { get; private init; } = "";
    public string rankMessage2 { get; private init; } = "";

    /// <summary>The alliance event that the message announces, if any.</summary>
    public AllianceMessage AllianceNews { get; private init; }

    /// <summary>Whether a player wrote the message.</summary>
    public bool IsTalk => type is EMChatLine.Other or EMChatLine.Own;

    public static ChatItemData CreateChatItemData(ChatMessageInfo message, int channel)
    {
        UserSummary sender = message.sender ?? new();
        string position = AllianceModuleData.getPositionByPowerLevel(sender.alliancePower);
        string group = channel == ChatModel.AllianceRoom ? position : sender.allianceName;
        var news = (AllianceMessage)(message.messageType == MESSAGE_TYPE.MSG_ALLIANCE ? ParseAllianceMessageNumber(message) : 0);
        (string first, string second) = message.messageType == MESSAGE_TYPE.MSG_RANK ? SplitRows(message.messageText) : ("", "");
        return new ChatItemData
        {
            type = message.messageType switch
            {
                MESSAGE_TYPE.MSG_NONE => sender.id == PlayerContext.UserBase.UserID ? EMChatLine.Own : EMChatLine.Other,
                MESSAGE_TYPE.MSG_RANK => EMChatLine.Ranking,
                _ => EMChatLine.News,
            },
            userId = sender.id, messageId = message.messageId, messageTime = message.messageTime,
            avatar = sender.avatar, avatarFrame = sender.avatarFrame, playerLv = sender.level,
            alliancePower = position, allianceName = sender.allianceName, palyerName = sender.name,
            titleStr = FormatTag(group) + Markup.Escape(sender.name),
            chatMessage = message.messageType switch
            {
                MESSAGE_TYPE.MSG_ALLIANCE => FormatAllianceMessage(news, message),
                MESSAGE_TYPE.MSG_RANK => message.messageText.Replace("\\r\\n", "\n").Replace("&nbsp", wideGap),
                // Remove line breaks, which could be used to fake messages from others.
                MESSAGE_TYPE.MSG_NONE => message.messageText.ReplaceLineEndings(" "),
                _ => message.messageText,
            },
            rankMessage1 = first, rankMessage2 = second, AllianceNews = news,
        };
    }

    /// <summary>Creates a date separator.</summary>
    public static ChatItemData CreateTimeChatItemData(long time) => new()
    {
        type = EMChatLine.Date, messageTime = time,
        chatMessage = Localize("-- {0} --", TimeUtils.GetDate(time, Texts.DayAndTime)),
    };

    /// <summary>Creates the greeting at the top of a room.</summary>
    public static ChatItemData CreateHeadChatItemData(long time) =>
        new() { type = EMChatLine.Date, messageTime = time, chatMessage = Texts.ChatGreeting };

    /// <summary>Colors a name green if it's the player's own, blue otherwise.</summary>
    public static string PlayerNameAddColor(string name) => name == "" ? ""
        : ColorUtil.AddColorF(Markup.Escape(name), name == PlayerContext.UserBase.Nickname ? Green : Blue);

    /// <summary>Formats the message for chat previews, such as the one on the main screen.</summary>
    /// <param name="showRank">Whether to show the sender's rank in the alliance instead of the alliance's name.</param>
    public string FormatForPreview(bool showRank)
    {
        string system = Localize(Texts.System);
        if (!IsTalk) return $"{ColorUtil.AddColorF(system + ": ", "d1c186")}{chatMessage}";
        string name = ColorUtil.AddColorF(Markup.Escape(palyerName) + ": ", type == EMChatLine.Own ? Green : Blue);
        return FormatTag(showRank ? alliancePower : allianceName) + name + Markup.Escape(chatMessage);
    }

    private static string FormatTag(string group) =>
        string.IsNullOrWhiteSpace(group) ? "" : ColorUtil.AddColorF(Markup.Escape($"[{group}] "), Gray);

    /// <summary>Returns the number at the end of a text key such as "AllianceMessage_12"; 0 if there is none.</summary>
    private static int ParseAllianceMessageNumber(ChatMessageInfo message) =>
        int.TryParse(message.messageText.Replace("AllianceMessage_", ""), out int number) ? number : 0;

    private static string FormatAllianceMessage(AllianceMessage news, ChatMessageInfo message)
    {
        string key = $"AllianceMessage_{(int)news:00}";
        LocalizationManager texts = LocalizationManager.Instance;
        if (!texts.HasKey(key)) return "";
        string name = PlayerNameAddColor(message.sender?.name ?? "");
        switch (news)
        {
            case AllianceMessage.FinalBlow:
                UserSummary hero = message.toUser ?? new();
                return texts.Format(key, Markup.Escape(hero.allianceName), PlayerNameAddColor(hero.name));
            case AllianceMessage.Gift when message.messageData.Split('|') is [var gift, var item]:
                return texts.Format(
                    key, name, ColorUtil.AddColorF(Markup.Escape(gift), Green), $"+{CityUtil.GetFirstIntInt(item).m_Value}");
            case AllianceMessage.Gift:
                return "";
            default:
                return texts.Format(key, name);
        }
    }

    /// <summary>Splits the rows of a ranking into two columns.</summary>
    private static (string First, string Second) SplitRows(string text)
    {
        string[][] rows =
        [
            .. from row in text.Replace("\\r\\n", "\n").Replace("&nbsp", "&").Split('\n')
               where row != ""
               select row.Split('&'),
        ];
        return (
            string.Join('\n', rows.Select(row => row[0])),
            string.Join('\n', rows.Select(row => row.ElementAtOrDefault(1) ?? "")));
    }
}
