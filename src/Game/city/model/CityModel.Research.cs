using Client;
using Common;
using Server;

namespace VelkGame;

// The academy researches one technology at a time.
public sealed partial class CityModel
{
    public void OnClickResearch(ResearchData research) => Research(research, false);

    public void OnClickInstanceResearch(ResearchData research) => Spend(
        ConfigDataMgr.Instance.GetResearchSpeedupNeeds(research.m_ID, research.m_CurrReserachTime), "PrefabText804",
        () => Research(research, true));

    public void OnClickSpeedUpResearchByDiamond()
    {
        if (City.m_ResearchInstituteData is { m_CurrResearchData: not null } academy)
            Spend(academy.ResearchPrice, "PrefabText804", () => SpeedUpResearch(Diamonds, []));
    }

    /// <summary>Asks the server how long the research still takes, for example after friends helped.</summary>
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
            TakeOver(reply.currencyManager, reply.itemManager);
            if (City.m_ResearchInstituteData is not { } academy || reply.science is not { } science) return;
            if (instantly)
            {
                OnResearchFinish(research);
                return;
            }
            academy.WasHelped = false;
            academy.StartResearch(research, science.endTime - science.startTime, science.endTime - (int)EngineUtil.GetServerTime());
            Tell(academy);
            EventManager.BrocastT(CityNotice.TechnologyChanged, research);
        });

    private static void SpeedUpResearch(int payType, Dictionary<int, int> items)
    {
        var request = new SetUpSpeedBuildingAcademy { payType = payType };
        request.itemList.AddRange(Player.ChosenItems(items));
        Send<SetUpSpeedBuildingAcademyReply>(new() { setUpSpeedBuildingAcademy = request }, reply =>
        {
            TakeOver(reply.currencyManager, reply.itemManager);
            if (City.m_ResearchInstituteData is not { } academy) return;
            if (payType == Diamonds) academy.SpeedUpResearch(academy.m_ResearchRestTime);
            else ShortenResearch(academy, reply.upspeedTime);
        });
    }

    private static void ShortenResearch(ResearchInstituteData academy, int seconds)
    {
        academy.SpeedUpResearch(seconds);
        if (seconds > WorthTelling) EventManager.BrocastT<BuildingData>(CityNotice.WorkShortened, academy);
    }

    private static void OnResearchFinish(ResearchData research)
    {
        if (City.m_ResearchInstituteData is not { } academy) return;
        academy.ResearchFinish(research);
        Celebrate(academy);
        EventManager.BrocastT(CityNotice.TechnologyChanged, research);
        UIManager.Instance.AddMainPopupAction(() => TipsUtil.OpenTechLvUp(research));
    }
}
