/*
 * Fills the canvas with three overlapping grids of panels, pictures and texts, and swings some of
 * their nodes sideways. The constructor sets the size first, because the background and AddToGrid
 * read it. AddToGrid also collects the nodes that OnUpdate moves.
 */
using VelkGame.Engine;

namespace VelkGame.Desktop;

/// <summary>
/// A screen with more content than any in the game: a background, 300 pictures, 100 texts and 60 panels. A third of them keeps
/// moving.
/// </summary>
internal sealed class FullScreen : Node
{
    private const int PictureCount = 300, TextCount = 100, PanelCount = 60;

    private readonly List<Node> _moving = [];

    public FullScreen()
    {
        SetSize(App.CanvasWidth, App.CanvasHeight);
        Add(new Image { Picture = Pictures.Get("loading"), Width = Width, Height = Height });
        string[] names = [.. Pictures.Names.Where(name => name.StartsWith("icon-"))];
        for (int i = 0; i < PanelCount; i++)
            AddToGrid(new Node { Style = Theme.Get("panel"), Width = 112, Height = 88 }, i, PanelCount, 6);
        for (int i = 0; i < PictureCount; i++)
            AddToGrid(new Image { Picture = Pictures.Get(names[i % names.Length]), Width = 48, Height = 48 }, i, PictureCount, 15);
        for (int i = 0; i < TextCount; i++)
            AddToGrid(new Text { Width = 140, Height = 30, PlainText = $"Level {i * 37}" }, i, TextCount, 5);
    }

    protected override void OnUpdate(float seconds)
    {
        float time = (float)App.Current.Clock.FrameTime;
        // The offset is set anew from the time instead of being added up, so nodes don't drift.
        // The index shifts the phase between neighbors.
        for (int i = 0; i < _moving.Count; i++) _moving[i].OffsetX = 20 * MathF.Sin(time * 2 + i);
    }

    private void AddToGrid(Node node, int index, int count, int columns)
    {
        // Rounds up, so that an incomplete last row would still get its space: 61 nodes in 6
        // columns need 11 rows.
        int rows = (count + columns - 1) / columns;
        node.SetPosition(10 + index % columns * (Width - 20) / columns, 10 + index / columns * (Height - 20) / rows);
        Add(node);
        if (index % 3 == 0) _moving.Add(node);
    }
}
