using System.Numerics;
using SkiaSharp;

namespace VelkGame;

/// <summary>
/// A building in the scene, with its title and its effects. It shows what its data say; whoever changes them calls
/// <see cref="Refresh"/>.
/// </summary>
public sealed class BuildingItem : Node
{
    private const float OffsetScale = 1.2f, UnlockHeight = 12;

    private readonly BuildingDetailItem _title;
    private readonly Dictionary<string, (Effect Effect, Vector3 Offset)> _effects = [];
    private AreaItem _area;
    private BuildingThing _thing;
    private Tween? _blink;

    public BuildingItem(BuildingData building, AreaItem area)
    {
        Name = building.m_BuildingType.ToString();
        m_Data = building;
        _area = area;
        _thing = area.Stand("plot");
        area.Add(this);
        _title = new BuildingDetailItem(this);
        area.Add(_title);
        Keep(CityUtil.GetSpecialFXNameByType(building.m_BuildingType), true, default);
        Refresh();
    }

    public BuildingData m_Data { get; }

    /// <summary>The height from which the camera looks at the building.</summary>
    public float m_ObserveHeight => CityUtil.GetBuildingObserveHeightByType(m_Data.m_BuildingType);

    public Vector3 Ground => _area.Ground;
    public AreaItem Area => _area;

    /// <summary>The player has tapped it last: it shows its name and blinks.</summary>
    public bool Chosen
    {
        get;
        set
        {
            field = value;
            Refresh();
        }
    }

    /// <summary>Where the bubble hangs over the roof, on the canvas.</summary>
    public Vector2 GetCollectPos => _title.BubblePlace;

    /// <summary>The top of the roof, seen from the middle of the plot.</summary>
    public float Roof => Y + 0.12f * Height;

    private bool Rests => m_Data.m_BuildingType is EMBuildingType.HeroTrainingCamp or EMBuildingType.SoldierTrainingCamp
        or EMBuildingType.ResearchInstitute && m_Data is { Job: null, m_BuildingLockState: EMBuildingLockState.Unlocked }
        && !m_Data.IsWorking;

    /// <summary>Moves the building to another plot.</summary>
    public void SetArea(AreaItem area)
    {
        _area.TakeAway(_thing);
        _area = area;
        _thing = area.Stand("plot");
        area.Add(this);
        area.Add(_title);
        Refresh();
        Play(ComDef.FX_BuildingMove, WorkPlace);
        Bounce();
    }

    public void Refresh()
    {
        _thing.Show(Pictures.Get(m_Data.m_BuildingBuildState == EMBuildingBuildState.InBuilding ? "scaffold"
            : m_Data.m_CurrLevelConfig?.Facade is { Length: > 0 } facade ? facade : m_Data.m_BuildingIcon));
        bool blinks = Chosen || m_Data.m_BuildingLockState == EMBuildingLockState.NeedUnlock;
        if (blinks != (_blink != null)) Blink(blinks);
        EMBuildingType type = m_Data.m_BuildingType;
        Keep(ComDef.FX_InBuilding2, m_Data.Job != null, WorkPlace);
        Keep(ComDef.FX_InIncreaseing, m_Data.m_IncreaseRestTime > 0, CityUtil.GetIncreasingFXPosScaleByType(type)[0]);
        Keep(ComDef.FX_BuildingFree, Rests, CityUtil.GetFreeFXPosScaleByType(type)[0]);
        _title.Refresh();
    }

    /// <summary>Shows an effect once, at an offset in the world.</summary>
    public void Play(string effect, Vector3 offset)
    {
        Vector2 place = PlaceOf(offset);
        Effect.Show(this, effect, place.X, place.Y, EffectScale);
    }

    public void ShowUpgradeFinishAnim()
    {
        Play(ComDef.FX_UpgradeFinish, WorkPlace);
        SoundManager.Instance.Play2DSound("ui_building_upgrade");
        Bounce();
    }

    public void ShowUnlock()
    {
        Play("fx_UI_unlock4", new Vector3(0, 0, UnlockHeight));
        SoundManager.Instance.Play2DSound("ui_building_unlocked");
    }

    public void CollectAnim()
    {
        Play(ComDef.FX_CollectResources, default);
        SoundManager.Instance.Play2DSound(m_Data.m_BuildingType switch
        {
            EMBuildingType.Farmland => "ui_resource-food",
            EMBuildingType.Mine => "ui_resource-stone",
            EMBuildingType.Citizenhouse => "ui_resource-people",
            _ => "ui_ok",
        });
    }

    public void SetFlash() => _title.SetFlash();

    /// <summary>Lets the building be ended for nothing by this action; for the tutorial.</summary>
    public void ShowFreeBtn(Action action) => _title.ShowFreeBtn(action);

    public void OnClick()
    {
        if (m_Data.m_BuildingType is EMBuildingType.WorkShop or EMBuildingType.AdvBuilding) return;
        PlayerContext.Instance.cityModel.OnClickBuildingItem(this);
    }

    protected override void OnUpdate(float seconds)
    {
        SKRect box = _area.BoxOf(_thing);
        SetPosition(box.Left, box.Top);
        SetSize(box.Width, box.Height);
        foreach ((Effect effect, Vector3 offset) in _effects.Values)
        {
            Vector2 place = PlaceOf(offset);
            effect.SetPosition(place.X, place.Y);
            effect.SetScale(EffectScale, EffectScale);
        }
    }

    // Most of the frame's corners are empty.
    protected override bool TakesTouch(float x, float y)
    {
        float fromMiddle = x / Width - 0.5f, fromHeart = y / Height - 0.55f;
        return fromMiddle * fromMiddle / (0.42f * 0.42f) + fromHeart * fromHeart / (0.45f * 0.45f) < 1;
    }

    protected override void OnDispose()
    {
        _area.TakeAway(_thing);
        _title.Dispose();
    }

    private float EffectScale => Width / 230;

    /// <summary>Where the builders are at work.</summary>
    private Vector3 WorkPlace => CityUtil.GetFireFXPosScaleByType(m_Data.m_BuildingType)[0];

    /// <summary>A place near the building, seen from the corner of its box; the foot is where the plot has its origin.</summary>
    private Vector2 PlaceOf(Vector3 offset)
    {
        float unit = OffsetScale * _area.Units;
        return new Vector2(offset.X * unit - X, -(offset.Y * 0.4226f + offset.Z * 0.9063f) * unit - Y);
    }

    /// <summary>Lets a lasting effect run or ends it.</summary>
    private void Keep(string name, bool runs, Vector3 offset)
    {
        if (Effect.IsNone(name) || runs == _effects.ContainsKey(name)) return;
        if (runs)
        {
            _effects[name] = (new Effect(name), offset);
            Add(_effects[name].Effect);
        }
        else
        {
            _effects[name].Effect.LeavesAtEnd = true;
            _effects[name].Effect.Stop();
            _effects.Remove(name);
        }
    }

    private void Blink(bool on)
    {
        _blink?.Dispose();
        _blink = null;
        _thing.Look = PictureLook.Plain;
        if (!on) return;
        _blink = Tween.To(0, 0.2f, 0.7, value => _thing.Look = PictureLook.Plain with { Glow = value })
            .Ease(Ease.InOutQuad).Loops(-1, LoopKind.Yoyo).OwnedBy(Scope);
    }

    private void Bounce() =>
        Tween.Punch(new Vector2(0, 0.12f), 0.6, value => _thing.Stretch = 1 + value.Y, 6, 0.6f).OwnedBy(Scope);
}
