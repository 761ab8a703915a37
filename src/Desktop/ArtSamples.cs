using VelkGame.Engine;

namespace VelkGame.Desktop;

/// <summary>
/// Creates components that show the game's art: "pictures", "boxes", "figures", "effects", or single pictures by name.
/// </summary>
internal static class ArtSamples
{
    public static List<Component> Make(IEnumerable<string> names) => [.. names.SelectMany(Kind)];

    private static IEnumerable<Component> Kind(string name) => name switch
    {
        "pictures" => Pictures.Names.Where(drawing => !drawing.StartsWith("part-")).Select(OfPicture),
        "boxes" => Theme.StyleNames.Select(OfBox),
        "figures" => Figure.Names.Select(OfFigure),
        "effects" => Effect.Names.Select(OfEffect),
        _ => [OfPicture(name)]
    };

    private static Component OfPicture(string name)
    {
        Picture picture = Pictures.Get(name);
        float scale = Math.Min(1, 200 / Math.Max(picture.Width, picture.Height));
        return Frame(name, new Image { Picture = picture, Width = picture.Width * scale, Height = picture.Height * scale });
    }

    private static Component OfBox(string name)
    {
        Style style = Theme.Get(name);
        float height = style.Height > 0 ? style.Height : 120;
        return Frame(name, new Node { Style = style, Width = Math.Max(height, 160), Height = height });
    }

    private static Component OfFigure(string name)
    {
        var figure = new Figure(name);
        figure.SetPosition(figure.Width / 2, 264);
        return Frame(name, figure);
    }

    private static Component OfEffect(string name)
    {
        var effect = new Effect(name) { X = 120, Y = 120 };
        Component frame = Frame(name, effect);
        frame.SetSize(240, 240);
        return frame;
    }

    private static Component Frame(string name, Node content)
    {
        var frame = new Component { Name = name };
        frame.SetSize(content.Width, content.Height);
        frame.Add(content);
        App.Current.Root.Add(frame);
        return frame;
    }
}
