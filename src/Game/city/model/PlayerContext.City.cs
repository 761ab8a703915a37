using Server;

namespace VelkGame;

public sealed partial class PlayerContext
{
    public CityData cityData => field ??= new();
    public CityModel cityModel => field ??= new();

    [Subscribes]
    private void RegisterCity()
    {
        ServerMessages.On<GetBuildingAcademyReply>(reply =>
        {
            cityData.SaveResearchData(reply.ScienceManager?.Science ?? []);
            // Technologies affect heroes and training times, and they may arrive after the heroes and the buildings.
            m_DevelopData.UpdateAttributesOfAllHeroes();
            CityModel.UpdateTrainingTimes();
        });
        ServerMessages.On<GetPlayerBuildingsReply>(reply =>
        {
            cityData.SaveBuildingData(reply.buildingList);
            TryCreateCity();
        });
        ServerMessages.On<GetBuildingQueueReply>(reply =>
        {
            cityData.SaveQueueData(reply.buildingQueue);
            TryCreateCity();
        });
    }

    /// <summary>Creates the city as soon as all of its data has arrived.</summary>
    private void TryCreateCity()
    {
        if (!UserBase.IsReady || !cityData.IsReady || cityData.m_MainCastleData != null) return;
        cityData.InitCityData();
        // Research only improves heroes if there's an academy, and the city may arrive after the heroes.
        m_DevelopData.UpdateAttributesOfAllHeroes();
        RaiseServerDataReady();
    }
}
