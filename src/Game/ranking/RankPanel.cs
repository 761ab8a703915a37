using Common;

namespace Rank;

/// <summary>Shows three rankings: all players, the members of the player's clan, and all alliances.</summary>
public partial class UI_RankPanel : IClosablePanel
{
    private static RankModel Model => PlayerContext.Instance.rankModel;

    /// <param name="source">The screen from which the player opens the ranking.</param>
    public static void Open(EmRankSource source) =>
        UIManager.Instance.Open(ComDef.RankUITask, push: true, mode: source == EmRankSource.Main ? "Main" : null);

    public void Init(Action close) => m_BackBtn.Clicked.Set(close);

    protected override void OnBuilt()
    {
        m_PersonBtn.Clicked.Set(() =>
        {
            Model.currType = EMRankType.Person;
            m_RankPersonPanel.Select(isWorld: true);
        });
        m_AllianceBtn.Clicked.Set(() =>
        {
            Model.currType = EMRankType.Alliance;
            m_RankAlliancePanel.Refresh();
            m_RankAlliancePanel.m_List.ScrollToTop();
            Model.GetAllianceRank();
        });

        // Load a ranking as soon as the player touches its tab. Otherwise, the tab would be empty for a moment the first time.
        m_AllianceBtn.TouchBegan.Add(() =>
        {
            if (Model.allianceDatas == null) Model.GetAllianceRank();
        });
        m_RankPersonPanel.m_LocalBtn.TouchBegan.Add(() =>
        {
            if (Model.myLocalData == null) Model.GetLocalRank();
        });
    }

    /// <summary>Keeps the ranking up to date until the screen is closed.</summary>
    /// <param name="scope">Ends when the screen is closed.</param>
    public void SubscribeToEvents(Scope scope)
    {
        EventManager.AddListenerT(EMRankEvent.ShowHistoryView, m_RankHistoryPanel.Open, scope);
        App.Current.Every(1, m_RankPersonPanel.Tick, scope);

        // Removing somebody from the alliance raises this event. The ranking shows each player's alliance, so it has to be
        // reloaded.
        EventManager.AddListener(EventNameConstant.EventClosePlayerInfoInfo, _ => m_RankPersonPanel.LoadRanking(), scope);
    }

    /// <summary>Selects the world ranking, no matter which ranking the player looked at last.</summary>
    public void SelectWorldRanking()
    {
        m_RankHistoryPanel.Visible = false;
        m_PersonBtn.Click();
    }

    public void Refresh()
    {
        if (Model.currType == EMRankType.Alliance)
            m_RankAlliancePanel.Refresh();
        else
            m_RankPersonPanel.Refresh();

        if (m_RankHistoryPanel.Visible)
            m_RankHistoryPanel.Refresh();
    }
}

public partial class UI_RankPersonPanel
{
    private readonly ThrottledRequest _ranking = new(() => Model.GetWorldRank(0));
    private bool _isWorld = true;

    private static RankModel Model => PlayerContext.Instance.rankModel;

    protected override void OnBuilt()
    {
        m_GlobalBtn.Clicked.Set(() => Select(isWorld: true));
        m_LocalBtn.Clicked.Set(() => Select(isWorld: false));
        m_PersonListComponent.m_List.SetUpScrollButtons(m_GoUpBtn, m_GoDownBtn, minItems: 6);
        m_MyRankItem.Visible = false;
    }

    /// <summary>Selects the world ranking or the clan ranking.</summary>
    public void Select(bool isWorld)
    {
        _isWorld = isWorld;
        m_GlobalBtn.Selected = isWorld;
        m_LocalBtn.Selected = !isWorld;
        Refresh();
        m_PersonListComponent.m_List.ScrollToTop();
        LoadRanking();
    }

    public void LoadRanking()
    {
        if (_isWorld)
            Model.GetWorldRank(0);
        else
            Model.GetLocalRank();
    }

    public void Refresh()
    {
        List list = m_PersonListComponent.m_List;
        RankList? me = _isWorld ? Model.myPersonData : Model.myLocalData;
        m_MyRankItem.Visible = me != null;
        if (me == null)
        {
            // The ranking hasn't been loaded yet.
            list.ItemCount = 0;
            return;
        }

        if (_isWorld)
            list.ShowPlayers(Model.globalPersonDatas, updateHeader: header => header.Show(me, isHistory: false));
        else
            list.ShowPlayers(Model.localPersonDatas, updateHeader: null);
        m_MyRankItem.Show(me, isHistory: false);
    }

    /// <summary>Updates the countdown, and reloads the ranking when an update is due.</summary>
    public void Tick()
    {
        bool isWorldShown = _isWorld && Model.currType == EMRankType.Person;
        if (!isWorldShown || Model.seasonId == 0) return;

        // The header is the first row. It doesn't exist while it's scrolled out of view.
        if (m_PersonListComponent.m_List.Item(0) is UI_AwardPanel header)
            header.ShowTimeLeft();

        long nextUpdate = Model.IsSettling ? Model.seasonSettlementEndtime : Math.Min(Model.UpdateTime, Model.SeasonEnd);
        _ranking.SendIf(EngineUtil.GetServerTime() > nextUpdate);
    }
}

