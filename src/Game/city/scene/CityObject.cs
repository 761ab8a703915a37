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

    /// <summary>How far the top is shifted to the right, per unit of height.</summary>
    public float Lean { get; set; }

    /// <summary>Vertical stretching; 1 is normal. The width shrinks accordingly.</summary>
    public float Stretch { get; set; } = 1;

    /// <summary>Scale of the height, which depends on the viewing angle; 1 is as painted.</summary>
    public float HeightScale { get; set; } = 1;

    /// <summary>Whether the picture is mirrored.</summary>
    public bool IsMirrored { get; set; }

    /// <summary>Returns the bounds of the picture on the canvas.</summary>
    public SKRect GetBounds(SceneCamera camera)
    {
        Vector2 foot = camera.ToCanvas(Position);
        float scale = Scale * camera.ScaleAt(Position) / CityPlan.PictureScale;
        float left = foot.X - Picture.GroundPoint.X * scale, top = foot.Y - Picture.GroundPoint.Y * scale * HeightScale;
        return SKRect.Create(left, top, Picture.Width * scale, Picture.Height * scale * HeightScale);
    }

    public void Draw(SKCanvas canvas, SceneCamera camera, in SKRect visibleArea, double time)
    {
        Animate(time);
        SKRect box = GetBounds(camera);
        if (Look.Alpha <= 0 || !box.IntersectsWith(visibleArea)) return;
        float scale = box.Width / Picture.Width, up = scale * HeightScale;
        canvas.Save();
        canvas.Translate(box.Left + Picture.GroundPoint.X * scale, box.Top + Picture.GroundPoint.Y * up);
        // Scale the canvas, not the picture. Otherwise, the picture would be rendered again for every camera movement.
        canvas.Concat(new SKMatrix((IsMirrored ? -scale : scale) / Stretch, -Lean * scale, 0, 0, Stretch * up, 0, 0, 0, 1));
        Draw(canvas, time);
        canvas.Restore();
    }

    /// <summary>Updates the object's animation.</summary>
    protected virtual void Animate(double time)
    {
    }

    /// <summary>Draws the object in units of its picture, with its foot at (0, 0).</summary>
    protected virtual void Draw(SKCanvas canvas, double time) => DrawStanding(canvas, Picture, Look);

    protected static void DrawStanding(SKCanvas canvas, Picture picture, PictureLook look) =>
        picture.Draw(canvas, SKRect.Create(-picture.GroundPoint.X, -picture.GroundPoint.Y, picture.Width, picture.Height), look);
}
