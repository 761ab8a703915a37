namespace VelkGame;

/// <summary>
/// Rules for obstacles and covers: what hits them, when they break, and what happens when their countdown ends.
/// </summary>
public sealed class ObstacleRules(FightModelBase fight)
{
    // Values of ElementKind.HitBy.
    private const int HitByAnyColor = 1;
    private const int HitBySpecialItems = 7;

    // Values of ElementKind.BoutEffect.
    private const int Spreads = 1;
    private const int Disappears = 2;
    private const int SendsSoldier = 3;

    /// <summary>
    /// Applies a clear to the obstacles in and around it. Items that stay on the board, because they didn't break or only lost
    /// their cover, are removed from <paramref name="cleared"/>.
    /// </summary>
    public void HitObstacles(EMEliminateType clear, List<ItemCellData> cleared)
    {
        List<ItemCellData> obstacles = fight.Board.Items.FindAll(item => item.ClearCounts >= 1);
        if (obstacles.Count == 0) return;

        List<ItemCellData> hit = obstacles.FindAll(item => IsObstacleHit(item, clear, cleared));
        foreach (ItemCellData item in hit) item.ClearCounts--;

        List<ItemCellData> broken = obstacles.FindAll(item => item.ClearCounts < 1);
        foreach (ItemCellData item in obstacles)
        {
            // A cover that breaks leaves its item on the board.
            bool isGone = item.ClearCounts < 1 && !item.IsCoexist;
            bool wasCleared = cleared.Remove(item);
            if (isGone) RemoveFromBoard(item);
            else if (wasCleared) item.KeepOnBoard();
        }
        ShowBrokenObstacles(broken);
        foreach (ItemCellData item in broken) item.RemoveCover();

        // Show the remaining obstacles now, because there may be no refill.
        List<ItemCellData> remaining = hit.FindAll(item => item.currActive != EMItemActive.Del);
        if (remaining.Count > 0) fight.View?.UpdateItems(FightModelBase.GetSnapshots(remaining));
    }

    /// <summary>
    /// Returns whether clearing these lines would have an effect. It has none if all items have covers that lines can't break.
    /// </summary>
    public bool CanClear(List<ItemCellData> lines) =>
        lines.Exists(item => item.ClearCounts < 1 || IsObstacleHit(item, EMEliminateType.Norm, lines));

    /// <summary>Counts down the obstacles that disappear or send a soldier at the end of their countdown.</summary>
    public void CountDownObstaclesBeforeRefill()
    {
        List<ItemCellData> gone = [];
        foreach (ItemCellData item in fight.Board.Items)
        {
            if (!HasRunningCountdown(item, isBeforeRefill: true)) continue;

            bool disappears = item.Obstacle!.BoutEffect == Disappears;
            bool sendsSoldier = item.Obstacle.BoutEffect == SendsSoldier && IsColumnFreeAbove(item);
            if (!disappears && !sendsSoldier) continue;

            item.CurrBoutCounts--;
            if (item.CurrBoutCounts > 0) continue;

            if (sendsSoldier) fight.CreateSpecialSoldier(item);
            item.currActive = EMItemActive.Del;
            gone.Add(item);
        }
        ShowBrokenObstacles(gone);
    }

    /// <summary>
    /// Counts down the obstacles that spread at the end of their countdown. Returns whether any of them have spread.
    /// </summary>
    public bool CountDownObstaclesAfterRefill()
    {
        List<ItemCellData> counting = fight.Board.Items.FindAll(item => HasRunningCountdown(item, isBeforeRefill: false));
        if (counting.Count == 0) return false;

        bool hasSpread = false;
        HashSet<ItemCellData> counted = [];
        foreach (ItemCellData item in counting)
        {
            if (counted.Contains(item)) continue;

            List<ItemCellData> group = fight.Board.GetObstacleGroup(item);
            foreach (ItemCellData member in group)
            {
                bool isNew = counted.Add(member);
                if (isNew) member.CurrBoutCounts--;
            }

            bool mustSpread = item.Obstacle!.BoutEffect == Spreads && group[0].CurrBoutCounts <= 0;
            if (!mustSpread) continue;

            bool isSuccessful = TrySpreadObstacle(group);
            if (isSuccessful) hasSpread = true;
        }

        // Restart the countdowns that have ended.
        foreach (ItemCellData item in counting)
        {
            if (item.CurrBoutCounts < 1) item.CurrBoutCounts = item.Obstacle!.Countdown;
        }
        fight.View?.UpdateItems(FightModelBase.GetSnapshots(fight.Board.Items));
        return hasSpread;
    }

