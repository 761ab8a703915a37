using Common;

namespace VelkGame.LocalServer;

/// <summary>What a typical player has achieved after a number of days. Other players progress faster or slower.</summary>
internal static class TypicalProgress
{
    private static readonly (double Day, double Value)[] PlayerLevels =
        [(0, 1), (0.04, 9), (1, 12), (3, 15), (7, 20), (14, 26), (30, 35), (60, 47), (100, 60)];

    /// <summary>Total number of levels that a hero has gained, including those before its promotions.</summary>
    private static readonly (double Day, double Value)[] HeroLevels =
        [(0, 1), (0.04, 18), (1, 29), (3, 41), (7, 69), (14, 87), (30, 128), (60, 176), (90, 203), (160, 252)];

    private static readonly (double Day, double Value)[] Stars =
        [(0, 1), (1, 1.4), (3, 2), (7, 3), (14, 4), (30, 5), (60, 6), (90, 7)];

    private static readonly (double Day, double Value)[] SoldierLevels =
        [(0, 1), (1, 5), (3, 14), (7, 27), (14, 32), (30, 51), (60, 60)];

    private static readonly (double Day, double Value)[] ArenaCups =
        [(1, 0), (3, 120), (7, 300), (14, 500), (30, 800), (60, 1450), (90, 1850), (150, 2500), (365, 3600)];

    private static readonly (double Day, double Value)[] VipLevels =
        [(0, 0), (1, 1), (7, 3), (30, 5), (60, 7), (90, 9), (200, 12)];

    private static readonly (double Day, double Value)[] CastleLevels =
        [(0, 1), (0.04, 4), (1, 5), (3, 7), (7, 9), (14, 12), (30, 16), (60, 17), (90, 19), (120, 20)];

    private static readonly (double Day, double Value)[] FarthestDungeons =
        [(0, 1), (0.04, 6), (1, 7), (3, 9), (7, 13), (14, 18), (30, 31), (60, 47), (90, 58)];

    /// <summary>Total levels of all technologies.</summary>
    private static readonly (double Day, double Value)[] TotalTechnologyLevels =
        [(0, 0), (0.04, 18), (1, 19), (3, 22), (7, 30), (14, 44), (30, 76), (60, 136), (90, 193), (150, 300)];

    /// <summary>Number of days after which a typical player's team has a certain power.</summary>
    private static readonly (double Power, double Day)[] DaysByPower =
    [
        (1700, 0), (2600, 0.04), (3300, 1), (4300, 3), (7100, 7), (10100, 14), (16900, 30), (27500, 60), (37500, 90),
        (47500, 160), (80000, 365),
    ];

    public static double GetDayForPower(double power) => Interpolate(DaysByPower, power);
    public static int GetPlayerLevel(double day) => (int)Interpolate(PlayerLevels, day);
    public static int GetArenaCups(double day) => (int)Interpolate(ArenaCups, day);
    public static int GetVipLevel(double day) => (int)Interpolate(VipLevels, day);
    public static int GetCastleLevel(double day) => (int)Interpolate(CastleLevels, day);
    public static int GetFarthestDungeon(double day) => (int)Interpolate(FarthestDungeons, day);
    public static int GetTotalTechnologyLevels(double day) => (int)Interpolate(TotalTechnologyLevels, day);

    /// <summary>Returns the highest rating of the heroes and soldiers that a typical player has after a number of days.</summary>
    public static int GetMaxRating(double day) => Math.Min(2 + (int)(day / 7), 4);

    /// <summary>Creates a hero with the progress that's typical after a number of days.</summary>
    /// <param name="favor">Progress of this hero relative to a typical hero; 1 if both are equal.</param>
    public static Hero CreateTypicalHero(ConfigDataMgr config, int uid, RoleListConfig role, double day, double favor)
    {
        double totalLevels = Interpolate(HeroLevels, day) * favor;
        (int quality, int level, int maxLevel) = GetQualityAndLevel(config, role, (int)totalLevels);
        // Fractions of 0.6 and more are rounded up.
        int stars = (int)(Interpolate(Stars, day) * favor + 0.4);
        var hero = new Hero
        {
            heroId = uid,
            mHeroId = role.RoleID,
            qualityLevel = quality,
            level = level,
            starLevel = Math.Clamp(stars, role.InitialStar, role.TopStar),
        };

        // Skills and draugs progress more evenly than the hero, whose level is reset by each promotion.
        int skillLevel = Math.Clamp((int)(totalLevels / 4), 1, maxLevel);
        IEnumerable<int> passiveSkills = CityUtil.GetIntInt(role.AutoSkillList).Select(skill => skill.m_Value);
        int[] skills = [role.ProactiveSkill, .. passiveSkills];
        hero.skillList.AddRange(skills.Select(id => new Skill { configId = id, level = skillLevel }));
        hero.draugList.AddRange(GetDraugIds(config, role, quality, day).Select(CreateDraug));
        hero.equipList.AddRange(GetTypicalEquipment(config, hero, maxLevel));
        return hero;

        Draug CreateDraug(int id, int slot) => new() { draugId = uid + slot, mDraugId = id, grid = slot, level = skillLevel };
    }

