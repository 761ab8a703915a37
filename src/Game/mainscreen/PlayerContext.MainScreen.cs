namespace VelkGame;

public sealed partial class PlayerContext
{
    /// <summary>What the main screen shows about other features.</summary>
    public MainScreenContent MainScreenContent => field ??= new()
    {
        [MainScreenBadge.Bag] = BackPackData.CheckBackPackRedPoint,
        [MainScreenBadge.Heroes] = m_DevelopData.NeedShowHeroRedPoint,
        [MainScreenBadge.Player] = InfoSettingData.CheckPlayerInfoRedPoint,
        [MainScreenBadge.Vip] = () => vipData.m_HasCanGetChest,
    };
}
