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

    /// <summary>Resumes the fight at the gate whose number is <see cref="FightCommand.Value"/>.</summary>
    Resume,
}
