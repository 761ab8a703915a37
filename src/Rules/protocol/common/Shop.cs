/*
 * Describes what players can buy, draw or claim: shop groups with their goods, diamond packs,
 * lucky draws, missions, chests, newbie activities, VIP gifts and activity boxes. ShopGroupList,
 * NewbieActivity, MissionsManager and ActBoxList hold lists of the smaller records, which start
 * empty and are filled through Add. Many states are bare integers whose meaning differs from class
 * to class, so read a status by the rules of its own class.
 */
namespace Common;

public sealed class ShopGroupList : Record
{
    [Field(1, ZigZag)] public int shopId { get; set; }
    [Field(2, ZigZag)] public int vipLevel { get; set; }
    /// <summary>
    /// The property shares the name of its element type; the global:: prefix makes clear that the
    /// type is meant.
    /// </summary>
    [Field(3)] public List<global::Common.ShopItemList> ShopItemList { get; } = [];
    [Field(4, ZigZag)] public int refreshTime { get; set; }
    [Field(5, ZigZag)] public int refreshCount { get; set; } // number of paid refreshes today
}

public sealed class ShopItemList : Record
{
    [Field(1, ZigZag)] public int itemId { get; set; }
    [Field(2)] public string cost { get; set; } = "";
    /// <summary>
    /// This is the share that is paid, not the share taken off: at 7500, a price of 200 becomes 200
    /// * 7500 / 10000 = 150. Multiplying first in int overflows for prices above 214748.
    /// </summary>
    [Field(3, ZigZag)] public int off { get; set; } // price in hundredths of a percent; 10000 is the full price
    [Field(4, ZigZag)] public int itemNum { get; set; } // number of items in a bundle
    /// <summary>
    /// Test for -1 before comparing or subtracting, or an unlimited item looks sold out. A 0 means
    /// that none are left.
    /// </summary>
    [Field(5, ZigZag)] public int maxBuyNum { get; set; } // number of bundles left; -1 if there's no limit
    [Field(6, ZigZag)] public int vipLevel { get; set; }
    [Field(7, ZigZag)] public int itemSort { get; set; }
    [Field(8, ZigZag)] public int PayId { get; set; } // currency
    [Field(9, ZigZag)] public int PayNum { get; set; }
    [Field(10, ZigZag)] public int pvpLevel { get; set; }
    /// <summary>
    /// For example, 3;5 asks for a building of type 3 at level 5.
    /// </summary>
    [Field(11)] public string building { get; set; } = ""; // the building that's required, as type;level
}

public sealed class DiamondShopItemList : Record
{
    [Field(1)] public int payId { get; set; }
    [Field(2)] public PAY_TYPE payType { get; set; }
    [Field(3, ZigZag)] public int payPrice { get; set; }
    [Field(4, ZigZag)] public int platformGoto { get; set; }
    [Field(5, ZigZag)] public int limitTime { get; set; }
    [Field(6, ZigZag)] public int payGet { get; set; }
    [Field(7, ZigZag)] public int extraPayGet { get; set; }
}

public sealed class LuckyDraw : Record
{
    [Field(1, ZigZag)] public int type { get; set; }
    [Field(2, ZigZag)] public int freeNum { get; set; }
    [Field(3, ZigZag)] public int freeCd { get; set; }
    [Field(4)] public LUCKY_DRAW_IS_RED isRed { get; set; }
    [Field(5, ZigZag)] public int num { get; set; }
    [Field(6, ZigZag)] public int sort { get; set; }
    [Field(7, ZigZag)] public int specialCardCd { get; set; }
}

public sealed class LuckyItem : Record
{
    [Field(1, ZigZag)] public int configId { get; set; }
    [Field(2, ZigZag)] public int count { get; set; }
    [Field(3)] public IS_HERO isHero { get; set; }
}

public sealed class Missions : Record
{
    [Field(1, ZigZag)] public int missionId { get; set; } // ID of the mission
    [Field(2, ZigZag)] public int configId { get; set; } // ID of the mission's type
    /// <summary>
    /// Check the mission's type and state before showing this as a count, because an end time would
    /// look like enormous progress.
    /// </summary>
    [Field(3, ZigZag)] public int progress { get; set; } // the progress or, while an alliance mission is running, its end time
    [Field(4, ZigZag)] public int status { get; set; }
    [Field(5, ZigZag)] public int type { get; set; }
}

public sealed class MissionsManager : Record
{
    [Field(1)] public List<Missions> missions { get; } = [];
}

public sealed class Chest : Record
{
    [Field(1, ZigZag)] public int configId { get; set; } // index of the chest
    [Field(2, ZigZag)] public int status { get; set; }
}

public sealed class NewbieActivity : Record
{
    [Field(1, ZigZag)] public int configId { get; set; }
    [Field(2, ZigZag)] public int unLock { get; set; }
    /// <summary>
    /// The three lists share one element type, so an entry doesn't say which list it came from;
    /// keep track of that when passing it on.
    /// </summary>
    [Field(3)] public List<Welfare> welfareList { get; } = [];
    [Field(4)] public List<Welfare> activityList { get; } = [];
    [Field(5)] public List<Welfare> saleList { get; } = [];
}

public sealed class Welfare : Record
{
    [Field(1, ZigZag)] public int instanceId { get; set; }
    [Field(2, ZigZag)] public int configId { get; set; }
    [Field(3, ZigZag)] public int progress { get; set; }
    [Field(4, ZigZag)] public int status { get; set; } // 4 when done
}

public sealed class VipGift : Record
{
    [Field(1, ZigZag)] public int vipLevel { get; set; }
    [Field(2, ZigZag)] public int isLock { get; set; }
    /// <summary>
    /// Three states, so don't treat it as a yes or no: 0, which is also the value when nothing was
    /// set, means that the gift can be claimed.
    /// </summary>
    [Field(3, ZigZag)] public int isReward { get; set; } // free gift: 0 available, 1 claimed, 2 not available
    [Field(4, ZigZag)] public int isBuy { get; set; } // gift for sale, with the same values as isReward
}

public sealed class ActBox : Record
{
    [Field(1, ZigZag)] public int boxId { get; set; }
    [Field(2, ZigZag)] public int boxValue { get; set; }
    /// <summary>
    /// Starts at STATUS_RECEIVE, unlike the RECEIVE_STATUS properties of PveDungeon, which start at
    /// the enum's zero value.
    /// </summary>
    [Field(3)] public RECEIVE_STATUS isReward { get; set; } = RECEIVE_STATUS.STATUS_RECEIVE;
}

public sealed class ActBoxList : Record
{
    [Field(1)] public List<global::Common.ActBox> ActBox { get; } = [];
}

public sealed class PushGiftList : Record
{
    /// <summary>
    /// A long, unlike Item.instanceId and Welfare.instanceId, so storing it in an int can cut off
    /// its upper half.
    /// </summary>
    [Field(1)] public long instanceId { get; set; }
    [Field(2, ZigZag)] public int configId { get; set; }
}
