namespace VelkGame;

/// <summary>All heroes and monsters in a fight. Methods that look for a single fighter return the first match.</summary>
public sealed class RoleModel
{
    public List<HeroData> heros { get; } = [];
    public List<MonsterData> monsters { get; } = [];

    /// <summary>ID of the monster that's marked as the preferred target; 0 if there's none.</summary>
    public int pointFireId { get; internal set; }

    /// <summary>Returns all heroes and then all monsters, including dead ones.</summary>
    public IEnumerable<Role> GetRoles() => [.. heros, .. monsters];

    public HeroData? GetHeroByUid(int uid) => heros.Find(hero => hero.data.Uid == uid);

    public List<HeroData> GetHerosByColor(EMElementColor color) => heros.FindAll(hero => hero.currColor == color);

    public List<Role> GetFriends(Role role) => GetLivingFighters(role.camp);

    public List<Role> GetEnermies(Role role) => GetLivingFighters(role.camp == Role.Camp.Red ? Role.Camp.Black : Role.Camp.Red);

    /// <summary>Returns the first hero that can use their skill now.</summary>
    public HeroData? GetHeroCanUseSkill() => heros.Find(hero =>
        hero is { isClickSkill: true, ActiveSkill: not null, CanAct: true, IsSilencing: false });

    /// <summary>Returns whether soldiers from a column can hit a living monster.</summary>
    public bool isAtkMonster(int column) => monsters.Exists(monster => !monster.isDie && monster.isSrtike(column));

    /// <summary>Returns whether soldiers from this column or an adjacent one can hit a living monster.</summary>
    public bool checkScope(int column) => isAtkMonster(column - 1) || isAtkMonster(column) || isAtkMonster(column + 1);

    /// <summary>Adds a monster. It replaces the one that an earlier wave had in the same position.</summary>
    internal void AddMonster(MonsterData monster)
    {
        int place = monsters.FindIndex(other => other.row == monster.row && other.column == monster.column);
        if (place < 0) monsters.Add(monster);
        else monsters[place] = monster;
    }

    private List<Role> GetLivingFighters(Role.Camp camp) =>
        camp == Role.Camp.Red ? [.. heros.Where(hero => !hero.isDie)] : [.. monsters.Where(monster => !monster.isDie)];
}
