using Common;

namespace VelkGame;

/// <summary>Shows what the player got, in the one way that fits it. The bag and the currencies are up to date by then.</summary>
public static class Gains
{
    public static void Show(IReadOnlyList<Item> items)
    {
        if (items.Count > 0) PopUpUtil.OpenObtainingItems([.. items]);
    }
}
