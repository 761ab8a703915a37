/*
 * Declares records whose Field attributes give each property a wire number and mark the ones that
 * must be written. A record holds only data; the Field classes find the numbers and defaults by
 * reflection and do the reading and writing. History, pushes and replies deliver a message as
 * message_content with one nested body, while a sender uses a send_ record that nests
 * send_common_message. Changing a number, an enum value or an initial value changes what the other
 * side reads.
 */
namespace ChatMessage;

// Messages for a separate chat server. They aren't used, because the chat goes through the game server.

public enum chat_channel_type
{
    /// <summary>
    /// Enums travel as their int value, so renaming a member is harmless but renumbering one isn't.
    /// The enum fields in these records are Required, so a value of 0, such as this one, is written
    /// explicitly.
    /// </summary>
    world_channel = 0,
    guild_channel = 1,
    personal_channel = 2,
    room_channel = 3,
}

public enum message_type
{
    message_type_text = 0,
    message_type_voice = 1,
    /// <summary>
    /// These values don't follow the order of the bodies in message_content: sys_text is 2 but its
    /// body is field 12, while photo is 3 and its body is field 9. Map them by name, not by an
    /// offset.
    /// </summary>
    message_type_sys_text = 2,
    message_type_photo = 3,
    message_type_mail = 4,
    message_type_coord = 5,
}

public enum message_sender_type
{
    message_sender_normal = 0,
    message_sender_notice = 1,
    message_sender_force_notice = 2,
}

public enum coord_type
{
    plain = 0,
    resource = 1,
    city = 2,
    npc_subcity = 3,
    subcity = 4,
    kingdom = 5,
    monster = 6,
    relic = 7,
    garrison = 8,
}

/// <summary>
/// The bodies in fields 7 to 12 are optional and start as null. Nothing here ties _type to the body
/// that is set, so the code that creates a message must keep the two in step.
/// </summary>
public sealed class message_content : Record
{
    [Field(1, Required)] public message_type _type { get; set; }
    [Field(2, Required)] public ulong _message_id { get; set; }
    [Field(3, Required)] public string? _client_id { get; set; }
    [Field(4, Required)] public ulong _create_time { get; set; }
    [Field(5, Required)] public message_sender_type _sender_type { get; set; }
    [Field(6)] public Common.UserSummary? _sender { get; set; }
    [Field(7)] public text_message? _text { get; set; }
    [Field(8)] public voice_message? _voice { get; set; }
    [Field(9)] public photo_message? _photo { get; set; }
    [Field(10)] public mail_message? _mail { get; set; }
    [Field(11)] public coord_message? _coord { get; set; }
    [Field(12)] public sys_message? _sys { get; set; }
    /// <summary>
    /// Omitted when 0, so a message without this field reads back as 0.
    /// </summary>
    [Field(13)] public uint _deleted { get; set; }
}

public sealed class text_message : Record
{
    /// <summary>
    /// Required can't force out a null string: TextField skips null, but does write an empty string
    /// here. Set a value before sending.
    /// </summary>
    [Field(1, Required)] public string? _text { get; set; }
    [Field(2)] public multi_lan_text? _multi_lan_text { get; set; }
}

public sealed class voice_message : Record
{
    [Field(1, Required)] public string? _url { get; set; }
    [Field(2, Required)] public float _play_time { get; set; }
    /// <summary>
    /// The initial value "" is also the default for the wire: an empty text is omitted, and the
    /// reader keeps "" rather than null.
    /// </summary>
    [Field(3)] public string _text { get; set; } = "";
    [Field(4)] public multi_lan_text? _multi_lan_text { get; set; }
}

public sealed class photo_message : Record
{
    [Field(1, Required)] public string? _url { get; set; }
    [Field(2, Required)] public string? _hashId { get; set; }
    /// <summary>
    /// Both sizes are optional here, so 0 means the same as absent. In send_photo_message they're
    /// Required, and 0 is written.
    /// </summary>
    [Field(3)] public int _width { get; set; }
    [Field(4)] public int _height { get; set; }
}

public sealed class mail_message : Record
{
    [Field(1)] public string _mail_title { get; set; } = "";
    [Field(2)] public string _mail_summary { get; set; } = "";
    [Field(3, Required)] public ulong _mail_id { get; set; }
    [Field(4)] public string _mail_title_format { get; set; } = "";
    [Field(5)] public string _mail_summary_format { get; set; } = "";
}

