/*
 * Calculates the whole state of an emitter's particles anew for each frame. The constructor looks
 * up the shape and creates one array slot per particle. Draw then asks AgeOf for each particle's
 * age, lets Place and Color fill the slots of the living ones, and hands the arrays to Skia.
 * Randomness comes from Chance, which depends only on the seed, so a particle doesn't jump between
 * frames.
 */
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Draws all particles of an emitter with a single call.</summary>
internal sealed class Emission
{
    private static readonly SKPaint shining = new() { BlendMode = SKBlendMode.Plus }, covering = new();

    // Invisible particles need a size, because Skia draws nothing at all if the first one has none.
    private static readonly SKRotationScaleMatrix unseen = SKRotationScaleMatrix.CreateScale(.01f);

    private readonly Emitter _emitter;
    private readonly DrawnPicture _shape;
    private readonly bool _loops;
    private readonly uint _seed;
    /// <summary>
    /// These three arrays are scratch space that Draw overwrites completely, so an instance must
    /// not draw on two threads at once.
    /// </summary>
    private readonly SKRect[] _pieces;
    private readonly SKRotationScaleMatrix[] _places;
    private readonly SKColor[] _colors;

    public Emission(Emitter emitter, bool loops, uint seed)
    {
        _emitter = emitter;
        _shape = (DrawnPicture)Pictures.Get(emitter.Shape);
        _loops = loops;
        _seed = seed;
        _pieces = new SKRect[emitter.Count];
        _places = new SKRotationScaleMatrix[emitter.Count];
        _colors = new SKColor[emitter.Count];
    }

    public void Draw(SKCanvas canvas, float time, float alpha)
    {
        // A negative EndSize loses against Size here. Choosing the sprite for the largest size
        // avoids blurry enlargement.
        float largest = Math.Max(_emitter.Size, _emitter.EndSize);
        if (_shape.SpriteFor(canvas.TotalMatrix, Math.Min(largest / _shape.Width, 2)) is not { Image: { } image } sprite) return;
        SKRect piece = sprite.Source(sprite.Place);
        // Converts a width in canvas units to a scale for the sprite: a shape of width 100 in a
        // sprite of scale 2 gives .005, so size 40 scales 200 pixels by .2.
        float pixel = 1 / (sprite.Scale * _shape.Width);
        bool any = false;
        for (int i = 0; i < _pieces.Length; i++)
        {
            float age = AgeOf(i, time);
            _pieces[i] = piece;
            if (age is < 0 or >= 1)
            {
                _places[i] = unseen;
                _colors[i] = SKColors.Transparent;
                continue;
            }
            any = true;
            Place(i, age, pixel, piece);
            _colors[i] = Color(age, alpha);
        }
        if (!any) return;
        canvas.DrawAtlas(image, _pieces, _places, _colors, SKBlendMode.Modulate, new SKSamplingOptions(SKFilterMode.Linear),
            _emitter.Shines ? shining : covering);
    }

    // Returns 0 at the beginning of the particle's life and 1 at its end.
    private float AgeOf(int i, float time)
    {
        Emitter e = _emitter;
        if (!_loops) return (time - e.Start - e.Spread * i / _pieces.Length) / e.Life;
        // Looping effects look as if they had already been running for a while.
        float round = Math.Max(e.Spread, e.Life);
        // Three particles have the ages 0, 1/3 and 2/3 at time 0. If the spread exceeds the life,
        // ages above 1 hide a particle until the next round.
        return (time + round * i / _pieces.Length) % round / e.Life;
    }

    private void Place(int i, float age, float pixel, SKRect piece)
    {
        Emitter e = _emitter;
        // Slows down towards the end: age .5 gives .75.
        float way = 1 - (1 - age) * (1 - age);
        float direction = e.Angle + e.Scatter * (e.Even ? (float)i / _pieces.Length : Chance(i, 0) - .5f) + e.Orbit * age;
        float reach = e.From + (e.To - e.From) * way * (e.Even ? 1 : .6f + .4f * Chance(i, 1));
        (float sin, float cos) = MathF.SinCos(direction * MathF.PI / 180);
        float x = e.X + cos * reach + e.Wide * (Chance(i, 2) - .5f) + e.Drift * age;
        float y = e.Y + sin * reach * e.Flat + e.High * (Chance(i, 3) - .5f) - e.Rise * age + e.Fall * age * age;

        float size = e.EndSize < 0 ? e.Size : e.Size + (e.EndSize - e.Size) * way;
        if (!e.SameSize) size *= .67f + .33f * Chance(i, 4);
        float turn = e.Turned + e.Spin * age * (e.SameSize ? 1 : Chance(i, 5) < .5f ? -1 : 1);
        if (e.Points) turn += direction;
        else if (!e.SameSize && e.Spin != 0) turn += 360 * Chance(i, 6);
        _places[i] = SKRotationScaleMatrix.CreateDegrees(size * pixel, turn, x, y, piece.Width / 2, piece.Height / 2);
    }

    private SKColor Color(float age, float alpha)
    {
        Emitter e = _emitter;
        // A fade of 0 never divides by zero, as the age is at least 0 and below 1 here.
        if (age < e.FadeIn) alpha *= age / e.FadeIn;
        else if (age > 1 - e.FadeOut) alpha *= (1 - age) / e.FadeOut;
        float place = age * (e.Colors.Length - 1);
        int at = Math.Min((int)place, e.Colors.Length - 1), next = Math.Min(at + 1, e.Colors.Length - 1);
        SKColor color = Tween.Mix(e.Colors[at], e.Colors[next], place - at);
        return color.WithAlpha((byte)(color.Alpha * alpha * e.Alpha));
    }

    /// <summary>
    /// Returns a repeatable number from 0 to just below 1. Each use needs its own value of what, or
    /// two properties would vary together.
    /// </summary>
    private float Chance(int i, int what)
    {
        uint n = _seed + (uint)i * 7919 + (uint)what * 104729;
        n = (n ^ (n >> 15)) * 2246822519;
        n = (n ^ (n >> 13)) * 3266489917;
        return ((n ^ (n >> 16)) & 0xFFFF) / 65536f;
    }
}
