using Common;

namespace VelkGame;

// Restoring the city at login, and unlocking parts of it.
public sealed partial class CityModel
{
    private void OnResetBuildingBaseState()
    {
        Dictionary<int, int> knownLevels = City.m_BuildingLevelCacheDic;
        foreach (BuildingData building in City.m_BuildingDataDic.Values)
        {
            if (building.m_OriData is not { } record) continue;
            Restore(building, record);
            if (!knownLevels.TryGetValue(building.m_InstanceID, out int level) || level < 1 || level >= building.m_Level)
                continue;
            ShowLevelUp(building);
            if (building == City.m_MainCastleData) EventManager.Brocast(EventNameConstant.EventMainCastleUpgraded);
        }
        City.RecordBuildingLevel();
    }

    private static void Restore(BuildingData building, Building record)
    {
        int now = (int)EngineUtil.GetServerTime(), total = record.endTime - record.startTime, rest = record.endTime - now;
        switch (record.status)
        {
            case BUILDING_STATUS.BUILDING_STATUS_CREATE:
                StartJob(building, EMPropSpeedupType.Building, total, rest, isRestored: true);
                break;
            case BUILDING_STATUS.BUILDING_STATUS_UPDATE:
                StartJob(building, EMPropSpeedupType.Upgrading, total, rest, isRestored: true);
                break;
            case BUILDING_STATUS.BUILDING_STATUS_REMOVE:
                StartJob(building, EMPropSpeedupType.Removing, total, rest, isRestored: true);
                break;
        }
        building.IsHelpRequested = record.helpStatus != HELP_STATUS.HELP_STATUS_NONE;
        if (record.endPower > now) building.StartIncrease(record.endPower - now);
        switch (building)
        {
            case TrainingCampData camp when record.workStatus == WORK_STATUS.WORK_STATUS_PROGRESS:
                camp.ContinueTrain(record.workId, rest, record.workCount);
                break;
            case TrainingCampData camp when record.workStatus == WORK_STATUS.WORK_STATUS_REWARD:
                camp.OnRestoreTrainFinish(record.workId, record.workCount);
                break;
            case ResearchInstituteData academy when record.workStatus == WORK_STATUS.WORK_STATUS_PROGRESS:
                if (City.GetResearchConfigByID(record.workId) is { } research) academy.StartResearch(research, total, rest);
                break;
            case MarketData market:
                market.StartDay(record.workCount);
                break;
            case AdvBuildingData stage when record.endWork > now:
                stage.StartColdDown(record.endWork - now);
                break;
        }
    }

    /// <summary>
    /// Locks and unlocks plots and buildings according to the castle's level. Only buildings that are unlocked later, during the
    /// session, wait for a tap that shows their unlock animation.
    /// </summary>
    private static void InitLockState()
    {
        if (City.m_MainCastleData is not { } castle) return;
        foreach (BuildingData building in City.m_BuildingDataDic.Values)
        {
            building.SetLockState(
                building.m_UnlockLevel > castle.m_TopLevel ? EMBuildingLockState.NotOpen
                : building.m_UnlockLevel > castle.m_Level ? EMBuildingLockState.Locked
                : EMBuildingLockState.Unlocked);
        }
        foreach (AreaData area in City.m_AreaDataDic.Values)
        {
            if (area.m_UnlockLevel > castle.m_Level) area.ChangeAreaState(EMAreaState.Locked);
            else area.UnlockArea();
        }
    }

    private static void OnCastleLevelUp()
    {
        foreach (BuildingData building in City.GetNeedUnlockBuilding())
        {
            building.SetLockState(EMBuildingLockState.NeedUnlock);
            NotifyChanged(building);
        }
        foreach (AreaData area in City.GetNeedUnlockArea())
        {
            area.UnlockArea();
            EventManager.BrocastT(CityEvents.PlotUnlocked, area);
        }
        EventManager.Brocast(EventNameConstant.EventMainCastleUpgraded);
    }

    private static void ShowLevelUp(BuildingData building) => ShowNowOrLater(
        UIManager.Instance.GetTaskBaseByName(ComDef.UpgradeBuildingUITask) is UpgradeBuildingUITask { IsShow: true } screen
            && screen.Building == building,
        () => TipsUtil.OpenBuildingLvUp(building));

    /// <summary>Shows a pop-up now if the player is waiting for it, or else on returning to the main screen.</summary>
    private static void ShowNowOrLater(bool isAwaited, ActionShowUI popup)
    {
        if (isAwaited) popup();
        else UIManager.Instance.AddMainPopupAction(popup);
    }
}
