namespace VelkGame;

/// <summary>Selects the targets of skills.</summary>
public sealed class TargetSelector(FightModelBase fight)
{
    /// <summary>Maximum distance from the center of an area skill, in rows and columns.</summary>
    private const int AreaReach = 3;

    public List<Role> SelectTargets(SkillKind skill, Role attacker)
    {
        attacker.AtkDamageRates.Clear();
        List<Role> candidates = GetTargetGroup(skill.Range, attacker, fallBack: true);
        if (candidates.Count == 0) return candidates;

        // Always draw a random number, even if it isn't needed. Otherwise, all later draws would change.
        Role random = candidates[fight.Random.Next(0, candidates.Count)];
        Role main = FindMarkedMonster(candidates) ?? random;
        return skill.Choice switch
        {
            TargetChoice.One => [main],
            TargetChoice.All or TargetChoice.Everyone => candidates,
            TargetChoice.Area => SelectAreaAndSetDamageRates(main, attacker, damageRate: skill.ChoiceParameters[0] / 10000f),
            TargetChoice.Random => PickRandom(candidates, count: skill.ChoiceParameters[0]),
            TargetChoice.ByHitPoints => SelectByHitPoints(candidates, skill.ChoiceParameters),
            _ => [],
        };
    }

    /// <summary>Returns the living fighters of a target group, such as the front row of the enemies.</summary>
    /// <param name="group">
    /// A value of <see cref="Buff_MouObj"/>, from <see cref="Buff_MouObj.FriendlySelf"/> to <see cref="Buff_MouObj.EnemyBack"/>.
    /// </param>
    /// <param name="fallBack">Whether to return the whole side if the row is empty.</param>
    public List<Role> GetTargetGroup(int group, Role fighter, bool fallBack)
    {
        if (group == (int)Buff_MouObj.FriendlySelf) return [fighter];
        if (group is < 0 or > (int)Buff_MouObj.EnemyBack) return [];

        bool isFriendly = group <= (int)Buff_MouObj.FriendlyBack;
        List<Role> side = isFriendly ? fight.Roles.GetFriends(fighter) : fight.Roles.GetEnermies(fighter);
        List<Role> row = (Buff_MouObj)group switch
        {
            Buff_MouObj.FriendlyFront or Buff_MouObj.EnemyFront => side.FindAll(other => other.row == 0),
            Buff_MouObj.FriendlyBack or Buff_MouObj.EnemyBack => side.FindAll(other => other.row != 0),
            _ => side,
        };
        return row.Count == 0 && fallBack ? side : row;
    }

    /// <summary>Finds the monster that the player has marked as the preferred target.</summary>
    private Role? FindMarkedMonster(List<Role> candidates)
    {
        int markedId = fight.Roles.pointFireId;
        if (markedId == 0) return null;

        return candidates.Find(role => role is MonsterData && role.data.Uid == markedId);
    }

    /// <summary>
    /// Returns all fighters near the center, and reduces the damage to everyone except the fighter in the center.
    /// </summary>
    private List<Role> SelectAreaAndSetDamageRates(Role center, Role attacker, float damageRate)
    {
        List<Role> hit = fight.Roles.GetFriends(center).FindAll(role =>
            Math.Abs(role.row - center.row) <= AreaReach && Math.Abs(role.column - center.column) <= AreaReach);
        foreach (Role role in hit)
            if (role != center) attacker.AtkDamageRates[role] = damageRate;
        return hit;
    }

    private List<Role> PickRandom(List<Role> candidates, int count)
    {
        // Draw a number for each candidate and sort them by it.
        List<(Role Role, int Order)> drawn = candidates.ConvertAll(role => (role, fight.Random.Next(0, candidates.Count)));
        return [.. drawn.OrderBy(draw => draw.Order).Take(count).Select(draw => draw.Role)];
    }

    private static List<Role> SelectByHitPoints(List<Role> candidates, int[] parameters)
    {
        bool isHighestFirst = parameters[0] != 0;
        int count = parameters[1];
        bool isRelative = parameters[2] != 0;

        IEnumerable<Role> sorted = isHighestFirst
            ? candidates.OrderByDescending(GetHitPoints)
            : candidates.OrderBy(GetHitPoints);
        return [.. sorted.Take(count)];

        float GetHitPoints(Role role) => isRelative ? role.currHp / role.maxHp : role.currHp;
    }
}
