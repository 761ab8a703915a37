using PlayerInfo;

namespace VelkGame;

/// <summary>The profile of any player. It's hidden until the server has sent the data.</summary>
[Screen(ComDef.PlayerInfoUI, Order = 2, Modal = true)]
public sealed class PlayerInfoUITask(string name) : DeferredPanelTask<UI_PlayerInfo>(name)
{
    /// <summary>Requests a player's profile and opens the screen that shows it.</summary>
    public static void Open(int userId, bool isRobot = false)
    {
        PlayerContext.Instance.GetPlayerInfo(userId, isRobot);
        UIManager.Instance.Open(ComDef.PlayerInfoUI, push: false, mode: $"{userId}");
    }

    protected override void OnOpened()
    {
        base.OnOpened();
        Scope.OnEnd(PlayerContext.Instance.ClearPlayerInfo);
    }

    protected override void ShowReply() => panel.Refresh();
}
