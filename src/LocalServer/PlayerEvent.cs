namespace VelkGame.LocalServer;

/// <summary>
/// Events that missions, activities and other features react to. Each event is reported with a subject and an amount, whose
/// meaning depends on the event.
/// </summary>
public enum PlayerEvent
{
    /// <summary>
    /// The player has logged in for the first time on a day. The subject is the number of days since the previous login, or 0 on
    /// the player's first day.
    /// </summary>
    DailyLogin,

    /// <summary>
    /// A building has been constructed or upgraded. The subject is the building's type, and the amount is its new level.
    /// </summary>
    BuildingCompleted,

    /// <summary>A technology has been researched. The subject is the technology's ID, and the amount is its new level.</summary>
    Researched,

    /// <summary>
    /// The player has collected food or ore from buildings. The subject is the currency, and the amount is how much was
    /// collected.
    /// </summary>
    ResourceCollected,

    /// <summary>
    /// The player has collected a soldier or hero fragments from a camp. The subject is the item's ID, and the amount is the
    /// number of units that missions count for it.
    /// </summary>
    Trained,

    /// <summary>
    /// The player has exchanged resources at the market. The subject is the resource that the player received, and the amount is
    /// how much of it.
    /// </summary>
    Traded,

    /// <summary>The player has listened to a song on the Skald Stage until the end.</summary>
    SongHeard,

    /// <summary>The player has shortened a job with hourglasses. The amount is the number of minutes saved.</summary>
    SpedUp,

    /// <summary>The player has received a new hero. The subject is the hero's ID.</summary>
    HeroObtained,

    /// <summary>A hero has gained levels. The subject is the hero's ID, and the amount is the number of levels gained.</summary>
    HeroLeveledUp,

    /// <summary>A hero has been promoted. The subject is the hero's ID, and the amount is the new quality.</summary>
    HeroPromoted,
    /// <summary>A hero has gained a star. The subject is the hero's ID, and the amount is the new number of stars.</summary>
    HeroStarAdded,
    HeroSkillUpgraded,

    /// <summary>The player has put equipment on a hero. The subject is the item's ID.</summary>
    Equipped,
    DraugLeveledUp,
    DraugRinsed,

    /// <summary>
    /// A soldier has been leveled up. The subject is the ID of the kind of soldier, and the amount is the new level.
    /// </summary>
    SoldierLeveledUp,
    /// <summary>
    /// A soldier has gained a star. The subject is the ID of the kind of soldier, and the amount is the new number of stars.
    /// </summary>
    SoldierStarAdded,

    /// <summary>
    /// The player has won a fight in the campaign. The subject is the dungeon's ID, and the amount is the node's number.
    /// </summary>
    NodeWon,

    /// <summary>
    /// The player has swept a node of the campaign. The subject is the dungeon's ID, and the amount is the number of sweeps.
    /// </summary>
    Swept,

    /// <summary>The player has won a fight in a daily trial. The subject is the trial's type.</summary>
    TrialWon,

    /// <summary>The player has fought in the arena. The subject is 1 after a victory and 0 after a defeat.</summary>
    ArenaFought,

    /// <summary>The player has reached a higher grade in the arena. The subject is the new grade.</summary>
    ArenaGradeReached,

    /// <summary>
    /// The player has drawn cards in the lucky draw. The subject is the pool, and the amount is the number of cards.
    /// </summary>
    CardsDrawn,

    /// <summary>
    /// The player has bought something in the shop. The subject is the shop tab, and the amount is the number of purchases.
    /// </summary>
    ItemBought,

    /// <summary>The player has spent a currency. The subject is the currency, and the amount is how much was spent.</summary>
    CurrencySpent,

    /// <summary>
    /// Something has happened in the player's alliance. The subject is the <see cref="AllianceMessage"/>, and the amount is the
    /// ID of the player that the message is about.
    /// </summary>
    AllianceNews,

    /// <summary>The player has helped other members of the alliance. The amount is the number of help requests.</summary>
    Helped,

    /// <summary>
    /// The player has fought the alliance's Titan. The subject is the Titan's level, and the amount is the damage.
    /// </summary>
    TitanFought,

    /// <summary>
    /// The player has completed a daily mission, or claimed the reward for another mission. The subject is the mission's type.
    /// </summary>
    MissionCompleted,
    PlayerLeveledUp,
    VipLevelReached,
}

/// <summary>A reported event.</summary>
/// <param name="Subject">
/// What the event is about, as described in <see cref="PlayerEvent"/>; 0 if there's nothing to name.
/// </param>
/// <param name="Amount">How much or how often something happened, or the level that was reached.</param>
public sealed record PlayerEventData(PlayerEvent Event, int Subject, int Amount);

public sealed partial class GameSession
{
    internal RuleBook? Rules { get; set; }

    /// <summary>Turns a new player into one who has played for a number of days. For developers.</summary>
    public void SimulateProgress(int days) => Rules?.SimulateProgress(this, days);

    /// <summary>
    /// Reports an event to all listeners that were registered with <see cref="RuleBook.OnPlayerEvent"/>. Report each event in one
    /// place only.
    /// </summary>
    public void Report(PlayerEvent playerEvent, int subject = 0, int amount = 1) =>
        Rules?.RaisePlayerEvent(this, new PlayerEventData(playerEvent, subject, amount));
}
