using Common;

namespace PVE;

/// <summary>The nodes of a dungeon and its star chests.</summary>
public partial class UI_NodeListPanel : IClosablePanel
{
    private const double ChestCooldown = 0.5;

    private static readonly string[] chestNames = [Texts.BronzeStarChest, Texts.SilverStarChest, Texts.GoldStarChest];

    private List<WorldMap.Node> _nodes = [];
    private Dungeon? _dungeon;
    private Common.UI_RewardBoard? _board;

    /// <summary>Whether the nodes are still being loaded.</summary>
    public bool IsLoading => m_LoadText.Visible;

    private UI_Chest[] Chests => [m_Chest0, m_Chest1, m_Chest2];

    public void Init(Action close) => m_ButtonClose.Clicked.Set(close);

    protected override void OnBuilt()
    {
        m_NodeList.SetRowRenderer<UI_Node>((index, cell) => cell.Refresh(index, _nodes[index]));
        for (int i = 0; i < Chests.Length; i++)
        {
            (int chest, UI_Chest button) = (i + 1, Chests[i]);
            button.m_Box.m_Closed.Url = PathUtil.GetCommonIconURL($"Box{chest}");
            button.m_Box.m_Opened.Url = PathUtil.GetCommonIconURL($"Box{chest}_Open");
            button.Clicked.Set(() => OnClickChest(chest));
        }
    }

    /// <summary>Shows a dungeon, scrolled to the next node to win, or a loading message if its nodes aren't known yet.</summary>
    public void Open(Dungeon dungeon, bool isKnown)
    {
        _dungeon = dungeon;
        CloseBoard();
        m_Icon.Icon = dungeon.config.Icon;
        m_Name.Text = WorldMap.GetDungeonNameByConfig(dungeon.config);
        m_LoadText.Visible = !isKnown;
        Refresh();
        if (!isKnown) return;
        int next = _nodes.FindIndex(node => node is { unlocked: true, IsPassed: false });
        if (next < 0) m_NodeList.ScrollToBottom();
        else m_NodeList.ScrollTo(Math.Max(next - 1, 0), alignToTop: true);
    }

    public void Refresh()
    {
        if (_dungeon == null) return;
        WorldMap map = WorldMap.Instance;
        int id = _dungeon.config.DungeonID, stars = _dungeon.star;
        _nodes = map.GetNodeyListByDungeonId(id);
        m_NodeList.ItemCount = IsLoading ? 0 : _nodes.Count;
        m_Star.Text = $"{stars}";
        m_StarMax.Text = $"/{_nodes.Count * 3}";
        m_Bar.Fill = _nodes.Count == 0 ? 0 : stars / (_nodes.Count * 3f);
        Text[] needs = [m_StarGreen, m_StarPurple, m_StarGold];
        for (int i = 0; i < needs.Length; i++)
        {
            needs[i].Text = $"{map.GetDungeonBoxStarByRewardId(id, i + 1)}";
            Chests[i].Refresh(_dungeon.Chests[i], WorldMap.GetDungeonHintItemByRewardId(_dungeon, i + 1));
        }
    }

    /// <summary>Updates the time until the nodes without attempts can be played again.</summary>
    public void UpdateCountdowns(string untilTomorrow)
    {
        for (int i = 0; i < _nodes.Count; i++)
            if (m_NodeList.Item(i) is UI_Node cell) cell.m_TimeTitock.Text = untilTomorrow;
    }

    public UI_Node? GetListItem(int index) => m_NodeList.Item(index) as UI_Node;

    private void OnClickChest(int chest)
    {
        foreach (UI_Chest button in Chests) button.Touchable = false;
        App.Current.After(ChestCooldown, () =>
        {
            foreach (UI_Chest button in Chests) button.Touchable = true;
        }, Scope);

        RECEIVE_STATUS state = _dungeon!.Chests[chest - 1];
        if (state != RECEIVE_STATUS.STATUS_RECEIVABLE)
        {
            OpenRewardBoard(chest, preview: state == RECEIVE_STATUS.STATUS_UNRECEIVE);
            return;
        }
        PVEMessage.Instance.SendGetPveStarReward(_dungeon, chest);
        FXManager.ShowEffectAtPackage(PVEDefine.EffectOpenBox, Chests[chest - 1].m_Effect2);
    }

    /// <summary>Shows the content of a chest that can't be claimed yet or has been claimed already.</summary>
    private void OpenRewardBoard(int chest, bool preview)
    {
        _board = UI_RewardBoard.CreateInstance();
        Add(_board);
        foreach (Button close in (Button[])[_board.m_CloseBlue, _board.m_CloseGray, _board.m_CloseYellow])
            close.Clicked.Set(CloseBoard);
        _board.m_CloseBlue.Visible = preview;
        _board.m_CloseGray.Visible = !preview;
        _board.m_BoxName.Text = chestNames[chest - 1];
        int need = WorldMap.Instance.GetDungeonBoxStarByRewardId(_dungeon!.config.DungeonID, chest);
        _board.m_GetStar.Text = $"{_dungeon.star}";
        _board.m_GetStar.Color = Theme.Color(_dungeon.star < need ? "bad" : "good");
        _board.m_NeedStar.Text = $"/{need}";

        List<Item> items = WorldMap.GetDungeonBoxItemsByRewardId(_dungeon, chest);
        List list = _board.m_ItemList.m_ItemList;
        list.SetRowRenderer<UI_ItemCell>((index, cell) => cell.Refresh(index, items[index], showCount: true, showName: true));
        list.ItemCount = items.Count;
    }

    private void CloseBoard()
    {
        _board?.Dispose();
        _board = null;
    }
}

public partial class UI_Chest
{
    /// <summary>Shows the status of a star chest and the most valuable item in it.</summary>
    public void Refresh(RECEIVE_STATUS state, Item? hint)
    {
        bool isReady = state == RECEIVE_STATUS.STATUS_RECEIVABLE, isTaken = state == RECEIVE_STATUS.STATUS_RECEIVE;
        if (isReady) FXManager.ShowEffectAtPackage("fx_UI_Circleidle", m_Effect1);
        else FXManager.HideEffectAtPackage(m_Effect1);
        if (!isReady) m_t0.Stop();
        else if (!m_t0.Playing) m_t0.Play(times: -1);
        m_Box.m_Opened.Visible = isTaken;
        m_Box.m_Closed.Visible = !isTaken;
        m_Bubble.Visible = hint != null && !isTaken;
        if (hint == null) return;
        m_Bubble.m_diamond.Url = PathUtil.GetIconURLById(hint.configId);
        m_Bubble.m_chip.Visible = ConfigDataMgr.Instance.GetItemIsFragmentByID(hint.configId);
    }
}
