namespace VelkGame;

/// <summary>The red points of the main screen.</summary>
public enum MainScreenBadge
{
    Story, Missions, Alliance, Bag, Heroes, Mail, Player, Vip, FiveDays, LuckyDraw, Events, Arena, Offers,
}

/// <summary>The Titan that the player's alliance fights.</summary>
/// <param name="RoleId">Which monster it is.</param>
/// <param name="EndTime">When it leaves, in seconds of the server's clock.</param>
public sealed record TitanVisit(int RoleId, long EndTime);

/// <summary>
/// What the features tell the main screen. Each sets its own part where it subscribes to its replies, and raises its event when
/// that changes; what nobody has set stays away from the screen.
/// </summary>
public sealed class MainScreenContent
{
    private readonly Dictionary<MainScreenBadge, Func<bool>> _redPoints = [];

    /// <summary>Tells whether a red point shows.</summary>
    public Func<bool> this[MainScreenBadge point]
    {
        get => _redPoints.GetValueOrDefault(point) ?? (() => false);
        set => _redPoints[point] = value;
    }

    /// <summary>The title of the story's chapter, and how far the player is in it.</summary>
    public Func<(string Title, string Progress)> Chapter { get; set; } = () => default;

    /// <summary>
    /// The last lines of the chat, the newest last; what players typed in them is <see cref="Markup.Escape"/>.
    /// </summary>
    public Func<IReadOnlyList<string>> ChatLines { get; set; } = () => [];

    /// <summary>When the new players' five days end, in seconds of the server's clock.</summary>
    public Func<long> FiveDaysEnd { get; set; } = () => 0;

    /// <summary>The player's score in the missions.</summary>
    public Func<int> MissionScore { get; set; } = () => 0;

    /// <summary>Others of the alliance ask for help.</summary>
    public Func<bool> IsHelpWanted { get; set; } = () => false;

    /// <summary>Helps all who ask.</summary>
    public Action HelpMembers { get; set; } = () => { };

    /// <summary>The Titan while it is there and alive.</summary>
    public Func<TitanVisit?> Titan { get; set; } = () => null;

    /// <summary>Asks the server about the Titan, because its time is over.</summary>
    public Action ReloadTitan { get; set; } = () => { };
}
