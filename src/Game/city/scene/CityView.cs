namespace VelkGame;

/// <summary>The plots and buildings of the city scene. They update themselves when the city's data changes.</summary>
public sealed class CityView : Node
{
    private const float RevealDelay = 0.8f;

    private readonly Dictionary<int, AreaItem> _areas = [];
    private readonly Dictionary<int, BuildingItem> _buildings = [];
    private readonly Dictionary<string, CityShadow> _shadows = [];
    private readonly Queue<CityShadow> _unlockedShadows = [];
    private FunctionRing? _ring;

    public CityView(CityPlan plan, SceneCamera camera, CityObjectLayer groundLayer, CityObjectLayer objectLayer, Node shadows)
    {
        Name = "AreaGroup";
        SetSize(App.CanvasWidth, App.CanvasHeight);
        CityData city = PlayerContext.Instance.cityData;
        AddPlots(city, plan, camera, groundLayer, objectLayer);
        foreach (BuildingData building in city.m_BuildingDataDic.Values)
            UpdateBuilding(building);
        AddShadows(city, plan, camera, shadows);

        UIManager.Instance.SubscribeToRefresh(RefreshBuildings, Scope);
        EventManager.AddListenerT(CityEvents.BuildingChanged, UpdateBuilding, Scope);
        EventManager.AddListenerT(CityEvents.JobFinished, building => FindItem(building)?.ShowUpgradeFinishAnim(), Scope);
        EventManager.AddListenerT(CityEvents.JobSpedUp, building => FindItem(building)?.SetFlash(), Scope);
        EventManager.AddListenerT(CityEvents.ResourcesCollected, building => FindItem(building)?.CollectAnim(), Scope);
        EventManager.AddListenerT(CityEvents.PlotUnlocked, OnPlotUnlocked, Scope);
        EventManager.AddListenerT(CityEvents.MovingChanged, ShowResourcesAreaOutline, Scope);
    }

    /// <summary>The building that the player tapped last, or null if it has been deselected.</summary>
    public BuildingItem? Selected
    {
        get;
        private set
        {
            if (field is { Disposed: false }) field.IsSelected = false;
            field = value;
            if (value != null) value.IsSelected = true;
        }
    }

    /// <summary>Seconds since the player last did anything in the city. Stays 0 during tutorials.</summary>
    public float IdleSeconds { get; private set; }

    public BuildingItem? GetBuildingItemByInstanceID(int instanceId) => _buildings.GetValueOrDefault(instanceId);

    public BuildingItem? GetBuildingItemByAddress(int address) =>
        _buildings.Values.FirstOrDefault(item => item.m_Data.m_AddressNumber == address);

    public AreaItem? GetAreaItemByAddress(int address) => _areas.GetValueOrDefault(address);

    public BuildingItem? FindItem(BuildingData building) => GetBuildingItemByInstanceID(building.m_InstanceID);

    /// <summary>Lets the player collect a building's resources early, for the tutorial.</summary>
    public void ShowCollectBtnByAddress(int address)
    {
        if (GetBuildingItemByAddress(address) is not { } item) return;
        item.m_Data.m_CanCollect = true;
        item.Refresh();
    }

    /// <summary>Refreshes all buildings, for example because their titles depend on the camera's height.</summary>
    public void RefreshBuildings()
    {
        foreach (BuildingItem item in _buildings.Values)
            item.Refresh();
    }

    /// <summary>
    /// Selects a building and opens the ring of buttons around it. If there's only one button, the ring stays closed.
    /// </summary>
    public void ShowFunctionBtn(
        BuildingItem item, List<FunctionBtnData> buttons, Action<EMFunctionBtnType, BuildingData> callback)
    {
        CloseFunctionBtn();
        Selected = item;
        if (buttons.Count < 2) return;

        OpenButtonRing(item.Area, [.. buttons.Select(button => new FunctionButtonItem(button.m_Type, item.m_Data, callback))]);
    }

    /// <summary>Opens a ring of buttons around a plot.</summary>
    public void OpenButtonRing(AreaItem plot, IReadOnlyList<RingButton> buttons)
    {
        CloseButtonRing();
        _ring = new FunctionRing(plot, buttons);
        // Draw the ring above neighboring plots.
        plot.SortingOrder = 1;
        plot.Add(_ring);
        SoundManager.Instance.Play2DSound("ui_building");
    }

    /// <summary>Deselects the building, closes the ring of buttons and removes previews.</summary>
    public void CloseFunctionBtn()
    {
        Selected = null;
        CloseButtonRing();
        ClearPreviews();
    }

    /// <summary>Removes previews from plots.</summary>
    public void ClearPreviews()
    {
        foreach (AreaItem plot in _areas.Values)
            plot.ClearPreviewBuilding();
    }

    protected override void OnUpdate(float seconds)
    {
        if (App.Current.Input.WasPressed(Key.RightMouse))
            PlayerContext.Instance.cityModel.StopMovingBuilding();

        IdleSeconds = IsPlayerIdle() ? IdleSeconds + seconds : 0;
        RevealUnlockedLand();
    }

