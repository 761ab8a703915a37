using Client;
using Common;
using Server;

namespace VelkGame;

// Starts, cancels and finishes construction, upgrades and removals.
public sealed partial class CityModel
{
    private const string ConfirmRemovalText = Texts.BoxOk, CancelRemovalText = Texts.RemovalCancel;

    /// <summary>
    /// Returns whether the castle's level allows another building of the given type. If not, tells the player which castle level
    /// does.
    /// </summary>
    public bool CheckCanBuild(EMBuildingType type)
    {
        int limit = City.GetBuildingLimitByType(type);
        if (City.GetBuildingNumByType(type) < limit) return true;

        int? castleLevel = FindCastleLevelWithHigherLimit(type, limit);
        TipsUtil.OpenTips(castleLevel == null ? Texts.NoMoreOfThisBuilding : Localize(Texts.CityMoreAt, castleLevel));
        return false;
    }

    public void OnClickStartBuild(AreaData area, EMBuildingType type)
    {
        if (area.m_AreaState != EMAreaState.Empty) return;
        if (GetFirstLevel(type) is not { } level) return;

        bool needsBuilder = level.UpTime > 0;
        if (needsBuilder && !CheckHasFreeBuilder()) return;
        if (!CheckHasResources(level)) return;

        Build(area, type, instantly: false);
    }

    /// <summary>Builds instantly. This costs diamonds in addition to the resources, but requires no builder.</summary>
    public void OnClickInstantBuild(AreaData area, EMBuildingType type)
    {
        if (area.m_AreaState != EMAreaState.Empty) return;
        if (GetFirstLevel(type) is not { } level) return;
        if (!CheckHasResources(level)) return;

        int price = CityRules.GetInstantUpgradePrice(level, City.Bonuses);
        if (PlayerContext.CheckDiamonds(price)) Build(area, type, instantly: true);
    }

    public void OnClickUpgradeBuilding(BuildingData building)
    {
        if (MustUpgradeCastleFirst(building) || building.Job != null) return;
        if (!CheckHasFreeBuilder()) return;
        if (!CheckIsUpgradeAnswered(building, instantly: true)) return;

        Upgrade(building, instantly: false);
    }

    public void OnClickInstantUpgrade(BuildingData building)
    {
        if (MustUpgradeCastleFirst(building) || building.Job != null) return;
        if (building.m_Level == building.m_TopLevel) return;
        if (!CheckIsUpgradeAnswered(building, instantly: false)) return;

        int level = building.m_Level;
        ConfirmPayment(GetPrice, Texts.AskFinishUpgrade, onConfirm: () => Upgrade(building, instantly: true));

        int? GetPrice()
        {
            // An earlier request may have upgraded the building in the meantime.
            bool isStillPossible = building.Job == null && building.m_Level == level;
            return isStillPossible ? building.InstantUpgradePrice : null;
        }
    }

    public void OnClickUpgradeCancel(BuildingData building) =>
        PopUpUtil.Confirm(Texts.AskStopUpgrade, () => CancelUpgrade(building));

    public void OnClickRemoveBuilding(BuildingData building)
    {
        if (!CheckHasFreeBuilder()) return;

        string time = Duration.Full(building.m_CurrLevelConfig?.DismantleTime ?? 0);
        string question = Localize(Texts.AskRemoveBuilding, building.m_Level, time);
        PopUpUtil.Confirm(question, () => Remove(building), ok: ConfirmRemovalText, cancel: CancelRemovalText);
    }

    public void OnClickRemoveCancel(BuildingData building) => PopUpUtil.Confirm(
        Texts.AskStopRemoval, () => CancelRemoval(building), ok: ConfirmRemovalText, cancel: CancelRemovalText);

    private static void CancelUpgrade(BuildingData building) => CancelJob<CancelBuildingUpdateReply>(
        building, new() { cancelBuildingUpdate = new() { instanceId = building.m_InstanceID } }, building.CancelUpgrade);

    private static void Remove(BuildingData building) => Send<SetPlayerBuildingRemoveReply>(
        new() { setPlayerBuildingRemove = new() { instanceId = building.m_InstanceID } },
        reply => StartNewJob(building, EMPropSpeedupType.Removing, reply.startTime, reply.endTime));

    private static void CancelRemoval(BuildingData building) => CancelJob<CancelBuildingRemoveReply>(
        building, new() { cancelBuildingRemove = new() { instanceId = building.m_InstanceID } }, building.CancelRemove);

