/*
 * Draws a town from a JSON plan as flat pictures standing on a ground image, seen through a
 * movable camera. The constructor loads the plan and sorts its things once, and each draw projects
 * them through the camera's current position. Dragging, pinching and the automatic flight all move
 * the camera through Look, which keeps it within fixed bounds.
 */
using System.Numerics;
using System.Text.Json;
using SkiaSharp;
using VelkGame.Engine;

namespace VelkGame.Desktop;

/// <summary>What the window shows until the game has a start of its own: the town, to look around in.</summary>
internal sealed class FirstScene : Scene
{
    private sealed record Thing(string Name, string Kind, float X, float Z, float Scale);
    private sealed record Plan(Thing[] Plots, Thing[] Props);

    private readonly SceneCamera _camera = new(65, 60) { Position = new Vector3(-86, 280, -45) };
    private readonly (Picture Picture, Thing Thing)[] _things;

    public FirstScene()
    {
        SetSize(App.CanvasWidth, App.CanvasHeight);
        Add(new Ground(Pictures.Get("city-ground"), new SKRect(-540, 550, 590, -700), _camera));

        string file = App.Current.Assets.Find("art/city-plan.json")!;
        Plan plan = JsonSerializer.Deserialize<Plan>(File.ReadAllText(file), JsonSerializerOptions.Web)!;
        // Things with a larger Z come first, so that nearer ones are drawn later and cover them.
        IEnumerable<Thing> fromFar = plan.Plots.Concat(plan.Props).OrderByDescending(thing => thing.Z);
        _things = [.. fromFar.Select(thing => (PictureOf(thing), thing))];

        Gestures gestures = App.Current.Gestures;
        // Moves the camera by the distance between the ground points under the previous and the
        // current finger position, so the ground follows the finger.
        gestures.Dragged.Add(drag => Look(_camera.ToGround(drag.Position - drag.Delta) - _camera.ToGround(drag.Position)));
        // Spreading the fingers lowers the camera: a spread of 100 more moves it down by 20.
        gestures.Pinched.Add(pinch => Look(new Vector3(0, -0.2f * pinch.SpreadDelta, 0)));
    }

    /// <summary>Moves the camera by itself, for measuring.</summary>
    public bool Flies { get; init; }

    protected override void OnUpdate(float seconds)
    {
        float time = (float)App.Current.Clock.FrameTime;
        if (Flies) Look(new Vector3(MathF.Cos(time), MathF.Sin(time * 2), MathF.Sin(time / 2)) * (150 * seconds));
    }

    protected override void OnDrawAbove(SKCanvas canvas)
    {
        foreach ((Picture picture, Thing thing) in _things)
        {
            var place = new Vector3(thing.X, 0, thing.Z);
            Vector2 foot = _camera.ToCanvas(place);
            float scale = thing.Scale * _camera.UnitsAt(place) / 4.35f;
            // Places the picture so that its foot point, not its corner, lands on the projected
            // ground point.
            float left = foot.X - picture.Foot.X * scale, top = foot.Y - picture.Foot.Y * scale;
            var box = SKRect.Create(left, top, picture.Width * scale, picture.Height * scale);
            if (box.IntersectsWith(new SKRect(0, 0, Width, Height))) picture.Draw(canvas, box);
        }
    }

    /// <summary>
    /// Kind is null if the plan leaves it out, and then the name selects the picture.
    /// </summary>
    private static Picture PictureOf(Thing thing) =>
        Pictures.Get(thing.Kind ?? (thing.Name == "castle" ? "castle-5" : thing.Name));

    /// <summary>
    /// Limits each axis separately, so a move blocked on one axis still continues along the others.
    /// </summary>
    private void Look(Vector3 way)
    {
        Vector3 to = _camera.Position + way;
        _camera.Position = new Vector3(Math.Clamp(to.X, -307, 357), Math.Clamp(to.Y, 180, 450), Math.Clamp(to.Z, -653, -45));
    }
}
