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
            cell.Show(Rewards[index], GetDayState(Rewards[index].Time)));
    }

    void IActivityPage.Refresh(int type)
    {
        bool signed = Model.signinStatus == RECEIVE_STATUS.STATUS_RECEIVE;
        m_Btn_SingIn.Visible = !signed;
        m_CountDown.Visible = m_Btn_Received.Visible = signed;
        m_DailySigninList.m_IconList.ItemCount = Rewards.Count;
        Tick();
    }

    public void Tick()
    {
        long rest = Model.nextTime - EngineUtil.GetServerTime();
        if (rest >= 0) m_CountDown.Text = Localize(Texts.NextSignInIn, Duration.Clock(rest));
    }

    /// <summary>Plays the animation of the reward that was just claimed.</summary>
    private void PlayClaimAnimation()
    {
        if (m_DailySigninList.m_IconList.Item(Model.signinDayNum - 1) is not UI_SignCell day) return;
        day.m_t0.Play();
        FXManager.ShowEffectAtPackage("fx_UI_huodedaoju", day.m_ItemCell.m_Effect);
    }

    /// <summary>Returns the status of a day in the calendar, which starts over after the last day.</summary>
    private static SignInDayState GetDayState(int day)
    {
        bool signed = Model.signinStatus == RECEIVE_STATUS.STATUS_RECEIVE;
        int done = Model.signinDayNum == CalendarLength && signed ? 0 : Model.signinDayNum;
        return day <= done ? SignInDayState.Claimed : day == Model.signinDayNum + 1 && !signed ? SignInDayState.Today : SignInDayState.Upcoming;
    }
}

internal enum SignInDayState { Claimed, Today, Upcoming }

public partial class UI_SignCell
{
    private const int IsSpecial = 1;

    internal void Show(BuiltInSignConfig gift, SignInDayState state)
    {
        m_ReceivedGroup.Visible = state == SignInDayState.Claimed;
        m_Days.Visible = state != SignInDayState.Claimed;
        m_Days.Text = Localize(Texts.DayN, gift.Time);
        ShowReward(CityUtil.GetFirstIntInt(gift.Award));
        if (state == SignInDayState.Today) FXManager.ShowEffectAtPackage("fx_UI_everyday01", m_Effect, scale: 1.2f);
        else FXManager.HideEffectAtPackage(m_Effect);
        if (state != SignInDayState.Claimed && gift.IsHint == IsSpecial) FXManager.EnsureEffectAtPackage("fx_UI_saoguang01", m_Effect2);
        else FXManager.HideEffectAtPackage(m_Effect2);
    }

    public void ShowReward(IntInt gift) =>
        m_ItemCell.m_Btn_ItemCell.Refresh(gift.m_Key, gift.m_Value, showCount: true, showName: false);
}

/// <summary>Free vigor, twice a day.</summary>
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
        m_Strength1.Text = m_Strength2.Text = $"x{ConfigDataMgr.Instance.GetCoefficient("PhysicalGetValue")}";
        FXManager.ShowEffectAtPackage("fx_UI_GodsMiracle", m_Effect);
        Tick();
    }

    public void Tick()
    {
        Show(Model.sunStatus, Model.sunTime, m_Btn_yellow1, m_Activated1Bg, m_AvailableTime1);
        Show(Model.moonStatus, Model.moonTime, m_Btn_yellow2, m_Activated2Bg, m_AvailableTime2);
    }

    private static void Show(RECEIVE_STATUS status, int next, Button take, Image box, Text time)
    {
        take.Visible = status == RECEIVE_STATUS.STATUS_RECEIVABLE;
        box.Visible = time.Visible = !take.Visible;
        time.Text = Localize(Texts.ReadyIn, Duration.Clock(Math.Max(next - EngineUtil.GetServerTime(), 0)));
    }
}

/// <summary>Two monthly cards with daily rewards. They're activated by spending diamonds.</summary>
public partial class UI_MonthlyCard : IActivityPage
{
    private const string ShopLink = "4;4";

    private static ActivitiesModel Model => PlayerContext.Instance.activitiesModel;

    protected override void OnBuilt()
    {
        m_Question.Clicked.Set(() => TipsUtil.OpenHelpTips(Texts.Help, Texts.MonthlyCardsHelp));
        foreach (Button way in (Button[])[m_Btn_yellow1, m_Btn_yellow2])
            way.Clicked.Set(() => VelkUtil.Goto(ShopLink, ComDef.Activityies));
        m_PrizeIcon2.Clicked.Set(
            () => TipsUtil.OpenStringTipsX(Texts.DailyDiamonds, Texts.DailyDiamondsHelp, "", true, false, m_PrizeIcon2));
        m_PrizeIcon4.Clicked.Set(
            () => TipsUtil.OpenStringTipsX(Texts.DailySupplies, Texts.DailySuppliesHelp, "", true, false, m_PrizeIcon4));
    }

    void IActivityPage.Refresh(int type)
    {
        Show(1, Model.Recharge1, Model.SurplusDays1, Texts.DiamondsEveryDay, m_Prize1, m_ReminderText1, m_RemainingTime1,
            m_Btn_yellow1);
        m_Activated1Bg.Visible = m_Activated1.Visible = Model.CardStatus1;
        m_PrizeIcon1.Visible = !Model.CardStatus1;
        Show(2, Model.Recharge2, Model.SurplusDays2, Texts.DiamondsFragment, m_Prize2, m_ReminderText2, m_RemainingTime2,
            m_Btn_yellow2);
        m_Activated2Bg.Visible = m_Activated2.Visible = Model.CardStatus2;
        m_PrizeIcon3.Visible = !Model.CardStatus2;
    }

