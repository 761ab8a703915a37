using Common;
using PVP;

namespace PVP
{
    public partial class UI_RankRewardTip : IClosablePanel
    {
        public const int ArenaGift = 0, AllianceGift = 1;

        public void Init(Action close) => m_Anywhere.Clicked.Set(() =>
        {
            EventManager.BrocastT(ComDef.EMArenaEventType.PopQueue);
            close();
        });

        protected override void OnBuilt()
        {
            Transition chestAnimation = m_Middle.m_Baoxiang;
            Transition rewardsAnimation = m_Middle.m_Liebiao;
            chestAnimation.SetHook("start", () =>
            {
                rewardsAnimation.Play();
                FXManager.ShowEffectAtPackage("fx_UI_openbox", m_Middle.m_Upper);
            });
            chestAnimation.SetHook("Stop", () => m_Anywhere.Touchable = true);
        }

        /// <summary>Shows how a chest of rewards opens. The player can't close the pop-up before the animation ends.</summary>
        /// <param name="panelType">0 for the arena's daily gift, 1 for an alliance gift.</param>
        /// <param name="itemBaseList">The rewards; null for the arena's daily gift.</param>
        /// <param name="count">The number of stars of an alliance gift.</param>
        public void Show(int panelType, IReadOnlyList<ItemBase>? itemBaseList, int count)
        {
            m_Middle.m_Benefits.Url = "ui://PVP/Benefits" + panelType;
            ShowTitle(isAllianceGift: panelType == AllianceGift, starCount: count);
            m_Middle.m_DuanweiPreffix.Visible = panelType == ArenaGift;
            ShowItems(itemBaseList ?? GetDailyGift());

            // Hide the items until the chest opens, and keep the pop-up open until the animation ends.
            m_Middle.m_rewardList.SetScale(0, 0);
            m_Anywhere.Touchable = false;
            FXManager.HideEffectAtPackage(m_Middle.m_Upper);
            Transition chestAnimation = m_Middle.m_Baoxiang;
            chestAnimation.Play();
        }

        private void ShowTitle(bool isAllianceGift, int starCount)
        {
            m_Middle.m_Word1.Visible = isAllianceGift;
            m_Middle.m_Word2.Visible = isAllianceGift;
            m_Middle.m_StarList.Visible = isAllianceGift;
            if (isAllianceGift)
                m_Middle.m_StarList.ShowStars(starCount);
            else
                m_Middle.m_DuanweiPreffix.Text = Texts.ArenaGiftOfTheDay;
        }

        private static List<ItemBase> GetDailyGift()
        {
            int grade = PlayerContext.Instance.arenaData.Grade;
            string gift = ArenaRanks.GetDailyGift(ConfigDataMgr.Instance, grade);
            return VelkUtil.GetItem4ConfigStr(gift);
        }

        private void ShowItems(IReadOnlyList<ItemBase> items)
        {
            m_Middle.m_rewardList.SetRowRenderer<UI_ItemCell>((index, cell) =>
                cell.Refresh(items[index].ConfigId, items[index].Count, showCount: true, showName: false));
            m_Middle.m_rewardList.ItemCount = items.Count;
        }
    }
}

namespace VelkGame
{
    /// <summary>Pop-up that shows a chest of rewards.</summary>
    [Screen(ComDef.JumpItemUI, Order = 2, Modal = true)]
    public sealed class JumpItemUITask(string name) : PanelTask<UI_RankRewardTip>(name)
    {
        protected override void StartUpdateView() =>
            panel.Show(
                GetStructParam<int>("panelType"), GetClassParam<IReadOnlyList<ItemBase>>("itemBaseList"),
                GetStructParam<int>("count"));
    }
}