    /// <summary>
    /// Returns whether an obstacle's countdown is still running. Some countdowns decrease before each refill, others after it.
    /// </summary>
    private static bool HasRunningCountdown(ItemCellData item, bool isBeforeRefill) =>
        item.ClearCounts >= 1 && item.CurrBoutCounts >= 1 && item.Obstacle!.CountsBeforeRefill == isBeforeRefill;

    private bool IsObstacleHit(ItemCellData item, EMEliminateType clear, List<ItemCellData> cleared)
    {
        int hitBy = item.Obstacle!.HitBy;
        bool isBreakable = hitBy is >= HitByAnyColor and <= HitBySpecialItems;
        if (!isBreakable) return false;

        bool isSpecialClear = clear != EMEliminateType.Norm;
        if (isSpecialClear) return cleared.Contains(item);
        if (hitBy == HitByAnyColor && cleared.Contains(item)) return true;

        foreach (ItemCellData next in fight.Board.GetNeighbors(item))
        {
            bool isCleared = next.currType == EMElementType.Norm && cleared.Contains(next);
            if (isCleared && IsHitByNeighbor(item, next)) return true;
        }
        return false;
    }

    /// <summary>Returns whether an obstacle is hit when a neighbor is cleared as part of a group or line.</summary>
    private static bool IsHitByNeighbor(ItemCellData item, ItemCellData neighbor)
    {
        int hitBy = item.Obstacle!.HitBy;
        if (hitBy == HitBySpecialItems) return false;
        bool isNeighborCovered = neighbor.IsCoexist;
        if (hitBy == HitByAnyColor) return !isNeighborCovered;

        // The values from 2 to 6 each stand for a color. Only items of this color can hit the obstacle.
        var color = (EMElementColor)(hitBy - 1);
        return neighbor.currColor == color && (!isNeighborCovered || item.currColor == color);
    }

    private void RemoveFromBoard(ItemCellData obstacle)
    {
        obstacle.currActive = EMItemActive.Del;
        if (obstacle.Obstacle!.BoutEffect == Spreads) RestartSpreadCountdown(obstacle);
    }

    /// <summary>
    /// Restarts the countdown of a group of spreading obstacles after one of them was broken. The countdown is one refill longer
    /// than usual, because the refill after this clear doesn't count.
    /// </summary>
    private void RestartSpreadCountdown(ItemCellData broken)
    {
        foreach (ItemCellData member in fight.Board.GetObstacleGroup(broken))
        {
            if (member == broken || member.currActive == EMItemActive.Del) continue;
            member.CurrBoutCounts = member.Obstacle!.Countdown + 1;
        }
    }

    /// <summary>Spreads a group of obstacles to a random plain item next to it. Returns false if it found none.</summary>
    private bool TrySpreadObstacle(List<ItemCellData> group)
    {
        for (int attempt = 0; attempt < group.Count; attempt++)
        {
            ItemCellData member = group[fight.Random.Next(0, group.Count)];
            List<ItemCellData> free = fight.Board.GetNeighbors(member).Where(
                next => next.currType == EMElementType.Norm && !next.IsCoexist);
            if (free.Count == 0) continue;

            ItemCellData target = free[fight.Random.Next(0, free.Count)];
            if (member.Cover is { } cover) target.AddCover(cover);
            else target.SetKind(member.Kind!);
            return true;
        }
        return false;
    }

    private bool IsColumnFreeAbove(ItemCellData item)
    {
        for (int row = item.row + 1; fight.Board.At(row, item.column) is { } above; row++)
        {
            bool isGone = above.currType is EMElementType.None or EMElementType.Null || above.currActive == EMItemActive.Del;
            if (!isGone) return false;
        }
        return true;
    }

    private void ShowBrokenObstacles(List<ItemCellData> broken)
    {
        if (broken.Count > 0) fight.View?.ToDelObstacleShow(FightModelBase.GetSnapshots(broken));
    }
}
