namespace VelkGame;

/// <summary>
/// Rules for obstacles and covers: what hits them, when they break, and what happens when their countdown ends.
/// </summary>
public sealed class ObstacleRules(FightModelBase fight)
{
    private const int HitByAnyColor = 1;
    private const int HitBySpecialItems = 7;

    /// <summary>
    /// Applies a clear to the obstacles in and around it. Items that stay on the board, because they didn't break or only lost
    /// their cover, are removed from the list.
    /// </summary>
    public void HitObstacles(EMEliminateType clear, List<ItemCellData> cleared)
    {
        List<ItemCellData> obstacles = fight.Board.Items.FindAll(item => item.ClearCounts >= 1);
        if (obstacles.Count == 0) return;
        List<ItemCellData> hit = obstacles.FindAll(item => IsHit(item, clear, cleared));
        foreach (ItemCellData item in hit) item.ClearCounts--;

        List<ItemCellData> broken = [];
        foreach (ItemCellData item in obstacles)
        {
            bool stays = item.ClearCounts >= 1 || item.IsCoexist;
            if (cleared.Remove(item) && stays) item.KeepOnBoard();
            if (item.ClearCounts >= 1) continue;
            broken.Add(item);
            if (stays) continue;
            item.currActive = EMItemActive.Del;
            if (item.Obstacle!.BoutEffect == 1) RestartSpreading(item);
        }
        ShowBroken(broken);
        foreach (ItemCellData item in broken) item.RemoveCover();
        // Show them now, because there may be no refill.
        List<ItemCellData> left = hit.FindAll(item => item.currActive != EMItemActive.Del);
        if (left.Count > 0) fight.View?.UpdateItems(FightModelBase.GetSnapshots(left));
    }

    /// <summary>
    /// Returns whether clearing these lines would have an effect. All of their items may have covers that lines can't break.
    /// </summary>
    public bool CanClear(List<ItemCellData> lines) =>
        lines.Exists(item => item.ClearCounts < 1 || IsHit(item, EMEliminateType.Norm, lines));

    /// <summary>Counts down obstacles that disappear or send a soldier.</summary>
    public void CountDownBeforeRefill()
    {
        List<ItemCellData> gone = [];
        foreach (ItemCellData item in fight.Board.Items)
        {
            if (item.ClearCounts < 1 || item.CurrBoutCounts < 1 || !item.Obstacle!.CountsBeforeRefill) continue;
            bool isTroop = item.Obstacle.BoutEffect == 3;
            if (item.Obstacle.BoutEffect != 2 && !(isTroop && IsFreeAbove(item))) continue;
            if (--item.CurrBoutCounts > 0) continue;
            if (isTroop) fight.CreateSpecialSoldier(item);
            item.currActive = EMItemActive.Del;
            gone.Add(item);
        }
        ShowBroken(gone);
    }

    /// <summary>Counts down obstacles that spread. Returns whether any did.</summary>
    public bool CountDownAfterRefill()
    {
        List<ItemCellData> counting = fight.Board.Items.FindAll(item =>
            item.ClearCounts > 0 && item.CurrBoutCounts > 0 && !item.Obstacle!.CountsBeforeRefill);
        if (counting.Count == 0) return false;
        bool spread = false;
        HashSet<ItemCellData> counted = [];
        foreach (ItemCellData item in counting)
        {
            if (counted.Contains(item)) continue;
            List<ItemCellData> group = fight.Board.GetObstacleGroup(item);
            foreach (ItemCellData member in group)
                if (counted.Add(member)) member.CurrBoutCounts--;
            if (item.Obstacle!.BoutEffect == 1 && group[0].CurrBoutCounts <= 0) spread |= TrySpread(group);
        }
        foreach (ItemCellData item in counting)
            if (item.CurrBoutCounts < 1) item.CurrBoutCounts = item.Obstacle!.Countdown;
        fight.View?.UpdateItems(FightModelBase.GetSnapshots(fight.Board.Items));
        return spread;
    }

    private bool IsHit(ItemCellData item, EMEliminateType clear, List<ItemCellData> cleared)
    {
        int by = item.Obstacle!.HitBy;
        if (by is < HitByAnyColor or > HitBySpecialItems) return false;
        if (clear != EMEliminateType.Norm) return cleared.Contains(item);
        if (by == HitBySpecialItems) return false;
        if (by == HitByAnyColor)
            return cleared.Contains(item) || AnyCleared(next => !next.IsCoexist);
        var color = (EMElementColor)(by - 1);
        return AnyCleared(next => next.currColor == color && (!next.IsCoexist || item.currColor == color));

        bool AnyCleared(Func<ItemCellData, bool> counts) => fight.Board.GetNeighbors(item).Any(next =>
            next.currType == EMElementType.Norm && cleared.Contains(next) && counts(next));
    }

    /// <summary>
    /// Restarts the countdown of a spreading group after one of its members was broken. The refill after this clear doesn't
    /// count.
    /// </summary>
    private void RestartSpreading(ItemCellData broken)
    {
        foreach (ItemCellData member in fight.Board.GetObstacleGroup(broken))
            if (member != broken && member.currActive != EMItemActive.Del) member.CurrBoutCounts = member.Obstacle!.Countdown + 1;
    }

    private bool TrySpread(List<ItemCellData> group)
    {
        for (int attempt = 0; attempt < group.Count; attempt++)
        {
            ItemCellData member = group[fight.Random.Next(0, group.Count)];
            List<ItemCellData> free = fight.Board.GetNeighbors(member).Where(
                next => next.currType == EMElementType.Norm && !next.IsCoexist);
            if (free.Count == 0) continue;
            ItemCellData taken = free[fight.Random.Next(0, free.Count)];
            if (member.Cover is { } cover) taken.AddCover(cover);
            else taken.SetKind(member.Kind!);
            return true;
        }
        return false;
    }

    private bool IsFreeAbove(ItemCellData item)
    {
        for (int row = item.row + 1; fight.Board.At(row, item.column) is { } above; row++)
        {
            bool isGone = above.currType is EMElementType.None or EMElementType.Null || above.currActive == EMItemActive.Del;
            if (!isGone) return false;
        }
        return true;
    }

    private void ShowBroken(List<ItemCellData> broken)
    {
        if (broken.Count > 0) fight.View?.ToDelObstacleShow(FightModelBase.GetSnapshots(broken));
    }
}
