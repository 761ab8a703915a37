using PVE;
using static VelkGame.ComDef;

namespace VelkGame;

/// <summary>The nodes of the dungeon that is chosen on the map.</summary>
[Screen(ComDef.NodeListPanel, ResourceBar = ResourceLabShowType.PVE)]
public sealed class NodeListPanelUITask(string name) : PanelTask<UI_NodeListPanel>(name)
{
    private static WorldMap Map => WorldMap.Instance;

    /// <summary>Brings a node into view; the tutorial does that before it points there.</summary>
    public void ScrollToViewByIndex(int index) => panel.m_NodeList.ScrollTo(index);

    protected override void OnOpened()
    {
        EventManager.AddListenerT(EMPveEventType.DungeonNodeReply, () =>
        {
            if (panel.IsLoading) Show(isKnown: true);
        }, Scope);
        Count();
        App.Current.Every(1, Count, Scope);
    }

    protected override void StartUpdateView()
    {
        if (Map.GetDungeonById(Map.selectedDungeonId) is { } dungeon)
            Show(!PVEMessage.Instance.SendGetPveDungeonNode_ex(dungeon.config.ChapterID, dungeon.config.DungeonID));
    }

    public override void Refresh() => panel.Refresh();

    protected override void Close()
    {
        base.Close();
        UIManager.Instance.MainUITask?.ShowHideCityBtn(true, true);
        (UIManager.Instance.GetTaskBaseByName(ComDef.PVEUITask) as PVEUITask)?.TogglePanel(true);
        // Whoever has won the chapter sees from above how the next one opens.
        if (Map.chapterMap.Values.Any(chapter => chapter.isNew)) UIManager.Instance.MainUITask?.LeaveMap();
    }

    protected override Node? GetUIByFuncEx(string funcStrEx, string paramStr)
    {
        if (!int.TryParse(paramStr, out int index) || panel.GetListItem(index) is not { } cell) return null;
        return funcStrEx switch
        {
            "ListItem" => cell,
            "ListItemGet" => cell.m_OneItem,
            "ListItemEnter" => cell.m_GoBtn,
            _ => null,
        };
    }

    private void Show(bool isKnown)
    {
        if (Map.GetDungeonById(Map.selectedDungeonId) is { } dungeon) panel.Open(dungeon, isKnown);
    }

    /// <summary>A second has passed on the way to new attempts.</summary>
    private void Count() => panel.Count(Localize(Texts.StageNewDay, PlayerContext.Instance.AttemptsReset!.TimeLeft));
}
