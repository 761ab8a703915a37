namespace VelkGame;

/// <summary>
/// Slide mode: swapping two adjacent items clears lines of three or more. Refills can create new lines, which are cleared as
/// well.
/// </summary>
public sealed class FightModel2(FightTables tables) : FightModelBase(tables)
{
    private ItemCellData? _selected;

    public override float SoldierHurtRatio => 0.1736f;
    public override int ElementEnergy => 714;

    protected override AutoPlayer Auto => field ??= new SlideAutoPlayer(this);

    internal override void RecolorLinesOnFirstBoard()
    {
        // Once the fight has started, lines may stay, because they're cleared as a cascade.
        bool hasFightStarted = gridType != EMGridType.Exit;
        if (hasFightStarted) return;

        foreach (ItemCellData item in Board.Items)
        {
            bool isInLine = item.currType == EMElementType.Norm && Board.IsInLine(item);
            if (isInLine) ReplaceColor(item);
        }
    }

    internal override bool HasPossibleMove() =>
        FindSwap() is not null
        || Board.Items.Exists(item => item.IsSpecialType && Board.GetNeighbors(item).Any(next => next.IsSpecialType));

    protected override bool CanTapOrSwap(ItemCellData item) => item.IsSpecialType || item.IsNormChange;

    protected override List<ItemCellData> FindPossibleMove()
    {
        if (FindSwap() is (var one, var other)) return [one, other];

        ItemCellData? special = FindSpecialItem();
        return special is null ? [] : [special];
    }

    /// <summary>Finds two adjacent items that make a line when they're swapped, preferably below a monster.</summary>
    internal (ItemCellData, ItemCellData)? FindSwap()
    {
        List<ItemCellData> plain = Board.Items.FindAll(item => item.currType == EMElementType.Norm);
        return FindSwap(plain, mustHitMonster: true) ?? FindSwap(plain, mustHitMonster: false);
    }

    private (ItemCellData, ItemCellData)? FindSwap(List<ItemCellData> items, bool mustHitMonster)
    {
        foreach (ItemCellData item in items)
        {
            // Even after a swap, items that are too far from a monster's columns can't hit it.
            if (mustHitMonster && !Roles.checkScope(item.column)) continue;

            foreach (ItemCellData next in Board.GetNeighbors(item))
                if (WouldMakeLine(item, next, mustHitMonster)) return (item, next);
        }
        return null;
    }

    protected override string GetColorWeights(FightEnterData data) => data.ModPro_2;

    protected override void OnSwipe(string key1, string key2)
    {
        // Remove an earlier selection. Otherwise, the first item would be swapped with the selected one or activated in place.
        Select(null);
        TouchItem(key1, EMOperate.Slide);
        TouchItem(key2, EMOperate.Slide);
    }

    protected override void OnItemClick(string key) => TouchItem(key, EMOperate.Click);

    protected override void OnRefilled() => ClearAllLines();

    /// <summary>Clears all lines on the board, unless covers protect all of their items.</summary>
    private void ClearAllLines()
    {
        List<ItemCellData> lines = [];
        foreach (ItemCellData item in Board.Items)
        {
            bool isInLine = item.currType == EMElementType.Norm && Board.IsInLine(item);
            if (isInLine) lines.AddRange(Board.GetItemsInSameLines(item).Except(lines));
        }
        if (!Obstacles.CanClear(lines)) return;

        // The refill after this clear plays the sound once, no matter how many items move.
        lines[0].playReplenishSound = "sc_chip_move";
        comboNum++;
        View?.ShowCombo(comboNum);
        ClearLines(lines);
    }

    internal void TouchItem(string key, EMOperate operate)
    {
        ItemCellData? item = Board.Find(key);
        RefusalReason refusal = GetRefusalReason(item);
        if (item is null || refusal != RefusalReason.None)
        {
            View?.HandleRefusedMove(key, refusal);
            return;
        }

        LogInputAndHideHint(key);
        bool isNextToSelected = _selected is not null && Board.GetNeighbors(_selected).Any(next => next == item);
        // The first touch of a swipe only selects a special item, so that the second one can swap it.
        bool canActivate = item.IsSpecialType && (_selected is not null || operate == EMOperate.Click);
        if (isNextToSelected) SwapIfValid(_selected!, item);
        else if (canActivate) ActivateTouchedItem(item);
        else Select(item);
    }

    private void Select(ItemCellData? item)
    {
        _selected = item;
        View?.SelectCellShow(item?.key);
    }

    private void ActivateTouchedItem(ItemCellData item)
    {
        Lock();
        ActivateOrFuseSpecialItem(item);
        Select(null);
    }

