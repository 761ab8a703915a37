using SkiaSharp;
using VelkGame;

namespace UIPrefab;

/// <summary>A number or label that rises above a fighter when something happens to it.</summary>
public partial class UI_FlutterTextItem
{
    private const float MarkWidth = 200, MarkHeight = 44, MarkRise = 50, MarkRiseOverMany = 96, BesideNumber = 4;

    /// <summary>Labels above heroes are narrower, because the heroes stand side by side.</summary>
    private const float HeroMarkWidth = 128;

    /// <summary>Size of a number, and the gap that keeps two numbers apart.</summary>
    private const float NumberHeight = 40, NumberMargin = 20, Apart = 2;

    /// <summary>Top limit, which is below the buttons, and the opacity below which others may cover an item.</summary>
    private const float Highest = 84, Faded = 0.7f;

    /// <summary>The area that it covers before it rises.</summary>
    private SKRect _covered;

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
        if (mark != "" && (fighter.RisingWords.Add(mark) || !isSaidOnce))
        {
            UI_FlutterTextItem word = CreateInstance();
            SKSize size = word.Say(mark, isOneOfMany ? MarkWidth : HeroMarkWidth);
            word.Rise(layer, x, y - (isOneOfMany ? MarkRiseOverMany : MarkRise), size, mayStandBeside: false,
                () => fighter.RisingWords.Remove(mark));
        }
        if (damage.DamageType is EMDamageType.Shield or EMDamageType.Immune) return;

        UI_FlutterTextItem number = CreateInstance();
        number.SetScale(scale, scale);
        number.m_text.LookName = $"blow hit-{color} over-scene";
        number.m_text.PlainText = $"{damage.DamageValue}";
        number.SortingOrder = damage.DamageType == EMDamageType.Crit ? 1 : 0;
        number.m_TextIcon.Visible = damage.DamageType == EMDamageType.Buff && !Effect.IsNone(damage.DamageIconPath);
        number.m_TextIcon.Icon = damage.DamageIconPath;
        number.m_TextIcon.X = (number.Width - number.m_text.TextWidth) / 2 - number.m_TextIcon.Width - BesideNumber;
        var room = new SKSize((number.m_text.TextWidth + NumberMargin) * scale, NumberHeight * scale);
        number.Rise(layer, x, y, room, mayStandBeside: isOneOfMany, () => { });
    }

    private SKSize Say(string mark, float width)
    {
        m_text.Visible = false;
        m_Icon.Visible = true;
        m_Icon.Icon = Localize(mark);
        Picture word = m_Icon.Picture!;
        float size = Math.Min(width / word.Width, MarkHeight / word.Height);
        m_Icon.SetSize(word.Width * size, word.Height * size);
        m_Icon.SetPosition((Width - m_Icon.Width) / 2, (Height - m_Icon.Height) / 2);
        return new SKSize(m_Icon.Width, m_Icon.Height);
    }

    /// <summary>Rises from a position, or from the nearest one beside or above it where it doesn't cover other items.</summary>
    private void Rise(Node layer, float x, float y, SKSize size, bool mayStandBeside, Action gone)
    {
        SKRect[] others =
        [
            .. from item in layer.Children.OfType<UI_FlutterTextItem>()
               where item.Alpha > Faded
               select SKRect.Create(item._covered.Left, item._covered.Top + item.OffsetY, item._covered.Width, item._covered.Height),
        ];
        float[] besides = mayStandBeside ? [0, size.Width + Apart, -size.Width - Apart] : [0];
        _covered = besides.Select(Above).MaxBy(place => place.Top);
        SetPosition(_covered.MidX - Width / 2, _covered.MidY - Height / 2);
        layer.Add(this);
        m_rise.Play(() =>
        {
            gone();
            Dispose();
        });

        SKRect Above(float beside)
        {
            // Keep it on the screen.
            float left = Math.Clamp(x + beside - size.Width / 2, -layer.X, layer.Width + layer.X - size.Width);
            SKRect place = SKRect.Create(left, y - size.Height / 2, size.Width, size.Height);
            while (others.FirstOrDefault(place.IntersectsWith) is { IsEmpty: false } other)
                place.Location = new SKPoint(left, other.Top - Apart - size.Height);
            return SKRect.Create(left, Math.Max(place.Top, Highest - layer.Y), size.Width, size.Height);
        }
    }
}
