/*
 * Copies the player's numbers onto the main screen and shows or hides feature buttons by level and
 * buildings. OnBuilt calls SetUpDisplays, which fills _counters for UpdateResources and starts a
 * one-second timer for the countdowns. Refresh then pulls the current values from PlayerContext.
 * Steps that change which buttons are visible in the lists on the right end with ArrangeButtons,
 * because those lists are sized by their visible buttons.
 */
namespace MainUI;

// The player's data on the main screen, and the buttons of unlocked features.
public partial class UI_MainUI
{
    private const int EventsUnlockLevel = 5;

    /// <summary>A regenerating currency and the control that shows its amount.</summary>
    private sealed record CurrencyCounter(UI_TicketNumberItem Item, Regeneration Kind);

    /// <summary>
    /// Empty until SetUpDisplays fills it, so UpdateResources does nothing before then.
    /// </summary>
    private CurrencyCounter[] _counters = [];

    /// <summary>The button for the first purchase. It's always hidden.</summary>
    public UI_FirstRecharge m_FirstGiftIcon => m_RightUp.m_FirstRecharge;
    public UI_SevenDay m_SevenDay => m_RightUp.m_SevenDay;
    public UI_OperationalActivities m_OperationalActivities => m_RightUp.m_OperationalActivities;
    public UI_GiftNotice m_GiftNoticeIcon => m_RightUp.m_GiftNotice;
    public UI_PickingCard m_PickingCard => m_RightUp.m_PickingCard;
    public UI_TicketNumberItem m_Ticket0 => GetTicketCounter(0);
    public UI_TicketNumberItem m_Ticket1 => GetTicketCounter(1);
    public UI_TicketNumberItem m_Ticket2 => GetTicketCounter(2);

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

    /// <summary>
    /// Finds the counter by its place among the children, so their order in the layout matters. The
    /// cast throws if another kind of control is at that index.
    /// </summary>
    private UI_TicketNumberItem GetTicketCounter(int index) => (UI_TicketNumberItem)m_Player.m_TicketNumber.ChildAt(index);

    private void SetUpDisplays()
    {
        // These pairs must agree with RefreshUnlockedFeatures, which hides m_Ticket1 without the
        // arena and m_Ticket2 without the alliance hall.
        _counters =
        [
            new(m_Ticket0, Regeneration.Vigor),
            new(m_Ticket1, Regeneration.ArenaTickets),
            new(m_Ticket2, Regeneration.TitanVigor),
        ];
        foreach (CurrencyCounter counter in _counters) SetUpCounter(counter);

        App.Current.Every(1, UpdateCountdowns, Scope);
    }

    /// <summary>Makes the icon open a tooltip, and the plus sign open a pop-up for buying more of the currency.</summary>
    private static void SetUpCounter(CurrencyCounter counter)
    {
        int currency = (int)counter.Kind.Currency;
        // The keys of the texts about an item begin with the item's ID, written with nine digits.
        string textKey = $"{currency:D9}Item";
        Button icon = counter.Item.m_Btn1;
        // An ID of 42 leads to the keys 000000042ItemName and 000000042ItemDescribe. The
        // regeneration text is requested inside the handler, so the tooltip shows the state at the
        // time of the click.
        icon.Clicked.Set(() => TipsUtil.OpenStringTips(
            textKey + "Name", textKey + "Describe", Player.GetRegenerationText(counter.Kind),
            fromPackage: true, bdownward: true, icon));
        counter.Item.m_Number1.m_BtnAdd.Clicked.Set(() => PopUpUtil.OpenPopUp_BuyVigor(currency, fromPackage: false));
    }

    private void UpdateResources()
    {
        foreach (CurrencyCounter counter in _counters)
        {
            int cap = Player.GetCap(counter.Kind);
            int amount = Player.GetCurrencyNumById(counter.Kind.Currency);
            UI_Number number = counter.Item.m_Number1;
            number.m_Number.Text = Player.GetVigorText(counter.Kind);
            // The factor 100.0 keeps the fraction that integer division would drop: 30 of 120
            // gives 25. An amount above the cap gives more than 100. A cap of zero or less gives a
            // full bar instead of a division by zero.
            number.Value = cap > 0 ? amount * 100.0 / cap : 100;
        }
    }

    private void UpdatePlayerInfo()
    {
        int neededExp = Player.InfoSettingData.getUpLevelExp();
        m_Player.m_PlayerLv.Text = $"{User.Level}";
        // With 50 of 200 points, the bar stands at 25. If the needed amount is zero or less, the
        // bar is full and nothing is divided.
        m_Player.m_Exp.Value = neededExp > 0 ? User.Exp * 100.0 / neededExp : 100;
        UpdatePower();
        // Two of the buttons depend on the level, so they are checked whenever the level is shown
        // again.
        RefreshUnlockedFeatures();
    }

