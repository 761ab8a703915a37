namespace VelkGame.UI;

public sealed partial class UIManager
{
    /// <summary>
    /// Opens a screen by its name. If there's no such screen, the player sees a message that it isn't available yet.
    /// </summary>
    public UITaskBase? Open(string screen, bool push, params ReadOnlySpan<(string Key, object? Value)> parameters) =>
        Open(screen, push, mode: null, parameters);

    /// <param name="mode">A word that tells the screen how to open, such as "AllianceBoss".</param>
    public UITaskBase? Open(string screen, bool push, string? mode, params ReadOnlySpan<(string Key, object? Value)> parameters)
    {
        Type? type = ScreenAttribute.FindClass(screen);
        if (type == null)
        {
            TipsUtil.OpenNotAvailable();
            return null;
        }

        UIIntentCustom intent = new UIIntentCustom(screen, type, mode).SetParams(parameters);
        return StartUITask(intent, push);
    }

    /// <summary>Creates a screen without showing it, so that it opens faster later.</summary>
    public void PrepareScreen(string screen)
    {
        if (GetTaskBaseByName(screen) != null) return;

        Type? type = ScreenAttribute.FindClass(screen);
        if (type != null) StartUITask(new UIIntent(screen, type, UITaskBase.PrepareMode));
    }
}
