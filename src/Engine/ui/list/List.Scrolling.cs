using System.Numerics;
using SkiaSharp;

namespace VelkGame.Engine;

public partial class List
{
    // A press becomes a drag when the finger has moved this far.
    private const float MinDragDistance = 12, WheelStep = 160, ClipMargin = 12;

    private readonly Scroller _scroller = new();
    private Vector2 _pressPosition, _lastPosition;
    private double _lastTime;
    private int _pageBeforeDrag, _draggingFinger;

    /// <summary>Whether scrolling stops at whole pages.</summary>
    public bool Paged { get; set => SetAndRearrange(ref field, value); }
    public int PageCount
    {
        get
        {
            if (!Paged || ViewLength <= 0) return 1;
            // Allow for rounding errors.
            float pages = (_grid.Length + GapAlong) / PageLength - 0.01f;
            return Math.Max(1, (int)MathF.Ceiling(pages));
        }
    }

    /// <summary>Index of the current page. Setting it jumps to that page.</summary>
    public int Page
    {
        get => Paged ? WrapPage((int)Scroller.RoundPage(_scroller.Position / PageLength)) : 0;
        set => ScrollToPosition(value * PageLength, animated: false);
    }

    /// <summary>Index of the page where the list will stop. If it isn't moving, that's the current page.</summary>
    public int TargetPage => Paged ? WrapPage((int)Scroller.RoundPage(_scroller.Target / PageLength)) : 0;

    /// <summary>
    /// A second list with a dot for each page of this list. It shows which page is the current one, and clicking a dot turns to
    /// that page.
    /// </summary>
    public List? PageDots
    {
        get;
        set
        {
            field = value;
            value?.ItemClicked.Set(e => ScrollToPosition(value.IndexOfItem(e.Sender) * PageLength, animated: true));
        }
    }

    /// <summary>Whether the player can scroll by dragging or with the mouse wheel.</summary>
    public bool TouchScrolls { get; set; } = true;

    /// <summary>Raised when the player starts to scroll by dragging. Stop the event to prevent the scrolling.</summary>
    public Listeners<PointerEvent> DragStarted { get; } = new("A DragStarted handler");
    public Listeners<List> Scrolled { get; } = new("A Scrolled handler");
    public Listeners<List> ScrollEnded { get; } = new("A ScrollEnded handler");
    public Listeners<List> PageTurned { get; } = new("A PageTurned handler");

    /// <summary>Scroll position, from 0 to <see cref="ScrollEnd"/>.</summary>
    public float ScrollPosition
    {
        get => _scroller.Position;
        set => ScrollToPosition(value, animated: false);
    }

    public float ScrollEnd
    {
        get
        {
            if (_mustArrange) Arrange();
            return _scroller.End;
        }
    }

    public bool IsAtBottom => _scroller.Position >= ScrollEnd - 1;

    /// <summary>Scrolls until a row is completely visible.</summary>
    /// <param name="alignToTop">Whether to scroll until the row is at the top.</param>
    public void ScrollTo(int index, bool animated = false, bool alignToTop = false)
    {
        if (index < 0 || index >= ItemCount) return;
        // The size of a row that isn't visible yet is only an estimate.
        if (Virtual && Item(index) == null) MeasureRow(index);
        if (_mustArrange) Arrange();

        float target = GetPositionThatShows(index, alignToTop);
        // Don't start an animation if the row is already visible, because a tap on a moving list would only stop it.
        if (target != _scroller.Position || _scroller.Moving) ScrollToPosition(target, animated);
    }

    /// <summary>Returns the scroll position at which a row is completely visible.</summary>
    private float GetPositionThatShows(int index, bool alignToTop)
    {
        (float start, _, float length) = _grid[index];
        float end = start + length;
        float current = _scroller.Position;

        if (Paged) return MathF.Floor(start / PageLength) * PageLength;
        if (alignToTop || start < current) return start;
        return end > current + ViewLength ? end - ViewLength : current;
    }

    public void ScrollToTop(bool animated = false)
    {
        if (animated)
        {
            ScrollToPosition(0, animated: true);
            return;
        }
        // Don't update the rows yet, because a screen that's opening may scroll to the top before it sets the new number of rows.
        _scroller.JumpTo(0);
        _mustArrange = true;
    }

    public void ScrollToBottom(bool animated = false)
    {
        ScrollToPosition(ScrollEnd, animated);
        if (animated) return;

        // Rows may turn out to be longer when they become visible, so try several times.
        for (int tries = 1; tries < 5 && !IsAtBottom; tries++) ScrollToPosition(ScrollEnd, animated: false);
    }

    /// <summary>Scrolls forward by a number of pages, or back if it's negative.</summary>
    public void TurnPage(int pages, bool animated = true) => ScrollToPosition(_scroller.Target + pages * PageLength, animated);

    /// <summary>Resizes the list to fit its rows.</summary>
    /// <param name="maxLines">Maximum number of visible lines.</param>
    public void ResizeToFit(int maxLines = int.MaxValue)
    {
        if (_mustArrange) Arrange();

        // Count the visible lines, and find the end of the longest item in them.
        float length = 0, lineStart = -1;
        int lines = 0;
        for (int i = 0; i < ItemCount; i++)
        {
            (float start, _, float rowLength) = _grid[i];
            bool isHidden = rowLength <= 0;
            if (isHidden) continue;

            bool isNewLine = start != lineStart;
            if (isNewLine)
            {
                lineStart = start;
                lines++;
                if (lines > maxLines) break;
            }
            length = Math.Max(length, start + rowLength);
        }

        if (IsHorizontal) Width = length;
        else Height = length;
        Arrange();
    }

