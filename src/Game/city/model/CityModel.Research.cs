using Client;
using Common;
using Server;

namespace VelkGame;

// Research at the academy, one technology at a time.
public sealed partial class CityModel
{
    /// <summary>
    /// Opens a technology's pop-up: the current research, the requirements of the next level, or the maximum level.
    /// </summary>
    public void OnClickResearchItem(ResearchData research)
    {
        string popup = research == City.m_ResearchInstituteData?.m_CurrResearchData ? "Researching"
            : research.m_Level < research.m_TopLevel ? "Research"
            : "FullLv";
        Open(ComDef.ResearchUITask, push: true, (popup, research));
    }

    /// <summary>Shows the effects of all levels of a technology.</summary>
    public void OnClickResearchInfo(ResearchData research) => Open(ComDef.ResearchUITask, push: true,
        ("Info", research), ("List", ConfigDataMgr.Instance.GetLevelupInfoListByID(research.m_ID)));

    /// <summary>Takes the player to whatever is missing for a technology.</summary>
    public void JumpToTech(Requirement need)
    {
        if (need.Kind is EMRequirementType.BuildingLevel or EMRequirementType.Resources) GuideTo(need);
        else if (City.GetResearchConfigByID(need.Id) is { } research) OnClickResearchItem(research);
    }

    public void OnClickResearch(ResearchData research) => Research(research, false);

    public void OnClickInstanceResearch(ResearchData research) => ConfirmPayment(
        () => ConfigDataMgr.Instance.GetResearchSpeedupNeeds(research.m_ID, research.m_CurrReserachTime), Texts.AskFinishResearch,
        () => Research(research, true));

    public void OnClickSpeedUpResearchByDiamond() =>
        ConfirmPayment(() => City.m_ResearchInstituteData?.Work?.Price, Texts.AskFinishResearch, () => SpeedUpResearch(PayWithDiamonds, []));

    /// <summary>
    /// Requests the remaining research time from the server. It may have changed because alliance members have helped.
    /// </summary>
    public void UpdateResearchTime() => Send<GetBuildingAcademyingReply>(
        new() { getBuildingAcademying = new() { userId = PlayerContext.UserBase.UserID } },
        reply => OnUpdateResearchTime(reply.Science));

    private static void OnUpdateResearchTime(Science? science)
    {
        if (City.m_ResearchInstituteData is not { m_CurrResearchData: { } running } academy) return;
        if (science == null) academy.SpeedUpResearch(academy.m_ResearchRestTime);
        else if (science.scienceId == running.m_ID)
            ShortenResearch(academy, academy.m_ResearchRestTime - (science.endTime - (int)EngineUtil.GetServerTime()));
    }

    private static void Research(ResearchData research, bool instantly) => Send<SetBuildingAcademyReply>(
        new() { setBuildingAcademy = new() { scienceId = research.m_ID, isSkip = instantly ? 1 : 0 } },
        reply =>
        {
            if (instantly) OnResearchFinish(research);
            if (instantly || City.m_ResearchInstituteData is not { } academy || reply.science is not { } science) return;
            academy.IsHelpRequested = false;
            academy.StartResearch(
                research, science.endTime - science.startTime, science.endTime - (int)EngineUtil.GetServerTime());
            NotifyChanged(academy);
            EventManager.BrocastT(CityEvents.TechnologyChanged, research);
        });

    private static void SpeedUpResearch(int payType, Dictionary<int, int> items)
    {
        var request = new SetUpSpeedBuildingAcademy { payType = payType };
        request.itemList.AddRange(Player.GetSelectedItems(items));
        Send<SetUpSpeedBuildingAcademyReply>(new() { setUpSpeedBuildingAcademy = request }, reply =>
        {
            if (City.m_ResearchInstituteData is not { } academy) return;
            if (payType == PayWithDiamonds) academy.SpeedUpResearch(academy.m_ResearchRestTime);
            else ShortenResearch(academy, reply.upspeedTime);
        });
    }

    private static void ShortenResearch(ResearchInstituteData academy, int seconds)
    {
        academy.SpeedUpResearch(seconds);
        if (seconds > CountdownTolerance) EventManager.BrocastT(CityEvents.JobSpedUp, academy);
    }

    private static void OnResearchFinish(ResearchData research)
    {
        if (City.m_ResearchInstituteData is not { } academy) return;
        academy.ResearchFinish(research);
        NotifyJobFinished(academy);
        UpdateTrainingTimes();
        EventManager.BrocastT(CityEvents.TechnologyChanged, research);
        ShowNowOrLater(UIManager.Instance.IsUIShow(ComDef.ResearchUITask), () => TipsUtil.OpenTechLvUp(research));
    }
}
