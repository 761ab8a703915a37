namespace VelkGame.Engine;

/// <summary>
/// A part's position and size in its parent: "x y width height". A position can be relative to the far edge ("r24", "b24") or to
/// the center ("c", "c-40"). A size can leave the same margin on the far side ("*") or a different one ("*24"). The part stays
/// aligned when the parent is resized.
/// </summary>
internal readonly struct Place
{
    private readonly Measure _x, _y, _width, _height;

    public Place(string text)
    {
        string[] parts = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        _x = Part(0);
        _y = Part(1);
        _width = Part(2);
        _height = Part(3);
        if (parts.Length > 4) throw new FormatException($"A place has at most four parts: {text}");

        Measure Part(int index) => index < parts.Length ? new Measure(parts[index]) : default;
    }

    private bool HasWidth => _width.Kind != Kind.None;
    private bool HasHeight => _height.Kind != Kind.None;

    private TextFit TextFit
    {
        get
        {
            if (!HasWidth) return TextFit.Grow;
            return HasHeight ? TextFit.Shrink : TextFit.GrowDown;
        }
    }

    /// <summary>Sets a node's position and size, and how it adapts when its parent is resized.</summary>
    public void ApplyTo(Node node, Node? parent)
    {
        float parentWidth = parent?.Width ?? 0, parentHeight = parent?.Height ?? 0;
        if (node is Text text and not TextInput) text.Fit = TextFit;
        if (HasWidth) node.Width = GetSize(_width, _x, parentWidth);
        if (HasHeight) node.Height = GetSize(_height, _y, parentHeight);

        // A text without a fixed size grows with its content. If it's aligned to the far edge or the center, position its pivot
        // instead of its corner, so that it stays aligned.
        bool growsX = !HasWidth && node is Text && _x.Kind != Kind.Number;
        bool growsY = !HasHeight && node is Text && _y.Kind != Kind.Number;
        if (growsX || growsY)
        {
            float pivotX = growsX ? GetPivot(_x) : 0;
            float pivotY = growsY ? GetPivot(_y) : 0;
            node.SetPivot(pivotX, pivotY, asAnchor: true);
        }

        float x = growsX ? GetStart(_x, size: 0, parentWidth) : GetScaledStart(_x, node.Width, node.ScaleX, parentWidth);
        float y = growsY ? GetStart(_y, size: 0, parentHeight) : GetScaledStart(_y, node.Height, node.ScaleY, parentHeight);
        node.SetPosition(x, y);

        // Keep the node aligned when its parent is resized.
        Relations horizontal = GetRelations(
            _x, _width, middle: Relations.Center, far: Relations.Right, stretch: Relations.Width);
        Relations vertical = GetRelations(
            _y, _height, middle: Relations.Middle, far: Relations.Bottom, stretch: Relations.Height);
        node.Relations = horizontal | vertical;
    }

    private static float GetPivot(Measure start) => start.Kind switch { Kind.Far => 1, Kind.Middle => 0.5f, _ => 0 };

    private static float GetSize(Measure size, Measure start, float parentSize)
    {
        if (size.Kind != Kind.Stretch) return size.Value;
        float farMargin = size.HasSameMargins ? start.Value : size.Value;
        return parentSize - start.Value - farMargin;
    }

    private static float GetStart(Measure start, float size, float parentSize) => start.Kind switch
    {
        Kind.Far => parentSize - start.Value - size,
        Kind.Middle => MathF.Round((parentSize - size) / 2) + start.Value,
        _ => start.Value
    };

    private static float GetScaledStart(Measure start, float size, float scale, float parentSize)
    {
        // Scaling a node around its center moves its edges, so compensate for that.
        float scaledSize = size * scale;
        return GetStart(start, scaledSize, parentSize) - (size - scaledSize) / 2;
    }

    private static Relations GetRelations(Measure start, Measure size, Relations middle, Relations far, Relations stretch)
    {
        if (size.Kind == Kind.Stretch) return stretch;
        return start.Kind switch { Kind.Far => far, Kind.Middle => middle, _ => Relations.None };
    }

    private enum Kind : byte { None, Number, Far, Middle, Stretch }

    private readonly struct Measure
    {
        public readonly Kind Kind;
        public readonly float Value;

        /// <summary>Whether the size is "*", which leaves the same margin on both sides.</summary>
        public readonly bool HasSameMargins;

        public Measure(string text)
        {
            Kind = text[0] switch { 'r' or 'b' => Kind.Far, 'c' => Kind.Middle, '*' => Kind.Stretch, _ => Kind.Number };
            string number = Kind == Kind.Number ? text : text[1..];
            if (number != "") Value = AttributeParser.ParseNumber(number);
            else HasSameMargins = Kind == Kind.Stretch;
        }
    }
}
