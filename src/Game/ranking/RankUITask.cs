using Rank;

namespace VelkGame;

[Screen(ComDef.RankUITask, ResourceBar = ResourceLabShowType.City)]
public sealed class RankUITask(string name) : PanelTask<UI_RankPanel>(name)
{
    protected override void OnOpened() => panel.Open(Scope);

    public override void Refresh() => panel.Refresh();
}
