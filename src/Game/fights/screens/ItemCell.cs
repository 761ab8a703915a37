using System.Numerics;
using VelkGame;

namespace UIPrefab;

/// <summary>A square of the board and its item. The cell itself stays in place; new items slide in from elsewhere.</summary>
public partial class UI_ItemCell
{
    private const float PressedScale = 0.86f;

    /// <summary>Scales of a cleared item when it bursts and when a soldier appears from it.</summary>
    private const float BurstScale = 1.26f, SparkScale = 0.34f;

    /// <summary>Seconds until a cleared item bursts.</summary>
    private const float GrowSeconds = 0.08f;

    /// <summary>
    /// Seconds until a cleared item has shrunk to a spark. A soldier appears from it after a delay that depends on the item.
    /// </summary>
    private const float BurstSeconds = 0.4f;

    private Tween? _animation;
    private Effect? _glow;
    private string _glowName = "";

    internal ItemSnapshot Item { get; private set; }

    internal float CenterX => UI_FightView.GetSquareCenter(Item.Position).X;
    internal float CenterY => UI_FightView.GetSquareCenter(Item.Position).Y;

    /// <summary>The item's color, as it's written in the names of effects.</summary>
    internal string ColorName => ElementLook.GetPalette((int)Item.Color) ?? "gold";

    /// <summary>Shows the square's current item, which slides in if it comes from another square.</summary>
    internal void UpdateData(ItemSnapshot data)
    {
        bool isNewSpecial = IsSpecialItem(data.Type) && !IsSpecialItem(Item.Type) && data.MoveFrom == null;
        Item = data;
        StopAnimations();
        UpdatePicture(data.Type);
        m_coexistBg.Visible = data.CoverIcon != "";
        m_coexistBg.Icon = data.CoverIcon;
        // This text is only visible to developers; see GM_ShowText.
        m_text.Text = $"{data.Key} {data.Hits} {data.Countdown}";

        if (data.Sound != "") SoundManager.Instance.Play2DSound(data.Sound);
        if (data.MoveFrom is { } from) SlideIn(from);
        else if (isNewSpecial) PopIn();
    }

    /// <summary>Shrinks the item while a finger is pressed on it.</summary>
    internal void SetPressed(bool isPressed) => m_bg.ScaleTo(isPressed ? PressedScale : 1, isPressed ? 0.05 : 0.12);

    internal void SetSelect(bool isOn)
    {
        if (m_Select.Visible == isOn) return;

        m_Select.Visible = isOn;
        if (isOn) m_choose.Play(times: -1, delay: 1);
        else m_choose.Stop();
    }

    internal void HintOperatin(bool isOn)
    {
        if (m_Hint.Visible == isOn) return;

        m_Hint.Visible = isOn;
        if (isOn) m_hint.Play(times: -1);
        else m_hint.Stop();
    }

    internal void GM_ShowText(bool isOn) => m_text.Visible = isOn;

    /// <summary>Updates the glow that marks two special items that can be fused.</summary>
    internal void UpdateNearSpecialShow(bool isOn)
    {
        Item = Item with { NearSpecial = isOn };
        SetGlow(GetGlowName(Item.Type));
    }

    /// <summary>Shakes the item after a tap or swap that does nothing.</summary>
    internal void ShakePosition()
    {
        if (m_refuse.Playing || _animation is { Running: true } || Item.Type != EMElementType.Norm) return;

        SoundManager.Instance.Play2DSound("Clear_No");
        m_refuse.Play();
    }

    /// <summary>Takes over another square's item and moves it here.</summary>
    internal void ExChangeDel(ItemSnapshot other)
    {
        Vector2 from = other.Position;
        Item = other with { Key = Item.Key, Position = Item.Position };
        UpdatePicture(Item.Type);
        MoveToSquare(from);
        _animation = Tween.To(from, Item.Position, FightUtil.slide, MoveToSquare).Ease(Ease.OutBack).OwnedBy(Scope);
    }

