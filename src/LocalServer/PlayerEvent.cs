namespace VelkGame.LocalServer;

/// <summary>
/// Events that missions, activities and other features react to. The comments name the subject and the amount that are reported
/// with them.
/// </summary>
public enum PlayerEvent
{
    /// <summary>First login of a day. Subject: days since the previous one; 0 on the player's first day.</summary>
    DailyLogin,

    /// <summary>Construction or upgrade of a building. Subject: building type. Amount: the new level.</summary>
    BuildingCompleted,

    /// <summary>Subject: technology. Amount: the new level.</summary>
    Researched,

    /// <summary>Food or ore collected from a building. Subject: currency.</summary>
    ResourceCollected,

    /// <summary>Soldiers or hero fragments collected from a camp. Subject: item. Amount: number of soldiers or calls.</summary>
    Trained,

    /// <summary>Exchange at the market. Subject: the resource that the player received.</summary>
    Traded,

    /// <summary>A song on the Skald Stage that the player listened to until the end.</summary>
    SongHeard,

    /// <summary>Use of hourglasses. Amount: minutes saved.</summary>
    SpedUp,

    /// <summary>Subject: hero.</summary>
    HeroObtained,

    /// <summary>Subject: hero. Amount: levels gained.</summary>
    HeroLeveledUp,

    /// <summary>Subject: hero. Amount: the new quality.</summary>
    HeroPromoted,
    /// <summary>Subject: hero. Amount: the new number of stars.</summary>
    HeroStarAdded,
    HeroSkillUpgraded,

    /// <summary>Subject: the item that was put on a hero.</summary>
    Equipped,
    DraugLeveledUp,
    DraugRinsed,

    /// <summary>Subject: soldier. Amount: the new level.</summary>
    SoldierLeveledUp,
    /// <summary>Subject: soldier. Amount: the new number of stars.</summary>
    SoldierStarAdded,

    /// <summary>Victory in the campaign. Subject: dungeon. Amount: number of the node.</summary>
    NodeWon,

    /// <summary>Subject: dungeon.</summary>
    Swept,

    /// <summary>Victory in a daily trial. Subject: type of the trial.</summary>
    TrialWon,

    /// <summary>Subject: 1 for a victory, 0 for a defeat.</summary>
    ArenaFought,

    /// <summary>Subject: the new grade.</summary>
    ArenaGradeReached,

    /// <summary>Subject: pool of the lucky draw.</summary>
    CardsDrawn,

    /// <summary>Subject: shop.</summary>
    ItemBought,

    /// <summary>Subject: currency.</summary>
    CurrencySpent,

    /// <summary>Change in the alliance. Subject: the <see cref="AllianceMessage"/>. Amount: the player that it's about.</summary>
    AllianceNews,

    /// <summary>Help for other members of the alliance.</summary>
    Helped,

    /// <summary>Subject: level of the Titan. Amount: damage.</summary>
    TitanFought,

    /// <summary>Subject: kind of the mission.</summary>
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
