using Common;

namespace VelkGame.LocalServer;

// Currencies and items. Every change also goes into the envelope as the new total.
public sealed partial class GameSession
{
    public int Amount(CURRENCY_TYPE currency) => Save.Currencies.GetValueOrDefault(currency);

    /// <summary>Takes an amount if the player has it.</summary>
    public bool Pay(CURRENCY_TYPE currency, int amount)
    {
        if (amount < 0 || Amount(currency) < amount) return false;
        if (amount > 0) Set(currency, Amount(currency) - amount);
        return true;
    }

    public void Give(CURRENCY_TYPE currency, int amount) => Set(currency, (int)Math.Min((long)Amount(currency) + amount, int.MaxValue));

    public int ItemCount(int configId) => FindItem(configId)?.count ?? 0;

    /// <summary>Takes items of one kind if the player has that many.</summary>
    public bool TakeItem(int configId, int count)
    {
        if (count < 0 || ItemCount(configId) < count) return false;
        if (count > 0) Change(FindItem(configId)!, -count);
        return true;
    }

    /// <summary>Puts items into the bag and gives what was gained, for the reply's list.</summary>
    public Item GiveItem(int configId, int count)
    {
        Item? held = FindItem(configId);
        if (held == null) Save.Items.Add(held = new Item { instanceId = NewId(), configId = configId });
        Change(held, count);
        return new Item { instanceId = held.instanceId, configId = configId, count = count };
    }

    private Item? FindItem(int configId) => Save.Items.Find(item => item.configId == configId);

    private void Set(CURRENCY_TYPE currency, int amount)
    {
        Save.Currencies[currency] = amount;
        Envelope.updateCurrencyReply ??= new() { result = RESULT.RESULT_SUCCESS, currencyManager = new() };
        List<Currency> told = Envelope.updateCurrencyReply.currencyManager!.currency;
        told.RemoveAll(entry => entry.type == currency);
        told.Add(new Currency { type = currency, num = amount });
    }

    private void Change(Item held, int by)
    {
        held.count = (int)Math.Min((long)held.count + by, int.MaxValue);
        if (held.count == 0) Save.Items.Remove(held);
        Envelope.updateItemReply ??= new() { result = RESULT.RESULT_SUCCESS, itemList = new() };
        List<Item> told = Envelope.updateItemReply.itemList!.item;
        told.RemoveAll(entry => entry.instanceId == held.instanceId);
        told.Add(new Item { instanceId = held.instanceId, configId = held.configId, count = held.count });
    }
}
