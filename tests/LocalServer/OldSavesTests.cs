using System.Text.Json.Nodes;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

/// <summary>
/// Checks that players who were saved by earlier versions of the game can still be loaded. When the format of saved games
/// changes, add a file and keep the others as they are.
/// </summary>
[Collection("Game")]
public sealed class OldSavesTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("velkgame-").FullName;

    private string SavePath => Path.Combine(_folder, "player.json");

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Theory]
    [InlineData("version-1.json")]
    public void Old_saved_game_loads_without_losing_data(string save)
    {
        byte[] oldContent = ReadSave(save);
        File.WriteAllBytes(SavePath, oldContent);
        JsonNode? newContent = null;
        new SaveFile(SavePath).Load(player => newContent = JsonNode.Parse(SaveFile.Serialize(player)));
        Assert.Empty(FindDifferences(JsonNode.Parse(SaveUpgrades.UpgradeToLatestVersion(oldContent)), newContent, ""));

        using BootedGame game = new BootedGame(_folder).WaitUntilPlayable();
        Assert.Equal(("Astrid", 60), (PlayerContext.UserBase.Nickname, PlayerContext.UserBase.Level));
        Assert.Equal(20, PlayerGame.Roster.GetHeroData().Count);
        Assert.Equal(20, PlayerContext.Instance.cityData.m_MainCastleData!.m_Level);
    }

    [Fact]
    public void Saved_game_with_an_invalid_value_can_still_be_played()
    {
        JsonNode player = JsonNode.Parse(ReadSave("version-1.json"))!;
        player["Arena"]!["BestCups"] = -5;
        File.WriteAllText(SavePath, player.ToString());
        using BootedGame game = new BootedGame(_folder).WaitUntilPlayable();
        Assert.Equal("Astrid", PlayerContext.UserBase.Nickname);
    }

    private static byte[] ReadSave(string name) =>
        File.ReadAllBytes(Path.Combine(AppContext.BaseDirectory, "LocalServer", "saves", name));

    /// <summary>Returns the paths of all values that are missing or different in the new version.</summary>
    private static IEnumerable<string> FindDifferences(JsonNode? oldNode, JsonNode? newNode, string path)
    {
        if (oldNode is JsonObject oldObject)
        {
            return oldObject.SelectMany(
                property => FindDifferences(property.Value, (newNode as JsonObject)?[property.Key], $"{path}/{property.Key}"));
        }
        if (oldNode is JsonArray oldArray)
        {
            return oldArray.SelectMany(
                (entry, i) => FindDifferences(entry, (newNode as JsonArray)?.ElementAtOrDefault(i), $"{path}/{i}"));
        }
        return JsonNode.DeepEquals(oldNode, newNode) ? [] : [path];
    }
}
