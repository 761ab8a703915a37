namespace VelkGame.LocalServer;

// Translates texts into the player's language, for example those in the player's mail.
public sealed partial class GameSession
{
    private readonly Dictionary<string, string> _texts = [];
    private string? _textsLanguage;

    /// <summary>The player's language, as a tag such as "de-DE".</summary>
    public string Language { get; set; } = LanguageFile.Default;

    /// <summary>Returns a text in the player's language.</summary>
    public string Localize(string key)
    {
        if (_textsLanguage != Language) LoadTexts();
        return _texts.GetValueOrDefault(key, key);
    }

    private void LoadTexts()
    {
        string file = Read(Language) ?? Read(LanguageFile.Default)!;
        foreach ((string key, string text) in LanguageFile.Read(file)) _texts[key] = text;
        _textsLanguage = Language;

        static string? Read(string language) => ResourcesLoader.ReadText("Language/" + language);
    }
}
