using System.Diagnostics.CodeAnalysis;

namespace VelkGame;

/// <summary>Says a text in the player's language.</summary>
public static class Localization
{
    [return: NotNullIfNotNull(nameof(key))]
    public static string? Localize(string? key) => LocalizationManager.Instance.GetString(key);

    /// <summary>With values in its places {0}, {1} and so on.</summary>
    public static string Localize(string key, params object?[] values) => LocalizationManager.Instance.Format(key, values);
}
