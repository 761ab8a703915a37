using Common;
using static VelkGame.EMBuildingBuildState;

namespace VelkGame;

/// <summary>
/// One building: where it stands, its level with what the tables say about it, and the job that runs in it. Buildings with a
/// function of their own derive from it.
/// </summary>
public partial class BuildingData
{
    private static CityData City => PlayerContext.Instance.cityData;

    /// <summary>The server's id of the building.</summary>
    public int m_InstanceID { get; private set; } = -1;

    /// <summary>The address of the plot it stands on; -1 once it is gone.</summary>
    public int m_AddressNumber { get; private set; } = -1;

    public EMBuildingType m_BuildingType { get; private set; }
    public string m_BuildingName { get; private set; } = "";
    public string m_BuildingDesc { get; private set; } = "";
    public string m_BuildingIcon { get; private set; } = "";
    public int m_TopLevel { get; private set; }

    /// <summary>The castle level that opens the building.</summary>
    public int m_UnlockLevel { get; private set; }

    /// <summary>The lower, the earlier the queues suggest an upgrade.</summary>
    public int m_UpgradePriority { get; private set; }

    public EMBuildingLockState m_BuildingLockState { get; private set; }
    public AreaData? m_AreaData { get; private set; }

    /// <summary>The server's record from which the building was made; running jobs are restored from it.</summary>
    public Building? m_OriData { get; private set; }

    /// <summary>Whether the player has asked the alliance to help with the current job.</summary>
    public bool IsHelpRequested { get; set; }

    public CityBuildingLevelUpConfig? m_CurrLevelConfig { get; private set; }

    /// <summary>What the next level needs; null at the top.</summary>
    public CityBuildingLevelUpConfig? m_NextLevelConfig { get; private set; }

    /// <summary>0 until the first construction is done.</summary>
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
        m_BuildingType = (EMBuildingType)row.BuildID;
        m_TopLevel = row.TopLv;
        m_UnlockLevel = row.UnlockLv;
        m_UpgradePriority = row.BuildPriority;
        m_BuildingName = ConfigDataMgr.Instance.GetBuildingNameByID(row.BuildID) ?? "";
        m_BuildingDesc = ConfigDataMgr.Instance.GetBuildingDescByID(row.BuildID) ?? "";
        m_BuildingIcon = row.Resource;
        m_OriData = record;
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

    /// <summary>Moves the building; whoever moves it tells both plots.</summary>
    public void SetAreaData(AreaData plot)
    {
        m_AreaData = plot;
        m_AddressNumber = plot.m_AddressNumber;
    }

    /// <summary>Takes a removed building out of the city.</summary>
    public void Clear()
    {
        EndJob();
        StopCollectTime();
        App.Current.Store.Delete(CollectedKey);
        m_AreaData?.RemoveBuilding();
        m_AreaData = null;
        m_OriData = null;
        m_AddressNumber = -1;
        m_BuildingType = EMBuildingType.None;
        m_Level = -1;
    }

    public bool IsWorking => Work != null;

    public virtual bool HasSomethingToCollect => m_CanCollect;

    /// <summary>The seconds of an upgrade to the next level.</summary>
    public int m_FixedUpgradeTotalTime => m_NextLevelConfig is { } next
        ? CityRules.ApplyReduction(next.UpTime, City.Bonuses.BuildingTimeReduction)
        : int.MaxValue;

    /// <summary>The currencies and amounts that the next level costs.</summary>
    public List<IntInt> m_UpgradeResourcesNeeds =>
        CityRules.ApplyReduction(m_NextLevelConfig?.UpConsume, City.Bonuses.BuildingCostReduction);

    /// <summary>The diamonds that reach the next level at once.</summary>
    public int InstantUpgradePrice => CityRules.GetInstantUpgradePrice(m_NextLevelConfig, City.Bonuses);

