using PVP;

namespace VelkGame;

/// <summary>The arena: the ladder of grades, or an opponent.</summary>
[Screen(ComDef.ArenaUI, Group = 3, ResourceBar = ResourceLabShowType.Arena)]
public sealed class ArenaUITask(string name) : PanelTask<UI_ArenaMainPanel>(name)
{
    protected override void OnOpened()
    {
        panel.Listen(Scope, Close);
        // Who comes to take revenge may not have been here since he logged in.
        if (PlayerContext.Instance.arenaData.Endtime == 0) PlayerContext.Instance.RenewPvpInfo();
    }

    protected override void StartUpdateView() => panel.Open();

    public override void Refresh() => panel.Refresh();
}
