/*
 * Fills the tooltips of heroes and monsters from the current state of a fighter. Both Show methods
 * write the name and health themselves and leave the skill text and the buff list to FightTips, so
 * the two tooltips word them alike. For the buffs, FightTips picks those with a description and
 * sizes the list, and each row then calls back into DescribeBuff. The texts are set when Show is
 * called, and a monster's tooltip also checks on each update whether it must close.
 */
using VelkGame;

namespace UIPrefab;

/// <summary>The tooltip of a hero.</summary>
public partial class UI_HeroTips
{
    internal void Show(HeroData hero)
    {
        m_nameText.Text = ConfigDataMgr.Instance.GetConfigName4ItemId(hero.data.RoleId);
        // The slash belongs to this text, so that it reads as "80/100" together with the next one.
        // Health is rounded, so 0.4 appears as 0.
        m_currHpText.PlainText = $"{hero.currHp:0}/";
        m_hpText.PlainText = $"{hero.maxHp:0}";

        // The cast cuts off decimals instead of rounding them: 99.9 appears as 99.
        m_atkText.PlainText = $"{(int)hero.GetPropValue(FightPropertyType.Attack)}";
        m_DefenseText.PlainText = $"{(int)hero.GetPropValue(FightPropertyType.Defense)}";
        FightTips.ShowBuffBonus(m_AtkBuffText, hero.GetBuffPropById(FightPropertyType.Attack));
        FightTips.ShowBuffBonus(m_defenseBuffText, hero.GetBuffPropById(FightPropertyType.Defense));

        m_SkillName.Text = hero.ActiveSkill?.Config.Name ?? "";
        m_skillIcon.Icon = hero.ActiveSkill?.Config.Icon ?? "";
        m_SkillDesc.Text = FightTips.DescribeSkill(hero);
        m_BuffSp.Visible = FightTips.ShowBuffs(m_BuffList, hero);
        Visible = true;
    }
}

/// <summary>The tooltip of a monster.</summary>
public partial class UI_MonsterTips
{
    /// <summary>
    /// Kept for OnUpdate; null until the first Show.
    /// </summary>
    private MonsterData? _monster;

    internal void Show(MonsterData monster)
    {
        _monster = monster;
        m_nameText.Text = ConfigDataMgr.Instance.GetConfigName4ItemId(monster.data.RoleId);
        m_currHpText.PlainText = $"{monster.currHp:0}/";
        m_hpText.PlainText = $"{monster.maxHp:0}";
        // For a monster, the attack text holds this count and not its attack power.
        int roundsUntilAttack = monster.currAtkFreq;
        m_atkText.PlainText = $"{roundsUntilAttack}";

        // A monster of grade 0 shows its description even if it has an active skill.
        bool usesSkills = monster.Grade > 0;
        SkillKind? skill = usesSkills ? monster.ActiveSkill : null;
        m_SkillName.Visible = skill != null;
        m_SkillName.Text = skill?.Config.Name ?? "";
        m_SkillDesc.Text = skill != null ? FightTips.DescribeSkill(monster) : GetMonsterDescription(monster);
        m_BuffSp.Visible = FightTips.ShowBuffs(m_BuffList, monster);
        Visible = true;
    }

    private static string GetMonsterDescription(MonsterData monster) =>
        ConfigDataMgr.Instance.GetItemListConfig(monster.data.RoleId)?.Describe ?? "";

    /// <summary>
    /// Hides the tooltip once its monster is dead. The pattern doesn't match null, so nothing
    /// happens before the first Show.
    /// </summary>
    protected override void OnUpdate(float seconds)
    {
        if (_monster is { isDie: true }) Visible = false;
    }
}

/// <summary>Texts and lists for the tooltips of heroes and monsters.</summary>
internal static class FightTips
{
    public static void ShowBuffBonus(Text text, float bonus)
    {
        // 12.7 becomes "+12" and -3.9 becomes "-3". Anything between -1 and 1 is cut to 0 and
        // leaves the text empty.
        text.PlainText = (int)bonus == 0 ? "" : $"{(int)bonus:+0;-0}";
        text.Color = Theme.Color(bonus < 0 ? "bad" : "good");
    }

    /// <summary>Describes the fighter's skill at its current level.</summary>
    public static string DescribeSkill(Role role)
    {
        if (role.ActiveSkill is not { Config: var config }) return "";

        // The description comes from skill data that is built just for this call, with the
        // fighter's own skill level. Heroes take this path too, with their RoleId as the
        // MonsterID.
        var owner = new HeroDevelopData(new SceneDungeonMonsterConfig { MonsterID = role.data.RoleId }, HeroOwner.Player);
        var skill = new HeroSkillData(owner, config, EMSkillType.ActiveSkill, unlockStar: 0, role.data.ActiveSkillLevel);
        return skill.GetSkillDesc(isWidget: true);
    }

    /// <summary>Lists the buffs that have a description. Returns false if there are none.</summary>
    public static bool ShowBuffs(List list, Role role)
    {
        const float rowHeight = 44;
        FightHeroTipsBuffData[] buffs = GetDescribedBuffs(role);
        // The renderer reads this array by index, so ItemCount must match its length.
        list.SetRowRenderer<UI_FightHeroTipsBuffItem>((index, item) => item.SetData(buffs[index]));
        list.ItemCount = buffs.Length;
        // Counts one gap per row, also after the last: 3 rows with a gap of 6 give 3 * (44 + 6) =
        // 150.
        list.Height = buffs.Length * (rowHeight + list.RowGap);
        return buffs.Length > 0;
    }

    /// <summary>Describes all buffs in one line.</summary>
    public static string DescribeBuffs(Role role) => string.Join(" · ", GetDescribedBuffs(role).Select(DescribeBuff));

    internal static string DescribeBuff(FightHeroTipsBuffData data)
    {
        LocalizationManager texts = LocalizationManager.Instance;
        NewBuffListConfig config = data.buff.m_config;
        // An AwaUpPro of 0.25 is inserted as "25.0%". A text without placeholders stays as it is.
        string description = texts.GetString(config.Mark)
            .Replace("{0}", $"{config.AwaUpPro * 100:f1}%")
            .Replace("{1}", data.GetAddValue);
        return $"{description} ({texts.GetString(Texts.RoundsLeft)}: {data.bout})";
    }

    /// <summary>
    /// Copies the buffs into a new array, so the rows keep their number and order even if the
    /// fighter's list changes later.
    /// </summary>
    private static FightHeroTipsBuffData[] GetDescribedBuffs(Role role) =>
        [.. role.buffs.Where(buff => buff.isHaveMark).Select(buff => new FightHeroTipsBuffData(buff))];
}

public partial class UI_FightHeroTipsBuffItem
{
    internal void SetData(FightHeroTipsBuffData data)
    {
        m_Icon.Icon = data.buff.isHaveIcon ? data.buff.m_config.Icon : "";
        m_DescText.Text = FightTips.DescribeBuff(data);
    }
}
