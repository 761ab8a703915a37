using Common;

namespace Activities;

/// <summary>The daily sign-in: a 15-day calendar with a reward for each day.</summary>
public partial class UI_DailySignin : IActivityPage
{
    private const int CalendarLength = 15;

    private static ActivitiesModel Model => PlayerContext.Instance.activitiesModel;
    private static List<BuiltInSignConfig> Rewards => [.. ConfigDataMgr.Instance.BuiltInSignConfigs.Value?.Values ?? []];

    protected override void OnBuilt()
    {
        m_Btn_Question.Clicked.Set(() => TipsUtil.OpenHelpTips(Texts.Help, Texts.SignInHelp));
        m_Btn_Received.Clicked.Set(() => TipsUtil.OpenTips(Texts.AlreadySignedIn));
        m_Btn_SingIn.Clicked.Set(() => Model.SignIn(PlayClaimAnimation));
        m_DailySigninList.m_IconList.SetRowRenderer<UI_SignCell>((index, cell) =>
        {
            BuiltInSignConfig day = Rewards[index];
            cell.Show(day, GetDayState(day.Time));
        });
    }

    void IActivityPage.Refresh(int type)
    {
        bool isSignedIn = Model.signinStatus == RECEIVE_STATUS.STATUS_RECEIVE;
        m_Btn_SingIn.Visible = !isSignedIn;
        m_Btn_Received.Visible = isSignedIn;
        m_CountDown.Visible = isSignedIn;
        m_DailySigninList.m_IconList.ItemCount = Rewards.Count;
        Tick();
    }

    public void Tick()
    {
        long secondsLeft = Model.nextTime - EngineUtil.GetServerTime();
        if (secondsLeft >= 0) m_CountDown.Text = Localize(Texts.NextSignInIn, Duration.Clock(secondsLeft));
    }

    /// <summary>Plays the animation of the reward that was just claimed.</summary>
    private void PlayClaimAnimation()
    {
        if (m_DailySigninList.m_IconList.Item(Model.signinDayNum - 1) is not UI_SignCell day) return;

        day.m_t0.Play();
        FXManager.ShowEffectAtPackage("fx_UI_huodedaoju", day.m_ItemCell.m_Effect);
    }

    /// <summary>Returns the status of a day in the calendar.</summary>
    private static SignInDayState GetDayState(int day)
    {
        bool isSignedInToday = Model.signinStatus == RECEIVE_STATUS.STATUS_RECEIVE;
        // As soon as the last day has been claimed, show the next calendar, which begins tomorrow.
        bool showsNextCalendar = isSignedInToday && Model.signinDayNum == CalendarLength;
        int claimedDays = showsNextCalendar ? 0 : Model.signinDayNum;
        if (day <= claimedDays) return SignInDayState.Claimed;

        bool isNextDay = day == claimedDays + 1;
        return isNextDay && !isSignedInToday ? SignInDayState.Today : SignInDayState.Upcoming;
    }
}

internal enum SignInDayState { Claimed, Today, Upcoming }

public partial class UI_SignCell
{
    private const int SpecialDay = 1;

    internal void Show(BuiltInSignConfig day, SignInDayState state)
    {
        bool isClaimed = state == SignInDayState.Claimed;
        m_ReceivedGroup.Visible = isClaimed;
        m_Days.Visible = !isClaimed;
        m_Days.Text = Localize(Texts.DayN, day.Time);
        ShowReward(CityUtil.GetFirstIntInt(day.Award));

        if (state == SignInDayState.Today)
            FXManager.ShowEffectAtPackage("fx_UI_everyday01", m_Effect, scale: 1.2f);
        else
            FXManager.HideEffectAtPackage(m_Effect);

        if (!isClaimed && day.IsHint == SpecialDay)
            FXManager.EnsureEffectAtPackage("fx_UI_saoguang01", m_Effect2);
        else
            FXManager.HideEffectAtPackage(m_Effect2);
    }

    public void ShowReward(IntInt reward) =>
        m_ItemCell.m_Btn_ItemCell.Refresh(reward.m_Key, reward.m_Value, showCount: true, showName: false);
}

/// <summary>Offers two gifts of free vigor each day.</summary>
public partial class UI_GiveEnergy : IActivityPage
{
    private static ActivitiesModel Model => PlayerContext.Instance.activitiesModel;

