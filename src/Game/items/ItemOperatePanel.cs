using BackPack;

namespace BackPack
{
    /// <summary>Asks how many items of a stack to use or sell.</summary>
    public partial class UI_ItemOperatePanel : IClosablePanel
    {
        public const int Sell = 0, Use = 1;
        private const string CoinIcon = "Icon_000000002";

        private ItemBase? _item;
        private int _count, _ownedCount, _maxCount;
        private bool _isSelling;
        private Action _close = () => { };

        public void Init(Action close)
        {
            _close = close;
            m_closeButton.Clicked.Set(close);
            m_Btn_Bg.Clicked.Set(close);
        }

        protected override void OnBuilt()
        {
            m_Use.Clicked.Set(OnClickConfirm);
            m_BtnMinus.SetRepeatingAction(() => SelectCount(_count - 1));
            m_BtnAdd.SetRepeatingAction(() => SelectCount(_count + 1));
            // The slider's grip follows the finger. When the player releases the grip, it moves to the exact position of the
            // selected count.
            m_ProgressSlider.Changed.Set(() => ShowCount((int)(m_ProgressSlider.Value * _maxCount)));
            m_ProgressSlider.GripReleased.Set(() => SelectCount(_count));
        }

        /// <summary>
        /// Updates the selected count if the size of the stack has changed. Closes the pop-up if the stack is used up.
        /// </summary>
        public void Refresh()
        {
            if (_item == null || _item.Count == _ownedCount) return;

            _ownedCount = _item.Count;
            if (_ownedCount > 0)
                SelectCount(_count);
            else
                _close();
        }

        /// <summary>Shows a stack, with a single item selected at first.</summary>
        /// <param name="Type">Either <see cref="Sell"/> or <see cref="Use"/>.</param>
        public void Refresh(int Type, ItemBase data)
        {
            _item = data;
            _ownedCount = data.Count;
            _isSelling = Type == Sell;
            m_itemcell.Refresh(data.ConfigId, data.Count, showCount: false, showName: false);
            m_ItemName.Text = ItemTexts.GetName(data.Config);
            m_ItemShuoming.Text = data.Config.Describe;

            m_BoxName.Text = _isSelling ? Texts.SellItem : Texts.UseItem;
            m_Use.Title = _isSelling ? Texts.Sell : Texts.Use;
            m_Gain.Visible = _isSelling;
            m_CostIcon.Url = PathUtil.GetCommonIconURL(CoinIcon);
            SelectCount(1);
        }

        private void SelectCount(int count)
        {
            _maxCount = _isSelling ? _item!.Count : BackPackData.GetUsableCount(_item!);
            ShowCount(Math.Clamp(count, 0, _maxCount));
            m_ProgressSlider.Value = (double)_count / Math.Max(_maxCount, 1);
            m_Use.SetLockReason(_maxCount > 0 ? null : Texts.MaximumReached);
        }

        private void ShowCount(int count)
        {
            _count = count;
            m_CurrNum.Text = $"{_count}/{_maxCount}";
            m_Price.Text = ((long)_count * _item!.Config.Price).ToString();
        }

        private void OnClickConfirm()
        {
            _close();
            if (_count == 0) return;

            BackPackData bag = PlayerContext.Instance.BackPackData;
            if (_isSelling)
                bag.SellItem(_item!.InstanceId, _count, _item.ConfigId);
            else
                bag.UseItem(_item!.InstanceId, _count);
        }
    }
}

namespace VelkGame
{
    [Screen(ComDef.ItemOperateUI, Order = 2, Modal = true)]
    public sealed class ItemOperateUITask(string name) : PanelTask<UI_ItemOperatePanel>(name)
    {
        protected override void StartUpdateView()
        {
            var item = GetClassParam<ItemBase>("nowitem");
            if (item != null)
                panel.Refresh(GetStructParam<int>("type"), item);
        }

        public override void Refresh() => panel.Refresh();
    }
}
