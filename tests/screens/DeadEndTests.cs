using System.Text.RegularExpressions;
using Common;
using VelkGame.Desktop;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>
/// Walks through the whole game as a curious player does: taps all that can be tapped, agrees to each question once, and steps
/// back. Whatever does nothing or takes what nobody could read before, and wherever no step leads back from, is a fault.
/// </summary>
[Collection("Game")]
[Trait("Category", "Slow")]
public sealed class DeadEndTests : IDisposable
{
    private const int Settling = 24, Deepest = 8;

    /// <summary>Ten cards that were drawn are looked at one by one.</summary>
    private const int MostSteps = 25;

    /// <summary>Frames in which something has to happen after a tap. The server may have to answer.</summary>
    private const int Patience = 180;

    /// <summary>
    /// Where the walk begins anew: screens that the main one doesn't lead to by itself, and what they are told.
    /// </summary>
    private static readonly (string Screen, Func<(string, object?)[]> Told)[] starts =
    [
        (ComDef.HeroInfoUITask, () => [("HasHero", Owned.GetHeroData().Values.First().m_Uid)]),
        (ComDef.SoldierInfoUITask, () => [("HasSoldier", Owned.GetSoldierData().Values.First().m_Uid)]),
        (ComDef.BuildingInfoUITask, () => [("Open", Castle)]),
        (ComDef.UpgradeBuildingUITask, () => [("Open", Castle)]),
        (ComDef.TrainingUITask, () => [("Open", EMBuildingType.SoldierTrainingCamp)]),
        (ComDef.ResearchUITask, () => []),
        (ComDef.AdvBuildingUITask, () => []),
        (ComDef.MarketUITask, () => []),
        (ComDef.ItemOperateUI, () => [("nowitem", PlayerContext.Instance.AllItems[0])]),
        (ComDef.GetItemUITask, () => [("Open", ConfigDataMgr.Instance.GetItemListConfig(1101)), ("Need", 3)]),
    ];

    /// <summary>These need no words when they are gray: a number at its end, what is done, a picture of what is used.</summary>
    private static readonly HashSet<string> speaking =
        ["BtnMinus", "BtnAdd", "BtnLeftFinished", "BtnRightFinished", "BtnBG", "btnyellow"];

    private readonly BootedGame _game = new();
    private readonly HashSet<string> _tapped = [], _quiet = [], _explored = [], _silent = [];
    private readonly Dictionary<string, HashSet<string>> _restless = [];
    private readonly List<string> _faults = [];
    private int _payments;

    private static DevelopDataMgr Owned => PlayerContext.Instance.m_DevelopData;
    private static BuildingData Castle => PlayerContext.Instance.cityData.m_MainCastleData!;
    private static UIManager Screens => UIManager.Instance;

    private static IEnumerable<UIWindow> Windows => App.Current.Root.Children.OfType<UIWindow>().Reverse()
        .Where(window => window.VisibleInTree && window.Content is not (MainUI.UI_ResourceLab or Common.UI_TipsPanel));

    /// <summary>The topmost panel, and the place that it lies over.</summary>
    private static string Here => $"{NameOf(Windows.First())} {GameSceneMgr.CurState}";

