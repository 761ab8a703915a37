namespace VelkGame.Engine;

/// <summary>Runs all tweens of an app.</summary>
public sealed class Tweens(Clock clock)
{
    private readonly List<Tween?> _running = [];
    private bool _stepping;

    internal double GetTime(bool unscaled) => unscaled ? clock.UnscaledTime : clock.FrameTime;

    internal void Add(Tween tween) => _running.Add(tween);

    internal void Remove(Tween tween)
    {
        int index = _running.IndexOf(tween);
        if (index < 0) return;
        if (_stepping) _running[index] = null;
        else _running.RemoveAt(index);
    }

    internal void Step()
    {
        _stepping = true;
        // Tweens that are added during this step begin in the next one.
        int count = _running.Count;
        for (int i = 0; i < count; i++)
        {
            Tween? tween = _running[i];
            if (tween == null) continue;
            try { tween.Step(); }
            catch (Exception e)
            {
                EngineLog.Error("A tween failed", e);
                tween.Dispose();
            }
        }
        _stepping = false;
        // Tweens that were removed during this step have only been replaced with null.
        _running.RemoveAll(tween => tween == null);
    }
}
