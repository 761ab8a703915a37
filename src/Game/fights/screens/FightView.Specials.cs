/*
 * Plays the sounds, effects and beams of special items, and hides or converts the items in the
 * cells they affect. ToSpecialShow handles items that go off on their own. ToFuseShow first lets
 * one item fly to the other, and its callback then starts ShowFusion, which chooses the follow-up
 * by fusion type. Beams and rockets are scheduled with After, so they look up or use cells later
 * than the call that planned them.
 */
using System.Numerics;
using SkiaSharp;
using VelkGame;

namespace UIPrefab;

// Shows the effects of special items when they're activated or fused.
public partial class UI_FightView
{
    /// <summary>
    /// Beams leave one after the other: the beam at index 10 starts after 10 * 0.03 = 0.3 seconds
    /// and arrives at 0.4.
    /// </summary>
    private const float BeamSeconds = 0.1f, BeamInterval = 0.03f;

    void IFightView.ToSpecialShow(IReadOnlyList<SpecialItemEvent> specials)
    {
        // Each type sounds once, so three bombs that go off together make one bang instead of
        // three overlapping ones.
        IEnumerable<EMElementType> types = specials.Select(special => special.Item.Type).Distinct();
        foreach (EMElementType type in types) PlaySpecialSound(type);

        foreach (SpecialItemEvent special in specials)
        {
            if (GetItemCell(special.Item.Key) is not { } cell) continue;

            ShowSpecialItemEffect(special.Item.Type, cell);
            cell.HideItem();
            // The beams read their color from the cell after its item is hidden, so HideItem must
            // leave the cell's Item and ColorName usable.
            SendBeams(cell, special);
        }
    }

    void IFightView.ToFuseShow(FusionEvent fusion)
    {
        // Both cells are needed, as the partner flies and the target receives it. If either is
        // missing, the fusion is neither heard nor seen.
        if (GetItemCell(fusion.Click.Key) is not { } target || GetItemCell(fusion.Fuse.Key) is not { } partner) return;

        Effect.Show(m_nearSpecialContainer, "fx_mix", target.CenterX, target.CenterY);
        partner.ToFuseShow(target, fusion.FlySeconds, ShowFusionOnArrival);

        void ShowFusionOnArrival()
        {
            target.UpdateNearSpecialShow(false);
            partner.UpdateNearSpecialShow(false);
            ShowFusion(fusion, target);
        }
    }

    private void ShowFusion(FusionEvent fusion, UI_ItemCell target)
    {
        (string sound, string effect) = GetFusionSoundAndEffect(fusion.Type);
        SoundManager.Instance.Play2DSound(sound);
        Effect.Show(m_nearSpecialContainer, effect, target.CenterX, target.CenterY, scale: 1.4f);
        target.PlayFusionBuildup(fusion.EffectSeconds);

        // Two bombs or two orbs have no case here: their sound, effect and buildup are all that
        // this method shows for them.
        switch (fusion.Type)
        {
            case EMFuseType.Rocket_Rocket:
                After(fusion.EffectSeconds, () =>
                {
                    ShowSpecialItemEffect(EMElementType.RocketRow, target);
                    ShowSpecialItemEffect(EMElementType.RocketColumn, target);
                });
                break;
            case EMFuseType.Bomb_RocketRow or EMFuseType.Bomb_RocketColumn:
                bool isRow = fusion.Type == EMFuseType.Bomb_RocketRow;
                After(fusion.EffectSeconds, () => ShowThreeRockets(fusion.Click.Position, isRow));
                break;
            case EMFuseType.Bomb_Element or EMFuseType.Rocket_Element:
                ShowOrbConversion(fusion, target);
                break;
        }
    }

    /// <summary>
    /// The last arm serves both fusions of a bomb with a rocket, as the rocket's direction changes
    /// neither sound nor effect.
    /// </summary>
    private static (string Sound, string Effect) GetFusionSoundAndEffect(EMFuseType type) => type switch
    {
        EMFuseType.Bomb_Bomb => ("Bomb_Bomb", "fx_superboom"),
        EMFuseType.Rocket_Rocket => ("Rocket_Rocket", "fx_doubleflash"),
        EMFuseType.Element_Element => ("ElementsBall_ElementsBall", "fx_doubleelemix"),
        EMFuseType.Bomb_Element => ("Bomb_ElementsBall", "fx_superelemix"),
        EMFuseType.Rocket_Element => ("Rocket_ElementsBall", "fx_superelemix"),
        _ => ("Bomb_Rocket", "fx_rocket_bomb_mix"),
    };

