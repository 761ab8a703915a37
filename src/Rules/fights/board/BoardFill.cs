namespace VelkGame;

/// <summary>
/// Fills the board. It creates the first layout, and after each clear it moves items up and adds new ones below them.
/// </summary>
public sealed class BoardFill(FightModelBase fight, BoardLayout layout, string weights)
{
    private const int MaxChecks = 9;

    /// <summary>Number of final attempts in which all colors are equally likely.</summary>
    private const int EvenChecks = 3;

    private readonly List<ItemCellData> _fresh = [];

    /// <summary>Weight of a color, by the size of the group that a new item of this color would belong to.</summary>
    private readonly int[] _weights = weights == "0" ? [] : [0, 10000, .. CellParser.ParseInts(weights)];

    private FightBoard Board => fight.Board;

    /// <summary>Number of refills in this fight.</summary>
    public int replenishItemNum { get; private set; }

    public void LayOut()
    {
        foreach (ItemCellData item in Board.Items)
        {
            (EMElementType type, ElementKind? kind) = layout.At(item.row, item.column);
            if (type == EMElementType.Norm && kind is null or { IsCover: true }) _fresh.Add(item);
            else if (kind is null) item.Empty(type);
            else item.Dress(kind);
        }
        Roll();
    }

    /// <summary>Closes gaps, adds new items and makes sure that there's a possible move.</summary>
    public void Refill()
    {
        replenishItemNum++;
        _fresh.Clear();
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
        Roll();
        GiveEnergy();
    }

    /// <summary>Rerolls the board if there's no possible move left.</summary>
    public void OfferMove()
    {
        if (fight.SettleBoard()) return;
        RollAll();
        fight.View?.UpdateItems(FightModelBase.Show(Board.Items));
    }

    private void CloseGap(ItemCellData gap)
    {
        for (int row = gap.row - 1; row >= 0; row--)
        {
            ItemCellData below = Board.At(row, gap.column)!;
            if (below.currType is EMElementType.None or EMElementType.Null || below.currActive != EMItemActive.Norm) continue;
            if (below.IsBlocked)
            {
                gap.Empty(EMElementType.Null);
                return;
            }
            if (below.IsFixedPos && !below.IsCoexist) continue;
            below.movePos = below.localPos;
            Board.Swap(gap, below);
            return;
        }
        gap.movePos = gap.localPos with { Y = -600 };
        _fresh.Add(gap);
    }

    private void Roll()
    {
        for (int left = MaxChecks; left > 0; left--)
        {
            RollFresh(isEven: left <= EvenChecks);
            if (fight.SettleBoard()) return;
        }
        RollAll();
    }

    /// <summary>Rerolls all plain items, in case the new ones alone can't create a possible move.</summary>
    private void RollAll()
    {
        List<ItemCellData> plain = Board.Items.FindAll(item => item.currType == EMElementType.Norm && !item.IsCoexist);
        for (int left = MaxChecks; left > 0; left--)
        {
            foreach (ItemCellData item in plain) RollColor(item, isEven: true);
            if (fight.SettleBoard()) return;
        }

        // Obstacles leave no room for a group or line, but a special item can always be used.
        ItemCellData? last = plain.FirstOrDefault() ?? Board.Items.Find(item => item.currType != EMElementType.None);
        last?.Dress(fight.Tables.Item(EMElementColor.Red, EMElementType.Bomb));
    }

    private void RollFresh(bool isEven)
    {
        bool[] obstacles = replenishItemNum > 0 ? DrawObstacles() : [];
        for (int i = 0; i < _fresh.Count; i++)
        {
            ItemCellData item = _fresh[i];
            ElementKind? scripted = layout.Scripted(replenishItemNum, item.key);
            if (scripted is { IsCover: false })
            {
                item.Dress(scripted);
                continue;
            }
            RollColor(item, isEven);
            ElementKind? obstacle = scripted
                ?? (replenishItemNum == 0 ? layout.At(item.row, item.column).Kind
                    : obstacles.Length > 0 && obstacles[i] ? layout.NewObstacles!.Kind
                    : null);
            if (obstacle is null) continue;
            if (obstacle.IsCover) item.LayCover(obstacle);
            else item.Dress(obstacle);
        }
    }

    private void RollColor(ItemCellData item, bool isEven)
    {
        if (isEven)
        {
            item.Dress(fight.Tables.Item((EMElementColor)fight.Random.Next(1, 6)));
            return;
        }
        Span<int> totals = stackalloc int[5];
        int total = 0;
        for (int color = 1; color <= 5; color++)
        {
            item.Dress(fight.Tables.Item((EMElementColor)color));
            int size = Board.GetColorGroup(item).Count;
            total += size < _weights.Length ? _weights[size] : 0;
            totals[color - 1] = total;
        }
        // A draw of 0 selects the first color even if its weight is 0. The weights are balanced with that in mind.
        int draw = fight.Random.Next(0, total);
        int drawn = 0;
        while (totals[drawn] < draw) drawn++;
        item.Dress(fight.Tables.Item((EMElementColor)(drawn + 1)));
    }

    /// <summary>
    /// Picks the new items that become obstacles. Each has the same chance, within the layout's minimum and maximum.
    /// </summary>
    private bool[] DrawObstacles()
    {
        if (layout.NewObstacles is not { } rule) return [];
        bool[] drawn = new bool[_fresh.Count];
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
        foreach (BoardLayout.EnergyGift gift in layout.GiftsOf(replenishItemNum))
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
