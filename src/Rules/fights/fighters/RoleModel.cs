namespace VelkGame;

/// <summary>Who takes part in a fight. Lists keep the order in which fighters came; the first one wins ties.</summary>
public sealed class RoleModel
{
    public List<HeroData> heros { get; } = [];
    public List<MonsterData> monsters { get; } = [];

    /// <summary>The monster that the player wants attacked first; 0 for none.</summary>
    public int pointFireId { get; internal set; }

    /// <summary>Heroes, then monsters, the dead included.</summary>
    public IEnumerable<Role> GetRoles() => [.. heros, .. monsters];

    public HeroData? GetHeroByUid(int uid) => heros.Find(hero => hero.data.Uid == uid);

    public List<HeroData> GetHerosByColor(EMElementColor color) => heros.FindAll(hero => hero.currColor == color);

    public List<Role> GetFriends(Role role) => Living(role.camp);

    public List<Role> GetEnermies(Role role) => Living(role.camp == Role.Camp.Red ? Role.Camp.Black : Role.Camp.Red);

    /// <summary>The first hero that could cast its skill now.</summary>
    public HeroData? GetHeroCanUseSkill() => heros.Find(hero =>
        hero is { isClickSkill: true, ActiveSkill: not null, CanAct: true, IsSilencing: false });

    /// <summary>Whether soldiers of a column reach a living monster.</summary>
    public bool isAtkMonster(int column) => monsters.Exists(monster => !monster.isDie && monster.isSrtike(column));

    /// <summary>The same for a column or one beside it.</summary>
    public bool checkScope(int column) => isAtkMonster(column - 1) || isAtkMonster(column) || isAtkMonster(column + 1);

    /// <summary>A new monster takes the place of the one that stood where it stands.</summary>
    internal void AddMonster(MonsterData monster)
    {
        int place = monsters.FindIndex(other => other.row == monster.row && other.column == monster.column);
        if (place < 0) monsters.Add(monster);
        else monsters[place] = monster;
    }

    private List<Role> Living(Role.Camp camp) =>
        camp == Role.Camp.Red ? [.. heros.Where(hero => !hero.isDie)] : [.. monsters.Where(monster => !monster.isDie)];
}
