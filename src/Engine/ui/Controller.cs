namespace VelkGame.Engine;

/// <summary>
/// A switch with pages. Children of its component show, stand and look as the chosen page says. One that names no pages has
/// as many as code chooses.
/// </summary>
public sealed class Controller(string name, IReadOnlyList<string> pages)
{
    private int _selected;

    public string Name => name;
    public int PageCount => pages.Count;

    /// <summary>The chosen page's index. A page that doesn't exist leaves the choice as it is.</summary>
    public int SelectedIndex
    {
        get => _selected;
        set
        {
            if (value == _selected || value < 0 || (value >= pages.Count && pages.Count > 0)) return;
            PreviousIndex = _selected;
            _selected = value;
            Turned?.Invoke();
            Changed.Raise(this);
        }
    }

    public string SelectedPage
    {
        get => _selected < pages.Count ? pages[_selected] : "";
        set => SelectedIndex = IndexOf(value);
    }

    public int PreviousIndex { get; private set; }

    /// <summary>Raised when another page is chosen, by the player or by code.</summary>
    public Listeners<Controller> Changed { get; } = new("A controller's change");

    /// <summary>The index of a page by its name or number; −1 if there is none.</summary>
    public int IndexOf(string page)
    {
        for (int i = 0; i < pages.Count; i++)
            if (pages[i] == page) return i;
        return int.TryParse(page, out int index) ? index : -1;
    }

    internal bool IsOn(string[] some)
    {
        foreach (string page in some)
            if (IndexOf(page) == _selected) return true;
        return false;
    }

    /// <summary>Puts the children in order before anybody hears of the change.</summary>
    internal event Action? Turned;
}

/// <summary>The pages that a component's layout gives to a controller; the build refuses code that names others.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class PagesAttribute(params string[] pages) : Attribute
{
    public string[] Pages => pages;
}
