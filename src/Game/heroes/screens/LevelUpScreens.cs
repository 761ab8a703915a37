/*
 * Runs the two popups that spend items on experience, one for heroes and one for draugs. Each
 * panel wraps its controls in an ExpItemSelector, and each task wraps its target in a Trainee, so
 * both popups share the same selection logic. Refresh finds the target, points the selector's
 * callbacks at it and then calls Show. The selector outlives a refresh, and its selection is
 * cleared only when the popup is opened anew.
 */
using System.Globalization;
using Develop;

namespace Develop
{
    public partial class UI_HeroLevelUpPanel
    {
        /// <summary>
        /// Created at the first read and then kept, so the controls must already exist by then. The
        /// level controls are passed by position, and several of them are texts, so swapping two of
        /// those would still compile.
        /// </summary>
        internal ExpItemSelector Items => field ??= new(new(
            BookList: m_ExpItemList, NoBooksText: m_NoExpItemTips,
            OtherItemList: m_FragmentItemList, NoOtherItemsText: m_NoFragmentTips,
            CountSelector: m_SliderGroup, CountSlider: m_ProgressSlider, CountText: m_CurrNum,
            AddButton: m_BtnAdd, MinusButton: m_BtnMinus,
            UseButton: m_BtnLevelUp, GetButton: m_BtnGet, QuickLevelUpButton: m_BtnFastUse, CostIcon: m_CostIcon,
            Level: new(m_ExpSlider, m_Experience, m_graph, m_LevelInfo, m_Price)));
    }

    public partial class UI_DraugLevelUpPanel
    {
        /// <summary>
        /// Repeats the hero panel's mapping because the two panel classes are separate, and the
        /// text for an empty second list has a different name here.
        /// </summary>
        internal ExpItemSelector Items => field ??= new(new(
            BookList: m_ExpItemList, NoBooksText: m_NoExpItemTips,
            OtherItemList: m_FragmentItemList, NoOtherItemsText: m_NoFragmentItemTips,
            CountSelector: m_SliderGroup, CountSlider: m_ProgressSlider, CountText: m_CurrNum,
            AddButton: m_BtnAdd, MinusButton: m_BtnMinus,
            UseButton: m_BtnLevelUp, GetButton: m_BtnGet, QuickLevelUpButton: m_BtnFastUse, CostIcon: m_CostIcon,
            Level: new(m_ExpSlider, m_Experience, m_graph, m_LevelInfo, m_Price)));
    }
}

namespace VelkGame
{
    /// <summary>Levels up a hero with books and other items.</summary>
    [Screen(ComDef.HeroLvUpUITask, Modal = true, ResourceBar = ResourceLabShowType.Hero)]
    public sealed class HeroLvUpUITask(string name) : PanelTask<UI_HeroLevelUpPanel>(name)
    {
        protected override Node CloseButton => panel.m_Btn_Close;

        protected override void StartUpdateView()
        {
            // Coming back from another screen keeps the items that the player had already picked.
            if (!IsReturning) panel.Items.Clear();
            Refresh();
        }

        public override void Refresh()
        {
            DevelopDataMgr owned = PlayerContext.Instance.m_DevelopData;
            // If the hero can't be found, the panel and its callbacks stay as they were.
            if (!owned.GetHero(GetStructParam<int>("LvUp"), out HeroDevelopData? hero)) return;

            Trainee trainee = Trainee.CreateForHero(hero);
            // Assigned rather than added, so repeated refreshes don't pile up handlers, and the
            // items go to the hero of the latest refresh.
            panel.Items.OnQuickLevelUp = cells => PlayerContext.Instance.developModel.OnClickHeroExpFastUse(hero.m_Uid, cells);
            panel.Items.OnPreviewed = level => panel.m_Brings.Text = trainee.DescribeGains(level);
            // Comes after the callbacks are set, so a preview made while showing already describes
            // this hero.
            panel.Items.Show(trainee);
        }

        /// <summary>Finds a control that the tutorial points at.</summary>
        protected override Node? GetUIByFuncEx(string funcStrEx, string paramStr)
        {
            bool isIndex = int.TryParse(paramStr, CultureInfo.InvariantCulture, out int index);
            // Cases whose guard fails fall through to null. "HeroLv;BtnLevelUp" searches for
            // "BtnLevelUp", further segments are ignored, and "HeroLv" alone finds nothing.
            return funcStrEx switch
            {
                "HeroLvUpByName" => panel.FindDeep(paramStr),
                "HeroLvUpItem" when isIndex => (panel.m_ExpItemList.Item(index) as Common.UI_ItemCell)?.m_BtnBG,
                "HeroLvUpFragment" when isIndex => panel.m_FragmentItemList.Item(index),
                // The parameter consists of a panel and a control, such as "HeroLv;BtnLevelUp".
                "BySubName" when paramStr.Split(';') is ["HeroLv", var child, ..] => panel.FindDeep(child),
                _ => null,
            };
        }
    }

    /// <summary>Levels up a draug with essences and other items.</summary>
    [Screen(ComDef.DraugLvUpUITask, Modal = true, ResourceBar = ResourceLabShowType.Hero)]
    public sealed class DraugLvUpUITask(string name) : PanelTask<UI_DraugLevelUpPanel>(name)
    {
        private const string GainColor = "5B9F44";

        protected override Node CloseButton => panel.m_Btn_Close;

        protected override void StartUpdateView()
        {
            if (!IsReturning) panel.Items.Clear();
            Refresh();
        }

        public override void Refresh()
        {
            // The parameter is the draug object itself, so unlike for a hero, nothing is looked up
            // by ID.
            if (GetClassParam<HeroDraugData>("LvUp") is not { } draug) return;
            panel.m_DraugCell.Refresh(draug.m_Icon, draug.m_DraugStar, draug.m_IsSpecial);
            panel.m_NameInfo.Text = draug.m_DraugName;
            panel.Items.OnPreviewed = level => ShowDraugBonus(draug, level);
            // A draug is addressed by its hero's ID together with its index.
            panel.Items.OnQuickLevelUp = cells =>
                PlayerContext.Instance.developModel.OnClickDraugExpFastUse(draug.m_HeroUID, draug.m_DraugIndex, cells);
            panel.Items.Show(Trainee.CreateForDraug(draug));
        }

        private void ShowDraugBonus(HeroDraugData draug, int level)
        {
            StringString bonus = draug.m_DraugPorpStr;
            string text = $"{bonus.m_Key} +{bonus.m_Value}";
            // With a draug at level 3 and a preview of level 5, the current bonus is followed by
            // the colored gain from 3 to 5. When the preview stays at level 3, only the current
            // bonus is shown.
            if (level > draug.m_Level)
            {
                StringString gain = draug.GetBonusGain(draug.m_Level, level);
                text += "  " + ColorUtil.AddColorF(gain.m_Value, GainColor);
            }
            panel.m_PropInfo.Text = text;
        }
    }
}
