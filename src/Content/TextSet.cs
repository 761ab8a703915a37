using System.Text;

namespace VelkGame.Content;

/// <summary>The texts of all languages, each combined from several files. Missing translations fall back to English.</summary>
public sealed class TextSet
{
    private const int MaxListedKeys = 10;

    private readonly Dictionary<string, string> _textsByLanguage = [];
    private readonly HashSet<string> _englishKeys;

    public TextSet(string folder, List<string> problems)
    {
        Dictionary<string, HashSet<string>> keysByLanguage = [];
        foreach (string languageFolder in Directory.EnumerateDirectories(folder))
        {
            string language = Path.GetFileName(languageFolder);
            IEnumerable<string> files = Directory.EnumerateFiles(languageFolder, "*.txt").Order(StringComparer.Ordinal);
            string texts = string.Concat(files.Select(File.ReadAllText));
            _textsByLanguage[language] = texts;
            keysByLanguage[language] = ReadKeys(language, texts, problems);
        }

        _englishKeys = keysByLanguage[LanguageFile.Default];
        foreach ((string language, HashSet<string> keys) in keysByLanguage)
        {
            problems.AddRange(keys.Except(_englishKeys).Select(key => $"{language}: {key} has no English text"));
            ListMissingTranslations(language, keys);
        }
    }

    /// <summary>One message for each language with missing translations.</summary>
    public List<string> MissingTranslations { get; } = [];

    public bool HasText(string key) => _englishKeys.Contains(key);

    /// <summary>Returns a key's text in every language that has one.</summary>
    public IEnumerable<string> GetTranslations(string key) =>
        from texts in _textsByLanguage.Values
        from line in LanguageFile.Read(texts)
        where line.Key == key
        select line.Text;

    /// <summary>
    /// Returns a text file for each language. It contains the English texts, followed by the translations that replace them.
    /// </summary>
    public IEnumerable<(string Resource, byte[] Content)> GetFiles()
    {
        string english = _textsByLanguage[LanguageFile.Default];
        foreach ((string language, string texts) in _textsByLanguage)
        {
            string content = texts == english ? english : english + texts;
            yield return ("Language/" + language, Encoding.UTF8.GetBytes(content));
        }
    }

    /// <summary>Returns the keys of a language's texts, and reports duplicates.</summary>
    private static HashSet<string> ReadKeys(string language, string texts, List<string> problems)
    {
        HashSet<string> keys = [];
        foreach ((string key, _) in LanguageFile.Read(texts))
        {
            bool isNew = keys.Add(key);
            if (!isNew) problems.Add($"{language}: {key} has two texts");
        }
        return keys;
    }

    private void ListMissingTranslations(string language, HashSet<string> translatedKeys)
    {
        string[] missing = [.. _englishKeys.Except(translatedKeys)];
        if (missing.Length == 0) return;

        string listedKeys = string.Join(", ", missing.Take(MaxListedKeys));
        MissingTranslations.Add($"{language} lacks texts ({missing.Length}): {listedKeys}");
    }
}
