namespace VelkGame.LocalServer;

/// <summary>Words as somebody wrote them down in two languages.</summary>
public sealed record LocalizedText(string English, string German)
{
    /// <param name="language">A tag such as "de-DE".</param>
    public string In(string language) => language.StartsWith("de") ? German : English;
}

/// <summary>
/// A file of <c>content/world</c>: lists under names in [brackets], whose lines have parts between bars. # begins a remark.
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
            if (line.StartsWith('[')) _lists[line.Trim('[', ']', ' ')] = list = [];
            else if (line.Length > 0 && line[0] != '#') list.Add(line.Split(" | "));
        }
    }

    public IReadOnlyList<string[]> this[string list] => _lists[list];
}
