/*
 * Previews what the current pool can yield. The task passes luckyModel.currData to the view, which
 * sorts its entries into hero, soldier and item lists and writes each chance into a level or count
 * label. Refreshing refills the lists only when the pool's table row has changed.
 */
using Lucky;

namespace Lucky
{
    /// <summary>Lists everything that can be drawn from a pool of the lucky draw, with the chance of each item.</summary>
    public partial class UI_LuckyPreView : IClosablePanel
    {
        private Node HeroTab => m_Btn0;
        private Node SoldierTab => m_Btn1;
        private List HeroList => m_List0;
        private List SoldierList => m_List1;
        private List ItemList => m_List2;

        public void Init(Action close) => m_CloseBtn.Clicked.Set(close);

        public void Show(LuckyData pool)
        {
            List<LuckyPreData> heroes = pool.GetPreListByHero();
            List<LuckyPreData> soldiers = pool.GetPreListBySoldier();
            List<LuckyPreData> items = pool.GetPreListByItem();

            HeroTab.Visible = heroes.Count > 0;
            SoldierTab.Visible = soldiers.Count > 0;
            // Opens the first page that has entries; "items" is the fallback, even if that list is
            // empty too.
            if (heroes.Count > 0)
                m_BtnsC1.SelectedPage = "heroes";
            else if (soldiers.Count > 0)
                m_BtnsC1.SelectedPage = "soldiers";
            else
                m_BtnsC1.SelectedPage = "items";

            // The renderers capture this call's lists, so replace them before the counts;
            // otherwise a new index could be looked up in the previous pool's list.
            HeroList.SetRowRenderer<UI_HeroItem>((index, row) => ShowHero(row.m_Hero, heroes[index]));
            SoldierList.SetRowRenderer<UI_SoldierItem>((index, row) => ShowSoldier(row.m_soldier, soldiers[index]));
            ItemList.SetRowRenderer<UI_Propitem>((index, row) => ShowItem(row.m_Item, items[index]));
            HeroList.ItemCount = heroes.Count;
            SoldierList.ItemCount = soldiers.Count;
            ItemList.ItemCount = items.Count;
        }

        private static void ShowHero(Develop.UI_HeroCard card, LuckyPreData entry)
        {
            card.Refresh(entry.heroDevelopData!, hero => CardTips.UI_CardTipsPanel.Open(hero, "", null));
            card.m_HeroCard.m_Level.Text = FormatChance(entry);
        }

        private static void ShowSoldier(Develop.UI_SoldierCardSmall card, LuckyPreData entry)
        {
            // The property builds a new object on each read, so keep one for both the card and its
            // tips.
            SoldierDevelopData soldier = entry.soldierDevelopData!;
            card.Refresh(soldier, () => CardTips.UI_CardTipsPanel.Open(soldier));
            card.m_Level.Text = FormatChance(entry);
        }

        private static void ShowItem(Common.UI_ItemCell cell, LuckyPreData entry)
        {
            cell.Refresh(entry.itemListConfig.ItemID, 0, showCount: true, showName: false);
            cell.m_Count.Text = FormatChance(entry);
        }

        private static string FormatChance(LuckyPreData entry)
        {
            double percentage = entry.Chance * 100;
            // Chances below 1% get a second decimal: 0.00456 becomes "0.46%", while 0.0123 becomes
            // "1.2%".
            string format = entry.Chance < 0.01 ? "0.##" : "0.#";
            return percentage.ToString(format) + "%";
        }
    }
}

namespace VelkGame
{
    [Screen(ComDef.LuckyPreUITask, Order = 2, Modal = true, ResourceBar = ResourceLabShowType.Lucky)]
    public sealed class LuckyPreUITask(string name) : PanelTask<UI_LuckyPreView>(name)
    {
        /// <summary>
        /// Compared instead of the LuckyData, which is recreated after a draw even if its row stays
        /// the same.
        /// </summary>
        private LuckyDrawConfig? _shownConfig;

        protected override void StartUpdateView()
        {
            // Forces a refill on opening, which also selects the starting page again.
            _shownConfig = null;
            Refresh();
        }

        /// <summary>Shows the new contents if the weekly pool has been replaced.</summary>
        public override void Refresh()
        {
            LuckyData? pool = PlayerContext.Instance.luckyModel.currData;
            if (pool == null || pool.configData == _shownConfig) return;

            _shownConfig = pool.configData;
            panel.Show(pool);
        }
    }
}
