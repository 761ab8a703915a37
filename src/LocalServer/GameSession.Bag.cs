using Common;

namespace VelkGame.LocalServer;

// Currencies and items. Each change also adds the new total to the reply.
public sealed partial class GameSession
{
    /// <summary>Returns the player's current amount of a currency.</summary>
    public int Amount(CURRENCY_TYPE currency)
    {
        AddRegeneratedPoints(currency);
        return Save.Currencies.GetValueOrDefault(currency);
    }

    /// <summary>Subtracts an amount of a currency. Returns false and changes nothing if the player doesn't have enough.</summary>
    public bool Pay(CURRENCY_TYPE currency, int amount)
    {
        if (amount < 0 || Amount(currency) < amount) return false;
        if (amount == 0) return true;

        SetCurrencyAmount(currency, Amount(currency) - amount);
        Report(PlayerEvent.CurrencySpent, (int)currency, amount);
        return true;
    }

    /// <summary>
    /// Subtracts a price that can consist of currencies and items. If this returns false, refuse the request. Part of the price
    /// may already have been subtracted, and refusing the request undoes that.
    /// </summary>
    public bool Pay(IEnumerable<IntInt> price)
    {
        foreach (IntInt part in price)
        {
            bool isPaid = IsCurrency(part.m_Key)
                ? Pay((CURRENCY_TYPE)part.m_Key, part.m_Value)
                : RemoveItem(part.m_Key, part.m_Value);
            if (!isPaid) return false;
        }
        return true;
    }

    /// <summary>Adds an amount of a currency. Experience can level up the player.</summary>
    public void Give(CURRENCY_TYPE currency, int amount)
    {
        int vipLevel = Vip?.VipLevel ?? 0;
        SetCurrencyAmount(currency, AddWithoutOverflow(Amount(currency), amount));
        if (currency == CURRENCY_TYPE.CURRENCY_TYPE_EXP) LevelUpPlayerIfPossible();
        if (currency == CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP)
            Envelope.setVipExpReply = VipRules.HandleNewVipPoints(this, vipLevel);
    }

    /// <summary>Adds currencies and items, and returns them as a list for the reply.</summary>
    public List<Item> Give(IEnumerable<IntInt> gains)
    {
        var gained = new List<Item>();
        foreach (IntInt gain in gains)
        {
            if (IsCurrency(gain.m_Key))
            {
                Give((CURRENCY_TYPE)gain.m_Key, gain.m_Value);
                gained.Add(new Item { configId = gain.m_Key, count = gain.m_Value });
            }
            else
            {
                gained.Add(GiveItem(gain.m_Key, gain.m_Value));
            }
        }
        return gained;
    }

    public int GetItemCount(int configId) => FindItem(configId)?.count ?? 0;

    /// <summary>Removes items from the bag. Returns false and changes nothing if the player doesn't have enough.</summary>
    public bool RemoveItem(int configId, int count)
    {
        if (count < 0 || GetItemCount(configId) < count) return false;
        if (count > 0) ChangeItemCount(FindItem(configId)!, -count);
        return true;
    }

    /// <summary>
    /// Gives the player items and returns what the player has received. Heroes and soldiers aren't put into the bag, but added to
    /// the player's other heroes and soldiers.
    /// </summary>
    public Item GiveItem(int configId, int count)
    {
        switch (Config.GetItemListConfig(configId)?.Type)
        {
            case (int)ItemBase.ItemType.Hero:
                for (int i = 0; i < count; i++) GiveHero(configId);
                return new Item { configId = configId, count = count };
            case (int)ItemBase.ItemType.Soldier:
                GiveSoldier(configId, count);
                return new Item { configId = configId, count = count };
        }

        Item? owned = FindItem(configId);
        if (owned == null)
        {
            owned = new Item { instanceId = NewId(), configId = configId };
            Save.Items.Add(owned);
        }
        ChangeItemCount(owned, count);
        return new Item { instanceId = owned.instanceId, configId = configId, count = count };
    }

    internal static int AddWithoutOverflow(int amount, int change) => (int)Math.Min((long)amount + change, int.MaxValue);

    public bool IsCurrency(int id) => Config.GetItemListConfig(id)?.Type == (int)ItemBase.ItemType.Coin;

    private Item? FindItem(int configId) => Save.Items.Find(item => item.configId == configId);

    private void LevelUpPlayerIfPossible()
    {
        while (true)
        {
            PlayerLevelUpConfig? level = Config.PlayerLevelUpConfigs.Value?[Save.User.level];
            // At the highest level, UpExp is 0.
            if (level is not { UpExp: > 0 } || Amount(CURRENCY_TYPE.CURRENCY_TYPE_EXP) < level.UpExp) return;

            Pay(CURRENCY_TYPE.CURRENCY_TYPE_EXP, level.UpExp);
            Save.User.level++;
            Give(CityUtil.GetIntInt(level.UpAward));
            PushPlayerProfile();
            Report(PlayerEvent.PlayerLeveledUp, amount: Save.User.level);
        }
    }

    private void SetCurrencyAmount(CURRENCY_TYPE currency, int amount)
    {
        Save.Currencies[currency] = amount;
        StartRegeneration(currency);
        PushCurrency(currency);
    }

    /// <summary>Adds the current amount of a currency to the reply.</summary>
    public void PushCurrency(CURRENCY_TYPE currency)
    {
        Envelope.updateCurrencyReply ??= new() { result = RESULT.RESULT_SUCCESS, currencyManager = new() };
        List<Currency> changes = Envelope.updateCurrencyReply.currencyManager!.currency;
        changes.RemoveAll(change => change.type == currency);
        changes.Add(new Currency { type = currency, num = Save.Currencies.GetValueOrDefault(currency) });
    }

    /// <summary>Adds an amount, which can be negative, to an item's count, and adds the new count to the reply.</summary>
    private void ChangeItemCount(Item item, int change)
    {
        item.count = AddWithoutOverflow(item.count, change);
        if (item.count == 0) Save.Items.Remove(item);

        Envelope.updateItemReply ??= new() { result = RESULT.RESULT_SUCCESS, itemList = new() };
        List<Item> changes = Envelope.updateItemReply.itemList!.item;
        // If the count changes several times during a request, only send the last one.
        changes.RemoveAll(other => other.instanceId == item.instanceId);
        changes.Add(new Item { instanceId = item.instanceId, configId = item.configId, count = item.count });
    }
}
