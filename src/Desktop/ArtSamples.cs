/*
 * Turns names into framed samples of pictures, boxes, figures and effects. CreateSamples chooses
 * the kind, a method for that kind builds and sizes the content, and CreateFrame wraps it in a
 * named component and attaches it to the root of the current App, which must therefore exist
 * before Create is called.
 */
using VelkGame.Engine;

namespace VelkGame.Desktop;

/// <summary>
/// Creates components that show samples of the game's art. A name selects a single picture, or all art of one kind: "pictures",
/// "boxes", "figures" or "effects".
/// </summary>
internal static class ArtSamples
{
    /// <summary>
    /// The spread runs the lazy queries to the end, so all frames are attached to the root, in the
    /// order of the names, by the time this returns.
    /// </summary>
    public static List<Component> Create(IEnumerable<string> names) => [.. names.SelectMany(CreateSamples)];

    /// <summary>
    /// A name that isn't one of the four kinds is taken as a picture's name, so a single box,
    /// figure or effect can't be selected.
    /// </summary>
    private static IEnumerable<Component> CreateSamples(string name) => name switch
    {
        "pictures" => Pictures.Names.Where(drawing => !drawing.StartsWith("part-")).Select(CreatePicture),
        "boxes" => Theme.StyleNames.Select(CreateBox),
        "figures" => Figure.Names.Select(CreateFigure),
        "effects" => Effect.Names.Select(CreateEffect),
        _ => [CreatePicture(name)]
    };

    private static Component CreatePicture(string name)
    {
        const float maxSize = 200;
        Picture picture = Pictures.Get(name);
        // Shrinks large pictures to fit but never enlarges small ones: 400 × 100 becomes 200 × 50,
        // while 100 × 50 stays as it is.
        float scale = Math.Min(1, maxSize / Math.Max(picture.Width, picture.Height));
        return CreateFrame(name, new Image { Picture = picture, Width = picture.Width * scale, Height = picture.Height * scale });
    }

    private static Component CreateBox(string name)
    {
        Style style = Theme.Get(name);
        // Styles without a height of their own get 120. The width below is at least 160, and
        // taller boxes become square.
        float height = style.Height > 0 ? style.Height : 120;
        return CreateFrame(name, new Node { Style = style, Width = Math.Max(height, 160), Height = height });
    }

    private static Component CreateFigure(string name)
    {
        // A figure's position is where its feet are.
        const float feetY = 264;
        var figure = new Figure(name);
        figure.SetPosition(figure.Width / 2, feetY);
        return CreateFrame(name, figure);
    }

    private static Component CreateEffect(string name)
    {
        var effect = new Effect(name) { X = 120, Y = 120 };
        Component frame = CreateFrame(name, effect);
        // Replaces the size that CreateFrame took from the effect, so that the effect's position
        // at 120, 120 is the middle of the frame.
        frame.SetSize(240, 240);
        return frame;
    }

    private static Component CreateFrame(string name, Node content)
    {
        var frame = new Component { Name = name };
        frame.SetSize(content.Width, content.Height);
        frame.Add(content);
        App.Current.Root.Add(frame);
        return frame;
    }
}
