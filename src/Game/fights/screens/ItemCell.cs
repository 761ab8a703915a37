using System.Numerics;
using VelkGame;

namespace UIPrefab;

/// <summary>A square of the board and its item. The cell itself stays in place; new items slide in from elsewhere.</summary>
public partial class UI_ItemCell
{
    private const float PressedSize = 0.86f, SparkSize = 0.34f;

    /// <summary>
    /// Duration of an item's clear animation, in seconds. Together with the item's own delay, it ends when the soldiers appear.
    /// </summary>
    private const float BurstSeconds = 0.4f;

    private Tween? _motion;
    private Effect? _glow;
    private string _glowName = "";

    internal ItemSnapshot Item { get; private set; }

    internal float MiddleX => UI_FightView.Middle(Item.Position).X;
    internal float MiddleY => UI_FightView.Middle(Item.Position).Y;

    /// <summary>Name of the item's color in the names of effects.</summary>
    internal string ColorName => ElementLook.GetPalette((int)Item.Color) ?? "gold";

    /// <summary>Shows the square's current item, which slides in if it comes from another square.</summary>
    internal void UpdateData(ItemSnapshot data)
    {
        bool isBorn = IsSpecial(data.Type) && !IsSpecial(Item.Type) && data.MoveFrom == null;
        Item = data;
        Rest();
        Dress(data.Type);
        m_coexistBg.Visible = data.CoverIcon != "";
        m_coexistBg.Icon = data.CoverIcon;
        m_text.Text = $"{data.Key} {data.Hits} {data.Countdown}";
        if (data.Sound != "") SoundManager.Instance.Play2DSound(data.Sound);
        if (data.MoveFrom is { } from) SlideIn(from);
        else if (isBorn) Arise();
    }

