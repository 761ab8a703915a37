namespace VelkGame.UI;

public sealed partial class UIManager
{
    /// <summary>Starts a screen by its name, with parameters. A screen that doesn't exist is only logged.</summary>
    public UITaskBase? Open(string screen, bool push, params ReadOnlySpan<(string Key, object? Value)> parameters)
    {
        if (ScreenAttribute.Find(screen) is not { } type)
        {
            Debug.LogWarning($"There is no screen {screen} yet");
            return null;
        }
        var intent = new UIIntentCustom(screen, type);
        foreach ((string key, object? value) in parameters) intent.SetParam(key, value);
        return StartUITask(intent, push);
    }
}
