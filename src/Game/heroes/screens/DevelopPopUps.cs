/*
 * Fills two pop-ups, one for a skill and one for a draug. Each task's Refresh reads the data
 * object from the task's parameters, then either passes it to the panel's Show or closes the
 * pop-up. Show copies the names and texts once, so later changes to the data need another Refresh
 * to appear there.
 */
using Develop;

namespace Develop
{
    public partial class UI_SkillPopUpPanel : IClosablePanel
    {
        public void Init(Action close)
        {
            m_BtnBG.Clicked.Set(close);
            m_BtnPopBg.Clicked.Set(close);
        }

        public void Show(HeroSkillData skill)
        {
            UI_SkillCellIcon icon = m_SkillCell.m_SkillCellIcon;
            icon.Refresh(skill);
            // Runs after the icon's Refresh, so these parts end up hidden whatever Refresh did to
            // them.
            icon.m_SpecialGroup.Visible = icon.m_Level.Visible = icon.m_UnlockTips.Visible = false;
            m_Name.Text = skill.m_Name;
            // The two markers are tested separately, so a skill of any other type shows neither.
            m_Active.Visible = skill.m_SkillType == EMSkillType.ActiveSkill;
            m_Passive.Visible = skill.m_SkillType == EMSkillType.PassiveSkill;
            m_Level.Text = $"{skill.m_Level}/{skill.m_TopLevel}";
            m_Desc.Text = skill.GetSkillDesc(isWidget: false);
        }
    }

    public partial class UI_DraugPopUpPanel : IClosablePanel
    {
        public void Init(Action close)
        {
            m_BtnBG.Clicked.Set(close);
            m_BtnPopBg.Clicked.Set(close);
        }

        public void Show(HeroDraugData draug)
        {
            m_DraugCell.Refresh(draug);
            m_Name.Text = draug.m_DraugName;
            // A key of "Attack" with a value of 5 gives "Attack   +5".
            m_Desc.Text = $"{draug.m_DraugPorpStr.m_Key}   +{draug.m_DraugPorpStr.m_Value}";
        }
    }
}

namespace VelkGame
{
    /// <summary>A pop-up with the details of a skill at its current level.</summary>
    [Screen(ComDef.SkillInfoUITask, Modal = true, ResourceBar = ResourceLabShowType.Hero)]
    public sealed class SkillInfoUITask(string name) : PanelTask<UI_SkillPopUpPanel>(name)
    {
        public override void Refresh()
        {
            if (GetClassParam<HeroSkillData>("Skill") is { } skill) panel.Show(skill);
            else Close();
        }
    }

    /// <summary>A pop-up that describes a draug's bonus.</summary>
    [Screen(ComDef.DraugInfoUITask, Modal = true, ResourceBar = ResourceLabShowType.Hero)]
    public sealed class DraugInfoUITask(string name) : PanelTask<UI_DraugPopUpPanel>(name)
    {
        public override void Refresh()
        {
            // The pattern fails both for a missing draug and for one in any state but Unlocked, so
            // Show never receives null or a locked slot.
            if (GetClassParam<HeroDraugData>("Draug") is { m_UnlockState: EMDraugLockState.Unlocked } draug) panel.Show(draug);
            else Close();
        }
    }
}
