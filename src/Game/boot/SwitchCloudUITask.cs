using System.Collections;
using MainUI;

namespace VelkGame;

/// <summary>Covers the screen with clouds while the scene behind them changes.</summary>
[Screen(ComDef.SwitchCloudUITask, Order = 2)]
public sealed class SwitchCloudUITask(string name) : PanelTask<UI_SwitchCloudPanel>(name)
{
    private const double MaxPictureDelay = 1.5;

    private Routine? _openingRoutine;
    private Action? _onClosed, _onOpened;
    private bool _isClosed;

    /// <summary>Whether the opening animation is playing.</summary>
    public bool IsOpening => m_GOCreated && OpeningAnimation.Playing;

    private Transition ClosingAnimation => panel.m_SwitchCloud.m_tMoveIn;
    private Transition OpeningAnimation => panel.m_SwitchCloud.m_tMoveOut;

    /// <summary>Closes the clouds if they aren't closed yet, and then runs the callback.</summary>
    public void CloudPlay(Action? cb)
    {
        _onClosed += cb;
        if (_isClosed)
        {
            OnClosed();
        }
        else if (!ClosingAnimation.Playing)
        {
            ClosingAnimation.Play(() =>
            {
                // Free memory now, because a short pause isn't noticeable while the clouds are closed.
                GameUtil.GCCollect();
                OnClosed();
            });
        }
    }

    /// <summary>
    /// Opens the clouds once all pictures behind them have been drawn. Then closes this screen and runs the callback.
    /// <see cref="CloudPlay"/> cancels all of this, because the player leaves for another place.
    /// </summary>
    public void CloudPlayReverse(Action? cb)
    {
        _openingRoutine?.Dispose();
        _onOpened = cb;
        _openingRoutine = App.Current.Routines.Start(OpenWhenReady(), Scope);
    }

    /// <summary>
    /// Prepares the clouds. In the mode "Hold", they're closed immediately. In the mode "Hide", they disappear. Without a mode,
    /// <see cref="CloudPlay"/> closes them afterward.
    /// </summary>
    protected override void StartUpdateView()
    {
        string? mode = m_intent?.TargetMode;
        if (mode == "Hide")
        {
            Close();
            return;
        }

        // The clouds may still be opening.
        _openingRoutine?.Dispose();
        OpeningAnimation.Stop(toEnd: false);
        mWindow!.Touchable = true;
        if (mode == "Hold")
        {
            // A fight is about to begin. The player has already arrived at the place behind the clouds, and will return there.
            RunOpenedCallback();
            ShowClosed();
        }
        _onOpened = null;
    }

    /// <summary>Shows closed clouds, without an animation.</summary>
    private void ShowClosed()
    {
        ClosingAnimation.Stop();
        ClosingAnimation.JumpTo(ClosingAnimation.TotalTime);
        OnClosed();
    }

    private void OnClosed()
    {
        _isClosed = true;
        Action? onClosed = _onClosed;
        _onClosed = null;
        onClosed?.Invoke();
    }

    private void RunOpenedCallback()
    {
        Action? onOpened = _onOpened;
        _onOpened = null;
        onOpened?.Invoke();
    }

    private IEnumerator OpenWhenReady()
    {
        while (ClosingAnimation.Playing) yield return null;
        double deadline = App.Current.Clock.UnscaledTime + MaxPictureDelay;
        do
        {
            // Wait for a frame first, because a new screen doesn't request its pictures until it's drawn.
            yield return new WaitForEndOfFrame();
        }
        while (Pictures.IsDrawing && App.Current.Clock.UnscaledTime < deadline);

        _isClosed = false;
        mWindow!.Touchable = false;
        OpeningAnimation.Play(() =>
        {
            Close();
            RunOpenedCallback();
        });
    }
}

/// <summary>Covers everything with a plain background.</summary>
[Screen(ComDef.LogoMaskUITask, Order = 2)]
public sealed class LogoMaskUITask(string name) : PanelTask<UI_LogoMask>(name)
{
    protected override void StartUpdateView()
    {
        if (m_intent?.TargetMode == "Hide") Close();
    }
}
