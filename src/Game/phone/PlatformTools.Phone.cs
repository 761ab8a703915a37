namespace VelkGame;

// Features that only phones have: updates of the game data, and linked accounts. The login site's reply can contain data for them
// on any platform, so they exist on the desktop, too, but only tests use them.
public static partial class PlatformTools
{
    public static IPatchUpdater Updater { get; set; } = new NothingToUpdate();

    /// <summary>
    /// Signs the player in to a social network. The callback receives null if that fails. This is null if there's no social
    /// network.
    /// </summary>
    public static Action<Action<LinkedAccount?>>? SocialSignIn { get; set; }

    /// <summary>Signs the player in to the platform's game account, in the same way as <see cref="SocialSignIn"/>.</summary>
    public static Action<Action<LinkedAccount?>>? GameAccountSignIn { get; set; }

    /// <summary>Returns "WIFI" if the connection isn't metered.</summary>
    public static string NqGetNetworkType() => "WIFI";
}
