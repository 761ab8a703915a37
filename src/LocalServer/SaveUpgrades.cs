using System.Text.Json;
using System.Text.Json.Nodes;

namespace VelkGame.LocalServer;

/// <summary>
/// Converts saved games of earlier versions. If you rename or restructure a part of <see cref="PlayerSave"/>, add a step at the
/// end. New and removed parts don't need one.
/// </summary>
public static class SaveUpgrades
{
    /// <summary>The first step converts version 1 to 2.</summary>
    private static readonly Action<JsonObject>[] Steps = [];

    public static int LatestVersion => 1 + Steps.Length;

    public static byte[] UpgradeToLatestVersion(byte[] content) => UpgradeToLatestVersion(content, Steps);

    /// <summary>
    /// Converts a saved game to the latest version. Throws an <see cref="InvalidDataException"/> if a newer version of the game
    /// wrote the file, because saving it again would lose data.
    /// </summary>
    public static byte[] UpgradeToLatestVersion(byte[] content, Action<JsonObject>[] steps)
    {
        if (JsonNode.Parse(content) is not JsonObject player) throw new JsonException("The file doesn't contain a player");

        int latestVersion = steps.Length + 1;
        // The earliest saved games don't contain a version.
        int version = (int?)player[nameof(PlayerSave.Version)] ?? 1;
        if (version > latestVersion) throw new InvalidDataException($"The player was saved by version {version}");
        if (version == latestVersion) return content;

        // The first step converts version 1 to 2.
        foreach (Action<JsonObject> step in steps[(version - 1)..]) step(player);
        player[nameof(PlayerSave.Version)] = latestVersion;
        return JsonSerializer.SerializeToUtf8Bytes(player);
    }
}
