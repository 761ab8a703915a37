/*
 * Turns the words of the command into names and options, starts an app without a window and
 * renders components into PNG sheets. For each package, Run creates the components, lets the app's
 * time advance, draws them into one image and disposes of them. The app must exist before the
 * layout components, because they are added to its root, and it lives until the last sheet is
 * saved.
 */
using System.Globalization;
using SkiaSharp;
using VelkGame.Engine;

namespace VelkGame.Desktop;

/// <summary>
/// Draws layouts to PNG files, one for each package: "sheet [PACKAGE [COMPONENT…]]". "sheet art pictures" draws the game's art,
/// see <see cref="ArtSamples"/>. docs/layouts.md describes all options.
/// </summary>
internal static class SheetCommand
{
    public static int Run(string[] arguments)
    {
        var names = new List<string>();
        var options = new List<(string Name, string Value)>();
        ParseArguments(arguments, names, options);

        using HeadlessApp app = StartApp(GetOption("--language", LocalizationManager.DEFAULT_LANGUAGE));
        int rows = int.Parse(GetOption("--rows", "4"), CultureInfo.InvariantCulture);
        double seconds = double.Parse(GetOption("--time", "1"), CultureInfo.InvariantCulture);
        // Single components are drawn at full size and whole packages at half: "sheet art
        // pictures" has two names and gets 1, "sheet art" gets 0.5.
        float scale = float.Parse(GetOption("--scale", names.Count > 1 ? "1" : "0.5"), CultureInfo.InvariantCulture);

        bool drawsAllPackages = names.Count == 0;
        if (drawsAllPackages)
        {
            string folder = Path.GetFullPath(GetOption("--out", "sheets"));
            Directory.CreateDirectory(folder);
            // The result is ignored, so a package without components leaves no file and the run
            // still ends with 0.
            foreach (string package in Layouts.Packages) TryDraw(package, [], Path.Combine(folder, package + ".png"));
            return 0;
        }

        bool isDrawn = TryDraw(package: names[0], componentNames: names[1..], Path.GetFullPath(GetOption("--out", "sheet.png")));
        if (isDrawn) return 0;

        Console.Error.WriteLine($"There is no component {string.Join(' ', names)}.");
        Console.Error.WriteLine($"Packages: {string.Join(' ', Layouts.Packages)}");
        return 1;

        // The last use of an option wins, so "--rows 2 --rows 6" gives 6. Without a match,
        // FindLast returns a tuple whose Value is null, which selects the fallback.
        string GetOption(string name, string fallback) =>
            options.FindLast(option => option.Name == name) is { Value: { } value } ? value : fallback;

        bool TryDraw(string package, List<string> componentNames, string file)
        {
            List<Component> components = package == "art"
                ? ArtSamples.Create(componentNames)
                : CreateComponents(package, componentNames, options, rows);
            // Give transitions and effects some time to run.
            app.Step(seconds);
            if (components.Count == 0) return false;

            SaveSheet(components, scale, file);
            foreach (Component component in components) component.Dispose();
            return true;
        }
    }

    /// <summary>
    /// Names and options can be mixed. An option takes the next word as its value, even if that
    /// begins with "--"; an option at the very end has no value and is dropped.
    /// </summary>
    private static void ParseArguments(string[] arguments, List<string> names, List<(string Name, string Value)> options)
    {
        var remaining = new Queue<string>(arguments);
        while (remaining.TryDequeue(out string? argument))
        {
            bool isOption = argument.StartsWith("--");
            if (!isOption) names.Add(argument);
            else if (remaining.TryDequeue(out string? value)) options.Add((argument, value));
        }
    }

    private static HeadlessApp StartApp(string language)
    {
        Drafts.LoadLayouts();
        LayoutPackages.Register();
        var app = new HeadlessApp();
        // Both settings have to be in the store before Init sets up the localization.
        app.App.Store.SetInt(PlayerPrefsKey.UseSystemLanguage, 0);
        app.App.Store.SetString(PlayerPrefsKey.Language, language);
        LocalizationManager.Instance.Init();
        Drafts.LoadTexts();
        return app;
    }

    /// <param name="names">Names of the components; empty for all components of the package.</param>
    private static List<Component> CreateComponents(
        string package, List<string> names, List<(string Name, string Value)> options, int rows)
    {
        var components = new List<Component>();
        foreach (string name in names.Count > 0 ? names : Layouts.GetComponentNames(package))
        {
            // Unknown names are skipped, so one valid name is enough for a sheet.
            if (Layouts.Create(package, name) is not { } component) continue;

            component.Name = name;
            foreach ((string option, string value) in options) ApplyOption(component, option, value);
            App.Current.Root.Add(component);
            Sheet.AddSampleRows(component, rows);
            components.Add(component);
        }
        return components;
    }

    private static void ApplyOption(Component component, string option, string value)
    {
        // Only the first "=" splits, so "--text title=a=b" sets the text "a=b". Every component
        // gets all options: one without the named controller or child stays as it is, and options
        // such as --rows match no case.
        string[] parts = value.Split('=', 2);
        switch (option)
        {
            case "--page":
                component.FindController(parts[0])?.SelectedPage = parts[1];
                break;
            case "--text":
                component.Find(parts[0])?.Text = parts[1];
                break;
            case "--icon":
                component.Find(parts[0])?.Icon = parts[1];
                break;
        }
    }

    private static void SaveSheet(List<Component> components, float scale, string file)
    {
        using SKImage image = Sheet.Draw(components, scale);
        using SKData data = image.Encode(SKEncodedImageFormat.Png, 100);
        // Replaces an existing file. The folder must exist, since Run creates one only when it
        // draws all packages.
        File.WriteAllBytes(file, data.ToArray());
        Console.WriteLine($"{components.Count} components in {file}");
    }
}
