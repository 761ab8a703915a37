using System.Collections;
using Common;

namespace VelkGame;

/// <summary>
/// Waits for something that can fail. If there's a problem, the player sees a message and can retry or quit. Automatic retries
/// follow at increasing intervals.
/// </summary>
public static class Retry
{
    private const double FirstPause = 2, MaxPause = 30;

    /// <summary>Waits until a condition is met.</summary>
    /// <param name="condition">The condition.</param>
    /// <param name="getProblem">Returns the text that describes the problem, or null if there's none.</param>
    /// <param name="retry">Retries. If null, the game only keeps waiting.</param>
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
                // Open the message again if a different one has replaced it.
                if (box?.Msg != reason || !UIManager.Instance.IsUIShow(ComDef.PopUpPanel)) PopUpUtil.OpenPopUp(box = Tell(reason));
                againAt = App.Current.Clock.UnscaledTime + pause;
                pause = Math.Min(pause * 2, MaxPause);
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
