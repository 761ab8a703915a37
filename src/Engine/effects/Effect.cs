using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// Light, sparks and smoke around a point, by name. Every name gives something fitting; only null, "" and "0" mean none. It runs
/// as soon as it hangs in the tree, once or until it is stopped, and can be started again.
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

    /// <summary>One name for each look that effects can have.</summary>
    public static IEnumerable<string> Names => EffectBook.Names;

    public bool Loops => _look.Loops;

    /// <summary>Seconds until the last spark is gone; of one that repeats itself, the length of a round.</summary>
    public float Length => _look.Length;
    public bool Running { get; private set; } = true;

    /// <summary>Whether the effect has started since it became visible.</summary>
    public bool HasStarted { get; private set; } = true;

    public float Speed { get; set; } = 1;

    /// <summary>Whether the effect removes itself from the tree when it has finished.</summary>
    public bool RemovesItself { get; set; }

    public static bool IsNone(string? name) => name is null or "" or "0";

    /// <summary>Lets an effect run at a point of a node; a single one leaves when it is over.</summary>
    /// <returns>Null for a name that means none.</returns>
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

    /// <summary>Starts it from the beginning.</summary>
    /// <param name="ended">Runs when it is over; one that repeats itself is over when it was stopped.</param>
    public void Play(Action? ended = null)
    {
        _time = 0;
        _stopping = -1;
        _ended = ended;
        Running = HasStarted = true;
    }

    /// <summary>Lets it fade, or ends it at once.</summary>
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
