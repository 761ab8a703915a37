using Common;
using Develop;

namespace Develop
{
    /// <summary>
    /// The panel for inheritance, which moves the quality, level and draugs of one hero to another. The panel previews how both
    /// heroes will change.
    /// </summary>
    public partial class UI_HeroExtendPanel
    {
        private HeroDevelopData _receiver = null!;

        /// <summary>The hero to inherit from; null until the player has confirmed the selection.</summary>
        private HeroDevelopData? _giver;

        /// <summary>The hero that's currently selected in the list.</summary>
        private HeroDevelopData? _selectedCandidate;

        /// <summary>ID of the currency that the player pays with.</summary>
        private int _currency;

        /// <summary>A warning for the confirmation pop-up if the receiver would lose a better draug; otherwise empty.</summary>
        private string _warning = "";
        private Action _onAnimationFinished = () => { };

        private static DevelopDataMgr Owned => PlayerContext.Instance.m_DevelopData;

        private Transition[] Animations => [m_DianJi, m_Tuichu, m_KaX, m_KaY, m_Ka2X, m_Ka2Y];

        private UI_HeroExtendInner Selector => m_ChoosePanel.m_Inner;

        /// <summary>Explains which heroes can be selected.</summary>
        private string SelectorHint => Owned.GetCanExtendHeroList(_receiver).Exists(CanInheritFrom)
            ? Localize(Texts.ChooseHeroAbove, DevelopTexts.GetQualityName(_receiver.m_Quality))
            : Localize(Texts.ExtendNobody);

        protected override void OnBuilt()
        {
            m_FromHeroItem.m_side.SelectedPage = "giver";
            m_FromHeroItem.m_BtnChoose.Clicked.Set(OpenHeroSelector);
            m_ChoosePanel.m_BtnBG.Clicked.Set(CloseHeroSelector);
            Selector.m_Btn_Close.Clicked.Set(CloseHeroSelector);
            Selector.m_BtnConfirm.Clicked.Set(ConfirmSelection);
            m_BtnInfo.Clicked.Set(() => TipsUtil.OpenHelpTips(Texts.Help, Texts.InheritRules));
            m_BtnExtend.Clicked.Set(
                () => PlayerContext.Instance.developModel.OnClickExtend(_currency, _receiver, _giver!, _warning));
            SetUpAnimations();
        }

        /// <summary>
        /// Connects the parts of the inheritance animation: each part starts the next one or an effect at a certain time. A tap
        /// skips all of them.
        /// </summary>
        private void SetUpAnimations()
        {
            // The animation begins with the inheritance button shrinking while the other controls fade out.
            m_DianJi.SetHook("BtnSmall", () => FXManager.ShowEffectAtPackage("fx_UI_chuanchen", m_GalaxyGraph));
            m_Tuichu.SetHook("ExitFinish", () =>
            {
                // Once the controls are gone, the two hero cards fly to the middle and merge.
                m_KaX.Play();
                m_KaY.Play();
                m_Ka2X.Play();
                m_Ka2Y.Play();
            });
            m_Ka2X.SetHook("RotateFinish", () =>
            {
                HideAnimatedCards();
                FXManager.ShowEffectAtPackage("fx_UI_chuanchen2", m_FlashGraph);
                FXManager.ShowEffectAtPackage("fx_UI_chuanchen4", m_FrontEffGraph);
            });
            m_Ka2X.SetHook("Finish", () => _onAnimationFinished());

            m_Mask.Clicked.Set(() =>
            {
                foreach (Transition animation in Animations) animation.Stop();
                HideAnimatedCards();
                _onAnimationFinished();
            });
        }

        private void HideAnimatedCards() => m_Mask.Visible = m_ToAnimCard.Visible = m_FromAnimCard.Visible = false;

        public void Open(HeroDevelopData receiver)
        {
            _receiver = receiver;
            _giver = null;
            _selectedCandidate = null;
            ShowInheritancePrice();
            ResetAnimations();
            m_Price.Visible = m_CostIcon.Visible = true;
            m_ChoosePanel.Visible = false;

            m_c1.SelectedPage = "empty";
            // Before a hero is selected, the inheritance button opens the list of heroes.
            m_BtnExtend.SetLockReason(OpenHeroSelector);
            m_ToHeroItem.Show(receiver);
            m_FromHeroItem.Show(null);
            m_FromHeroItem.m_Hint.Text = SelectorHint + "\n\n" + Localize(Texts.InheritHelp);
            m_Tips1.Text = "";
            // Both heroes slide onto the screen.
            m_Jinru.Play();
        }

