using static VelkGame.EMRequirementType;

namespace VelkGame;

/// <summary>A cost or prerequisite of an upgrade or a technology, and whether it's met.</summary>
/// <param name="Id">ID of the currency, building type, technology or builder.</param>
/// <param name="Amount">
/// Text with the required level, or with the available and required amounts of a currency; empty for a job.
/// </param>
/// <param name="Job">The job that has to finish first.</param>
public sealed record Requirement(
    EMRequirementType Kind, int Id, string Icon, string Name, string Amount, bool IsMet, TimedJob? Job = null)
{
    private static CityData City => PlayerContext.Instance.cityData;
    private static ConfigDataMgr Config => ConfigDataMgr.Instance;

    /// <summary>Returns everything that's needed to build a building or upgrade it to a level.</summary>
    /// <param name="building">The building to upgrade; null for a new one.</param>
    public static List<Requirement> GetAllForLevel(CityBuildingLevelUpConfig level, BuildingData? building = null) =>
    [
        .. GetBusyBuilders(),
        .. GetWorkInProgress(building),
        .. CityUtil.GetIntInt(level.UpCondition).Select(need => CreateForBuilding(type: need.m_Key, level: need.m_Value)),
        .. CityRules.ApplyReduction(level.UpConsume, City.Bonuses.BuildingCostReduction)
            .Select(cost => CreateForCurrency(currency: cost.m_Key, need: cost.m_Value)),
    ];

    /// <summary>Returns everything that's needed to research the next level of a technology.</summary>
    public static List<Requirement> GetAllForResearch(ResearchData technology)
    {
        List<Requirement> needs = [CreateForBuilding((int)EMBuildingType.ResearchInstitute, technology.m_UnlockLevel)];

        ResearchInstituteData? academy = City.m_ResearchInstituteData;
        ResearchData? current = academy?.m_CurrResearchData;
        if (current != null)
            needs.Add(CreateForJob(current.m_ID, current.m_Icon, current.m_Name, academy!.Work));

        needs.AddRange(technology.m_PreNodeLevel.Select(need => CreateForTechnology(id: need.m_Key, level: need.m_Value)));
        needs.AddRange(technology.m_ResearchNeeds.Select(cost => CreateForCurrency(currency: cost.m_Key1, need: cost.m_Value)));
        return needs;
    }

    /// <summary>Returns the jobs that keep the builders busy, or nothing if at least one builder is free.</summary>
    private static IEnumerable<Requirement> GetBusyBuilders()
    {
        if (City.m_QueueDataMgr.GetQueueState == EMConstructionQueueState.HasEmpty) yield break;

        foreach (QueueData builder in City.m_QueueDataMgr.GetUsingQueueItemList())
        {
            // Hired builders whose time is up leave after their current job, so waiting for them doesn't help.
            if (builder.m_Islocked) continue;

            BuildingData building = builder.m_Building!;
            yield return CreateForJob(builder.m_ID, building.m_BuildingIcon, building.m_BuildingName, building.Job);
        }
    }

    /// <summary>Returns the building's training or research, which has to finish before an upgrade.</summary>
    private static IEnumerable<Requirement> GetWorkInProgress(BuildingData? building)
    {
        if (building?.Work is { } work)
            yield return CreateForJob(id: 0, building.m_BuildingIcon, work.Name, work);
    }

    private static Requirement CreateForJob(int id, string icon, string name, TimedJob? job) =>
        new(QueueUsing, id, icon, name, Amount: "", IsMet: false, job);

    private static Requirement CreateForBuilding(int type, int level)
    {
        string icon = Config.GetBuildingPrefabNameByID(type) ?? "";
        string name = Config.GetBuildingNameByID(type) ?? "";
        bool isMet = City.GetBuildingLevelByType(type) >= level;
        return new(BuildingLevel, type, icon, name, FormatLevel(level), isMet);
    }

    /// <summary>
    /// Returns a requirement for a technology's level. If the technology isn't in the tables, the requirement is never met.
    /// </summary>
    private static Requirement CreateForTechnology(int id, int level)
    {
        ResearchData? technology = City.GetResearchConfigByID(id);
        string icon = technology?.m_Icon ?? "";
        string name = technology?.m_Name ?? $"{id}";
        bool isMet = technology?.m_Level >= level;
        return new(TechLevel, id, icon, name, FormatLevel(level), isMet);
    }

    private static Requirement CreateForCurrency(int currency, int need)
    {
        string icon = Config.GetItemIconByID(currency) ?? "";
        string name = Config.GetItemNameByID(currency) ?? "";
        int held = PlayerContext.Instance.GetCurrencyNumById(currency);
        return new(Resources, currency, icon, name, CityTexts.FormatStock(held, need), IsMet: held >= need);
    }

    private static string FormatLevel(int level) => Localize(Texts.LevelN, level);
}