    /// <summary>Moves to another item's square and back again, after an invalid swap.</summary>
    internal void ExChangeBack(UI_ItemCell other)
    {
        Vector2 here = Item.Position;
        Vector2 there = other.Item.Position;
        Tween away = Tween.To(here, there, FightUtil.slide, MoveToSquare);
        Tween back = Tween.To(there, here, FightUtil.slideBack, MoveToSquare);
        _animation = Tween.Sequence(away, back).OwnedBy(Scope);
    }

    /// <summary>
    /// Plays the normal clear animation: the item grows, bursts and shrinks to a spark, from which a soldier appears.
    /// </summary>
    /// <param name="effectScale">Scale of the burst effect.</param>
    /// <param name="delay">Seconds until the clear has spread to this square.</param>
    internal void ToDelShow(Node effects, float effectScale, float delay)
    {
        StopAnimations();
        // A special item that's cleared without being activated looks like a plain one.
        if (IsSpecialItem(Item.Type)) UpdatePicture(EMElementType.Norm);
        BringToFront();

        if (delay == 0) ShowBurst();
        else App.Current.After(delay, ShowBurst, Scope);

        float seconds = BurstSeconds + Item.DelTime;
        _animation = Tween.Run(seconds, AnimateClear).Ease(Ease.Linear).OnComplete(() => m_ani.Visible = false).OwnedBy(Scope);

        void ShowBurst() => Effect.Show(effects, $"fx_clear_Biscuits1-{ColorName}", CenterX, CenterY, effectScale);

        void AnimateClear(float progress)
        {
            float time = Math.Max(0, progress * seconds - delay);
            float scale = GetClearScale(time);
            m_ani.SetScale(scale, scale);

            bool isGrowing = time < GrowSeconds;
            m_bg.Glow = isGrowing ? time * 6 : 0.3f;
            // The spark rotates until a soldier appears from it.
            float sparkTime = Math.Max(0, time - BurstSeconds);
            m_ani.Rotation = sparkTime * 300;
        }
    }

    /// <summary>Plays the animation of an obstacle or cover that breaks.</summary>
    internal void ToDelObstacleShow(ItemSnapshot obstacle, Node effects)
    {
        bool isCover = obstacle.CoverIcon != "";
        string icon = isCover ? obstacle.CoverIcon : obstacle.Icon;
        Image original = isCover ? m_coexistBg : m_bg;
        original.Visible = false;

        // Use a separate image, because the square's next item may appear before the animation ends.
        var copy = new Image { Icon = icon, Touchable = false };
        float x = CenterX;
        float y = CenterY;
        copy.SetSize(original.Width, original.Height);
        copy.SetPosition(x - original.Width / 2, y - original.Height / 2);
        effects.Add(copy);
        copy.PunchPosition(x: 8, y: 0, obstacle.DelTime).OnComplete(ShowBreakEffect);

        void ShowBreakEffect()
        {
            // Icons of damaged obstacles have a suffix, such as "ice-cracked".
            string kind = icon.Split('-')[0];
            Effect.Show(effects, $"{kind}-break", x, y);
            copy.Dispose();
        }
    }

    /// <summary>Hides the item after its activation.</summary>
    internal void HideItem()
    {
        StopAnimations();
        m_ani.Visible = false;
    }

    /// <summary>Moves the item to the one that it's fused with.</summary>
    internal void ToFuseShow(UI_ItemCell target, float seconds, Action onArrived)
    {
        StopAnimations();
        BringToFront();
        _animation = Tween.To(Item.Position, target.Item.Position, seconds, MoveToSquare)
            .Ease(Ease.InBack).OnComplete(FinishMove).OwnedBy(Scope);

        void FinishMove()
        {
            HideItem();
            onArrived();
        }
    }

    /// <summary>Plays the buildup before the effect of a fusion, and then hides the item.</summary>
    internal void PlayFusionBuildup(float seconds)
    {
        StopAnimations();
        BringToFront();
        _animation = Tween.Run(seconds, AnimateBuildup).Ease(Ease.Linear).OnComplete(HideItem).OwnedBy(Scope);

        void AnimateBuildup(float progress)
        {
            float scale = 1 + 0.5f * progress;
            float tremble = 0.06f * progress * MathF.Sin(progress * seconds * 60);
            m_ani.SetScale(scale + tremble, scale - tremble);
            m_bg.Glow = 0.6f * progress * progress;
        }
    }

