using VelkGame.Desktop;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The whole game without a window: starts as the program does, against a login site and a server of its own.</summary>
public sealed class BootedGame : IDisposable
{
    private readonly GameServer? _server;

    /// <param name="site">Takes the place of the local login site.</param>
    /// <param name="isNew">The player still has the tutorial before him.</param>
    public BootedGame(string? dataFolder = null, HttpMessageHandler? site = null, bool isNew = false)
    {
        App = new HeadlessApp(dataFolder);
        string save = Path.Combine(App.App.Host.DataFolder, "player.json");
        if (site == null) _server = App.StartServer(save);
        else App.WaitForBackgroundWork();
        if (!isNew) _server?.Edit(game => game.Save.User.newbieHelpConfigId = GuideManager.GetFinishedRecord(game.Config));
        Site = site ?? new LoginSite(() => _server!, PopUpUtil.ShowMessage);
        Web.UseHandler(new PromptSite(Site));
        GameLogicMgr.StartGame();
    }

    public HeadlessApp App { get; }
    public HttpMessageHandler Site { get; }
    public GameServer Server => _server!;

    public static bool IsPlayable =>
        UIManager.Instance.IsShowMainUI(false) && !UIManager.Instance.IsUIShow(ComDef.SwitchCloudUITask);

    /// <summary>The words of the message box; null while there is none.</summary>
    public static string? Message => UIManager.Instance.IsUIShow(ComDef.PopUpPanel) ? Box.m_msg.Text : null;

    public static Common.UI_PopUpPanel Box => Panel<Common.UI_PopUpPanel>(ComDef.PopUpPanel);

    public BootedGame WaitUntilPlayable()
    {
        WaitUntil(() => IsPlayable);
        return this;
    }

    public void WaitUntil(Func<bool> condition) => App.WaitUntil(condition);

    public void Dispose()
    {
        // The server writes into the game's folder until it has ended.
        Site.Dispose();
        _server?.Dispose();
        App.Dispose();
    }
}
