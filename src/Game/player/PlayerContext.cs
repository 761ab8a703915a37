namespace VelkGame;

/// <summary>
/// The logged-in player: owns the feature models, the items and the currencies. Each feature adds its model,
/// created on first use, and its reply handlers in a part of this class in its own folder.
/// </summary>
public sealed partial class PlayerContext : Singleton<PlayerContext>
{
    /// <summary>The player's own record. It belongs to the account, so it outlives a restart of the game.</summary>
    public static UserBase UserBase => field ??= Missing<UserBase>("用户基础数据未初始化 请检查是否登陆或者重置了账户信息");

    /// <summary>Where the account's game server is and with which session to log in there.</summary>
    public static ServerSettingComponent ServerSetting =>
        field ??= Missing<ServerSettingComponent>("用户服务器相关设置数据未初始化 请检查是否重置了账户信息");

    public BackPackData BackPackData => field ??= new();
    public InfoSettingData InfoSettingData => field ??= new();
    public DevelopModel developModel => field ??= new();
    public DevelopDataMgr m_DevelopData => field ??= new();
    public VIPDataMgr vipData => field ??= new();

    private static T Missing<T>(string error) where T : new()
    {
        Debug.LogError(error);
        return new T();
    }
}
