using PlayerInfo;

namespace VelkGame;

/// <summary>The card of another player. It shows when the profile that was asked for arrives.</summary>
[Screen(ComDef.PlayerInfoUI, Order = 2, Modal = true)]
public sealed class PlayerInfoUITask(string name) : PanelTask<UI_PlayerInfo>(name)
{
    private UITaskBase? _asked;

    /// <summary>Asks for a player's profile and opens the card.</summary>
    public static void Open(int userId, bool isRobot = false)
    {
        PlayerContext.Instance.GetPlayerInfo(userId, isRobot);
        UIManager.Instance.Open(ComDef.PlayerInfoUI, push: false, mode: $"{userId}");
    }

    protected override void StartUpdateView()
    {
        _asked = UIManager.Instance.Here;
        base.StartUpdateView();
    }

    public override void Refresh()
    {
        if (!panel.Visible && UIManager.Instance.Here != _asked)
        {
            EventManager.Brocast(EventNameConstant.EventClosePlayerInfoInfo);
            return;
        }
        panel.Refresh();
        // Until the card shows, nothing may lie between the player and the rest.
        mWindow!.Modal = panel.Visible;
    }
}
