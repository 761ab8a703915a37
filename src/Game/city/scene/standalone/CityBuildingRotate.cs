namespace VelkGame;

/// <summary>
/// Holds what stands on a plot tilted back while it is near the view. Pictures are painted at the usual tilt, so only a thing
/// whose tilt changes needs this.
/// </summary>
/// <param name="tiltAt">The tilt by the height on the screen, which is 0 at the bottom and 1 at the top.</param>
public sealed class CityBuildingRotate(AreaItem plot, CityObject thing, Func<float, float>? tiltAt = null) : Node
{
    private const float CameraPitch = 65, Usual = -20;

    protected override void OnUpdate(float seconds)
    {
        float x = plot.X / App.CanvasWidth, height = 1 - plot.Y / App.CanvasHeight;
        if (x is < -0.2f or > 1.2f || height is < 0.2f or > 1.2f) return;
        thing.Tallness = SeenHeight(tiltAt?.Invoke(height) ?? Usual) / SeenHeight(Usual);
    }

    private static float SeenHeight(float tilt) => MathF.Cos((CameraPitch + tilt) * MathF.PI / 180);
}