    private void UpdatePower() => m_Player.m_Power.Text = $"{Player.formationModel.GetDefaultFormationData().power}";

    private void RefreshUnlockedFeatures()
    {
        // The pattern also fails for null, so a building without data counts as locked.
        bool hasArena = Player.cityData.m_ArenaData is { m_BuildingLockState: not EMBuildingLockState.Locked };
        bool hasAllianceHall = Player.cityData.m_AllianceHallData is { m_BuildingLockState: not EMBuildingLockState.Locked };
        m_Sports.Visible = hasArena;
        m_Ticket1.Visible = hasArena;
        m_Ticket2.Visible = hasAllianceHall;
        m_OperationalActivities.Visible = User.Level >= EventsUnlockLevel;
        m_DailyCopy.Visible = User.Level >= TrialStatus.UnlockLevel;

        // Until the arena is unlocked, the button for the Daily Trials takes the place of the arena's button in the corner.
        const float gap = 4;
        // If the arena's button is at 600 and this one is 80 wide, it goes to 600 - 80 - 4 = 516,
        // or to 600 without the arena.
        m_DailyCopy.X = hasArena ? m_Sports.X - m_DailyCopy.Width - gap : m_Sports.X;
        ArrangeButtons();
    }

    /// <summary>Fits both lists of buttons to their visible buttons, and places the second list below the first.</summary>
    private void ArrangeButtons()
    {
        // Resize the first list before reading its height below. Otherwise, the second list would
        // be placed by the old height and could overlap the first or leave a gap.
        m_RightUp.m_List1.ResizeToFit();
        m_RightUp.m_List2.ResizeToFit();
        m_RightUp.m_List2.Y = m_RightUp.m_List1.Height;
    }

    private void UpdateHead()
    {
        m_Player.m_SimpleHead.m_HeroLevel.Visible = false;
        m_Player.m_SimpleHead.m_LevelBg.Visible = false;
        m_Player.m_SimpleHead.m_HeadPicLock.Visible = false;
        ShowPicture(m_Player.m_SimpleHead.m_ElementFr, User.AvatarFrame, "AvatarFrame");
        ShowPicture(m_Player.m_SimpleHead.m_Head, User.Avatar, "Avatar");

        static void ShowPicture(Loader loader, int id, string name)
        {
            string url = PathUtil.GetHeadIconById(id);
            // Without a URL, the loader keeps its previous picture, and the log names the ID that
            // has none.
            if (url != "")
                loader.Url = url;
            else
                Debug.LogError($"-- ui MainUI UpdateHead {name} Sprite null. {id}");
        }
    }

    private void UpdateChapter()
    {
        (string? title, string progress) = Player.MainScreenContent.Chapter();
        // Without a title, both texts stay as they are, including the progress.
        if (title == null) return;

        m_Story.m_Title.Text = title;
        m_Story.m_Story.Text = progress;
    }

    private void UpdateAllianceHelpBtn()
    {
        bool isHelpWanted = Player.MainScreenContent.IsHelpWanted();
        if (isHelpWanted) FXManager.ShowEffectAtPackage("fx_UI_help", m_AllianceHelp.m_HelpFxHolder);
        m_AllianceHelp.Visible = isHelpWanted;
    }

    /// <summary>Shows the time left in the Five-Day Challenge, or hides its button.</summary>
    private void UpdateRookieActivity()
    {
        // With an end time of 1000, there are 60 seconds left at 940. At 1000 there are none, and
        // the button disappears.
        long secondsLeft = Player.MainScreenContent.FiveDaysEnd() - EngineUtil.GetServerTime();
        int unlockLevel = PathUtil.GetFunctionUnlockLvById(RookieActivityModel.FunctionId);
        bool isVisible = secondsLeft > 0 && User.Level >= unlockLevel;
        if (isVisible) m_SevenDay.m_Time.Text = Duration.Short(secondsLeft);
        // The timer calls this method every second, so the lists are only arranged again when the
        // button appears or disappears.
        if (m_SevenDay.Visible == isVisible) return;

        m_SevenDay.Visible = isVisible;
        ArrangeButtons();
    }

    private void UpdateCountdowns()
    {
        // The timer can hide this button but not bring it back, because it skips hidden ones.
        // Refresh does that.
        if (m_SevenDay.Visible) UpdateRookieActivity();
        // UpdateTitanTime needs a Titan. ShowBossBtn only makes the button visible if there is
        // one, so this check also guards against null.
        if (m_BtnBoss.Visible) UpdateTitanTime();
    }
}
