namespace VelkGame;

/// <summary>The types of pools in the lucky draw, and their prices.</summary>
public static class LuckyPool
{
    /// <summary>The types of pools. The weekly pool is replaced every week.</summary>
    public const int Luck = 1, Soldiers = 2, Heroes = 3, Weekly = 4;

    /// <summary>Every tenth draw is guaranteed to be a special one.</summary>
    public const int GuaranteedDrawInterval = 10;

    /// <summary>Tokens can pay for single draws, but not for ten at once.</summary>
    private const int MaxDrawsForTokens = 9;

    private const int FullPrice = 10000;

    /// <summary>Returns the price of one or ten draws, in tokens if the player has enough.</summary>
    /// <param name="getItemCount">Returns how many of an item the player has.</param>
    public static IntInt GetPrice(LuckyDrawConfig pool, int draws, Func<int, int> getItemCount)
    {
        IntInt token = CityUtil.GetFirstIntInt(pool.PriorityConsume), price = CityUtil.GetFirstIntInt(pool.UsualCommon);
        if (draws <= MaxDrawsForTokens && token.m_Key > 0 && getItemCount(token.m_Key) >= token.m_Value * draws)
            return new(token.m_Key, token.m_Value * draws);
        int whole = price.m_Value * draws;
        return new(price.m_Key, draws < 2 ? whole : (int)((long)whole * pool.TenDiscount / FullPrice));
    }
}
