namespace VelkGame;

/// <summary>
/// A resource building for scenes that control their buildings themselves. It tilts less in the lower half of the screen.
/// </summary>
public sealed class ResourcesBuildingItem : BasicBuildingItem
{
    public ResourcesBuildingItem(BuildingData building, AreaItem area)
        : base(building, area) => Add(new CityBuildingRotate(area, Sprite, GetTilt));

    /// <summary>Height on the screen, from 0 to 1, above which the building is tilted by <see cref="OriginalAngle"/>.</summary>
    public float RatedValue { get; set; } = 0.5f;

    public float OriginalAngle { get; set; } = -30;

    /// <summary>Minimum tilt, in degrees.</summary>
    public float FixedAngle { get; set; } = -10;

    public void StartIncrease() => SetBoostEffectRunning(true);

    public void IncreaseFinish() => SetBoostEffectRunning(false);

    public void CollectAnim() => PlayEffect(ComDef.FX_CollectResources, default);

    public void OnClickCollect() => PlayerContext.Instance.cityModel.OnClickCollect(m_Data);

    private float GetTilt(float height) =>
        height >= RatedValue ? OriginalAngle : Math.Min(FixedAngle, OriginalAngle * height / RatedValue);
}
