namespace VelkGame;

/// <summary>Helper methods for controls.</summary>
public static class StaticUtil
{
    private const float PressedScale = 0.8f;
    private const double PressSeconds = 0.1;

    /// <summary>Time that players need to notice that a row of a list has changed, in seconds.</summary>
    private const double ReactionSeconds = 0.4;

    /// <summary>Colors of the elements 1 to 5, for texts and icons.</summary>
    public static readonly string[] elementColor = ["F5573E", "CE8FFF", "8CE340", "EBEB57", "12A2FC"];

    /// <summary>
    /// Sets the action that runs when a button or any other node is clicked. This replaces the previous action.
    /// </summary>
    /// <param name="interval">Minimum time between two clicks, in seconds.</param>
    public static void AddButtonClick(
        Node go, Action call, EmSound sound = EmSound.ui_ok, float interval = 0, bool showClickEffect = true)
    {
        string soundName = sound == EmSound.none ? "" : sound.ToString();
        if (go is Button button)
        {
            button.Sound = soundName;
            button.ClickInterval = interval;
            button.Clicked.Set(call);
        }
        else
        {
            SetNodeAction(go, call, soundName, interval, showClickEffect);
        }
    }

    /// <summary>Makes a node that isn't a button behave like one.</summary>
    private static void SetNodeAction(Node node, Action action, string sound, float interval, bool showClickEffect)
    {
        double lastClick = double.MinValue;
        float normalScaleX = node.ScaleX;
        float normalScaleY = node.ScaleY;
        node.Clicked.Set(() =>
        {
            double now = App.Current.Clock.UnscaledTime;
            if (now - lastClick < interval) return;

            lastClick = now;
            if (sound != "") App.Current.Sound.Play(sound);
            if (showClickEffect)
            {
                node.SetScale(normalScaleX * PressedScale, normalScaleY * PressedScale);
                node.ScaleTo(normalScaleX, normalScaleY, PressSeconds);
            }
            action();
        });
    }

    /// <summary>Sets an action that runs on each click, and repeatedly while the button is held.</summary>
    public static void SetRepeatingAction(this Button button, Action action)
    {
        button.Clicked.Set(action);
        button.Held.Set(action);
    }

    /// <summary>
    /// Ignores clicks for a moment, because the button's row now shows something else. The player may still be about to tap what
    /// was there before.
    /// </summary>
    public static void IgnoreLateClicks(this Button button) => button.IgnoreClicks(ReactionSeconds);

    /// <summary>Lets a button accept the next click immediately.</summary>
    public static void ClearButtonInterval(Button go) => go.AcceptClicks();

    /// <summary>Shows an attribute's icon in an element's color.</summary>
    public static void SetPropertIcon(Image loader, string icon, int element) =>
        SetPropertIcon_path(loader, PathUtil.GetCommonIconURL(icon), element);

    public static void SetPropertIcon_path(Image loader, string path, int element)
    {
        loader.Icon = path;
        loader.Colors = ElementLook.GetPalette(element);
    }
}
