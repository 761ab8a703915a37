using System.Globalization;
using Server;

namespace VelkGame;

/// <summary>Passes each message from the server to its subscribers.</summary>
public sealed class MessagePublisher : Singleton<MessagePublisher>
{
    private readonly Dictionary<Type, Subscriptions> _subscriptions = [];

    public override int priority => 10;

    public void Subscribe<T>(Action<T> handler) where T : Record => GetHandlers<T>().Add(handler);

    /// <summary>Removes the latest subscription of a handler.</summary>
    public void Unsubscribe<T>(Action<T> handler) where T : Record => GetHandlers<T>().Remove(handler);

    /// <summary>
    /// Updates the server time and passes the messages to their subscribers. If the server requires a newer client, reports that
    /// instead and returns false.
    /// </summary>
    public bool Distribute(ServerMessage message)
    {
        if (message.serverTime != 0) EngineUtil.SetServerTime(message.serverTime);
        if (message.serverTimeZone != "")
        {
            if (int.TryParse(message.serverTimeZone, CultureInfo.InvariantCulture, out int zone)) Local.SetServerTimeZone(zone);
            else Debug.LogError($"Server time zone \"{message.serverTimeZone}\" is no number");
        }
        if (message.needForceUpdate == 1 && GetRequiredUpdate(message) is { } code)
        {
            NetworkManager.Instance.RaiseDisonnected(code, "");
            return false;
        }
        foreach (IRecordField field in Envelopes.Replies)
            if (field.Get(message) is { } carried) RaiseEvent(carried);
        UIManager.ScheduleRefresh();
        return true;
    }

    public void RaiseEvent(Record message)
    {
        if (!_subscriptions.TryGetValue(message.GetType(), out Subscriptions? chain)) return;
        Debug.Log("-- network <color=#ff8000>process</color> " + message.GetType().Name);
        chain.Raise(message);
    }

    private static int? GetRequiredUpdate(ServerMessage message) =>
        GateKeeper.IsNewVersion(message.version, GateKeeper.AppVersion, 3) ? NetworkManager.NEWER_APP_VERSION
        : GateKeeper.IsNewVersion(message.resVer, GateKeeper.GAME_VERSION, 3) ? NetworkManager.NEWER_RESOURCE_VERSION
        : null;

    private ListenerList<Action<T>> GetHandlers<T>() where T : Record
    {
        if (!_subscriptions.TryGetValue(typeof(T), out Subscriptions? chain)) _subscriptions.Add(typeof(T), chain = new Subscriptions<T>());
        return ((Subscriptions<T>)chain).Handlers;
    }

    private abstract class Subscriptions
    {
        public abstract void Raise(Record message);
    }

    private sealed class Subscriptions<T> : Subscriptions where T : Record
    {
        public ListenerList<Action<T>> Handlers { get; } = new();

        public override void Raise(Record message)
        {
            if (Handlers.Count == 0) Debug.LogWarning($"No handler subscribed for {message.GetType()}");
            foreach (Action<T> handler in Handlers) Guard.Call(handler, (T)message, typeof(T).Name);
        }
    }
}
