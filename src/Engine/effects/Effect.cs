using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// A visual effect, such as sparks or smoke. Its name determines what it looks like. The effect starts when it's added to the
/// tree, and runs once or until it's stopped.
/// </summary>
public sealed class Effect : Node
{
    private const float Room = 320, ComesIn = .25f, GoesOut = .35f;

    private readonly EffectLook _look;
    private readonly Emission[] _emissions;
    private Action? _ended;
    private float _time, _stopping = -1;

    public Effect(string name)
    {
        Name = name;
        _look = EffectBook.Find(name);
        _emissions = [.. _look.Emitters.Select((emitter, i) =>
            new Emission(emitter, _look.Loops, ArtNames.Hash(name) + (uint)i))];
        SetSize(Room, Room);
        SetPivot(.5f, .5f, asAnchor: true);
        Touchable = false;
    }

    /// <summary>One name for each look that an effect can have.</summary>
    public static IEnumerable<string> Names => EffectBook.Names;

    public bool Loops => _look.Loops;

    /// <summary>Duration in seconds. For looping effects, it's the duration of a loop.</summary>
    public float Length => _look.Length;
    public bool Running { get; private set; } = true;

    /// <summary>Whether the effect has started since it became visible.</summary>
    public bool HasStarted { get; private set; } = true;

    public float Speed { get; set; } = 1;

    /// <summary>Whether the effect removes itself from the tree when it has finished.</summary>
    public bool RemovesItself { get; set; }

    public static bool IsNone(string? name) => name is null or "" or "0";

    /// <summary>Plays an effect at a point of a node and removes it when it has ended.</summary>
    /// <returns>The effect, or null if the name is empty or "0".</returns>
    public static Effect? Show(Node parent, string? name, float x = 0, float y = 0, float scale = 1, Action? ended = null)
    {
        if (IsNone(name)) return null;
        var effect = new Effect(name!) { RemovesItself = true };
        effect.SetPosition(x, y);
        effect.SetScale(scale, scale);
        effect._ended = ended;
        parent.Add(effect);
        return effect;
    }

    /// <summary>Starts the effect from the beginning.</summary>
    /// <param name="ended">Called when the effect has ended. A looping effect ends after it has been stopped.</param>
    public void Play(Action? ended = null)
    {
        _time = 0;
        _stopping = -1;
        _ended = ended;
        Running = HasStarted = true;
    }

    /// <summary>Stops the effect.</summary>
    /// <param name="atOnce">Whether to skip the fade-out.</param>
    public void Stop(bool atOnce = false)
    {
        if (!Running) return;
        if (atOnce) End();
        else if (_stopping < 0) _stopping = 0;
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
        if (_stopping >= 0) _stopping += seconds / GoesOut;
        if (_stopping >= 1 || (!Loops && _time >= Length)) End();
    }

    protected override void OnDraw(SKCanvas canvas)
    {
        if (!Running) return;
        float alpha = DrawnLook.Alpha;
        if (Loops) alpha *= Math.Min(1, _time / ComesIn);
        if (_stopping > 0) alpha *= 1 - _stopping;
        canvas.Translate(Room / 2, Room / 2);
        foreach (Emission emission in _emissions) emission.Draw(canvas, _time, alpha);
        canvas.Translate(-Room / 2, -Room / 2);
    }

    private void End()
    {
        Running = false;
        Action? ended = _ended;
        _ended = null;
        if (RemovesItself) Dispose();
        ended?.Invoke();
    }
}
