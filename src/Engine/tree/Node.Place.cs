using System.Numerics;
using SkiaSharp;

namespace VelkGame.Engine;

public partial class Node
{
    private Matrix3x2 _toParent = Matrix3x2.Identity;
    private bool _isMatrixOutdated, _isSizeOutdated, _isMeasuring;

    public float X { get; set { if (field != value) { field = value; _isMatrixOutdated = true; } } }
    public float Y { get; set { if (field != value) { field = value; _isMatrixOutdated = true; } } }
    public float Width { get { UpdateSize(); return field; } set => Resize(ref field, value, horizontal: true); }
    public float Height { get { UpdateSize(); return field; } set => Resize(ref field, value, horizontal: false); }

    /// <summary>Negative values mirror the node.</summary>
    public float ScaleX { get; set { if (field != value) { field = value; _isMatrixOutdated = true; } } } = 1;
    public float ScaleY { get; set { if (field != value) { field = value; _isMatrixOutdated = true; } } } = 1;

    /// <summary>Angle in degrees, clockwise.</summary>
    public float Rotation { get; set { if (field != value) { field = value; _isMatrixOutdated = true; } } }

    /// <summary>
    /// The point around which the node is scaled and rotated, as a fraction of its size. The default is the center.
    /// </summary>
    public float PivotX { get; set { if (field != value) { field = value; _isMatrixOutdated = true; } } } = 0.5f;
    public float PivotY { get; set { if (field != value) { field = value; _isMatrixOutdated = true; } } } = 0.5f;

    /// <summary>Whether X and Y are the position of the pivot, not of the upper left corner.</summary>
    public bool PivotAsAnchor { get; set { if (field != value) { field = value; _isMatrixOutdated = true; } } }

    /// <summary>Additional offset for transitions and other animations.</summary>
    public float OffsetX { get; set { if (field != value) { field = value; _isMatrixOutdated = true; } } }
    public float OffsetY { get; set { if (field != value) { field = value; _isMatrixOutdated = true; } } }

    /// <summary>Additional scale for pressed buttons, and for nodes that appear or disappear.</summary>
    internal float DrawnScale { get; set { if (field != value) { field = value; _isMatrixOutdated = true; } } } = 1;

    /// <summary>How the node adapts when its parent is resized.</summary>
    public Relations Relations { get; set; }

    /// <summary>Returns whether the node has all of these relations.</summary>
    internal bool HasRelations(Relations relations) => (Relations & relations) == relations;

    /// <summary>
    /// Arranges the children one after another and resizes the node to fit. If null, the children keep their positions.
    /// </summary>
    public Flow? Flow
    {
        get;
        set
        {
            field = value;
            InvalidateSize();
        }
    }

    /// <summary>Offset of all children, which lists use to scroll.</summary>
    protected internal Vector2 ContentOffset { get; protected set; }

    public void SetPosition(float x, float y)
    {
        X = x;
        Y = y;
    }

    public void SetSize(float width, float height)
    {
        Width = width;
        Height = height;
    }

    public void SetScale(float x, float y)
    {
        ScaleX = x;
        ScaleY = y;
    }

    public void SetPivot(float x, float y, bool asAnchor = false)
    {
        PivotX = x;
        PivotY = y;
        PivotAsAnchor = asAnchor;
    }

    /// <summary>Centers the node in its parent.</summary>
    public void Center()
    {
        if (Parent == null) return;
        float left = MathF.Round((Parent.Width - Width) / 2);
        float top = MathF.Round((Parent.Height - Height) / 2);
        MoveTo(left, top);
    }

    /// <summary>Sets the position of the upper left corner, regardless of the anchor.</summary>
    public void MoveTo(float left, float top)
    {
        if (PivotAsAnchor) SetPosition(left + PivotX * Width, top + PivotY * Height);
        else SetPosition(left, top);
    }

    public (float X, float Y) LocalToGlobal(float x, float y)
    {
        var point = Vector2.Transform(new Vector2(x, y), ToGlobal);
        return (point.X, point.Y);
    }

    public (float X, float Y) GlobalToLocal(float x, float y)
    {
        if (!Matrix3x2.Invert(ToGlobal, out Matrix3x2 inverse)) return (0, 0);
        var point = Vector2.Transform(new Vector2(x, y), inverse);
        return (point.X, point.Y);
    }

    /// <summary>Converts a point from this node's coordinates to those of another node.</summary>
    public (float X, float Y) LocalToNode(Node other, float x, float y)
    {
        (x, y) = LocalToGlobal(x, y);
        return other.GlobalToLocal(x, y);
    }

    /// <summary>The node's bounding box on the canvas.</summary>
    public SKRect GlobalRect => GetBounds(new SKRect(0, 0, Width, Height), ToGlobal);

    /// <summary>Updates the size if it depends on the content. Called before the size is read.</summary>
    protected virtual void Measure() => Flow?.Arrange(this);

    /// <summary>Marks the size as outdated. Call this when the content has changed.</summary>
    protected void InvalidateSize()
    {
        if (_isSizeOutdated) return;
        _isSizeOutdated = true;
        Parent?.OnChildResized();
    }

    private protected virtual void OnChildResized()
    {
        if (Flow != null) InvalidateSize();
    }

    /// <summary>Called after the size has changed and the children have adapted to it.</summary>
    protected virtual void OnResized()
    {
    }

    internal Matrix3x2 ToGlobal
    {
        get
        {
            UpdateSizesFromRoot();
            Matrix3x2 matrix = ToParentMatrix;
            for (Node? node = Parent; node != null; node = node.Parent)
            {
                matrix.Translation += node.ContentOffset;
                matrix *= node.ToParentMatrix;
            }
            return matrix;
        }
    }

