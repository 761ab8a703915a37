using System.Collections;
using Common;

namespace VelkGame;

/// <summary>
/// Waits for what may never come. When there is trouble, the player hears of it and can try again at once or leave; the game
/// also tries again by itself, after longer and longer pauses.
/// </summary>
public static class Patience
{
    private const double FirstPause = 2, LongestPause = 30;

    /// <param name="arrived">Ends the wait.</param>
    /// <param name="trouble">What keeps it from coming, as a key of the texts; null while it may still come.</param>
    /// <param name="again">Tries once more. Without it, waiting is all that can be done.</param>
    public static IEnumerator Until(Func<bool> arrived, Func<string?> trouble, Action? again = null)
    {
        double pause = FirstPause;
        double? againAt = null;
        PopUpPanelParams? box = null;
        while (!arrived())
        {
            if (againAt <= App.Current.Clock.UnscaledTime) Try();
            else if (againAt == null && trouble() is { } reason)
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
            Msg = reason, StyleType = MessageBoxStyleType.OK_CANCLE, HideCloseBtn = true, NeedsAnswer = true,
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
            again?.Invoke();
        }
    }
}
