using System.Numerics;

namespace VelkGame;

/// <summary>
/// A building in the city scene, with its title and effects. Call <see cref="Refresh"/> after changing its data.
/// </summary>
public sealed class BuildingItem : BuildingOnPlot
{
    private const float UnlockEffectHeight = 12;

    private readonly BuildingDetailItem _title;
    private Tween? _blink;

    public BuildingItem(BuildingData building, AreaItem area)
        : base(building, area)
    {
        _title = new BuildingDetailItem(this);
        area.Add(_title);
        SetEffectRunning(CityUtil.GetSpecialFXNameByType(building.m_BuildingType), isRunning: true, offset: default);
        Refresh();
    }

    /// <summary>Height of the camera after it has zoomed in on the building.</summary>
    public float m_ObserveHeight => CityUtil.GetBuildingObserveHeightByType(m_Data.m_BuildingType);

    /// <summary>Whether the building is selected. A selected building blinks and shows its name.</summary>
    public bool IsSelected
    {
        get;
        set
        {
            field = value;
            Refresh();
        }
    }

    /// <summary>Position of the bubble above the roof, on the canvas.</summary>
    public Vector2 GetCollectPos => _title.BubblePosition;

    /// <summary>Vertical position of the roof, relative to the center of the plot.</summary>
    public float RoofY => Y + 0.12f * Height;

    /// <summary>Whether this is a camp or the academy, and nothing is being trained, researched or built there.</summary>
    private bool IsIdle => m_Data.m_BuildingType is
            EMBuildingType.HeroTrainingCamp or EMBuildingType.SoldierTrainingCamp or EMBuildingType.ResearchInstitute
        && m_Data is { Job: null, IsWorking: false, m_BuildingLockState: EMBuildingLockState.Unlocked };

    /// <summary>Moves the building to a different plot.</summary>
    public void SetArea(AreaItem area)
    {
        MoveToPlot(area);
        area.Add(_title);
        Refresh();
        PlayEffect(ComDef.FX_BuildingMove, WorkEffectOffset);
        Bounce();
    }

    public void Refresh()
    {
        bool isInConstruction = m_Data.m_BuildingBuildState == EMBuildingBuildState.InBuilding;
        Sprite.Show(Pictures.Get(isInConstruction ? "scaffold" : Facade));

        bool canBeUnlocked = m_Data.m_BuildingLockState == EMBuildingLockState.NeedUnlock;
        SetBlinking(IsSelected || canBeUnlocked);

        SetWorkEffectRunning(m_Data.Job != null);
        SetBoostEffectRunning(m_Data.m_IncreaseRestTime > 0);
        Vector3 idleEffectOffset = CityUtil.GetFreeFXPosScaleByType(m_Data.m_BuildingType)[0];
        SetEffectRunning(ComDef.FX_BuildingFree, IsIdle, idleEffectOffset);

        _title.Refresh();
    }

    public void ShowUpgradeFinishAnim()
    {
        PlayEffect(ComDef.FX_UpgradeFinish, WorkEffectOffset);
        SoundManager.Instance.Play2DSound("ui_building_upgrade");
        Bounce();
    }

    public void ShowUnlock()
    {
        PlayEffect("fx_UI_unlock4", new Vector3(0, 0, UnlockEffectHeight));
        SoundManager.Instance.Play2DSound("ui_building_unlocked");
    }

    public void CollectAnim()
    {
        PlayEffect(ComDef.FX_CollectResources, default);
        // The stage stays silent, because the player has just listened to a song there.
        if (m_Data.m_BuildingType == EMBuildingType.AdvBuilding) return;

        string sound = m_Data.m_BuildingType switch
        {
            EMBuildingType.Farmland => "ui_resource-food",
            EMBuildingType.Mine => "ui_resource-stone",
            EMBuildingType.Citizenhouse => "ui_resource-people",
            _ => "ui_ok",
        };
        SoundManager.Instance.Play2DSound(sound);
    }

    public void SetFlash() => _title.SetFlash();

    /// <summary>
    /// Shows the button for finishing a job for free. Until the tutorial step ends, tapping the button runs the given action
    /// instead.
    /// </summary>
    public void ShowFreeBtn(Action action, Scope tutorialStep) => _title.ShowFreeBtn(action, tutorialStep);

    public void OnClick()
    {
        if (m_Data.m_BuildingType == EMBuildingType.WorkShop)
            TipsUtil.OpenTips(m_Data.m_BuildingDesc);
        else
            PlayerContext.Instance.cityModel.OnClickBuildingItem(this);
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        _title.Dispose();
    }

    /// <summary>Starts or stops blinking.</summary>
    private void SetBlinking(bool isBlinking)
    {
        bool wasBlinking = _blink != null;
        if (isBlinking == wasBlinking) return;

        _blink?.Dispose();
        _blink = null;
        Sprite.Look = PictureLook.Plain;
        if (!isBlinking) return;

        _blink = Tween.To(from: 0, to: 0.2f, seconds: 0.7, glow => Sprite.Look = PictureLook.Plain with { Glow = glow })
            .Ease(Ease.InOutQuad).Loops(-1, LoopKind.Yoyo).OwnedBy(Scope);
    }

    private void Bounce()
    {
        var maxStretch = new Vector2(0, 0.12f);
        Tween.Punch(maxStretch, seconds: 0.6, stretch => Sprite.Stretch = 1 + stretch.Y, vibrations: 6, elasticity: 0.6f)
            .OwnedBy(Scope);
    }
}
