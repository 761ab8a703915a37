namespace VelkGame;

// Clears, special items and refills.
public abstract partial class FightModelBase
{
    private const float FusionFlightSeconds = 0.3f;

    private BoardFiller _filler = null!;
    private int _activeClears;
    private int _pendingBoardSteps;
    private bool _isRefillPending;

    /// <summary>Whether all effects of earlier moves on the board have ended.</summary>
    private bool IsBoardIdle => _pendingBoardSteps == 0 && !_isRefillPending;

    /// <summary>
    /// Returns whether there's a possible move. Ready lines are removed from the first board before it's checked.
    /// </summary>
    internal abstract bool SettleBoard();

    /// <summary>Registers a new clear. The board is refilled once all clears have ended.</summary>
    protected void BeginClear()
    {
        _activeClears++;
        _hasCleared = true;
    }

    protected void EndClear()
    {
        _activeClears--;
        _isRefillPending = true;
    }

    /// <summary>Schedules a later step of a clear or refill. The round doesn't end before it.</summary>
    protected void ScheduleOnBoard(double seconds, Action step)
    {
        _pendingBoardSteps++;
        Clock.After(seconds, () =>
        {
            step();
            _pendingBoardSteps--;
        });
    }

    /// <summary>Applies a clear to the obstacles, shows it, and continues after a delay.</summary>
    protected void ClearItems(EMEliminateType type, List<ItemCellData> items, float delay, Action onCleared)
    {
        TotalClears++;
        Obstacles.HitObstacles(type, items);
        View?.ToNormDelShow(GetSnapshots(items));
        ScheduleOnBoard(delay, onCleared);
    }

    /// <summary>Returns how long a clear takes that starts with this item, in seconds.</summary>
    protected virtual float GetClearTime(ItemCellData first) => first.DelAllTime;

    /// <summary>Activates a special item. If it touches another one, the two fuse.</summary>
    protected void ActivateOrFuse(ItemCellData item)
    {
        View?.FightEvent(EmFightEvent.Special_Click_OK);
        BeginClear();
        item.isClick = true;
        List<ItemCellData> partners = Board.GetNeighbors(item).Where(next => next.IsSpecialType);
        if (partners.Count == 0) ActivateSpecials([item]);
        else Fuse(item, partners.MaxBy(next => next.config!.Cost)!);
    }

    /// <summary>Activates special items, and then those that they hit.</summary>
    protected void ActivateSpecials(List<ItemCellData> specials, List<ItemCellData>? fusedItems = null)
    {
        View?.ToSpecialShow([.. specials.Select(item => new SpecialItemEvent(item.GetSnapshot(), GetBeamTargets(item)))]);
        float wait = GetClearTime(specials[0]);
        ScheduleOnBoard(specials.Max(item => item.config!.ShowTime), () =>
        {
            List<ItemCellData> cleared = [];
            List<ItemCellData> chain = [];
            foreach (ItemCellData special in specials)
            {
                foreach (ItemCellData item in GetArea(special))
                {
                    // Skip other items that are activated at the same time: each clears itself.
                    if (item == special || !specials.Contains(item)) HitItem(item, item == special, cleared, chain);
                }
            }
            if (fusedItems is not null) cleared.AddRange(fusedItems.Except(cleared));
            ClearItems(EMEliminateType.Special, cleared, wait, () => FinishSpecialClear(cleared, chain));
        });
    }

    protected void Fuse(ItemCellData click, ItemCellData partner)
    {
        EMFuseType type = SpecialAreas.GetFuseType(click.currType, partner.currType);
        float effect = SpecialAreas.GetFuseSpecialShowTime(type);
        float wait = GetClearTime(click);
        bool isConverting = type is EMFuseType.Bomb_Element or EMFuseType.Rocket_Element;
        List<ItemCellData> area = isConverting
            ? ConvertToSpecials(click, partner)
            : Board.Items.FindAll(item =>
                item.currType != EMElementType.None
                && SpecialAreas.Reaches(type, item.row - click.row, item.column - click.column));
        View?.ToFuseShow(new(click.GetSnapshot(), partner.GetSnapshot(), type, click.localPos, FusionFlightSeconds, effect, GetSnapshots(area)));
        ScheduleOnBoard(FusionFlightSeconds + effect, () =>
        {
            List<ItemCellData> cleared = [];
            List<ItemCellData> chain = [];
            foreach (ItemCellData item in area) HitItem(item, item == click || item == partner, cleared, chain);
            click.currType = partner.currType = EMElementType.Norm;
            if (isConverting && chain.Count > 0) ActivateSpecials(chain, cleared);
            else ClearItems(EMEliminateType.SpecialFuse, cleared, wait, () => FinishSpecialClear(cleared, chain));
        });
    }

