namespace VelkGame;

/// <summary>
/// Reads language files, which consist of lines such as key=text. Spaces and double quotes around keys and texts are removed, as
/// are semicolons at the end of a line. A backslash followed by an n becomes a line break. Lines without a key are skipped.
/// </summary>
public static class LanguageFile
{
    /// <summary>The default language. It's the only one that's guaranteed to have all texts.</summary>
    public const string Default = "en-US";

    /// <summary>Reads the texts from lines such as <c>"key" = "text";</c>.</summary>
    public static IEnumerable<(string Key, string Text)> Read(string file)
    {
        foreach (string line in file.Split(['\r', '\n'], StringSplitOptions.RemoveEmptyEntries))
        {
            int equals = line.IndexOf('=');
            if (equals <= 0) continue;

            string entry = line.TrimEnd(';');
            string key = entry[..equals].Trim('"', ' ');
            string text = entry[(equals + 1)..].Trim('"', ' ').Replace("\\n", "\n");
            yield return (key, text);
        }
    }
}
