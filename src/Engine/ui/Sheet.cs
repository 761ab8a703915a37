using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Draws components side by side with their names, for previews of layouts.</summary>
public static class Sheet
{
    private const float Gap = 40, TitleHeight = 32;

    private static readonly SKColor Background = new(0x26, 0x34, 0x5F);

    /// <summary>Adds rows to all lists, because only code fills them in the game.</summary>
    public static void AddSampleRows(Node node, int rows)
    {
        if (node is List { DefaultItem: not "", ItemCount: 0 } list)
        {
            // The game's renderers need real data.
            list.ItemRenderer = null;
            list.ItemProvider = null;
            list.ItemCount = rows;
        }
        foreach (Node child in node.Children) AddSampleRows(child, rows);
    }

    /// <summary>Draws components that have been added to the root.</summary>
    /// <param name="scale">Pixels per canvas unit.</param>
    public static SKImage Draw(IReadOnlyList<Component> components, float scale)
    {
        List<SKRect> places = Arrange(components, out float width, out float height);
        var size = new SKImageInfo((int)MathF.Ceiling(width * scale), (int)MathF.Ceiling(height * scale));
        using SKSurface surface = SKSurface.Create(size);
        SKCanvas canvas = surface.Canvas;
        canvas.Clear(Background);
        canvas.Scale(scale);
        Sprites.BeginFrame(canvas);
        for (int i = 0; i < components.Count; i++)
        {
            canvas.Save();
            canvas.Translate(places[i].Left, places[i].Top);
            components[i].DrawAtOrigin(canvas);
            canvas.Translate(0, -TitleHeight);
            var title = new Text { PlainText = components[i].Name, LookName = "small" };
            App.Current.Root.Add(title);
            title.DrawAtOrigin(canvas);
            title.Dispose();
            canvas.Restore();
        }
        return surface.Snapshot();
    }

    private static List<SKRect> Arrange(IReadOnlyList<Component> components, out float width, out float height)
    {
        var places = new List<SKRect>();
        float area = components.Sum(component => (component.Width + Gap) * (component.Height + Gap + TitleHeight));
        float widest = MathF.Sqrt(area) * 1.2f;
        float x = Gap, y = Gap + TitleHeight, line = 0;
        width = height = 0;
        foreach (Component component in components)
        {
            if (x > Gap && x + component.Width + Gap > widest)
            {
                (x, y) = (Gap, y + line + Gap + TitleHeight);
                line = 0;
            }
            places.Add(SKRect.Create(x, y, component.Width, component.Height));
            x += Math.Max(component.Width, component.Name.Length * 11) + Gap;
            line = Math.Max(line, component.Height);
            width = Math.Max(width, x);
            height = y + line + Gap;
        }
        return places;
    }
}
