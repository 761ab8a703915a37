namespace VelkGame;

// Taps on the city, and the screens that they open.
public sealed partial class CityModel
{
    /// <summary>How far a plot moves up from the center of the view, to stay visible above a tall screen.</summary>
    private const float ChosenPlotRises = 45;

    private readonly Dictionary<string, Action> _looks = [];
    private BuildingData? _moving;

    /// <summary>Connects the model to the scene, so that it reacts to taps and controls the camera.</summary>
    public void StartCityModel(CityView view, BuildCameraController camera)
    {
        m_CityView = view;
        m_CameraCtrl = camera;
        SoundManager.Instance.PlayCityBgSound();
        SoundManager.Instance.PlayAmbienceSound("am_field");
        camera.StateChanged += _ => view.RefreshTitles();
        camera.Tapped += OnTap;
        // Zoom out whenever the player returns to the main screen, however the last screen was closed.
        EventManager.AddListener(EventNameConstant.EventOnMainFunctionAni, _ =>
        {
            if (camera.m_IsInEnlarge) LoseFocus();
            // The building that was selected before is no longer of interest.
            if (_moving == null) CloseAllItemFunctionBtn();
        }, view.Scope);
        App.Current.Root.BackPressed.Add(StepBack);
        view.Scope.OnEnd(() => App.Current.Root.BackPressed.Remove(StepBack));
        view.RefreshTitles();
    }

    public void OnClickBuildingItem(BuildingItem item)
    {
        BuildingData building = item.m_Data;
        if (_moving != null)
        {
            if (building == _moving) EndMoving();
            else if (CityRules.IsResourceBuilding(building.m_BuildingType) && building.m_AreaData is { } area) ConfirmMove(area);
            return;
        }
        // A tap doesn't finish a removal, because the player may want to cancel it.
        if (building is { IsFreeToFinish: true, m_BuildingBuildState: not EMBuildingBuildState.InRemoving })
        {
            OnClickFreeBtn(building.m_InstanceID);
            return;
        }
        if (building.m_CanCollect) OnClickCollect(building);
        switch (building.m_BuildingLockState)
        {
            case EMBuildingLockState.Locked or EMBuildingLockState.NotOpen:
                TellLocked(building);
                return;
            case EMBuildingLockState.NeedUnlock:
                building.SetLockState(EMBuildingLockState.Unlocked);
                item.ShowUnlock();
                break;
        }
        m_CityView?.ShowFunctionBtn(item, building.GetFunctionBtnData(), OnClickBuildingFunctionBtn);
        m_CameraCtrl?.MoveTo(item);
    }

    public void OnClickAreaItem(AreaItem item)
    {
        if (_moving != null)
        {
            if (item.m_Area == _moving.m_AreaData) EndMoving();
            else if (item.m_Area.CanHoldResourceBuilding) ConfirmMove(item.m_Area);
        }
        else if (item.m_Area.m_AreaState == EMAreaState.Empty)
        {
            LookFor(ComDef.CreateBuildingUITask, () => m_CameraCtrl?.MoveInArea(item, 0));
            Open(ComDef.CreateBuildingUITask, push: true, ("ChooseArea", item.m_Area));
        }
        else if (item.m_Area.m_AreaState == EMAreaState.Locked)
        {
            TipsUtil.OpenTips(Localize(Texts.LandOpensAtCastleLevel, item.m_Area.m_UnlockLevel));
        }
    }

    /// <summary>Shows a preview of a building on a plot, and its cost.</summary>
    public void OnClickBuildChooseBtn(AreaData plot, EMBuildingType type)
    {
        if (m_CityView?.GetAreaItemByAddress(plot.m_AddressNumber) is not { } item) return;
        LookFor(ComDef.CreateBuildingUITask, () => m_CameraCtrl?.MoveInArea(item, ChosenPlotRises));
        Open(ComDef.CreateBuildingUITask, push: true, ("ChooseBuilding", type));
        item.PreViewBuilding(type);
    }

