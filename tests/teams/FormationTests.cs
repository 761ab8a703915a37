/*
 * Checks the team data without a running game: FormationData, which turns a saved
 * "heroes|soldiers|helpers" string into three lists of five IDs, and FormationModel, which holds
 * the numbered teams and tracks those with unsaved edits. The tests build these objects directly,
 * edit them and compare the resulting lists. The model gets its config files and its technology
 * levels through two callbacks, so a test can supply tables of its own or none.
 */
using Common;
using VelkGame.Content;

namespace VelkGame.Tests;

public class FormationTests
{
    /// <summary>
    /// In "1;2;3;4;5;6;7|x;;9", the sixth and seventh IDs are dropped, "x" and the empty entry
    /// become 0, and 9 keeps its third position. The missing third group is written as five zeros.
    /// </summary>
    [Theory]
    [InlineData("", "0;0;0;0;0|0;0;0;0;0|0;0;0;0;0")]
    [InlineData("11;12;0;0;0|21;22;0;0;0|31;0;0;0;0", "11;12;0;0;0|21;22;0;0;0|31;0;0;0;0")]
    [InlineData("11;12|21|0", "11;12;0;0;0|21;0;0;0;0|0;0;0;0;0")]
    [InlineData("1;2;3;4;5;6;7|x;;9", "1;2;3;4;5|0;0;9;0;0|0;0;0;0;0")]
    public void Missing_or_invalid_IDs_in_a_saved_team_become_empty_slots(string text, string written) =>
        Assert.Equal(written, FormationData.Create(new Team { orderId = 2, formation = text }).Team.formation);

    [Fact]
    public void Hero_gets_its_last_soldier_back_when_it_returns_to_the_team()
    {
        var team = FormationData.Create(new Team { orderId = 1, formation = "11;12;0;0;0|21;22;0;0;0|0;0;0;0;0" });

        // An ID of 0 empties the slot, and soldier 21 leaves together with hero 11. The pairing is
        // remembered, so 21 reappears when 11 enters slot 3.
        team.UpdateHeroByIndex(0, 0);
        Assert.Equal([0, 22, 0, 0, 0], team.soldierList);
        team.UpdateHeroByIndex(3, 11);
        Assert.Equal([0, 22, 0, 21, 0], team.soldierList);
        team.UpdateSoldierByIndex(3, 25);
        // Loading an empty team clears the slots but not the remembered pairing, which by now is
        // hero 11 with soldier 25.
        team.Init(new Team { orderId = 1 });
        Assert.Equal(1, team.EmbattleID);
        team.UpdateHeroByIndex(0, 11);

        Assert.Equal(25, team.GetSoldierByIndex(0));
    }

    [Fact]
    public void Soldier_is_never_in_two_slots_of_a_team()
    {
        var team = FormationData.Create(new Team { orderId = 1, formation = "11;12;0;0;0|21;0;0;0;0|0;0;0;0;0" });
        team.UpdateHeroByIndex(0, 0);
        // Soldier 21 goes to hero 12 while hero 11 is away. When 11 returns, its remembered
        // soldier is taken, so slot 2 stays at 0.
        team.UpdateSoldierByIndex(1, 21);
        team.UpdateHeroByIndex(2, 11);
        Assert.Equal([0, 21, 0, 0, 0], team.soldierList);
    }

    [Fact]
    public void Swapped_heroes_keep_their_soldiers()
    {
        var team = FormationData.Create(new Team { orderId = 1, formation = "11;12;0;0;0|21;22;0;0;0|0;0;0;0;0" });
        team.ChangeHeroIndex(1, 4);
        Assert.Equal([11, 0, 0, 0, 12], team.heroList);
        Assert.Equal([21, 0, 0, 0, 22], team.soldierList);
    }

