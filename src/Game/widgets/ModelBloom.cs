using SkiaSharp;

namespace VelkGame;

/// <summary>
/// A glow around another node. Add it to the same parent, behind that node. It isn't drawn at low graphics quality.
/// </summary>
public sealed class ModelBloom : Node
{
    private const float Padding = 40;

    private readonly Node _model;
    private readonly SKPaint _glow = new();

    public ModelBloom(Node model, SKColor color, float blurSize = 6)
    {
        _model = model;
        _glow.ImageFilter = SKImageFilter.CreateDropShadowOnly(0, 0, blurSize, blurSize, color);
        Touchable = false;
    }

    protected override void OnDraw(SKCanvas canvas)
    {
        if (QualityUtil.QualityLevel == QualityLevel.Low) return;
        canvas.SaveLayer(new SKRect(-Padding, -Padding, _model.Width + Padding, _model.Height + Padding), _glow);
        _model.DrawAtOrigin(canvas);
        canvas.Restore();
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        _glow.ImageFilter?.Dispose();
        _glow.Dispose();
    }
}
