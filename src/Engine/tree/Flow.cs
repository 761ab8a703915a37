namespace VelkGame.Engine;

public enum FlowKind { Column, Row, Wrap }

/// <summary>
/// Arranges a node's visible children one after another and resizes the node to fit. If the node has been given a width (or a
/// height, for a row), it keeps that. A child that stretches in both directions is the background.
/// </summary>
public sealed class Flow
{
    private float _ownAcross;

    public FlowKind Kind { get; set; }
    public float Gap { get; set; }

    /// <summary>Space between the node's edges and its children.</summary>
    public float Padding { get; set; }

    internal void Arrange(Node node)
    {
        bool row = Kind == FlowKind.Row;
        float across = row ? node.Height : node.Width;
        if (across == 0 || across == _ownAcross)
        {
            across = 0;
            for (int i = 0; i < node.ChildCount; i++)
                if (node.ChildAt(i) is var child && IsArranged(child))
                    across = Math.Max(across, (row ? child.Height : child.Width) + 2 * Padding);
            _ownAcross = across;
            if (row) node.Height = across;
            else node.Width = across;
        }

        float x = Padding, y = Padding, line = 0;
        for (int i = 0; i < node.ChildCount; i++)
        {
            Node child = node.ChildAt(i);
            if (!IsArranged(child)) continue;
            if (Kind == FlowKind.Wrap && x > Padding && x + child.Width > across - Padding)
            {
                (x, y) = (Padding, y + line + Gap);
                line = 0;
            }
            if (row) child.MoveTo(x, Beside(child, child.Height, Relations.Middle, Relations.Bottom));
            else if (Kind == FlowKind.Column) child.MoveTo(Beside(child, child.Width, Relations.Center, Relations.Right), y);
            else child.MoveTo(x, y);
            line = Math.Max(line, child.Height);
            if (Kind == FlowKind.Column) y += child.Height + Gap;
            else x += child.Width + Gap;
        }
        if (row) node.Width = Math.Max(x - Gap, Padding) + Padding;
        else node.Height = Math.Max(Kind == FlowKind.Column ? y - Gap : y + line, Padding) + Padding;

        float Beside(Node child, float size, Relations middle, Relations far) =>
            child.HasRelations(middle) ? (across - size) / 2
            : child.HasRelations(far) ? across - size - Padding
            : Padding;
    }

    private static bool IsArranged(Node child) => child.IsSelfVisible && !child.HasRelations(Relations.Stretch);
}
