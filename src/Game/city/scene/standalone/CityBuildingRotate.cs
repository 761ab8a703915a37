namespace VelkGame;

/// <summary>
/// Tilts an object depending on its position on the screen. Only needed for objects whose tilt changes, because pictures are
/// already painted with the default tilt.
/// </summary>
/// <param name="getTilt">Returns the tilt in degrees for a height on the screen, from 0 at the bottom to 1 at the top.</param>
public sealed class CityBuildingRotate(AreaItem plot, CityObject item, Func<float, float>? getTilt = null) : Node
{
    private const float CameraPitch = 65, DefaultTilt = -20;

    protected override void OnUpdate(float seconds)
    {
        float x = plot.X / App.CanvasWidth;
        float height = 1 - plot.Y / App.CanvasHeight;
        if (x is < -0.2f or > 1.2f || height is < 0.2f or > 1.2f) return;

        float tilt = getTilt == null ? DefaultTilt : getTilt(height);
        item.HeightScale = GetVisibleHeight(tilt) / GetVisibleHeight(DefaultTilt);
    }

    private static float GetVisibleHeight(float tilt) => MathF.Cos((CameraPitch + tilt) * MathF.PI / 180);
}
