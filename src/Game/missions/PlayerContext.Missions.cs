namespace VelkGame;

public sealed partial class PlayerContext
{
    public MissionsModelData MissionsModelData => field ??= new();

    [Subscribes]
    private void HearOfMissions()
    {
        MissionsModelData.Register();
        News[MainRedPoint.Story] = MissionsModelData.CheckStoryMissionsRedPoint;
        News[MainRedPoint.Missions] = MissionsModelData.CheckFunctionMissionsRedPoint;
        News.Chapter = MissionsModelData.GetChapterText;
        News.MissionScore = () => MissionsModelData.Score;
    }
}
