namespace VelkGame;

/// <summary>A row of the skill table with its targets and buffs parsed.</summary>
public sealed class SkillKind
{
    public SkillKind(RoleSkillListConfig config, IReadOnlyDictionary<int, BuffKind> buffs)
    {
        Config = config;
        Range = string.IsNullOrEmpty(config.TargetRange) ? 4 : CellParser.ParseInt(config.TargetRange);
        int[] choice = CellParser.ParseInts(config.TargetType, 4);
        Choice = (choice[0], choice[1], choice[2], choice[3]);
        foreach (string item in CellParser.Split(config.BuffList, '|'))
        {
            string[] fields = item.Split(';');
            if (!buffs.TryGetValue(CellParser.ParseInt(fields[0]), out BuffKind? buff)) continue;
            (fields.Length > 1 && fields[1] == "1" ? BuffsAfter : BuffsBefore).Add(buff);
        }
    }

    public RoleSkillListConfig Config { get; }

    /// <summary>The fighters that the skill can target, as in <see cref="TargetSelector.GetFightersInRange"/>.</summary>
    public int Range { get; }
    public bool AimsAtEnemies => Range >= 4;
    public (int Kind, int B, int C, int D) Choice { get; }
    public List<BuffKind> BuffsBefore { get; } = [];
    public List<BuffKind> BuffsAfter { get; } = [];

    public float StartTime => Config.StartTime / 10000f;
    public float ActionTime => Config.ActionTime / 10000f;
    public float FlightTime => Config.FlightTime / 10000f;

    public float GetDamage(int level, float attack)
    {
        float steps = Config.LevelSpan == 0 ? 0 : Config.UpHurtRatio * (level / Config.LevelSpan);
        float ratio = (Config.BaseHurtRatio + steps) * attack;
        float value = Config.BaseHurtValue + Config.UpHurtValue * level;
        return Math.Max(0, MathF.Ceiling(ratio + value));
    }
}
