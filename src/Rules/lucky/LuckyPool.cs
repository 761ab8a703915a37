namespace VelkGame;

/// <summary>The types of pools in the lucky draw, and their prices.</summary>
public static class LuckyPool
{
    /// <summary>The types of pools. The weekly pool is replaced every week.</summary>
    public const int Luck = 1, Soldiers = 2, Heroes = 3, Weekly = 4;

    /// <summary>Every tenth draw is guaranteed to give a special reward.</summary>
    public const int GuaranteedDrawInterval = 10;

    /// <summary>Tokens can pay for single draws, but not for ten at once.</summary>
    private const int MaxDrawsForTokens = 9;

    /// <summary>The value of <see cref="LuckyDrawConfig.TenDiscount"/> that means the full price.</summary>
    private const int FullPrice = 10000;

    /// <summary>Returns the price of one or ten draws, in tokens if the player has enough.</summary>
    /// <param name="getItemCount">Returns how many of an item the player has.</param>
    public static IntInt GetPrice(LuckyDrawConfig pool, int draws, Func<int, int> getItemCount)
    {
        IntInt token = CityUtil.GetFirstIntInt(pool.PriorityConsume);
        int tokenId = token.m_Key;
        int neededTokens = token.m_Value * draws;
        bool acceptsTokens = tokenId > 0 && draws <= MaxDrawsForTokens;
        if (acceptsTokens && getItemCount(tokenId) >= neededTokens) return new(tokenId, neededTokens);

        IntInt singlePrice = CityUtil.GetFirstIntInt(pool.UsualCommon);
        int price = singlePrice.m_Value * draws;
        if (draws > 1)
            price = (int)((long)price * pool.TenDiscount / FullPrice);
        return new(singlePrice.m_Key, price);
    }
}
