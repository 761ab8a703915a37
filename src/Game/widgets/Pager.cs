namespace VelkGame;

/// <summary>
/// Turns the pages of a list by button or automatically, and reports page changes. The list itself handles dragging.
/// </summary>
public sealed class Pager
{
    private const float EnlargedScale = 1.3f;
    private const double EnlargeSeconds = 0.3;

    private readonly List _list;
    private int _reportedPage = -1;
    private bool _isDragging;
    private Tween? _enlargement;

    public Pager(List list)
    {
        _list = list;
        list.Paged = true;
        list.DragStarted.Add(() => _isDragging = true);
        list.ScrollEnded.Add(() =>
        {
            _isDragging = false;
            // The player may have dragged the list back before it reached the page that was reported.
            ReportPageChange();
        });
        list.PageTurned.Add(ReportPageChange);
    }

    /// <summary>Called with the number of pages and the index of the new page.</summary>
    public Action<int, int>? OnPageChanged { get; set; }

    /// <summary>Whether to enlarge the current page.</summary>
    public bool CanEnlarge { get; set; }

    /// <summary>Index of the current page. A new page counts as current as soon as the list starts to turn to it.</summary>
    public int CurrentIndex => _list.TargetPage;

    public void TurnLeft() => OnClickSlide(CurrentIndex - 1);

    public void TurnRight() => OnClickSlide(CurrentIndex + 1);

    /// <summary>Scrolls to a page with an animation.</summary>
    public void OnClickSlide(int index)
    {
        int target = _list.Loop ? index : Math.Clamp(index, 0, _list.PageCount - 1);
        _list.TurnPage(target - CurrentIndex);
        ReportPageChange();
    }

    /// <summary>Shows a page without an animation.</summary>
    public void SetPagePos(int index)
    {
        _list.Page = index;
        ReportPageChange();
    }

    /// <summary>Turns to the next page at regular intervals, except while the player is dragging.</summary>
    public void TurnAutomatically(double seconds, Scope scope)
    {
        App.Current.After(seconds, TurnAndRepeat, scope);

        void TurnAndRepeat()
        {
            if (!_isDragging && _list.PageCount > 1) TurnRight();
            TurnAutomatically(seconds, scope);
        }
    }

    private void ReportPageChange()
    {
        if (_reportedPage == CurrentIndex) return;

        _reportedPage = CurrentIndex;
        if (CanEnlarge) EnlargeCurrentPage();
        OnPageChanged?.Invoke(_list.PageCount, _reportedPage);
    }

    private void EnlargeCurrentPage()
    {
        _enlargement?.Dispose();
        for (int i = 0; i < _list.ItemCount; i++) _list.Item(i)?.SetScale(1, 1);
        _enlargement = _list.Item(CurrentIndex)?.ScaleTo(EnlargedScale, EnlargeSeconds);
    }
}
