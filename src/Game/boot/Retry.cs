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

    private static double Now => App.Current.Clock.UnscaledTime;

    /// <summary>Waits until a condition is met.</summary>
    /// <param name="condition">Returns whether the wait is over.</param>
    /// <param name="getProblem">Returns the text that describes the problem, or null if there's none.</param>
    /// <param name="retry">Starts another attempt. If null, the game just keeps waiting.</param>
    public static IEnumerator Until(Func<bool> condition, Func<string?> getProblem, Action? retry = null)
    {
        double pause = FirstPause;
        double? nextRetry = null;
        PopUpPanelParams? message = null;

        while (!condition())
        {
            if (nextRetry <= Now)
            {
                RetryNow();
            }
            else if (nextRetry == null && getProblem() is { } problem)
            {
                ShowProblem(problem);
                nextRetry = Now + pause;
                pause = Math.Min(pause * 2, MaxPause);
            }
            yield return null;
        }
        if (message != null) PopUpUtil.ClosePopUp(message);

        void ShowProblem(string problem)
        {
            // Open the message again if a different one has replaced it.
            bool isVisible = message?.Msg == problem && UIManager.Instance.IsUIShow(ComDef.PopUpPanel);
            if (isVisible) return;

            message = new PopUpPanelParams
            {
                Msg = problem,
                StyleType = MessageBoxStyleType.OK_CANCLE,
                HideCloseBtn = true,
                RequiresChoice = true,
                OkTitle = Texts.TryAgain,
                OkAction = OnRetryClicked,
                CancleTitle = Texts.StartQuit,
                CancleAction = GameUtil.QuitGame,
            };
            PopUpUtil.OpenPopUp(message);
        }

        void OnRetryClicked()
        {
            message = null;
            RetryNow();
        }

        void RetryNow()
        {
            nextRetry = null;
            retry?.Invoke();
        }
    }
}
