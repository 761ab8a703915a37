using Common;
using Develop;

namespace Develop
{
    /// <summary>
    /// The panel for rerolling the draug in a slot. The player pays first, and then keeps either the old or the new draug.
    /// </summary>
    public partial class UI_DraugRinsePanel
    {
        // The icons from "Icon2" to "Icon29" spin like a slot machine before the new draug appears.
        private const int FirstSpinningIcon = 2, LastSpinningIcon = 29;

        /// <summary>How many seconds the player has to wait before accepting or rejecting a new draug.</summary>
        private const double DecisionDelay = 0.8;

        private HeroDraugData _slot = null!;
        private Draug? _newDraug;

        private static DevelopModel Model => PlayerContext.Instance.developModel;

        /// <summary>
        /// The new draug that the player has yet to accept or reject: hero ID, slot, draug ID and type, separated by semicolons.
        /// It's saved, because the player may quit the game before deciding. Empty while the server is confirming the decision.
        /// </summary>
        private static string PendingDraug
        {
            get => NetworkManager.Instance.IsPending(request => request.setHeroDraugRinseSave != null)
                ? "" : App.Current.Store.GetString(PlayerPrefsKey.NewDraug);
            set => App.Current.Store.SetString(PlayerPrefsKey.NewDraug, value);
        }

        /// <summary>Whether a new draug is waiting for the player's decision.</summary>
        public bool IsDecisionPending => m_BtnReplace.Visible && PendingDraug != "";

        protected override void OnBuilt()
        {
            m_BtnRinse.Clicked.Set(ConfirmReroll);
            m_BtnUnlock.Clicked.Set(ConfirmReroll);
            m_BtnCancel.Clicked.Set(() =>
            {
                DeletePendingDraug();
                ShowDraugSlot();
            });
            m_BtnReplace.Clicked.Set(ConfirmNewDraug);
            // These buttons appear where the player has just tapped to reroll or to skip the animation. Another quick tap may be
            // accidental.
            foreach (Button button in (Button[])[m_BtnRinse, m_BtnUnlock, m_BtnCancel, m_BtnReplace])
                button.IgnoresHastyClicks = true;
            // For an empty slot, show only a text in the current cell, and only a skull in the cell for the new draug.
            m_NeedUnlockDraugCell.m_NotEquipped.Visible = m_CurrEmptyDraugCell.m_NeedDraug.Visible = false;
            m_Skip.Clicked.Set(() => m_AnimItem.m_t1.Stop(callBack: true));
        }

        public void Open(HeroDraugData slot)
        {
            _slot = slot;
            m_AnimItem.Visible = m_Skip.Visible = false;
            m_Btn_Close.Touchable = true;
            FXManager.HideEffectAtPackage(m_CurrDraugCell.m_DraugIcon.m_EffBG);
            ShowDraugSlot();
            ShowPendingDraug();
        }

        /// <summary>Shows the new draug from an earlier reroll if the player hasn't decided about it yet.</summary>
        private void ShowPendingDraug()
        {
            if (CityUtil.GetIntIntIntInt(PendingDraug) is not [var pending]) return;

            (int heroUid, int slotIndex) = (pending.m_Key1, pending.m_Key2);
            if (heroUid != _slot.m_HeroUID || slotIndex != _slot.m_DraugIndex) return;

            (int draugId, int draugType) = (pending.m_Key3, pending.m_Value);
            RoleDraugListConfig? config = ConfigDataMgr.Instance.GetDraugConfigByID(draugType);
            if (config == null) return;

            if (draugType == _slot.m_DraugID)
            {
                // The player has already accepted the draug, but the game ended before the server could confirm that.
                DeletePendingDraug();
                return;
            }

            _newDraug = new() { draugId = draugId, mDraugId = draugType };
            HideRerollControls();
            ShowNewDraug(config);
        }

        public static void DeletePendingDraug() => PendingDraug = "";