    protected override void OnBuilt()
    {
        m_Question.Clicked.Set(() => TipsUtil.OpenHelpTips(Texts.Help, Texts.FreeVigorHelp));
        m_Btn_yellow1.Clicked.Set(() => Model.ClaimFreeVigor(ACT_GOD_TYPE.GOD_SUN));
        m_Btn_yellow2.Clicked.Set(() => Model.ClaimFreeVigor(ACT_GOD_TYPE.GOD_MOON));
    }

    void IActivityPage.Refresh(int type)
    {
        int vigor = ConfigDataMgr.Instance.GetCoefficient("PhysicalGetValue");
        m_Strength1.Text = m_Strength2.Text = $"x{vigor}";
        FXManager.ShowEffectAtPackage("fx_UI_GodsMiracle", m_Effect);
        Tick();
    }

    public void Tick()
    {
        RefreshGift(Model.sunStatus, Model.sunTime, m_Btn_yellow1, m_Activated1Bg, m_AvailableTime1);
        RefreshGift(Model.moonStatus, Model.moonTime, m_Btn_yellow2, m_Activated2Bg, m_AvailableTime2);
    }

    private static void RefreshGift(RECEIVE_STATUS status, int nextTime, Button claimButton, Image countdownBox, Text countdown)
    {
        bool isClaimable = status == RECEIVE_STATUS.STATUS_RECEIVABLE;
        claimButton.Visible = isClaimable;
        countdownBox.Visible = countdown.Visible = !isClaimable;

        long secondsLeft = Math.Max(nextTime - EngineUtil.GetServerTime(), 0);
        countdown.Text = Localize(Texts.ReadyIn, Duration.Clock(secondsLeft));
    }
}

/// <summary>Shows the two monthly cards and their daily rewards. Players activate a card by spending enough diamonds.</summary>
public partial class UI_MonthlyCard : IActivityPage
{
    private const string ShopLink = "4;4";

    private static ActivitiesModel Model => PlayerContext.Instance.activitiesModel;

    protected override void OnBuilt()
    {
        m_Question.Clicked.Set(() => TipsUtil.OpenHelpTips(Texts.Help, Texts.MonthlyCardsHelp));
        m_Btn_yellow1.Clicked.Set(OpenShop);
        m_Btn_yellow2.Clicked.Set(OpenShop);
        m_PrizeIcon2.Clicked.Set(() => OpenTooltip(Texts.DailyDiamonds, Texts.DailyDiamondsHelp, m_PrizeIcon2));
        m_PrizeIcon4.Clicked.Set(() => OpenTooltip(Texts.DailySupplies, Texts.DailySuppliesHelp, m_PrizeIcon4));
    }

    void IActivityPage.Refresh(int type)
    {
        RefreshFirstCard();
        RefreshSecondCard();
    }

    private void RefreshFirstCard()
    {
        int daysLeft = Model.SurplusDays1;
        ShowCard(card: 1, daysLeft, Texts.DiamondsEveryDay, rewards: m_Prize1, time: m_RemainingTime1);
        ShowOffer(card: 1, spentDiamonds: Model.Recharge1, daysLeft, reminder: m_ReminderText1, shopButton: m_Btn_yellow1);
        ShowBadge(Model.CardStatus1, badge: m_Activated1Bg, badgeText: m_Activated1, diamondIcon: m_PrizeIcon1);
    }

    private void RefreshSecondCard()
    {
        int daysLeft = Model.SurplusDays2;
        ShowCard(card: 2, daysLeft, Texts.DiamondsFragment, rewards: m_Prize2, time: m_RemainingTime2);
        ShowOffer(card: 2, spentDiamonds: Model.Recharge2, daysLeft, reminder: m_ReminderText2, shopButton: m_Btn_yellow2);
        ShowBadge(Model.CardStatus2, badge: m_Activated2Bg, badgeText: m_Activated2, diamondIcon: m_PrizeIcon3);
    }

    /// <summary>Shows a badge on an active card. The badge takes the place of the offer and its diamond icon.</summary>
    private static void ShowBadge(bool isActive, Node badge, Node badgeText, Node diamondIcon)
    {
        badge.Visible = isActive;
        badgeText.Visible = isActive;
        diamondIcon.Visible = !isActive;
    }

    private static void OpenShop() => VelkUtil.Goto(ShopLink, ComDef.Activityies);

