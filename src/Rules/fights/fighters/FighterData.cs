namespace VelkGame;

/// <summary>
/// A hero, an opponent or a monster as it enters a fight: what its owner's heroes, soldiers, team and city make of it, worked
/// out once, so that the fight asks nobody else.
/// </summary>
public sealed record FighterData
{
    public const int PropertyCount = 43;

    public int Uid { get; init; }
    public int RoleId { get; init; }
    public string ModelName { get; init; } = "";

    /// <summary>How large the model stands here, in ten-thousandths of its own size.</summary>
    public int AvatarScale { get; init; } = 10000;

    /// <summary>Seconds in which the model dies; a monster that comes back waits for it.</summary>
    public float DieTime { get; init; }

    public int Element { get; init; }
    public int Gender { get; init; }
    public int Profession { get; init; }

    /// <summary>The value of each <see cref="FightPropertyType"/> before buffs.</summary>
    public float[] Properties { get; init; } = new float[PropertyCount];

    /// <summary>
    /// Hit points and their maximum when they aren't the Life property: a Titan keeps its wounds between fights.
    /// </summary>
    public (float Current, float Max)? HitPoints { get; init; }

    public int NormalAttack { get; init; }
    public int ActiveSkill { get; init; }
    public int ActiveSkillLevel { get; init; } = 1;
    public IReadOnlyList<int> PassiveSkills { get; init; } = [];

    /// <summary>Place in the formation, from 1, and where that puts the fighter; row 0 is the front row.</summary>
    public int Stance { get; init; }
    public int Row { get; init; }
    public int Column { get; init; }

    /// <summary>-1, 0 or 1: half a square to the left or to the right.</summary>
    public int Skewing { get; init; }

    /// <summary>The board columns whose soldiers reach this fighter.</summary>
    public IReadOnlyList<int> StrikeColumns { get; init; } = [];

    /// <summary>Bouts between normal attacks, in turn; the last one repeats.</summary>
    public IReadOnlyList<int> ReadyTurns { get; init; } = [1];

    /// <summary>From 1 on a monster gathers energy and uses its skill; 2 is a boss.</summary>
    public int Grade { get; init; } = 2;
    public int Wave { get; init; } = 1;

    /// <summary>The item id of the soldier that fights beside the hero; 0 for the default one of its color.</summary>
    public int SoldierId { get; init; }

    /// <summary>Buffs that the fighter brings into this fight, such as those of the arena building.</summary>
    public IReadOnlyList<int> EntryBuffs { get; init; } = [];
}
