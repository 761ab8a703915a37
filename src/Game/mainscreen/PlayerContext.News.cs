namespace VelkGame;

public sealed partial class PlayerContext
{
    /// <summary>What the main screen shows of the features.</summary>
    public MainScreenNews News => field ??= new()
    {
        [MainRedPoint.Bag] = BackPackData.CheckBackPackRedPoint,
        [MainRedPoint.Heroes] = m_DevelopData.NeedShowHeroRedPoint,
        [MainRedPoint.Player] = InfoSettingData.CheckPlayerInfoRedPoint,
        [MainRedPoint.Vip] = () => vipData.m_HasCanGetChest,
    };
}
