namespace VelkGame;

// Clears, special items and refills.
public abstract partial class FightModelBase
{
    private const float FlySeconds = 0.3f;

    private BoardFill _fill = null!;
    private int _clears;
    private int _boardSteps;
    private bool _refillOwed;

    /// <summary>Whether all effects of earlier moves on the board have ended.</summary>
    private bool IsBoardQuiet => _boardSteps == 0 && !_refillOwed;

    /// <summary>
    /// Returns whether there's a possible move. Ready lines are removed from the first board before it's checked.
    /// </summary>
    internal abstract bool SettleBoard();

    /// <summary>Registers a new clear. The board is refilled once all clears have ended.</summary>
    protected void BeginClear()
    {
        _clears++;
        _isBoutPlayed = true;
    }

    protected void EndClear()
    {
        _clears--;
        _refillOwed = true;
    }

    /// <summary>Schedules a later step of a clear or refill. The round doesn't end before it.</summary>
    protected void ThenOnBoard(double seconds, Action step)
    {
        _boardSteps++;
        Clock.After(seconds, () =>
        {
            step();
            _boardSteps--;
        });
    }

    /// <summary>Applies a clear to the obstacles, shows it, and continues after a delay.</summary>
    protected void ClearItems(EMEliminateType type, List<ItemCellData> items, float wait, Action then)
    {
        TotalClears++;
        Obstacles.AfterClear(type, items);
        View?.ToNormDelShow(Show(items));
        ThenOnBoard(wait, then);
    }

    /// <summary>Returns how long a clear takes that starts with this item, in seconds.</summary>
    protected virtual float ClearTime(ItemCellData first) => first.DelAllTime;

    /// <summary>Activates a special item. If it touches another one, the two fuse.</summary>
    protected void SetOff(ItemCellData item)
    {
        View?.FightEvent(EmFightEvent.Special_Click_OK);
        BeginClear();
        item.isClick = true;
        List<ItemCellData> partners = Board.GetNeighbors(item).Where(next => next.IsSpecialType);
        if (partners.Count == 0) GoOff([item]);
        else Fuse(item, partners.MaxBy(next => next.config!.Cost)!);
    }

    /// <summary>Activates special items, and then those that they hit.</summary>
    protected void GoOff(List<ItemCellData> specials, List<ItemCellData>? fused = null)
    {
        View?.ToSpecialShow([.. specials.Select(item => new SpecialItemEvent(item.Show(), BeamsOf(item)))]);
        float wait = ClearTime(specials[0]);
        ThenOnBoard(specials.Max(item => item.config!.ShowTime), () =>
        {
            List<ItemCellData> cleared = [];
            List<ItemCellData> chain = [];
            foreach (ItemCellData special in specials)
            {
                foreach (ItemCellData item in AreaOf(special))
                {
                    // Skip other items that are activated at the same time: each clears itself.
                    if (item == special || !specials.Contains(item)) Reach(item, item == special, cleared, chain);
                }
            }
            if (fused is not null) cleared.AddRange(fused.Except(cleared));
            ClearItems(EMEliminateType.Special, cleared, wait, () => GoOn(cleared, chain));
        });
    }

    protected void Fuse(ItemCellData click, ItemCellData partner)
    {
        EMFuseType type = SpecialAreas.GetFuseType(click.currType, partner.currType);
        float effect = SpecialAreas.GetFuseSpecialShowTime(type);
        float wait = ClearTime(click);
        bool isConverting = type is EMFuseType.Bomb_Element or EMFuseType.Rocket_Element;
        List<ItemCellData> area = isConverting
            ? Convert(click, partner)
            : Board.Items.FindAll(item =>
                item.currType != EMElementType.None
                && SpecialAreas.Reaches(type, item.row - click.row, item.column - click.column));
        View?.ToFuseShow(new(click.Show(), partner.Show(), type, click.localPos, FlySeconds, effect, Show(area)));
        ThenOnBoard(FlySeconds + effect, () =>
        {
            List<ItemCellData> cleared = [];
            List<ItemCellData> chain = [];
            foreach (ItemCellData item in area) Reach(item, item == click || item == partner, cleared, chain);
            click.currType = partner.currType = EMElementType.Norm;
            if (isConverting && chain.Count > 0) GoOff(chain, cleared);
            else ClearItems(EMEliminateType.SpecialFuse, cleared, wait, () => GoOn(cleared, chain));
        });
    }

