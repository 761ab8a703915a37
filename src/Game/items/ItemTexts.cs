using System.Globalization;

namespace VelkGame;

/// <summary>Finds the name that players see for an item, and the card with details about a hero or soldier.</summary>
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
        EMCardType? card = type switch
        {
            ItemBase.ItemType.Hero or ItemBase.ItemType.HeroPart => EMCardType.hero,
            ItemBase.ItemType.Soldier or ItemBase.ItemType.SoldierPart => EMCardType.soldier,
            _ => null,
        };
        if (card == null) return null;

        int id = item.ItemID;
        bool isFragment = type is ItemBase.ItemType.HeroPart or ItemBase.ItemType.SoldierPart;
        if (isFragment)
        {
            // The value of a fragment is the ID of the hero or soldier that the fragment belongs to.
            bool isValid = int.TryParse(item.Value, NumberStyles.Integer, CultureInfo.InvariantCulture, out id);
            if (!isValid) return null;
        }
        return () => CardTips.UI_CardTipsPanel.Open(id, card.Value, "");
    }
}
