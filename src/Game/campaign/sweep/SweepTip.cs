using Common;
using SkiaSharp;

namespace PVE
{
    /// <summary>Offers to sweep a node once or several times.</summary>
    public partial class UI_SweepTip : IClosablePanel
    {
        private const int DefaultSweepCount = 10;

        private WorldMap.Node? _node;
        private Action _close = () => { };

        private static PlayerContext Player => PlayerContext.Instance;
        private static bool IsFree => Player.SweepCardDays() > 0;
        private static int Vigor => Player.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR);

        /// <summary>Number of sweeps that the second button offers.</summary>
        private int MultipleSweepCount => _node!.config.Time > 0 ? _node.time : DefaultSweepCount;

        public void Init(Action close)
        {
            _close = close;
            m_Close.Clicked.Set(close);
            m_Btn_Bg.Clicked.Set(close);
            m_Single.Clicked.Set(() => Sweep(1));
            m_Multiple.Clicked.Set(() => Sweep(MultipleSweepCount));
            m_Reset.Clicked.Set(OfferReset);
        }

        public void Refresh(WorldMap.Node node)
        {
            _node = node;
            m_tip.Text = IsFree ? Texts.MonthlyCardSweeps : Texts.MonthlyCardSweepsOffer;
            // m_Main offers sweeps. If there are no attempts left, m_Vice offers new ones instead.
            m_Vice.Visible = node.IsUsedUp;
            m_Main.Visible = !node.IsUsedUp;
            m_NumberOfTimes2.Text = $"/{node.config.Time}";

            int vigorCost = CampaignRules.GetVigorCost(node.config);
            ShowSingleSweep(vigorCost);
            ShowMultipleSweeps(MultipleSweepCount, vigorCost);
        }

        private void ShowSingleSweep(int vigorCost)
        {
            Node vigorPosition = IsFree ? m_SPos1 : m_SPos2;
            m_Single.Title = Localize(Texts.SweepTimes, 1);
            ShowTicketCost(m_ST, m_STCount, cost: 1);
            ShowVigorCost(m_SV, m_SVCount, vigorCost, vigorPosition);
        }

        private void ShowMultipleSweeps(int times, int vigorCost)
        {
            Node vigorPosition = IsFree ? m_MPos1 : m_MPos2;
            m_Multiple.Title = Localize(Texts.SweepTimes, times);
            ShowTicketCost(m_MT, m_MTCount, cost: times);
            ShowVigorCost(m_MV, m_MVCount, times * vigorCost, vigorPosition);
        }

        private static void ShowTicketCost(Node icon, Text text, int cost)
        {
            icon.Visible = text.Visible = !IsFree;
            ShowCost(text, cost, Player.SweepTickets);
        }

        /// <summary>Shows how much vigor sweeps cost.</summary>
        /// <param name="position">
        /// Control that marks where the icon belongs, which depends on whether the number of tickets is shown, too.
        /// </param>
        private static void ShowVigorCost(Node icon, Text text, int cost, Node position)
        {
            ShowCost(text, cost, Vigor);
            float distance = position.X - icon.X;
            text.X += distance;
            icon.X = position.X;
        }

        private static void ShowCost(Text text, int cost, int ownedCount)
        {
            text.Text = $"{cost}";
            text.Color = ownedCount < cost ? Theme.Color("bad") : SKColors.White;
        }

        private void Sweep(int times)
        {
            if (!CheckCondition(times)) return;

            // Remember the level and the experience, so that the results screen can announce a new level.
            FightUtil.Session.playLevel = PlayerContext.UserBase.Level;
            FightUtil.Session.playExp = PlayerContext.UserBase.Exp;
            UpdateTrackedItem();
            PVEMessage.Instance.SendGetPveFastReward(_node!, times);
        }

        /// <summary>
        /// Updates the stored amount of the item that the player is looking for. It may have changed since the player followed the
        /// link to the node, because fights drop items, too.
        /// </summary>
        private static void UpdateTrackedItem()
        {
            if (Player.BackPackData.TrackedItem is { } tracked)
                tracked.m_Key2 = Player.cityData.GetItemCurrCount(tracked.m_Key1);
        }

        /// <summary>Returns whether the player can afford the sweeps. If not, shows how to get what's missing.</summary>
        private bool CheckCondition(int times)
        {
            if (_node!.IsUsedUp)
            {
                OfferReset();
                return false;
            }

            if (Vigor < times * CampaignRules.GetVigorCost(_node.config))
            {
                _close();
                PopUpUtil.OpenPopUp_BuyVigor((int)CURRENCY_TYPE.CURRENCY_TYPE_VIGOR, fromPackage: false);
                return false;
            }

            if (!IsFree && Player.SweepTickets < times)
            {
                TipsUtil.OpenTips(Texts.NotEnoughSweepTickets);
                OpenTicketSources(times);
                return false;
            }

            return true;
        }

        private static void OpenTicketSources(int neededCount)
        {
            ItemListConfig? ticket = ConfigDataMgr.Instance.GetItemConfigByID(CampaignRules.SweepTicket);
            UIManager.Instance.Open(
                ComDef.GetItemUITask, push: false, ("Open", ticket), ("Type", EMGetItemChannel.SpeedUp), ("Need", neededCount));
        }

        private void OfferReset()
        {
            _close();
            NodeDetails.ConfirmReset(_node!);
        }
    }
}

namespace VelkGame
{
    [Screen(ComDef.SweepTip, Modal = true)]
    public sealed class SweepTipUITask(string name) : PanelTask<PVE.UI_SweepTip>(name)
    {
        protected override void OnOpened()
        {
            base.OnOpened();
            GuideManager.Instance.SkipTutorialFor(Texts.LessonSweep);
        }

        public override void Refresh()
        {
            if (GetClassParam<WorldMap.Node>("node") is { } node) panel.Refresh(node);
        }
    }
}