    /// <summary>The other buildings and the stock allow the next level.</summary>
    public bool BuildingCanUpgrade => m_NextLevelConfig is { } next
        && CityUtil.GetIntInt(next.UpCondition).All(need => City.GetBuildingLevelByType(need.m_Key) >= need.m_Value)
        && m_UpgradeResourcesNeeds.All(need => PlayerContext.Instance.GetCurrencyNumById(need.m_Key) >= need.m_Value);

    /// <summary>An upgrade can start now; a queue is free for it.</summary>
    public bool AllRequirementQualified(int level = -1) => (level == -1 ? m_Level : level) < m_TopLevel && BuildingCanUpgrade
        && City.m_QueueDataMgr.GetQueueState == EMConstructionQueueState.HasEmpty;

    /// <summary>The buttons that appear around the tapped building.</summary>
    public virtual List<FunctionBtnData> GetFunctionBtnData()
    {
        List<FunctionBtnData> buttons = [new(EMFunctionBtnType.Info)];
        buttons.AddRange(m_BuildingBuildState switch
        {
            InBuilding => SpeedUps(EMFunctionBtnType.BuildSpeedupByCoin, EMFunctionBtnType.BuildSpeedupByItem),
            InUpgrading => SpeedUps(EMFunctionBtnType.UpgradeSpeedupByCoin, EMFunctionBtnType.UpgradeSpeedupByItem),
            InRemoving => SpeedUps(EMFunctionBtnType.RemoveSpeedupByCoin, EMFunctionBtnType.RemoveSpeedupByItem),
            _ => [new(m_Level == m_TopLevel ? EMFunctionBtnType.UpgradeFullLevel : EMFunctionBtnType.Upgrade)],
        });
        // A boost would go with a building that is torn down.
        if (HasBoost && m_BuildingBuildState is not (InBuilding or InRemoving))
            buttons.Add(new(m_IncreaseRestTime > 0 ? EMFunctionBtnType.InIncreaseing : EMFunctionBtnType.Increase));
        return buttons;

        FunctionBtnData[] SpeedUps(EMFunctionBtnType coin, EMFunctionBtnType item) => [new(coin, Job!.Price), new(item)];
    }

    public string GetBuildingInfo() => $"建筑ID: {m_InstanceID} 建筑地址: {m_AddressNumber} 建筑类型: {m_BuildingName} "
        + $"建筑状态: {m_BuildingBuildState} 等级: {m_Level}";

    protected virtual void OnLockStateChanged()
    {
    }

    /// <summary>Reads what the tables say about the new level.</summary>
    protected virtual void OnLevelUpdate()
    {
        m_CurrLevelConfig = LevelRow(m_Level);
        m_NextLevelConfig = LevelRow(m_Level + 1);
        ReadOutput();
    }

    /// <summary>
    /// Puts the buttons of work that runs in the building in the place of the upgrade, which has to wait for it.
    /// </summary>
    private protected void OfferWorkSpeedUps(List<FunctionBtnData> buttons, EMFunctionBtnType coin, EMFunctionBtnType item)
    {
        buttons.RemoveAll(button => button.m_Type is EMFunctionBtnType.Upgrade or EMFunctionBtnType.UpgradeFullLevel);
        buttons.Add(new(coin, Work!.Price));
        buttons.Add(new(item));
    }

    /// <summary>What the nearest higher level below the top opens, as names and icons.</summary>
    private protected List<StringString> GetNearestUnlock<T>(Func<int, List<T>> opensAt, Func<T, StringString> show, out int lv)
    {
        lv = m_Level + 1;
        for (int level = lv; level < m_TopLevel; level++)
        {
            lv = level;
            if (opensAt(level) is { Count: > 0 } rows) return [.. rows.Select(show)];
        }
        return [];
    }

    private CityBuildingLevelUpConfig? LevelRow(int level) => level >= 1 && level <= m_TopLevel
        ? ConfigDataMgr.Instance.GetBuildingLevelConfigByIDLv((int)m_BuildingType, level)
        : null;
}
