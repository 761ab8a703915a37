namespace VelkGame;

/// <summary>The notification badges on the main screen.</summary>
public enum MainScreenBadge
{
    Story, Missions, Alliance, Bag, Heroes, Mail, Player, Vip, FiveDays, LuckyDraw, Events, Arena, Offers,
}

/// <summary>The Titan that the player's alliance is fighting.</summary>
/// <param name="RoleId">ID of the monster.</param>
/// <param name="EndTime">When the Titan leaves, in server time.</param>
public sealed record TitanVisit(int RoleId, long EndTime);

/// <summary>
/// What the main screen shows about other features, such as badges and chat messages. Each feature sets its own part when it
/// subscribes to server messages. Parts that aren't set are hidden.
/// </summary>
public sealed class MainScreenContent
{
    private readonly Dictionary<MainScreenBadge, Func<bool>> _badges = [];

    /// <summary>Function that returns whether a badge is visible.</summary>
    public Func<bool> this[MainScreenBadge badge]
    {
        get => _badges.GetValueOrDefault(badge) ?? (() => false);
        set => _badges[badge] = value;
    }

    /// <summary>Title of the current story chapter, and the player's progress in it.</summary>
    public Func<(string Title, string Progress)> Chapter { get; set; } = () => default;

    /// <summary>
    /// The latest chat messages, from oldest to newest. Text that players have typed is escaped with <see cref="Markup.Escape"/>.
    /// </summary>
    public Func<IReadOnlyList<string>> ChatLines { get; set; } = () => [];

    /// <summary>End of the Five-Day Challenge, in server time.</summary>
    public Func<long> FiveDaysEnd { get; set; } = () => 0;

    /// <summary>The player's daily mission score.</summary>
    public Func<int> MissionScore { get; set; } = () => 0;

    /// <summary>Whether other members of the alliance need help.</summary>
    public Func<bool> IsHelpWanted { get; set; } = () => false;

    /// <summary>Helps all members who need it.</summary>
    public Action HelpMembers { get; set; } = () => { };

    /// <summary>The current Titan; null if there's none alive.</summary>
    public Func<TitanVisit?> Titan { get; set; } = () => null;

    /// <summary>Requests the Titan's state from the server again. Called when the time for fighting the Titan is over.</summary>
    public Action ReloadTitan { get; set; } = () => { };
}
