using Common;
using MissionsUI;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Base class for the mission tests. The player's level and buildings unlock all missions.</summary>
public abstract class MissionScreens : IDisposable
{
    private const int BuildingLevel = 8;

    protected MissionScreens() =>
        WaitUntil(() => Model.StoryMissionsList.Count > 0 && Model.AchievementMissionsList.Count > 0);

    protected MainScreenGame Game { get; } = new(server =>
    {
        server.Save.World.Seed = 7;
        server.Save.User.level = 30;
        server.Give(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 1000);
        foreach (Building building in server.Save.City.Buildings) building.level = BuildingLevel;
    });

    protected static MissionsModelData Model => Player.MissionsModelData;
    protected static PlayerContext Player => PlayerContext.Instance;
    protected static UIManager Screens => UIManager.Instance;

    /// <summary>The details of a mission, if they're open.</summary>
    protected UI_MissionsDetails? Details => Game.App.App.Root.Children.OfType<UIWindow>()
        .Select(window => window.Content).OfType<UI_MissionsDetails>().SingleOrDefault();

    protected HeadlessApp App => Game.App;

    public void Dispose() => Game.Dispose();

    protected void WaitUntil(Func<bool> condition) => Game.Online.WaitUntil(condition);

    /// <summary>Changes something on the server and waits until the client has received the change.</summary>
    protected void EditServer(Action<GameSession> change)
    {
        Game.Online.Server.Edit(change);
        Game.Online.WaitForReplies();
    }

    /// <summary>Opens the mission screen with a tab: "daily", "achievement" or "alliance".</summary>
    protected UI_FunctionMissionsPanel OpenMissions(string tab)
    {
        Screens.Open(ComDef.FunctionalMissionsUI, push: true);
        var panel = Panel<UI_FunctionMissionsPanel>(ComDef.FunctionalMissionsUI);
        panel.m_Task_btn.SelectedPage = tab;
        App.Step(1);
        return panel;
    }

    protected UI_MissionsDetails OpenDetails(UI_MissionsItem mission)
    {
        Game.Tap(mission.m_Btn_MissionsItem);
        App.Step(1);
        return Details!;
    }
}
