using System.Numerics;
using SkiaSharp;

namespace VelkGame.Engine;

public enum Selection { None, Single, Multiple }

/// <summary>
/// A scrollable list of similar components. A virtual list only creates the visible rows and reuses them while scrolling.
/// </summary>
public partial class List : Component
{
    private readonly ItemPool _pool = new();
    private readonly ItemGrid _grid = new();
    private readonly List<(int Index, Node Node)> _rows = [];
    private readonly List<(float Along, float Across)> _sizes = [];
    private readonly Dictionary<string, (float Along, float Across)> _expectedSizes = [];
    private readonly HashSet<string> _knownAddresses = [];
    private string[] _addresses = [];
    private int _count;
    private bool _mustArrange = true, _isUpdatingRows;

    public List() => _scroller.Endless = false;

    /// <summary>Address of the component that's used for the rows, such as "ui://Common/ItemCell".</summary>
    public string DefaultItem { get; set; } = "";

    /// <summary>Returns the address of a different component for a row, or null for <see cref="DefaultItem"/>.</summary>
    public Func<int, string?>? ItemProvider { get; set; }

    /// <summary>Fills a row. If all rows have the same type, use <see cref="SetRowRenderer"/>.</summary>
    public Action<int, Node>? ItemRenderer { get; set; }

    /// <summary>Sets the action that fills each row, if all rows have the same type.</summary>
    public void SetRowRenderer<TRow>(Action<int, TRow> render) where TRow : Node =>
        ItemRenderer = (index, row) => render(index, (TRow)row);

    /// <summary>Whether to create only the visible rows. Set this before <see cref="ItemCount"/>.</summary>
    public bool Virtual { get; set; }

    /// <summary>Whether the first row follows after the last one. Only works if <see cref="Virtual"/> is set.</summary>
    public bool Loop { get => _scroller.Endless; set => _scroller.Endless = value; }

    public ListLayout Layout { get; set => SetAndRearrange(ref field, value); }
    public float ColumnGap { get; set => SetAndRearrange(ref field, value); }
    public float RowGap { get; set => SetAndRearrange(ref field, value); }

    /// <summary>Number of columns in a grid; 0 for as many as fit.</summary>
    public int ItemsPerLine { get; set => SetAndRearrange(ref field, value); }

    /// <summary>Whether to center the rows if they don't fill the list.</summary>
    public bool Centered { get; set => SetAndRearrange(ref field, value); }

    /// <summary>Whether invisible rows take up no space.</summary>
    public bool CollapsesInvisible { get; set => SetAndRearrange(ref field, value); }

    /// <summary>Number of rows. Setting it fills all rows again, even if the number stays the same.</summary>
    public int ItemCount
    {
        get => Virtual ? _count : ChildCount;
        set
        {
            _count = Math.Max(value, 0);
            if (Virtual) RefillVirtualRows();
            else RefillRows();
        }
    }

    /// <summary>Returns the node of a row, or null if a virtual list hasn't created it.</summary>
    public Node? Item(int index)
    {
        if (!Virtual) return index >= 0 && index < ChildCount ? ChildAt(index) : null;
        foreach ((int Index, Node Node) row in _rows)
            if (WrapIndex(row.Index) == index) return row.Node;
        return null;
    }

    /// <summary>Returns the index of a row, or −1 if the node isn't one.</summary>
    public int IndexOfItem(Node item)
    {
        if (!Virtual) return IndexOf(item);
        foreach ((int Index, Node Node) row in _rows)
            if (row.Node == item) return WrapIndex(row.Index);
        return -1;
    }

    /// <summary>Adds a row at the end.</summary>
    public Node AddItem(string? address = null) => Add(TakeItem(address));

    /// <summary>Returns a new or reused row without adding it to the list.</summary>
    public Node TakeItem(string? address = null) =>
        _pool.Take(Layouts.GetFullAddress(string.IsNullOrEmpty(address) ? DefaultItem : address));

    /// <summary>Removes a row and keeps it for reuse.</summary>
    public void RemoveItem(Node item)
    {
        Remove(item);
        _pool.Return(item);
    }

    public void RemoveAllItems()
    {
        while (ChildCount > 0) RemoveItem(ChildAt(ChildCount - 1));
        _rows.Clear();
        _count = 0;
        SelectedIndex = -1;
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        _pool.Dispose();
    }

    protected override void OnChildrenChanged()
    {
        base.OnChildrenChanged();
        if (!_isUpdatingRows) _mustArrange = true;
    }

