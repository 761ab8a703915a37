namespace VelkGame;

// Handles taps on the city, and opens the screens of buildings and plots.
public sealed partial class CityModel
{
    /// <summary>
    /// Distance between the center of the view and a selected plot, in world units. The plot appears above the center, so that
    /// the construction screen doesn't cover it.
    /// </summary>
    private const float PlotOffset = 45;

    private readonly Dictionary<string, Action> _cameraMoves = [];
    private BuildingData? _movedBuilding;

    /// <summary>Connects the model to the scene, so that it reacts to taps and controls the camera.</summary>
    public void StartCityModel(CityView view, BuildCameraController camera)
    {
        m_CityView = view;
        m_CameraCtrl = camera;
        SoundManager.Instance.PlayCityBgSound();
        SoundManager.Instance.PlayAmbienceSound("am_field");

        camera.StateChanged += _ => view.RefreshBuildings();
        camera.Tapped += OnTap;
        EventManager.AddListener(EventNameConstant.EventOnMainFunctionAni, _ => OnReturnToMainScreen(), view.Scope);
        App.Current.Root.BackPressed.Add(OnBackPressed);
        view.Scope.OnEnd(() => App.Current.Root.BackPressed.Remove(OnBackPressed));

        view.RefreshBuildings();

        void OnReturnToMainScreen()
        {
            if (camera.m_IsInEnlarge) LoseFocus();
            // Deselect the building, unless the player is choosing a new plot for it.
            if (_movedBuilding == null) CloseAllItemFunctionBtn();
        }
    }

    public void OnClickBuildingItem(BuildingItem item)
    {
        BuildingData building = item.m_Data;
        if (_movedBuilding != null)
        {
            OnClickWhileMovingBuilding(building);
            return;
        }

        // A tap doesn't finish a removal, because the player may want to cancel it.
        bool isBeingRemoved = building.m_BuildingBuildState == EMBuildingBuildState.InRemoving;
        if (building.IsFreeToFinish && !isBeingRemoved)
        {
            OnClickFreeBtn(building.m_InstanceID);
            return;
        }

        if (building.m_CanCollect) OnClickCollect(building);

        bool isUnlocked = TryUnlock(item);
        if (!isUnlocked) return;

        m_CityView?.ShowFunctionBtn(item, building.GetFunctionBtnData(), OnClickBuildingFunctionBtn);
        m_CameraCtrl?.MoveTo(item);
    }

    /// <summary>Unlocks a building if the castle's level is high enough, or shows the required level.</summary>
    /// <returns>Whether the building is unlocked now.</returns>
    private static bool TryUnlock(BuildingItem item)
    {
        BuildingData building = item.m_Data;
        if (building.m_BuildingLockState is EMBuildingLockState.Locked or EMBuildingLockState.NotOpen)
        {
            ShowLockedMessage(building);
            return false;
        }

        if (building.m_BuildingLockState == EMBuildingLockState.NeedUnlock)
        {
            building.SetLockState(EMBuildingLockState.Unlocked);
            item.ShowUnlock();
        }
        return true;
    }

    public void OnClickAreaItem(AreaItem item)
    {
        AreaData plot = item.m_Area;
        if (_movedBuilding != null)
        {
            if (plot == _movedBuilding.m_AreaData)
                StopMovingBuilding();
            else if (plot.CanHoldResourceBuilding)
                ConfirmMove(plot);
        }
        else if (plot.m_AreaState == EMAreaState.Empty)
        {
            MoveCameraForScreen(ComDef.CreateBuildingUITask, () => m_CameraCtrl?.MoveInArea(item, distance: 0));
            Open(ComDef.CreateBuildingUITask, push: true, ("ChooseArea", plot));
        }
        else if (plot.m_AreaState == EMAreaState.Locked)
        {
            TipsUtil.OpenTips(Localize(Texts.LandOpensAtCastleLevel, plot.m_UnlockLevel));
        }
    }

    /// <summary>Shows a preview of a building on a plot, and its cost.</summary>
    public void OnClickBuildChooseBtn(AreaData plot, EMBuildingType type)
    {
        if (m_CityView?.GetAreaItemByAddress(plot.m_AddressNumber) is not { } item) return;

        MoveCameraForScreen(ComDef.CreateBuildingUITask, () => m_CameraCtrl?.MoveInArea(item, PlotOffset));
        Open(ComDef.CreateBuildingUITask, push: true, ("ChooseBuilding", type));
        item.PreViewBuilding(type);
    }

