using static VelkGame.EventNameConstant;

namespace MainUI;

// The player's data on the main screen, and the buttons of unlocked features.
public partial class UI_MainUI
{
    private const int EventsUnlockLevel = 5;

    /// <summary>A regenerating currency and the control that shows its amount.</summary>
    private sealed record Counter(UI_TicketNumberItem Item, Regeneration Kind);

    private Counter[] _counters = [];

    /// <summary>The button for the first purchase. It's always hidden.</summary>
    public UI_FirstRecharge m_FirstGiftIcon => m_RightUp.m_FirstRecharge;
    public UI_SevenDay m_SevenDay => m_RightUp.m_SevenDay;
    public UI_OperationalActivities m_OperationalActivities => m_RightUp.m_OperationalActivities;
    public UI_GiftNotice m_GiftNoticeIcon => m_RightUp.m_GiftNotice;
    public UI_PickingCard m_PickingCard => m_RightUp.m_PickingCard;
    public UI_TicketNumberItem m_Ticket0 => GetTicket(0);
    public UI_TicketNumberItem m_Ticket1 => GetTicket(1);
    public UI_TicketNumberItem m_Ticket2 => GetTicket(2);

    private static PlayerContext Player => PlayerContext.Instance;
    private static UserBase User => PlayerContext.UserBase;

    public void Refresh()
    {
        UpdatePlayerInfo();
        RefreshBadges();
        UpdateAllianceHelpBtn();
        UpdateNowChat();
        UpdateRookieActivity();
        UpdateChapter();
        UpdateHead();
        UpdateBossBtn();
        m_Player.m_BtnVIP.Title = $"VIP {Player.vipData.m_VIPLevel}";
        UpdateResources();
    }

    private UI_TicketNumberItem GetTicket(int index) => (UI_TicketNumberItem)m_Player.m_TicketNumber.ChildAt(index);

    private void SetUpDisplays()
    {
        _counters =
        [
            new(m_Ticket0, Regeneration.Vigor),
            new(m_Ticket1, Regeneration.ArenaTickets),
            new(m_Ticket2, Regeneration.TitanVigor),
        ];
        foreach (Counter counter in _counters)
        {
            string item = $"{(int)counter.Kind.Currency:D9}Item";
            Button anchor = counter.Item.m_Btn1;
            anchor.Clicked.Set(() => TipsUtil.OpenStringTips(
                item + "Name", item + "Describe", Player.GetNextPointText(counter.Kind), true, true, anchor));
            counter.Item.m_Number1.m_BtnAdd.Clicked.Set(() => PopUpUtil.OpenPopUp_BuyVigor((int)counter.Kind.Currency, false));
        }

        EventManager.AddListener(EventOnReshowMainUI, _ => Player.chatModel.StartUpdateChatMessage(), Scope);
        App.Current.Every(1, UpdateCountdowns, Scope);
    }

    private void UpdateResources()
    {
        foreach (Counter counter in _counters)
        {
            int top = Player.GetCap(counter.Kind);
            UI_Number number = counter.Item.m_Number1;
            number.m_Number.Text = Player.GetVigorText(counter.Kind);
            number.Value = top > 0 ? Player.GetCurrencyNumById(counter.Kind.Currency) * 100.0 / top : 100;
        }
    }

    private void UpdatePlayerInfo()
    {
        int next = Player.InfoSettingData.getUpLevelExp();
        m_Player.m_PlayerLv.Text = $"{User.Level}";
        m_Player.m_Exp.Value = next > 0 ? User.Exp * 100.0 / next : 100;
        UpdatePower();
        RefreshUnlockedFeatures();
    }

    private void UpdatePower() => m_Player.m_Power.Text = $"{Player.formationModel.GetDefaultFormationData().power}";

    private void RefreshUnlockedFeatures()
    {
        bool arena = Player.cityData.m_ArenaData is { m_BuildingLockState: not EMBuildingLockState.Locked };
        m_Sports.Visible = m_Ticket1.Visible = arena;
        m_Ticket2.Visible = Player.cityData.m_AllianceHallData is { m_BuildingLockState: not EMBuildingLockState.Locked };
        m_OperationalActivities.Visible = User.Level >= EventsUnlockLevel;
        m_DailyCopy.Visible = User.Level >= TrialWindow.UnlockLevel;
        // Until the arena is unlocked, the Daily Trials take its place in the corner.
        m_DailyCopy.X = arena ? m_Sports.X - m_DailyCopy.Width - 4 : m_Sports.X;
        ArrangeButtons();
    }

    /// <summary>Fits both lists of buttons to their visible buttons, and places the second list below the first.</summary>
    private void ArrangeButtons()
    {
        m_RightUp.m_List1.ResizeToFit();
        m_RightUp.m_List2.ResizeToFit();
        m_RightUp.m_List2.Y = m_RightUp.m_List1.Height;
    }

    private void UpdateHead()
    {
        m_Player.m_SimpleHead.m_HeroLevel.Visible = m_Player.m_SimpleHead.m_LevelBg.Visible = false;
        m_Player.m_SimpleHead.m_HeadPicLock.Visible = false;
        Show(m_Player.m_SimpleHead.m_ElementFr, User.AvatarFrame, "AvatarFrame");
        Show(m_Player.m_SimpleHead.m_Head, User.Avatar, "Avatar");

        static void Show(Loader loader, int id, string what)
        {
            if (PathUtil.GetHeadIconById(id) is { Length: > 0 } url) loader.Url = url;
            else Debug.LogError($"-- ui MainUI UpdateHead {what} Sprite null. {id}");
        }
    }

    private void UpdateChapter()
    {
        if (Player.MainScreenContent.Chapter() is not ({ } title, var progress)) return;
        m_Story.m_Title.Text = title;
        m_Story.m_Story.Text = progress;
    }

    private void UpdateAllianceHelpBtn()
    {
        bool wanted = Player.MainScreenContent.IsHelpWanted();
        if (wanted) FXManager.ShowEffectAtPackage("fx_UI_help", m_AllianceHelp.m_HelpFxHolder);
        m_AllianceHelp.Visible = wanted;
    }

    /// <summary>Shows the time left in the Five-Day Challenge, or hides its button.</summary>
    private void UpdateRookieActivity()
    {
        long rest = Player.MainScreenContent.FiveDaysEnd() - EngineUtil.GetServerTime();
        bool shows = rest > 0 && User.Level >= PathUtil.GetFunctionUnlockLvById(RookieActivityModel.FunctionId);
        if (shows) m_SevenDay.m_Time.Text = Duration.Short(rest);
        if (m_SevenDay.Visible == shows) return;
        m_SevenDay.Visible = shows;
        ArrangeButtons();
    }

    private void UpdateCountdowns()
    {
        if (m_SevenDay.Visible) UpdateRookieActivity();
        if (m_BtnBoss.Visible) UpdateTitanTime();
    }
}
