using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>State of a control. Styles without a separate look for a state use the normal one.</summary>
public enum BoxState { Normal, Over, Pressed, Selected, Disabled }

/// <summary>
/// A style of the theme, such as that of a panel or a button. It draws boxes of any size and defines the style of the text in
/// them.
/// </summary>
public sealed class Style
{
    private const int MaxPictures = 48;
    // Width of the middle part before it's stretched. It must be visible even in a small window.
    private const float MiddleWidth = 8;

    private readonly Style?[] _stateStyles = new Style?[5];
    private readonly ThemeLayer[] _layers;
    private readonly Dictionary<(BoxState, float, float), BoxPicture> _pictures = [];
    private readonly Lock _lock = new();
    private readonly TextLook _text;
    private readonly float _designHeight, _endWidth, _pressedOffset;
    private readonly bool _canStretch;

    internal Style(string name, Dictionary<string, string> attributes, ThemeLayer[] layers, ThemeFile theme)
    {
        Name = name;
        Solid = attributes.ContainsKey("solid");
        Height = GetNumber("height");
        if (attributes.TryGetValue("inside", out string? inside))
        {
            (float left, float top, float right, float? bottom) = ThemeFile.ParseEdges(inside);
            Padding = new SKRect(left, top, right, bottom ?? 0);
        }

        _layers = layers;
        _text = theme.FindTextLook(attributes.GetValueOrDefault("text", "text"))!;
        _canStretch = !attributes.ContainsKey("whole");
        _endWidth = MathF.Ceiling(layers.Max(layer => layer.EndWidth)) + 1;
        _designHeight = GetNumber("drawn");
        _pressedOffset = GetNumber("sink");

        foreach (BoxState state in Enum.GetValues<BoxState>())
        {
            string? stateStyle = attributes.GetValueOrDefault(state.ToString().ToLowerInvariant());
            if (!string.IsNullOrEmpty(stateStyle)) _stateStyles[(int)state] = theme.FindStyle(stateStyle);
        }

        float GetNumber(string attribute) =>
            attributes.TryGetValue(attribute, out string? value) ? SvgStyle.ParseNumber(value) : 0;
    }

    public string Name { get; }

    /// <summary>Usual height of the box, in canvas units; 0 if there's none.</summary>
    public float Height { get; }

    /// <summary>Whether the style is opaque and fills its whole box.</summary>
    public bool Solid { get; }

    /// <summary>Distances between the edges of the box and its content. These aren't the coordinates of a rectangle.</summary>
    public SKRect Padding { get; }

    /// <summary>Returns whether the style looks different in this state.</summary>
    public bool HasState(BoxState state) => _stateStyles[(int)state] != null;

    public TextLook GetTextLook(BoxState state = BoxState.Normal) => _stateStyles[(int)state]?.GetTextLook() ?? _text;

    /// <summary>Returns how far the content moves down in this state.</summary>
    public float GetContentOffset(BoxState state) => state == BoxState.Pressed ? _pressedOffset : 0;

    public void Draw(SKCanvas canvas, SKRect box, BoxState state = BoxState.Normal) =>
        Draw(canvas, box, state, PictureLook.Plain);

    /// <summary>Draws a box. Wide boxes share a narrow picture, whose middle is stretched.</summary>
    public void Draw(SKCanvas canvas, SKRect box, BoxState state, PictureLook look)
    {
        if (box.Width <= 0 || box.Height <= 0 || look.Alpha <= 0) return;
        if (_stateStyles[(int)state] is { } stateStyle)
        {
            stateStyle.Draw(canvas, box, BoxState.Normal, look);
            return;
        }

        // Some styles are designed for a certain height and scaled as a whole.
        float scale = _designHeight > 0 ? box.Height / _designHeight : 1;
        float width = box.Width / scale, height = box.Height / scale;
        float minWidth = 2 * _endWidth + MiddleWidth;
        if (_canStretch && width > minWidth)
            GetPicture(state, minWidth, height).DrawStretched(canvas, box, _endWidth, look);
        else
            GetPicture(state, width, height).Draw(canvas, box, look);
    }

    /// <summary>
    /// Returns a picture of the box at its usual height. The picture is square, unless the two ends of the box need more space.
    /// </summary>
    internal Picture AsPicture()
    {
        if (_designHeight > 0) return GetPicture(BoxState.Normal, _designHeight, _designHeight);

        const float defaultHeight = 100, minMiddleWidth = 2;
        float height = Height > 0 ? Height : defaultHeight;
        float width = _canStretch ? Math.Max(height, 2 * _endWidth + minMiddleWidth) : height;
        return GetPicture(BoxState.Normal, width, height);
    }

    internal void Paint(SKCanvas canvas, SKRect box, BoxState state)
    {
        foreach (ThemeLayer layer in _layers) layer.Paint(canvas, box, state);
    }

    internal BoxPicture GetPicture(BoxState state, float width, float height)
    {
        // Boxes of almost the same size share a picture, both in memory and in the cache on disk. Otherwise, each frame of a
        // shrinking health bar would add a file.
        width = RoundLength(width);
        height = RoundLength(height);
        var key = (state, width, height);
        lock (_lock)
        {
            if (_pictures.TryGetValue(key, out BoxPicture? picture)) return picture;
            if (_pictures.Count >= MaxPictures)
            {
                foreach (BoxPicture old in _pictures.Values) old.DropSprites();
                _pictures.Clear();
            }

            picture = new BoxPicture(this, state, width, height);
            _pictures[key] = picture;
            return picture;
        }

        static float RoundLength(float length) => Math.Max(MathF.Round(length * 4), 1) / 4;
    }
}
