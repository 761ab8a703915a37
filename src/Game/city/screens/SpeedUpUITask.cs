using UIPrefab;

namespace UIPrefab
{
    public partial class UI_Canvas_ItemSpeedUp
    {
        /// <summary>Countdown of the job that the panel shows.</summary>
        internal JobCountdown Countdown { get; } = new();

        protected override void OnUpdate(float seconds)
        {
            base.OnUpdate(seconds);
            Countdown.Update(m_txtRestTime, m_txtCoinCost, m_sliderProgress);
        }
    }
}

namespace VelkGame
{
    /// <summary>Speeds up a job in a building with items. The player selects them or accepts a suggestion.</summary>
    [Screen(ComDef.SpeedUpUITask, Modal = true)]
    public sealed class SpeedUpUITask(string name) : CityScreen<UI_Canvas_ItemSpeedUp>(name)
    {
        private readonly List<PanelPropItem> _items = [];
        private BuildingData? _building;
        private EMPropSpeedupType _kind;
        private PanelPropItem? _selectedItem;
        private int _maxCount;

        /// <summary>The job that the screen was opened for, or null if it's finished or can be finished for free.</summary>
        private TimedJob? Job => _building?.CurrentJob is { IsFree: false } job && job.Kind == _kind ? job : null;

        /// <summary>Seconds until the job can be finished for free.</summary>
        private int SecondsUntilFree => Job is { } job ? job.SecondsLeft - job.FreeTime : 0;

        private int SelectedSeconds => _items.Sum(item => item.m_CurrCount * item.m_Value);

        protected override void OnGameObjectCreate()
        {
            panel.m_btnClose.Clicked.Set(Close);
            panel.m_btnAdd.SetRepeatingAction(() => SetSelectedCount(_selectedItem!.m_CurrCount + 1));
            panel.m_btnMinus.SetRepeatingAction(() => SetSelectedCount(_selectedItem!.m_CurrCount - 1));
            panel.m_sliderAmont.Changed.Add(slider => SetSelectedCount((int)slider.Value));
            panel.m_btnGetProp.Clicked.Set(() => Model.OpenGetItem(_selectedItem!.m_Config!));
            panel.m_btnSpeedupByCoin.Clicked.Set(() => Model.OnClickSpeedupByCoin(_kind, _building!));
            panel.m_btnSpeedupByCoin.IgnoresHastyClicks = true;
            panel.m_btnInstantUse.Clicked.Set(SuggestItems);
            SetUpRequestButton(panel.m_btnUseProp, () => UseItems(_items.Select(item => (item, item.m_CurrCount))));
            panel.m_btnCloseSuggest.Clicked.Set(CloseSuggestedItems);
            panel.m_btnCancelSuggest.Clicked.Set(CloseSuggestedItems);
            base.OnGameObjectCreate();
        }

        protected override void StartUpdateView()
        {
            if (GetClassParam<BuildingData>("Open") is { } building)
            {
                _building = building;
                _kind = GetStructParam<EMPropSpeedupType>("Type");
            }

            // Remove the previous job's items, so that Refresh creates those for this job.
            _items.Clear();
            _selectedItem = null;
            CloseSuggestedItems();
            Refresh();
        }

        public override void Refresh()
        {
            if (Job is not { } job)
            {
                Close();
                return;
            }

            panel.Countdown.SetJob(job);
            panel.m_txtTitle.Text = job.Title;
            panel.m_txtCurrFreeTime.Visible = job.FreeTime > 0;
            panel.m_txtCurrFreeTime.Text = $"{Localize(Texts.FreeTime)}: {Duration.Short(job.FreeTime)}";

            // Keep the player's selection unless the number of owned items has changed.
            bool hasCountChanged = _items.Exists(item => item.m_TotalCount != GetOwnedCount(item.m_Config!));
            if (_items.Count == 0 || hasCountChanged)
                ShowItems(job.SpeedUpItems);
        }

        private static int GetOwnedCount(ItemListConfig item) => PlayerContext.Instance.GetItemNumByConfigID(item.ItemID);

        private void ShowItems(List<ItemListConfig> items)
        {
            int selectedId = _selectedItem?.m_Config?.ItemID ?? 0;
            _items.Clear();
            panel.m_PropItemGroup.SetRowRenderer<UI_PanelPropItem>((index, cell) =>
            {
                var item = new PanelPropItem(cell);
                item.InitItem(items[index], SelectItem);
                item.UpdateItemState();
                _items.Add(item);
            });
            // Setting the count creates the rows, which fills _items.
            panel.m_PropItemGroup.ItemCount = items.Count;
            if (_items.Count == 0) return;

            PanelPropItem? previous = _items.Find(item => item.m_Config!.ItemID == selectedId);
            PanelPropItem? firstOwned = _items.Find(item => item.m_TotalCount > 0);
            SelectItem(previous ?? firstOwned ?? _items[0]);
        }