    protected override void OnUpdate(float seconds)
    {
        base.OnUpdate(seconds);
        if (_scroller.Moving)
        {
            int previousPage = Page;
            bool isStillMoving = _scroller.Step(seconds);
            ApplyScrollPosition();
            if (Page != previousPage) OnPageTurned();
            if (!isStillMoving) ScrollEnded.Raise(this);
        }
        if (_mustArrange) Arrange();
    }

    private protected override void OnTouch(TouchKind kind, PointerEvent e)
    {
        base.OnTouch(kind, e);
        // Touching a moving list isn't a click.
        if (kind == TouchKind.Began && _scroller.Moving) Root?.CancelClicks();
        bool isOtherFinger = _scroller.Dragging && e.Finger != _draggingFinger;
        if (isOtherFinger) return;

        var point = new Vector2(e.X, e.Y);
        switch (kind)
        {
            case TouchKind.Began:
                // Touching a moving list stops it. A paged list continues, because it would stop between two pages.
                if (!Paged) _scroller.Stop();
                _pressPosition = point;
                _lastPosition = point;
                _lastTime = App.Current.Clock.UnscaledTime;
                break;
            case TouchKind.Moved:
                bool isDrag = _scroller.Dragging || TryStartDrag(point, e);
                if (isDrag) DragTo(point);
                break;
            case TouchKind.Ended when _scroller.Dragging:
                _scroller.EndDrag();
                // The page may already have changed during the drag, but listeners are only notified at the end.
                if (Page != _pageBeforeDrag) OnPageTurned();
                break;
            case TouchKind.Clicked:
                ClickItem(e);
                break;
        }
    }

    internal override bool HandleWheel(float steps)
    {
        if (!TouchScrolls || _scroller.End <= 0) return false;
        float distance = Paged ? MathF.Sign(steps) * PageLength : steps * WheelStep;
        ScrollToPosition(_scroller.Target - distance, animated: true);
        return true;
    }

    // Leave room for the outlines and shadows of the items.
    private protected override SKRect ClipBox => IsHorizontal
        ? new SKRect(-2, -ClipMargin, Width + 2, Height + ClipMargin)
        : new SKRect(-ClipMargin, -2, Width + ClipMargin, Height + 2);

    private float PageLength => Math.Max(ViewLength + GapAlong, 1);

    private float GetDistanceAlong(Vector2 vector) => IsHorizontal ? vector.X : vector.Y;

    private int WrapPage(int page) => Loop ? Wrap(page, PageCount) : Math.Clamp(page, 0, PageCount - 1);

    /// <summary>Starts scrolling if the finger has moved far enough in the direction of the list.</summary>
    private bool TryStartDrag(Vector2 point, PointerEvent e)
    {
        Vector2 movement = Vector2.Abs(point - _pressPosition);
        float along = IsHorizontal ? movement.X : movement.Y;
        float across = IsHorizontal ? movement.Y : movement.X;
        bool isDrag = along >= MinDragDistance && along >= across;
        bool canScroll = TouchScrolls && _scroller.End > 0;
        if (!isDrag || !canScroll) return false;

        var start = new PointerEvent { Sender = this, Target = e.Target, X = e.X, Y = e.Y, Finger = e.Finger };
        // Listeners can stop this event to prevent scrolling.
        DragStarted.Raise(start);
        if (start.Stopped) return false;

        bool isClaimed = Root?.ClaimDrag(e.Finger, this) == true;
        if (!isClaimed) return false;

        _draggingFinger = e.Finger;
        _lastPosition = point;
        _pageBeforeDrag = Page;
        _scroller.BeginDrag();
        return true;
    }

    private void DragTo(Vector2 point)
    {
        double now = App.Current.Clock.UnscaledTime;
        float distance = GetDistanceAlong(GlobalToLocalVector(_lastPosition - point));
        _scroller.DragBy(distance, (float)(now - _lastTime));
        _lastPosition = point;
        _lastTime = now;
        ApplyScrollPosition();
    }

    private void ScrollToPosition(float position, bool animated)
    {
        if (_mustArrange) Arrange();
        int previousPage = Page;
        if (animated) _scroller.GlideTo(position);
        else _scroller.JumpTo(position);
        ApplyScrollPosition();
        if (Page != previousPage) OnPageTurned();
    }

    /// <summary>Updates how far the list can scroll, after its rows or its size have changed.</summary>
    private void UpdateScrollRange()
    {
        _scroller.Page = Paged ? PageLength : 0;
        float end = Paged ? (PageCount - 1) * PageLength : _grid.Length - ViewLength;
        _scroller.End = Math.Max(end, 0);
        Clip = _scroller.End > 0 || Loop;
        // If the position is outside the new range, this moves it back inside.
        if (!_scroller.Moving) _scroller.JumpTo(_scroller.Position);

        if (PageDots != null) UpdateDots();
        MoveContent();
    }

    private void ApplyScrollPosition()
    {
        MoveContent();
        if (Virtual) UpdateVisibleRows();
        if (_mustArrange) Arrange();
        Scrolled.Raise(this);
    }

    private void MoveContent()
    {
        float offset = -MathF.Round(_scroller.Position * 2) / 2;
        ContentOffset = IsHorizontal ? new Vector2(offset, 0) : new Vector2(0, offset);
    }

    private void OnPageTurned()
    {
        if (PageDots != null) UpdateDots();
        PageTurned.Raise(this);
    }

    private void UpdateDots()
    {
        if (PageDots!.ItemCount != PageCount) PageDots.ItemCount = PageCount;
        PageDots.SelectedIndex = Page;
    }
}
