/*
 * Defines the replies for chat: reading a channel's log, sending and reporting messages, and
 * keeping the blacklist. The classes are plain data with a Common.RESULT in field 1. Set and
 * report replies return that result alone, so the caller must already know whom or what it asked
 * about.
 */
namespace Server;

public sealed class GetChatChannelLogsReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int channelId { get; set; }
    [Field(3, ZigZag)] public int channelType { get; set; }
    [Field(4)] public List<Common.ChatMessageInfo> messageList { get; } = [];
    [Field(5, ZigZag)] public int nextTime { get; set; }
    [Field(6)] public Common.CHAT_LOGS_TYPE logType { get; set; }
}

public sealed class SendChatMessageReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// A long, unlike the int IDs beside it; storing it in an int could cut off large values.
    /// </summary>
    [Field(2, ZigZag)] public long messageId { get; set; }
    /// <summary>
    /// Starts at 100, the same default as User.talkAmountTop, so change both together.
    /// </summary>
    [Field(3)] public int talkAmountTop { get; set; } = 100;
    [Field(4)] public int banTime { get; set; }
}

public sealed class SetChatBlacklistReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}

public sealed class GetChatBlacklistReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.UserSummary> chatBlackList { get; } = [];
}

public sealed class RemoveChatBlacklistReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int removeUserId { get; set; }
}

public sealed class ReportChatMessageReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}
