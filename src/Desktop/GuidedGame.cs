using System.Globalization;
using Common;
using Server;
using VelkGame.Engine;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Desktop;

/// <summary>Runs the real game with its own local server, and visits screens as a player would.</summary>
/// <param name="step">Runs one frame.</param>
/// <param name="click">Taps a point on the canvas.</param>
internal sealed class GuidedGame(App app, Action step, Action<float, float> click) : IDisposable
{
    private const double SettlingSeconds = 1, MaxWaitSeconds = 60;

    /// <summary>
    /// Seconds until all pop-ups that greet the player after login have appeared. They're closed when the first screen opens.
    /// </summary>
    private const double GreetingSeconds = 5;

    private GameServer? _server;
    private LoginSite? _site;

    private static UIManager Screens => UIManager.Instance;

    /// <summary>
    /// Starts the game as one of the <see cref="SamplePlayer"/>s. Returns false if the game doesn't reach the city.
    /// </summary>
    public bool Start(string player, string language)
    {
        app.Store.SetInt(PlayerPrefsKey.UseSystemLanguage, 0);
        app.Store.SetString(PlayerPrefsKey.Language, language);
        // Skip the daily VIP greeting, because it would cover the screens.
        app.Store.SetInt(PlayerPrefsKey.VipLogin, (int)EngineUtil.GetSystemTime());

        _server = new GameServer(Path.Combine(app.Host.DataFolder, "player.json"), time: app.Clock);
        SamplePlayer.SetUp(_server, player);
        _site = new LoginSite(() => _server, PopUpUtil.ShowMessage);
        Web.UseHandler(new BlockingSite(_site));
        Logger.LogLevel = LogLevel.Warning;
        GameLogicMgr.StartGame();
        Drafts.LoadTexts();

        bool isInCity = WaitUntil(() => Screens.IsShowMainUI(bCheckTop: false) && !Screens.IsUIShow(ComDef.SwitchCloudUITask));
        if (!isInCity) ReportError("The game doesn't reach its city.");
        return isInCity;
    }

    public void Dispose()
    {
        _site?.Dispose();
        _server?.Dispose();
    }

    /// <summary>
    /// Visits one screen after another. If a part of a screen can't be tapped, the tour continues with the next stop, because
    /// some parts are only there for certain players.
    /// </summary>
    public void VisitScreens(string[] screens, Action<string> onArrival)
    {
        Wait(GreetingSeconds);
        foreach (List<(string Name, string Value)> stop in ScreenTour.GetStops(screens)) RunSteps(stop, onArrival);
    }

    /// <summary>Runs the steps in order until one of them fails.</summary>
    /// <param name="onArrival">Called at each "--out" step, with the name of the screenshot to take.</param>
    /// <returns>Whether all steps succeeded.</returns>
    public bool RunSteps(List<(string Name, string Value)> steps, Action<string> onArrival)
    {
        for (int i = 0; i < steps.Count; i++)
        {
            (string name, string value) = steps[i];
            switch (name)
            {
                case "":
                    // A step without a name opens a screen.
                    var parameters = steps.Skip(i + 1).TakeWhile(step => step.Name == "--param");
                    VisitScreen(value, [.. parameters.Select(step => LookParameter.Parse(step.Value))]);
                    break;

                case "--param":
                    // The step that opened the screen has already used this parameter.
                    break;

                case "--tap":
                    bool isTapped = Tap(value);
                    if (!isTapped) return false;
                    break;

                case "--wait":
                    Wait(double.Parse(value, CultureInfo.InvariantCulture));
                    break;

                case "--out":
                    onArrival(value);
                    break;

                default:
                    ReportError($"There is no option {name}.");
                    return false;
            }
        }
        return true;
    }

    /// <summary>Returns to the city, closes all other screens, and opens the screen with this name.</summary>
    private void VisitScreen(string name, (string, object?)[] parameters)
    {
        ReturnToCity();
        foreach (string other in ScreenAttribute.All.Select(screen => screen.Name))
        {
            bool isPartOfCity = other is ComDef.MainUI or ComDef.ResourceLab;
            if (!isPartOfCity && Screens.IsUIShow(other)) Screens.CloseUI(other);
        }

        Guard.Call(() =>
        {
            AddSampleData(name);
            OpenScreen(name, parameters);
        }, name);
        Wait(SettlingSeconds);

        // A pop-up with rewards may have appeared on top of the screen.
        if (name == ComDef.JumpItemUI || !Screens.IsUIShow(ComDef.JumpItemUI)) return;
        Screens.CloseUI(ComDef.JumpItemUI);
        Wait(SettlingSeconds);
    }

