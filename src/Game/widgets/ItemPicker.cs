namespace VelkGame;

/// <summary>
/// Lets the player select a row of a table, such as a language. Each row has its own page, and two buttons turn the pages.
/// </summary>
internal sealed class ItemPicker<TRow> where TRow : new()
{
    private readonly Pager _pager;
    private readonly IReadOnlyList<TRow> _rows;

    /// <param name="renderPage">Shows a row on its page.</param>
    /// <param name="enlargesSelection">Whether the selected page is enlarged.</param>
    public ItemPicker(
        List pages, Button left, Button right, IEnumerable<TRow>? rows, Action<Node, TRow> renderPage,
        bool enlargesSelection = false)
    {
        _rows = [.. rows ?? []];
        _pager = new Pager(pages) { CanEnlarge = enlargesSelection };
        left.Clicked.Set(_pager.TurnLeft);
        right.Clicked.Set(_pager.TurnRight);
        pages.ItemRenderer = (index, page) => renderPage(page, _rows[index]);
        pages.ItemCount = _rows.Count;
    }

    public int Count => _rows.Count;

    /// <summary>The selected row. It's empty if the table has no rows.</summary>
    public TRow Selected => _rows.ElementAtOrDefault(_pager.CurrentIndex) ?? new();

    public Action? Changed { set => _pager.OnPageChanged = (_, _) => value?.Invoke(); }

    /// <summary>
    /// Selects the first row that meets a condition. If there's no such row, selects the first row of the table.
    /// </summary>
    public void Select(Func<TRow, bool> condition) => SelectAt(_rows.TakeWhile(row => !condition(row)).Count());

    public void SelectAt(int index) => _pager.SetPagePos(index < Count ? index : 0);
}
