namespace VelkGame.UI;

// Escape works like the close or back button of the top window.
public sealed partial class UIManager
{
    /// <summary>Position in the corner of the screen, which is outside the content of most pop-ups.</summary>
    private const float CornerX = 1, CornerY = 1;

    private static void HandleBackKey(Root root)
    {
        for (int i = root.ChildCount - 1; i >= 0; i--)
        {
            if (root.ChildAt(i) is not UIWindow { VisibleInTree: true } window) continue;

            Button? closeButton = FindCloseButton(window);
            if (closeButton != null)
            {
                TapCloseButton(root, window, closeButton);
                return;
            }

            // A window that blocks everything below it has to be closed first, even if it has no close button.
            bool coversCorner = root.NodeAt(CornerX, CornerY)?.IsInside(window) == true;
            if (window.Modal || coversCorner)
            {
                FindOutsideClickTarget(root, window).Click();
                return;
            }
        }

        // There's nothing to close above the main screen, so go back on the map.
        Instance.MainUITask?.LeaveMap();
    }

    private static void TapCloseButton(Root root, UIWindow window, Button button)
    {
        (float x, float y) = button.LocalToGlobal(button.Width / 2, button.Height / 2);
        Node? touched = root.NodeAt(x, y);
        if (touched == null) return;

        if (touched.IsInside(button))
            button.Click();
        // If something covers the button, such as a help text, click that instead to close it.
        else if (touched is not Button && touched.IsInside(window))
            touched.Click();
    }

    /// <summary>
    /// Returns the node that a click in the corner of the screen would reach. Windows without a close button are closed by
    /// clicking outside their content.
    /// </summary>
    private static Node FindOutsideClickTarget(Root root, UIWindow window)
    {
        Node? node = root.NodeAt(CornerX, CornerY);
        while (node is { Clicked.Count: 0 } and not Button) node = node.Parent;
        return node?.IsInside(window) == true ? node : window;
    }

    /// <summary>
    /// Returns the last enabled button that closes the window or goes back, or null if there's none. Such buttons are recognized
    /// by their name, or by an icon on or inside them.
    /// </summary>
    /// <param name="button">The enabled button that contains the node, if any.</param>
    private static Button? FindCloseButton(Node node, Button? button = null)
    {
        if (!node.VisibleInTree) return null;
        if (node is Button { Enabled: true } enabledButton) button = enabledButton;

        bool isCloseButton = HasCloseIcon(node) || (node == button && HasCloseName(node));
        if (isCloseButton) return button;

        for (int i = node.ChildCount - 1; i >= 0; i--)
        {
            Button? found = FindCloseButton(node.ChildAt(i), button);
            if (found != null) return found;
        }
        return null;
    }

    private static bool HasCloseIcon(Node node) =>
        node.Icon is "icon-cross" or "icon-back" or "icon-pause" || node is Common.UI_CloseBlue { Name: "Confirm" };

    private static bool HasCloseName(Node node) =>
        node.Name == "BackBtn" || node.Name.Contains("close", StringComparison.OrdinalIgnoreCase);
}
