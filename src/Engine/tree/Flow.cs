namespace VelkGame.Engine;

public enum FlowKind { Column, Row, Wrap }

/// <summary>
/// Arranges a node's visible children one after another and resizes the node to fit. If the node already has a size, a row keeps
/// its height, and columns and wrapped lines keep its width. A child that stretches in both directions is the background and
/// isn't arranged.
/// </summary>
public sealed class Flow
{
    /// <summary>The width of a column or the height of a row, as last calculated from its children.</summary>
    private float _fittedCrossSize;

    public FlowKind Kind { get; set; }
    public float Gap { get; set; }

    /// <summary>Space between the node's edges and its children.</summary>
    public float Padding { get; set; }

    /// <summary>
    /// Arranges the children and resizes the node. The cross size is the height of a row, or the width of a column.
    /// </summary>
    internal void Arrange(Node node)
    {
        bool isRow = Kind == FlowKind.Row;
        float crossSize = isRow ? node.Height : node.Width;
        // If the size isn't the one that was calculated last, other code has set it, so keep it.
        bool hasOwnSize = crossSize != 0 && crossSize != _fittedCrossSize;
        if (!hasOwnSize)
        {
            crossSize = GetFittedCrossSize(node);
            _fittedCrossSize = crossSize;
            if (isRow) node.Height = crossSize;
            else node.Width = crossSize;
        }

        if (Kind == FlowKind.Column) ArrangeColumn(node, crossSize);
        else if (isRow) ArrangeRow(node, crossSize);
        else ArrangeLines(node, crossSize);
    }

    /// <summary>Returns the height that a row needs for its children, or the width that a column or wrapped lines need.</summary>
    private float GetFittedCrossSize(Node node)
    {
        float crossSize = 0;
        for (int i = 0; i < node.ChildCount; i++)
        {
            Node child = node.ChildAt(i);
            if (!IsArranged(child)) continue;
            float childCrossSize = Kind == FlowKind.Row ? child.Height : child.Width;
            crossSize = Math.Max(crossSize, childCrossSize + 2 * Padding);
        }
        return crossSize;
    }

    private void ArrangeColumn(Node node, float width)
    {
        float y = Padding;
        for (int i = 0; i < node.ChildCount; i++)
        {
            Node child = node.ChildAt(i);
            if (!IsArranged(child)) continue;
            float x = GetAlignedPosition(child, child.Width, width, Relations.Center, Relations.Right);
            child.MoveTo(x, y);
            y += child.Height + Gap;
        }
        // There's no gap after the last child.
        node.Height = Math.Max(y - Gap, Padding) + Padding;
    }

    private void ArrangeRow(Node node, float height)
    {
        float x = Padding;
        for (int i = 0; i < node.ChildCount; i++)
        {
            Node child = node.ChildAt(i);
            if (!IsArranged(child)) continue;
            float y = GetAlignedPosition(child, child.Height, height, Relations.Middle, Relations.Bottom);
            child.MoveTo(x, y);
            x += child.Width + Gap;
        }
        // There's no gap after the last child.
        node.Width = Math.Max(x - Gap, Padding) + Padding;
    }

    /// <summary>Arranges the children like words in a paragraph.</summary>
    private void ArrangeLines(Node node, float width)
    {
        float x = Padding, y = Padding, lineHeight = 0;
        for (int i = 0; i < node.ChildCount; i++)
        {
            Node child = node.ChildAt(i);
            if (!IsArranged(child)) continue;

            bool isFirstInLine = x <= Padding;
            if (!isFirstInLine && x + child.Width > width - Padding)
            {
                x = Padding;
                y += lineHeight + Gap;
                lineHeight = 0;
            }

            child.MoveTo(x, y);
            x += child.Width + Gap;
            lineHeight = Math.Max(lineHeight, child.Height);
        }
        node.Height = Math.Max(y + lineHeight, Padding) + Padding;
    }

    /// <summary>Returns a child's x position in a column, or its y position in a row.</summary>
    private float GetAlignedPosition(Node child, float childSize, float size, Relations center, Relations farEdge)
    {
        if (child.HasRelations(center)) return (size - childSize) / 2;
        if (child.HasRelations(farEdge)) return size - childSize - Padding;
        return Padding;
    }

    private static bool IsArranged(Node child) => child.IsSelfVisible && !child.HasRelations(Relations.Stretch);
}
