namespace MainUI;

/// <summary>
/// The panel of the main screen. This file controls which parts are visible and how they slide in and out. The other files fill
/// them with data.
/// </summary>
public partial class UI_MainUI
{
    private const double RowSwitchCooldown = 0.1;

    /// <summary>Time by which all transitions on the main screen have ended, in seconds.</summary>
    private const double AfterTransitions = 1;

    private double m_NextClickTime;

    private static MenuSlide Slide => UIManager.Instance.MenuSlide;

    /// <summary>Whether the side menu is visible.</summary>
    public bool isShow { get; private set; } = true;

    public bool MenuPlaying => Slide.Playing;

    public double GetShowMenuTime => m_tMenu.TotalTime;
    public double GetShowBottomMenuTime => m_tBottom.TotalTime;

    protected override void OnBuilt()
    {
        m_RightUp.m_List1.CollapsesInvisible = true;
        m_RightUp.m_List2.CollapsesInvisible = true;
        m_Player.m_TicketNumber.CollapsesInvisible = true;
        m_BtnMap.Visible = false;
        m_BtnBoss.Visible = false;
        m_MainBoard.m_Menu.Clicked.Set(SwitchBoardRow);

        // If the screen is destroyed while the menu is sliding, end the slide, because other code may be waiting for it.
        Scope.OnEnd(Slide.End);

        SetUpDisplays();
        SetUpBadges();
        SetUpChat();
    }

    /// <summary>Slides the side menu out of view.</summary>
    /// <returns>The duration in seconds.</returns>
    public double HideMenu()
    {
        isShow = false;
        StopChat();
        // If the menu is still sliding in, Play first ends that slide. This is why the new one only begins afterward.
        m_tMenu.Play(Slide.End);
        Slide.Begin();
        return m_tMenu.TotalTime;
    }

    /// <summary>Slides the side menu into view.</summary>
    /// <returns>The duration in seconds.</returns>
    public double ShowMenu(Action? cb = null)
    {
        isShow = true;
        // If the menu is still sliding out, PlayReverse first ends that slide. This is why the new one only begins afterward.
        m_tMenu.PlayReverse(OnShown);
        Slide.Begin();
        UpdatePower();
        UpdateNowChat();
        return m_tMenu.TotalTime;

        void OnShown()
        {
            Slide.End();
            cb?.Invoke();
        }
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

    /// <summary>Switches to the first or second row of buttons in the bottom menu, without an animation.</summary>
    public void SwitchButtomMenu(bool bFirstLine)
    {
        bool isFirstLine = m_MainBoard.m_c1.SelectedPage == "BtnTeam1";
        if (bFirstLine == isFirstLine) return;

        // If the other row is still appearing, end that animation first. Otherwise, it would hide the new row again.
        Transition turningBack = bFirstLine ? m_MainBoard.m_t0_1 : m_MainBoard.m_t1_0;
        turningBack.Stop();
        m_MainBoard.m_c1.SelectedPage = bFirstLine ? "BtnTeam1" : "BtnTeam2";
        // Changing the page has started an animation. Stopping it shows the new row immediately.
        Transition turning = bFirstLine ? m_MainBoard.m_t1_0 : m_MainBoard.m_t0_1;
        turning.Stop();
        RefreshMenuRedPoint();
    }

    public void HideSpecialMenu() => m_MainBoard.m_tPveCity.Play();

    public void ShowSpecialMenu() => m_MainBoard.m_tPveCity.PlayReverse();

    /// <summary>Shows or hides the bottom menu, except for the button that returns to the city.</summary>
    /// <param name="bMapCheck">Whether a button for the map's overview appears when the bottom menu is hidden.</param>
    public void ShowHideBottomExceptCity(bool bShow, bool bMapCheck)
    {
        UI_MainBoard board = m_MainBoard;
        Node[] parts =
        [
            board.m_MainBoard, board.m_MainLine, board.m_Menu, board.m_Light, board.m_Light_2, board.m_Up, board.m_Down,
            board.m_BtnTeam,
        ];
        foreach (Node part in parts) part.Visible = bShow;
        m_BtnMap.Visible = bMapCheck && !bShow;
    }

    /// <summary>Shows or hides the button that returns to the city.</summary>
    /// <param name="bossbtn">Whether to also show or hide the buttons for the Titan and the map's overview.</param>
    public void ShowHideCityBtn(bool bShow, bool bossbtn)
    {
        m_MainBoard.m_BackHome.Visible = bShow;
        if (!bossbtn) return;

        m_BtnMap.Visible = bShow;
        ShowBossBtn(bShow);
    }

    /// <summary>Switches the main screen to the city's layout, without an animation.</summary>
    public void ShowUIAtMain()
    {
        ShowHideBottomExceptCity(bShow: true, bMapCheck: true);
        isShow = true;
        // At the start of these transitions, all menus are in their places.
        JumpTo(m_tMenu, 0);
        JumpTo(m_tBottom, 0);
        JumpTo(m_MainBoard.m_tPveCity, 0);
        // The button that returns to the city is still transparent here. It fades in when the player goes to a map.
        ShowHideCityBtn(bShow: true, bossbtn: false);
        ShowBossBtn(false);
        UpdatePower();
        UpdateNowChat();
    }

    /// <summary>Switches the main screen to a map's layout, without an animation.</summary>
    /// <param name="showBoard">Whether the bottom menu is visible.</param>
    /// <param name="hasOverview">Whether the map has an overview, which can also show the alliance's Titan.</param>
    public void ShowUIAtMap(bool showBoard, bool hasOverview)
    {
        isShow = false;
        StopChat();
        // The side menu has slid out, the bottom menu is in its place, and its buttons are arranged for a map.
        JumpTo(m_tMenu, AfterTransitions);
        JumpTo(m_tBottom, 0);
        JumpTo(m_MainBoard.m_tPveCity, AfterTransitions);
        ShowHideBottomExceptCity(showBoard, hasOverview);
        ShowBossBtn(hasOverview);
    }

    /// <summary>Returns the control for a builder, and extends the list if it's too short.</summary>
    public UI_Build? GetBuildQueueItem(int nidx)
    {
        if (nidx >= m_Player.m_BuildTeam.ItemCount) m_Player.m_BuildTeam.ItemCount = nidx + 1;
        return m_Player.m_BuildTeam.ChildAt(nidx) as UI_Build;
    }

    /// <summary>Moves a transition to a point in time and stops it there.</summary>
    private static void JumpTo(Transition transition, double time) => transition.PlayBetween(time, time);

    /// <summary>Switches between the two rows of buttons in the bottom menu.</summary>
    private void SwitchBoardRow()
    {
        double now = App.Current.Clock.UnscaledTime;
        if (now < m_NextClickTime) return;

        // Changing the page starts an animation. Ignore clicks until it's over.
        double animationSeconds = m_MainBoard.m_t0_1.TotalTime;
        m_NextClickTime = now + animationSeconds + RowSwitchCooldown;
        bool isFirstLine = m_MainBoard.m_c1.SelectedPage == "BtnTeam1";
        m_MainBoard.m_c1.SelectedPage = isFirstLine ? "BtnTeam2" : "BtnTeam1";
        RefreshMenuRedPoint();
    }
}
