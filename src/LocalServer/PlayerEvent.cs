namespace VelkGame.LocalServer;

/// <summary>What can happen to a player that others want to know of.</summary>
public enum PlayerEvent
{
    /// <summary>The player came to play on a new day: after how many; 0 on the first one.</summary>
    DailyLogin,

    /// <summary>A building stands: its type; the amount is its level.</summary>
    BuildingCompleted,

    /// <summary>A technology was learned: its number; the amount is its level.</summary>
    Researched,

    /// <summary>Food or ore was collected: the currency.</summary>
    ResourceCollected,

    /// <summary>A camp handed over soldiers or fragments of a hero: the item; the amount is how many soldiers or calls.</summary>
    Trained,

    /// <summary>The market gave a resource: which one.</summary>
    Traded,

    /// <summary>A song at the skald's stage was heard to its end.</summary>
    SongHeard,

    /// <summary>Hourglasses sped up a job, by minutes.</summary>
    SpedUp,

    /// <summary>A hero joined: his role.</summary>
    HeroObtained,

    /// <summary>A hero gained levels: his role; the amount is how many.</summary>
    HeroLeveledUp,

    /// <summary>A hero reached a quality or star: his role; the amount is what he has now.</summary>
    HeroPromoted,
    HeroStarAdded,
    HeroSkillUpgraded,

    /// <summary>A hero put on a piece of equipment: the item.</summary>
    Equipped,
    DraugLeveledUp,
    DraugRinsed,

    /// <summary>A soldier reached a level or star: his kind; the amount is what he has now.</summary>
    SoldierLeveledUp,
    SoldierStarAdded,

    /// <summary>A campaign fight was won: the dungeon; the amount is the node's number.</summary>
    NodeWon,

    /// <summary>Nodes were swept: the dungeon.</summary>
    Swept,

    /// <summary>A stage of the daily challenges was won: its type.</summary>
    TrialWon,

    /// <summary>The player fought in the arena: 1 for a victory, 0 for a defeat.</summary>
    ArenaFought,

    /// <summary>The player reached a grade of the arena.</summary>
    ArenaGradeReached,

    /// <summary>Cards were drawn: the pool.</summary>
    CardsDrawn,

    /// <summary>Something was bought in a shop: the shop.</summary>
    ItemBought,

    /// <summary>A currency was spent: which one.</summary>
    CurrencySpent,

    /// <summary>Something changed in the alliance: the number of its message, and whom it is about.</summary>
    AllianceNews,

    /// <summary>The player helped others of the alliance.</summary>
    Helped,

    /// <summary>The player fought the Titan: his level; the amount is the damage.</summary>
    TitanFought,

    /// <summary>A mission was done: its kind.</summary>
    MissionCompleted,
    PlayerLeveledUp,
    VipLevelReached,
}

/// <summary>One thing that happened.</summary>
/// <param name="Subject">Whom or what it concerns, as the kind says; 0 for none.</param>
/// <param name="Amount">How many, or the level that was reached.</param>
public sealed record PlayerEventData(PlayerEvent Event, int Subject, int Amount);

public sealed partial class GameSession
{
    internal RuleBook? Rules { get; set; }

    /// <summary>Makes of a new player one who has played for so many days. For developers.</summary>
    public void SimulateProgress(int days) => Rules?.SimulateProgress(this, days);

    /// <summary>
    /// Tells that something happened. The rule in which it happens says so once; missions, the story, activities and the
    /// others listen with <see cref="RuleBook.OnPlayerEvent"/>.
    /// </summary>
    public void Report(PlayerEvent playerEvent, int subject = 0, int amount = 1) =>
        Rules?.RaisePlayerEvent(this, new PlayerEventData(playerEvent, subject, amount));
}
