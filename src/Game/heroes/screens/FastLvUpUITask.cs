/*
 * Turns a chosen target level into a concrete set of items, their price and a preview, and uses
 * those items when the player confirms. The screen class at the end finds the hero or draug from
 * its parameters and passes it to the panel's Show together with the available items. Show and the
 * plus and minus buttons all go through SelectTargetLevel, which limits the level, refills both
 * selection lists and then redraws everything from them. The use button reads the same lists and
 * the price stored by the last redraw, so Show has to run before a button is tapped.
 */
using Common;
using Develop;

namespace Develop
{
    public partial class UI_FastLvUpPanel
    {
        private readonly List<(ItemBase Item, int Count)> _selectedBooks = [];
        private readonly List<(ItemBase Item, int Count)> _selectedOtherItems = [];
        private IReadOnlyList<PackagePanelPropItem> _availableItems = [];
        private Trainee _trainee = null!;
        /// <summary>
        /// Zero stands for no choice yet, because SelectTargetLevel raises it to the next level.
        /// </summary>
        private int _targetLevel;
        /// <summary>
        /// Stored by ShowLevelUpPreview, so the use button checks the same price that is on
        /// display.
        /// </summary>
        private int _price;

        /// <summary>Called after the items have been used.</summary>
        internal Action OnItemsUsed { get; set; } = () => { };

        protected override void OnBuilt()
        {
            m_BtnAdd.SetRepeatingAction(() => SelectTargetLevel(_targetLevel + 1));
            m_BtnMinus.SetRepeatingAction(() => SelectTargetLevel(_targetLevel - 1));
            m_BtnUse.Clicked.Set(() =>
            {
                if (!PlayerContext.Instance.developModel.CheckCanPay(_price)) return;

                IEnumerable<(ItemBase Item, int Count)> selected = _selectedBooks.Concat(_selectedOtherItems);
                // ToDictionary throws on a repeated key, so an instance may be in the two lists
                // only once. Books and other items can't overlap, because SelectItemsForExp sorts
                // them by the same test.
                _trainee.UseItems(selected.ToDictionary(stack => stack.Item.InstanceId, stack => stack.Count));
                OnItemsUsed();
            });
        }

        /// <param name="available">The available items, in the order in which to use them.</param>
        internal void Show(Trainee trainee, IReadOnlyList<PackagePanelPropItem> available)
        {
            _trainee = trainee;
            _availableItems = available;
            m_ExpItemTitle.Text = "LevelUp" + trainee.BooksName;
            m_NoExpItemTips.Text = "LevelUpNo" + trainee.BooksName;
            // Selecting the current level again keeps the player's choice after a refresh, but
            // limits it anew to what the items now allow.
            SelectTargetLevel(_targetLevel);
        }

        /// <summary>Resets the selection, so that the screen starts with the next level.</summary>
        internal void SelectNextLevel() => _targetLevel = 0;

        /// <summary>
        /// Selects a level and the items needed to reach it. Books are used first, and other items only if there aren't enough
        /// books.
        /// </summary>
        private void SelectTargetLevel(int level)
        {
            int nextLevel = Math.Min(_trainee.Level + 1, _trainee.MaxLevel);
            int reachableLevel = GetReachableLevel();
            // Clamp throws if its minimum exceeds its maximum, so the upper limit is never below
            // nextLevel, even if the items don't reach it. At level 10 with items up to level 13,
            // a request for 0 gives 11 and one for 15 gives 13. Without items the target is still
            // 11.
            _targetLevel = Math.Clamp(level, nextLevel, Math.Max(nextLevel, reachableLevel));

            int neededExp = _trainee.Levels.GetLevelStartExp(_targetLevel) - _trainee.Exp;
            SelectItemsForExp(_selectedBooks, isBook: true, neededExp);
            // Books are rounded up to whole items, so this can be negative. The next call then
            // only empties the other list.
            int missingExp = neededExp - GetExpFromItems(_selectedBooks);
            SelectItemsForExp(_selectedOtherItems, isBook: false, missingExp);

            ShowLevel(reachableLevel);
            ShowSelectedItems(needsOtherItems: missingExp > 0);
            ShowLevelUpPreview();
        }