    /// <summary>Asks the server to cancel a building's job, and pauses the job until the reply arrives.</summary>
    private static void CancelJob<TReply>(BuildingData building, ClientMessage request, Action cancel)
        where TReply : Record, IReply
    {
        // If the countdown ended before the reply arrived, the client would finish a job that the server has canceled.
        TimeEvent? countdown = building.Job?.Countdown;
        countdown?.SetPauseState(true);
        long pausedAt = EngineUtil.GetServerTime();
        NetworkManager.Instance.Send<TReply>(request, _ => FinishCanceling(), Resume);

        void FinishCanceling()
        {
            cancel();
            ReleaseBuilder(building);
            NotifyChanged(building);
        }

        void Resume(RESULT result)
        {
            countdown?.SetPauseState(false);
            countdown?.UpdateTime((int)(EngineUtil.GetServerTime() - pausedAt));
            ServerMessages.ShowError(result);
        }
    }

    /// <summary>
    /// Starts a job that the server has confirmed. If the connection was lost in the meantime, the job may have begun long ago.
    /// </summary>
    private static void StartNewJob(BuildingData building, EMPropSpeedupType job, int startTime, int endTime) =>
        StartJob(building, job, total: endTime - startTime, rest: GetTimeLeft(startTime, endTime));

    /// <summary>
    /// Returns how many seconds of a job are left, but never more than it takes, because the client's clock may be a second behind.
    /// </summary>
    private static int GetTimeLeft(int startTime, int endTime) => Math.Min(GetSecondsUntil(endTime), endTime - startTime);

    private static int GetSecondsUntil(int time) => time - (int)EngineUtil.GetServerTime();

    /// <summary>Starts a job in a building, and assigns a free builder to it.</summary>
    /// <param name="isRestored">Whether the job was already in progress at login. If so, it keeps its builder.</param>
    private static void StartJob(BuildingData building, EMPropSpeedupType job, int total, int rest, bool isRestored = false)
    {
        building.StartJob(job, total, rest);
        QueueData? builder = Builders.AddToQueue(building, isRestored);
        if (builder != null) EventManager.BrocastT(CityEvents.BuilderChanged, builder);
        NotifyChanged(building);
    }

    /// <summary>
    /// Updates current jobs and training times after the VIP level has changed. The VIP level affects how early players can
    /// finish a job for free, and how long training takes.
    /// </summary>
    private static void OnVipLevelChanged()
    {
        foreach (BuildingData building in City.m_BuildingDataDic.Values.ToArray())
        {
            if (building.Job is not { } job) continue;

            building.StartJob(job.Kind, job.Total, job.SecondsLeft);
            NotifyChanged(building);
        }
        UpdateTrainingTimes();
    }

    private static void ReleaseBuilder(BuildingData building)
    {
        QueueData? builder = Builders.RemoveFromQueue(building);
        if (builder != null) EventManager.BrocastT(CityEvents.BuilderChanged, builder);
    }

    private static void Build(AreaData area, EMBuildingType type, bool instantly) => Send<SetPlayerBuildingCreateReply>(
        new()
        {
            setPlayerBuildingCreate = new() { buildingId = (int)type, baseId = area.m_AddressNumber, isSkip = instantly ? 1 : 0 },
        },
        reply =>
        {
            if (reply.buildingInfo is { } record) OnBuildBuilding(area, type, record, instantly);
        });

    private static void OnBuildBuilding(AreaData area, EMBuildingType type, Building record, bool instantly)
    {
        if (ConfigDataMgr.Instance.GetBuildingConfigByID((int)type) is not { } row) return;

        var building = new BuildingData();
        building.InitBuilding(record.id, area, row, record, record.level);
        building.SetLockState(EMBuildingLockState.Unlocked);
        City.SaveBuilding(building);
        if (!instantly)
        {
            SoundManager.Instance.Play2DSound("ui_building_constructing");
            StartNewJob(building, EMPropSpeedupType.Building, record.startTime, record.endTime);
        }

        // Report the start of construction before its end, even if construction is instant.
        EventManager.Brocast(EventNameConstant.EventBuildBuilding, area.m_AddressNumber);
        if (instantly) OnBuildFinish(building);
    }

    private static void OnBuildFinish(BuildingData building)
    {
        building.BuildFinish();
        ReleaseBuilder(building);
        NotifyJobFinished(building);
        TipsUtil.OpenTips(Texts.ConstructionFinished);
        EventManager.Brocast(EventNameConstant.EventBuildFinish, building.m_AddressNumber);
    }

