using System.Numerics;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// Looks at a world with x to the right, y up and z away, and tells where things stand on the canvas. It may look down but
/// never turns, so whatever stands parallel to the canvas is drawn exactly by a scale.
/// </summary>
public sealed class SceneCamera
{
    private readonly float _sin, _cos, _focal;

    /// <param name="pitch">How far it looks down, in degrees.</param>
    /// <param name="fieldOfView">From the upper to the lower edge of the canvas, in degrees.</param>
    public SceneCamera(float pitch, float fieldOfView)
    {
        (_sin, _cos) = MathF.SinCos(pitch * MathF.PI / 180);
        _focal = App.CanvasHeight / 2f / MathF.Tan(fieldOfView * MathF.PI / 360);
    }

    public Vector3 Position { get; set; }

    /// <summary>Distance of a point along the view; things at or below 0 are behind the camera.</summary>
    public float Depth(Vector3 point) => (point.Z - Position.Z) * _cos - (point.Y - Position.Y) * _sin;

    /// <summary>Canvas units for one unit of the world at this point.</summary>
    public float UnitsAt(Vector3 point) => _focal / Depth(point);

    public Vector2 ToCanvas(Vector3 point)
    {
        Vector3 way = point - Position;
        float scale = UnitsAt(point);
        return new Vector2(App.CanvasWidth / 2f + way.X * scale, App.CanvasHeight / 2f - (way.Y * _cos + way.Z * _sin) * scale);
    }

    /// <summary>The point of the ground (y = 0) under a point of the canvas. The camera must look down on it.</summary>
    public Vector3 ToGround(Vector2 canvasPoint)
    {
        Vector2 view = ToView(canvasPoint);
        float distance = Position.Y / (_sin - view.Y * _cos);
        return new Vector3(Position.X + view.X * distance, 0, Position.Z + distance * (_cos + view.Y * _sin));
    }

    /// <summary>The point under a point of the canvas at a depth; for maps that face the camera.</summary>
    public Vector3 AtDepth(Vector2 canvasPoint, float depth)
    {
        Vector2 view = ToView(canvasPoint) * depth;
        return Position + new Vector3(view.X, view.Y * _cos - depth * _sin, view.Y * _sin + depth * _cos);
    }

    /// <summary>Draws a picture that lies on the ground: from its points to the canvas.</summary>
    /// <param name="corner">Where the picture's upper left (far left) corner lies.</param>
    /// <param name="pixelsPerUnit">Of the picture, for one unit of the world.</param>
    public SKMatrix GroundMatrix(Vector3 corner, float pixelsPerUnit)
    {
        // For ground points all three of x, y and depth are linear, which is just what a perspective matrix holds.
        float unit = 1 / pixelsPerUnit, x = corner.X - Position.X, z = corner.Z - Position.Z, h = Position.Y;
        float middleX = App.CanvasWidth / 2f, middleY = App.CanvasHeight / 2f;
        float depthByY = -unit * _cos, depth = z * _cos + h * _sin;
        return new SKMatrix(
            _focal * unit, middleX * depthByY, _focal * x + middleX * depth,
            0, middleY * depthByY + _focal * unit * _sin, middleY * depth - _focal * (z * _sin - h * _cos),
            0, depthByY, depth);
    }

    private Vector2 ToView(Vector2 canvasPoint) =>
        new((canvasPoint.X - App.CanvasWidth / 2f) / _focal, (App.CanvasHeight / 2f - canvasPoint.Y) / _focal);
}
