using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// Shows which part of a list is visible, and scrolls it. The scroll bar is hidden if there's nothing to scroll.
/// </summary>
public class ScrollBar : Component
{
    private const float ShortestGrip = 40;

    private static readonly Style Grip = Theme.Get("scroll-grip");

    private float _heldAt;
    private bool _held;

    public ScrollBar() => Style = Theme.Get("bar");

    public List? Target { get; set; }

    private bool Sideways => Width > Height;
    private float Track => Sideways ? Width : Height;

    private (float Start, float Length) GripPlace
    {
        get
        {
            float end = Target?.ScrollEnd ?? 0, view = Target == null ? 1 : Sideways ? Target.Width : Target.Height;
            float length = Math.Clamp(Track * view / (view + end), Math.Min(ShortestGrip, Track), Track);
            return ((Track - length) * (end <= 0 ? 0 : Math.Clamp(Target!.ScrollPosition / end, 0, 1)), length);
        }
    }

    protected override void OnDraw(SKCanvas canvas)
    {
        if (Target is not { VisibleInTree: true, ScrollEnd: > 0 }) return;
        base.OnDraw(canvas);
        (float start, float length) = GripPlace;
        SKRect place = Sideways ? new SKRect(start, 0, start + length, Height) : new SKRect(0, start, Width, start + length);
        Grip.Draw(canvas, place, BoxState, DrawnLook);
    }

    private protected override void OnTouch(TouchKind kind, PointerEvent e)
    {
        base.OnTouch(kind, e);
        var (x, y) = GlobalToLocal(e.X, e.Y);
        float at = Sideways ? x : y;
        (float start, float length) = GripPlace;
        if (kind == TouchKind.Began)
        {
            _held = Root?.ClaimDrag(e.Finger, this) == true;
            _heldAt = at >= start && at <= start + length ? at - start : length / 2;
        }
        if (kind == TouchKind.Ended) _held = false;
        if (_held && Target != null && Track > length)
            Target.ScrollPosition = (at - _heldAt) / (Track - length) * Target.ScrollEnd;
    }
}
