namespace VelkGame;

/// <summary>A reply that says whether the request was successful. If the result is missing, it wasn't.</summary>
public interface IReply
{
    Common.RESULT result { get; set; }

    /// <summary>How many the player now has of some items; null if the reply doesn't say.</summary>
    Common.ItemManager? itemManager => null;

    /// <summary>How much the player now has of some currencies; null if the reply doesn't say.</summary>
    Common.CurrencyManager? currencyManager => null;
}
