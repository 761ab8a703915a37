namespace VelkGame.LocalServer;

/// <summary>What can happen to a player that others want to know of.</summary>
public enum Deed
{
    /// <summary>The player came to play on a new day: after how many; 0 on the first one.</summary>
    CameBack,

    /// <summary>A building stands: its type; the amount is its level.</summary>
    BuildingGrew,

    /// <summary>A technology was learned: its number; the amount is its level.</summary>
    Researched,

    /// <summary>Food or ore was collected: the currency.</summary>
    Collected,

    /// <summary>A camp handed over soldiers or fragments of a hero: the item; the amount is how many soldiers or calls.</summary>
    Trained,

    /// <summary>The market gave a resource: which one.</summary>
    Traded,

    /// <summary>A song at the skald's stage was heard to its end.</summary>
    SongHeard,

    /// <summary>Hourglasses sped up a job, by minutes.</summary>
    SpedUp,

    /// <summary>A hero joined: his role.</summary>
    HeroJoined,

    /// <summary>A hero gained levels: his role; the amount is how many.</summary>
    HeroLevel,

    /// <summary>A hero reached a quality or star: his role; the amount is what he has now.</summary>
    HeroQuality,
    HeroStar,
    HeroSkill,

    /// <summary>A hero put on a piece of equipment: the item.</summary>
    Equipped,
    DraugLevel,
    DraugRinsed,

    /// <summary>A soldier reached a level or star: his kind; the amount is what he has now.</summary>
    SoldierLevel,
    SoldierStar,

    /// <summary>A campaign fight was won: the dungeon; the amount is the node's number.</summary>
    NodeWon,

    /// <summary>Nodes were swept: the dungeon.</summary>
    Swept,

    /// <summary>A stage of the daily challenges was won: its type.</summary>
    DailyWon,

    /// <summary>The player fought in the arena: 1 for a victory, 0 for a defeat.</summary>
    ArenaFought,

    /// <summary>The player reached a grade of the arena.</summary>
    ArenaGrade,

    /// <summary>Cards were drawn: the pool.</summary>
    Drawn,

    /// <summary>Something was bought in a shop: the shop.</summary>
    Bought,

    /// <summary>A currency was spent: which one.</summary>
    Spent,

    /// <summary>Something changed in the alliance: the number of its message, and whom it is about.</summary>
    AllianceNews,

    /// <summary>The player helped others of the alliance.</summary>
    Helped,

    /// <summary>The player fought the Titan: his level; the amount is the damage.</summary>
    TitanFought,

    /// <summary>A mission was done: its kind.</summary>
    MissionDone,
    PlayerLevel,
    VipLevel,
}

/// <summary>One thing that happened.</summary>
/// <param name="Subject">Whom or what it concerns, as the kind says; 0 for none.</param>
/// <param name="Amount">How many, or the level that was reached.</param>
public sealed record Happening(Deed Deed, int Subject, int Amount);

public sealed partial class GameSession
{
    internal RuleBook? Rules { get; set; }

    /// <summary>Makes of a new player one who has played for so many days. For developers.</summary>
    public void Grow(int days) => Rules?.Grow(this, days);

    /// <summary>
    /// Tells that something happened. The rule in which it happens says so once; missions, the story, activities and the
    /// others listen with <see cref="RuleBook.Listen"/>.
    /// </summary>
    public void Report(Deed deed, int subject = 0, int amount = 1) => Rules?.Tell(this, new Happening(deed, subject, amount));
}
