using Common;
using Develop;

namespace Develop
{
    public partial class UI_FragmentExchangePanel
    {
        private HeroDevelopData _hero = null!;
        private int _universalFragments;

        /// <summary>How many universal fragments the player has to pay for one fragment of the hero.</summary>
        private int _exchangeRate;

        /// <summary>How many fragments are still missing for the hero's next star.</summary>
        private int _missingFragments;

        private bool _hasAllStars;

        /// <summary>How many fragments are still missing for all of the hero's remaining stars.</summary>
        private int _fragmentsForRemainingStars;

        private static DevelopModel Model => PlayerContext.Instance.developModel;

        /// <summary>
        /// The maximum number of fragments that the player can currently get in exchange for universal fragments.
        /// </summary>
        private int MaxCount =>
            _exchangeRate > 0 ? Math.Min(_universalFragments / _exchangeRate, _fragmentsForRemainingStars) : 0;

        private int SelectedCount => (int)m_NumSlider.Value;

        protected override void OnBuilt()
        {
            m_BtnAdd.SetRepeatingAction(() => SelectFragmentCount(SelectedCount + 1));
            m_BtnMinus.SetRepeatingAction(() => SelectFragmentCount(SelectedCount - 1));
            // The slider already has the new value, but this call also updates the texts and buttons.
            m_NumSlider.Changed.Add(_ => SelectFragmentCount(SelectedCount));
            m_BtnExchange.Clicked.Set(() => PopUpUtil.Confirm(Texts.FragmentExchangeHelp, () =>
            {
                // The reply to an earlier exchange may have closed the screen.
                if (VisibleInTree) Model.OnExchangeFragment(_hero.m_Uid, SelectedCount, needStarUp: false);
            }));
            m_BtnQuickStarUp.Clicked.Set(() => Model.OnExchangeFragment(_hero.m_Uid, _missingFragments, needStarUp: true));
        }

        public void Show(HeroDevelopData hero)
        {
            UpdateFrom(hero);
            m_FromItem.Refresh(ProgressionRules.UniversalFragment, _universalFragments, showCount: true, showName: false);
            m_GetItem.Refresh(hero.m_FragmentID, count: 0, showCount: true, showName: false);
            ShowNextStar(hero);

            m_NumSlider.Max = Math.Max(MaxCount, 1);
            m_NumSlider.Touchable = MaxCount > 0;
            // Keep the selected count, unless it's too high now.
            SelectFragmentCount(SelectedCount);
        }

        /// <summary>
        /// Shows what the next star costs: coins, and universal fragments to replace any missing fragments of the hero.
        /// </summary>
        private void ShowNextStar(HeroDevelopData hero)
        {
            m_ExchangeTips.Text = _hasAllStars
                ? ColorUtil.AddColorF(Localize(Texts.MaximumReached), DevelopTexts.MaxedColor)
                : Localize(Texts.FragmentsForNextStar, _missingFragments);

            int universalFragmentPrice = _missingFragments * _exchangeRate;
            m_StarPrice.Visible = !_hasAllStars;
            m_StarFragments.Text = DevelopTexts.FormatPrice(universalFragmentPrice, _universalFragments);
            m_StarCoins.Text = DevelopTexts.FormatPrice(hero.StarUpConsume);

            if (_hasAllStars) m_BtnQuickStarUp.SetLockReason(Texts.HeroAllStars);
            else UpdateLockReason(m_BtnQuickStarUp, universalFragmentPrice);
            m_BtnQuickStarUp.Grayed = !hero.StarUpConsumeEnough;
        }

        private void UpdateFrom(HeroDevelopData hero)
        {
            _hero = hero;
            _exchangeRate = hero.m_FragmentExchangeRate;
            _universalFragments = PlayerContext.Instance.GetItemNumByConfigID(ProgressionRules.UniversalFragment);
            _hasAllStars = hero.m_Stars >= hero.m_TopStars;
            _missingFragments = _hasAllStars ? 0 : Math.Max(hero.StarUpFragmentNeeds - hero.FragmentNum, 0);
            _fragmentsForRemainingStars = GetFragmentsForRemainingStars(hero);
        }

        private static int GetFragmentsForRemainingStars(HeroDevelopData hero)
        {
            RoleStarUpConfig? lastStar = ConfigDataMgr.Instance.GetRoleStarUpConfigByRoleIDStar(hero.m_RoleID, hero.m_TopStars);
            if (lastStar == null) return int.MaxValue;

            int used = hero.m_StarUpConfig?.TotalFragment ?? 0;
            return Math.Max(lastStar.TotalFragment - used - hero.FragmentNum, 0);
        }

        public void SelectFragmentCount(int count)
        {
            int minCount = Math.Min(MaxCount, 1);
            count = Math.Clamp(count, minCount, MaxCount);
            m_NumSlider.Value = count;
            m_CurrNum.Text = m_GetItem.m_Count.Text = $"{count}";

            // If nothing can be exchanged, show the price of a single fragment.
            int price = Math.Max(count, 1) * _exchangeRate;
            m_FromItem.m_Count.Text = DevelopTexts.FormatOwnedAndNeeded(_universalFragments, price);

            if (_hasAllStars) m_BtnExchange.SetLockReason(Texts.HeroAllStars);
            else if (_fragmentsForRemainingStars == 0) m_BtnExchange.SetLockReason(Texts.MaximumReached);
            else UpdateLockReason(m_BtnExchange, _exchangeRate);
        }

        /// <summary>
        /// Locks a button if the player has too few universal fragments. Tapping the locked button shows where to get more.
        /// </summary>
        private void UpdateLockReason(Button button, int needed)
        {
            if (_universalFragments >= needed) button.SetLockReason(null);
            else button.SetLockReason(ShowMissingFragments);

            void ShowMissingFragments() => Model.ShowMissingItem(
                nameof(RESULT.FAIL_FRAGMENT_NO_ENOUGH), ProgressionRules.UniversalFragment, needed);
        }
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
            if (!IsReturning) panel.SelectFragmentCount(1);
        }

        public override void Refresh()
        {
            if (PlayerContext.Instance.m_DevelopData.GetHero(GetStructParam<int>("Exchange"), out HeroDevelopData? hero))
                panel.Show(hero);
            else Close();
        }
    }
}
