namespace VelkGame;

/// <summary>One skill of a hero: its level, whether it is unlocked, what it costs to raise and what it does.</summary>
public sealed partial class HeroSkillData
{
    private readonly HeroDevelopData _hero;

    /// <summary>What the skill has learnt; it may be more than the hero's quality allows now.</summary>
    private int _learnt = 1;

    private readonly int? _fixedLevel;

    /// <param name="unlockStar">The stars at which the hero learns it.</param>
    /// <param name="fixedLevel">The level at which the skill just stands, whatever its hero allows.</param>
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
    public int m_Level => _fixedLevel ?? Math.Min(_learnt, Math.Max(m_TopLevel, 1));
    public int m_TopLevel => _hero.m_TopLevel;
    public int m_UnlockStar { get; }
    public bool m_UnlockState { get; private set; }

    public List<IntIntFloat> m_BasePropList { get; }

    /// <summary>What each level adds.</summary>
    public List<IntIntFloat> m_UpPropList { get; }

    /// <summary>The buffs that the skill brings, each followed by those that come out of it.</summary>
    public List<int> m_TotalBuffList => field ??=
        [.. CityUtil.GetIntIntInt(config.BuffList).SelectMany(buff => Config.GetTotalBuffID(buff.m_Key1, []))];

    /// <summary>The attributes that the skill gives its hero at its level.</summary>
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

    /// <summary>The coins for the next level; more than anybody has if there is none.</summary>
    public int m_LevelUpCost =>
        _hero.m_Uid < 1 || m_Level >= m_TopLevel && _hero.m_Quality == _hero.m_TopQuality
            ? int.MaxValue
            : Config.GetHeroSkillLevelUpCost(_hero.m_Rating, (int)m_SkillType, m_Level);

    public void SkillSetLevel(int level)
    {
        if (level == _learnt) return;
        _learnt = level;
        if (_hero.IsBuilt) _hero.UpdateProp();
        AnnounceLevel();
    }

    public void TryUnlockSkill(int stars)
    {
        m_UnlockState = stars >= m_UnlockStar;
        Announce(EMDevelopEventType.OnUpdateHero_SkillUnlock);
    }

    /// <summary>Tells open screens that the level, or the highest one, changed.</summary>
    public void AnnounceLevel() => Announce(EMDevelopEventType.OnUpdateHero_SkillLevel);

    private void Announce(GameEvent<(int, HeroSkillData)> change)
    {
        if (_hero.IsBuilt) _hero.m_Owner.Notify(change, (m_HeroUID, this));
    }
}
