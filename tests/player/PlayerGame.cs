using Client;
using Common;
using Server;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>A client whose player data has been loaded. For tests in the collection "Game".</summary>
public sealed class PlayerGame : IDisposable
{
    public PlayerGame(string? saveFile = null, Action<GameSession>? prepare = null)
    {
        // Don't keep anything from the previous test.
        PlayerContext.BeginSession();
        Online = new OnlineGame(saveFile);
        Online.Server.Edit(game =>
        {
            game.Save.User.newbieHelpConfigId = GuideManager.GetFinishedRecord(game.Config);
            prepare?.Invoke(game);
        });
        // Skip the daily greeting, because it would cover the screen under test.
        App.Current.Store.SetInt(PlayerPrefsKey.VipLogin, (int)EngineUtil.GetSystemTime());
        UIManager.CreteUIMgr().Initlize();
        Player.RegisterServerMessage();
        MessagePublisher.Instance.RaiseEvent(Online.Send<LoginReply>(new ClientMessage { login = new() }));
        Online.WaitUntil(() => Player.AllItems.Count > 0 && Player.vipData.m_LoginDays > 0
            && Roster.GetHeroData().Values.Any(hero => hero.m_FormationList.Count > 0));
    }

    public OnlineGame Online { get; }

    public static PlayerContext Player => PlayerContext.Instance;
    /// <summary>The player's heroes and soldiers.</summary>
    public static DevelopDataMgr Roster => Player.m_DevelopData;

    /// <summary>Runs an action that sends a request, and waits for the event that follows.</summary>
    public void DoAndWaitFor(GameEvent gameEvent, Action action)
    {
        bool ended = false;
        using var scope = new Scope();
        EventManager.AddListenerT(gameEvent, () => ended = true, scope);
        action();
        Online.WaitUntil(() => ended);
    }

    public void Dispose()
    {
        UIManager.Instance.Uninitlize();
        TaskManager.Instance?.Uninitlize();
        Online.Dispose();
    }
}
