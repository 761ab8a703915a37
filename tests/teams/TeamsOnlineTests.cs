using Client;
using Server;

namespace VelkGame.Tests;

/// <summary>Saving teams on the server, and fighting with them.</summary>
[Collection("Game")]
public sealed class TeamsOnlineTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory().FullName;

    private static FormationModel Teams => PlayerGame.Player.formationModel;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void Saved_team_is_still_there_after_a_restart()
    {
        int[] heroes;
        using (PlayerGame game = Open())
        {
            heroes = [.. PlayerGame.Roster.GetHeroData().Keys];
            Teams.currPageIndex = 2;
            Place(heroes[0], 1);
            Place(heroes[1], 4);
            Teams.UpdateFormationNum(2);
            Teams.SetFightTeam(2);
            Save(game);
            Assert.Empty(Teams.GetOperationList());

            Place(heroes[2], 0);
            Teams.RestTeamList();
            Assert.Equal([0, heroes[0], 0, 0, heroes[1]], Teams.GetCurrFormationData().heroList);
        }

        using PlayerGame again = Open();
        FormationData team = Teams.GetDefaultFormationData();
        Assert.Equal((2, 2), (team.teamId, team.EmbattleID));
        Assert.Equal([0, heroes[0], 0, 0, heroes[1]], team.heroList);
        Assert.Equal([1, 4], FightUtil.CreateHeroes(team).Select(hero => hero.Stance - 1));
    }

    [Fact]
    public void Helper_gives_the_team_one_percent_of_its_attributes()
    {
        using PlayerGame game = Open();
        FormationData team = Teams.GetFormationData(1);
        HeroDevelopData helper = PlayerGame.Roster.GetHeroData().Values.First();
        team.UpdateHeroByIndex(team.GetIndexByHeroId(helper.m_Uid), 0);
        float[] alone = FightUtil.CreateHeroes(team)[0].Properties;
        team.UpdateHelpHeroByIndex(0, helper.m_Uid);
        float[] helped = FightUtil.CreateHeroes(team)[0].Properties;

        for (FightPropertyType type = FightPropertyType.Attack; type <= FightPropertyType.Life; type++)
            Assert.Equal(helper.GetPorp(type)!.m_TrueValue / 100, helped[(int)type] - alone[(int)type], 0.01);
    }

    [Fact]
    public void Fight_uses_the_given_team_and_buffs()
    {
        const int blessing = 7;
        using PlayerGame game = Open();
        int hero = PlayerGame.Roster.GetHeroData().Keys.Last();
        Teams.currPageIndex = 2;
        Place(hero, 1);
        SoldierDevelopData soldier = PlayerGame.Roster.GetSoldierData().Values.First();
        Teams.GetCurrFormationData().UpdateSoldierByIndex(1, soldier.m_Uid);
        FightUtil.EnterFight(new FightSetup(EMFightSource.Arena)
        {
            Team = Teams.GetCurrFormationData(), EntryBuffs = [blessing], Enemies = Fights.CreateData().tempMonsterList,
            Node = new() { SuggestFighting = Teams.GetCurrFormationData().power / 2 },
        });
        game.Online.App.Step(0.1);
        FightEnterData entry = FightUtil.Session.Model.enterData!;
        // The team has twice the suggested power.
        Assert.Equal(3, entry.Difficulty);
        FighterData fighter = Assert.Single(entry.heroList);
        Assert.Equal(
            (hero, soldier.m_SoldierID, blessing), (fighter.Uid, fighter.SoldierId, Assert.Single(fighter.EntryBuffs)));
        FightUtil.FightContr.ExitFight(false);
    }

    [Fact]
    public void Team_that_the_server_refuses_is_restored()
    {
        using PlayerGame game = Open();
        List<int> before = [.. Teams.GetFormationData(1).heroList];
        Place(before[0], 4);
        Save(game);
        game.Online.WaitUntil(() => Teams.GetFormationData(1).heroList[4] == 0);
        Assert.Equal(before, Teams.GetFormationData(1).heroList);
        Assert.NotNull(MainScreenGame.Tip);
    }

    private PlayerGame Open() => new(Path.Combine(_folder, "player.json"));

    private static void Place(int hero, int position)
    {
        Teams.currOperation = EmFormationOpeation.SelectHero;
        Teams.UpdateFormation(hero, position);
    }

    /// <summary>Saves the teams, and waits until the server has handled the request.</summary>
    private static void Save(PlayerGame game)
    {
        PlayerGame.Player.SetTeamReply();
        game.Online.Send<GetHeroSkillCdInfoReply>(new ClientMessage { getHeroSkillCdInfo = new() });
    }
}
