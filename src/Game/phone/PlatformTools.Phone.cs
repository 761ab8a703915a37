namespace VelkGame;

// The doors of this folder. The login site serves phones too, and may tell any client to fetch game data, or which accounts lead
// to its player; a desktop has all data and no such accounts, so only tests put something behind these doors.
public static partial class PlatformTools
{
    public static IPatchUpdater Updater { get; set; } = new NothingToUpdate();

    /// <summary>
    /// Signs the player in at the social network, and answers null without an account; null where there is no such network.
    /// </summary>
    public static Action<Action<LinkedAccount?>>? SocialSignIn { get; set; }

    /// <summary>The same for the platform's own game accounts.</summary>
    public static Action<Action<LinkedAccount?>>? GameAccountSignIn { get; set; }

    /// <summary>"WIFI" for a connection that costs nothing by the megabyte.</summary>
    public static string NqGetNetworkType() => "WIFI";
}
