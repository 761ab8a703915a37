namespace VelkGame;

// Skills, draugs, equipment and bonds of a hero.
public sealed partial class HeroDevelopData
{
    private const int Unreachable = int.MaxValue;

    /// <summary>The hero's skills: the active one first, then the passive ones.</summary>
    public List<HeroSkillData> m_SkillList { get; } = [];

    public List<HeroDraugData> m_HeroDraugList { get; } = [];
    public List<EquipmentData> m_EquipmentList { get; private set; } = [];
    public List<HeroRelationData> m_RelationList { get; private set; } = [];

    public HeroSkillData? m_ActiveSkill => m_SkillList.Find(skill => skill.m_SkillType == EMSkillType.ActiveSkill);
    public List<HeroSkillData> m_PassiveSkillList => m_SkillList.FindAll(skill => skill.m_SkillType == EMSkillType.PassiveSkill);

    public bool m_AllEquiped => m_EquipmentList.TrueForAll(slot => slot.m_Equiped);

    public int StarUpFragmentNeeds =>
        m_NextStarUpConfig is { } next && m_StarUpConfig is { } now ? next.TotalFragment - now.TotalFragment : Unreachable;

    public int StarUpConsume =>
        CityUtil.GetIntInt(m_NextStarUpConfig?.ConsumeList) is [var coins, ..] ? coins.m_Value : Unreachable;

    public HeroSkillData? GetSkillData(int skillId) => m_SkillList.Find(skill => skill.m_SkillID == skillId);

    public HeroDraugData? GetDraugData(int index) => m_HeroDraugList.Find(draug => draug.m_DraugIndex == index);

    private void UpdateSkillsDraugsAndEquipment(Common.Hero hero)
    {
        InitSkill(hero.skillList);
        InitDraug(hero.draugList);
        InitEquipment(hero.equipList);
    }

    // Skills and draug slots are updated but never replaced, because open screens refer to them.
    private void InitSkill(List<Common.Skill> savedSkills)
    {
        if (m_SkillList.Count == 0)
        {
            AddSkill(m_RoleListConfig.ProactiveSkill, EMSkillType.ActiveSkill, unlockStar: 0);
            foreach (IntInt passive in CityUtil.GetIntInt(m_RoleListConfig.AutoSkillList))
                AddSkill(skillId: passive.m_Value, EMSkillType.PassiveSkill, unlockStar: passive.m_Key);
        }

        foreach (HeroSkillData skill in m_SkillList)
        {
            skill.TryUnlockSkill(m_Stars);
            Common.Skill? savedSkill = savedSkills.Find(saved => saved.configId == skill.m_SkillID);
            skill.SkillSetLevel(savedSkill?.level ?? 1);
        }
    }

    private void AddSkill(int skillId, EMSkillType type, int unlockStar)
    {
        RoleSkillListConfig? row = Config.RoleSkillListConfigs.Value?[skillId];
        if (row != null) m_SkillList.Add(new(this, row, type, unlockStar));
    }

    private void InitDraug(List<Common.Draug> savedDraugs)
    {
        if (m_HeroDraugList.Count == 0)
        {
            foreach (IntIntIntInt slot in CityUtil.GetIntIntIntInt(m_RoleListConfig.DraugID))
                m_HeroDraugList.Add(new(m_HeroDraugList.Count, slot, this));
        }

        foreach (HeroDraugData slot in m_HeroDraugList)
        {
            // If the list contains several draugs for a slot, the last one counts.
            Common.Draug? savedDraug = savedDraugs.FindLast(saved => saved.grid == slot.m_DraugIndex);
            slot.UpdateFrom(savedDraug);
        }
    }

    /// <summary>
    /// Updates which slots are filled. An empty list only means that the server hasn't sent the equipment, so it changes nothing.
    /// </summary>
    private void InitEquipment(List<Common.Equip> worn)
    {
        if (worn.Count == 0) return;

        foreach (EquipmentData slot in m_EquipmentList)
            slot.m_Equiped = worn.Exists(equip => equip.orderId == slot.m_GridID && equip.configId != 0);
    }

    /// <summary>
    /// Creates new, empty equipment slots for the current quality. The old slots aren't changed, because screens may still refer
    /// to them.
    /// </summary>
    private void UpdateEquipment()
    {
        List<int> items = CityUtil.GetInt(m_QualityUpConfig?.EquipList);
        m_EquipmentList = [.. items.Select((id, index) => new EquipmentData(orderId: index + 1, id, needNum: 1, Config))];
    }

    private void InitRelations() =>
        m_RelationList = [.. CityUtil.GetInt(m_RoleListConfig.RelationList).Select(id => new HeroRelationData(this, id))];
}
