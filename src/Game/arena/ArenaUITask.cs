using PVP;

namespace VelkGame;

[Screen(ComDef.ArenaUI, Group = 3, ResourceBar = ResourceLabShowType.Arena)]
public sealed class ArenaUITask(string name) : PanelTask<UI_ArenaMainPanel>(name)
{
    protected override void OnOpened()
    {
        panel.SubscribeToEvents(Scope, Close);
        panel.ShowPendingOpponent();
        // When the arena is opened to take revenge, its data may not be loaded yet.
        if (PlayerContext.Instance.arenaData.Endtime == 0)
            PlayerContext.Instance.ReloadPvpInfo();
    }

    protected override void StartUpdateView() => panel.Open();

    public override void Refresh() => panel.Refresh();
}
