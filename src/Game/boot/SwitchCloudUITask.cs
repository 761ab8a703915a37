using System.Collections;
using MainUI;

namespace VelkGame;

/// <summary>The clouds that close over one place and open over the next.</summary>
[Screen(ComDef.SwitchCloudUITask, Order = 2)]
public sealed class SwitchCloudUITask(string name) : PanelTask<UI_SwitchCloudPanel>(name)
{
    private const double MostSecondsForPictures = 1.5;

    private UI_SwitchCloud Clouds => panel.m_SwitchCloud;

    /// <summary>They open at this moment.</summary>
    public bool IsOpening => m_GOCreated && Clouds.m_tMoveOut.Playing;

    /// <summary>Closes them.</summary>
    public void CloudPlay(Action? cb) => Clouds.m_tMoveIn.Play(cb);

    /// <summary>Opens them, once all pictures behind them are drawn, and goes.</summary>
    public void CloudPlayReverse(Action? cb) => App.Current.Routines.Start(Open(cb), Scope);

    protected override void StartUpdateView()
    {
        if (m_intent?.TargetMode == "Hide")
        {
            CloseFromUpdate();
            return;
        }
        Clouds.m_tMoveOut.Stop(toEnd: false);
        mWindow!.Touchable = true;
        mWindow.Show();
        if (m_intent?.TargetMode == "Hold") Clouds.m_tMoveIn.SetPose(Clouds.m_tMoveIn.TotalTime);
    }

    private IEnumerator Open(Action? cb)
    {
        while (Clouds.m_tMoveIn.Playing) yield return null;
        double limit = App.Current.Clock.UnscaledTime + MostSecondsForPictures;
        // What has just appeared asks for its pictures when it is drawn for the first time.
        do yield return new WaitForEndOfFrame();
        while (Pictures.Busy && App.Current.Clock.UnscaledTime < limit);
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
        if (m_intent?.TargetMode == "Hide") CloseFromUpdate();
        else mWindow!.Show();
    }
}
