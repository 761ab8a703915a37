namespace VelkGame;

/// <summary>A hero of the player's team.</summary>
public sealed class HeroData(FightModelBase fight, FighterData data) : Role(fight, data, Camp.Red)
{
    public float GetStartTime => ActiveSkill?.StartTime ?? 0;

    /// <summary>Time from the tap until the hero's skill hits, in seconds.</summary>
    public float GetAtkTime => GetStartTime + (ActiveSkill?.FlightTime ?? 0);

    protected override void StartRecover() => Recover();
}
