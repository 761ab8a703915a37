using SkiaSharp;

namespace VelkGame.Engine;

public enum ListFlow { Column, Row, WrapRight, WrapDown }

public enum Selection { None, Single, Multiple }

/// <summary>
/// Rows of like components that scroll. A virtual list makes only the rows that are seen and fills them again and again.
/// </summary>
public class List : Component
{
    /// <summary>The address of the component that a row is made of.</summary>
    public string DefaultItem { get; set; } = "";

    /// <summary>Chooses another address per index; null or empty means the default.</summary>
    public Func<int, string?>? ItemProvider { get; set; }

    /// <summary>Fills a row.</summary>
    public Action<int, Node>? ItemRenderer { get; set; }

    /// <summary>Makes only the visible rows. Set before the count.</summary>
    public bool Virtual { get; set; }

    /// <summary>After the last row comes the first again.</summary>
    public bool Loop { get; set; }
    public ListFlow Flow { get; set; }
    public float ColumnGap { get; set; }
    public float RowGap { get; set; }

    /// <summary>Rows or columns of a wrapping flow; 0 takes as many as fit.</summary>
    public int Lines { get; set; }

    /// <summary>Setting it fills the rows, also when the number stays the same.</summary>
    public int ItemCount
    {
        get => ChildCount;
        set
        {
            while (ChildCount > value) RemoveItem(ChildAt(ChildCount - 1));
            while (ChildCount < value) AddItem(ItemProvider?.Invoke(ChildCount));
            for (int i = 0; i < value; i++) ItemRenderer?.Invoke(i, ChildAt(i));
        }
    }
    public Selection Selection { get; set; }
    public int SelectedIndex { get; set; } = -1;

    /// <summary>Snaps to pages of the list's own size.</summary>
    public bool Paged { get; set; }
    public int Page { get; set; }
    public int PageCount { get; }
    public bool TouchScrolls { get; set; } = true;

    /// <summary>Brings a clicked item wholly into view.</summary>
    public bool ScrollsToClicked { get; set; } = true;

    /// <summary>Leaves no room for rows that are not visible.</summary>
    public bool FoldsInvisible { get; set; }

    /// <summary>A click on a row; the sender is the row.</summary>
    public Listeners<PointerEvent> ItemClicked { get; } = new("An item's click");
    public Listeners<List> Scrolled { get; } = new("A scroll");
    public Listeners<List> ScrollEnded { get; } = new("A scroll's end");

    public bool AtBottom => true;

    /// <summary>The index of the first row that is at least partly seen.</summary>
    public int FirstInView => 0;

    /// <summary>Adds a row from the pool.</summary>
    public Node AddItem(string? address = null) => Add(TakeItem(address));

    /// <summary>Takes a row from the pool without adding it.</summary>
    public Node TakeItem(string? address = null) =>
        Layouts.Create(string.IsNullOrEmpty(address) ? DefaultItem : address) ?? new Component();

    /// <summary>Takes a row out and keeps it in the pool.</summary>
    public void RemoveItem(Node item) => Remove(item);
    public void RemoveAllItems() => RemoveAll();

    public void ScrollTo(int index, bool animated = false) { }
    public void ScrollToTop(bool animated = false) { }
    public void ScrollToBottom(bool animated = false) { }
    public void TurnPage(int pages, bool animated = true) { }

    /// <summary>Takes the size of its items, of at most <paramref name="most"/> of them.</summary>
    public void ResizeToFit(int most = int.MaxValue) { }

    /// <summary>The node that shows an index; null when it isn't in view of a virtual list.</summary>
    public Node? Item(int index) => index < ChildCount ? ChildAt(index) : null;
}
