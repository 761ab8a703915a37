/*
 * Holds the player's currency amounts as last reported by the server and announces changes. Login
 * data enters through InitCurrencyManager, later replies through UpdateCurrencyManager4Server;
 * both apply entries one by one with UpdateCurrency4Server. Lookups read the same AllCurrency
 * list.
 */
using Common;

namespace VelkGame;

public sealed partial class PlayerContext
{
    public List<CurrencyBase> AllCurrency { get; } = [];

    public void InitCurrencyManager(CurrencyManager? manager)
    {
        if (manager is null) return;
        // With the list empty, the first entry of each type counts as new and raises no event of
        // its own.
        AllCurrency.Clear();
        UpdateCurrencyManager4Server(manager);
    }

    /// <summary>Applies the amounts reported by the server. The client never calculates them itself.</summary>
    public void UpdateCurrencyManager4Server(CurrencyManager? manager)
    {
        if (manager is null) return;
        EventManager.Brocast(EventNameConstant.EventOnBeforeRefreshCurrencyList);
        foreach (Currency currency in manager.currency) UpdateCurrency4Server(currency);
        EventManager.Brocast(EventNameConstant.EventOnRefreshCurrencyList);
    }

    public void UpdateCurrency4Server(Currency currency)
    {
        CurrencyBase? held = AllCurrency.Find(c => c.ConfigId == (int)currency.type);
        if (held is null)
        {
            // The first amount isn't a change, so there's no event.
            AllCurrency.Add(new CurrencyBase((int)currency.type, currency.num));
            return;
        }
        if (held.Num == currency.num) return;

        held.Num = currency.num;
        // The event is named after the currency. Num is set beforehand because listeners such as
        // ReloadIfBelowCap read it back.
        EventManager.Brocast(currency.type.ToString(), currency.type);
    }

    /// <summary>
    /// Returns 0 for a currency that hasn't been reported.
    /// </summary>
    public int GetCurrencyNumById(int id) => AllCurrency.Find(c => c.ConfigId == id)?.Num ?? 0;

    public int GetCurrencyNumById(CURRENCY_TYPE type) => GetCurrencyNumById((int)type);
}
