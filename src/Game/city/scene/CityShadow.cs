using System.Numerics;
using SkiaSharp;

namespace VelkGame;

/// <summary>The shadow and clouds over locked land. They disappear when the land is unlocked.</summary>
public sealed class CityShadow : Node
{
    public const float FadeSeconds = 1.6f;

    /// <summary>How far the clouds move apart when the land is unlocked, in world units.</summary>
    private const float MaxCloudShift = 60;

    private readonly SceneCamera _camera;
    private readonly CityPlan.LockedLand _land;
    private readonly Text _text = new() { Name = "Text", LookName = "label outlined" };
    private float _fadeOutProgress;

    /// <param name="text">Text that says how to unlock the land.</param>
    /// <param name="light">Transparency of the shadow, from 0 (opaque) to 1 (invisible).</param>
    public CityShadow(CityPlan.LockedLand land, string text, SceneCamera camera, float light = 0.3f)
    {
        Name = land.Name;
        Touchable = false;
        SetSize(App.CanvasWidth, App.CanvasHeight);
        _camera = camera;
        _land = land;
        GroundCenter = new Vector3(land.Polygon.Average(corner => corner[0]), 0, land.Polygon.Average(corner => corner[1]));

        var dusk = new Dusk(land.Polygon, light);
        Add(new Ground(dusk, dusk.Area, camera, pixelsPerUnit: 0.5f));
        Add(new Clouds(this));

        _text.Text = text;
        _text.SetPivot(0.5f, 0.5f, asAnchor: true);
        Add(_text);
    }

    public Vector3 GroundCenter { get; }

    /// <summary>Moves the clouds apart and fades out the shadow.</summary>
    public void FadeOut()
    {
        Tween.To(0, 1, FadeSeconds, value =>
        {
            _fadeOutProgress = value;
            Alpha = 1 - value;
        }).Ease(Ease.InQuad).OnComplete(Dispose).OwnedBy(Scope);
    }

    protected override void OnUpdate(float seconds)
    {
        Vector2 position = _camera.ToCanvas(GroundCenter);
        _text.SetPosition(position.X, position.Y);
    }

    private sealed class Clouds(CityShadow shadow) : Node
    {
        private readonly CityObject[] _clouds =
            [.. shadow._land.Mist.Select(cloud => new CityObject("mist", x: cloud[0], z: cloud[1], scale: cloud[2]))];

        protected override void OnDraw(SKCanvas canvas)
        {
            double time = App.Current.Clock.FrameTime;
            for (int i = 0; i < _clouds.Length; i++)
            {
                CityObject cloud = _clouds[i];
                // The cloud always drifts slowly to and fro. When the land is unlocked, it also moves away from the center.
                float startX = shadow._land.Mist[i][0];
                float drift = 5 * (float)Math.Sin(time * 0.12 + i * 1.7);
                int direction = MathF.Sign(startX - shadow.GroundCenter.X);
                float shift = direction * shadow._fadeOutProgress * MaxCloudShift;
                cloud.Position = cloud.Position with { X = startX + drift + shift };
                // The cloud fades out together with the shadow.
                cloud.Look = DrawnLook;
                cloud.Draw(canvas, shadow._camera, CityObjectLayer.CanvasArea, time);
            }
        }
    }

    /// <summary>The dark area on the ground, with a soft edge.</summary>
    private sealed class Dusk(float[][] polygon, float light) : Picture
    {
        private const float EdgeWidth = 16;

        /// <summary>Bounds of the land and its soft edge, in world units. Top (far) and bottom (near) are z.</summary>
        public SKRect Area { get; } = new(
            polygon.Min(corner => corner[0]) - 2 * EdgeWidth, polygon.Max(corner => corner[1]) + 2 * EdgeWidth,
            polygon.Max(corner => corner[0]) + 2 * EdgeWidth, polygon.Min(corner => corner[1]) - 2 * EdgeWidth);

        public override float Width => Area.Right - Area.Left;
        public override float Height => Area.Top - Area.Bottom;

        public override void DrawPart(SKCanvas canvas, SKRect part, SKRect target, PictureLook look)
        {
            canvas.Save();
            // Move and scale the canvas so that the requested part of the picture fills the target.
            canvas.Translate(target.Left, target.Top);
            canvas.Scale(target.Width / part.Width, target.Height / part.Height);
            canvas.Translate(-part.Left, -part.Top);

            using SKPath outline = CreateOutline();
            using var softEdge = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, EdgeWidth / 2);
            byte opacity = (byte)(255 * (1 - light));
            SKColor color = new SKColor(0x1B, 0x24, 0x4E).WithAlpha(opacity);
            using var paint = new SKPaint { Color = color, IsAntialias = true, MaskFilter = softEdge };
            canvas.DrawPath(outline, paint);
            canvas.Restore();
        }

        /// <summary>Returns the outline of the land, relative to the top left corner of the picture.</summary>
        private SKPath CreateOutline()
        {
            using var builder = new SKPathBuilder();
            builder.AddPoly([.. polygon.Select(corner => new SKPoint(corner[0] - Area.Left, Area.Top - corner[1]))], close: true);
            return builder.Detach();
        }
    }
}
