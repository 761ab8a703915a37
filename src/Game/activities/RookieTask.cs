namespace VelkGame;

/// <summary>What a task of the first days counts; the first number of its goal.</summary>
public enum RookieTask
{
    PlayerLevel = 1,

    /// <summary>The level of the castle, which is always the highest in the city.</summary>
    CastleLevel = 2,
    BattlesWon = 3,
    HeroLevel = 4,
    HeroQuality = 5,
    HeroStar = 6,
    SoldiersTrained = 7,
    CardsDrawn = 8,
    TrialsWon = 9,
    ArenaFought = 10,
    ItemsWorn = 11,
    SecondsPlayed = 53,
}
