namespace PVE;

public partial class UI_NodeDetailPanel
{
    private const int None = -1;

    /// <summary>The node that a way from elsewhere led to; −1 for one that the player chose on the map.</summary>
    public static int jumpDungeonId { get; set; } = None;
    public static int jumpNodeId { get; set; } = None;

    public static bool IsJump => jumpDungeonId != None || jumpNodeId != None;
}
