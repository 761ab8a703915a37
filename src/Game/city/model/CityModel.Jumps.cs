namespace VelkGame;

// Takes players to a building or plot, for example when they tap a link in a mission.
public sealed partial class CityModel
{
    private const double UpgradeScreenDelay = 0.5;

    /// <summary>Whether the player has opened a different screen while the camera was still on its way.</summary>
    private static bool HasPlayerMovedOn => UIManager.Instance.CurrentScreen != UIManager.Instance.MainUITask;

    /// <summary>
    /// Helps the player meet a requirement: offers to finish a job, shows where to get a resource, or selects the building to
    /// upgrade.
    /// </summary>
    public void GuideTo(Requirement need)
    {
        if (need.Job != null)
            HelpPlayerFinishJob(need.Job);
        else if (need.Kind == EMRequirementType.BuildingLevel)
            JumpToBuilding((EMBuildingType)need.Id);
        else if (need.Kind == EMRequirementType.Resources)
            OpenGetItem(ConfigDataMgr.Instance.GetItemConfigByID(need.Id)!);
    }

    /// <summary>
    /// Selects the building of the given type with the highest level. If there's none, suggests a plot for a new one.
    /// </summary>
    public void JumpToBuilding(EMBuildingType type)
    {
        BuildingData? building = City.GetBuildingByType(type);
        if (building == null)
        {
            JumpToArea4Build(type, screen: null);
            return;
        }

        bool isCityVisible = TryShowCity(retry: () => JumpToBuilding(type));
        if (isCityVisible) SelectBuilding(building);
    }

    /// <summary>Suggests a free plot for a new building of the given type, and shows its cost.</summary>
    /// <param name="screen">The calling screen. It's ignored, because all screens above the city close anyway.</param>
    /// <returns>Whether the calling screen may close.</returns>
    public bool JumpToArea4Build(EMBuildingType type, string? screen)
    {
        if (!CityRules.IsResourceBuilding(type)) return false;
        if (City.GetFreeArea() is not { } plot)
        {
            TipsUtil.OpenTips(Texts.NoFreePlot);
            return false;
        }
        if (!CheckCanBuild(type)) return false;

        // If the player was on a map, this method runs again as soon as the city is visible.
        bool isCityVisible = TryShowCity(retry: () => JumpToArea4Build(type, screen: null));
        if (!isCityVisible) return true;
        if (m_CityView?.GetAreaItemByAddress(plot.m_AddressNumber) is not { } item) return false;
        if (m_CameraCtrl is not { } camera) return false;

        StopMovingBuilding();
        camera.MoveTo(item, () => ZoomInAndPreview(camera, item, type));
        return true;
    }

    /// <summary>Zooms in on a plot, then opens the construction screen and shows a preview of the building.</summary>
    private void ZoomInAndPreview(BuildCameraController camera, AreaItem plot, EMBuildingType type)
    {
        camera.MoveInArea(plot, PlotOffset, callback: OpenPreview);

        void OpenPreview()
        {
            if (HasPlayerMovedOn) return;

            // The camera is already at the plot. This call moves it back there when the player returns to the screen later.
            MoveCameraForScreen(ComDef.CreateBuildingUITask, () => camera.MoveInArea(plot, PlotOffset));
            Open(ComDef.CreateBuildingUITask, push: true, ("OpenPanelWithBuilding", type), ("Area", plot.m_Area));
            plot.PreViewBuilding(type);
        }
    }

    /// <summary>Moves the camera to a building and shows its buttons, as if the player had tapped it.</summary>
    public void SelectBuilding(BuildingData building)
    {
        StopMovingBuilding();
        if (m_CityView?.FindItem(building) is not { } item) return;

        m_CameraCtrl?.MoveTo(item);
        item.OnClick();
    }

