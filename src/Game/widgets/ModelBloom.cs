using SkiaSharp;

namespace VelkGame;

/// <summary>
/// A glow around another node. Add it behind that node, to the same parent. It isn't drawn at low graphics quality.
/// </summary>
public sealed class ModelBloom : Node
{
    private const float Room = 40;

    private readonly Node _model;
    private readonly SKPaint _light = new();

    public ModelBloom(Node model, SKColor color, float blurSize = 6)
    {
        _model = model;
        _light.ImageFilter = SKImageFilter.CreateDropShadowOnly(0, 0, blurSize, blurSize, color);
        Touchable = false;
    }

    protected override void OnDraw(SKCanvas canvas)
    {
        if (QualityUtil.QualityLevel == QualityLevel.Low) return;
        canvas.SaveLayer(new SKRect(-Room, -Room, _model.Width + Room, _model.Height + Room), _light);
        _model.DrawAtOrigin(canvas);
        canvas.Restore();
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        _light.ImageFilter?.Dispose();
        _light.Dispose();
    }
}
