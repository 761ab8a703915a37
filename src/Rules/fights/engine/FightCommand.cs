namespace VelkGame;

/// <summary>An input to a fight. The same seed and commands always give the same fight.</summary>
public readonly record struct FightCommand(FightCommandKind Kind, string Key = "", string Key2 = "", int Value = 0);

public enum FightCommandKind
{
    ItemClick,
    ItemDown,
    HeroClick,
    SelectMonster,
    Resurgence,
    KillAllHero,
    AutoMode,
    PauseCombo,

    /// <summary>Resumes the fight after a pause. <see cref="FightCommand.Value"/> is the number of that pause.</summary>
    Resume,
}
