using System.Numerics;

namespace VelkGame;

/// <summary>A soldier on its way from a cleared item to a monster, and its energy on the way to its hero.</summary>
public sealed class SoldierData
{
    public const float createTime = 0.3f;
    public const float soldierMoveSpeed = 1200;
    public const float eneryMoveTimes = 0.75f;

    public required EMSoldierType currSoldierType { get; init; }
    public required EMElementColor currColor { get; init; }

    /// <summary>The square that it starts from.</summary>
    public required string key { get; init; }
    public required Vector2 localPos { get; init; }

    /// <summary>The hero it fights for; none when the team has no hero of its color.</summary>
    public HeroData? hero { get; init; }

    /// <summary>Its target; without one it vanishes above the board.</summary>
    public MonsterData? monsterData { get; init; }

    /// <summary>One soldier of each row of a clear sounds, and one orb of energy.</summary>
    public bool isPlayAtkSound { get; init; }
    public bool isPlayEnergySound { get; init; }

    public int SoldierId => hero is { data.SoldierId: > 0 } ? hero.data.SoldierId : FightUtil.GetDefaultSoldier(currColor);
    public Vector2 movePos => new(localPos.X, monsterData is null ? FightUtil.MissHeight : monsterData.localPos.Y + 50);
    public float GetAtkTime => (movePos.Y - localPos.Y) / soldierMoveSpeed;
}
