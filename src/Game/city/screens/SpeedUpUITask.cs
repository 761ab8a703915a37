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

        private int SelectedSeconds => _items.Sum(item => item.m_CurrCount * item.m_Value);

        protected override void OnGameObjectCreate()
        {
            panel.m_btnClose.Clicked.Set(Close);
            panel.m_btnAdd.SetRepeatingAction(() => ChangeCount(_selectedItem!.m_CurrCount + 1));
            panel.m_btnMinus.SetRepeatingAction(() => ChangeCount(_selectedItem!.m_CurrCount - 1));
            panel.m_sliderAmont.Changed.Add(slider => ChangeCount((int)slider.Value));
            panel.m_btnGetProp.Clicked.Set(() => Model.OpenGetItem(_selectedItem!.m_Config!));
            panel.m_btnSpeedupByCoin.Clicked.Set(() => Model.OnClickSpeedupByCoin(_kind, _building!));
            panel.m_btnSpeedupByCoin.IgnoresHastyClicks = true;
            panel.m_btnInstantUse.Clicked.Set(SuggestItems);
            SetUpRequestButton(panel.m_btnUseProp, () =>
                UseItems(_items.Where(item => item.m_CurrCount > 0).Select(item => (item, item.m_CurrCount))));
            panel.m_btnCloseSuggest.Clicked.Set(CloseSuggestion);
            panel.m_btnCancelSuggest.Clicked.Set(CloseSuggestion);
            base.OnGameObjectCreate();
        }

        protected override void StartUpdateView()
        {
            if (GetClassParam<BuildingData>("Open") is { } building)
                (_building, _kind) = (building, GetStructParam<EMPropSpeedupType>("Type"));
            _items.Clear();
            _selectedItem = null;
            CloseSuggestion();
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
            // Keep the player's selection as long as the number of items is the same.
            if (_items.Count == 0 || _items.Exists(item => item.m_TotalCount != GetOwnedCount(item.m_Config!))) ShowItems(job.SpeedUpItems);
        }

        private static int GetOwnedCount(ItemListConfig item) => PlayerContext.Instance.GetItemNumByConfigID(item.ItemID);

        private void ShowItems(List<ItemListConfig> items)
        {
            int before = _selectedItem?.m_Config?.ItemID ?? 0;
            _items.Clear();
            panel.m_PropItemGroup.SetRowRenderer<UI_PanelPropItem>((index, cell) =>
            {
                var item = new PanelPropItem(cell);
                item.InitItem(items[index], Select);
                item.UpdateItemState();
                _items.Add(item);
            });
            panel.m_PropItemGroup.ItemCount = items.Count;
            if (_items.Count == 0) return;
            Select(_items.Find(item => item.m_Config!.ItemID == before)
                ?? _items.Find(item => item.m_TotalCount > 0) ?? _items[0]);
        }

        private void Select(PanelPropItem item)
        {
            foreach (PanelPropItem other in _items) other.IsSelected = other == item;
            _selectedItem = item;
            bool isHeld = item.m_TotalCount > 0;
            panel.m_Amount.Visible = panel.m_btnUseProp.Visible = isHeld;
            panel.m_btnGetProp.Visible = !isHeld;
            int others = SelectedSeconds - item.m_CurrCount * item.m_Value;
            int missing = Job is { } job ? job.SecondsLeft - job.FreeTime - others : 0;
            _maxCount = Math.Max(
                Math.Min(SpeedUpAdvice.GetMaxUsefulCount(missing, item.m_Value), item.m_TotalCount), item.m_CurrCount);
            ShowCount();
        }

        private void ChangeCount(int count)
        {
            _selectedItem!.UpdateCount(Math.Clamp(count, 0, _maxCount));
            ShowCount();
        }

        private void ShowCount()
        {
            panel.m_sliderAmont.Max = Math.Max(_maxCount, 1);
            panel.m_sliderAmont.Value = _selectedItem!.m_CurrCount;
            panel.m_txtAmont.PlainText = $"{_selectedItem.m_CurrCount}";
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
            if (Job is not { } job)
            {
                Close();
                return;
            }
            Model.OnClickUseItemSpeedUp(
                _building!, _kind,
                SpeedUpAdvice.Choose(job.SecondsLeft - job.FreeTime, items, use => use.Item.m_Value, use => use.Count)
                    .ToDictionary(use => use.Item.Item.m_Data!.InstanceId, use => use.Count));
            CloseSuggestion();
        }

        /// <summary>Suggests items that finish the job. If there are none, offers to pay with diamonds instead.</summary>
        private void SuggestItems()
        {
            if (Job is not { } job) return;
            List<(PanelPropItem Item, int Count)> advice =
                SpeedUpAdvice.Choose(job.SecondsLeft - job.FreeTime, _items, item => item.m_Value, item => item.m_TotalCount);
            if (advice.Count == 0)
            {
                PopUpUtil.Confirm(
                    Localize(Texts.AskFinishWithoutItems, job.Price), () => Model.OnClickSpeedupByCoin(_kind, _building!));
                return;
            }
            panel.m_SuggestGroup.SetRowRenderer<UI_PanelPropItem>((index, cell) =>
            {
                var item = new PanelPropItem(cell);
                item.InitItem(advice[index].Item.m_Config!, clickAction: null);
                item.InitTotalCount(advice[index].Count);
            });
            panel.m_SuggestGroup.ItemCount = advice.Count;
            panel.m_txtSuggestSpeedUpTime.PlainText =
                Duration.Full(advice.Sum(part => part.Count * part.Item.m_Value));
            SetUpRequestButton(panel.m_btnUseSuggest, () => UseItems(advice));
            panel.m_panel.Visible = false;
            panel.m_panelSuggest.Visible = true;
        }

        private void CloseSuggestion()
        {
            panel.m_panel.Visible = true;
            panel.m_panelSuggest.Visible = false;
        }
    }
}
