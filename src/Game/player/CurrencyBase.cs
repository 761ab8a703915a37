namespace VelkGame;

/// <summary>How much of a currency the player has.</summary>
public sealed class CurrencyBase(int configId, int num)
{
    /// <summary>A value of <see cref="Common.CURRENCY_TYPE"/>.</summary>
    public int ConfigId { get; } = configId;

    public int Num { get; set; } = num;
}
