using System.Globalization;

namespace VelkGame;

/// <summary>What the texts about an item say of heroes and soldiers: their card, and that a fragment is only a part.</summary>
public static class CardOf
{
    public static string NameOf(ItemListConfig item)
    {
        string name = Words.Of(item.Name);
        return item.IsFragment == 1 ? name + " " + Words.Of(Texts.FragmentMark) : name;
    }

    /// <summary>Opens the card of the hero or soldier that an item stands for; null for other items.</summary>
    public static Action? Opener(ItemListConfig item)
    {
        var type = (ItemBase.ItemType)item.Type;
        EMCardType card;
        if (type is ItemBase.ItemType.Hero or ItemBase.ItemType.HeroPart) card = EMCardType.hero;
        else if (type is ItemBase.ItemType.Soldier or ItemBase.ItemType.SoldierPart) card = EMCardType.soldier;
        else return null;
        int id = item.ItemID;
        // A fragment names whose it is.
        if (type is ItemBase.ItemType.HeroPart or ItemBase.ItemType.SoldierPart
            && !int.TryParse(item.Value, NumberStyles.Integer, CultureInfo.InvariantCulture, out id)) return null;
        return () => CardTips.UI_CardTipsPanel.Open(id, card, "");
    }
}
