namespace VelkGame;

/// <summary>Selects the targets of skills.</summary>
public sealed class TargetSelector(FightModelBase fight)
{
    /// <summary>Maximum distance from the center of an area skill, in rows and columns.</summary>
    private const int AreaReach = 3;

    public List<Role> SelectTargets(SkillKind skill, Role attacker)
    {
        attacker.AtkDamageRates.Clear();
        List<Role> candidates = GetFightersInRange(skill.Range, attacker, fallBack: true);
        int chance = fight.Random.Next(0, candidates.Count);
        if (candidates.Count == 0) return candidates;

        int focus = fight.Roles.pointFireId;
        Role center = candidates.Find(role => focus != 0 && role is MonsterData && role.data.Uid == focus) ?? candidates[chance];
        (int kind, int b, int c, int d) = skill.Choice;
        return kind switch
        {
            0 => [center],
            1 or 4 => candidates,
            2 => SelectArea(center, attacker, b / 10000f),
            3 => PickRandom(candidates, b),
            5 => SelectByHitPoints(candidates, descending: b != 0, count: c, isRelative: d != 0),
            _ => [],
        };
    }

    /// <summary>Returns the living fighters in range.</summary>
    /// <param name="range">
    /// 0: the fighter itself. 1 to 3: all allies, their front row, their back row. 4 to 6: the same for enemies.
    /// </param>
    /// <param name="fallBack">Whether to return the whole side if the row is empty.</param>
    public List<Role> GetFightersInRange(int range, Role fighter, bool fallBack)
    {
        if (range == 0) return [fighter];
        if (range is < 0 or > 6) return [];
        List<Role> side = range <= 3 ? fight.Roles.GetFriends(fighter) : fight.Roles.GetEnermies(fighter);
        List<Role> row = (range % 3) switch
        {
            2 => side.FindAll(other => other.row == 0),
            0 => side.FindAll(other => other.row != 0),
            _ => side,
        };
        return row.Count == 0 && fallBack ? side : row;
    }

    private List<Role> SelectArea(Role center, Role attacker, float damageRate)
    {
        List<Role> hit = fight.Roles.GetFriends(center).FindAll(role =>
            Math.Abs(role.row - center.row) <= AreaReach && Math.Abs(role.column - center.column) <= AreaReach);
        foreach (Role role in hit)
            if (role != center) attacker.AtkDamageRates[role] = damageRate;
        return hit;
    }

    private List<Role> PickRandom(List<Role> candidates, int count)
    {
        List<(Role Role, int Key)> drawn = candidates.ConvertAll(role => (role, fight.Random.Next(0, candidates.Count)));
        return [.. drawn.OrderBy(draw => draw.Key).Take(count).Select(draw => draw.Role)];
    }

    private static List<Role> SelectByHitPoints(List<Role> candidates, bool descending, int count, bool isRelative)
    {
        float Key(Role role) => isRelative ? role.currHp / role.maxHp : role.currHp;
        IOrderedEnumerable<Role> ordered = descending ? candidates.OrderByDescending(Key) : candidates.OrderBy(Key);
        return [.. ordered.Take(count)];
    }
}
