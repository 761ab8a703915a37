using System.Numerics;

namespace VelkGame;

/// <summary>A soldier that runs from a cleared item to a monster and gives energy to its hero.</summary>
public sealed class SoldierData
{
    public const float createTime = 0.3f;
    public const float soldierMoveSpeed = 1200;
    public const float eneryMoveTimes = 0.75f;

    public required EMSoldierType currSoldierType { get; init; }
    public required EMElementColor currColor { get; init; }

    /// <summary>The square where the soldier starts.</summary>
    public required string key { get; init; }
    public required Vector2 localPos { get; init; }

    /// <summary>The hero that the soldier belongs to; null if the team has no hero of its color.</summary>
    public HeroData? hero { get; init; }

    /// <summary>The monster to attack; null if there's none. In that case, the soldier disappears above the board.</summary>
    public MonsterData? monsterData { get; init; }

    /// <summary>Whether to play the attack sound. Only one soldier from each row of a clear does.</summary>
    public bool isPlayAtkSound { get; init; }

    /// <summary>Whether to play the energy sound. Only the first soldier of a clear does.</summary>
    public bool isPlayEnergySound { get; init; }

    public int SoldierId => hero is { data.SoldierId: > 0 } ? hero.data.SoldierId : FightUtil.GetDefaultSoldier(currColor);
    public Vector2 movePos => new(localPos.X, monsterData is null ? FightUtil.MissHeight : monsterData.localPos.Y + 50);
    public float GetAtkTime => (movePos.Y - localPos.Y) / soldierMoveSpeed;
}
