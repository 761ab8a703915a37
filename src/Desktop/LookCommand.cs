using System.Globalization;
using VelkGame.Engine;
using VelkGame.UI;

namespace VelkGame.Desktop;

/// <summary>
/// Draws screens of the real game to PNG files without opening a window: "look SCREEN --out FILE". docs/layouts.md describes all
/// steps and options.
/// </summary>
internal static class LookCommand
{
    private static readonly string[] languages = [LocalizationManager.DEFAULT_LANGUAGE, "de-DE"];
    private static readonly TimeSpan replyTimeout = TimeSpan.FromSeconds(5);

    public static int Run(string[] arguments)
    {
        var options = new Dictionary<string, string>
        {
            ["--player"] = "",
            ["--language"] = "",
            ["--size"] = "750x1334",
            ["--all"] = "",
        };
        var steps = new List<(string Name, string Value)>();
        string? incompleteArgument = ParseArguments(arguments, options, steps);
        if (incompleteArgument != null) return ReportError($"{incompleteArgument} needs a value");

        string player = options["--player"];
        if (player != "" && !SamplePlayer.Names.Contains(player))
            return ReportError($"Players: {string.Join(' ', SamplePlayer.Names)}");

        string[] screens = [.. steps.Where(step => step.Name == "").Select(step => step.Value)];
        if (!ScreenTour.CheckScreenNames(screens)) return 1;

        Drafts.LoadLayouts();
        bool isTour = options["--all"] != "";
        if (isTour) return TakeTourScreenshots(screens, options);

        string language = options["--language"];
        return RunGame(
            player == "" ? "new" : player,
            language == "" ? LocalizationManager.DEFAULT_LANGUAGE : language,
            options["--size"],
            (game, takeScreenshot) => game.RunSteps(steps, takeScreenshot));
    }

    /// <summary>Splits the command line into options and steps. A step without a name opens the screen in its value.</summary>
    /// <returns>The argument whose value is missing, or null.</returns>
    private static string? ParseArguments(
        string[] arguments, Dictionary<string, string> options, List<(string Name, string Value)> steps)
    {
        var remaining = new Queue<string>(arguments);
        while (remaining.TryDequeue(out string? argument))
        {
            bool isScreen = !argument.StartsWith("--");
            if (isScreen)
            {
                steps.Add(("", argument));
                continue;
            }
            if (!remaining.TryDequeue(out string? value)) return argument;

            if (options.ContainsKey(argument)) options[argument] = value;
            else steps.Add((argument, value));
        }
        return null;
    }

    /// <summary>
    /// Draws the screens for all sample players in all languages, unless the options select a player or a language.
    /// </summary>
    private static int TakeTourScreenshots(string[] screens, Dictionary<string, string> options)
    {
        string[] players = options["--player"] == "" ? SamplePlayer.Names : [options["--player"]];
        string[] tourLanguages = options["--language"] == "" ? languages : [options["--language"]];
        foreach (string player in players)
        {
            foreach (string language in tourLanguages)
            {
                string folder = Path.Combine(options["--all"], $"{player}-{language}");
                int exitCode = RunGame(player, language, options["--size"], (game, takeScreenshot) =>
                {
                    game.VisitScreens(screens, name => takeScreenshot(Path.Combine(folder, name + ".png")));
                    return true;
                });
                if (exitCode != 0) return exitCode;
            }
        }
        return 0;
    }

    /// <param name="visit">Visits the screens. Its second argument saves a screenshot to the given file.</param>
    private static int RunGame(string player, string language, string size, Func<GuidedGame, Action<string>, bool> visit)
    {
        float[] sides = [.. size.Split('x').Select(side => float.Parse(side, CultureInfo.InvariantCulture))];
        (float width, float height) = (sides[0], sides[1]);
        float scale = Math.Min(width / App.CanvasWidth, height / App.CanvasHeight);

        using var app = new HeadlessApp();
        using var game = new GuidedGame(app.App, Step, (x, y) => app.Click(x, y));
        bool isSuccessful = game.Start(player, language) && visit(game, SaveScreenshot);
        return isSuccessful ? 0 : 1;

        void Step()
        {
            app.Step();
            // Before game time continues, wait until the server has replied and the first layouts have been loaded. Both can take
            // longer on a busy computer.
            SpinWait.SpinUntil(
                () => !NetworkManager.Instance.MustWaitForServer && ProLoadPrefabMgr.Instance.ProLoadBasePrefabIsAllReady,
                replyTimeout);
        }

        void SaveScreenshot(string file)
        {
            app.SaveScreenshot(file, scale);
            Console.WriteLine(Path.GetFullPath(file));
        }
    }

    private static int ReportError(string message)
    {
        Console.Error.WriteLine(message);
        return 1;
    }
}
