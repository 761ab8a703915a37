using static VelkGame.EMPropSpeedupType;

namespace VelkGame;

/// <summary>Construction, training or research in progress.</summary>
/// <param name="Location">The building in which the job takes place.</param>
/// <param name="Name">What is being trained or researched; empty for construction.</param>
/// <param name="Total">Duration in seconds.</param>
/// <param name="FreeTime">How many seconds before its end the job becomes free to finish.</param>
/// <param name="PriceAt">
/// Returns the price in diamonds for finishing the job instantly when it has the given number of seconds left.
/// </param>
public sealed record TimedJob(
    EMPropSpeedupType Kind, BuildingData Location, string Name, int Total, int FreeTime, TimeEvent Countdown,
    Func<int, int> PriceAt)
{
    public int SecondsLeft => Countdown.m_Time;

    public int Price => PriceAt(SecondsLeft);

    /// <summary>Whether the player can finish the job for free.</summary>
    public bool IsFree => SecondsLeft <= FreeTime;

    /// <summary>Progress from 0 to 1.</summary>
    public double Progress => Math.Clamp(1 - (double)SecondsLeft / Math.Max(Total, 1), 0, 1);

    /// <summary>Whether the job keeps a builder busy. Training and research don't.</summary>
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

    /// <summary>Items that shorten the job, beginning with those that are only for this kind of job.</summary>
    public List<ItemListConfig> SpeedUpItems => ConfigDataMgr.Instance.GetItemListByType((int)(Kind switch
    {
        HeroTraining => EMPanelPropItemType.HeroTrainSpeedUpItem,
        SoldierTraining => EMPanelPropItemType.SoldierTrainSpeedUpItem,
        Researching => EMPanelPropItemType.ResearchSpeedUpItem,
        _ => EMPanelPropItemType.BuildingSpeedUpItem,
    }));
}
