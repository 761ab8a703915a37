using SkiaSharp;
using VelkGame;

namespace UIPrefab;

/// <summary>A number or label that rises above a fighter when something happens to it.</summary>
public partial class UI_FlutterTextItem
{
    private const float LabelWidth = 200, LabelHeight = 44, LabelOffset = 50, MonsterLabelOffset = 96, IconGap = 4;

    /// <summary>Labels above heroes are narrower, because the heroes stand side by side.</summary>
    private const float HeroLabelWidth = 128;

    /// <summary>Height of a number, the margin that's added to its width, and the gap between two numbers.</summary>
    private const float NumberHeight = 40, NumberMargin = 20, NumberGap = 2;

    /// <summary>
    /// MinY keeps numbers and labels below the buttons. Once they have faded to FadedAlpha, others may cover them.
    /// </summary>
    private const float MinY = 84, FadedAlpha = 0.7f;

    /// <summary>The area of the number or label before it rises.</summary>
    private SKRect _startArea;

    private SKRect CurrentArea =>
        SKRect.Create(_startArea.Left, _startArea.Top + OffsetY, _startArea.Width, _startArea.Height);

    /// <summary>Shows damage, healing or another effect on a fighter.</summary>
    internal static void Show(Node layer, IFighterView fighter, DamageData damage)
    {
        (string color, float scale, string label) = GetDamageStyle(damage);
        (float x, float y) = fighter.FlutterPanel.LocalToNode(layer, 0, 0);
        if (label != "") ShowLabel(layer, fighter, label, x, y);
        if (damage.DamageType is EMDamageType.Shield or EMDamageType.Immune) return;

        UI_FlutterTextItem item = CreateInstance();
        SKSize size = item.SetNumber(damage, color, scale);
        // Many soldiers can hit a monster at once, so its numbers may appear next to each other. Heroes are hit by one attack
        // after another.
        bool canMoveSideways = fighter.Fighter is MonsterData;
        item.PlaceAndRise(layer, x, y, size, canMoveSideways, onFinished: () => { });
    }

    private static void ShowLabel(Node layer, IFighterView fighter, string label, float x, float y)
    {
        // Many soldiers can cause these labels at once, so they aren't repeated while they're visible.
        bool isRepeated = !fighter.VisibleLabels.Add(label);
        bool canRepeat = label is not ("WEAK" or "STRONG!" or "HERO-MISSING");
        if (isRepeated && !canRepeat) return;

        bool isMonster = fighter.Fighter is MonsterData;
        float offset = isMonster ? MonsterLabelOffset : LabelOffset;
        UI_FlutterTextItem item = CreateInstance();
        SKSize size = item.SetLabel(label, maxWidth: isMonster ? LabelWidth : HeroLabelWidth);
        item.PlaceAndRise(layer, x, y - offset, size, canMoveSideways: false, () => fighter.VisibleLabels.Remove(label));
    }

    /// <summary>Returns the color and scale of a damage number, and the label that's shown with it, which may be empty.</summary>
    private static (string Color, float Scale, string Label) GetDamageStyle(DamageData damage)
    {
        // Soldiers without a hero only deal one point of damage.
        bool isHeroMissing = damage is { DamageType: EMDamageType.Attack, DamageValue: 1, Attacker: null };
        if (isHeroMissing) return ("grey", 1, "HERO-MISSING");

        // The labels are IDs of localized texts, so "CRITCAL" has to stay misspelled.
        return damage.DamageType switch
        {
            EMDamageType.AddHP or EMDamageType.DrainLife or EMDamageType.Revive => ("green", 1, ""),
            EMDamageType.Rebound => ("yellow", 1, "RETURN"),
            EMDamageType.Crit => ("red", 1.3f, "CRITCAL"),
            EMDamageType.Parry => ("blue", 0.7f, "BLOCK"),
            EMDamageType.Immune => ("yellow", 1, "IMMUNE!"),
            EMDamageType.Shield => ("yellow", 1, "ABSORB!"),
            EMDamageType.Buff => ("yellow", 1, ""),
            _ => GetElementAdvantageStyle(damage.RestrainType),
        };
    }

