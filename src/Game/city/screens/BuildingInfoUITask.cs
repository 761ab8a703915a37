using UIPrefab;

namespace VelkGame;

/// <summary>
/// Shows what a building does at each level. The player can also move or remove it here, or cancel its upgrade or removal.
/// </summary>
[Screen(ComDef.BuildingInfoUITask)]
public sealed class BuildingInfoUITask(string name) : CityScreen<UI_Canvas_BuildingInfo>(name)
{
    private const double ScrollSeconds = 0.2;

    private BuildingData? _building;
    private (int Level, EMBuildingBuildState State) _shownState;

    protected override void OnGameObjectCreate()
    {
        panel.m_btnClose.Clicked.Set(Close);
        panel.m_btnMaskInfo.Clicked.Set(Close);
        SetUpRequestButton(panel.m_btnRemove, () => Model.OnClickRemoveBuilding(_building!));
        SetUpRequestButton(panel.m_btnUpgradeCancel, () => Model.OnClickUpgradeCancel(_building!));
        SetUpRequestButton(panel.m_btnRemoveCancel, () => Model.OnClickRemoveCancel(_building!));
        panel.m_btnMove.Clicked.Set(() =>
        {
            Close();
            Model.OnClickMoveBuilding(_building!);
        });
        base.OnGameObjectCreate();
    }

    protected override void StartUpdateView()
    {
        _building = GetClassParam<BuildingData>("Open") ?? _building;
        if (_building == null) return;
        _shownState = (_building.m_Level, _building.m_BuildingBuildState);
        Refresh();
        ScrollToCurrentLevel();
    }

    public override void Refresh()
    {
        // Close if the player has just started or canceled something here, or if the building is gone.
        if (_building is not { m_AreaData: not null } building
            || building.m_Level == _shownState.Level && building.m_BuildingBuildState != _shownState.State)
        {
            Close();
            return;
        }
        _shownState = (building.m_Level, building.m_BuildingBuildState);
        panel.m_txtName.Text = building.m_BuildingName;
        panel.m_txtLevel.Text = CityTexts.FormatLevel(building.m_Level);
        panel.m_txtBuildingDesc.Text = building.m_BuildingDesc;
        panel.m_Picture.Icon = building.m_CurrLevelConfig?.Facade ?? building.m_BuildingIcon;
        ShowActions(building);
        ShowLevels(building);
    }

    private void ShowActions(BuildingData building)
    {
        EMBuildingBuildState state = building.m_BuildingBuildState;
        panel.m_btnUpgradeCancel.Visible = state == EMBuildingBuildState.InUpgrading;
        panel.m_btnRemoveCancel.Visible = state == EMBuildingBuildState.InRemoving;
        panel.m_btnRemove.Visible = panel.m_btnMove.Visible =
            state == EMBuildingBuildState.Normal && CityRules.IsResourceBuilding(building.m_BuildingType);
        bool isIdle = state is EMBuildingBuildState.Normal or EMBuildingBuildState.InBuilding;
        panel.m_actions.SelectedPage = isIdle && !panel.m_btnMove.Visible ? "none" : "some";
    }

    private void ShowLevels(BuildingData building)
    {
        string[] titles = LevelTable.GetTitles(building.m_BuildingType);
        panel.m_Title1.Text = Texts.Level;
        panel.m_Title2.Text = titles[0];
        panel.m_Title3.Text = titles.ElementAtOrDefault(1) ?? "";
        float end = titles.Length > 1 ? panel.m_Title2.X + panel.m_Title3.Width : panel.m_Title3.X + panel.m_Title3.Width;
        panel.m_Title2.Width = end - panel.m_Title2.X;

        ConfigDataMgr config = ConfigDataMgr.Instance;
        CityBuildingLevelUpConfig[] levels = [.. (config.GetLevelConfigDicByID((int)building.m_BuildingType) ?? []).Values];
        panel.m_BuildingInfoItemGroup.SetRowRenderer<UI_BuildingInfoItem>((index, row) => row.Show(
            levels[index].BuildLv, building.m_Level, LevelTable.GetValues(building.m_BuildingType, levels[index]),
            building is MainCastleData ? config.GetUnlockBuildingByLevel(levels[index].BuildLv) : []));
        panel.m_BuildingInfoItemGroup.ItemCount = levels.Length;
    }

    private void ScrollToCurrentLevel()
    {
        List rows = panel.m_BuildingInfoItemGroup;
        float above = 0;
        for (int i = 0; i < _building!.m_Level - 1; i++) above += rows.Item(i)?.Height ?? 0;
        float middle = above + (rows.Item(_building.m_Level - 1)?.Height ?? 0) / 2;
        float end = Math.Clamp(middle - rows.Height / 2, 0, rows.ScrollEnd);
        Tween.To(rows.ScrollPosition = 0, end, ScrollSeconds, position => rows.ScrollPosition = position).OwnedBy(Scope);
    }
}
