/*
 * Fills four pop-ups about a technology: one with the next level's requirements and price, one
 * with a running countdown, one with only the current effect, and one with a table of levels. The
 * first two implement ITechnologyPopup, so their Show methods let TechnologyPopup.Show fill the
 * common fields before adding their own parts. The other two fill their controls directly. Values
 * are read when Show is called; only the countdown is updated afterwards, from OnUpdate.
 */
namespace UIPrefab
{
    public partial class UI_UIPanelTechResearchPopup : ITechnologyPopup
    {
        /// <summary>Shows the effect and the requirements of the next level.</summary>
        internal void Show(ResearchData technology, Action<Requirement> goToRequirement)
        {
            m_Mask.Visible = NetworkManager.Instance.IsPlayerBlocked;
            TechnologyPopup.Show(this, technology);

            List<Requirement> requirements = Requirement.GetAllForResearch(technology);
            // False sorts before true, so unmet requirements come first. OrderBy is stable, so
            // each group keeps the order of the list.
            UI_UpgradeRequirementItem.ShowAll(m_Content, requirements.OrderBy(requirement => requirement.IsMet), goToRequirement);
            UI_UpgradeRequirementItem.ResizePanel(m_Content);

            // The same duration sets both the price of the instant research and the time on the
            // start button, so the two agree.
            int seconds = technology.m_CurrReserachTime;
            m_ResearchInstantly.ShowPrice(ConfigDataMgr.Instance.GetResearchSpeedupNeeds(technology.m_ID, seconds));
            m_StartResearch.ShowDuration(seconds);

            // If a requirement isn't met, the buttons are locked, and tapping them helps the player meet it.
            Action? lockedAction = UI_UpgradeRequirementItem.GetLockedAction(requirements, goToRequirement);
            m_ResearchInstantly.SetLockedAction(lockedAction);
            m_StartResearch.SetLockedAction(lockedAction);
        }
    }

    public partial class UI_UIPanelTechResearchingPopup : ITechnologyPopup
    {
        /// <summary>
        /// Carries the job from Show to OnUpdate, which redraws the time, cost and slider from it.
        /// </summary>
        private readonly JobCountdown _countdown = new();

        /// <summary>Shows the progress of the research.</summary>
        internal void Show(ResearchData technology, TimedJob research)
        {
            TechnologyPopup.Show(this, technology);
            _countdown.SetJob(research);

            // Checked once per Show, so the glow doesn't follow later changes to the balance or
            // price. Having exactly the price is enough. The else branch clears a glow left by an
            // earlier Show.
            bool canAfford = PlayerContext.UserBase.Diamond >= research.Price;
            if (canAfford)
                FXManager.ShowEffectAtPackage(ComDef.FX_Instant, m_Glow);
            else
                FXManager.HideEffectAtPackage(m_Glow);
        }

        protected override void OnUpdate(float seconds)
        {
            base.OnUpdate(seconds);
            _countdown.Update(m_Time, m_Cost, m_Slider);
        }
    }

    public partial class UI_UIPanelTechFullLvPopup
    {
        internal void Show(ResearchData technology)
        {
            m_Name.Text = technology.m_Name;
            m_Icon.Icon = technology.m_Icon;
            m_Desc.Text = technology.m_Desc;
            m_EffectValue.Text = technology.m_CurrEffectValueStr;
        }
    }

    public partial class UI_UIPanelTechInfoPopup
    {
        /// <summary>Lists the effect of each level.</summary>
        /// <param name="levels">
        /// For each level: its number, the format of its effect (0 for a plain number, otherwise a percentage), its power, and
        /// the effect itself.
        /// </param>
        internal void Show(ResearchData technology, List<IntIntIntFloat> levels)
        {
            m_NameLevel.Text = $"{technology.m_Name} {Localize(Texts.Lv)} {technology.m_Level}";
            m_Desc.Text = technology.m_Desc;

            // Level 0 stands for a technology that hasn't been researched yet.
            IntIntIntFloat[] rows = [.. levels.Where(level => level.m_Key1 > 0)];
            // The index counts filtered rows, not levels, so the level is read from the row
            // itself. For a technology at level 0, no row is marked as current, because that level
            // was filtered out.
            m_Content.SetRowRenderer<UI_TechInfoItem>((index, row) =>
                ShowLevel(row, rows[index], isCurrent: rows[index].m_Key1 == technology.m_Level));
            m_Content.ItemCount = rows.Length;
        }

        private static void ShowLevel(UI_TechInfoItem row, IntIntIntFloat level, bool isCurrent)
        {
            (int number, bool isPercentage, float effect) = (level.m_Key1, level.m_Key2 != 0, level.m_Value);
            row.m_Level.Text = CityTexts.FormatLevel(number);
            // A percentage is stored as a fraction: 0.125 becomes "12.5%". Rounding to five
            // significant digits hides float noise from the multiplication.
            row.m_Increase.PlainText = isPercentage ? (effect * 100).ToString("G5") + "%" : effect.ToString("G7");
            row.m_Level.Color = row.m_Increase.Color = isCurrent ? ComDef.InfoCurrColor : ComDef.InfoUnlockedColor;
            row.m_Here.Visible = isCurrent;
        }
    }
}

namespace VelkGame
{
    /// <summary>A pop-up that compares a technology's current level with the next one.</summary>
    internal interface ITechnologyPopup
    {
        Text m_Name { get; }
        Loader m_Icon { get; }
        Text m_Level { get; }
        Text m_Desc { get; }
        Text m_EffectValue { get; }
        Text m_EffectValueNextLv { get; }
    }

    internal static class TechnologyPopup
    {
        public static void Show(ITechnologyPopup popup, ResearchData technology)
        {
            popup.m_Name.Text = technology.m_Name;
            popup.m_Icon.Icon = technology.m_Icon;
            // Gives, for example, "3/10" for level 3 of 10.
            popup.m_Level.PlainText = $"{technology.m_Level}/{technology.m_TopLevel}";
            popup.m_Desc.Text = technology.m_Desc;
            popup.m_EffectValue.Text = technology.m_CurrEffectValueStr;
            // The current effect is a ready-made string, but the next one is formatted here from
            // the next level's configuration.
            popup.m_EffectValueNextLv.Text = CityUtil.GetEffectValueString(technology.m_NextConfig);
        }
    }
}