    internal ItemCellData? FindFuseItem() => Board.Items.Find(item => item.isShowNearSpecial);

    internal ItemCellData? FindSpecialItem() => Board.Items.Find(item => item.IsSpecialType);

    /// <summary>Replaces a cleared item with a special one of the same color. Items without a color stay as they are.</summary>
    protected void ReplaceWithSpecial(ItemCellData item, EMElementType type)
    {
        if (item.currColor != EMElementColor.None) item.SetKind(Tables.GetItem(item.currColor, type));
    }

    /// <summary>Runs after each refill, once the new items are in place.</summary>
    protected virtual void OnRefilled() { }

    private void FinishSpecialClear(List<ItemCellData> cleared, List<ItemCellData> chain)
    {
        CreateSoldiers(cleared);
        if (chain.Count > 0) ActivateSpecials(chain);
        else EndClear();
    }

    private static void HitItem(ItemCellData item, bool isSource, List<ItemCellData> cleared, List<ItemCellData> chain)
    {
        if (item.currActive == EMItemActive.Del || item.currType is EMElementType.None or EMElementType.Null) return;
        if (item.IsSpecialType && !isSource)
        {
            if (!chain.Contains(item)) chain.Add(item);
            return;
        }
        item.currActive = EMItemActive.Del;
        cleared.Add(item);
    }

    private List<ItemCellData> GetArea(ItemCellData special) => special.currType == EMElementType.Element
        ? GetItemsOfSameColor(special)
        : Board.Items.FindAll(item =>
            item.currType != EMElementType.None
            && SpecialAreas.Reaches(special.currType, item.row - special.row, item.column - special.column));

    private List<ItemCellData> GetItemsOfSameColor(ItemCellData element) => Board.Items.FindAll(item =>
        item.currColor == element.currColor && (item.currType == EMElementType.Norm || item.IsSpecialType));

    private string[] GetBeamTargets(ItemCellData special) =>
        special.currType == EMElementType.Element ? [.. GetItemsOfSameColor(special).Select(item => item.key)] : [];

    /// <summary>
    /// Turns all items of a color into bombs or rockets, for the fusion of an Element with one of those. Returns the items to
    /// clear.
    /// </summary>
    private List<ItemCellData> ConvertToSpecials(ItemCellData click, ItemCellData partner)
    {
        (ItemCellData element, ItemCellData other) =
            click.currType == EMElementType.Element ? (click, partner) : (partner, click);
        List<ItemCellData> area = GetItemsOfSameColor(element);
        foreach (ItemCellData item in area)
            if (item != element && item != other)
                item.currType = other.currType == EMElementType.Bomb ? EMElementType.Bomb : GetRocketType(item);
        if (!area.Contains(other)) area.Add(other);
        return area;
    }

    /// <summary>Returns a rocket that points along the item's row or column, whichever has more items of the same kind.</summary>
    protected EMElementType GetRocketType(ItemCellData item)
    {
        (int inRow, int inColumn) = Board.CountSameKind(item);
        return inColumn >= inRow ? EMElementType.RocketColumn : EMElementType.RocketRow;
    }

    private void Refill()
    {
        _isRefillPending = false;
        Obstacles.CountDownBeforeRefill();
        ScheduleOnBoard(0.2, () =>
        {
            _filler.Refill();
            View?.UpdateItems(GetSnapshots(Board.Items));
            foreach (ItemCellData item in Board.Items) (item.movePos, item.playReplenishSound) = (null, "");
            ScheduleOnBoard(ItemCellData.createItemTime, () =>
            {
                if (Obstacles.CountDownAfterRefill()) _filler.EnsurePossibleMove();
                CheckNearSpecialItems();
                OnRefilled();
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
            List<ItemCellData> set = Board.GetGroup(item, static (_, next) => next.IsSpecialType);
            seen.UnionWith(set);
            if (set.Count < 2) continue;
            ItemCellData best = set.MaxBy(special => special.config!.Cost)!;
            ItemCellData partner = Board.GetNeighbors(best).Where(next => next.IsSpecialType).MaxBy(next => next.config!.Cost)!;
            best.isShowNearSpecial = partner.isShowNearSpecial = true;
        }
        View?.UpdateNearSpecialShow(GetSnapshots(Board.Items));
    }
}
