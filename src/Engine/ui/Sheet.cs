using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Draws components side by side with their names, for previews of layouts.</summary>
public static class Sheet
{
    private const float Gap = 40, TitleHeight = 32, CharacterWidth = 11;

    private static readonly SKColor Background = new(0x26, 0x34, 0x5F);

    /// <summary>Adds sample rows to all empty lists, because lists get their rows only while the game is running.</summary>
    public static void AddSampleRows(Node node, int rows)
    {
        if (node is List { DefaultItem: not "", ItemCount: 0 } list)
        {
            // Remove the game's own renderers, because they need real data.
            list.ItemRenderer = null;
            list.ItemProvider = null;
            list.ItemCount = rows;
        }
        foreach (Node child in node.Children) AddSampleRows(child, rows);
    }

    /// <summary>Draws components with their names. They must have been added to the root.</summary>
    /// <param name="scale">Pixels per canvas unit.</param>
    public static SKImage Draw(IReadOnlyList<Component> components, float scale)
    {
        List<SKRect> areas = Arrange(components, out float width, out float height);
        var size = new SKImageInfo((int)MathF.Ceiling(width * scale), (int)MathF.Ceiling(height * scale));
        using SKSurface surface = SKSurface.Create(size);
        SKCanvas canvas = surface.Canvas;
        canvas.Clear(Background);
        canvas.Scale(scale);
        Sprites.BeginFrame(canvas);

        for (int i = 0; i < components.Count; i++)
        {
            canvas.Save();
            canvas.Translate(areas[i].Left, areas[i].Top);
            components[i].DrawAtOrigin(canvas);
            canvas.Translate(0, -TitleHeight);
            DrawTitle(canvas, components[i].Name);
            canvas.Restore();
        }
        return surface.Snapshot();
    }

    private static void DrawTitle(SKCanvas canvas, string name)
    {
        var title = new Text { PlainText = name, LookName = "small" };
        App.Current.Root.Add(title);
        title.DrawAtOrigin(canvas);
        title.Dispose();
    }

    private static List<SKRect> Arrange(IReadOnlyList<Component> components, out float width, out float height)
    {
        // Make the sheet slightly wider than a square.
        float totalArea = components.Sum(component => (component.Width + Gap) * (component.Height + Gap + TitleHeight));
        float maxWidth = MathF.Sqrt(totalArea) * 1.2f;

        var areas = new List<SKRect>();
        float x = Gap, y = Gap + TitleHeight, lineHeight = 0;
        width = 0;
        height = 0;
        foreach (Component component in components)
        {
            bool isFirstInLine = x <= Gap;
            if (!isFirstInLine && x + component.Width + Gap > maxWidth)
            {
                x = Gap;
                y += lineHeight + Gap + TitleHeight;
                lineHeight = 0;
            }

            areas.Add(SKRect.Create(x, y, component.Width, component.Height));
            float titleWidth = component.Name.Length * CharacterWidth;
            x += Math.Max(component.Width, titleWidth) + Gap;
            lineHeight = Math.Max(lineHeight, component.Height);
            width = Math.Max(width, x);
            height = y + lineHeight + Gap;
        }
        return areas;
    }
}
