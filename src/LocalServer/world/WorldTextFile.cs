namespace VelkGame.LocalServer;

/// <summary>A text in all supported languages.</summary>
public sealed record LocalizedText(string English, string German)
{
    /// <param name="language">A language tag, such as "de-DE".</param>
    public string In(string language) => language.StartsWith("de") ? German : English;
}

/// <summary>
/// Reads a file from <c>content/world</c>. It contains lists, whose names are in [brackets]. The parts of a line are separated by
/// vertical bars, and lines that begin with # are comments.
/// </summary>
public sealed class WorldTextFile
{
    private readonly Dictionary<string, List<string[]>> _lists = [];

    public WorldTextFile(string file)
    {
        using var reader = new StreamReader(typeof(WorldTextFile).Assembly.GetManifestResourceStream(file)!);
        List<string[]> list = [];
        while (reader.ReadLine() is { } line)
        {
            if (line.StartsWith('['))
            {
                list = [];
                _lists[line.Trim('[', ']', ' ')] = list;
            }
            else if (line.Length > 0 && line[0] != '#')
            {
                list.Add(line.Split(" | "));
            }
        }
    }

    public IReadOnlyList<string[]> this[string list] => _lists[list];
}
