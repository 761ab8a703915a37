using System.Numerics;

namespace VelkGame.Tests;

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
        map.Add(_mover = new CameraMover(touches, _camera));
        _app.App.Root.Add(map);
        _app.Step();
    }

    public void Dispose() => _app.Dispose();

    [Fact]
    public void Dragging_moves_the_map_and_lets_it_glide_up_to_the_border()
    {
        Vector3 under = _camera.ToWorldAtDepth(new Vector2(600, 700), -_camera.Position.Z);
        _app.App.Input.Touch(0, new Vector2(600, 700), down: true);
        _app.Step();
        for (int x = 580; x >= 400; x -= 20)
        {
            _app.App.Input.Touch(0, new Vector2(x, 700), down: true);
            _app.Step();
        }
        Assert.Equal(under.X, _camera.ToWorldAtDepth(new Vector2(400, 700), -_camera.Position.Z).X, 2);
        float released = _camera.Position.X;
        _app.App.Input.Touch(0, new Vector2(400, 700), down: false);
        _app.Step(0.3);
        Assert.True(_camera.Position.X > released + 0.5f);

        for (int i = 0; i < 30; i++) _app.Drag(700, 700, 50, 700);
        _app.Step(3);
        Assert.Equal(30, _camera.ToWorldAtDepth(new Vector2(App.CanvasWidth, 700), -_camera.Position.Z).X, 2);
    }

    [Fact]
    public void Camera_moves_to_a_position_and_back_and_ignores_touches_under_a_window()
    {
        Vector3 start = _camera.Position;
        _mover.SaveCameraPosition();
        _mover.moveCameraTo(start + Vector3.UnitX, anim: false, null);
        Assert.True(_mover.CameraMoving);
        Assert.Equal(start + Vector3.UnitX, _camera.Position);
        _mover.ResoreCameraPosition(anim: false);
        _mover.OnWindowStatusChanged(anyWindowShowing: true);
        _app.Drag(600, 700, 300, 700);
        Assert.Equal(start, _camera.Position);
        _mover.OnWindowStatusChanged(anyWindowShowing: false);
        _app.Drag(600, 700, 300, 700);
        Assert.NotEqual(start, _camera.Position);
    }

    [Fact]
    public void Zoom_springs_back_and_the_position_is_saved()
    {
        _app.App.Input.Touch(0, new Vector2(375, 667), down: false);
        _app.App.Input.Wheel = 20;
        _app.Step(0.3);
        Assert.True(_camera.Position.Z > -9);
        _app.Step(4);
        Assert.Equal(-9, _camera.Position.Z, 3);

        var other = new SceneCamera(0, 60);
        new CameraMover(new CameraTouchInfo(), other).Dispose();
        Assert.Equal(_camera.Position, other.Position);
    }
}
