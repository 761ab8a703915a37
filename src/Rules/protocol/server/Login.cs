/*
 * Defines the login reply, the player's profile, and the updates for items, currency, missions and
 * the player. It also holds device quality settings, notifications and system notices. LoginReply
 * and UpdatePlayerReply both carry the User record in field 2, under different names, so one
 * routine can handle the profile from either. DeviceInfoReply, Notification and User don't
 * implement IReply and have no result, so code that works through IReply can't take them.
 */
namespace Server;

public sealed class DeviceInfoReply : Record
{
    /// <summary>
    /// Without an initial value this is 0, QUALITY_LEVEL_DEFAULT, so an unset level can't be told
    /// from one sent as the default.
    /// </summary>
    [Field(1)] public DeviceInfoReply.QUALITY_LEVEL qualityLevel { get; set; }
    [Field(2, ZigZag)] public int lockQuality { get; set; }

    public enum QUALITY_LEVEL
    {
        QUALITY_LEVEL_DEFAULT = 0,
        QUALITY_LEVEL_LOW = 1,
        QUALITY_LEVEL_MIDIUM = 2,
        QUALITY_LEVEL_HIGH = 3,
    }
}

public sealed class UpdateItemReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// One ItemManager in spite of the list in its name, and null until it is set.
    /// </summary>
    [Field(2)] public Common.ItemManager? itemList { get; set; }
}

public sealed class UpdateCurrencyReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.CurrencyManager? currencyManager { get; set; }
}

public sealed class UpdateMissionReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int type { get; set; }
    [Field(3)] public List<Common.Missions> missionList { get; } = [];
    [Field(4, ZigZag)] public int dailyScore { get; set; }
}

public sealed class UpdatePlayerReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Unset profile values hold -1 or "null", so skip those when merging this into a stored
    /// profile, or they overwrite good data.
    /// </summary>
    [Field(2)] public User? userData { get; set; }
}

public sealed class Notification : Record
{
    [Field(1, ZigZag)] public int dailyTask { get; set; }
}

public sealed class LoginReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public User? user { get; set; }
    [Field(3)] public string userZone { get; set; } = "";
    [Field(4)] public string country { get; set; } = "";
}

public sealed class SystemNoticeReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.NOTICE_TYPE noticeType { get; set; }
    [Field(3)] public string noticeTextId { get; set; } = ""; // key of the text
    [Field(4)] public string noticeSender { get; set; } = "";
    [Field(5)] public string noticeInfo { get; set; } = ""; // arguments for the text, separated by colons
}

/// <summary>The player's profile. Values that the server didn't send are -1 or "null".</summary>
public sealed class User : Record
{
    [Field(1)] public int userId { get; set; } = -1;
    /// <summary>
    /// The text "null", not a null reference: a null check passes, so compare with the string
    /// before showing the name.
    /// </summary>
    [Field(2)] public string nickname { get; set; } = "null";
    [Field(3)] public int avatar { get; set; } = -1;
    [Field(4)] public int avatarFrame { get; set; } = -1;
    [Field(5)] public int nationalFlag { get; set; } = -1;
    [Field(6)] public int level { get; set; } = -1;
    [Field(7)] public int exp { get; set; } = -1;
    [Field(8)] public int nicknameUpdateNum { get; set; } = -1;
    [Field(9)] public int language { get; set; } = -1;
    /// <summary>
    /// Numbers 10 and 11 are skipped before this field. The list has no marker for unsent and
    /// simply starts empty.
    /// </summary>
    [Field(12)] public List<Common.avatarFrameUnlockList> avatarFrameUnlockList { get; } = [];
    [Field(13)] public Common.CurrencyManager? currencyManager { get; set; }
    /// <summary>
    /// Plain int here, while cup in the arena replies uses ZigZag; the bytes of one can't be read
    /// as the other.
    /// </summary>
    [Field(14)] public int cup { get; set; } = -1;
    [Field(15)] public int cupHistory { get; set; } = -1;
    [Field(16)] public int rank { get; set; } = -1;
    [Field(17)] public int rankBest { get; set; } = -1;
    [Field(18)] public int skillPointsCd { get; set; } = -1;
    [Field(19)] public int firstpayReward { get; set; } = -1; // -1 not paid yet, 0 reward available, 1 claimed
    /// <summary>
    /// This value and talkAmountTop below start with usable defaults, 5 and 100, rather than -1, so
    /// a test for -1 won't show that they were left out.
    /// </summary>
    [Field(20)] public int chatRefreshTime { get; set; } = 5;
    [Field(21)] public int talkAmountTop { get; set; } = 100;
    [Field(22)] public string newbieHelpConfigId { get; set; } = ""; // progress of the tutorial
}
