using Common;

namespace VelkGame.LocalServer;

public sealed partial class PlayerSave
{
    /// <summary>
    /// Difference between the time in the player's world and the real time, in seconds. It makes noon in the game match the
    /// player's noon.
    /// </summary>
    public int ClockAhead { get; set; }

    /// <summary>Time at which each currency began to regenerate its next point.</summary>
    public Dictionary<CURRENCY_TYPE, int> LastRegrowth { get; set; } = [];

    /// <summary>The day that <see cref="DoneToday"/> belongs to, counted like <see cref="GameSession.Today"/>.</summary>
    public int Day { get; set; }

    /// <summary>Number of times that the player has done each activity on <see cref="Day"/>, by the activity's key.</summary>
    public Dictionary<string, int> DoneToday { get; set; } = [];
}

// Currencies that regenerate, and counters that are reset daily.
public sealed partial class GameSession
{
    public const int SecondsPerDay = 86400;

    /// <summary>The server's time zone, UTC+8, in seconds. Days begin at midnight there.</summary>
    public const int TimeZone = 28800;

    /// <summary>Number of days from January 1, 1970 to today, in the server's time zone.</summary>
    public int Today => (Now + TimeZone) / SecondsPerDay;

    /// <summary>Sets the time in a new world to the player's local time.</summary>
    internal void AlignWithPlayerTimeZone() => Save.ClockAhead = clock.PlayerUtcOffset - TimeZone;

    /// <summary>Returns how many times the player has done an activity today.</summary>
    public int GetDailyCount(string key) => Save.Day == Today ? Save.DoneToday.GetValueOrDefault(key) : 0;

    /// <summary>Increases the number of times that the player has done an activity today.</summary>
    public void AddToDailyCount(string key, int times = 1)
    {
        if (Save.Day != Today) Save.DoneToday.Clear();
        Save.Day = Today;
        Save.DoneToday[key] = GetDailyCount(key) + times;
    }

    /// <summary>Returns the seconds until the next point regenerates, or 0 at the cap.</summary>
    public int GetSecondsToNextPoint(Regeneration regeneration)
    {
        int amount = Amount(regeneration.Currency);
        if (amount >= regeneration.GetCap(Config, Save.User.level, Vip)) return 0;

        return Save.LastRegrowth[regeneration.Currency] + regeneration.GetSecondsPerPoint(Config, Vip) - Now;
    }

    private void StartRegeneration(CURRENCY_TYPE currency)
    {
        bool regenerates = Regeneration.All.Any(kind => kind.Currency == currency);
        if (regenerates) Save.LastRegrowth.TryAdd(currency, Now);
    }

    /// <summary>
    /// Adds the points, such as vigor, that have regenerated since the last call. Time that the currency has spent at its cap
    /// doesn't count.
    /// </summary>
    private void AddRegeneratedPoints(CURRENCY_TYPE currency)
    {
        Regeneration? regeneration = Regeneration.All.FirstOrDefault(kind => kind.Currency == currency);
        if (regeneration == null) return;

        int amount = Save.Currencies.GetValueOrDefault(currency);
        int cap = regeneration.GetCap(Config, Save.User.level, Vip);
        int pointsToCap = Math.Max(cap - amount, 0);

        // If the currency has been at its cap, no time is stored, so start counting now. If the computer's clock was set back,
        // the stored time can be in the future.
        int lastTime = Math.Min(Save.LastRegrowth.GetValueOrDefault(currency, Now), Now);
        int secondsPerPoint = regeneration.GetSecondsPerPoint(Config, Vip);
        int regeneratedPoints = (Now - lastTime) / secondsPerPoint;
        int addedPoints = Math.Min(regeneratedPoints, pointsToCap);
        if (addedPoints > 0) SetCurrencyAmount(currency, amount + addedPoints);

        // Below the cap, the time since the last full point counts toward the next one.
        bool isAtCap = addedPoints == pointsToCap;
        if (isAtCap) Save.LastRegrowth.Remove(currency);
        else Save.LastRegrowth[currency] = lastTime + addedPoints * secondsPerPoint;
    }
}
