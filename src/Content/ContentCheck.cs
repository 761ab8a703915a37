using System.Reflection;

namespace VelkGame.Content;

/// <summary>
/// Reports problems in the tables, such as references to missing texts, rows that are stored under the wrong key, and equipment
/// that's part of its own recipe.
/// </summary>
public sealed class ContentCheck(
    TableSet tables, Func<string, bool> hasText, Func<string, bool> hasPicture, Func<string, bool> hasSound)
{
    // In all tables, fields with these names contain text keys.
    private static readonly HashSet<string> TextFields =
    [
        "Name", "Describe", "Title", "Text", "Label", "OutputText", "TrainingName", "TrainingDescribe", "SpecialDescribe",
        "TenDescribe", "ProUpTips", "ValUpTips", "SwitchPrompt", "SwitchTitle", "SwitchConfirm", "SwitchCancel", "DungeonName",
        "Mark", "ActivityName", "ActivityDes", "Tab1", "Tab2", "Tab3", "ContentName", "PromotionName",
        "GuideDescription", "TalkText",
    ];

    private static readonly HashSet<string> PictureFields = ["Icon", "Icon1", "BigIcon", "DungeonIcon", "IconChange"];

    private static readonly HashSet<string> SoundFields =
        ["SceneBGM", "ShowVoice", "StartSound", "FlightSound", "HitSound", "AudioID", "sound"];

    /// <summary>Fields that contain items. Each item begins with its ID, such as in "1001;5|1002;2".</summary>
    private static readonly HashSet<string> ItemFields =
    [
        "Award", "UpAward", "FirstAward", "KillAward", "EverydayAward", "RewardProps", "ConsumeList", "CompoundList", "UpConsume",
        "TrainConsume", "CraftConsume", "CurrencyConsume", "DoubleConsume", "UnlockCost", "PriorityConsume", "UsualCommon",
        "Consume", "DropIcon", "ItemList", "ItemNumber", "ItemID", "SkillPointsBuy", "ResurgenceBuy", "CommonShopRefresh",
        "ArenaShopRefresh", "AllianceShopRefresh", "AllianceTaskRefresh", "VipShopRefresh", "PVEStaminaBuy", "PVPStaminaBuy",
        "TitanStaminaBuy", "DungeonResetBuy",
    ];

    /// <summary>
    /// Types of rows whose names are plain text. The names of all other rows are keys that stand for translated texts.
    /// </summary>
    private static readonly HashSet<Type> TypesWithPlainNames =
        [typeof(CoefficientFunctionConfig), typeof(DynamicConfigurationConfig), typeof(VipPrivilegeConfig)];

    /// <summary>
    /// Number of keys that the rows of some tables don't repeat in their fields, counted from the outermost key.
    /// </summary>
    private static readonly Dictionary<Type, int> OmittedKeyCounts =
        new() { [typeof(NewbieActivityInfoConfig)] = 1, [typeof(BuiltInPayConfig)] = 3 };

    private readonly HashSet<string> _itemIds = [.. tables.GetRows<ItemListConfig>().Select(item => $"{item.ItemID}")];

    public void Run()
    {
        foreach (Entry entry in tables.Entries)
        {
            CheckKeys(entry);
            foreach (PropertyInfo field in entry.Row.GetType().GetProperties())
            {
                if (field.GetValue(entry.Row) is string value) CheckField(entry, field.Name, value);
            }
            if (entry.Row is CoefficientFunctionConfig coefficient) CheckChestCoefficient(entry, coefficient);
        }
        CheckRecipes();
    }

    private void CheckKeys(Entry entry)
    {
        Type type = entry.Row.GetType();
        object?[] values = [.. type.GetProperties().Select(field => field.GetValue(entry.Row))];
        IEnumerable<object> keysInRow = entry.Keys.Skip(OmittedKeyCounts.GetValueOrDefault(type));
        if (!keysInRow.All(values.Contains)) tables.Problems.Add($"{entry}: the row doesn't hold its own key");
    }

    /// <summary>Reports texts, pictures, sounds and items that a field refers to, but that don't exist.</summary>
    private void CheckField(Entry entry, string field, string value)
    {
        bool hasPlainName = TypesWithPlainNames.Contains(entry.Row.GetType());
        if (TextFields.Contains(field) && !hasPlainName)
            ReportMissing(entry, field, "text", value.Split('|'), hasText);
        if (PictureFields.Contains(field))
            ReportMissing(entry, field, "picture", value.Split(';'), hasPicture);
        if (SoundFields.Contains(field))
            ReportMissing(entry, field, "sound", [value], hasSound);
        if (field == "EquipList")
            ReportMissing(entry, field, "item", value.Split(';'), _itemIds.Contains);
        if (ItemFields.Contains(field))
            ReportMissing(entry, field, "item", value.Split('|').Select(item => item.Split(';')[0]), _itemIds.Contains);
    }

    /// <summary>Reports constants that refer to a missing chest.</summary>
    private void CheckChestCoefficient(Entry entry, CoefficientFunctionConfig coefficient)
    {
        bool isChest = coefficient.Name.EndsWith("Chest") || coefficient.Name.EndsWith("Box");
        if (isChest) ReportMissing(entry, "Value", "item", [$"{coefficient.Value:0}"], _itemIds.Contains);
    }

    /// <summary>Reports equipment whose recipe needs the same equipment, directly or indirectly.</summary>
    private void CheckRecipes()
    {
        IEnumerable<(int Item, int Part)> allParts =
            from recipe in tables.GetRows<EquipCompoundConfig>()
            from part in CityUtil.GetIntInt(recipe.CompoundList)
            select (recipe.EquipID, part.m_Key);
        ILookup<int, int> partsByItem = allParts.ToLookup(pair => pair.Item, pair => pair.Part);
        HashSet<int> checkedItems = [];
        HashSet<int> itemsInProgress = [];
        foreach (IGrouping<int, int> recipe in partsByItem) CheckParts(recipe.Key);

        void CheckParts(int item)
        {
            if (checkedItems.Contains(item)) return;

            bool isPartOfItself = !itemsInProgress.Add(item);
            if (isPartOfItself)
            {
                tables.Problems.Add($"EquipCompoundConfig[{item}]: it is made of itself");
            }
            else
            {
                foreach (int part in partsByItem[item]) CheckParts(part);
            }
            itemsInProgress.Remove(item);
            checkedItems.Add(item);
        }
    }

    private void ReportMissing(Entry entry, string field, string kind, IEnumerable<string> names, Func<string, bool> exists)
    {
        foreach (string name in names)
        {
            bool isReference = name is not ("" or "0" or "-");
            if (isReference && !exists(name)) tables.Problems.Add($"{entry}.{field}: there is no {kind} \"{name}\"");
        }
    }
}
