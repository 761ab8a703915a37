using System.Numerics;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>A trail of light behind a moving node. It can be added to the tree in front of the node or behind it.</summary>
public sealed class Trail : Node
{
    private const int MaxPoints = 18;

    private static readonly SKPaint Paint = new() { IsAntialias = true, IsStroke = true, StrokeCap = SKStrokeCap.Round };

    private readonly Node _node;
    private readonly (float Time, SKColor Color)[] _colors;
    private readonly Vector2[] _points = new Vector2[MaxPoints];
    private float _secondsSinceLastPoint;
    private int _count;

    /// <param name="node">The node to follow.</param>
    /// <param name="colors">Colors along the trail, from 0 at the node to 1 at the end.</param>
    public Trail(Node node, params (float Time, SKColor Color)[] colors)
    {
        _node = node;
        _colors = colors;
        Touchable = false;
        SetSize(App.CanvasWidth, App.CanvasHeight);
    }

    /// <summary>Width of the trail at the node. Toward its other end, the trail gets thinner.</summary>
    public float Thickness { get; set; } = 16;

    /// <summary>Seconds until each part of the trail has faded out.</summary>
    public float Seconds { get; set; } = .3f;

    protected override void OnUpdate(float seconds)
    {
        (float x, float y) = _node.LocalToNode(this, _node.Width / 2, _node.Height / 2);
        _secondsSinceLastPoint += seconds;
        // Add a new point at regular intervals. In between, the newest point moves with the node.
        if (_count == 0 || _secondsSinceLastPoint >= Seconds / MaxPoints)
        {
            _secondsSinceLastPoint = 0;
            Array.Copy(_points, 0, _points, 1, MaxPoints - 1);
            _count = Math.Min(_count + 1, MaxPoints);
        }
        _points[0] = new Vector2(x, y);
    }

    protected override void OnDraw(SKCanvas canvas)
    {
        for (int i = _count - 1; i > 0; i--)
        {
            // 0 at the node, 1 at the end of the trail
            float position = (float)i / MaxPoints;
            SKColor color = GetColor(position);
            Paint.Color = color.WithAlpha((byte)(color.Alpha * (1 - position) * DrawnLook.Alpha));
            Paint.StrokeWidth = Thickness * (1 - position);
            canvas.DrawLine(_points[i].X, _points[i].Y, _points[i - 1].X, _points[i - 1].Y, Paint);
        }
    }

    private SKColor GetColor(float position)
    {
        for (int i = 1; i < _colors.Length; i++)
        {
            (float start, SKColor startColor) = _colors[i - 1];
            (float end, SKColor endColor) = _colors[i];
            if (position >= end) continue;

            float progress = Math.Clamp((position - start) / (end - start), 0, 1);
            return Tween.Lerp(startColor, endColor, progress);
        }
        return _colors.Length == 0 ? SKColors.White : _colors[^1].Color;
    }
}