    private protected override void OnChildResized()
    {
        if (!_isUpdatingRows) _mustArrange = true;
    }

    protected override void OnResized()
    {
        base.OnResized();
        _mustArrange = true;
    }

    private bool IsHorizontal => Layout is ListLayout.Row or ListLayout.GridAcross;
    private float ViewLength => IsHorizontal ? Width : Height;
    private float GapAlong => IsHorizontal ? ColumnGap : RowGap;

    private void SetAndRearrange<T>(ref T field, T value)
    {
        field = value;
        _mustArrange = true;
    }

    private void RefillRows()
    {
        while (ChildCount > _count) RemoveItem(ChildAt(ChildCount - 1));
        for (int i = 0; i < _count; i++)
        {
            string address = GetAddress(i);
            // If this row has the wrong component, remove it, because the next row may have the right one.
            if (i < ChildCount && !CanReuse(ChildAt(i), address)) RemoveItem(ChildAt(i));
            if (i >= ChildCount || !CanReuse(ChildAt(i), address)) AddAt(TakeItem(address), i);
            ItemRenderer?.Invoke(i, ChildAt(i));
        }
        Arrange();
    }

    // Without an ItemProvider, all rows use the same component.
    private bool CanReuse(Node row, string address) => ItemProvider == null || (row as Component)?.Address == address;

    /// <summary>Fills all visible rows again. Removes those whose item no longer exists or needs a different component.</summary>
    private void RefillVirtualRows()
    {
        UpdateAddressesAndSizes();
        for (int i = _rows.Count - 1; i >= 0; i--)
        {
            (int index, Node node) = _rows[i];
            int item = WrapIndex(index);
            // In an endless list, indexes below 0 and after the last item are valid, too.
            bool exists = item < _count && (index < _count || Loop);
            bool canStay = exists && (node as Component)?.Address == GetAddress(item);
            if (canStay) RenderRow(index, node);
            else ReleaseRow(i);
        }
        Arrange();
    }

    private void UpdateAddressesAndSizes()
    {
        string[] addresses = [.. Enumerable.Range(0, _count).Select(GetAddress)];
        var sizes = new (float, float)[_count];
        for (int i = 0; i < _count; i++)
        {
            // Keep the sizes of rows that have been filled. Otherwise, the list would jump whenever another row becomes visible.
            bool hasSameAddress = i < _addresses.Length && _addresses[i] == addresses[i];
            sizes[i] = hasSameAddress ? _sizes[i] : GetExpectedSize(addresses[i]);
        }

        _addresses = addresses;
        _sizes.Clear();
        _sizes.AddRange(sizes);
    }

    private string GetAddress(int index)
    {
        string? address = ItemProvider?.Invoke(index);
        return Layouts.GetFullAddress(string.IsNullOrEmpty(address) ? DefaultItem : address);
    }

    private int WrapIndex(int index) => _count == 0 ? 0 : Wrap(index, _count);

    /// <summary>Wraps an index around: −1 becomes the last index, and the index after the last one becomes 0.</summary>
    private static int Wrap(int index, int count) => ((index % count) + count) % count;

    private (float Along, float Across) GetSize(Node node) =>
        IsHorizontal ? (node.Width, node.Height) : (node.Height, node.Width);

    // The size of a row isn't known until it has been filled, so start with the size in its layout.
    private (float Along, float Across) GetExpectedSize(string address)
    {
        if (_expectedSizes.TryGetValue(address, out var size)) return size;

        Node sample = _pool.Take(address);
        _pool.Return(sample);
        size = GetSize(sample);
        _expectedSizes[address] = size;
        return size;
    }

    private void Arrange()
    {
        ArrangeOnce();
        // Rows may turn out to be larger when they're filled, so try several times.
        for (int tries = 1; tries < 5 && _mustArrange; tries++) ArrangeOnce();
    }

    private void ArrangeOnce()
    {
        _mustArrange = false;
        int count = ItemCount;
        int perLine = Layout is ListLayout.Column or ListLayout.Row ? 1 : ItemsPerLine;
        float maxAcross = IsHorizontal ? Height : Width;
        float gapAcross = IsHorizontal ? RowGap : ColumnGap;
        Func<int, (float, float)> getSize = Virtual ? i => _sizes[i] : GetChildSize;
        _grid.Arrange(count, getSize, perLine, maxAcross, GapAlong, gapAcross);
        UpdateScrollRange();

        if (Virtual)
        {
            UpdateVisibleRows();
            return;
        }
        for (int i = 0; i < count; i++) PlaceRow(i, ChildAt(i));
    }

