using Client;
using CityEvent = VelkGame.ComDef.EMCityEventType;

namespace VelkGame;

/// <summary>
/// Handles the player's actions in the city: checks whether they're possible, sends requests to the server, and applies the
/// replies to <see cref="CityData"/>. <see cref="CityEvents"/> tell the scene and other features what has changed.
/// </summary>
public sealed partial class CityModel
{
    private bool _isStarted;

    public CityView? m_CityView { get; private set; }
    public BuildCameraController? m_CameraCtrl { get; private set; }

    /// <summary>Asks the alliance for help with a building's job; null if the player isn't in an alliance.</summary>
    public Action<BuildingData>? RequestHelp { get; set; }

    private static PlayerContext Player => PlayerContext.Instance;
    private static CityData City => Player.cityData;
    private static QueueDataMgr Builders => City.m_QueueDataMgr;

    /// <summary>Starts the city: restores jobs in progress, and listens to their countdowns.</summary>
    public void StartCityModule()
    {
        if (_isStarted) return;
        _isStarted = true;
        RegisterLinks();
        InitEventListener();
        OnResetBuildingBaseState();
        InitLockState();
    }

    private static void NotifyChanged(BuildingData building) => EventManager.BrocastT(CityEvents.BuildingChanged, building);

    /// <summary>Sends a request. If the server refuses it, the player sees why.</summary>
    private static void Send<TReply>(ClientMessage request, Action<TReply> onReply) where TReply : Record, IReply =>
        NetworkManager.Instance.Send(request, onReply);

    /// <summary>Asks the player to confirm a price in diamonds before running an action.</summary>
    /// <param name="asksIfFree">Whether to ask even if the price is 0. Otherwise, the action then runs right away.</param>
    private static void ConfirmPayment(Func<int?> getPrice, string question, Action onConfirm, bool asksIfFree = false)
    {
        if (getPrice() is not { } price) return;
        if (!PlayerContext.CheckDiamonds(price)) return;

        if (price < 1 && !asksIfFree)
        {
            onConfirm();
            return;
        }

        // The price falls as time passes, so the pop-up keeps updating its question. It closes when there's nothing left to pay.
        PopUpUtil.OpenCityPopUp(
            title: "", Localize(question, price), Texts.Ok, onConfirm, Texts.Cancel, getCurrentMsg: GetCurrentQuestion);

        string? GetCurrentQuestion()
        {
            int? currentPrice = getPrice();
            return currentPrice == null ? null : Localize(question, currentPrice);
        }
    }

    private void InitEventListener()
    {
        SubscribeToBuildingEvent(CityEvent.OnBuildFree, NotifyChanged);
        SubscribeToBuildingEvent(CityEvent.OnUpgradeFree, NotifyChanged);
        SubscribeToBuildingEvent(CityEvent.OnRemoveFree, NotifyChanged);
        SubscribeToBuildingEvent(CityEvent.OnIncreaseFinish, NotifyChanged);
        SubscribeToBuildingEvent(CityEvent.OnBuildFinish, OnBuildFinish);
        SubscribeToBuildingEvent(CityEvent.OnUpgradeFinish, OnUpgradeFinish);
        SubscribeToBuildingEvent(CityEvent.OnRemoveFinish, OnRemoveFinish);
        SubscribeToBuildingEvent(CityEvent.OnCanCollectResources, OnCanCollect);
        SubscribeToBuildingEvent(CityEvent.OnMarketColdDownFinish, OnMarketColdDownFinish);
        EventManager.AddListenerT(CityEvent.OnSingleTrainFinish, OnSingleTrainFinish);
        EventManager.AddListenerT(CityEvent.OnResearchFinish, OnResearchFinish);
        EventManager.AddListenerT(ComDef.EMVIPEventType.OnVIPLevelChanged, OnVipLevelChanged);
        EventManager.AddListenerT(CityEvent.OnQueueUnlockFinish, OnQueueUnlockFinish);
    }

    /// <summary>Subscribes to an event that passes the ID of a building. The action receives the building itself.</summary>
    private static void SubscribeToBuildingEvent(GameEvent<int> gameEvent, Action<BuildingData> action) =>
        EventManager.AddListenerT(gameEvent, id =>
        {
            if (City.GetBuildingDataByInstanceID(id) is { } building) action(building);
        });
}
