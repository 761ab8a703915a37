namespace VelkGame;

// The ways that lead into the city from missions, requirements and the tutorial.
public sealed partial class CityModel
{
    private const double UntilCameraMoves = 0.5;

    /// <summary>
    /// Leads to what a step lacks: offers to end the job in its way, tells where a resource comes from, or taps the building that
    /// has to grow.
    /// </summary>
    public void GuideTo(Requirement need)
    {
        // What is torn down ends only where the player sees it: here he has another building in mind.
        if (need.Job is { IsFree: true, Kind: EMPropSpeedupType.Removing, Location: var leaving })
        {
            if (IsSeenFor(() => Tap(leaving))) Tap(leaving);
        }
        // A row names no price: who wants no questions sees it beside the hourglasses.
        else if (need.Job is { IsFree: false } paid && City.CityPopupPanelNeedSkip)
            OnClickSpeedupByItem(paid.Location, paid.Kind);
        else if (need.Job is { } job) OnClickSpeedupByCoin(job.Kind, job.Location);
        else if (need.Kind == EMRequirementType.BuildingLevel) JumpToBuilding((EMBuildingType)need.Id);
        else if (need.Kind == EMRequirementType.Resources) OpenGetItem(ConfigDataMgr.Instance.GetItemConfigByID(need.Id)!);
    }

    /// <summary>Taps a building for the player, or finds a plot for it.</summary>
    public void JumpToBuilding(EMBuildingType type)
    {
        if (City.GetBuildingByType(type) is not { } building) JumpToArea4Build(type, null);
        else if (IsSeenFor(() => JumpToBuilding(type))) Tap(building);
    }

    /// <returns>Whether the screen that it came from may close.</returns>
    public bool JumpToArea4Build(EMBuildingType type, string? screen)
    {
        if (!CityRules.IsResourceBuilding(type)) return false;
        if (City.GetFreeArea() is not { } area)
        {
            TipsUtil.OpenTips(Texts.NoFreePlot);
            return false;
        }
        if (!CheckCanBuild(type)) return false;
        if (!IsSeenFor(() => JumpToArea4Build(type, null))) return true;
        if (m_CityView?.GetAreaItemByAddress(area.m_AddressNumber) is not { } item || m_CameraCtrl is not { } camera)
            return false;
        EndMoving();
        camera.MoveTo(item, () => camera.MoveInArea(item, ChosenPlotRises, () =>
        {
            LookFor(ComDef.CreateBuildingUITask, () => camera.MoveInArea(item, ChosenPlotRises));
            Open(ComDef.CreateBuildingUITask, push: true, ("OpenPanelWithBuilding", type), ("Area", area));
            item.PreViewBuilding(type);
        }));
        return true;
    }

    /// <summary>Moves to a building and shows what can be done there, as if the player had tapped it.</summary>
    public void Tap(BuildingData building)
    {
        EndMoving();
        if (m_CityView?.ItemOf(building) is not { } item) return;
        m_CameraCtrl?.MoveTo(item);
        item.OnClick();
    }

    /// <param name="type">None for whatever can grow now.</param>
    /// <returns>Whether the screen that it came from may close.</returns>
    public bool JumpToBuilding4Upgrade(EMBuildingType type, string? screen)
    {
        BuildingData? building = type == EMBuildingType.None
            ? City.GetSuggestUpgradeBuilding() ?? City.m_MainCastleData : City.GetBuildingByType(type);
        if (building == null) return JumpToArea4Build(type, screen);
        if (!IsSeenFor(() => JumpToBuilding4Upgrade(type, null))) return true;
        if (m_CityView?.ItemOf(building) == null) return false;
        if (building.m_Level == building.m_TopLevel)
        {
            // Whoever wants to upgrade something finds what can still grow.
            Tap(City.GetSuggestUpgradeBuilding() ?? building);
        }
        else if (building.Job != null)
        {
            // It grows already: the player sees there how to shorten that.
            Tap(building);
        }
        else
        {
            MoveToUpgrade(building);
        }
        return true;
    }

    /// <summary>Lets a building celebrate its new level.</summary>
    public void ShowUpgradeFinishEffect(BuildingData building) => m_CityView?.ItemOf(building)?.ShowUpgradeFinishAnim();

