/*
 * Shows the selected item's text as the button's title and lets the player pick another from a
 * popup list. A click opens the popup, or closes it if it's open, and each opening rebuilds the
 * rows from the current items. Clicking a row closes the popup, then stores the index and notifies
 * listeners. Set the items before the index or value, because the index is checked against them.
 */
namespace VelkGame.Engine;

/// <summary>A button that opens a list to choose from.</summary>
public class ComboBox : Button
{
    private const float RowHeight = 56, Margin = 8;
    private const int MaxVisibleRows = 8;

    private readonly Component _popup = new() { Name = "choices", Style = Theme.Get("panel") };
    private readonly List _list = new() { Name = "list", RowGap = 4 };

    public ComboBox() => _popup.Add(_list);

    public IReadOnlyList<string> Items { get; set; } = [];

    /// <summary>Values that code uses for the items; null if they're the same as the displayed texts.</summary>
    public IReadOnlyList<string>? Values { get; set; }

    public int SelectedIndex
    {
        get;
        set
        {
            // An index outside the list clears the selection: with three items, 3 becomes -1 and
            // the title becomes empty.
            field = value >= 0 && value < Items.Count ? value : -1;
            Text = field < 0 ? "" : Items[field];
        }
    } = -1;

    public string Value
    {
        get => SelectedIndex < 0 ? "" : (Values ?? Items)[SelectedIndex];
        // An unknown value gives -1, which clears the selection. Among duplicates, the first one
        // wins.
        set => SelectedIndex = (Values ?? Items).ToList().IndexOf(value);
    }

    /// <summary>Raised when the player selects an item.</summary>
    public Listeners<ComboBox> ItemSelected { get; } = new("An ItemSelected handler");

    protected override void OnDispose()
    {
        base.OnDispose();
        _popup.Dispose();
    }

    private protected override void OnTouch(TouchKind kind, PointerEvent e)
    {
        base.OnTouch(kind, e);
        if (kind != TouchKind.Clicked || Items.Count == 0) return;

        bool isOpen = _popup.Parent != null;
        if (isOpen) Root?.HidePopup(_popup);
        else OpenPopup();
    }

    private void OpenPopup()
    {
        _list.RemoveAll(dispose: true);
        _list.SetPosition(Margin, Margin);
        for (int i = 0; i < Items.Count; i++) _list.Add(CreateRow(i));

        int visibleRows = Math.Min(Items.Count, MaxVisibleRows);
        // There's no gap below the last row: three rows take 3 * (56 + 4) - 4 = 176.
        float height = visibleRows * (RowHeight + _list.RowGap) - _list.RowGap;
        _list.SetSize(Width - 2 * Margin, height);
        _popup.SetSize(Width, height + 2 * Margin);
        _list.ScrollTo(SelectedIndex);
        Root?.ShowPopup(_popup, this);
    }

    private Button CreateRow(int index)
    {
        Style style = Theme.Get(index == SelectedIndex ? "button-gold" : "button-blue");
        var row = new Button { Name = $"choice{index}", Style = style, Text = Items[index] };
        row.SetSize(Width - 2 * Margin, RowHeight);
        row.Clicked.Add(() => SelectItem(index));
        return row;
    }

    private void SelectItem(int index)
    {
        Root?.HidePopup(_popup);
        // Choosing the current item again only closes the list. Setting the index from code
        // doesn't raise the event either.
        if (index == SelectedIndex) return;
        SelectedIndex = index;
        ItemSelected.Raise(this);
    }
}
