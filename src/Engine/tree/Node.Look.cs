using System.Numerics;
using SkiaSharp;

namespace VelkGame.Engine;

public partial class Node
{
    // Shadows, outlines and ornaments can extend this far beyond a node's bounds.
    private const float Overhang = 64;

    private bool _isFailureLogged, _hiddenByPage;

    public float Alpha { get; set; } = 1;

    /// <summary>The color by which the colors of this node and all nodes below it are multiplied.</summary>
    public SKColor Tint { get; set; } = SKColors.White;
    public bool Grayed { get; set; }

    /// <summary>The theme's style for the background.</summary>
    public Style? Style { get; set; }

    /// <summary>Whether to hide everything outside this node's bounds.</summary>
    public bool Clip { get; set; }

    /// <summary>Whether the node is opaque. Anything it covers doesn't need to be drawn.</summary>
    public bool Solid { get; set; }

    /// <summary>
    /// Opacity of this node and everything below it, drawn as a single picture. This is slower than <see cref="Alpha"/>, but
    /// overlapping nodes don't show through.
    /// </summary>
    internal float DrawnAlpha { get; set; } = 1;

    /// <summary>
    /// Whether this node should be visible. It may still be hidden by a parent: see <see cref="VisibleInTree"/>.
    /// </summary>
    public bool Visible
    {
        get;
        set
        {
            field = value;
            UpdateVisibleInTree();
        }
    } = true;

    /// <summary>Whether the node has been added to a root, and neither the node nor any of its parents is hidden.</summary>
    public bool VisibleInTree { get; private set; }

    /// <summary>Alpha, tint and other color effects of this node, combined with those of its parents.</summary>
    protected PictureLook DrawnLook { get; private set; } = PictureLook.Plain;

    /// <summary>The area that remains visible with <see cref="Clip"/>.</summary>
    private protected virtual SKRect ClipBox => new(0, 0, Width, Height);

    /// <summary>The state in which the background is drawn, such as pressed.</summary>
    protected virtual BoxState BoxState => Enabled ? BoxState.Normal : BoxState.Disabled;

    /// <summary>Draws the node itself, below its children.</summary>
    protected virtual void OnDraw(SKCanvas canvas) => DrawStyle(canvas);

    private protected void DrawStyle(SKCanvas canvas)
    {
        if (Style == null) return;

        BoxState state = BoxState;
        PictureLook look = DrawnLook;
        // If the style has its own look for disabled nodes, use that instead of graying out the normal one.
        if (look.Grayed && Style.HasState(BoxState.Disabled))
        {
            state = BoxState.Disabled;
            look = look with { Grayed = false };
        }
        Style.Draw(canvas, new SKRect(0, 0, Width, Height), state, look);
    }

    /// <summary>Draws on top of the children.</summary>
    protected virtual void OnDrawAbove(SKCanvas canvas)
    {
    }

    /// <summary>Called every frame while the node is visible.</summary>
    protected virtual void OnUpdate(float seconds)
    {
    }

    protected virtual void OnShown()
    {
    }

    protected virtual void OnHidden()
    {
    }

    /// <summary>Whether the layout hides the node on the current page.</summary>
    internal bool HiddenByPage
    {
        set
        {
            _hiddenByPage = value;
            UpdateVisibleInTree();
        }
    }

    /// <summary>Whether the node itself is visible, regardless of its parents.</summary>
    internal bool IsSelfVisible => Visible && !_hiddenByPage;

    internal void Update(float seconds)
    {
        if (!VisibleInTree) return;
        try { OnUpdate(seconds); }
        catch (Exception e) { LogFailure(e); }

        int i = 0;
        while (i < _children.Count)
        {
            Node child = _children[i];
            child.Update(seconds);
            // If the child has been removed, the next one has moved to this index.
            if (child.Parent == this) i++;
        }
    }

    /// <summary>Draws this node and everything below it at the canvas's origin.</summary>
    public void DrawAtOrigin(SKCanvas canvas)
    {
        if (!Matrix3x2.Invert(ToParentMatrix, out Matrix3x2 inverse)) return;
        SKMatrix originalMatrix = canvas.TotalMatrix;
        var everywhere = new SKRect(-1e6f, -1e6f, 1e6f, 1e6f);
        Draw(canvas, inverse * FromSkia(originalMatrix), PictureLook.Plain, everywhere);
        canvas.SetMatrix(originalMatrix);
    }