    /// <summary>
    /// Returns whether the server has answered the request to upgrade a building normally or instantly, and tells the player if
    /// not. Until then, another request could be for the next level, whose cost the player hasn't seen.
    /// </summary>
    private static bool CheckIsUpgradeAnswered(BuildingData building, bool instantly)
    {
        int isSkip = instantly ? 1 : 0;
        return NetworkManager.Instance.CheckIsAnswered(request =>
            request.setPlayerBuildingUpdate is { } upgrade
            && upgrade.instanceId == building.m_InstanceID && upgrade.isSkip == isSkip);
    }

    private static void Upgrade(BuildingData building, bool instantly) => Send<SetPlayerBuildingUpdateReply>(
        new() { setPlayerBuildingUpdate = new() { instanceId = building.m_InstanceID, isSkip = instantly ? 1 : 0 } },
        reply =>
        {
            if (instantly)
            {
                CompleteUpgrade(building, reply.Level);
            }
            else
            {
                building.IsHelpRequested = false;
                StartNewJob(building, EMPropSpeedupType.Upgrading, reply.startTime, reply.endTime);
            }
            EventManager.Brocast(EventNameConstant.EventBuildUpgrading, building.m_AddressNumber);
        });

    private static void OnUpgradeFinish(BuildingData building)
    {
        CompleteUpgrade(building, level: 0);
        if (building is MarketData market)
        {
            // An exchange around this time may count toward the old or the new daily limit, so ask the server.
            UpdateExchangeNum(market);
        }
        else
        {
            NetworkManager.Instance.SendProtobufMessage(
                new() { getPlayerBuildingInfo = new() { instanceId = building.m_InstanceID } });
        }
        EventManager.Brocast(EventNameConstant.EventBuildUpgraded, building.m_AddressNumber);
    }

    /// <param name="level">The new level; 0 for the next one.</param>
    private static void CompleteUpgrade(BuildingData building, int level)
    {
        building.UpgradeFinish(level);
        ReleaseBuilder(building);
        NotifyJobFinished(building);
        AnnounceLevelUp(building);
        if (building == City.m_MainCastleData) OnCastleLevelUp();
    }

    private static void OnRemoveFinish(BuildingData building)
    {
        ReleaseBuilder(building);
        City.RemoveBuildingData(building);
        building.Clear();
        NotifyChanged(building);
        SoundManager.Instance.Play2DSound("ui_building_demolish");
        TipsUtil.OpenTips(Texts.BuildingRemoved);
    }

    private static void NotifyJobFinished(BuildingData building)
    {
        NotifyChanged(building);
        EventManager.BrocastT(CityEvents.JobFinished, building);
    }

    /// <summary>
    /// Returns whether the castle has to be upgraded before the building, because no building can have a higher level than the
    /// castle.
    /// </summary>
    private static bool MustUpgradeCastleFirst(BuildingData building) =>
        building != City.m_MainCastleData && building.m_Level >= (City.m_MainCastleData?.m_Level ?? 0);

    /// <summary>Returns whether a builder is free, and tells the player if not.</summary>
    private static bool CheckHasFreeBuilder()
    {
        EMConstructionQueueState state = Builders.GetQueueState;
        if (state == EMConstructionQueueState.HasEmpty) return true;

        // The pop-up only informs the player, so there's nothing to do when they confirm it.
        bool canHire = state == EMConstructionQueueState.NoEmptyHasLocked;
        PopUpUtil.Confirm(canHire ? Texts.BuildersBusyRentOne : Texts.BuildersBusy, onConfirm: () => { });
        return false;
    }

    /// <summary>Returns whether the player has the resources for a building's level, and tells the player if not.</summary>
    private static bool CheckHasResources(CityBuildingLevelUpConfig level)
    {
        List<IntInt> cost = CityRules.ApplyReduction(level.UpConsume, City.Bonuses.BuildingCostReduction);
        if (cost.TrueForAll(need => Player.GetCurrencyNumById(need.m_Key) >= need.m_Value)) return true;

        PopUpUtil.Confirm(Texts.NotEnoughResources, onConfirm: () => { });
        return false;
    }

    /// <summary>Returns the next castle level that allows more buildings of the given type, or null if there's none.</summary>
    private static int? FindCastleLevelWithHigherLimit(EMBuildingType type, int currentLimit)
    {
        if (City.m_MainCastleData is not { } castle) return null;

        for (int level = castle.m_Level + 1; level <= castle.m_TopLevel; level++)
        {
            int limit = ConfigDataMgr.Instance.GetLimitBuildingNum(level).GetValueOrDefault((int)type);
            if (limit > currentLimit) return level;
        }
        return null;
    }

    private static CityBuildingLevelUpConfig? GetFirstLevel(EMBuildingType type) =>
        ConfigDataMgr.Instance.GetBuildingLevelConfigByIDLv((int)type, 1);
}
