using System.Numerics;
using SkiaSharp;

namespace VelkGame;

/// <summary>A building's picture on its plot, and the effects around it.</summary>
public abstract class BuildingOnPlot : Node
{
    private const float OffsetScale = 1.2f;

    private readonly Dictionary<string, (Effect Effect, Vector3 Offset)> _effects = [];

    protected BuildingOnPlot(BuildingData building, AreaItem area)
    {
        Name = building.m_BuildingType.ToString();
        m_Data = building;
        Area = area;
        Sprite = area.AddBuilding("plot");
        area.Add(this);
    }

    public BuildingData m_Data { get; }
    public AreaItem Area { get; private set; }
    public Vector3 GroundCenter => Area.GroundCenter;

    protected BuildingSprite Sprite { get; private set; }

    /// <summary>Name of the picture for the building's current level.</summary>
    protected string Facade => m_Data.m_CurrLevelConfig?.Facade is { Length: > 0 } facade ? facade : m_Data.m_BuildingIcon;

    /// <summary>Position of the construction effect, relative to the building.</summary>
    protected Vector3 WorkEffectOffset => CityUtil.GetFireFXPosScaleByType(m_Data.m_BuildingType)[0];

    private float EffectScale => Width / 230;

    /// <summary>Plays an effect once.</summary>
    public void PlayEffect(string effect, Vector3 offset)
    {
        Vector2 position = GetEffectPosition(offset);
        Effect.Show(this, effect, position.X, position.Y, EffectScale);
    }

    protected void MoveToPlot(AreaItem area)
    {
        Area.RemoveObject(Sprite);
        Area = area;
        Sprite = area.AddBuilding("plot");
        area.Add(this);
    }

    protected void SetWorkEffectRunning(bool isRunning) => SetEffectRunning(ComDef.FX_InBuilding2, isRunning, WorkEffectOffset);

    protected void SetBoostEffectRunning(bool isRunning) =>
        SetEffectRunning(ComDef.FX_InIncreaseing, isRunning, CityUtil.GetIncreasingFXPosScaleByType(m_Data.m_BuildingType)[0]);

    /// <summary>Starts or stops a looping effect.</summary>
    protected void SetEffectRunning(string name, bool isRunning, Vector3 offset)
    {
        if (Effect.IsNone(name) || isRunning == _effects.ContainsKey(name)) return;

        if (isRunning)
        {
            var effect = new Effect(name);
            _effects[name] = (effect, offset);
            Add(effect);
        }
        else
        {
            // The effect fades out before it disappears.
            Effect effect = _effects[name].Effect;
            effect.RemovesItself = true;
            effect.Stop();
            _effects.Remove(name);
        }
    }

    protected override void OnUpdate(float seconds)
    {
        SKRect bounds = Area.GetBounds(Sprite);
        SetPosition(bounds.Left, bounds.Top);
        SetSize(bounds.Width, bounds.Height);

        foreach ((Effect effect, Vector3 offset) in _effects.Values)
        {
            Vector2 position = GetEffectPosition(offset);
            effect.SetPosition(position.X, position.Y);
            effect.SetScale(EffectScale, EffectScale);
        }
    }

    // Only an ellipse accepts taps, because the corners of the picture are mostly empty.
    protected override bool AcceptsTouch(float x, float y)
    {
        const float radiusX = 0.42f, radiusY = 0.45f;
        float fromCenterX = x / Width - 0.5f;
        float fromCenterY = y / Height - 0.55f;
        return fromCenterX * fromCenterX / (radiusX * radiusX) + fromCenterY * fromCenterY / (radiusY * radiusY) < 1;
    }

    protected override void OnDispose() => Area.RemoveObject(Sprite);

    /// <summary>
    /// Converts an offset in the world to a position relative to the top left corner of the building's picture.
    /// </summary>
    private Vector2 GetEffectPosition(Vector3 offset)
    {
        float scale = OffsetScale * Area.CanvasScale;
        float up = offset.Y * AreaItem.HeightRatio + offset.Z * AreaItem.DepthRatio;
        return new Vector2(offset.X * scale - X, -up * scale - Y);
    }
}
