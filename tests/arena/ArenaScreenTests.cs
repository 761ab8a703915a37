using Common;
using PVP;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The way through the arena, with the local server behind it.</summary>
[Collection("Game")]
public sealed class ArenaScreenTests : IDisposable
{
    private readonly PlayerGame _game = new();
    private readonly UI_ArenaMainPanel _arena;

    public ArenaScreenTests()
    {
        UIManager.Instance.Open(ComDef.ArenaUI, push: true);
        _arena = (UI_ArenaMainPanel)UIManager.Instance.GetTaskBaseByName(ComDef.ArenaUI)!.mWindow!.Content!;
        // Whoever comes without a standing gets it here.
        _game.Online.Until(() => Player.arenaData.Endtime > 0);
    }

    private static PlayerContext Player => PlayerContext.Instance;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_search_leads_through_the_gate_to_an_opponent_and_back()
    {
        Assert.True(_arena.m_Grade.Visible);
        Assert.False(_arena.m_Attack.Touchable);
        _arena.m_Find.Click();
        _game.Online.Until(() => _arena.m_Attack.Touchable);
        Assert.False(_arena.m_Grade.Visible);
        Assert.Equal(Player.curTargetArenaData!.User.name, _arena.m_Ready.m_UserName.Text);
        Assert.Equal(5, Player.curTargetArenaData.Fighters.Select(fighter => fighter.Stance).Distinct().Count());

        // The chosen team stays against another opponent.
        ArenaOpponent first = Player.curTargetArenaData;
        _arena.m_TeamList.Page = 2;
        _arena.m_Change.Click();
        Assert.False(_arena.m_Attack.Touchable);
        _game.Online.Until(() => Player.curTargetArenaData != first && _arena.m_Attack.Touchable);
        Assert.Equal((2, 3), (_arena.m_TeamList.Page, Player.formationModel.currPageIndex));

        _arena.m_Back.Click();
        Assert.True(_arena.m_Grade.Visible);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.ArenaUI));
        _arena.m_Back.Click();
        Assert.False(UIManager.Instance.IsUIShow(ComDef.ArenaUI));
    }

    [Fact]
    public void Whoever_looks_at_his_teams_while_another_opponent_is_sought_can_fight_that_one()
    {
        _arena.m_Find.Click();
        _game.Online.Until(() => _arena.m_Attack.Touchable);
        ArenaOpponent first = Player.curTargetArenaData!;
        _arena.m_Change.Click();
        _arena.m_Use.Click();
        _game.Online.Until(() => Player.curTargetArenaData != first);
        UIManager.Instance.CloseUI(ComDef.FormationUITask);
        Assert.Equal((true, Player.curTargetArenaData!.User.name), (_arena.m_Attack.Touchable, _arena.m_Ready.m_UserName.Text));
    }

    [Fact]
    public void Whoever_fills_a_place_of_his_defence_attacks_with_the_same_team_as_before()
    {
        FormationModel teams = Player.formationModel;
        teams.GetFormationData(2).UpdateHeroByIndex(0, teams.GetFormationData(1).heroList.First(hero => hero > 0));
        teams.SetDefend(2);
        _arena.Refresh();
        _arena.m_HeroList.m_HeroList.ChildAt(4).Click();
        _game.Online.Until(() => FormationController.GetView() != null);
        Assert.True(FormationController.GetView()!.SaveTeam());
        Assert.Equal((2, 1), (teams.GetDefFormationData()!.teamId, teams.GetDefaultFormationData().teamId));
    }

    [Fact]
    public void Nobody_turns_back_from_a_fight_that_he_has_asked_for()
    {
        _arena.m_Find.Click();
        _game.Online.Until(() => _arena.m_Attack.Touchable);
        _game.Online.Server.Edit(game => game.Save.Currencies[CURRENCY_TYPE.CURRENCY_TYPE_ARENA_TICKET] = 0);
        _arena.m_Attack.Click();
        Assert.True(GameSceneMgr.CloudsAreClosed);
        _game.Online.Until(() => !GameSceneMgr.CloudsAreClosed);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.ArenaUI));
    }

    [Fact]
    public void A_refused_search_and_a_refused_result_change_nothing()
    {
        Player.arenaData.Score = 700;
        _game.Online.Server.Edit(game => game.Save.Currencies[CURRENCY_TYPE.CURRENCY_TYPE_ARENA_TICKET] = 0);
        Player.GetPvpTarget(PlayerContext.ChangeOpponent);
        _game.Online.Until(() => UIManager.Instance.IsUIShow(ComDef.TipsPanel));
        Assert.Null(Player.curTargetArenaData);
        Assert.True(_arena.m_Grade.Visible);

        Player.GetPvpReward(won: true);
        bool ended = false;
        EventManager.AddListener(EventNameConstant.EventOnOpenPvpLoseTask, _ => ended = true);
        _game.Online.Until(() => ended);
        Assert.Equal((700, 1), (Player.arenaData.Score, Player.arenaData.Grade));
    }
}
