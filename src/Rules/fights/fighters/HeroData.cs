namespace VelkGame;

/// <summary>A hero of the player's team.</summary>
public sealed class HeroData(FightModelBase fight, FighterData data) : Role(fight, data, Camp.Red)
{
    public float GetStartTime => ActiveSkill?.StartTime ?? 0;

    /// <summary>Seconds from the tap to the hit of the hero's skill.</summary>
    public float GetAtkTime => GetStartTime + (ActiveSkill?.FlightTime ?? 0);

    protected override void StartRecover() => Recover();
}
