namespace VelkGame;

/// <summary>A reply that says whether the request was successful. A missing result means that the request has failed.</summary>
public interface IReply
{
    Common.RESULT result { get; set; }

    /// <summary>The items whose number has changed, with the new numbers; null if the reply doesn't contain any.</summary>
    Common.ItemManager? itemManager => null;

    /// <summary>The currencies whose amount has changed, with the new amounts; null if the reply doesn't contain any.</summary>
    Common.CurrencyManager? currencyManager => null;
}
