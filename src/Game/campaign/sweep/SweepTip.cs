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
            int price = CampaignRules.GetVigorCost(node.config);
            m_tip.Text = IsFree ? Texts.MonthlyCardSweeps : Texts.MonthlyCardSweepsOffer;
            ShowPrice(m_Single, m_ST, m_STCount, m_SV, m_SVCount, IsFree ? m_SPos1 : m_SPos2, 1, price);
            ShowPrice(m_Multiple, m_MT, m_MTCount, m_MV, m_MVCount, IsFree ? m_MPos1 : m_MPos2, MultipleSweepCount, price);
            m_Vice.Visible = node.IsUsedUp;
            m_Main.Visible = !node.IsUsedUp;
            m_NumberOfTimes2.Text = $"/{node.config.Time}";
        }

        private static void ShowPrice(
            Button sweep, Node ticket, Text tickets, Node drink, Text vigor, Node drinkPlace, int times, int price)
        {
            ticket.Visible = tickets.Visible = !IsFree;
            Count(tickets, times, Player.SweepTickets);
            Count(vigor, times * price, Vigor);
            vigor.X += drinkPlace.X - drink.X;
            drink.X = drinkPlace.X;
            sweep.Title = Localize(Texts.SweepTimes, times);

            static void Count(Text text, int needed, int held)
            {
                text.Text = $"{needed}";
                text.Color = held < needed ? Theme.Color("bad") : SKColors.White;
            }
        }

        private void Sweep(int times)
        {
            if (!CheckCondition(times)) return;
            FightSession fight = FightUtil.Session;
            (fight.playLevel, fight.playExp) = (PlayerContext.UserBase.Level, PlayerContext.UserBase.Exp);
            PVEMessage.Instance.SendGetPveFastReward(_node!, times);
        }

        /// <summary>Returns whether the player can afford the sweeps, and offers what's missing if not.</summary>
        private bool CheckCondition(int times)
        {
            if (_node!.IsUsedUp) OfferReset();
            else if (Vigor < times * CampaignRules.GetVigorCost(_node.config))
            {
                _close();
                PopUpUtil.OpenPopUp_BuyVigor((int)CURRENCY_TYPE.CURRENCY_TYPE_VIGOR, false);
            }
            else if (!IsFree && Player.SweepTickets < times)
            {
                TipsUtil.OpenTips(Texts.NotEnoughSweepTickets, true);
                UIManager.Instance.Open(
                    ComDef.GetItemUITask, push: false,
                    ("Open", ConfigDataMgr.Instance.GetItemConfigByID(CampaignRules.SweepTicket)),
                    ("Type", EMGetItemChannel.SpeedUp), ("Need", times));
            }
            else return true;
            return false;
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
