namespace VelkGame;

/// <summary>
/// The logged-in player, with the models of all features. Each feature adds its model and its subscriptions in a part of this
/// class in its own folder.
/// </summary>
public sealed partial class PlayerContext : Singleton<PlayerContext>
{
    /// <summary>The scope of the current session. It ends when the game restarts or quits.</summary>
    public Scope Session { get; } = new();

    /// <summary>The player's profile.</summary>
    public static UserBase UserBase
    {
        get => field ??= LogAndCreate<UserBase>("用户基础数据未初始化 请检查是否登陆或者重置了账户信息");
        private set;
    }

    /// <summary>Address of the game server, and the session key for it.</summary>
    public static ServerSettingComponent ServerSetting
    {
        get => field ??= LogAndCreate<ServerSettingComponent>("用户服务器相关设置数据未初始化 请检查是否重置了账户信息");
        private set;
    }

    /// <summary>Starts a new session, without any data from the previous one.</summary>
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

    private static T LogAndCreate<T>(string error) where T : new()
    {
        Debug.LogError(error);
        return new T();
    }
}
