namespace VelkGame;

// Game data updates and linked accounts, which players only need on phones. The login site's reply can contain data for both on
// any platform, so the desktop version includes them, but only tests use them.
public static partial class PlatformTools
{
    public static IPatchUpdater Updater { get; set; } = new NothingToUpdate();

    /// <summary>
    /// Signs the player in to a social network. The callback receives the account, or null if the sign-in failed. The property
    /// itself is null if no social network is available.
    /// </summary>
    public static Action<Action<LinkedAccount?>>? SocialSignIn { get; set; }

    /// <summary>Signs the player in to the platform's game account, in the same way as <see cref="SocialSignIn"/>.</summary>
    public static Action<Action<LinkedAccount?>>? GameAccountSignIn { get; set; }

    /// <summary>
    /// Returns the type of network. A computer's connection always counts as Wi-Fi, so downloads aren't restricted.
    /// </summary>
    public static string NqGetNetworkType() => "WIFI";
}
