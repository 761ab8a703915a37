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
            ["--player"] = "", ["--language"] = "", ["--size"] = "750x1334", ["--all"] = "",
        };
        var steps = new List<(string Name, string Value)>();
        for (int i = 0; i < arguments.Length; i++)
        {
            if (!arguments[i].StartsWith("--")) steps.Add(("", arguments[i]));
            else if (i + 1 == arguments.Length) return ReportError($"{arguments[i]} needs a value");
            else if (options.ContainsKey(arguments[i])) options[arguments[i]] = arguments[++i];
            else steps.Add((arguments[i], arguments[++i]));
        }
        (string player, string language, string folder) = (options["--player"], options["--language"], options["--all"]);
        if (player != "" && !SamplePlayer.Names.Contains(player))
            return ReportError($"Players: {string.Join(' ', SamplePlayer.Names)}");
        string[] screens = [.. steps.Where(step => step.Name == "").Select(step => step.Value)];
        if (!ScreenTour.CheckScreens(screens)) return 1;

        Drafts.LoadLayouts();
        if (folder == "")
        {
            return RunGame(player == "" ? "new" : player, language == "" ? languages[0] : language, options["--size"],
                (game, shoot) => game.RunSteps(steps, shoot));
        }
        foreach (string who in player == "" ? SamplePlayer.Names : [player])
        {
            foreach (string spoken in language == "" ? languages : [language])
            {
                int ended = RunGame(who, spoken, options["--size"], (game, shoot) =>
                {
                    game.Tour(screens, name => shoot(Path.Combine(folder, $"{who}-{spoken}", name + ".png")));
                    return true;
                });
                if (ended != 0) return ended;
            }
        }
        return 0;
    }

    /// <param name="look">Visits screens and takes screenshots. Returns whether it succeeded.</param>
    private static int RunGame(string player, string language, string size, Func<GuidedGame, Action<string>, bool> look)
    {
        float[] pixels = [.. size.Split('x').Select(side => float.Parse(side, CultureInfo.InvariantCulture))];
        float scale = Math.Min(pixels[0] / App.CanvasWidth, pixels[1] / App.CanvasHeight);
        using var app = new HeadlessApp();
        using var game = new GuidedGame(app.App, () =>
        {
            app.Step();
            // Let the server reply and the first layouts load before game time advances, however busy the computer is.
            SpinWait.SpinUntil(() => !NetworkManager.Instance.MustWaitForServer
                && ProLoadPrefabMgr.Instance.ProLoadBasePrefabIsAllReady, replyTimeout);
        }, (x, y) => app.Click(x, y));
        return game.Start(player, language) && look(game, file =>
        {
            app.SaveScreenshot(file, scale);
            Console.WriteLine(Path.GetFullPath(file));
        }) ? 0 : 1;
    }

    private static int ReportError(string words)
    {
        Console.Error.WriteLine(words);
        return 1;
    }
}
