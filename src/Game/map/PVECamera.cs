using System.Numerics;

namespace VelkGame;

/// <summary>The camera over the campaign's land and that of the daily trials. It flies to a place, and back again.</summary>
public sealed class PVECamera : MapCamera
{
    private readonly MapPlan.View _view;

    /// <summary>What it looked at before it flew to a place; it stays there until it is sent back.</summary>
    private Vector3? _before;

    public PVECamera(SceneCamera camera, MapPlan.View view) : base(camera, view.Limits, view.Far)
    {
        _view = view;
        LookAt(default);
    }

    /// <summary>Raised at each tap with the point of the ground.</summary>
    public event Action<Vector3>? Tapped;

    private Vector3 Middle => WorldCamera.ToGround(new Vector2(App.CanvasWidth, App.CanvasHeight) / 2);

    protected override bool IsOnTop => _before == null;
    protected override float FlightSeconds => _view.Seconds;

    /// <summary>Flies down to a place.</summary>
    public void LocateTo(Vector3 place, Action? arrived = null)
    {
        _before ??= Middle;
        AnimateHeight(_view.Near);
        FlyTo(GetPositionFacing(place), Ease.OutCubic, arrived);
    }

    /// <summary>Stands at a place at once.</summary>
    public void Locate(Vector3 place)
    {
        _before ??= Middle;
        SetHeight(_view.Near);
        LookAt(place);
    }

    /// <summary>Flies back up to where it stood, or over another place.</summary>
    public void LocateBack(Action? arrived = null, Vector3? over = null)
    {
        if (_before is not { } before) return;
        AnimateHeight(_view.Far);
        FlyTo(GetPositionFacing(over ?? before), Ease.OutCubic, () =>
        {
            _before = null;
            arrived?.Invoke();
        });
    }

    protected override void OnTap(Gesture tap) => Tapped?.Invoke(WorldCamera.ToGround(tap.Position));

    protected override void OnShown() => InitGestures();

    protected override void OnHidden() => RemoveGestures();
}
