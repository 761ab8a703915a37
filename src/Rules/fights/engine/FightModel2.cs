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

    internal override bool SettleBoard()
    {
        // Only the first board must not have ready lines. After a refill, they're cleared as a cascade.
        if (gridType == EMGridType.Exit)
            foreach (ItemCellData item in Board.Items)
                if (item.currType == EMElementType.Norm && Board.IsInLine(item)) ReplaceColor(item);
        return FindSwap() is not null
            || Board.Items.Exists(item => item.IsSpecialType && Board.GetNeighbors(item).Any(next => next.IsSpecialType));
    }

    protected override List<ItemCellData> FindHint() =>
        FindSwap() is (var one, var other) ? [one, other] : FindSpecialItem() is { } special ? [special] : [];

    /// <summary>Finds two adjacent items that make a line when they're swapped, preferably below a monster.</summary>
    internal (ItemCellData, ItemCellData)? FindSwap()
    {
        List<ItemCellData> plain = Board.Items.FindAll(item => item.currType == EMElementType.Norm);
        foreach (bool isUnderMonster in (bool[])[true, false])
        {
            foreach (ItemCellData item in plain)
            {
                if (isUnderMonster && !Roles.checkScope(item.column)) continue;
                foreach (ItemCellData next in Board.GetNeighbors(item))
                    if (WouldMakeLine(item, next, isUnderMonster)) return (item, next);
            }
        }
        return null;
    }

    protected override string GetColorWeights(FightEnterData data) => data.ModPro_2;

    protected override void OnItemDown(string key1, string key2)
    {
        // Otherwise, the first item might be swapped with one that was selected earlier, or be activated where it is.
        Select(null);
        Touch(key1, EMOperate.Slide);
        Touch(key2, EMOperate.Slide);
    }

    protected override void OnItemClick(string key) => Touch(key, EMOperate.Click);

    protected override Role? SelectTaunter(IEnumerable<Role> taunters) =>
        taunters.LastOrDefault() is { isDie: false } last ? last : null;

    protected override void OnRefilled() => ClearAllLines();

    /// <summary>Clears all lines on the board, unless covers protect all of their items.</summary>
    private void ClearAllLines()
    {
        List<ItemCellData> lines = [];
        foreach (ItemCellData item in Board.Items)
            if (item.currType == EMElementType.Norm && Board.IsInLine(item)) lines.AddRange(Board.GetLines(item).Except(lines));
        if (!Obstacles.CanClear(lines)) return;
        lines[0].playReplenishSound = "sc_chip_move";
        comboNum++;
        View?.Combo(comboNum);
        ClearLines(lines);
    }

    internal void Touch(string key, EMOperate operate)
    {
        ItemCellData? item = Board.Find(key);
        int refusal = item is null ? 5
            : gridType != EMGridType.Select ? 1
            : item.currActive == EMItemActive.Del ? 2
            : item.currType == EMElementType.None ? 3
            : !item.IsSpecialType && !item.IsNormChange ? 4
            : 0;
        if (refusal != 0)
        {
            Refuse(key, refusal);
            return;
        }

        AcceptInput(key);
        bool isNeighbor = _selected is not null && Board.GetNeighbors(_selected).Any(next => next == item);
        if (isNeighbor) Swap(_selected!, item!);
        else if (item!.IsSpecialType && (_selected is not null || operate == EMOperate.Click)) ActivateTouched(item);
        else Select(item);
    }

    private void Select(ItemCellData? item)
    {
        _selected = item;
        View?.SelectCellShow(item?.key);
    }

    private void ActivateTouched(ItemCellData item)
    {
        Lock();
        ActivateOrFuse(item);
        Select(null);
    }

    private void Swap(ItemCellData one, ItemCellData other)
    {
        Lock();
        bool isPlain = !one.IsSpecialType && !other.IsSpecialType;
        if (isPlain && !WouldMakeLine(one, other, isUnderMonster: false))
        {
            View?.ExChangeShow(one.key, other.key, false);
            Select(null);
            ScheduleOnBoard(FightUtil.slide + FightUtil.slideBack, () =>
            {
                if (gridType == EMGridType.Lock) Unlock();
            });
            return;
        }

        View?.ExChangeShow(one.key, other.key, true);
        Board.Swap(one, other);
        one.isClick = other.isClick = true;
        if (isPlain) View?.FightEvent(EmFightEvent.Change_Ok);
        Select(null);
        ScheduleOnBoard(FightUtil.slide, () =>
        {
            if (isPlain)
            {
                ClearAllLines();
            }
            else if (one.IsSpecialType && other.IsSpecialType)
            {
                BeginClear();
                Fuse(one, other);
            }
            else
            {
                (ItemCellData special, ItemCellData plain) = one.IsSpecialType ? (one, other) : (other, one);
                if (Board.IsInLine(plain)) ClearLines(Board.GetLines(plain));
                BeginClear();
                ActivateSpecials([special]);
            }
        });
    }

    private bool WouldMakeLine(ItemCellData one, ItemCellData other, bool isUnderMonster)
    {
        if (!one.IsNormChange || !other.IsNormChange || one.Kind == other.Kind) return false;
        Board.Swap(one, other);
        bool makes = Makes(one) || Makes(other);
        Board.Swap(one, other);
        return makes;

        bool Makes(ItemCellData item) => Board.IsInLine(item)
            && (!isUnderMonster || Board.GetLines(item).Exists(part => Roles.isAtkMonster(part.column)));
    }

    private void ReplaceColor(ItemCellData item)
    {
        ElementKind? old = item.Kind;
        for (EMElementColor color = EMElementColor.Red; color <= EMElementColor.Blue; color++)
        {
            if (Tables.GetItem(color) == old) continue;
            item.Recolor(Tables.GetItem(color));
            if (!Board.IsInLine(item)) return;
        }
    }

    private void ClearLines(List<ItemCellData> items)
    {
        BeginClear();
        foreach (ItemCellData item in items) item.currActive = EMItemActive.Del;
        List<List<ItemCellData>> groups = [];
        foreach (ItemCellData item in items)
        {
            if (groups.Exists(group => group.Contains(item))) continue;
            groups.Add(Board.GetGroup(item, (first, next) => next.Kind == first.Kind && items.Contains(next)));
        }
        ClearItems(EMEliminateType.Norm, [.. items], items[0].DelAllTime, () =>
        {
            foreach (List<ItemCellData> group in groups)
            {
                CreateSoldiers(group);
                CreateSpecialItem(group);
            }
            EndClear();
        });
    }

    /// <summary>
    /// Creates a special item for a long or crossed line, where the player made the move or else at the start of the line.
    /// </summary>
    private void CreateSpecialItem(List<ItemCellData> group)
    {
        int inRow = group.GroupBy(item => item.row).Max(row => row.Count());
        int inColumn = group.GroupBy(item => item.column).Max(column => column.Count());
        EMElementType type = inRow > 4 || inColumn > 4 ? EMElementType.Element
            : inRow >= 3 && inColumn >= 3 ? EMElementType.Bomb
            : inRow == 4 ? EMElementType.RocketColumn
            : inColumn == 4 ? EMElementType.RocketRow
            : EMElementType.None;
        if (type == EMElementType.None) return;
        List<ItemCellData> cleared = group.FindAll(item => item.currActive == EMItemActive.Del);
        if ((cleared.Find(item => item.isClick) ?? cleared.FirstOrDefault()) is { } place) ReplaceWithSpecial(place, type);
    }
}
