namespace VelkGame;

/// <summary>A skill of a hero: its level, cost and effects, and whether it's unlocked.</summary>
public sealed partial class HeroSkillData
{
    private readonly HeroDevelopData _hero;

    /// <summary>
    /// Level that the skill has reached. <see cref="m_Level"/> can be lower, because the hero's quality limits it.
    /// </summary>
    private int _reachedLevel = 1;

    private readonly int? _fixedLevel;

    /// <param name="unlockStar">Number of stars that unlock the skill.</param>
    /// <param name="fixedLevel">The skill's level if it doesn't depend on the hero; otherwise null.</param>
    public HeroSkillData(
        HeroDevelopData hero, RoleSkillListConfig config, EMSkillType type, int unlockStar, int? fixedLevel = null)
    {
        _fixedLevel = fixedLevel;
        _hero = hero;
        this.config = config;
        m_SkillType = type;
        m_UnlockStar = unlockStar;
        m_BasePropList = CityUtil.GetIntIntFloat(config.BaseAttribute);
        m_UpPropList = CityUtil.GetIntIntFloat(config.UpAttribute);
    }

    private ConfigDataMgr Config => _hero.m_Owner.Config;

    public RoleSkillListConfig config { get; }
    public int m_HeroUID => _hero.m_Uid;
    public int m_SkillID => config.SkillID;
    public EMSkillType m_SkillType { get; }
    public string m_Icon => config.Icon;
    public int m_Level => _fixedLevel ?? Math.Min(_reachedLevel, Math.Max(m_TopLevel, 1));
    public int m_TopLevel => _hero.m_TopLevel;
    public int m_UnlockStar { get; }
    public bool m_UnlockState { get; private set; }

    public List<IntIntFloat> m_BasePropList { get; }

    /// <summary>Attribute bonuses that each level adds.</summary>
    public List<IntIntFloat> m_UpPropList { get; }

    /// <summary>IDs of the skill's buffs, each followed by the buffs that result from it.</summary>
    public List<int> m_TotalBuffList => field ??=
        [.. CityUtil.GetIntIntInt(config.BuffList).SelectMany(buff => Config.GetTotalBuffID(buff.m_Key1, []))];

    /// <summary>The attribute bonuses at the skill's current level.</summary>
    public PropertySums m_PropDic
    {
        get
        {
            var sums = new PropertySums();
            sums.Add(m_BasePropList);
            sums.Add(m_UpPropList, m_Level);
            return sums;
        }
    }

    /// <summary>Price of the next level in coins, or <see cref="int.MaxValue"/> if there's no next level.</summary>
    public int m_LevelUpCost
    {
        get
        {
            bool isOwned = _hero.m_Uid >= 1;
            bool isAtLastLevel = m_Level >= m_TopLevel && _hero.m_Quality == _hero.m_TopQuality;
            if (!isOwned || isAtLastLevel) return int.MaxValue;

            return Config.GetHeroSkillLevelUpCost(_hero.m_Rating, (int)m_SkillType, m_Level);
        }
    }

    public void SkillSetLevel(int level)
    {
        if (level == _reachedLevel) return;

        _reachedLevel = level;
        if (_hero.IsInitialized) _hero.UpdateProp();
        NotifyLevelChanged();
    }

    public void TryUnlockSkill(int stars)
    {
        m_UnlockState = stars >= m_UnlockStar;
        NotifyOwner(EMDevelopEventType.OnUpdateHero_SkillUnlock);
    }

    /// <summary>Notifies the screens that the level or maximum level has changed.</summary>
    public void NotifyLevelChanged() => NotifyOwner(EMDevelopEventType.OnUpdateHero_SkillLevel);

    private void NotifyOwner(GameEvent<(int, HeroSkillData)> change)
    {
        if (_hero.IsInitialized) _hero.m_Owner.RaiseChangeEvent(change, (m_HeroUID, this));
    }
}
