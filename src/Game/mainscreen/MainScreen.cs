namespace MainUI;

/// <summary>
/// The layer over the city: how its parts slide, and which of them show where. What they tell stands in the other files.
/// </summary>
public partial class UI_MainUI
{
    private const double ReadyToTurn = 0.1;

    /// <summary>Every transition of the main screen is over by then.</summary>
    private const double Over = 1;

    private double m_NextClickTime;

    private static MenuSlide Slide => UIManager.Instance.MenuSlide;

    /// <summary>The side menu is in.</summary>
    public bool isShow { get; private set; } = true;

    public bool MenuPlaying => Slide.Playing;

    public double GetShowMenuTime => m_tMenu.TotalTime;
    public double GetShowBottomMenuTime => m_tBottom.TotalTime;

    protected override void OnBuilt()
    {
        foreach (List list in (List[])[m_RightUp.m_List1, m_RightUp.m_List2, m_Player.m_TicketNumber])
            list.CollapsesInvisible = true;
        m_BtnMap.Visible = false;
        m_BtnBoss.Visible = false;
        m_MainBoard.m_Menu.Clicked.Set(TurnBoard);
        // The screen ends with the slide that others wait for.
        Scope.OnEnd(Slide.End);
        SetUpDisplays();
        SetUpRedPoints();
        SetUpChat();
    }

    /// <summary>Slides the side menu out; returns the seconds that it takes.</summary>
    public double HideMenu()
    {
        isShow = false;
        StopChat();
        m_tMenu.Play(Slide.End);
        Slide.Begin();
        return m_tMenu.TotalTime;
    }

    /// <summary>Slides the side menu in.</summary>
    public double ShowMenu(Action? cb = null)
    {
        isShow = true;
        m_tMenu.PlayReverse(() =>
        {
            Slide.End();
            cb?.Invoke();
        });
        Slide.Begin();
        UpdatePower();
        UpdateNowChat();
        return m_tMenu.TotalTime;
    }

    public double HideBottomMenu()
    {
        m_tBottom.Play();
        return m_tBottom.TotalTime;
    }

    public double ShowBottonMenu(Action? cb = null)
    {
        m_tBottom.PlayReverse(cb);
        return m_tBottom.TotalTime;
    }

    /// <summary>Turns the board to one of its lines at once.</summary>
    public void SwitchButtomMenu(bool bFirstLine)
    {
        if (bFirstLine == (m_MainBoard.m_c1.SelectedPage == "BtnTeam1")) return;
        m_MainBoard.m_c1.SelectedPage = bFirstLine ? "BtnTeam1" : "BtnTeam2";
        (bFirstLine ? m_MainBoard.m_t1_0 : m_MainBoard.m_t0_1).Stop();
        RefreshMenuRedPoint();
    }

    public void HideSpecialMenu() => m_MainBoard.m_tPveCity.Play();

    public void ShowSpecialMenu() => m_MainBoard.m_tPveCity.PlayReverse();

    /// <summary>Shows or hides the board with its buttons; the way home stays.</summary>
    /// <param name="bMapCheck">While the board is hidden, a button leads back to the map's overview.</param>
    public void ShowHideBottomExceptCity(bool bShow, bool bMapCheck)
    {
        UI_MainBoard board = m_MainBoard;
        foreach (Node part in (Node[])[board.m_MainBoard, board.m_MainLine, board.m_Menu, board.m_Light, board.m_Light_2,
            board.m_Up, board.m_Down, board.m_BtnTeam]) part.Visible = bShow;
        m_BtnMap.Visible = bMapCheck && !bShow;
    }

    public void ShowHideCityBtn(bool bShow, bool bossbtn)
    {
        m_MainBoard.m_BackHome.Visible = bShow;
        if (!bossbtn) return;
        m_BtnMap.Visible = bShow;
        ShowBossBtn(bShow);
    }

    /// <summary>Takes the look that belongs to the city.</summary>
    public void ShowUIAtMain()
    {
        ShowHideBottomExceptCity(true, true);
        isShow = true;
        Jump(m_tMenu, 0);
        Jump(m_tBottom, 0);
        Jump(m_MainBoard.m_tPveCity, 0);
        ShowHideCityBtn(true, false);
        ShowBossBtn(false);
        UpdatePower();
        UpdateNowChat();
    }

    /// <summary>Takes the look that belongs to a map.</summary>
    /// <param name="board">The board shows; else there is a way back to the map's overview.</param>
    /// <param name="titan">The Titan of the alliance may show.</param>
    public void ShowUIAtMap(bool board, bool titan)
    {
        isShow = false;
        StopChat();
        Jump(m_tMenu, Over);
        Jump(m_tBottom, 0);
        Jump(m_MainBoard.m_tPveCity, Over);
        ShowHideBottomExceptCity(board, titan);
        ShowBossBtn(titan);
    }

    /// <summary>The widget of a builder; the list grows to hold it.</summary>
    public UI_Build? GetBuildQueueItem(int nidx)
    {
        if (nidx >= m_Player.m_BuildTeam.ItemCount) m_Player.m_BuildTeam.ItemCount = nidx + 1;
        return m_Player.m_BuildTeam.ChildAt(nidx) as UI_Build;
    }

    /// <summary>Puts a transition to its state at a moment. Who waited for its end is called.</summary>
    private static void Jump(Transition transition, double time) => transition.PlayBetween(time, time);

    private void TurnBoard()
    {
        double now = App.Current.Clock.UnscaledTime;
        if (now < m_NextClickTime) return;
        m_NextClickTime = now + m_MainBoard.m_t0_1.TotalTime + ReadyToTurn;
        m_MainBoard.m_c1.SelectedPage = m_MainBoard.m_c1.SelectedPage == "BtnTeam1" ? "BtnTeam2" : "BtnTeam1";
        RefreshMenuRedPoint();
    }
}
