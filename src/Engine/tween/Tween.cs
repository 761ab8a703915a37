using System.Numerics;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>What a looping tween does after each loop.</summary>
public enum LoopKind { Restart, Yoyo }

/// <summary>
/// Animates a value. A tween starts automatically. If it's disposed, the value stays as it is, and the completion callback isn't
/// called.
/// </summary>
public sealed class Tween : IDisposable
{
    private readonly Tweens _runner;
    private readonly Action<float> _apply;
    private readonly double _loopSeconds;
    private Action? _begin, _onComplete;
    private Ease _ease = Engine.Ease.OutQuad;
    private LoopKind _loopKind;
    private int _loops = 1;
    private double _delay, _startedAt, _position = -1;
    private bool _unscaled;
    private int _loop;
    private Action? _releaseFromOwners;
    private Tween[] _parts = [];

    private Tween(double seconds, Action<float> apply, Action? begin = null)
    {
        _runner = App.Current.Tweens;
        _apply = apply;
        _begin = begin;
        _loopSeconds = Math.Max(seconds, 0);
        _startedAt = _runner.GetTime(false);
        _runner.Add(this);
    }

    public bool Running { get; private set; } = true;

    /// <summary>Duration in seconds, including the delay and all loops. Infinite for endless tweens.</summary>
    private double TotalSeconds => _delay + (_loops < 0 ? double.PositiveInfinity : _loopSeconds * _loops);

    /// <summary>Calls an action in each frame with the eased progress, from 0 to 1.</summary>
    public static Tween Run(double seconds, Action<float> apply) => new(seconds, apply);

    public static Tween To(float from, float to, double seconds, Action<float> set) =>
        new(seconds, part => set(from + (to - from) * part));

    public static Tween To(Vector2 from, Vector2 to, double seconds, Action<Vector2> set) =>
        new(seconds, part => set(from + (to - from) * part));

    public static Tween To(SKColor from, SKColor to, double seconds, Action<SKColor> set) =>
        new(seconds, part => set(Lerp(from, to, part)));

    /// <summary>Animates a value from what it is at the first step.</summary>
    public static Tween To(Func<Vector2> get, Vector2 to, double seconds, Action<Vector2> set)
    {
        Vector2 from = default;
        return new Tween(seconds, part => set(from + (to - from) * part), () => from = get());
    }

    public static Tween To(Func<float> get, float to, double seconds, Action<float> set) =>
        To(() => new Vector2(get(), 0), new Vector2(to, 0), seconds, value => set(value.X));

    /// <summary>
    /// Makes a value swing back and forth until it comes to rest. <paramref name="set"/> gets the distance from its resting
    /// position.
    /// </summary>
    /// <param name="amount">The distance of the first swing.</param>
    /// <param name="vibrations">Number of swings per second.</param>
    /// <param name="elasticity">How far the value swings to the opposite side, from 0 to 1.</param>
    public static Tween Punch(Vector2 amount, double seconds, Action<Vector2> set, int vibrations = 10, float elasticity = 1)
    {
        float swings = Math.Max(2, (float)Math.Floor(vibrations * seconds));
        return new Tween(seconds, part =>
        {
            float swing = MathF.Sin(part * swings * MathF.PI) * (1 - part);
            set(part >= 1 ? Vector2.Zero : amount * (swing < 0 ? swing * elasticity : swing));
        });
    }

    /// <summary>Shakes a value. <paramref name="set"/> gets the distance from its resting position.</summary>
    /// <param name="vibrations">Number of jolts per second.</param>
    /// <param name="randomness">
    /// How much the direction of a jolt can differ from the opposite of the last one, in degrees.
    /// </param>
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

    /// <summary>Does nothing for a while. Use it for delayed callbacks and for pauses in a sequence.</summary>
    public static Tween Wait(double seconds) => new(seconds, _ => { });

    /// <summary>Runs several tweens one after another.</summary>
    public static Tween Sequence(params ReadOnlySpan<Tween> parts)
    {
        var starts = new double[parts.Length];
        double seconds = 0;
        for (int i = 0; i < parts.Length; i++)
        {
            if (double.IsInfinity(parts[i].TotalSeconds)) throw new ArgumentException("An endless tween can't be a part of another.");
            parts[i]._runner.Remove(parts[i]);
            starts[i] = seconds;
            seconds += parts[i].TotalSeconds;
        }
        Tween[] children = parts.ToArray();
        double last = 0;
        return new Tween(seconds, part =>
        {
            double now = part * seconds;
            // If several parts change the same value, the earliest one decides when going backward, so apply it last.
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

    /// <summary>Seconds before the first step. Loops don't repeat the delay.</summary>
    public Tween Delay(double seconds)
    {
        _delay = seconds;
        return this;
    }

    /// <param name="count">How often to run the tween; negative to repeat it forever.</param>
    public Tween Loops(int count, LoopKind kind = LoopKind.Restart)
    {
        _loops = count == 0 ? 1 : count;
        _loopKind = kind;
        return this;
    }

    /// <summary>Uses real time, so that the tween also runs while the game is paused.</summary>
    public Tween Unscaled()
    {
        _unscaled = true;
        _startedAt = _runner.GetTime(true);
        return this;
    }

    public Tween OnComplete(Action action)
    {
        _onComplete += action;
        return this;
    }

    /// <summary>Stops the tween when the scope ends. If there are several, the first one to end stops it.</summary>
    public Tween OwnedBy(Scope? scope)
    {
        if (scope == null) return this;
        _releaseFromOwners += () => scope.Release(this);
        scope.Own(this);
        return this;
    }

    public void Dispose()
    {
        if (!Running) return;
        Running = false;
        _releaseFromOwners?.Invoke();
        _runner.Remove(this);
        foreach (Tween part in _parts) part.Dispose();
    }

    internal void Step()
    {
        if (Seek(_runner.GetTime(_unscaled) - _startedAt)) Dispose();
    }

    /// <summary>Applies the value for a time since the start. Returns whether the tween has ended.</summary>
    private bool Seek(double time)
    {
        if (!Running) return true;
        // When a sequence runs backward, its parts return to their initial values and can start again. Parts that haven't started
        // yet must not change anything.
        bool before = time < _delay;
        if (before && _position < 0) return false;
        time = Math.Min(time, TotalSeconds);
        if (time == _position) return time == TotalSeconds;
        _position = before ? -1 : time;

        _begin?.Invoke();
        _begin = null;
        bool atEnd = !before && time == TotalSeconds;
        double turns = _loopSeconds > 0 ? Math.Max(time - _delay, 0) / _loopSeconds : 0;
        int turn = atEnd ? _loops - 1 : (int)turns;
        // If a loop ended between two frames, apply its final value first.
        if (turn > _loop) Apply(_loop, 1);
        _loop = turn;
        Apply(turn, atEnd ? 1 : (float)(turns - turn));
        if (atEnd && _onComplete != null) Guard.Call(_onComplete, "A tween's end");
        return atEnd;
    }

    private void Apply(int turn, float part) =>
        _apply(_ease.At(_loopKind == LoopKind.Yoyo && turn % 2 == 1 ? 1 - part : part));

    internal static SKColor Lerp(SKColor a, SKColor b, float part)
    {
        byte Channel(byte from, byte to) => (byte)Math.Clamp(from + (to - from) * part + 0.5f, 0, 255);
        return new SKColor(Channel(a.Red, b.Red), Channel(a.Green, b.Green), Channel(a.Blue, b.Blue), Channel(a.Alpha, b.Alpha));
    }
}
