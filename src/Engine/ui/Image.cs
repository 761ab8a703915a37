using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>From where a partly filled picture fills.</summary>
public enum FillFrom { None, Left, Right, Top, Bottom, Clockwise, CounterClockwise }

/// <summary>Shows a picture in its box.</summary>
public class Image : Node
{
    private string _name = "";

    /// <summary>Null shows nothing.</summary>
    public Picture? Picture { get; set; }

    /// <summary>Recolours a picture by its name: "red", "purple", "green", "yellow" or "blue".</summary>
    public string? Colours { get; set; }

    /// <summary>Distances from the edges, in units of the picture, that keep their size when the box stretches; empty stretches all.</summary>
    public SKRect Slice { get; set; }
    public bool Tiled { get; set; }
    public FillFrom FillFrom { get; set; }

    /// <summary>How much of the picture is seen, 0 to 1, while <see cref="FillFrom"/> says from where.</summary>
    public float Fill { get; set; } = 1;

    /// <summary>The name of the picture; empty shows nothing.</summary>
    public override string Icon
    {
        get => _name;
        set
        {
            _name = value ?? "";
            Picture = _name == "" ? null : Pictures.Get(_name, Colours);
        }
    }

    public void SetNativeSize()
    {
        if (Picture != null) SetSize(Picture.Width, Picture.Height);
    }

    protected override void OnDraw(SKCanvas canvas)
    {
        base.OnDraw(canvas);
        Picture?.Draw(canvas, new SKRect(0, 0, Width, Height), DrawnLook);
    }
}

/// <summary>How a loader fits what it shows into its box.</summary>
public enum LoaderFit { None, Inside, Fill, Stretch }

/// <summary>Shows what an address names: a picture, or a component of a package. Unknown addresses leave it empty.</summary>
public class Loader : Image
{
    public LoaderFit Fit { get; set; } = LoaderFit.Inside;

    /// <summary>The component that the address named.</summary>
    public Component? Component { get; private set; }

    public string Url
    {
        get => Icon;
        set => Icon = value;
    }
}
