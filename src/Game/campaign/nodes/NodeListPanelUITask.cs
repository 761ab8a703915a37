using PVE;
using static VelkGame.ComDef;

namespace VelkGame;

/// <summary>The nodes of the dungeon that's selected on the map.</summary>
[Screen(ComDef.NodeListPanel, ResourceBar = ResourceLabShowType.PVE)]
public sealed class NodeListPanelUITask(string name) : PanelTask<UI_NodeListPanel>(name)
{
    private static WorldMap Map => WorldMap.Instance;

    /// <summary>Scrolls to a node so that the tutorial can highlight it.</summary>
    public void ScrollToViewByIndex(int index) => panel.m_NodeList.ScrollTo(index);

    protected override void OnOpened()
    {
        EventManager.AddListenerT(EMPveEventType.DungeonNodeReply, OnNodesLoaded, Scope);
        UpdateCountdowns();
        App.Current.Every(1, UpdateCountdowns, Scope);
    }

    protected override void StartUpdateView()
    {
        if (Map.GetDungeonById(Map.selectedDungeonId) is not { } dungeon) return;

        bool isLoading = PVEMessage.Instance.SendGetPveDungeonNode_ex(dungeon.config.ChapterID, dungeon.config.DungeonID);
        Show(isLoaded: !isLoading);
    }

    public override void Refresh() => panel.Refresh();

    protected override void Close()
    {
        base.Close();
        // Show the navigation buttons and the map's dungeons again, which were hidden while the node list was open.
        UIManager.Instance.MainUITask?.ShowHideCityBtn(bShow: true, bossbtn: true);
        var mapScreen = UIManager.Instance.GetTaskBaseByName(ComDef.PVEUITask) as PVEUITask;
        mapScreen?.TogglePanel(true);

        // If the player has just unlocked a chapter, return to the whole map to show it.
        if (Map.chapterMap.Values.Any(chapter => chapter.isNew)) UIManager.Instance.MainUITask?.LeaveMap();
    }

    /// <summary>Returns the control that the tutorial points at: a node in the list, its reward or its "Go" button.</summary>
    protected override Node? GetUIByFuncEx(string funcStrEx, string paramStr)
    {
        if (!int.TryParse(paramStr, out int index)) return null;

        UI_Node? cell = panel.GetListItem(index);
        if (cell == null) return null;

        return funcStrEx switch
        {
            "ListItem" => cell,
            "ListItemGet" => cell.m_OneItem,
            "ListItemEnter" => cell.m_GoBtn,
            _ => null,
        };
    }

    private void OnNodesLoaded()
    {
        if (panel.IsLoading) Show(isLoaded: true);
    }

    private void Show(bool isLoaded)
    {
        if (Map.GetDungeonById(Map.selectedDungeonId) is { } dungeon) panel.Open(dungeon, isLoaded);
    }

    private void UpdateCountdowns()
    {
        string timeLeft = PlayerContext.Instance.AttemptsReset!.TimeLeft;
        panel.UpdateCountdowns(Localize(Texts.StageNewDay, timeLeft));
    }
}
