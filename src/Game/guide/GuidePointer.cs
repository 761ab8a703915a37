using System.Globalization;
using System.Text.RegularExpressions;
using Guide;
using SkiaSharp;

namespace VelkGame;

/// <summary>
/// Highlights a target by cutting a hole into the dark overlay. Tuva's text appears on the side with more space, and a pointing
/// hand on another.
/// </summary>
public sealed partial class GuidePointer(
    Node hole, UI_GuideTip tips, UI_FingerDown down, UI_FingerLeft left, UI_FingerUp up, UI_FingerRight right)
{
    private const float CenterY = App.CanvasHeight / 2f, Gap = 24, HandSize = 130, Edge = 10;
    private const string Accent = "#B4482A";

    /// <summary>The button that skips the tutorial. It's on the right, or on the left if it would cover the hole.</summary>
    public Node? Skip { get; init; }

    /// <summary>Shows the text of a step and points at its target.</summary>
    /// <param name="target">Area of the target; null if the step only shows a text.</param>
    public void Show(GuideForcedClickConfig config, SKRect? target)
    {
        bool slides = config.ForcedType == (int)GuideForceType.Slide;
        Follow(target);
        tips.Visible = config.FairyPosition != (int)GuideFairyPosType.HideTip;
        tips.m_cAngle.SelectedIndex = Math.Clamp(config.FairyPosition - 1, 0, 2);
        tips.m_cQuick.SelectedPage = config.IfHasNext == 1 ? "next step follows" : "no next step";
        tips.m_AngleLeft.m_Face.Icon = tips.m_AngleRight.m_Face.Icon = GuideTalk.GetPicture((GuideFace)config.HeroExpression);
        tips.m_Text.Text = TextInStars.Replace(Localize(config.GuideDescription), $"[color={Accent}]$1[/color]");
        bool isBelow = target is not { } box || box.MidY < CenterY;
        // The table only says whether there's a hand. Where it appears depends on the available space.
        bool hasHand = config is { IfHasNext: not 1, IndicatingPosition: >= 0 and <= 3 };
        int hand = !hasHand ? -1 : slides ? GetSwappingHandSide(target ?? default) : GetHandSide(target ?? default, isBelow);
        tips.Y = config.DescriptionPosition.Split(';') is [_, var y]
            && float.TryParse(y, CultureInfo.InvariantCulture, out float wanted) ? wanted
            : target is not { } at ? CenterY
            : isBelow ? Math.Min(at.Bottom + Gap + (hand == 2 ? HandSize : 0), App.CanvasHeight - tips.Height - Gap)
            : Math.Max(at.Top - Gap - tips.Height - (hand == 0 ? HandSize : 0), Gap);
        Play(down, hand == 0, down.m_FlyIn, down.m_touch);
        Play(left, hand == 1, left.m_FlyIn, slides ? left.m_t0 : left.m_touch);
        Play(up, hand == 2, up.m_FlyIn, slides ? up.m_t0 : up.m_touch);
        Play(right, hand == 3, right.m_FlyIn, right.m_touch);
        if (config.AudioID != 0) SoundManager.Instance.Play2DSound($"{config.AudioID}");
    }

    /// <summary>Moves the hole to the target's current position.</summary>
    public void Follow(SKRect? target)
    {
        SKRect box = target ?? new SKRect(-Edge, -Edge, -Edge, -Edge);
        hole.SetPosition((int)box.Left - 1, (int)box.Top - 1);
        hole.SetSize((int)box.Width + 2, (int)box.Height + 2);
        if (Skip == null) return;
        Skip.X = App.CanvasWidth - Skip.Width - Gap;
        if (SkipArea.IntersectsWith(box)) Skip.X = Gap;
    }

    [GeneratedRegex(@"\*(.+?)\*")]
    private static partial Regex TextInStars { get; }

    /// <summary>
    /// Returns where the hand appears: 0 for above the target, 1 for the right, 2 for below, 3 for the left. It avoids the text
    /// if there's enough space.
    /// </summary>
    private int GetHandSide(SKRect target, bool isTextBelow)
    {
        // The skip button would cover a hand above the target.
        bool isUnderSkip = SKRect.Create(target.MidX - HandSize / 2, target.Top - HandSize, HandSize, HandSize).IntersectsWith(SkipArea);
        if (isTextBelow && target.Top > HandSize && !isUnderSkip) return 0;
        if (!isTextBelow && target.Bottom < App.CanvasHeight - HandSize) return 2;
        if (target.Left > HandSize) return 3;
        if (target.Right < App.CanvasWidth - HandSize) return 1;
        return isTextBelow ? 2 : 0;
    }

    private SKRect SkipArea => Skip == null ? default : SKRect.Create(Skip.X, Skip.Y, Skip.Width, Skip.Height);

    /// <summary>
    /// Returns where the hand that swaps two runes appears: below them if one is above the other, otherwise on the right.
    /// </summary>
    private static int GetSwappingHandSide(SKRect runes) => runes.Height > runes.Width ? 2 : 1;

    private static void Play(Component finger, bool isVisible, Transition flyIn, Transition pointing)
    {
        foreach (Transition transition in finger.Transitions) transition.Stop();
        finger.Visible = isVisible;
        if (isVisible) flyIn.Play(() => pointing.Play(times: -1));
    }
}
