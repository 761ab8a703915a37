using BackPack;

namespace BackPack
{
    /// <summary>Asks how many items of a stack to use or sell.</summary>
    public partial class UI_ItemOperatePanel : IClosablePanel
    {
        public const int Sell = 0, Use = 1;

        private ItemBase? _item;
        private int _count, _held, _most;
        private bool _sells;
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
            m_BtnMinus.SetRepeatingAction(() => Choose(_count - 1));
            m_BtnAdd.SetRepeatingAction(() => Choose(_count + 1));
            m_ProgressSlider.Changed.Set(() => ShowCount((int)(m_ProgressSlider.Value * _most)));
            m_ProgressSlider.GripReleased.Set(() => Choose(_count));
        }

        /// <summary>Updates the count if the stack has changed, and closes the pop-up if nothing is left.</summary>
        public void Refresh()
        {
            if (_item == null || _item.Count == _held) return;
            _held = _item.Count;
            if (_held > 0) Choose(_count);
            else _close();
        }

        public void Refresh(int Type, ItemBase data)
        {
            _item = data;
            _held = data.Count;
            _sells = Type == Sell;
            m_itemcell.Refresh(data.ConfigId, data.Count, showCount: false, showName: false);
            m_ItemName.Text = ItemTexts.GetName(data.Config);
            m_ItemShuoming.Text = data.Config.Describe;
            m_BoxName.Text = _sells ? Texts.SellItem : Texts.UseItem;
            m_Use.Title = _sells ? Texts.Sell : Texts.Use;
            m_Gain.Visible = _sells;
            m_CostIcon.Url = PathUtil.GetCommonIconURL("Icon_000000002");
            Choose(1);
        }

        private void Choose(int count)
        {
            _most = _sells ? _item!.Count : BackPackData.UsefulCount(_item!);
            ShowCount(Math.Clamp(count, 0, _most));
            m_ProgressSlider.Value = (double)_count / Math.Max(_most, 1);
            m_Use.SetLockReason(_most > 0 ? null : Texts.MaximumReached);
        }

        private void ShowCount(int count)
        {
            _count = count;
            m_CurrNum.Text = $"{_count}/{_most}";
            m_Price.Text = ((long)_count * _item!.Config.Price).ToString();
        }

        private void OnClickConfirm()
        {
            _close();
            BackPackData bag = PlayerContext.Instance.BackPackData;
            if (_count == 0) return;
            if (_sells) bag.SellItem(_item!.InstanceId, _count, _item.ConfigId);
            else bag.UseItem(_item!.InstanceId, _count);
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
            if (GetClassParam<ItemBase>("nowitem") is { } item) panel.Refresh(GetStructParam<int>("type"), item);
        }

        public override void Refresh() => panel.Refresh();
    }
}
