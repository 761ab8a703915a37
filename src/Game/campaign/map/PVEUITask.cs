using System.Collections;
using UIPrefab;
using static VelkGame.ComDef;

namespace VelkGame;

/// <summary>The campaign map, which shows either all chapters or the dungeons of one chapter.</summary>
[Screen(ComDef.PVEUITask, Order = -1, ResourceBar = ResourceLabShowType.PVE)]
public sealed class PVEUITask(string name) : PanelTask<UI_Canvas_PVE>(name), IMapScreen
{
    private CampaignMap? _map;

    /// <summary>ID of a dungeon to open as soon as the map is ready, or −1 for none.</summary>
    private int _targetDungeonId;

    private bool _isLoading;

    public bool ShowsOverview => Map.selectedChapterIndex < 0;

    private static WorldMap Map => WorldMap.Instance;
    private static MainUITask? Main => UIManager.Instance.MainUITask;

    public void ShowOverview()
    {
        if (ShowsOverview) return;

        Map.SaveChapterIndexToLocal(-1);
        panel.m_Dungeons.Close();
        _map?.GoBack();
    }

    public void Leave() => _map?.RevealNewChapters();

    /// <summary>Shows the buttons of the dungeons, or hides them while another screen covers the map.</summary>
    public void TogglePanel(bool show) => panel.m_Dungeons.Visible = show;

    protected override void OnGameObjectCreate()
    {
        base.OnGameObjectCreate();
        App.Current.Updating += UpdateDungeonPositions;
        panel.Scope.OnEnd(() => App.Current.Updating -= UpdateDungeonPositions);
    }

    /// <summary>Loads the map while clouds cover the screen.</summary>
    protected override void StartUpdateView()
    {
        // If the player comes from a different place, hide the map until the clouds cover the screen.
        if (GameSceneMgr.CurState != GameSceneState.AtPve) panel.Visible = false;

        int chapterId = GetStructParam("chapterId", -1);
        if (chapterId >= 0) Map.SetSelectChapterID(chapterId);
        _targetDungeonId = GetStructParam("dungeonId", -1);

        // The overview doesn't show dungeons, so it doesn't have to wait for them.
        _isLoading = false;
        if (!ShowsOverview) _isLoading = PVEMessage.Instance.SendGetPveDungeon_ex(Map.selectedChapterId);
        App.Current.Routines.Start(ShowWhenReady(), Scope);
    }

    protected override void OnOpened() => EventManager.AddListenerT(EMPveEventType.DungeonReply, OnDungeonsLoaded, Scope);

    public override void Refresh() => panel.m_Dungeons.Refresh();

    /// <summary>Returns the control that the tutorial points at: the button of a dungeon or the title of a chapter.</summary>
    protected override Node? GetUIByFuncEx(string funcStrEx, string paramStr)
    {
        if (!int.TryParse(paramStr, out int index)) return null;
        return funcStrEx switch
        {
            "ListItem" => panel.m_Dungeons.GetListItem(index),
            "ChapterItem" => _map?.GetChapterItem(index),
            _ => null,
        };
    }

    private void OnDungeonsLoaded() => _isLoading = false;

    private IEnumerator ShowWhenReady()
    {
        while (!Map.IsReady) yield return null;
        _map ??= CreateMap();
        while (_isLoading || !_map.Ready) yield return null;
        Main?.OnPveShow(Show);
    }

    private CampaignMap CreateMap()
    {
        var map = new CampaignMap(EnterChapter);
        panel.m_World.SetContent(map);
        return map;
    }

    private void Show()
    {
        panel.Visible = true;
        if (ShowsOverview)
        {
            // A fight that wasn't started from the map may have unlocked a chapter.
            _map!.RevealNewChapters();
            return;
        }

        _map!.GoTo(Map.selectedChapterIndex, instantly: true);
        OpenDungeonListPanel();
        if (Map.GetDungeonById(_targetDungeonId) is { } dungeon) EnterDungeon(dungeon);
        _targetDungeonId = -1;
    }

    private void EnterChapter(int chapterIndex)
    {
        // This also selects the chapter.
        Map.SaveChapterIndexToLocal(chapterIndex);
        PVEMessage.Instance.SendGetPveDungeon(Map.selectedChapterId);
        _map!.GoTo(chapterIndex, instantly: false, onArrival: () =>
        {
            // The player may have left for the city in the meantime.
            if (GameSceneMgr.CurState == GameSceneState.AtPve) OpenDungeonListPanel();
        });
    }

    private void OpenDungeonListPanel()
    {
        Main?.ShowHideBottomExceptCity(false);
        int chapterIndex = Map.selectedChapterIndex;
        panel.m_Dungeons.Open(Map.selectedChapterId, EnterDungeon, onPressedChanged: SetPressed);
        UpdateDungeonPositions();

        void SetPressed(int dungeonIndex, bool pressed) => _map!.SetDungeonPressed(chapterIndex, dungeonIndex, pressed);
    }

    private void EnterDungeon(Dungeon dungeon)
    {
        Map.selectedDungeonId = dungeon.config.DungeonID;
        TogglePanel(false);
        UIManager.Instance.Open(ComDef.NodeListPanel, push: true);
        Main?.ShowHideCityBtn(bShow: false, bossbtn: true);
    }

    private void UpdateDungeonPositions()
    {
        if (_map == null || ShowsOverview) return;

        panel.m_Dungeons.UpdatePositions(dungeon => _map.GetDungeonPosition(Map.selectedChapterIndex, dungeon));
    }
}
