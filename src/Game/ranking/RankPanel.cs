using Common;

namespace Rank;

/// <summary>The rankings: fighters of the world and of the player's clan, and alliances.</summary>
public partial class UI_RankPanel : IClosablePanel
{
    private static RankModel Model => PlayerContext.Instance.rankModel;

    /// <param name="source">Where the player comes from.</param>
    public static void Open(EmRankSource source) =>
        UIManager.Instance.Open(ComDef.RankUITask, push: true, mode: source == EmRankSource.Main ? "Main" : null);

    public void Init(Action close) => m_BackBtn.Clicked.Set(close);

    protected override void OnBuilt()
    {
        m_PersonBtn.Clicked.Set(() =>
        {
            Model.currType = EMRankType.Person;
            m_RankPersonPanel.Ask(world: true);
        });
        m_AllianceBtn.Clicked.Set(() =>
        {
            Model.currType = EMRankType.Alliance;
            m_RankAlliancePanel.m_List.ScrollToTop();
            Model.GetAllianceRank();
        });
    }

    /// <summary>Begins with the fighters of the world each time the screen comes.</summary>
    public void Open(Scope scope)
    {
        EventManager.AddListenerT(EMRankEvent.ShowHistoryView, m_RankHistoryPanel.Open, scope);
        // Whoever has just been removed from the alliance stands here without it.
        EventManager.AddListener(EventNameConstant.EventClosePlayerInfoInfo, _ => m_RankPersonPanel.AskServer(), scope);
        App.Current.Every(1, m_RankPersonPanel.Tick, scope);
        m_RankHistoryPanel.Visible = false;
        m_PersonBtn.Click();
    }

    public void Refresh()
    {
        if (Model.currType == EMRankType.Alliance) m_RankAlliancePanel.Refresh();
        else m_RankPersonPanel.Refresh();
        if (m_RankHistoryPanel.Visible) m_RankHistoryPanel.Refresh();
    }
}

public partial class UI_RankPersonPanel
{
    private readonly ThrottledRequest _ranking = new(() => Model.GetWorldRank(0));
    private bool _isWorld = true;

    private static RankModel Model => PlayerContext.Instance.rankModel;

    protected override void OnBuilt()
    {
        m_GlobalBtn.Clicked.Set(() => Ask(world: true));
        m_LocalBtn.Clicked.Set(() => Ask(world: false));
        m_PersonListComponent.m_List.SetUpPaging(m_GoUpBtn, m_GoDownBtn, leastItems: 6);
        m_MyRankItem.Visible = false;
    }

    /// <summary>Turns to the fighters of the world or of the player's clan.</summary>
    public void Ask(bool world)
    {
        _isWorld = m_GlobalBtn.Selected = world;
        m_LocalBtn.Selected = !world;
        Refresh();
        m_PersonListComponent.m_List.ScrollToTop();
        AskServer();
    }

    public void AskServer()
    {
        if (_isWorld) Model.GetWorldRank(0);
        else Model.GetLocalRank();
    }

    public void Refresh()
    {
        RankList? me = _isWorld ? Model.myPersonData : Model.myLocalData;
        m_MyRankItem.Visible = me != null;
        if (me == null)
        {
            m_PersonListComponent.m_List.ItemCount = 0;
            return;
        }
        m_PersonListComponent.m_List.ShowFighters(
            _isWorld ? Model.globalPersonDatas : Model.localPersonDatas,
            _isWorld ? header => header.Show(me, isHistory: false) : null);
        m_MyRankItem.Show(me, isHistory: false);
    }

    /// <summary>Shows how the time runs, and asks again when the ranking is worked out anew.</summary>
    public void Tick()
    {
        if (!_isWorld || Model.currType != EMRankType.Person || Model.seasonId == 0) return;
        if (m_PersonListComponent.m_List.Item(0) is UI_AwardPanel header) header.ShowTime();
        _ranking.SendIf(EngineUtil.GetServerTime() > (Model.IsSettling ? Model.seasonSettlementEndtime : Model.UpdateTime));
    }
}

public partial class UI_RankAlliancePanel
{
    private static RankModel Model => PlayerContext.Instance.rankModel;

    protected override void OnBuilt()
    {
        m_NamePanel.m_Text2.Text = Texts.AllianceOfRanking;
        m_List.SetRowRenderer<UI_RankAllianceItem>((index, row) => row.Show(Model.allianceDatas![index]));
        m_List.SetUpPaging(m_GoUpBtn, m_GoDownBtn, leastItems: 7);
        m_MyRankItem.Visible = false;
    }

    public void Refresh()
    {
        if (Model.allianceDatas is not { } alliances) return;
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
        m_RankView.m_HistoryListComponent.m_List.SetUpPaging(m_RankView.m_GoUpBtn, m_RankView.m_GoDownBtn, leastItems: 0);
    }

    /// <summary>Shows how the season before ended.</summary>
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
        if (Model.upMyPersonData is not { } me) return;
        m_RankView.m_HistoryListComponent.m_List.ShowFighters(
            Model.upGlobalPersonDatas, header => header.Show(me, isHistory: true));
        m_RankView.m_MyRankItem.Show(me, isHistory: true);
    }
}

internal static class RankLists
{
    private const double ButtonSeconds = 2;
    private const double Ends = 0.1;

    /// <summary>Shows fighters below the names of the columns.</summary>
    /// <param name="fillHeader">Fills a header about the season; null for none.</param>
    public static void ShowFighters(this List list, IReadOnlyList<RankList> fighters, Action<UI_AwardPanel>? fillHeader)
    {
        int above = fillHeader == null ? 1 : 2;
        list.Virtual = true;
        list.ItemProvider = index => index >= above ? "" : index == above - 1 ? UI_RankNamePanel.URL : UI_AwardPanel.URL;
        list.ItemRenderer = (index, row) =>
        {
            if (row is UI_RankPersonItem fighter) fighter.Show(fighters[index - above]);
            else if (row is UI_AwardPanel header) fillHeader!(header);
        };
        list.ItemCount = above + fighters.Count;
    }

    /// <summary>A touch of a long list brings buttons to its ends for a moment.</summary>
    public static void SetUpPaging(this List list, Button up, Button down, int leastItems)
    {
        IDisposable? hiding = null;
        up.Visible = down.Visible = false;
        up.Clicked.Set(() => list.ScrollToTop(animated: true));
        down.Clicked.Set(() => list.ScrollToBottom(animated: true));
        list.TouchBegan.Add(_ =>
        {
            hiding?.Dispose();
            double place = list.ScrollPosition / Math.Max(list.ScrollEnd, 1);
            up.Visible = list.ItemCount >= leastItems && place >= Ends;
            down.Visible = list.ItemCount >= leastItems && place <= 1 - Ends;
        });
        list.TouchEnded.Add(_ => hiding = App.Current.After(
            ButtonSeconds, () => up.Visible = down.Visible = false, list.Scope, unscaled: true));
    }
}
