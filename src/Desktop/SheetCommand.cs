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
        for (int i = 0; i < arguments.Length; i++)
        {
            if (!arguments[i].StartsWith("--")) names.Add(arguments[i]);
            else if (i + 1 < arguments.Length) options.Add((arguments[i], arguments[++i]));
        }
        string GetOption(string name, string other) =>
            options.FindLast(option => option.Name == name) is { Value: { } value } ? value : other;

        Drafts.LoadLayouts();
        LayoutPackages.Register();
        using var app = new HeadlessApp();
        app.App.Store.SetInt(PlayerPrefsKey.UseSystemLanguage, 0);
        app.App.Store.SetString(PlayerPrefsKey.Language, GetOption("--language", LocalizationManager.DEFAULT_LANGUAGE));
        LocalizationManager.Instance.Init();
        Drafts.LoadTexts();
        int rows = int.Parse(GetOption("--rows", "4"), CultureInfo.InvariantCulture);
        double time = double.Parse(GetOption("--time", "1"), CultureInfo.InvariantCulture);
        float scale = float.Parse(GetOption("--scale", names.Count > 1 ? "1" : "0.5"), CultureInfo.InvariantCulture);
        string output = Path.GetFullPath(GetOption("--out", names.Count > 0 ? "sheet.png" : "sheets"));
        if (names.Count == 0) Directory.CreateDirectory(output);
        foreach (string package in names.Count > 0 ? names[..1] : [.. Layouts.Packages])
        {
            IEnumerable<string> chosen = names.Count > 1 ? names[1..] : Layouts.GetComponentNames(package);
            List<Component> components = package == "art" ? ArtSamples.Create(names[1..]) : CreateComponents(package, chosen, options, rows);
            app.Step(time);
            if (components.Count > 0) Save(components, scale, names.Count > 0 ? output : Path.Combine(output, package + ".png"));
            else if (names.Count > 0)
            {
                Console.Error.WriteLine($"There is no component {string.Join(' ', names)}.");
                Console.Error.WriteLine($"Packages: {string.Join(' ', Layouts.Packages)}");
                return 1;
            }
            foreach (Component component in components) component.Dispose();
        }
        return 0;
    }

    private static List<Component> CreateComponents(string package, IEnumerable<string> names, List<(string Name, string Value)> options,
        int rows)
    {
        var components = new List<Component>();
        foreach (string name in names)
        {
            if (Layouts.Create(package, name) is not { } component) continue;
            component.Name = name;
            foreach ((string option, string value) in options)
            {
                string[] parts = value.Split('=', 2);
                if (option == "--page" && component.Controller(parts[0]) is { } controller) controller.SelectedPage = parts[1];
                if (option == "--text" && component.Find(parts[0]) is { } text) text.Text = parts[1];
                if (option == "--icon" && component.Find(parts[0]) is { } image) image.Icon = parts[1];
            }
            App.Current.Root.Add(component);
            Sheet.AddSampleRows(component, rows);
            components.Add(component);
        }
        return components;
    }

    private static void Save(List<Component> components, float scale, string file)
    {
        using SKImage image = Sheet.Draw(components, scale);
        using SKData data = image.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(file, data.ToArray());
        Console.WriteLine($"{components.Count} components in {file}");
    }
}
