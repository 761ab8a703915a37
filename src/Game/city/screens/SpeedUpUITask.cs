using UIPrefab;

namespace UIPrefab
{
    public partial class UI_Canvas_ItemSpeedUp
    {
        /// <summary>Countdown of the job that the panel shows.</summary>
        internal SecondHand Countdown { get; } = new();

        protected override void OnUpdate(float seconds)
        {
            base.OnUpdate(seconds);
            Countdown.Show(m_txtRestTime, m_txtCoinCost, m_sliderProgress);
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
        private PanelPropItem? _chosen;
        private int _most;

        /// <summary>The job that the screen was opened for, or null if it's finished or can be finished for free.</summary>
        private TimedJob? Job => _building?.CurrentJob is { IsFree: false } job && job.Kind == _kind ? job : null;

        private int ChosenSeconds => _items.Sum(item => item.m_CurrCount * item.m_Value);

        protected override void OnGameObjectCreate()
        {
            panel.m_btnClose.Clicked.Set(Close);
            panel.m_btnAdd.SetRepeatingAction(() => Change(_chosen!.m_CurrCount + 1));
            panel.m_btnMinus.SetRepeatingAction(() => Change(_chosen!.m_CurrCount - 1));
            panel.m_sliderAmont.Changed.Add(slider => Change((int)slider.Value));
            panel.m_btnGetProp.Clicked.Set(() => Model.OpenGetItem(_chosen!.m_Config!));
            panel.m_btnSpeedupByCoin.Clicked.Set(() => Model.OnClickSpeedupByCoin(_kind, _building!));
            panel.m_btnSpeedupByCoin.IgnoresHastyClicks = true;
            panel.m_btnInstantUse.Clicked.Set(Suggest);
            Ask(panel.m_btnUseProp, () =>
                Use(_items.Where(item => item.m_CurrCount > 0).Select(item => (item, item.m_CurrCount))));
            panel.m_btnCloseSuggest.Clicked.Set(CloseSuggestion);
            panel.m_btnCancelSuggest.Clicked.Set(CloseSuggestion);
            base.OnGameObjectCreate();
        }

        protected override void StartUpdateView()
        {
            if (GetClassParam<BuildingData>("Open") is { } building)
                (_building, _kind) = (building, GetStructParam<EMPropSpeedupType>("Type"));
            _items.Clear();
            _chosen = null;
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
            panel.Countdown.Follow(job);
            panel.m_txtTitle.Text = job.Title;
            panel.m_txtCurrFreeTime.Visible = job.FreeTime > 0;
            panel.m_txtCurrFreeTime.Text = $"{Localize(Texts.FreeTime)}: {Duration.Short(job.FreeTime)}";
            // Keep the player's selection as long as the number of items is the same.
            if (_items.Count == 0 || _items.Exists(item => item.m_TotalCount != Held(item.m_Config!))) Offer(job.SpeedUpItems);
        }

        private static int Held(ItemListConfig item) => PlayerContext.Instance.GetItemNumByConfigID(item.ItemID);

        private void Offer(List<ItemListConfig> items)
        {
            int before = _chosen?.m_Config?.ItemID ?? 0;
            _items.Clear();
            panel.m_PropItemGroup.SetRowRenderer<UI_PanelPropItem>((index, cell) =>
            {
                var item = new PanelPropItem(cell);
                item.InitItem(items[index], Choose);
                item.UpdateItemState();
                _items.Add(item);
            });
            panel.m_PropItemGroup.ItemCount = items.Count;
            if (_items.Count == 0) return;
            Choose(_items.Find(item => item.m_Config!.ItemID == before)
                ?? _items.Find(item => item.m_TotalCount > 0) ?? _items[0]);
        }

        private void Choose(PanelPropItem item)
        {
            foreach (PanelPropItem other in _items) other.Chosen = other == item;
            _chosen = item;
            bool isHeld = item.m_TotalCount > 0;
            panel.m_Amount.Visible = panel.m_btnUseProp.Visible = isHeld;
            panel.m_btnGetProp.Visible = !isHeld;
            int others = ChosenSeconds - item.m_CurrCount * item.m_Value;
            int missing = Job is { } job ? job.SecondsLeft - job.FreeTime - others : 0;
            _most = Math.Max(
                Math.Min(SpeedUpAdvice.GetMaxUsefulCount(missing, item.m_Value), item.m_TotalCount), item.m_CurrCount);
            ShowAmount();
        }

        private void Change(int count)
        {
            _chosen!.UpdateCount(Math.Clamp(count, 0, _most));
            ShowAmount();
        }

        private void ShowAmount()
        {
            panel.m_sliderAmont.Max = Math.Max(_most, 1);
            panel.m_sliderAmont.Value = _chosen!.m_CurrCount;
            panel.m_txtAmont.PlainText = $"{_chosen.m_CurrCount}";
            int seconds = ChosenSeconds;
            panel.m_txtCurrSpeedupTime.PlainText = Duration.Full(seconds);
            panel.m_TimeShowGroup.Visible = seconds > 0;
            panel.m_btnUseProp.SetLockReason(seconds > 0 ? null : Texts.CityChooseItems);
            panel.m_txtSelectTips.Visible = seconds == 0;
        }

        /// <summary>
        /// Uses the items, except for those that are no longer needed because the job has progressed since they were selected.
        /// </summary>
        private void Use(IEnumerable<(PanelPropItem Item, int Count)> items)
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
        private void Suggest()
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
            Ask(panel.m_btnUseSuggest, () => Use(advice));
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
