/*
 * Drives a CameraMover with simulated input and checks where the SceneCamera ends up. The
 * constructor puts the mover into a sized Scene under the root of a HeadlessApp. The tests then
 * inject touches or call the mover directly, let time pass with Step and read the camera's
 * position. GetMapX converts canvas positions to map positions, so a drag can be judged by what
 * lies under the finger.
 */
using System.Numerics;

namespace VelkGame.Tests;

/// <summary>
/// xUnit runs test classes of the same collection one after another, so those named "Game" never
/// overlap.
/// </summary>
[Collection("Game")]
public sealed class CameraMoverTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    private readonly SceneCamera _camera = new(0, 60);
    private readonly CameraMover _mover;

    public CameraMoverTests()
    {
        var map = new Scene();
        map.SetSize(App.CanvasWidth, App.CanvasHeight);
        var touches = new CameraTouchInfo { border = new(top: 40, left: -30, right: 30, bottom: -40) };
        _mover = new CameraMover(touches, _camera);
        map.Add(_mover);
        _app.App.Root.Add(map);
        _app.Step();
    }

    public void Dispose() => _app.Dispose();

    [Fact]
    public void Dragged_map_follows_the_finger_and_keeps_moving_when_released()
    {
        float grabbedX = GetMapX(600);
        // The finger moves in small steps with a Step after each, so the app handles a gradual
        // drag, not a jump.
        for (int x = 600; x >= 400; x -= 20)
        {
            _app.App.Input.Touch(0, new Vector2(x, 700), down: true);
            _app.Step();
        }
        Assert.Equal(grabbedX, GetMapX(400), 2);

        float releasedX = _camera.Position.X;
        _app.App.Input.Touch(0, new Vector2(400, 700), down: false);
        _app.Step(0.3);
        Assert.True(_camera.Position.X > releasedX + 0.5f);
    }

    [Fact]
    public void Map_cannot_be_dragged_beyond_its_border()
    {
        // Dragging left moves the camera right. Thirty drags are enough to reach the limit, where
        // the canvas's right edge shows x = 30, the border's right value.
        for (int i = 0; i < 30; i++) _app.Drag(700, 700, 50, 700);
        _app.Step(3);
        Assert.Equal(30, GetMapX(App.CanvasWidth), 2);
    }

    [Fact]
    public void Camera_returns_to_its_saved_position()
    {
        Vector3 start = _camera.Position;
        _mover.SaveCameraPosition();
        _mover.moveCameraTo(start + Vector3.UnitX, anim: false, null);
        Assert.True(_mover.CameraMoving);
        Assert.Equal(start + Vector3.UnitX, _camera.Position);

        _mover.ResoreCameraPosition(anim: false);
        Assert.Equal(start, _camera.Position);
    }

    [Fact]
    public void Map_cannot_be_dragged_while_a_window_is_open()
    {
        Vector3 start = _camera.Position;
        _mover.OnWindowStatusChanged(anyWindowShowing: true);
        _app.Drag(600, 700, 300, 700);
        Assert.Equal(start, _camera.Position);

        _mover.OnWindowStatusChanged(anyWindowShowing: false);
        _app.Drag(600, 700, 300, 700);
        Assert.NotEqual(start, _camera.Position);
    }

    [Fact]
    public void Camera_springs_back_after_zooming_in_too_far()
    {
        // A touch that isn't down positions the pointer without starting a drag.
        _app.App.Input.Touch(0, new Vector2(375, 667), down: false);
        _app.App.Input.Wheel = 20;
        _app.Step(0.3);
        Assert.True(_camera.Position.Z > -9);
        _app.Step(4);
        Assert.Equal(-9, _camera.Position.Z, 3);
    }

    [Fact]
    public void Camera_position_is_restored_the_next_time_the_map_opens()
    {
        // Step(4) lets the movement after the release run out, so that a final position is
        // compared.
        _app.Drag(600, 700, 300, 700).Step(4);
        var nextCamera = new SceneCamera(0, 60);
        new CameraMover(new CameraTouchInfo(), nextCamera).Dispose();
        Assert.Equal(_camera.Position, nextCamera.Position);
    }

    /// <summary>Converts an x coordinate on the canvas to one on the map.</summary>
    private float GetMapX(float canvasX) => _camera.ToWorldAtDepth(new Vector2(canvasX, 700), -_camera.Position.Z).X;
}
