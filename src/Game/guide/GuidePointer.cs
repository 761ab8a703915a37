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
    private const float Middle = App.CanvasHeight / 2f, Gap = 24, Hand = 130, Edge = 10;
    private const string Accent = "#B4482A";

    /// <summary>The button that skips the tutorial. It's on the right, or on the left if it would cover the hole.</summary>
    public Node? Skip { get; init; }

    /// <summary>Shows the text of a step and points at its target.</summary>
    /// <param name="place">Area of the target; null if the step only shows a text.</param>
    public void Show(GuideForcedClickConfig config, SKRect? place)
    {
        bool slides = config.ForcedType == (int)GuideForceType.Slide;
        Follow(place);
        tips.Visible = config.FairyPosition != (int)GuideFairyPosType.HideTip;
        tips.m_cAngle.SelectedIndex = Math.Clamp(config.FairyPosition - 1, 0, 2);
        tips.m_cQuick.SelectedPage = config.IfHasNext == 1 ? "next step follows" : "no next step";
        tips.m_AngleLeft.m_Face.Icon = tips.m_AngleRight.m_Face.Icon = GuideTalk.PictureOf((GuideFace)config.HeroExpression);
        tips.m_Text.Text = InStars.Replace(Localize(config.GuideDescription), $"[color={Accent}]$1[/color]");
        bool isBelow = place is not { } box || box.MidY < Middle;
        // The table only says whether there's a hand. Where it appears depends on the available space.
        bool hasHand = config is { IfHasNext: not 1, IndicatingPosition: >= 0 and <= 3 };
        int hand = !hasHand ? -1 : slides ? SlidingHand(place ?? default) : HandBeside(place ?? default, isBelow);
        tips.Y = config.DescriptionPosition.Split(';') is [_, var y]
            && float.TryParse(y, CultureInfo.InvariantCulture, out float wanted) ? wanted
            : place is not { } at ? Middle
            : isBelow ? Math.Min(at.Bottom + Gap + (hand == 2 ? Hand : 0), App.CanvasHeight - tips.Height - Gap)
            : Math.Max(at.Top - Gap - tips.Height - (hand == 0 ? Hand : 0), Gap);
        Play(down, hand == 0, down.m_FlyIn, down.m_touch);
        Play(left, hand == 1, left.m_FlyIn, slides ? left.m_t0 : left.m_touch);
        Play(up, hand == 2, up.m_FlyIn, slides ? up.m_t0 : up.m_touch);
        Play(right, hand == 3, right.m_FlyIn, right.m_touch);
        if (config.AudioID != 0) SoundManager.Instance.Play2DSound($"{config.AudioID}");
    }

    /// <summary>Moves the hole to the target's current position.</summary>
    public void Follow(SKRect? place)
    {
        SKRect box = place ?? new SKRect(-Edge, -Edge, -Edge, -Edge);
        hole.SetPosition((int)box.Left - 1, (int)box.Top - 1);
        hole.SetSize((int)box.Width + 2, (int)box.Height + 2);
        if (Skip == null) return;
        Skip.X = App.CanvasWidth - Skip.Width - Gap;
        if (SkipPlace.IntersectsWith(box)) Skip.X = Gap;
    }

    [GeneratedRegex(@"\*(.+?)\*")]
    private static partial Regex InStars { get; }

    /// <summary>
    /// Returns where the hand appears: 0 for above the target, 1 for the right, 2 for below, 3 for the left. It avoids the text
    /// if there's enough space.
    /// </summary>
    private int HandBeside(SKRect place, bool wordsAreBelow)
    {
        // The skip button would cover a hand above the target.
        bool isUnderSkip = SKRect.Create(place.MidX - Hand / 2, place.Top - Hand, Hand, Hand).IntersectsWith(SkipPlace);
        if (wordsAreBelow && place.Top > Hand && !isUnderSkip) return 0;
        if (!wordsAreBelow && place.Bottom < App.CanvasHeight - Hand) return 2;
        if (place.Left > Hand) return 3;
        if (place.Right < App.CanvasWidth - Hand) return 1;
        return wordsAreBelow ? 2 : 0;
    }

    private SKRect SkipPlace => Skip == null ? default : SKRect.Create(Skip.X, Skip.Y, Skip.Width, Skip.Height);

    /// <summary>
    /// Returns where the hand that swaps two runes appears: below them if one is above the other, otherwise on the right.
    /// </summary>
    private static int SlidingHand(SKRect stones) => stones.Height > stones.Width ? 2 : 1;

    private static void Play(Component finger, bool isOn, Transition come, Transition point)
    {
        foreach (Transition transition in finger.Transitions) transition.Stop();
        finger.Visible = isOn;
        if (isOn) come.Play(() => point.Play(times: -1));
    }
}