        private void ShowSelectedItems(bool needsOtherItems)
        {
            ShowItems(m_ExpItemList, _selectedBooks);
            ShowItems(m_FragmentItemList, _selectedOtherItems);
            m_NoExpItemTips.Visible = _selectedBooks.Count == 0;
            m_NotUseFragmentTips.Visible = !needsOtherItems;
            m_NoFragmentItemTips.Visible = needsOtherItems && _selectedOtherItems.Count == 0;
        }

        /// <summary>Returns the level that could be reached by using all available items.</summary>
        private int GetReachableLevel()
        {
            // Counts whole stacks, not the counts selected in the cells. The sum is a long because
            // large stacks could overflow an int.
            long availableExp = 0;
            foreach (PackagePanelPropItem cell in _availableItems)
                if (cell.m_Data is { } item) availableExp += (long)item.Count * _trainee.GetItemExp(item.Config);

            // Limit the sum, because it may not fit into an int.
            int gain = (int)Math.Min(availableExp, _trainee.Levels.MaxExp);
            return GetLevelWithAddedExp(gain);
        }

        private int GetLevelWithAddedExp(int gain)
        {
            int exp = _trainee.Levels.AddExp(_trainee.Exp, gain, _trainee.MaxLevel);
            return Math.Min(_trainee.Levels.GetLevelForExp(exp), _trainee.MaxLevel);
        }

        private int GetExpFromItems(List<(ItemBase Item, int Count)> items) =>
            items.Sum(stack => stack.Count * _trainee.GetItemExp(stack.Item.Config));

        /// <summary>Selects books or other items until they give enough experience.</summary>
        private void SelectItemsForExp(List<(ItemBase Item, int Count)> selected, bool isBook, int neededExp)
        {
            // Cleared before any early return, so that nothing remains from the previous target
            // level.
            selected.Clear();
            foreach (PackagePanelPropItem cell in _availableItems)
            {
                if (neededExp <= 0) return;
                if (cell.m_Data is not { } item) continue;
                if (_trainee.Books.Contains(item.Config) != isBook) continue;

                int itemExp = _trainee.GetItemExp(item.Config);
                // Besides being useless here, an item without experience would cause a division by
                // zero below.
                if (itemExp < 1) continue;

                // Round up, so that the items give at least the needed experience.
                int neededCount = (neededExp + itemExp - 1) / itemExp;
                // If 250 is needed and an item gives 100, neededCount is 349 / 100 = 3. With only
                // 2 in the stack, both are taken and the remaining 50 is left to the next cell.
                // With 3, the need drops to -50 and the loop ends.
                int count = Math.Min(neededCount, item.Count);
                selected.Add((item, count));
                neededExp -= count * itemExp;
            }
        }

        private void ShowLevel(int reachableLevel)
        {
            m_CurrNum.Text = $"{_targetLevel}";
            m_MaxLevelTips.Visible = _targetLevel >= _trainee.MaxLevel;
            // The lowest target is the next level, so there is nothing to go down to from there.
            m_BtnMinus.Enabled = _targetLevel > _trainee.Level + 1;

            // GetReachableLevel is capped at the maximum level, so the button also locks there,
            // with a different reason than when items run out.
            if (_targetLevel < reachableLevel) m_BtnAdd.SetLockReason(null);
            else m_BtnAdd.SetLockReason(_targetLevel < _trainee.MaxLevel ? Texts.NoItemsToUse : Texts.LevelUpHighest);
        }