    public void Tick()
    {
    }

    private static void Show(int card, int spent, int days, string gift, Text prize, Text reminder, Text time, Button shop)
    {
        if (ConfigDataMgr.Instance.BuiltInMonthCardConfigs.Value?[card] is not { } row) return;
        prize.Text = Localize(gift, [.. CityUtil.GetIntInt(row.EverydayAward).Select(item => (object)item.m_Value)]);
        reminder.Visible = shop.Visible = days == 0;
        reminder.Text = Localize(Texts.SpendMoreDiamonds, row.PayValue - spent);
        time.Text = days switch
        {
            0 => Localize(Texts.LastsDays, row.Indate),
            1 => Texts.LastDay,
            _ => Localize(Texts.DaysLeft, days),
        };
    }
}

/// <summary>Chests for spent diamonds. All three types share this page.</summary>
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

/// <summary>A chest with its requirement and rewards.</summary>
public partial class UI_ActivityAward
{
    private static ActivitiesModel Model => PlayerContext.Instance.activitiesModel;

    public void Show(int type, ActBox box)
    {
        BuiltInActivityContentConfig? row = ActivitiesModel.getRechargeActConfig(type, box.boxId);
        List<IntInt> gifts = CityUtil.GetIntInt(row?.Award);
        m_SingleRecharge.Text = row?.Title ?? "";
        m_Schedule.Text = Localize(Texts.ProgressN, box.boxValue);
        m_IconList.SetRowRenderer<UI_ItemCell>((index, cell) =>
            cell.Refresh(gifts[index].m_Key, gifts[index].m_Value, showCount: true, showName: false));
        m_IconList.ItemCount = gifts.Count;

        m_Btn_blues.Visible = box.isReward == RECEIVE_STATUS.STATUS_UNRECEIVE && row is { Trace: not "0" };
        m_Btn_yellows.Visible = box.isReward == RECEIVE_STATUS.STATUS_RECEIVABLE;
        m_Received.Visible = box.isReward == RECEIVE_STATUS.STATUS_RECEIVE;
        m_Btn_blues.Clicked.Set(() => VelkUtil.Goto(row!.Trace, ComDef.Activityies));
        m_Btn_yellows.Clicked.Set(() => Model.OpenChest(type, box.boxId));
    }
}

/// <summary>A reward for visiting the community page or for taking part in a survey.</summary>
public partial class UI_FacebookAndQuest : IActivityPage
{
    private const int DiamondId = 1;
    private const string SecureScheme = "https://";

    private int _type;

    private static ActivitiesModel Model => PlayerContext.Instance.activitiesModel;

    protected override void OnBuilt()
    {
        m_BtnBlue.Clicked.Set(() =>
        {
            string address = ConfigDataMgr.Instance.BuiltInActivitySummaryConfigs.Value?[_type]?.Banner ?? "";
            if (!address.StartsWith(SecureScheme, StringComparison.Ordinal)) return;
            PlatformTools.NqOpenUrl(address);
            if (_type == ActivitiesModel.Survey || Model.fbStatus == RECEIVE_STATUS.STATUS_UNRECEIVE)
                Model.SendLinkAction(_type, URL_ACT.STATUS_JUMP);
        });
        m_BtnOrange.Clicked.Set(() => Model.SendLinkAction(_type, URL_ACT.STATUS_REWARD));
    }

    public void Refresh(int type)
    {
        _type = type;
        bool isSurvey = type == ActivitiesModel.Survey;
        RECEIVE_STATUS status = Model.GetLinkStatus(type);
        m_Bg.Url = isSurvey ? "ui://Activities/SurveyScene" : "ui://Activities/CommunityScene";
        m_Test.Text = isSurvey ? Texts.PlayerSurvey : Texts.JoinTheCommunity;
        m_Des.Text = isSurvey ? Texts.SurveyHint : Texts.CommunityHint;
        m_BtnBlue.Visible = isSurvey ? status == RECEIVE_STATUS.STATUS_UNRECEIVE : status != RECEIVE_STATUS.STATUS_RECEIVABLE;
        m_BtnOrange.Visible = status == RECEIVE_STATUS.STATUS_RECEIVABLE || (isSurvey && status == RECEIVE_STATUS.STATUS_RECEIVE);
        m_BtnOrange.Enabled = status == RECEIVE_STATUS.STATUS_RECEIVABLE;
        m_BtnOrange.Text = m_BtnOrange.Enabled ? Texts.Claim : Texts.Claimed;
        m_ItemCell.m_ReceivedGroup.Visible = status == RECEIVE_STATUS.STATUS_RECEIVE;
        m_ItemCell.m_Days.Visible = m_ItemCell.m_Received.Visible = false;
        m_ItemCell.ShowReward(new(DiamondId, ConfigDataMgr.Instance.GetCoefficient(isSurvey ? "SurveyReward" : "FBReward")));
        FXManager.EnsureEffectAtPackage("fx_UI_saoguang01", m_ItemCell.m_Effect2);
        Tick();
    }

    public void Tick() => m_RemainingTime.ShowTimeLeft(_type);
}

internal static class ActivityTextExtensions
{
    /// <summary>Shows the time until a limited event ends, or hides the text if it's over.</summary>
    public static void ShowTimeLeft(this Text text, int type)
    {
        long rest = PlayerContext.Instance.activitiesModel.endTimeDic.GetValueOrDefault(type) - EngineUtil.GetServerTime();
        text.Visible = rest >= 0;
        if (rest >= 0) text.Text = Localize(Texts.TimeLeft, Duration.Full(rest));
    }
}
