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
    private Action? _begin, _onComplete, _releaseFromOwners;
    private Ease _ease = Engine.Ease.OutQuad;
    private LoopKind _loopKind;
    private int _loops = 1;
    private double _delay, _startedAt;
    private bool _unscaled;
    private Tween[] _parts = [];

    /// <summary>Current position in the animation, in seconds since the start; -1 before the start.</summary>
    private double _position = -1;
    private int _currentLoop;

    private Tween(double seconds, Action<float> apply, Action? begin = null)
    {
        _runner = App.Current.Tweens;
        _apply = apply;
        _begin = begin;
        _loopSeconds = Math.Max(seconds, 0);
        _startedAt = _runner.GetTime(unscaled: false);
        _runner.Add(this);
    }

    public bool Running { get; private set; } = true;

    /// <summary>Duration in seconds, including the delay and all loops. Infinite for endless tweens.</summary>
    private double TotalSeconds => _delay + (_loops < 0 ? double.PositiveInfinity : _loopSeconds * _loops);

    /// <summary>Calls an action every frame with the eased progress, from 0 to 1.</summary>
    public static Tween Run(double seconds, Action<float> apply) => new(seconds, apply);

    public static Tween To(float from, float to, double seconds, Action<float> set) =>
        new(seconds, progress => set(from + (to - from) * progress));

    public static Tween To(Vector2 from, Vector2 to, double seconds, Action<Vector2> set) =>
        new(seconds, progress => set(from + (to - from) * progress));

    public static Tween To(SKColor from, SKColor to, double seconds, Action<SKColor> set) =>
        new(seconds, progress => set(Lerp(from, to, progress)));

    /// <summary>Animates a value. It starts from what <paramref name="get"/> returns at the first step.</summary>
    public static Tween To(Func<Vector2> get, Vector2 to, double seconds, Action<Vector2> set)
    {
        Vector2 from = default;
        return new Tween(seconds, progress => set(from + (to - from) * progress), begin: () => from = get());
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
        return new Tween(seconds, progress =>
        {
            float swing = MathF.Sin(progress * swings * MathF.PI) * (1 - progress);
            if (swing < 0) swing *= elasticity;
            set(progress >= 1 ? Vector2.Zero : amount * swing);
        });
    }

    /// <summary>Shakes a value. <paramref name="set"/> gets the distance from its resting position.</summary>
    /// <param name="vibrations">Number of jolts per second.</param>
    /// <param name="randomness">
    /// Each jolt goes in the opposite direction of the last one, plus or minus up to this angle in degrees.
    /// </param>
    public static Tween Shake(double seconds, Vector2 strength, Action<Vector2> set, int vibrations = 10, float randomness = 90,
        bool fade = true)
    {
        int joltCount = Math.Max(2, (int)(vibrations * seconds));
        int currentJolt = -1;
        float angle = Random.Shared.NextSingle() * MathF.Tau;
        Vector2 start = default, end = default;
        return new Tween(seconds, Update).Ease(Engine.Ease.Linear);

        void Update(float progress)
        {
            int jolt = Math.Min((int)(progress * joltCount), joltCount - 1);
            if (jolt != currentJolt) StartJolt(jolt);
            set(Vector2.Lerp(start, end, progress * joltCount - jolt));
        }

        void StartJolt(int jolt)
        {
            currentJolt = jolt;
            float deviation = (Random.Shared.NextSingle() * 2 - 1) * randomness * MathF.PI / 180;
            angle += MathF.PI + deviation;
            float fadeFactor = fade ? 1 - (float)jolt / joltCount : 1;
            start = end;
            end = strength * new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * fadeFactor;
            // The last jolt returns to the resting position.
            if (jolt == joltCount - 1) end = Vector2.Zero;
        }
    }

    /// <summary>Does nothing for a while. Use it for delayed callbacks and for pauses in a sequence.</summary>
    public static Tween Wait(double seconds) => new(seconds, _ => { });

    /// <summary>Runs several tweens one after another.</summary>
    public static Tween Sequence(params ReadOnlySpan<Tween> parts)
    {
        Tween[] tweens = parts.ToArray();
        var starts = new double[tweens.Length];
        double seconds = 0;
        for (int i = 0; i < tweens.Length; i++)
        {
            Tween tween = tweens[i];
            if (double.IsInfinity(tween.TotalSeconds))
                throw new ArgumentException("An endless tween can't be a part of another.");

            // From now on, the sequence advances this tween.
            tween._runner.Remove(tween);
            starts[i] = seconds;
            seconds += tween.TotalSeconds;
        }

        double lastTime = 0;
        return new Tween(seconds, Update) { _parts = tweens }.Ease(Engine.Ease.Linear);

        void Update(float progress)
        {
            double time = progress * seconds;
            if (time >= lastTime)
            {
                for (int i = 0; i < tweens.Length; i++) tweens[i].Seek(time - starts[i]);
            }
            else
            {
                // When going backward, apply the earliest part last, because it wins if several parts change the same value.
                for (int i = tweens.Length - 1; i >= 0; i--) tweens[i].Seek(time - starts[i]);
            }
            lastTime = time;
        }
    }

    public Tween Ease(Ease ease)
    {
        _ease = ease;
        return this;
    }

    /// <summary>Waits for a number of seconds before the first step. Loops don't repeat the delay.</summary>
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
        _startedAt = _runner.GetTime(unscaled: true);
        return this;
    }

    public Tween OnComplete(Action action)
    {
        _onComplete += action;
        return this;
    }

    /// <summary>Stops the tween when a scope ends. If the tween has several owners, the first one to end stops it.</summary>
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
        bool hasEnded = Seek(_runner.GetTime(_unscaled) - _startedAt);
        if (hasEnded) Dispose();
    }

    /// <summary>Jumps to a time, in seconds since the start. Returns whether the tween is finished.</summary>
    private bool Seek(double time)
    {
        if (!Running) return true;

        // When a sequence runs backward, its parts return to their initial values and can start again. Parts that haven't started
        // yet must not change anything.
        bool isBeforeStart = time < _delay;
        bool hasStarted = _position >= 0;
        if (isBeforeStart && !hasStarted) return false;

        time = Math.Min(time, TotalSeconds);
        bool isAtEnd = !isBeforeStart && time == TotalSeconds;
        if (time == _position) return isAtEnd;
        _position = isBeforeStart ? -1 : time;

        // Some tweens only read their initial value at the first step.
        _begin?.Invoke();
        _begin = null;
        ApplyTime(time, isAtEnd);
        if (isAtEnd && _onComplete != null) Guard.Call(_onComplete, "The completion callback of a tween");
        return isAtEnd;
    }

    /// <summary>Applies the tween's value at a time, in seconds since the start, including the delay and all loops.</summary>
    private void ApplyTime(double time, bool isAtEnd)
    {
        // This is 2.5 in the middle of the third loop.
        double loopsDone = _loopSeconds > 0 ? Math.Max(time - _delay, 0) / _loopSeconds : 0;
        int loop = isAtEnd ? _loops - 1 : (int)loopsDone;
        float progress = isAtEnd ? 1 : (float)(loopsDone - loop);

        // If a loop ended between two frames, apply its final value first.
        if (loop > _currentLoop) ApplyProgress(_currentLoop, progress: 1);
        _currentLoop = loop;
        ApplyProgress(loop, progress);
    }

    private void ApplyProgress(int loop, float progress)
    {
        bool isBackward = _loopKind == LoopKind.Yoyo && loop % 2 == 1;
        _apply(_ease.GetProgress(isBackward ? 1 - progress : progress));
    }

    internal static SKColor Lerp(SKColor a, SKColor b, float progress)
    {
        return new SKColor(Mix(a.Red, b.Red), Mix(a.Green, b.Green), Mix(a.Blue, b.Blue), Mix(a.Alpha, b.Alpha));

        byte Mix(byte from, byte to) => (byte)Math.Clamp(from + (to - from) * progress + 0.5f, 0, 255);
    }
}
