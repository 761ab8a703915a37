/*
 * Opens the ranking screen, subscribing the panel to events before it selects the world ranking.
 */
using Rank;

namespace VelkGame;

[Screen(ComDef.RankUITask, ResourceBar = ResourceLabShowType.City)]
public sealed class RankUITask(string name) : PanelTask<UI_RankPanel>(name)
{
    protected override void OnOpened()
    {
        panel.SubscribeToEvents(Scope);
        panel.SelectWorldRanking();
    }

    public override void Refresh() => panel.Refresh();
}