    /// <summary>
    /// Returns the equipment that a hero is wearing. The closer the hero is to the next promotion, the more of the required items
    /// are included.
    /// </summary>
    private static IEnumerable<Equip> GetTypicalEquipment(ConfigDataMgr config, Hero hero, int maxLevel)
    {
        RoleQualityUpConfig? promotion = config.GetRoleQualityUpConfigByRoleIDQuality(hero.mHeroId, hero.qualityLevel);
        List<int> requiredItems = CityUtil.GetInt(promotion?.EquipList);
        int count = requiredItems.Count * hero.level / maxLevel;

        // Equipment slots are numbered from 1.
        return requiredItems.Take(count).Select((id, index) => new Equip { orderId = index + 1, configId = id });
    }

    /// <summary>Converts the total number of levels that a hero has gained to a quality, and the level at that quality.</summary>
    private static (int Quality, int Level, int MaxLevel) GetQualityAndLevel(
        ConfigDataMgr config, RoleListConfig role, int totalLevels)
    {
        int maxQuality = config.GetTopQualityByRoleId(role.RoleID);
        int quality = 0;
        int level = totalLevels;
        int maxLevel = config.GetHeroExpCurve(role.Rating, quality).MaxLevel;
        while (level > maxLevel && quality < maxQuality)
        {
            level -= maxLevel;
            quality++;
            maxLevel = config.GetHeroExpCurve(role.Rating, quality).MaxLevel;
        }
        return (quality, Math.Clamp(level, 1, maxLevel), maxLevel);
    }

    /// <summary>Returns the hero's own draug, and another one for each slot that is unlocked at this quality.</summary>
    private static IEnumerable<int> GetDraugIds(ConfigDataMgr config, RoleListConfig role, int quality, double day)
    {
        int star = Math.Min(1 + (int)(day / 20), 4);
        return CityUtil.GetIntIntIntInt(role.DraugID).Where(IsSlotUnlocked).Select(GetDraug);

        bool IsSlotUnlocked(IntIntIntInt slot)
        {
            int requiredQuality = slot.m_Value;
            return HeroDraugRules.HasFixedDraug(slot) || quality >= requiredQuality;
        }

        int GetDraug(IntIntIntInt slot, int index)
        {
            int ownDraug = slot.m_Key2;
            if (HeroDraugRules.HasFixedDraug(slot)) return ownDraug;

            // Each of the other slots contains a different type of draug, so use the index as the type.
            return config.RoleDraugListConfigs.Value!.Values.First(row => row.Type == index && row.Star == star).DraugID;
        }
    }

    /// <summary>Creates a soldier with the level that's typical after a number of days.</summary>
    public static Warrior CreateSoldier(ConfigDataMgr config, int uid, SoldierListConfig kind, double day)
    {
        int maxLevel = config.GetSoldierExpCurve(kind.Rating).MaxLevel;
        return new()
        {
            warriorId = uid,
            mWarriorId = kind.SoldierID,
            starLevel = kind.InitialStar,
            level = Math.Clamp((int)Interpolate(SoldierLevels, day), 1, maxLevel),
        };
    }

    /// <summary>Interpolates between the points. Before the first and after the last one, the value is constant.</summary>
    public static double Interpolate(IReadOnlyList<(double X, double Y)> points, double x)
    {
        int next = 0;
        while (next < points.Count && points[next].X <= x) next++;
        if (next == 0) return points[0].Y;
        if (next == points.Count) return points[^1].Y;

        (double x0, double y0) = points[next - 1];
        (double x1, double y1) = points[next];
        return y0 + (y1 - y0) * (x - x0) / (x1 - x0);
    }
}
