/*
 * Lays out 1,200 icons in a grid whose columns swing sideways, once as separate nodes and once as
 * one atlas draw. Crowd adds an Image node for each icon and moves these nodes in every update.
 * BatchedCrowd copies the icons into one sheet in its constructor and computes the positions while
 * drawing. Both take names, count, size and positions from Crowd's static members, so a change
 * there affects both alike.
 */
using SkiaSharp;
using VelkGame.Engine;

namespace VelkGame.Desktop;

/// <summary>Shows 1,200 small pictures that keep moving, for the benchmark.</summary>
internal sealed class Crowd : Node
{
    public const int Count = 1200, PictureSize = 48;

    public Crowd()
    {
        string[] names = [.. PictureNames];
        for (int i = 0; i < Count; i++)
            Add(new Image { Picture = Pictures.Get(names[i % names.Length]), Width = PictureSize, Height = PictureSize });
    }

    public static IEnumerable<string> PictureNames => Pictures.Names.Where(name => name.StartsWith("icon-")).Take(100);

    /// <summary>
    /// Computes the position from the index and frame time alone. For example, index 31 is in
    /// column 1 of row 1, so x is 24 plus a swing of up to 20 either way, and y is 32.
    /// </summary>
    public static (float X, float Y) GetPosition(int i)
    {
        const int columns = 30, columnWidth = 24, rowHeight = 32;
        float time = (float)App.Current.Clock.FrameTime;
        float swing = 20 * MathF.Sin(time * 2 + i);
        return (i % columns * columnWidth + swing, i / columns * rowHeight);
    }

    protected override void OnUpdate(float seconds)
    {
        for (int i = 0; i < Count; i++)
        {
            (float x, float y) = GetPosition(i);
            // Relies on the constructor having added the pictures first and in index order.
            Children[i].SetPosition(x, y);
        }
    }
}

/// <summary>
/// Shows the same pictures as <see cref="Crowd"/>, but draws all of them with a single call. On a graphics card, that's the
/// fastest way possible.
/// </summary>
internal sealed class BatchedCrowd : Node
{
    private const int Columns = 10;

    private readonly SKImage _sheet;
    private readonly SKRect[] _areas = new SKRect[Crowd.Count];
    private readonly SKRotationScaleMatrix[] _positions = new SKRotationScaleMatrix[Crowd.Count];
    private readonly SKPaint _paint = new();

    public BatchedCrowd()
    {
        string[] names = [.. Crowd.PictureNames];
        // Ten columns and ten rows hold 100 pictures, which is the limit set by PictureNames.
        const int sheetSize = Columns * Crowd.PictureSize;
        using SKSurface surface = SKSurface.Create(new SKImageInfo(sheetSize, sheetSize));
        for (int i = 0; i < names.Length; i++) Pictures.Get(names[i]).Draw(surface.Canvas, GetArea(i));
        _sheet = surface.Snapshot();

        for (int i = 0; i < Crowd.Count; i++) _areas[i] = GetArea(i % names.Length);
    }

    protected override void OnDraw(SKCanvas canvas)
    {
        for (int i = 0; i < Crowd.Count; i++)
        {
            (float x, float y) = Crowd.GetPosition(i);
            _positions[i] = SKRotationScaleMatrix.CreateTranslation(x, y);
        }
        canvas.DrawAtlas(_sheet, _areas, _positions, SKSamplingOptions.Default, _paint);
    }

    protected override void OnDispose()
    {
        _sheet.Dispose();
        _paint.Dispose();
    }

    /// <summary>
    /// Cells are filled row by row: index 37 is in column 7 of row 3, so its area starts at 336,
    /// 144.
    /// </summary>
    private static SKRect GetArea(int i) =>
        SKRect.Create(i % Columns * Crowd.PictureSize, i / Columns * Crowd.PictureSize, Crowd.PictureSize, Crowd.PictureSize);
}
