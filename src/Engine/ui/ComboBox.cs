namespace VelkGame.Engine;

/// <summary>A button that opens a list to choose from.</summary>
public class ComboBox : Button
{
    public IReadOnlyList<string> Items { get; set; } = [];

    /// <summary>What stands for each item in code, if not its title.</summary>
    public IReadOnlyList<string>? Values { get; set; }
    public int SelectedIndex { get; set; } = -1;

    public string Value => SelectedIndex < 0 ? "" : (Values ?? Items)[SelectedIndex];

    /// <summary>Raised when the player has chosen.</summary>
    public Listeners<ComboBox> Chosen { get; } = new("A choice");
}
