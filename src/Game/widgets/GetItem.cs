/*
 * Fills a modal pop-up with an item, the number held and one row for each way listed in the item's
 * Output. The task passes its parameters to the panel, which builds the rows and resizes its box.
 * SetWindowIndex takes the same path again when the pop-up returns, so a refill has to replace the
 * old rows. Closing clears them as well.
 */
using Common;

namespace Common
{
    public partial class UI_AccessPanel
    {
        private const int LeastRows = 2, MostRows = 6, RowHeight = 112;

        private readonly List<AccessItem> _itemList = [];

        /// <summary>Shows an item that the player needs, and the ways to get it.</summary>
        public void OpenPanel(ItemListConfig config, int needNum, EMGetItemChannel channel)
        {
            // Read anew on each call, so a returning pop-up shows the current number.
            int held = PlayerContext.Instance.cityData.GetItemCurrCount(config.ItemID);
            m_itemcell.Refresh(config.ItemID, held, showCount: true, showName: false);
            m_ItemName.Text = CardOf.NameOf(config);
            m_ItemShuoming.Text = config.Describe;
            InitItemGroup(config, needNum, channel);
        }

        public void ClearCache()
        {
            foreach (AccessItem row in _itemList) row.Clear();
            _itemList.Clear();
            m_GetItemList.RemoveAllItems();
        }

        private void InitItemGroup(ItemListConfig config, int needNum, EMGetItemChannel channel)
        {
            // Without this, a second call would add its rows below the earlier ones.
            ClearCache();
            List<IntIntInt> ways = CityUtil.GetIntIntInt(config.Output);
            m_NoChannelTips.Visible = ways.Count == 0;
            foreach (IntIntInt way in ways)
            {
                var row = new AccessItem((Develop.UI_AccessCell)m_GetItemList.AddItem());
                row.InitItem(new IntInt(config.ItemID, needNum), way, channel);
                _itemList.Add(row);
            }
            // The box changes by the difference between the wanted and the present list height.
            // With a gap of 8, a row takes 120: one way still gets two rows (240), nine ways get
            // six (720).
            float rowHeight = RowHeight + m_GetItemList.RowGap;
            m_Box.Height += rowHeight * Math.Clamp(ways.Count, LeastRows, MostRows) - m_GetItemList.Height;
            m_Box.Center();
        }
    }
}

namespace VelkGame
{
    /// <summary>Where an item that the player lacks can be got.</summary>
    [Screen(ComDef.GetItemUITask, Order = 2, Modal = true)]
    public sealed class GetItemUITask(string name) : PanelTask<UI_AccessPanel>(name)
    {
        protected override void OnGameObjectCreate()
        {
            panel.m_buttonClose.Clicked.Set(Close);
            base.OnGameObjectCreate();
        }

        // The player may leave it behind and come home another way.
        protected override void OnOpened() => EventManager.AddListener(EventNameConstant.EventOnMainFunctionAni, _ =>
        {
            if (!mWindow!.IsShowing) Close();
        }, Scope);

        protected override void StartUpdateView()
        {
            // Without an item parameter, the panel keeps its present content.
            if (GetClassParam<ItemListConfig>("Open") is { } item)
                panel.OpenPanel(item, GetStructParam<int>("Need"), GetStructParam<EMGetItemChannel>("Type"));
        }

        /// <summary>Shows the pop-up over a screen that came back, with what the player has got meanwhile.</summary>
        public void SetWindowIndex()
        {
            mWindow?.Show();
            StartUpdateView();
        }

        public override void OnCloseUI()
        {
            // The task can close before its panel exists, and then there are no rows to clear.
            if (m_GOCreated) panel.ClearCache();
        }
    }
}
