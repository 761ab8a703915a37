namespace VelkGame.Engine;

/// <summary>
/// A world that the screens lie over. Touches on it and on its nodes are gestures, but for nodes that take clicks themselves.
/// </summary>
public class Scene : Node
{
    /// <summary>Whether a touch on this node is for the interface and not for a scene.</summary>
    internal static bool IsInterface(Node? node)
    {
        for (Node? above = node; above != null; above = above.Parent)
        {
            if (above is Scene) return false;
            if (above.Clicked.Count > 0) return true;
        }
        return node != null;
    }
}
