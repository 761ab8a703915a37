using UIPrefab;
using static VelkGame.EMBuildingType;

namespace UIPrefab
{
    public partial class UI_ChooseBuildingItem
    {
        // Tapping a card doesn't select it automatically, because some buildings can't be selected. The screen decides that.
        protected override void OnBuilt() => TogglesOnClick = false;

        /// <summary>Shows a type of building, how many of them the player has, and whether another one can be built.</summary>
        internal void Show(EMBuildingType type, bool isSelected)
        {
            CityData city = PlayerContext.Instance.cityData;
            int count = city.GetBuildingNumByType(type);
            int limit = city.GetBuildingLimitByType(type);
            m_Text.Text = $"{ConfigDataMgr.Instance.GetBuildingNameByID((int)type)}   {count}/{limit}";
            m_Image.Icon = ConfigDataMgr.Instance.GetBuildingPrefabNameByID((int)type) ?? "";

            // If the limit is 0, the player can't build the first one yet, so the card shows a lock instead.
            bool isLimitReached = count > 0 && count >= limit;
            m_Limit.Visible = isLimitReached;
            m_Image.Grayed = isLimitReached;
            m_Lock.Visible = !isLimitReached && (limit == 0 || IsLocked(type));

            ShowSelected(isSelected);
        }

        private void ShowSelected(bool isSelected)
        {
            if (isSelected && !Selected)
                FXManager.ShowEffectAtPackage(ComDef.FX_BuildChoose, m_Chosen);
            else if (!isSelected)
                FXManager.HideEffectAtPackage(m_Chosen);
            Selected = isSelected;
        }

        /// <summary>Returns whether the castle's level is too low for the first building of this type.</summary>
        internal static bool IsLocked(EMBuildingType type) =>
            PlayerContext.Instance.cityData.GetBuildingLevelByType(MainCastle)
            < ConfigDataMgr.Instance.GetBuildingUnlockLevelByID((int)type);
    }
}

namespace VelkGame
{
    /// <summary>Lets the player select a building for an empty plot, and build it instantly or in the normal time.</summary>
    [Screen(ComDef.CreateBuildingUITask)]
    public sealed class CreateBuildingUITask(string name) : CityScreen<UI_Canvas_ResourcesBuilding>(name)
    {
        /// <summary>Space between the cards and the requirements.</summary>
        private const float CardSpacing = 14;

        private AreaData? _plot;
        private EMBuildingType _selectedType;

        private (UI_ChooseBuildingItem Card, EMBuildingType Type)[] Cards =>
            [(panel.m_btnFarmBuild, Farmland), (panel.m_btnMineBuild, Mine), (panel.m_btnHouseBuild, Citizenhouse)];

        protected override void OnGameObjectCreate()
        {
            panel.m_btnClose.Clicked.Set(Close);
            panel.m_btnMaskBuild.Clicked.Set(Close);
            foreach ((UI_ChooseBuildingItem card, EMBuildingType type) in Cards)
                card.Clicked.Set(() => SelectBuilding(type));
            SetUpRequestButton(panel.m_btnInstantlyBuild, () => Model.OnClickInstantBuild(_plot!, _selectedType));
            SetUpRequestButton(panel.m_btnNormalBuild, () => Model.OnClickStartBuild(_plot!, _selectedType));
            base.OnGameObjectCreate();
        }

        protected override void StartUpdateView()
        {
            if (GetClassParam<AreaData>("ChooseArea") is { } plot)
            {
                // The player has tapped an empty plot, and hasn't selected a building yet.
                _plot = plot;
                _selectedType = None;
                SoundManager.Instance.Play2DSound("ui_building_constructing");
            }
            else
            {
                // The building comes either from a link or from the card that the player has tapped on this screen.
                _selectedType = GetStructParam("OpenPanelWithBuilding", _selectedType);
                _selectedType = GetStructParam("ChooseBuilding", _selectedType);
            }

            // Links also specify the plot.
            _plot = GetClassParam<AreaData>("Area") ?? _plot;
            Refresh();
        }

        public override void Refresh()
        {
            if (_plot is not { m_AreaState: EMAreaState.Empty })
            {
                Close();
                return;
            }

            foreach ((UI_ChooseBuildingItem card, EMBuildingType type) in Cards)
                card.Show(type, isSelected: type == _selectedType);
            panel.m_state.SelectedPage = _selectedType == None ? "choosing" : "chosen";
            if (_selectedType == None) return;

            CityBuildingLevelUpConfig? firstLevel = ConfigDataMgr.Instance.GetBuildingLevelConfigByIDLv((int)_selectedType, 1);
            if (firstLevel == null) return;

            panel.m_txtName.Text = ConfigDataMgr.Instance.GetBuildingNameByID((int)_selectedType) ?? "";
            panel.m_txtLevel.Text = CityTexts.FormatLevel(1);
            ShowRequirements(firstLevel);
        }

        private void ShowRequirements(CityBuildingLevelUpConfig level)
        {
            List<Requirement> requirements = Requirement.GetAllForLevel(level);
            List rows = panel.m_RequirementItemGroup;
            UI_UpgradeRequirementItem.ShowAll(
                rows, requirements.OrderByDescending(requirement => requirement.IsMet), GoToRequirement);
            UI_UpgradeRequirementItem.ResizePanel(rows);
            // The height of the panel has changed, so move the cards above it.
            panel.m_ChooseMask.Y = panel.m_panel.Y - panel.m_ChooseMask.Height - CardSpacing;

            panel.m_btnInstantlyBuild.ShowPrice(CityRules.GetInstantUpgradePrice(level, City.Bonuses));
            panel.m_btnNormalBuild.ShowDuration(CityRules.ApplyReduction(level.UpTime, City.Bonuses.BuildingTimeReduction));

            // If a requirement isn't met, the buttons are locked, and tapping them helps the player meet it.
            Action? lockedAction = UI_UpgradeRequirementItem.GetLockedAction(requirements, GoToRequirement);
            panel.m_btnInstantlyBuild.SetLockedAction(lockedAction);
            panel.m_btnNormalBuild.SetLockedAction(lockedAction);
        }

        private void SelectBuilding(EMBuildingType type)
        {
            if (!Model.CheckCanBuild(type)) return;

            if (UI_ChooseBuildingItem.IsLocked(type))
                TipsUtil.OpenTips(Texts.CastleLevelTooLow);
            else
                Model.OnClickBuildChooseBtn(_plot!, type);
        }
    }
}
