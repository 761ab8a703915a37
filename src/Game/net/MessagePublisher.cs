/*
 * Hands the records inside a server message to the handlers subscribed to their types.
 * NetworkManager calls Distribute for each reply it can decode, and Distribute passes each record
 * it finds to RaiseEvent. Both subscribing and raising go through one dictionary keyed by record
 * type, which GetHandlers fills on demand. If Distribute returns false, NetworkManager doesn't
 * complete the requests that the message answers.
 */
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
        if (message.serverTimeZone != "") UpdateTimeZone(message.serverTimeZone);

        // This comes before the loop, so subscribers get no records from a message that demands an
        // update.
        int? requiredUpdate = message.needForceUpdate == 1 ? GetRequiredUpdate(message) : null;
        if (requiredUpdate != null)
        {
            NetworkManager.Instance.RaiseDisonnected(requiredUpdate.Value, "");
            return false;
        }

        // Handlers run in the order of this list, and one message can carry several records.
        foreach (IRecordField field in Envelopes.Replies)
        {
            Record? content = field.Get(message);
            if (content != null) RaiseEvent(content);
        }
        UIManager.ScheduleRefresh();
        return true;
    }

    public void RaiseEvent(Record message)
    {
        // The lookup uses the exact runtime type, so a handler subscribed to a base type isn't
        // called.
        if (!_subscriptions.TryGetValue(message.GetType(), out Subscriptions? subscriptions)) return;

        Debug.Log("-- network <color=#ff8000>process</color> " + message.GetType().Name);
        subscriptions.Raise(message);
    }

    private static void UpdateTimeZone(string timeZone)
    {
        // "8" gives 8, but "5.5" fails and leaves the time zone unchanged.
        if (int.TryParse(timeZone, CultureInfo.InvariantCulture, out int offset))
            Local.SetServerTimeZone(offset);
        else
            Debug.LogError($"Server time zone \"{timeZone}\" isn't a number");
    }

    private static int? GetRequiredUpdate(ServerMessage message)
    {
        const int versionParts = 3;
        // If both versions are newer, the application takes precedence.
        if (GateKeeper.IsNewVersion(message.version, GateKeeper.AppVersion, versionParts))
            return NetworkManager.NEWER_APP_VERSION;
        if (GateKeeper.IsNewVersion(message.resVer, GateKeeper.GAME_VERSION, versionParts))
            return NetworkManager.NEWER_RESOURCE_VERSION;
        return null;
    }

    private ListenerList<Action<T>> GetHandlers<T>() where T : Record
    {
        if (!_subscriptions.TryGetValue(typeof(T), out Subscriptions? subscriptions))
        {
            // Even Unsubscribe adds an entry here if the type has none. The cast below holds
            // because each key T is only stored with a Subscriptions of the same T.
            subscriptions = new Subscriptions<T>();
            _subscriptions.Add(typeof(T), subscriptions);
        }
        return ((Subscriptions<T>)subscriptions).Handlers;
    }

    /// <summary>
    /// The non-generic base lets one dictionary hold handlers for different types, and lets
    /// RaiseEvent call them without knowing T.
    /// </summary>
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
