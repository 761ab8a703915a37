using VelkGame.Engine;

namespace VelkGame.Desktop;

/// <summary>Reads layouts and texts directly from the content folder, so that previews show changes without a build.</summary>
internal static class Drafts
{
    private static readonly string? contentFolder = FindContent();

    public static void LoadLayouts()
    {
        if (contentFolder != null) Layouts.UseDrafts(Path.Combine(contentFolder, "ui"));
    }

    /// <summary>Replaces the texts from the last build with those in the content folder, for the current language.</summary>
    public static void LoadTexts()
    {
        if (contentFolder == null) return;

        LocalizationManager manager = LocalizationManager.Instance;
        string[] languages = [LocalizationManager.DEFAULT_LANGUAGE, manager.CurrentLanguage];
        foreach (string language in languages.Distinct())
        {
            string folder = Path.Combine(contentFolder, "text", language);
            if (!Directory.Exists(folder)) continue;

            IEnumerable<string> texts = Directory.EnumerateFiles(folder, "*.txt").Select(File.ReadAllText);
            manager.OnLanguageLoaded(string.Concat(texts));
        }
    }

    private static string? FindContent()
    {
        for (DirectoryInfo? folder = new(AppContext.BaseDirectory); folder != null; folder = folder.Parent)
        {
            bool isRoot = File.Exists(Path.Combine(folder.FullName, "VelkGame.slnx"));
            if (isRoot) return Path.Combine(folder.FullName, "content");
        }
        return null;
    }
}