    private (float Along, float Across) GetChildSize(int index)
    {
        Node child = ChildAt(index);
        bool isCollapsed = CollapsesInvisible && !child.IsSelfVisible;
        return isCollapsed ? (0, 0) : GetSize(child);
    }

    /// <summary>
    /// Moves a row to its place. "Along" means in the direction in which the list scrolls, and "across" perpendicular to it.
    /// </summary>
    private void PlaceRow(int index, Node node)
    {
        (float along, float across, _) = _grid[Virtual ? WrapIndex(index) : index];
        if (Loop && Virtual)
        {
            // The rows are repeated endlessly in both directions, so the index can be negative or higher than the last one.
            float repetition = MathF.Floor((float)index / _count);
            along += repetition * (_grid.Length + GapAlong);
        }
        if (Centered) along += Math.Max(ViewLength - _grid.Length, 0) / 2;

        if (IsHorizontal) node.MoveTo(along, across);
        else node.MoveTo(across, along);
    }

    /// <summary>Creates the rows that have come into view, and removes those that have left it.</summary>
    private void UpdateVisibleRows()
    {
        if (_count == 0)
        {
            while (_rows.Count > 0) ReleaseRow(_rows.Count - 1);
            return;
        }

        (int first, int end) = GetVisibleRange();
        for (int i = _rows.Count - 1; i >= 0; i--)
            if (_rows[i].Index < first || _rows[i].Index >= end) ReleaseRow(i);

        // The remaining rows are in order, so each of them is either in its place or comes after a missing row.
        for (int index = first; index < end; index++)
        {
            int row = index - first;
            bool exists = row < _rows.Count && _rows[row].Index == index;
            Node node = exists ? _rows[row].Node : CreateRow(index, row);
            PlaceRow(index, node);
        }
    }

    private Node CreateRow(int index, int row)
    {
        Node node = TakeItem(GetAddress(WrapIndex(index)));
        // Adding a child usually makes the list arrange all rows again. That isn't necessary here.
        _isUpdatingRows = true;
        AddAt(node, row);
        _isUpdatingRows = false;
        _rows.Insert(row, (index, node));
        RenderRow(index, node);
        return node;
    }

    /// <summary>
    /// Returns the indexes of the visible rows. In an endless list, they can be negative or higher than the last item's index.
    /// </summary>
    private (int First, int End) GetVisibleRange()
    {
        float from = _scroller.Position;
        float to = from + ViewLength;
        if (!Loop) return _grid.GetItemsBetween(from, to);

        // The rows are repeated endlessly, so the first and last visible row may belong to different repetitions.
        float period = _grid.Length + GapAlong;
        int firstRepetition = (int)MathF.Floor(from / period);
        int lastRepetition = (int)MathF.Floor(to / period);
        // Only the start of the view matters for the first row, and only its end for the last row.
        int first = _grid.GetItemsBetween(from - firstRepetition * period, to).First;
        int end = _grid.GetItemsBetween(0, to - lastRepetition * period).End;
        return (firstRepetition * _count + first, lastRepetition * _count + end);
    }

    private void RenderRow(int index, Node node)
    {
        int item = WrapIndex(index);
        if (node is Button button) button.Selected = IsSelected(item);
        ItemRenderer?.Invoke(item, node);

        (float Along, float Across) size = GetSize(node);
        if (size != _sizes[item]) UpdateRowSize(item, size);
    }

    // A row that isn't visible yet may be longer than expected. Fill it without showing it to find out its size.
    private void MeasureRow(int index)
    {
        Node node = TakeItem(GetAddress(index));
        RenderRow(index, node);
        _pool.Return(node);
    }

    /// <summary>Updates the size of a row that has just been filled.</summary>
    private void UpdateRowSize(int item, (float Along, float Across) size)
    {
        string address = GetAddress(item);
        bool isFirstWithAddress = _knownAddresses.Add(address);
        if (isFirstWithAddress)
        {
            // Rows that haven't been filled still have the size from the layout. The size of this row is a better estimate.
            (float Along, float Across) expected = _expectedSizes[address];
            for (int i = 0; i < _count; i++)
                if (_sizes[i] == expected) _sizes[i] = size;
            _expectedSizes[address] = size;
        }
        _sizes[item] = size;
        _mustArrange = true;
    }

    private void ReleaseRow(int row)
    {
        Node node = _rows[row].Node;
        _rows.RemoveAt(row);
        _isUpdatingRows = true;
        RemoveItem(node);
        _isUpdatingRows = false;
    }
}