        /// <summary>Shows the gains and the price of using the selected items.</summary>
        private void ShowLevelUpPreview()
        {
            // This is the full experience of the items, including what goes beyond the target
            // level. One large item may pass several levels, so the gains are described for the
            // level really reached, not for _targetLevel.
            int gain = GetExpFromItems(_selectedBooks) + GetExpFromItems(_selectedOtherItems);
            int exp = _trainee.Levels.AddExp(_trainee.Exp, gain, _trainee.MaxLevel);
            _price = _trainee.Levels.GetExpPrice(_trainee.Exp, exp);
            m_ExpInfo.Text = Localize(Texts.ExperienceN, gain);
            m_Brings.Text = _trainee.DescribeGains(GetLevelWithAddedExp(gain));
            m_Price.Text = DevelopTexts.FormatPrice(_price);

            bool hasItems = _selectedBooks.Count > 0 || _selectedOtherItems.Count > 0;
            // The target equals the current level only at the maximum level, which tells the two
            // reasons for an empty selection apart.
            if (hasItems) m_BtnUse.SetLockReason(null);
            else m_BtnUse.SetLockReason(_targetLevel == _trainee.Level ? Texts.LevelUpHighest : Texts.NoItemsToUse);
            // Too few coins set no lock reason. The click handler checks the price again with
            // CheckCanPay.
            m_BtnUse.Grayed = PlayerContext.UserBase.Coin < _price;
        }

        private void ShowItems(List list, List<(ItemBase Item, int Count)> items)
        {
            list.SetRowRenderer<UI_ItemCell>((index, node) =>
            {
                (ItemBase item, int count) = items[index];
                var cell = new PackagePanelPropItem(node);
                cell.InitItem(item.Config, clickAction: null);
                // The cell's total is the selected count here, not how many the player has.
                cell.InitTotalCount(count);
                cell.ShowFunction($"{_trainee.GetItemExp(item.Config)}");
                // The items are selected automatically, so the player can't tap them.
                cell.SetToggleFalse();
            });
            list.ItemCount = items.Count;
        }
    }
}

namespace VelkGame
{
    /// <summary>
    /// Quick level-up of a hero or draug: the player selects a level, and the items for it are selected automatically.
    /// </summary>
    [Screen(ComDef.FastLvUpUITask, Modal = true, ResourceBar = ResourceLabShowType.Hero)]
    public sealed class FastLvUpUITask(string name) : PanelTask<UI_FastLvUpPanel>(name)
    {
        protected override void OnGameObjectCreate()
        {
            panel.m_Btn_Close.Clicked.Set(Close);
            panel.m_Cancel.Clicked.Set(Close);
            panel.OnItemsUsed = Close;
            base.OnGameObjectCreate();
        }

        protected override void StartUpdateView()
        {
            // Must come before Refresh, which selects items for the stored target. On returning
            // from another screen the chosen level is kept.
            if (!IsReturning) panel.SelectNextLevel();
            Refresh();
        }

        public override void Refresh()
        {
            Trainee? trainee = GetTrainee();
            if (trainee != null) panel.Show(trainee, GetClassParam<IReadOnlyList<PackagePanelPropItem>>("ItemList") ?? []);
            else Close();
        }

        /// <summary>
        /// Tries the hero parameter first, then the draug's owner and the draug's index. If neither
        /// leads to anything, the null makes Refresh close the screen.
        /// </summary>
        private Trainee? GetTrainee()
        {
            DevelopDataMgr owned = PlayerContext.Instance.m_DevelopData;
            if (owned.GetHero(GetStructParam<int>("Hero"), out HeroDevelopData? hero)) return Trainee.CreateForHero(hero);
            if (!owned.GetHero(GetStructParam<int>("Draug"), out HeroDevelopData? draugOwner)) return null;

            HeroDraugData? draug = draugOwner.GetDraugData(GetStructParam<int>("Index"));
            return draug != null ? Trainee.CreateForDraug(draug) : null;
        }
    }
}
