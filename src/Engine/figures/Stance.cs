namespace VelkGame.Engine;

/// <summary>
/// The positions of a figure's parts at a certain moment. Parts rotate around their joints, in degrees. Distances are in the
/// figure's own units.
/// </summary>
internal readonly record struct Stance()
{
    /// <summary>Rotation of the whole figure around the point between its feet.</summary>
    public float Rotation { get; init; }
    public float X { get; init; }
    public float Y { get; init; }

    public float NearArm { get; init; }

    /// <summary>Rotation of the weapon in the near hand.</summary>
    public float Weapon { get; init; }
    public float FarArm { get; init; }

    /// <summary>Rotation of what the far hand holds, such as a shield.</summary>
    public float OffHand { get; init; }
    public float Head { get; init; }
    public float HeadY { get; init; }

    /// <summary>Vertical scale; less than 1 if the figure ducks.</summary>
    public float Height { get; init; } = 1;
    public float Alpha { get; init; } = 1;

    /// <summary>Opacity of the streak behind a swinging weapon.</summary>
    public float Slash { get; init; }

    public static Stance Lerp(in Stance a, in Stance b, float progress)
    {
        return new Stance
        {
            Rotation = Mix(a.Rotation, b.Rotation),
            X = Mix(a.X, b.X),
            Y = Mix(a.Y, b.Y),
            NearArm = Mix(a.NearArm, b.NearArm),
            Weapon = Mix(a.Weapon, b.Weapon),
            FarArm = Mix(a.FarArm, b.FarArm),
            OffHand = Mix(a.OffHand, b.OffHand),
            Head = Mix(a.Head, b.Head),
            HeadY = Mix(a.HeadY, b.HeadY),
            Height = Mix(a.Height, b.Height),
            Alpha = Mix(a.Alpha, b.Alpha),
            Slash = Mix(a.Slash, b.Slash)
        };

        float Mix(float from, float to) => from + (to - from) * progress;
    }
}
