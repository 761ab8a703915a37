/*
 * Turns a level-up into the rows that the pop-up lists. The two GetChanges methods build the rows
 * for a building or a technology, and UI_BuildingUpgrade later calls Init on each one when its
 * turn to appear comes. Building rows depend on the type: first the level, then what it unlocks,
 * then a comparison of the effect texts of the old and new level. Whether After is null decides
 * how a row is drawn. The building or technology must already have its new level, because the old
 * one is taken to be one lower.
 */
namespace Common;

/// <summary>
/// Describes one change that comes with a new level: a title with the old and new values, or with a single text.
/// </summary>
public sealed record BuildingLvUpPopupItem(string Title, string Before, string? After = null)
{
    private static ConfigDataMgr Config => ConfigDataMgr.Instance;

    /// <summary>Returns what has changed with a building's new level.</summary>
    public static List<BuildingLvUpPopupItem> GetChanges(BuildingData building)
    {
        int type = (int)building.m_BuildingType;
        int level = building.m_Level;
        // Either effect is null if there's no config for that level. The comparisons then find no
        // numbers and add no rows, so the level row can still be shown.
        string? oldEffect = Config.GetBuildingLevelConfigByIDLv(type, level - 1)?.Efficacy;
        string? newEffect = Config.GetBuildingLevelConfigByIDLv(type, level)?.Efficacy;

        return
        [
            CreateLevelRow(building.m_BuildingName, level),
            .. GetUnlockRows(building.m_BuildingType, level),
            .. GetEffectChanges(building.m_BuildingType, oldEffect, newEffect),
        ];
    }

    /// <summary>Returns what has changed with a technology's new level.</summary>
    public static List<BuildingLvUpPopupItem> GetChanges(ResearchData research) =>
    [
        CreateLevelRow(research.m_Name, research.m_Level),
        new(Localize(Texts.Effect), CityUtil.GetEffectValueString(research.m_lastConfig), research.m_CurrEffectValueStr),
    ];

    /// <summary>Fills a row of the list and plays the row's animation.</summary>
    public void Init(UI_BuildingLvUpListItem view)
    {
        // The view has a separate control for each form. Both get their texts, but only the
        // matching one is visible, and each form has its own animation.
        bool isComparison = After != null;
        view.m_SingleProp.Visible = !isComparison;
        view.m_DoubleProp.Visible = isComparison;
        view.m_Attribute1.Text = Title;
        view.m_SingleProp.Text = Before;
        view.m_Before.Text = Before;
        view.m_After.Text = After ?? "";

        FXManager.ShowEffectAtPackage("FX_UI_VIP_01", view.m_Effect);
        Transition animation = isComparison ? view.m_t0 : view.m_t1;
        animation.Play();
    }

    /// <summary>
    /// Assumes a gain of exactly one level: 5 gives "Lv.4" and "Lv.5".
    /// </summary>
    private static BuildingLvUpPopupItem CreateLevelRow(string name, int level) => new(name, $"Lv.{level - 1}", $"Lv.{level}");

    /// <summary>Returns a row with the buildings, units or technologies that a level unlocks; empty if there are none.</summary>
    private static BuildingLvUpPopupItem[] GetUnlockRows(EMBuildingType type, int level)
    {
        (string title, IEnumerable<string> names) = type switch
        {
            EMBuildingType.MainCastle => (Texts.NewBuildings, DescribeUnlockedBuildings()),
            EMBuildingType.HeroTrainingCamp or EMBuildingType.SoldierTrainingCamp =>
                (Texts.UnlockedUnits, DescribeUnlockedUnits(type, level)),
            EMBuildingType.ResearchInstitute => (Texts.UnlockedResearch, DescribeUnlockedTechnologies(level)),
            _ => ("", []),
        };
        // The names are only queried here, when they're joined. Types that unlock nothing have no
        // names, so they end up without a row.
        string text = JoinLines(names);
        return text == "" ? [] : [new(Localize(title), text)];
    }

    /// <summary>
    /// Unlike the other two queries, this one takes no level. It asks the city data, so the result
    /// depends on the city's state at the time of the call.
    /// </summary>
    private static IEnumerable<string> DescribeUnlockedBuildings() =>
        PlayerContext.Instance.cityData.GetNeedUnlockBuilding()
            .Select(building => GetIconUrl(building.m_BuildingIcon) + building.m_BuildingName);

    private static IEnumerable<string> DescribeUnlockedUnits(EMBuildingType camp, int level) =>
        Config.GetUnlockTrainingByTypeLevel((int)camp, level).Select(unit => GetIconUrl(unit.Icon) + Localize(unit.TrainingName));