        /// <summary>Stops the inheritance animation, and restores all controls that were moved or hidden by it.</summary>
        private void ResetAnimations()
        {
            foreach (Transition animation in Animations) animation.Stop(toEnd: false);
            m_ResetAnim.Play();
            HideAnimatedCards();
            m_Fx_Open.Visible = false;

            FXManager.HideEffectAtPackage(m_GalaxyGraph);
            FXManager.HideEffectAtPackage(m_FlashGraph);
            FXManager.HideEffectAtPackage(m_FrontEffGraph);
            FXManager.ShowEffectAtPackage("fx_UI_chuanchen3", m_StarGraph);
        }

        /// <summary>Plays the inheritance animation. A tap skips it.</summary>
        public void PlayInheritanceAnimation(Action onFinished)
        {
            m_Price.Visible = m_CostIcon.Visible = m_BtnExtend.Enabled = false;
            m_ToAnimCard.Visible = m_FromAnimCard.Visible = m_Mask.Visible = true;
            _onAnimationFinished = onFinished;
            m_DianJi.Play();
            m_Tuichu.Play();
        }

        /// <summary>Shows the price in inheritance cards, or in diamonds if the player has too few cards.</summary>
        public void ShowInheritancePrice()
        {
            // Inheritance cards are a currency on some servers, and an item on others.
            int cards = PlayerContext.Instance.GetCurrencyNumById(ProgressionRules.InheritanceCard)
                + PlayerContext.Instance.GetItemNumByConfigID(ProgressionRules.InheritanceCard);
            if (cards >= Owned.m_ExtendItemCost)
            {
                _currency = ProgressionRules.InheritanceCard;
                m_Price.Text = $"{Owned.m_ExtendItemCost}";
            }
            else
            {
                _currency = (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND;
                m_Price.Text = DevelopTexts.FormatPrice(Owned.m_ExtendDiamondCost, CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND);
            }
            m_CostIcon.Url = PathUtil.GetIconURLById(_currency);
        }

        private bool CanInheritFrom(HeroDevelopData hero) => hero.m_Quality > _receiver.m_Quality;

        private void OpenHeroSelector()
        {
            _selectedCandidate = null;
            ShowCandidates();
            Selector.m_HeroListPanel.m_HeroList.ScrollToTop();
            m_ChoosePanel.Visible = true;
            m_ChoosePanel.m_t0.Play();
        }

        private void ShowCandidates()
        {
            List<HeroDevelopData> heroes = Owned.GetCanExtendHeroList(_receiver);
            List list = Selector.m_HeroListPanel.m_HeroList;
            list.SetRowRenderer<UI_HeroExtendChooseItem>((index, row) =>
            {
                HeroDevelopData hero = heroes[index];
                row.Show(hero, CanInheritFrom(hero), isSelected: hero == _selectedCandidate, onSelect: () => Select(hero));
            });
            list.ItemCount = heroes.Count;
            Selector.m_BtnConfirm.SetLockReason(_selectedCandidate != null ? null : SelectorHint);
            Selector.m_NoHeroTips.Visible = heroes.Count == 0;
            Selector.m_Title.Text = SelectorHint;
        }

        private void Select(HeroDevelopData hero)
        {
            _selectedCandidate = hero;
            ShowCandidates();
        }

        private void CloseHeroSelector() => m_ChoosePanel.Visible = false;

        private void ConfirmSelection()
        {
            if (_selectedCandidate is not { } giver) return;

            if (giver.m_FormationList.Count == 0) SelectGiver();
            else PopUpUtil.Confirm(Texts.AskUseHeroOfTeam, SelectGiver);

            void SelectGiver()
            {
                CloseHeroSelector();
                _giver = giver;
                ShowInheritancePreview(giver);
            }
        }

        /// <summary>Shows both heroes as they would be after the inheritance.</summary>
        private void ShowInheritancePreview(HeroDevelopData giver)
        {
            int quality = Math.Min(giver.m_Quality, Owned.m_MaxHeroQualityExtend);
            m_ToHeroItem.ShowStateAfterInheritance(quality, GetInheritedLevel(giver), GetDraugsAfterwards(giver, quality));
            m_FromHeroItem.Show(giver);
            m_FromHeroItem.ShowStateAfterInheritance(quality: 0, level: 1, GetKeptDraugs(giver));
            m_Tips1.Text = DescribeInheritanceLimits(giver, quality);
            _warning = LosesBetterDraug(giver, quality) ? Localize(Texts.BetterDraugLost, _receiver.m_Name) + "[br]" : "";

            // Fill the animated cards now, because the heroes will already have changed when the animation starts.
            m_ToAnimCard.Refresh(_receiver);
            m_FromAnimCard.Refresh(giver);

            m_c1.SelectedPage = "chosen";
            m_BtnExtend.SetLockReason(null);
            m_Fx_Open.Visible = true;
            // The giver's card drops into place.
            m_Fangkapai.Play();
        }

        /// <summary>
        /// Returns the giver's level. If the giver's quality is too high to be inherited, returns the maximum level of the
        /// highest quality that can be inherited.
        /// </summary>
        private int GetInheritedLevel(HeroDevelopData giver)
        {
            int maxQuality = Owned.m_MaxHeroQualityExtend;
            if (giver.m_Quality <= maxQuality) return giver.m_Level;
            return ConfigDataMgr.Instance.GetTopLevelByRatingQuality(_receiver.m_Rating, maxQuality);
        }

        /// <summary>Returns the draugs that the giver keeps, reset to level 1.</summary>
        private static IEnumerable<HeroDraugData> GetKeptDraugs(HeroDevelopData giver) =>
            giver.m_HeroDraugList.Where(draug => draug.m_IsSpecial).Select(draug => new HeroDraugData(draug, exp: 0, level: 1));

        /// <summary>Returns whether one of the receiver's draugs would be replaced with a draug that has fewer stars.</summary>
        private bool LosesBetterDraug(HeroDevelopData giver, int quality) => _receiver.m_HeroDraugList.Exists(
            slot => GetInheritedDraug(giver, slot, quality)?.m_DraugStar < slot.m_DraugStar);

        /// <summary>Explains what the receiver can't inherit, such as draugs that require a higher quality.</summary>
        private static string DescribeInheritanceLimits(HeroDevelopData giver, int quality)
        {
            string maxQuality = DevelopTexts.GetQualityName(Owned.m_MaxHeroQualityExtend);
            string text = Localize(Texts.InheritHelp) + "\n" + Localize(Texts.InheritQualityPassed, maxQuality);

            HeroDraugData? lostDraug =
                giver.m_HeroDraugList.LastOrDefault(slot => HasTransferableDraug(slot) && slot.m_UnlockValue > quality);
            if (lostDraug != null)
            {
                string neededQuality = DevelopTexts.GetQualityName(lostDraug.m_UnlockValue);
                text += "\n" + Localize(Texts.DraugsWillBeLost, neededQuality);
            }
            return text;
        }

        /// <summary>
        /// Returns the draugs that the receiver will have after the inheritance. Inherited draugs get the levels of the
        /// receiver's slots. Slots that inherit nothing keep their draugs.
        /// </summary>
        private IEnumerable<HeroDraugData> GetDraugsAfterwards(HeroDevelopData giver, int quality)
        {
            foreach (HeroDraugData slot in _receiver.m_HeroDraugList)
            {
                HeroDraugData? inherited = GetInheritedDraug(giver, slot, quality);
                if (inherited != null) yield return new HeroDraugData(inherited, slot.m_CurrLvExp, slot.m_Level);
                else if (slot.m_DraugID != -1) yield return slot;
            }
        }

        /// <summary>Returns the giver's draug for one of the receiver's slots, or null if that slot inherits nothing.</summary>
        private static HeroDraugData? GetInheritedDraug(HeroDevelopData giver, HeroDraugData slot, int quality)
        {
            if (slot.m_IsSpecial) return null;

            HeroDraugData? draug = giver.GetDraugData(slot.m_DraugIndex);
            bool canInherit = draug != null && HasTransferableDraug(draug) && draug.m_UnlockValue <= quality;
            return canInherit ? draug : null;
        }

        private static bool HasTransferableDraug(HeroDraugData slot) => !slot.m_IsSpecial && slot.m_DraugID != -1;
    }

