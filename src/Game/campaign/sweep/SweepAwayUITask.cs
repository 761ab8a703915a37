/*
 * Shows the item lists passed as "itemlist", or an empty list without them; closing clears the
 * IsSweeping flag before broadcasting Refresh, so that handlers of the event already find the
 * sweep finished.
 */
using Common;
using PVE;
using static VelkGame.ComDef;

namespace VelkGame;

[Screen(ComDef.SweepAway, Order = 2, Modal = true)]
public sealed class SweepAwayUITask(string name) : PanelTask<UI_SweepAway>(name)
{
    protected override void OnGameObjectCreate()
    {
        panel.OnClose = Close;
        base.OnGameObjectCreate();
    }

    protected override void StartUpdateView() => panel.ShowPanel(GetClassParam<List<List<Item>>>("itemlist") ?? []);

    protected override void Close()
    {
        base.Close();
        PVEMessage.Instance.IsSweeping = false;
        EventManager.BrocastT(EMPveEventType.Refresh);
    }
}
