using System.Numerics;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>What a repeated tween does at its end.</summary>
public enum LoopKind { Restart, Yoyo }

/// <summary>
/// A change over time. It runs by itself from the frame in which it is made; disposing it stops it where it stands,
/// without its completion callback.
/// </summary>
public sealed class Tween : IDisposable
{
    private readonly Tweens _runner;
    private readonly Action<float> _apply;
    private readonly double _seconds;
    private Action? _begin, _onComplete;
    private Ease _ease = Engine.Ease.OutQuad;
    private LoopKind _loopKind;
    private int _loops = 1;
    private double _delay, _startedAt, _position = -1;
    private bool _unscaled;
    private int _turn;
    private Action? _leaveOwners;
    private Tween[] _parts = [];

    private Tween(double seconds, Action<float> apply, Action? begin = null)
    {
        _runner = App.Current.Tweens;
        _apply = apply;
        _begin = begin;
        _seconds = Math.Max(seconds, 0);
        _startedAt = _runner.Now(false);
        _runner.Add(this);
    }

    public bool Running { get; private set; } = true;

    /// <summary>All seconds with delay and repetitions; endless tweens never get there.</summary>
    private double Total => _delay + (_loops < 0 ? double.PositiveInfinity : _seconds * _loops);

    /// <summary>Calls <paramref name="apply"/> with the eased part of the way, 0 to 1.</summary>
    public static Tween Run(double seconds, Action<float> apply) => new(seconds, apply);

    public static Tween To(float from, float to, double seconds, Action<float> set) =>
        new(seconds, part => set(from + (to - from) * part));

    public static Tween To(Vector2 from, Vector2 to, double seconds, Action<Vector2> set) =>
        new(seconds, part => set(from + (to - from) * part));

    public static Tween To(SKColor from, SKColor to, double seconds, Action<SKColor> set) =>
        new(seconds, part => set(Mix(from, to, part)));

    /// <summary>From the value at the first step to <paramref name="to"/>.</summary>
    public static Tween To(Func<Vector2> get, Vector2 to, double seconds, Action<Vector2> set)
    {
        Vector2 from = default;
        return new Tween(seconds, part => set(from + (to - from) * part), () => from = get());
    }

    public static Tween To(Func<float> get, float to, double seconds, Action<float> set) =>
        To(() => new Vector2(get(), 0), new Vector2(to, 0), seconds, value => set(value.X));

    /// <summary>
    /// Swings out by <paramref name="amount"/> and comes to rest. <paramref name="set"/> gets the offset from the resting place.
    /// </summary>
    /// <param name="vibrations">Half swings in a second.</param>
    /// <param name="elasticity">How far it swings to the other side, 0 to 1.</param>
    public static Tween Punch(Vector2 amount, double seconds, Action<Vector2> set, int vibrations = 10, float elasticity = 1)
    {
        float swings = Math.Max(2, (float)Math.Floor(vibrations * seconds));
        return new Tween(seconds, part =>
        {
            float swing = MathF.Sin(part * swings * MathF.PI) * (1 - part);
            set(part >= 1 ? Vector2.Zero : amount * (swing < 0 ? swing * elasticity : swing));
        });
    }

    /// <summary>Shakes; <paramref name="set"/> gets the offset from the resting place.</summary>
    /// <param name="vibrations">Jolts in a second.</param>
    /// <param name="randomness">How far a jolt leaves the straight line back, in degrees.</param>
    public static Tween Shake(double seconds, Vector2 strength, Action<Vector2> set, int vibrations = 10, float randomness = 90,
        bool fade = true)
    {
        int jolts = Math.Max(2, (int)(vibrations * seconds));
        float angle = Random.Shared.NextSingle() * MathF.Tau;
        int jolt = -1;
        Vector2 from = default, to = default;
        return new Tween(seconds, part =>
        {
            int now = Math.Min((int)(part * jolts), jolts - 1);
            if (now != jolt)
            {
                jolt = now;
                from = to;
                angle += MathF.PI + (Random.Shared.NextSingle() * 2 - 1) * randomness * MathF.PI / 180;
                to = now == jolts - 1 ? Vector2.Zero
                    : strength * new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * (fade ? 1 - (float)now / jolts : 1);
            }
            set(Vector2.Lerp(from, to, part * jolts - now));
        }).Ease(Engine.Ease.Linear);
    }

