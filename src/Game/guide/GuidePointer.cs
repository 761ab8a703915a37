using System.Globalization;
using System.Text.RegularExpressions;
using Guide;
using SkiaSharp;

namespace VelkGame;

/// <summary>
/// Highlights a target by cutting a hole into the dark overlay. The text, spoken by the tutorial's character Tuva, appears on the
/// side with more space, and a pointing hand appears on a different side.
/// </summary>
public sealed partial class GuidePointer(
    Node hole, UI_GuideTip tips, UI_FingerDown down, UI_FingerLeft left, UI_FingerUp up, UI_FingerRight right)
{
    private enum HandSide { None, Above, Right, Below, Left }

    private const float CenterY = App.CanvasHeight / 2f, Gap = 24, HandSize = 130, Edge = 10;
    private const string Accent = "#B4482A";

    /// <summary>The button that skips the tutorial. It's on the right, or on the left if it would cover the hole.</summary>
    public Node? Skip { get; init; }

    /// <summary>Shows the text of a step and points at its target.</summary>
    /// <param name="target">Area of the target; null if the step only shows text.</param>
    public void ShowStep(GuideForcedClickConfig config, SKRect? target)
    {
        MoveHoleTo(target);
        ShowText(config);

        SKRect area = target ?? default;
        bool isTextBelow = target == null || area.MidY < CenterY;
        bool isSwap = config.ForcedType == (int)GuideForceType.Slide;

        // In the table, 0 to 3 stand for the sides of the target. Here they only mean that there's a hand, because the side on
        // which it appears depends on the available space.
        bool hasArrowToNextStep = config.IfHasNext == 1;
        bool hasHand = !hasArrowToNextStep && config.IndicatingPosition is >= 0 and <= 3;
        HandSide hand = HandSide.None;
        if (hasHand) hand = isSwap ? GetSwappingHandSide(area) : GetHandSide(area, isTextBelow);
        tips.Y = GetTextY(config, target, hand, isTextBelow);
        ShowHand(hand, isSwap);
        if (config.AudioID != 0) SoundManager.Instance.Play2DSound($"{config.AudioID}");
    }

    /// <summary>Shows the hand on one side of the target, and hides the others.</summary>
    /// <param name="isSwapping">Whether the hand shows how to swap two runes instead of tapping.</param>
    private void ShowHand(HandSide side, bool isSwapping)
    {
        Transition leftGesture = isSwapping ? left.m_t0 : left.m_touch;
        Transition upGesture = isSwapping ? up.m_t0 : up.m_touch;
        // A hand above the target points down, a hand on the right points left, and so on.
        PlayIfVisible(down, side == HandSide.Above, down.m_FlyIn, down.m_touch);
        PlayIfVisible(left, side == HandSide.Right, left.m_FlyIn, leftGesture);
        PlayIfVisible(up, side == HandSide.Below, up.m_FlyIn, upGesture);
        PlayIfVisible(right, side == HandSide.Left, right.m_FlyIn, right.m_touch);
    }

    private void ShowText(GuideForcedClickConfig config)
    {
        string face = GuideTalk.GetTuvaPicture((GuideFace)config.HeroExpression);
        tips.Visible = config.FairyPosition != (int)GuideFairyPosType.HideTip;
        // The pages have the same order as the values of GuideFairyPosType, but there's no page for HideTip.
        tips.m_cAngle.SelectedIndex = Math.Clamp(config.FairyPosition - 1, 0, 2);
        tips.m_cQuick.SelectedPage = config.IfHasNext == 1 ? "next step follows" : "no next step";
        tips.m_AngleLeft.m_Face.Icon = face;
        tips.m_AngleRight.m_Face.Icon = face;
        tips.m_Text.Text = TextInStars.Replace(Localize(config.GuideDescription), $"[color={Accent}]$1[/color]");
    }

    private float GetTextY(GuideForcedClickConfig config, SKRect? target, HandSide hand, bool isTextBelow)
    {
        // The table can set a fixed position, written as "x;y". Only the height is used.
        string[] position = config.DescriptionPosition.Split(';');
        if (position.Length == 2 && float.TryParse(position[1], CultureInfo.InvariantCulture, out float y)) return y;

        if (target is not { } area) return CenterY;

        if (isTextBelow)
        {
            float handHeight = hand == HandSide.Below ? HandSize : 0;
            return Math.Min(area.Bottom + Gap + handHeight, App.CanvasHeight - tips.Height - Gap);
        }
        else
        {
            float handHeight = hand == HandSide.Above ? HandSize : 0;
            return Math.Max(area.Top - Gap - tips.Height - handHeight, Gap);
        }
    }

    /// <summary>Moves the hole to the target's current position.</summary>
    public void MoveHoleTo(SKRect? target)
    {
        const int margin = 1;
        // Without a target, move the hole outside the screen.
        SKRect box = target ?? new SKRect(-Edge, -Edge, -Edge, -Edge);
        hole.SetPosition((int)box.Left - margin, (int)box.Top - margin);
        hole.SetSize((int)box.Width + 2 * margin, (int)box.Height + 2 * margin);
        if (Skip == null) return;

        // Put the skip button on the right, or on the left if it would cover the hole.
        Skip.X = App.CanvasWidth - Skip.Width - Gap;
        if (SkipButtonArea.IntersectsWith(box)) Skip.X = Gap;
    }

    [GeneratedRegex(@"\*(.+?)\*")]
    private static partial Regex TextInStars { get; }

    /// <summary>
    /// Returns the side of the target on which the hand appears. The hand avoids the text if there's enough space.
    /// </summary>
    private HandSide GetHandSide(SKRect target, bool isTextBelow)
    {
        // The skip button would cover a hand above the target.
        SKRect areaAbove = SKRect.Create(target.MidX - HandSize / 2, target.Top - HandSize, HandSize, HandSize);
        bool isFreeAbove = target.Top > HandSize && !areaAbove.IntersectsWith(SkipButtonArea);
        if (isTextBelow && isFreeAbove) return HandSide.Above;
        if (!isTextBelow && target.Bottom < App.CanvasHeight - HandSize) return HandSide.Below;
        if (target.Left > HandSize) return HandSide.Left;
        if (target.Right < App.CanvasWidth - HandSize) return HandSide.Right;
        return isTextBelow ? HandSide.Below : HandSide.Above;
    }

    private SKRect SkipButtonArea => Skip == null ? default : SKRect.Create(Skip.X, Skip.Y, Skip.Width, Skip.Height);

    /// <summary>
    /// Returns where the hand that swaps two runes appears: below them if one is above the other, otherwise on the right.
    /// </summary>
    private static HandSide GetSwappingHandSide(SKRect runes) => runes.Height > runes.Width ? HandSide.Below : HandSide.Right;

    /// <summary>Shows a hand that flies in and then repeats its gesture, or hides it.</summary>
    private static void PlayIfVisible(Component hand, bool isVisible, Transition flyIn, Transition gesture)
    {
        foreach (Transition transition in hand.Transitions) transition.Stop();
        hand.Visible = isVisible;
        if (isVisible) flyIn.Play(() => gesture.Play(times: -1));
    }
}
