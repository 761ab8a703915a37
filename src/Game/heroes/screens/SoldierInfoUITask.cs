/*
 * Drives the page of one soldier: its level bar, bonuses, stars and the animation played after an
 * improvement. Opening the page looks the soldier up by ID and hands it to the panel's Show, which
 * stores it and then calls Refresh to redraw the parts that can change. Later events reach the
 * panel only when they concern the stored soldier: a star change redraws the page, and an
 * improvement plays the animation. When the animation finishes, the page is redrawn and the gains
 * appear, after a summary if the improvement lists changes. Show must run before the panel's
 * Refresh, which reads the stored soldier without a null check.
 */
using Develop;
using Change = VelkGame.EMDevelopEventType;

namespace Develop
{
    public partial class UI_SoldierInfoPanel
    {
        /// <summary>
        /// The bound is inclusive: a soldier rated 4 gets the effect, one rated 3 doesn't.
        /// </summary>
        private const int MinGlowingRating = 4;

        private static DevelopModel Model => PlayerContext.Instance.developModel;

        /// <summary>
        /// Null until the first Show. The page compares incoming events with it to ignore those
        /// about other soldiers.
        /// </summary>
        public SoldierDevelopData? Soldier { get; private set; }

        protected override void OnBuilt()
        {
            // The handler reads Soldier at the time of the click, so this single registration
            // serves whichever soldier is shown.
            m_InformationPanel.m_BtnLevelUp.Clicked.Set(() => Model.OnClickSoldierAddExp(Soldier!.m_Uid));
            // These labels in the animation's timeline mark when to play the effects.
            foreach (string label in (string[])["texiao1", "texiao2"])
                m_SuccAnim.SetHook(label, () => PlayEffect("fx_UI_soldierlvlup1"));
            m_SuccAnim.SetHook("texiao3", () => PlayEffect("fx_UI_soldierlvlup2"));
            // Asking for the callback makes a skipped animation still redraw the page and show the
            // gains.
            m_Mask.Clicked.Set(() => m_SuccAnim.Stop(callBack: true));
        }

        public void Show(SoldierDevelopData soldier)
        {
            // Set before Refresh below, which takes the soldier from this property.
            Soldier = soldier;
            m_FloatItem.m_Info.Text = "";
            m_FloatItem.Data = soldier;
            FXManager.HideEffectAtPackage(m_AnimEffBg);
            // Stops an animation left from the previous soldier. This must precede Refresh, which
            // keeps the mask visible while the animation plays.
            m_SuccAnim.Stop();

            m_Light.m_Img.Tint = ElementLook.GetLightColor(soldier.m_Element);
            // The page shows a group of identical soldiers.
            foreach (Loader figure in m_SoldierShowGroup.Children.Cast<Loader>())
                figure.Url = PathUtil.GetCommonIconURL(soldier.m_HeadSprite + ".whole");
            // The else branch matters because the panel can be shown again: without it, the effect
            // of a higher-rated soldier would remain.
            if (soldier.m_Rating >= MinGlowingRating) FXManager.ShowEffectAtPackage("fx_UI_choukadaoju2", m_graph);
            else FXManager.HideEffectAtPackage(m_graph);

            m_BtnRiseStar.UpdateLock(ProgressionRules.SoldierStarsFunction);
            Refresh(isLastStarNew: false);
        }

        /// <param name="isLastStarNew">Whether to animate the last star, because it's new.</param>
        public void Refresh(bool isLastStarNew)
        {
            // The mask reflects the state at the time of this call, so Refresh has to run again
            // once the animation has ended.
            m_Mask.Visible = m_SuccAnim.Playing || NetworkManager.Instance.IsPlayerBlocked;
            m_SoldierInfo.Show(Soldier!);
            m_RiseStarPanel.SetSoldierData(Soldier!, isLastStarNew);
            // Marks the button when a star can be gained: 3 of 5 stars with enough identical
            // soldiers shows the mark, 5 of 5 doesn't.
            m_BtnRiseStar.m_Read.Visible =
                m_BtnRiseStar.Enabled && Soldier!.m_Stars < Soldier.m_TopStars && Soldier.SameSoldierEnough;
            m_InformationPanel.Show(Soldier!);
        }

        /// <summary>Plays the animation for an improvement. A tap skips it.</summary>
        public void PlayImprovementAnimation(Action onFinished)
        {
            m_SuccAnim.Play(() =>
            {
                // Redraws first, so that the page is already up to date when onFinished opens
                // something over it.
                Refresh(isLastStarNew: false);
                onFinished();
            });
            SoundManager.Instance.Play2DSound("ui_troop_levelup");
        }

        private void PlayEffect(string effect) => FXManager.ShowEffectAtPackage(effect, m_AnimEffBg, 2);
    }

    public partial class UI_SoldierInformaiion
    {
        private LevelProgressBar _levelBar = null!;

        protected override void OnBuilt() => _levelBar = new(m_ExpSlider, m_Experience);

