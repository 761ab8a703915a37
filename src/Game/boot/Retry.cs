using System.Collections;
using Common;

namespace VelkGame;

/// <summary>
/// Waits for what may never come. When there is trouble, the player hears of it and can try again at once or leave; the game
/// also tries again by itself, after longer and longer pauses.
/// </summary>
public static class Retry
{
    private const double FirstPause = 2, LongestPause = 30;

    /// <param name="condition">Ends the wait.</param>
    /// <param name="getProblem">What keeps it from coming, as a key of the texts; null while it may still come.</param>
    /// <param name="retry">Tries once more. Without it, waiting is all that can be done.</param>
    public static IEnumerator Until(Func<bool> condition, Func<string?> getProblem, Action? retry = null)
    {
        double pause = FirstPause;
        double? againAt = null;
        PopUpPanelParams? box = null;
        while (!condition())
        {
            if (againAt <= App.Current.Clock.UnscaledTime) Try();
            else if (againAt == null && getProblem() is { } reason)
            {
                // Another message may have taken its place.
                if (box?.Msg != reason || !UIManager.Instance.IsUIShow(ComDef.PopUpPanel)) PopUpUtil.OpenPopUp(box = Tell(reason));
                againAt = App.Current.Clock.UnscaledTime + pause;
                pause = Math.Min(pause * 2, LongestPause);
            }
            yield return null;
        }
        if (box != null) PopUpUtil.ClosePopUp(box);

        PopUpPanelParams Tell(string reason) => new()
        {
            Msg = reason, StyleType = MessageBoxStyleType.OK_CANCLE, HideCloseBtn = true, RequiresChoice = true,
            OkTitle = "error_message0005", CancleTitle = Texts.StartQuit, CancleAction = GameUtil.QuitGame,
            OkAction = () =>
            {
                box = null;
                Try();
            },
        };

        void Try()
        {
            againAt = null;
            retry?.Invoke();
        }
    }
}
