using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>A panel on top of the screens. A modal window dims and blocks everything below it.</summary>
public class Window : Component
{
    private static readonly SKPaint Dim = new();

    private Component? _content;
    private float _dimProgress;

    public Window()
    {
        SetSize(App.CanvasWidth, App.CanvasHeight);
        Hollow = true;
    }

    /// <summary>The content of the window. It's centered if it's smaller than the canvas.</summary>
    public Component? Content
    {
        get => _content;
        set
        {
            if (_content == value) return;
            if (_content != null) Remove(_content);
            _content = value;
            if (value == null) return;
            Add(value);
            value.Center();
        }
    }

    public bool Modal { get; set; }

    /// <summary>Whether showing and hiding the window is animated. Modal windows always are.</summary>
    public bool IsAnimated { get; set; }

    /// <summary>Color that dims everything below a modal window.</summary>
    public SKColor DimColor { get; set; } = new(0x0D, 0x11, 0x26, 173);
    public bool IsShowing => Parent != null;

    /// <summary>Shows the window above others with the same sorting order.</summary>
    public void Show()
    {
        if (IsShowing)
        {
            BringToFront();
            return;
        }

        App.Current.Root.Add(this);
        _dimProgress = 0;
        Tween.Run(0.15, progress => _dimProgress = progress).OwnedBy(Scope);
        if ((Modal || IsAnimated) && _content is { } content) Motion.ZoomIn(content);
    }

    /// <summary>Hides the window. If it's animated, a snapshot of it remains and fades out.</summary>
    public void Hide()
    {
        if (!IsShowing) return;
        if ((Modal || IsAnimated) && VisibleInTree) Motion.FadeOut(this);
        RemoveFromParent();
    }

    protected override bool AcceptsTouch(float x, float y) => Modal || base.AcceptsTouch(x, y);

    protected override void OnDraw(SKCanvas canvas)
    {
        base.OnDraw(canvas);
        if (!Modal) return;
        Dim.Color = DimColor.WithAlpha((byte)(DimColor.Alpha * _dimProgress * DrawnLook.Alpha));
        canvas.DrawRect(0, 0, Width, Height, Dim);
    }
}
