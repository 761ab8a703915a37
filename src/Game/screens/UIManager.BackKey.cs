namespace VelkGame.UI;

// Escape does what the way out of the top window does.
public sealed partial class UIManager
{
    private static void TakeBackKey(Root root)
    {
        for (int i = root.ChildCount - 1; i >= 0; i--)
        {
            if (root.ChildAt(i) is not UIWindow { VisibleInTree: true } window) continue;
            if (WayOut(window) is { } button)
            {
                // What a finger couldn't reach, a key can't either: the tutorial may have locked it.
                (float x, float y) = button.LocalToGlobal(button.Width / 2, button.Height / 2);
                if (root.AllowedTouchArea?.Invoke().Contains(x, y) == false) return;
                Node? touched = root.NodeAt(x, y);
                if (touched?.IsInside(button) == true) button.Click();
                // Help that covers its screen ends with a click on it.
                else if (touched is not Button && touched?.IsInside(window) == true) touched.Click();
                return;
            }
            if (!window.Modal && root.NodeAt(1, 1)?.IsInside(window) != true) continue;
            if (root.AllowedTouchArea?.Invoke().Contains(1, 1) != false) Beside(root, window).Click();
            return;
        }
        if (root.AllowedTouchArea == null) Instance.MainUITask?.LeaveMap();
    }

    /// <summary>
    /// What a click into the corner would hit: where there is no sign of closing, a click beside the content closes.
    /// </summary>
    private static Node Beside(Root root, UIWindow window)
    {
        Node? node = root.NodeAt(1, 1);
        while (node is { Clicked.Count: 0 } and not Button) node = node.Parent;
        return node?.IsInside(window) == true ? node : window;
    }

    /// <summary>
    /// The last button that is called a closing one, ends what a fight brought, or has a sign of closing, going back or
    /// pausing on itself or inside.
    /// </summary>
    private static Button? WayOut(Node node, Button? button = null)
    {
        if (!node.VisibleInTree) return null;
        if (node is Button { Enabled: true } inner) button = inner;
        bool isClose = node is Common.UI_CloseBlue { Name: "Confirm" }
            || (node == button && (node.Name == "BackBtn" || node.Name.Contains("close", StringComparison.OrdinalIgnoreCase)));
        if (isClose || node.Icon is "icon-cross" or "icon-back" or "icon-pause") return button;
        for (int i = node.ChildCount - 1; i >= 0; i--)
            if (WayOut(node.ChildAt(i), button) is { } found) return found;
        return null;
    }
}
