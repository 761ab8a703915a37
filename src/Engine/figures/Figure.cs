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
    private static readonly Vector2 FeetPosition = new(120, 264), Neck = new(120, 144), NearShoulder = new(86, 158),
        FarShoulder = new(154, 158),
        NearHand = new(58, 208), FarHand = new(182, 208);

    private readonly FigureParts _parts;
    private Pose _pose = Pose.Idle;
    private Stance _stance = new(), _previousStance = new();
    private Action? _onComplete;
    private float _time, _speed = 1, _blend = 1, _dissolve;
    private bool _frozen;

    public Figure(string name)
    {
        Name = name;
        _parts = Wardrobe.GetOutfit(name).Parts;
        SetSize(FigurePart.FrameWidth, FigurePart.FrameHeight);
        SetPivot(FeetPosition.X / Width, FeetPosition.Y / Height, asAnchor: true);
        Touchable = false;
        AddPoint("Foot", FeetPosition);
        Add(new Parts(this) { Name = "Parts", Width = Width, Height = Height });
        AddPoint("Body", new Vector2(120, 190));
        AddPoint("Head", new Vector2(120, 40));
        AddPoint("Foot_F", FeetPosition);
        AddPoint("Body_F", new Vector2(120, 190));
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
    /// <param name="onComplete">Called at the end of the pose, unless another one has replaced it.</param>
    public void Play(string pose, float speed = 1, Action? onComplete = null)
    {
        Start(Pose.Find(pose) ?? Pose.Idle, speed);
        _onComplete = onComplete;
    }

    public void Freeze() => _frozen = true;

    public void Unfreeze() => _frozen = false;

    /// <summary>Brightens the figure and fades it out.</summary>
    public void Dissolve(float seconds = .8f, Action? onComplete = null) =>
        Tween.To(0, 1, seconds, share => _dissolve = share).OnComplete(() => onComplete?.Invoke()).OwnedBy(Scope);

    protected override void OnUpdate(float seconds)
    {
        if (_frozen) return;
        _time += seconds * _speed;
        _blend = Math.Min(1, _blend + seconds / .1f);
        if (_time >= _pose.Duration)
        {
            if (_pose.Loops) _time %= _pose.Duration;
            else if (_pose.Name != "Die") Start(Pose.Idle, 1);
            Action? ended = _onComplete;
            _onComplete = null;
            ended?.Invoke();
        }
        _stance = _pose.GetStance(_time);
        if (_blend < 1) _stance = Stance.Lerp(_previousStance, _stance, _blend);
        MovePoints();
    }

    private void Start(Pose pose, float speed)
    {
        _previousStance = _stance;
        _blend = 0;
        _pose = pose;
        _speed = speed;
        _time = 0;
    }

    private void AddPoint(string name, Vector2 place)
    {
        var point = new Node { Name = name, Data = place, Touchable = false };
        point.SetPosition(place.X, place.Y);
        Add(point);
    }

    private void MovePoints()
    {
        Matrix3x2 whole = GetBodyMatrix();
        foreach (Node point in Children)
        {
            if (point.Data is not Vector2 place || place == FeetPosition) continue;
            place = Vector2.Transform(place, whole);
            point.SetPosition(place.X, place.Y);
        }
    }

    private Matrix3x2 GetBodyMatrix() =>
        Matrix3x2.CreateScale(1, _stance.Height, FeetPosition) * Rotate(_stance.Rotation, FeetPosition)
            * Matrix3x2.CreateTranslation(_stance.X, _stance.Y);

    private static Matrix3x2 Rotate(float degrees, Vector2 joint) => Matrix3x2.CreateRotation(degrees * MathF.PI / 180, joint);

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
                if (part.IsEmpty) return;
                canvas.SetMatrix(before.PreConcat(new SKMatrix(place.M11, place.M21, place.M31, place.M12, place.M22, place.M32,
                    0, 0, 1)));
                part.DrawUnaligned(canvas, with);
            }

            if (figure.HasShadow) Put(FigureParts.Shadow, Matrix3x2.Identity, look);
            Matrix3x2 whole = figure.GetBodyMatrix();
            if (stance.Slash > 0) Put(parts.Slash, whole, look with { Alpha = look.Alpha * stance.Slash });
            Put(parts.Back, whole, look);
            Put(parts.Body, whole, look);
            Matrix3x2 far = Rotate(stance.FarArm, FarShoulder) * Matrix3x2.CreateTranslation(parts.ArmShift, 0) * whole;
            Put(parts.FarArm, far, look);
            Put(parts.OffHand, Rotate(stance.OffHand, FarHand) * far, look);
            Matrix3x2 near = Rotate(stance.NearArm, NearShoulder) * Matrix3x2.CreateTranslation(-parts.ArmShift, 0) * whole;
            Put(parts.Weapon, Rotate(stance.Weapon, NearHand) * near, look);
            Put(parts.NearArm, near, look);
            Put(figure._pose.ShowsPain ? parts.HurtHead : parts.Head,
                Rotate(stance.Head, Neck) * Matrix3x2.CreateTranslation(0, stance.HeadY) * whole, look);
            if (figure._pose.Name == "Stun")
                Put(FigureParts.Stars, Matrix3x2.CreateTranslation(MathF.Sin(figure._time * 9) * 5, 0) * whole, look);
            canvas.SetMatrix(in before);
        }
    }
}
