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
            // The technologies may come after the city, whose camps they speed up.
            CityModel.RecountCamps();
        });
        ServerMessages.On<GetPlayerBuildingsReply>(reply =>
        {
            cityData.SaveBuildingData(reply.buildingList);
            BuildCity();
        });
        ServerMessages.On<GetBuildingQueueReply>(reply =>
        {
            cityData.SaveQueueData(reply.buildingQueue);
            BuildCity();
        });
    }

    /// <summary>Once both lists are in, the city can appear.</summary>
    private void BuildCity()
    {
        if (!UserBase.IsReady || !cityData.IsReady || cityData.m_MainCastleData != null) return;
        cityData.InitCityData();
        RaiseServerDataReady();
    }
}