    /// <summary>Takes the player to the upgrade screen of a building.</summary>
    /// <param name="type">The type of building to upgrade, or None for the suggested upgrade.</param>
    /// <param name="screen">The calling screen. It's ignored, because all screens above the city close anyway.</param>
    /// <returns>Whether the calling screen may close.</returns>
    public bool JumpToBuilding4Upgrade(EMBuildingType type, string? screen)
    {
        BuildingData? building = type == EMBuildingType.None
            ? City.GetSuggestUpgradeBuilding() ?? City.m_MainCastleData
            : City.GetBuildingByType(type);
        if (building == null) return JumpToArea4Build(type, screen);

        // If the player was on a map, this method runs again as soon as the city is visible.
        bool isCityVisible = TryShowCity(retry: () => JumpToBuilding4Upgrade(type, screen: null));
        if (!isCityVisible) return true;
        if (m_CityView?.FindItem(building) == null) return false;

        ShowUpgrade(building);
        return true;
    }

    /// <summary>
    /// Opens the upgrade screen of a building. If the building can't be upgraded now, selects it or suggests a different one.
    /// </summary>
    private void ShowUpgrade(BuildingData building)
    {
        if (building.m_Level == building.m_TopLevel)
        {
            // This building is at its maximum level, so suggest a different one.
            SelectBuilding(City.GetSuggestUpgradeBuilding() ?? building);
        }
        else if (building.Job != null)
        {
            // Show the building's buttons, which can speed up the current job.
            SelectBuilding(building);
        }
        else
        {
            MoveCameraAndOpenUpgrade(building);
        }
    }

    /// <summary>Plays a building's animation for a finished upgrade.</summary>
    public void ShowUpgradeFinishEffect(BuildingData building) => m_CityView?.FindItem(building)?.ShowUpgradeFinishAnim();

    /// <summary>Shows where to get an item or a resource.</summary>
    public void OpenGetItem(ItemListConfig item) =>
        Open(ComDef.GetItemUITask, push: false, ("Open", item), ("Type", EMGetItemChannel.SpeedUp), ("Need", -1));

    /// <summary>Lets the player finish a construction job for free until a tutorial step is over.</summary>
    public void ForceBuildSpeedUp(int instanceId, Scope tutorialStep) => AllowFreeFinish(instanceId, tutorialStep);

    /// <summary>Lets the player finish an upgrade for free until a tutorial step is over.</summary>
    public void ForceUpgradeSpeedUp(int instanceId, Scope tutorialStep) => AllowFreeFinish(instanceId, tutorialStep);

    /// <summary>Helps the player finish a job that has to end before an upgrade or research can start.</summary>
    private void HelpPlayerFinishJob(TimedJob job)
    {
        if (job.IsFree && job.Kind == EMPropSpeedupType.Removing)
        {
            // Don't finish the removal yet, because the player only wanted to upgrade something else. First show them which
            // building is being removed.
            bool isCityVisible = TryShowCity(retry: () => SelectBuilding(job.Location));
            if (isCityVisible) SelectBuilding(job.Location);
        }
        else if (!job.IsFree && City.CityPopupPanelNeedSkip)
        {
            // The player has turned off confirmations, so open the speed-up screen. It shows the price before they pay.
            OnClickSpeedupByItem(job.Location, job.Kind);
        }
        else
        {
            OnClickSpeedupByCoin(job.Kind, job.Location, asksIfFree: false);
        }
    }

    /// <summary>
    /// Moves the camera to a building and opens its upgrade screen. If the building is locked, shows the required castle level
    /// instead.
    /// </summary>
    private void MoveCameraAndOpenUpgrade(BuildingData building)
    {
        if (m_CityView?.FindItem(building) is not { } item) return;

        StopMovingBuilding();
        m_CameraCtrl?.MoveTo(item);
        if (building.m_BuildingLockState == EMBuildingLockState.Locked)
            ShowLockedMessage(building);
        else
            App.Current.After(UpgradeScreenDelay, OpenUpgrade, item.Scope);

        void OpenUpgrade()
        {
            if (!HasPlayerMovedOn) OnClickOpenUpgrade(building);
        }
    }

    /// <summary>For the duration of a tutorial step, shows a button that finishes a building's job for free.</summary>
    private void AllowFreeFinish(int instanceId, Scope tutorialStep)
    {
        BuildingData? building = City.GetBuildingDataByInstanceID(instanceId);
        if (building?.Job == null) return;

        BuildingItem? item = m_CityView?.FindItem(building);
        item?.ShowFreeBtn(() => FinishJobForTutorial(building), tutorialStep);
    }

