using VelkGame;

namespace UIPrefab;

/// <summary>The combo counter of tap mode. It shows the number of taps in a combo, and the time left for the next one.</summary>
public partial class UI_ComboView
{
    private const double FullComboSeconds = 1, BarMarginSeconds = 0.1, BarSeconds = 0.59;

    private FightModel? _fight;
    private Image? _timeBar;
    private double _hideTime;

    internal void Show(int count, FightModel fight)
    {
        _fight = fight;
        Group[] steps = [m_ComboIcon1, m_ComboIcon2, m_ComboIcon3];
        for (int i = 0; i < steps.Length; i++) steps[i].Visible = i + 1 == count;

        // The third tap is the last one, so there's no time left to show.
        bool canContinue = count is 1 or 2;
        _timeBar = canContinue ? (Image)steps[count - 1].Child("Progress")! : null;
        _hideTime = App.Current.Clock.FrameTime + FullComboSeconds;

        // Hide the counter first, so that its animation starts again.
        Visible = false;
        Visible = true;
    }

    protected override void OnUpdate(float seconds)
    {
        if (_fight == null || _fight.pauseCombo) return;

        // The third tap has no time bar, so its counter is visible for a fixed time.
        if (_timeBar == null)
        {
            Visible = App.Current.Clock.FrameTime < _hideTime;
            return;
        }

        double secondsLeft = _fight.lockTime - _fight.Clock.Now;
        _timeBar.Fill = (float)Math.Clamp((secondsLeft - BarMarginSeconds) / BarSeconds, 0, 1);
        Visible = _fight.comboNum > 0 && secondsLeft > 0;
    }
}

/// <summary>
/// The combo counter of slide mode. It shows how many clears a swap has caused, and is larger for longer combos.
/// </summary>
public partial class UI_ComboView2
{
    private const double ShowSeconds = 1;

    private IDisposable? _hideTimer;
    private Tween? _punch;

    internal void Show(int count)
    {
        string digits = $"{count}";
        m_Icon1.Icon = digits[..1];
        m_Icon2.Visible = digits.Length > 1;
        if (m_Icon2.Visible) m_Icon2.Icon = digits[1..2];
        SoundManager.Instance.Play2DSound($"sc_chip_combo{Math.Clamp(count, 1, 5)}");

        float scale = 1 + Math.Min((count - 1) * 0.3f, 3);
        _punch?.Dispose();
        m_Group.SetScale(scale, scale);
        _punch = m_Group.PunchScale(scale * 0.3f, scale * 0.3f, 0.4);

        Visible = true;
        _hideTimer?.Dispose();
        _hideTimer = App.Current.After(ShowSeconds, () => Visible = false, Scope);
    }
}

public partial class UI_ElementTips
{
    protected override void OnBuilt()
    {
        Clicked.Set(() => Visible = false);
    }
}

/// <summary>Announces a wave.</summary>
public partial class UI_FightWave
{
    private IDisposable? _hideTimer;

    internal void Show(double seconds, int wave, int waveCount)
    {
        bool isBossWave = wave == waveCount;
        m_boss.Visible = isBossWave;
        m_wa.Visible = !isBossWave;
        // The first two waves show their number, and later ones an icon.
        m_Image1.Visible = wave == 1;
        m_Image2.Visible = wave == 2;
        Visible = true;

        _hideTimer?.Dispose();
        _hideTimer = App.Current.After(seconds, () => Visible = false, Scope, unscaled: true);
    }
}

/// <summary>Shows the progress through the waves of a fight.</summary>
public partial class UI_FightProgress
{
    internal void Show(int wave, int waveCount)
    {
        Visible = true;
        Group[] points = [m_Point1, m_Point2, m_Point3];
        for (int i = 0; i < points.Length; i++)
        {
            int pointWave = i + 1;
            points[i].Visible = pointWave < waveCount;
            points[i].Child("Select")!.Visible = pointWave == wave;
            points[i].Child("Done")!.Visible = pointWave < wave;
        }
        m_Boss.Child("Select")!.Visible = wave == waveCount;
    }
}
