namespace VelkGame;

/// <summary>
/// The logged-in player: owns the feature models, the items and the currencies. Each feature adds its model,
/// created on first use, and its reply handlers in a part of this class in its own folder.
/// </summary>
public sealed partial class PlayerContext : Singleton<PlayerContext>
{
    /// <summary>Ends with this run of the game.</summary>
    public Scope Session { get; } = new();

    /// <summary>The player's own record.</summary>
    public static UserBase UserBase
    {
        get => field ??= Missing<UserBase>("用户基础数据未初始化 请检查是否登陆或者重置了账户信息");
        private set;
    }

    /// <summary>Where the account's game server is and with which session to log in there.</summary>
    public static ServerSettingComponent ServerSetting
    {
        get => field ??= Missing<ServerSettingComponent>("用户服务器相关设置数据未初始化 请检查是否重置了账户信息");
        private set;
    }

    /// <summary>Begins a run of the game with empty records.</summary>
    public static void BeginSession()
    {
        UserBase = new UserBase();
        ServerSetting = new ServerSettingComponent();
    }

    public override void Destroy()
    {
        Session.Dispose();
        base.Destroy();
    }

    private static T Missing<T>(string error) where T : new()
    {
        Debug.LogError(error);
        return new T();
    }
}
