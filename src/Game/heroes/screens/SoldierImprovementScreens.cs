/*
 * Improves a soldier by using up other soldiers, through three screens: one levels up with
 * soldiers that the player picks, one picks them for a target level, and one adds a star.
 * ImproveSoldierTask drives them: on a fresh start it calls ResetSelection, then Refresh looks the
 * soldier up and passes it to the panel's Show. A panel keeps its soldier and selection between
 * calls and recalculates the preview, the price and the button locks from them. The confirm
 * buttons check the costs and then hand the chosen IDs to DevelopModel.
 */
using System.Globalization;
using Common;
using Develop;

namespace Develop
{
    public partial class UI_SoldierLevelUpPanel : ISoldierPanel
    {
        private SoldierDevelopData _soldier = null!;
        private SoldierSelector _selector = null!;
        /// <summary>
        /// Is null from ResetSelection until the next Show. The selector's callbacks and the
        /// level-up button use it without a check, so they must not run in between.
        /// </summary>
        private LevelPreview? _preview;

        private static DevelopModel Model => PlayerContext.Instance.developModel;

        protected override void OnBuilt()
        {
            // Once the selected soldiers give enough experience for the maximum level, the selection can't be changed.
            _selector = new(m_ItemList, m_NoItemTips, canToggle: _ => !_preview!.IsMaxLevel, onChanged: UpdateLevelPreview);
            m_BtnFastUse.Clicked.Set(() => Model.OnClickSoldierExpFastUse(_soldier.m_Uid));
            m_BtnLevelUp.Clicked.Set(() =>
            {
                // Nothing is sent unless the player can pay the price of the current preview.
                if (Model.CheckCanPay(_preview!.Price)) Model.AddSoldierExp(_soldier.m_Uid, _selector.SelectedUids);
            });
        }

        /// <summary>
        /// Dropping the preview makes the next Show build a new one, even if the soldier's
        /// experience is the same.
        /// </summary>
        public void ResetSelection()
        {
            _preview = null;
            _selector.Clear();
        }

        public void Show(SoldierDevelopData soldier)
        {
            _soldier = soldier;
            // A missing preview also counts as different here. The preview is kept while the
            // experience is unchanged, and replaced after a level-up, for example when it was made
            // for 1200 and the soldier now has 1500. This must come before the selector is shown,
            // because its callbacks need a preview.
            if (_preview?.CurrentExp != soldier.m_Exp) _preview = CreateLevelPreview(soldier);
            _selector.Show(PlayerContext.Instance.m_DevelopData.GetSoldiersToConsume(soldier.m_Uid));
        }

        /// <summary>
        /// Ties the preview to the experience that the soldier has now, so it can't be reused once
        /// that changes.
        /// </summary>
        private LevelPreview CreateLevelPreview(SoldierDevelopData soldier)
        {
            var controls = new LevelPreviewControls(m_ExpSlider, m_Experience, m_graph, m_LevelInfo, m_Price);
            ExpCurve levels = ConfigDataMgr.Instance.GetSoldierExpCurve(soldier.m_Rating);
            return new LevelPreview(controls, levels, soldier.m_TopLevel, soldier.m_Exp);
        }

        /// <summary>
        /// Runs after a change of the selection. The gains cover the levels between the soldier's
        /// present level and the one reached: from level 12 to 15, the text describes 3 levels.
        /// </summary>
        private void UpdateLevelPreview()
        {
            int addedExp = _selector.Selected.Sum(other => other.FurnishExp);
            _preview!.Show(addedExp);
            int gainedLevels = _preview.ReachedLevel - _soldier.m_Level;
            m_Brings.Text = DevelopTexts.DescribeLevelGains(_soldier.m_SoldierListConfig.UpAttribute, gainedLevels);

            // Without added experience the button is locked, and the reason tells whether the
            // player has yet to choose or has no soldiers to choose from.
            if (_preview.AddedExp > 0) m_BtnLevelUp.SetLockReason(null);
            else m_BtnLevelUp.SetLockReason(_selector.HasSoldiers ? Texts.ChooseFirst : Texts.SoldierNoTeachers);
        }
    }

