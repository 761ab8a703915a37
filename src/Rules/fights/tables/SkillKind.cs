namespace VelkGame;

/// <summary>A skill: a row of the skill table with its target and buff lists read once.</summary>
public sealed class SkillKind
{
    public SkillKind(RoleSkillListConfig config, IReadOnlyDictionary<int, BuffKind> buffs)
    {
        Config = config;
        Range = string.IsNullOrEmpty(config.TargetRange) ? 4 : CellParser.Int(config.TargetRange);
        int[] choice = CellParser.ParseInts(config.TargetType, 4);
        Choice = (choice[0], choice[1], choice[2], choice[3]);
        foreach (string item in CellParser.Split(config.BuffList, '|'))
        {
            string[] fields = item.Split(';');
            if (!buffs.TryGetValue(CellParser.Int(fields[0]), out BuffKind? buff)) continue;
            (fields.Length > 1 && fields[1] == "1" ? BuffsAfter : BuffsBefore).Add(buff);
        }
    }

    public RoleSkillListConfig Config { get; }

    /// <summary>Whom the skill may aim at, and how it chooses among them.</summary>
    public int Range { get; }
    public bool AimsAtEnemies => Range >= 4;
    public (int Kind, int B, int C, int D) Choice { get; }
    public List<BuffKind> BuffsBefore { get; } = [];
    public List<BuffKind> BuffsAfter { get; } = [];

    public float StartTime => Config.StartTime / 10000f;
    public float ActionTime => Config.ActionTime / 10000f;
    public float FlightTime => Config.FlightTime / 10000f;

    public float Damage(int level, float attack)
    {
        float steps = Config.LevelSpan == 0 ? 0 : Config.UpHurtRatio * (level / Config.LevelSpan);
        float ratio = (Config.BaseHurtRatio + steps) * attack;
        float value = Config.BaseHurtValue + Config.UpHurtValue * level;
        return Math.Max(0, MathF.Ceiling(ratio + value));
    }
}
