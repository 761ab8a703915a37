using static VelkGame.EMPropSpeedupType;

namespace VelkGame;

/// <summary>Construction, training or research in progress.</summary>
/// <param name="Location">The building in which it takes place.</param>
/// <param name="Name">What is being trained or researched; empty for construction.</param>
/// <param name="Total">Duration in seconds.</param>
/// <param name="FreeTime">Number of seconds before the end from which finishing it is free.</param>
/// <param name="PriceAt">Returns the price in diamonds for finishing it instantly with this number of seconds left.</param>
public sealed record TimedJob(
    EMPropSpeedupType Kind, BuildingData Location, string Name, int Total, int FreeTime, TimeEvent Countdown,
    Func<int, int> PriceAt)
{
    public int SecondsLeft => Countdown.m_Time;

    public int Price => PriceAt(SecondsLeft);

    /// <summary>Whether finishing it is free.</summary>
    public bool IsFree => SecondsLeft <= FreeTime;

    /// <summary>Progress from 0 to 1.</summary>
    public double Progress => Math.Clamp(1 - (double)SecondsLeft / Math.Max(Total, 1), 0, 1);

    /// <summary>Whether it keeps a builder busy, unlike training and research.</summary>
    public bool NeedsBuilder => Kind is Building or Upgrading or Removing;

    /// <summary>Text that describes the kind of job.</summary>
    public string Title => Kind switch
    {
        Building => Texts.Construction,
        Upgrading or Removing => Texts.BuildingWork,
        HeroTraining => Texts.HeroCallTitle,
        SoldierTraining => Texts.SoldierTraining,
        _ => Texts.ResearchWork,
    };

    /// <summary>Items that shorten it, beginning with those that are only for this kind of job.</summary>
    public List<ItemListConfig> SpeedUpItems => ConfigDataMgr.Instance.GetItemListByType((int)(Kind switch
    {
        HeroTraining => EMPanelPropItemType.HeroTrainSpeedUpItem,
        SoldierTraining => EMPanelPropItemType.SoldierTrainSpeedUpItem,
        Researching => EMPanelPropItemType.ResearchSpeedUpItem,
        _ => EMPanelPropItemType.BuildingSpeedUpItem,
    }));
}
