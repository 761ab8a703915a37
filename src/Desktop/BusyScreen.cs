using VelkGame.Engine;

namespace VelkGame.Desktop;

/// <summary>
/// Shows more content than any screen of the game, for the benchmark: a background, 300 pictures, 100 texts and 60 panels. Every
/// third picture, text and panel keeps moving.
/// </summary>
internal sealed class BusyScreen : Node
{
    private const int PictureCount = 300, TextCount = 100, PanelCount = 60;

    private readonly List<Node> _moving = [];

    public BusyScreen()
    {
        SetSize(App.CanvasWidth, App.CanvasHeight);
        Add(new Image { Picture = Pictures.Get("loading"), Width = Width, Height = Height });

        for (int i = 0; i < PanelCount; i++)
        {
            var panel = new Node { Style = Theme.Get("panel"), Width = 112, Height = 88 };
            AddToGrid(panel, i, PanelCount, columns: 6);
        }

        string[] names = [.. Pictures.Names.Where(name => name.StartsWith("icon-"))];
        for (int i = 0; i < PictureCount; i++)
        {
            var picture = new Image { Picture = Pictures.Get(names[i % names.Length]), Width = 48, Height = 48 };
            AddToGrid(picture, i, PictureCount, columns: 15);
        }

        for (int i = 0; i < TextCount; i++)
        {
            var text = new Text { Width = 140, Height = 30, PlainText = $"Level {i * 37}" };
            AddToGrid(text, i, TextCount, columns: 5);
        }
    }

    protected override void OnUpdate(float seconds)
    {
        float time = (float)App.Current.Clock.FrameTime;
        for (int i = 0; i < _moving.Count; i++) _moving[i].OffsetX = 20 * MathF.Sin(time * 2 + i);
    }

    /// <summary>Adds a node to a grid that fills the screen. The nodes are placed row by row.</summary>
    private void AddToGrid(Node node, int index, int count, int columns)
    {
        const int margin = 10;
        int rows = (int)Math.Ceiling((double)count / columns);
        (int row, int column) = Math.DivRem(index, columns);
        float x = margin + column * (Width - 2 * margin) / columns;
        float y = margin + row * (Height - 2 * margin) / rows;
        node.SetPosition(x, y);
        Add(node);

        bool isMoving = index % 3 == 0;
        if (isMoving) _moving.Add(node);
    }
}
