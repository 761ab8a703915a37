namespace VelkGame.Tests;

/// <summary>Whom a skill of the first hero can reach: his team of five, and three monsters of which the last stands behind.</summary>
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
    [InlineData(6, "100 101", true)] // nobody stands there any more
    public void A_range_is_a_side_or_one_of_its_rows(int range, string reached, bool isLastDead = false)
    {
        FightModelBase fight = Fights.OnBoard(EmOperation.Click, ["1 1 2 2 3 3 4 4 5"], data: Fights.Entry() with
        {
            tempMonsterList = [Fights.Monster(place: 0), Fights.Monster(place: 1), Fights.Monster(place: 2) with { Row = 1 }],
        });
        if (isLastDead) fight.Roles.monsters[2].currHp = 0;
        List<Role> targets = fight.Targets.InRange(range, fight.Roles.heros[0], fallBack: true);
        Assert.Equal(reached, string.Join(' ', targets.Select(role => role.data.Uid)));
    }
}
