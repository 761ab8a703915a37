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
    private const float BlendSeconds = .1f;

    private static readonly Vector2 FeetPosition = new(120, 264), Neck = new(120, 144);
    private static readonly Vector2 NearShoulder = new(86, 158), NearHand = new(58, 208);
    private static readonly Vector2 FarShoulder = new(154, 158), FarHand = new(182, 208);

    private readonly FigureParts _parts;
    private Pose _pose = Pose.Idle;
    private Stance _stance = new(), _previousStance = new();
    private Action? _onComplete;
    private float _time, _speed = 1;

    /// <summary>Progress of the change from the previous pose to the current one, from 0 to 1.</summary>
    private float _blend = 1;

    /// <summary>How far the figure has faded out, from 0 to 1.</summary>
    private float _dissolve;
    private bool _frozen;

    public Figure(string name)
    {
        Name = name;
        _parts = Wardrobe.GetOutfit(name).Parts;
        SetSize(FigurePart.FrameWidth, FigurePart.FrameHeight);
        SetPivot(FeetPosition.X / Width, FeetPosition.Y / Height, asAnchor: true);
        Touchable = false;

        AddEffectPoint("Foot", FeetPosition);
        Add(new PartsNode(this) { Name = "Parts", Width = Width, Height = Height });
        AddEffectPoint("Body", new Vector2(120, 190));
        AddEffectPoint("Head", new Vector2(120, 40));
        AddEffectPoint("Foot_F", FeetPosition);
        AddEffectPoint("Body_F", new Vector2(120, 190));

        // Each figure starts at a different point of the animation, so that the figures don't all breathe in the same rhythm.
        _time = ArtNames.GetStableHash(name) % 100 / 100f;
    }

    /// <summary>Names of the figures that are listed in the art files.</summary>
    public static IEnumerable<string> Names => Wardrobe.Names;

    public string PoseName => _pose.Name;

    /// <summary>How far the figure is brightened, from 0 to 1 (white), such as when it's hit.</summary>
    public float Glow { get; set; }

    /// <summary>Whether the figure casts a shadow on the ground.</summary>
    public bool HasShadow { get; set; } = true;

    /// <summary>Starts a pose. At the end, the figure returns to "Idle", unless the pose loops or is "Die".</summary>
    /// <param name="onComplete">Called at the end of the pose, unless a different pose has replaced it.</param>
    public void Play(string pose, float speed = 1, Action? onComplete = null)
    {
        StartPose(Pose.FindByName(pose) ?? Pose.Idle, speed);
        _onComplete = onComplete;
    }

    public void Freeze() => _frozen = true;

    public void Unfreeze() => _frozen = false;

    /// <summary>Brightens the figure and fades it out.</summary>
    public void Dissolve(float seconds = .8f, Action? onComplete = null) =>
        Tween.To(0, 1, seconds, value => _dissolve = value).OnComplete(() => onComplete?.Invoke()).OwnedBy(Scope);

    protected override void OnUpdate(float seconds)
    {
        if (_frozen) return;

        _time += seconds * _speed;
        _blend = Math.Min(1, _blend + seconds / BlendSeconds);
        if (_time >= _pose.Duration) EndPose();

        _stance = _pose.GetStance(_time);
        // After a change of poses, the figure moves smoothly from its previous stance to the new one.
        if (_blend < 1) _stance = Stance.Lerp(_previousStance, _stance, _blend);
        MoveEffectPoints();
    }

    private void StartPose(Pose pose, float speed)
    {
        _previousStance = _stance;
        _blend = 0;
        _pose = pose;
        _speed = speed;
        _time = 0;

        // An arriving figure is invisible at first, so it must not start from its previous stance.
        Stance start = pose.GetStance(0);
        if (start.Alpha > 0) return;
        _stance = start;
        _blend = 1;
    }

    private void EndPose()
    {
        bool isDead = _pose.Name == "Die";
        if (_pose.Loops) _time %= _pose.Duration;
        else if (!isDead) StartPose(Pose.Idle, speed: 1);

        // Clear the callback before calling it, because it may start another pose with a new callback.
        Action? onComplete = _onComplete;
        _onComplete = null;
        onComplete?.Invoke();
    }

    private void AddEffectPoint(string name, Vector2 position)
    {
        var point = new Node { Name = name, Data = position, Touchable = false };
        point.SetPosition(position.X, position.Y);
        Add(point);
    }

    /// <summary>Moves the nodes that effects are attached to, such as the one at the head, together with the body.</summary>
    private void MoveEffectPoints()
    {
        Matrix3x2 body = GetBodyMatrix();
        foreach (Node point in Children)
        {
            if (point.Data is not Vector2 restingPosition) continue;
            // Effects at the feet stay on the ground.
            if (restingPosition == FeetPosition) continue;

            Vector2 position = Vector2.Transform(restingPosition, body);
            point.SetPosition(position.X, position.Y);
        }
    }

    private Matrix3x2 GetBodyMatrix() =>
        Matrix3x2.CreateScale(1, _stance.Height, FeetPosition)
        * CreateRotation(_stance.Rotation, FeetPosition)
        * Matrix3x2.CreateTranslation(_stance.X, _stance.Y);

    private static Matrix3x2 CreateRotation(float degrees, Vector2 joint) =>
        Matrix3x2.CreateRotation(degrees * MathF.PI / 180, joint);

    /// <summary>
    /// Draws the figure. It's a node of its own, so that some effects can be behind the figure and others in front.
    /// </summary>
    private sealed class PartsNode(Figure figure) : Node
    {
        protected override void OnDraw(SKCanvas canvas)
        {
            Stance stance = figure._stance;
            PictureLook look = DrawnLook with
            {
                Alpha = DrawnLook.Alpha * stance.Alpha * (1 - figure._dissolve),
                Glow = Math.Max(figure.Glow, figure._dissolve)
            };
            if (look.Alpha <= 0) return;

            // The arms and the head move with the body.
            FigureParts parts = figure._parts;
            Matrix3x2 body = figure.GetBodyMatrix();
            Matrix3x2 farArm = CreateRotation(stance.FarArm, FarShoulder) * Matrix3x2.CreateTranslation(parts.ArmShift, 0) * body;
            Matrix3x2 nearArm =
                CreateRotation(stance.NearArm, NearShoulder) * Matrix3x2.CreateTranslation(-parts.ArmShift, 0) * body;
            Matrix3x2 head = CreateRotation(stance.Head, Neck) * Matrix3x2.CreateTranslation(0, stance.HeadY) * body;

            // Draw the parts from back to front.
            SKMatrix canvasMatrix = canvas.TotalMatrix;
            if (figure.HasShadow) DrawPart(FigureParts.Shadow, Matrix3x2.Identity, look);
            if (stance.Slash > 0) DrawPart(parts.Slash, body, look with { Alpha = look.Alpha * stance.Slash });
            DrawPart(parts.Back, body, look);
            DrawPart(parts.Body, body, look);
            DrawPart(parts.FarArm, farArm, look);
            DrawPart(parts.OffHand, CreateRotation(stance.OffHand, FarHand) * farArm, look);
            DrawPart(parts.Weapon, CreateRotation(stance.Weapon, NearHand) * nearArm, look);
            DrawPart(parts.NearArm, nearArm, look);
            DrawPart(figure._pose.ShowsPain ? parts.HurtHead : parts.Head, head, look);
            if (figure._pose.Name == "Stun")
            {
                float swing = MathF.Sin(figure._time * 9) * 5;
                DrawPart(FigureParts.Stars, Matrix3x2.CreateTranslation(swing, 0) * body, look);
            }
            canvas.SetMatrix(in canvasMatrix);

            void DrawPart(FigurePart part, in Matrix3x2 m, in PictureLook partLook)
            {
                if (part.IsEmpty) return;
                var matrix = new SKMatrix(m.M11, m.M21, m.M31, m.M12, m.M22, m.M32, 0, 0, 1);
                canvas.SetMatrix(canvasMatrix.PreConcat(matrix));
                part.DrawUnaligned(canvas, partLook);
            }
        }
    }
}
