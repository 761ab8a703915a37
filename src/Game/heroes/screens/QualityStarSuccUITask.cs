/*
 * Celebrates a hero's new quality or a hero's or soldier's new star in a popup. The screen's
 * parameters decide which of the three cases applies, and the panel then shows the matching page,
 * the look before and after, and a list of improvements. The three paths end in ShowChangeRows,
 * which builds the rows hidden and reveals them through timers that belong to one shared scope.
 * Closing the screen runs an optional callback from the parameters.
 */
using Common;
using Develop;

namespace Develop
{
    public partial class UI_SuccessPanel : IClosablePanel
    {
        /// <summary>
        /// Holds the timers that reveal the rows of the current list. ShowChangeRows replaces it
        /// for a new list.
        /// </summary>
        private Scope _animation = new();

        public void Init(Action close)
        {
            m_BG.Clicked.Set(close);
            m_PopupBG.Clicked.Set(close);
            m_PopupBtn.Clicked.Set(close);
        }

        /// <summary>
        /// Expects a hero that already has the new quality, so the old one is m_Quality - 1: a hero
        /// with quality 3 is shown as going from 2 to 3.
        /// </summary>
        public void ShowPromotion(HeroDevelopData hero, IEnumerable<DevelopInfoChanges> changes)
        {
            ShowSummaryPage(isStar: false, sound: "ui-he_advance");
            UI_Fx_QualityUp cards = m_QualityUp;
            cards.m_BeforeHead.Url = cards.m_AfterHead.Url = PathUtil.GetCommonIconURL(hero.m_Icon);
            cards.m_BeforeGround.Color = cards.m_AfterGround.Color = ElementLook.GetBackgroundColor(hero.m_Element);

            cards.m_BeforeQuality.SetQuality(hero.m_Quality - 1);
            cards.m_BeforeName.m_quality.SelectedIndex = hero.m_Quality - 1;
            cards.m_AfterQuality.SetQuality(hero.m_Quality);
            cards.m_AfterName.m_quality.SelectedIndex = hero.m_Quality;
            ShowChanges(changes);
        }

        /// <summary>
        /// Expects a hero whose m_Stars already includes the new star.
        /// </summary>
        public void ShowNewStar(HeroDevelopData hero, IEnumerable<DevelopInfoChanges> changes)
        {
            ShowSummaryPage(isStar: true, sound: "ui-he_starup");
            ShowStarCards(hero.m_Icon, hero.m_Element, hero.m_Stars);
            // This has to follow ShowSummaryPage, which empties the text.
            m_Words.Text = DevelopTexts.GetVoiceLine(hero, "Star");
            ShowChanges(changes);
        }

        /// <summary>
        /// Differs from the hero's version in that soldiers have no voice line, so the text stays
        /// empty, and the rows come from bonuses instead of DevelopInfoChanges.
        /// </summary>
        public void ShowNewStar(SoldierDevelopData soldier, IEnumerable<SoldierBonusChange> changes)
        {
            ShowSummaryPage(isStar: true, sound: "ui_troop_starup");
            ShowStarCards(soldier.m_HeadSprite, soldier.m_Element, soldier.m_Stars);

            List<Row> rows = [];
            foreach (SoldierBonusChange change in changes)
            {
                // A bonus that this star doesn't raise gets no row.
                if (change.Gain.m_Value == 0) continue;

                string attribute = DevelopTexts.GetAttributeName((FightPropertyType)change.After.m_Key1);
                string before = CityUtil.GetFightPropertyShowModel(change.Before);
                string after = CityUtil.GetFightPropertyShowModel(change.After);
                rows.Add(new Row(new BuildingLvUpPopupItem(attribute, before, after)));
            }
            ShowChangeRows(rows);
        }

        /// <summary>
        /// Switches between the two pages, of which exactly one is visible, and removes the words
        /// of an earlier celebration.
        /// </summary>
        private void ShowSummaryPage(bool isStar, string sound)
        {
            m_StarUpTotalGroup.Visible = isStar;
            m_QualityUpTotalGroup.Visible = !isStar;
            m_Words.Text = "";
            SoundManager.Instance.Play2DSound(sound);
        }

        /// <summary>
        /// Takes the star count after the improvement. With 4, the cards show 3 and 4 stars.
        /// </summary>
        private void ShowStarCards(string icon, int element, int stars)
        {
            m_StarUp.m_BeforeStar.ShowPortrait(icon, element, stars - 1);
            m_StarUp.m_AfterStar.ShowPortrait(icon, element, stars);
        }

        private void ShowChanges(IEnumerable<DevelopInfoChanges> changes)
        {
            List<Row> rows = [];
            foreach (DevelopInfoChanges change in changes)
            {
                // An entry with a skill is listed even if its two values are equal, because its
                // row shows the skill and not the values.
                bool isSkill = change.m_Skill != null;
                bool hasChanged = change.m_Before != change.m_After;
                if (!isSkill && !hasChanged) continue;

                // The format keeps at most two decimals and drops trailing zeros, so 12.50 becomes
                // "12.5" and 12 stays "12".
                string before = $"{change.m_Before:0.##}";
                string after = $"{change.m_After:0.##}";
                string name = GetAttributeOrPowerName(change.m_ChangeType);
                rows.Add(new Row(new BuildingLvUpPopupItem(name, before, after), change.m_Skill));
            }
            ShowChangeRows(rows);
        }

