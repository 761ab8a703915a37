namespace VelkGame.Engine;

/// <summary>
/// Switches a component between pages, which determine how its parts look. If the layout doesn't name any pages, every index is
/// valid.
/// </summary>
public sealed class Controller(string name, IReadOnlyList<string> pages)
{
    private int _selected;

    public string Name => name;
    public int PageCount => pages.Count;

    /// <summary>Index of the selected page. Selecting a page that doesn't exist has no effect.</summary>
    public int SelectedIndex
    {
        get => _selected;
        set
        {
            bool isValid = value >= 0 && (value < pages.Count || pages.Count == 0);
            if (!isValid || value == _selected) return;

            PreviousIndex = _selected;
            _selected = value;
            PageApplied?.Invoke();
            Changed.Raise(this);
        }
    }

    public string SelectedPage
    {
        get => _selected < pages.Count ? pages[_selected] : "";
        set => SelectedIndex = IndexOf(value);
    }

    public int PreviousIndex { get; private set; }

    /// <summary>Raised when a different page is selected, by the player or by code.</summary>
    public Listeners<Controller> Changed { get; } = new("A Changed handler");

    /// <summary>Returns the index of a page that's given by its name or index. Returns −1 if the name is unknown.</summary>
    public int IndexOf(string page)
    {
        for (int i = 0; i < pages.Count; i++)
            if (pages[i] == page) return i;
        return int.TryParse(page, out int index) ? index : -1;
    }

    internal bool IsAnySelected(string[] names)
    {
        foreach (string page in names)
            if (IndexOf(page) == _selected) return true;
        return false;
    }

    /// <summary>
    /// Raised before <see cref="Changed"/>, so that the layout is already up to date when other code is notified.
    /// </summary>
    internal event Action? PageApplied;
}

/// <summary>The pages of a controller, as named in the layout. The build fails if code uses any others.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class PagesAttribute(params string[] pages) : Attribute
{
    public string[] Pages => pages;
}
