namespace VelkGame.UI;

public sealed partial class UIManager
{
    /// <summary>Starts a screen by its name, with parameters. The player hears of one that the game doesn't have yet.</summary>
    public UITaskBase? Open(string screen, bool push, params ReadOnlySpan<(string Key, object? Value)> parameters) =>
        Open(screen, push, mode: null, parameters);

    /// <param name="mode">A word that the screen reads.</param>
    public UITaskBase? Open(string screen, bool push, string? mode, params ReadOnlySpan<(string Key, object? Value)> parameters)
    {
        if (ScreenAttribute.Find(screen) is { } type)
            return StartUITask(new UIIntentCustom(screen, type, mode).SetParams(parameters), push);
        TipsUtil.OpenNotAvailable();
        return null;
    }

    /// <summary>Makes a screen without showing it, so that it can come without delay.</summary>
    public void Prepare(string screen)
    {
        if (GetTaskBaseByName(screen) == null && ScreenAttribute.Find(screen) is { } type)
            StartUITask(new UIIntent(screen, type, UITaskBase.OnlyPrepared));
    }
}
