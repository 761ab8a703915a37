using Client;
using Common;
using Server;

namespace VelkGame;

// Vigor and similar currencies regenerate on the server. The client requests an update whenever a point is due.
public sealed partial class PlayerContext
{
    /// <summary>Seconds until the next request if the server hasn't said when the next point is due.</summary>
    private const int RetrySeconds = 600;

    private readonly Dictionary<Regeneration, TimeEvent> _countdowns = [];

    /// <summary>Returns the amount up to which a currency regenerates.</summary>
    public int GetCap(Regeneration kind) => kind.GetCap(ConfigDataMgr.Instance, UserBase.Level, vipData.m_CurrLevelConfig);

    /// <summary>Returns the seconds until the next point of a currency regenerates, or 0 at the cap.</summary>
    public int GetSecondsToNextPoint(Regeneration kind)
    {
        TimeEvent? countdown = _countdowns.GetValueOrDefault(kind);
        return countdown != null && IsBelowCap(kind) ? countdown.m_Time : 0;
    }

    /// <summary>Describes when the next point of a currency regenerates. Returns an empty string at the cap.</summary>
    public string GetRegenerationText(Regeneration kind)
    {
        int seconds = GetSecondsToNextPoint(kind);
        return seconds > 0 ? Localize(Texts.MainNextPoint, Duration.Full(seconds)) : "";
    }

    /// <summary>Returns the current amount and the cap, such as "62/60". Amounts above the cap are green.</summary>
    public string GetVigorText(Regeneration kind)
    {
        int amount = GetCurrencyNumById(kind.Currency);
        int cap = GetCap(kind);
        string color = amount > cap ? "00FF00" : "FFFFFF";
        return $"{StringUtil.ColorPackageText(color, $"{amount}")}/{cap}";
    }

    public void GetVigorPoint() =>
        NetworkManager.Instance.SendProtobufMessage(new ClientMessage { getVigorPoint = new() { userId = UserBase.UserID } });

    [Subscribes]
    private void RegisterVigor()
    {
        ServerMessages.On<GetVigorPointReply>(ScheduleReloads);

        // This doesn't include skill points, which have their own messages.
        IEnumerable<Regeneration> kindsInReply = Regeneration.All.Where(kind => kind.RestoreType > 0);
        // The event that's raised when an amount changes has the name of the currency.
        foreach (Regeneration kind in kindsInReply)
            EventManager.AddListener(kind.Currency.ToString(), _ => ReloadIfBelowCap(kind));

        // A new player or VIP level raises the cap, so full currencies start to regenerate again.
        EventManager.AddListener(EventNameConstant.EventOnUpdatePlayerLv, _ =>
        {
            if (UserBase.IsReady) ReloadIfBelowCap(Regeneration.Vigor);
        });
        EventManager.AddListenerT(ComDef.EMVIPEventType.OnVIPLevelChanged, GetVigorPoint);
    }

    private bool IsBelowCap(Regeneration kind) => GetCurrencyNumById(kind.Currency) < GetCap(kind);

    private void ReloadIfBelowCap(Regeneration kind)
    {
        if (IsBelowCap(kind)) GetVigorPoint();
    }

    private void ScheduleReloads(GetVigorPointReply reply)
    {
        foreach (Regeneration kind in Regeneration.All)
        {
            var restore = reply.restoreList.Find(entry => entry.type == kind.RestoreType);
            if (restore == null) continue;

            // The reply says when the next point regenerates. If it's overdue, the server has already added it, so there's
            // nothing to wait for.
            int seconds = (int)(restore.nextTime - EngineUtil.GetServerTime());
            bool isPending = restore.nextTime > 0 && seconds >= 0;
            // If the point is due right now, give the server another second.
            if (isPending && IsBelowCap(kind)) ReloadAfter(Math.Max(seconds, 1), kind);
        }
    }

    private void ReloadAfter(int seconds, Regeneration kind)
    {
        if (_countdowns.Remove(kind, out TimeEvent? old)) TimeEventManager.Instance.RemoveEvent(old.m_Key);

        TimeEvent countdown = TimeEventManager.Instance.CreateTimeEvent(seconds);
        _countdowns[kind] = countdown;
        countdown.AddAction(timePoint: 0, () =>
        {
            if (!IsBelowCap(kind)) return;

            // Try again later if the reply doesn't say when the next point is due.
            ReloadAfter(RetrySeconds, kind);
            GetVigorPoint();
        });
    }
}
