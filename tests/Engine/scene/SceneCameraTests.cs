using System.Numerics;
using SkiaSharp;

namespace VelkGame.Tests;

public sealed class SceneCameraTests
{
    private readonly SceneCamera _city = new(65, 60) { Position = new Vector3(-86, 280, -45) };

    [Fact]
    public void A_ground_point_finds_its_way_back_from_the_canvas()
    {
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
    public void It_sees_the_ground_ahead_of_itself_and_near_things_larger()
    {
        // From 280 up, 65° down: the middle lies 280 × tan 25° ahead.
        Vector3 middle = _city.ToGround(new Vector2(375, 667));
        Assert.Equal(-86, middle.X, 2);
        Assert.Equal(-45 + 280 * 0.4663, middle.Z, 1);
        Assert.Equal(1155.3 / (280 / 0.9063), _city.ScaleAt(middle), 2);
        Assert.True(_city.ScaleAt(middle with { Z = -100 }) > _city.ScaleAt(middle));
        Assert.True(_city.ToCanvas(middle with { Y = 20 }).Y < 667);
    }

    [Fact]
    public void A_picture_on_the_ground_lies_where_its_points_are()
    {
        SKMatrix matrix = _city.GetGroundMatrix(new Vector3(-540, 0, 550), 3);
        foreach (Vector3 point in (Vector3[])[new(-86, 0, 86), new(-200, 0, 30), new(10, 0, 200)])
        {
            Vector2 expected = _city.ToCanvas(point);
            SKPoint drawn = matrix.MapPoint((point.X + 540) * 3, (550 - point.Z) * 3);
            Assert.Equal(expected.X, drawn.X, 1);
            Assert.Equal(expected.Y, drawn.Y, 1);
        }
    }

    [Fact]
    public void A_flat_map_grows_as_the_camera_comes_near()
    {
        var map = new SceneCamera(0, 60) { Position = new Vector3(100, 50, -1000) };
        var point = new Vector3(300, 200, 0);
        Vector2 onCanvas = map.ToCanvas(point);
        Assert.Equal(point.X, map.ToWorldAtDepth(onCanvas, 1000).X, 2);
        Assert.Equal(point.Y, map.ToWorldAtDepth(onCanvas, 1000).Y, 2);
        map.Position = map.Position with { Z = -500 };
        Assert.Equal((onCanvas.X - 375) * 2, map.ToCanvas(point).X - 375, 2);
    }
}