    /// <summary>Handles a click on one of the buttons around a building. Links from other screens come here, too.</summary>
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
                if (building.Running is { } payable) OnClickSpeedupByCoin(payable.Kind, building);
                break;
            case EMFunctionBtnType.BuildSpeedupByItem or EMFunctionBtnType.UpgradeSpeedupByItem
                or EMFunctionBtnType.RemoveSpeedupByItem or EMFunctionBtnType.HeroCampSpeedupByItem
                or EMFunctionBtnType.SoldierCampSpeedupByItem or EMFunctionBtnType.ResearchSpeedupByItem:
                if (building.Running is { } job) OnClickSpeedupByItem(building, job.Kind);
                break;
            case EMFunctionBtnType.Increase:
                OnClickIncrease(building);
                break;
            case EMFunctionBtnType.HeroCampTrain or EMFunctionBtnType.SoldierCampTrain:
                OpenOver(building, ComDef.TrainingUITask, building.m_BuildingType);
                break;
            case EMFunctionBtnType.Research:
                OpenOver(building, ComDef.ResearchUITask, true);
                break;
            case EMFunctionBtnType.MarketExchange:
                OpenMarket(building);
                break;
            case EMFunctionBtnType.WatchAdv:
                OpenOver(building, ComDef.AdvBuildingUITask, true);
                break;
            case EMFunctionBtnType.UpgradeFullLevel:
                TipsUtil.OpenTips("BUILDING_FAIL_CONFIG_TOP");
                break;
            case EMFunctionBtnType.InIncreaseing:
                TellRest(building.m_IncreaseRestTime);
                break;
            case EMFunctionBtnType.InAdvColdDown:
                TellRest(City.m_AdvBuildingData?.m_ColdDownTimeEvent?.m_Time ?? 0);
                break;
            case EMFunctionBtnType.AllianceHall:
                UIManager.Instance.MainUITask?.EventOnGuildBtnClick();
                break;
            case EMFunctionBtnType.Arena:
                UIManager.Instance.MainUITask?.EventOnArenaBtnClick();
                break;
        }
    }

    private static void TellRest(long seconds) => TipsUtil.OpenTips(Localize(Texts.CityAgainIn, Duration.Short(seconds)));

    public void ShowBuildingInfo(BuildingData building) => OpenOver(building, ComDef.BuildingInfoUITask, building);

    public void OnClickOpenUpgrade(BuildingData building)
    {
        if (building.m_Level < building.m_TopLevel) OpenOver(building, ComDef.UpgradeBuildingUITask, building);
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
        _moving = building;
        EventManager.BrocastT(CityEvents.MovingChanged, _moving);
        TipsUtil.OpenTips(Texts.CityMoveWhere);
    }

    /// <summary>Zooms out to the whole city, and removes previews of buildings.</summary>
    public void LoseFocus()
    {
        m_CameraCtrl?.MoveOut();
        m_CityView?.ClearPreviews();
        m_CityView?.RefreshTitles();
    }

    public void CloseAllItemFunctionBtn() => m_CityView?.CloseFunctionBtn();

    /// <summary>Deselects the building, hides its buttons and cancels moving it.</summary>
    public void ClearSelection()
    {
        EndMoving();
        CloseAllItemFunctionBtn();
    }

    /// <summary>Clears the selection, unless the tutorial is running. It may be pointing at one of the buttons.</summary>
    private void StepBack()
    {
        if (!UIManager.Instance.IsUIShow(ComDef.GuideUI)) ClearSelection();
    }

    /// <summary>Handles a tap on a building, a plot or the ground.</summary>
    public void OnTap(Node? hit)
    {
        if (_moving == null) CloseAllItemFunctionBtn();
        var plot = hit?.Parent as AreaItem;
        // A tap on a plot counts as a tap on its building.
        if ((hit as BuildingItem ?? m_CityView?.GetBuildingItemByAddress(plot?.m_Address ?? 0)) is { } building)
            building.OnClick();
        else if (plot != null) OnClickAreaItem(plot);
    }

    private void OpenMarket(BuildingData building, int wanted = 0) => OpenOver(building, ComDef.MarketUITask, wanted);

    /// <summary>Opens a building's screen and zooms in on the building.</summary>
    private void OpenOver(BuildingData building, string screen, object about)
    {
        if (m_CityView?.ItemOf(building) is { } item) LookFor(screen, () => m_CameraCtrl?.MoveIn(item));
        Open(screen, push: true, ("Open", about));
    }

    /// <summary>Moves the camera for a screen now, and whenever the player returns to the screen.</summary>
    private void LookFor(string screen, Action look)
    {
        _looks[screen] = look;
        RestoreCameraFor(screen);
    }

    /// <summary>Moves the camera back to the building that a screen is about, when the player returns to the screen.</summary>
    public void RestoreCameraFor(string screen)
    {
        if (!_looks.TryGetValue(screen, out Action? look)) return;
        look();
        // Hides the names of other buildings while the camera is close.
        m_CityView?.RefreshTitles();
    }

    private static bool Open(string screen, bool push, params ReadOnlySpan<(string Key, object? Value)> parameters) =>
        UIManager.Instance.Open(screen, push, parameters) != null;

    private void ConfirmMove(AreaData target)
    {
        BuildingData building = _moving!;
        Send<Server.MoveBuildingBaseReply>(
            new() { moveBuildingBase = new() { instanceId = building.m_InstanceID, baseId = target.m_AddressNumber } },
            _ =>
            {
                MoveBuilding(building, target);
                TipsUtil.OpenTips(Texts.BuildingMoved);
                EndMoving();
            });
    }

    /// <summary>Moves a building to a different plot. If there's a building on it, the two swap places.</summary>
    private static void MoveBuilding(BuildingData building, AreaData target)
    {
        AreaData old = building.m_AreaData!;
        BuildingData? other = target.m_BuildingData;
        old.SetBuildingData(other);
        target.SetBuildingData(building);
        building.SetAreaData(target);
        other?.SetAreaData(old);
        Tell(building);
        if (other != null) Tell(other);
    }

    /// <summary>Ends moving a building, or cancels it.</summary>
    public void EndMoving()
    {
        if (_moving == null) return;
        _moving = null;
        EventManager.BrocastT(CityEvents.MovingChanged, _moving);
    }
}
