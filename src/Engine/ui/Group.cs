namespace VelkGame.Engine;

/// <summary>
/// Contains nodes that are shown, hidden or moved together. They can be found by name as if they belonged to the group's parent.
/// </summary>
public class Group : Node
{
}