    [Fact]
    public void Helper_leaves_its_slot_when_it_becomes_a_fighter()
    {
        var team = FormationData.Create(new Team { orderId = 1, formation = "11;0;0;0;0|0;0;0;0;0|12;13;0;0;0" });
        Assert.True(team.heroIsToTeam(13));
        team.UpdateHeroByIndex(4, 13);
        Assert.Equal([12, 0, 0, 0, 0], team.helpHeroList);
    }

    [Fact]
    public void Every_change_marks_the_team_as_unsaved()
    {
        // The edits below apply to the current page, so team 2 is the one expected to be marked.
        var model = new FormationModel(new ConfigDataMgr(_ => null), _ => 0) { currPageIndex = 2 };
        CheckChangedTeams([2], () => model.UpdateFormationNum(3));
        foreach (EmFormationOpeation operation in (EmFormationOpeation[])
            [EmFormationOpeation.SelectHero, EmFormationOpeation.SelectSoldier, EmFormationOpeation.SelectHelpHero])
        {
            model.currOperation = operation;
            CheckChangedTeams([2], () => model.UpdateFormation(id: 11, position: 0));
        }
        CheckChangedTeams([2], () => model.ChangeHeroIndex(0, 1));
        // Team 1 is reported too, because it loses the role that team 2 gains. Both have to be
        // saved.
        CheckChangedTeams([1, 2], () => model.SetDefend(2));
        CheckChangedTeams([1, 3], () => model.SetFightTeam(3));
        CheckChangedTeams([], () => model.SetFightTeam(3));

        void CheckChangedTeams(int[] expected, Action change)
        {
            model.RestOperation();
            change();
            Assert.Equal(expected, model.GetOperationList().Select(team => team.teamId));
        }
    }

    [Fact]
    public void Teams_from_the_server_do_not_overwrite_unsaved_changes()
    {
        var model = new FormationModel(new ConfigDataMgr(_ => null), _ => 0) { currOperation = EmFormationOpeation.SelectHero };
        FormationData changed = model.GetFormationData(1);
        FormationData unchanged = model.GetFormationData(2);
        model.UpdateFormation(id: 11, position: 0);
        // Team 1 has an unsaved hero and keeps 11, while the untouched team 2 takes over 8 at
        // once.
        model.SetTeamListReply([new Team { orderId = 1, formation = "7" }, new Team { orderId = 2, formation = "8" }]);
        Assert.Equal(11, changed.heroList[0]);
        Assert.Equal(8, unchanged.heroList[0]);

        // Dropping the edits brings up the 7 from the earlier reply, so that reply must have been
        // kept.
        model.RestTeamList();
        Assert.Equal(7, changed.heroList[0]);
        Assert.Empty(model.GetOperationList());
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(5, 5)]
    [InlineData(7, 5)]
    [InlineData(12, 10)]
    public void Stance_is_used_at_its_highest_researched_level(int research, int needed)
    {
        var tables = new TableSet();
        foreach (int level in (int[])[1, 5, 10])
        {
            var row = new EmbattleEffectConfig
            {
                EmbattleID = 2,
                Unlock = $"0;7;{level}",
                Attribute1 = "1;0;300|1;1;0.5|2;0;9",
                Attribute2 = "1;0;2",
                Attribute3 = "1;0;3",
                Attribute4 = "1;0;4",
                Attribute5 = "1;0;5",
            };
            tables.Add(row, 2, level);
        }
        Dictionary<string, byte[]> files = tables.GetFiles().ToDictionary(file => file.Resource, file => file.Content);

        var model = new FormationModel(new ConfigDataMgr(files.GetValueOrDefault), technology => technology == 7 ? research : 0);
        FormationPreData stance = model.GetFormationPreData(2)!;

        Assert.Equal(needed, stance.scienceLevel);
        Assert.Equal(
            [300, 2, 3, 4, 5], Enumerable.Range(1, 5).Select(place => stance.GetPropValue(place, FightPropertyType.Attack)));
        Assert.Equal(0.5f, stance.GetPropRate(1, FightPropertyType.Attack));
    }
}
