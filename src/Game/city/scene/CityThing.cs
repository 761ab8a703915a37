using System.Numerics;
using SkiaSharp;

namespace VelkGame;

/// <summary>Something that stands in the city: a tree, a building, a villager.</summary>
public class CityThing(string picture, float x, float z, float scale)
{
    /// <summary>The point of the ground on which it stands.</summary>
    public Vector3 Place { get; set; } = new(x, 0, z);

    public Picture Picture { get; set; } = Pictures.Get(picture);
    public float Scale { get; set; } = scale;
    public PictureLook Look { get; set; } = PictureLook.Plain;

    /// <summary>How far it leans, as the way of its top to the right for one unit of height.</summary>
    public float Lean { get; set; }

    /// <summary>How much taller than normal it is; the width shrinks with it.</summary>
    public float Stretch { get; set; } = 1;

    /// <summary>It looks the other way.</summary>
    public bool Turned { get; set; }

    /// <summary>Where the picture's frame lies on the canvas.</summary>
    public SKRect Box(SceneCamera camera)
    {
        Vector2 foot = camera.ToCanvas(Place);
        float scale = Scale * camera.UnitsAt(Place) / CityPlan.PictureUnits;
        return SKRect.Create(foot.X - Picture.Foot.X * scale, foot.Y - Picture.Foot.Y * scale, Picture.Width * scale, Picture.Height * scale);
    }

    public void Draw(SKCanvas canvas, SceneCamera camera, in SKRect seen, double time)
    {
        Live(time);
        SKRect box = Box(camera);
        if (Look.Alpha <= 0 || !box.IntersectsWith(seen)) return;
        if (Lean == 0 && Stretch == 1 && !Turned)
        {
            Draw(canvas, box, time);
            return;
        }
        Vector2 foot = camera.ToCanvas(Place);
        canvas.Save();
        canvas.Translate(foot.X, foot.Y);
        canvas.Concat(new SKMatrix((Turned ? -1 : 1) / Stretch, -Lean, 0, 0, Stretch, 0, 0, 0, 1));
        box.Offset(-foot.X, -foot.Y);
        Draw(canvas, box, time);
        canvas.Restore();
    }

    /// <summary>Moves in its own way.</summary>
    protected virtual void Live(double time)
    {
    }

    protected virtual void Draw(SKCanvas canvas, SKRect box, double time) => Picture.Draw(canvas, box, Look);
}
