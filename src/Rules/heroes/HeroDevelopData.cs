namespace VelkGame;

/// <summary>
/// A hero with its level, quality, stars, skills, draugs, equipment and bonds, and the attributes that result from them. Also
/// used for heroes that the player doesn't have, and for monsters.
/// </summary>
public sealed partial class HeroDevelopData
{
    private ExpCurve _levels = new([]);

    /// <summary>Creates a hero at its initial level. The ID is -1 or 0 if the player doesn't have the hero.</summary>
    public HeroDevelopData(int uid, RoleListConfig role, HeroOwner owner) : this(owner, uid, role, dungeonConfig: null)
    {
        SetProgress(quality: 0, role.InitialStar, level: 1, exp: 0);
        InitSkill([]);
        InitDraug([]);
        InitRelations();
        FinishInitialization();
    }

    /// <summary>Creates a hero from the server's data.</summary>
    public HeroDevelopData(Common.Hero hero, HeroOwner owner) : this(owner, hero.heroId, hero.mHeroId, dungeonConfig: null)
    {
        SetProgress(hero.qualityLevel, hero.starLevel, hero.level, hero.exp);
        InitRelations();
        UpdateSkillsDraugsAndEquipment(hero);
        FinishInitialization();
    }

    /// <summary>
    /// Creates a monster, or a hero that the tutorial lends to the player. The attributes of a monster are set later, by the
    /// fight.
    /// </summary>
    public HeroDevelopData(SceneDungeonMonsterConfig monster, HeroOwner owner, bool isLentHero = false)
        : this(owner, monster.ID, monster.MonsterID, isLentHero ? null : monster)
    {
        if (isLentHero)
        {
            SetProgress(quality: 0, m_RoleListConfig.InitialStar, level: 1, exp: 0);
            AddSkill(m_RoleListConfig.ProactiveSkill, EMSkillType.ActiveSkill, unlockStar: 0);
            UpdateFakeProp(monster.Attribute);
        }
        else
        {
            m_Level = 1;
            InitSkill([]);
        }
        IsInitialized = true;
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
        m_PropertyDic = CreateAttributes();
    }

    internal HeroOwner m_Owner { get; }
    public int m_Uid { get; }
    public RoleListConfig m_RoleListConfig { get; }

    /// <summary>Table row of a monster; null for a hero.</summary>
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

    /// <summary>Total experience since level 1 of the current quality.</summary>
    public int m_Exp { get; private set; } = -1;

    public int m_TopLevel => _levels.MaxLevel;
    public int m_TopLevelExp => _levels.MaxExp;
    public int m_LevelStartExp => _levels.GetLevelStartExp(m_Level);
    public int m_LevelUpExp => _levels.GetLevelEndExp(m_Level);
    public bool AtTopLevel => m_Level >= m_TopLevel;

    public RoleLevelUpConfig? m_LevelUpConfig => Config.GetRoleLevelupConfigByRatingQualityLevel(m_Rating, m_Quality, m_Level);
    public RoleQualityUpConfig? m_QualityUpConfig { get; private set; }
    public RoleStarUpConfig? m_StarUpConfig { get; private set; }
    public RoleStarUpConfig? m_NextStarUpConfig { get; private set; }

    /// <summary>Whether the player hasn't looked at this hero yet.</summary>
    public bool m_IsNew { get; internal set; }

    /// <summary>Numbers of the teams that the hero is in.</summary>
    public List<int> m_FormationList { get; internal set; } = [];

    /// <summary>
    /// Whether the hero has been fully created. Only then do changes update the attributes and notify the owner.
    /// </summary>
    internal bool IsInitialized { get; private set; }

    private ConfigDataMgr Config => m_Owner.Config;

