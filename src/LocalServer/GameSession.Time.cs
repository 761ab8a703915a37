using Common;

namespace VelkGame.LocalServer;

public sealed partial class PlayerSave
{
    /// <summary>How many seconds this world runs ahead of the real time: its noon is the player's.</summary>
    public int ClockAhead { get; set; }

    /// <summary>When the last point of a currency came back by itself.</summary>
    public Dictionary<CURRENCY_TYPE, int> LastRegrowth { get; set; } = [];

    /// <summary>The day for which <see cref="DoneToday"/> counts.</summary>
    public int Day { get; set; }

    /// <summary>How often the player did something today.</summary>
    public Dictionary<string, int> DoneToday { get; set; } = [];
}

// What time brings: points that grow back, and new days.
public sealed partial class GameSession
{
    public const int SecondsPerDay = 86400;

    /// <summary>The server's time zone, UTC+8, in seconds. Days turn at its midnight.</summary>
    public const int TimeZone = 28800;

    public int Today => (Now + TimeZone) / SecondsPerDay;

    /// <summary>Lets a new world begin at the hour that the player's own clock shows.</summary>
    internal void AlignWithPlayerTimeZone() => Save.ClockAhead = clock.PlayerUtcOffset - TimeZone;

    public int GetDailyCount(string key) => Save.Day == Today ? Save.DoneToday.GetValueOrDefault(key) : 0;

    public void AddToDailyCount(string key, int times = 1)
    {
        if (Save.Day != Today) Save.DoneToday.Clear();
        Save.Day = Today;
        Save.DoneToday[key] = GetDailyCount(key) + times;
    }

    /// <summary>Seconds until the next point of a kind; 0 when it is full.</summary>
    public int GetSecondsToNextPoint(Regeneration kind) =>
        Amount(kind.Currency) < kind.GetCap(Config, Save.User.level, Vip)
            ? Save.LastRegrowth[kind.Currency] + kind.GetSecondsPerPoint(Config, Vip) - Now
            : 0;

    private void StartRegeneration(CURRENCY_TYPE currency)
    {
        if (Regeneration.All.Any(kind => kind.Currency == currency)) Save.LastRegrowth.TryAdd(currency, Now);
    }

    /// <summary>Adds the points that came back since somebody last looked. While a kind is full, no time is saved up.</summary>
    private void AddRegeneratedPoints(CURRENCY_TYPE currency)
    {
        if (Regeneration.All.FirstOrDefault(kind => kind.Currency == currency) is not { } kind) return;
        int held = Save.Currencies.GetValueOrDefault(currency);
        int lack = Math.Max(kind.GetCap(Config, Save.User.level, Vip) - held, 0);
        int seconds = kind.GetSecondsPerPoint(Config, Vip);
        // A full kind waits again when its cap rises; and a computer's clock may have been set back.
        int last = Math.Min(Save.LastRegrowth.GetValueOrDefault(currency, Now), Now);
        int points = Math.Min((Now - last) / seconds, lack);
        if (points > 0) SetAmount(currency, held + points);
        if (points == lack) Save.LastRegrowth.Remove(currency);
        else Save.LastRegrowth[currency] = last + points * seconds;
    }
}
