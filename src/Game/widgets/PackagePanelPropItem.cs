using Common;

namespace VelkGame;

/// <summary>An item cell in the panels where the player selects items for leveling up.</summary>
public sealed class PackagePanelPropItem(UI_ItemCell packageItem) : CountedItem
{
    public UI_ItemCell m_PackageItem => packageItem;

    protected override Text CountText => packageItem.m_Count;

    /// <summary>Shows an item that the player can select.</summary>
    public void InitItem(ItemListConfig config, Action<PackagePanelPropItem>? clickAction)
    {
        m_Config = config;
        packageItem.Refresh(config.ItemID, m_TotalCount, showCount: true, showName: true);
        packageItem.m_BtnBG.Clicked.Set(() => clickAction?.Invoke(this));

        // In these panels, the cell looks different than elsewhere: the label shows the item's effect, and the count is in color.
        packageItem.m_IsShowTips = false;
        packageItem.m_IsDebris.Visible = config.Type == (int)EMPropType.HeroFragment;
        packageItem.ShowLabel(GetEffectText());
        // This replaces the plain count from above with a colored one.
        InitTotalCount(m_TotalCount);
    }

    public void ShowFunction(string value) => packageItem.ShowLabel(value);

    public void HideFunction() => packageItem.ShowLabel("");

    public void ShowMark() => packageItem.m_Mark.Visible = true;

    public void HideMark() => packageItem.m_Mark.Visible = false;

    public void SetNameActive(bool active) => packageItem.m_ItemName.Visible = active;

    public void SetToggleFalse() => packageItem.m_BtnBG.Enabled = false;

    /// <summary>Resets the cell, so that it can show a different item.</summary>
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
}
