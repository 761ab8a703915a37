using System.Text.RegularExpressions;
using Common;
using VelkGame.Desktop;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>
/// Explores the whole game like a curious player: taps every control, confirms each question once, and goes back. Finds buttons
/// that do nothing, costs that weren't shown, and screens that can't be left.
/// </summary>
[Collection("Game")]
[Trait("Category", "Slow")]
public sealed class DeadEndTests : IDisposable
{
    private const int SettleFrames = 24;
    private const int MaxDepth = 8;
    private const int MaxStepsBack = 25;

    /// <summary>Number of frames within which a tap must have a visible effect. The server may have to reply first.</summary>
    private const int ReactionFrames = 180;

    /// <summary>Screens that can't be reached from the main screen just by tapping, with their parameters.</summary>
    private static readonly (string Screen, Func<(string, object?)[]> GetParameters)[] hiddenScreens =
    [
        (ComDef.HeroInfoUITask, () => [("HasHero", Roster.GetHeroData().Values.First().m_Uid)]),
        (ComDef.SoldierInfoUITask, () => [("HasSoldier", Roster.GetSoldierData().Values.First().m_Uid)]),
        (ComDef.BuildingInfoUITask, () => [("Open", Castle)]),
        (ComDef.UpgradeBuildingUITask, () => [("Open", Castle)]),
        (ComDef.TrainingUITask, () => [("Open", EMBuildingType.SoldierTrainingCamp)]),
        (ComDef.ResearchUITask, () => []),
        (ComDef.AdvBuildingUITask, () => []),
        (ComDef.MarketUITask, () => []),
        (ComDef.ItemOperateUI, () => [("nowitem", PlayerContext.Instance.AllItems[0])]),
        (ComDef.GetItemUITask, () => [("Open", ConfigDataMgr.Instance.GetItemListConfig(1101)), ("Need", 3)]),
    ];

    /// <summary>Buttons that don't have to explain why they're disabled, because it's obvious.</summary>
    private static readonly HashSet<string> obviousButtons =
        ["BtnMinus", "BtnAdd", "BtnLeftFinished", "BtnRightFinished", "BtnBG", "btnyellow"];

    private readonly BootedGame _game = new();
    private readonly HashSet<string> _tapped = [], _withoutEffect = [], _explored = [], _unexplained = [];
    private readonly Dictionary<string, HashSet<string>> _animatedParts = [];
    private readonly List<string> _faults = [];
    private int _payments;

    private static DevelopDataMgr Roster => PlayerContext.Instance.m_DevelopData;
    private static BuildingData Castle => PlayerContext.Instance.cityData.m_MainCastleData!;
    private static UIManager Screens => UIManager.Instance;

    private static IEnumerable<UIWindow> Windows => App.Current.Root.Children.OfType<UIWindow>().Reverse()
        .Where(window => window.VisibleInTree && window.Content is not (MainUI.UI_ResourceLab or Common.UI_TipsPanel));

    /// <summary>The topmost panel and the current scene.</summary>
    private static string CurrentPlace => $"{GetName(Windows.First())} {GameSceneMgr.CurState}";

