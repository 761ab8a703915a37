using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Draws all particles of an emitter with a single call.</summary>
internal sealed class Particles
{
    private static readonly SKPaint GlowPaint = new() { BlendMode = SKBlendMode.Plus }, PlainPaint = new();

    // Invisible particles need a size, because Skia draws nothing at all if the first one has none.
    private static readonly SKRotationScaleMatrix Invisible = SKRotationScaleMatrix.CreateScale(.01f);

    private readonly Emitter _emitter;
    private readonly DrawnPicture _shape;
    private readonly bool _loops;
    private readonly uint _seed;
    private readonly SKRect[] _imageAreas;
    private readonly SKRotationScaleMatrix[] _matrices;
    private readonly SKColor[] _colors;

    public Particles(Emitter emitter, bool loops, uint seed)
    {
        _emitter = emitter;
        _shape = (DrawnPicture)Pictures.Get(emitter.Shape);
        _loops = loops;
        _seed = seed;
        _imageAreas = new SKRect[emitter.Count];
        _matrices = new SKRotationScaleMatrix[emitter.Count];
        _colors = new SKColor[emitter.Count];
    }

    public void Draw(SKCanvas canvas, float time, float alpha)
    {
        float largest = Math.Max(_emitter.Size, _emitter.EndSize);
        if (_shape.GetSprite(canvas.TotalMatrix, Math.Min(largest / _shape.Width, 2)) is not { Image: { } image } sprite) return;
        SKRect piece = sprite.GetImageArea(sprite.Area);
        float pixel = 1 / (sprite.Scale * _shape.Width);
        bool any = false;
        for (int i = 0; i < _imageAreas.Length; i++)
        {
            float age = GetAge(i, time);
            _imageAreas[i] = piece;
            if (age is < 0 or >= 1)
            {
                _matrices[i] = Invisible;
                _colors[i] = SKColors.Transparent;
                continue;
            }
            any = true;
            GetMatrix(i, age, pixel, piece);
            _colors[i] = GetColor(age, alpha);
        }
        if (!any) return;
        canvas.DrawAtlas(image, _imageAreas, _matrices, _colors, SKBlendMode.Modulate, new SKSamplingOptions(SKFilterMode.Linear),
            _emitter.Glows ? GlowPaint : PlainPaint);
    }

    // Returns 0 at the beginning of the particle's life and 1 at its end.
    private float GetAge(int i, float time)
    {
        Emitter e = _emitter;
        if (!_loops) return (time - e.Start - e.EmitTime * i / _imageAreas.Length) / e.Life;
        // Looping effects look as if they had already been running for a while.
        float round = Math.Max(e.EmitTime, e.Life);
        return (time + round * i / _imageAreas.Length) % round / e.Life;
    }

    private void GetMatrix(int i, float age, float pixel, SKRect piece)
    {
        Emitter e = _emitter;
        float way = 1 - (1 - age) * (1 - age);
        float direction = e.Angle + e.Scatter * (e.Even ? (float)i / _imageAreas.Length : GetRandom(i, 0) - .5f) + e.Orbit * age;
        float reach = e.StartRadius + (e.EndRadius - e.StartRadius) * way * (e.Even ? 1 : .6f + .4f * GetRandom(i, 1));
        (float sin, float cos) = MathF.SinCos(direction * MathF.PI / 180);
        float x = e.X + cos * reach + e.Width * (GetRandom(i, 2) - .5f) + e.Drift * age;
        float y = e.Y + sin * reach * e.ScaleY + e.Height * (GetRandom(i, 3) - .5f) - e.Rise * age + e.Fall * age * age;

        float size = e.EndSize < 0 ? e.Size : e.Size + (e.EndSize - e.Size) * way;
        if (!e.Uniform) size *= .67f + .33f * GetRandom(i, 4);
        float turn = e.Rotation + e.Spin * age * (e.Uniform ? 1 : GetRandom(i, 5) < .5f ? -1 : 1);
        if (e.FacesForward) turn += direction;
        else if (!e.Uniform && e.Spin != 0) turn += 360 * GetRandom(i, 6);
        _matrices[i] = SKRotationScaleMatrix.CreateDegrees(size * pixel, turn, x, y, piece.Width / 2, piece.Height / 2);
    }

    private SKColor GetColor(float age, float alpha)
    {
        Emitter e = _emitter;
        if (age < e.FadeIn) alpha *= age / e.FadeIn;
        else if (age > 1 - e.FadeOut) alpha *= (1 - age) / e.FadeOut;
        float place = age * (e.Colors.Length - 1);
        int at = Math.Min((int)place, e.Colors.Length - 1), next = Math.Min(at + 1, e.Colors.Length - 1);
        SKColor color = Tween.Lerp(e.Colors[at], e.Colors[next], place - at);
        return color.WithAlpha((byte)(color.Alpha * alpha * e.Alpha));
    }

    private float GetRandom(int i, int what)
    {
        uint n = _seed + (uint)i * 7919 + (uint)what * 104729;
        n = (n ^ (n >> 15)) * 2246822519;
        n = (n ^ (n >> 13)) * 3266489917;
        return ((n ^ (n >> 16)) & 0xFFFF) / 65536f;
    }
}