    /// <summary>Shows rockets in the row or column of a position and in both of its neighbors.</summary>
    private void ShowThreeRockets(Vector2 position, bool isRow)
    {
        EMElementType rocket = isRow ? EMElementType.RocketRow : EMElementType.RocketColumn;
        // One step across the rockets' direction. For a row, only Y changes, so a position in row
        // 4 gives rows 3, 4 and 5.
        Vector2 nextLine = FightUtil.gridCellSize * (isRow ? Vector2.UnitY : Vector2.UnitX);
        for (int line = -1; line <= 1; line++)
        {
            Vector2 square = position + line * nextLine;
            int row = (int)square.Y / FightUtil.gridCellSize;
            int column = (int)square.X / FightUtil.gridCellSize;
            UI_ItemCell? cell = GetItemCell(FightBoard.GetKey(row, column));
            // At the edge of the board, a neighboring line may have no cell. The other lines are
            // still shown.
            if (cell != null) ShowSpecialItemEffect(rocket, cell);
        }
    }

    /// <summary>
    /// Sends a beam to each item of the orb's color. The beams turn these items into the kind of special item that was fused with
    /// the orb.
    /// </summary>
    private void ShowOrbConversion(FusionEvent fusion, UI_ItemCell source)
    {
        float totalSeconds = fusion.FlySeconds + fusion.EffectSeconds;
        // Divides by all items in the area, including fused ones that get no beam. With 1.2
        // seconds and 12 items, a beam leaves every 0.1 seconds. An empty area gives infinity,
        // which no beam uses.
        float interval = totalSeconds / fusion.Area.Count;
        int count = 0;
        foreach (ItemSnapshot item in fusion.Area)
        {
            bool isFused = item.Key == fusion.Click.Key || item.Key == fusion.Fuse.Key;
            if (isFused) continue;

            SendBeam(source, item.Key, delay: interval * count, seconds: 0.2f, cell => cell.TurnIntoSpecialItem(item.Type));
            // Counts only the beams that are sent, so skipping a fused item leaves no gap in the
            // rhythm.
            count++;
        }
    }

    /// <summary>Sends beams from a special item to the squares that it clears.</summary>
    private void SendBeams(UI_ItemCell source, SpecialItemEvent special)
    {
        for (int i = 0; i < special.Beams.Count; i++)
        {
            string key = special.Beams[i];
            // The item's own square gets no beam but keeps its place in the timing: if it comes
            // first, the first beam leaves after 0.03 seconds.
            if (key != special.Item.Key) SendBeam(source, key, delay: i * BeamInterval, BeamSeconds, onArrived: null);
        }
    }

    private void SendBeam(UI_ItemCell from, string key, float delay, float seconds, Action<UI_ItemCell>? onArrived)
    {
        After(delay, Send);

        void Send()
        {
            // The target is looked up when the beam leaves, not when it's scheduled. Without a
            // cell there's no beam, and onArrived isn't called.
            if (GetItemCell(key) is not { } to) return;

            string colorName = from.ColorName;
            SKColor color = ElementLook.GetLightColor((int)from.Item.Color);
            var beam = new Effect($"fx_book_line-{colorName}");
            beam.SetPosition(from.CenterX, from.CenterY);
            var trail = new Trail(beam, (0, SKColors.White), (0.4f, color)) { Thickness = 16 };
            m_nearSpecialContainer.Add(trail);
            m_nearSpecialContainer.Add(beam);
            beam.MoveTo(to.CenterX, to.CenterY, seconds).Ease(Ease.Linear).OnComplete(FinishBeam);

            void FinishBeam()
            {
                beam.HideAndDisposeAfterTrail(trail);
                Effect.Show(m_nearSpecialContainer, $"fx_book_impact-{colorName}", to.CenterX, to.CenterY, scale: 0.6f);
                onArrived?.Invoke(to);
            }
        }
    }

    /// <summary>Shows the effect of a special item on the board.</summary>
    private void ShowSpecialItemEffect(EMElementType type, UI_ItemCell cell)
    {
        // Rockets and orbs have an effect for each color, whereas bombs of all colors share one.
        string? effect = type switch
        {
            EMElementType.Bomb => "fx_boom5",
            EMElementType.RocketRow => $"fx_feibiao_01-{cell.ColorName}",
            EMElementType.RocketColumn => $"fx_feibiao_02-{cell.ColorName}",
            EMElementType.Element => $"fx_book_01-{cell.ColorName}",
            _ => null,
        };
        Effect.Show(m_nearSpecialContainer, effect, cell.CenterX, cell.CenterY);
        if (type == EMElementType.Bomb) Shake(strength: 5);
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
        if (sound != "") SoundManager.Instance.Play2DSound(sound);
    }
}
