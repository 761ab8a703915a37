using System.Collections;
using MainUI;

namespace VelkGame;

/// <summary>The clouds that close over one place and open over the next.</summary>
[Screen(ComDef.SwitchCloudUITask, Order = 2)]
public sealed class SwitchCloudUITask(string name) : PanelTask<UI_SwitchCloudPanel>(name)
{
    private const double MostSecondsForPictures = 1.5;

    private Routine? _opening;
    private Action? _covered;
    private bool _closed;

    /// <summary>They open at this moment.</summary>
    public bool IsOpening => m_GOCreated && Clouds.m_tMoveOut.Playing;

    private UI_SwitchCloud Clouds => panel.m_SwitchCloud;

    /// <summary>Closes them. Closed ones stay as they are.</summary>
    public void CloudPlay(Action? cb)
    {
        _covered += cb;
        if (_closed) Cover();
        else if (!Clouds.m_tMoveIn.Playing)
        {
            Clouds.m_tMoveIn.Play(() =>
            {
                // Nobody sees a pause behind closed clouds.
                GameUtil.GCCollect();
                Cover();
            });
        }
    }

    /// <summary>
    /// Opens them, once all pictures behind them are drawn, and goes. Whoever closes them meanwhile cancels that.
    /// </summary>
    public void CloudPlayReverse(Action? cb)
    {
        _opening?.Dispose();
        _opening = App.Current.Routines.Start(Open(cb), Scope);
    }

    protected override void StartUpdateView()
    {
        if (m_intent?.TargetMode == "Hide")
        {
            Close();
            return;
        }
        _opening?.Dispose();
        Clouds.m_tMoveOut.Stop(toEnd: false);
        mWindow!.Touchable = true;
        if (m_intent?.TargetMode != "Hold") return;
        Clouds.m_tMoveIn.Stop();
        Clouds.m_tMoveIn.SetPose(Clouds.m_tMoveIn.TotalTime);
        Cover();
    }

    private void Cover()
    {
        _closed = true;
        Action? covered = _covered;
        _covered = null;
        covered?.Invoke();
    }

    private IEnumerator Open(Action? cb)
    {
        while (Clouds.m_tMoveIn.Playing) yield return null;
        double limit = App.Current.Clock.UnscaledTime + MostSecondsForPictures;
        // What has just appeared asks for its pictures when it is drawn for the first time.
        do yield return new WaitForEndOfFrame();
        while (Pictures.IsDrawing && App.Current.Clock.UnscaledTime < limit);
        _closed = false;
        mWindow!.Touchable = false;
        Clouds.m_tMoveOut.Play(() =>
        {
            Close();
            cb?.Invoke();
        });
    }
}

/// <summary>A plain ground that hides everything.</summary>
[Screen(ComDef.LogoMaskUITask, Order = 2)]
public sealed class LogoMaskUITask(string name) : PanelTask<UI_LogoMask>(name)
{
    protected override void StartUpdateView()
    {
        if (m_intent?.TargetMode == "Hide") Close();
    }
}