    public partial class UI_HeroExtendItem
    {
        /// <summary>Shows a hero's current quality, level and draugs, or a hint if no hero is selected.</summary>
        public void Show(HeroDevelopData? hero)
        {
            bool hasHero = hero != null;
            m_HeroCard.Visible = hasHero;
            m_BeforeGroup.Visible = hasHero;
            m_AfterGroup.Visible = false;
            // Show a question mark instead of the preview until both heroes are selected.
            m_Unknown.Visible = hasHero;
            m_Hint.Visible = !hasHero;
            if (hero == null) return;

            m_HeroCard.Touchable = false;
            m_HeroCard.Refresh(hero);
            m_BeforeQuality.SetQuality(hero.m_Quality, glows: false);
            m_BeforeLevel.Text = $"Lv.{hero.m_Level}";
            IEnumerable<HeroDraugData> filledSlots = hero.m_HeroDraugList.Where(slot => slot.m_DraugID != -1);
            ShowDraugs(m_BeforeDraugList, filledSlots);
        }

        public void ShowStateAfterInheritance(int quality, int level, IEnumerable<HeroDraugData> draugs)
        {
            m_AfterGroup.Visible = true;
            m_Unknown.Visible = false;
            m_AfterQuality.SetQuality(quality, glows: false);
            m_AfterLevel.Text = $"Lv.{level}";
            ShowDraugs(m_AfterDraugList, draugs);
        }