    private void SwapIfValid(ItemCellData one, ItemCellData other)
    {
        Lock();
        bool isPlain = !one.IsSpecialType && !other.IsSpecialType;
        bool isValid = !isPlain || WouldMakeLine(one, other, mustHitMonster: false);
        View?.ExChangeShow(one.key, other.key, isValid);
        if (!isValid)
        {
            Select(null);
            ScheduleBoardStep(FightUtil.slide + FightUtil.slideBack, UnlockAfterInvalidSwap);
            return;
        }

        Board.Swap(one, other);
        one.isClick = true;
        other.isClick = true;
        if (isPlain) View?.ReportFightEvent(EmFightEvent.Change_Ok);
        Select(null);

        Action clearSwapped = isPlain ? ClearAllLines : () => ActivateSwappedItems(one, other);
        ScheduleBoardStep(FightUtil.slide, clearSwapped);
    }

    private void UnlockAfterInvalidSwap()
    {
        if (gridType == EMGridType.Lock) Unlock();
    }

    /// <summary>
    /// Activates or fuses the special items of a swap. If a plain item makes a line, the line is cleared as well.
    /// </summary>
    private void ActivateSwappedItems(ItemCellData one, ItemCellData other)
    {
        if (one.IsSpecialType && other.IsSpecialType)
        {
            BeginClear();
            FuseSpecialItems(one, other);
            return;
        }

        ItemCellData special = one.IsSpecialType ? one : other;
        ItemCellData plain = one.IsSpecialType ? other : one;
        if (Board.IsInLine(plain)) ClearLines(Board.GetItemsInSameLines(plain));
        BeginClear();
        ActivateSpecialItems([special]);
    }

    private bool WouldMakeLine(ItemCellData one, ItemCellData other, bool mustHitMonster)
    {
        if (!one.IsNormChange || !other.IsNormChange || one.Kind == other.Kind) return false;

        // Swap the items to check the result, and then undo it.
        Board.Swap(one, other);
        bool makesLine = IsInLine(one, mustHitMonster) || IsInLine(other, mustHitMonster);
        Board.Swap(one, other);
        return makesLine;
    }

    private bool IsInLine(ItemCellData item, bool mustHitMonster)
    {
        if (!Board.IsInLine(item)) return false;
        return !mustHitMonster || Board.GetItemsInSameLines(item).Exists(part => Roles.isAtkMonster(part.column));
    }

    /// <summary>Gives the item the first color with which it isn't in a line.</summary>
    private void ReplaceColor(ItemCellData item)
    {
        ElementKind? oldKind = item.Kind;
        for (EMElementColor color = EMElementColor.Red; color <= EMElementColor.Blue; color++)
        {
            ElementKind newKind = Tables.GetItem(color);
            if (newKind == oldKind) continue;

            item.Recolor(newKind);
            if (!Board.IsInLine(item)) return;
        }
    }

    private void ClearLines(List<ItemCellData> items)
    {
        BeginClear();
        foreach (ItemCellData item in items) item.currActive = EMItemActive.Del;

        List<List<ItemCellData>> groups = GetConnectedGroups(items);
        ClearItems(EMEliminateType.Norm, [.. items], items[0].DelAllTime, () => FinishLineClear(groups));
    }

    /// <summary>Divides items into groups of the same kind that touch each other.</summary>
    private List<List<ItemCellData>> GetConnectedGroups(List<ItemCellData> items)
    {
        List<List<ItemCellData>> groups = [];
        foreach (ItemCellData item in items)
        {
            bool isInGroup = groups.Exists(group => group.Contains(item));
            if (isInGroup) continue;

            groups.Add(Board.GetConnectedItems(item, (first, next) => next.Kind == first.Kind && items.Contains(next)));
        }
        return groups;
    }

    private void FinishLineClear(List<List<ItemCellData>> groups)
    {
        foreach (List<ItemCellData> group in groups)
        {
            CreateSoldiers(group);
            CreateSpecialItem(group);
        }
        EndClear();
    }

    /// <summary>
    /// Creates a special item for a long or crossed line. It appears where the player made the move or, after a refill, at the
    /// start of the line.
    /// </summary>
    private void CreateSpecialItem(List<ItemCellData> group)
    {
        EMElementType type = GetSpecialItemType(group);
        if (type == EMElementType.None) return;

        List<ItemCellData> cleared = group.FindAll(item => item.currActive == EMItemActive.Del);
        ItemCellData? replaced = cleared.Find(item => item.isClick) ?? cleared.FirstOrDefault();
        if (replaced is not null) ReplaceWithSpecialItem(replaced, type);
    }

    private static EMElementType GetSpecialItemType(List<ItemCellData> group)
    {
        int rowLength = group.GroupBy(item => item.row).Max(row => row.Count());
        int columnLength = group.GroupBy(item => item.column).Max(column => column.Count());

        if (rowLength > 4 || columnLength > 4) return EMElementType.Element;
        if (rowLength >= 3 && columnLength >= 3) return EMElementType.Bomb;
        // The rocket flies across the line that created it.
        if (rowLength == 4) return EMElementType.RocketColumn;
        if (columnLength == 4) return EMElementType.RocketRow;
        return EMElementType.None;
    }
}
