using static VelkGame.EMPropSpeedupType;

namespace VelkGame;

/// <summary>Something that takes its time in a building: work on the building itself, a training or a research.</summary>
/// <param name="Location">Where it runs.</param>
/// <param name="Name">What is trained or researched; empty for work on the building itself.</param>
/// <param name="Total">The whole job's seconds.</param>
/// <param name="FreeTime">In so many last seconds it may be ended for nothing.</param>
/// <param name="PriceAt">The diamonds that end it when so many seconds are left.</param>
public sealed record TimedJob(
    EMPropSpeedupType Kind, BuildingData Location, string Name, int Total, int FreeTime, TimeEvent Countdown,
    Func<int, int> PriceAt)
{
    public int SecondsLeft => Countdown.m_Time;

    public int Price => PriceAt(SecondsLeft);

    /// <summary>It may be ended for nothing.</summary>
    public bool IsFree => SecondsLeft <= FreeTime;

    /// <summary>How much is done, from 0 to 1.</summary>
    public double Progress => Math.Clamp(1 - (double)SecondsLeft / Math.Max(Total, 1), 0, 1);

    /// <summary>The text that names the kind.</summary>
    public string Title => Kind switch
    {
        Building => Texts.Construction,
        Upgrading or Removing => Texts.BuildingWork,
        HeroTraining => Texts.HeroCallTitle,
        SoldierTraining => Texts.SoldierTraining,
        _ => Texts.ResearchWork,
    };

    /// <summary>The items that shorten it: first those made for its kind, then those for everything.</summary>
    public List<ItemListConfig> SpeedUpItems => ConfigDataMgr.Instance.GetItemListByType((int)(Kind switch
    {
        HeroTraining => EMPanelPropItemType.HeroTrainSpeedUpItem,
        SoldierTraining => EMPanelPropItemType.SoldierTrainSpeedUpItem,
        Researching => EMPanelPropItemType.ResearchSpeedUpItem,
        _ => EMPanelPropItemType.BuildingSpeedUpItem,
    }));
}
