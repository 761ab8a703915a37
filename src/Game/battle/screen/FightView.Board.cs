/*
 * Draws the board of a fight and plays the effects and sounds of swaps, clears, special items and
 * fusions. InitBoard passes touches on to _fight, and the IFightView methods show what became of
 * the board. Cells are kept in _cells by the key of their square. UpdateItems creates them and has
 * to run first, because the other methods look cells up there and skip keys that have none.
 * Staggered steps go through After, so a cell may have changed by the time its step runs.
 */
using System.Numerics;
using VelkGame;

namespace UIPrefab;

// The board: what lies on its squares, and what becomes of it.
public partial class UI_FightView
{
    private const float LineSeconds = 0.1f, BetweenLines = 0.03f, SpreadSeconds = 0.022f;

    /// <summary>
    /// How much a clear grows in size per chained clear after the first; it doesn't affect the
    /// volume.
    /// </summary>
    private const float Louder = 0.18f;
    /// <summary>
    /// From this many items on, a clear shakes the items even without a chain.
    /// </summary>
    private const int LargeClear = 6;

    private readonly Dictionary<string, UI_ItemCell> _cells = [];

    /// <summary>How many clears the bout has chained so far: each one looks and sounds larger.</summary>
    private int _combo = 1;

    /// <summary>
    /// The cells that are pushed down now, kept so that the next call of Press can release exactly
    /// these.
    /// </summary>
    private readonly List<UI_ItemCell> _pressed = [];

    /// <summary>What lies on a square; null for a square outside of the board.</summary>
    public UI_ItemCell? GetItemCell(string skey) => _cells.GetValueOrDefault(skey);

    /// <summary>
    /// Needs _fight to be set, since the handlers bind to its methods. Swipes are only handled if
    /// it's a FightController2.
    /// </summary>
    private void InitBoard() => new BoardTouches(m_gridPanel)
    {
        Tapped = _fight.ItemClick,
        Swiped = _fight is FightController2 slide ? slide.Swipe : null,
        Pressed = Press,
    };

    void IFightView.UpdateGrids(IReadOnlyList<ItemShow> squares)
    {
        foreach (ItemShow square in squares)
        {
            // Squares of type None get no tile and stay open as holes in the board.
            if (square.Type == EMElementType.None) continue;
            Vector2 middle = Middle(square.Position);
            // One step along either axis changes the quotient by one, so neighbouring tiles
            // alternate like a chessboard.
            bool isEven = ((int)(square.Position.X + square.Position.Y) / FightUtil.gridCellSize) % 2 == 0;
            var tile = new Image { Icon = isEven ? "cell-a" : "cell-b", Touchable = false };
            tile.SetSize(FightUtil.gridCellSize, FightUtil.gridCellSize);
            tile.SetPosition(middle.X - tile.Width / 2, middle.Y - tile.Height / 2);
            m_gridPanel.Add(tile);
        }
    }

    void IFightView.UpdateItems(IReadOnlyList<ItemShow> items)
    {
        foreach (ItemShow item in items)
        {
            // A cell belongs to a square, not to an item: it's created when its key first turns
            // up, and later items on that square reuse it.
            if (!_cells.TryGetValue(item.Key, out UI_ItemCell? cell))
            {
                _cells[item.Key] = cell = UI_ItemCell.CreateInstance();
                cell.Name = item.Key;
                m_itemPanel.Add(cell);
            }
            cell.UpdateData(item);
        }
    }

    void IFightView.UpdateNearSpecialShow(IReadOnlyList<ItemShow> items)
    {
        foreach (ItemShow item in items) GetItemCell(item.Key)?.UpdateNearSpecialShow(item.NearSpecial);
    }

    void IFightView.HintOperatin(IReadOnlyList<string>? keys)
    {
        // Null or an empty list turns all hints off. A list with keys only adds hints, so earlier
        // ones stay until such a clearing call.
        if (keys is null or []) foreach (UI_ItemCell cell in _cells.Values) cell.HintOperatin(false);
        else foreach (string key in keys) GetItemCell(key)?.HintOperatin(true);
    }

    void IFightView.SelectCellShow(string? key)
    {
        // A null key matches no item, so it clears the selection.
        foreach (UI_ItemCell cell in _cells.Values) cell.SetSelect(cell.Item.Key == key);
    }

    void IFightView.ExChangeShow(string key1, string key2, bool stands)
    {
        // If either cell is missing, the swap gets neither a movement nor a sound.
        if (GetItemCell(key1) is not { } one || GetItemCell(key2) is not { } other) return;
        SoundManager.Instance.Play2DSound(stands ? "sc_chip_swap" : "sc_chip_swapno");
        if (!stands)
        {
            one.ExChangeBack(other);
            other.ExChangeBack(one);
            return;
        }
        // What lies on the squares has changed places already: each comes from the other's square.
        (ItemShow first, ItemShow second) = (one.Item, other.Item);
        one.ExChangeDel(second);
        other.ExChangeDel(first);
    }

    void IFightView.ItemRefused(string key, int reason)
    {
        if (reason is 1 or 4) GetItemCell(key)?.ShakePosition();
    }

