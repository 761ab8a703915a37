using System.Numerics;
using SkiaSharp;
using VelkGame;

namespace UIPrefab;

internal static class Flights
{
    /// <summary>Hides a node that has reached its target, and disposes it as soon as its trail has faded.</summary>
    public static void FinishFlight(this Node node, Trail trail)
    {
        node.Visible = false;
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
        m_img0.Icon = m_img1.Icon = m_img2.Icon = icon;
        Vector2 from = UI_FightView.GetCenter(soldier.localPos), to = UI_FightView.GetCenter(soldier.movePos);
        SetPosition(from.X - Width / 2, from.Y - Height / 2);
        var trail = new Trail(this, GetTrailColors(soldier.currColor)) { Thickness = 26, Seconds = 0.25f };
        layer.AddAt(trail, 0);
        layer.Add(this);

        SetScale(0.1f, 0.1f);
        this.ScaleTo(1, SoldierData.createTime).Ease(Ease.OutBack);
        bool hits = soldier.monsterData is not null;
        float seconds = soldier.GetAtkTime;
        if (!hits) this.FadeTo(MissAlpha, 0.5).Delay(SoldierData.createTime + seconds / 2);
        Tween.Run(seconds, part =>
        {
            Y = from.Y + (to.Y - from.Y) * part - Height / 2;
            m_imgList.OffsetY = -HopHeight * MathF.Abs(MathF.Sin(part * seconds * HopsPerSecond * MathF.PI));
        }).Ease(Ease.Linear).Delay(SoldierData.createTime).OnComplete(() =>
        {
            this.FinishFlight(trail);
            // Soldiers that arrive side by side share one sound and one effect.
            if (!soldier.isPlayAtkSound) return;
            SoundManager.Instance.Play2DSound(hits ? "Soldier_Attack" : "sc_troop_miss");
            Effect.Show(layer, hits ? $"fx_xiaobing_impact_0{(int)soldier.currColor}" : "fx_xiaobing_smoke", to.X, to.Y);
        }).OwnedBy(Scope);
    }

    private static (float, SKColor)[] GetTrailColors(EMElementColor color) => color == EMElementColor.None
        ? []
        : [.. colorTime.Zip(colors[(int)color - 1], (time, hex) => (time, SKColor.Parse(hex)))];
}

/// <summary>Energy that flies from a soldier to its hero.</summary>
public partial class UI_EnergyItem
{
    private const float MinScale = 0.1f, MaxScale = 1.9f;
    private const double GrowSeconds = 0.3;

    internal void UpdateItem(SoldierData soldier, Node layer, Vector2 to, Action onArrived)
    {
        Vector2 from = UI_FightView.GetCenter(soldier.movePos);
        SKColor light = ElementLook.GetLightColor((int)soldier.currColor);
        m_img0.Tint = m_img1.Tint = m_img2.Tint = light;
        var trail = new Trail(this, (0, SKColors.White), (0.2f, light), (1, light)) { Thickness = 14 };
        layer.Add(trail);
        layer.Add(this);
        Rotation = Random.Shared.Next(360);
        SetScale(MinScale, MinScale);
        double seconds = SoldierData.eneryMoveTimes;
        Tween.Sequence(
            Tween.To(MinScale, MaxScale, GrowSeconds, size => SetScale(size, size)),
            Tween.To(MaxScale, MinScale, seconds - GrowSeconds, size => SetScale(size, size))).OwnedBy(Scope);
        // The path curves to the side and ends at the energy bar.
        Vector2 side = new(Random.Shared.Next(-160, 160), -60);
        Tween.Run(seconds, part =>
        {
            Vector2 place = Vector2.Lerp(from, to, part) + side * MathF.Sin(part * MathF.PI);
            SetPosition(place.X - Width / 2, place.Y - Height / 2);
        }).Ease(Ease.InOutQuad).OnComplete(() =>
        {
            this.FinishFlight(trail);
            if (soldier.isPlayAtkSound)
                Effect.Show(layer, $"fx_xiaobing_impact_0{(int)soldier.currColor}", to.X, to.Y, 0.3f);
            onArrived();
        }).OwnedBy(Scope);
    }
}
