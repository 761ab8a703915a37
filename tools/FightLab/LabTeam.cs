namespace VelkGame.FightLab;

/// <summary>A team of heroes with the same level, quality and stars, but without soldiers.</summary>
sealed class LabTeam
{
    /// <param name="stars">Number of stars of each hero. Heroes who start with more stars keep them.</param>
    /// <param name="helperIds">
    /// Heroes who strengthen the team without fighting. They have the same level, quality and stars.
    /// </param>
    public LabTeam(IReadOnlyList<int> heroIds, int level, int quality, int stars, IReadOnlyList<int> helperIds)
    {
        HeroDevelopData[] heroes = CreateHeroes(heroIds);
        HeroDevelopData[] helpers = CreateHeroes(helperIds);
        FormationPreData? stance = PlayerContext.Instance.formationModel.GetFormationPreData(1);
        FighterFactory fighters = ConfigDataMgr.Instance.Fighters;
        Heroes = [.. heroes.Select((hero, position) => fighters.CreateFromHero(hero, position, stance, helpers: helpers))];
        Power = heroes.Sum(hero => hero.m_Power);

        HeroDevelopData[] CreateHeroes(IReadOnlyList<int> ids) => [.. ids.Select(CreateHero)];

        HeroDevelopData CreateHero(int id, int index)
        {
            RoleListConfig role = ConfigDataMgr.Instance.GetRoleListConfig4ID(id)!;
            return new HeroDevelopData(CreateHeroData(role, uid: index + 1, level, quality, stars), HeroOwner.Player);
        }
    }

    public IReadOnlyList<FighterData> Heroes { get; }
    public int Power { get; }

    /// <summary>Creates typical teams for different stages of the game, weakest first.</summary>
    public static LabTeam[] CreateTypicalTeams(IReadOnlyList<int> heroIds, IReadOnlyList<int> helperIds)
    {
        return [.. Enumerable.Range(0, 8).Select(CreateTeam)];

        LabTeam CreateTeam(int quality) =>
            new(heroIds, level: 8 + 4 * quality, quality, stars: 1 + quality / 2, helperIds);
    }

    /// <summary>Returns the heroes with the bonus that a level 1 arena building gives them.</summary>
    public IReadOnlyList<FighterData> GetArenaHeroes()
    {
        CityBuildingLevelUpConfig? arena = ConfigDataMgr.Instance.GetBuildingLevelConfigByIDLv((int)EMBuildingType.Arena, 1);
        return [.. Heroes.Select(hero => hero with { EntryBuffs = CityUtil.GetInt(arena?.Efficacy) })];
    }

    /// <summary>Returns copies of the heroes, with attributes scaled up or down so that the team has the given power.</summary>
    public IReadOnlyList<FighterData> ScaleToPower(double power) => [.. Heroes.Select(hero =>
    {
        float[] properties = [.. hero.Properties];
        for (FightPropertyType type = FightPropertyType.Attack; type <= FightPropertyType.Life; type++)
            properties[(int)type] *= (float)(power / Power);
        return hero with { Properties = properties };
    })];

    /// <summary>Creates the data of a hero as the server sends it. The skills have the same level as the hero.</summary>
    private static Common.Hero CreateHeroData(RoleListConfig role, int uid, int level, int quality, int stars)
    {
        var hero = new Common.Hero
        {
            heroId = uid,
            mHeroId = role.RoleID,
            level = level,
            qualityLevel = quality,
            starLevel = Math.Max(stars, role.InitialStar),
        };
        IEnumerable<int> passiveSkills = CityUtil.GetIntInt(role.AutoSkillList).Select(skill => skill.m_Value);
        int[] skills = [role.ProactiveSkill, .. passiveSkills];
        hero.skillList.AddRange(skills.Select(id => new Common.Skill { configId = id, level = level }));
        return hero;
    }
}
