namespace VelkGame.Content;

/// <summary>The attributes of fighters: where they start, how they are shown and what they add to a hero's power.</summary>
static class AttributeTables
{
    // A share of 1 is stored as 10000.
    private const int Whole = 10000;

    public static void Write(TableSet t)
    {
        Add(FightPropertyType.Attack, "attack", EMPropertyValueType.Default, 0, power: 1);
        Add(FightPropertyType.Defense, "defence", EMPropertyValueType.Default, 0, power: 1);
        Add(FightPropertyType.Life, "life", EMPropertyValueType.Default, 0, power: 0.1f);
        for (FightPropertyType type = FightPropertyType.ToAllHarmStrength; type <= FightPropertyType.ToSkillHarmStrength; type++)
            Add(type, "damage-up", EMPropertyValueType.MinusDivide, Whole);
        for (FightPropertyType type = FightPropertyType.BearAllHarmStrength; type <= FightPropertyType.BearSkillHarmStrength; type++)
            Add(type, "damage-down", EMPropertyValueType.MinusDivide, Whole, power: -0.05f);
        Share(FightPropertyType.Crit, "critical");
        Share(FightPropertyType.AntiCrit, "resistance");
        Share(FightPropertyType.CritStrength, "critical", Whole + Whole / 2);
        Share(FightPropertyType.Block, "block");
        Share(FightPropertyType.AntiBlock, "resistance");
        Share(FightPropertyType.BlockStrength, "block", Whole / 4);
        Add(FightPropertyType.NormalEnergyGatherStrength, "energy", EMPropertyValueType.Default, 100, power: 5);
        Add(FightPropertyType.MissrEnergyGatherStrength, "energy", EMPropertyValueType.MinusDivide, Whole);
        Share(FightPropertyType.EnergyRoundRecover, "energy");
        Share(FightPropertyType.ControlStrength, "control");
        Share(FightPropertyType.AntiControlStrength, "resistance");
        Share(FightPropertyType.EffectHitStrength, "control");
        Share(FightPropertyType.AntiEffectHitStrength, "resistance");
        Share(FightPropertyType.DrainLifeStrength, "healing");
        Share(FightPropertyType.ReboundStrength, "damage-up");
        Share(FightPropertyType.HealingStrength, "healing");
        Share(FightPropertyType.ByDrainHp, "healing", power: -0.05f);

        void Share(FightPropertyType type, string picture, float start = 0, float power = 0.05f) =>
            Add(type, picture, EMPropertyValueType.Divide, start, power);

        void Add(FightPropertyType type, string picture, EMPropertyValueType shown, float start, float power = 0.05f)
        {
            bool always = type <= FightPropertyType.Life;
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
