global using PropItemCell = UIPrefab.UI_PropItemCell;

namespace UIPrefab;

/// <summary>An item cell that lets its screen handle clicks.</summary>
public partial class UI_PropItemCell
{
    private const string CellName = "PropItemCell", TemplatePath = "UIPrefab/BackPackPrefab/PropItemCell";

    private Action<UI_PropItemCell>? _onClickItem;

    /// <summary>The displayed item.</summary>
    public ItemListConfig? itemConfig { get; private set; }

    /// <summary>Returns the cell in a parent node, or adds one if there's none.</summary>
    /// <param name="isRep">Whether to add a cell even if there already is one.</param>
    public static UI_PropItemCell Create(Node parent, bool isRep)
    {
        if (!isRep && parent.Child(CellName) is UI_PropItemCell existing) return existing;

        var cell = (UI_PropItemCell)Layouts.Create(TemplatePath)!;
        cell.Name = CellName;
        parent.Add(cell);
        return cell;
    }

    protected override void OnBuilt() => m_ItemBtn.Clicked.Set(() => _onClickItem?.Invoke(this));

    /// <param name="onClickItem">Handles clicks. If it's null, they reach whatever is below the cell.</param>
    public void UpdateCell(int configId, int count, Action<UI_PropItemCell>? onClickItem)
    {
        ItemListConfig? config = ConfigDataMgr.Instance.GetItemListConfig(configId);
        if (config == null)
        {
            Debug.LogError("道具配置错误:" + configId);
            return;
        }

        itemConfig = config;
        _onClickItem = onClickItem;
        m_ItemBtn.Touchable = onClickItem != null;
        m_ItemBtn.Refresh(configId, count, showCount: count != 0, showName: false);

        bool isHeroFragment = config.Type == (int)ItemBase.ItemType.HeroPart;
        m_FragmentBox.Url = isHeroFragment ? ElementLook.GetFrame(GetFragmentElement(config.ItemID)) : "";
    }

    private static int GetFragmentElement(int fragmentId) =>
        ConfigDataMgr.Instance.RoleListConfigs.Value?.Values.FirstOrDefault(role => role.FragmentID == fragmentId)?.Element ?? 0;
}
