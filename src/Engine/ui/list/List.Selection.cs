namespace VelkGame.Engine;

public partial class List
{
    private readonly SortedSet<int> _selected = [];

    public Selection Selection { get; set; } = Selection.Single;

    /// <summary>Index of the selected item, or of the first one if there are several; −1 for none.</summary>
    public int SelectedIndex
    {
        get => _selected.Count > 0 ? _selected.Min : -1;
        set
        {
            _selected.Clear();
            if (value >= 0) _selected.Add(value);
            UpdateSelection();
        }
    }

    /// <summary>Raised when an item is clicked. The sender is the item.</summary>
    public Listeners<PointerEvent> ItemClicked { get; } = new("An ItemClicked handler");

    public bool IsSelected(int index) => _selected.Contains(index);

    public void Select(int index, bool selected = true)
    {
        bool hasChanged = selected ? _selected.Add(index) : _selected.Remove(index);
        if (hasChanged) UpdateSelection();
    }

    /// <summary>Selects the clicked row and notifies the listeners.</summary>
    private void ClickItem(PointerEvent e)
    {
        Node? item = e.Target;
        while (item != null && item.Parent != this) item = item.Parent;
        if (item == null) return;

        int index = IndexOfItem(item);
        if (Selection == Selection.Single) SelectedIndex = index;
        else if (Selection == Selection.Multiple) Select(index, !IsSelected(index));
        // The clicked item may be partly outside the list.
        if (Selection != Selection.None) ScrollTo(index, animated: true);

        e.Sender = item;
        ItemClicked.Raise(e);
    }

    private void UpdateSelection()
    {
        for (int i = 0; i < ChildCount; i++)
            if (ChildAt(i) is Button button) button.Selected = IsSelected(IndexOfItem(button));
    }
}