    public partial class UI_SoldierFastLvUpPanel : IClosablePanel, ISoldierPanel
    {
        /// <summary>
        /// Is rebuilt by SelectSoldiersForExp for a new target level. The list's rows read it by
        /// index, so the list's count has to be updated afterwards.
        /// </summary>
        private readonly List<SoldierDevelopData> _selected = [];
        private SoldierDevelopData _soldier = null!;
        private List<SoldierDevelopData> _available = [];
        /// <summary>
        /// Is 0 after a reset, which SelectTargetLevel raises to the next level.
        /// </summary>
        private int _targetLevel;
        /// <summary>
        /// The price of the current selection, set by ShowLevelUpPreview and checked when the
        /// player confirms.
        /// </summary>
        private int _price;

        private int SelectedExp => _selected.Sum(other => other.FurnishExp);

        public void Init(Action close)
        {
            m_Btn_Close.Clicked.Set(close);
            m_Cancel.Clicked.Set(close);
            // The buttons may ask for a level outside the range, because SelectTargetLevel limits
            // it.
            m_BtnMinus.SetRepeatingAction(() => SelectTargetLevel(_targetLevel - 1));
            m_BtnAdd.SetRepeatingAction(() => SelectTargetLevel(_targetLevel + 1));
            m_BtnUse.Clicked.Set(() =>
            {
                DevelopModel model = PlayerContext.Instance.developModel;
                if (model.CheckCanPay(_price))
                    model.AddSoldierExp(_soldier.m_Uid, [.. _selected.Select(other => other.m_Uid)]);
            });
            m_ItemList.SetRowRenderer<UI_SoldierCardSmall>((index, row) => row.Refresh(_selected[index]));
        }

        /// <summary>Resets the selection, so that the screen starts with the next level.</summary>
        public void ResetSelection() => _targetLevel = 0;

        /// <summary>
        /// Selects the previous target level again, so a refresh keeps the player's choice. If the
        /// soldier has since reached that level, the limits move the target up to the next one.
        /// </summary>
        public void Show(SoldierDevelopData soldier)
        {
            _soldier = soldier;
            _available = PlayerContext.Instance.m_DevelopData.GetSoldiersToConsume(soldier.m_Uid);
            m_NoItemTips.Visible = _available.Count == 0;
            SelectTargetLevel(_targetLevel);
        }

        /// <summary>Selects a target level, and the soldiers needed to reach it.</summary>
        private void SelectTargetLevel(int level)
        {
            ExpCurve levels = ConfigDataMgr.Instance.GetSoldierExpCurve(_soldier.m_Rating);
            int nextLevel = Math.Min(_soldier.m_Level + 1, levels.MaxLevel);
            int reachableLevel = GetReachableLevel(levels);
            // The upper limit must not be below the lower one, or Math.Clamp throws. At level 10
            // with soldiers enough for level 14, a request for 0 gives 11 and one for 20 gives 14.
            // If the soldiers aren't enough for level 11, both limits are 11, and the target is 11
            // anyway.
            _targetLevel = Math.Clamp(level, nextLevel, Math.Max(nextLevel, reachableLevel));
            // Counts from the soldier's exact experience, so progress within the present level
            // reduces the need. The result isn't positive if the soldier is already at the highest
            // level.
            int neededExp = levels.GetLevelStartExp(_targetLevel) - _soldier.m_Exp;
            SelectSoldiersForExp(neededExp);

            ShowLevel(reachableLevel, levels.MaxLevel);
            ShowLevelUpPreview(levels);
        }

        /// <summary>
        /// The button for a higher level is locked at the reachable level. The reason depends on
        /// whether the soldiers or the levels have run out.
        /// </summary>
        private void ShowLevel(int reachableLevel, int maxLevel)
        {
            m_CurrLevel.Text = $"{_targetLevel}";
            m_MaxLevel.Visible = _targetLevel >= maxLevel;
            if (_targetLevel < reachableLevel) m_BtnAdd.SetLockReason(null);
            else m_BtnAdd.SetLockReason(_targetLevel < maxLevel ? Texts.NoMoreSoldiersToUse : Texts.LevelUpHighest);
        }

