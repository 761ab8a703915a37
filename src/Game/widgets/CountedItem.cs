using System.Globalization;

namespace VelkGame;

/// <summary>Base class of item cells that show the effect of an item, the number available, and the number selected.</summary>
public abstract class CountedItem
{
    private const string Red = "#FF3030", White = "#FFFFFF", Green = "#7CCD7C";
    private const int MaxDigitsPerLine = 5, LastSpeedUpType = 10213;

    /// <summary>The player's stack of this item, or null if there's none.</summary>
    public ItemBase? m_Data { get; protected set; }

    public ItemListConfig? m_Config { get; protected set; }

    /// <summary>How many of the item are selected.</summary>
    public int m_CurrCount { get; protected set; }

    /// <summary>How many of the item the player has.</summary>
    public int m_TotalCount { get; protected set; }

    /// <summary>Effect of a single item, such as the seconds that a speed-up saves.</summary>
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
        CountText.Text = FormatNumber(count, count == 0 ? Red : White);
    }

    /// <summary>Clears the selection and updates the number of available items.</summary>
    public void UpdateItemState()
    {
        m_CurrCount = 0;
        InitItemValue(PlayerContext.Instance.GetItemByConfigID(m_Config!.ItemID));
    }

    public void UpdateCount(int currCount)
    {
        m_CurrCount = currCount;
        if (currCount == 0) InitTotalCount(m_TotalCount);
        else CountText.Text = FormatFraction(currCount, Green, m_TotalCount);
    }

    /// <summary>Shows how many items the player has, and how many are needed.</summary>
    public void SetNeedHas(int curr, int need) => CountText.Text = FormatFraction(curr, curr < need ? Red : Green, need);

    public void HideTotalCount() => CountText.Visible = false;

    /// <summary>Returns the effect of a single item as text, or an empty string if there's nothing to show.</summary>
    protected string GetEffectText() => m_Config!.Type switch
    {
        (int)EMPropType.HeroExpProp => m_Config.HeroExp.ToString(),
        (int)EMPropType.PlayerExpProp or (int)EMPropType.PlayerStrengthProp => m_Value.ToString(),
        >= (int)EMPropType.CommonSpeedupProp and <= LastSpeedUpType => Duration.Full(m_Value),
        _ => "",
    };

    private static string FormatFraction(int part, string color, int whole)
    {
        bool fitsOnOneLine = $"{part}{whole}".Length <= MaxDigitsPerLine;
        string separator = fitsOnOneLine ? "/" : "\n/";
        return FormatNumber(part, color) + separator + FormatNumber(whole, White);
    }

    private static string FormatNumber(int number, string color) => $"[color={color}]{number}[/color]";
}
