namespace VelkGame;

// Taps on the scene and what they open.
public sealed partial class CityModel
{
    /// <summary>So far a plot stands above the middle when the screen below it is high.</summary>
    private const float ChosenPlotRises = 45;

    private readonly Dictionary<string, Action> _looks = [];
    private BuildingData? _moving;

    /// <summary>Takes over the scene: from now on taps act and titles follow the camera.</summary>
    public void StartCityModel(CityView view, BuildCameraController camera)
    {
        m_CityView = view;
        m_CameraCtrl = camera;
        SoundManager.Instance.PlayCityBgSound();
        SoundManager.Instance.PlayAmbienceSound("am_field");
        camera.StateChanged += _ => view.RefreshTitles();
        camera.Tapped += OnTap;
        // However a screen about a building is left, the whole city comes back.
        EventManager.AddListener(EventNameConstant.EventOnMainFunctionAni, _ =>
        {
            if (camera.m_IsInEnlarge) LoseFocus();
            // Who has been elsewhere has let go of the building that he had turned to.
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
        // Who taps what is torn down may want to keep it; only its bubble ends that.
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

    /// <summary>Shows how a kind of building would look on a plot, and what it takes.</summary>
    public void OnClickBuildChooseBtn(AreaData plot, EMBuildingType type)
    {
        if (m_CityView?.GetAreaItemByAddress(plot.m_AddressNumber) is not { } item) return;
        LookFor(ComDef.CreateBuildingUITask, () => m_CameraCtrl?.MoveInArea(item, ChosenPlotRises));
        Open(ComDef.CreateBuildingUITask, push: true, ("ChooseBuilding", type));
        item.PreViewBuilding(type);
    }

    /// <summary>Does what a button of the ring says; jumps from other screens come here too.</summary>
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

    /// <summary>Lets the skald of the stage sing.</summary>
    public void OnWatchAdv() => Open(ComDef.AdvBuildingUITask, push: true, ("Watch", true));

    /// <summary>The song is over: whoever listened gets something.</summary>
    public void OnWatchAdvFinish()
    {
        if (City.m_AdvBuildingData is { } stage) OnClickCollect(stage);
    }

    /// <summary>Opens the choice of items that shorten what runs in a building.</summary>
    public void OnClickSpeedupByItem(BuildingData building, EMPropSpeedupType type)
    {
        // What ends for nothing needs no items.
        if (building.IsFreeToFinish) OnClickFreeBtn(building.m_InstanceID);
        else Open(ComDef.SpeedUpUITask, push: false, ("Open", building), ("Type", type));
    }

    /// <summary>Lets the player look for a new place for a resource building.</summary>
    public void OnClickMoveBuilding(BuildingData building)
    {
        LoseFocus();
        CloseAllItemFunctionBtn();
        _moving = building;
        EventManager.BrocastT(CityEvents.MovingChanged, _moving);
        TipsUtil.OpenTips(Texts.CityMoveWhere);
    }

    /// <summary>Goes back to the whole city; every screen that was opened over a building ends with it.</summary>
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

    /// <summary>A lesson keeps the buttons that it points at.</summary>
    private void StepBack()
    {
        if (!UIManager.Instance.IsUIShow(ComDef.GuideUI)) ClearSelection();
    }

    /// <summary>Handles a tap on a building, a plot or the ground.</summary>
    public void OnTap(Node? hit)
    {
        if (_moving == null) CloseAllItemFunctionBtn();
        var plot = hit?.Parent as AreaItem;
        // The ground around a building belongs to it.
        if ((hit as BuildingItem ?? m_CityView?.GetBuildingItemByAddress(plot?.m_Address ?? 0)) is { } building)
            building.OnClick();
        else if (plot != null) OnClickAreaItem(plot);
    }

    private void OpenMarket(BuildingData building, int wanted = 0) => OpenOver(building, ComDef.MarketUITask, wanted);

    /// <summary>Opens a screen about a building, with the camera close to it.</summary>
    private void OpenOver(BuildingData building, string screen, object about)
    {
        if (m_CityView?.ItemOf(building) is { } item) LookFor(screen, () => m_CameraCtrl?.MoveIn(item));
        Open(screen, push: true, ("Open", about));
    }

    /// <summary>Moves the camera to what a screen is about.</summary>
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
        // The neighbors' names would only distract.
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

    /// <summary>Puts a building on another plot; the one that stands there takes its place.</summary>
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

    /// <summary>Leaves the building where it is.</summary>
    public void EndMoving()
    {
        if (_moving == null) return;
        _moving = null;
        EventManager.BrocastT(CityEvents.MovingChanged, _moving);
    }
}
