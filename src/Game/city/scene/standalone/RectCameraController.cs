using System.Numerics;

namespace VelkGame;

/// <summary>Keeps the view of a flat map within its borders.</summary>
public sealed class RectCameraController(CameraTouchInfo touchInfo, SceneCamera camera) : ICameraController(touchInfo, camera)
{
    public override Vector3 validCameraPos(Vector3 position)
    {
        position = base.validCameraPos(position);

        // Distance from the center of the view to its corner at the new depth.
        Vector3 toCorner = (ToWorld(default) - Camera.Position) * (position.Z / Camera.Position.Z);
        float halfWidth = MathF.Abs(toCorner.X);
        float halfHeight = MathF.Abs(toCorner.Y);

        CameraTouchInfo.Border border = TouchInfo.border;
        // Don't use Math.Clamp, which throws an exception if the map is smaller than the view.
        return position with
        {
            X = Math.Min(Math.Max(position.X, border.left + halfWidth), border.right - halfWidth),
            Y = Math.Min(Math.Max(position.Y, border.bottom + halfHeight), border.top - halfHeight),
        };
    }
}