    /// <summary>Handles a click on one of the buttons around a building. Links from other screens also call this.</summary>
    public void OnClickBuildingFunctionBtn(EMFunctionBtnType type, BuildingData building)
    {
        CloseAllItemFunctionBtn();
        GuideManager.Instance.SkipTutorialFor(type);
        switch (type)
        {
            case EMFunctionBtnType.Info:
                ShowBuildingInfo(building);
                break;
            case EMFunctionBtnType.Upgrade:
                OnClickOpenUpgrade(building);
                break;
            case EMFunctionBtnType.BuildSpeedupByCoin or EMFunctionBtnType.UpgradeSpeedupByCoin
                or EMFunctionBtnType.RemoveSpeedupByCoin or EMFunctionBtnType.HeroCampSpeedupByCoin
                or EMFunctionBtnType.SoldierCampSpeedupByCoin or EMFunctionBtnType.ResearchSpeedupByCoin:
                if (building.CurrentJob is { } payable) OnClickSpeedupByCoin(payable.Kind, building);
                break;
            case EMFunctionBtnType.BuildSpeedupByItem or EMFunctionBtnType.UpgradeSpeedupByItem
                or EMFunctionBtnType.RemoveSpeedupByItem or EMFunctionBtnType.HeroCampSpeedupByItem
                or EMFunctionBtnType.SoldierCampSpeedupByItem or EMFunctionBtnType.ResearchSpeedupByItem:
                if (building.CurrentJob is { } job) OnClickSpeedupByItem(building, job.Kind);
                break;
            case EMFunctionBtnType.Increase:
                OnClickIncrease(building);
                break;
            case EMFunctionBtnType.HeroCampTrain or EMFunctionBtnType.SoldierCampTrain:
                OpenScreenAndZoomIn(building, ComDef.TrainingUITask, building.m_BuildingType);
                break;
            case EMFunctionBtnType.Research:
                OpenScreenAndZoomIn(building, ComDef.ResearchUITask, parameter: true);
                break;
            case EMFunctionBtnType.MarketExchange:
                OpenMarket(building);
                break;
            case EMFunctionBtnType.WatchAdv:
                OpenScreenAndZoomIn(building, ComDef.AdvBuildingUITask, parameter: true);
                break;
            case EMFunctionBtnType.UpgradeFullLevel:
                TipsUtil.OpenTips("BUILDING_FAIL_CONFIG_TOP");
                break;
            case EMFunctionBtnType.InIncreaseing:
                ShowTimeLeft(building.m_IncreaseRestTime);
                break;
            case EMFunctionBtnType.InAdvColdDown:
                ShowTimeLeft(City.m_AdvBuildingData?.m_ColdDownTimeEvent?.m_Time ?? 0);
                break;
            case EMFunctionBtnType.AllianceHall:
                UIManager.Instance.MainUITask?.EventOnGuildBtnClick();
                break;
            case EMFunctionBtnType.Arena:
                UIManager.Instance.MainUITask?.EventOnArenaBtnClick();
                break;
        }
    }

    public void ShowBuildingInfo(BuildingData building) => OpenScreenAndZoomIn(building, ComDef.BuildingInfoUITask, building);

    public void OnClickOpenUpgrade(BuildingData building)
    {
        if (building.m_Level < building.m_TopLevel) OpenScreenAndZoomIn(building, ComDef.UpgradeBuildingUITask, building);
    }

    /// <summary>Starts the skald's song.</summary>
    public void OnWatchAdv() => Open(ComDef.AdvBuildingUITask, push: true, ("Watch", true));

    /// <summary>Collects the reward for listening to the whole song.</summary>
    public void OnWatchAdvFinish()
    {
        if (City.m_AdvBuildingData is { } stage) OnClickCollect(stage);
    }

    /// <summary>Opens the screen for choosing speed-up items.</summary>
    public void OnClickSpeedupByItem(BuildingData building, EMPropSpeedupType type)
    {
        // Don't waste items on a job that can be finished for free.
        if (building.IsFreeToFinish) OnClickFreeBtn(building.m_InstanceID);
        else Open(ComDef.SpeedUpUITask, push: false, ("Open", building), ("Type", type));
    }

    /// <summary>Lets the player choose a new plot for a resource building.</summary>
    public void OnClickMoveBuilding(BuildingData building)
    {
        LoseFocus();
        CloseAllItemFunctionBtn();
        _movedBuilding = building;
        EventManager.BrocastT(CityEvents.MovingChanged, building);
        TipsUtil.OpenTips(Texts.CityMoveWhere);
    }

