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

    /// <summary>Shows the amount of a resource that the player has received, and how full the storage is.</summary>
    public void Refresh(int index, Item item)
    {
        WarehouseData? store = PlayerContext.Instance.cityData.m_WarehouseData;
        bool full = store?.GetResourcesIsFull(item.configId) == true;
        long limit = store?.GetTotalLimitByType((CURRENCY_TYPE)item.configId) ?? 0;

        m_Icon.Url = PathUtil.GetIconURLById(item.configId);
        _countAnimation?.Dispose();
        m_ShuLiang.Text = (playAnim ? 0 : item.count).ToString();
        if (playAnim) _countAnimation = VelkUtil.PlayTextAnim2(item.count, m_ShuLiang, CountSeconds);
        m_CangKuMan.Visible = full;
        m_ShuLiang.Color = m_Preffix.Color = full ? Theme.Color("bad") : SKColors.White;

        m_ResBar.Visible = limit > 0;
        m_ResBar.m_Number1.Text = "";
        m_ResBar.Value = limit > 0 ? PlayerContext.Instance.GetCurrencyNumById(item.configId) * 100.0 / limit : 0;
        m_ResBar.m_c1.SelectedPage = full ? "full" : "filling";
    }
}
