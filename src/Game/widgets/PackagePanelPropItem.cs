using System.Globalization;
using Common;

namespace VelkGame;

/// <summary>
/// A cell of the panels where items are fed to heroes, draugs and work: what one is worth, how many there are, how many are chosen.
/// </summary>
public sealed class PackagePanelPropItem(UI_ItemCell packageItem)
{
    private const string Red = "#FF3030", White = "#FFFFFF", Green = "#7CCD7C";
    private const int ShortCount = 5, LastSpeedUp = 10213;

    /// <summary>The stack that the player holds, if any.</summary>
    public ItemBase? m_Data { get; private set; }

    public ItemListConfig? m_Config { get; private set; }

    /// <summary>How many are chosen.</summary>
    public int m_CurrCount { get; private set; }

    /// <summary>How many the player holds.</summary>
    public int m_TotalCount { get; private set; }

    public UI_ItemCell m_PackageItem => packageItem;

    public void InitItem(ItemListConfig config, Action<PackagePanelPropItem>? clickAction)
    {
        m_Config = config;
        packageItem.Refresh(config.ItemID, m_TotalCount, showCount: true, showName: true);
        packageItem.m_IsShowTips = false;
        packageItem.m_IsDebris.Visible = config.Type == (int)EMPropType.HeroFragment;
        packageItem.ShowLabel(Worth(config));
        InitTotalCount(m_TotalCount);
        packageItem.m_BtnBG.Clicked.Set(() => clickAction?.Invoke(this));
    }

    public void InitItemValue(ItemBase? data)
    {
        m_Data = data;
        InitTotalCount(data?.Count ?? 0);
    }

    public void InitTotalCount(int count)
    {
        m_TotalCount = count;
        packageItem.m_Count.Text = Coloured(count, count == 0 ? Red : White);
    }

    /// <summary>Nothing is chosen; the rest follows the player's stack.</summary>
    public void UpdateItemState()
    {
        m_CurrCount = 0;
        InitTotalCount(m_Data?.Count ?? 0);
    }

    public void UpdateCount(int currCount)
    {
        m_CurrCount = currCount;
        if (currCount == 0) InitTotalCount(m_TotalCount);
        else packageItem.m_Count.Text = OutOf(currCount, Green, m_TotalCount);
    }

    /// <summary>Shows how many there are of those that are needed.</summary>
    public void SetNeedHas(int curr, int need) => packageItem.m_Count.Text = OutOf(curr, curr < need ? Red : Green, need);

    public void ShowFunction(string value) => packageItem.ShowLabel(value);

    public void HideFunction() => packageItem.ShowLabel("");

    public void ShowMark() => packageItem.m_Mark.Visible = true;

    public void HideMark() => packageItem.m_Mark.Visible = false;

    public void SetNameActive(bool active) => packageItem.m_ItemName.Visible = active;

    public void HideTotalCount() => packageItem.m_Count.Visible = false;

    public void SetToggleFalse() => packageItem.m_BtnBG.Enabled = false;

    /// <summary>Frees the cell for another item.</summary>
    public void Clear()
    {
        m_Config = null;
        m_Data = null;
        m_CurrCount = m_TotalCount = 0;
        packageItem.m_BtnBG.Enabled = true;
        packageItem.m_BtnBG.Clicked.Clear();
        packageItem.m_Count.Visible = true;
        HideMark();
    }

    /// <summary>What one piece gives; empty for items that only count.</summary>
    private static string Worth(ItemListConfig config)
    {
        if (config.Type == (int)EMPropType.HeroExpProp) return config.HeroExp.ToString();
        bool saysValue = config.Type is (int)EMPropType.PlayerExpProp or (int)EMPropType.PlayerStrengthProp;
        bool savesTime = config.Type is >= (int)EMPropType.CommonSpeedupProp and <= LastSpeedUp;
        if (!saysValue && !savesTime) return "";
        if (!int.TryParse(config.Value, NumberStyles.Integer, CultureInfo.InvariantCulture, out int value))
            Debug.LogError("can not get value");
        return savesTime ? CityUtil.GetFixedTimeAddUnits(value) : value.ToString();
    }

    // Long numbers need a line each.
    private static string OutOf(int part, string colour, int whole) =>
        Coloured(part, colour) + ($"{part}{whole}".Length > ShortCount ? "\n/" : "/") + Coloured(whole, White);

    private static string Coloured(int number, string colour) => $"[color={colour}]{number}[/color]";
}
