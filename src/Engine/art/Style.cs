using SkiaSharp;

namespace VelkGame.Engine;

public enum BoxState { Normal, Over, Pressed, Selected, Disabled }

/// <summary>A part of the theme (a panel, a button, a cell's frame): paints a box of any size and knows the look of the text on it.</summary>
public sealed class Style(string name, TextLook text)
{
    public string Name => name;

    public TextLook Text(BoxState state = BoxState.Normal) => text;

    /// <summary>How far what lies on the box moves down in this state.</summary>
    public float Sink(BoxState state) => state == BoxState.Pressed ? 4 : 0;

    public void Draw(SKCanvas canvas, SKRect box, BoxState state = BoxState.Normal, float alpha = 1)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = new SKColor(0x2B, 0x3B, 0x73, (byte)(255 * alpha)) };
        canvas.DrawRoundRect(box, 16, 16, paint);
    }
}