    /// <summary>
    /// Returns whether this node or one of its descendants covers an area completely, so that nothing behind it is visible.
    /// </summary>
    internal bool CoversArea(in SKRect area, in Matrix3x2 parentMatrix)
    {
        if (!VisibleInTree || Alpha < 1 || DrawnAlpha < 1) return false;

        Matrix3x2 matrix = ToParentMatrix * parentMatrix;
        SKRect bounds = GetBounds(new SKRect(0, 0, Width, Height), matrix);
        // Allow for rounding errors.
        bounds.Inflate(0.5f, 0.5f);
        if (!bounds.Contains(area)) return false;
        if (Solid || Style is { Solid: true }) return true;

        matrix = Matrix3x2.CreateTranslation(ContentOffset) * matrix;
        for (int i = 0; i < _children.Count; i++)
            if (_children[i].CoversArea(area, matrix)) return true;
        return false;
    }

    internal void Draw(SKCanvas canvas, in Matrix3x2 parentMatrix, in PictureLook parentLook, in SKRect visibleArea)
    {
        if (!VisibleInTree || Alpha <= 0) return;

        Matrix3x2 matrix = ToParentMatrix * parentMatrix;
        SKRect bounds = GetBounds(new SKRect(0, 0, Width, Height), matrix);
        // Without clipping, children outside this node may still be visible.
        if (Clip && !bounds.IntersectsWith(visibleArea)) return;

        DrawnLook = new PictureLook
        {
            Alpha = parentLook.Alpha * Alpha,
            Grayed = parentLook.Grayed || Grayed || !Enabled,
            Tint = parentLook.Tint.Multiply(Tint)
        };
        int layers = canvas.SaveCount;
        if (DrawnAlpha < 1) PushFadedLayer(canvas);
        canvas.SetMatrix(ToSkia(matrix));

        bounds.Inflate(Overhang, Overhang);
        bool canBeSeen = bounds.IntersectsWith(visibleArea);
        if (canBeSeen) DrawSelf(canvas, aboveChildren: false);
        if (_children.Count > 0) DrawChildren(canvas, matrix, visibleArea);
        if (canBeSeen) DrawSelf(canvas, aboveChildren: true);
        canvas.RestoreToCount(layers);
    }

    private void DrawChildren(SKCanvas canvas, in Matrix3x2 matrix, SKRect visibleArea)
    {
        if (Clip)
        {
            canvas.Save();
            canvas.ClipRect(ClipBox);
            visibleArea.Intersect(GetBounds(ClipBox, matrix));
        }

        Matrix3x2 childMatrix = matrix;
        if (ContentOffset != Vector2.Zero) childMatrix = Matrix3x2.CreateTranslation(ContentOffset) * matrix;
        PictureLook look = DrawnLook;
        for (int i = 0; i < _children.Count; i++) _children[i].Draw(canvas, childMatrix, look, visibleArea);

        if (Clip) canvas.Restore();
        // Drawing the children has changed the canvas's matrix.
        canvas.SetMatrix(ToSkia(matrix));
    }

    private void DrawSelf(SKCanvas canvas, bool aboveChildren)
    {
        int layers = canvas.SaveCount;
        try
        {
            if (aboveChildren) OnDrawAbove(canvas);
            else OnDraw(canvas);
        }
        catch (Exception e)
        {
            canvas.RestoreToCount(layers);
            LogFailure(e);
        }
    }

    // A node that fails usually fails every frame, so log it only once.
    private void LogFailure(Exception e)
    {
        if (!_isFailureLogged) EngineLog.Error($"{this} failed", e);
        _isFailureLogged = true;
    }

    private void PushFadedLayer(SKCanvas canvas)
    {
        using var paint = new SKPaint();
        paint.Color = SKColors.White.WithAlpha((byte)(Math.Max(DrawnAlpha, 0) * 255));
        canvas.SaveLayer(paint);
    }

    private void UpdateVisibleInTree()
    {
        // Parents that arrange their children leave out invisible ones, so they may have to arrange them again.
        Parent?.OnChildResized();
        bool isParentVisible = Parent == null ? this is Root : Parent.VisibleInTree;
        bool isVisible = IsSelfVisible && isParentVisible;
        if (isVisible == VisibleInTree) return;

        VisibleInTree = isVisible;
        for (int i = 0; i < _children.Count; i++) _children[i].UpdateVisibleInTree();

        // A child's handler may already have changed the visibility again.
        if (VisibleInTree != isVisible) return;
        if (isVisible)
        {
            OnShown();
            _appeared?.Raise(this);
        }
        else OnHidden();
    }

    private protected static Matrix3x2 FromSkia(in SKMatrix m) => new(m.ScaleX, m.SkewY, m.SkewX, m.ScaleY, m.TransX, m.TransY);

    private static SKMatrix ToSkia(in Matrix3x2 m) => new(m.M11, m.M21, m.M31, m.M12, m.M22, m.M32, 0, 0, 1);
}
