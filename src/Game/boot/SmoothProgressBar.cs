namespace VelkGame;

/// <summary>
/// Moves a progress bar smoothly. If the task stalls, the bar creeps forward up to 99%, so that it never looks frozen.
/// </summary>
public sealed class SmoothProgressBar(ProgressBar bar)
{
    private const float FollowSpeed = 15, CreepStep = 0.01f, MaxCreepProgress = 0.99f;
    private const double CreepDelay = 2, SlowCreepDelay = 10, MaxStallTime = 20, FastCreepInterval = 1, SlowCreepInterval = 3;

    private float _shownProgress, _target;
    private double _lastProgressTime, _nextCreepTime;
    private Action? _onFinished;
    private bool _hasStarted;

    /// <summary>Resets the progress bar.</summary>
    /// <param name="finishAction">Called once, when the bar is full.</param>
    public void Init(Action? finishAction = null)
    {
        _shownProgress = _target = 0;
        _onFinished = finishAction;
        _hasStarted = false;
        UpdateBar();
    }

    public void Show(float curRealValue, float maxRealValue)
    {
        if (maxRealValue == 0)
            Debug.LogError("SmoothProgressBar.Show(float curRealValue, float maxRealValue) 最大进度为0 被除数不能为0");
        else
            Show(curRealValue / maxRealValue);
    }

    /// <summary>Sets the progress of the task, from 0 to 1. The bar never moves backward.</summary>
    public void Show(float realPercent)
    {
        realPercent = Math.Clamp(realPercent, 0, 1);
        if (realPercent > _target || !_hasStarted) SetTarget(Math.Max(realPercent, _target));
        _hasStarted = true;
    }

    /// <summary>Advances the animation by one frame.</summary>
    public void Tick(float seconds)
    {
        // Keep the bar moving slowly while no progress is reported.
        if (_hasStarted && _target < MaxCreepProgress) CreepForward();
        if (_shownProgress >= _target) return;

        const float invisibleDifference = 0.001f;
        _shownProgress += (_target - _shownProgress) * Math.Min(seconds * FollowSpeed, 1);
        if (_target - _shownProgress < invisibleDifference) _shownProgress = _target;
        UpdateBar();
        if (_shownProgress < 1) return;

        Action? onFinished = _onFinished;
        _onFinished = null;
        onFinished?.Invoke();
    }

    private static double Now => App.Current.Clock.UnscaledTime;

    private void SetTarget(float target)
    {
        _target = target;
        _lastProgressTime = Now;
        _nextCreepTime = Now + CreepDelay + FastCreepInterval;
    }

    private void CreepForward()
    {
        double stallTime = Now - _lastProgressTime;
        if (Now < _nextCreepTime || stallTime >= MaxStallTime) return;

        _target = Math.Min(_target + CreepStep, MaxCreepProgress);
        _nextCreepTime += stallTime < SlowCreepDelay ? FastCreepInterval : SlowCreepInterval;
    }

    private void UpdateBar() => bar.Value = bar.Min + (bar.Max - bar.Min) * _shownProgress;
}
