/*
 * Converts the target list's scroll state into a grip rectangle, and touches on the bar back into
 * a scroll position. Drawing and touch handling both compute the grip afresh from the list, so no
 * grip position is stored. Only the grab offset and the held flag last between touches, set when a
 * touch begins.
 */
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// A scroll bar that shows which part of a list is visible, and scrolls the list when it's dragged. It's hidden if there's
/// nothing to scroll.
/// </summary>
public class ScrollBar : Component
{
    private const float MinGripLength = 40;

    private static readonly Style Grip = Theme.Get("scroll-grip");

    private float _grabOffset;
    private bool _isHeld;

    public ScrollBar() => Style = Theme.Get("bar");

    public List? Target { get; set; }

    /// <summary>
    /// A square bar counts as vertical.
    /// </summary>
    private bool IsHorizontal => Width > Height;
    private float TrackLength => IsHorizontal ? Width : Height;

    private (float Start, float Length) GripRange
    {
        get
        {
            if (Target == null) return (0, TrackLength);

            float scrollEnd = Target.ScrollEnd;
            float visibleLength = IsHorizontal ? Target.Width : Target.Height;
            // The content is as long as the view plus the scroll range: with a track and view of
            // 200 and a scroll end of 600, the grip gets 200 * 200 / 800 = 50.
            float visiblePart = TrackLength * visibleLength / (visibleLength + scrollEnd);
            // Math.Clamp throws if its minimum exceeds its maximum, so a track shorter than
            // MinGripLength lowers the minimum.
            float length = Math.Clamp(visiblePart, Math.Min(MinGripLength, TrackLength), TrackLength);

            float progress = scrollEnd <= 0 ? 0 : Math.Clamp(Target.ScrollPosition / scrollEnd, 0, 1);
            return ((TrackLength - length) * progress, length);
        }
    }

    protected override void OnDraw(SKCanvas canvas)
    {
        if (Target is not { VisibleInTree: true, ScrollEnd: > 0 }) return;
        base.OnDraw(canvas);

        (float start, float length) = GripRange;
        SKRect area = IsHorizontal
            ? new SKRect(start, 0, start + length, Height)
            : new SKRect(0, start, Width, start + length);
        Grip.Draw(canvas, area, BoxState, DrawnLook);
    }

    private protected override void OnTouch(TouchKind kind, PointerEvent e)
    {
        base.OnTouch(kind, e);
        var (x, y) = GlobalToLocal(e.X, e.Y);
        float position = IsHorizontal ? x : y;
        (float start, float length) = GripRange;

        if (kind == TouchKind.Began)
        {
            _isHeld = Root?.ClaimDrag(e.Finger, this) == true;
            bool isOnGrip = position >= start && position <= start + length;
            // A touch next to the grip moves the center of the grip there.
            _grabOffset = isOnGrip ? position - start : length / 2;
        }
        if (kind == TouchKind.Ended) _isHeld = false;

        if (!_isHeld || Target == null) return;
        float maxStart = TrackLength - length;
        // Inverts the calculation in GripRange: a grip start of 75 out of 150 scrolls to half of
        // ScrollEnd. If the grip fills the track, this would divide by zero.
        if (maxStart > 0) Target.ScrollPosition = (position - _grabOffset) / maxStart * Target.ScrollEnd;
    }
}
