using System.Globalization;
using VelkGame.Engine;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Desktop;

/// <summary>
/// Draws screens of the real game to PNG files, without a window: "look SCREEN --out file". What stands behind a screen happens
/// in this order, and other screens may follow: "--param key=value" first, then "--tap Part/Path" or "--tap x,y",
/// "--wait seconds", "--out file". "--player new|rich|late", "--language code" and "--size 750x1334" hold for the whole run.
/// "--all folder" draws every screen, or those that are named, as the <see cref="ScreenTour"/> says, with each player in each
/// language that isn't chosen.
/// </summary>
internal sealed class LookCommand : IDisposable
{
    private const double FrameSeconds = 1.0 / 60, ToSettle = 1, MostSeconds = 60;

    /// <summary>Until the pop-ups that greet a player have come; the first screen closes them.</summary>
    private const double GreetingSeconds = 5;

    private static readonly string[] languages = [LocalizationManager.DEFAULT_LANGUAGE, "de-DE"];

    private readonly HeadlessApp _app = new();
    private readonly GameServer _server;
    private readonly LoginSite _site;
    private readonly float _scale;

    private LookCommand(string player, string language, string size)
    {
        float[] pixels = [.. size.Split('x').Select(Number)];
        _scale = Math.Min(pixels[0] / App.CanvasWidth, pixels[1] / App.CanvasHeight);
        _app.App.Store.SetInt(PlayerPrefsKey.UseSystemLanguage, 0);
        _app.App.Store.SetString(PlayerPrefsKey.Language, language);
        _server = new GameServer(Path.Combine(_app.App.Host.DataFolder, "player.json"), time: _app.App.Clock);
        SamplePlayer.Grow(_server, player);
        _site = new LoginSite(() => _server);
        Web.AnswerFrom(_site);
        Logger.LogLevel = LogLevel.Warning;
        GameLogicMgr.StartGame();
        Drafts.ReadTexts();
    }

