using VelkGame.Desktop;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The whole game without a window. It starts like the real program, with its own login site and server.</summary>
public sealed class BootedGame : IDisposable
{
    private readonly GameServer? _server;

    /// <param name="site">Replaces the local login site.</param>
    /// <param name="isNew">Whether the player starts with the tutorial.</param>
    public BootedGame(string? dataFolder = null, HttpMessageHandler? site = null, bool isNew = false)
    {
        App = new HeadlessApp(dataFolder);
        if (site == null)
        {
            _server = App.StartServer(Path.Combine(App.App.Host.DataFolder, "player.json"));
            if (!isNew) _server.Edit(game => game.Save.User.newbieHelpConfigId = GuideManager.GetFinishedRecord(game.Config));
            Site = new LoginSite(() => _server, PopUpUtil.ShowMessage);
        }
        else
        {
            App.WaitForBackgroundWork();
            Site = site;
        }

        Web.UseHandler(new BlockingSite(Site));
        GameLogicMgr.StartGame();
    }

    public HeadlessApp App { get; }
    public HttpMessageHandler Site { get; }
    public GameServer Server => _server!;

    /// <summary>Whether the main screen is visible and no clouds cover it.</summary>
    public static bool IsPlayable =>
        UIManager.Instance.IsShowMainUI(false) && !UIManager.Instance.IsUIShow(ComDef.SwitchCloudUITask);

    /// <summary>Text of the message box; null if there's none.</summary>
    public static string? Message => UIManager.Instance.IsUIShow(ComDef.PopUpPanel) ? MessageBox.m_msg.Text : null;

    public static Common.UI_PopUpPanel MessageBox => Panel<Common.UI_PopUpPanel>(ComDef.PopUpPanel);

    /// <summary>Clicks the left or only button of the message box, even while it still ignores hasty clicks.</summary>
    public static void ConfirmMessage()
    {
        Button button = MessageBox.m_Btn_okm.Visible ? MessageBox.m_Btn_okm : MessageBox.m_Btn_ok;
        button.Clicked.Raise(default!);
    }

    /// <summary>Runs frames until the main screen is visible.</summary>
    public BootedGame WaitUntilPlayable()
    {
        WaitUntil(() => IsPlayable);
        return this;
    }

    public void WaitUntil(Func<bool> condition) => App.WaitUntil(condition);

    public void Dispose()
    {
        // Stop the servers first, because they write to the game's folder.
        Site.Dispose();
        _server?.Dispose();
        App.Dispose();
    }
}
