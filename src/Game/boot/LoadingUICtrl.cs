using UIPrefab;

namespace VelkGame;

/// <summary>
/// The loading screen: a progress bar with status text, loading tips, and the versions of the game and its data.
/// </summary>
public sealed class LoadingUICtrl : Node
{
    private const double TipInterval = 6;

    private readonly UI_LoadingScreen _screen = UI_LoadingScreen.CreateInstance();
    private readonly SmoothProgressBar _bar;

    public LoadingUICtrl()
    {
        Name = "LoadingUI";
        SortingOrder = 2;
        _bar = new SmoothProgressBar(_screen.m_progressBar);
        Add(_screen);
        App.Current.Root.Add(this);
    }

    /// <summary>
    /// Number of stages that share the progress bar. <see cref="curStep"/> is the number of the current one, starting at 1.
    /// </summary>
    public float totalStep { get; set; } = 1;
    public int curStep { get; set; } = 1;

    /// <summary>Updates the progress bar and the status text.</summary>
    /// <param name="value">Progress of the current stage in percent.</param>
    /// <param name="text">The status text or its key.</param>
    public void SetProgressValue(int value, string text)
    {
        _bar.Show(GetTotalProgress(value), 100);
        _screen.m_progressText.Text = text;
    }

    /// <summary>Updates the progress bar and the separate status text for updates, which is hidden at 0% and 100%.</summary>
    public void SetUpdateProValue(int value, string text)
    {
        value = GetTotalProgress(value);
        _bar.Show(value, 100);
        _screen.m_updateProgressText.Visible = value is > 0 and < 100;
        _screen.m_updateProgressText.PlainText = text;
    }

    public void SetEngineVersion(string text) => _screen.m_engineText.Text = text;

    public void SetResVersion(string text) => _screen.m_resVersionText.Text = text;

    /// <summary>Shows the loading tips one after another, starting with a random one.</summary>
    public void ShowTips()
    {
        IEnumerable<string> keys = Enumerable.Range(1, 99).Select(number => "LoadingTip" + number);
        string[] tips = [.. keys.TakeWhile(LocalizationManager.Instance.HasKey)];
        if (tips.Length == 0) return;

        int index = Random.Shared.Next(tips.Length);
        ShowNext();

        void ShowNext()
        {
            _screen.m_Tips.m_Tip.Text = tips[index];
            _screen.m_Tips.m_next.Play();
            index = (index + 1) % tips.Length;
            App.Current.After(TipInterval, ShowNext, Scope);
        }
    }

    /// <summary>Fades the loading screen out and removes it.</summary>
    public void FadeOut()
    {
        Touchable = false;
        Tween.Run(0.25, part => Alpha = 1 - part).OnComplete(Dispose).OwnedBy(Scope);
    }

    protected override void OnUpdate(float seconds) => _bar.Tick(seconds);

    private int GetTotalProgress(int value)
    {
        float currentStage = value / totalStep;
        float previousStages = (curStep - 1) * 100 / totalStep;
        return Math.Clamp((int)(currentStage + previousStages), 0, 100);
    }
}
