/*
 * Puts the campaign camera into an otherwise empty scene of canvas size and sends it taps and
 * drags through the headless app. Where the camera looks is measured as the ground point under the
 * middle of the screen, which the tests compare before and after each action. The regions and
 * their places come from the same plan that supplies the camera's eye.
 */
using System.Numerics;

namespace VelkGame.Tests;

/// <summary>Tests the camera of the campaign map.</summary>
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
        _camera = new PVECamera(new SceneCamera(pitch: 65, fieldOfView: 60), _plan.Eye);
        // Starts at a region other than 1 and 2, the targets of the flights below, so that a
        // flight has a distance to cover.
        _camera.LookAt(_plan.Chapters[4].CenterPoint);
        _map.Add(_camera);
        _app.App.Root.Add(_map);
        _app.Step();
    }

    /// <summary>The point on the ground in the center of the screen.</summary>
    private Vector3 ScreenCenter => _camera.WorldCamera.ToGround(new Vector2(App.CanvasWidth, App.CanvasHeight) / 2);

    public void Dispose() => _app.Dispose();

    [Fact]
    public void No_place_on_the_map_belongs_to_two_regions()
    {
        foreach (MapPlan.Region region in _plan.Chapters)
        {
            foreach (float[] place in region.Places)
            {
                var point = new Vector3(place[0], 0, place[1]);
                // A place is a pair of X and Z on the ground. Comparing with a list of one fails
                // both when a second region contains the point and when its own doesn't.
                Assert.Equal([region], _plan.Chapters.Where(other => other.Contains(point)));
            }
        }
    }

    [Fact]
    public void Map_can_be_dragged_and_tapped_only_while_it_is_visible()
    {
        List<Vector3> taps = [];
        _camera.Tapped += taps.Add;
        CheckTap();
        CheckDrag();

        _map.Visible = false;
        _app.Step();
        // Read after the step that follows hiding, so that only the input below could change it.
        Vector3 center = ScreenCenter;
        _app.Click(200, 900).Drag(375, 900, 375, 840).Step(2);
        Assert.Single(taps);
        Assert.Equal(center, ScreenCenter);

        _map.Visible = true;
        _app.Step();
        CheckTap();
        Assert.Equal(2, taps.Count);
        CheckDrag();

        void CheckTap()
        {
            // Computed before the click, while the camera stands as the player sees it. The
            // reported point may be off by less than 1.
            Vector3 ground = _camera.WorldCamera.ToGround(new Vector2(200, 900));
            _app.Click(200, 900);
            Assert.True(Vector3.Distance(ground, taps[^1]) < 1);
        }

        void CheckDrag()
        {
            Vector3 before = ScreenCenter;
            _app.Drag(375, 900, 375, 840).Step(2);
            Assert.NotEqual(before, ScreenCenter);
        }
    }

    [Fact]
    public void Camera_flies_to_a_region_and_back()
    {
        Vector3 start = ScreenCenter, place = _plan.Chapters[1].CenterPoint;
        int arrivals = 0;
        _camera.LocateTo(place, () => arrivals++);
        // Dragging doesn't move the camera away from the region.
        _app.Step(1).Drag(375, 900, 375, 700).Step(1);
        // The callback has run once, so the drag in the middle neither cancelled the arrival nor
        // repeated it.
        Assert.Equal(1, arrivals);
        Assert.True(Vector3.Distance(place, ScreenCenter) < 1);

        _camera.LocateBack(() => arrivals++);
        _app.Step(1);
        Assert.Equal(2, arrivals);
        // LocateBack without a target returns to where the camera was before LocateTo.
        Assert.True(Vector3.Distance(start, ScreenCenter) < 1);
    }

    [Fact]
    public void Camera_can_move_to_a_different_region_while_zooming_out()
    {
        _camera.LocateTo(_plan.Chapters[1].CenterPoint);
        _app.Step(1);
        Vector3 target = _plan.Chapters[2].CenterPoint;
        // With a target, the way back ends over that region instead of the starting point.
        _camera.LocateBack(target: target);
        _app.Step(1);
        // Only Z is compared, with a tolerance of 1.
        Assert.Equal(target.Z, ScreenCenter.Z, 1f);
    }
}
