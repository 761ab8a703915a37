namespace VelkGame;

/// <summary>
/// A hero, opponent or monster at the start of a fight. Its values already include all bonuses from outside of the fight.
/// </summary>
public sealed record FighterData
{
    public const int PropertyCount = 43;

    public int Uid { get; init; }
    public int RoleId { get; init; }
    public string ModelName { get; init; } = "";

    /// <summary>Size of the model, in ten-thousandths of the original size.</summary>
    public int AvatarScale { get; init; } = 10000;

    /// <summary>Duration of the death animation, in seconds. Monsters aren't revived before it ends.</summary>
    public float DieTime { get; init; }

    public int Element { get; init; }
    public int Gender { get; init; }
    public int Profession { get; init; }

    /// <summary>Value of each <see cref="FightPropertyType"/> without buffs.</summary>
    public float[] Properties { get; init; } = new float[PropertyCount];

    /// <summary>
    /// Current and maximum hit points, if they differ from the Life property. A Titan keeps its injuries between fights.
    /// </summary>
    public (float Current, float Max)? HitPoints { get; init; }

    public int NormalAttack { get; init; }
    public int ActiveSkill { get; init; }
    public int ActiveSkillLevel { get; init; } = 1;
    public IReadOnlyList<int> PassiveSkills { get; init; } = [];

    /// <summary>Position in the stance, starting at 1. It determines the row (0 is in front) and the column.</summary>
    public int Stance { get; init; }
    public int Row { get; init; }
    public int Column { get; init; }

    /// <summary>-1 or 1 to shift the fighter half a square to the left or right; 0 otherwise.</summary>
    public int Skewing { get; init; }

    /// <summary>Columns of the board whose soldiers can hit this fighter.</summary>
    public IReadOnlyList<int> StrikeColumns { get; init; } = [];

    /// <summary>Rounds between normal attacks. Each value is used once, except for the last one, which repeats.</summary>
    public IReadOnlyList<int> ReadyTurns { get; init; } = [1];

    /// <summary>0 for monsters that never use skills, 1 for normal monsters, 2 for bosses and the heroes of opponents.</summary>
    public int Grade { get; init; } = 2;
    public int Wave { get; init; } = 1;

    /// <summary>Item ID of the soldier that accompanies the hero; 0 for the default soldier of its color.</summary>
    public int SoldierId { get; init; }

    /// <summary>Buffs that the fighter starts with, such as those of the arena building.</summary>
    public IReadOnlyList<int> EntryBuffs { get; init; } = [];
}
