using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>A panel over the screens. A modal one dims and locks all below it.</summary>
public class Window : Component
{
    public Component? Content { get; set; }
    public bool Modal { get; set; }

    /// <summary>What lies between a modal window and the rest.</summary>
    public SKColor DimColor { get; set; } = new(0x0D, 0x11, 0x26, 173);
    public bool IsShowing => Parent != null;

    public void Show() => App.Current.Root.Add(this);
    public void Hide() => RemoveFromParent();
}
