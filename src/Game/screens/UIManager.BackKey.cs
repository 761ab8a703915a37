namespace VelkGame.UI;

// Escape works like the close or back button of the top window.
public sealed partial class UIManager
{
    private static void HandleBackKey(Root root)
    {
        for (int i = root.ChildCount - 1; i >= 0; i--)
        {
            if (root.ChildAt(i) is not UIWindow { VisibleInTree: true } window) continue;
            if (FindCloseButton(window) is { } button)
            {
                // Escape must not bypass the tutorial, which can restrict taps to a certain area.
                (float x, float y) = button.LocalToGlobal(button.Width / 2, button.Height / 2);
                if (root.AllowedTouchArea?.Invoke().Contains(x, y) == false) return;
                Node? touched = root.NodeAt(x, y);
                if (touched?.IsInside(button) == true) button.Click();
                // If something covers the button, such as a help text, click that instead to close it.
                else if (touched is not Button && touched?.IsInside(window) == true) touched.Click();
                return;
            }
            if (!window.Modal && root.NodeAt(1, 1)?.IsInside(window) != true) continue;
            if (root.AllowedTouchArea?.Invoke().Contains(1, 1) != false) FindOutsideClickTarget(root, window).Click();
            return;
        }
        if (root.AllowedTouchArea == null) Instance.MainUITask?.LeaveMap();
    }

    /// <summary>
    /// Returns the node that a click in the corner of the screen would reach. Windows without a close button are closed by
    /// clicking outside their content.
    /// </summary>
    private static Node FindOutsideClickTarget(Root root, UIWindow window)
    {
        Node? node = root.NodeAt(1, 1);
        while (node is { Clicked.Count: 0 } and not Button) node = node.Parent;
        return node?.IsInside(window) == true ? node : window;
    }

    /// <summary>
    /// Returns the last enabled button that closes the window or goes back, or null if there's none. It's recognized by its name
    /// or by an icon on it or inside it.
    /// </summary>
    private static Button? FindCloseButton(Node node, Button? button = null)
    {
        if (!node.VisibleInTree) return null;
        if (node is Button { Enabled: true } inner) button = inner;
        bool isClose = node is Common.UI_CloseBlue { Name: "Confirm" }
            || (node == button && (node.Name == "BackBtn" || node.Name.Contains("close", StringComparison.OrdinalIgnoreCase)));
        if (isClose || node.Icon is "icon-cross" or "icon-back" or "icon-pause") return button;
        for (int i = node.ChildCount - 1; i >= 0; i--)
            if (FindCloseButton(node.ChildAt(i), button) is { } found) return found;
        return null;
    }
}
