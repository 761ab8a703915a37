namespace VelkGame;

/// <summary>Lets the game pause a fight, for example while the scene loads or during a tutorial step.</summary>
public interface IFightGates
{
    /// <summary>
    /// Pauses the fight until <paramref name="resume"/> is called. By default, the fight continues immediately.
    /// </summary>
    /// <param name="wave">Number of the next wave or, at the end of a wave, of the wave that has just ended.</param>
    void PauseAt(FightPoint point, int wave, Action resume) => resume();
}

/// <summary>The points at which a fight can be paused.</summary>
public enum FightPoint
{
    /// <summary>The scene has to be loaded.</summary>
    Scene,

    /// <summary>Everything has loaded, and the first wave is about to arrive.</summary>
    AfterLoad,

    /// <summary>The models of the next wave have to be loaded.</summary>
    WaveModels,
    WaveStart,
    WaveEnd,
    HeroesDead,
    BeforeResult,
}
