namespace VelkGame;

/// <summary>Creates the fighters for a fight from table rows or from a player's heroes.</summary>
public sealed class FighterFactory(ConfigDataMgr config)
{
    private const int DefaultStance = 12;

    /// <summary>The properties of fighters without any bonuses.</summary>
    private readonly float[] _defaults = GetDefaults(config);

    /// <summary>Creates a fighter from a hero, including the bonuses from stance, soldier and helpers.</summary>
    /// <param name="position">The hero's slot in the team, starting at 0.</param>
    /// <param name="helpers">Heroes that support the team without fighting.</param>
    public FighterData FromHero(
        HeroDevelopData hero, int position, FormationPreData? stance = null, SoldierDevelopData? soldier = null,
        IReadOnlyList<int>? entryBuffs = null, IReadOnlyList<HeroDevelopData>? helpers = null)
    {
        float[] properties = new float[FighterData.PropertyCount];
        for (FightPropertyType type = FightPropertyType.Attack; (int)type < properties.Length; type++)
        {
            float own = hero.GetPorp(type)?.m_TrueValue ?? 0;
            float rate = (soldier?.GetPropRate(type) ?? 0) + (stance?.GetPropRate(position + 1, type) ?? 0);
            float flat = (soldier?.GetPropValue(type) ?? 0) + (stance?.GetPropValue(position + 1, type) ?? 0);
            if (type <= FightPropertyType.Life) flat += FormationData.GetHelperBonus(helpers ?? [], type) / 10000f;
            properties[(int)type] = flat + (own + own * rate);
        }

        return CreateAt(stance?.config.FormationID ?? DefaultStance, position + 1, readyTurns: null) with
        {
            Uid = hero.m_Uid,
            RoleId = hero.m_RoleID,
            ModelName = hero.m_ModelListConfig?.Resource ?? "",
            DieTime = hero.m_ModelListConfig?.DieTime ?? 0,
            Element = hero.m_Element,
            Gender = hero.m_Gender,
            Profession = hero.m_Profession,
            Properties = properties,
            NormalAttack = hero.m_RoleListConfig.NormalAttack,
            ActiveSkill = hero.m_RoleListConfig.ProactiveSkill,
            ActiveSkillLevel = hero.m_ActiveSkill?.m_Level ?? 1,
            PassiveSkills = [.. hero.m_PassiveSkillList.Where(skill => skill.m_UnlockState).Select(skill => skill.m_SkillID)],
            SoldierId = soldier?.m_SoldierID ?? 0,
            EntryBuffs = entryBuffs ?? [],
        };
    }

    /// <summary>Creates a monster of a wave.</summary>
    /// <param name="hitPoints">Current and maximum hit points of a Titan.</param>
    public FighterData FromMonster(SceneDungeonMonsterConfig row, (float Current, float Max)? hitPoints = null)
    {
        RoleListConfig role = config.GetRoleListConfig4ID(row.MonsterID) ?? new();
        ModelListConfig? model = config.GetModelListConfig4ID(role.ModelID);
        float[] properties = [.. _defaults];
        foreach (IntFloat bonus in CityUtil.GetIntFloat(row.Attribute))
            if (IsFightProperty(bonus.m_Key)) properties[bonus.m_Key] += bonus.m_Value;

        return CreateAt(row.FormationID, row.PositionSort, row.ReadyTurns) with
        {
            Uid = row.ID,
            RoleId = role.RoleID,
            ModelName = model?.Resource ?? "",
            AvatarScale = (int)(row.AvatarScale * (model?.AvatarScale ?? 10000) / 10000f),
            DieTime = model?.DieTime ?? 0,
            Element = role.Element,
            Gender = role.Gender,
            Profession = role.profession,
            Properties = properties,
            HitPoints = hitPoints,
            NormalAttack = role.NormalAttack,
            ActiveSkill = role.ProactiveSkill,
            PassiveSkills = [.. CityUtil.GetIntInt(role.AutoSkillList).Select(skill => skill.m_Value)],
            Grade = row.Grade,
            Wave = row.Wave,
        };
    }

    private static float[] GetDefaults(ConfigDataMgr config)
    {
        float[] values = new float[FighterData.PropertyCount];
        foreach (PanelAttributeShowConfig row in config.GetDevelopPropList())
            if (IsFightProperty(row.Indexes)) values[row.Indexes] = row.Default;
        return values;
    }

    /// <summary>Returns whether fights use a property. Tables may contain others.</summary>
    private static bool IsFightProperty(int property) => property is > 0 and < FighterData.PropertyCount;

    private FighterData CreateAt(int stanceId, int position, string? readyTurns)
    {
        FormationCoordinateConfig? place = config.FormationCoordinateConfigs.Value?[stanceId]?.GetValueOrDefault(position);
        int[] at = CellParser.ParseInts(place?.Coordinate, 2);
        int[] turns = CellParser.ParseInts(string.IsNullOrEmpty(readyTurns) ? place?.ReadyTurns : readyTurns, '|');
        return new FighterData
        {
            Stance = position,
            Row = at[0],
            Column = at[1],
            Skewing = place?.PositionSkewing ?? 0,
            StrikeColumns = CellParser.ParseInts(place?.SufferAttackRange, '|'),
            ReadyTurns = turns.Length == 0 ? [1] : turns,
        };
    }
}
