using Common;
using UIPrefab;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The team screen, tapped and drawn as a player would, with the local server behind it.</summary>
[Collection("Game")]
public sealed class TeamScreenTests : IDisposable
{
    private readonly MainScreenGame _game = new(game =>
    {
        game.Save.User.level = 16;
        foreach (int role in (int[])[2004, 2005, 2006, 2007, 2008]) game.GiveHero(role);
    });

    private static FormationModel Teams => PlayerContext.Instance.formationModel;
    private static List<int> Shown => Teams.GetCurrFormationData().heroList;
    private UI_FormationView View => FormationController.GetView()!;

    public TeamScreenTests()
    {
        FormationController.Open();
        _game.Online.Until(() => FormationController.GetView() != null);
        _game.App.Step(1);
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Heroes_and_soldiers_are_chosen_moved_and_saved()
    {
        List<int> before = [.. Shown];
        Tap(View.GetHeroItemAdd(3)!);
        // The player taps one that stands in the team already, then one who is free.
        Tap(View.GetHeroItemSelectById(Role(before[0]))!);
        Assert.Equal(before, Shown);
        Tap(View.GetHeroItemSelectById(2005)!);
        Assert.Equal(2005, Role(Shown[3]));

        // Another kind of picker comes when the first has gone; it offers soldiers of the hero's element.
        Tap(View.GetSoldierItemAdd(0)!);
        Assert.Equal(EmFormationOpeation.SelectSoldier, Teams.currOperation);
        int old = Teams.GetSoldierIdByIndex(0);
        Tap(View.GetSoldierItemSelect(1)!);
        Assert.NotEqual(old, Teams.GetSoldierIdByIndex(0));
        // Whoever is quicker than the picker gets the next one, and can still close it.
        _game.Tap(View.m_DownBtn);
        _game.App.Step(0.1);
        Tap(View.GetHeroItemAdd(1)!);
        Assert.Equal((EmFormationOpeation.SelectHero, 1, true), (Teams.currOperation, Teams.currIdnex, View.m_DownBtn.Visible));
        Tap(View.m_DownBtn);

        Tap(View.m_FormationManageBtn);
        var stances = (UI_FormationAdjustView)View.Parent!.Children[^1];
        Node places = stances.m_formatinModelPanel.m_Formation_12;
        (float fromX, float fromY) = Middle(places.ChildAt(0));
        (float toX, float toY) = Middle(places.ChildAt(4));
        _game.App.Drag(fromX, fromY, toX, toY).Step(0.5);
        Assert.Equal([0, before[1], before[2], Shown[3], before[0]], Shown);
        List<int> changed = [.. Shown];

        Tap(stances.m_SureBtn);
        Assert.Empty(Teams.GetOperationList());
        _game.Online.Ask<Server.GetVigorPointReply>(new Client.ClientMessage { getVigorPoint = new() });
        Assert.Equal(changed, Shown);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Whoever_leaves_with_changes_is_asked(bool saves)
    {
        List<int> before = [.. Shown];
        Tap(View.m_paging.m_Btn2);
        Assert.Equal(2, Teams.currPageIndex);
        Tap(View.GetHeroItemAdd(0)!);
        Tap(View.GetHeroItemSelectById(2005)!);
        Tap(View.m_BackBtn);

        Assert.True(UIManager.Instance.IsUIShow(ComDef.FormationUITask));
        var question = (UI_PopUpPanel)UIManager.Instance.GetTaskBaseByName(ComDef.PopUpPanel)!.mWindow!.Content!;
        Tap(saves ? question.m_Btn_ok : question.m_Btn_cancel);

        Assert.False(UIManager.Instance.IsUIShow(ComDef.FormationUITask));
        Assert.Empty(Teams.GetOperationList());
        Assert.Equal((saves ? 2 : 1, saves), (Teams.GetDefaultFormationData().teamId, !Teams.GetFormationData(2).HeroIsNull));
        Assert.Equal(before, Teams.GetFormationData(1).heroList);
    }

    [Fact]
    public void Places_for_helpers_open_with_the_level_and_an_empty_team_cant_defend()
    {
        Tap(View.GetAssistHeroItemAdd(1)!);
        Assert.Equal(EmFormationOpeation.None, Teams.currOperation);
        Tap(View.GetAssistHeroItemAdd(0)!);
        Tap(View.GetAssistHeroItemSelect(0)!);
        Assert.NotEqual(0, Teams.GetHelpHeroIdByIndex(0));
        Tap(View.m_DownBtn);

        Tap(View.m_paging.m_Btn2);
        Tap(View.m_DefineBtn);
        Assert.Equal(1, Teams.GetDefFormationData()!.teamId);
    }

    private static int Role(int uid) => PlayerGame.Owned.GetHeroData()[uid].m_RoleID;

    private static (float X, float Y) Middle(Node node) => node.LocalToGlobal(node.Width / 2, node.Height / 2);

    private void Tap(Node node)
    {
        _game.Tap(node);
        _game.App.Step(0.8);
    }
}
