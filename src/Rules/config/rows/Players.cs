/*
 * Defines plain row types for player levels, timed purchases, languages, portraits and feature
 * unlocks. They have no methods and don't refer to each other, so a row can be created and filled
 * on its own. Text starts as an empty string and numbers start at 0, so a reader can't tell a
 * value that was never set from one that was set to that default. Nothing is checked here: ranges
 * and links between rows are up to the code that fills and reads them.
 */
namespace VelkGame;

public class PlayerLevelUpConfig
{
    public int ID { get; set; }
    public int Level { get; set; }
    public int UpExp { get; set; }
    /// <summary>
    /// Stored next to UpExp instead of being computed from it, so a change to one leaves the other
    /// as it was.
    /// </summary>
    public int TotalExp { get; set; }
    public int StaminaTop { get; set; }
    public int StaminaSaveTop { get; set; }
    public int SoldierTop { get; set; }
    public string UpAward { get; set; } = "";
    public string UnlockFunction { get; set; } = "";
    public int TalkAmountTop { get; set; }
    public int RoleLevelCeiling { get; set; }
}

public class CommonTimeConsumeConfig
{
    public int ID { get; set; }
    public int Time { get; set; }
    public string SkillPointsBuy { get; set; } = "";
    public string ResurgenceBuy { get; set; } = "";
    public string CommonShopRefresh { get; set; } = "";
    public string ArenaShopRefresh { get; set; } = "";
    public string AllianceShopRefresh { get; set; } = "";
    public string AllianceTaskRefresh { get; set; } = "";
    public string VipShopRefresh { get; set; } = "";
    public string PVEStaminaBuy { get; set; } = "";
    public string PVPStaminaBuy { get; set; } = "";
    public string TitanStaminaBuy { get; set; } = "";
    public string DungeonResetBuy { get; set; } = "";
    public int DraugRinseCon { get; set; }
}

public class NationalityLanguageSettingConfig
{
    public int ID { get; set; }
    public int Type { get; set; }
    public int Sort { get; set; }
    public int IsShow { get; set; }
    public string Acronym { get; set; } = "";
    public string Name { get; set; } = "";
    public string SwitchPrompt { get; set; } = "";
    public string SwitchTitle { get; set; } = "";
    public string SwitchConfirm { get; set; } = "";
    public string SwitchCancel { get; set; } = "";
    public string Icon { get; set; } = "";
    public string Value { get; set; } = "";
}

public class PlayerHeadConfig
{
    public int ID { get; set; }
    public int HeadID { get; set; }
    public int Type { get; set; }
    /// <summary>
    /// Starts with a lowercase letter, unlike its neighbors. Member names are case-sensitive, so a
    /// lookup by name must use this spelling.
    /// </summary>
    public int classify { get; set; }
    public string Name { get; set; } = "";
    public string Icon { get; set; } = "";
    public string Unlock { get; set; } = "";
}

public class FunctionUnlockListConfig
{
    public int ID { get; set; }
    public int FunctionID { get; set; }
    public string Name { get; set; } = "";
    public string Describe { get; set; } = "";
    public string Icon { get; set; } = "";
    public int VipLevel { get; set; }
    public int PlayerLevel { get; set; }
    /// <summary>
    /// Text, while VipLevel and PlayerLevel are numbers, so it must be parsed before it can be
    /// compared with a level.
    /// </summary>
    public string BuildingLevel { get; set; } = "";
    public int SceneDungeon { get; set; }
}
