using Common;

namespace Common
{
    public partial class UI_AccessPanel
    {
        private const int MinRows = 2, MaxRows = 6, RowHeight = 112;

        private readonly List<AccessItem> _itemList = [];
        private ItemListConfig? _config;

        /// <summary>Shows an item that the player needs, and the places to get it.</summary>
        public void OpenPanel(ItemListConfig config, int needNum, EMGetItemChannel channel)
        {
            _config = config;
            m_ItemName.Text = ItemTexts.GetName(config);
            m_ItemShuoming.Text = config.Describe;
            InitItemGroup(config, needNum, channel);
            Refresh();
        }

        /// <summary>Shows how many of the item the player has now, and which places are unlocked.</summary>
        public void Refresh()
        {
            if (_config == null) return;

            int ownedCount = PlayerContext.Instance.cityData.GetItemCurrCount(_config.ItemID);
            m_itemcell.Refresh(_config.ItemID, ownedCount, showCount: true, showName: false);
            foreach (AccessItem row in _itemList) row.Refresh();
        }

        /// <summary>Lists the places where players can get the item, and adjusts the pop-up's height.</summary>
        private void InitItemGroup(ItemListConfig config, int needNum, EMGetItemChannel channel)
        {
            List<IntIntInt> links = CityUtil.GetIntIntInt(config.Output);
            m_NoChannelTips.Visible = links.Count == 0;
            _itemList.Clear();
            m_GetItemList.SetRowRenderer<Develop.UI_AccessCell>((index, row) =>
            {
                var source = new AccessItem(row);
                source.InitItem(new IntInt(config.ItemID, needNum), links[index], channel);
                _itemList.Add(source);
            });
            // This calls the row renderer for each place, which also fills _itemList.
            m_GetItemList.ItemCount = links.Count;

            // The list's height follows the height of the box.
            int visibleRows = Math.Clamp(links.Count, MinRows, MaxRows);
            float neededHeight = (RowHeight + m_GetItemList.RowGap) * visibleRows;
            m_Box.Height += neededHeight - m_GetItemList.Height;
            m_Box.Center();
        }
    }
}

namespace VelkGame
{
    /// <summary>The "Get More" pop-up, which shows where players can get an item.</summary>
    [Screen(ComDef.GetItemUITask, Modal = true)]
    public sealed class GetItemUITask(string name) : PanelTask<UI_AccessPanel>(name)
    {
        protected override Node CloseButton => panel.m_buttonClose;

        protected override void StartUpdateView()
        {
            var item = GetClassParam<ItemListConfig>("Open");
            if (item != null)
                panel.OpenPanel(item, GetStructParam<int>("Need"), GetStructParam<EMGetItemChannel>("Type"));
        }

        public override void Refresh() => panel.Refresh();
    }
}
