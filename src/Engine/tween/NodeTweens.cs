using System.Numerics;

namespace VelkGame.Engine;

/// <summary>
/// Tweens that animate nodes, starting from their current position, size or alpha. They end when the node is disposed.
/// </summary>
public static class NodeTweens
{
    public static Tween MoveTo(this Node node, float x, float y, double seconds)
    {
        Tween tween = Tween.To(
            () => new Vector2(node.X, node.Y), new Vector2(x, y), seconds, position => node.SetPosition(position.X, position.Y));
        return tween.OwnedBy(node.Scope);
    }

    public static Tween MoveYTo(this Node node, float y, double seconds) =>
        Tween.To(() => node.Y, y, seconds, value => node.Y = value).OwnedBy(node.Scope);

    /// <summary>Moves the node to a point on the canvas.</summary>
    public static Tween MoveToGlobal(this Node node, float x, float y, double seconds)
    {
        var (localX, localY) = node.Parent?.GlobalToLocal(x, y) ?? (x, y);
        return node.MoveTo(localX, localY, seconds);
    }

    public static Tween ScaleTo(this Node node, float x, float y, double seconds)
    {
        Tween tween = Tween.To(
            () => new Vector2(node.ScaleX, node.ScaleY), new Vector2(x, y), seconds, scale => node.SetScale(scale.X, scale.Y));
        return tween.OwnedBy(node.Scope);
    }

    public static Tween ScaleTo(this Node node, float scale, double seconds) => node.ScaleTo(scale, scale, seconds);

    public static Tween FadeTo(this Node node, float alpha, double seconds) =>
        Tween.To(() => node.Alpha, alpha, seconds, value => node.Alpha = value).OwnedBy(node.Scope);

    /// <summary>Counts from one number to another in the node's text.</summary>
    public static Tween AnimateNumber(this Node node, double from, double to, double seconds) =>
        Tween.Run(seconds, progress => node.Text = $"{Math.Round(from + (to - from) * progress)}").OwnedBy(node.Scope);

    /// <summary>Makes the node shrink and grow until it's back at its normal size. See <see cref="Tween.Punch"/>.</summary>
    public static Tween PunchScale(this Node node, float x, float y, double seconds, int vibrations = 10, float elasticity = 1)
    {
        float scaleX = node.ScaleX, scaleY = node.ScaleY;
        return Tween.Punch(new Vector2(x, y), seconds, ChangeScale, vibrations, elasticity).OwnedBy(node.Scope);

        void ChangeScale(Vector2 change) => node.SetScale(scaleX + change.X, scaleY + change.Y);
    }

    public static Tween PunchPosition(
        this Node node, float x, float y, double seconds, int vibrations = 10, float elasticity = 1) =>
        Tween.Punch(new Vector2(x, y), seconds, node.SetOffset, vibrations, elasticity).OwnedBy(node.Scope);

    /// <summary>Shakes the node. See <see cref="Tween.Shake"/>.</summary>
    public static Tween Shake(this Node node, double seconds, float strength, int vibrations = 10, float randomness = 90,
        bool fade = true) =>
        Tween.Shake(seconds, new Vector2(strength), node.SetOffset, vibrations, randomness, fade).OwnedBy(node.Scope);

    private static void SetOffset(this Node node, Vector2 offset)
    {
        node.OffsetX = offset.X;
        node.OffsetY = offset.Y;
    }
}
