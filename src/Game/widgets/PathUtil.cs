namespace VelkGame;

/// <summary>Returns the addresses of pictures. An empty address shows nothing.</summary>
public static class PathUtil
{
    /// <summary>Row types in the table of alliance flags.</summary>
    private const int FlagBackgroundType = 1, FlagSymbolType = 2;
    public static string GetCommonIconURL(string name) => "ui://CommonIcon/" + name;

    public static string GetSSRURL(string name) => GetCommonIconURL(name);

    public static string GetQualityURL(int quality) => GetCommonIconURL("Quality_" + quality);

    public static string GetPowerLevelIcon(int PowerLevel) => GetCommonIconURL("powerLevel" + PowerLevel);

    /// <summary>Returns the picture of a portrait or portrait frame, which are both in the same table.</summary>
    public static string GetHeadIconById(int id) =>
        GetIconOrLog(ConfigDataMgr.Instance.PlayerHeadConfigs.Value?[id]?.Icon, $"PlayerHeadConfig中id={id}的道具不存在");

    public static string GetAllianceFlagBg(int sort) => GetAllianceFlag(FlagBackgroundType, sort);

    public static string GetAllianceFlagIcon(int sort) => GetAllianceFlag(FlagSymbolType, sort);

    public static string GetNationaliteyIconById(int id) => GetSettingIcon(InfoSettingData.FlagType, id);

    public static string GetLanguageIconById(int id) => GetSettingIcon(InfoSettingData.LanguageType, id);

    /// <summary>Returns the picture of an item, or an empty string if it has none.</summary>
    public static string GetIconURLById(int id)
    {
        if (id == 0) return "";

        string? icon = ConfigDataMgr.Instance.GetItemListConfig(id)?.Icon;
        return icon is null or "-" ? "" : GetCommonIconURL(icon);
    }

    public static string GetElementBgById(int roleId) =>
        GetElementFrame(ConfigDataMgr.Instance.GetRoleListConfig4ID(roleId)?.Element);

    public static string GetSoldierHeadBgById(int id) =>
        GetElementFrame(ConfigDataMgr.Instance.GetSoldierListConfig4ID(id)?.Element);

    /// <summary>Returns an attribute's icon.</summary>
    /// <param name="isNumber">Whether the icon is shown next to a number.</param>
    public static string GetPropPathById(int type, bool isNumber)
    {
        string? icon = ConfigDataMgr.Instance.PanelAttributeShowConfigs.Value?[0]?.GetValueOrDefault(type)?.Icon;
        if (icon == null) return "";

        return GetCommonIconURL(isNumber ? icon : icon + "_n");
    }

    /// <summary>Returns the player level that unlocks a feature.</summary>
    public static int GetFunctionUnlockLvById(int functionID)
    {
        if (ConfigDataMgr.Instance.FunctionUnlockListConfigs.Value?[functionID] is { } row) return row.PlayerLevel;
        Debug.LogError("GetFunctionUnlockLvById Error: 未找到配置,或者对应ID的信息 : id " + functionID);
        return 0;
    }

    /// <summary>Returns the medal for the first three ranks, or null for all others.</summary>
    public static string? GetMedal(int rank) => rank is >= 1 and <= 3 ? GetCommonIconURL($"top_{rank - 1}") : null;

    private static string GetAllianceFlag(int type, int sort)
    {
        string? icon = ConfigDataMgr.Instance.AllianceHeadListConfigs.Value?[type]?.GetValueOrDefault(sort)?.Icon;
        return GetIconOrLog(icon, $"AllianceHeadListConfigs中type = {type},sort={sort}的道具不存在");
    }

    private static string GetSettingIcon(int type, int id)
    {
        string? icon = ConfigDataMgr.Instance.NationalityLanguageSettingConfigs.Value?[type]?.GetValueOrDefault(id)?.Icon;
        return GetIconOrLog(icon, $"NationalityLanguageSettingConfigs type = {type} has no id {id}");
    }

    private static string GetElementFrame(int? element) => element == null ? "" : ElementLook.GetFrame(element.Value);

    private static string GetIconOrLog(string? name, string errorMessage)
    {
        if (name != null) return GetCommonIconURL(name);
        Debug.LogError(errorMessage);
        return "";
    }
}
