namespace VelkGame.UI;

public sealed partial class UIManager
{
    /// <summary>
    /// Opens a screen by its name. If there's no such screen, the player sees a message that it isn't available yet.
    /// </summary>
    public UITaskBase? Open(string screen, bool push, params ReadOnlySpan<(string Key, object? Value)> parameters) =>
        Open(screen, push, mode: null, parameters);

    /// <param name="mode">An optional text that the screen can read.</param>
    public UITaskBase? Open(string screen, bool push, string? mode, params ReadOnlySpan<(string Key, object? Value)> parameters)
    {
        if (ScreenAttribute.Find(screen) is { } type)
            return StartUITask(new UIIntentCustom(screen, type, mode).SetParams(parameters), push);
        TipsUtil.OpenNotAvailable();
        return null;
    }

    /// <summary>Creates a screen without showing it, so that it opens faster later.</summary>
    public void Prepare(string screen)
    {
        if (GetTaskBaseByName(screen) == null && ScreenAttribute.Find(screen) is { } type)
            StartUITask(new UIIntent(screen, type, UITaskBase.OnlyPrepared));
    }
}
