namespace VelkGame.Engine;

/// <summary>A switch with named pages. Children of its component show, stand and look as the chosen page says.</summary>
public sealed class Controller(string name, IReadOnlyList<string> pages)
{
    private int _selected;

    public string Name => name;
    public IReadOnlyList<string> Pages => pages;
    public int PageCount => pages.Count;

    /// <summary>The chosen page's index. A page that doesn't exist leaves the choice as it is.</summary>
    public int SelectedIndex
    {
        get => _selected;
        set
        {
            if (value == _selected || value < 0 || value >= pages.Count) return;
            PreviousIndex = _selected;
            _selected = value;
            Turned?.Invoke();
            Changed.Raise(this);
        }
    }

    public string SelectedPage
    {
        get => pages.Count > 0 ? pages[_selected] : "";
        set
        {
            for (int i = 0; i < pages.Count; i++)
                if (pages[i] == value) SelectedIndex = i;
        }
    }

    public int PreviousIndex { get; private set; }

    /// <summary>Raised when another page is chosen, by the player or by code.</summary>
    public Listeners<Controller> Changed { get; } = new("A controller's change");

    /// <summary>Puts the children in order before anybody hears of the change.</summary>
    internal event Action? Turned;
}
