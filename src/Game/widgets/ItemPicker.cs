namespace VelkGame;

/// <summary>
/// A choice among the rows of a table: each has a page. Two buttons turn them; a tap on a page beside chooses it.
/// </summary>
internal sealed class ItemPicker<TRow> where TRow : new()
{
    private readonly Pager _pager;
    private readonly IReadOnlyList<TRow> _rows;

    /// <param name="draw">Fills the page of a row.</param>
    /// <param name="grows">The chosen page stands out among those beside it.</param>
    public ItemPicker(
        List pages, Button left, Button right, IEnumerable<TRow>? rows, Action<Node, TRow> draw, bool grows = false)
    {
        _rows = [.. rows ?? []];
        _pager = new Pager(pages) { CanEnlarge = grows };
        left.Clicked.Set(_pager.TurnLeft);
        right.Clicked.Set(_pager.TurnRight);
        pages.ItemRenderer = (index, page) => draw(page, _rows[index]);
        pages.ItemCount = _rows.Count;
    }

    public int Count => _rows.Count;

    /// <summary>An empty row where the table has none.</summary>
    public TRow Selected => _rows.ElementAtOrDefault(_pager.CurrentIndex) ?? new();

    public Action? Changed { set => _pager.OnPageChanged = (_, _) => value?.Invoke(); }

    /// <summary>Chooses the first row that fits; the first of all if none does.</summary>
    public void Select(Func<TRow, bool> fits) => SelectAt(_rows.TakeWhile(row => !fits(row)).Count());

    public void SelectAt(int index) => _pager.SetPagePos(index < Count ? index : 0);
}
