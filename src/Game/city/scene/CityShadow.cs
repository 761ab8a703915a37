using System.Numerics;
using SkiaSharp;

namespace VelkGame;

/// <summary>The shadow and clouds over locked land. They disappear when the land is unlocked.</summary>
public sealed class CityShadow : Node
{
    public const float PartingSeconds = 1.6f;

    private const float CloudDrift = 60;

    private readonly SceneCamera _camera;
    private readonly CityPlan.Group _land;
    private readonly Text _text = new() { Name = "Text", LookName = "label outlined" };
    private float _parted;

    /// <param name="words">Text that says how to unlock the land.</param>
    /// <param name="light">Transparency of the shadow, from 0 to 1.</param>
    public CityShadow(CityPlan.Group land, string words, SceneCamera camera, float light = 0.3f)
    {
        Name = land.Name;
        Touchable = false;
        SetSize(App.CanvasWidth, App.CanvasHeight);
        _camera = camera;
        _land = land;
        Middle = new Vector3(land.Polygon.Average(corner => corner[0]), 0, land.Polygon.Average(corner => corner[1]));
        var dusk = new Dusk(land.Polygon, light);
        Add(new Ground(dusk, dusk.Place, camera, pixelsPerUnit: 0.5f));
        Add(new Clouds(this));
        _text.Text = words;
        _text.SetPivot(0.5f, 0.5f, asAnchor: true);
        Add(_text);
    }

    public Vector3 Middle { get; }

    /// <summary>Moves the clouds apart and fades out the shadow.</summary>
    public void Open()
    {
        Tween.To(0, 1, PartingSeconds, value =>
        {
            _parted = value;
            Alpha = 1 - value;
        }).Ease(Ease.InQuad).OnComplete(Dispose).OwnedBy(Scope);
    }

    protected override void OnUpdate(float seconds)
    {
        Vector2 place = _camera.ToCanvas(Middle);
        _text.SetPosition(place.X, place.Y);
    }

    private sealed class Clouds(CityShadow shadow) : Node
    {
        private readonly CityObject[] _clouds =
            [.. shadow._land.Mist.Select(cloud => new CityObject("mist", cloud[0], cloud[1], cloud[2]))];

        protected override void OnDraw(SKCanvas canvas)
        {
            double time = App.Current.Clock.FrameTime;
            for (int i = 0; i < _clouds.Length; i++)
            {
                float home = shadow._land.Mist[i][0];
                float drift = 5 * (float)Math.Sin(time * 0.12 + i * 1.7);
                float parted = MathF.Sign(home - shadow.Middle.X) * shadow._parted * CloudDrift;
                _clouds[i].Place = _clouds[i].Place with { X = home + drift + parted };
                _clouds[i].Look = DrawnLook;
                _clouds[i].Draw(canvas, shadow._camera, CityObjectLayer.Seen, time);
            }
        }
    }

    /// <summary>The dark area on the ground, with a soft edge.</summary>
    private sealed class Dusk(float[][] polygon, float light) : Picture
    {
        private const float Soft = 16;

        /// <summary>Bounds of the land and its soft edge, in world units. Top (far) and bottom (near) are z.</summary>
        public SKRect Place { get; } = new(
            polygon.Min(corner => corner[0]) - 2 * Soft, polygon.Max(corner => corner[1]) + 2 * Soft,
            polygon.Max(corner => corner[0]) + 2 * Soft, polygon.Min(corner => corner[1]) - 2 * Soft);

        public override float Width => Place.Right - Place.Left;
        public override float Height => Place.Top - Place.Bottom;

        public override void DrawPart(SKCanvas canvas, SKRect part, SKRect place, PictureLook look)
        {
            canvas.Save();
            canvas.Translate(place.Left, place.Top);
            canvas.Scale(place.Width / part.Width, place.Height / part.Height);
            canvas.Translate(-part.Left, -part.Top);
            using var shape = new SKPathBuilder();
            shape.AddPoly([.. polygon.Select(corner => new SKPoint(corner[0] - Place.Left, Place.Top - corner[1]))], close: true);
            using SKPath path = shape.Detach();
            using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, Soft / 2);
            SKColor color = new SKColor(0x1B, 0x24, 0x4E).WithAlpha((byte)(255 * (1 - light)));
            using var paint = new SKPaint { Color = color, IsAntialias = true, MaskFilter = blur };
            canvas.DrawPath(path, paint);
            canvas.Restore();
        }
    }
}
