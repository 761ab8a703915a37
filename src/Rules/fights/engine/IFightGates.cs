namespace VelkGame;

/// <summary>Where a fight may have to wait for something outside: a screen that loads, or a step of the tutorial.</summary>
public interface IFightGates
{
    /// <summary>The fight goes on once <paramref name="resume"/> is called; by default at once.</summary>
    /// <param name="wave">The wave that comes, or the one that was fought.</param>
    void Hold(FightPoint point, int wave, Action resume) => resume();
}

/// <summary>The points at which a fight can be held.</summary>
public enum FightPoint
{
    /// <summary>The scene is to be built.</summary>
    Scene,

    /// <summary>Everything is loaded; the first wave comes next.</summary>
    AfterLoad,

    /// <summary>The models of the next wave are to be loaded.</summary>
    WaveModels,
    WaveStart,
    WaveEnd,
    HeroesDead,
    BeforeResult,
}