        private static void ShowDraugs(List list, IEnumerable<HeroDraugData> draugs)
        {
            List<HeroDraugData> shown = [.. draugs];
            list.SetRowRenderer<UI_DraugCell>((index, cell) =>
            {
                cell.Refresh(shown[index].m_Icon, shown[index].m_DraugStar, shown[index].m_IsSpecial);
                cell.m_DraugIcon.Clicked.Set(() => PlayerContext.Instance.developModel.OpenDraugDesc(shown[index]));
            });
            list.ItemCount = shown.Count;
        }
    }

    public partial class UI_HeroExtendChooseItem
    {
        public void Show(HeroDevelopData hero, bool isSelectable, bool isSelected, Action onSelect)
        {
            m_HeroIcon.ShowOwned(hero);
            m_DisableGroup.Visible = !isSelectable;
            m_Mark.Visible = isSelected;
            m_HeroIcon.Clicked.Set(() =>
            {
                if (isSelectable) onSelect();
                else TipsUtil.OpenTips(nameof(RESULT.FAIL_HERO_EXTEND_QUALITY));
            });
        }
    }
}

namespace VelkGame
{
    [Screen(ComDef.HeroExtendUITask, ResourceBar = ResourceLabShowType.Hero)]
    public sealed class HeroExtendUITask(string name) : PanelTask<UI_HeroExtendPanel>(name)
    {
        protected override Node CloseButton => panel.m_BtnBack;

        protected override void OnOpened() =>
            EventManager.AddListenerT(DevelopEvents.LevelsInherited, OnLevelsInherited, Scope);

        protected override void StartUpdateView()
        {
            if (IsReturning) Refresh();
            else if (GetClassParam<HeroDevelopData>("Hero") is { } hero) panel.Open(hero);
            else Close();
        }

        public override void Refresh() => panel.ShowInheritancePrice();

        private void OnLevelsInherited(HeroDevelopData hero)
        {
            HeroDevelopData shownHero = GetClassParam<HeroDevelopData>("Hero")!;
            if (hero == shownHero)
                panel.PlayInheritanceAnimation(onFinished: () => OpenHeroCard(hero));
            else
                // The player has opened another hero's page in the meantime. Show the current state of all heroes there.
                panel.Open(shownHero);
        }

        private void OpenHeroCard(HeroDevelopData hero) =>
            CardTips.UI_CardTipsPanel.Open(hero, ad: "", callBack: () => ReopenHeroPage(hero));

        /// <summary>Reopens the hero's page, because almost everything on it has changed.</summary>
        private void ReopenHeroPage(HeroDevelopData hero)
        {
            Close();
            PlayerContext.Instance.developModel.OpenHasHeroInfo(hero.m_Uid);
        }
    }
}
