using System.Numerics;
using SkiaSharp;

namespace VelkGame;

/// <summary>An object in the city or on a map, such as a tree, a building or a villager.</summary>
public class CityObject(string picture, float x, float z, float scale)
{
    /// <summary>Position on the ground.</summary>
    public Vector3 Position { get; set; } = new(x, 0, z);

    public Picture Picture { get; set; } = Pictures.Get(picture);
    public float Scale { get; set; } = scale;
    public PictureLook Look { get; set; } = PictureLook.Plain;

    /// <summary>How far the top of the picture is shifted to the right, per unit of its height.</summary>
    public float Lean { get; set; }

    /// <summary>Vertical stretching; 1 is normal. The width shrinks accordingly.</summary>
    public float Stretch { get; set; } = 1;

    /// <summary>
    /// Factor for the height of the picture, which depends on the viewing angle. At 1, the height is as painted.
    /// </summary>
    public float HeightScale { get; set; } = 1;

    /// <summary>Whether the picture is mirrored.</summary>
    public bool IsMirrored { get; set; }

    /// <summary>Returns the bounds of the picture on the canvas.</summary>
    public SKRect GetBounds(SceneCamera camera)
    {
        Vector2 foot = camera.ToCanvas(Position);
        float scaleX = Scale * camera.ScaleAt(Position) / CityPlan.PictureScale;
        float left = foot.X - Picture.GroundPoint.X * scaleX;
        float top = foot.Y - Picture.GroundPoint.Y * scaleX * HeightScale;
        return SKRect.Create(left, top, Picture.Width * scaleX, Picture.Height * scaleX * HeightScale);
    }

    public void Draw(SKCanvas canvas, SceneCamera camera, in SKRect visibleArea, double time)
    {
        Animate(time);
        SKRect bounds = GetBounds(camera);
        if (Look.Alpha <= 0 || !bounds.IntersectsWith(visibleArea)) return;

        float scaleX = bounds.Width / Picture.Width;
        float scaleY = scaleX * HeightScale;
        canvas.Save();
        canvas.Translate(bounds.Left + Picture.GroundPoint.X * scaleX, bounds.Top + Picture.GroundPoint.Y * scaleY);
        // Scale the canvas, not the picture. Otherwise, the picture would be rendered again for every camera movement.
        const float noPerspective = 1;
        canvas.Concat(new SKMatrix
        {
            ScaleX = (IsMirrored ? -scaleX : scaleX) / Stretch,
            ScaleY = scaleY * Stretch,
            SkewX = -Lean * scaleX,
            Persp2 = noPerspective,
        });
        Draw(canvas, time);
        canvas.Restore();
    }

    /// <summary>Updates the object's animation.</summary>
    protected virtual void Animate(double time)
    {
    }

    /// <summary>
    /// Draws the object. The canvas uses the units of the object's picture, and has its origin at the object's foot.
    /// </summary>
    protected virtual void Draw(SKCanvas canvas, double time) => DrawStanding(canvas, Picture, Look);

    protected static void DrawStanding(SKCanvas canvas, Picture picture, PictureLook look)
    {
        SKRect target = SKRect.Create(-picture.GroundPoint.X, -picture.GroundPoint.Y, picture.Width, picture.Height);
        picture.Draw(canvas, target, look);
    }
}