    void IFightView.ToNormDelShow(IReadOnlyList<ItemShow> items)
    {
        // Without this, the clamps below would play a clearing sound for a count of 0.
        if (items.Count == 0) return;
        bool isTap = _fight is FightController;
        // Counts outside the range share the nearest sound: 9 items play Clear_Elements7 in a tap
        // fight and sc_chip_elimination3 in others.
        SoundManager.Instance.Play2DSound(
            isTap ? $"Clear_Elements{Math.Clamp(items.Count, 2, 7)}" : $"sc_chip_elimination{Math.Clamp(items.Count, 1, 3)}");
        if (isTap && _combo > 1) SoundManager.Instance.Play2DSound($"sc_chip_combo{Math.Min(_combo, 5)}");
        // The third clear in a chain has size 1 + 0.18 * 2 = 1.36. Growth stops at the fifth, with
        // 1.72.
        float size = 1 + Louder * Math.Min(_combo - 1, 4);
        // The strength grows with the chain up to 7: a first clear of 6 items shakes with 3, the
        // third in a chain with 5.
        if (_combo > 2 || items.Count >= LargeClear) m_itemPanel.Shake(0.25, Math.Min(2 + _combo, 7), 30);
        // The burst spreads from where it began.
        foreach (ItemShow item in items)
        {
            // The first item counts as the origin, so the order of the list matters. An item 3
            // squares away gets 3 * 0.022 = 0.066 seconds.
            float squares = Vector2.Distance(item.Position, items[0].Position) / FightUtil.gridCellSize;
            GetItemCell(item.Key)?.ToDelShow(m_nearSpecialContainer, size, squares * SpreadSeconds);
        }
    }

    void IFightView.ToDelObstacleShow(IReadOnlyList<ItemShow> items)
    {
        foreach (ItemShow item in items) GetItemCell(item.Key)?.ToDelObstacleShow(item, m_nearSpecialContainer);
    }

    void IFightView.ToSpecialShow(IReadOnlyList<SpecialShow> specials)
    {
        // Several specials of the same type going off together play their sound only once.
        foreach (EMElementType type in specials.Select(special => special.Item.Type).Distinct()) PlaySpecialSound(type);
        foreach (SpecialShow special in specials)
        {
            if (GetItemCell(special.Item.Key) is not { } cell) continue;
            ShowSpecial(special.Item.Type, cell);
            cell.Vanish();
            // Beams start one after another: the third leaves after 0.06 seconds and lands at
            // 0.16. The special's own square is skipped but still uses up its turn.
            for (int i = 0; i < special.Beams.Count; i++)
                if (special.Beams[i] != special.Item.Key) SendLine(cell, special.Beams[i], i * BetweenLines, LineSeconds, null);
        }
    }

    void IFightView.ToFuseShow(FuseShow fusion)
    {
        if (GetItemCell(fusion.Click.Key) is not { } click || GetItemCell(fusion.Fuse.Key) is not { } partner) return;
        Effect.Show(m_nearSpecialContainer, "fx_mix", click.MiddleX, click.MiddleY);
        // The partner goes to the tapped cell first. Only its callback ends the glow of both cells
        // and starts the joint effect.
        partner.ToFuseShow(click, fusion.FlySeconds, () =>
        {
            click.UpdateNearSpecialShow(false);
            partner.UpdateNearSpecialShow(false);
            FuseSpecial(fusion, click);
        });
    }

    /// <summary>All that a tap would clear gives way under the finger.</summary>
    private void Press(string key, bool isDown)
    {
        // Release comes before the check below, so cells don't stay pushed down when the finger
        // lifts or the view is masked.
        foreach (UI_ItemCell cell in _pressed) cell.Press(false);
        _pressed.Clear();
        if (!isDown || IsMasked) return;
        // OfType drops the nulls of keys that have no cell.
        _pressed.AddRange(_fight.TouchedWith(key).Select(GetItemCell).OfType<UI_ItemCell>());
        foreach (UI_ItemCell cell in _pressed) cell.Press(true);
    }

