using System.Reflection;

namespace VelkGame.Content;

/// <summary>
/// Reports rows that refer to missing texts, pictures, sounds or items, and rows that are stored under the wrong key.
/// </summary>
public sealed class ContentCheck(
    TableSet tables, Func<string, bool> hasText, Func<string, bool> hasPicture, Func<string, bool> hasSound)
{
    // The name of a field decides what its value refers to, in every table.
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

    private static readonly HashSet<string> ItemFields =
    [
        "Award", "UpAward", "FirstAward", "KillAward", "EverydayAward", "RewardProps", "ConsumeList", "CompoundList", "UpConsume",
        "TrainConsume", "CraftConsume", "CurrencyConsume", "DoubleConsume", "UnlockCost", "PriorityConsume", "UsualCommon",
        "Consume", "DropIcon", "ItemList", "ItemNumber", "ItemID", "SkillPointsBuy", "ResurgenceBuy", "CommonShopRefresh",
        "ArenaShopRefresh", "AllianceShopRefresh", "AllianceTaskRefresh", "VipShopRefresh", "PVEStaminaBuy", "PVPStaminaBuy",
        "TitanStaminaBuy", "DungeonResetBuy",
    ];

    /// <summary>Rows whose names are shown as they are, instead of being keys of texts.</summary>
    private static readonly HashSet<Type> TypesWithPlainNames =
        [typeof(CoefficientFunctionConfig), typeof(DynamicConfigurationConfig), typeof(VipPrivilegeConfig)];

    /// <summary>Number of outer keys that rows of these types don't contain themselves.</summary>
    private static readonly Dictionary<Type, int> ExternalKeyCounts =
        new() { [typeof(NewbieActivityInfoConfig)] = 1, [typeof(BuiltInPayConfig)] = 3 };

    private readonly HashSet<string> _itemIds = [.. tables.GetRows<ItemListConfig>().Select(item => $"{item.ItemID}")];

    public void Run()
    {
        foreach (Entry entry in tables.Entries)
        {
            PropertyInfo[] fields = entry.Row.GetType().GetProperties();
            if (!entry.Keys.Skip(ExternalKeyCounts.GetValueOrDefault(entry.Row.GetType()))
                .All(key => fields.Any(field => key.Equals(field.GetValue(entry.Row)))))
                tables.Problems.Add($"{entry}: the row doesn't hold its own key");
            foreach (PropertyInfo field in fields)
                if (field.GetValue(entry.Row) is string cell)
                    CheckField(entry, field.Name, cell);
            if (entry.Row is CoefficientFunctionConfig named && (named.Name.EndsWith("Chest") || named.Name.EndsWith("Box")))
                ReportMissing(entry, "Value", "item", [$"{named.Value:0}"], _itemIds.Contains);
        }
        CheckRecipes();
    }

    /// <summary>Reports equipment whose recipe needs the same equipment, directly or indirectly.</summary>
    private void CheckRecipes()
    {
        ILookup<int, int> parts = tables.GetRows<EquipCompoundConfig>()
            .SelectMany(recipe => CityUtil.GetIntInt(recipe.CompoundList).Select(part => (recipe.EquipID, part.m_Key)))
            .ToLookup(part => part.EquipID, part => part.m_Key);
        HashSet<int> sound = [];
        foreach (IGrouping<int, int> recipe in parts) Visit(recipe.Key, []);

        void Visit(int item, HashSet<int> above)
        {
            if (sound.Contains(item)) return;
            if (!above.Add(item)) tables.Problems.Add($"EquipCompoundConfig[{item}]: it is made of itself");
            else foreach (int part in parts[item]) Visit(part, above);
            above.Remove(item);
            sound.Add(item);
        }
    }

    private void CheckField(Entry entry, string field, string cell)
    {
        if (TextFields.Contains(field) && !TypesWithPlainNames.Contains(entry.Row.GetType()))
            ReportMissing(entry, field, "text", cell.Split('|'), hasText);
        if (PictureFields.Contains(field)) ReportMissing(entry, field, "picture", cell.Split(';'), hasPicture);
        if (SoundFields.Contains(field)) ReportMissing(entry, field, "sound", [cell], hasSound);
        if (field == "EquipList") ReportMissing(entry, field, "item", cell.Split(';'), _itemIds.Contains);
        if (ItemFields.Contains(field))
            ReportMissing(entry, field, "item", cell.Split('|').Select(pair => pair.Split(';')[0]), _itemIds.Contains);
    }

    private void ReportMissing(Entry entry, string field, string kind, IEnumerable<string> names, Func<string, bool> exists)
    {
        foreach (string name in names)
            if (name is not ("" or "0" or "-") && !exists(name))
                tables.Problems.Add($"{entry}.{field}: there is no {kind} \"{name}\"");
    }
}