        private void SelectItem(PanelPropItem item)
        {
            foreach (PanelPropItem other in _items)
                other.IsSelected = other == item;
            _selectedItem = item;
            _maxCount = GetMaxCount(item);

            bool isOwned = item.m_TotalCount > 0;
            panel.m_Amount.Visible = isOwned;
            panel.m_btnUseProp.Visible = isOwned;
            panel.m_btnGetProp.Visible = !isOwned;
            ShowCount();
        }

        /// <summary>
        /// Returns how many of an item the player can select, depending on how much time the other selected items save.
        /// </summary>
        private int GetMaxCount(PanelPropItem item)
        {
            int secondsSavedByOthers = SelectedSeconds - item.m_CurrCount * item.m_Value;
            int missingSeconds = SecondsUntilFree - secondsSavedByOthers;
            int usefulCount = SpeedUpAdvice.GetMaxUsefulCount(missingSeconds, item.m_Value);
            int availableCount = Math.Min(usefulCount, item.m_TotalCount);

            // Never take back what the player has already selected.
            return Math.Max(availableCount, item.m_CurrCount);
        }

        private void SetSelectedCount(int count)
        {
            _selectedItem!.UpdateCount(Math.Clamp(count, 0, _maxCount));
            ShowCount();
        }

        private void ShowCount()
        {
            int count = _selectedItem!.m_CurrCount;
            // The slider needs a range, even if the player can't select anything.
            panel.m_sliderAmont.Max = Math.Max(_maxCount, 1);
            panel.m_sliderAmont.Value = count;
            panel.m_txtAmont.PlainText = $"{count}";

            int seconds = SelectedSeconds;
            panel.m_txtCurrSpeedupTime.PlainText = Duration.Full(seconds);
            panel.m_TimeShowGroup.Visible = seconds > 0;
            panel.m_btnUseProp.SetLockReason(seconds > 0 ? null : Texts.CityChooseItems);
            panel.m_txtSelectTips.Visible = seconds == 0;
        }

        /// <summary>
        /// Uses the items, except for those that are no longer needed because the job has progressed since they were selected.
        /// </summary>
        private void UseItems(IEnumerable<(PanelPropItem Item, int Count)> items)
        {
            if (Job == null)
            {
                Close();
                return;
            }

            var neededItems = SpeedUpAdvice.ChooseItems(
                SecondsUntilFree, items, getSeconds: selected => selected.Item.m_Value, getCount: selected => selected.Count);
            Dictionary<int, int> countsByStack = [];
            foreach ((var selected, int neededCount) in neededItems)
                countsByStack.Add(selected.Item.m_Data!.InstanceId, neededCount);
            Model.OnClickUseItemSpeedUp(_building!, _kind, countsByStack);
            CloseSuggestedItems();
        }

        /// <summary>Suggests items that finish the job. If there are none, offers to pay with diamonds instead.</summary>
        private void SuggestItems()
        {
            if (Job is not { } job) return;

            List<(PanelPropItem Item, int Count)> suggestion = SpeedUpAdvice.ChooseItems(
                SecondsUntilFree, _items, getSeconds: item => item.m_Value, getCount: item => item.m_TotalCount);
            if (suggestion.Count > 0)
            {
                ShowSuggestedItems(suggestion);
            }
            else
            {
                int price = job.Price;
                PopUpUtil.Confirm(
                    Localize(Texts.AskFinishWithoutItems, price),
                    onConfirm: () => Model.OnClickSpeedupByCoin(_kind, _building!),
                    // The price rises if a unit is added to the queue. It falls as time passes, which is fine.
                    dependsOn: () => Job?.Price > price);
            }
        }

        private void ShowSuggestedItems(List<(PanelPropItem Item, int Count)> suggestion)
        {
            panel.m_SuggestGroup.SetRowRenderer<UI_PanelPropItem>((index, cell) =>
            {
                (PanelPropItem suggested, int count) = suggestion[index];
                var item = new PanelPropItem(cell);
                item.InitItem(suggested.m_Config!, clickAction: null);
                item.InitTotalCount(count);
            });
            panel.m_SuggestGroup.ItemCount = suggestion.Count;

            int seconds = suggestion.Sum(part => part.Count * part.Item.m_Value);
            panel.m_txtSuggestSpeedUpTime.PlainText = Duration.Full(seconds);
            SetUpRequestButton(panel.m_btnUseSuggest, () => UseItems(suggestion));
            panel.m_panel.Visible = false;
            panel.m_panelSuggest.Visible = true;
        }

        private void CloseSuggestedItems()
        {
            panel.m_panel.Visible = true;
            panel.m_panelSuggest.Visible = false;
        }
    }
}