    internal Matrix3x2 ToParentMatrix
    {
        get
        {
            UpdateSize();
            if (_isMatrixOutdated)
            {
                _isMatrixOutdated = false;
                _toParent = CreateMatrix();
            }
            return _toParent;
        }
    }

    /// <summary>Converts a movement on the canvas to one in this node's coordinates.</summary>
    internal Vector2 GlobalToLocalVector(Vector2 vector) =>
        Matrix3x2.Invert(ToGlobal, out Matrix3x2 inverse) ? Vector2.TransformNormal(vector, inverse) : vector;

    internal static SKRect GetBounds(SKRect rect, in Matrix3x2 matrix)
    {
        var topLeft = Vector2.Transform(new Vector2(rect.Left, rect.Top), matrix);
        var topRight = Vector2.Transform(new Vector2(rect.Right, rect.Top), matrix);
        var bottomLeft = Vector2.Transform(new Vector2(rect.Left, rect.Bottom), matrix);
        var bottomRight = Vector2.Transform(new Vector2(rect.Right, rect.Bottom), matrix);

        Vector2 min = Vector2.Min(Vector2.Min(topLeft, topRight), Vector2.Min(bottomLeft, bottomRight));
        Vector2 max = Vector2.Max(Vector2.Max(topLeft, topRight), Vector2.Max(bottomLeft, bottomRight));
        return new SKRect(min.X, min.Y, max.X, max.Y);
    }

    /// <summary>Creates the matrix that converts positions in this node to positions in its parent.</summary>
    private Matrix3x2 CreateMatrix()
    {
        var pivot = new Vector2(PivotX * Width, PivotY * Height);
        var position = new Vector2(X + OffsetX, Y + OffsetY);
        // X and Y are either the position of the upper left corner or, if it's the anchor, of the pivot.
        if (PivotAsAnchor) position -= pivot;

        float scaleX = ScaleX * DrawnScale;
        float scaleY = ScaleY * DrawnScale;
        if (scaleX == 1 && scaleY == 1 && Rotation == 0) return Matrix3x2.CreateTranslation(position);

        Matrix3x2 matrix = Matrix3x2.CreateTranslation(-pivot) * Matrix3x2.CreateScale(scaleX, scaleY);
        if (Rotation != 0) matrix *= Matrix3x2.CreateRotation(Rotation * MathF.PI / 180);
        matrix.Translation += position + pivot;
        return matrix;
    }

    private void UpdateSize()
    {
        if (!_isSizeOutdated || _isMeasuring) return;
        _isMeasuring = true;
        try { Measure(); }
        catch (Exception e) { LogFailure(e); }
        _isMeasuring = false;
        _isSizeOutdated = false;
    }

    // Update the parents first, because those that arrange their children may still move this node.
    private void UpdateSizesFromRoot()
    {
        Parent?.UpdateSizesFromRoot();
        UpdateSize();
    }

    /// <summary>Changes the width or height, and keeps the node and its children aligned.</summary>
    private void Resize(ref float size, float value, bool horizontal)
    {
        float change = value - size;
        if (change == 0) return;

        size = value;
        _isMatrixOutdated = true;
        MoveToKeepAlignment(change, horizontal);

        Parent?.OnChildResized();
        foreach (Node child in _children)
            if (child.Relations != 0) child.AdaptToParent(change, horizontal);
        OnResized();
    }

    /// <summary>
    /// Moves the node after its size has changed. If it's aligned to the center or the far edge of its parent, it stays aligned.
    /// </summary>
    private void MoveToKeepAlignment(float change, bool horizontal)
    {
        bool isFar = HasRelations(horizontal ? Relations.Right : Relations.Bottom);
        bool isCentered = HasRelations(horizontal ? Relations.Center : Relations.Middle);
        if (!isFar && !isCentered) return;

        // The point of the node that must not move, as a fraction of its size.
        float fixedPoint = isFar ? 1 : 0.5f;
        float pivot = horizontal ? PivotX : PivotY;
        float scale = horizontal ? ScaleX : ScaleY;

        // When the node grows, the fixed point moves away from the pivot. If X and Y are the upper left corner, the pivot moves
        // as well.
        float pivotMovement = PivotAsAnchor ? 0 : pivot;
        float movement = change * ((fixedPoint - pivot) * scale + pivotMovement);
        if (horizontal) X -= movement;
        else Y -= movement;
    }

    /// <summary>
    /// Stretches or moves the node after its parent has been resized, so that it keeps its distance from the far edge or the
    /// center.
    /// </summary>
    /// <param name="change">How much wider or higher the parent has become.</param>
    private void AdaptToParent(float change, bool horizontal)
    {
        if (horizontal)
        {
            if (HasRelations(Relations.Width)) Width += change;
            else if (HasRelations(Relations.Right)) X += change;
            else if (HasRelations(Relations.Center)) X += change / 2;
        }
        else
        {
            if (HasRelations(Relations.Height)) Height += change;
            else if (HasRelations(Relations.Bottom)) Y += change;
            else if (HasRelations(Relations.Middle)) Y += change / 2;
        }
    }
}

/// <summary>
/// How a node adapts when its parent is resized. With none of these, it stays at the same distance from the upper left corner.
/// </summary>
[Flags]
public enum Relations
{
    None = 0,
    Right = 1,
    Center = 2,
    Width = 4,
    Bottom = 8,
    Middle = 16,
    Height = 32,
    Stretch = Width | Height
}
