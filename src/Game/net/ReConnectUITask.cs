using Common;

namespace VelkGame;

/// <summary>Covers the screen while a reply is late.</summary>
[Screen(ComDef.ReConnectUI, Order = 4, Modal = true)]
public sealed class ReConnectUITask : PanelTask<UI_ReConnectPanel>
{
    public ReConnectUITask(string name) : base(name) => IsTransparent = true;
}
