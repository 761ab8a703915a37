namespace VelkGame;

// Clears items, activates special items and refills the board.
public abstract partial class FightModelBase
{
    private const float FusionFlightSeconds = 0.3f;
    private const double RefillDelay = 0.2;

    private BoardFiller _filler = null!;
    private int _activeClears;
    private int _pendingBoardSteps;
    private bool _isRefillPending;

    /// <summary>Whether all effects of earlier moves on the board have ended.</summary>
    private bool IsBoardIdle => _pendingBoardSteps == 0 && !_isRefillPending;

    /// <summary>Recolors lines on the first board. Otherwise, they'd be cleared before the player's first move.</summary>
    internal virtual void RecolorLinesOnFirstBoard() { }

    internal abstract bool HasPossibleMove();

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

    /// <summary>Schedules a later step of a clear or refill. The round can't end before that step.</summary>
    protected void ScheduleBoardStep(double seconds, Action step)
    {
        _pendingBoardSteps++;
        Clock.After(seconds, () =>
        {
            step();
            _pendingBoardSteps--;
        });
    }

    /// <summary>
    /// Hits the obstacles in and around a clear, shows the clear, and calls <paramref name="onCleared"/> after a delay.
    /// </summary>
    protected void ClearItems(EMEliminateType type, List<ItemCellData> items, float delay, Action onCleared)
    {
        TotalClears++;
        Obstacles.HitObstacles(type, items);
        View?.ToNormDelShow(GetSnapshots(items));
        ScheduleBoardStep(delay, onCleared);
    }

    /// <summary>Returns the duration of a clear that starts with this item, in seconds.</summary>
    protected virtual float GetClearTime(ItemCellData first) => first.DelAllTime;

    /// <summary>Activates a special item. If it touches another one, the two fuse.</summary>
    protected void ActivateOrFuseSpecialItem(ItemCellData item)
    {
        View?.ReportFightEvent(EmFightEvent.Special_Click_OK);
        BeginClear();
        item.isClick = true;

        ItemCellData? partner = FindFusionPartner(item);
        if (partner is null) ActivateSpecialItems([item]);
        else FuseSpecialItems(item, partner);
    }

    /// <summary>Activates special items, and then all other special items that they hit.</summary>
    /// <param name="fusedItems">Items of a fusion to clear at the same time; null if nothing was fused.</param>
    protected void ActivateSpecialItems(List<ItemCellData> specials, List<ItemCellData>? fusedItems = null)
    {
        View?.ToSpecialShow([.. specials.Select(item => new SpecialItemEvent(item.GetSnapshot(), GetBeamTargets(item)))]);
        float clearTime = GetClearTime(specials[0]);
        float showTime = specials.Max(item => item.config!.ShowTime);
        ScheduleBoardStep(showTime, () => ClearSpecialItemAreas(specials, fusedItems, clearTime));
    }

    /// <summary>Fuses two special items: shows the effect of the fusion, and then clears its area.</summary>
    protected void FuseSpecialItems(ItemCellData click, ItemCellData partner)
    {
        EMFuseType type = SpecialAreas.GetFuseType(click.currType, partner.currType);
        bool isConversion = type is EMFuseType.Bomb_Element or EMFuseType.Rocket_Element;
        float effectTime = SpecialAreas.GetFuseSpecialShowTime(type);
        float clearTime = GetClearTime(click);
        List<ItemCellData> area = isConversion ? ConvertItemsOfOrbColor(click, partner) : GetFusionArea(click, type);

        View?.ToFuseShow(new FusionEvent(
            click.GetSnapshot(),
            partner.GetSnapshot(),
            type,
            Target: click.localPos,
            FlySeconds: FusionFlightSeconds,
            EffectSeconds: effectTime,
            Area: GetSnapshots(area)));
        ScheduleBoardStep(FusionFlightSeconds + effectTime, ClearFusionArea);

        void ClearFusionArea()
        {
            List<ItemCellData> cleared = [];
            List<ItemCellData> chain = [];
            foreach (ItemCellData item in area)
            {
                bool isFused = item == click || item == partner;
                AddToClearedOrChain(item, isSource: isFused, cleared, chain);
            }
            // The fused items are used up and no longer count as special items.
            click.currType = EMElementType.Norm;
            partner.currType = EMElementType.Norm;

            if (isConversion && chain.Count > 0) ActivateSpecialItems(chain, fusedItems: cleared);
            else ClearItems(EMEliminateType.SpecialFuse, cleared, clearTime, () => FinishSpecialClear(cleared, chain));
        }
    }

    internal ItemCellData? FindFuseItem() => Board.Items.Find(item => item.isShowNearSpecial);

    internal ItemCellData? FindSpecialItem() => Board.Items.Find(item => item.IsSpecialType);

    /// <summary>Replaces a cleared item with a special one of the same color. Items without a color stay as they are.</summary>
    protected void ReplaceWithSpecialItem(ItemCellData item, EMElementType type)
    {
        if (item.currColor != EMElementColor.None) item.SetKind(Tables.GetItem(item.currColor, type));
    }

    /// <summary>Runs after each refill, once the new items are in place.</summary>
    protected virtual void OnRefilled() { }

    /// <summary>Clears all items that the special items hit and, after a fusion, the fused items.</summary>
    private void ClearSpecialItemAreas(List<ItemCellData> specials, List<ItemCellData>? fusedItems, float clearTime)
    {
        List<ItemCellData> cleared = [];
        List<ItemCellData> chain = [];
        foreach (ItemCellData special in specials)
        {
            foreach (ItemCellData item in GetAffectedItems(special))
            {
                // Special items that are activated together don't clear each other.
                bool isSource = item == special;
                if (!isSource && specials.Contains(item)) continue;

                AddToClearedOrChain(item, isSource, cleared, chain);
            }
        }
        if (fusedItems is not null) cleared.AddRange(fusedItems.Except(cleared));

        ClearItems(EMEliminateType.Special, cleared, clearTime, () => FinishSpecialClear(cleared, chain));
    }

