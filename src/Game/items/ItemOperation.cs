namespace BackPack;

/// <summary>Describes the selected item in the bag, with buttons to use or sell it.</summary>
public partial class UI_ItemOperation
{
    private const float CellDistance = 165, FirstArrowX = 62, Margin = 24;

    private ItemBase? _item;
    private Action? _showCard;

    protected override void OnBuilt()
    {
        m_Btn_Use.Clicked.Set(Use);
        m_Btn_Sell.Clicked.Set(Sell);
        m_Btn_Sell2.Clicked.Set(Sell);
        m_Btn_Info.Clicked.Set(() => _showCard?.Invoke());
    }

    /// <summary>Describes an item in the row above, and points an arrow at it.</summary>
    /// <param name="index">The item's position in its row.</param>
    public void UpdateItem(int index, ItemBase data)
    {
        ItemListConfig config = data.Config;
        _item = data;
        _showCard = ItemTexts.GetCardOpener(config);

        m_Arrow.X = index * CellDistance + FirstArrowX;
        m_Name.Text = ItemTexts.GetName(config);
        m_Text.Text = config.Describe;
        m_Star.ShowStars(config.Star);
        UpdateButtons(config);

        // The second text says where players can get the item. "0" means that there's no such text.
        bool hasSource = config.OutputText != "0";
        m_Text2.Visible = hasSource;
        m_Text2.Text = config.OutputText;

        float textBottom = m_Text.Y + m_Text.Height;
        if (hasSource) textBottom += m_Text2.Height;
        float buttonsBottom = m_Buttons.Y + m_Buttons.Height;
        Height = Math.Max(textBottom, buttonsBottom) + Margin;
    }

    private void UpdateButtons(ItemListConfig config)
    {
        bool isUsable = config.IsUsed == 1;
        bool isSellable = config.Price != 0;
        m_Btn_Use.Visible = isUsable;
        m_Btn_Sell.Visible = isSellable && isUsable;
        m_Btn_Sell2.Visible = isSellable && !isUsable;
        m_Btn_Info.Visible = _showCard != null;
    }

    private void Use()
    {
        if (_item!.Count > 1)
        {
            PopUpUtil.OpenItemOperate(UI_ItemOperatePanel.Use, _item);
            return;
        }

        // Let the server decide whether the player has room for more vigor.
        bool isVigor = _item.Config.Type == (int)EMPropType.PlayerStrengthProp;
        if (isVigor || BackPackData.GetUsableCount(_item) > 0)
            PlayerContext.Instance.BackPackData.UseItem(_item.InstanceId, 1);
        else
            TipsUtil.OpenTips(Texts.MaximumReached);
    }

    private void Sell() => PopUpUtil.OpenItemOperate(UI_ItemOperatePanel.Sell, _item!);
}
