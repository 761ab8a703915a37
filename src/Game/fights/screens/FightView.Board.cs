using System.Numerics;
using VelkGame;

namespace UIPrefab;

// The board and its items.
public partial class UI_FightView
{
    private const float SecondsPerSquare = 0.022f, ScalePerCombo = 0.18f;
    private const int MinItemsToShake = 6;

    private readonly Dictionary<string, UI_ItemCell> _cells = [];

    /// <summary>Number of clears in the current combo. Each one looks and sounds more impressive.</summary>
    private int _combo = 1;

    private readonly List<UI_ItemCell> _pressedCells = [];

    /// <summary>Returns the cell of a square; null if it's outside of the board.</summary>
    public UI_ItemCell? GetItemCell(string skey) => _cells.GetValueOrDefault(skey);

    private void InitBoard() => new BoardTouches(m_gridPanel)
    {
        Tapped = OnTapped,
        Swiped = _controller is FightController2 slide ? slide.Swipe : null,
        Pressed = OnPressed,
    };

    void IFightView.UpdateGrids(IReadOnlyList<ItemSnapshot> squares)
    {
        foreach (ItemSnapshot square in squares)
        {
            if (square.Type == EMElementType.None) continue;
            Vector2 middle = GetCenter(square.Position);
            bool isEven = ((int)(square.Position.X + square.Position.Y) / FightUtil.gridCellSize) % 2 == 0;
            var tile = new Image { Icon = isEven ? "cell-a" : "cell-b", Touchable = false };
            tile.SetSize(FightUtil.gridCellSize, FightUtil.gridCellSize);
            tile.SetPosition(middle.X - tile.Width / 2, middle.Y - tile.Height / 2);
            m_gridPanel.Add(tile);
        }
    }

    void IFightView.UpdateItems(IReadOnlyList<ItemSnapshot> items)
    {
        foreach (ItemSnapshot item in items)
        {
            if (!_cells.TryGetValue(item.Key, out UI_ItemCell? cell))
            {
                _cells[item.Key] = cell = UI_ItemCell.CreateInstance();
                cell.Name = item.Key;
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
        foreach ((string key, UI_ItemCell cell) in _cells) cell.HintOperatin(keys?.Contains(key) == true);
    }

    void IFightView.SelectCellShow(string? key)
    {
        foreach (UI_ItemCell cell in _cells.Values) cell.SetSelect(cell.Item.Key == key);
    }

    void IFightView.ExChangeShow(string key1, string key2, bool isValid)
    {
        if (GetItemCell(key1) is not { } one || GetItemCell(key2) is not { } other) return;
        _controller.Console.Log($"交换表现{key1}  {key2}  {isValid}");
        SoundManager.Instance.Play2DSound(isValid ? "sc_chip_swap" : "sc_chip_swapno");
        if (!isValid)
        {
            one.ExChangeBack(other);
            other.ExChangeBack(one);
            ExplainOnce(Texts.FightTapNoRow);
            return;
        }
        // The model has already swapped the items, so each one comes from the other's square.
        (ItemSnapshot first, ItemSnapshot second) = (one.Item, other.Item);
        one.ExChangeDel(second);
        other.ExChangeDel(first);
    }

    void IFightView.ItemRefused(string key, RefusalReason reason)
    {
        if (reason is not (RefusalReason.BoardLocked or RefusalReason.NothingToClear) || GetItemCell(key) is not { } cell) return;
        cell.ShakePosition();
        if (reason == RefusalReason.NothingToClear) ExplainRefusal(cell.Item);
    }

    void IFightView.ToNormDelShow(IReadOnlyList<ItemSnapshot> items)
    {
        if (items.Count == 0) return;
        bool isTap = _controller is FightController;
        SoundManager.Instance.Play2DSound(
            isTap ? $"Clear_Elements{Math.Clamp(items.Count, 2, 7)}" : $"sc_chip_elimination{Math.Clamp(items.Count, 1, 3)}");
        if (isTap && _combo > 1) SoundManager.Instance.Play2DSound($"sc_chip_combo{Math.Min(_combo, 5)}");
        float size = 1 + ScalePerCombo * Math.Min(_combo - 1, 4);
        if (_combo > 2 || items.Count >= MinItemsToShake) m_itemPanel.Shake(0.25, Math.Min(2 + _combo, 7), 30);
        // The clear spreads from the first item.
        foreach (ItemSnapshot item in items)
        {
            float squares = Vector2.Distance(item.Position, items[0].Position) / FightUtil.gridCellSize;
            GetItemCell(item.Key)?.ToDelShow(m_nearSpecialContainer, size, squares * SecondsPerSquare);
        }
    }

    void IFightView.ToDelObstacleShow(IReadOnlyList<ItemSnapshot> items)
    {
        foreach (ItemSnapshot item in items) GetItemCell(item.Key)?.ToDelObstacleShow(item, m_nearSpecialContainer);
    }

    private void OnTapped(string key)
    {
        _controller.Console.Log($"棋子点击{_controller.Model.gridType} {key}");
        if (!IsMasked && GetItemCell(key) is { } cell) ExplainSpecial(cell.Item.Type);
        _controller.ItemClick(key);
    }

    /// <summary>Highlights all items that a tap would clear while a finger is pressed on one of them.</summary>
    private void OnPressed(string key, bool isDown)
    {
        foreach (UI_ItemCell cell in _pressedCells) cell.SetPressed(false);
        _pressedCells.Clear();
        if (!isDown || IsMasked) return;
        _pressedCells.AddRange(_controller.GetAffectedCells(key).Select(GetItemCell).OfType<UI_ItemCell>());
        foreach (UI_ItemCell cell in _pressedCells) cell.SetPressed(true);
    }

    private void After(double seconds, Action action) => App.Current.After(seconds, action, Scope);
}