    /// <summary>Only lets time pass: for pauses in a sequence and for delayed calls.</summary>
    public static Tween Wait(double seconds) => new(seconds, _ => { });

    /// <summary>One after another.</summary>
    public static Tween Sequence(params ReadOnlySpan<Tween> parts)
    {
        var starts = new double[parts.Length];
        double seconds = 0;
        for (int i = 0; i < parts.Length; i++)
        {
            if (double.IsInfinity(parts[i].Total)) throw new ArgumentException("An endless tween can't be a part of another.");
            parts[i]._runner.Remove(parts[i]);
            starts[i] = seconds;
            seconds += parts[i].Total;
        }
        Tween[] children = parts.ToArray();
        double last = 0;
        return new Tween(seconds, part =>
        {
            double now = part * seconds;
            // Backwards, the earlier part has the last word about a value that several parts change.
            if (now < last) for (int i = children.Length - 1; i >= 0; i--) children[i].Seek(now - starts[i]);
            else for (int i = 0; i < children.Length; i++) children[i].Seek(now - starts[i]);
            last = now;
        }) { _parts = children }.Ease(Engine.Ease.Linear);
    }

    public Tween Ease(Ease ease)
    {
        _ease = ease;
        return this;
    }

    /// <summary>Seconds before the first step; not repeated by loops.</summary>
    public Tween Delay(double seconds)
    {
        _delay = seconds;
        return this;
    }

    /// <param name="count">How often it runs; endless below 0.</param>
    public Tween Loops(int count, LoopKind kind = LoopKind.Restart)
    {
        _loops = count == 0 ? 1 : count;
        _loopKind = kind;
        return this;
    }

    /// <summary>Runs on real time, also while the game stands still.</summary>
    public Tween Unscaled()
    {
        _unscaled = true;
        _startedAt = _runner.Now(true);
        return this;
    }

    public Tween OnComplete(Action action)
    {
        _onComplete += action;
        return this;
    }

    /// <summary>Stops it when the scope ends, or the first of several.</summary>
    public Tween OwnedBy(Scope? scope)
    {
        if (scope == null) return this;
        _leaveOwners += () => scope.Release(this);
        scope.Own(this);
        return this;
    }

    public void Dispose()
    {
        if (!Running) return;
        Running = false;
        _leaveOwners?.Invoke();
        _runner.Remove(this);
        foreach (Tween part in _parts) part.Dispose();
    }

    internal void Step()
    {
        if (Seek(_runner.Now(_unscaled) - _startedAt)) Dispose();
    }

    /// <summary>Takes the pose at a time since the start and answers whether the end is reached.</summary>
    private bool Seek(double time)
    {
        if (!Running) return true;
        // Before the start only a tween that had begun goes back to its first pose; the next time forward it begins anew.
        bool before = time < _delay;
        if (before && _position < 0) return false;
        time = Math.Min(time, Total);
        if (time == _position) return time == Total;
        _position = before ? -1 : time;

        _begin?.Invoke();
        _begin = null;
        bool atEnd = !before && time == Total;
        double turns = _seconds > 0 ? Math.Max(time - _delay, 0) / _seconds : 0;
        int turn = atEnd ? _loops - 1 : (int)turns;
        // A turn that ended between two frames still reaches its end.
        if (turn > _turn) Apply(_turn, 1);
        _turn = turn;
        Apply(turn, atEnd ? 1 : (float)(turns - turn));
        if (atEnd && _onComplete != null) Guard.Call(_onComplete, "A tween's end");
        return atEnd;
    }

    private void Apply(int turn, float part) =>
        _apply(_ease.At(_loopKind == LoopKind.Yoyo && turn % 2 == 1 ? 1 - part : part));

    internal static SKColor Mix(SKColor a, SKColor b, float part)
    {
        byte Channel(byte from, byte to) => (byte)Math.Clamp(from + (to - from) * part + 0.5f, 0, 255);
        return new SKColor(Channel(a.Red, b.Red), Channel(a.Green, b.Green), Channel(a.Blue, b.Blue), Channel(a.Alpha, b.Alpha));
    }
}
