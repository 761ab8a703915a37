using SkiaSharp;
using VelkGame;

namespace UIPrefab;

/// <summary>A number or label that rises above a fighter when something happens to it.</summary>
public partial class UI_FlutterTextItem
{
    private const float LabelWidth = 200, LabelHeight = 44, LabelOffset = 50, MonsterLabelOffset = 96, IconGap = 4;

    /// <summary>Labels above heroes are narrower, because the heroes stand side by side.</summary>
    private const float HeroLabelWidth = 128;

    /// <summary>Size of a number, and the gap that keeps two numbers apart.</summary>
    private const float NumberHeight = 40, NumberMargin = 20, NumberGap = 2;

    /// <summary>Top limit, which is below the buttons, and the opacity below which others may cover an item.</summary>
    private const float MinY = 84, FadedAlpha = 0.7f;

    /// <summary>The area that it covers before it rises.</summary>
    private SKRect _startArea;

    /// <summary>Shows damage, healing or another effect on a fighter.</summary>
    internal static void Show(Node layer, IFighterView fighter, DamageData damage)
    {
        (string color, float scale, string mark) = damage.DamageType switch
        {
            EMDamageType.AddHP or EMDamageType.DrainLife or EMDamageType.Revive => ("green", 1, ""),
            EMDamageType.Rebound => ("yellow", 1, "RETURN"),
            EMDamageType.Crit => ("red", 1.3f, "CRITCAL"),
            EMDamageType.Parry => ("blue", 0.7f, "BLOCK"),
            EMDamageType.Immune => ("yellow", 1, "IMMUNE!"),
            EMDamageType.Shield => ("yellow", 1, "ABSORB!"),
            EMDamageType.Buff => ("yellow", 1f, ""),
            _ => damage.RestrainType switch
            {
                EMRestrainType.Weak => ("grey", 0.9f, "WEAK"),
                EMRestrainType.Strong => ("orange", 1.1f, "STRONG!"),
                _ => ("yellow", 1, ""),
            },
        };
        // Soldiers without a hero only deal one point of damage.
        if (damage is { DamageType: EMDamageType.Attack, DamageValue: 1, Attacker: null })
            (color, mark) = ("grey", "HERO-MISSING");
        (float x, float y) = fighter.FlutterPanel.LocalToNode(layer, 0, 0);
        // A monster is hit by many soldiers at once, but a hero by one attack after another.
        bool isOneOfMany = fighter.Fighter is MonsterData;
        bool isSaidOnce = mark is "WEAK" or "STRONG!" or "HERO-MISSING";
        if (mark != "" && (fighter.VisibleLabels.Add(mark) || !isSaidOnce))
        {
            UI_FlutterTextItem word = CreateInstance();
            SKSize size = word.SetLabel(mark, isOneOfMany ? LabelWidth : HeroLabelWidth);
            word.Rise(layer, x, y - (isOneOfMany ? MonsterLabelOffset : LabelOffset), size, canMoveSideways: false,
                () => fighter.VisibleLabels.Remove(mark));
        }
        if (damage.DamageType is EMDamageType.Shield or EMDamageType.Immune) return;

        UI_FlutterTextItem number = CreateInstance();
        number.SetScale(scale, scale);
        number.m_text.LookName = $"blow hit-{color} over-scene";
        number.m_text.PlainText = $"{damage.DamageValue}";
        number.SortingOrder = damage.DamageType == EMDamageType.Crit ? 1 : 0;
        number.m_TextIcon.Visible = damage.DamageType == EMDamageType.Buff && !Effect.IsNone(damage.DamageIconPath);
        number.m_TextIcon.Icon = damage.DamageIconPath;
        number.m_TextIcon.X = (number.Width - number.m_text.TextWidth) / 2 - number.m_TextIcon.Width - IconGap;
        var room = new SKSize((number.m_text.TextWidth + NumberMargin) * scale, NumberHeight * scale);
        number.Rise(layer, x, y, room, canMoveSideways: isOneOfMany, () => { });
    }

    private SKSize SetLabel(string label, float maxWidth)
    {
        m_text.Visible = false;
        m_Icon.Visible = true;
        m_Icon.Icon = Localize(label);
        Picture word = m_Icon.Picture!;
        float size = Math.Min(maxWidth / word.Width, LabelHeight / word.Height);
        m_Icon.SetSize(word.Width * size, word.Height * size);
        m_Icon.SetPosition((Width - m_Icon.Width) / 2, (Height - m_Icon.Height) / 2);
        return new SKSize(m_Icon.Width, m_Icon.Height);
    }

    /// <summary>Rises from a position, or from the nearest one beside or above it where it doesn't cover other items.</summary>
    private void Rise(Node layer, float x, float y, SKSize size, bool canMoveSideways, Action onFinished)
    {
        SKRect[] others =
        [
            .. from item in layer.Children.OfType<UI_FlutterTextItem>()
               where item.Alpha > FadedAlpha
               select SKRect.Create(item._startArea.Left, item._startArea.Top + item.OffsetY, item._startArea.Width, item._startArea.Height),
        ];
        float[] besides = canMoveSideways ? [0, size.Width + NumberGap, -size.Width - NumberGap] : [0];
        _startArea = besides.Select(Above).MaxBy(place => place.Top);
        SetPosition(_startArea.MidX - Width / 2, _startArea.MidY - Height / 2);
        layer.Add(this);
        m_rise.Play(() =>
        {
            onFinished();
            Dispose();
        });

        SKRect Above(float beside)
        {
            // Keep it on the screen.
            float left = Math.Clamp(x + beside - size.Width / 2, -layer.X, layer.Width + layer.X - size.Width);
            SKRect place = SKRect.Create(left, y - size.Height / 2, size.Width, size.Height);
            while (others.FirstOrDefault(place.IntersectsWith) is { IsEmpty: false } other)
                place.Location = new SKPoint(left, other.Top - NumberGap - size.Height);
            return SKRect.Create(left, Math.Max(place.Top, MinY - layer.Y), size.Width, size.Height);
        }
    }
}
