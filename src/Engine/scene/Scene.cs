namespace VelkGame.Engine;

/// <summary>A game world behind the UI. Touches on it are handled as gestures, except on nodes with click listeners.</summary>
public class Scene : Node
{
    /// <summary>Returns whether a touch on this node is for the UI and not for a scene.</summary>
    internal static bool IsUI(Node? node)
    {
        for (Node? current = node; current != null; current = current.Parent)
        {
            if (current is Scene) return false;
            // Clickable nodes are part of the UI, even if they're in a scene.
            if (current.Clicked.Count > 0) return true;
        }
        return node != null;
    }

    /// <summary>Returns whether a node is part of a scene, even if it's clickable.</summary>
    internal static bool Contains(Node node)
    {
        for (Node? current = node; current != null; current = current.Parent)
            if (current is Scene) return true;
        return false;
    }
}
