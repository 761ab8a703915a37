namespace VelkGame.Engine;

/// <summary>A box that the player types into.</summary>
public class TextInput : Text
{
    /// <summary>Shown while the box is empty.</summary>
    public string Prompt { get; set; } = "";
    public int MaxLength { get; set; } = int.MaxValue;
    public bool MultiLine { get; set; }
    public bool Password { get; set; }
    public bool Editable { get; set; } = true;
    public bool Focused { get; private set; }

    /// <summary>Raised when the player changes the text.</summary>
    public Listeners<TextInput> Changed { get; } = new("A typed text");

    /// <summary>Raised by Enter, in a box of one line.</summary>
    public Listeners<TextInput> Submitted { get; } = new("A submitted text");
    public Listeners<TextInput> FocusGained { get; } = new("A focus");
    public Listeners<TextInput> FocusLost { get; } = new("A lost focus");

    public void Focus() => Focused = true;
    public void Unfocus() => Focused = false;
}
