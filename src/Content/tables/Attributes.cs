/*
 * Fills the attribute panel table with one row per fighter attribute, keyed by 0 and the
 * attribute's enum number. Write makes a flat run of calls to two local functions: AddPercentage
 * only fixes the Divide format and passes its arguments on to AddAttribute, which builds the row.
 * Nothing is kept between calls, so a row depends just on its own arguments.
 */
using static VelkGame.FightPropertyType;

namespace VelkGame.Content;

/// <summary>
/// Attributes of fighters: their initial values, how they're displayed, and how much they add to a hero's power.
/// </summary>
static class AttributeTables
{
    // Percentages are stored in hundredths of a percent.
    private const int HundredPercent = 10000;

    public static void Write(TableSet tables)
    {
        AddAttribute(Attack, "attack", EMPropertyValueType.Default, start: 0, power: 1);
        AddAttribute(Defense, "defence", EMPropertyValueType.Default, start: 0, power: 1);
        AddAttribute(Life, "life", EMPropertyValueType.Default, start: 0, power: 0.1f);
        // Walks the enum by number, so every value between the two bounds gets a row. A member
        // inserted between them in the enum is picked up here with these settings.
        for (FightPropertyType type = ToAllHarmStrength; type <= ToSkillHarmStrength; type++)
            AddAttribute(type, "damage-up", EMPropertyValueType.MinusDivide, HundredPercent);
        // The weight is negative because a lower value is better here: taking 1% less damage is
        // 100 units less, which at -0.05 each counts as 5 more power.
        for (FightPropertyType type = BearAllHarmStrength; type <= BearSkillHarmStrength; type++)
            AddAttribute(type, "damage-down", EMPropertyValueType.MinusDivide, HundredPercent, power: -0.05f);
        AddPercentage(Crit, "critical");
        AddPercentage(AntiCrit, "resistance");
        // Starts at 15000, which is 150%.
        AddPercentage(CritStrength, "critical", HundredPercent + HundredPercent / 2);
        AddPercentage(Block, "block");
        AddPercentage(AntiBlock, "resistance");
        AddPercentage(BlockStrength, "block", HundredPercent / 4);
        AddAttribute(NormalEnergyGatherStrength, "energy", EMPropertyValueType.Default, start: 100, power: 5);
        // Stored in hundredths of a percent, unlike the plain points above, hence the much smaller
        // weight: 100 units at 0.002 make 0.2 power per percentage point.
        AddAttribute(MissrEnergyGatherStrength, "energy", EMPropertyValueType.MinusDivide, HundredPercent, power: 0.002f);
        AddPercentage(EnergyRoundRecover, "energy");
        AddPercentage(ControlStrength, "control");
        AddPercentage(AntiControlStrength, "resistance");
        AddPercentage(EffectHitStrength, "control");
        AddPercentage(AntiEffectHitStrength, "resistance");
        AddPercentage(DrainLifeStrength, "healing");
        AddPercentage(ReboundStrength, "damage-up");
        AddPercentage(HealingStrength, "healing");
        AddPercentage(ByDrainHp, "healing", power: -0.05f);

        // The default weight applies to a stored unit, so one percentage point, or 100 units,
        // counts as 5 power.
        void AddPercentage(FightPropertyType type, string picture, float start = 0, float power = 0.05f) =>
            AddAttribute(type, picture, EMPropertyValueType.Divide, start, power);

        void AddAttribute(FightPropertyType type, string picture, EMPropertyValueType format, float start, float power = 0.05f)
        {
            // Relies on enum order: anything numbered up to Life stays visible, while the rest
            // appear only when they differ from their start value.
            bool isAlwaysShown = type <= Life;
            tables.Add(
                new PanelAttributeShowConfig
                {
                    Type = 0,
                    Indexes = (int)type,
                    Name = $"Attribute{(int)type:000000}",
                    Icon = "attribute-" + picture,
                    ShowPriority = (int)type,
                    ShowMode = (int)(isAlwaysShown ? EMPropertyShowType.AlwaysShow : EMPropertyShowType.ShowWhenNotDefault),
                    ValueMode = (int)format,
                    Default = start,
                    Fighting = power,
                    AddShowMode = format == EMPropertyValueType.Default ? 0 : 1,
                },
                0, (int)type);
        }
    }
}
