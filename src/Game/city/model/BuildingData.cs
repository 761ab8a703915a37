using Common;
using static VelkGame.EMBuildingBuildState;

namespace VelkGame;

/// <summary>
/// A building with its plot, its level, the table rows of that level, and its current job. Buildings with special functions
/// derive from this class.
/// </summary>
public partial class BuildingData
{
    private static CityData City => PlayerContext.Instance.cityData;

    /// <summary>The building's ID on the server.</summary>
    public int m_InstanceID { get; private set; } = -1;

    /// <summary>Number of the plot; -1 after the building has been removed.</summary>
    public int m_AddressNumber { get; private set; } = -1;

    public EMBuildingType m_BuildingType { get; private set; }
    public string m_BuildingName { get; private set; } = "";
    public string m_BuildingDesc { get; private set; } = "";
    public string m_BuildingIcon { get; private set; } = "";
    public int m_TopLevel { get; private set; }

    /// <summary>Castle level that unlocks the building.</summary>
    public int m_UnlockLevel { get; private set; }

    /// <summary>Priority for suggested upgrades. Buildings with a low number are suggested first.</summary>
    public int m_UpgradePriority { get; private set; }

    public EMBuildingLockState m_BuildingLockState { get; private set; }
    public AreaData? m_AreaData { get; private set; }

    /// <summary>The server's data from which the building was created. At login, it includes jobs in progress.</summary>
    public Building? m_OriData { get; private set; }

    /// <summary>Whether the player has asked the alliance to help with the current job.</summary>
    public bool IsHelpRequested { get; set; }

    public CityBuildingLevelUpConfig? m_CurrLevelConfig { get; private set; }

    /// <summary>Table row of the next level, including the cost of the upgrade; null at the maximum level.</summary>
    public CityBuildingLevelUpConfig? m_NextLevelConfig { get; private set; }

    /// <summary>The current level; 0 during the initial construction.</summary>
    public int m_Level
    {
        get;
        set
        {
            field = value;
            OnLevelUpdate();
        }
    }

    public virtual void InitBuilding(int id, AreaData? plot, CityBuildingBuildConfig? row, Building record, int level)
    {
        if (plot == null || row == null)
        {
            Debug.LogError("地皮数据或建筑配置为空");
            return;
        }

        m_InstanceID = id;
        m_OriData = record;
        m_BuildingType = (EMBuildingType)row.BuildID;
        m_BuildingName = ConfigDataMgr.Instance.GetBuildingNameByID(row.BuildID) ?? "";
        m_BuildingDesc = ConfigDataMgr.Instance.GetBuildingDescByID(row.BuildID) ?? "";
        m_BuildingIcon = row.Resource;
        m_TopLevel = row.TopLv;
        m_UnlockLevel = row.UnlockLv;
        m_UpgradePriority = row.BuildPriority;

        SetAreaData(plot);
        plot.SetBuildingData(this);
        m_Level = level;
        InitCollectTime();
    }

    public void SetLockState(EMBuildingLockState state)
    {
        m_BuildingLockState = state;
        OnLockStateChanged();
    }

    /// <summary>Sets the building's plot. The caller also has to update the plot.</summary>
    public void SetAreaData(AreaData plot)
    {
        m_AreaData = plot;
        m_AddressNumber = plot.m_AddressNumber;
    }

    /// <summary>Resets a building that has been removed, and frees its plot.</summary>
    public void Clear()
    {
        EndJob();
        StopCollectCountdown();
        App.Current.Store.Delete(LastCollectionKey);
        m_AreaData?.RemoveBuilding();
        m_AreaData = null;
        m_OriData = null;
        m_AddressNumber = -1;
        m_BuildingType = EMBuildingType.None;
        m_Level = -1;
    }

    public bool IsWorking => Work != null;

    public virtual bool HasSomethingToCollect => m_CanCollect;

    /// <summary>Duration of the next upgrade, in seconds.</summary>
    public int m_FixedUpgradeTotalTime => m_NextLevelConfig is { } next
        ? CityRules.ApplyReduction(next.UpTime, City.Bonuses.BuildingTimeReduction)
        : int.MaxValue;

    /// <summary>Currencies and amounts that the next upgrade costs.</summary>
    public List<IntInt> m_UpgradeResourcesNeeds =>
        CityRules.ApplyReduction(m_NextLevelConfig?.UpConsume, City.Bonuses.BuildingCostReduction);

    /// <summary>Price in diamonds for upgrading instantly.</summary>
    public int InstantUpgradePrice => CityRules.GetInstantUpgradePrice(m_NextLevelConfig, City.Bonuses);

