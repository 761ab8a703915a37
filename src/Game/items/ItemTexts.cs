using System.Globalization;

namespace VelkGame;

/// <summary>Names of items, and the cards that describe heroes and soldiers.</summary>
public static class ItemTexts
{
    public static string GetName(ItemListConfig item)
    {
        string name = Localize(item.Name);
        return item.IsFragment == 1 ? name + " " + Localize(Texts.FragmentMark) : name;
    }

    /// <summary>Returns an action that opens the card of a hero or soldier, or null for other items.</summary>
    public static Action? GetCardOpener(ItemListConfig item)
    {
        var type = (ItemBase.ItemType)item.Type;
        EMCardType card;
        if (type is ItemBase.ItemType.Hero or ItemBase.ItemType.HeroPart) card = EMCardType.hero;
        else if (type is ItemBase.ItemType.Soldier or ItemBase.ItemType.SoldierPart) card = EMCardType.soldier;
        else return null;
        int id = item.ItemID;
        // The value of a fragment is the ID of its hero or soldier.
        if (type is ItemBase.ItemType.HeroPart or ItemBase.ItemType.SoldierPart
            && !int.TryParse(item.Value, NumberStyles.Integer, CultureInfo.InvariantCulture, out id)) return null;
        return () => CardTips.UI_CardTipsPanel.Open(id, card, "");
    }
}