    private static void OpenTooltip(string title, string text, Node target) =>
        TipsUtil.OpenStringTipsX(title, text, number: "", fromPackage: true, bdownward: false, target);

    public void Tick()
    {
    }

    /// <summary>Shows the daily rewards of a monthly card, and for how many days the card is active.</summary>
    private static void ShowCard(int card, int daysLeft, string rewardText, Text rewards, Text time)
    {
        if (ConfigDataMgr.Instance.BuiltInMonthCardConfigs.Value?[card] is not { } row) return;

        object[] amounts = [.. CityUtil.GetIntInt(row.EverydayAward).Select(reward => reward.m_Value)];
        rewards.Text = Localize(rewardText, amounts);
        time.Text = daysLeft switch
        {
            // The card isn't active, so show for how many days it would last.
            0 => Localize(Texts.LastsDays, row.Indate),
            1 => Texts.LastDay,
            _ => Localize(Texts.DaysLeft, daysLeft),
        };
    }

    /// <summary>
    /// Shows how many more diamonds the player has to spend to activate a card, unless the card is already active.
    /// </summary>
    private static void ShowOffer(int card, int spentDiamonds, int daysLeft, Text reminder, Button shopButton)
    {
        if (ConfigDataMgr.Instance.BuiltInMonthCardConfigs.Value?[card] is not { } row) return;

        reminder.Visible = shopButton.Visible = daysLeft == 0;
        reminder.Text = Localize(Texts.SpendMoreDiamonds, row.PayValue - spentDiamonds);
    }
}

/// <summary>
/// Shows the chests that players get for spending diamonds. The tabs for royal, dragon and divine chests share this page.
/// </summary>
public partial class UI_RechargeReward : IActivityPage
{
    private List<ActBox> _boxes = [];
    private int _type;

    private static readonly string[] helpTexts = [Texts.RoyalChestsHelp, Texts.DragonChestsHelp, Texts.DivineChestsHelp];

    private static ActivitiesModel Model => PlayerContext.Instance.activitiesModel;

    protected override void OnBuilt()
    {
        m_Question.Clicked.Set(() => TipsUtil.OpenHelpTips(Texts.Help, helpTexts[_type - 1]));
        m_IconList.SetRowRenderer<UI_ActivityAward>((index, row) => row.Show(_type, _boxes[index]));
    }

    public void Refresh(int type)
    {
        _type = type;
        _boxes = [.. Model.GetBoxListByType(type)];
        m_Image.Url = "ui://Activities/" + ConfigDataMgr.Instance.BuiltInActivitySummaryConfigs.Value?[type]?.Banner;
        m_IconList.ItemCount = _boxes.Count;
        Tick();
    }

    public void Tick() => m_RemainingTime.ShowTimeLeft(_type);
}

/// <summary>A chest in the list, with its rewards and the number of diamonds that the player has to spend to get it.</summary>
public partial class UI_ActivityAward
{
    private static ActivitiesModel Model => PlayerContext.Instance.activitiesModel;

    // Ignore accidental taps, because this button leaves the screen. When a chest is claimed, the next one moves into its place.
    protected override void OnBuilt() => m_Btn_blues.IgnoresHastyClicks = true;

    public void Show(int type, ActBox box)
    {
        BuiltInActivityContentConfig? row = ActivitiesModel.getRechargeActConfig(type, box.boxId);
        m_SingleRecharge.Text = row?.Title ?? "";
        m_Schedule.Text = Localize(Texts.ProgressN, box.boxValue);
        ShowRewards(CityUtil.GetIntInt(row?.Award));

        bool isLocked = box.isReward == RECEIVE_STATUS.STATUS_UNRECEIVE;
        // In the table, "0" means that there's no link.
        bool hasLink = row is { Trace: not "0" };
        m_Btn_blues.Visible = isLocked && hasLink;
        m_Btn_yellows.Visible = box.isReward == RECEIVE_STATUS.STATUS_RECEIVABLE;
        m_Received.Visible = box.isReward == RECEIVE_STATUS.STATUS_RECEIVE;
        m_Btn_blues.Clicked.Set(() => VelkUtil.Goto(row!.Trace, ComDef.Activityies));
        m_Btn_yellows.Clicked.Set(() => Model.OpenChest(type, box.boxId));
    }

