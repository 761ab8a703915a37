using UIPrefab;

namespace VelkGame;

/// <summary>The loading screen: a bar with what the game is doing, something to read, and the versions.</summary>
public sealed class LoadingUICtrl : Node
{
    private const double TipSeconds = 6;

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

    /// <summary>How many stages share the bar, and which of them runs, from 1.</summary>
    public float totalStep { get; set; } = 1;
    public int curStep { get; set; } = 1;

    /// <summary>Moves the bar, 0 to 100, and tells what the game is doing: a key of the texts, or words.</summary>
    public void SetProgressValue(int value, string text)
    {
        _bar.Show(OfAll(value), 100);
        _screen.m_progressText.Text = text;
    }

    /// <summary>The same for an update, which has a line of its own while it runs.</summary>
    public void SetUpdateProValue(int value, string text)
    {
        value = OfAll(value);
        _bar.Show(value, 100);
        _screen.m_updateProgressText.Visible = value is > 0 and < 100;
        _screen.m_updateProgressText.PlainText = text;
    }

    public void SetEngineVersion(string text) => _screen.m_engineText.Text = text;

    public void SetResVersion(string text) => _screen.m_resVersionText.Text = text;

    /// <summary>Gives beginners something to read, one thing after another.</summary>
    public void ShowTips()
    {
        IEnumerable<string> keys = Enumerable.Range(1, 99).Select(number => "LoadingTip" + number);
        string[] tips = [.. keys.TakeWhile(LocalizationManager.Instance.HasKey)];
        if (tips.Length == 0) return;
        int next = Random.Shared.Next(tips.Length);
        Show();

        void Show()
        {
            _screen.m_Tips.m_Tip.Text = tips[next++ % tips.Length];
            _screen.m_Tips.m_next.Play();
            App.Current.After(TipSeconds, Show, Scope);
        }
    }

    /// <summary>Uncovers what lies below, and ends.</summary>
    public void FadeOut()
    {
        Touchable = false;
        Tween.Run(0.25, part => Alpha = 1 - part).OnComplete(Dispose).OwnedBy(Scope);
    }

    protected override void OnUpdate(float seconds) => _bar.Tick(seconds);

    private int OfAll(int value) => Math.Clamp((int)(value / totalStep + (curStep - 1) * 100 / totalStep), 0, 100);
}
