using static VelkGame.FightPropertyType;

namespace VelkGame.Content;

/// <summary>
/// Attributes of fighters: their initial values, how they're displayed, and how much they add to a hero's power.
/// </summary>
static class AttributeTables
{
    // Percentages are stored in hundredths of a percent.
    private const int Whole = 10000;

    public static void Write(TableSet t)
    {
        Add(Attack, "attack", EMPropertyValueType.Default, 0, power: 1);
        Add(Defense, "defence", EMPropertyValueType.Default, 0, power: 1);
        Add(Life, "life", EMPropertyValueType.Default, 0, power: 0.1f);
        for (FightPropertyType type = ToAllHarmStrength; type <= ToSkillHarmStrength; type++)
            Add(type, "damage-up", EMPropertyValueType.MinusDivide, Whole);
        for (FightPropertyType type = BearAllHarmStrength; type <= BearSkillHarmStrength; type++)
            Add(type, "damage-down", EMPropertyValueType.MinusDivide, Whole, power: -0.05f);
        Share(Crit, "critical");
        Share(AntiCrit, "resistance");
        Share(CritStrength, "critical", Whole + Whole / 2);
        Share(Block, "block");
        Share(AntiBlock, "resistance");
        Share(BlockStrength, "block", Whole / 4);
        Add(NormalEnergyGatherStrength, "energy", EMPropertyValueType.Default, 100, power: 5);
        Add(MissrEnergyGatherStrength, "energy", EMPropertyValueType.MinusDivide, Whole);
        Share(EnergyRoundRecover, "energy");
        Share(ControlStrength, "control");
        Share(AntiControlStrength, "resistance");
        Share(EffectHitStrength, "control");
        Share(AntiEffectHitStrength, "resistance");
        Share(DrainLifeStrength, "healing");
        Share(ReboundStrength, "damage-up");
        Share(HealingStrength, "healing");
        Share(ByDrainHp, "healing", power: -0.05f);

        void Share(FightPropertyType type, string picture, float start = 0, float power = 0.05f) =>
            Add(type, picture, EMPropertyValueType.Divide, start, power);

        void Add(FightPropertyType type, string picture, EMPropertyValueType shown, float start, float power = 0.05f)
        {
            bool always = type <= Life;
            t.Add(
                new PanelAttributeShowConfig
                {
                    Type = 0, Indexes = (int)type, Name = $"Attribute{(int)type:000000}", Icon = "attribute-" + picture,
                    ShowPriority = (int)type,
                    ShowMode = (int)(always ? EMPropertyShowType.AlwaysShow : EMPropertyShowType.ShowWhenNotDefault),
                    ValueMode = (int)shown, Default = start, Fighting = power,
                    AddShowMode = shown == EMPropertyValueType.Default ? 0 : 1,
                },
                0, (int)type);
        }
    }
}
