namespace VelkGame.Engine;

public enum ButtonMode { Plain, Check, Radio }

/// <summary>Something to press: moves and sounds at every tap. A check or radio button also stays chosen.</summary>
public class Button : Component
{
    public ButtonMode Mode { get; set; }

    /// <summary>The title while the button is chosen; null keeps the plain one.</summary>
    public string? SelectedTitle { get; set; }
    public string? SelectedIcon { get; set; }

    /// <summary>The sound of a click; null is the kit's default, empty is none.</summary>
    public string? Sound { get; set; }

    public bool Selected
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (Page != null && value) Page.Value.Controller.SelectedIndex = Page.Value.Index;
        }
    }

    /// <summary>The controller page that this button chooses, and whose choice it shows.</summary>
    public (Controller Controller, int Index)? Page { get; set; }

    /// <summary>Raised when the player changes the choice.</summary>
    public Listeners<Button> Changed { get; } = new("A button's change");

    /// <summary>Least seconds between two clicks; clicks in between are dropped.</summary>
    public float RepeatAfter { get; set; }

    /// <summary>The words on the button.</summary>
    public string Title
    {
        get => Text;
        set => Text = value;
    }

    protected override string GetText() => Child("title")?.Text ?? "";

    protected override void SetText(string text, bool plain)
    {
        if (Child("title") is { } title) title.PlainText = text;
    }
}

/// <summary>A component with a title and an icon.</summary>
public class Label : Component
{
    public string Title
    {
        get => Text;
        set => Text = value;
    }

    protected override string GetText() => Child("title")?.Text ?? "";

    protected override void SetText(string text, bool plain)
    {
        if (Child("title") is { } title) title.PlainText = text;
    }
}
