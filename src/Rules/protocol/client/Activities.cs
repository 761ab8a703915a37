/*
 * Defines the client's requests for activities, rewards and chat. The classes contain only data:
 * RecordType finds the properties through reflection, and the Field attributes decide how they are
 * stored. A number identifies its property in the wire format, so changing it breaks
 * compatibility, while renaming a property only affects ProtocolSerializer.ConvertTo, which
 * matches names.
 */
namespace Client;

public sealed class GetNewbieActivityData : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class GetNewbieActivityReward : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class GetDaysActivityReward : Record
{
    [Field(1, ZigZag)] public int instanceId { get; set; }
}

public sealed class SetDaysSale : Record
{
    [Field(1, ZigZag)] public int instanceId { get; set; }
}

public sealed class GetChatChannelLogs : Record
{
    /// <summary>
    /// Since 0 is the default, a message to the alliance's chat or a request for its logs contains
    /// no channel, and a missing channel is read as the alliance's.
    /// </summary>
    [Field(1, ZigZag)] public int channelId { get; set; } // 0 for the alliance's chat
    /// <summary>
    /// A long, like reportMessageId below, while the IDs of users and channels are int.
    /// </summary>
    [Field(2, ZigZag)] public long messageId { get; set; } // ID of the last message that the client has
    [Field(3)] public Common.CHAT_LOGS_TYPE logType { get; set; }
}

public sealed class SendChatMessage : Record
{
    [Field(1, ZigZag)] public int channelId { get; set; }
    [Field(2)] public string message { get; set; } = "";
}

public sealed class SetChatBlacklist : Record
{
    [Field(1, ZigZag)] public int banUserId { get; set; }
}

public sealed class GetChatBlacklist : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class RemoveChatBlacklist : Record
{
    [Field(1, ZigZag)] public int removeUserId { get; set; }
}

public sealed class ReportChatMessage : Record
{
    [Field(1, ZigZag)] public int reportUserId { get; set; }
    [Field(2, ZigZag)] public int reportOption { get; set; } // 1 spam, 2 inappropriate content, 3 harassment, 4 anything else
    [Field(3, ZigZag)] public long reportMessageId { get; set; }
}

public sealed class GetActivityCheckInStatus : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class GetActivityCheckInReward : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class GetActivityGodsStatus : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class GetActivityGodsReward : Record
{
    /// <summary>
    /// The initial value also defines what is omitted: GOD_SUN isn't written, and a missing field
    /// is read as GOD_SUN. Changing it would change the meaning of messages without this field.
    /// </summary>
    [Field(1)] public Common.ACT_GOD_TYPE godType { get; set; } = Common.ACT_GOD_TYPE.GOD_SUN;
}

public sealed class GetActivityContractStatus : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class GetActivityContractReward : Record
{
    /// <summary>
    /// CONTRACT_ELF is never written, because it's the value in a new message. A missing field
    /// therefore means CONTRACT_ELF.
    /// </summary>
    [Field(1)] public Common.ACT_CONTRACT_TYPE contractType { get; set; } = Common.ACT_CONTRACT_TYPE.CONTRACT_ELF;
}

public sealed class GetActivityDiamondStatus : Record
{
    [Field(1)] public Common.ACT_BOX_TYPE boxType { get; set; } = Common.ACT_BOX_TYPE.KINGS_BOX;
}

public sealed class GetActivityDiamondReward : Record
{
    /// <summary>
    /// Must have the same default as the reader on the other side, because KINGS_BOX is expressed
    /// by omitting the field.
    /// </summary>
    [Field(1)] public Common.ACT_BOX_TYPE boxType { get; set; } = Common.ACT_BOX_TYPE.KINGS_BOX;
    [Field(2, ZigZag)] public int boxId { get; set; }
}

public sealed class GetCdkeyReward : Record
{
    [Field(1)] public string cdkey { get; set; } = "";
}

public sealed class GetUrlReward : Record
{
    [Field(1)] public string urlType { get; set; } = ""; // "FB" or "Survey"
    [Field(2)] public Common.URL_ACT urlAct { get; set; }
}
