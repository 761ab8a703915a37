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
        string? oldEffect = Config.GetBuildingLevelConfigByIDLv(type, level - 1)?.Efficacy;
        string? newEffect = Config.GetBuildingLevelConfigByIDLv(type, level)?.Efficacy;

        List<BuildingLvUpPopupItem> rows = [CreateLevelRow(building.m_BuildingName, level)];
        switch (building.m_BuildingType)
        {
            case EMBuildingType.MainCastle:
                List<BuildingData> unlocked = PlayerContext.Instance.cityData.GetNeedUnlockBuilding();
                AddUnlocked(
                    Texts.NewBuildings, unlocked.Select(other => GetIconUrl(other.m_BuildingIcon) + other.m_BuildingName));
                break;
            case EMBuildingType.HeroTrainingCamp or EMBuildingType.SoldierTrainingCamp:
                AddUnlocked(Texts.UnlockedUnits, Config.GetUnlockTrainingByTypeLevel(type, level)
                    .Select(unit => GetIconUrl(unit.Icon) + Localize(unit.TrainingName)));
                break;
            case EMBuildingType.ResearchInstitute:
                AddUnlocked(Texts.UnlockedResearch,
                    Config.GetUnlockAcademyByLevel(level).Select(technology => Localize(technology.Name)));
                break;
            case EMBuildingType.Arena:
                rows.Add(new(Localize(Texts.NewArenaBuffs), DescribeBuffs(newEffect)));
                break;
            case EMBuildingType.Market:
                AddNumber(Texts.NewDailyLimit, index: 0, FormatNumber);
                break;
            case EMBuildingType.AdvBuilding:
                AddNumber(Texts.NewCoolDown, index: 0, Duration.Full);
                break;
            case EMBuildingType.AllianceHall:
                AddNumber(Texts.NewHelps, index: 0, FormatNumber);
                AddNumber(Texts.NewTimePerHelp, index: 1, Duration.Full);
                break;
            case EMBuildingType.Farmland or EMBuildingType.Sawmill:
                AddNumber(Texts.NewOutput, index: 0, FormatNumber);
                AddNumber(Texts.NewStorage, index: 1, FormatNumber);
                break;
            case EMBuildingType.Citizenhouse:
                AddNumber(Texts.HouseOutput, index: 0, FormatNumber);
                AddNumber(Texts.NewStorage, index: 1, FormatNumber);
                break;
            case EMBuildingType.Warehouse:
                rows.AddRange(GetStorageChanges(oldEffect, newEffect));
                break;
        }
        return rows;

        void AddUnlocked(string title, IEnumerable<string> names)
        {
            string text = JoinLines(names);
            if (text != "")
                rows.Add(new(Localize(title), text));
        }

        // Adds one of the numbers that describe the building's effect.
        void AddNumber(string title, int index, Func<long, string> format)
        {
            List<int> before = CityUtil.GetInt(oldEffect);
            List<int> after = CityUtil.GetInt(newEffect);
            if (index < before.Count && index < after.Count)
                rows.Add(new(Localize(title), format(before[index]), format(after[index])));
        }
    }

    /// <summary>Returns what has changed with a technology's new level.</summary>
    public static List<BuildingLvUpPopupItem> GetChanges(ResearchData research) =>
    [
        CreateLevelRow(research.m_Name, research.m_Level),
        new(Localize(Texts.Effect), CityUtil.GetEffectValueString(research.m_lastConfig), research.m_CurrEffectValueStr),
    ];

    /// <summary>Fills a row of the list and plays its animation.</summary>
    public void Init(UI_BuildingLvUpListItem view)
    {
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

    private static BuildingLvUpPopupItem CreateLevelRow(string name, int level) => new(name, $"Lv.{level - 1}", $"Lv.{level}");

    private static string GetIconUrl(string icon) => $"<img src='ui://CommonIcon/{icon}'width='60' height='60'/> ";

    private static string DescribeBuffs(string? effect)
    {
        IEnumerable<NewBuffListConfig> buffs =
            CityUtil.GetInt(effect).Select(id => Config.NewBuffListConfigs.Value?[id]).OfType<NewBuffListConfig>();
        return JoinLines(buffs.Select(buff => Localize(buff.Describe).Replace('|', ' ')));
    }

    /// <summary>Compares the capacity of the warehouse, and the amount that's protected from plundering.</summary>
    private static IEnumerable<BuildingLvUpPopupItem> GetStorageChanges(string? oldEffect, string? newEffect)
    {
        if (CityUtil.GetIntFloat(oldEffect) is not [var before, ..]) yield break;
        if (CityUtil.GetIntFloat(newEffect) is not [var after, ..]) yield break;

        yield return new(Localize(Texts.NewCapacity), $"{before.m_Key}", $"{after.m_Key}");
        yield return new(Localize(Texts.NewProtected), FormatProtectedAmount(before), FormatProtectedAmount(after));
    }

    private static string FormatProtectedAmount(IntFloat storage) => $"{(int)Math.Round(storage.m_Key * storage.m_Value)}";

    private static string FormatNumber(long number) => $"{number}";

    private static string JoinLines(IEnumerable<string> lines) => string.Join('\n', lines);
}
