namespace Client;

public sealed class SetNickname : Record
{
    [Field(1)] public string nickname { get; set; } = "";
}

public sealed class SetAvatar : Record
{
    [Field(1)] public int avatarId { get; set; }
}

public sealed class SetAvatarFrame : Record
{
    [Field(1, ZigZag)] public int avatarFrameId { get; set; }
}

public sealed class SetNationalFlag : Record
{
    [Field(1)] public int flagId { get; set; } // the row's value in the column "Sort", not its ID
}

public sealed class SetLanguage : Record
{
    [Field(1, ZigZag)] public int languageId { get; set; } // the row's value in the column "Sort", not its ID
}

public sealed class GetPlayerInfo : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
    [Field(2, ZigZag)] public int isRobot { get; set; } // 1 for a simulated opponent in the arena
}

public sealed class PlayerInfo : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class GetVigorPoint : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class GetServiceConf : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class BuySkillPoint : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class EasyBuy : Record
{
    [Field(1)] public Common.EASY_BUY_TYPE type { get; set; }
}

public sealed class EasyBuyInfo : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class GetFirstPayReward : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class SetNewbieHelp : Record
{
    [Field(1)] public string configId { get; set; } = ""; // progress of the tutorial
}

public sealed class GetItemList : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class UseItem : Record
{
    [Field(1, ZigZag)] public int itemId { get; set; } // ID of the stack, not of the type of item
    [Field(2, ZigZag)] public int itemNum { get; set; }
}

public sealed class SellItem : Record
{
    [Field(1, ZigZag)] public int itemId { get; set; } // ID of the stack, not of the type of item
    [Field(2, ZigZag)] public int itemNum { get; set; }
}

/// <summary>Requests the player's VIP level. Despite its name, this doesn't change anything.</summary>
public sealed class SetVipInfo : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class SetVipExp : Record
{
    [Field(1, ZigZag)] public int instanceId { get; set; }
    [Field(2, ZigZag | Required)] public int configId { get; set; }
    [Field(3, ZigZag | Required)] public int count { get; set; } // 0 to buy an item and use it immediately
}

public sealed class GetVipDailyGift : Record
{
    [Field(1, ZigZag)] public int vipLevel { get; set; }
}

public sealed class GetVipLevelGift : Record
{
    [Field(1, ZigZag)] public int vipLevel { get; set; }
}
