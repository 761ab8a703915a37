using System.Globalization;

namespace VelkGame;

/// <summary>A cell with an item: what one piece is worth, how many there are, and how many are chosen.</summary>
public abstract class CountedItem
{
    private const string Red = "#FF3030", White = "#FFFFFF", Green = "#7CCD7C";
    private const int ShortCount = 5, LastSpeedUp = 10213;

    /// <summary>The stack that the player holds, if any.</summary>
    public ItemBase? m_Data { get; protected set; }

    public ItemListConfig? m_Config { get; protected set; }

    /// <summary>How many are chosen.</summary>
    public int m_CurrCount { get; protected set; }

    /// <summary>How many the player holds.</summary>
    public int m_TotalCount { get; protected set; }

    /// <summary>What one piece gives, for items that save time the seconds.</summary>
    public int m_Value =>
        int.TryParse(m_Config?.Value, NumberStyles.Integer, CultureInfo.InvariantCulture, out int value) ? value : 0;

    protected abstract Text CountText { get; }

    public void InitItemValue(ItemBase? data)
    {
        m_Data = data;
        InitTotalCount(data?.Count ?? 0);
    }

    public void InitTotalCount(int count)
    {
        m_TotalCount = count;
        CountText.Text = Colored(count, count == 0 ? Red : White);
    }

    /// <summary>Nothing is chosen; the rest follows the player's stack.</summary>
    public void UpdateItemState()
    {
        m_CurrCount = 0;
        InitItemValue(PlayerContext.Instance.GetItemByConfigID(m_Config!.ItemID));
    }

    public void UpdateCount(int currCount)
    {
        m_CurrCount = currCount;
        if (currCount == 0) InitTotalCount(m_TotalCount);
        else CountText.Text = OutOf(currCount, Green, m_TotalCount);
    }

    /// <summary>Shows how many there are of those that are needed.</summary>
    public void SetNeedHas(int curr, int need) => CountText.Text = OutOf(curr, curr < need ? Red : Green, need);

    public void HideTotalCount() => CountText.Visible = false;

    /// <summary>What one piece gives, in words; empty for items that only count.</summary>
    protected string Worth()
    {
        int type = m_Config!.Type;
        if (type == (int)EMPropType.HeroExpProp) return m_Config.HeroExp.ToString();
        if (type is (int)EMPropType.PlayerExpProp or (int)EMPropType.PlayerStrengthProp) return m_Value.ToString();
        return type is >= (int)EMPropType.CommonSpeedupProp and <= LastSpeedUp ? Duration.Full(m_Value) : "";
    }

    // Long numbers need a line each.
    private static string OutOf(int part, string color, int whole) =>
        Colored(part, color) + ($"{part}{whole}".Length > ShortCount ? "\n/" : "/") + Colored(whole, White);

    private static string Colored(int number, string color) => $"[color={color}]{number}[/color]";
}
