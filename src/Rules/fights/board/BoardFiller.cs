namespace VelkGame;

/// <summary>
/// Fills the board. It creates the first layout, and after each clear it moves items up and adds new ones below them.
/// </summary>
public sealed class BoardFiller(FightModelBase fight, BoardLayout layout, string weights)
{
    private const int MaxAttempts = 9;

    /// <summary>How many of the last attempts to create a possible move make all colors equally likely.</summary>
    private const int EvenAttempts = 3;

    /// <summary>How likely a new item is to stay plain, relative to the layout's value for becoming an obstacle.</summary>
    private const int NoObstacleWeight = 5000;

    /// <summary>Vertical position from which new items move up, in board units. It's below the bottom row.</summary>
    private const float NewItemStart = -600;

    private readonly List<ItemCellData> _newItems = [];

    /// <summary>
    /// Weights for the random colors of new items. The index is the size of the group that an item would join in that color.
    /// </summary>
    private readonly int[] _groupWeights = weights == "0" ? [] : [0, 10000, .. CellParser.ParseInts(weights)];

    private FightBoard Board => fight.Board;

    /// <summary>Number of refills in this fight.</summary>
    public int replenishItemNum { get; private set; }

    public void CreateFirstBoard()
    {
        foreach (ItemCellData item in Board.Items)
        {
            (EMElementType type, ElementKind? kind) = layout.At(item.row, item.column);
            if (kind is { IsCover: false }) item.SetKind(kind);
            else if (type == EMElementType.Norm) _newItems.Add(item);
            else item.Reset(type);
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

                bool isGap = item.currType == EMElementType.Null || item.currActive != EMItemActive.Norm;
                if (isGap) CloseGap(item);
            }
        }
        RollNewItems();
        GiveEnergy();
    }

    /// <summary>Rerolls the board if there's no possible move left.</summary>
    public void EnsurePossibleMove()
    {
        if (fight.HasPossibleMove()) return;

        RerollPlainItems();
        fight.View?.UpdateItems(FightModelBase.GetSnapshots(Board.Items));
    }

    /// <summary>Moves the next item below a gap up into it. If there's none, a new item appears.</summary>
    private void CloseGap(ItemCellData gap)
    {
        for (int row = gap.row - 1; row >= 0; row--)
        {
            ItemCellData below = Board.At(row, gap.column)!;
            bool isEmpty = below.currType is EMElementType.None or EMElementType.Null || below.currActive != EMItemActive.Norm;
            if (isEmpty) continue;

            if (below.IsBlocked)
            {
                // No items can move through this obstacle, so the gap stays empty.
                gap.Reset(EMElementType.Null);
                return;
            }

            bool mustStay = below.IsFixedPos && !below.IsCoexist;
            if (mustStay) continue;

            below.movePos = below.localPos;
            Board.Swap(gap, below);
            return;
        }

        gap.movePos = gap.localPos with { Y = NewItemStart };
        _newItems.Add(gap);
    }

    private void RollNewItems()
    {
        for (int attempt = 1; attempt <= MaxAttempts; attempt++)
        {
            FillNewItems(isEven: attempt > MaxAttempts - EvenAttempts);
            fight.RecolorLinesOnFirstBoard();
            if (fight.HasPossibleMove()) return;
        }
        RerollPlainItems();
    }

    /// <summary>Rerolls all plain items, because rerolling only the new ones hasn't created a possible move.</summary>
    private void RerollPlainItems()
    {
        List<ItemCellData> plain = Board.Items.FindAll(item => item.currType == EMElementType.Norm && !item.IsCoexist);
        for (int attempt = 1; attempt <= MaxAttempts; attempt++)
        {
            foreach (ItemCellData item in plain) SetRandomColor(item, isEven: true);
            fight.RecolorLinesOnFirstBoard();
            if (fight.HasPossibleMove()) return;
        }

        // Obstacles leave no room for a group or line, but a special item can always be used.
        ItemCellData? replaced = plain.FirstOrDefault() ?? Board.Items.Find(item => item.currType != EMElementType.None);
        replaced?.SetKind(fight.Tables.GetItem(EMElementColor.Red, EMElementType.Bomb));
    }

    /// <summary>Gives each new item a color or obstacle, as planned by the layout or at random.</summary>
    /// <param name="isEven">Whether all colors are equally likely.</param>
    private void FillNewItems(bool isEven)
    {
        bool[] obstacles = replenishItemNum > 0 ? PickNewObstacles() : [];
        for (int i = 0; i < _newItems.Count; i++)
        {
            ItemCellData item = _newItems[i];
            ElementKind? scripted = layout.GetScriptedItem(replenishItemNum, item.key);
            if (scripted is { IsCover: false })
            {
                item.SetKind(scripted);
                continue;
            }

            SetRandomColor(item, isEven);
            bool isPicked = obstacles.Length > 0 && obstacles[i];
            ElementKind? obstacle = scripted ?? GetObstacleForNewItem(item, isPicked);
            if (obstacle is { IsCover: true }) item.AddCover(obstacle);
            else if (obstacle is not null) item.SetKind(obstacle);
        }
    }

    /// <summary>
    /// Returns the obstacle for a new item, or null for a plain item. The layout determines the obstacles on the first board. In
    /// refills, only items that were picked at random become obstacles.
    /// </summary>
    private ElementKind? GetObstacleForNewItem(ItemCellData item, bool isPicked)
    {
        if (replenishItemNum == 0) return layout.At(item.row, item.column).Kind;
        return isPicked ? layout.NewObstacles!.Kind : null;
    }

    private void SetRandomColor(ItemCellData item, bool isEven)
    {
        EMElementColor color = isEven ? (EMElementColor)fight.Random.Next(1, 6) : RollWeightedColor(item);
        item.SetKind(fight.Tables.GetItem(color));
    }

    /// <summary>
    /// Returns a random color. The weight of each color depends on the size of the group that the item would join in that color.
    /// </summary>
    private EMElementColor RollWeightedColor(ItemCellData item)
    {
        // Store the running total of the weights after each color. The first color whose total reaches the drawn number is
        // selected.
        Span<int> totals = stackalloc int[5];
        int total = 0;
        for (int i = 0; i < totals.Length; i++)
        {
            // Try out the color on the board. The caller sets the one that's selected in the end.
            item.SetKind(fight.Tables.GetItem(EMElementColor.Red + i));
            int groupSize = Board.GetColorGroup(item).Count;
            int weight = groupSize < _groupWeights.Length ? _groupWeights[groupSize] : 0;
            total += weight;
            totals[i] = total;
        }

        // A draw of 0 selects the first color even if its weight is 0. The weights are balanced with that in mind.
        int draw = fight.Random.Next(0, total);
        int selected = 0;
        while (totals[selected] < draw) selected++;
        return EMElementColor.Red + selected;
    }

    /// <summary>
    /// Picks the new items that become obstacles. Each has the same chance, within the layout's minimum and maximum.
    /// </summary>
    private bool[] PickNewObstacles()
    {
        if (layout.NewObstacles is not { } rule) return [];

        bool[] picked = new bool[_newItems.Count];
        int count = 0;
        for (int i = 0; i < picked.Length && count < rule.Max; i++)
        {
            picked[i] = fight.Random.Next(0, rule.Probability + NoObstacleWeight) < rule.Probability;
            if (picked[i]) count++;
        }

        // If there are too few obstacles, add the first items that weren't picked.
        for (int i = 0; i < picked.Length && count < rule.Min; i++)
        {
            if (picked[i]) continue;
            picked[i] = true;
            count++;
        }
        return picked;
    }

    private void GiveEnergy()
    {
        foreach (BoardLayout.EnergyGift gift in layout.GetEnergyGifts(replenishItemNum))
        {
            foreach (Role role in fight.Roles.GetRoles())
            {
                bool isNamed = role.camp == gift.Camp && gift.Stances.Contains(role.data.Stance);
                if (!isNamed) continue;

                role.currMp = Role.maxMp;
                fight.View?.UpdateRole(role);
            }
        }
    }
}
