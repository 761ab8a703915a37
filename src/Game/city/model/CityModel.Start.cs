using Common;

namespace VelkGame;

// Restores the city at login, and unlocks plots and buildings when the castle reaches a new level.
public sealed partial class CityModel
{
    /// <summary>Restores jobs at login, and announces upgrades that were finished while the player was away.</summary>
    private void OnResetBuildingBaseState()
    {
        Dictionary<int, int> knownLevels = City.m_BuildingLevelCacheDic;
        foreach (BuildingData building in City.m_BuildingDataDic.Values)
        {
            if (building.m_OriData is not { } record) continue;

            RestoreBuilding(building, record);

            // The known level is 0 if the building is new to this computer.
            int knownLevel = knownLevels.GetValueOrDefault(building.m_InstanceID);
            bool wasUpgraded = knownLevel >= 1 && knownLevel < building.m_Level;
            if (!wasUpgraded) continue;

            AnnounceLevelUp(building);
            if (building == City.m_MainCastleData) EventManager.Brocast(EventNameConstant.EventMainCastleUpgraded);
        }
        City.RecordBuildingLevel();
    }

    private static void RestoreBuilding(BuildingData building, Building record)
    {
        // The record's start and end time belong to whatever is in progress: construction, training or research.
        int now = (int)EngineUtil.GetServerTime();
        int total = record.endTime - record.startTime;
        int rest = record.endTime - now;

        if (GetConstructionJobKind(record) is { } job) StartJob(building, job, total, rest, isRestored: true);
        building.IsHelpRequested = record.helpStatus != HELP_STATUS.HELP_STATUS_NONE;

        int boostSecondsLeft = record.endPower - now;
        if (boostSecondsLeft > 0) building.StartIncrease(boostSecondsLeft);

        RestoreWork(building, record, total, rest, now);
    }

    /// <summary>
    /// Restores what's specific to a type of building: training, research, the market's daily limit or a cooldown.
    /// </summary>
    /// <param name="total">Duration of the training or research, in seconds.</param>
    /// <param name="rest">Seconds until the training or research is finished.</param>
    private static void RestoreWork(BuildingData building, Building record, int total, int rest, int now)
    {
        switch (building)
        {
            case TrainingCampData camp:
                RestoreTraining(camp, record, rest);
                break;
            case ResearchInstituteData academy:
                RestoreResearch(academy, record, total, rest);
                break;
            case MarketData market:
                // For the market, workCount is the amount that the player has already bought today.
                market.StartDay(received: record.workCount);
                break;
            case AdvBuildingData stage when record.endWork > now:
                stage.StartColdDown(record.endWork - now);
                break;
        }
    }

    private static EMPropSpeedupType? GetConstructionJobKind(Building record) => record.status switch
    {
        BUILDING_STATUS.BUILDING_STATUS_CREATE => EMPropSpeedupType.Building,
        BUILDING_STATUS.BUILDING_STATUS_UPDATE => EMPropSpeedupType.Upgrading,
        BUILDING_STATUS.BUILDING_STATUS_REMOVE => EMPropSpeedupType.Removing,
        _ => null,
    };

    private static void RestoreResearch(ResearchInstituteData academy, Building record, int total, int rest)
    {
        if (record.workStatus != WORK_STATUS.WORK_STATUS_PROGRESS) return;

        ResearchData? research = City.GetResearchConfigByID(record.workId);
        if (research != null) academy.StartResearch(research, total, rest);
    }

    private static void RestoreTraining(TrainingCampData camp, Building record, int rest)
    {
        if (record.workStatus == WORK_STATUS.WORK_STATUS_PROGRESS)
            camp.ContinueTrain(record.workId, rest, record.workCount);
        else if (record.workStatus == WORK_STATUS.WORK_STATUS_REWARD)
            camp.OnRestoreTrainFinish(record.workId, record.workCount);
    }

    /// <summary>
    /// Locks and unlocks plots and buildings at login, according to the castle's level. Buildings that become available later in
    /// the session aren't unlocked until the player taps them, which plays an animation.
    /// </summary>
    private static void InitLockState()
    {
        if (City.m_MainCastleData is not { } castle) return;

        foreach (BuildingData building in City.m_BuildingDataDic.Values)
            building.SetLockState(GetLockState(building, castle));

        foreach (AreaData plot in City.m_AreaDataDic.Values)
        {
            if (plot.m_UnlockLevel > castle.m_Level)
                plot.ChangeAreaState(EMAreaState.Locked);
            else
                plot.UnlockArea();
        }
    }

    private static EMBuildingLockState GetLockState(BuildingData building, MainCastleData castle)
    {
        if (building.m_UnlockLevel > castle.m_TopLevel) return EMBuildingLockState.NotOpen;

        return building.m_UnlockLevel > castle.m_Level ? EMBuildingLockState.Locked : EMBuildingLockState.Unlocked;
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

    private static void AnnounceLevelUp(BuildingData building)
    {
        var screen = UIManager.Instance.GetTaskBaseByName(ComDef.UpgradeBuildingUITask) as UpgradeBuildingUITask;
        bool isPlayerWaiting = screen is { IsShow: true } && screen.Building == building;
        ShowPopupNowOrLater(isPlayerWaiting, () => TipsUtil.OpenBuildingLvUp(building));
    }

    /// <summary>Shows a pop-up right away, or as soon as the player returns to the main screen.</summary>
    private static void ShowPopupNowOrLater(bool showNow, ActionShowUI popup)
    {
        if (showNow) popup();
        else UIManager.Instance.AddMainPopupAction(popup);
    }
}