        /// <summary>Plays the animation that reveals a new draug. A tap skips it.</summary>
        public void RevealDraug(Draug draug, RoleDraugListConfig config)
        {
            // If an earlier draug is still moving into the slot, finish that first. Otherwise, the end of that animation would
            // discard the new one.
            m_t0.Stop(callBack: true);

            _newDraug = draug;
            PendingDraug = $"{_slot.m_HeroUID};{_slot.m_DraugIndex};{draug.draugId};{draug.mDraugId}";

            m_NewDraugGroup.Visible = false;
            m_NewEmptyDraugGroup.Visible = m_AnimItem.Visible = m_Skip.Visible = true;
            HideRerollControls();

            m_AnimItem.m_FinishIcon.Url = PathUtil.GetCommonIconURL(config.Icon);
            FillSpinningIcons();
            m_AnimItem.m_t1.Play(() => ShowNewDraug(config));
        }

        private void FillSpinningIcons()
        {
            for (int i = FirstSpinningIcon; i <= LastSpinningIcon; i++)
            {
                var spinningIcon = (Loader)m_AnimItem.FindDeep($"Icon{i}")!;
                spinningIcon.Url = PathUtil.GetCommonIconURL(ConfigDataMgr.Instance.GetRandomDraugIcon());
            }
        }

        /// <summary>Shows how the new draug moves into the slot.</summary>
        public void ShowAcceptedDraug()
        {
            HideNewDraug();
            m_NewDraugAnim.Refresh(_slot.m_Icon, _slot.m_DraugStar);
            m_t0.Play(() =>
            {
                ShowDraugSlot();
                FXManager.ShowEffectAtPackage("fx_UI_DraugIcon2", m_CurrDraugCell.m_DraugIcon.m_EffBG, scale: 2);
            });
        }

        private void HideNewDraug() => m_NewDraugGroup.Visible = m_BtnReplace.Visible = m_BtnCancel.Visible = false;

        private void HideRerollControls() =>
            m_UnlockTips.Visible = m_BtnRinse.Visible = m_BtnUnlock.Visible = m_Price.Visible = m_CostIcon.Visible = false;

        private static int Price =>
            ConfigDataMgr.Instance.GetDraugRinseCostByTimes(PlayerContext.Instance.m_DevelopData.DraugRinseTime + 1);

        private void ConfirmReroll()
        {
            if (!Model.CheckCanPay(Price, CURRENCY_TYPE.CURRENCY_TYPE_RINSE_POINTS)) return;

            // Another new draug, perhaps for a different slot, may still be waiting for the player's decision. A reroll would
            // discard it. Don't discard one that arrives while the question is open, because the player hasn't seen it yet.
            if (PendingDraug != "") PopUpUtil.Confirm(Texts.AskLoseNewDraug, Reroll, dependsOn: () => PendingDraug);
            else Reroll();

            void Reroll()
            {
                // Don't let players leave before they've seen what they paid for.
                m_Btn_Close.Touchable = false;
                Model.DraugRinse(_slot.m_HeroUID, _slot.m_DraugIndex, onFailure: () => m_Btn_Close.Touchable = true);
            }
        }

        private void ConfirmNewDraug()
        {
            if (_newDraug == null) return;

            RoleDraugListConfig? config = ConfigDataMgr.Instance.GetDraugConfigByID(_newDraug.mDraugId);
            if (config == null) return;

            if (config.Star < _slot.m_DraugStar) PopUpUtil.Confirm(Texts.AskLoseOldDraug, AcceptNewDraug);
            else AcceptNewDraug();

            void AcceptNewDraug()
            {
                // The draug may already have been accepted while this confirmation was open.
                if (_newDraug == null) return;

                // The decision is final, even if the server takes some time to confirm it. Keep "Take New", so that the player
                // can repeat the request if the server skips it.
                m_BtnCancel.Visible = false;
                Model.ReplaceDraug(_slot.m_HeroUID, _slot.m_DraugIndex, config, _newDraug.draugId);
            }
        }

