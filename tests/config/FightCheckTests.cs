/*
 * Fills a TableSet with small, partly broken tables, runs FightCheck on them and compares the
 * complete list of problems. Rows refer to each other by ID, so a row that is added or removed
 * here can change what is reported for another one.
 */
using VelkGame.Content;

namespace VelkGame.Tests;

public sealed class FightCheckTests
{
    [Fact]
    public void Table_errors_that_would_break_a_fight_are_reported()
    {
        var tables = new TableSet();
        // The loop ends at 4, so level 5 is the one reported as missing.
        for (int level = -5; level <= 4; level++) tables.Add(new SceneDifficultyLevelConfig { Integral = level }, level);
        tables.Add(new RoleListConfig { RoleID = 1, NormalAttack = 11, ProactiveSkill = 12 }, 1);
        tables.Add(new RoleSkillListConfig { ID = 11, BuffList = "21;1|22" }, 11);
        // Buff 21 refers to itself, which is accepted, and to 23, which doesn't exist.
        tables.Add(new NewBuffListConfig { ID = 21, Fuction = "16|0;21|8;23" }, 21);
        tables.Add(new NewSceneNodeListConfig { DungeonID = 5, Node = 1, ChessboardInitialize = 9 }, 5, 1);
        tables.Add(new ElementListConfig { ElementID = "1", DelTime = 0.2f }, "1");
        // The position covers columns 0 to 7, which leaves column 8 without a monster in wave 2.
        tables.Add(
            new FormationCoordinateConfig { FormationID = 1, PositionSort = 1, SufferAttackRange = "0|1|2|3|4|5|6|7" }, 1, 1);
        tables.Add(
            new SceneDungeonMonsterConfig
            {
                ID = 7, MonsterGroupID = 3, Wave = 2, FormationID = 1, PositionSort = 1, MonsterID = 2,
            },
            7);

        new FightCheck(tables).Run();

        Assert.Equal(
            [
                "RoleListConfig[1]: there is no skill 12",
                "RoleSkillListConfig[11]: there is no buff 22",
                "NewBuffListConfig[21]: there is no buff 23",
                "NewSceneNodeListConfig[5, 1]: there is no board 9",
                "SceneDifficultyLevelConfig: there is no level 5",
                "ElementListConfig[1].DelTime: it must be above 0.29",
                "SceneDungeonMonsterConfig: wave 2 of group 3: there is no role 2",
                "SceneDungeonMonsterConfig: wave 2 of group 3: there is no monster above column 8",
            ],
            tables.Problems);
    }
}
