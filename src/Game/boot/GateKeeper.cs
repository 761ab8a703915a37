using System.Globalization;

namespace VelkGame;

/// <summary>What the client knows of its web side and of its own versions.</summary>
public static partial class GateKeeper
{
    /// <summary>Version of the application: three numbers separated by dots.</summary>
    public static string AppVersion { get; set; } = "";

    /// <summary>Version of the installed game data.</summary>
    public static string GameVersion { get; set; } = "";

    public static int APP_HD_VALUE { get; set; }

    public static string GAME_VERSION => GameVersion;
    public static int GAME_HD => APP_HD_VALUE;

    /// <summary>
    /// Whether the first <paramref name="length"/> parts of a version are newer. Versions with different numbers of parts,
    /// too few parts or parts that are no numbers can't be compared and never are.
    /// </summary>
    public static bool IsNewVersion(string newVer, string oldVer, int length)
    {
        string[] newParts = newVer.Split('.'), oldParts = oldVer.Split('.');
        if (newParts.Length != oldParts.Length || newParts.Length < length) return false;
        int order = 0;
        for (int i = 0; i < length; i++)
        {
            if (!int.TryParse(newParts[i], CultureInfo.InvariantCulture, out int newPart) ||
                !int.TryParse(oldParts[i], CultureInfo.InvariantCulture, out int oldPart))
            {
                Debug.LogError($"Versions \"{newVer}\" and \"{oldVer}\" can't be compared");
                return false;
            }
            if (order == 0) order = newPart.CompareTo(oldPart);
        }
        return order > 0;
    }
}
