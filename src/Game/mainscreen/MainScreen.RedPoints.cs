/*
 * Keeps the red points in step with the features' news. SetUpRedPoints builds a table that links
 * each kind of news to a node and to the events that can change it, then listens to those events.
 * An event makes RefreshRedPoints ask only the features that list it, and after that the menu
 * button's point and the layout are updated from the result.
 */
using static VelkGame.EventNameConstant;

namespace MainUI;

// The red points: which node shows a feature's news, and which events ask again.
public partial class UI_MainUI
{
    /// <summary>
    /// The node is shown or hidden as a whole, so it can be a badge or an entire button. A row
    /// without events would only change when all features are asked.
    /// </summary>
    private sealed record Point(MainRedPoint News, Node Node, params string[] Events);

    private Point[] _points = [];

    private void SetUpRedPoints()
    {
        UI_BtnTeam1 first = m_MainBoard.m_BtnTeam1;
        UI_BtnTeam2 second = m_MainBoard.m_BtnTeam2;
        _points =
        [
            new(MainRedPoint.Story, m_Story.m_Read, EventOnRefreshMissionsRedPoint),
            new(MainRedPoint.Missions, first.m_Task.m_Read, EventOnRefreshMissionsRedPoint, EventOnRefreshVIPRedPoint),
            new(MainRedPoint.Alliance, first.m_Union.m_Read, EventOnRefreshMissionsRedPoint, EventOnRefreshAllianceHelpRedPoint,
                EventOnRefreshVIPRedPoint),
            new(MainRedPoint.Bag, first.m_Goods.m_Read, EventOnRefreshBackPackRedPoint),
            new(MainRedPoint.Heroes, first.m_Hero.m_Read, EventOnRefreshHeroRedPoint),
            new(MainRedPoint.Mail, second.m_Mail.m_Read, EventOnRefreshMailBoxRedPoint),
            new(MainRedPoint.Player, m_Player.m_Read, EventOnRefreshPlayerInfoRedPoint),
            new(MainRedPoint.Vip, m_Player.m_BtnVIP.m_RedVIP, EventOnRefreshVIPRedPoint),
            new(MainRedPoint.FiveDays, m_SevenDay.m_Read, EventOnRefreshRookieActivityRedPoint),
            new(MainRedPoint.LuckyDraw, m_PickingCard.m_Btn2.m_Read, EventOnRefreshLuckyRedPoint),
            new(MainRedPoint.Events, m_OperationalActivities.m_Read, EventOnRefreshActRedPoint),
            new(MainRedPoint.Arena, m_Sports.m_Read, EventOnRefreshArenaRedPoint),
            // Without an offer there is no entry either.
            new(MainRedPoint.Offers, m_GiftNoticeIcon, EventOnRefreshGiftNotice),
            new(MainRedPoint.FirstGift, m_FirstGiftIcon, EventOnRefreshFirstGift),
            new(MainRedPoint.FirstGiftWaits, m_FirstGiftIcon.m_Read, EventOnRefreshFirstGift),
        ];
        // Several rows share an event: EventOnRefreshVIPRedPoint is in the rows for Missions,
        // Alliance and Vip. Distinct leaves one listener per name, which updates all three in one
        // pass instead of running three times.
        foreach (string name in _points.SelectMany(point => point.Events).Distinct())
            EventManager.AddListener(name, _ => RefreshRedPoints(name), Scope);
    }

    /// <summary>Asks the features again.</summary>
    /// <param name="changed">Only those that raise this event; null asks all.</param>
    private void RefreshRedPoints(string? changed = null)
    {
        foreach (Point point in _points)
            if (changed == null || point.Events.Contains(changed)) point.Node.Visible = PlayerContext.Instance.News[point.News]();
        // Both calls come after the loop, because the menu's point is computed from the nodes' new
        // visibility, and a changed node can be a whole button that affects the layout.
        RefreshMenuRedPoint();
        ArrangeEntries();
    }

    /// <summary>The menu button tells of news on the line of the board that is turned away.</summary>
    private void RefreshMenuRedPoint()
    {
        UI_MainBoard board = m_MainBoard;
        UI_BtnTeam1 first = board.m_BtnTeam1;
        UI_BtnTeam2 second = board.m_BtnTeam2;
        // This reads the visibility of the badges rather than asking the features, so it has to
        // run again after the badges or the selected line change. While the second line is
        // selected, the four badges of the first one count.
        Node[] away = board.m_c1.SelectedIndex == SecondLine
            ? [first.m_Hero.m_Read, first.m_Union.m_Read, first.m_Goods.m_Read, first.m_Task.m_Read]
            : [second.m_Mail.m_Read, second.m_Shop.m_Read, second.m_Rank.m_Read];
        board.m_Menu.m_Read.Visible = away.Any(point => point.Visible);
    }
}
