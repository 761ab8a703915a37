namespace VelkGame;

/// <summary>
/// Turns the pages of a list by button or automatically, and reports page changes. The list itself handles dragging.
/// </summary>
public sealed class Pager
{
    private const float Large = 1.3f;
    private const double GrowSeconds = 0.3;

    private readonly List _list;
    private int _reported = -1;
    private bool _dragged;
    private Tween? _growth;

    public Pager(List list)
    {
        _list = list;
        list.Paged = true;
        list.DragStarted.Add(() => _dragged = true);
        list.ScrollEnded.Add(() => _dragged = false);
        list.PageTurned.Add(Report);
    }

    /// <summary>Called with the number of pages and the index of the new one.</summary>
    public Action<int, int>? OnPageChanged { get; set; }

    /// <summary>Whether to enlarge the current page.</summary>
    public bool CanEnlarge { get; set; }

    public int CurrentIndex => _list.Page;

    public void TurnLeft() => OnClickSlide(_list.Loop ? CurrentIndex - 1 : Math.Max(CurrentIndex - 1, 0));

    public void TurnRight() => OnClickSlide(_list.Loop ? CurrentIndex + 1 : Math.Min(CurrentIndex + 1, _list.PageCount - 1));

    /// <summary>Scrolls to a page with an animation.</summary>
    public void OnClickSlide(int index)
    {
        _list.TurnPage((_list.Loop ? index : Math.Clamp(index, 0, _list.PageCount - 1)) - CurrentIndex);
        Report();
    }

    /// <summary>Shows a page without an animation.</summary>
    public void SetPagePos(int index)
    {
        _list.Page = index;
        Report();
    }

    /// <summary>Turns to the next page at an interval, except while the player is dragging.</summary>
    public void TurnAutomatically(double seconds, Scope scope) => App.Current.After(seconds, () =>
    {
        if (!_dragged && _list.PageCount > 1) TurnRight();
        TurnAutomatically(seconds, scope);
    }, scope);

    private void Report()
    {
        if (_reported == CurrentIndex) return;
        _reported = CurrentIndex;
        if (CanEnlarge) Enlarge();
        OnPageChanged?.Invoke(_list.PageCount, _reported);
    }

    private void Enlarge()
    {
        _growth?.Dispose();
        for (int i = 0; i < _list.ItemCount; i++) _list.Item(i)?.SetScale(1, 1);
        _growth = _list.Item(CurrentIndex)?.ScaleTo(Large, GrowSeconds);
    }
}
