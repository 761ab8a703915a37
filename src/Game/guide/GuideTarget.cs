using Common;
using SkiaSharp;
using static VelkGame.GuideUITargetType;

namespace VelkGame;

/// <summary>The target of a tutorial step: something on a screen, in the city or in a fight that the player should tap.</summary>
/// <param name="isOnlyShown">Whether the player should only look at the target, instead of tapping it.</param>
public sealed class GuideTarget(GuideUITargetType type, string address, bool isOnlyShown = false)
{
    private readonly string[] _addressParts = address.Split('|');
    private Node[] _nodes = [];

    public bool IsBoardMove => type == ChessItem;

    /// <summary>Whether the target exists, but is covered or not ready yet.</summary>
    public bool IsCovered => _nodes.Length > 0 && Array.TrueForAll(_nodes, node => node.VisibleInTree);

    /// <summary>Whether the game currently hides the target, for example because an event is over.</summary>
    public bool IsHidden => type == GuideUITargetType.UI && FindNode() is { Visible: false };

    /// <summary>
    /// Whether the overlay has to catch taps for the target. Buildings have gaps that a tap could miss, and chapter titles can't
    /// be tapped.
    /// </summary>
    public bool NeedsTapArea => type == City || IsChapter;

    /// <summary>The event that the board raises when it accepts the requested move.</summary>
    public EmFightEvent AcceptedEvent => _addressParts[0] == "0" ? EmFightEvent.Special_Click_OK : EmFightEvent.Change_Ok;

    /// <summary>Returns the target's area on the canvas, or null if it's missing, covered or not ready.</summary>
    public SKRect? FindArea()
    {
        SKRect area = default;
        _nodes = [.. FindNodes()];
        foreach (Node node in _nodes)
        {
            if (!node.VisibleInTree) return null;
            area = area.IsEmpty ? node.GlobalRect : SKRect.Union(area, node.GlobalRect);
        }

        area.Intersect(new SKRect(0, 0, App.CanvasWidth, App.CanvasHeight));
        if (_nodes.Length == 0 || area.IsEmpty) return null;

        bool isReady = IsBoardMove ? IsBoardReady(area) : IsReachable(area);
        return isReady ? area : null;
    }

    /// <summary>
    /// Whether a click hit the target that was found last, or a node that contains it. Turning off a check box doesn't count.
    /// </summary>
    public bool IsHitBy(Node clicked)
    {
        bool hasTurnedOff = _nodes is [Button { Mode: ButtonMode.Check, TogglesOnClick: true, Selected: false }];
        if (hasTurnedOff) return false;
        if (_nodes.Any(clicked.IsInside)) return true;

        // Ignore clicks on a list, which may have hit the gap between two cards, and on the root, which may have begun on a
        // different screen.
        bool isMeantForContent = clicked is not (List or Root);
        return isMeantForContent && _nodes.Any(node => node.IsInside(clicked));
    }

    /// <summary>
    /// Whether the player has clicked the target's button, or the same button in a different row. Buttons with the same name in
    /// other layouts don't count.
    /// </summary>
    public bool IsSameButton(Node clicked)
    {
        bool isInFight = type == GuideUITargetType.Fight;
        if (!isInFight && type != GuideUITargetType.UI) return false;

        string screenName = isInFight ? ComDef.FightUITask : _addressParts[0];
        UITaskBase? screen = UIManager.Instance.GetTaskBaseByName(screenName);
        if (screen?.mWindow == null || !clicked.IsInside(screen.mWindow)) return false;

        // In fights, the address only contains the control's name.
        if (isInFight) return IsInsideNodeNamed(clicked, _addressParts[^1], layout: null);

        (string searchType, string key) = (_addressParts[1], _addressParts[2]);
        Node? button = screen.GetUIByFunc(searchType, key);
        return button != null && IsInsideNodeNamed(clicked, button.Name, layout: button.Parent?.GetType());
    }

    /// <summary>Whether a node has this name or is inside a node that has it.</summary>
    /// <param name="layout">Type of the layout that must contain the named node; null for any.</param>
    private static bool IsInsideNodeNamed(Node clicked, string name, Type? layout)
    {
        for (Node? node = clicked; node != null; node = node.Parent)
        {
            bool isSameLayout = layout == null || layout == node.Parent?.GetType();
            if (node.Name != "" && node.Name == name && isSameLayout) return true;
        }
        return false;
    }

    /// <summary>Whether the target is this button above a building.</summary>
    public bool PointsAtBuildingButton(EMFunctionBtnType button) => type == CityUi && _addressParts[^1] == button.ToString();