    /// <summary>Whether the player has the buildings and resources that the next upgrade requires.</summary>
    public bool BuildingCanUpgrade
    {
        get
        {
            if (m_NextLevelConfig == null) return false;

            List<IntInt> buildings = CityUtil.GetIntInt(m_NextLevelConfig.UpCondition);
            return buildings.All(need => HasBuilding(type: need.m_Key, level: need.m_Value))
                && m_UpgradeResourcesNeeds.All(cost => HasCurrency(id: cost.m_Key, amount: cost.m_Value));

            static bool HasBuilding(int type, int level) => City.GetBuildingLevelByType(type) >= level;

            static bool HasCurrency(int id, int amount) => PlayerContext.Instance.GetCurrencyNumById(id) >= amount;
        }
    }

    /// <summary>Returns whether the next upgrade can start now: its requirements are met, and a builder is free.</summary>
    public bool AllRequirementQualified(int level = -1)
    {
        int currentLevel = level == -1 ? m_Level : level;
        return currentLevel < m_TopLevel && BuildingCanUpgrade
            && City.m_QueueDataMgr.GetQueueState == EMConstructionQueueState.HasEmpty;
    }

    /// <summary>Returns the buttons that appear around the building when it's tapped.</summary>
    public virtual List<FunctionBtnData> GetFunctionBtnData()
    {
        List<FunctionBtnData> buttons = [new(EMFunctionBtnType.Info)];
        switch (m_BuildingBuildState)
        {
            case InBuilding:
                AddSpeedUpButtons(buttons, Job!, EMFunctionBtnType.BuildSpeedupByCoin, EMFunctionBtnType.BuildSpeedupByItem);
                break;
            case InUpgrading:
                AddSpeedUpButtons(buttons, Job!, EMFunctionBtnType.UpgradeSpeedupByCoin, EMFunctionBtnType.UpgradeSpeedupByItem);
                break;
            case InRemoving:
                AddSpeedUpButtons(buttons, Job!, EMFunctionBtnType.RemoveSpeedupByCoin, EMFunctionBtnType.RemoveSpeedupByItem);
                break;
            default:
                buttons.Add(new(m_Level == m_TopLevel ? EMFunctionBtnType.UpgradeFullLevel : EMFunctionBtnType.Upgrade));
                break;
        }

        // A building can't be boosted while it's under construction or being removed.
        if (CanBeBoosted && m_BuildingBuildState is not (InBuilding or InRemoving))
            buttons.Add(new(m_IncreaseRestTime > 0 ? EMFunctionBtnType.InIncreaseing : EMFunctionBtnType.Increase));
        return buttons;
    }

    public string GetBuildingInfo() => $"建筑ID: {m_InstanceID} 建筑地址: {m_AddressNumber} 建筑类型: {m_BuildingName} "
        + $"建筑状态: {m_BuildingBuildState} 等级: {m_Level}";

    protected virtual void OnLockStateChanged()
    {
    }

    /// <summary>Updates everything that depends on the level.</summary>
    protected virtual void OnLevelUpdate()
    {
        m_CurrLevelConfig = GetLevelConfig(m_Level);
        m_NextLevelConfig = GetLevelConfig(m_Level + 1);
        UpdateOutput();
    }

    /// <summary>
    /// Replaces the upgrade button with buttons that speed up the current training or research, which has to finish before an
    /// upgrade can start.
    /// </summary>
    private protected void ReplaceUpgradeButtonWithSpeedUps(
        List<FunctionBtnData> buttons, EMFunctionBtnType byDiamonds, EMFunctionBtnType byItems)
    {
        buttons.RemoveAll(button => button.m_Type is EMFunctionBtnType.Upgrade or EMFunctionBtnType.UpgradeFullLevel);
        AddSpeedUpButtons(buttons, Work!, byDiamonds, byItems);
    }

    /// <summary>
    /// Finds the next level below the maximum level that unlocks something, and returns the names and icons of what it unlocks.
    /// </summary>
    /// <param name="lv">The level that was found. If there's none, it's the last level that was checked.</param>
    private protected List<StringString> FindNextUnlocks<T>(
        Func<int, List<T>> getUnlocks, Func<T, StringString> describe, out int lv)
    {
        lv = m_Level + 1;
        for (int level = lv; level < m_TopLevel; level++)
        {
            lv = level;
            List<T> unlocks = getUnlocks(level);
            if (unlocks.Count > 0) return [.. unlocks.Select(describe)];
        }
        return [];
    }

    private static void AddSpeedUpButtons(
        List<FunctionBtnData> buttons, TimedJob job, EMFunctionBtnType byDiamonds, EMFunctionBtnType byItems)
    {
        buttons.Add(new(byDiamonds, job.Price));
        buttons.Add(new(byItems));
    }

    private CityBuildingLevelUpConfig? GetLevelConfig(int level) => level >= 1 && level <= m_TopLevel
        ? ConfigDataMgr.Instance.GetBuildingLevelConfigByIDLv((int)m_BuildingType, level)
        : null;
}
