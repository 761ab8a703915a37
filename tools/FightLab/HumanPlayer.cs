namespace VelkGame.FightLab;

/// <summary>
/// Plays like a person: looks for the move that sends the most soldiers to monsters, and taps three times per round in tap mode.
/// Auto-battle just makes the first move that it finds.
/// </summary>
sealed class HumanPlayer(FightModelBase fight)
{
    private const double ThinkingTime = 1.2;
    private const double TapInterval = 0.5;

    private double _nextMoveTime;

    public void Update()
    {
        if (fight.gridType != EMGridType.Select || fight.Clock.Now < _nextMoveTime) return;

        if (fight.Roles.GetHeroCanUseSkill() is { } hero)
        {
            fight.HeroClick(hero);
            _nextMoveTime = fight.Clock.Now + hero.GetAtkTime + 0.1;
        }
        else if (fight is FightModel tapModel)
        {
            TapBestItem(tapModel);
            _nextMoveTime = fight.Clock.Now + TapInterval;
        }
        else
        {
            SwapBestItems();
            _nextMoveTime = fight.Clock.Now + ThinkingTime;
        }
    }

    private void TapBestItem(FightModel tapModel)
    {
        ItemCellData? best = fight.Board.Items
            .Where(item => item.currActive == EMItemActive.Norm && tapModel.IsEliminate(item))
            .MaxBy(GetTapValue);
        if (best is not null) fight.ItemClick(best.key);
    }

    /// <summary>Returns the value of tapping an item. Special items are saved for the last tap of a combo.</summary>
    private double GetTapValue(ItemCellData item)
    {
        if (!item.IsSpecialType) return GetValue(fight.Board.GetColorGroup(item));

        bool isLastTap = fight.comboNum == 2;
        return isLastTap ? 20 : 0;
    }

    /// <summary>Makes the best swap on the board, or uses a special item if no swap is good enough.</summary>
    private void SwapBestItems()
    {
        const double goodValue = 5;
        PossibleSwap? best = FindBestSwap();
        bool isGood = best?.Value >= goodValue;
        ItemCellData? special = fight.Board.Items.Find(item => item.IsSpecialType);
        if (special != null && !isGood) fight.ItemClick(special.key);
        else if (best != null) fight.ItemDown(best.From.key, best.To.key);
    }

    private PossibleSwap? FindBestSwap()
    {
        PossibleSwap? best = null;
        foreach (ItemCellData item in fight.Board.Items.Where(item => item.IsNormChange))
        {
            foreach (ItemCellData neighbor in fight.Board.GetNeighbors(item))
            {
                if (!neighbor.IsNormChange || item.Kind == neighbor.Kind) continue;

                double value = GetSwapValue(item, neighbor);
                double bestValue = best?.Value ?? 0;
                if (value > bestValue) best = new PossibleSwap(item, neighbor, value);
            }
        }
        return best;
    }

    private double GetSwapValue(ItemCellData item, ItemCellData neighbor)
    {
        const int minLineLength = 3;

        // Try the swap, and undo it afterwards.
        fight.Board.Swap(item, neighbor);
        ItemCellData[] movedItems = [item, neighbor];
        double value = movedItems.Select(fight.Board.GetItemsInSameLines)
            .Where(line => line.Count >= minLineLength).Sum(GetValue);
        fight.Board.Swap(item, neighbor);
        return value;
    }

    /// <summary>Returns the value of clearing these items. An item is worth more if it sends soldiers to a monster.</summary>
    private double GetValue(List<ItemCellData> items) => items.Sum(item => fight.Roles.isAtkMonster(item.column) ? 1 : 0.3);

    private sealed record PossibleSwap(ItemCellData From, ItemCellData To, double Value);
}