        /// <summary>
        /// Shows the level and the bonuses that the soldier gives to its hero: amounts on one side, percentages on the other.
        /// </summary>
        public void Show(SoldierDevelopData soldier)
        {
            m_Level.Text = $"Lv.  {soldier.m_Level}/{soldier.m_TopLevel}";
            // The experience values are running totals, so the level's start is subtracted from
            // both. With a start of 100, a next level at 250 and a total of 160, the bar gets 60
            // of 150.
            int exp = soldier.m_Exp - soldier.m_LevelStartExp;
            int expForLevel = soldier.m_LevelUpExp - soldier.m_LevelStartExp;
            _levelBar.Show(soldier, soldier.m_Level, exp, expForLevel, soldier.AtTopLevel);
            ShowBonuses(m_BasicPropList, soldier, type => soldier.GetShowValue(type, needNoDecimal: false));
            ShowBonuses(m_AdvancePropList, soldier, type => soldier.GetShowRate(type, needNoDecimal: false));
        }

        /// <summary>
        /// Asks getBonus about each property type of the soldier and leaves out those that return
        /// null, so the two lists can differ in length.
        /// </summary>
        private static void ShowBonuses(List list, SoldierDevelopData soldier, Func<FightPropertyType, StringString?> getBonus)
        {
            List<(string Attribute, string Bonus)> rows = [];
            foreach (FightPropertyType type in soldier.m_PropDic.Types)
            {
                StringString? bonus = getBonus(type);
                if (bonus != null) rows.Add((DevelopTexts.GetAttributeName(type), "+" + bonus.m_Value));
            }

            // The renderer is replaced before the count is set, so that rows drawn for the new
            // count read the new list and not that of an earlier call.
            list.SetRowRenderer<UI_PropItem>((index, row) =>
            {
                row.m_Name.Text = rows[index].Attribute;
                row.m_Value.Text = rows[index].Bonus;
            });
            list.ItemCount = rows.Count;
        }
    }
}

namespace VelkGame
{
    /// <summary>The page of a soldier, with its level, bonuses and stars.</summary>
    [Screen(ComDef.SoldierInfoUITask, ResourceBar = ResourceLabShowType.Hero)]
    public sealed class SoldierInfoUITask(string name) : PanelTask<UI_SoldierInfoPanel>(name)
    {
        protected override Node CloseButton => panel.m_BtnBack;

        protected override void OnOpened()
        {
            EventManager.AddListenerT(Change.OnUpdateSoldier_Star, star =>
            {
                if (star.Soldier == panel.Soldier) panel.Refresh(star.IsNew);
            }, Scope);
            EventManager.AddListenerT(DevelopEvents.SoldierImproved, improvement =>
            {
                // Without gains there is nothing to announce, so the animation is skipped too.
                bool hasGained = improvement.Soldier == panel.Soldier && improvement.Gains.Count > 0;
                if (hasGained) panel.PlayImprovementAnimation(() => ShowGains(improvement));
            }, Scope);
        }

        protected override void StartUpdateView()
        {
            // If no soldier has this ID, Show isn't called and the panel keeps its previous state.
            int uid = GetStructParam<int>("HasSoldier");
            if (PlayerContext.Instance.m_DevelopData.GetSoldier(uid, out SoldierDevelopData? soldier))
                panel.Show(soldier);
        }

        public override void Refresh()
        {
            // Soldier is still null if no lookup has succeeded yet, and the panel's Refresh would
            // then fail.
            if (panel.Soldier != null) panel.Refresh(isLastStarNew: false);
        }

        protected override void OnPause()
        {
            base.OnPause();
            // If the animation continued, the summary would open over the next screen.
            if (m_GOCreated) panel.m_SuccAnim.Stop();
        }

        /// <summary>
        /// Finds a control of this page by name; an unknown name gives null.
        /// </summary>
        protected override Node? GetUIByFuncEx(string funcStrEx, string paramStr) => funcStrEx switch
        {
            "BtnLevelUp" => panel.m_InformationPanel.m_BtnLevelUp,
            "BtnRiseStar" => panel.m_BtnRiseStar,
            "ProgressSlider" => panel.m_RiseStarPanel.m_ProgressSlider,
            "StarList" => panel.m_RiseStarPanel.m_StarList,
            "BtnGet" => panel.m_RiseStarPanel.m_BtnGet,
            _ => null,
        };

        /// <summary>Shows the gains as text above the soldier. After a new star, opens the summary first.</summary>
        private void ShowGains(SoldierImprovement improvement)
        {
            if (improvement.Changes.Count == 0)
            {
                ShowFloatingGains();
                return;
            }

            Action onClosed = ShowFloatingGains;
            // The floating text is passed along as a callback instead of being shown here, so that
            // it doesn't appear together with the summary.
            UIManager.Instance.Open(ComDef.QualityStarSuccUITask, push: false,
                ("SoldierStarUp", improvement.Soldier), ("Changes", improvement.Changes), ("CallBack", onClosed));

            void ShowFloatingGains() => DevelopTexts.ShowFloatingGains(panel.m_FloatItem, improvement.Gains);
        }
    }
}