    /// <summary>Updates the hero with newer data from the server.</summary>
    public void UpdateHero(Common.Hero hero)
    {
        if (hero.heroId != m_Uid)
        {
            Debug.LogError("-- develop 当前需要更新的英雄instanceId不符");
            return;
        }
        SetProgress(hero.qualityLevel, hero.starLevel, hero.level, hero.exp);
        UpdateSkillsDraugsAndEquipment(hero);
        UpdateAttributesAndNotify(EMDevelopEventType.OnUpdateHero_Level);
    }

    public void AddExp(int exp)
    {
        if (!AtTopLevel) SetExp(_levels.AddExp(m_Exp, exp));
    }

    /// <param name="fast">Whether missing equipment was crafted as part of the promotion.</param>
    public bool HeroUpQuality(bool fast)
    {
        string? refusal = GetPromotionRefusalReason(fast);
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

    private string? GetPromotionRefusalReason(bool fast)
    {
        if (m_Level < m_TopLevel) return "等级不足不能升阶";
        if (m_Quality >= m_TopQuality) return "已达到最高品级";
        if (!fast && !m_AllEquiped) return "装备未穿戴全";
        return null;
    }

    private void FinishInitialization()
    {
        UpdateProp();
        m_IsNew = m_Owner.IsNew(m_Uid);
        IsInitialized = true;
    }

    /// <param name="exp">Experience since the start of the level.</param>
    private void SetProgress(int quality, int stars, int level, int exp)
    {
        if (quality != m_Quality) SetQuality(quality);
        if (stars != m_Stars) SetStars(stars);
        if (level != m_Level) SetLevel(level);
        SetExp(_levels.GetLevelStartExp(level) + exp);
    }

    /// <summary>Sets the quality. The hero starts again at level 1, with empty equipment slots.</summary>
    private void SetQuality(int quality)
    {
        m_Quality = quality;
        m_QualityUpConfig = Config.GetRoleQualityUpConfigByRoleIDQuality(m_RoleID, quality);
        _levels = Config.GetHeroExpCurve(m_Rating, quality);
        m_Level = 1;
        m_Exp = m_LevelStartExp;
        UpdateEquipment();

        UpdateAttributesAndNotify(EMDevelopEventType.OnUpdateHero_Level);
        // The quality limits the levels of the skills.
        foreach (HeroSkillData skill in m_SkillList) skill.NotifyLevelChanged();
        foreach (HeroDraugData draug in m_HeroDraugList) draug.TryUnlockDraug(quality);
        NotifyOwner(EMDevelopEventType.OnUpdateHero_Quality);
        NotifyOwner(EMDevelopEventType.OnUpdateHero_Exp);
    }

    private void SetStars(int stars)
    {
        m_Stars = stars;
        m_StarUpConfig = Config.GetRoleStarUpConfigByRoleIDStar(m_RoleID, stars);
        m_NextStarUpConfig = stars < m_TopStars ? Config.GetRoleStarUpConfigByRoleIDStar(m_RoleID, stars + 1) : null;
        foreach (HeroSkillData skill in m_SkillList) skill.TryUnlockSkill(stars);
        // While the hero is still being created, its attributes can't be calculated yet.
        if (!IsInitialized) return;

        UpdateProp();
        m_Owner.RaiseChangeEvent(EMDevelopEventType.OnUpdateHero_Star, (this, IsNew: true));
    }

    private void SetLevel(int level)
    {
        m_Level = level;
        UpdateAttributesAndNotify(EMDevelopEventType.OnUpdateHero_Level);
    }

    private void SetExp(int exp)
    {
        if (exp == m_Exp) return;

        m_Exp = exp;
        int level = _levels.GetLevelForExp(exp);
        if (level != m_Level) SetLevel(level);
        NotifyOwner(EMDevelopEventType.OnUpdateHero_Exp);
    }

    private void UpdateAttributesAndNotify(GameEvent<HeroDevelopData> change)
    {
        if (IsInitialized) UpdateProp();
        NotifyOwner(change);
    }

    private void NotifyOwner(GameEvent<HeroDevelopData> change)
    {
        if (IsInitialized) m_Owner.RaiseChangeEvent(change, this);
    }
}
