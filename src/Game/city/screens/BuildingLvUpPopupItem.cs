namespace Common;

/// <summary>A row about a new level: a title with the old and new values, or with a single text.</summary>
public sealed record BuildingLvUpPopupItem(string Title, string Before, string? After = null)
{
    private static ConfigDataMgr Config => ConfigDataMgr.Instance;

    /// <summary>Returns what has changed with a building's new level.</summary>
    public static List<BuildingLvUpPopupItem> GetChanges(BuildingData building)
    {
        List<BuildingLvUpPopupItem> rows = [CreateLevelRow(building.m_BuildingName, building.m_Level)];
        int type = (int)building.m_BuildingType, level = building.m_Level;
        string? old = Config.GetBuildingLevelConfigByIDLv(type, level - 1)?.Efficacy;
        string? now = Config.GetBuildingLevelConfigByIDLv(type, level)?.Efficacy;
        switch (building.m_BuildingType)
        {
            case EMBuildingType.MainCastle:
                AddUnlocked(Texts.NewBuildings, PlayerContext.Instance.cityData.GetNeedUnlockBuilding()
                    .Select(opened => GetIconUrl(opened.m_BuildingIcon) + opened.m_BuildingName));
                break;
            case EMBuildingType.HeroTrainingCamp or EMBuildingType.SoldierTrainingCamp:
                AddUnlocked(Texts.UnlockedUnits, Config.GetUnlockTrainingByTypeLevel(type, level)
                    .Select(unit => GetIconUrl(unit.Icon) + Localize(unit.TrainingName)));
                break;
            case EMBuildingType.ResearchInstitute:
                AddUnlocked(Texts.UnlockedResearch,
                    Config.GetUnlockAcademyByLevel(level).Select(branch => Localize(branch.Name)));
                break;
            case EMBuildingType.Arena:
                rows.Add(new(Localize(Texts.NewArenaBuffs), JoinLines(CityUtil.GetInt(now)
                    .Select(id => Config.NewBuffListConfigs.Value?[id]).OfType<NewBuffListConfig>()
                    .Select(buff => Localize(buff.Describe).Replace('|', ' ')))));
                break;
            case EMBuildingType.Market:
                AddNumbers((Texts.NewDailyLimit, 0, FormatNumber));
                break;
            case EMBuildingType.AdvBuilding:
                AddNumbers((Texts.NewCoolDown, 0, Duration.Full));
                break;
            case EMBuildingType.AllianceHall:
                AddNumbers((Texts.NewHelps, 0, FormatNumber), (Texts.NewTimePerHelp, 1, Duration.Full));
                break;
            case EMBuildingType.Farmland or EMBuildingType.Sawmill:
                AddNumbers((Texts.NewOutput, 0, FormatNumber), (Texts.NewStorage, 1, FormatNumber));
                break;
            case EMBuildingType.Citizenhouse:
                AddNumbers((Texts.HouseOutput, 0, FormatNumber), (Texts.NewStorage, 1, FormatNumber));
                break;
            case EMBuildingType.Warehouse
                when CityUtil.GetIntFloat(old) is [var before, ..] && CityUtil.GetIntFloat(now) is [var after, ..]:
                rows.Add(new(Localize(Texts.NewCapacity), $"{before.m_Key}", $"{after.m_Key}"));
                rows.Add(new(Localize(Texts.NewProtected), FormatProtectedAmount(before), FormatProtectedAmount(after)));
                break;
        }
        return rows;

        void AddUnlocked(string title, IEnumerable<string> names)
        {
            if (JoinLines(names) is { Length: > 0 } text) rows.Add(new(Localize(title), text));
        }

        void AddNumbers(params ReadOnlySpan<(string Title, int Index, Func<long, string> Format)> numbers)
        {
            List<int> before = CityUtil.GetInt(old), after = CityUtil.GetInt(now);
            foreach ((string title, int index, Func<long, string> write) in numbers)
                if (index < before.Count && index < after.Count)
                    rows.Add(new(Localize(title), write(before[index]), write(after[index])));
        }
    }

    /// <summary>Returns what has changed with a technology's new level.</summary>
    public static List<BuildingLvUpPopupItem> GetChanges(ResearchData research) =>
    [
        CreateLevelRow(research.m_Name, research.m_Level),
        new(Localize(Texts.Effect),
            CityUtil.GetEffectValueString(research.m_lastConfig), research.m_CurrEffectValueStr),
    ];

    /// <summary>Fills a row of the list and plays its animation.</summary>
    public void Init(UI_BuildingLvUpListItem view)
    {
        view.m_SingleProp.Visible = After == null;
        view.m_DoubleProp.Visible = After != null;
        view.m_Attribute1.Text = Title;
        view.m_SingleProp.Text = view.m_Before.Text = Before;
        view.m_After.Text = After ?? "";
        FXManager.ShowEffectAtPackage("FX_UI_VIP_01", view.m_Effect);
        (After == null ? view.m_t1 : view.m_t0).Play();
    }

    private static BuildingLvUpPopupItem CreateLevelRow(string name, int level) => new(name, $"Lv.{level - 1}", $"Lv.{level}");

    private static string GetIconUrl(string icon) => $"<img src='ui://CommonIcon/{icon}'width='60' height='60'/> ";

    private static string FormatProtectedAmount(IntFloat storage) => $"{(int)Math.Round(storage.m_Key * storage.m_Value)}";

    private static string FormatNumber(long number) => $"{number}";

    private static string JoinLines(IEnumerable<string> lines) => string.Join('\n', lines);
}
