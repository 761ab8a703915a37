namespace VelkGame;

// The ways that lead into the city from missions, requirements and the tutorial.
public sealed partial class CityModel
{
    private const int ToFunction = 20, ToUpgrade = 21, ToBuild = 22;
    private const double UntilCameraMoves = 0.5;

    /// <summary>Leads to what a step lacks: offers to end the job in its way, or taps the building that has to grow.</summary>
    public void GuideTo(Requirement need)
    {
        if (need.Job is { } job)
        {
            OnClickSpeedupByCoin(job.Kind, job.Place);
        }
        else if (need.Kind == EMRequirementType.BuildingLevel)
        {
            UIManager.Instance.CloseAllOverMain();
            JumpToBuilding((EMBuildingType)need.Id);
        }
    }

    /// <summary>Taps a building for the player, or finds a plot for it.</summary>
    public void JumpToBuilding(EMBuildingType type)
    {
        if (GoesHomeFor(() => JumpToBuilding(type))) return;
        LoseFocus();
        if (City.GetBuildingByType(type) is { } building) Tap(building);
        else JumpToArea4Build(type, null);
    }

    /// <returns>Whether the screen that it came from may close.</returns>
    public bool JumpToArea4Build(EMBuildingType type, string? screen)
    {
        if (!CityRules.IsResourceBuilding(type)) return false;
        if (City.GetFreeArea() is not { } area)
        {
            TipsUtil.OpenTips("PrefabText1218");
            return false;
        }
        if (GoesHomeFor(() => JumpToArea4Build(type, null))) return true;
        if (m_CityView?.GetAreaItemByAddress(area.m_AddressNumber) is not { } item || m_CameraCtrl is not { } camera)
            return false;
        EndMoving();
        camera.MoveTo(item, () => camera.MoveInArea(item, ChosenPlotRises, () =>
        {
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

    /// <returns>Whether the screen that it came from may close.</returns>
    public bool JumpToBuilding4Upgrade(EMBuildingType type, string? screen)
    {
        if (GoesHomeFor(() => JumpToBuilding4Upgrade(type, null))) return true;
        LoseFocus();
        if (City.GetBuildingByType(type) is not { } building) return JumpToArea4Build(type, screen);
        if (m_CityView?.ItemOf(building) is not { } item) return false;
        // Whoever wants to upgrade something finds what can still grow.
        if (building.m_Level == building.m_TopLevel)
        {
            Tap(City.GetSuggestUpgradeBuilding() ?? building);
            return true;
        }
        EndMoving();
        m_CameraCtrl?.MoveTo(item);
        if (building.m_BuildingLockState != EMBuildingLockState.Locked)
            App.Current.After(UntilCameraMoves, () => OnClickOpenUpgrade(building), item.Scope);
        else
            TipsUtil.OpenTips(Words("PrefabText791", building.m_BuildingName));
        return true;
    }

    /// <summary>Lets a building celebrate its new level.</summary>
    public void ShowUpgradeFinishEffect(BuildingData building) => m_CityView?.ItemOf(building)?.ShowUpgradeFinishAnim();

    /// <summary>Tells where an item that shortens jobs comes from.</summary>
    public void OpenGetItem(ItemListConfig item) =>
        Open(ComDef.GetItemUITask, push: false, ("Open", item), ("Type", EMGetItemChannel.SpeedUp), ("Need", -1));

    /// <summary>Lets the tutorial end a construction for the player: a free button finishes it, whatever is left.</summary>
    public void ForceBuildSpeedUp(int instanceId) => ForceSpeedUp(instanceId);

    /// <summary>The same for an upgrade.</summary>
    public void ForceUpgradeSpeedUp(int instanceId) => ForceSpeedUp(instanceId);

    private void ForceSpeedUp(int instanceId)
    {
        if (City.GetBuildingDataByInstanceID(instanceId) is not { Job: not null } building) return;
        m_CityView?.ItemOf(building)?.ShowFreeBtn(() =>
        {
            building.SpeedUpToFinish();
            // The server finishes it too; its answer finds the job done.
            NetworkManager.Instance.SendProtobufMessage(
                new() { setUpSpeedBuildingUpdate = new() { instanceId = instanceId, payType = Diamonds } });
        });
    }

    /// <summary>Lets jump texts lead to a building's function, to its upgrade, or to a plot for it.</summary>
    private void RegisterJumps()
    {
        JumpTable.Instance.Register(ToFunction, (to, screen) => GoToFunction((EMBuildingType)to[0], screen));
        JumpTable.Instance.Register(ToUpgrade, (to, screen) => JumpToBuilding4Upgrade((EMBuildingType)to[0], screen));
        JumpTable.Instance.Register(ToBuild, (to, screen) => JumpToArea4Build((EMBuildingType)to[0], screen));
    }

    /// <summary>From a map the player goes home before the city can show him something.</summary>
    private static bool GoesHomeFor(Action jump)
    {
        if (UIManager.Instance.MainUITask is not { isInCity: false } main) return false;
        UIManager.Instance.CloseAllOverMain();
        main.GoToCity(jump);
        return true;
    }

    private bool GoToFunction(EMBuildingType type, string? screen)
    {
        if (CityRules.IsResourceBuilding(type))
        {
            if (screen != null) UIManager.Instance.CloseUI(screen);
            JumpToBuilding(type);
            return false;
        }
        if (City.GetBuildingByType(type) is not { } building) return false;
        if (building.m_BuildingLockState == EMBuildingLockState.Locked)
        {
            TipsUtil.OpenTips(Words("PrefabText771", building.m_UnlockLevel, building.m_BuildingName));
            return false;
        }
        if (screen != null) UIManager.Instance.CloseUI(screen);
        EMFunctionBtnType function = building switch
        {
            MarketData => EMFunctionBtnType.MarketExchange,
            AdvBuildingData { m_ColdDownState: EMAdvColdDownState.CanWatch } => EMFunctionBtnType.WatchAdv,
            ArenaData => EMFunctionBtnType.Arena,
            AllianceHallData => EMFunctionBtnType.AllianceHall,
            HeroTrainingCampData => EMFunctionBtnType.HeroCampTrain,
            SoldierTrainingCampData => EMFunctionBtnType.SoldierCampTrain,
            ResearchInstituteData => EMFunctionBtnType.Research,
            _ => EMFunctionBtnType.None,
        };
        // Nothing can begin in a camp or an academy that is being built on: the player sees there how long that takes.
        if (building is { Job: not null } and (TrainingCampData or ResearchInstituteData)) JumpToBuilding(type);
        else OnClickBuildingFunctionBtn(function, building);
        return false;
    }
}