        /// <summary>Returns the level that the soldier would reach by using up all available soldiers.</summary>
        private int GetReachableLevel(ExpCurve levels)
        {
            int availableExp = _available.Sum(other => other.FurnishExp);
            int maxExp = levels.AddExp(_soldier.m_Exp, availableExp);
            return levels.GetLevelForExp(maxExp);
        }

        /// <summary>Selects soldiers until they give enough experience. Selects at least one if there are any.</summary>
        private void SelectSoldiersForExp(int neededExp)
        {
            _selected.Clear();
            foreach (SoldierDevelopData soldier in _available)
            {
                // The check comes before adding, so the soldier that crosses the goal is included.
                // For 250 experience from soldiers worth 100 each, it stops after three. If all of
                // them together give too little, all are selected.
                if (_selected.Count > 0 && SelectedExp >= neededExp) return;
                _selected.Add(soldier);
            }
        }

        /// <summary>Shows the gains and the price of using up the selected soldiers.</summary>
        private void ShowLevelUpPreview(ExpCurve levels)
        {
            // The last soldier may give more than the target needs, so the gains and the price are
            // based on the experience that is really reached, not on the target level.
            int exp = levels.AddExp(_soldier.m_Exp, SelectedExp);
            int gainedLevels = levels.GetLevelForExp(exp) - _soldier.m_Level;
            _price = levels.GetExpPrice(_soldier.m_Exp, exp);

            m_ExpInfo.Text = Localize(Texts.ExperienceN, SelectedExp);
            m_Brings.Text = DevelopTexts.DescribeLevelGains(_soldier.m_SoldierListConfig.UpAttribute, gainedLevels);
            m_ItemList.ItemCount = _selected.Count;
            m_Price.Text = DevelopTexts.FormatPrice(_price);
            m_BtnUse.SetLockReason(_selected.Count > 0 ? null : Texts.SoldierNoTeachers);
            // Too few coins only turn the button gray here. The click handler checks the price
            // itself.
            m_BtnUse.Grayed = PlayerContext.UserBase.Coin < _price;
        }
    }

    public partial class UI_SoldierStarUpChoosePanel : ISoldierPanel
    {
        private SoldierDevelopData _soldier = null!;
        private SoldierSelector _selector = null!;

        /// <summary>
        /// Reads _soldier, so it can't be used before the first Show.
        /// </summary>
        private int NeededCount => _soldier.StarUpSameSoldierNeeds;

        protected override void OnBuilt()
        {
            _selector = new(m_ItemList, m_NoItemTips, CanToggleSoldier, onChanged: ShowSelectedCount);
            m_BtnStarUp.Clicked.Set(AddStar);
        }

        /// <summary>
        /// Returns whether the player can select or deselect a soldier. Selected soldiers can always be deselected, but the
        /// player can't select more soldiers than the star requires.
        /// </summary>
        private bool CanToggleSoldier(SoldierDevelopData soldier) =>
            _selector.Selected.Contains(soldier) || _selector.Selected.Count < NeededCount;

        private void AddStar()
        {
            DevelopModel model = PlayerContext.Instance.developModel;
            // The costs are checked one by one, with the currency as key and the amount as value.
            // The first one that the player can't pay stops the star-up before anything is sent.
            foreach (IntInt cost in CityUtil.GetIntInt(_soldier.StarUpConsume))
            {
                bool canPay = model.CheckCanPay(cost.m_Value, (CURRENCY_TYPE)cost.m_Key);
                if (!canPay) return;
            }
            model.SoldierUpStar(_soldier.m_Uid, _selector.SelectedUids);
        }

        public void ResetSelection() => _selector.Clear();