    private static bool IsAtHome =>
        Windows.First() == Screens.MainUITask!.mWindow && GameSceneMgr.CurState == GameSceneState.AtMain;

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("new", 50)]
    [InlineData("late", 70)]
    public void Exploring_all_screens_reveals_no_broken_buttons_or_hidden_costs(string player, int minPlaces)
    {
        StartGame(player);

        // Pop-ups that appear on their own, such as those at midnight, may interrupt the exploration, so repeat it until it's
        // complete.
        for (int i = 0; i < MaxDepth; i++)
        {
            bool isComplete = Explore([]);
            if (isComplete) break;
            GoHome();
        }
        foreach ((string screen, Func<(string, object?)[]> getParameters) in hiddenScreens)
        {
            Screens.Open(screen, push: true, getParameters());
            WaitUntilSettled();
            Explore([screen]);
            GoHome();
        }

        Assert.True(_faults.Count == 0, string.Join("\n", _faults));
        // Make sure that the test has really seen most of the game.
        Assert.InRange(_animatedParts.Count, minPlaces, int.MaxValue);
        Assert.InRange(_payments, 10, int.MaxValue);
    }

    private void StartGame(string player)
    {
        SamplePlayer.SetUp(_game.Server, player);
        if (player == "late") _game.Server.Edit(game => game.Give(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 50000));
        // Skip the daily greeting, because it would cover everything.
        App.Current.Store.SetInt(PlayerPrefsKey.VipLogin, (int)EngineUtil.GetSystemTime());
        _game.WaitUntilPlayable();
        WaitUntilSettled();
        // Let the campaign button open a chapter, because chapters on the world map aren't buttons.
        WorldMap.Instance.SaveChapterIndexToLocal(0);
    }

    /// <summary>Taps everything on the current screen, and explores all screens that this opens.</summary>
    /// <param name="previousPlaces">The screens that led here.</param>
    /// <returns>False if the player was taken to a different screen before everything had been tapped.</returns>
    private bool Explore(string[] previousPlaces)
    {
        string here = CurrentPlace;
        if (!_animatedParts.ContainsKey(here)) _animatedParts[here] = FindAnimatedParts();

        while (CurrentPlace == here)
        {
            Node? target = FindNextTarget();
            if (target == null) break;

            string name = GetPath(target);
            ReportUnexplainedButtons(here);
            bool isDone = TapAndCheck(target, name, here, previousPlaces);
            if (!isDone) continue;

            string there = CurrentPlace;
            if (there == here) continue;
            if (previousPlaces.Contains(there)) return IsExit(target);

            bool isNew = previousPlaces.Length < MaxDepth && !IsAtHome && !_explored.Contains(there);
            if (isNew) ExploreNewPlace(there, openedBy: name, [.. previousPlaces, here]);
            for (int i = 0; i < MaxStepsBack && CurrentPlace != here && !IsAtHome; i++) StepBack();
        }
        return CurrentPlace == here;
    }

    private void ExploreNewPlace(string place, string openedBy, string[] previousPlaces)
    {
        _explored.Add(place);
        bool isComplete = Explore(previousPlaces);
        if (isComplete) return;

        // Some controls on this screen haven't been tapped yet, so visit the screen again later.
        _explored.Remove(place);
        _tapped.Remove(openedBy);
    }

    /// <summary>Taps a control, and reports if nothing happens or if the costs weren't shown.</summary>
    /// <returns>False if nothing happened the first time, so that the control has to be tapped again later.</returns>
    private bool TapAndCheck(Node target, string name, string place, string[] previousPlaces)
    {
        _tapped.Add(name);
        // Buttons that cost something ignore clicks until the player has had time to see them.
        if (target is Button { IgnoresHastyClicks: true }) WaitUntilSettled();

        string visibleText = string.Join('\n', TakeSnapshot().Values);
        int[] currencies = GetCurrencies();
        bool hasEffect = TapAndWaitForEffect(target, _animatedParts[place]);
        if (!hasEffect)
        {
            bool isFirstTime = _withoutEffect.Add(name);
            if (isFirstTime) return false;

            _faults.Add($"{string.Join(" > ", previousPlaces)} > {place}: nothing happens at {name}");
        }

        _withoutEffect.Remove(name);
        WaitUntilSettled();
        CheckCosts(currencies, visibleText, $"{place}: {name}");
        return true;
    }

    private void ReportUnexplainedButtons(string place)
    {
        foreach (Button button in GetReachableWindows().SelectMany(FindUnexplainedButtons))
        {
            string name = GetPath(button);
            bool isNew = _unexplained.Add(name);
            if (isNew) _faults.Add($"{place}: {name} is disabled and doesn't say why");
        }
    }

    /// <summary>Reports all costs that the player has just paid without having seen the price.</summary>
    private void CheckCosts(int[] currenciesBefore, string textBefore, string action)
    {
        IEnumerable<int> costs = currenciesBefore.Zip(GetCurrencies(), (before, now) => before - now).Where(cost => cost > 0);
        foreach (int cost in costs)
        {
            _payments++;
            string price = CityUtil.GetFixedResourcesNum(cost);
            bool wasShown = Regex.IsMatch(textBefore, $"(?<!\\d){price}(?!\\d)");
            if (!wasShown) _faults.Add($"{action} costs {cost}, and doesn't say so");
        }
    }

    /// <summary>
    /// Returns the next control to tap. Buttons on the current page come first, followed by other tabs, and by controls that did
    /// nothing the first time, such as tabs that were already open. Buttons that leave the screen come last.
    /// </summary>
    private Node? FindNextTarget()
    {
        return GetReachableWindows().SelectMany(FindTargets).Where(MustBeTapped).OrderBy(GetOrder).FirstOrDefault();

        bool MustBeTapped(Node target)
        {
            string name = GetPath(target);
            return !_tapped.Contains(name) || _withoutEffect.Contains(name);
        }

        int GetOrder(Node target)
        {
            if (IsExit(target)) return 3;
            if (_withoutEffect.Contains(GetPath(target))) return 2;
            return target is Button { Mode: ButtonMode.Radio } ? 1 : 0;
        }
    }

    /// <summary>Waits until the screen has settled, and returns the parts that keep changing on their own.</summary>
    private HashSet<string> FindAnimatedParts()
    {
        const int framesPerSecond = 60;
        for (int i = 0; i < framesPerSecond || Screens.IsUIShow(ComDef.TipsPanel); i++) _game.App.Step();

        Dictionary<string, string> before = TakeSnapshot();
        _game.App.Step(1.1);
        return [.. FindChanges(before, TakeSnapshot())];
    }

    private static bool IsExit(Node node) => node.Icon is "icon-back" or "icon-cross" || node.Children.Any(IsExit);

    private bool TapAndWaitForEffect(Node target, HashSet<string> animatedParts)
    {
        Dictionary<string, string> before = TakeSnapshot();
        Tap(target);
        for (int i = 0; i < ReactionFrames; i++)
        {
            bool hasEffect = FindChanges(before, TakeSnapshot()).Any(part => !animatedParts.Contains(part));
            if (hasEffect) return true;
            _game.App.Step();
        }
        return false;
    }

    private void GoHome()
    {
        for (int i = 0; i < MaxStepsBack && !IsAtHome; i++) StepBack();
        if (!IsAtHome) _faults.Add($"no way back from {CurrentPlace}");
    }

    /// <summary>Presses Escape to go back. Leaves fights, and confirms questions such as whether to save changes.</summary>
    private void StepBack()
    {
        bool wasAsked = BootedGame.Message != null;
        _game.App.Press(Key.Escape);
        WaitUntilSettled();

        Node? leaveButton = FightUtil.Session.isInFight ? Windows.First().FindDeep("Leave", onlyVisible: true) : null;
        if (leaveButton != null)
        {
            Tap(leaveButton);
            WaitUntilSettled();
        }

        bool isAsked = !wasAsked && BootedGame.Message != null;
        if (isAsked)
        {
            Tap(BootedGame.MessageBox.m_Btn_ok);
            WaitUntilSettled();
        }
    }

    private void WaitUntilSettled()
    {
        for (int i = 0; i < SettleFrames || Screens.IsUIShow(ComDef.SwitchCloudUITask); i++) _game.App.Step();
    }

    private void Tap(Node node)
    {
        (float x, float y) = node.LocalToGlobal(node.Width / 2, node.Height / 2);
        _game.App.Click(x, y);
    }

    /// <summary>Returns the visible windows, from the top to the first one that covers everything below it.</summary>
    private static IEnumerable<UIWindow> GetReachableWindows()
    {
        foreach (UIWindow window in Windows.ToArray())
        {
            // While a map is open, skip the main screen, because its buttons are the same as in the city.
            if (window.Content is not MainUI.UI_MainUI || GameSceneMgr.CurState == GameSceneState.AtMain) yield return window;
            if (window.Modal || window.Content is not { Hollow: true }) yield break;
        }
    }

    /// <summary>Returns all controls that react to a tap on their center, except for the tab that's already open.</summary>
    private static IEnumerable<Node> FindTargets(Node node)
    {
        foreach (Node child in node.Children.Where(child => child.VisibleInTree))
        {
            bool canBeTapped = CanBeClicked(child) && FindClickTarget(FindNodeAtCenter(child)) == child;
            if (canBeTapped && !IsOpenTab(child)) yield return child;

            foreach (Node inner in FindTargets(child)) yield return inner;
        }
    }

    private static bool IsOpenTab(Node node)
    {
        if (node is Button { Mode: ButtonMode.Radio, Selected: true }) return true;

        return node.Parent is List { Selection: Selection.Single } list && list.SelectedIndex == list.IndexOf(node);
    }

    /// <summary>Returns disabled buttons that could be tapped but don't say why they're disabled.</summary>
    private static IEnumerable<Button> FindUnexplainedButtons(Node node)
    {
        foreach (Node child in node.Children.Where(child => child.VisibleInTree))
        {
            if (child.Enabled)
            {
                foreach (Button inner in FindUnexplainedButtons(child)) yield return inner;
            }
            else if (child is Button { Touchable: true } button && !obviousButtons.Contains(button.Name) && IsUnexplained(button))
            {
                yield return button;
            }
        }
    }

    private static bool IsUnexplained(Button button)
    {
        // A disabled button only catches taps if a message explains why it's disabled.
        bool hasExplanation = FindNodeAtCenter(button)?.IsInside(button) == true;
        if (hasExplanation) return false;

        button.Enabled = true;
        bool isInReach = FindClickTarget(FindNodeAtCenter(button)) == button;
        button.Enabled = false;
        return isInReach;
    }

    /// <summary>Returns the topmost node at the center of another one, or null if the center is outside the window.</summary>
    private static Node? FindNodeAtCenter(Node node)
    {
        Root root = App.Current.Root;
        (float x, float y) = node.LocalToGlobal(node.Width / 2, node.Height / 2);
        bool isInWindow = x >= 0 && y >= 0 && x < root.Width && y < root.Height;
        return isInWindow ? root.NodeAt(x, y) : null;
    }

    private static Node? FindClickTarget(Node? node)
    {
        while (node != null && !CanBeClicked(node)) node = node.Parent;
        return node;
    }

    /// <summary>
    /// Whether a node reacts to clicks. The developers' button on the pages of heroes and soldiers doesn't count, because players
    /// aren't supposed to find it.
    /// </summary>
    private static bool CanBeClicked(Node node) =>
        (node is Button || node.HasListeners(TouchKind.Clicked)) && node.Name != "BtnTest";

    /// <summary>Returns the path of a node. All rows of a list have the same name, unless one of them can be selected.</summary>
    private static string GetPath(Node node)
    {
        var parts = new Stack<string>();
        while (node is not UIWindow)
        {
            parts.Push(GetPart(node));
            node = node.Parent!;
        }
        return GetName((UIWindow)node) + string.Join('/', parts);

        static string GetPart(Node node)
        {
            if (node.Parent is not List list) return node.Name;

            return list.Selection == Selection.None ? "row" : $"row {list.IndexOf(node)}";
        }
    }

    /// <summary>
    /// Returns the name of a window. Message boxes with different texts count as different windows, unless only the numbers in
    /// the texts differ.
    /// </summary>
    private static string GetName(UIWindow window)
    {
        string name = window.Content!.GetType().Name;
        return window.Content is UI_PopUpPanel question ? name + Regex.Replace(question.m_msg.Text, "[0-9]+", "#") : name;
    }

    private static int[] GetCurrencies() =>
        [.. Enum.GetValues<CURRENCY_TYPE>().Select(type => PlayerContext.Instance.GetCurrencyNumById((int)type))];

    /// <summary>Returns everything that's visible, by its position in the tree.</summary>
    private static Dictionary<string, string> TakeSnapshot()
    {
        var snapshot = new Dictionary<string, string>();
        foreach (Node top in App.Current.Root.Children.Where(top => top is not Scene)) AddNode(top, top.Name);
        return snapshot;

        void AddNode(Node node, string path)
        {
            if (!node.VisibleInTree) return;

            bool isSelected = node is Button { Selected: true };
            float? scrollPosition = (node as List)?.ScrollPosition;
            snapshot[path] =
                $"{node.Text}|{node.Icon}|{node.Enabled}|{node.X:0}|{node.Y:0}|{isSelected}{scrollPosition}";
            for (int i = 0; i < node.ChildCount; i++) AddNode(node.ChildAt(i), $"{path}/{i}");
        }
    }

    private static IEnumerable<string> FindChanges(Dictionary<string, string> before, Dictionary<string, string> now) =>
        before.Keys.Union(now.Keys).Where(part => before.GetValueOrDefault(part) != now.GetValueOrDefault(part));
}
