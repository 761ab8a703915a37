/*
 * Connects the activities model to the main screen's badge, the sweep card value and a daily
 * reset, through delegates that read it.
 */
namespace VelkGame;

public sealed partial class PlayerContext
{
    public ActivitiesModel activitiesModel => field ??= new();

    [Subscribes]
    private void RegisterActivities()
    {
        activitiesModel.Register();
        _ = new DailyReset(afterMidnight: 0, activitiesModel.GetActivityContractStatus);
        MainScreenContent[MainScreenBadge.Events] = activitiesModel.GetActivitiesRedPoint;
        SweepCardDays = () => activitiesModel.SurplusDays1;
    }
}
