namespace VelkGame;

/// <summary>What reaches a fight from outside. Seed and logged commands give the same fight again.</summary>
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

    /// <summary>The gate with the number <see cref="FightCommand.Value"/> opened.</summary>
    Resume,
}
