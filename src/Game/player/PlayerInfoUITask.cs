using PlayerInfo;

namespace VelkGame;

/// <summary>The card of another player. It shows when the profile that was asked for arrives.</summary>
[Screen(ComDef.PlayerInfoUI, Order = 2, Modal = true)]
public sealed class PlayerInfoUITask(string name) : DeferredPanelTask<UI_PlayerInfo>(name)
{
    /// <summary>Asks for a player's profile and opens the card.</summary>
    public static void Open(int userId, bool isRobot = false)
    {
        PlayerContext.Instance.GetPlayerInfo(userId, isRobot);
        UIManager.Instance.Open(ComDef.PlayerInfoUI, push: false, mode: $"{userId}");
    }

    protected override void OnOpened()
    {
        base.OnOpened();
        Scope.OnEnd(PlayerContext.Instance.ForgetPlayerInfo);
    }

    protected override void ShowReply() => panel.Refresh();
}