    private static UIManager Screens => UIManager.Instance;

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
            else if (i + 1 == arguments.Length) return Complain($"{arguments[i]} needs a value");
            else if (options.ContainsKey(arguments[i])) options[arguments[i]] = arguments[++i];
            else steps.Add((arguments[i], arguments[++i]));
        }
        (string player, string language, string folder) = (options["--player"], options["--language"], options["--all"]);
        if (player != "" && !SamplePlayer.Names.Contains(player)) return Complain($"Players: {string.Join(' ', SamplePlayer.Names)}");
        string[] screens = [.. steps.Where(step => step.Name == "").Select(step => step.Value)];
        if (screens.FirstOrDefault(screen => ScreenAttribute.Find(screen) == null) is { } unknown)
        {
            IEnumerable<string> names = ScreenAttribute.All.Select(screen => screen.Name).Order();
            return Complain($"There is no screen {unknown}. Screens: {string.Join(' ', names)}");
        }

        Drafts.ReadLayouts();
        if (folder == "")
        {
            return Play(player == "" ? "new" : player, language == "" ? languages[0] : language, options["--size"],
                look => look.Follow(steps));
        }
        foreach (string who in player == "" ? SamplePlayer.Names : [player])
        {
            foreach (string spoken in language == "" ? languages : [language])
            {
                string place = Path.Combine(folder, $"{who}-{spoken}");
                if (Play(who, spoken, options["--size"], look => look.Tour(screens, place)) != 0) return 1;
            }
        }
        return 0;
    }

    private static int Play(string player, string language, string size, Func<LookCommand, bool> look)
    {
        using var game = new LookCommand(player, language, size);
        if (!game.Until(() => Screens.IsShowMainUI(false) && !Screens.IsUIShow(ComDef.SwitchCloudUITask)))
            return Complain("The game doesn't come to its city.");
        return look(game) ? 0 : 1;
    }

    public void Dispose()
    {
        _site.Dispose();
        _server.Dispose();
        _app.Dispose();
    }

    private static int Complain(string words)
    {
        Console.Error.WriteLine(words);
        return 1;
    }

    /// <summary>Not every player has all that the tour would touch, so it goes on with the next screen.</summary>
    private bool Tour(string[] screens, string folder)
    {
        Directory.CreateDirectory(folder);
        Wait(GreetingSeconds);
        foreach (List<(string Name, string Value)> stop in ScreenTour.Stops(screens, folder)) Follow(stop);
        return true;
    }

    private bool Follow(List<(string Name, string Value)> steps)
    {
        for (int i = 0; i < steps.Count; i++)
        {
            (string name, string value) = steps[i];
            switch (name)
            {
                case "":
                    IEnumerable<(string Name, string Value)> told = steps.Skip(i + 1).TakeWhile(step => step.Name == "--param");
                    Open(value, [.. told.Select(step => LookParameter.Read(step.Value))]);
                    break;
                case "--param": break;
                case "--tap":
                    if (!Tap(value)) return false;
                    break;
                case "--wait": Wait(Number(value)); break;
                case "--out":
                    _app.Snapshot(value, _scale);
                    Console.WriteLine(Path.GetFullPath(value));
                    break;
                default:
                    Complain($"There is no option {name}.");
                    return false;
            }
        }
        return true;
    }

    private void Open(string name, (string, object?)[] parameters)
    {
        if (GameSceneMgr.CurState != GameSceneState.AtMain)
        {
            Screens.MainUITask!.GoToCity();
            Wait(ToSettle);
        }
        foreach (string other in ScreenAttribute.All.Select(screen => screen.Name))
            if (other is not (ComDef.MainUI or ComDef.ResourceLab) && Screens.IsUIShow(other)) Screens.CloseUI(other);
        Guard.Call(() => Show(name, parameters), name);
        Wait(ToSettle);
    }

    private static void Show(string name, (string, object?)[] parameters)
    {
        bool isPopUp = ScreenAttribute.All.First(screen => screen.Name == name).Modal;
        if (name == ComDef.PVEUITask) Screens.MainUITask!.GoToMap(Told("chapterId"), Told("dungeonId"));
        else if (name == ComDef.DailyCopyUITask) Screens.MainUITask!.EventOnDailyCopy();
        else Screens.Open(name, push: !isPopUp, parameters);

        int Told(string key) => parameters.FirstOrDefault(told => told.Item1 == key).Item2 as int? ?? -1;
    }

    /// <summary>Touches a part of the topmost window that has it, or a point.</summary>
    private bool Tap(string target)
    {
        if (target.Split(',') is [var left, var top] && float.TryParse(left, out float x) && float.TryParse(top, out float y))
        {
            _app.Click(x, y);
        }
        else
        {
            Node[] windows = [.. App.Current.Root.Children.OfType<UIWindow>().Where(window => window.Shown).Reverse()];
            if (windows.Select(window => Find(window, target)).FirstOrDefault(found => found != null) is not { } part)
            {
                Complain($"Nothing that shows is named {target}.");
                return false;
            }
            (x, y) = part.LocalToGlobal(part.Width / 2, part.Height / 2);
            if (App.Current.Root.NodeAt(x, y)?.IsInside(part) != true) Complain($"{target} can't be touched where it stands.");
            _app.Click(x, y);
        }
        Wait(ToSettle);
        return true;
    }

    /// <summary>Follows names, and numbers of rows, from a part that may lie anywhere. Only parts that show count.</summary>
    private static Node? Find(Node window, string path)
    {
        Node? node = window;
        foreach (string name in path.Split('/'))
        {
            if (node is List list && int.TryParse(name, out int row))
            {
                if (row < list.ItemCount) list.ScrollTo(row);
                node = list.Item(row);
            }
            else
            {
                node = node?.FindDeep(name, onlyShown: true);
            }
        }
        return node;
    }

    private void Wait(double seconds)
    {
        double end = _app.App.Clock.UnscaledTime + seconds;
        Until(() => _app.App.Clock.UnscaledTime >= end && !Pictures.Busy && !Screens.IsUIShow(ComDef.SwitchCloudUITask));
    }

    /// <summary>Runs frames until something is so. The server lives in real time, so each frame leaves it a moment.</summary>
    private bool Until(Func<bool> condition)
    {
        for (double passed = 0; passed < MostSeconds && !condition(); passed += FrameSeconds)
        {
            _app.Step();
            Thread.Sleep(1);
        }
        return condition();
    }

    private static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);
}
