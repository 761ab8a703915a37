namespace MainUI;

// The notification badges on the buttons of the main screen.
public partial class UI_MainUI
{
    private sealed record BadgeNode(MainScreenBadge Badge, Node Node);

    private BadgeNode[] _badges = [];

    private void SetUpBadges()
    {
        UI_BtnTeam1 first = m_MainBoard.m_BtnTeam1;
        UI_BtnTeam2 second = m_MainBoard.m_BtnTeam2;
        _badges =
        [
            new(MainScreenBadge.Story, m_Story.m_Read),
            new(MainScreenBadge.Missions, first.m_Task.m_Read),
            new(MainScreenBadge.Alliance, first.m_Union.m_Read),
            new(MainScreenBadge.Bag, first.m_Goods.m_Read),
            new(MainScreenBadge.Heroes, first.m_Hero.m_Read),
            new(MainScreenBadge.Mail, second.m_Mail.m_Read),
            new(MainScreenBadge.Player, m_Player.m_Read),
            new(MainScreenBadge.Vip, m_Player.m_BtnVIP.m_RedVIP),
            new(MainScreenBadge.FiveDays, m_SevenDay.m_Read),
            new(MainScreenBadge.LuckyDraw, m_PickingCard.m_Btn2.m_Read),
            new(MainScreenBadge.Events, m_OperationalActivities.m_Read),
            new(MainScreenBadge.Arena, m_Sports.m_Read),
            // This is the whole button, not just a badge. It's only visible if there are offers.
            new(MainScreenBadge.Offers, m_GiftNoticeIcon),
        ];
    }

    private void RefreshBadges()
    {
        MainScreenContent content = PlayerContext.Instance.MainScreenContent;
        foreach (BadgeNode badge in _badges) badge.Node.Visible = content[badge.Badge]();
        RefreshMenuRedPoint();
        ArrangeButtons();
    }

    /// <summary>Shows a badge on the menu button if any button in the hidden row has one.</summary>
    private void RefreshMenuRedPoint()
    {
        UI_MainBoard board = m_MainBoard;
        UI_BtnTeam1 first = board.m_BtnTeam1;
        UI_BtnTeam2 second = board.m_BtnTeam2;
        bool isFirstHidden = board.m_c1.SelectedPage == "BtnTeam2";
        Node[] hiddenBadges = isFirstHidden
            ? [first.m_Hero.m_Read, first.m_Union.m_Read, first.m_Goods.m_Read, first.m_Task.m_Read]
            : [second.m_Mail.m_Read, second.m_Shop.m_Read, second.m_Rank.m_Read];
        board.m_Menu.m_Read.Visible = hiddenBadges.Any(badge => badge.Visible);
    }
}
