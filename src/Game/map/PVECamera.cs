using System.Numerics;

namespace VelkGame;

/// <summary>The camera of the campaign map and the map of the Daily Trials. It can fly to a place and back.</summary>
public sealed class PVECamera : MapCamera
{
    private readonly MapPlan.View _view;

    /// <summary>The point that was centered before the camera flew to a place; null if the camera isn't at a place.</summary>
    private Vector3? _returnPoint;

    public PVECamera(SceneCamera camera, MapPlan.View view) : base(camera, view.Limits, view.Far)
    {
        _view = view;
        LookAt(default);
    }

    /// <summary>Raised for each tap, with the tapped point on the ground.</summary>
    public event Action<Vector3>? Tapped;

    private Vector3 CenterPoint => WorldCamera.ToGround(new Vector2(App.CanvasWidth, App.CanvasHeight) / 2);

    protected override bool IsOnTop => _returnPoint == null;
    protected override float FlightSeconds => _view.Seconds;

    /// <summary>Flies to a place and zooms in on it.</summary>
    public void LocateTo(Vector3 place, Action? onArrival = null)
    {
        _returnPoint ??= CenterPoint;
        AnimateHeight(_view.Near);
        FlyTo(GetCameraPosition(place), Ease.OutCubic, onArrival);
    }

    /// <summary>Like <see cref="LocateTo"/>, but without an animation.</summary>
    public void Locate(Vector3 place)
    {
        _returnPoint ??= CenterPoint;
        SetHeight(_view.Near);
        LookAt(place);
    }

    /// <summary>Zooms out and flies back to where the camera was before, or to a different place.</summary>
    public void LocateBack(Action? onArrival = null, Vector3? target = null)
    {
        if (_returnPoint is not { } returnPoint) return;

        AnimateHeight(_view.Far);
        FlyTo(GetCameraPosition(target ?? returnPoint), Ease.OutCubic, () =>
        {
            _returnPoint = null;
            onArrival?.Invoke();
        });
    }

    protected override void OnTap(Gesture tap) => Tapped?.Invoke(WorldCamera.ToGround(tap.Position));

    /// <summary>Returns whether a control is on the map, such as the gate of a daily trial.</summary>
    protected override bool IsLabel(Node? picked) => picked?.IsInside(this) == true;

    protected override void OnShown() => InitGestures();

    protected override void OnHidden() => RemoveGestures();
}