/// <summary>
/// Numbering starts at 2, so fields 2 to 7 have the same numbers and types as in
/// send_coord_message, where field 1 is the common part. Keep both in step.
/// </summary>
public sealed class coord_message : Record
{
    /// <summary>
    /// Without ZigZag, a negative coordinate is sign-extended to 64 bits and takes ten bytes as a
    /// varint; 0 is still written, because the field is Required.
    /// </summary>
    [Field(2, Required)] public int coord_x { get; set; }
    [Field(3, Required)] public int coord_y { get; set; }
    [Field(4, Required)] public coord_type _type { get; set; }
    [Field(5)] public int _level { get; set; }
    [Field(6)] public string _des { get; set; } = "";
    [Field(7)] public string _format { get; set; } = "";
}

public sealed class sys_message : Record
{
    [Field(1, Required)] public string? _text { get; set; }
    [Field(2)] public Common.UserSummary? _user1 { get; set; }
    [Field(3)] public Common.UserSummary? _user2 { get; set; }
    [Field(4)] public string _subText { get; set; } = "";
}

public sealed class multi_lan_text : Record
{
    [Field(1, Required)] public string? _ori_lan_type { get; set; }
    [Field(2)] public string _multi_lan_text { get; set; } = "";
}

public sealed class chat_history_fecth : Record
{
    [Field(1, Required)] public uint _orientation { get; set; }
    [Field(2, Required)] public ulong _base_message_id { get; set; }
    [Field(3, Required)] public uint _fetch_number { get; set; }
    [Field(4, Required)] public chat_channel_type _channel { get; set; }
    [Field(5, Required)] public uint _session_id { get; set; }
}

/// <summary>
/// Repeats the channel, session and orientation of chat_history_fecth, but under other numbers:
/// _orientation is 1 there and 5 here. The two records can't share a layout.
/// </summary>
public sealed class chat_history_reply : Record
{
    /// <summary>
    /// Has no setter, so a reader must add to this list instead of replacing it. It has to start as
    /// an empty list, not null.
    /// </summary>
    [Field(1)] public List<message_content> _message_list { get; } = [];
    [Field(2, Required)] public ulong _pre_message_id { get; set; }
    [Field(3, Required)] public chat_channel_type _channel { get; set; }
    [Field(4, Required)] public uint _session_id { get; set; }
    [Field(5, Required)] public uint _orientation { get; set; }
}

public sealed class chat_history_whole_fetch : Record
{
    [Field(1, Required)] public ulong _latest_message_id { get; set; }
}

public sealed class chat_history_whole_reply : Record
{
    [Field(1)] public List<chat_list> _chat_list { get; } = [];
}

/// <summary>
/// Holds the messages of one session, identified by _channel and _session_id together.
/// chat_history_whole_reply nests a list of these, so a single reply can cover several sessions.
/// </summary>
public sealed class chat_list : Record
{
    [Field(1, Required)] public chat_channel_type _channel { get; set; }
    [Field(2)] public List<message_content> _message_list { get; } = [];
    [Field(3, Required)] public ulong _pre_message_id { get; set; }
    [Field(4)] public Common.UserSummary? _session_user { get; set; }
    [Field(5, Required)] public uint _session_id { get; set; }
    [Field(6)] public uint _unread_num { get; set; }
}

/// <summary>
/// The part that the send_ records share. Its number isn't the same in each: it's field 2 for text
/// and voice, and field 1 for photo, mail and coordinates.
/// </summary>
public sealed class send_common_message : Record
{
    [Field(1, Required)] public string? _client_id { get; set; }
    [Field(2, Required)] public chat_channel_type _channel { get; set; }
    [Field(3, Required)] public message_sender_type _sender_type { get; set; }
    [Field(4, Required)] public uint _session_id { get; set; }
}

public sealed class send_text_message : Record
{
    [Field(1, Required)] public string? _text { get; set; }
    [Field(2, Required)] public send_common_message? _common_message { get; set; }
    [Field(3)] public multi_lan_text? _multi_lan_text { get; set; }
}

