using System.Diagnostics.CodeAnalysis;
using System.Globalization;

namespace VelkGame;

/// <summary>
/// Provides all texts in the player's language. That's the device's language, unless the player has selected a different one. A
/// new selection only takes effect after a restart.
/// </summary>
public sealed class LocalizationManager : Singleton<LocalizationManager>
{
    public const string DEFAULT_LANGUAGE = LanguageFile.Default;

    /// <summary>The supported languages by ID.</summary>
    public readonly IReadOnlyDictionary<int, string> Languages = new Dictionary<int, string>
    {
        [1] = "ar-AE", [2] = "ms-MY", [7] = "cs-CZ", [8] = "da-DK", [9] = "nl-NL", [10] = DEFAULT_LANGUAGE, [12] = "fp-PH",
        [14] = "fr-FR", [15] = "de-DE", [17] = "he-IL", [20] = "id-ID", [21] = "it-IT", [22] = "ja-JP", [23] = "ko-KR",
        [26] = "nb-NO", [27] = "pl-PL", [28] = "pt-BR", [29] = "ro-MO", [30] = "ru-RU", [34] = "es-ES", [35] = "sv-SE",
        [36] = "th-TH", [37] = "tr-TR", [39] = "vi-VN", [40] = "zh-CN", [41] = "zh-TW",
    };

    private readonly Dictionary<string, string> _texts = [];

    /// <summary>Makes all text on the screen go through <see cref="GetString"/>.</summary>
    public LocalizationManager() => Text.Translate = GetString;

    public bool useSystemLanguage { get; private set; } = true;
    public string systemLanguage { get; private set; } = DEFAULT_LANGUAGE;
    public string userLanguage { get; private set; } = DEFAULT_LANGUAGE;

    public string CurrentLanguage => useSystemLanguage ? systemLanguage : userLanguage;

    /// <summary>Determines the player's language and loads its texts. If they're missing, English is used.</summary>
    public void Init()
    {
        KeyValueStore store = App.Current.Store;
        useSystemLanguage = store.GetInt(PlayerPrefsKey.UseSystemLanguage, 1) == 1;
        systemLanguage = GetSystemLanguage();
        userLanguage = store.GetString(PlayerPrefsKey.Language, DEFAULT_LANGUAGE);
        if (LoadTexts()) return;

        systemLanguage = userLanguage = DEFAULT_LANGUAGE;
        LoadTexts();
    }

    public override void Destroy()
    {
        Text.Translate = text => text;
        CultureInfo.DefaultThreadCurrentCulture = null;
        base.Destroy();
    }

    /// <summary>Returns the text for a key, or the key itself if it has no text.</summary>
    [return: NotNullIfNotNull(nameof(key))]
    public string? GetString(string? key) => key == null ? null : _texts.GetValueOrDefault(key, key);

    /// <summary>
    /// Returns a text with values instead of the placeholders {0}, {1} and so on. If one of them has no value, all placeholders
    /// remain.
    /// </summary>
    public string Format(string key, params object?[] values)
    {
        string text = GetString(key);
        try
        {
            return string.Format(text, values);
        }
        catch (FormatException)
        {
            Debug.LogError($"The text of {key} doesn't fit {values.Length} values: {text}");
            return text;
        }
    }

    public bool HasKey(string? key) => key != null && _texts.ContainsKey(key);

    /// <summary>
    /// Returns the supported language that's closest to the device's: the same language and region, the same language in another
    /// region, or the default language.
    /// </summary>
    public string GetSystemLanguage()
    {
        string device = App.Current.Host.SystemLanguage;
        string deviceLanguage = device.Split('-')[0];
        string? exactMatch = Languages.Values.FirstOrDefault(code => code.Equals(device, StringComparison.OrdinalIgnoreCase));
        string? sameLanguage = Languages.Values.FirstOrDefault(code => code.Split('-')[0] == deviceLanguage);
        return exactMatch ?? sameLanguage ?? DEFAULT_LANGUAGE;
    }

    /// <summary>Adds the texts from a language file. Returns false if it's empty.</summary>
    public bool OnLanguageLoaded(string? text)
    {
        if (string.IsNullOrEmpty(text))
        {
            Debug.LogError("OnLanguageLoaded Faild");
            return false;
        }
        foreach ((string key, string value) in LanguageFile.Read(text)) _texts[key] = value;
        Debug.Log($"Language {CurrentLanguage} Inited. Num:{_texts.Count}");
        return true;
    }

    private bool LoadTexts()
    {
        _texts.Clear();
        string? texts = ResourcesLoader.ReadText("Language/" + CurrentLanguage);
        bool isLoaded = OnLanguageLoaded(texts);
        if (isLoaded) CultureInfo.DefaultThreadCurrentCulture = CreateCulture();
        return isLoaded;
    }

    /// <summary>
    /// Returns number formats with the language's decimal separator. This only affects what players see, because data is read and
    /// written in the same way for all languages.
    /// </summary>
    private CultureInfo CreateCulture()
    {
        var culture = (CultureInfo)CultureInfo.InvariantCulture.Clone();
        culture.NumberFormat.NumberDecimalSeparator = _texts.GetValueOrDefault(Texts.NumberPoint, ".");
        return culture;
    }
}