    internal ItemCellData? FindFuseItem() => Board.Items.Find(item => item.isShowNearSpecial);

    internal ItemCellData? FindSpecialItem() => Board.Items.Find(item => item.IsSpecialType);

    /// <summary>Replaces a cleared item with a special one of the same color. Items without a color stay as they are.</summary>
    protected void MakeSpecial(ItemCellData item, EMElementType type)
    {
        if (item.currColor != EMElementColor.None) item.Dress(Tables.Item(item.currColor, type));
    }

    /// <summary>Runs after each refill, once the new items are in place.</summary>
    protected virtual void AfterRefill() { }

    private void GoOn(List<ItemCellData> cleared, List<ItemCellData> chain)
    {
        CreateSoldiers(cleared);
        if (chain.Count > 0) GoOff(chain);
        else EndClear();
    }

    private static void Reach(ItemCellData item, bool isCause, List<ItemCellData> cleared, List<ItemCellData> chain)
    {
        if (item.currActive == EMItemActive.Del || item.currType is EMElementType.None or EMElementType.Null) return;
        if (item.IsSpecialType && !isCause)
        {
            if (!chain.Contains(item)) chain.Add(item);
            return;
        }
        item.currActive = EMItemActive.Del;
        cleared.Add(item);
    }

    private List<ItemCellData> AreaOf(ItemCellData special) => special.currType == EMElementType.Element
        ? ColorSet(special)
        : Board.Items.FindAll(item =>
            item.currType != EMElementType.None
            && SpecialAreas.Reaches(special.currType, item.row - special.row, item.column - special.column));

    private List<ItemCellData> ColorSet(ItemCellData element) => Board.Items.FindAll(item =>
        item.currColor == element.currColor && (item.currType == EMElementType.Norm || item.IsSpecialType));

    private string[] BeamsOf(ItemCellData special) =>
        special.currType == EMElementType.Element ? [.. ColorSet(special).Select(item => item.key)] : [];

    /// <summary>
    /// Turns all items of a color into bombs or rockets, for the fusion of an Element with one of those. Returns the items to
    /// clear.
    /// </summary>
    private List<ItemCellData> Convert(ItemCellData click, ItemCellData partner)
    {
        (ItemCellData element, ItemCellData other) =
            click.currType == EMElementType.Element ? (click, partner) : (partner, click);
        List<ItemCellData> area = ColorSet(element);
        foreach (ItemCellData item in area)
            if (item != element && item != other)
                item.currType = other.currType == EMElementType.Bomb ? EMElementType.Bomb : RocketFor(item);
        if (!area.Contains(other)) area.Add(other);
        return area;
    }

    /// <summary>Returns a rocket that points along the item's row or column, whichever has more items of the same kind.</summary>
    protected EMElementType RocketFor(ItemCellData item)
    {
        (int inRow, int inColumn) = Board.CountKind(item);
        return inColumn >= inRow ? EMElementType.RocketColumn : EMElementType.RocketRow;
    }

    private void Refill()
    {
        _refillOwed = false;
        Obstacles.BeforeRefill();
        ThenOnBoard(0.2, () =>
        {
            _fill.Refill();
            View?.UpdateItems(Show(Board.Items));
            foreach (ItemCellData item in Board.Items) (item.movePos, item.playReplenishSound) = (null, "");
            ThenOnBoard(ItemCellData.createItemTime, () =>
            {
                if (Obstacles.AfterRefill()) _fill.OfferMove();
                CheckNearSpecialItems();
                AfterRefill();
            });
        });
    }

    /// <summary>Marks the best pair to fuse in each group of touching special items.</summary>
    private void CheckNearSpecialItems()
    {
        foreach (ItemCellData item in Board.Items) item.isShowNearSpecial = false;
        HashSet<ItemCellData> seen = [];
        foreach (ItemCellData item in Board.Items)
        {
            if (!item.IsSpecialType || seen.Contains(item)) continue;
            List<ItemCellData> set = Board.Group(item, static (_, next) => next.IsSpecialType);
            seen.UnionWith(set);
            if (set.Count < 2) continue;
            ItemCellData best = set.MaxBy(special => special.config!.Cost)!;
            ItemCellData partner = Board.GetNeighbors(best).Where(next => next.IsSpecialType).MaxBy(next => next.config!.Cost)!;
            best.isShowNearSpecial = partner.isShowNearSpecial = true;
        }
        View?.UpdateNearSpecialShow(Show(Board.Items));
    }
}
