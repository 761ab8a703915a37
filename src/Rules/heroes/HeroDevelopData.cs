namespace VelkGame;

/// <summary>
/// A hero with all its growth: level, quality, stars, skills, draugs, equipment and bonds, and the attributes that follow
/// from them. Also a hero that is only shown, and the record behind every monster.
/// </summary>
public sealed partial class HeroDevelopData
{
    private ExpCurve _levels = new([]);

    /// <summary>A hero at the start of its growth: one that is only shown (uid -1 or 0) or was just composed.</summary>
    public HeroDevelopData(int uid, RoleListConfig role, HeroOwner owner) : this(owner, uid, role, dungeonConfig: null)
    {
        Grow(quality: 0, role.InitialStar, level: 1, exp: 0);
        InitSkill([]);
        InitDraug([]);
        InitRelations();
        Complete();
    }

    /// <summary>A hero as the server knows it.</summary>
    public HeroDevelopData(Common.Hero hero, HeroOwner owner) : this(owner, hero.heroId, hero.mHeroId, dungeonConfig: null)
    {
        Grow(hero.qualityLevel, hero.starLevel, hero.level, hero.exp);
        InitRelations();
        TakeParts(hero);
        Complete();
    }

    /// <summary>A monster. The fight gives it its attributes, unless it is a hero that the tutorial lends the player.</summary>
    public HeroDevelopData(SceneDungeonMonsterConfig monster, HeroOwner owner, bool isLentHero = false)
        : this(owner, monster.ID, monster.MonsterID, isLentHero ? null : monster)
    {
        if (isLentHero)
        {
            Grow(quality: 0, m_RoleListConfig.InitialStar, level: 1, exp: 0);
            AddSkill(m_RoleListConfig.ProactiveSkill, EMSkillType.ActiveSkill, unlockStar: 0);
            UpdateFakeProp(monster.Attribute);
        }
        else
        {
            m_Level = 1;
            InitSkill([]);
        }
        IsBuilt = true;
    }

    private HeroDevelopData(HeroOwner owner, int uid, int roleId, SceneDungeonMonsterConfig? dungeonConfig)
        : this(owner, uid, owner.Config.GetRoleListConfig4ID(roleId) ?? new(), dungeonConfig)
    {
    }

    private HeroDevelopData(HeroOwner owner, int uid, RoleListConfig role, SceneDungeonMonsterConfig? dungeonConfig)
    {
        m_Owner = owner;
        m_Uid = uid;
        m_RoleListConfig = role;
        m_dungeonConfig = dungeonConfig;
        m_PropertyDic = NewAttributes();
    }

    internal HeroOwner m_Owner { get; }
    public int m_Uid { get; }
    public RoleListConfig m_RoleListConfig { get; }

    /// <summary>The row of a monster; null for a hero.</summary>
    public SceneDungeonMonsterConfig? m_dungeonConfig { get; }

    public int m_RoleID => m_RoleListConfig.RoleID;
    public int m_FragmentID => m_RoleListConfig.FragmentID;
    public int m_Gender => m_RoleListConfig.Gender;
    public int m_Rating => m_RoleListConfig.Rating;
    public int m_Element => m_RoleListConfig.Element;
    public int m_Profession => m_RoleListConfig.profession;
    public int m_ModelID => m_RoleListConfig.ModelID;
    public int m_TopStars => m_RoleListConfig.TopStar;
    public int m_FragmentExchangeRate => m_RoleListConfig.MagnaFragment;
    public int m_TopQuality => field == 0 ? field = Config.GetTopQualityByRoleId(m_RoleID) : field;

    public ModelListConfig? m_ModelListConfig => field ??= Config.GetModelListConfig4ID(m_ModelID);
    public ItemListConfig? m_ItemListConfig => field ??= Config.GetItemListConfig(m_RoleID);
    public RoleSkillListConfig? normSkillConfig => field ??= Config.RoleSkillListConfigs.Value?[m_RoleListConfig.NormalAttack];
    public string m_Name => field ??= Config.GetItemNameByID(m_RoleID) ?? "";
    public string m_Desc => field ??= Config.GetItemDescByID(m_RoleID) ?? "";
    public string m_Icon => m_ItemListConfig?.Icon ?? m_RoleListConfig.Head;

    public int m_Quality { get; private set; } = -1;
    public int m_Stars { get; private set; } = -1;
    public int m_Level { get; private set; } = -1;

    /// <summary>All experience since level 1 of this quality.</summary>
    public int m_Exp { get; private set; } = -1;

    public int m_TopLevel => _levels.MaxLevel;
    public int m_TopLevelExp => _levels.MaxExp;
    public int m_LevelStartExp => _levels.GetStartExp(m_Level);
    public int m_LevelUpExp => _levels.GetEndExp(m_Level);
    public bool AtTopLevel => m_Level >= m_TopLevel;