    private static (string Color, float Scale, string Label) GetElementAdvantageStyle(EMRestrainType type) => type switch
    {
        EMRestrainType.Weak => ("grey", 0.9f, "WEAK"),
        EMRestrainType.Strong => ("orange", 1.1f, "STRONG!"),
        _ => ("yellow", 1, ""),
    };

    private SKSize SetNumber(DamageData damage, string color, float scale)
    {
        SetScale(scale, scale);
        // Critical hits are drawn in front of other numbers.
        SortingOrder = damage.DamageType == EMDamageType.Crit ? 1 : 0;
        m_text.LookName = $"blow hit-{color} over-scene";
        m_text.PlainText = $"{damage.DamageValue}";

        m_TextIcon.Visible = damage.DamageType == EMDamageType.Buff && !Effect.IsNone(damage.DamageIconPath);
        m_TextIcon.Icon = damage.DamageIconPath;
        m_TextIcon.X = (Width - m_text.TextWidth) / 2 - m_TextIcon.Width - IconGap;
        return new SKSize((m_text.TextWidth + NumberMargin) * scale, NumberHeight * scale);
    }

    private SKSize SetLabel(string label, float maxWidth)
    {
        m_text.Visible = false;
        m_Icon.Visible = true;
        m_Icon.Icon = Localize(label);

        Picture picture = m_Icon.Picture!;
        float scale = Math.Min(maxWidth / picture.Width, LabelHeight / picture.Height);
        m_Icon.SetSize(picture.Width * scale, picture.Height * scale);
        m_Icon.SetPosition((Width - m_Icon.Width) / 2, (Height - m_Icon.Height) / 2);
        return new SKSize(m_Icon.Width, m_Icon.Height);
    }

    /// <summary>
    /// Adds the number or label at a position and lets it rise. If it would cover others, it starts next to them or above them.
    /// </summary>
    private void PlaceAndRise(Node layer, float x, float y, SKSize size, bool canMoveSideways, Action onFinished)
    {
        SKRect[] others = GetOccupiedAreas(layer);
        float sideStep = size.Width + NumberGap;
        float[] sideSteps = canMoveSideways ? [0, sideStep, -sideStep] : [0];
        IEnumerable<SKRect> freeAreas = sideSteps.Select(step => FindFreeArea(layer, others, x + step, y, size));

        // Choose the lowest area, which is closest to the fighter.
        _startArea = freeAreas.MaxBy(area => area.Top);
        SetPosition(_startArea.MidX - Width / 2, _startArea.MidY - Height / 2);
        layer.Add(this);
        m_rise.Play(Finish);

        void Finish()
        {
            onFinished();
            Dispose();
        }
    }

    /// <summary>Returns the areas of all numbers and labels that must not be covered.</summary>
    private static SKRect[] GetOccupiedAreas(Node layer)
    {
        IEnumerable<UI_FlutterTextItem> items = layer.Children.OfType<UI_FlutterTextItem>();
        return [.. items.Where(item => item.Alpha > FadedAlpha).Select(item => item.CurrentArea)];
    }

    /// <summary>
    /// Returns the area around a position or, if that would cover other numbers, the first free one above them.
    /// </summary>
    private static SKRect FindFreeArea(Node layer, SKRect[] others, float centerX, float centerY, SKSize size)
    {
        // Keep the number on the screen, which is wider than the layer.
        float screenLeft = -layer.X;
        float screenRight = layer.Width + layer.X;
        float left = Math.Clamp(centerX - size.Width / 2, screenLeft, screenRight - size.Width);
        SKRect area = SKRect.Create(left, centerY - size.Height / 2, size.Width, size.Height);
        int coveredIndex = Array.FindIndex(others, area.IntersectsWith);
        while (coveredIndex >= 0)
        {
            // Try again above the number that would be covered.
            area.Location = new SKPoint(left, others[coveredIndex].Top - NumberGap - size.Height);
            coveredIndex = Array.FindIndex(others, area.IntersectsWith);
        }

        float top = Math.Max(area.Top, MinY - layer.Y);
        return SKRect.Create(left, top, size.Width, size.Height);
    }
}
