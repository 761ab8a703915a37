/*
 * Defines plain row types for lucky draws, shops and their items, VIP levels, gift offers and
 * payment entries. The types only store values: no method here rolls a draw, applies a discount or
 * joins an item to its shop. Links between them are plain numbers or text, so the compiler won't
 * notice when one points to a row that doesn't exist. Numbers start at 0 and text starts empty,
 * which lets a partly filled row be read without null checks as long as nobody assigns null.
 */
namespace VelkGame;

public class LuckyDrawConfig
{
    public int ID { get; set; }
    public int Type { get; set; }
    public int Sort { get; set; }
    public int Element { get; set; }
    public int Value { get; set; }
    public string Banner { get; set; } = "";
    public string BannerEffect { get; set; } = "";
    public string Name { get; set; } = "";
    public string Describe { get; set; } = "";
    public string SpecialDescribe { get; set; } = "";
    public string TenDescribe { get; set; } = "";
    public string PriorityConsume { get; set; } = "";
    public string UsualCommon { get; set; } = "";
    public int TenDiscount { get; set; }
    public int FreeTime { get; set; }
    public int FreeCD { get; set; }
    public int ResetTime { get; set; }
    /// <summary>
    /// The outputs of a draw are text, including DynamicOutput below, so a reader has to parse them
    /// and be ready for an empty string, which is what an unset row contains.
    /// </summary>
    public string UsualOutput { get; set; } = "";
    public string SpecialOutput { get; set; } = "";
    public string TenOutput { get; set; } = "";
    public int DynamicWeight { get; set; }
    /// <summary>
    /// A number instead of a bool, so it can't be used as a condition without a comparison. A new
    /// row has 0.
    /// </summary>
    public int DynamicSwitch { get; set; }
    public string DynamicOutput { get; set; } = "";
}

public class DynamicLuckyDrawOutputConfig
{
    public int ID { get; set; }
    public int OutputSort { get; set; }
    /// <summary>
    /// A single number, unlike the text outputs in LuckyDrawConfig, so code for one can't read the
    /// other unchanged.
    /// </summary>
    public int ItemOutputID { get; set; }
    public string Banner { get; set; } = "";
    public string ClickFeedback { get; set; } = "";
}

public class ShopInfoConfig
{
    public int ID { get; set; }
    /// <summary>
    /// Separate from ID. A lookup by shop must compare this property, because nothing here makes
    /// the two equal or keeps ShopID unique among rows.
    /// </summary>
    public int ShopID { get; set; }
    public int Type { get; set; }
    public int VipLevel { get; set; }
    public int AutoRefreshTime { get; set; }
    public int ResetTime { get; set; }
    public string ItemStorage { get; set; } = "";
    public string RefreshConsume { get; set; } = "";
}

public class ShopItemConfig
{
    public int ID { get; set; }
    public int ShopType { get; set; }
    public int ItemGroup { get; set; }
    public int Sort { get; set; }
    public int ArenaLevel { get; set; }
    /// <summary>
    /// Text, although the level conditions around it are numbers. It needs parsing before any
    /// comparison.
    /// </summary>
    public string BuildingNum { get; set; } = "";
    public int VipLevel { get; set; }
    public int PlayerLevel { get; set; }
    public int Weight { get; set; }
    public string ItemNum { get; set; } = "";
    public string Cost { get; set; } = "";
    /// <summary>
    /// Text here, but a number in BuiltInGiftPushConfig, so the two discounts can't share code
    /// without a conversion.
    /// </summary>
    public string Discount { get; set; } = "";
    public int MaxBuyNum { get; set; }
}

public class VipPrivilegeConfig
{
    public int ID { get; set; }
    /// <summary>
    /// The level has its own property beside ID, so a search for a level must not rely on both
    /// having the same value.
    /// </summary>
    public int VipLevel { get; set; }
    /// <summary>
    /// This total and UpExp are stored independently. Whoever edits one has to keep the other
    /// consistent.
    /// </summary>
    public int TotalExp { get; set; }
    public int UpExp { get; set; }
    public string Name { get; set; } = "";
    public string Icon { get; set; } = "";
    public int EverydayBox { get; set; }
    public int PayBox { get; set; }
    /// <summary>
    /// A whole number, so it can't hold a fraction. BuiltInGiftPushConfig stores its price as text
    /// instead.
    /// </summary>
    public int PayBoxPrice { get; set; }
    public string ShowList { get; set; } = "";
    public int PVEStaminaExtraTop { get; set; }
    public int TitanStaminaExtraTop { get; set; }
    public int PVPStaminaExtraTop { get; set; }
    public int PVEStaminaBuyTime { get; set; }
    public int TitanStaminaBuyTime { get; set; }
    public int PVPStaminaBuyTime { get; set; }
    public int SkillPointsExtraTop { get; set; }
    public int SkillPointsCDTimeReduce { get; set; }
    /// <summary>
    /// The switches in this class are numbers that start at 0, and they need a comparison such as
    /// "!= 0" before they can serve as a condition.
    /// </summary>
    public int PrivilegeCityBuildingSwitch { get; set; }
    public int CityBuildingFreeTime { get; set; }
    public int TechStudySpeedAdd { get; set; }
    public int HeroDrillSpeedAdd { get; set; }
    public int SoldierDrillSpeedAdd { get; set; }
    public int CroplandOutputAdd { get; set; }
    public int MineOutputAdd { get; set; }
    public int AllianceTaskShowNumber { get; set; }
    public int AllianceTaskAutoFinishSwitch { get; set; }
    public int DungeonResetTime { get; set; }
    public int DungeonAutoCombatSwitch { get; set; }
    public int DungeonCombatResSwitch { get; set; }
}

public class VipExpAwardConfig
{
    public int ID { get; set; }
    public int Day { get; set; }
    public int VipExp { get; set; }
}

public class VipExpBuyListConfig
{
    public int ID { get; set; }
    public int ItemID { get; set; }
    public string Consume { get; set; } = "";
}

public class VipPrivilegeDescribeConfig
{
    public int ID { get; set; }
    public int Sort { get; set; }
    public string Name { get; set; } = "";
    public int DisplayMode { get; set; }
    public string Describe { get; set; } = "";
}

public class BuiltInGiftPushConfig
{
    public int ID { get; set; }
    public int PushID { get; set; }
    public int Classify { get; set; }
    public int RepetitionWay { get; set; }
    public int PushType { get; set; }
    public int PushRate { get; set; }
    /// <summary>
    /// Empty until it's set, so a parser has to accept a row without any condition text.
    /// </summary>
    public string TriCon { get; set; } = "";
    public int ShowTime { get; set; }
    public string ItemList { get; set; } = "";
    public string Banner { get; set; } = "";
    public string Name { get; set; } = "";
    public string Describe { get; set; } = "";
    public string Price { get; set; } = "";
    public int Discount { get; set; }
}

public class LuckyDrawConstellationConfig
{
    public int ID { get; set; }
    public string Name { get; set; } = "";
    public string Icon { get; set; } = "";
    public string Positions { get; set; } = "";
    public string Focus { get; set; } = "";
}

/// <summary>
/// The only row type here without an ID, so code that indexes rows by that property can't handle
/// it. PayMark is its only number.
/// </summary>
public class BuiltInPayConfig
{
    public string PayName { get; set; } = "";
    public string Sym { get; set; } = "";
    public string Icon { get; set; } = "";
    public int PayMark { get; set; }
}
