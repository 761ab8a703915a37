namespace VelkGame.Engine;

/// <summary>A button that opens a list to choose from.</summary>
public class ComboBox : Button
{
    private const float RowHeight = 56, MaxVisibleRows = 8;

    private readonly Component _popup = new() { Name = "choices", Style = Theme.Get("panel") };
    private readonly List _list = new() { Name = "list", RowGap = 4 };

    public ComboBox() => _popup.Add(_list);

    public IReadOnlyList<string> Items { get; set; } = [];

    /// <summary>The items' values for code, if they aren't the displayed texts.</summary>
    public IReadOnlyList<string>? Values { get; set; }

    public int SelectedIndex
    {
        get;
        set
        {
            field = value >= 0 && value < Items.Count ? value : -1;
            Text = field < 0 ? "" : Items[field];
        }
    } = -1;

    public string Value
    {
        get => SelectedIndex < 0 ? "" : (Values ?? Items)[SelectedIndex];
        set => SelectedIndex = (Values ?? Items).ToList().IndexOf(value);
    }

    /// <summary>Raised when the player selects an item.</summary>
    public Listeners<ComboBox> ItemSelected { get; } = new("A choice");

    protected override void OnDispose()
    {
        base.OnDispose();
        _popup.Dispose();
    }

    private protected override void OnTouch(TouchKind kind, PointerEvent e)
    {
        base.OnTouch(kind, e);
        if (kind != TouchKind.Clicked || Items.Count == 0) return;
        if (_popup.Parent != null) Root?.HidePopup(_popup);
        else Open();
    }

    private void Open()
    {
        _list.RemoveAll(dispose: true);
        _list.SetPosition(8, 8);
        for (int i = 0; i < Items.Count; i++)
        {
            int index = i;
            Style style = Theme.Get(i == SelectedIndex ? "button-gold" : "button-blue");
            var row = new Button { Name = $"choice{i}", Style = style, Text = Items[i] };
            row.SetSize(Width - 16, RowHeight);
            row.Clicked.Add(() => SelectItem(index));
            _list.Add(row);
        }
        float height = Math.Min(Items.Count, MaxVisibleRows) * (RowHeight + _list.RowGap) - _list.RowGap;
        _list.SetSize(Width - 16, height);
        _popup.SetSize(Width, height + 16);
        _list.ScrollTo(SelectedIndex);
        Root?.ShowPopup(_popup, this);
    }

    private void SelectItem(int index)
    {
        Root?.HidePopup(_popup);
        if (index == SelectedIndex) return;
        SelectedIndex = index;
        ItemSelected.Raise(this);
    }
}