public partial class UI_RankAlliancePanel
{
    private static RankModel Model => PlayerContext.Instance.rankModel;

    protected override void OnBuilt()
    {
        m_NamePanel.m_Text2.Text = Texts.AllianceOfRanking;
        m_List.SetRowRenderer<UI_RankAllianceItem>((index, row) => row.Show(Model.allianceDatas![index]));
        m_List.SetUpScrollButtons(m_GoUpBtn, m_GoDownBtn, minItems: 7);
        m_MyRankItem.Visible = false;
    }

    public void Refresh()
    {
        IReadOnlyList<AllianceRankList>? alliances = Model.allianceDatas;
        if (alliances == null) return;

        m_List.ItemCount = alliances.Count;
        m_MyRankItem.Show(Model.myAllianeData);
    }
}

public partial class UI_RankHistoryPanel
{
    private static RankModel Model => PlayerContext.Instance.rankModel;

    protected override void OnBuilt()
    {
        m_CloseBtn.Clicked.Set(() => Visible = false);
        m_RankView.m_HistoryListComponent.m_List.SetUpScrollButtons(m_RankView.m_GoUpBtn, m_RankView.m_GoDownBtn, minItems: 0);
    }

    /// <summary>Shows last season's ranking.</summary>
    public void Open()
    {
        m_RankView.m_MyRankItem.Visible = false;
        Visible = true;
        Refresh();
        m_RankView.m_HistoryListComponent.m_List.ScrollToTop();
        Model.GetWorldRank(Model.seasonId - 1);
    }

    public void Refresh()
    {
        RankList? me = Model.upMyPersonData;
        if (me == null) return;

        m_RankView.m_HistoryListComponent.m_List.ShowPlayers(
            Model.upGlobalPersonDatas, updateHeader: header => header.Show(me, isHistory: true));
        m_RankView.m_MyRankItem.Show(me, isHistory: true);
    }
}

internal static class RankLists
{
    /// <summary>Seconds for which the scroll buttons stay visible after a touch.</summary>
    private const double ButtonDuration = 2;

    /// <summary>
    /// Distance from the top or bottom at which the button for scrolling there is hidden, as a fraction of the scroll range.
    /// </summary>
    private const double EndZone = 0.1;

    /// <summary>Shows a ranking of players below the column titles.</summary>
    /// <param name="updateHeader">Updates the header with information about the season; null for no header.</param>
    public static void ShowPlayers(this List list, IReadOnlyList<RankList> players, Action<UI_AwardPanel>? updateHeader)
    {
        // The rows from top to bottom: the header, if there is one, the column titles, and the players.
        bool hasHeader = updateHeader != null;
        int titlesIndex = hasHeader ? 1 : 0;
        int firstPlayerIndex = titlesIndex + 1;

        list.Virtual = true;
        list.ItemProvider = GetRowLayout;
        list.ItemRenderer = UpdateRow;
        list.ItemCount = firstPlayerIndex + players.Count;

        string GetRowLayout(int index)
        {
            const string playerLayout = ""; // The list's default layout
            if (index < titlesIndex) return UI_AwardPanel.URL;
            return index == titlesIndex ? UI_RankNamePanel.URL : playerLayout;
        }

        void UpdateRow(int index, Node row)
        {
            if (row is UI_RankPersonItem playerRow)
                playerRow.Show(players[index - firstPlayerIndex]);
            else if (row is UI_AwardPanel header)
                updateHeader?.Invoke(header);
        }
    }

    /// <summary>
    /// Shows buttons for scrolling to the top and bottom while the list is touched, and for a moment afterward.
    /// </summary>
    /// <param name="minItems">Minimum length of the list for the buttons to appear.</param>
    public static void SetUpScrollButtons(this List list, Button up, Button down, int minItems)
    {
        IDisposable? pendingHide = null;
        HideButtons();
        up.Clicked.Set(() => list.ScrollToTop(animated: true));
        down.Clicked.Set(() => list.ScrollToBottom(animated: true));
        list.TouchBegan.Add(_ => ShowButtons());
        list.TouchEnded.Add(_ =>
            pendingHide = App.Current.After(ButtonDuration, HideButtons, list.Scope, unscaled: true));

        void ShowButtons()
        {
            // Touching the list again keeps the buttons visible for longer.
            pendingHide?.Dispose();
            bool isLong = list.ItemCount >= minItems;
            double position = list.ScrollPosition / Math.Max(list.ScrollEnd, 1);
            up.Visible = isLong && position >= EndZone;
            down.Visible = isLong && position <= 1 - EndZone;
        }

        void HideButtons()
        {
            up.Visible = false;
            down.Visible = false;
        }
    }
}