        private void ShowDraugSlot()
        {
            _newDraug = null;
            HideNewDraug();
            m_NewEmptyDraugGroup.Visible = true;

            bool isFilled = _slot.m_UnlockState == EMDraugLockState.Unlocked;
            m_slot.SelectedPage = isFilled ? "filled" : "empty";
            m_CurrDraugGroup.Visible = isFilled;
            m_BtnRinse.Visible = isFilled;
            m_CurrDraugCell.Refresh(_slot.m_Icon, _slot.m_DraugStar);
            m_CurrName.Text = _slot.m_DraugName;
            m_CurrProp.Text = FormatBonus(_slot.m_DraugPorpStr);

            bool canUnlock = _slot.m_UnlockState == EMDraugLockState.NeedUnlock;
            m_CurrEmptyDraugGroup.Visible = canUnlock;
            m_BtnUnlock.Visible = canUnlock;
            m_UnlockTips.Visible = canUnlock;

            m_Price.Visible = m_CostIcon.Visible = true;
            ShowRerollPrice();
        }

        /// <summary>Shows how many reroll points the player has, and how many the next reroll costs.</summary>
        public void ShowRerollPrice()
        {
            int points = PlayerContext.Instance.GetCurrencyNumById((int)CURRENCY_TYPE.CURRENCY_TYPE_RINSE_POINTS);
            m_Price.Text = DevelopTexts.FormatOwnedAndNeeded(points, Price);
            m_BtnRinse.Grayed = m_BtnUnlock.Grayed = points < Price;
        }

        private void ShowNewDraug(RoleDraugListConfig config)
        {
            m_Btn_Close.Touchable = true;
            m_AnimItem.Visible = m_Skip.Visible = m_NewEmptyDraugGroup.Visible = false;

            m_NewDraugGroup.Visible = true;
            m_NewDraugCell.Refresh(config.Icon, config.Star);
            m_NewName.Text = ConfigDataMgr.Instance.GetLanguageSetting(config.Name);
            m_NewProp.Text = FormatBonus(DevelopDataMgr.GetDraugPropByIDLevel(config.DraugID, _slot.m_Level));
            m_IsBetter.Visible = config.Star > _slot.m_DraugStar;
            m_IsWorse.Visible = config.Star < _slot.m_DraugStar;

            m_BtnReplace.Visible = true;
            // Only offer to keep the old draug if there is one.
            m_BtnCancel.Visible = m_slot.SelectedPage == "filled";
            // The player may still be tapping to skip the animation.
            m_BtnReplace.IgnoreClicks(DecisionDelay);
            m_BtnCancel.IgnoreClicks(DecisionDelay);
        }

        private static string FormatBonus(StringString bonus) =>
            $"{bonus.m_Key} {ColorUtil.AddColorF("+" + bonus.m_Value, DevelopTexts.NormalColor)}";
    }
}

namespace VelkGame
{
    [Screen(ComDef.DraugRinseUITask, Modal = true, ResourceBar = ResourceLabShowType.Hero)]
    public sealed class DraugRinseUITask(string name) : PanelTask<UI_DraugRinsePanel>(name)
    {
        protected override void OnGameObjectCreate()
        {
            panel.m_Btn_Close.Clicked.Set(ConfirmClose);
            base.OnGameObjectCreate();
        }

        protected override void OnOpened()
        {
            EventManager.AddListenerT(DevelopEvents.DraugOffered, RevealDraug, Scope);
            EventManager.AddListenerT(DevelopEvents.DraugAccepted, panel.ShowAcceptedDraug, Scope);
        }

        protected override void StartUpdateView()
        {
            if (IsReturning && panel.IsDecisionPending) return;
            if (GetClassParam<HeroDraugData>("Rinse") is { } slot) panel.Open(slot);
        }

        public override void Refresh() => panel.ShowRerollPrice();

        private void RevealDraug(Draug draug)
        {
            RoleDraugListConfig? config = ConfigDataMgr.Instance.GetDraugConfigByID(draug.mDraugId);
            if (config != null)
            {
                panel.RevealDraug(draug, config);
            }
            else
            {
                Debug.LogError("未找到新战魂的配置 : " + draug.mDraugId);
                Close();
            }
        }

        /// <summary>Closes the screen. Asks for confirmation first if the player would lose a new draug.</summary>
        private void ConfirmClose()
        {
            if (panel.IsDecisionPending) PopUpUtil.Confirm(Texts.AskLoseNewDraug, DiscardAndClose);
            else Close();

            void DiscardAndClose()
            {
                UI_DraugRinsePanel.DeletePendingDraug();
                Close();
            }
        }
    }
}
