namespace VelkGame;

/// <summary>Tells a long press from a click: for things that explain themselves while a finger rests on them.</summary>
public static class TipsController
{
    /// <param name="pressAction">Hears true when a press has become long, and false when it ends.</param>
    /// <param name="clickAction">Hears of a press that ended before it was long.</param>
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