    private static IEnumerable<string> DescribeUnlockedTechnologies(int level) =>
        Config.GetUnlockAcademyByLevel(level).Select(technology => Localize(technology.Name));

    /// <summary>Compares the effects of a building's old and new level.</summary>
    private static IEnumerable<BuildingLvUpPopupItem> GetEffectChanges(EMBuildingType type, string? oldEffect, string? newEffect)
    {
        // The order of the titles matters: the first belongs to the first number in the effect
        // text, the second to the next one. Arena buffs are described only for the new level, as a
        // single text.
        return type switch
        {
            EMBuildingType.Arena => [new(Localize(Texts.NewArenaBuffs), DescribeBuffs(newEffect))],
            EMBuildingType.Warehouse => GetStorageChanges(oldEffect, newEffect),
            EMBuildingType.Market => Compare((Texts.NewDailyLimit, FormatNumber)),
            EMBuildingType.AdvBuilding => Compare((Texts.NewCoolDown, Duration.Full)),
            EMBuildingType.AllianceHall => Compare((Texts.NewHelps, FormatNumber), (Texts.NewTimePerHelp, Duration.Full)),
            EMBuildingType.Farmland or EMBuildingType.Sawmill =>
                Compare((Texts.NewOutput, FormatNumber), (Texts.NewStorage, FormatNumber)),
            EMBuildingType.Citizenhouse => Compare((Texts.HouseOutput, FormatNumber), (Texts.NewStorage, FormatNumber)),
            _ => [],
        };

        IEnumerable<BuildingLvUpPopupItem> Compare(params (string Title, Func<long, string> Format)[] numbers) =>
            CompareNumbers(oldEffect, newEffect, numbers);
    }

    /// <summary>Compares the numbers in a building's old and new effect. Each number has its own title and format.</summary>
    private static IEnumerable<BuildingLvUpPopupItem> CompareNumbers(
        string? oldEffect, string? newEffect, (string Title, Func<long, string> Format)[] numbers)
    {
        List<int> before = CityUtil.GetInt(oldEffect);
        List<int> after = CityUtil.GetInt(newEffect);
        // Stops at the shortest of the three lists, so a number without a title or without a
        // counterpart in the other level is left out. For example, two titles with two old numbers
        // but only one new number give one row.
        int count = Math.Min(numbers.Length, Math.Min(before.Count, after.Count));
        for (int i = 0; i < count; i++)
        {
            (string title, Func<long, string> format) = numbers[i];
            yield return new(Localize(title), format(before[i]), format(after[i]));
        }
    }

    /// <summary>
    /// Returns a whole image tag, not just an address. The space at the end separates the icon from
    /// the name that callers append.
    /// </summary>
    private static string GetIconUrl(string icon) => $"<img src='ui://CommonIcon/{icon}'width='60' height='60'/> ";

    private static string DescribeBuffs(string? effect)
    {
        // IDs without a config become null here, and OfType drops them. If the config table itself
        // is missing, that happens to every ID, and the text is empty.
        IEnumerable<NewBuffListConfig> buffs =
            CityUtil.GetInt(effect).Select(id => Config.NewBuffListConfigs.Value?[id]).OfType<NewBuffListConfig>();
        return JoinLines(buffs.Select(buff => Localize(buff.Describe).Replace('|', ' ')));
    }

    /// <summary>Compares the capacity of the warehouse, and the amount that's protected from plundering.</summary>
    private static IEnumerable<BuildingLvUpPopupItem> GetStorageChanges(string? oldEffect, string? newEffect)
    {
        // The pattern fails for null as well as for an empty list, so both levels need at least
        // one pair before any row is returned. Only the first pair is used: its key is the
        // capacity, and its value is the protected share of it.
        if (CityUtil.GetIntFloat(oldEffect) is not [var before, ..]) yield break;
        if (CityUtil.GetIntFloat(newEffect) is not [var after, ..]) yield break;

        yield return new(Localize(Texts.NewCapacity), $"{before.m_Key}", $"{after.m_Key}");
        yield return new(Localize(Texts.NewProtected), FormatProtectedAmount(before), FormatProtectedAmount(after));
    }

    /// <summary>
    /// For example, a capacity of 5000 with a share of 0.3 gives 1500. Math.Round takes exact
    /// halves to the nearest even number, so 2.5 becomes 2.
    /// </summary>
    private static string FormatProtectedAmount(IntFloat storage) => $"{(int)Math.Round(storage.m_Key * storage.m_Value)}";

    /// <summary>
    /// Takes a long so that it fits the same delegate type as Duration.Full in the lists of titles
    /// and formats.
    /// </summary>
    private static string FormatNumber(long number) => $"{number}";

    private static string JoinLines(IEnumerable<string> lines) => string.Join('\n', lines);
}
