namespace VelkGame;

/// <summary>The player's amount of a currency.</summary>
public sealed class CurrencyBase(int configId, int num)
{
    /// <summary>A value of <see cref="Common.CURRENCY_TYPE"/>.</summary>
    public int ConfigId { get; } = configId;

    public int Num { get; set; } = num;
}
