using Lucky;

namespace Lucky
{
    /// <summary>The contents of a pool, with the chance of each.</summary>
    public partial class UI_LuckyPreView : IClosablePanel
    {
        public void Init(Action close) => m_CloseBtn.Clicked.Set(close);

        public void Show(LuckyData pool)
        {
            List<LuckyPreData> heroes =
                pool.GetPreListByHero(), soldiers = pool.GetPreListBySoldier(), items = pool.GetPreListByItem();
            m_Btn0.Visible = heroes.Count > 0;
            m_Btn1.Visible = soldiers.Count > 0;
            m_BtnsC1.SelectedPage = heroes.Count > 0 ? "heroes" : soldiers.Count > 0 ? "soldiers" : "items";
            m_List0.SetRowRenderer<UI_HeroItem>((index, row) =>
            {
                Develop.UI_HeroCard card = row.m_Hero;
                HeroDevelopData hero = heroes[index].heroDevelopData!;
                card.Refresh(hero, shown => CardTips.UI_CardTipsPanel.Open(shown, "", null));
                card.m_HeroCard.m_Level.Text = FormatChance(heroes[index]);
            });
            m_List1.SetRowRenderer<UI_SoldierItem>((index, row) =>
            {
                SoldierDevelopData soldier = soldiers[index].soldierDevelopData!;
                row.m_soldier.Refresh(soldier, () => CardTips.UI_CardTipsPanel.Open(soldier));
                row.m_soldier.m_Level.Text = FormatChance(soldiers[index]);
            });
            m_List2.SetRowRenderer<UI_Propitem>((index, row) =>
            {
                Common.UI_ItemCell cell = row.m_Item;
                cell.Refresh(items[index].itemListConfig.ItemID, 0, showCount: true, showName: false);
                cell.m_Count.Text = FormatChance(items[index]);
            });
            (m_List0.ItemCount, m_List1.ItemCount, m_List2.ItemCount) = (heroes.Count, soldiers.Count, items.Count);
        }

        private static string FormatChance(LuckyPreData entry) =>
            (entry.Chance * 100).ToString(entry.Chance < 0.01 ? "0.##" : "0.#") + "%";
    }
}

namespace VelkGame
{
    [Screen(ComDef.LuckyPreUITask, Order = 2, Modal = true, ResourceBar = ResourceLabShowType.Lucky)]
    public sealed class LuckyPreUITask(string name) : PanelTask<UI_LuckyPreView>(name)
    {
        private LuckyDrawConfig? _shownConfig;

        protected override void StartUpdateView()
        {
            _shownConfig = null;
            Refresh();
        }

        /// <summary>Updates the lists if the weekly pool has changed.</summary>
        public override void Refresh()
        {
            if (PlayerContext.Instance.luckyModel.currData is not { } pool || pool.configData == _shownConfig) return;
            _shownConfig = pool.configData;
            panel.Show(pool);
        }
    }
}
