/*
 * Shows a received amount and the state of the player's storage: Refresh selects the bar's page,
 * and the handler that OnBuilt adds turns this page into a fill style.
 */
using SkiaSharp;

namespace Common;

public partial class UI_ResBar
{
    protected override void OnBuilt() => m_c1.Changed.Add(() =>
        FillStyle = Theme.Get(m_c1.SelectedPage == "full" ? "bar-thin-red" : "bar-thin-gold"));
}

public partial class UI_ResCell
{
    private const float CountSeconds = 2;

    private Tween? _countAnimation;

    /// <summary>Whether the amount counts up from 0.</summary>
    public bool playAnim { get; set; }

    /// <summary>Shows how much of a resource the player has received, and how full its storage is.</summary>
    public void Refresh(int index, Item item)
    {
        m_Icon.Url = PathUtil.GetIconURLById(item.configId);
        ShowAmount(item.count);

        // If this is null, the storage counts as not full and its capacity as 0, which hides the
        // bar.
        WarehouseData? warehouse = PlayerContext.Instance.cityData.m_WarehouseData;
        bool isFull = warehouse?.GetResourcesIsFull(item.configId) == true;
        m_ShuLiang.Color = m_Preffix.Color = isFull ? Theme.Color("bad") : SKColors.White;
        m_CangKuMan.Visible = isFull;
        m_ResBar.m_c1.SelectedPage = isFull ? "full" : "filling";

        long capacity = warehouse?.GetTotalLimitByType((CURRENCY_TYPE)item.configId) ?? 0;
        int stored = PlayerContext.Instance.GetCurrencyNumById(item.configId);
        m_ResBar.Visible = capacity > 0;
        m_ResBar.m_Number1.Text = "";
        // The factor 100.0 keeps fractions: 1 of 8 gives 12.5, not 12. A capacity of 0 must not
        // reach the division.
        m_ResBar.Value = capacity > 0 ? stored * 100.0 / capacity : 0;
    }

    private void ShowAmount(int amount)
    {
        // Ends the count from an earlier call, which could otherwise overwrite the new amount.
        _countAnimation?.Dispose();
        if (playAnim)
        {
            m_ShuLiang.Text = "0";
            _countAnimation = VelkUtil.PlayTextAnim2(amount, m_ShuLiang, CountSeconds);
        }
        else
        {
            m_ShuLiang.Text = amount.ToString();
        }
    }
}