    private static bool AtHome => Windows.First() == Screens.MainUITask!.mWindow && GameSceneMgr.CurState == GameSceneState.AtMain;

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("new", 50)]
    [InlineData("late", 70)]
    public void Every_button_answers_takes_what_it_says_and_leads_back(string player, int leastPlaces)
    {
        Begin(player);
        // What comes by itself, as at midnight, may interrupt the walk.
        for (int i = 0; i < Deepest && !Explore([]); i++) GoHome();
        foreach ((string screen, Func<(string, object?)[]> told) in starts)
        {
            Screens.Open(screen, push: true, told());
            Settle();
            Explore([screen]);
            GoHome();
        }
        Assert.True(_faults.Count == 0, string.Join("\n", _faults));
        // It really got around.
        Assert.InRange(_restless.Count, leastPlaces, int.MaxValue);
        Assert.InRange(_payments, 10, int.MaxValue);
    }

    private void Begin(string player)
    {
        SamplePlayer.Grow(_game.Server, player);
        if (player == "late") _game.Server.Edit(game => game.Give(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 50000));
        // The day's greeting would lie over everything.
        App.Current.Store.SetInt(PlayerPrefsKey.VipLogin, (int)EngineUtil.GetSystemTime());
        _game.WaitUntilPlayable();
        Settle();
        // The way to the campaign leads into a chapter: on the open land it is a place that is tapped, not a button.
        WorldMap.Instance.SaveChapterIndexToLocal(0);
    }

    /// <summary>Taps all that is in reach, and all that lies behind it.</summary>
    /// <returns>False if the walk was led away before the end.</returns>
    private bool Explore(string[] way)
    {
        string here = Here;
        if (!_restless.TryGetValue(here, out HashSet<string>? restless)) _restless[here] = restless = MovesByItself();
        while (Here == here && Next() is var (target, name) && target != null)
        {
            foreach (Button locked in Reachable().SelectMany(Silent))
                if (_silent.Add(NameOf(locked))) _faults.Add($"{here}: {NameOf(locked)} is grey and doesn't say why");
            _tapped.Add(name);
            // What costs something counts when the player can have seen it.
            if (target is Button { IgnoresHastyClicks: true }) Settle();
            (string read, int[] purse) = (string.Join('\n', Look().Values), Purse());
            if (Reacts(target, restless)) _quiet.Remove(name);
            else if (_quiet.Add(name)) continue;
            else
            {
                _quiet.Remove(name);
                _faults.Add($"{string.Join(" > ", way)} > {here}: nothing happens at {name}");
            }
            Settle();
            foreach (int price in purse.Zip(Purse(), (before, now) => before - now).Where(price => price > 0))
            {
                _payments++;
                if (!Regex.IsMatch(read, $"(?<!\\d){CityUtil.GetFixedResourcesNum(price)}(?!\\d)"))
                    _faults.Add($"{here}: {name} takes {price}, and doesn't say so");
            }
            string there = Here;
            if (there == here) continue;
            if (way.Contains(there)) return LeadsOut(target);
            if (way.Length < Deepest && !AtHome && _explored.Add(there) && !Explore([.. way, here]))
            {
                _explored.Remove(there);
                _tapped.Remove(name);
            }
            for (int i = 0; i < MostSteps && Here != here && !AtHome; i++) StepBack();
        }
        return Here == here;
    }

    /// <summary>
    /// A page is done before the next tab, and what leads away comes last. Before it, what did nothing gets a second chance: a
    /// tab may have been open already.
    /// </summary>
    private (Node? Node, string Name) Next() => Reachable().SelectMany(Targets).Select(node => (Node: node, Name: NameOf(node)))
        .Where(target => !_tapped.Contains(target.Name) || _quiet.Contains(target.Name))
        .OrderBy(target => LeadsOut(target.Node) ? 3 : _quiet.Contains(target.Name) ? 2
            : target.Node is Button { Mode: ButtonMode.Radio } ? 1 : 0)
        .FirstOrDefault();

    /// <summary>Lets a screen fill, and then finds what changes there without a tap.</summary>
    private HashSet<string> MovesByItself()
    {
        const int second = 60;
        for (int i = 0; i < second || Screens.IsUIShow(ComDef.TipsPanel); i++) _game.App.Step();
        Dictionary<string, string> before = Look();
        _game.App.Step(1.1);
        return [.. Changed(before, Look())];
    }

    private static bool LeadsOut(Node node) => node.Icon is "icon-back" or "icon-cross" || node.Children.Any(LeadsOut);

    private bool Reacts(Node target, HashSet<string> restless)
    {
        Dictionary<string, string> before = Look();
        Tap(target);
        for (int i = 0; i < Patience; i++)
        {
            if (Changed(before, Look()).Any(part => !restless.Contains(part))) return true;
            _game.App.Step();
        }
        return false;
    }

    private void GoHome()
    {
        for (int i = 0; i < MostSteps && !AtHome; i++) StepBack();
        if (!AtHome) _faults.Add($"no way back from {Here}");
    }

    /// <summary>Steps back with the key. Whether changes are to be kept is answered with yes, and a fight is given up.</summary>
    private void StepBack()
    {
        bool wasAsked = BootedGame.Message != null;
        _game.App.Press(Key.Escape);
        Settle();
        if (FightUtil.Session.isInFight && Windows.First().FindDeep("Leave", onlyVisible: true) is { } leave)
        {
            Tap(leave);
            Settle();
        }
        if (wasAsked || BootedGame.Message == null) return;
        Tap(BootedGame.MessageBox.m_Btn_ok);
        Settle();
    }

    private void Settle()
    {
        for (int i = 0; i < Settling || Screens.IsUIShow(ComDef.SwitchCloudUITask); i++) _game.App.Step();
    }

    private void Tap(Node node)
    {
        (float x, float y) = node.LocalToGlobal(node.Width / 2, node.Height / 2);
        _game.App.Click(x, y);
    }

    /// <summary>The windows down to the first that covers all below it.</summary>
    private static IEnumerable<UIWindow> Reachable()
    {
        foreach (UIWindow window in Windows.ToArray())
        {
            // Over a map the main screen has nothing new.
            if (window.Content is not MainUI.UI_MainUI || GameSceneMgr.CurState == GameSceneState.AtMain) yield return window;
            if (window.Modal || window.Content is not { Hollow: true }) yield break;
        }
    }

    /// <summary>What takes a tap in its middle, but for the tab that is open.</summary>
    private static IEnumerable<Node> Targets(Node node)
    {
        foreach (Node child in node.Children.Where(child => child.VisibleInTree))
        {
            bool isOpen = child is Button { Mode: ButtonMode.Radio, Selected: true }
                || (child.Parent is List { Selection: Selection.Single } list && list.SelectedIndex == list.IndexOf(child));
            if (TakesClicks(child) && !isOpen && Clicked(Middle(child)) == child) yield return child;
            foreach (Node inner in Targets(child)) yield return inner;
        }
    }

    /// <summary>Gray buttons in reach that don't say why.</summary>
    private static IEnumerable<Button> Silent(Node node)
    {
        foreach (Node child in node.Children.Where(child => child.VisibleInTree))
        {
            if (child.Enabled)
            {
                foreach (Button inner in Silent(child)) yield return inner;
                continue;
            }
            if (child is not Button { Touchable: true } button || speaking.Contains(button.Name)) continue;
            if (Middle(child)?.IsInside(child) == true) continue;
            child.Enabled = true;
            bool isInReach = Clicked(Middle(child)) == child;
            child.Enabled = false;
            if (isInReach) yield return button;
        }
    }

    /// <summary>What a tap in the middle of a node hits; nothing lies beside the canvas.</summary>
    private static Node? Middle(Node node)
    {
        (float x, float y) = node.LocalToGlobal(node.Width / 2, node.Height / 2);
        Root root = App.Current.Root;
        return x >= 0 && y >= 0 && x < root.Width && y < root.Height ? root.NodeAt(x, y) : null;
    }

    private static Node? Clicked(Node? node)
    {
        while (node != null && !TakesClicks(node)) node = node.Parent;
        return node;
    }

    /// <summary>The developers' switch on the pages of heroes and soldiers is hidden on purpose.</summary>
    private static bool TakesClicks(Node node) =>
        (node is Button || node.HasListeners(TouchKind.Clicked)) && node.Name != "BtnTest";

    /// <summary>The same for all rows of a list, unless one of them is chosen there.</summary>
    private static string NameOf(Node node)
    {
        var parts = new Stack<string>();
        for (; node is not UIWindow; node = node.Parent!)
            parts.Push(node.Parent is not List list ? node.Name : list.Selection == Selection.None ? "row" : $"row {list.IndexOf(node)}");
        return NameOf((UIWindow)node) + string.Join('/', parts);
    }

    /// <summary>Each question is a place of its own, whatever it costs this time.</summary>
    private static string NameOf(UIWindow window) => window.Content!.GetType().Name
        + (window.Content is UI_PopUpPanel question ? Regex.Replace(question.m_msg.Text, "[0-9]+", "#") : "");

    private static int[] Purse() =>
        [.. Enum.GetValues<CURRENCY_TYPE>().Select(type => PlayerContext.Instance.GetCurrencyNumById((int)type))];

    /// <summary>All that is shown, by its place in the tree.</summary>
    private static Dictionary<string, string> Look()
    {
        var look = new Dictionary<string, string>();
        foreach (Node top in App.Current.Root.Children)
            if (top is not Scene) Describe(top, top.Name);
        return look;

        void Describe(Node node, string path)
        {
            if (!node.VisibleInTree) return;
            look[path] = $"{node.Text}|{node.Icon}|{node.Enabled}|{node.X:0}|{node.Y:0}|{node is Button { Selected: true }}"
                + (node as List)?.ScrollPosition;
            for (int i = 0; i < node.ChildCount; i++) Describe(node.ChildAt(i), $"{path}/{i}");
        }
    }

    private static IEnumerable<string> Changed(Dictionary<string, string> before, Dictionary<string, string> now) =>
        before.Keys.Union(now.Keys).Where(part => before.GetValueOrDefault(part) != now.GetValueOrDefault(part));
}
