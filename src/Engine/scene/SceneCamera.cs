using System.Numerics;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// Projects a world, with x to the right, y up and z away from the viewer, onto the canvas. The camera can look down but doesn't
/// turn, so billboards only need to be scaled.
/// </summary>
public sealed class SceneCamera
{
    private readonly float _sin, _cos, _focal;

    /// <param name="pitch">Downward angle, in degrees.</param>
    /// <param name="fieldOfView">Vertical field of view, in degrees.</param>
    public SceneCamera(float pitch, float fieldOfView)
    {
        (_sin, _cos) = MathF.SinCos(pitch * MathF.PI / 180);
        _focal = App.CanvasHeight / 2f / MathF.Tan(fieldOfView * MathF.PI / 360);
    }

    public Vector3 Position { get; set; }

    /// <summary>Returns a point's distance along the viewing direction; 0 or less if it's behind the camera.</summary>
    public float GetDepth(Vector3 point) => (point.Z - Position.Z) * _cos - (point.Y - Position.Y) * _sin;

    /// <summary>Returns the scale of objects at a point in the world, in canvas units per world unit.</summary>
    public float ScaleAt(Vector3 point) => _focal / GetDepth(point);

    public Vector2 ToCanvas(Vector3 point)
    {
        Vector3 offset = point - Position;
        float up = offset.Y * _cos + offset.Z * _sin;
        float scale = ScaleAt(point);
        return new Vector2(App.CanvasWidth / 2f + offset.X * scale, App.CanvasHeight / 2f - up * scale);
    }

    /// <summary>Returns the ground point (y = 0) at a canvas position. The camera must be looking down.</summary>
    public Vector3 ToGround(Vector2 canvasPoint)
    {
        Vector2 view = ToView(canvasPoint);
        float distance = Position.Y / (_sin - view.Y * _cos);
        return new Vector3(Position.X + view.X * distance, 0, Position.Z + distance * (_cos + view.Y * _sin));
    }

    /// <summary>Returns the world point at a canvas position and depth.</summary>
    public Vector3 ToWorldAtDepth(Vector2 canvasPoint, float depth)
    {
        Vector2 view = ToView(canvasPoint) * depth;
        return Position + new Vector3(view.X, view.Y * _cos - depth * _sin, view.Y * _sin + depth * _cos);
    }

    /// <summary>Returns the matrix that projects a picture on the ground onto the canvas.</summary>
    /// <param name="corner">World position of the picture's top left (far left) corner.</param>
    /// <param name="pixelsPerUnit">Picture pixels per world unit.</param>
    public SKMatrix GetGroundMatrix(Vector3 corner, float pixelsPerUnit)
    {
        float unit = 1 / pixelsPerUnit;
        float x = corner.X - Position.X, z = corner.Z - Position.Z;
        float cameraHeight = Position.Y;
        float middleX = App.CanvasWidth / 2f, middleY = App.CanvasHeight / 2f;

        // On the ground, x, y and depth are linear in the picture's coordinates, so a perspective matrix is exact.
        // Distance of the picture's corner from the camera, and how much it changes with each row.
        float depth = z * _cos + cameraHeight * _sin;
        float depthPerRow = -unit * _cos;
        float up = z * _sin - cameraHeight * _cos;
        // Skia calculates the depth from the last two values, and divides the position by it.
        return new SKMatrix
        {
            ScaleX = _focal * unit,
            SkewX = middleX * depthPerRow,
            TransX = _focal * x + middleX * depth,
            ScaleY = middleY * depthPerRow + _focal * unit * _sin,
            TransY = middleY * depth - _focal * up,
            Persp1 = depthPerRow,
            Persp2 = depth
        };
    }

    private Vector2 ToView(Vector2 canvasPoint) =>
        new((canvasPoint.X - App.CanvasWidth / 2f) / _focal, (App.CanvasHeight / 2f - canvasPoint.Y) / _focal);
}
