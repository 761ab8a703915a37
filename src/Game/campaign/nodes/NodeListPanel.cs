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
            int chest = i + 1;
            UI_Chest button = Chests[i];
            button.m_Box.m_Closed.Url = PathUtil.GetCommonIconURL($"Box{chest}");
            button.m_Box.m_Opened.Url = PathUtil.GetCommonIconURL($"Box{chest}_Open");
            button.Clicked.Set(() => OnClickChest(chest));
        }
    }

    /// <summary>
    /// Shows the nodes of a dungeon and scrolls to the next node to win. If the nodes haven't been loaded yet, shows a loading
    /// message instead.
    /// </summary>
    public void Open(Dungeon dungeon, bool isLoaded)
    {
        _dungeon = dungeon;
        CloseBoard();
        m_Icon.Icon = dungeon.config.Icon;
        m_Name.Text = WorldMap.GetDungeonNameByConfig(dungeon.config);
        m_LoadText.Visible = !isLoaded;
        Refresh();
        if (!isLoaded) return;

        int nextNode = _nodes.FindIndex(node => node is { unlocked: true, IsPassed: false });
        if (nextNode < 0)
        {
            m_NodeList.ScrollToBottom();
        }
        else
        {
            // Keep the previous node visible above the next one.
            int topNode = Math.Max(nextNode - 1, 0);
            m_NodeList.ScrollTo(topNode, alignToTop: true);
        }
    }

    public void Refresh()
    {
        if (_dungeon == null) return;

        WorldMap map = WorldMap.Instance;
        int dungeonId = _dungeon.config.DungeonID;
        _nodes = map.GetNodeyListByDungeonId(dungeonId);
        m_NodeList.ItemCount = IsLoading ? 0 : _nodes.Count;
        ShowStars(_dungeon.star, maxStars: _nodes.Count * CampaignRules.StarsPerNode);

        Text[] requiredStars = [m_StarGreen, m_StarPurple, m_StarGold];
        for (int i = 0; i < Chests.Length; i++)
        {
            int chest = i + 1;
            requiredStars[i].Text = $"{map.GetDungeonBoxStarByRewardId(dungeonId, chest)}";
            Chests[i].Refresh(_dungeon.Chests[i], WorldMap.GetDungeonHintItemByRewardId(_dungeon, chest));
        }
    }

    private void ShowStars(int stars, int maxStars)
    {
        m_Star.Text = $"{stars}";
        m_StarMax.Text = $"/{maxStars}";
        m_Bar.Fill = maxStars == 0 ? 0 : stars / (float)maxStars;
    }

    /// <summary>Updates the time until the nodes without attempts can be played again.</summary>
    public void UpdateCountdowns(string text)
    {
        for (int i = 0; i < _nodes.Count; i++)
        {
            if (m_NodeList.Item(i) is UI_Node cell) cell.m_TimeTitock.Text = text;
        }
    }

    public UI_Node? GetListItem(int index) => m_NodeList.Item(index) as UI_Node;

    private void OnClickChest(int chest)
    {
        // Ignore further taps for a moment, so that a chest isn't opened twice.
        SetChestsTouchable(false);
        App.Current.After(ChestCooldown, () => SetChestsTouchable(true), Scope);

        RECEIVE_STATUS status = _dungeon!.Chests[chest - 1];
        if (status == RECEIVE_STATUS.STATUS_RECEIVABLE)
        {
            PVEMessage.Instance.SendGetPveStarReward(_dungeon, chest);
            FXManager.ShowEffectAtPackage(PVEDefine.EffectOpenBox, Chests[chest - 1].m_Effect2);
        }
        else
        {
            OpenRewardBoard(chest, isClaimed: status == RECEIVE_STATUS.STATUS_RECEIVE);
        }
    }

    private void SetChestsTouchable(bool touchable)
    {
        foreach (UI_Chest chest in Chests) chest.Touchable = touchable;
    }

    /// <summary>Shows the content of a chest that can't be claimed yet or has been claimed already.</summary>
    private void OpenRewardBoard(int chest, bool isClaimed)
    {
        _board = UI_RewardBoard.CreateInstance();
        Add(_board);
        _board.m_CloseBlue.Clicked.Set(CloseBoard);
        _board.m_CloseGray.Clicked.Set(CloseBoard);
        _board.m_CloseYellow.Clicked.Set(CloseBoard);
        // The preview of a claimed chest has a gray button instead of the blue one.
        _board.m_CloseBlue.Visible = !isClaimed;
        _board.m_CloseGray.Visible = isClaimed;

        int requiredStars = WorldMap.Instance.GetDungeonBoxStarByRewardId(_dungeon!.config.DungeonID, chest);
        bool hasEnoughStars = _dungeon.star >= requiredStars;
        _board.m_BoxName.Text = chestNames[chest - 1];
        _board.m_GetStar.Text = $"{_dungeon.star}";
        _board.m_GetStar.Color = Theme.Color(hasEnoughStars ? "good" : "bad");
        _board.m_NeedStar.Text = $"/{requiredStars}";
        ShowItems(_board.m_ItemList.m_ItemList, WorldMap.GetDungeonBoxItemsByRewardId(_dungeon, chest));
    }

    private static void ShowItems(List list, List<Item> items)
    {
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
    public void Refresh(RECEIVE_STATUS status, Item? featuredItem)
    {
        bool isClaimed = status == RECEIVE_STATUS.STATUS_RECEIVE;
        m_Box.m_Opened.Visible = isClaimed;
        m_Box.m_Closed.Visible = !isClaimed;
        UpdateAnimation(isClaimable: status == RECEIVE_STATUS.STATUS_RECEIVABLE);

        m_Bubble.Visible = featuredItem != null && !isClaimed;
        if (featuredItem == null) return;

        m_Bubble.m_diamond.Url = PathUtil.GetIconURLById(featuredItem.configId);
        m_Bubble.m_chip.Visible = ConfigDataMgr.Instance.GetItemIsFragmentByID(featuredItem.configId);
    }

    private void UpdateAnimation(bool isClaimable)
    {
        if (!isClaimable)
        {
            FXManager.HideEffectAtPackage(m_Effect1);
            m_t0.Stop();
            return;
        }

        FXManager.ShowEffectAtPackage("fx_UI_Circleidle", m_Effect1);
        if (!m_t0.Playing) m_t0.Play(times: -1);
    }
}
