using System.Text.RegularExpressions;

namespace VelkGame.Engine;

/// <summary>What can be read from a name when there is nothing else to go by.</summary>
internal static partial class ArtNames
{
    /// <summary>"MemberHeadIcon2" speaks of "member", "head" and "icon".</summary>
    public static IEnumerable<string> WordsOf(string name) => Words().Matches(name).Select(word => word.Value.ToLowerInvariant());

    /// <summary>A number made from a text, the same in every run.</summary>
    public static uint Hash(string text)
    {
        uint hash = 2166136261;
        foreach (char c in text) hash = (hash ^ c) * 16777619;
        return hash;
    }

    /// <summary>The lines "name = value" of a file, without its comments.</summary>
    public static IEnumerable<(string Name, string Value)> ReadLines(string file)
    {
        foreach (string line in File.ReadLines(file))
        {
            int equals = line.IndexOf('=');
            if (equals > 0 && !line.StartsWith('#')) yield return (line[..equals].Trim(), line[(equals + 1)..].Trim());
        }
    }

    [GeneratedRegex("[A-Z]?[a-z]+|[A-Z]+(?![a-z])")]
    private static partial Regex Words();
}
