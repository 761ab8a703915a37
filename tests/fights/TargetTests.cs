namespace VelkGame.Tests;

/// <summary>
/// Tests which fighters a skill of the first hero selects. There are five heroes and three monsters, the last one in the back
/// row.
/// </summary>
public class TargetTests
{
    [Theory]
    [InlineData(0, "1")]
    [InlineData(1, "1 2 3 4 5")]
    [InlineData(2, "1 2 3")]
    [InlineData(3, "4 5")]
    [InlineData(4, "100 101 102")]
    [InlineData(5, "100 101")]
    [InlineData(6, "102")]
    [InlineData(6, "100 101", true)] // the back row is empty, so the front row is attacked
    public void Skills_can_target_a_whole_side_or_one_of_its_rows(int range, string targets, bool isBackRowDead = false)
    {
        FightModelBase fight = CreateFight();
        if (isBackRowDead) fight.Roles.monsters[2].currHp = 0;
        Assert.Equal(targets, string.Join(' ', SelectTargets(fight, TargetChoice.All, range: range)));
    }

    /// <summary>
    /// The monsters have 300 of 900, 500 of 5000 and 800 of 900 hit points left. In a choice by hit points, "1;2;0" selects the
    /// two monsters with the most hit points, and "0;2;0" those with the fewest. With a 1 at the end, shares of the maximum are
    /// compared instead.
    /// </summary>
    [Theory]
    [InlineData(TargetChoice.One, "", "101", 101)]
    [InlineData(TargetChoice.All, "", "100 101 102", 101)]
    [InlineData(TargetChoice.Area, "5000", "100 101", 100)]
    [InlineData(TargetChoice.ByHitPoints, "0;1;0", "100")]
    [InlineData(TargetChoice.ByHitPoints, "0;2;1", "101 100")]
    [InlineData(TargetChoice.ByHitPoints, "1;1;0", "102")]
    [InlineData(TargetChoice.ByHitPoints, "1;2;1", "102 100")]
    public void Skills_can_choose_their_targets_by_position_or_hit_points(
        TargetChoice choice, string parameters, string targets, int markedId = 0)
    {
        FightModelBase fight = CreateFight();
        fight.Roles.monsters[0].currHp = 300;
        fight.Roles.monsters[1].currHp = 500;
        fight.Roles.monsters[2].currHp = 800;
        fight.Roles.pointFireId = markedId;
        Assert.Equal(targets, string.Join(' ', SelectTargets(fight, choice, parameters)));
    }

    [Theory]
    [InlineData(TargetChoice.One, "", 1)]
    [InlineData(TargetChoice.Random, "2", 2)]
    [InlineData(TargetChoice.Random, "9", 3)]
    public void Skill_with_random_targets_never_selects_the_same_monster_twice(TargetChoice choice, string parameters, int count)
    {
        FightModelBase fight = CreateFight();
        // Mark a monster as the preferred target and remove the mark again. The removed mark must not affect the selection.
        fight.SelectMonster(fight.Roles.monsters[1]);
        fight.SelectMonster(null);
        fight.Tick();

        int[][] selections = [.. Enumerable.Range(0, 50).Select(_ => SelectTargets(fight, choice, parameters))];
        Assert.All(selections, targets => Assert.Equal(count, targets.Distinct().Count()));
        Assert.Equal([100, 101, 102], selections.SelectMany(targets => targets).Distinct().Order());
    }

    [Theory]
    [InlineData(Buff_MouObj.FriendlySelf, "1")]
    [InlineData(Buff_MouObj.FriendlyAll, "1 2 3 4 5")]
    [InlineData(Buff_MouObj.EnemyAll, "100 101 102")]
    [InlineData(Buff_MouObj.EnemyBack, "102")]
    [InlineData(Buff_MouObj.SkillTarget, "101")]
    public void Buff_applies_to_all_fighters_in_its_range(Buff_MouObj range, string targetIds)
    {
        FightModelBase fight = CreateFight();
        IReadOnlyList<Role> targets =
            fight.Skills.GetBuffTargets((int)range, fight.Roles.heros[0], skillTargets: [fight.Roles.monsters[1]]);
        Assert.Equal(targetIds, string.Join(' ', targets.Select(role => role.data.Uid)));
    }

    private static FightModelBase CreateFight()
    {
        FightEnterData data = Fights.CreateData() with
        {
            tempMonsterList =
            [
                Fights.Monster(place: 0),
                Fights.Monster(place: 1, life: 5000),
                Fights.Monster(place: 2) with { Row = 1 },
            ],
        };
        return Fights.StartOnBoard(EmOperation.Click, ["1 1 2 2 3 3 4 4 5"], data: data);
    }

    /// <summary>Returns the IDs of the targets that a skill of the first hero selects.</summary>
    /// <param name="parameters">The parameters of the choice, as in the skill table.</param>
    /// <param name="range">The skill's target group. By default, it's all monsters.</param>
    private static int[] SelectTargets(
        FightModelBase fight, TargetChoice choice, string parameters = "", int range = 4)
    {
        var config = new RoleSkillListConfig { TargetRange = $"{range}", TargetType = $"{(int)choice};{parameters}" };
        var skill = new SkillKind(config, new Dictionary<int, BuffKind>());
        return [.. fight.Targets.SelectTargets(skill, fight.Roles.heros[0]).Select(role => role.data.Uid)];
    }
}