    /// <summary>
    /// Plays the pair's sound and effect, then its follow-up. Bomb_Bomb and Element_Element have
    /// none here; both kinds of bomb and rocket use the default sound and effect.
    /// </summary>
    private void FuseSpecial(FuseShow fusion, UI_ItemCell click)
    {
        (string sound, string effect) = fusion.Type switch
        {
            EMFuseType.Bomb_Bomb => ("Bomb_Bomb", "fx_superboom"),
            EMFuseType.Rocket_Rocket => ("Rocket_Rocket", "fx_doubleflash"),
            EMFuseType.Element_Element => ("ElementsBall_ElementsBall", "fx_doubleelemix"),
            EMFuseType.Bomb_Element => ("Bomb_ElementsBall", "fx_superelemix"),
            EMFuseType.Rocket_Element => ("Rocket_ElementsBall", "fx_superelemix"),
            _ => ("Bomb_Rocket", "fx_rocket_bomb_mix"),
        };
        SoundManager.Instance.Play2DSound(sound);
        Effect.Show(m_nearSpecialContainer, effect, click.MiddleX, click.MiddleY, 1.4f);
        click.Swell(fusion.EffectSeconds);

        ItemShow at = fusion.Click;
        switch (fusion.Type)
        {
            case EMFuseType.Rocket_Rocket:
                // A row and a column rocket from the same cell form a cross, once the joint effect
                // is over.
                After(fusion.EffectSeconds, () =>
                {
                    ShowSpecial(EMElementType.RocketRow, click);
                    ShowSpecial(EMElementType.RocketColumn, click);
                });
                break;
            case EMFuseType.Bomb_RocketRow or EMFuseType.Bomb_RocketColumn:
                bool isRow = fusion.Type == EMFuseType.Bomb_RocketRow;
                After(fusion.EffectSeconds, () =>
                {
                    // Three parallel rockets: a row rocket tapped in row 4 fires along rows 3, 4
                    // and 5, so the offset runs along Y; for a column rocket it runs along X.
                    for (int beside = -1; beside <= 1; beside++)
                    {
                        Vector2 place = at.Position + beside * FightUtil.gridCellSize * (isRow ? Vector2.UnitY : Vector2.UnitX);
                        // The key takes the row first, so Y comes before X. Past the edge of the
                        // board there's no cell, and that rocket is left out.
                        string key = FightBoard.Key((int)place.Y / FightUtil.gridCellSize, (int)place.X / FightUtil.gridCellSize);
                        if (GetItemCell(key) is { } cell)
                            ShowSpecial(isRow ? EMElementType.RocketRow : EMElementType.RocketColumn, cell);
                    }
                });
                break;
            case EMFuseType.Bomb_Element or EMFuseType.Rocket_Element:
                // Starts at once instead of after EffectSeconds, because Convert spreads its own
                // delays over that time.
                Convert(fusion, click);
                break;
        }
    }

    /// <summary>Light goes out to every item of the colour, which becomes what the element was fused with.</summary>
    private void Convert(FuseShow fusion, UI_ItemCell click)
    {
        int sent = 0;
        foreach (ItemShow item in fusion.Area)
        {
            if (item.Key == fusion.Click.Key || item.Key == fusion.Fuse.Key) continue;
            // With 12 items and 1.2 seconds in total, light leaves every 0.1 seconds. Only items
            // that get light count, so the last one leaves before the total is up.
            float delay = (fusion.FlySeconds + fusion.EffectSeconds) / fusion.Area.Count * sent++;
            // The item already carries its new type; the cell takes it on only when the light
            // lands.
            SendLine(click, item.Key, delay, 0.2f, cell => cell.Become(item.Type));
        }
    }

    /// <summary>
    /// The target cell, the colour and the starting point are read after the delay, not when this
    /// is called. Beams that change nothing on arrival pass null.
    /// </summary>
    private void SendLine(UI_ItemCell from, string key, float delay, float seconds, Action<UI_ItemCell>? arrived) =>
        After(delay, () =>
        {
            if (GetItemCell(key) is not { } to) return;
            string colour = from.ColourName;
            var line = new Effect($"fx_book_line-{colour}");
            line.SetPosition(from.MiddleX, from.MiddleY);
            m_nearSpecialContainer.Add(line);
            line.MoveTo(to.MiddleX, to.MiddleY, seconds).Ease(Ease.Linear).OnComplete(() =>
            {
                line.Dispose();
                Effect.Show(m_nearSpecialContainer, $"fx_book_impact-{colour}", to.MiddleX, to.MiddleY, 0.6f);
                arrived?.Invoke(to);
            });
        });

    /// <summary>What a special item does to the board when it goes off.</summary>
    private void ShowSpecial(EMElementType type, UI_ItemCell cell)
    {
        string colour = cell.ColourName;
        switch (type)
        {
            case EMElementType.Bomb:
                Effect.Show(m_nearSpecialContainer, "fx_boom5", cell.MiddleX, cell.MiddleY);
                // Among the specials, only a bomb shakes the whole view.
                Shake(5);
                break;
            case EMElementType.RocketRow:
                Effect.Show(m_nearSpecialContainer, $"fx_feibiao_01-{colour}", cell.MiddleX, cell.MiddleY);
                break;
            case EMElementType.RocketColumn:
                Effect.Show(m_nearSpecialContainer, $"fx_feibiao_02-{colour}", cell.MiddleX, cell.MiddleY);
                break;
            case EMElementType.Element:
                Effect.Show(m_nearSpecialContainer, $"fx_book_01-{colour}", cell.MiddleX, cell.MiddleY);
                break;
        }
    }

    private static void PlaySpecialSound(EMElementType type)
    {
        string sound = type switch
        {
            EMElementType.Bomb => "Clear_Bomb",
            EMElementType.RocketRow or EMElementType.RocketColumn => "Clear_Rocket",
            EMElementType.Element => "Clear_ElementsBall",
            _ => "",
        };
        // Types without a sound of their own stay silent.
        if (sound != "") SoundManager.Instance.Play2DSound(sound);
    }

    private void After(double seconds, Action action) => App.Current.After(seconds, action, Scope);
}
