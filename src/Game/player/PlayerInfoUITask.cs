using PlayerInfo;

namespace VelkGame;

/// <summary>The card of another player. Whoever opens it has asked for the profile; it shows when that arrives.</summary>
[Screen(ComDef.PlayerInfoUI, Order = 2, Modal = true)]
public sealed class PlayerInfoUITask(string name) : PanelTask<UI_PlayerInfo>(name)
{
    protected override void StartUpdateView() => panel.Refresh();
}
