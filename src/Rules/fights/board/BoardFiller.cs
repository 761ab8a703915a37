namespace VelkGame;

/// <summary>
/// Fills the board. It creates the first layout, and after each clear it moves items up and adds new ones below them.
/// </summary>
public sealed class BoardFiller(FightModelBase fight, BoardLayout layout, string weights)
{
    private const int MaxAttempts = 9;

    /// <summary>Number of final attempts in which all colors are equally likely.</summary>
    private const int EvenAttempts = 3;

    private readonly List<ItemCellData> _newItems = [];

    /// <summary>Weight of a color, by the size of the group that a new item of this color would belong to.</summary>
    private readonly int[] _groupWeights = weights == "0" ? [] : [0, 10000, .. CellParser.ParseInts(weights)];

    private FightBoard Board => fight.Board;

    /// <summary>Number of refills in this fight.</summary>
    public int replenishItemNum { get; private set; }

    public void CreateFirstBoard()
    {
        foreach (ItemCellData item in Board.Items)
        {
            (EMElementType type, ElementKind? kind) = layout.At(item.row, item.column);
            if (type == EMElementType.Norm && kind is null or { IsCover: true }) _newItems.Add(item);
            else if (kind is null) item.Reset(type);
            else item.SetKind(kind);
        }
        RollNewItems();
    }

    /// <summary>Closes gaps, adds new items and makes sure that there's a possible move.</summary>
    public void Refill()
    {
        replenishItemNum++;
        _newItems.Clear();
        for (int column = 0; column < FightBoard.Columns; column++)
        {
            for (int row = FightBoard.Rows - 1; row >= 0; row--)
            {
                // Closing a gap moves the empty item down, so the loop reaches it again.
                ItemCellData item = Board.At(row, column)!;
                item.isClick = false;
                if (item.currType == EMElementType.None) continue;
                if (item.currType == EMElementType.Null || item.currActive != EMItemActive.Norm) CloseGap(item);
            }
        }
        RollNewItems();
        GiveEnergy();
    }

    /// <summary>Rerolls the board if there's no possible move left.</summary>
    public void EnsurePossibleMove()
    {
        if (fight.SettleBoard()) return;
        RerollPlainItems();
        fight.View?.UpdateItems(FightModelBase.GetSnapshots(Board.Items));
    }

    private void CloseGap(ItemCellData gap)
    {
        for (int row = gap.row - 1; row >= 0; row--)
        {
            ItemCellData below = Board.At(row, gap.column)!;
            if (below.currType is EMElementType.None or EMElementType.Null || below.currActive != EMItemActive.Norm) continue;
            if (below.IsBlocked)
            {
                gap.Reset(EMElementType.Null);
                return;
            }
            if (below.IsFixedPos && !below.IsCoexist) continue;
            below.movePos = below.localPos;
            Board.Swap(gap, below);
            return;
        }
        gap.movePos = gap.localPos with { Y = -600 };
        _newItems.Add(gap);
    }

    private void RollNewItems()
    {
        for (int left = MaxAttempts; left > 0; left--)
        {
            FillNewItems(isEven: left <= EvenAttempts);
            if (fight.SettleBoard()) return;
        }
        RerollPlainItems();
    }

    /// <summary>Rerolls all plain items, in case the new ones alone can't create a possible move.</summary>
    private void RerollPlainItems()
    {
        List<ItemCellData> plain = Board.Items.FindAll(item => item.currType == EMElementType.Norm && !item.IsCoexist);
        for (int left = MaxAttempts; left > 0; left--)
        {
            foreach (ItemCellData item in plain) RollColor(item, isEven: true);
            if (fight.SettleBoard()) return;
        }

        // Obstacles leave no room for a group or line, but a special item can always be used.
        ItemCellData? last = plain.FirstOrDefault() ?? Board.Items.Find(item => item.currType != EMElementType.None);
        last?.SetKind(fight.Tables.GetItem(EMElementColor.Red, EMElementType.Bomb));
    }

    private void FillNewItems(bool isEven)
    {
        bool[] obstacles = replenishItemNum > 0 ? PickObstacles() : [];
        for (int i = 0; i < _newItems.Count; i++)
        {
            ItemCellData item = _newItems[i];
            ElementKind? scripted = layout.GetScriptedItem(replenishItemNum, item.key);
            if (scripted is { IsCover: false })
            {
                item.SetKind(scripted);
                continue;
            }
            RollColor(item, isEven);
            ElementKind? obstacle = scripted
                ?? (replenishItemNum == 0 ? layout.At(item.row, item.column).Kind
                    : obstacles.Length > 0 && obstacles[i] ? layout.NewObstacles!.Kind
                    : null);
            if (obstacle is null) continue;
            if (obstacle.IsCover) item.AddCover(obstacle);
            else item.SetKind(obstacle);
        }
    }

    private void RollColor(ItemCellData item, bool isEven)
    {
        if (isEven)
        {
            item.SetKind(fight.Tables.GetItem((EMElementColor)fight.Random.Next(1, 6)));
            return;
        }
        Span<int> totals = stackalloc int[5];
        int total = 0;
        for (int color = 1; color <= 5; color++)
        {
            item.SetKind(fight.Tables.GetItem((EMElementColor)color));
            int size = Board.GetColorGroup(item).Count;
            total += size < _groupWeights.Length ? _groupWeights[size] : 0;
            totals[color - 1] = total;
        }
        // A draw of 0 selects the first color even if its weight is 0. The weights are balanced with that in mind.
        int draw = fight.Random.Next(0, total);
        int drawn = 0;
        while (totals[drawn] < draw) drawn++;
        item.SetKind(fight.Tables.GetItem((EMElementColor)(drawn + 1)));
    }

    /// <summary>
    /// Picks the new items that become obstacles. Each has the same chance, within the layout's minimum and maximum.
    /// </summary>
    private bool[] PickObstacles()
    {
        if (layout.NewObstacles is not { } rule) return [];
        bool[] drawn = new bool[_newItems.Count];
        int count = 0;
        for (int i = 0; i < drawn.Length && count < rule.Max; i++)
        {
            drawn[i] = fight.Random.Next(0, rule.Probability + 5000) < rule.Probability;
            if (drawn[i]) count++;
        }
        for (int i = 0; i < drawn.Length && count < rule.Min; i++)
        {
            if (drawn[i]) continue;
            drawn[i] = true;
            count++;
        }
        return drawn;
    }

    private void GiveEnergy()
    {
        foreach (BoardLayout.EnergyGift gift in layout.GetEnergyGifts(replenishItemNum))
        {
            foreach (Role role in fight.Roles.GetRoles())
            {
                if (role.camp != gift.Camp || !gift.Stances.Contains(role.data.Stance)) continue;
                role.currMp = Role.maxMp;
                fight.View?.UpdateRole(role);
            }
        }
    }
}
