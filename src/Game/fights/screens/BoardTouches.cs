using System.Numerics;

namespace VelkGame;

/// <summary>Recognizes taps and swipes on the board. Each finger is tracked separately.</summary>
internal sealed class BoardTouches
{
    private const float MinSwipeDistance = 20;

    private readonly Node _board;
    private readonly Dictionary<int, Press> _presses = [];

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
    /// Called with the first square and the next one in the direction of the swipe; null to recognize only taps.
    /// </summary>
    public Action<string, string>? Swiped { get; init; }

    /// <summary>Called with true when a finger is pressed on a square, and with false when it's released or swiped.</summary>
    public Action<string, bool> PressChanged { get; init; } = (_, _) => { };

    private void OnTouchBegan(PointerEvent touch)
    {
        if (!touch.MayClick) return;

        (int row, int column) = GetSquare(touch);
        var press = new Press(row, column, new Vector2(touch.X, touch.Y));
        _presses[touch.Finger] = press;
        PressChanged(press.Key, true);
    }

    private void OnTouchMoved(PointerEvent touch)
    {
        if (Swiped == null || !_presses.TryGetValue(touch.Finger, out Press press)) return;

        Vector2 distance = new Vector2(touch.X, touch.Y) - press.Position;
        if (distance.Length() <= MinSwipeDistance) return;

        if (EndPress(touch) == null) return;

        // Rows are counted from the bottom.
        bool isVertical = MathF.Abs(distance.Y) >= MathF.Abs(distance.X);
        int rowStep = isVertical ? -MathF.Sign(distance.Y) : 0;
        int columnStep = isVertical ? 0 : MathF.Sign(distance.X);
        Swiped(press.Key, FightBoard.GetKey(press.Row + rowStep, press.Column + columnStep));
    }

    private void OnTouchEnded(PointerEvent touch)
    {
        string? pressedKey = EndPress(touch);
        if (pressedKey == null) return;

        (int row, int column) = GetSquare(touch);
        if (pressedKey == FightBoard.GetKey(row, column)) Tapped(pressedKey);
    }

    /// <returns>
    /// The square that was pressed; null if the finger wasn't pressed on a square or has already swiped, or if something such as
    /// the tutorial has covered the square since then.
    /// </returns>
    private string? EndPress(PointerEvent touch)
    {
        if (!_presses.Remove(touch.Finger, out Press press)) return null;

        PressChanged(press.Key, false);
        bool isCovered = App.Current.Root.NodeAt(press.Position.X, press.Position.Y) != _board;
        return isCovered ? null : press.Key;
    }

    private (int Row, int Column) GetSquare(PointerEvent touch)
    {
        (float x, float y) = _board.GlobalToLocal(touch.X, touch.Y);
        int column = Math.Clamp((int)(x / FightUtil.gridCellSize), 0, FightBoard.Columns - 1);
        int rowFromTop = Math.Clamp((int)(y / FightUtil.gridCellSize), 0, FightBoard.Rows - 1);
        return (FightBoard.Rows - 1 - rowFromTop, column);
    }

    /// <summary>The square on which a finger was pressed, and the finger's position on the screen.</summary>
    private readonly record struct Press(int Row, int Column, Vector2 Position)
    {
        public string Key => FightBoard.GetKey(Row, Column);
    }
}