    /// <summary>Sends a soldier for each cleared item, and activates the special items that were hit by the clear.</summary>
    private void FinishSpecialClear(List<ItemCellData> cleared, List<ItemCellData> chain)
    {
        CreateSoldiers(cleared);
        if (chain.Count > 0) ActivateSpecialItems(chain);
        else EndClear();
    }

    /// <summary>
    /// Adds an item to the list of cleared items. A special item that was hit by another one is added to the chain instead, so
    /// that it's activated next.
    /// </summary>
    private static void AddToClearedOrChain(
        ItemCellData item, bool isSource, List<ItemCellData> cleared, List<ItemCellData> chain)
    {
        if (item.currActive == EMItemActive.Del || item.currType is EMElementType.None or EMElementType.Null) return;

        bool mustActivate = item.IsSpecialType && !isSource;
        if (mustActivate)
        {
            if (!chain.Contains(item)) chain.Add(item);
        }
        else
        {
            item.currActive = EMItemActive.Del;
            cleared.Add(item);
        }
    }

    private List<ItemCellData> GetAffectedItems(ItemCellData special)
    {
        if (special.currType == EMElementType.Element) return GetItemsOfSameColor(special);

        return Board.Items.FindAll(item =>
            item.currType != EMElementType.None
            && SpecialAreas.CanReach(special.currType, item.row - special.row, item.column - special.column));
    }

    private List<ItemCellData> GetFusionArea(ItemCellData center, EMFuseType type) => Board.Items.FindAll(item =>
        item.currType != EMElementType.None
        && SpecialAreas.CanReach(type, item.row - center.row, item.column - center.column));

    private List<ItemCellData> GetItemsOfSameColor(ItemCellData orb) => Board.Items.FindAll(item =>
        item.currColor == orb.currColor && (item.currType == EMElementType.Norm || item.IsSpecialType));

    /// <summary>Returns the squares to which an orb sends a beam. Other special items have no beams.</summary>
    private string[] GetBeamTargets(ItemCellData special) =>
        special.currType == EMElementType.Element ? [.. GetItemsOfSameColor(special).Select(item => item.key)] : [];

    /// <summary>
    /// Turns all items of an orb's color into bombs or rockets, depending on what the orb was fused with. Returns the items to
    /// clear.
    /// </summary>
    private List<ItemCellData> ConvertItemsOfOrbColor(ItemCellData click, ItemCellData partner)
    {
        bool isOrbFirst = click.currType == EMElementType.Element;
        ItemCellData orb = isOrbFirst ? click : partner;
        ItemCellData other = isOrbFirst ? partner : click;
        bool isBomb = other.currType == EMElementType.Bomb;

        List<ItemCellData> area = GetItemsOfSameColor(orb);
        foreach (ItemCellData item in area)
        {
            if (item == orb || item == other) continue;

            item.currType = isBomb ? EMElementType.Bomb : GetRocketType(item);
        }
        if (!area.Contains(other)) area.Add(other);
        return area;
    }

    /// <summary>Returns a rocket that points along the item's row or column, whichever has more items of the same kind.</summary>
    protected EMElementType GetRocketType(ItemCellData item)
    {
        (int inRow, int inColumn) = Board.CountSameKindInRowAndColumn(item);
        return inColumn >= inRow ? EMElementType.RocketColumn : EMElementType.RocketRow;
    }

    private void StartRefill()
    {
        _isRefillPending = false;
        Obstacles.CountDownObstaclesBeforeRefill();
        ScheduleBoardStep(RefillDelay, AddNewItems);
    }

    private void AddNewItems()
    {
        _filler.Refill();
        View?.UpdateItems(GetSnapshots(Board.Items));
        // The view has received the movements and sounds of this refill, so they mustn't be shown again.
        foreach (ItemCellData item in Board.Items)
        {
            item.movePos = null;
            item.playReplenishSound = "";
        }
        ScheduleBoardStep(ItemCellData.createItemTime, FinishRefill);
    }

    private void FinishRefill()
    {
        // An obstacle that has spread may block the last possible move.
        bool hasSpread = Obstacles.CountDownObstaclesAfterRefill();
        if (hasSpread) _filler.EnsurePossibleMove();

        CheckNearSpecialItems();
        OnRefilled();
    }

    /// <summary>Marks the best pair to fuse in each group of touching special items.</summary>
    private void CheckNearSpecialItems()
    {
        foreach (ItemCellData item in Board.Items) item.isShowNearSpecial = false;

        HashSet<ItemCellData> seen = [];
        foreach (ItemCellData item in Board.Items)
        {
            if (!item.IsSpecialType || seen.Contains(item)) continue;

            List<ItemCellData> group = Board.GetConnectedItems(item, static (_, next) => next.IsSpecialType);
            seen.UnionWith(group);
            if (group.Count < 2) continue;

            // The cost ranks special items: orbs come first, then bombs, then rockets.
            ItemCellData best = group.MaxBy(special => special.config!.Cost)!;
            best.isShowNearSpecial = true;
            FindFusionPartner(best)!.isShowNearSpecial = true;
        }
        View?.UpdateNearSpecialShow(GetSnapshots(Board.Items));
    }

    private ItemCellData? FindFusionPartner(ItemCellData special) =>
        Board.GetNeighbors(special).Where(next => next.IsSpecialType).MaxBy(next => next.config!.Cost);
}
