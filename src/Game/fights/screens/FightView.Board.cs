/*
 * Draws the board, animates its items and passes touches on to the controller. UpdateGrids lays
 * the tiles, while UpdateItems creates a cell for each new item key and keeps it in _cells, where
 * the other methods look it up. Taps and swipes go to the controller, and the IFightView methods
 * show swaps, refusals and clears. The combo count determines how strong a clear looks and, in tap
 * mode, how it sounds.
 */
using System.Numerics;
using VelkGame;

namespace UIPrefab;

// Shows the board and its items.
public partial class UI_FightView
{
    /// <summary>
    /// The scale grows with each clear up to the fifth: combo 3 gives 1 + 0.18 * 2 = 1.36, and from
    /// combo 5 on it stays at 1.72.
    /// </summary>
    private const float SecondsPerSquare = 0.022f, ScalePerCombo = 0.18f;
    private const int MinItemsToShake = 6;

    /// <summary>Number of taps without a move after which a hint explains how to swap items in slide mode.</summary>
    private const int MaxTapsWithoutMove = 2;

    /// <summary>
    /// Cells by item key. A key keeps its cell, which gets new data with every update.
    /// </summary>
    private readonly Dictionary<string, UI_ItemCell> _cells = [];

    /// <summary>Number of clears in the current combo. Each one looks and sounds more impressive.</summary>
    private int _combo = 1;

    /// <summary>Number of items that the player has selected in slide mode since the last move.</summary>
    private int _tapsWithoutMove;

    /// <summary>
    /// Remembers what is highlighted, so that exactly these cells are reset even if a tap would by
    /// now affect others.
    /// </summary>
    private readonly List<UI_ItemCell> _pressedCells = [];

    /// <summary>Returns the cell of a square; null if it's outside of the board.</summary>
    public UI_ItemCell? GetItemCell(string skey) => _cells.GetValueOrDefault(skey);

    /// <summary>
    /// Swipes are only handled if the controller is a FightController2; otherwise there is no
    /// handler for them.
    /// </summary>
    private void InitBoardInput() => new BoardTouches(m_gridPanel)
    {
        Tapped = HandleItemTap,
        Swiped = _controller is FightController2 swapController ? swapController.HandleSwipe : null,
        PressChanged = UpdatePressedCells,
    };

    void IFightView.UpdateGrids(IReadOnlyList<ItemSnapshot> squares)
    {
        foreach (ItemSnapshot square in squares)
        {
            // Squares of type None get no tile and remain gaps in the board.
            if (square.Type == EMElementType.None) continue;

            // The two kinds of tiles alternate as on a chessboard.
            int row = (int)square.Position.Y / FightUtil.gridCellSize;
            // Whole-number division turns a position into an index. If cells were 100 wide, (250,
            // 130) would be column 2 and row 1; the sum 3 is odd, which gives "cell-b".
            int column = (int)square.Position.X / FightUtil.gridCellSize;
            bool isEven = (row + column) % 2 == 0;
            var tile = new Image { Icon = isEven ? "cell-a" : "cell-b", Touchable = false };

            Vector2 center = GetSquareCenter(square.Position);
            // The size must be set first, because the position is calculated from the tile's width
            // and height.
            tile.SetSize(FightUtil.gridCellSize, FightUtil.gridCellSize);
            tile.SetPosition(center.X - tile.Width / 2, center.Y - tile.Height / 2);
            m_gridPanel.Add(tile);
        }
    }

    void IFightView.UpdateItems(IReadOnlyList<ItemSnapshot> items)
    {
        foreach (ItemSnapshot item in items)
        {
            if (!_cells.TryGetValue(item.Key, out UI_ItemCell? cell))
            {
                cell = UI_ItemCell.CreateInstance();
                cell.Name = item.Key;
                _cells[item.Key] = cell;
                m_itemPanel.Add(cell);
            }

            cell.UpdateData(item);
        }
    }

    void IFightView.UpdateNearSpecialShow(IReadOnlyList<ItemSnapshot> items)
    {
        foreach (ItemSnapshot item in items) GetItemCell(item.Key)?.UpdateNearSpecialShow(item.NearSpecial);
    }

    void IFightView.HintOperatin(IReadOnlyList<string>? keys)
    {
        // Visits all cells, so old hints disappear as well. Null removes every hint.
        foreach ((string key, UI_ItemCell cell) in _cells) cell.HintOperatin(keys?.Contains(key) == true);
    }

    void IFightView.SelectCellShow(string? key)
    {
        foreach (UI_ItemCell cell in _cells.Values) cell.SetSelect(cell.Item.Key == key);

        // Every move removes the selection.
        _tapsWithoutMove = key == null ? 0 : _tapsWithoutMove + 1;
        bool isAutoBattle = _controller.Model.currFightWay == EmAutoFightWay.All;
        // Selecting two items in a row without a null key in between brings the count to 2 and
        // shows the hint, except in full auto battle.
        if (_tapsWithoutMove >= MaxTapsWithoutMove && !isAutoBattle) ShowHintOnce(Texts.FightTapToSlide);
    }

