using System.Numerics;
using VelkGame;

namespace UIPrefab;

/// <summary>A square of the board and its item. The cell itself stays in place; new items slide in from elsewhere.</summary>
public partial class UI_ItemCell
{
    private const float PressedScale = 0.86f, SparkScale = 0.34f;

    /// <summary>
    /// Duration of an item's clear animation, in seconds. Together with the item's own delay, it ends when the soldiers appear.
    /// </summary>
    private const float BurstSeconds = 0.4f;

    private Tween? _animation;
    private Effect? _glow;
    private string _glowName = "";

    internal ItemSnapshot Item { get; private set; }

    internal float CenterX => UI_FightView.GetCenter(Item.Position).X;
    internal float CenterY => UI_FightView.GetCenter(Item.Position).Y;

    /// <summary>Name of the item's color in the names of effects.</summary>
    internal string ColorName => ElementLook.GetPalette((int)Item.Color) ?? "gold";

    /// <summary>Shows the square's current item, which slides in if it comes from another square.</summary>
    internal void UpdateData(ItemSnapshot data)
    {
        bool isBorn = IsSpecial(data.Type) && !IsSpecial(Item.Type) && data.MoveFrom == null;
        Item = data;
        StopAnimations();
        UpdatePicture(data.Type);
        m_coexistBg.Visible = data.CoverIcon != "";
        m_coexistBg.Icon = data.CoverIcon;
        m_text.Text = $"{data.Key} {data.Hits} {data.Countdown}";
        if (data.Sound != "") SoundManager.Instance.Play2DSound(data.Sound);
        if (data.MoveFrom is { } from) SlideIn(from);
        else if (isBorn) PopIn();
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

    /// <summary>Takes over the item of another square and moves it here.</summary>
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
        Vector2 here = Item.Position, there = other.Item.Position;
        _animation = Tween.Sequence(
            Tween.To(here, there, FightUtil.slide, MoveToSquare), Tween.To(there, here, FightUtil.slideBack, MoveToSquare)).OwnedBy(Scope);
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
        if (IsSpecial(Item.Type)) UpdatePicture(EMElementType.Norm);
        BringToFront();
        if (delay == 0) ShowBurst();
        else App.Current.After(delay, ShowBurst, Scope);
        float seconds = BurstSeconds + Item.DelTime;
        _animation = Tween.Run(seconds, part =>
        {
            float time = Math.Max(0, part * seconds - delay);
            float now = time < 0.08f ? 1 + time * 3.2f
                : time < BurstSeconds ? 1.26f - (1.26f - SparkScale) * (time - 0.08f) / (BurstSeconds - 0.08f)
                : SparkScale * (1 + 0.25f * MathF.Sin((time - BurstSeconds) * 22));
            m_ani.SetScale(now, now);
            m_ani.Rotation = time < BurstSeconds ? 0 : (time - BurstSeconds) * 300;
            m_bg.Glow = time < 0.08f ? time * 6 : 0.3f;
        }).Ease(Ease.Linear).OnComplete(() => m_ani.Visible = false).OwnedBy(Scope);

        void ShowBurst() => Effect.Show(effects, $"fx_clear_Biscuits1-{ColorName}", CenterX, CenterY, effectScale);
    }

    /// <summary>Plays the animation of an obstacle or cover that breaks.</summary>
    internal void ToDelObstacleShow(ItemSnapshot obstacle, Node effects)
    {
        Image whole = obstacle.CoverIcon != "" ? m_coexistBg : m_bg;
        whole.Visible = false;
        // Use a separate image, because the square's next item may appear before the animation ends.
        var broke = new Image { Icon = obstacle.CoverIcon != "" ? obstacle.CoverIcon : obstacle.Icon, Touchable = false };
        (float x, float y) = (CenterX, CenterY);
        broke.SetSize(whole.Width, whole.Height);
        broke.SetPosition(x - whole.Width / 2, y - whole.Height / 2);
        effects.Add(broke);
        broke.PunchPosition(8, 0, 0.2).OnComplete(() =>
        {
            Effect.Show(effects, $"{broke.Icon.Split('-')[0]}-break", x, y);
            broke.Dispose();
        });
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
        _animation = Tween.To(Item.Position, target.Item.Position, seconds, MoveToSquare).Ease(Ease.InBack).OnComplete(() =>
        {
            HideItem();
            onArrived();
        }).OwnedBy(Scope);
    }

    /// <summary>Plays the buildup before the effect of a fusion, and then hides the item.</summary>
    internal void PlayBuildup(float seconds)
    {
        StopAnimations();
        BringToFront();
        _animation = Tween.Run(seconds, part =>
        {
            float tremble = 0.06f * part * MathF.Sin(part * seconds * 60);
            m_ani.SetScale(1 + 0.5f * part + tremble, 1 + 0.5f * part - tremble);
            m_bg.Glow = 0.6f * part * part;
        }).Ease(Ease.Linear).OnComplete(HideItem).OwnedBy(Scope);
    }

    /// <summary>Turns the item into a special item of the same color.</summary>
    internal void TurnInto(EMElementType type)
    {
        Item = Item with { Type = type };
        UpdatePicture(type);
        PopIn();
    }

    private static bool IsSpecial(EMElementType type) => type is >= EMElementType.Bomb and <= EMElementType.Element;

    private string GetGlowName(EMElementType type) =>
        !IsSpecial(type) ? "" : Item.NearSpecial ? $"fx_specialitem-{ColorName}" : $"fx_itemglow_0{(int)Item.Color}";

    private void MoveToSquare(Vector2 position)
    {
        Vector2 middle = UI_FightView.GetCenter(position);
        SetPosition(middle.X - Width / 2, middle.Y - Height / 2);
    }

    /// <summary>Stops all animations and shows the item in its normal state.</summary>
    private void StopAnimations()
    {
        _animation?.Dispose();
        MoveToSquare(Item.Position);
        m_ani.Visible = m_bg.Visible = true;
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
        _glow = name == "" ? null : new Effect(name) { X = Width / 2, Y = Height / 2 };
        if (_glow != null) m_ani.AddAt(_glow, 0);
    }

    private void SlideIn(Vector2 from)
    {
        MoveToSquare(from);
        _animation = Tween.To(from, Item.Position, ItemCellData.createItemTime, MoveToSquare).Ease(Ease.InQuad).OnComplete(() =>
            _animation = Tween.Run(0.18, part => m_ani.SetScale(1.14f - 0.14f * part, 0.82f + 0.18f * part))
                .Ease(Ease.OutBack).OwnedBy(Scope)).OwnedBy(Scope);
    }

    private void PopIn()
    {
        _animation = Tween.Run(0.3, part =>
        {
            m_ani.SetScale(part, part);
            m_bg.Glow = Math.Clamp(1 - part, 0, 1);
        }).Ease(Ease.OutBack).OwnedBy(Scope);
    }
}
