using System.Numerics;

namespace VelkGame.Tests;

/// <summary>The camera of the campaign map.</summary>
[Collection("Game")]
public sealed class MapCameraTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    private readonly MapPlan _plan = MapPlan.Load("campaign-plan");
    private readonly Scene _map = new();
    private readonly PVECamera _camera;

    public MapCameraTests()
    {
        _map.SetSize(App.CanvasWidth, App.CanvasHeight);
        _map.Add(_camera = new PVECamera(new SceneCamera(65, 60), _plan.Eye));
        _camera.LookAt(_plan.Chapters[4].CenterPoint);
        _app.App.Root.Add(_map);
        _app.Step();
    }

    private Vector3 ScreenCenter => _camera.WorldCamera.ToGround(new Vector2(App.CanvasWidth, App.CanvasHeight) / 2);

    public void Dispose() => _app.Dispose();

    [Fact]
    public void Each_dungeon_is_in_its_own_region_only()
    {
        foreach (MapPlan.Region region in _plan.Chapters)
            foreach (float[] place in region.Places)
                Assert.Equal([region], _plan.Chapters.Where(land => land.Contains(new Vector3(place[0], 0, place[1]))));
    }

    [Fact]
    public void Map_can_be_dragged_and_tapped_only_while_it_is_visible()
    {
        var taps = new List<Vector3>();
        _camera.Tapped += taps.Add;
        for (int visit = 1; visit <= 2; visit++)
        {
            Vector3 ground = _camera.WorldCamera.ToGround(new Vector2(200, 900));
            _app.Click(200, 900);
            Assert.Equal(visit, taps.Count);
            Assert.True(Vector3.Distance(ground, taps[^1]) < 1);
            Vector3 before = ScreenCenter;
            _app.Drag(375, 900, 375, 840).Step(2);
            Assert.NotEqual(before, ScreenCenter);

            _map.Visible = false;
            _app.Step();
            before = ScreenCenter;
            _app.Click(200, 900).Drag(375, 900, 375, 840).Step(2);
            Assert.Equal((visit, before), (taps.Count, ScreenCenter));
            _map.Visible = true;
            _app.Step();
        }
    }

    [Fact]
    public void Camera_flies_to_a_place_and_back()
    {
        Vector3 before = ScreenCenter, place = _plan.Chapters[1].CenterPoint;
        int arrived = 0;
        _camera.LocateTo(place, () => arrived++);
        _app.Step(1).Drag(375, 900, 375, 700).Step(1);
        Assert.Equal(1, arrived);
        Assert.True(Vector3.Distance(place, ScreenCenter) < 1);
        _camera.LocateBack(() => arrived++);
        _app.Step(1);
        Assert.Equal(2, arrived);
        Assert.True(Vector3.Distance(before, ScreenCenter) < 1);

        // It can also return to a different place.
        _camera.LocateTo(place);
        _app.Step(1);
        _camera.LocateBack(target: _plan.Chapters[2].CenterPoint);
        _app.Step(1);
        Assert.Equal(_plan.Chapters[2].CenterPoint.Z, ScreenCenter.Z, 1f);
    }
}