    private void AddPlots(
        CityData city, CityPlan plan, SceneCamera camera, CityObjectLayer groundLayer, CityObjectLayer objectLayer)
    {
        // Add the farthest plots first, so that nearer ones are drawn above them.
        var plots = from area in city.m_AreaDataDic.Values
                    join plot in plan.Plots on area.m_Node equals plot.Name
                    orderby plot.Z descending
                    select (area, plot);
        foreach ((AreaData area, CityPlan.Plot plot) in plots)
        {
            var item = new AreaItem(area, plot, camera, groundLayer, objectLayer);
            _areas[area.m_AddressNumber] = item;
            Add(item);
        }
    }

    /// <summary>Adds shadows over the land that the castle's level hasn't unlocked yet.</summary>
    private void AddShadows(CityData city, CityPlan plan, SceneCamera camera, Node shadows)
    {
        int castleLevel = city.m_MainCastleData?.m_Level ?? 0;
        foreach (CityPlan.LockedLand land in plan.Groups)
        {
            int unlockLevel = ConfigDataMgr.Instance.GetBaseUnlockLvByName(land.Name);
            if (unlockLevel <= castleLevel) continue;

            var shadow = new CityShadow(land, Localize(Texts.LandOpensAtCastleLevel, unlockLevel), camera);
            _shadows[land.Name] = shadow;
            shadows.Add(shadow);
        }
    }

    /// <summary>Returns whether the player is looking at the city without doing anything.</summary>
    private bool IsPlayerIdle()
    {
        if (!BuildCameraController.IsCityOnTop || Selected != null || GuideManager.Instance.HasWorkingGuide()) return false;

        Input input = App.Current.Input;
        bool isTouched = input.Wheel != 0 || input.Pointers.Any(pointer => pointer.Down);
        if (isTouched) return false;

        return BuildCameraController.Instance is { IsFlightAwaited: false, m_IsInEnlarge: false };
    }

    private void CloseButtonRing()
    {
        if (_ring?.Parent is { } plot)
            plot.SortingOrder = 0;
        _ring?.Close();
        _ring = null;
    }

    /// <summary>Adds, moves, refreshes or removes a building to match its data.</summary>
    private void UpdateBuilding(BuildingData building)
    {
        BuildingItem? item = FindItem(building);
        AreaItem? plot = building.m_AreaData is { } area ? GetAreaItemByAddress(area.m_AddressNumber) : null;
        if (plot != null)
            AddOrRefreshBuilding(building, item, plot);
        else if (item != null)
            RemoveBuilding(building, item);
    }

    private void AddOrRefreshBuilding(BuildingData building, BuildingItem? item, AreaItem plot)
    {
        if (item == null)
            _buildings[building.m_InstanceID] = new BuildingItem(building, plot);
        else if (item.Area != plot)
            item.SetArea(plot);
        else
            item.Refresh();

        if (item != null && item == Selected)
            CloseOutdatedButtonRing(building);
        // Plots look different with and without a building, so refresh them in case the building is new or has moved.
        foreach (AreaItem other in _areas.Values)
            other.Refresh();
    }

    /// <summary>
    /// Closes the ring of buttons and deselects the building if its functions have changed since the ring was opened.
    /// </summary>
    private void CloseOutdatedButtonRing(BuildingData selected)
    {
        bool isOutdated = _ring != null && !_ring.HasFunctions(selected.GetFunctionBtnData());
        if (isOutdated)
            CloseFunctionBtn();
    }

    private void RemoveBuilding(BuildingData building, BuildingItem item)
    {
        if (Selected == item)
            CloseFunctionBtn();
        _buildings.Remove(building.m_InstanceID);
        item.Dispose();
        item.Area.Refresh();
    }

    private void OnPlotUnlocked(AreaData plot)
    {
        GetAreaItemByAddress(plot.m_AddressNumber)?.Refresh();
        if (_shadows.Remove(plot.m_ShadowTag, out CityShadow? shadow))
            _unlockedShadows.Enqueue(shadow);
    }

    /// <summary>
    /// Reveals unlocked land, one piece per frame, as soon as the player has been looking at the city for a moment without doing
    /// anything.
    /// </summary>
    private void RevealUnlockedLand()
    {
        if (IdleSeconds < RevealDelay || _unlockedShadows.Count == 0) return;

        CityShadow shadow = _unlockedShadows.Dequeue();
        shadow.FadeOut();
        BuildCameraController.Instance?.MoveTo(shadow.GroundCenter);

        // The player needs time to watch the last shadow fade out, which doesn't count as idle time.
        bool isLast = _unlockedShadows.Count == 0;
        if (isLast)
            IdleSeconds = -CityShadow.FadeSeconds;
    }

    /// <summary>Highlights the plots to which a building can be moved; null hides the highlights.</summary>
    private void ShowResourcesAreaOutline(BuildingData? movedBuilding)
    {
        Selected = movedBuilding == null ? null : FindItem(movedBuilding);
        foreach (AreaItem plot in _areas.Values)
        {
            plot.HideOutline();
            if (movedBuilding == null) continue;

            if (plot.m_Address == movedBuilding.m_AddressNumber)
                plot.ShowSelfOutline();
            else if (plot.m_Area.CanHoldResourceBuilding)
                plot.ShowOutline();
        }
    }
}