    /// <summary>Turns the item into a special item of the same color.</summary>
    internal void TurnIntoSpecialItem(EMElementType type)
    {
        Item = Item with { Type = type };
        UpdatePicture(type);
        PopIn();
    }

    private static bool IsSpecialItem(EMElementType type) => type is >= EMElementType.Bomb and <= EMElementType.Element;

    /// <summary>
    /// Returns the scale of a cleared item at a time in its animation: it grows, shrinks to a spark, and then flickers.
    /// </summary>
    private static float GetClearScale(float time)
    {
        if (time < GrowSeconds) return 1 + time * 3.2f;

        if (time < BurstSeconds)
            return BurstScale - (BurstScale - SparkScale) * (time - GrowSeconds) / (BurstSeconds - GrowSeconds);

        return SparkScale * (1 + 0.25f * MathF.Sin((time - BurstSeconds) * 22));
    }

    private string GetGlowName(EMElementType type)
    {
        if (!IsSpecialItem(type)) return "";

        return Item.NearSpecial ? $"fx_specialitem-{ColorName}" : $"fx_itemglow_0{(int)Item.Color}";
    }

    private void MoveToSquare(Vector2 position)
    {
        Vector2 center = UI_FightView.GetSquareCenter(position);
        SetPosition(center.X - Width / 2, center.Y - Height / 2);
    }

    /// <summary>Stops all animations and shows the item in its normal state.</summary>
    private void StopAnimations()
    {
        _animation?.Dispose();
        MoveToSquare(Item.Position);
        m_ani.Visible = true;
        m_bg.Visible = true;
        m_ani.SetScale(1, 1);
        m_ani.Rotation = 0;
        m_bg.Glow = 0;
    }

    private void UpdatePicture(EMElementType type)
    {
        (string icon, string? colors) = type switch
        {
            EMElementType.Norm => (GetPlainIcon(Item.Color), null),
            EMElementType.Bomb => ("bomb", ColorName),
            EMElementType.RocketRow => ("rocket-row", ColorName),
            EMElementType.RocketColumn => ("rocket-column", ColorName),
            EMElementType.Element => ("orb", ColorName),
            _ => (Item.Icon, null),
        };
        if (m_bg.Colors != colors) m_bg.Colors = colors;
        if (m_bg.Icon != icon) m_bg.Icon = icon;
        SetGlow(GetGlowName(type));
    }

    private static string GetPlainIcon(EMElementColor color) => color == EMElementColor.None ? "" : $"d{(int)color}";

    private void SetGlow(string name)
    {
        if (name == _glowName) return;

        _glowName = name;
        _glow?.Dispose();
        _glow = null;
        if (name == "") return;

        _glow = new Effect(name) { X = Width / 2, Y = Height / 2 };
        m_ani.AddAt(_glow, 0);
    }

    private void SlideIn(Vector2 from)
    {
        MoveToSquare(from);
        _animation = Tween.To(from, Item.Position, ItemCellData.createItemTime, MoveToSquare)
            .Ease(Ease.InQuad).OnComplete(Bounce).OwnedBy(Scope);

        void Bounce() => _animation = Tween.Run(0.18, Stretch).Ease(Ease.OutBack).OwnedBy(Scope);

        void Stretch(float progress) => m_ani.SetScale(1.14f - 0.14f * progress, 0.82f + 0.18f * progress);
    }

    private void PopIn()
    {
        _animation = Tween.Run(0.3, AnimatePopIn).Ease(Ease.OutBack).OwnedBy(Scope);

        void AnimatePopIn(float progress)
        {
            m_ani.SetScale(progress, progress);
            m_bg.Glow = Math.Clamp(1 - progress, 0, 1);
        }
    }
}