    private void ReturnToCity()
    {
        if (FightUtil.Session.isInFight)
        {
            FightUtil.FightContr.ExitFight(bStayFight: true);
            Wait(SettlingSeconds);
        }
        if (GameSceneMgr.CurState != GameSceneState.AtMain)
        {
            Screens.MainUITask!.GoToCity();
            Wait(SettlingSeconds);
        }
    }

    private static void OpenScreen(string name, (string Key, object? Value)[] parameters)
    {
        switch (name)
        {
            // The campaign map and the trials are places outside the city, so the game has to go there first.
            case ComDef.PVEUITask:
                Screens.MainUITask!.GoToMap(GetNumber("chapterId"), GetNumber("dungeonId"));
                break;
            case ComDef.DailyCopyUITask:
                Screens.MainUITask!.EventOnDailyCopy();
                break;
            default:
                bool isPopUp = ScreenAttribute.All.First(screen => screen.Name == name).Modal;
                Screens.Open(name, push: !isPopUp, parameters);
                break;
        }

        int GetNumber(string key)
        {
            object? value = parameters.FirstOrDefault(parameter => parameter.Key == key).Value;
            return value as int? ?? -1;
        }
    }

    /// <summary>Adds sample data for screens that are usually empty with the local server.</summary>
    private static void AddSampleData(string name)
    {
        PlayerContext player = PlayerContext.Instance;
        if (name is ComDef.GiftNoticeUITask or ComDef.GiftNoticeTipsUITask)
        {
            foreach (GiftNoticeData gift in player.giftNoticeModel.dataList) gift.serverTime = (int)EngineUtil.GetServerTime();
        }
        else if (name == ComDef.AllianceBossResultUI)
        {
            AllianceModuleData alliance = player.AllianceModuleData;
            alliance.LastTitanResult = new GetAllianceTitanRewardReply
            {
                dungeonId = alliance.dungeonId,
                titanLevel = alliance.star,
                titanMaxHp = alliance.tiTanMaxHp,
                titanState = ALLIANCE_TITAN_STATE.TITAN_DIED,
                myRank = alliance.MyTitanRank,
                itemList = new ItemManager { item = { new Item { configId = 1003, count = 2 } } },
            };
            alliance.LastTitanResult.titanRank.AddRange(alliance.AllianceTitanRanks);
        }
    }

    /// <summary>Taps a point, such as "375,600", or a part of a window, such as "HeroList/12".</summary>
    private bool Tap(string target)
    {
        (float X, float Y)? point = ParsePoint(target) ?? FindCenter(target);
        if (point == null)
        {
            ReportError($"There's no visible part named {target}.");
            return false;
        }

        click(point.Value.X, point.Value.Y);
        Wait(SettlingSeconds);
        return true;
    }

    private static (float X, float Y)? ParsePoint(string text)
    {
        if (text.Split(',') is not [var left, var top]) return null;
        if (!float.TryParse(left, out float x) || !float.TryParse(top, out float y)) return null;
        return (x, y);
    }

    /// <summary>
    /// Returns the center of a visible part, or null if there's no such part. If several windows have one, the topmost window
    /// counts. Prints an error if the part is covered or can't be tapped.
    /// </summary>
    private static (float X, float Y)? FindCenter(string path)
    {
        Node[] topmostFirst = [.. App.Current.Root.Children.OfType<UIWindow>().Where(window => window.VisibleInTree).Reverse()];
        Node? part = topmostFirst.Select(window => FindPart(window, path)).FirstOrDefault(found => found != null);
        if (part == null) return null;

        (float x, float y) = part.LocalToGlobal(part.Width / 2, part.Height / 2);
        bool isReachable = App.Current.Root.NodeAt(x, y)?.IsInside(part) == true;
        if (!isReachable) ReportError($"{path} is covered or can't be tapped.");
        return (x, y);
    }

    /// <summary>
    /// Finds a visible part of a window by its path. For example, "ListScro/0/MailBtn" is the part MailBtn in the first row of
    /// the list ListScro. The path can skip levels between two names.
    /// </summary>
    private static Node? FindPart(Node window, string path)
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
                node = node?.FindDeep(name, onlyVisible: true);
            }
        }
        return node;
    }

    /// <summary>Waits until all pictures are drawn and no clouds cover the screen, but at least for this many seconds.</summary>
    private void Wait(double seconds)
    {
        double end = app.Clock.UnscaledTime + seconds;
        WaitUntil(() => app.Clock.UnscaledTime >= end && !Pictures.IsDrawing && !Screens.IsUIShow(ComDef.SwitchCloudUITask));
    }

    private bool WaitUntil(Func<bool> condition)
    {
        double end = app.Clock.UnscaledTime + MaxWaitSeconds;
        while (!condition() && app.Clock.UnscaledTime < end) step();
        return condition();
    }

    private static void ReportError(string message) => Console.Error.WriteLine(message);
}