/// <summary>
/// Carries _hashid where voice_message has _url, and numbers the rest differently: _play_time is 3
/// here but 2 there. Copy values by property, never as encoded bytes.
/// </summary>
public sealed class send_voice_message : Record
{
    [Field(1)] public string _text { get; set; } = "";
    [Field(2, Required)] public send_common_message? _common_message { get; set; }
    [Field(3, Required)] public float _play_time { get; set; }
    [Field(4, Required)] public string? _hashid { get; set; }
    [Field(5)] public multi_lan_text? _multi_lan_text { get; set; }
}

public sealed class send_photo_message : Record
{
    [Field(1, Required)] public send_common_message? _common_message { get; set; }
    [Field(2, Required)] public string? _hashid { get; set; }
    [Field(3, Required)] public int _width { get; set; }
    [Field(4, Required)] public int _height { get; set; }
}

/// <summary>
/// The mail fields keep the order of mail_message but are shifted by one to make room for the
/// common part: _mail_id is 4 here and 3 there.
/// </summary>
public sealed class send_mail_message : Record
{
    [Field(1, Required)] public send_common_message? _common_message { get; set; }
    [Field(2)] public string _mail_title { get; set; } = "";
    [Field(3)] public string _mail_summary { get; set; } = "";
    [Field(4, Required)] public ulong _mail_id { get; set; }
    [Field(5)] public string _mail_title_format { get; set; } = "";
    [Field(6)] public string _mail_summary_format { get; set; } = "";
}

public sealed class send_coord_message : Record
{
    [Field(1, Required)] public send_common_message? _common_message { get; set; }
    [Field(2, Required)] public int coord_x { get; set; }
    [Field(3, Required)] public int coord_y { get; set; }
    [Field(4, Required)] public coord_type _type { get; set; }
    [Field(5)] public int _level { get; set; }
    [Field(6)] public string _des { get; set; } = "";
    [Field(7)] public string _format { get; set; } = "";
}

public sealed class send_message_reply : Record
{
    [Field(1, Required)] public string? _client_id { get; set; }
    /// <summary>
    /// Optional, unlike _client_id, so an ID of 0 and a missing ID look the same to the receiver.
    /// </summary>
    [Field(2)] public ulong _message_id { get; set; }
    [Field(3, Required)] public chat_channel_type _channel { get; set; }
    [Field(4, Required)] public uint _session_id { get; set; }
}

public sealed class chat_push : Record
{
    [Field(1, Required)] public chat_channel_type _channel { get; set; }
    [Field(2, Required)] public message_content? _message { get; set; }
    [Field(3, Required)] public uint _session_id { get; set; }
}

/// <summary>
/// Has no _message_id, unlike delete_message, so a receiver has to find the message by channel,
/// session and _client_id.
/// </summary>
public sealed class delete_message_push : Record
{
    [Field(1, Required)] public chat_channel_type _channel { get; set; }
    [Field(2, Required)] public uint _session_id { get; set; }
    [Field(3, Required)] public string? _client_id { get; set; }
}

public sealed class delete_message : Record
{
    [Field(1, Required)] public chat_channel_type _channel { get; set; }
    [Field(2, Required)] public uint _session_id { get; set; }
    [Field(3, Required)] public string? _client_id { get; set; }
    [Field(4, Required)] public ulong _message_id { get; set; }
}

public sealed class mark_read : Record
{
    [Field(1, Required)] public chat_channel_type _channel { get; set; }
    [Field(2, Required)] public uint _session_id { get; set; }
    [Field(3, Required)] public ulong _msg_id { get; set; }
}

/// <summary>
/// Has the same numbers and types as mark_read, so equal values give identical bytes. Only
/// knowledge from outside the record tells the two apart.
/// </summary>
public sealed class mark_read_channel : Record
{
    [Field(1, Required)] public chat_channel_type _channel { get; set; }
    [Field(2, Required)] public uint _session_id { get; set; }
    [Field(3, Required)] public ulong _max_id { get; set; }
}

public sealed class report_message : Record
{
    [Field(1, Required)] public report_message.report_type _type { get; set; }
    [Field(2, Required)] public ulong _message_id { get; set; }
    [Field(3)] public string _comment { get; set; } = "";

    /// <summary>
    /// Nested, so its full name is report_message.report_type. The field that uses it is Required,
    /// so racism, with value 0, is still sent.
    /// </summary>
    public enum report_type
    {
        racism = 0,
        illegal_information = 1,
        pornographic = 2,
        ads = 3,
        rail = 4,
    }
}
