/*
 * Turns taps on technologies and pop-up buttons into server requests, and applies the replies to
 * the academy's data. Research either starts a countdown or, when paid for with diamonds,
 * completes the technology at once through OnResearchFinish. A running countdown gets shorter in
 * two ways: SpeedUpResearch spends diamonds or items, and UpdateResearchTime compares it with the
 * server's end time. The handlers read City.m_ResearchInstituteData again when a reply arrives,
 * and change the data before they notify listeners.
 */
using Client;
using Common;
using Server;

namespace VelkGame;

// Handles research at the academy, one technology at a time.
public sealed partial class CityModel
{
    /// <summary>
    /// Opens a technology's pop-up. It shows the progress of the research, the requirements of the next level, or the effect of
    /// the maximum level.
    /// </summary>
    public void OnClickResearchItem(ResearchData research)
    {
        // Without an academy the right side is null, so the technology counts as not running.
        bool isRunning = research == City.m_ResearchInstituteData?.m_CurrResearchData;
        string popUp;
        // The running state is checked before the level. A technology at level 2 of 5 gets
        // "Researching" while it runs and "Research" otherwise; at level 5 of 5 it gets "FullLv".
        if (isRunning)
            popUp = "Researching";
        else if (research.m_Level < research.m_TopLevel)
            popUp = "Research";
        else
            popUp = "FullLv";

        Open(ComDef.ResearchUITask, push: true, (popUp, research));
    }

    /// <summary>Shows the effects of all levels of a technology.</summary>
    public void OnClickResearchInfo(ResearchData research) => Open(ComDef.ResearchUITask, push: true,
        ("Info", research), ("List", ConfigDataMgr.Instance.GetLevelupInfoListByID(research.m_ID)));

    /// <summary>Helps the player meet a technology's requirement, for example by selecting the building to upgrade.</summary>
    public void JumpToTech(Requirement need)
    {
        // For other kinds the ID is looked up as a technology, and nothing opens if there is none
        // with that ID.
        if (need.Kind is EMRequirementType.BuildingLevel or EMRequirementType.Resources)
            GuideTo(need);
        else if (City.GetResearchConfigByID(need.Id) is { } research)
            OnClickResearchItem(research);
    }

    public void OnClickResearch(ResearchData research) => Research(research, instantly: false);

    public void OnClickInstanceResearch(ResearchData research)
    {
        ConfirmPayment(GetPrice, Texts.AskFinishResearch, onConfirm: () => Research(research, instantly: true));

        int? GetPrice() => ConfigDataMgr.Instance.GetResearchSpeedupNeeds(research.m_ID, research.m_CurrReserachTime);
    }

    public void OnClickSpeedUpResearchByDiamond()
    {
        // The price belongs to the running job, so it's null when there is no academy or no job.
        // Diamonds pay for everything, which is why no items are sent.
        ConfirmPayment(GetPrice, Texts.AskFinishResearch, onConfirm: () => SpeedUpResearch(PayWithDiamonds, items: []));

        static int? GetPrice() => City.m_ResearchInstituteData?.Work?.Price;
    }

    /// <summary>
    /// Requests the remaining research time from the server, because help from alliance members may have shortened it.
    /// </summary>
    public void UpdateResearchTime() => NetworkManager.Instance.Send<GetBuildingAcademyingReply>(
        new() { getBuildingAcademying = new() { userId = PlayerContext.UserBase.UserID } },
        reply => OnUpdateResearchTime(reply.Science),
        ServerMessages.LogError);

    private static void OnUpdateResearchTime(Science? science)
    {
        ResearchInstituteData? academy = City.m_ResearchInstituteData;
        ResearchData? current = academy?.m_CurrResearchData;
        // The research may have ended while the request was under way, and then there is no
        // countdown to correct.
        if (academy == null || current == null) return;

        if (science == null)
        {
            // The server has already finished the research.
            academy.SpeedUpResearch(academy.m_ResearchRestTime);
        }
        else if (science.scienceId == current.m_ID)
        {
            // With 600 seconds left here and 400 according to the server, the saving is 200. An
            // answer about a different technology is ignored, because its end time says nothing
            // about this countdown.
            int secondsLeft = GetSecondsUntil(science.endTime);
            int savedSeconds = academy.m_ResearchRestTime - secondsLeft;
            ShortenResearch(academy, savedSeconds);
        }
    }

    private static void Research(ResearchData research, bool instantly) => Send<SetBuildingAcademyReply>(
        new() { setBuildingAcademy = new() { scienceId = research.m_ID, isSkip = instantly ? 1 : 0 } },
        reply =>
        {
            // An instant research needs nothing from the reply's content. A normal one needs the
            // server's start and end times, so without them nothing changes here.
            if (instantly)
                OnResearchFinish(research);
            else if (City.m_ResearchInstituteData is { } academy && reply.science is { } science)
                OnResearchStarted(academy, research, science);
        });

    private static void OnResearchStarted(ResearchInstituteData academy, ResearchData research, Science science)
    {
        // Reset before listeners are notified, so that they see the new research as one for which
        // no help has been requested.
        academy.IsHelpRequested = false;
        int total = science.endTime - science.startTime;
        int rest = GetTimeLeft(science.startTime, science.endTime);
        academy.StartResearch(research, total, rest);
        NotifyChanged(academy);
        EventManager.BrocastT(CityEvents.TechnologyChanged, research);
    }

    private static void SpeedUpResearch(int payType, Dictionary<int, int> items)
    {
        var request = new SetUpSpeedBuildingAcademy { payType = payType };
        request.itemList.AddRange(Player.GetSelectedItems(items));
        Send<SetUpSpeedBuildingAcademyReply>(new() { setUpSpeedBuildingAcademy = request }, reply =>
        {
            if (City.m_ResearchInstituteData is not { } academy || reply.science == null) return;

            // Diamonds remove the whole remaining time, whatever upspeedTime says. Items remove
            // just the seconds that the server reports.
            if (payType == PayWithDiamonds)
                academy.SpeedUpResearch(academy.m_ResearchRestTime);
            else
                ShortenResearch(academy, reply.upspeedTime);
        });
    }

    private static void ShortenResearch(ResearchInstituteData academy, int seconds)
    {
        academy.SpeedUpResearch(seconds);
        // A saving up to and including CountdownTolerance still corrects the countdown, but isn't
        // announced as a speed-up.
        if (seconds > CountdownTolerance) EventManager.BrocastT(CityEvents.JobSpedUp, academy);
    }

    private static void OnResearchFinish(ResearchData research)
    {
        if (City.m_ResearchInstituteData is not { } academy) return;

        // Must come before the training times are updated and the event is sent, because both
        // should find the technology at its new level.
        academy.ResearchFinish(research);
        NotifyJobFinished(academy);
        // Some technologies shorten the training in the camps.
        UpdateTrainingTimes();
        EventManager.BrocastT(CityEvents.TechnologyChanged, research);

        bool isAcademyOpen = UIManager.Instance.IsUIShow(ComDef.ResearchUITask);
        // The pop-up is passed as a function because it may have to wait.
        ShowPopupNowOrLater(isAcademyOpen, () => TipsUtil.OpenTechLvUp(research));
    }
}
