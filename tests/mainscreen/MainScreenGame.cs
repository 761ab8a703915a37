using MainUI;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>A client that shows the city and the main screen.</summary>
public sealed class MainScreenGame : IDisposable
{
    private readonly PlayerGame _game;

    public MainScreenGame(Action<GameSession>? prepare = null)
    {
        _game = new PlayerGame(prepare: game =>
        {
            // Mail creates its text when it arrives, so load the localized texts first.
            LocalizationManager.Instance.Init();
            prepare?.Invoke(game);
        });
        Online.WaitUntil(() => Player.cityData.m_MainCastleData != null);
        Player.cityModel.StartCityModule();
        Screens.StartUITask(new UIIntent(ComDef.ResourceLab, typeof(ResourceLabTask)));
        Screens.StartUITask(new UIIntent(ComDef.MainUI, typeof(MainUITask)), pushIntentToStack: true);
        App.Step();
        Online.WaitForReplies();
    }

    public OnlineGame Online => _game.Online;
    public HeadlessApp App => Online.App;

    public static PlayerContext Player => PlayerContext.Instance;
    public static UIManager Screens => UIManager.Instance;
    public static MainUITask MainScreen => Screens.MainUITask!;
    public UI_MainUI MainPanel => (UI_MainUI)MainScreen.mWindow!.Content!;
    public UI_ResourceLab ResourceBar => Panel<UI_ResourceLab>(ComDef.ResourceLab);

    /// <summary>The current short message; null if there's none.</summary>
    public static string? Tip => Screens.IsUIShow(ComDef.TipsPanel)
        ? Panel<Common.UI_TipsPanel>(ComDef.TipsPanel).m_PopUp.m_PromptText.Text : null;

    /// <summary>Taps the center of a control on the screen.</summary>
    public void Tap(Node node)
    {
        (float x, float y) = node.LocalToGlobal(node.Width / 2, node.Height / 2);
        App.Click(x, y);
    }

    /// <summary>Taps OK in the message box.</summary>
    public void TapOk() => Tap(BootedGame.MessageBox.m_Btn_ok);

    public void Dispose() => _game.Dispose();
}
