using System.Numerics;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// A hero, soldier, monster or Titan, animated by rotating its parts around their joints. The figure's position is where its feet
/// are. Effects can be added to the children "Head", "Body", "Body_F", "Foot" and "Foot_F", which move with the figure. "Foot" is
/// behind the figure, and the others are in front.
/// </summary>
public sealed class Figure : Node
{
    private static readonly Vector2 ground = new(120, 264), neck = new(120, 144), nearShoulder = new(86, 158),
        farShoulder = new(154, 158),
        nearHand = new(58, 208), farHand = new(182, 208);

    private readonly FigureParts _parts;
    private Pose _pose = Pose.Idle;
    private Stance _stance = new(), _before = new();
    private Action? _ended;
    private float _time, _speed = 1, _blend = 1, _dissolve;
    private bool _frozen;

    public Figure(string name)
    {
        Name = name;
        _parts = Wardrobe.GetOutfit(name).Parts;
        SetSize(FigurePart.FrameWidth, FigurePart.FrameHeight);
        SetPivot(ground.X / Width, ground.Y / Height, asAnchor: true);
        Touchable = false;
        Point("Foot", ground);
        Add(new Parts(this) { Name = "Parts", Width = Width, Height = Height });
        Point("Body", new Vector2(120, 190));
        Point("Head", new Vector2(120, 40));
        Point("Foot_F", ground);
        Point("Body_F", new Vector2(120, 190));
        // Start at different times, so that figures don't all breathe in the same rhythm.
        _time = ArtNames.Hash(name) % 100 / 100f;
    }

    /// <summary>Names of the figures that are listed in the art files.</summary>
    public static IEnumerable<string> Names => Wardrobe.Names;

    public string PoseName => _pose.Name;

    /// <summary>How far the figure is brightened, from 0 to 1 (white), such as when it's hit.</summary>
    public float Glow { get; set; }

    /// <summary>Whether the feet cast a shadow.</summary>
    public bool HasShadow { get; set; } = true;

    /// <summary>Starts a pose. At the end, the figure returns to "Idle", unless the pose loops or is "Die".</summary>
    /// <param name="ended">Called at the end of the pose, unless another one has replaced it.</param>
    public void Play(string pose, float speed = 1, Action? ended = null)
    {
        Start(Pose.Find(pose) ?? Pose.Idle, speed);
        _ended = ended;
    }

    public void Freeze() => _frozen = true;

    public void Unfreeze() => _frozen = false;

    /// <summary>Brightens the figure and fades it out.</summary>
    public void Dissolve(float seconds = .8f, Action? ended = null) =>
        Tween.To(0, 1, seconds, share => _dissolve = share).OnComplete(() => ended?.Invoke()).OwnedBy(Scope);

    protected override void OnUpdate(float seconds)
    {
        if (_frozen) return;
        _time += seconds * _speed;
        _blend = Math.Min(1, _blend + seconds / .1f);
        if (_time >= _pose.Length)
        {
            if (_pose.Loops) _time %= _pose.Length;
            else if (_pose.Name != "Die") Start(Pose.Idle, 1);
            Action? ended = _ended;
            _ended = null;
            ended?.Invoke();
        }
        _stance = _pose.At(_time);
        if (_blend < 1) _stance = Stance.Mix(_before, _stance, _blend);
        MovePoints();
    }

    private void Start(Pose pose, float speed)
    {
        _before = _stance;
        _blend = 0;
        _pose = pose;
        _speed = speed;
        _time = 0;
    }

    private void Point(string name, Vector2 place)
    {
        var point = new Node { Name = name, Data = place, Touchable = false };
        point.SetPosition(place.X, place.Y);
        Add(point);
    }

    private void MovePoints()
    {
        Matrix3x2 whole = Whole();
        foreach (Node point in Children)
        {
            if (point.Data is not Vector2 place || place == ground) continue;
            place = Vector2.Transform(place, whole);
            point.SetPosition(place.X, place.Y);
        }
    }

    private Matrix3x2 Whole() =>
        Matrix3x2.CreateScale(1, _stance.Height, ground) * Turned(_stance.Turn, ground)
            * Matrix3x2.CreateTranslation(_stance.X, _stance.Y);

    private static Matrix3x2 Turned(float degrees, Vector2 joint) => Matrix3x2.CreateRotation(degrees * MathF.PI / 180, joint);

    /// <summary>Draws the figure. In the tree, it's between the effects behind it and those in front of it.</summary>
    private sealed class Parts(Figure figure) : Node
    {
        protected override void OnDraw(SKCanvas canvas)
        {
            Stance stance = figure._stance;
            FigureParts parts = figure._parts;
            float left = 1 - figure._dissolve;
            PictureLook look = DrawnLook with { Alpha = DrawnLook.Alpha * stance.Alpha * left,
                Glow = Math.Max(figure.Glow, figure._dissolve) };
            if (look.Alpha <= 0) return;
            SKMatrix before = canvas.TotalMatrix;

            void Put(FigurePart part, in Matrix3x2 place, in PictureLook with)
            {
                if (part.Empty) return;
                canvas.SetMatrix(before.PreConcat(new SKMatrix(place.M11, place.M21, place.M31, place.M12, place.M22, place.M32,
                    0, 0, 1)));
                part.DrawFree(canvas, with);
            }

            if (figure.HasShadow) Put(FigureParts.Shadow, Matrix3x2.Identity, look);
            Matrix3x2 whole = figure.Whole();
            if (stance.Slash > 0) Put(parts.Slash, whole, look with { Alpha = look.Alpha * stance.Slash });
            Put(parts.Back, whole, look);
            Put(parts.Body, whole, look);
            Matrix3x2 far = Turned(stance.Far, farShoulder) * Matrix3x2.CreateTranslation(parts.ArmShift, 0) * whole;
            Put(parts.FarArm, far, look);
            Put(parts.OffHand, Turned(stance.Shield, farHand) * far, look);
            Matrix3x2 near = Turned(stance.Near, nearShoulder) * Matrix3x2.CreateTranslation(-parts.ArmShift, 0) * whole;
            Put(parts.Weapon, Turned(stance.Weapon, nearHand) * near, look);
            Put(parts.NearArm, near, look);
            Put(figure._pose.Hurts ? parts.HurtHead : parts.Head,
                Turned(stance.Head, neck) * Matrix3x2.CreateTranslation(0, stance.HeadY) * whole, look);
            if (figure._pose.Name == "Stun")
                Put(FigureParts.Stars, Matrix3x2.CreateTranslation(MathF.Sin(figure._time * 9) * 5, 0) * whole, look);
            canvas.SetMatrix(in before);
        }
    }
}
