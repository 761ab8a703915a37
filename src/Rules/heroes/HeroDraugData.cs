namespace VelkGame;

/// <summary>A draug slot of a hero: how it's unlocked, the draug in it, and the draug's level.</summary>
public sealed class HeroDraugData
{
    /// <summary>Values of <see cref="m_UnlockType"/>.</summary>
    public const int UnlockedFromStart = 0, UnlockedByQuality = 1;

    private readonly HeroDevelopData _hero;
    private readonly int _fixedDraugId;
    private readonly bool _isInitialized;

    /// <param name="slot">
    /// Four values from the hero's table row: the type of draug, the ID of the fixed draug (0 for none), the unlock type
    /// and the required quality.
    /// </param>
    public HeroDraugData(int index, IntIntIntInt slot, HeroDevelopData hero)
    {
        _hero = hero;
        m_DraugIndex = index;
        m_FixedDraugType = slot.m_Key1;
        _fixedDraugId = slot.m_Key2;
        m_UnlockType = slot.m_Key3;
        m_UnlockValue = slot.m_Value;
        UpdateFrom(null);
        _isInitialized = true;
    }

    /// <summary>Creates a copy with a different level and experience, for previews.</summary>
    public HeroDraugData(HeroDraugData draug, int exp, int level)
    {
        _hero = draug._hero;
        m_DraugIndex = draug.m_DraugIndex;
        m_FixedDraugType = draug.m_FixedDraugType;
        _fixedDraugId = draug._fixedDraugId;
        m_UnlockType = draug.m_UnlockType;
        m_UnlockValue = draug.m_UnlockValue;
        m_UnlockState = draug.m_UnlockState;
        _currDraug = draug._currDraug;
        UpdateDraugLevel(exp, level);
    }

    private ConfigDataMgr Config => _hero.m_Owner.Config;

    public int m_HeroUID => _hero.m_Uid;
    public int m_DraugIndex { get; }
    public int m_FixedDraugType { get; }

    /// <summary>Whether the slot has a fixed draug, which can't be replaced.</summary>
    public bool m_IsSpecial => _fixedDraugId != 0;

    public int m_UnlockType { get; }
    public int m_UnlockValue { get; }
    public EMDraugLockState m_UnlockState { get; private set; }

    /// <summary>The draug in the slot, or null if the slot is empty.</summary>
    public RoleDraugListConfig? _currDraug { get; private set; }

    public int m_DraugID => _currDraug?.DraugID ?? -1;
    public int m_DraugStar => _currDraug?.Star ?? 0;
    public string m_Icon => _currDraug?.Icon ?? "";
    public string m_DraugName => Config.GetLanguageSetting(_currDraug?.Name ?? "");
    public string m_DraugDesc => Config.GetLanguageSetting(_currDraug?.Describe ?? "");

    public int m_Level { get; private set; } = 1;

    /// <summary>The level that the draug had before it last gained experience.</summary>
    public int m_OldLevel { get; private set; } = 1;

    public int m_TopLevel => _hero.m_TopLevel;
    public int m_CurrLvExp { get; private set; }
    public int m_TotalExp => m_LevelStartExp + m_CurrLvExp;
    public int m_LevelStartExp => Config.DraugLevels.GetLevelStartExp(m_Level);
    public int m_LevelUpExp => Config.DraugLevels.GetLevelEndExp(m_Level);
    public RoleDraugFrameUpConfig? m_LevelUpConfig => Config.GetDraugFrameLevelConfigByLevel(m_Level);

    /// <summary>The draug's bonuses at its current level.</summary>
    public List<IntIntFloat> m_LevelPropList { get; private set; } = [];

    /// <summary>Whether this quality unlocks the slot.</summary>
    public bool IsNewlyUnlockedAtQuality(int quality) => m_UnlockType == UnlockedByQuality && m_UnlockValue == quality;

    /// <summary>Updates the slot with the server's data, which is null if the player hasn't put a draug there.</summary>
    public void UpdateFrom(Common.Draug? draug)
    {
        int id = draug?.mDraugId ?? _fixedDraugId;
        _currDraug = id == 0 ? null : Config.GetDraugConfigByID(id);
        m_UnlockState = GetUnlockState();
        UpdateDraugLevel(draug?.exp ?? 0, draug?.level ?? 1);
        NotifyOwner(EMDevelopEventType.OnUpdateHero_DraugInfo);
    }

    /// <summary>
    /// Unlocks the slot if it requires this quality or a lower one. The player still has to get a draug for it.
    /// </summary>
    public void TryUnlockDraug(int quality)
    {
        if (m_UnlockState != EMDraugLockState.Locked || !IsUnlockedAtQuality(quality)) return;

        m_UnlockState = EMDraugLockState.NeedUnlock;
        NotifyOwner(EMDevelopEventType.OnUpdateHero_DraugUnlock);
    }

    /// <summary>Puts a draug into the slot. The slot keeps its level and experience.</summary>
    public void UpdateDraugInfo(RoleDraugListConfig draug)
    {
        _currDraug = draug;
        m_UnlockState = EMDraugLockState.Unlocked;
        UpdateBonuses();
        if (MustNotifyOwner) _hero.UpdateProp();
        NotifyOwner(EMDevelopEventType.OnUpdateHero_DraugInfo);
    }

    public void UpdateDraugLevel(int exp, int level)
    {
        m_OldLevel = level;
        m_Level = level;
        m_CurrLvExp = exp;
        UpdateBonuses();
    }

    /// <summary>Updates the level and experience after the draug has gained experience.</summary>
    /// <param name="exp">Experience since the start of the level.</param>
    public void AddExp(int level, int exp)
    {
        m_OldLevel = m_Level;
        m_Level = level;
        m_CurrLvExp = exp;

        if (m_Level != m_OldLevel)
        {
            UpdateBonuses();
            _hero.UpdateProp();
            _hero.m_Owner.RaiseChangeEvent(EMDevelopEventType.OnUpdateHero_DraugLevelUp, (m_HeroUID, this));
        }
        NotifyOwner(EMDevelopEventType.OnUpdateHero_DraugAddExp);
    }

    private EMDraugLockState GetUnlockState()
    {
        if (_currDraug != null || m_UnlockType == UnlockedFromStart) return EMDraugLockState.Unlocked;
        return IsUnlockedAtQuality(_hero.m_Quality) ? EMDraugLockState.NeedUnlock : EMDraugLockState.Locked;
    }

    private bool IsUnlockedAtQuality(int quality) => m_UnlockType == UnlockedByQuality && quality >= m_UnlockValue;

    private bool MustNotifyOwner => _isInitialized && _hero.IsInitialized;

    private void UpdateBonuses() =>
        m_LevelPropList = _currDraug is null
            ? []
            : CityUtil.GetIntIntFloat(Config.GetDraugLevelConfigByIDLevel(m_DraugID, m_Level)?.Attribute);

    private void NotifyOwner(GameEvent<(int, HeroDraugData)> change)
    {
        if (MustNotifyOwner) _hero.m_Owner.RaiseChangeEvent(change, (m_HeroUID, this));
    }
}