    /// <summary>Shrinks the item while a finger is pressed on it.</summary>
    internal void Press(bool isDown) => m_bg.ScaleTo(isDown ? PressedSize : 1, isDown ? 0.05 : 0.12);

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
        Glow(GlowOf(Item.Type));
    }

    /// <summary>Shakes the item after a tap or swap that does nothing.</summary>
    internal void ShakePosition()
    {
        if (m_refuse.Playing || _motion is { Running: true } || Item.Type != EMElementType.Norm) return;
        SoundManager.Instance.Play2DSound("Clear_No");
        m_refuse.Play();
    }

    /// <summary>Takes over the item of another square and moves it here.</summary>
    internal void ExChangeDel(ItemSnapshot other)
    {
        Vector2 from = other.Position;
        Item = other with { Key = Item.Key, Position = Item.Position };
        Dress(Item.Type);
        Stand(from);
        _motion = Tween.To(from, Item.Position, FightUtil.slide, Stand).Ease(Ease.OutBack).OwnedBy(Scope);
    }

    /// <summary>Moves to another item's square and back again, after an invalid swap.</summary>
    internal void ExChangeBack(UI_ItemCell other)
    {
        Vector2 here = Item.Position, there = other.Item.Position;
        _motion = Tween.Sequence(
            Tween.To(here, there, FightUtil.slide, Stand), Tween.To(there, here, FightUtil.slideBack, Stand)).OwnedBy(Scope);
    }

    /// <summary>
    /// Plays the normal clear animation: the item grows, bursts and shrinks to a spark, from which a soldier appears.
    /// </summary>
    /// <param name="size">Scale of the burst effect.</param>
    /// <param name="delay">Seconds until the clear has spread to this square.</param>
    internal void ToDelShow(Node effects, float size, float delay)
    {
        Rest();
        // A special item that's cleared without being activated looks like a plain one.
        if (IsSpecial(Item.Type)) Dress(EMElementType.Norm);
        BringToFront();
        if (delay == 0) ShowBurst();
        else App.Current.After(delay, ShowBurst, Scope);
        float seconds = BurstSeconds + Item.DelTime;
        _motion = Tween.Run(seconds, part =>
        {
            float time = Math.Max(0, part * seconds - delay);
            float now = time < 0.08f ? 1 + time * 3.2f
                : time < BurstSeconds ? 1.26f - (1.26f - SparkSize) * (time - 0.08f) / (BurstSeconds - 0.08f)
                : SparkSize * (1 + 0.25f * MathF.Sin((time - BurstSeconds) * 22));
            m_ani.SetScale(now, now);
            m_ani.Rotation = time < BurstSeconds ? 0 : (time - BurstSeconds) * 300;
            m_bg.Glow = time < 0.08f ? time * 6 : 0.3f;
        }).Ease(Ease.Linear).OnComplete(() => m_ani.Visible = false).OwnedBy(Scope);

        void ShowBurst() => Effect.Show(effects, $"fx_clear_Biscuits1-{ColorName}", MiddleX, MiddleY, size);
    }

    /// <summary>Plays the animation of an obstacle or cover that breaks.</summary>
    internal void ToDelObstacleShow(ItemSnapshot broken, Node effects)
    {
        Image whole = broken.CoverIcon != "" ? m_coexistBg : m_bg;
        whole.Visible = false;
        // Use a separate image, because the square's next item may appear before the animation ends.
        var broke = new Image { Icon = broken.CoverIcon != "" ? broken.CoverIcon : broken.Icon, Touchable = false };
        (float x, float y) = (MiddleX, MiddleY);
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
    internal void Vanish()
    {
        Rest();
        m_ani.Visible = false;
    }

    /// <summary>Moves the item to the one that it's fused with.</summary>
    internal void ToFuseShow(UI_ItemCell click, float seconds, Action arrived)
    {
        Rest();
        BringToFront();
        _motion = Tween.To(Item.Position, click.Item.Position, seconds, Stand).Ease(Ease.InBack).OnComplete(() =>
        {
            Vanish();
            arrived();
        }).OwnedBy(Scope);
    }

    /// <summary>Plays the buildup before the effect of a fusion, and then hides the item.</summary>
    internal void Swell(float seconds)
    {
        Rest();
        BringToFront();
        _motion = Tween.Run(seconds, part =>
        {
            float tremble = 0.06f * part * MathF.Sin(part * seconds * 60);
            m_ani.SetScale(1 + 0.5f * part + tremble, 1 + 0.5f * part - tremble);
            m_bg.Glow = 0.6f * part * part;
        }).Ease(Ease.Linear).OnComplete(Vanish).OwnedBy(Scope);
    }

    /// <summary>Turns the item into a special item of the same color.</summary>
    internal void Become(EMElementType type)
    {
        Item = Item with { Type = type };
        Dress(type);
        Arise();
    }

    private static bool IsSpecial(EMElementType type) => type is >= EMElementType.Bomb and <= EMElementType.Element;

    private string GlowOf(EMElementType type) =>
        !IsSpecial(type) ? "" : Item.NearSpecial ? $"fx_specialitem-{ColorName}" : $"fx_itemglow_0{(int)Item.Color}";

    private void Stand(Vector2 place)
    {
        Vector2 middle = UI_FightView.Middle(place);
        SetPosition(middle.X - Width / 2, middle.Y - Height / 2);
    }

    /// <summary>Stops all animations and shows the item in its normal state.</summary>
    private void Rest()
    {
        _motion?.Dispose();
        Stand(Item.Position);
        m_ani.Visible = m_bg.Visible = true;
        m_ani.SetScale(1, 1);
        m_ani.Rotation = 0;
        m_bg.Glow = 0;
    }

    private void Dress(EMElementType type)
    {
        (string icon, string? colors) = type switch
        {
            EMElementType.Norm => (SignOf(Item.Color), null),
            EMElementType.Bomb => ("bomb", ColorName),
            EMElementType.RocketRow => ("rocket-row", ColorName),
            EMElementType.RocketColumn => ("rocket-column", ColorName),
            EMElementType.Element => ("orb", ColorName),
            _ => (Item.Icon, null),
        };
        if (m_bg.Colors != colors) m_bg.Colors = colors;
        if (m_bg.Icon != icon) m_bg.Icon = icon;
        Glow(GlowOf(type));
    }

    private static string SignOf(EMElementColor color) => color == EMElementColor.None ? "" : $"d{(int)color}";

    private void Glow(string name)
    {
        if (name == _glowName) return;
        _glowName = name;
        _glow?.Dispose();
        _glow = name == "" ? null : new Effect(name) { X = Width / 2, Y = Height / 2 };
        if (_glow != null) m_ani.AddAt(_glow, 0);
    }

    private void SlideIn(Vector2 from)
    {
        Stand(from);
        _motion = Tween.To(from, Item.Position, ItemCellData.createItemTime, Stand).Ease(Ease.InQuad).OnComplete(() =>
            _motion = Tween.Run(0.18, part => m_ani.SetScale(1.14f - 0.14f * part, 0.82f + 0.18f * part))
                .Ease(Ease.OutBack).OwnedBy(Scope)).OwnedBy(Scope);
    }

    private void Arise()
    {
        _motion = Tween.Run(0.3, part =>
        {
            m_ani.SetScale(part, part);
            m_bg.Glow = Math.Clamp(1 - part, 0, 1);
        }).Ease(Ease.OutBack).OwnedBy(Scope);
    }
}
