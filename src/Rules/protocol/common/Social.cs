/*
 * Carries what players see of each other and of the game's messages: mail, chat, rankings and the
 * log of PvP battles. Chat messages and battle logs embed a UserSummary for the people involved,
 * while RankList has its own flat copy of such details. Several values are packed into strings in
 * Mail and must be parsed before use.
 */
namespace Common;

public sealed class Mail : Record
{
    [Field(1, ZigZag)] public int mailId { get; set; }
    [Field(2)] public MAIL_TYPE mailType { get; set; } = MAIL_TYPE.MAIL_TYPE_SYSTEM;
    /// <summary>
    /// Tells how to read title and text: with MAIL_TEMPLATE, which is also the default, they hold
    /// arguments for the template in templateId.
    /// </summary>
    [Field(3)] public MAIL_CLASS mailClass { get; set; } = MAIL_CLASS.MAIL_TEMPLATE;
    [Field(4, ZigZag)] public int templateId { get; set; }
    [Field(5)] public READ_STATUS isRead { get; set; }
    [Field(6)] public RECEIVE_STATUS isReward { get; set; }
    [Field(7, ZigZag)] public int dateline { get; set; }
    [Field(8)] public string title { get; set; } = ""; // the title, or the arguments for the template's title
    [Field(9)] public string author { get; set; } = "";
    [Field(10)] public string text { get; set; } = ""; // the text, or the arguments for the template's text
    /// <summary>
    /// For example, 101;5|102;1 stands for 5 of item 101 and 1 of item 102. Split at the bar first,
    /// then at the semicolon.
    /// </summary>
    [Field(11)] public string itemList { get; set; } = ""; // id;count|id;count
    /// <summary>
    /// Unlike dateline, this is a string. Parse it before comparing, because as text 9 sorts after
    /// 10.
    /// </summary>
    [Field(12)] public string delTime { get; set; } = ""; // Unix time
}

public sealed class MailSummary : Record
{
    /// <summary>
    /// Spelled with a small i, unlike Mail.mailId, which matters to code that looks up properties
    /// by name.
    /// </summary>
    [Field(1, ZigZag)] public int mailid { get; set; }
    [Field(2)] public MAIL_TYPE mailType { get; set; } = MAIL_TYPE.MAIL_TYPE_SYSTEM;
}

public sealed class ChatMessageInfo : Record
{
    [Field(1, ZigZag)] public int messageId { get; set; }
    [Field(2)] public string messageText { get; set; } = "";
    [Field(3)] public MESSAGE_TYPE messageType { get; set; }
    [Field(4, ZigZag)] public int messageTime { get; set; }
    [Field(5)] public UserSummary? sender { get; set; }
    /// <summary>
    /// Null until it is set, as is sender, so check both before reading a name.
    /// </summary>
    [Field(6)] public UserSummary? toUser { get; set; }
    [Field(7)] public string messageData { get; set; } = "";
}

public sealed class RankList : Record
{
    [Field(1, ZigZag)] public int rank { get; set; }
    [Field(2)] public string playerName { get; set; } = "";
    [Field(3, ZigZag)] public int playerLevel { get; set; }
    [Field(4)] public string allianceName { get; set; } = "";
    [Field(5, ZigZag)] public int cupPoint { get; set; }
    [Field(6, ZigZag)] public int rankChange { get; set; }
    [Field(7, ZigZag)] public int flagId { get; set; }
    [Field(8, ZigZag)] public int LastRank { get; set; }
    [Field(9, ZigZag)] public int LastCupPoint { get; set; }
    [Field(10, ZigZag)] public int BastRank { get; set; }
    [Field(11, ZigZag)] public int BastCupPoint { get; set; }
    [Field(12, ZigZag)] public int playerAvatar { get; set; }
    [Field(13, ZigZag)] public int playerAvatarFrame { get; set; }
    [Field(14, ZigZag)] public int userId { get; set; }
}

public sealed class PvpLog : Record
{
    [Field(1)] public UserSummary? UserInfo { get; set; }
    /// <summary>
    /// ZigZag keeps small negative amounts short: -12 is encoded as 23, and 12 as 24.
    /// </summary>
    [Field(2, ZigZag)] public int addCup { get; set; }
    [Field(3, ZigZag)] public int addFood { get; set; }
    [Field(4, ZigZag)] public int addPvpMoney { get; set; }
    [Field(5, ZigZag)] public int addOre { get; set; }
    [Field(6, ZigZag)] public int isWin { get; set; }
    [Field(7, ZigZag)] public int isAttack { get; set; } // 1 if the player was the attacker
    [Field(8, ZigZag)] public int isRevenge { get; set; }
    [Field(9, ZigZag)] public int createtime { get; set; }
    [Field(10, ZigZag)] public int pvpId { get; set; }
    [Field(11, ZigZag)] public int isShowRevenge { get; set; }
}
