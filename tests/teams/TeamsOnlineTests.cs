/*
 * Plays with teams through a PlayerGame whose save is a file in a temporary folder, so a second
 * game started on that folder reads back what the first one stored. The tests change the player's
 * formation model with PutHero, send it with SetTeamReply and compare hero lists, in which an
 * entry is a hero ID at its position and 0 is an empty position. The model is reached through
 * static state, so one game has to be disposed before the next one starts. SaveTeams covers the
 * way to the server, and the tests about unsaved changes look at the model before or after that
 * point.
 */
using Client;
using Server;

namespace VelkGame.Tests;

/// <summary>Tests of saving teams on the server, and of fighting with them.</summary>
[Collection("Game")]
public sealed class TeamsOnlineTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test, so tests don't see each other's
    /// saves. The games are disposed at the end of the test methods, before Dispose deletes the
    /// folder.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory().FullName;

    /// <summary>
    /// Looked up at every use, so after a restart it gives the model of the new game and not the
    /// one of the disposed game.
    /// </summary>
    private static FormationModel Teams => PlayerGame.Player.formationModel;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void Saved_team_is_still_there_after_a_restart()
    {
        List<int> heroes;
        using (PlayerGame game = StartGame())
        {
            int[] owned = [.. PlayerGame.Roster.GetHeroData().Keys];
            // Selects the team that PutHero and GetCurrFormationData work on. Without it, the
            // changes would go to team 1, as in the test of a refused save.
            Teams.currPageIndex = 2;
            PutHero(owned[0], 1);
            PutHero(owned[1], 4);
            Teams.UpdateFormationNum(2);
            Teams.SetFightTeam(2);
            // A copy, because the model goes on using its own list and the expected heroes must
            // outlive this game.
            heroes = [.. Teams.GetCurrFormationData().heroList];
            Assert.Equal([0, owned[0], 0, 0, owned[1]], heroes);
            SaveTeams(game);
            Assert.Empty(Teams.GetOperationList());
        }

        using PlayerGame restarted = StartGame();
        FormationData team = Teams.GetDefaultFormationData();
        Assert.Equal(2, team.teamId);
        Assert.Equal(2, team.EmbattleID);
        Assert.Equal(heroes, team.heroList);
        // Positions count from 0 but stances from 1: the heroes at positions 1 and 4 have stances
        // 2 and 5.
        Assert.Equal([1, 4], FightUtil.CreateHeroes(team).Select(hero => hero.Stance - 1));
    }

    [Fact]
    public void Discarding_changes_restores_the_last_saved_team()
    {
        using PlayerGame game = StartGame();
        int[] owned = [.. PlayerGame.Roster.GetHeroData().Keys];
        Teams.currPageIndex = 2;
        PutHero(owned[0], 1);
        SaveTeams(game);
        // This second hero is never sent, so discarding has to remove it and leave the first one,
        // which was saved.
        PutHero(owned[1], 0);
        Teams.RestTeamList();
        Assert.Equal([0, owned[0], 0, 0, 0], Teams.GetCurrFormationData().heroList);
    }

    [Fact]
    public void Discarding_changes_keeps_a_team_that_is_still_being_saved()
    {
        using PlayerGame game = StartGame();
        int[] owned = [.. PlayerGame.Roster.GetHeroData().Keys];
        Teams.currPageIndex = 2;
        PutHero(owned[0], 1);
        // The save must stay unanswered until the assertion has run, so the assertion belongs
        // inside this block.
        using (new ServerSilence(game.Online.Server))
        {
            PlayerGame.Player.SetTeamReply();
            PutHero(owned[1], 0);
            // The hero at position 1 has been sent but not confirmed, the one at position 0 has
            // not been sent. Going back to the last confirmed team would lose both, so the sent
            // team is the one to return to.
            Teams.RestTeamList();
            Assert.Equal([0, owned[0], 0, 0, 0], Teams.GetCurrFormationData().heroList);
        }
    }

    [Fact]
    public void Older_list_from_the_server_does_not_replace_a_team_that_is_still_being_saved()
    {
        using PlayerGame game = StartGame();
        int[] owned = [.. PlayerGame.Roster.GetHeroData().Keys];
        Teams.currPageIndex = 2;
        List<int> heroesBeforeReply = [];
        // Records the team at the moment the save is answered. A look at the end of the test would
        // be too late, because the reply to the save could already have repaired a team that the
        // older list had overwritten. A second reply would append five more entries and fail the
        // comparison.
        MessagePublisher.Instance.Subscribe<SetTeamReply>(
            _ => heroesBeforeReply.AddRange(Teams.GetCurrFormationData().heroList));
        // Requested before the hero is placed, so the answer describes the team without that hero.
        PlayerGame.Player.GetTeamList();
        PutHero(owned[0], 1);
        SaveTeams(game);
        Assert.Equal([0, owned[0], 0, 0, 0], heroesBeforeReply);
    }

    [Fact]
    public void Helper_gives_the_team_one_percent_of_its_attributes()
    {
        using PlayerGame game = StartGame();
        FormationData team = Teams.GetFormationData(1);
        HeroDevelopData helper = PlayerGame.Roster.GetHeroData().Values.First();
        // Empties the hero's own position first, so that the hero counts only as a helper. Both
        // readings then come from the same fighter, the first one left in the team.
        team.UpdateHeroByIndex(team.GetIndexByHeroId(helper.m_Uid), 0);
        float[] before = FightUtil.CreateHeroes(team)[0].Properties;
        team.UpdateHelpHeroByIndex(0, helper.m_Uid);
        float[] after = FightUtil.CreateHeroes(team)[0].Properties;

        // An attribute of 250, for example, has to add 2.5. The tolerance absorbs the rounding of
        // float values.
        foreach (FightPropertyType type in HeroDevelopData.MainTypes)
            Assert.Equal(helper.GetPorp(type)!.m_TrueValue / 100, after[(int)type] - before[(int)type], 0.01);
    }

    [Fact]
    public void Fight_starts_with_the_specified_team_and_buffs()
    {
        const int buff = 7;
        using PlayerGame game = StartGame();
        int hero = PlayerGame.Roster.GetHeroData().Keys.Last();
        SoldierDevelopData soldier = PlayerGame.Roster.GetSoldierData().Values.First();
        Teams.currPageIndex = 2;
        PutHero(hero, 1);
        FormationData team = Teams.GetCurrFormationData();
        // Uses the same position as the hero, so that this fighter leads the soldier.
        team.UpdateSoldierByIndex(1, soldier.m_Uid);
        // The team is neither saved nor chosen with SetFightTeam, so it reaches the fight through
        // this setup alone.
        FightUtil.EnterFight(new FightSetup(EMFightSource.Arena)
        {
            Team = team,
            EntryBuffs = [buff],
            Enemies = Fights.CreateData().tempMonsterList,
            Node = new() { SuggestFighting = team.power / 2 },
        });
        game.Online.App.Step(0.1);

        FightEnterData entry = FightUtil.Session.Model.enterData!;
        FighterData fighter = Assert.Single(entry.heroList);
        Assert.Equal(hero, fighter.Uid);
        Assert.Equal(soldier.m_SoldierID, fighter.SoldierId);
        Assert.Equal([buff], fighter.EntryBuffs);
        // The difficulty is 3, because the team has twice the suggested power.
        Assert.Equal(3, entry.Difficulty);
        FightUtil.FightContr.ExitFight(false);
    }

    [Fact]
    public void Changes_are_undone_if_the_server_refuses_to_save_a_team()
    {
        using PlayerGame game = StartGame();
        List<int> before = [.. Teams.GetFormationData(1).heroList];
        PutHero(before[0], 4);
        SaveTeams(game);
        // The server having handled the request doesn't mean that the client has undone the change
        // yet. The condition relies on position 4 being empty at the start, as the hero was put
        // there only by this test.
        game.Online.WaitUntil(() => Teams.GetFormationData(1).heroList[4] == 0);
        Assert.Equal(before, Teams.GetFormationData(1).heroList);
        Assert.NotNull(MainScreenGame.Tip);
    }

    private PlayerGame StartGame() => new(Path.Combine(_folder, "player.json"));

    private static void PutHero(int hero, int position)
    {
        // UpdateFormation gets only a hero and a position and takes the kind of operation from
        // this property, so it is set before every call.
        Teams.currOperation = EmFormationOpeation.SelectHero;
        Teams.UpdateFormation(hero, position);
    }

    /// <summary>Saves the teams, and waits until the server has handled the request.</summary>
    private static void SaveTeams(PlayerGame game)
    {
        PlayerGame.Player.SetTeamReply();
        // SetTeamReply doesn't wait for an answer. This unrelated request is sent after it, so its
        // reply shows that the server is done with the teams, even if it refused them.
        game.Online.Send<GetHeroSkillCdInfoReply>(new ClientMessage { getHeroSkillCdInfo = new() });
    }
}
