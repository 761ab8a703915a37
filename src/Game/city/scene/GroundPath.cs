using System.Numerics;

namespace VelkGame;

/// <summary>A path along the ground from point to point.</summary>
public sealed class GroundPath
{
    private readonly Vector2[] _points;
    private readonly float[] _distances;

    /// <param name="points">The points of the path, as x and z.</param>
    public GroundPath(float[][] points)
    {
        _points = [.. points.Select(point => new Vector2(point[0], point[1]))];
        _distances = new float[_points.Length];
        for (int i = 1; i < _points.Length; i++)
            _distances[i] = _distances[i - 1] + Vector2.Distance(_points[i - 1], _points[i]);
    }

    public float Length => _distances[^1];

    /// <summary>
    /// Returns the point at the given distance from the start of the path. A distance outside the path gives the nearest end.
    /// </summary>
    public Vector3 GetPoint(float distance)
    {
        int next = 1;
        while (next < _points.Length - 1 && _distances[next] < distance)
            next++;

        int previous = next - 1;
        float progress = (distance - _distances[previous]) / (_distances[next] - _distances[previous]);
        Vector2 point = Vector2.Lerp(_points[previous], _points[next], Math.Clamp(progress, 0, 1));
        return new Vector3(point.X, 0, point.Y);
    }
}