    public RoleLevelUpConfig? m_LevelUpConfig => Config.GetRoleLevelupConfigByRatingQualityLevel(m_Rating, m_Quality, m_Level);
    public RoleQualityUpConfig? m_QualityUpConfig { get; private set; }
    public RoleStarUpConfig? m_StarUpConfig { get; private set; }
    public RoleStarUpConfig? m_NextStarUpConfig { get; private set; }

    /// <summary>The player hasn't looked at this hero yet.</summary>
    public bool m_IsNew { get; internal set; }

    /// <summary>The teams that the hero stands in.</summary>
    public List<int> m_FormationList { get; internal set; } = [];

    /// <summary>The record is built. From now on a change refreshes the attributes and is told to the owner.</summary>
    internal bool IsBuilt { get; private set; }

    private ConfigDataMgr Config => m_Owner.Config;

    /// <summary>Takes over a newer record of the same hero.</summary>
    public void UpdateHero(Common.Hero hero)
    {
        if (hero.heroId != m_Uid)
        {
            Debug.LogError("-- develop 当前需要更新的英雄instanceId不符");
            return;
        }
        Grow(hero.qualityLevel, hero.starLevel, hero.level, hero.exp);
        TakeParts(hero);
        Changed(EMDevelopEventType.OnUpdateHero_Level);
    }

    public void AddExp(int exp)
    {
        if (!AtTopLevel) SetExp(_levels.AddExp(m_Exp, exp));
    }

    /// <param name="fast">The equipment that is missing was made and used up at once.</param>
    public bool HeroUpQuality(bool fast)
    {
        string? refusal =
            m_Level < m_TopLevel ? "等级不足不能升阶"
            : m_Quality >= m_TopQuality ? "已达到最高品级"
            : !fast && !m_AllEquiped ? "装备未穿戴全"
            : null;
        if (refusal != null)
        {
            Debug.LogError(refusal);
            return false;
        }
        SetQuality(m_Quality + 1);
        return true;
    }

    public void HeroUpStar() => SetStars(m_Stars + 1);

    public int SortByLv(HeroDevelopData other) => (other.m_Quality, other.m_Level).CompareTo((m_Quality, m_Level));
    public int SortByStar(HeroDevelopData other) => other.m_Stars.CompareTo(m_Stars);
    public int SortByPower(HeroDevelopData other) => other.m_Power.CompareTo(m_Power);
    public int SortByRating(HeroDevelopData other) => other.m_Rating.CompareTo(m_Rating);

    private void Complete()
    {
        UpdateProp();
        m_IsNew = m_Owner.IsNew(m_Uid);
        IsBuilt = true;
    }

    /// <param name="exp">Experience within the level.</param>
    private void Grow(int quality, int stars, int level, int exp)
    {
        if (quality != m_Quality) SetQuality(quality);
        if (stars != m_Stars) SetStars(stars);
        if (level != m_Level) SetLevel(level);
        SetExp(_levels.GetStartExp(level) + exp);
    }

    /// <summary>A new quality starts at level 1 with empty equipment slots, before anything else follows from it.</summary>
    private void SetQuality(int quality)
    {
        m_Quality = quality;
        m_QualityUpConfig = Config.GetRoleQualityUpConfigByRoleIDQuality(m_RoleID, quality);
        _levels = Config.GetHeroLevels(m_Rating, quality);
        m_Level = 1;
        m_Exp = m_LevelStartExp;
        UpdateEquipment();
        Changed(EMDevelopEventType.OnUpdateHero_Level);
        foreach (HeroSkillData skill in m_SkillList) skill.AnnounceLevel();
        foreach (HeroDraugData draug in m_HeroDraugList) draug.TryUnlockDraug(quality);
        Announce(EMDevelopEventType.OnUpdateHero_Quality);
        Announce(EMDevelopEventType.OnUpdateHero_Exp);
    }

    private void SetStars(int stars)
    {
        m_Stars = stars;
        m_StarUpConfig = Config.GetRoleStarUpConfigByRoleIDStar(m_RoleID, stars);
        m_NextStarUpConfig = stars < m_TopStars ? Config.GetRoleStarUpConfigByRoleIDStar(m_RoleID, stars + 1) : null;
        foreach (HeroSkillData skill in m_SkillList) skill.TryUnlockSkill(stars);
        if (!IsBuilt) return;
        UpdateProp();
        m_Owner.Notify(EMDevelopEventType.OnUpdateHero_Star, (this, true));
    }

    private void SetLevel(int level)
    {
        m_Level = level;
        Changed(EMDevelopEventType.OnUpdateHero_Level);
    }

    private void SetExp(int exp)
    {
        if (exp == m_Exp) return;
        m_Exp = exp;
        if (_levels.LevelAt(exp) is var level && level != m_Level) SetLevel(level);
        Announce(EMDevelopEventType.OnUpdateHero_Exp);
    }

    private void Changed(GameEvent<HeroDevelopData> change)
    {
        if (IsBuilt) UpdateProp();
        Announce(change);
    }

    private void Announce(GameEvent<HeroDevelopData> change)
    {
        if (IsBuilt) m_Owner.Notify(change, this);
    }
}