    void IFightView.ExChangeShow(string key1, string key2, bool isValid)
    {
        if (GetItemCell(key1) is not { } cell1 || GetItemCell(key2) is not { } cell2) return;

        _controller.Console.Log($"交换表现{key1}  {key2}  {isValid}");
        SoundManager.Instance.Play2DSound(isValid ? "sc_chip_swap" : "sc_chip_swapno");
        if (isValid)
        {
            // The model has already swapped the items, so each one comes from the other's square.
            ItemSnapshot item1 = cell1.Item;
            // Both items are read before either cell is told to move, so the second call gets the
            // right one even if the first changes its cell.
            ItemSnapshot item2 = cell2.Item;
            cell1.ExChangeDel(item2);
            cell2.ExChangeDel(item1);
        }
        else
        {
            // After an invalid swap, each cell gets the other as its partner and no items are
            // exchanged.
            cell1.ExChangeBack(cell2);
            cell2.ExChangeBack(cell1);
            ShowHintOnce(Texts.FightTapNoRow);
        }
    }

    void IFightView.HandleRefusedMove(string key, RefusalReason reason)
    {
        // Other reasons get no reaction here. A locked board only shakes the cell, while
        // NothingToClear also explains the refusal.
        bool mustShake = reason is RefusalReason.BoardLocked or RefusalReason.NothingToClear;
        if (!mustShake || GetItemCell(key) is not { } cell) return;

        cell.ShakePosition();
        if (reason == RefusalReason.NothingToClear) ExplainRefusal(cell.Item);
    }

    void IFightView.ToNormDelShow(IReadOnlyList<ItemSnapshot> items)
    {
        // Without this, an empty list would still make a sound, because PlayClearSounds raises the
        // count to its minimum.
        if (items.Count == 0) return;

        PlayClearSounds(items.Count);
        bool isImpressive = _combo > 2 || items.Count >= MinItemsToShake;
        // Small clears shake the board from combo 3 on, and 6 or more items always do. The
        // strength runs from 3 at combo 1 to 7 from combo 5 on.
        if (isImpressive) m_itemPanel.Shake(seconds: 0.25, strength: Math.Min(2 + _combo, 7), vibrations: 30);

        // The clear spreads from the first item.
        float effectScale = 1 + ScalePerCombo * Math.Min(_combo - 1, 4);
        foreach (ItemSnapshot item in items)
        {
            // The order of the list matters: an item three squares away from the first one waits 3
            // * 0.022 = 0.066 seconds.
            float squares = Vector2.Distance(item.Position, items[0].Position) / FightUtil.gridCellSize;
            GetItemCell(item.Key)?.ToDelShow(m_nearSpecialContainer, effectScale, delay: squares * SecondsPerSquare);
        }
    }

    void IFightView.ToDelObstacleShow(IReadOnlyList<ItemSnapshot> items)
    {
        foreach (ItemSnapshot item in items) GetItemCell(item.Key)?.ToDelObstacleShow(item, m_nearSpecialContainer);
    }

    private void PlayClearSounds(int itemCount)
    {
        SoundManager sound = SoundManager.Instance;
        bool isTapMode = _controller is FightController;
        if (isTapMode)
        {
            // The limits keep the numbers within the range of sound names: 1 item plays sound 2,
            // and 9 items play sound 7. The combo sound is added from the second clear on.
            sound.Play2DSound($"Clear_Elements{Math.Clamp(itemCount, 2, 7)}");
            if (_combo > 1) sound.Play2DSound($"sc_chip_combo{Math.Min(_combo, 5)}");
        }
        else
        {
            sound.Play2DSound($"sc_chip_elimination{Math.Clamp(itemCount, 1, 3)}");
        }
    }

    private void HandleItemTap(string key)
    {
        _controller.Console.Log($"棋子点击{_controller.Model.gridType} {key}");
        // Must come before ItemClick, which may change the item in the cell. While the board is
        // masked, only the explanation is omitted; the controller still gets the tap.
        if (!IsMasked && GetItemCell(key) is { } cell) ExplainSpecialItem(cell.Item.Type);
        _controller.ItemClick(key);
    }

    /// <summary>Highlights all items that a tap would clear while a finger is pressed on one of them.</summary>
    private void UpdatePressedCells(string key, bool isDown)
    {
        foreach (UI_ItemCell cell in _pressedCells) cell.SetPressed(false);
        _pressedCells.Clear();
        // Checked after the reset, so a highlight also disappears when the finger is lifted or the
        // board is masked.
        if (!isDown || IsMasked) return;

        // Keys without a cell give null, which OfType filters out.
        _pressedCells.AddRange(_controller.GetAffectedCells(key).Select(GetItemCell).OfType<UI_ItemCell>());
        foreach (UI_ItemCell cell in _pressedCells) cell.SetPressed(true);
    }

    /// <summary>
    /// Schedules an action under this view's Scope. BulletEX uses it to time the hits.
    /// </summary>
    private void After(double seconds, Action action) => App.Current.After(seconds, action, Scope);
}
