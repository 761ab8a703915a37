using Client;
using CityEvent = VelkGame.ComDef.EMCityEventType;

namespace VelkGame;

/// <summary>
/// What the player does in the city. An action is checked, then the server is asked, and its answer changes the city. The scene
/// and open screens hear of that by a <see cref="CityEvents"/>.
/// </summary>
public sealed partial class CityModel
{
    private bool _started;

    public CityView? m_CityView { get; private set; }
    public BuildCameraController? m_CameraCtrl { get; private set; }

    /// <summary>Asks the alliance for help with a building's job; null if the player isn't in an alliance.</summary>
    public Action<BuildingData>? RequestHelp { get; set; }

    private static PlayerContext Player => PlayerContext.Instance;
    private static CityData City => Player.cityData;
    private static QueueDataMgr Builders => City.m_QueueDataMgr;

    /// <summary>Lets the city live: takes up what ran when the player left, and listens to its countdowns.</summary>
    public void StartCityModule()
    {
        if (_started) return;
        _started = true;
        RegisterJumps();
        InitEventListener();
        OnResetBuildingBaseState();
        InitLockState();
    }

    private static void Tell(BuildingData building) => EventManager.BrocastT(CityEvents.BuildingChanged, building);

    /// <summary>Sends a request. If the server refuses it, the player sees why.</summary>
    private static void Send<TReply>(ClientMessage request, Action<TReply> onReply) where TReply : Record, IReply =>
        NetworkManager.Instance.Send(request, onReply);

    /// <summary>
    /// Lets the player pay diamonds: asks first when there is a price, unless the player doesn't want to be asked.
    /// </summary>
    /// <param name="price">What it costs now; null when it has become needless, which ends the question.</param>
    private static void Spend(Func<int?> price, string question, Action action)
    {
        if (price() is not { } diamonds) return;
        if (!PlayerContext.CheckDiamonds(diamonds)) return;
        if (diamonds < 1) action();
        else PopUpUtil.OpenCityPopUp("", Localize(question, diamonds), Texts.Ok, action, Texts.Cancel,
            () => price() is { } now ? Localize(question, now) : null);
    }

    private void InitEventListener()
    {
        Listen(CityEvent.OnBuildFree, Tell);
        Listen(CityEvent.OnUpgradeFree, Tell);
        Listen(CityEvent.OnRemoveFree, Tell);
        Listen(CityEvent.OnIncreaseFinish, Tell);
        Listen(CityEvent.OnBuildFinish, OnBuildFinish);
        Listen(CityEvent.OnUpgradeFinish, OnUpgradeFinish);
        Listen(CityEvent.OnRemoveFinish, OnRemoveFinish);
        Listen(CityEvent.OnCanCollectResources, OnCanCollect);
        Listen(CityEvent.OnMarketColdDownFinish, OnMarketColdDownFinish);
        EventManager.AddListenerT(CityEvent.OnSingleTrainFinish, OnSingleTrainFinish);
        EventManager.AddListenerT(CityEvent.OnResearchFinish, OnResearchFinish);
        EventManager.AddListenerT(ComDef.EMVIPEventType.OnVIPLevelChanged, OnVipLevelChanged);
        EventManager.AddListenerT(CityEvent.OnQueueUnlockFinish, OnQueueUnlockFinish);
    }

    /// <summary>Countdowns of a building carry its instance id.</summary>
    private static void Listen(GameEvent<int> countdown, Action<BuildingData> action) =>
        EventManager.AddListenerT(countdown, id =>
        {
            if (City.GetBuildingDataByInstanceID(id) is { } building) action(building);
        });
}
