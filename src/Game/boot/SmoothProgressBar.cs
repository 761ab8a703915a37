namespace VelkGame;

/// <summary>
/// Moves a progress bar smoothly. If the task stalls, the bar creeps forward up to 99%, so that it never looks frozen.
/// </summary>
public sealed class SmoothProgressBar(ProgressBar bar)
{
    private const float Pace = 15, Creep = 0.01f, Last = 0.99f;
    private const double FirstPause = 2, SecondPause = 10, GivesUp = 20, FastCreep = 1, SlowCreep = 3;

    private float _shown, _target;
    private double _stoodSince, _nextCreep;
    private Action? _finished;
    private bool _reported;

    /// <summary>Resets the progress bar.</summary>
    /// <param name="finishAction">Called once, when the bar is full.</param>
    public void Init(Action? finishAction = null)
    {
        _shown = _target = 0;
        _finished = finishAction;
        _reported = false;
        Draw();
    }

    public void Show(float curRealValue, float maxRealValue)
    {
        if (maxRealValue == 0) Debug.LogError("SmoothProgressBar.Show(float curRealValue, float maxRealValue) 最大进度为0 被除数不能为0");
        else Show(curRealValue / maxRealValue);
    }

    /// <summary>Sets the progress of the task, from 0 to 1. The bar never moves backward.</summary>
    public void Show(float realPercent)
    {
        realPercent = Math.Clamp(realPercent, 0, 1);
        if (realPercent > _target || !_reported) Stand(Math.Max(realPercent, _target));
        _reported = true;
    }

    /// <summary>Advances the animation by one frame.</summary>
    public void Tick(float seconds)
    {
        if (_reported && _target < Last) CreepOn();
        if (_shown >= _target) return;
        _shown += (_target - _shown) * Math.Min(seconds * Pace, 1);
        if (_target - _shown < 0.001f) _shown = _target;
        Draw();
        if (_shown < 1) return;
        Action? finished = _finished;
        _finished = null;
        finished?.Invoke();
    }

    private static double Now => App.Current.Clock.UnscaledTime;

    private void Stand(float target)
    {
        _target = target;
        _stoodSince = Now;
        _nextCreep = Now + FirstPause + FastCreep;
    }

    private void CreepOn()
    {
        double stood = Now - _stoodSince;
        if (Now < _nextCreep || stood >= GivesUp) return;
        _target = Math.Min(_target + Creep, Last);
        _nextCreep += stood < SecondPause ? FastCreep : SlowCreep;
    }

    private void Draw() => bar.Value = bar.Min + (bar.Max - bar.Min) * _shown;
}