    /// <summary>Taps the building, plot or chapter that was found.</summary>
    public void Tap()
    {
        if (IsChapter)
            _nodes[0].Click();
        else
            PlayerContext.Instance.cityModel.OnTap(_nodes[0]);
    }

    private bool IsChapter => _nodes is [UIPrefab.UI_Chapter];

    private IEnumerable<Node> FindNodes()
    {
        if (type == ChessItem) return FindBoardCells().OfType<Node>();
        return FindNode() is { } node ? [node] : [];
    }

    private Node? FindNode() => type switch
    {
        GuideUITargetType.UI => FindOnScreen(),
        City => FindBuildingOrPlot(),
        CityUi => FindAbovePlot(),
        GuideUITargetType.Fight when FightUtil.Session.isInFight => FightUtil.FightContr.GetUI(_addressParts),
        _ => null,
    };

    /// <summary>
    /// Returns a control on an open screen. The target's address consists of the screen, the search method, and the name or key
    /// to search for.
    /// </summary>
    private Node? FindOnScreen()
    {
        if (_addressParts is not [var screenName, var searchType, var key]) return null;

        UITaskBase? screen = UIManager.Instance.GetTaskBaseByName(screenName);
        return screen is { IsShow: true } ? screen.GetUIByFunc(searchType, key) : null;
    }

    private Node? FindBuildingOrPlot()
    {
        CityView? city = PlayerContext.Instance.cityModel.m_CityView;
        int plot = CellParser.ParseInt(_addressParts[0]);
        return city?.GetBuildingItemByAddress(plot) ?? city?.GetAreaItemByAddress(plot)?.Child("Base");
    }

    /// <summary>
    /// Returns a control above a plot. The target's address consists of the plot, a part that isn't used here, and the control's
    /// path.
    /// </summary>
    private Node? FindAbovePlot()
    {
        if (_addressParts is not [var plot, _, var name, .. var path]) return null;

        CityView? city = PlayerContext.Instance.cityModel.m_CityView;
        Node? found = city?.GetAreaItemByAddress(CellParser.ParseInt(plot))?.FindDeep(name);
        foreach (string child in path) found = found?.Child(child);
        return found;
    }

    /// <summary>
    /// Returns the board cells that the player should tap or swap. The first two parts of the address have other purposes, and
    /// the rest are the rows and columns of the cells.
    /// </summary>
    private IEnumerable<Node?> FindBoardCells()
    {
        if (!FightUtil.Session.isInFight || FightUtil.FightContr.View is not { } view) yield break;

        for (int i = 2; i + 1 < _addressParts.Length; i += 2)
        {
            (string row, string column) = (_addressParts[i], _addressParts[i + 1]);
            yield return view.GetItemCell($"{row}_{column}");
        }
    }

    /// <summary>Whether the board accepts input, and nothing covers the items that the player should move.</summary>
    private static bool IsBoardReady(SKRect area)
    {
        if (FightUtil.Session.Model.gridType != EMGridType.Select) return false;

        Node board = FightUtil.FightContr.View!.m_gridPanel;
        return FindNodeBelowTutorial(area.MidX, area.MidY) == board;
    }

    /// <summary>
    /// Whether a tap on the center of this area would reach the target if the tutorial's own screens weren't there. For a target
    /// that's only shown, reaching its screen is enough.
    /// </summary>
    private bool IsReachable(SKRect area)
    {
        Node? hit = FindNodeBelowTutorial(area.MidX, area.MidY);
        // Chapter titles ignore taps, but the overlay catches taps for them.
        if (hit == null) return IsChapter;

        Node target = _nodes[0];
        if (isOnlyShown)
        {
            string screen = type == GuideUITargetType.Fight ? ComDef.FightUITask : _addressParts[0];
            target = UIManager.Instance.GetTaskBaseByName(screen)?.mWindow ?? target;
        }
        // The tap may hit a part of the target, or a node around it that handles its taps.
        return hit.IsInside(target) || target.IsInside(hit);
    }

    /// <summary>Returns the node that a tap would hit if the tutorial's own screens weren't there.</summary>
    private static Node? FindNodeBelowTutorial(float x, float y)
    {
        string[] tutorialScreens = [ComDef.GuideUI, ComDef.GuideEmptyUITask, ComDef.GuidePopTip];
        Node[] tutorialWindows =
            [.. tutorialScreens.Select(name => UIManager.Instance.GetTaskBaseByName(name)?.mWindow).OfType<Node>()];

        foreach (Node window in tutorialWindows) window.Touchable = false;
        Node? hit = App.Current.Root.NodeAt(x, y);
        foreach (Node window in tutorialWindows) window.Touchable = true;
        return hit;
    }
}
