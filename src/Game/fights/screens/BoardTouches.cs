using System.Numerics;

namespace VelkGame;

/// <summary>Recognizes taps and swipes on the board. Each finger is tracked separately.</summary>
internal sealed class BoardTouches
{
    private const float MinSwipeDistance = 20;

    private readonly Node _board;
    private readonly Dictionary<int, (int Row, int Column, Vector2 At)> _presses = [];

    public BoardTouches(Node board)
    {
        _board = board;
        board.TouchBegan.Add(OnTouchBegan);
        board.TouchMoved.Add(OnTouchMoved);
        board.TouchEnded.Add(OnTouchEnded);
    }

    /// <summary>Called with a square when a finger was pressed and released on it.</summary>
    public Action<string> Tapped { get; init; } = _ => { };

    /// <summary>
    /// Called with the first square and the next one in the direction of the swipe. If it's null, only taps are recognized.
    /// </summary>
    public Action<string, string>? Swiped { get; init; }

    /// <summary>Called with true when a finger is pressed on a square, and with false when it's released or swiped.</summary>
    public Action<string, bool> Pressed { get; init; } = (_, _) => { };

    private void OnTouchBegan(PointerEvent touch)
    {
        if (!touch.MayClick) return;
        (int row, int column) = GetSquare(touch);
        _presses[touch.Finger] = (row, column, new Vector2(touch.X, touch.Y));
        Pressed(FightBoard.GetKey(row, column), true);
    }

    private void OnTouchMoved(PointerEvent touch)
    {
        if (Swiped == null || !_presses.TryGetValue(touch.Finger, out (int Row, int Column, Vector2 At) press)) return;
        Vector2 way = new Vector2(touch.X, touch.Y) - press.At;
        if (way.Length() <= MinSwipeDistance) return;
        Release(touch);
        (int row, int column) = MathF.Abs(way.Y) >= MathF.Abs(way.X)
            ? (press.Row - MathF.Sign(way.Y), press.Column)
            : (press.Row, press.Column + MathF.Sign(way.X));
        Swiped(FightBoard.GetKey(press.Row, press.Column), FightBoard.GetKey(row, column));
    }

    private void OnTouchEnded(PointerEvent touch)
    {
        if (Release(touch) is { } key && GetSquare(touch) is var (row, column) && key == FightBoard.GetKey(row, column))
            Tapped(key);
    }

    /// <returns>The square that was pressed; null if the finger wasn't tracked.</returns>
    private string? Release(PointerEvent touch)
    {
        if (!_presses.Remove(touch.Finger, out (int Row, int Column, Vector2 At) press)) return null;
        string key = FightBoard.GetKey(press.Row, press.Column);
        Pressed(key, false);
        return key;
    }

    private (int Row, int Column) GetSquare(PointerEvent touch)
    {
        (float x, float y) = _board.GlobalToLocal(touch.X, touch.Y);
        int column = Math.Clamp((int)(x / FightUtil.gridCellSize), 0, FightBoard.Columns - 1);
        int row = FightBoard.Rows - 1 - Math.Clamp((int)(y / FightUtil.gridCellSize), 0, FightBoard.Rows - 1);
        return (row, column);
    }
}
