using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// A visual effect, such as sparks or smoke. Its name determines what it looks like. The effect starts when it's added to the
/// tree, and runs once or until it's stopped.
/// </summary>
public sealed class Effect : Node
{
    private const float Size = 320, FadeInSeconds = .25f, FadeOutSeconds = .35f;

    private readonly EffectLook _look;
    private readonly Particles[] _particles;
    private Action? _onComplete;
    // A float would be too imprecise for an effect that has been looping for days.
    private double _time;

    /// <summary>Progress of the fade-out, from 0 to 1; negative if the effect hasn't been stopped.</summary>
    private float _fadeOut = -1;

    public Effect(string name)
    {
        Name = name;
        Touchable = false;
        SetSize(Size, Size);
        SetPivot(.5f, .5f, asAnchor: true);

        _look = EffectBook.FindLook(name);
        uint seed = ArtNames.GetStableHash(name);
        _particles = [.. _look.Emitters.Select((emitter, i) => new Particles(emitter, _look.Loops, seed + (uint)i))];
    }

    /// <summary>An example name for each kind of effect.</summary>
    public static IEnumerable<string> Names => EffectBook.Names;

    public bool Loops => _look.Loops;

    /// <summary>Duration in seconds. For looping effects, it's the duration of a loop.</summary>
    public float Duration => _look.Duration;
    public bool Running { get; private set; } = true;

    /// <summary>Whether the effect has started since it became visible.</summary>
    public bool HasStarted { get; private set; } = true;

    public float Speed { get; set; } = 1;

    /// <summary>Whether the effect removes itself from the tree when it's finished.</summary>
    public bool RemovesItself { get; set; }

    /// <summary>Returns whether a name from a table means that there's no effect.</summary>
    public static bool IsNone(string? name) => name is null or "" or "0";

    /// <summary>Plays an effect at a position on a node, and removes it when it's finished.</summary>
    /// <returns>The effect, or null if the name is empty or "0".</returns>
    public static Effect? Show(Node parent, string? name, float x = 0, float y = 0, float scale = 1, Action? onComplete = null)
    {
        if (IsNone(name)) return null;

        var effect = new Effect(name!) { RemovesItself = true };
        effect.SetPosition(x, y);
        effect.SetScale(scale, scale);
        effect._onComplete = onComplete;
        parent.Add(effect);
        return effect;
    }

    /// <summary>Starts the effect from the beginning.</summary>
    /// <param name="onComplete">
    /// Called when the effect is finished. A looping effect only finishes after it has been stopped.
    /// </param>
    public void Play(Action? onComplete = null)
    {
        _time = 0;
        _fadeOut = -1; // Not fading out
        _onComplete = onComplete;
        Running = HasStarted = true;
    }

    /// <summary>Stops the effect.</summary>
    /// <param name="immediately">Whether to skip the fade-out.</param>
    public void Stop(bool immediately = false)
    {
        if (!Running) return;
        if (immediately) End();
        else if (_fadeOut < 0) _fadeOut = 0;
    }

    protected override void OnHidden()
    {
        base.OnHidden();
        HasStarted = false;
    }

    protected override void OnUpdate(float seconds)
    {
        if (!Running) return;

        _time += seconds * Speed;
        if (_fadeOut >= 0) _fadeOut += seconds / FadeOutSeconds;

        bool isFadedOut = _fadeOut >= 1;
        bool isOver = !Loops && _time >= Duration;
        if (isFadedOut || isOver) End();
    }

    protected override void OnDraw(SKCanvas canvas)
    {
        if (!Running) return;

        float alpha = DrawnLook.Alpha;
        if (Loops) alpha *= (float)Math.Min(1, _time / FadeInSeconds);
        if (_fadeOut > 0) alpha *= 1 - _fadeOut;

        canvas.Translate(Size / 2, Size / 2);
        foreach (Particles particles in _particles) particles.Draw(canvas, _time, alpha);
        canvas.Translate(-Size / 2, -Size / 2);
    }

    private void End()
    {
        Running = false;
        // Clear the callback before calling it, because it may play the effect again with a new callback.
        Action? onComplete = _onComplete;
        _onComplete = null;
        if (RemovesItself) Dispose();
        onComplete?.Invoke();
    }
}
