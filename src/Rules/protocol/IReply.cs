namespace VelkGame;

/// <summary>A message of the server that tells how it went. Without a result it counts as a failure.</summary>
public interface IReply
{
    Common.RESULT result { get; set; }

    /// <summary>What the player holds now of some items, where a reply tells it.</summary>
    Common.ItemManager? itemManager => null;

    /// <summary>What the player holds now of some currencies, where a reply tells it.</summary>
    Common.CurrencyManager? currencyManager => null;
}
