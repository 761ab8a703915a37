/*
 * Checks how a perspective camera converts between canvas and world positions, both when tilted
 * down at the ground and when looking straight ahead. Expected values come from round trips or
 * from trigonometry around a canvas center of (375, 667). The tests on the ground share one tilted
 * camera and only read from it, while the flat-map tests create their own.
 */
using System.Numerics;
using SkiaSharp;

namespace VelkGame.Tests;

public sealed class SceneCameraTests
{
    private readonly SceneCamera _city = new(65, 60) { Position = new Vector3(-86, 280, -45) };

    [Fact]
    public void Converting_a_canvas_position_to_the_ground_and_back_does_not_change_it()
    {
        // The top edge of the view still looks down at 65° - 30° = 35°, so even the point (0, 0)
        // meets the ground.
        foreach (Vector2 point in (Vector2[])[new(0, 0), new(375, 667), new(700, 1300)])
        {
            Vector3 ground = _city.ToGround(point);
            Assert.Equal(0, ground.Y);
            Vector2 back = _city.ToCanvas(ground);
            Assert.Equal(point.X, back.X, 1);
            Assert.Equal(point.Y, back.Y, 1);
        }
    }

    [Fact]
    public void Camera_sees_the_ground_in_front_of_it()
    {
        // The camera is 280 above the ground and looks down at 65°, so the center of the view is 280 × tan 25° ahead.
        Vector3 center = _city.ToGround(new Vector2(375, 667));
        Assert.Equal(-86, center.X, 2);
        Assert.Equal(-45 + 280 * 0.4663, center.Z, 1);
        // 1155.3 is 667 / tan 30°, and 280 / sin 65° ≈ 309 is the distance to the ground along the
        // view, which gives a scale of about 3.74.
        Assert.Equal(1155.3 / (280 / 0.9063), _city.ScaleAt(center), 2);
    }

    [Fact]
    public void Closer_objects_appear_larger_and_higher_objects_appear_farther_up()
    {
        Vector3 center = _city.ToGround(new Vector2(375, 667));
        Assert.True(_city.ScaleAt(center with { Z = -100 }) > _city.ScaleAt(center));
        // Canvas Y grows downward, so a smaller value is farther up.
        Assert.True(_city.ToCanvas(center with { Y = 20 }).Y < 667);
    }

    [Fact]
    public void Ground_picture_lines_up_with_the_objects_on_it()
    {
        SKMatrix matrix = _city.GetGroundMatrix(corner: new Vector3(-540, 0, 550), pixelsPerUnit: 3);
        foreach (Vector3 point in (Vector3[])[new(-86, 0, 86), new(-200, 0, 30), new(10, 0, 200)])
        {
            Vector2 expected = _city.ToCanvas(point);
            // Picture rows run from Z = 550 toward smaller Z, so (-86, 0, 86) is at pixel (1362,
            // 1392).
            SKPoint drawn = matrix.MapPoint((point.X + 540) * 3, (550 - point.Z) * 3);
            Assert.Equal(expected.X, drawn.X, 1);
            Assert.Equal(expected.Y, drawn.Y, 1);
        }
    }

    [Fact]
    public void Flat_map_appears_larger_as_the_camera_approaches()
    {
        var map = new SceneCamera(pitch: 0, fieldOfView: 60) { Position = new Vector3(100, 50, -1000) };
        var point = new Vector3(300, 200, 0);
        Vector2 canvasPoint = map.ToCanvas(point);
        map.Position = map.Position with { Z = -500 };
        // The depth halves from 1000 to 500, so the offset from the center doubles, from about 231
        // to 462.
        Assert.Equal((canvasPoint.X - 375) * 2, map.ToCanvas(point).X - 375, 2);
    }

    [Fact]
    public void World_position_can_be_calculated_from_a_canvas_position_and_a_depth()
    {
        var map = new SceneCamera(pitch: 0, fieldOfView: 60) { Position = new Vector3(100, 50, -1000) };
        var point = new Vector3(300, 200, 0);
        Vector3 result = map.ToWorldAtDepth(map.ToCanvas(point), 1000);
        Assert.Equal(point.X, result.X, 2);
        Assert.Equal(point.Y, result.Y, 2);
    }
}
