using System.Numerics;
using SkiaSharp;
using VelkGame;

namespace UIPrefab;

// The effects of special items when they're activated or fused.
public partial class UI_FightView
{
    private const float BeamSeconds = 0.1f, BeamInterval = 0.03f;

    void IFightView.ToSpecialShow(IReadOnlyList<SpecialItemEvent> specials)
    {
        foreach (EMElementType type in specials.Select(special => special.Item.Type).Distinct()) PlaySpecialSound(type);
        foreach (SpecialItemEvent special in specials)
        {
            if (GetItemCell(special.Item.Key) is not { } cell) continue;
            ShowSpecialEffect(special.Item.Type, cell);
            cell.HideItem();
            for (int i = 0; i < special.Beams.Count; i++)
                if (special.Beams[i] != special.Item.Key) SendBeam(cell, special.Beams[i], i * BeamInterval, BeamSeconds, null);
        }
    }

    void IFightView.ToFuseShow(FusionEvent fusion)
    {
        if (GetItemCell(fusion.Click.Key) is not { } click || GetItemCell(fusion.Fuse.Key) is not { } partner) return;
        Effect.Show(m_nearSpecialContainer, "fx_mix", click.CenterX, click.CenterY);
        partner.ToFuseShow(click, fusion.FlySeconds, () =>
        {
            click.UpdateNearSpecialShow(false);
            partner.UpdateNearSpecialShow(false);
            ShowFusion(fusion, click);
        });
    }

    private void ShowFusion(FusionEvent fusion, UI_ItemCell target)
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
        Effect.Show(m_nearSpecialContainer, effect, target.CenterX, target.CenterY, 1.4f);
        target.PlayBuildup(fusion.EffectSeconds);

        ItemSnapshot at = fusion.Click;
        switch (fusion.Type)
        {
            case EMFuseType.Rocket_Rocket:
                After(fusion.EffectSeconds, () =>
                {
                    ShowSpecialEffect(EMElementType.RocketRow, target);
                    ShowSpecialEffect(EMElementType.RocketColumn, target);
                });
                break;
            case EMFuseType.Bomb_RocketRow or EMFuseType.Bomb_RocketColumn:
                bool isRow = fusion.Type == EMFuseType.Bomb_RocketRow;
                After(fusion.EffectSeconds, () =>
                {
                    for (int beside = -1; beside <= 1; beside++)
                    {
                        Vector2 place = at.Position + beside * FightUtil.gridCellSize * (isRow ? Vector2.UnitY : Vector2.UnitX);
                        string key = FightBoard.GetKey(
                            (int)place.Y / FightUtil.gridCellSize, (int)place.X / FightUtil.gridCellSize);
                        if (GetItemCell(key) is { } cell)
                            ShowSpecialEffect(isRow ? EMElementType.RocketRow : EMElementType.RocketColumn, cell);
                    }
                });
                break;
            case EMFuseType.Bomb_Element or EMFuseType.Rocket_Element:
                ShowConversion(fusion, target);
                break;
        }
    }

    /// <summary>Sends a beam to each item of a color, which turns it into the special item that was fused with the orb.</summary>
    private void ShowConversion(FusionEvent fusion, UI_ItemCell source)
    {
        int sent = 0;
        foreach (ItemSnapshot item in fusion.Area)
        {
            if (item.Key == fusion.Click.Key || item.Key == fusion.Fuse.Key) continue;
            float delay = (fusion.FlySeconds + fusion.EffectSeconds) / fusion.Area.Count * sent++;
            SendBeam(source, item.Key, delay, 0.2f, cell => cell.TurnInto(item.Type));
        }
    }

    private void SendBeam(UI_ItemCell from, string key, float delay, float seconds, Action<UI_ItemCell>? onArrived) =>
        After(delay, () =>
        {
            if (GetItemCell(key) is not { } to) return;
            string color = from.ColorName;
            var line = new Effect($"fx_book_line-{color}");
            line.SetPosition(from.CenterX, from.CenterY);
            var light = new Trail(
                line, (0, SKColors.White), (0.4f, ElementLook.GetLightColor((int)from.Item.Color))) { Thickness = 16 };
            m_nearSpecialContainer.Add(light);
            m_nearSpecialContainer.Add(line);
            line.MoveTo(to.CenterX, to.CenterY, seconds).Ease(Ease.Linear).OnComplete(() =>
            {
                line.FinishFlight(light);
                Effect.Show(m_nearSpecialContainer, $"fx_book_impact-{color}", to.CenterX, to.CenterY, 0.6f);
                onArrived?.Invoke(to);
            });
        });

    /// <summary>Shows the effect of a special item on the board.</summary>
    private void ShowSpecialEffect(EMElementType type, UI_ItemCell cell)
    {
        string color = cell.ColorName;
        switch (type)
        {
            case EMElementType.Bomb:
                Effect.Show(m_nearSpecialContainer, "fx_boom5", cell.CenterX, cell.CenterY);
                Shake(5);
                break;
            case EMElementType.RocketRow:
                Effect.Show(m_nearSpecialContainer, $"fx_feibiao_01-{color}", cell.CenterX, cell.CenterY);
                break;
            case EMElementType.RocketColumn:
                Effect.Show(m_nearSpecialContainer, $"fx_feibiao_02-{color}", cell.CenterX, cell.CenterY);
                break;
            case EMElementType.Element:
                Effect.Show(m_nearSpecialContainer, $"fx_book_01-{color}", cell.CenterX, cell.CenterY);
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
        if (sound != "") SoundManager.Instance.Play2DSound(sound);
    }
}