    /// <summary>Zooms out to the whole city, and removes previews of buildings.</summary>
    public void LoseFocus()
    {
        m_CameraCtrl?.MoveOut();
        m_CityView?.ClearPreviews();
        m_CityView?.RefreshBuildings();
    }

    public void CloseAllItemFunctionBtn() => m_CityView?.CloseFunctionBtn();

    /// <summary>Deselects the building, hides its buttons and cancels moving it.</summary>
    public void ClearSelection()
    {
        StopMovingBuilding();
        CloseAllItemFunctionBtn();
    }

    /// <summary>
    /// Clears the selection, unless the tutorial is running. The tutorial may be pointing at one of the building's buttons.
    /// </summary>
    private void OnBackPressed()
    {
        if (!UIManager.Instance.IsUIShow(ComDef.GuideUI)) ClearSelection();
    }

    /// <summary>Handles a tap on a building, a plot or the ground.</summary>
    public void OnTap(Node? hit)
    {
        // Deselect the previous building, unless the player is choosing a new plot for it.
        if (_movedBuilding == null) CloseAllItemFunctionBtn();

        var building = hit as BuildingItem;
        var plot = hit?.Parent as AreaItem;
        // A tap on a plot counts as a tap on its building.
        if (building == null && plot != null) building = m_CityView?.GetBuildingItemByAddress(plot.m_Address);

        if (building != null)
            building.OnClick();
        else if (plot != null)
            OnClickAreaItem(plot);
    }

    /// <summary>
    /// Swaps the building that's being moved with the building that the player has tapped. Tapping the moved building itself
    /// cancels the move.
    /// </summary>
    private void OnClickWhileMovingBuilding(BuildingData building)
    {
        if (building == _movedBuilding)
            StopMovingBuilding();
        else if (CityRules.IsResourceBuilding(building.m_BuildingType) && building.m_AreaData is { } plot)
            ConfirmMove(plot);
    }

    private static void ShowTimeLeft(long seconds) => TipsUtil.OpenTips(Localize(Texts.CityAgainIn, Duration.Short(seconds)));

    private void OpenMarket(BuildingData building, int missingResource = 0) =>
        OpenScreenAndZoomIn(building, ComDef.MarketUITask, missingResource);

    /// <summary>Opens a building's screen and zooms in on the building.</summary>
    private void OpenScreenAndZoomIn(BuildingData building, string screen, object parameter)
    {
        if (m_CityView?.FindItem(building) is { } item)
            MoveCameraForScreen(screen, () => m_CameraCtrl?.MoveIn(item));
        Open(screen, push: true, ("Open", parameter));
    }

    /// <summary>Moves the camera for a screen now, and whenever the player returns to the screen.</summary>
    private void MoveCameraForScreen(string screen, Action move)
    {
        _cameraMoves[screen] = move;
        RestoreCameraForScreen(screen);
    }

    /// <summary>
    /// When the player returns to a screen, moves the camera back to the building or plot that the screen shows.
    /// </summary>
    public void RestoreCameraForScreen(string screen)
    {
        if (!_cameraMoves.TryGetValue(screen, out Action? moveCamera)) return;

        moveCamera();
        // Refresh the labels of the buildings, because they're hidden while the camera is zoomed in.
        m_CityView?.RefreshBuildings();
    }

    private static void Open(string screen, bool push, params ReadOnlySpan<(string Key, object? Value)> parameters) =>
        UIManager.Instance.Open(screen, push, parameters);

    private void ConfirmMove(AreaData target)
    {
        BuildingData building = _movedBuilding!;
        Send<Server.MoveBuildingBaseReply>(
            new() { moveBuildingBase = new() { instanceId = building.m_InstanceID, baseId = target.m_AddressNumber } },
            _ => FinishMove());

        void FinishMove()
        {
            MoveBuilding(building, target);
            TipsUtil.OpenTips(Texts.BuildingMoved);
            StopMovingBuilding();
        }
    }

    /// <summary>Moves a building to a different plot. If that plot already has a building, the two swap places.</summary>
    private static void MoveBuilding(BuildingData building, AreaData target)
    {
        AreaData oldPlot = building.m_AreaData!;
        BuildingData? other = target.m_BuildingData;
        oldPlot.SetBuildingData(other);
        target.SetBuildingData(building);
        building.SetAreaData(target);
        other?.SetAreaData(oldPlot);

        NotifyChanged(building);
        if (other != null) NotifyChanged(other);
    }

    /// <summary>Finishes or cancels moving a building.</summary>
    public void StopMovingBuilding()
    {
        if (_movedBuilding == null) return;
        _movedBuilding = null;
        EventManager.BrocastT(CityEvents.MovingChanged, null);
    }
}
