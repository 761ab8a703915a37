namespace VelkGame;

/// <summary>
/// The format of the text files: lines of key=text. Blanks and double quotes around both and semicolons at the line's end are
/// dropped, backslash and n is a line break, and lines without a key are skipped.
/// </summary>
public static class LanguageFile
{
    /// <summary>The language that has every text.</summary>
    public const string Default = "en-US";

    public static IEnumerable<(string Key, string Text)> Read(string file)
    {
        foreach (string line in file.Split(['\r', '\n'], StringSplitOptions.RemoveEmptyEntries))
        {
            int equals = line.IndexOf('=');
            if (equals <= 0) continue;
            string entry = line.TrimEnd(';');
            yield return (entry[..equals].Trim('"', ' '), entry[(equals + 1)..].Trim('"', ' ').Replace("\\n", "\n"));
        }
    }
}
