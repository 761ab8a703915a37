namespace VelkGame;

/// <summary>The picture addresses of what table rows and numbers name. An empty address shows nothing.</summary>
public static class PathUtil
{
    public static string GetCommonIconURL(string name) => "ui://CommonIcon/" + name;

    public static string GetSSRURL(string name) => GetCommonIconURL(name);

    public static string GetQualityURL(int quality) => GetCommonIconURL("Quality_" + quality);

    public static string GetPowerLevelIcon(int PowerLevel) => GetCommonIconURL("powerLevel" + PowerLevel);

    /// <summary>The picture of a head or of a head's frame: both are rows of one table.</summary>
    public static string GetHeadIconById(int id) =>
        Icon(ConfigDataMgr.Instance.PlayerHeadConfigs.Value?[id]?.Icon, $"PlayerHeadConfig中id={id}的道具不存在");

    public static string GetAllianceFlagBg(int sort) => AllianceFlag(1, sort);

    public static string GetAllianceFlagIcon(int sort) => AllianceFlag(2, sort);

    public static string GetNationaliteyIconById(int id) => Setting(InfoSettingData.Nationalities, id);

    public static string GetLanguageIconById(int id) => Setting(InfoSettingData.Languages, id);

    /// <summary>The picture of an item; empty when the item has none, and for no item.</summary>
    public static string GetIconURLById(int id) =>
        id != 0 && ConfigDataMgr.Instance.GetItemListConfig(id)?.Icon is { } icon && icon != "-" ? GetCommonIconURL(icon) : "";

    public static string GetElementBgById(int roleId) => Element(ConfigDataMgr.Instance.GetRoleListConfig4ID(roleId)?.Element);

    public static string GetSoldierHeadBgById(int id) => Element(ConfigDataMgr.Instance.GetSoldierListConfig4ID(id)?.Element);

    /// <summary>The picture of an attribute: beside a number, or the one that stands alone.</summary>
    public static string GetPropPathById(int type, bool isNumber) =>
        ConfigDataMgr.Instance.PanelAttributeShowConfigs.Value?[0]?.GetValueOrDefault(type)?.Icon is { } icon
            ? GetCommonIconURL(isNumber ? icon : icon + "_n")
            : "";

    /// <summary>The player level that opens a function.</summary>
    public static int GetFunctionUnlockLvById(int functionID)
    {
        if (ConfigDataMgr.Instance.FunctionUnlockListConfigs.Value?[functionID] is { } row) return row.PlayerLevel;
        Debug.LogError("GetFunctionUnlockLvById Error: 未找到配置,或者对应ID的信息 : id " + functionID);
        return 0;
    }

    /// <summary>The medal of the first three places; null for the others.</summary>
    public static string? GetMedal(int rank) => rank is >= 1 and <= 3 ? GetCommonIconURL($"top_{rank - 1}") : null;

    private static string AllianceFlag(int type, int sort) =>
        Icon(ConfigDataMgr.Instance.AllianceHeadListConfigs.Value?[type]?.GetValueOrDefault(sort)?.Icon,
            $"AllianceHeadListConfigs中type = {type},sort={sort}的道具不存在");

    private static string Setting(int type, int id) =>
        Icon(ConfigDataMgr.Instance.NationalityLanguageSettingConfigs.Value?[type]?.GetValueOrDefault(id)?.Icon,
            $"NationalityLanguageSettingConfigs type = {type} has no id {id}");

    private static string Element(int? element) => element == null ? "" : ElementLook.GetFrame(element.Value);

    private static string Icon(string? name, string missing)
    {
        if (name != null) return GetCommonIconURL(name);
        Debug.LogError(missing);
        return "";
    }
}
