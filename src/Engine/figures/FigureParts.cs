using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>The pictures that a figure consists of.</summary>
internal sealed class FigureParts(Outfit outfit)
{
    public static readonly FigurePart Shadow = new("", ["shadow"]), Stars = new("", ["stars"]);

    public FigurePart Slash { get; } = new(outfit.Element, ["slash"]);
    public FigurePart Back { get; } = new(outfit.Colors, outfit.Back);
    public FigurePart Body { get; } = new(outfit.Colors, outfit.Body, outfit.WidthScale);
    public FigurePart FarArm { get; } = new(outfit.Colors, [outfit.Arm], mirrored: true);
    public FigurePart OffHand { get; } = new(outfit.Colors, outfit.OffHand);
    public FigurePart Weapon { get; } = new(outfit.Colors, outfit.Weapon);
    public FigurePart NearArm { get; } = new(outfit.Colors, [outfit.Arm]);
    public FigurePart Head { get; } = new(outfit.Colors, outfit.Head);
    public FigurePart HurtHead { get; } = new(outfit.Colors, outfit.HurtHead);

    /// <summary>How far the arms are moved outward to fit the width of the body.</summary>
    public float ArmShift { get; } = 34 * (outfit.WidthScale - 1);

    /// <summary>Draws the figure in its resting position.</summary>
    public void Paint(SKCanvas canvas, bool armed = true)
    {
        Back.Paint(canvas);
        Body.Paint(canvas);
        canvas.Save();
        canvas.Translate(ArmShift, 0);
        FarArm.Paint(canvas);
        if (armed) OffHand.Paint(canvas);
        // The near arm is on the other side of the body.
        canvas.Translate(-2 * ArmShift, 0);
        if (armed) Weapon.Paint(canvas);
        NearArm.Paint(canvas);
        canvas.Restore();
        Head.Paint(canvas);
    }
}
