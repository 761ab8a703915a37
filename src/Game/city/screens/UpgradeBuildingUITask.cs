using UIPrefab;

namespace UIPrefab
{
    public partial class UI_UnlockItem
    {
        /// <summary>Shows something that a level unlocks.</summary>
        /// <param name="unlocked">Name and icon of what the level unlocks.</param>
        /// <param name="frame">The frame around the icon; null if the icon has none.</param>
        internal void Show(StringString unlocked, string? frame)
        {
            m_Name.Text = unlocked.m_Key;
            m_Icon.Icon = m_Mask_Icon.Icon = unlocked.m_Value;
            m_Icon.Visible = frame == null;
            m_IconWithMask.Visible = frame != null;
            m_Image.Icon = frame ?? "";
        }
    }
}

namespace VelkGame
{
    /// <summary>Shows the benefits of a building's next level, and its requirements.</summary>
    [Screen(ComDef.UpgradeBuildingUITask)]
    public sealed class UpgradeBuildingUITask(string name) : CityScreen<UI_Canvas_Upgrade>(name)
    {
        private const string CurrentColor = "FFFFFFFF", NextColor = "17DF02FF";

        /// <summary>The building to upgrade.</summary>
        public BuildingData? Building { get; private set; }

        protected override void OnGameObjectCreate()
        {
            panel.m_btnClose.Clicked.Set(Close);
            panel.m_btnPanelMask.Clicked.Set(Close);
            SetUpRequestButton(panel.m_btnStartUpgrade, () => Model.OnClickUpgradeBuilding(Building!));
            SetUpRequestButton(panel.m_btnInstantFinish, () => Model.OnClickInstantUpgrade(Building!));
            base.OnGameObjectCreate();
        }

        protected override void StartUpdateView()
        {
            Building = GetClassParam<BuildingData>("Open") ?? Building;
            Refresh();
        }

        public override void Refresh()
        {
            // Close if the building is already being upgraded, has reached its maximum level, or is gone.
            if (Building is not { Job: null, m_NextLevelConfig: { } next })
            {
                Close();
                return;
            }

            panel.m_txtTitleName.Text = Building.m_BuildingName;
            panel.m_txtBuildingFunction.Text = Building.m_BuildingDesc;
            panel.m_txtTitleLv.Text = CityTexts.FormatLevel(Building.m_Level);
            panel.m_txtCurrLv.Text = CityTexts.FormatLevel(Building.m_Level);
            panel.m_txtNextLv.Text = CityTexts.FormatLevel(Building.m_Level + 1);
            panel.m_Before.Icon = Building.m_CurrLevelConfig?.Facade ?? "";
            panel.m_After.Icon = next.Facade;
            ShowBenefits(Building);
            ShowRequirements(Building, Requirement.GetAllForLevel(next, Building));

            panel.m_txtFreeTime.Visible = City.FreeTime > 0;
            panel.m_txtFreeTime.Text = Localize(Texts.FreeWhenLeft, Duration.Full(City.FreeTime));
        }

        private void ShowRequirements(BuildingData building, List<Requirement> requirements)
        {
            List rows = panel.m_RequirementItemGroup;
            UI_UpgradeRequirementItem.ShowAll(rows, requirements.OrderBy(requirement => requirement.IsMet), GoToRequirement);
            UI_UpgradeRequirementItem.ResizePanel(rows);

            panel.m_btnInstantFinish.ShowPrice(building.InstantUpgradePrice);
            panel.m_btnStartUpgrade.ShowDuration(building.m_FixedUpgradeTotalTime);

            // If a requirement isn't met, the buttons are locked, and tapping them helps the player meet it.
            Action? lockedAction = UI_UpgradeRequirementItem.GetLockedAction(requirements, GoToRequirement);
            panel.m_btnInstantFinish.SetLockedAction(lockedAction);
            panel.m_btnStartUpgrade.SetLockedAction(lockedAction);
        }

        /// <summary>
        /// Shows what higher levels unlock, if anything. Otherwise, compares the building's values before and after the upgrade.
        /// </summary>
        private void ShowBenefits(BuildingData building)
        {
            List<StringString> unlocked = GetNextUnlocks(building, out int level) ?? [];
            if (unlocked.Count > 0)
                ShowUnlocked(building, unlocked, level);
            else
                CompareValues(building);
        }

        private void ShowUnlocked(BuildingData building, List<StringString> unlocked, int level)
        {
            // Only the icons of heroes and technologies have a frame.
            string? frame = building switch
            {
                HeroTrainingCampData => "train_frame0",
                ResearchInstituteData => "icon-fr",
                _ => null,
            };
            panel.m_gains.SelectedPage = "opens";
            panel.m_txtUnlockLevel.Text = Localize(Texts.UnlocksAtLevel, level);
            panel.m_UnlockItemGroup.SetRowRenderer<UI_UnlockItem>((index, item) => item.Show(unlocked[index], frame));
            panel.m_UnlockItemGroup.ItemCount = unlocked.Count;
        }

        private void CompareValues(BuildingData building)
        {
            CityUtil.GetEffectByTypeLevel(
                building.m_Level, CurrentColor, out string currentLabel, out string currentValue, building);
            panel.m_txtCurrLevelInfo.Text = currentLabel;
            panel.m_txtCurrLevelData.Text = currentValue;

            CityUtil.GetEffectByTypeLevel(
                building.m_Level + 1, NextColor, out string nextLabel, out string nextValue, building);
            panel.m_txtNextLevelInfo.Text = nextLabel;
            panel.m_txtNextLevelData.Text = nextValue;

            // An effect can have a value or consist only of words. Some buildings have no effect.
            if (nextValue != "")
                panel.m_gains.SelectedPage = "more";
            else if (nextLabel != "")
                panel.m_gains.SelectedPage = "words";
            else
                panel.m_gains.SelectedPage = "none";
        }

        /// <summary>Finds the next level that unlocks something, and returns the names and icons of what it unlocks.</summary>
        private static List<StringString>? GetNextUnlocks(BuildingData building, out int level)
        {
            level = 0;
            return building switch
            {
                MainCastleData castle => castle.GetNearestUnlockBuilding(out level),
                TrainingCampData camp => camp.GetNearestUnlockTrain(out level),
                ResearchInstituteData academy => academy.GetNearestUnlockResearch(out level),
                _ => null,
            };
        }
    }
}
