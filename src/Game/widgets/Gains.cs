using Common;

namespace VelkGame;

/// <summary>
/// Shows what the player got, in the one way that fits it: heroes and soldiers step forward one at a time, the rest comes
/// together. The bag and the currencies are up to date by then.
/// </summary>
public static class Gains
{
    public static void Show(IReadOnlyList<Item> items)
    {
        ILookup<bool, LuckyTurnData> cards =
            items.Select(item => LuckyTurnData.Create(item)).ToLookup(card => card.type == EMLuckyItemType.Item);
        var people = new Queue<LuckyTurnData>(cards[false]);
        Next();

        void Next()
        {
            if (people.TryDequeue(out LuckyTurnData? somebody)) TipsUtil.OpenLuckyObatinTips(somebody, closed: Next);
            else if (cards[true].Any()) PopUpUtil.OpenObtainingItems([.. cards[true].Select(card => card.serverItem)]);
        }
    }
}
