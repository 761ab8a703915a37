using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Draws all particles of an emitter with a single call.</summary>
internal sealed class Particles
{
    /// <summary>Maximum scale at which shapes are rendered. For larger particles, the rendered pixels are enlarged.</summary>
    private const float MaxStretch = 2;

    private static readonly SKPaint GlowPaint = new() { BlendMode = SKBlendMode.Plus };
    private static readonly SKPaint PlainPaint = new();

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

    /// <summary>Properties that vary from particle to particle.</summary>
    private enum Variation { Direction, Distance, X, Y, Size, SpinDirection, Rotation }

    /// <param name="time">Seconds since the start of the effect.</param>
    public void Draw(SKCanvas canvas, double time, float alpha)
    {
        float largestSize = Math.Max(_emitter.Size, _emitter.EndSize);
        float stretch = Math.Min(largestSize / _shape.Width, MaxStretch);
        if (_shape.GetSprite(canvas.TotalMatrix, stretch) is not { Image: { } image } sprite) return;

        SKRect imageArea = sprite.GetImageArea(sprite.Area);
        // The size of the image's pixels in a particle that's one unit wide.
        float pixelSize = 1 / (sprite.Scale * _shape.Width);
        bool isAnyVisible = false;
        for (int i = 0; i < _imageAreas.Length; i++)
        {
            _imageAreas[i] = imageArea;
            float age = GetAge(i, time);
            if (age is < 0 or >= 1)
            {
                // All particles are drawn with a single call, so hide this one instead of leaving it out.
                _matrices[i] = Invisible;
                _colors[i] = SKColors.Transparent;
            }
            else
            {
                _matrices[i] = GetMatrix(i, age, pixelSize, imageArea);
                _colors[i] = GetColor(age, alpha);
                isAnyVisible = true;
            }
        }
        if (!isAnyVisible) return;

        var sampling = new SKSamplingOptions(SKFilterMode.Linear);
        SKPaint paint = _emitter.Glows ? GlowPaint : PlainPaint;
        canvas.DrawAtlas(image, _imageAreas, _matrices, _colors, SKBlendMode.Modulate, sampling, paint);
    }

    /// <summary>
    /// Returns a particle's age, from 0 at the beginning of its life to 1 at its end. Before and after, it's outside this range.
    /// </summary>
    private float GetAge(int index, double time)
    {
        Emitter e = _emitter;
        if (!_loops) return (float)(time - e.Start - e.EmitTime * index / _imageAreas.Length) / e.Life;

        // Start in the middle of a loop, as if the effect had already been running for a while.
        float loopTime = Math.Max(e.EmitTime, e.Life);
        return (float)((time + loopTime * index / _imageAreas.Length) % loopTime) / e.Life;
    }

    private SKRotationScaleMatrix GetMatrix(int index, float age, float pixelSize, SKRect imageArea)
    {
        // Particles are fast at first and then slow down.
        float progress = 1 - (1 - age) * (1 - age);
        float direction = GetDirection(index, age);
        SKPoint position = GetPosition(index, age, progress, direction);
        float scale = GetSize(index, progress) * pixelSize;
        float rotation = GetRotation(index, age, direction);
        return SKRotationScaleMatrix.CreateDegrees(
            scale, rotation, position.X, position.Y, imageArea.Width / 2, imageArea.Height / 2);
    }

    /// <summary>Returns the direction from the center to a particle, in degrees.</summary>
    private float GetDirection(int index, float age)
    {
        Emitter e = _emitter;
        float scatter = e.Even ? (float)index / _imageAreas.Length : GetRandom(index, Variation.Direction) - .5f;
        return e.Angle + e.Scatter * scatter + e.Orbit * age;
    }

    /// <summary>Returns a particle's position. Particles spread from the center, drift to one side, rise and fall.</summary>
    private SKPoint GetPosition(int index, float age, float progress, float direction)
    {
        Emitter e = _emitter;
        // Unless the particles are spread evenly, each moves between 60 and 100 percent of the way.
        float distance = e.Even ? 1 : .6f + .4f * GetRandom(index, Variation.Distance);
        float radius = e.StartRadius + (e.EndRadius - e.StartRadius) * progress * distance;
        (float sin, float cos) = MathF.SinCos(direction * MathF.PI / 180);
        float startX = e.Width * (GetRandom(index, Variation.X) - .5f);
        float startY = e.Height * (GetRandom(index, Variation.Y) - .5f);

        float x = e.X + cos * radius + startX + e.Drift * age;
        float y = e.Y + sin * radius * e.ScaleY + startY - e.Rise * age + e.Fall * age * age;
        return new SKPoint(x, y);
    }

    private float GetSize(int index, float progress)
    {
        Emitter e = _emitter;
        float size = e.EndSize < 0 ? e.Size : e.Size + (e.EndSize - e.Size) * progress;
        return e.Uniform ? size : size * (.67f + .33f * GetRandom(index, Variation.Size));
    }

    private float GetRotation(int index, float age, float direction)
    {
        Emitter e = _emitter;
        bool spinsBackward = !e.Uniform && GetRandom(index, Variation.SpinDirection) < .5f;
        float rotation = e.Rotation + e.Spin * age * (spinsBackward ? -1 : 1);
        if (e.FacesForward) return rotation + direction;

        bool startsAtRandom = !e.Uniform && e.Spin != 0;
        return startsAtRandom ? rotation + 360 * GetRandom(index, Variation.Rotation) : rotation;
    }

    private SKColor GetColor(float age, float alpha)
    {
        Emitter e = _emitter;
        if (age < e.FadeIn) alpha *= age / e.FadeIn;
        else if (age > 1 - e.FadeOut) alpha *= (1 - age) / e.FadeOut;

        int last = e.Colors.Length - 1;
        float position = age * last;
        int current = Math.Min((int)position, last);
        int next = Math.Min(current + 1, last);
        SKColor color = Tween.Lerp(e.Colors[current], e.Colors[next], position - current);
        return color.WithAlpha((byte)(color.Alpha * alpha * e.Alpha));
    }

    /// <summary>Returns a number from 0 to 1 that's always the same for a particle.</summary>
    private float GetRandom(int index, Variation variation)
    {
        uint hash = _seed + (uint)index * 7919 + (uint)variation * 104729;
        hash = (hash ^ (hash >> 15)) * 2246822519;
        hash = (hash ^ (hash >> 13)) * 3266489917;
        return ((hash ^ (hash >> 16)) & 0xFFFF) / 65536f;
    }
}
