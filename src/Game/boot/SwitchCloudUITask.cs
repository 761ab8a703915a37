using MainUI;

namespace VelkGame;

/// <summary>The clouds that close over one place and open over the next.</summary>
[Screen(ComDef.SwitchCloudUITask, Order = 2)]
public sealed class SwitchCloudUITask(string name) : PanelTask<UI_SwitchCloudPanel>(name)
{
    private UI_SwitchCloud Clouds => panel.m_SwitchCloud;

    /// <summary>Closes them.</summary>
    public void CloudPlay(Action? cb) => Clouds.m_tMoveIn.Play(cb);

    /// <summary>Opens them and goes. The place below can be touched at once.</summary>
    public void CloudPlayReverse(Action? cb)
    {
        Clouds.m_tMoveIn.Stop();
        mWindow!.Touchable = false;
        Clouds.m_tMoveOut.Play(() =>
        {
            Close();
            cb?.Invoke();
        });
    }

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
