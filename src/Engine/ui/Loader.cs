using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>How a loader fits its content into its bounds.</summary>
public enum LoaderFit
{
    /// <summary>The content is as large as possible without being cut off.</summary>
    Inside,
    /// <summary>The content fills the bounds completely. Whatever doesn't fit extends beyond them.</summary>
    Cover,
    Stretch,
    /// <summary>The content is centered and keeps its original size.</summary>
    None
}

/// <summary>
/// Shows the picture or component at an address. If the address belongs to an unknown package, the loader stays empty.
/// </summary>
public class Loader : Image
{
    private string _address = "";

    public LoaderFit Fit { get; set; }

    /// <summary>The displayed component; null if the loader shows a picture or nothing.</summary>
    public Component? Component { get; private set; }

    public string Url
    {
        get => Icon;
        set => Icon = value;
    }

    public override string Icon
    {
        get => _address;
        set
        {
            string address = value ?? "";
            if (_address == address) return;

            _address = address;
            Component?.Dispose();
            Component = address.StartsWith("ui://", StringComparison.Ordinal) ? Layouts.Create(address) : null;
            if (Component != null) Add(Component);

            bool isPicture = Component == null && Layouts.HasPackageFor(address);
            base.Icon = isPicture ? address : "";
            PlaceComponent();
        }
    }

    /// <summary>Returns the name from an address, such as "Gold" from "ui://CommonIcon/Gold".</summary>
    internal static string GetName(string address) =>
        address.StartsWith("ui://", StringComparison.Ordinal) ? address[(address.LastIndexOf('/') + 1)..] : address;

    protected override void OnResized()
    {
        base.OnResized();
        PlaceComponent();
    }

    protected override void OnDraw(SKCanvas canvas)
    {
        DrawStyle(canvas);
        if (Picture == null || Fill <= 0) return;
        SKRect area = GetContentArea(Picture.Width, Picture.Height);
        DrawPicture(canvas, Picture, area);
    }

    /// <summary>Returns the area of the node that a picture of this size covers.</summary>
    private SKRect GetContentArea(float width, float height)
    {
        if (Fit == LoaderFit.Stretch || width <= 0 || height <= 0) return new SKRect(0, 0, Width, Height);

        float scale = Fit switch
        {
            LoaderFit.Inside => Math.Min(Width / width, Height / height),
            LoaderFit.Cover => Math.Max(Width / width, Height / height),
            _ => 1
        };
        float x = (Width - width * scale) / 2, y = (Height - height * scale) / 2;
        return new SKRect(x, y, x + width * scale, y + height * scale);
    }

    private void PlaceComponent()
    {
        if (Component == null) return;
        SKRect area = GetContentArea(Component.Width, Component.Height);
        Component.SetPivot(0, 0);
        Component.SetPosition(area.Left, area.Top);
        Component.SetScale(area.Width / Component.Width, area.Height / Component.Height);
    }
}
