/*
 * Creates the mission model on first use, registers its server handlers and timers, and gives the
 * main screen callbacks that read the model's current state.
 */
namespace VelkGame;

public sealed partial class PlayerContext
{
    public MissionsModelData MissionsModelData => field ??= new();

    [Subscribes]
    private void RegisterMissions()
    {
        MissionsModelData.Register();
        MainScreenContent[MainScreenBadge.Story] = MissionsModelData.CheckStoryMissionsRedPoint;
        MainScreenContent[MainScreenBadge.Missions] = MissionsModelData.CheckFunctionMissionsRedPoint;
        MainScreenContent.Chapter = MissionsModelData.GetChapterText;
        MainScreenContent.MissionScore = () => MissionsModelData.Score;
    }
}