        /// <summary>
        /// The soldier has to be stored before the selector is shown, because the selector's
        /// callbacks compare the selection with NeededCount.
        /// </summary>
        public void Show(SoldierDevelopData soldier)
        {
            _soldier = soldier;
            DevelopTexts.ShowStarCost(soldier, m_CostIcon, m_Price);
            _selector.Show(soldier.SameSoldierList);
        }

        private void ShowSelectedCount()
        {
            string selectedCount = Localize(Texts.ChosenOf, _selector.Selected.Count, NeededCount);
            m_StarUpNeed.Text = selectedCount;

            // The count must match exactly. With 2 of 3 soldiers selected, the lock reason repeats
            // the count shown above; with no soldiers to select, it says so instead.
            if (_selector.Selected.Count == NeededCount) m_BtnStarUp.SetLockReason(null);
            else m_BtnStarUp.SetLockReason(_selector.HasSoldiers ? selectedCount : Texts.SoldierNoSameKind);
        }
    }
}

namespace VelkGame
{
    /// <summary>
    /// A panel for ImproveSoldierTask. Show can be called repeatedly with newer data for the
    /// soldier, and should keep the selection unless ResetSelection was called before.
    /// </summary>
    public interface ISoldierPanel
    {
        void ResetSelection();
        void Show(SoldierDevelopData soldier);
    }

    /// <summary>A screen that improves a soldier. It closes if the player no longer has the soldier.</summary>
    /// <param name="soldierParam">Name of the screen's parameter for the soldier's ID.</param>
    public abstract class ImproveSoldierTask<TPanel>(string name, string soldierParam) : PanelTask<TPanel>(name)
        where TPanel : Component, ILayout<TPanel>, ISoldierPanel
    {
        protected override void StartUpdateView()
        {
            // When the player comes back to this screen, the earlier selection is kept.
            if (!IsReturning) panel.ResetSelection();
            Refresh();
        }

        /// <summary>
        /// Looks the soldier up by ID again instead of keeping the object, which also reveals that
        /// the soldier is gone.
        /// </summary>
        public override void Refresh()
        {
            int uid = GetStructParam<int>(soldierParam);
            if (PlayerContext.Instance.m_DevelopData.GetSoldier(uid, out SoldierDevelopData? soldier)) panel.Show(soldier);
            else Close();
        }
    }

    /// <summary>Levels up a soldier by using up other soldiers, which the player selects.</summary>
    [Screen(ComDef.SoldierLvUpUITask, ResourceBar = ResourceLabShowType.Hero)]
    public sealed class SoldierLvUpUITask(string name) : ImproveSoldierTask<UI_SoldierLevelUpPanel>(name, "LvUp")
    {
        protected override Node CloseButton => panel.m_Btn_Close;

        /// <summary>
        /// Only the list item needs a number. If it can't be parsed, that case doesn't match and
        /// the result is null.
        /// </summary>
        protected override Node? GetUIByFuncEx(string funcStrEx, string paramStr) => funcStrEx switch
        {
            "SoldierLvUpItem" when int.TryParse(paramStr, CultureInfo.InvariantCulture, out int index) =>
                panel.m_ItemList.Item(index),
            "BtnLevelUp" => panel.m_BtnLevelUp,
            _ => null,
        };
    }

    /// <summary>
    /// Quick level-up of a soldier: the player selects a level, and the soldiers to use up are selected automatically.
    /// </summary>
    [Screen(ComDef.SoldierFastLvUpUITask, ResourceBar = ResourceLabShowType.Hero)]
    public sealed class SoldierFastLvUpUITask(string name) : ImproveSoldierTask<UI_SoldierFastLvUpPanel>(name, "LvUp");

    /// <summary>Adds a star to a soldier by using up others of the same kind.</summary>
    [Screen(ComDef.SoldierStarUpUITask, ResourceBar = ResourceLabShowType.Hero)]
    public sealed class SoldierStarUpUITask(string name) : ImproveSoldierTask<UI_SoldierStarUpChoosePanel>(name, "StarUp")
    {
        protected override Node CloseButton => panel.m_Btn_Close;
    }
}