        /// <summary>Shows the rows one after the other, once the animation above them has finished.</summary>
        private void ShowChangeRows(List<Row> rows)
        {
            // The timers of the previous list must end first, because they refer to nodes that the
            // list may now use for other rows.
            _animation.Dispose();
            _animation = Scope.Own(new Scope());
            // An empty address stands for the list's default kind of row.
            m_ItemList.ItemProvider = index => rows[index].Skill != null ? UI_SkillUnlockItem.URL : "";
            // The loop below fetches the nodes by index, so the count has to be set before it.
            m_ItemList.ItemCount = rows.Count;

            // The animation above the list starts at "HideList", and the first row appears at "ShowList".
            double delay = m_t0.GetLabelTime("ShowList") - m_t0.GetLabelTime("HideList");
            // A row waits until the animations of the rows before it are over. If the labels are
            // 0.5 seconds apart and a row's animation takes 0.3, the rows appear after 0.5, 0.8
            // and 1.1 seconds.
            foreach ((int index, Row row) in rows.Index())
            {
                var node = (Component)m_ItemList.Item(index)!;
                node.Visible = false;
                App.Current.After(delay, () => ShowChangeRow(row, node), _animation);
                delay += node.FindTransition("t0")!.TotalTime;
            }
        }

        /// <summary>
        /// The casts rely on the list's ItemProvider, which picks the kind of node by the same test
        /// on Skill.
        /// </summary>
        private static void ShowChangeRow(Row row, Component node)
        {
            node.Visible = true;
            if (row.Skill != null) ((UI_SkillUnlockItem)node).Show(row.Skill);
            else row.Change.Init((UI_BuildingLvUpListItem)node);
        }

        /// <summary>
        /// Types other than the three attributes get the label for power. That includes entries
        /// with a skill, whose rows don't use the name.
        /// </summary>
        private static string GetAttributeOrPowerName(EMDevelopInfoChangeType type) => type switch
        {
            EMDevelopInfoChangeType.Atk => DevelopTexts.GetAttributeName(FightPropertyType.Attack),
            EMDevelopInfoChangeType.Def => DevelopTexts.GetAttributeName(FightPropertyType.Defense),
            EMDevelopInfoChangeType.Hp => DevelopTexts.GetAttributeName(FightPropertyType.Life),
            _ => Localize(Texts.Power),
        };

        /// <summary>A row of the list, with either a value that has changed or a new skill.</summary>
        private sealed record Row(BuildingLvUpPopupItem Change, HeroSkillData? Skill = null);
    }

    public partial class UI_SkillUnlockItem
    {
        /// <summary>Shows a skill that was unlocked, and plays the row's animation.</summary>
        public void Show(HeroSkillData skill)
        {
            UI_SkillCellIcon icon = m_SkillItem.m_SkillCellIcon;
            icon.Refresh(skill);
            // The row only announces the skill, so the icon's level, lock and unlock hints are
            // hidden. This comes after Refresh, which could otherwise show them again.
            icon.m_Level.Visible = icon.m_SpecialGroup.Visible = icon.m_UnlockTips.Visible = icon.m_lock.Visible = false;
            m_Attribute1.Text = Localize(Texts.NewSkill);
            m_Before.Text = skill.m_Name;
            m_ActiveGroup.Visible = skill.m_SkillType == EMSkillType.ActiveSkill;
            m_PassiveGroup.Visible = skill.m_SkillType == EMSkillType.PassiveSkill;
            FXManager.ShowEffectAtPackage("FX_UI_VIP_01", m_Effect);
            m_t0.Play();
        }
    }
}

namespace VelkGame
{
    /// <summary>Celebrates a new quality or star, and lists what has improved.</summary>
    [Screen(ComDef.QualityStarSuccUITask, Modal = true, ResourceBar = ResourceLabShowType.Hero)]
    public sealed class QualityStarSuccUITask(string name) : PanelTask<UI_SuccessPanel>(name)
    {
        /// <summary>
        /// The first parameter that is present wins, in the order promotion, hero star, soldier
        /// star. "Changes" holds a different list type for soldiers, so it's read again in that
        /// case. A missing list counts as empty.
        /// </summary>
        protected override void StartUpdateView()
        {
            IEnumerable<DevelopInfoChanges> changes = GetClassParam<List<DevelopInfoChanges>>("Changes") ?? [];
            if (GetClassParam<HeroDevelopData>("HeroQualityUp") is { } promoted) panel.ShowPromotion(promoted, changes);
            else if (GetClassParam<HeroDevelopData>(Texts.HeroStarUp) is { } hero) panel.ShowNewStar(hero, changes);
            else if (GetClassParam<SoldierDevelopData>("SoldierStarUp") is { } soldier)
                panel.ShowNewStar(soldier, GetClassParam<List<SoldierBonusChange>>("Changes") ?? []);
        }

        /// <summary>
        /// Reads the callback before the screen closes and runs it afterwards, so that it doesn't
        /// run while the screen is still closing.
        /// </summary>
        protected override void Close()
        {
            var closed = GetClassParam<Action>("CallBack");
            base.Close();
            closed?.Invoke();
        }

        protected override Node? GetUIByFuncEx(string funcStrEx, string paramStr) =>
            funcStrEx == "PopupBtn" ? panel.m_PopupBtn : null;
    }
}
