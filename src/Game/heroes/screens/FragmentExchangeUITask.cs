using Common;
using Develop;

namespace Develop
{
    public partial class UI_FragmentExchangePanel
    {
        private HeroDevelopData _hero = null!;
        private int _held, _rate, _lacking;
        private bool _isTop;

        /// <summary>Number of fragments that the hero can still use. After the last star, there's no use for them.</summary>
        private int _useful;

        private static DevelopModel Model => PlayerContext.Instance.developModel;

        private int Most => _rate > 0 ? Math.Min(_held / _rate, _useful) : 0;
        private int Chosen => (int)m_NumSlider.Value;

        protected override void OnBuilt()
        {
            m_BtnAdd.SetRepeatingAction(() => Choose(Chosen + 1));
            m_BtnMinus.SetRepeatingAction(() => Choose(Chosen - 1));
            m_NumSlider.Changed.Add(_ => Choose(Chosen));
            m_BtnExchange.Clicked.Set(() => PopUpUtil.Confirm(Texts.FragmentExchangeHelp, () =>
            {
                // The reply to an earlier exchange may have closed the screen.
                if (VisibleInTree) Model.OnExchangeFragment(_hero.m_Uid, Chosen, needStarUp: false);
            }));
            m_BtnQuickStarUp.Clicked.Set(() => Model.OnExchangeFragment(_hero.m_Uid, _lacking, needStarUp: true));
        }

        public void Show(HeroDevelopData hero)
        {
            _hero = hero;
            _rate = hero.m_FragmentExchangeRate;
            _held = PlayerContext.Instance.GetItemNumByConfigID(ProgressionRules.UniversalFragment);
            _isTop = hero.m_Stars >= hero.m_TopStars;
            _lacking = _isTop ? 0 : Math.Max(hero.StarUpFragmentNeeds - hero.FragmentNum, 0);
            RoleStarUpConfig? last = ConfigDataMgr.Instance.GetRoleStarUpConfigByRoleIDStar(hero.m_RoleID, hero.m_TopStars);
            _useful = last == null ? int.MaxValue
                : Math.Max(last.TotalFragment - (hero.m_StarUpConfig?.TotalFragment ?? 0) - hero.FragmentNum, 0);
            m_FromItem.Refresh(ProgressionRules.UniversalFragment, _held, showCount: true, showName: false);
            m_GetItem.Refresh(hero.m_FragmentID, 0, showCount: true, showName: false);
            m_ExchangeTips.Text = _isTop
                ? ColorUtil.AddColorF(Localize(Texts.MaximumReached), DevelopTexts.MaxedColor)
                : Localize(Texts.FragmentsForNextStar, _lacking);
            if (_isTop) m_BtnQuickStarUp.SetLockReason(Texts.HeroAllStars);
            else LockWithout(m_BtnQuickStarUp, _lacking * _rate);
            m_BtnQuickStarUp.Grayed = !hero.StarUpConsumeEnough;
            m_StarPrice.Visible = !_isTop;
            m_StarFragments.Text = DevelopTexts.Price(_lacking * _rate, _held);
            m_StarCoins.Text = DevelopTexts.Price(hero.StarUpConsume);
            m_NumSlider.Max = Math.Max(Most, 1);
            m_NumSlider.Touchable = Most > 0;
            Choose(Chosen);
        }

        public void Choose(int count)
        {
            count = Math.Clamp(count, Math.Min(Most, 1), Most);
            m_NumSlider.Value = count;
            m_CurrNum.Text = m_GetItem.m_Count.Text = $"{count}";
            m_FromItem.m_Count.Text = DevelopTexts.Have(_held, Math.Max(count, 1) * _rate);
            if (_isTop) m_BtnExchange.SetLockReason(Texts.HeroAllStars);
            else if (_useful == 0) m_BtnExchange.SetLockReason(Texts.MaximumReached);
            else LockWithout(m_BtnExchange, _rate);
        }

        /// <summary>
        /// Locks a button if the player has too few universal fragments. Tapping it then shows where to get more.
        /// </summary>
        private void LockWithout(Button button, int fragments) => button.SetLockReason(_held >= fragments ? null : () =>
            Model.ShowMissingItem(nameof(RESULT.FAIL_FRAGMENT_NO_ENOUGH), ProgressionRules.UniversalFragment, fragments));
    }
}

namespace VelkGame
{
    /// <summary>Exchanges universal fragments for fragments of a hero.</summary>
    [Screen(ComDef.FragmentExchangeUITask, Modal = true, ResourceBar = ResourceLabShowType.Hero)]
    public sealed class FragmentExchangeUITask(string name) : PanelTask<UI_FragmentExchangePanel>(name)
    {
        protected override Node CloseButton => panel.m_Btn_Close;

        protected override void StartUpdateView()
        {
            Refresh();
            if (!IsReturning) panel.Choose(1);
        }

        public override void Refresh()
        {
            if (PlayerContext.Instance.m_DevelopData.GetHero(GetStructParam<int>("Exchange"), out HeroDevelopData? hero))
                panel.Show(hero);
            else Close();
        }
    }
}
