using Client;
using Common;
using FirstPay;
using Server;

namespace FirstPay
{
    /// <summary>Shows the reward for spending diamonds for the first time, and how to get it.</summary>
    public partial class UI_FirstPayPanel : IClosablePanel
    {
        private const int SlotCount = 4;

        private Action _close = () => { };

        private static FirstChargeModel Model => PlayerContext.Instance.firstChargeModel;

        public void Init(Action close)
        {
            _close = close;
            m_CloseYellow.Clicked.Set(close);
        }

        protected override void OnBuilt() => m_GoToPay.Clicked.Set(OnGoToPayClick);

        public void Refresh()
        {
            bool hasSpentDiamonds = Model.m_FirstChargeState != FirstChargeModel.NothingSpent;
            m_Title.Text = Texts.FirstPurchaseGift;
            m_Worth.Text = Texts.SpendDiamondsOnce;
            m_GoToPay.Title = hasSpentDiamonds ? Texts.ClaimMail : Texts.ToTheShop;

            List<Item> items = Model.Rewards;
            m_Item.m_ItemList.SetRowRenderer<UI_ItemCell>((index, cell) =>
                cell.Refresh(index, items.ElementAtOrDefault(index), showCount: true, showName: false));
            m_Item.m_ItemList.ItemCount = SlotCount;

            FXManager.ShowEffectAtPackage("fx_UI_FirstPay", m_Effect);
            if (Model.IsRewardUnclaimed)
                FXManager.ShowEffectAtPackage("fx_ui_InstangFinish", m_GoToPay.m_EffectBG);
            else
                FXManager.HideEffectAtPackage(m_GoToPay.m_EffectBG);
        }

        private void OnGoToPayClick()
        {
            _close();
            if (Model.m_FirstChargeState == FirstChargeModel.NothingSpent)
                UIManager.Instance.Open(ComDef.ShopUI, push: true, ("Tag", (int)EMShopTagType.General));
            else
                Model.GetReward();
        }
    }
}

namespace VelkGame
{
    [Screen(ComDef.FirstChargeUI, Order = 2)]
    public sealed class FirstChargeUITask(string name) : PanelTask<UI_FirstPayPanel>(name)
    {
        public override void Refresh() => panel.Refresh();
    }

    /// <summary>The reward for spending diamonds for the first time, and whether it can be claimed.</summary>
    public sealed class FirstChargeModel
    {
        public const int NothingSpent = -1;
        private const int Unclaimed = 0, Claimed = 1;

        /// <summary>-1 if no diamonds have been spent, 0 if the reward can be claimed, 1 if it has been claimed.</summary>
        public int m_FirstChargeState { get; private set; } = NothingSpent;

        public bool IsRewardUnclaimed => m_FirstChargeState == Unclaimed;

        public List<Item> Rewards => VIPModel.GetChestItems(ConfigDataMgr.Instance.GetCoefficient("FirstPayChest"));

        /// <summary>
        /// Updates the reward's state. Ignores -1, because that can also mean that the server's reply doesn't contain the state.
        /// </summary>
        public void SaveFirstChargeData(int state)
        {
            if (state == NothingSpent || state == m_FirstChargeState) return;

            m_FirstChargeState = state;
            EventManager.Brocast(EventNameConstant.EventOnRefreshFirstGift);
        }

        public void GetReward()
        {
            var request = new ClientMessage { getFirstPayReward = new() { userId = PlayerContext.UserBase.UserID } };
            NetworkManager.Instance.Send<GetFirstPayRewardReply>(request, reply =>
            {
                SaveFirstChargeData(Claimed);
                RewardPopups.Show(reply.itemList?.item ?? Rewards);
            });
        }
    }
}
