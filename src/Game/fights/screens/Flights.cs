/*
 * Animates a soldier that runs from its square towards a target, and the energy that flies from
 * the end of that run to a given point. Both items add a trail and themselves to a layer, move
 * with a tween owned by their own scope, and dispose themselves after arriving, so an instance
 * serves one flight. The soldier's isPlayAtkSound decides for both whether the arrival shows an
 * effect.
 */
using System.Numerics;
using SkiaSharp;
using VelkGame;

namespace UIPrefab;

internal static class Flights
{
    /// <summary>Hides a node that has reached its target, and disposes it as soon as its trail has faded.</summary>
    public static void HideAndDisposeAfterTrail(this Node node, Trail trail)
    {
        node.Visible = false;
        // The node stays alive but hidden until its trail has had trail.Seconds to fade, such as
        // 0.25 seconds for a soldier.
        App.Current.After(trail.Seconds, () =>
        {
            trail.Dispose();
            node.Dispose();
        }, node.Scope);
    }
}

/// <summary>A soldier that runs from a cleared item to a monster.</summary>
public partial class UI_SoldierItem
{
    private const float MissAlpha = 0.1f, HopHeight = 7, HopsPerSecond = 7;

    private static readonly float[] colorTime = [0, 0.12f, 0.35f, 0.6f];
    /// <summary>
    /// The rows follow the color numbers, and the entries of a row belong to the times in colorTime
    /// at the same index.
    /// </summary>
    private static readonly string[][] colors =
    [
        ["E1E7FF", "FF7A7A", "BA0000", "760000"],
        ["E1E7FF", "B266DA", "4D12B2", "2B0076"],
        ["E1E7FF", "7DDA66", "12B23B", "007628"],
        ["E1E7FF", "D3DA66", "B2A012", "764700"],
        ["E1E7FF", "77B6FF", "1E60FF", "0000FF"],
    ];

    internal void SetData(SoldierData soldier, Node layer)
    {
        string icon = PathUtil.GetIconURLById(soldier.SoldierId);
        m_img0.Icon = icon;
        m_img1.Icon = icon;
        m_img2.Icon = icon;

        Vector2 from = UI_FightView.GetSquareCenter(soldier.localPos);
        Vector2 to = UI_FightView.GetSquareCenter(soldier.movePos);
        // Half the size is subtracted to center the soldier on the square. X keeps this value
        // during the run, because Run changes only Y.
        SetPosition(from.X - Width / 2, from.Y - Height / 2);
        var trail = new Trail(this, GetTrailColors(soldier.currColor)) { Thickness = 26, Seconds = 0.25f };
        layer.AddAt(trail, 0);
        layer.Add(this);

        SetScale(0.1f, 0.1f);
        this.ScaleTo(1, SoldierData.createTime).Ease(Ease.OutBack);

        float seconds = soldier.GetAtkTime;
        bool isMiss = soldier.monsterData is null;
        // The fade takes 0.5 seconds and starts halfway through the run. In a run of 1 second, it
        // ends exactly on arrival.
        if (isMiss) this.FadeTo(MissAlpha, 0.5).Delay(SoldierData.createTime + seconds / 2);
        Tween.Run(seconds, Run).Ease(Ease.Linear).Delay(SoldierData.createTime).OnComplete(FinishRun).OwnedBy(Scope);

        void Run(float progress)
        {
            Y = from.Y + (to.Y - from.Y) * progress - Height / 2;
            // With linear easing, progress * seconds is the elapsed time, so a run of 1 second has
            // 7 hops. The absolute value turns each half wave into a hop upwards.
            m_imgList.OffsetY = -HopHeight * MathF.Abs(MathF.Sin(progress * seconds * HopsPerSecond * MathF.PI));
        }

        void FinishRun()
        {
            this.HideAndDisposeAfterTrail(trail);
            // Soldiers that arrive side by side share one sound and one effect.
            if (soldier.isPlayAtkSound) ShowSoldierArrival(soldier, layer, to);
        }
    }

    private static void ShowSoldierArrival(SoldierData soldier, Node layer, Vector2 position)
    {
        bool hasTarget = soldier.monsterData is not null;
        SoundManager.Instance.Play2DSound(hasTarget ? "Soldier_Attack" : "sc_troop_miss");

        string effect = hasTarget ? $"fx_xiaobing_impact_0{(int)soldier.currColor}" : "fx_xiaobing_smoke";
        Effect.Show(layer, effect, position.X, position.Y);
    }

    private static (float, SKColor)[] GetTrailColors(EMElementColor color)
    {
        if (color == EMElementColor.None) return [];

        // Color numbers start at 1 and rows at 0, so color 1 uses the first row and color 5 the
        // last.
        string[] hexColors = colors[(int)color - 1];
        return [.. colorTime.Zip(hexColors, (time, hex) => (time, SKColor.Parse(hex)))];
    }
}

/// <summary>Energy that flies from a soldier to its hero.</summary>
public partial class UI_EnergyItem
{
    private const float MinScale = 0.1f, MaxScale = 1.9f;
    /// <summary>
    /// The flight has to last longer than this, because shrinking takes the rest: 0.7 seconds of a
    /// flight of 1 second.
    /// </summary>
    private const double GrowSeconds = 0.3;

    internal void UpdateItem(SoldierData soldier, Node layer, Vector2 to, Action onArrived)
    {
        Vector2 from = UI_FightView.GetSquareCenter(soldier.movePos);
        SKColor color = ElementLook.GetLightColor((int)soldier.currColor);
        m_img0.Tint = color;
        m_img1.Tint = color;
        m_img2.Tint = color;
        var trail = new Trail(this, (0, SKColors.White), (0.2f, color), (1, color)) { Thickness = 14 };
        layer.Add(trail);
        layer.Add(this);

        Rotation = Random.Shared.Next(360);
        double seconds = SoldierData.eneryMoveTimes;
        AnimateSize(seconds);

        // The path curves to the side and ends at the energy bar.
        Vector2 curve = new(Random.Shared.Next(-160, 160), -60);
        Tween.Run(seconds, Move).Ease(Ease.InOutQuad).OnComplete(FinishEnergyFlight).OwnedBy(Scope);

        void Move(float progress)
        {
            // The sine is 0 at both ends and 1 halfway, so the path starts at from, ends at to and
            // bends by the full curve in the middle.
            Vector2 position = Vector2.Lerp(from, to, progress) + curve * MathF.Sin(progress * MathF.PI);
            SetPosition(position.X - Width / 2, position.Y - Height / 2);
        }

        void FinishEnergyFlight()
        {
            this.HideAndDisposeAfterTrail(trail);
            // The energy of soldiers that arrived side by side shares one effect.
            if (soldier.isPlayAtkSound)
                Effect.Show(layer, $"fx_xiaobing_impact_0{(int)soldier.currColor}", to.X, to.Y, 0.3f);
            // The caller is told about the arrival even if this item shows no effect.
            onArrived();
        }
    }

    /// <summary>Lets the energy grow quickly, and then shrink until it arrives.</summary>
    private void AnimateSize(double seconds)
    {
        SetScale(MinScale, MinScale);
        Tween grow = Tween.To(MinScale, MaxScale, GrowSeconds, scale => SetScale(scale, scale));
        Tween shrink = Tween.To(MaxScale, MinScale, seconds - GrowSeconds, scale => SetScale(scale, scale));
        Tween.Sequence(grow, shrink).OwnedBy(Scope);
    }
}
