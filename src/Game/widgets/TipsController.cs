namespace VelkGame;

/// <summary>Distinguishes long presses from clicks, for controls that show a tooltip while they're being held.</summary>
public static class TipsController
{
    /// <summary>Distinguishes a long press, which usually opens a tooltip, from a normal click.</summary>
    /// <param name="pressAction">Called with true when a long press is detected, and with false when the touch ends.</param>
    /// <param name="clickAction">Called after a click that wasn't a long press.</param>
    public static void AddTips(Node go, Action<bool>? pressAction, Action<Node>? clickAction)
    {
        bool isLongPress = false;
        go.TouchBegan.Set(() => isLongPress = false);
        go.LongPressed.Set(() =>
        {
            isLongPress = true;
            pressAction?.Invoke(true);
        });
        go.TouchEnded.Set(() => pressAction?.Invoke(false));
        go.PointerLeft.Set(() =>
        {
            if (isLongPress) pressAction?.Invoke(false);
        });
        go.Clicked.Set(() =>
        {
            if (!isLongPress) clickAction?.Invoke(go);
        });
    }

    public static void RemoveTips(Node go)
    {
        go.TouchBegan.Clear();
        go.LongPressed.Clear();
        go.TouchEnded.Clear();
        go.PointerLeft.Clear();
        go.Clicked.Clear();
    }
}