    /// <summary>Finishes a job right away, without waiting for the server's reply.</summary>
    private static void FinishJobForTutorial(BuildingData building)
    {
        building.SpeedUpToFinish();
        // The server has to finish the job, too. Its reply needs no handler, because the client has already finished the job.
        NetworkManager.Instance.SendProtobufMessage(
            new() { setUpSpeedBuildingUpdate = new() { instanceId = building.m_InstanceID, payType = PayWithDiamonds } });
    }

    /// <summary>Registers the links that open a building's screen, an upgrade, or the construction of a new building.</summary>
    private void RegisterLinks()
    {
        JumpTable links = JumpTable.Instance;
        links.Register(JumpType.Building, (to, screen) => OpenBuildingFunction((EMBuildingType)to[0], to[1], screen));
        links.Register(JumpType.Upgrade, (to, screen) => JumpToBuilding4Upgrade((EMBuildingType)to[0], screen));
        links.Register(JumpType.Build, (to, screen) => JumpToArea4Build((EMBuildingType)to[0], screen));
    }

    private static void ShowLockedMessage(BuildingData building) =>
        TipsUtil.OpenTips(Localize(Texts.BuildingOpensAtCastleLevel, building.m_UnlockLevel, building.m_BuildingName));

    /// <summary>Closes all screens above the city and zooms out. If the player is on a map, returns to the city first.</summary>
    /// <param name="retry">Called when the player has returned from a map to the city.</param>
    /// <returns>Whether the city is visible now.</returns>
    private bool TryShowCity(Action retry)
    {
        UIManager.Instance.CloseAllAboveMainScreen();
        if (UIManager.Instance.MainUITask is { isInCity: false } main)
        {
            main.GoToCity(retry);
            return false;
        }

        LoseFocus();
        return true;
    }

    /// <summary>Opens the screen of a building's function, such as training.</summary>
    /// <param name="missingResource">The resource to buy at the market; 0 for none.</param>
    /// <returns>Whether the calling screen may close.</returns>
    private bool OpenBuildingFunction(EMBuildingType type, int missingResource, string? screen)
    {
        if (CityRules.IsResourceBuilding(type))
        {
            JumpToBuilding(type);
            return false;
        }
        if (City.GetBuildingByType(type) is not { } building) return false;
        if (building.m_BuildingLockState == EMBuildingLockState.Locked)
        {
            ShowLockedMessage(building);
            return false;
        }

        EMFunctionBtnType function = GetAvailableFunction(building);
        if (function == EMFunctionBtnType.None)
        {
            // Select the building instead. Its buttons show what's possible, and how long the current job takes.
            JumpToBuilding(type);
            return false;
        }
        if (function == EMFunctionBtnType.AllianceHall)
        {
            // Open the alliance before the calling screen closes. Otherwise, the main menu would slide in and ignore taps
            // meanwhile.
            OnClickBuildingFunctionBtn(function, building);
            return true;
        }

        if (screen != null) UIManager.Instance.CloseUI(screen);
        if (function == EMFunctionBtnType.MarketExchange)
            OpenMarket(building, missingResource);
        else
            OnClickBuildingFunctionBtn(function, building);
        return false;
    }

    /// <summary>Returns the button for a building's own function, or None if it can't be used at the moment.</summary>
    private static EMFunctionBtnType GetAvailableFunction(BuildingData building) => building switch
    {
        // Camps and the academy can't do anything else during an upgrade.
        TrainingCampData or ResearchInstituteData when building.Job != null => EMFunctionBtnType.None,
        MarketData => EMFunctionBtnType.MarketExchange,
        AdvBuildingData { m_ColdDownState: EMAdvColdDownState.CanWatch } => EMFunctionBtnType.WatchAdv,
        ArenaData => EMFunctionBtnType.Arena,
        AllianceHallData => EMFunctionBtnType.AllianceHall,
        HeroTrainingCampData => EMFunctionBtnType.HeroCampTrain,
        SoldierTrainingCampData => EMFunctionBtnType.SoldierCampTrain,
        ResearchInstituteData => EMFunctionBtnType.Research,
        _ => EMFunctionBtnType.None,
    };
}
