using UIPrefab;

namespace VelkGame;

/// <summary>Shows an item on a building's screen: an item to select, a cost, or a possible reward.</summary>
public sealed class PanelPropItem(UI_PanelPropItem cell) : CountedItem
{
    /// <summary>Whether this is the item whose count the player is changing.</summary>
    public bool IsSelected
    {
        set => cell.m_Mark.Visible = cell.m_FunctionMark.Visible = value;
    }

    protected override Text CountText => cell.m_Count;

    /// <param name="clickAction">Called when the cell is tapped; if null, a tap shows a tooltip.</param>
    public void InitItem(ItemListConfig config, Action<PanelPropItem>? clickAction)
    {
        m_Config = config;
        cell.m_Icon.Icon = config.Icon;
        cell.m_Name.Text = config.Name;
        cell.m_FragmengIcon.Visible = config.Type == (int)EMPropType.HeroFragment;
        ShowFunction(GetEffectText());
        IsSelected = false;
        cell.m_Count.Visible = true;
        // This doesn't change the count, but shows it in the cell.
        InitTotalCount(m_TotalCount);
        for (int i = 0; i < cell.m_StarGroup.ChildCount; i++)
            cell.m_StarGroup.ChildAt(i).Visible = i < config.Star;

        if (clickAction != null)
            cell.Clicked.Set(() => clickAction(this));
        else
            cell.Clicked.Set(() => TipsUtil.OpenItemTips(config.ItemID, fromPackage: true, cell));
    }

    /// <summary>Shows what a single item does, such as the time that it saves. An empty text hides the label.</summary>
    public void ShowFunction(string value)
    {
        cell.m_FunctionBg.Visible = value != "";
        cell.m_Function.Text = value;
    }

    public void HideFunction() => ShowFunction("");
}