    private void ShowRewards(List<IntInt> rewards)
    {
        m_IconList.SetRowRenderer<UI_ItemCell>((index, cell) =>
        {
            IntInt reward = rewards[index];
            cell.Refresh(reward.m_Key, reward.m_Value, showCount: true, showName: false);
        });
        m_IconList.ItemCount = rewards.Count;
    }
}

/// <summary>Offers a reward for visiting the community page or for taking part in a survey.</summary>
public partial class UI_FacebookAndQuest : IActivityPage
{
    private const int DiamondId = 1;
    private const string SecureScheme = "https://";

    private int _type;

    private static ActivitiesModel Model => PlayerContext.Instance.activitiesModel;

    protected override void OnBuilt()
    {
        m_BtnBlue.Clicked.Set(OpenLink);
        m_BtnOrange.Clicked.Set(() => Model.SendLinkAction(_type, URL_ACT.STATUS_REWARD));
    }

    public void Refresh(int type)
    {
        _type = type;
        bool isSurvey = type == ActivitiesModel.Survey;
        m_Bg.Url = isSurvey ? "ui://Activities/SurveyScene" : "ui://Activities/CommunityScene";
        m_Test.Text = isSurvey ? Texts.PlayerSurvey : Texts.JoinTheCommunity;
        m_Des.Text = isSurvey ? Texts.SurveyHint : Texts.CommunityHint;

        RECEIVE_STATUS status = Model.GetLinkStatus(type);
        RefreshButtons(isSurvey, status);
        ShowReward(isSurvey, isClaimed: status == RECEIVE_STATUS.STATUS_RECEIVE);
        Tick();
    }

    private void RefreshButtons(bool isSurvey, RECEIVE_STATUS status)
    {
        bool isClaimable = status == RECEIVE_STATUS.STATUS_RECEIVABLE;
        // After the reward has been claimed, the community page can still be opened, but the survey can't.
        bool isSurveyDone = isSurvey && status == RECEIVE_STATUS.STATUS_RECEIVE;
        bool showsClaimButton = isClaimable || isSurveyDone;
        m_BtnBlue.Visible = !showsClaimButton;
        m_BtnOrange.Visible = showsClaimButton;
        m_BtnOrange.Enabled = isClaimable;
        m_BtnOrange.Text = isClaimable ? Texts.Claim : Texts.Claimed;
    }

    private void ShowReward(bool isSurvey, bool isClaimed)
    {
        int diamonds = ConfigDataMgr.Instance.GetCoefficient(isSurvey ? "SurveyReward" : "FBReward");
        m_ItemCell.ShowReward(new(DiamondId, diamonds));
        m_ItemCell.m_ReceivedGroup.Visible = isClaimed;
        m_ItemCell.m_Days.Visible = m_ItemCell.m_Received.Visible = false;
        FXManager.EnsureEffectAtPackage("fx_UI_saoguang01", m_ItemCell.m_Effect2);
    }

    private void OpenLink()
    {
        // The community page and the survey have a link in the table's Banner column.
        string address = ConfigDataMgr.Instance.BuiltInActivitySummaryConfigs.Value?[_type]?.Banner ?? "";
        bool hasLink = address.StartsWith(SecureScheme, StringComparison.Ordinal);
        if (hasLink) PlatformTools.NqOpenUrl(address);

        // Report every visit to the survey, but only the first one to the community page. Without a link, report it anyway:
        // otherwise, players couldn't claim the reward.
        bool isFirstVisit = Model.fbStatus == RECEIVE_STATUS.STATUS_UNRECEIVE;
        if (_type == ActivitiesModel.Survey || isFirstVisit) Model.SendLinkAction(_type, URL_ACT.STATUS_JUMP);
    }

    public void Tick() => m_RemainingTime.ShowTimeLeft(_type);
}

internal static class ActivityTextExtensions
{
    /// <summary>Shows the time until a limited event ends, or hides the text if the event is over.</summary>
    public static void ShowTimeLeft(this Text text, int type)
    {
        int endTime = PlayerContext.Instance.activitiesModel.endTimeDic.GetValueOrDefault(type);
        long secondsLeft = endTime - EngineUtil.GetServerTime();
        text.Visible = secondsLeft >= 0;
        if (secondsLeft >= 0) text.Text = Localize(Texts.TimeLeft, Duration.Full(secondsLeft));
    }
}