    /// <summary>Tells where an item that shortens jobs comes from.</summary>
    public void OpenGetItem(ItemListConfig item) =>
        Open(ComDef.GetItemUITask, push: false, ("Open", item), ("Type", EMGetItemChannel.SpeedUp), ("Need", -1));

    /// <summary>Lets a lesson end a construction for the player: a free button finishes it, until the lesson is over.</summary>
    public void ForceBuildSpeedUp(int instanceId, Scope lesson) => ForceSpeedUp(instanceId, lesson);

    /// <summary>The same for an upgrade.</summary>
    public void ForceUpgradeSpeedUp(int instanceId, Scope lesson) => ForceSpeedUp(instanceId, lesson);

    /// <summary>Moves to a building and shows what its next level brings and takes.</summary>
    private void MoveToUpgrade(BuildingData building)
    {
        if (m_CityView?.ItemOf(building) is not { } item) return;
        EndMoving();
        m_CameraCtrl?.MoveTo(item);
        if (building.m_BuildingLockState != EMBuildingLockState.Locked)
            App.Current.After(UntilCameraMoves, () => OnClickOpenUpgrade(building), item.Scope);
        else
            TellLocked(building);
    }

    private void ForceSpeedUp(int instanceId, Scope lesson)
    {
        if (City.GetBuildingDataByInstanceID(instanceId) is not { Job: not null } building) return;
        m_CityView?.ItemOf(building)?.ShowFreeBtn(() =>
        {
            building.SpeedUpToFinish();
            // The server finishes it too; its answer finds the job done.
            NetworkManager.Instance.SendProtobufMessage(
                new() { setUpSpeedBuildingUpdate = new() { instanceId = instanceId, payType = Diamonds } });
        }, lesson);
    }

    /// <summary>Lets jump texts lead to a building's function, to its upgrade, or to a plot for it.</summary>
    private void RegisterJumps()
    {
        JumpTable.Instance.Register(JumpType.Building, (to, screen) => GoToFunction((EMBuildingType)to[0], to[1], screen));
        JumpTable.Instance.Register(JumpType.Upgrade, (to, screen) => JumpToBuilding4Upgrade((EMBuildingType)to[0], screen));
        JumpTable.Instance.Register(JumpType.Build, (to, screen) => JumpToArea4Build((EMBuildingType)to[0], screen));
    }

    private static void TellLocked(BuildingData building) =>
        TipsUtil.OpenTips(Localize(Texts.BuildingOpensAtCastleLevel, building.m_UnlockLevel, building.m_BuildingName));

    /// <summary>Lets the player see the whole city, which no screen may cover. From a map he goes home first.</summary>
    /// <param name="jump">Comes again when he is there.</param>
    private bool IsSeenFor(Action jump)
    {
        UIManager.Instance.CloseAllAboveMainScreen();
        if (UIManager.Instance.MainUITask is { isInCity: false } main)
        {
            main.GoToCity(jump);
            return false;
        }
        LoseFocus();
        return true;
    }

    /// <param name="wanted">The resource that the player lacks, where the market is meant.</param>
    private bool GoToFunction(EMBuildingType type, int wanted, string? screen)
    {
        if (CityRules.IsResourceBuilding(type))
        {
            JumpToBuilding(type);
            return false;
        }
        if (City.GetBuildingByType(type) is not { } building) return false;
        if (building.m_BuildingLockState == EMBuildingLockState.Locked)
        {
            TellLocked(building);
            return false;
        }
        EMFunctionBtnType function = building switch
        {
            // Nothing can begin in a camp or an academy that is being built on.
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
        if (function == EMFunctionBtnType.None)
        {
            // The player sees there what can be done, and how long the rest takes.
            JumpToBuilding(type);
            return false;
        }
        // The alliance comes before the screen goes: the menu that would come between takes no tap.
        bool isAlliance = function == EMFunctionBtnType.AllianceHall;
        if (screen != null && !isAlliance) UIManager.Instance.CloseUI(screen);
        if (function == EMFunctionBtnType.MarketExchange) OpenMarket(building, wanted);
        else OnClickBuildingFunctionBtn(function, building);
        return isAlliance;
    }
}
