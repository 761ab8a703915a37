/*
 * The screen keeps the building it was opened for in _building and draws the buttons, the titles
 * and the level table from it. _shownState holds the level and job state that were drawn last, and
 * Refresh compares the building with it to decide between redrawing and closing. StartUpdateView
 * has to fill both fields before it calls Refresh, and it scrolls last, because scrolling measures
 * the rows that Refresh has filled.
 */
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
        // These actions read _building when the button is clicked, not here, where it's still
        // null. That's why they can be set once and still apply to a building that's passed in
        // later.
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
        // If no building is passed this time, the screen keeps the one it already has.
        _building = GetClassParam<BuildingData>("Open") ?? _building;
        if (_building == null) return;

        // Has to come before Refresh, which would otherwise compare the building with the state of
        // an earlier one, or with the default value, and could close the screen at once.
        _shownState = (_building.m_Level, _building.m_BuildingBuildState);
        Refresh();
        ScrollToCurrentLevel();
    }

    /// <summary>
    /// Redraws the screen after a change in the city. For example, if an upgrade from level 3 is
    /// canceled, the state changes but the level is still 3, so the screen closes. If the upgrade
    /// finishes, the level is 4, so the screen stays open and shows the new level.
    /// </summary>
    public override void Refresh()
    {
        // Close the screen if the player has just started or canceled a job, or if the building is gone.
        if (_building?.m_AreaData == null || HasJobChanged(_building))
        {
            Close();
            return;
        }

        _shownState = (_building.m_Level, _building.m_BuildingBuildState);
        panel.m_txtName.Text = _building.m_BuildingName;
        panel.m_txtLevel.Text = CityTexts.FormatLevel(_building.m_Level);
        panel.m_txtBuildingDesc.Text = _building.m_BuildingDesc;
        panel.m_Picture.Icon = _building.m_CurrLevelConfig?.Facade ?? _building.m_BuildingIcon;
        ShowActions(_building);
        ShowTitles(LevelTable.GetTitles(_building.m_BuildingType));
        ShowLevels(_building);
    }

    /// <summary>Returns whether a job has started or ended without changing the building's level.</summary>
    private bool HasJobChanged(BuildingData building) =>
        building.m_Level == _shownState.Level && building.m_BuildingBuildState != _shownState.State;

    private void ShowActions(BuildingData building)
    {
        EMBuildingBuildState state = building.m_BuildingBuildState;
        bool isBeingUpgraded = state == EMBuildingBuildState.InUpgrading;
        bool isBeingRemoved = state == EMBuildingBuildState.InRemoving;
        panel.m_btnUpgradeCancel.Visible = isBeingUpgraded;
        panel.m_btnRemoveCancel.Visible = isBeingRemoved;

        bool canMove = state == EMBuildingBuildState.Normal && CityRules.IsResourceBuilding(building.m_BuildingType);
        panel.m_btnRemove.Visible = canMove;
        panel.m_btnMove.Visible = canMove;

        bool hasButtons = isBeingUpgraded || isBeingRemoved || canMove;
        panel.m_actions.SelectedPage = hasButtons ? "some" : "none";
    }

    private void ShowTitles(string[] titles)
    {
        panel.m_Title1.Text = Texts.Level;
        panel.m_Title2.Text = titles[0];
        panel.m_Title3.Text = titles.ElementAtOrDefault(1) ?? "";

        // A single title is as wide as both columns.
        float columnWidth = panel.m_Title3.Width;
        // For example, with the second title at 100, and the third at 200 with a width of 80, both
        // columns span 200 + 80 - 100 = 180. The width comes from the third title because this
        // method never changes it, whereas the second one may still be wide from an earlier call.
        float bothColumnsWidth = panel.m_Title3.X + columnWidth - panel.m_Title2.X;
        panel.m_Title2.Width = titles.Length > 1 ? columnWidth : bothColumnsWidth;
    }

    private void ShowLevels(BuildingData building)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        CityBuildingLevelUpConfig[] levels = [.. (config.GetLevelConfigDicByID((int)building.m_BuildingType) ?? []).Values];
        // The renderer reads from the levels array, so ItemCount must match that array's length. A
        // type without level configs gives an empty table.
        panel.m_BuildingInfoItemGroup.SetRowRenderer<UI_BuildingInfoItem>((index, row) =>
        {
            CityBuildingLevelUpConfig level = levels[index];
            string[] values = LevelTable.GetValues(building.m_BuildingType, level);
            List<CityBuildingBuildConfig> unlocked =
                building is MainCastleData ? config.GetUnlockBuildingByLevel(level.BuildLv) : [];
            row.Show(level.BuildLv, building.m_Level, values, unlocked);
        });
        panel.m_BuildingInfoItemGroup.ItemCount = levels.Length;
    }

    /// <summary>
    /// Centers the current level's row, assuming that row 0 shows level 1. Heights are added up row
    /// by row, so they may differ.
    /// </summary>
    private void ScrollToCurrentLevel()
    {
        List rows = panel.m_BuildingInfoItemGroup;
        int currentRow = _building!.m_Level - 1;
        float top = 0;
        for (int i = 0; i < currentRow; i++)
            top += GetHeight(i);

        float center = top + GetHeight(currentRow) / 2;
        // With rows of 100 and a list height of 240, level 3 has its center at 250, so the target
        // is 130. Level 1 would give -70, which becomes 0.
        float target = Math.Clamp(center - rows.Height / 2, 0, rows.ScrollEnd);
        // The animation always starts at the top.
        rows.ScrollPosition = 0;
        Tween.To(0, target, ScrollSeconds, position => rows.ScrollPosition = position).OwnedBy(Scope);

        float GetHeight(int row) => rows.Item(row)?.Height ?? 0;
    }
}
