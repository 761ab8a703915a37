using System.Text.RegularExpressions;

namespace VelkGame.Engine;

/// <summary>Splits and hashes the names of pictures, figures and effects, and reads the files that list them.</summary>
internal static partial class ArtNames
{
    /// <summary>Splits a name into lowercase words. "MemberHeadIcon2" contains "member", "head" and "icon".</summary>
    public static IEnumerable<string> GetWords(string name) =>
        Words().Matches(name).Select(word => word.Value.ToLowerInvariant());

    /// <summary>Returns the FNV hash of a string. Unlike the hash codes of .NET, it's the same in every run.</summary>
    public static uint GetStableHash(string text)
    {
        uint hash = 2166136261;
        foreach (char c in text) hash = (hash ^ c) * 16777619;
        return hash;
    }

    /// <summary>Reads the "name = value" lines of a file. Lines that begin with # are comments.</summary>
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
