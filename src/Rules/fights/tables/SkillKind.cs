namespace VelkGame;

/// <summary>A parsed row of the skill table, with its targets and buffs.</summary>
public sealed class SkillKind
{
    public SkillKind(RoleSkillListConfig config, IReadOnlyDictionary<int, BuffKind> buffs)
    {
        Config = config;
        Range = string.IsNullOrEmpty(config.TargetRange) ? (int)Buff_MouObj.EnemyAll : CellParser.ParseInt(config.TargetRange);
        int[] choice = CellParser.ParseInts(config.TargetType, 4);
        Choice = (TargetChoice)choice[0];
        ChoiceParameters = choice[1..];

        foreach (string item in CellParser.SplitCell(config.BuffList, '|'))
        {
            string[] fields = item.Split(';');
            if (!buffs.TryGetValue(CellParser.ParseInt(fields[0]), out BuffKind? buff)) continue;

            bool isAfter = fields.Length > 1 && fields[1] == "1";
            if (isAfter) BuffsAfter.Add(buff);
            else BuffsBefore.Add(buff);
        }
    }

    public RoleSkillListConfig Config { get; }

    /// <summary>The fighters that the skill can target, as in <see cref="TargetSelector.GetTargetGroup"/>.</summary>
    public int Range { get; }
    public bool AimsAtEnemies => Range >= (int)Buff_MouObj.EnemyAll;

    /// <summary>How the skill selects its targets among the fighters of its target group.</summary>
    public TargetChoice Choice { get; }

    /// <summary>Three numbers whose meaning depends on <see cref="Choice"/>.</summary>
    public int[] ChoiceParameters { get; }

    public List<BuffKind> BuffsBefore { get; } = [];
    public List<BuffKind> BuffsAfter { get; } = [];

    public float StartTime => Config.StartTime / 10000f;
    public float ActionTime => Config.ActionTime / 10000f;
    public float FlightTime => Config.FlightTime / 10000f;

    public float GetDamage(int level, float attack)
    {
        float levelRatio = Config.LevelSpan == 0 ? 0 : Config.UpHurtRatio * (level / Config.LevelSpan);
        float relativeDamage = (Config.BaseHurtRatio + levelRatio) * attack;
        float fixedDamage = Config.BaseHurtValue + Config.UpHurtValue * level;
        return Math.Max(0, MathF.Ceiling(relativeDamage + fixedDamage));
    }
}

/// <summary>How a skill selects its targets among the fighters of its target group.</summary>
public enum TargetChoice
{
    One = 0,
    All = 1,

    /// <summary>One fighter and those around it, who only take part of the damage.</summary>
    Area = 2,

    /// <summary>A certain number of random fighters.</summary>
    Random = 3,

    /// <summary>The same as <see cref="All"/>.</summary>
    Everyone = 4,

    /// <summary>
    /// The fighters with the lowest or highest hit points, compared either as numbers or as shares of their maximum.
    /// </summary>
    ByHitPoints = 5,
}
