/*
 * Builds the FighterData of a fight from a player's hero or from a monster row. Both public
 * methods first get a fighter with its square, strike columns and ready turns from
 * CreateAtStancePosition, then copy it with the values of the hero or monster. Their properties
 * come from different sources: a hero's own values are combined with bonuses from stance, soldier
 * and helpers, while a monster starts with defaults and adds the bonuses of its row. The defaults
 * are read once, when the factory is created, so the property table must be available by then.
 */
namespace VelkGame;

/// <summary>Creates the fighters for a fight from table rows or from a player's heroes.</summary>
public sealed class FighterFactory(ConfigDataMgr config)
{
    /// <summary>
    /// Stance for heroes without one. It only determines their place on the board, because a
    /// missing stance adds no bonuses.
    /// </summary>
    private const int DefaultStance = 12;

    /// <summary>The properties of fighters without any bonuses.</summary>
    private readonly float[] _defaults = GetDefaultProperties(config);

    /// <summary>Creates a fighter from a hero, including the bonuses from stance, soldier and helpers.</summary>
    /// <param name="position">The hero's slot in the team, starting at 0.</param>
    /// <param name="helpers">Heroes that support the team without fighting.</param>
    public FighterData CreateFromHero(
        HeroDevelopData hero, int position, FormationPreData? stance = null, SoldierDevelopData? soldier = null,
        IReadOnlyList<int>? entryBuffs = null, IReadOnlyList<HeroDevelopData>? helpers = null)
    {
        // Slots start at 0 but stance positions start at 1, so slot 0 uses position 1. The same
        // number selects the place and the stance bonuses, which keeps them in step.
        int stancePosition = position + 1;
        // Heroes have no ready turns of their own, so null makes the stance's place supply them.
        return CreateAtStancePosition(stance?.config.FormationID ?? DefaultStance, stancePosition, readyTurns: null) with
        {
            Uid = hero.m_Uid,
            RoleId = hero.m_RoleID,
            ModelName = hero.m_ModelListConfig?.Resource ?? "",
            DieTime = hero.m_ModelListConfig?.DieTime ?? 0,
            Element = hero.m_Element,
            Gender = hero.m_Gender,
            Profession = hero.m_Profession,
            Properties = GetHeroProperties(hero, stancePosition, stance, soldier, helpers ?? []),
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
    public FighterData CreateFromMonster(SceneDungeonMonsterConfig row, (float Current, float Max)? hitPoints = null)
    {
        // An unknown monster gets an empty role, so the code below can read it without null
        // checks.
        RoleListConfig role = config.GetRoleListConfig4ID(row.MonsterID) ?? new();
        // Without a model, the name is empty, DieTime is 0 and the model's scale counts as 10000,
        // which leaves the row's scale unchanged. Scales are in units of 1/10000: 12000 for the
        // row and 5000 for the model give 6000.
        ModelListConfig? model = config.GetModelListConfig4ID(role.ModelID);
        // Must be a copy. The defaults are shared by all monsters, so adding bonuses to the
        // original array would carry them over to the next monster.
        float[] properties = [.. _defaults];
        // Bonuses are added to the defaults and don't replace them. Keys outside the array, and
        // key 0, are skipped, so they can't cause an index error.
        foreach (IntFloat bonus in CityUtil.GetIntFloat(row.Attribute))
            if (IsFightProperty(bonus.m_Key)) properties[bonus.m_Key] += bonus.m_Value;

        // Passes the row's own ready turns, which take precedence over those of the place. A
        // Titan's hit points are stored separately and don't change the properties.
        return CreateAtStancePosition(row.FormationID, row.PositionSort, row.ReadyTurns) with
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

    /// <summary>Returns the properties of a hero, including the bonuses from stance, soldier and helpers.</summary>
    private static float[] GetHeroProperties(
        HeroDevelopData hero, int stancePosition, FormationPreData? stance, SoldierDevelopData? soldier,
        IReadOnlyList<HeroDevelopData> helpers)
    {
        // Slots below Attack are never written, so they stay 0.
        float[] properties = new float[FighterData.PropertyCount];
        for (FightPropertyType type = FightPropertyType.Attack; (int)type < properties.Length; type++)
        {
            // A property that the hero lacks counts as 0. Rates then have no effect, but flat
            // bonuses still apply.
            float own = hero.GetPorp(type)?.m_TrueValue ?? 0;
            float soldierRate = soldier?.GetPropRate(type) ?? 0;
            float stanceRate = stance?.GetPropRate(stancePosition, type) ?? 0;
            // Rates are added, not multiplied with each other: 0.1 from the soldier and 0.2 from
            // the stance give 0.3, not 0.32.
            float rate = soldierRate + stanceRate;

            float soldierBonus = soldier?.GetPropValue(type) ?? 0;
            float stanceBonus = stance?.GetPropValue(stancePosition, type) ?? 0;
            // Flat bonuses are kept apart from the hero's own value so that the rates don't
            // increase them.
            float bonus = soldierBonus + stanceBonus;
            // Helpers only improve attack, defense and hit points.
            if (type <= FightPropertyType.Life) bonus += FormationData.GetHelperBonus(helpers, type) / 10000f;

            // With an own value of 1000, a rate of 0.3 and a bonus of 50, the result is 50 + (1000
            // + 300) = 1350.
            properties[(int)type] = bonus + (own + own * rate);
        }
        return properties;
    }

    /// <summary>
    /// Static because a field initializer calls it, and that can't use instance methods. Properties
    /// without a row keep 0.
    /// </summary>
    private static float[] GetDefaultProperties(ConfigDataMgr config)
    {
        float[] values = new float[FighterData.PropertyCount];
        foreach (PanelAttributeShowConfig row in config.GetDevelopPropList())
            if (IsFightProperty(row.Indexes)) values[row.Indexes] = row.Default;
        return values;
    }

    /// <summary>Returns whether fights use a property. Tables may contain others.</summary>
    private static bool IsFightProperty(int property) => property is > 0 and < FighterData.PropertyCount;

    /// <summary>
    /// Fills in what depends on the place. Note that Stance receives the position within the
    /// stance, not the stance's ID.
    /// </summary>
    private FighterData CreateAtStancePosition(int stanceId, int position, string? readyTurns)
    {
        // Null if the place isn't found. The skewing is then 0, and the parsers below receive
        // null.
        FormationCoordinateConfig? place = config.FormationCoordinateConfigs.Value?[stanceId]?.GetValueOrDefault(position);
        // The first number is the row and the second one the column. Both are read below, so two
        // are requested even if there's no place.
        int[] square = CellParser.ParseInts(place?.Coordinate, count: 2);
        bool hasOwnTurns = !string.IsNullOrEmpty(readyTurns);
        // Own turns replace the place's turns completely; the two lists aren't merged. An empty
        // text counts as having none. "2|3" stands for two entries, 2 and 3.
        int[] turns = CellParser.ParseInts(hasOwnTurns ? readyTurns : place?.ReadyTurns, '|');
        // If no turns are found in either source, the list becomes [1], so a fighter created here
        // has at least one entry.
        return new FighterData
        {
            Stance = position,
            Row = square[0],
            Column = square[1],
            Skewing = place?.PositionSkewing ?? 0,
            StrikeColumns = CellParser.ParseInts(place?.SufferAttackRange, '|'),
            ReadyTurns = turns.Length == 0 ? [1] : turns,
        };
    }
}
