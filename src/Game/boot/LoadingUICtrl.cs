using UIPrefab;

namespace VelkGame;

/// <summary>The loading screen: a bar with what the game is doing, and the versions.</summary>
public sealed class LoadingUICtrl : Node
{
    private readonly UI_LoadingScreen _screen = UI_LoadingScreen.CreateInstance();
    private readonly SmoothProgressBar _bar;

    public LoadingUICtrl()
    {
        _bar = new SmoothProgressBar(_screen.m_progressBar);
        Add(_screen);
        App.Current.Root.Add(this);
    }

    public void SetProgressValue(int value, string text)
    {
        _bar.Show(value, 100);
        _screen.m_progressText.Text = text;
    }

    /// <summary>The same for an update, which has a line of its own while it runs.</summary>
    public void SetUpdateProValue(int value, string text)
    {
        _bar.Show(value, 100);
        _screen.m_updateProgressText.Visible = value is > 0 and < 100;
        _screen.m_updateProgressText.PlainText = text;
    }

    public void SetEngineVersion(string text) => _screen.m_engineText.Text = text;

    public void SetResVersion(string text) => _screen.m_resVersionText.Text = text;

    /// <summary>Shows what is good to know for beginners, one thing after another.</summary>
    public void ShowTips()
    {
    }

    protected override void OnUpdate(float seconds) => _bar.Tick(seconds);
}
