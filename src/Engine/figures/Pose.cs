/*
 * Plays back keyframe animations: a table of named poses, each a list of times with the stance to
 * reach at that time. Callers look up a pose with FindByName, which tolerates suffixes and
 * synonyms, and then ask GetStance for the blended stance at a moment. A pose keeps no playback
 * state, so the caller tracks the elapsed time and uses Loops and Duration to decide when to start
 * over. The static fields build on each other from top to bottom, because C# initializes them in
 * the order in which they're written.
 */
namespace VelkGame.Engine;

/// <summary>An animation that figures can play. It changes smoothly from one stance to the next.</summary>
internal sealed record Pose(string Name, bool Loops, params (float Time, Stance Stance)[] Keys)
{
    /// <summary>
    /// Has to be created with new(), which sets Height and Alpha to 1. In default(Stance) both
    /// would be 0, which is a flat, invisible figure. It also has to stay above the fields that use
    /// it.
    /// </summary>
    private static readonly Stance Rest = new();

    public static readonly Pose Idle = new("Idle", Loops: true,
        (0, Rest), (.6f, new Stance { HeadY = 2, NearArm = -4, FarArm = 2, Height = .99f }), (1.2f, Rest));

    /// <summary>
    /// Shared start of "Ui" and "Threaten": the figure fades in during the first .18, squashes and
    /// stretches a little, and is at rest at .5. Keys that are appended need later times than that.
    /// </summary>
    private static readonly (float Time, Stance Stance)[] Arrival =
    [
        (0, new Stance { Y = -60, Alpha = 0, Height = 1.08f }),
        (.18f, new Stance { Height = .9f, NearArm = -12, FarArm = 12, HeadY = 5 }),
        (.34f, new Stance { Height = 1.03f }), (.5f, Rest)
    ];

    /// <summary>
    /// Times start at 0 and rise within each pose, as GetStance expects. Looping poses end with the
    /// stance they started with, so that there's no jump when they repeat. A stance that leaves out
    /// a value returns it to its default instead of keeping the previous key's. To hold a position,
    /// a key is therefore repeated: in "Attack", the keys at .3 and .42 differ only in Slash, so
    /// the streak fades while the figure stands still.
    /// </summary>
    private static readonly Pose[] All =
    [
        Idle,
        new("Attack", Loops: false,
            (0, Rest),
            (.22f, new Stance { Rotation = -8, NearArm = 70, Weapon = -92, FarArm = -16, Head = 6 }),
            (.3f, new Stance { Rotation = 9, X = 8, Y = 6, NearArm = -50, Weapon = 142, FarArm = -30, Head = -4, Slash = 1 }),
            (.42f, new Stance { Rotation = 9, X = 8, Y = 6, NearArm = -50, Weapon = 142, FarArm = -30, Head = -4 }),
            (.7f, Rest)),
        new("Skill", Loops: false,
            (0, Rest),
            (.15f, new Stance { Height = .92f, NearArm = -14, FarArm = 14, HeadY = 4 }),
            (.4f, new Stance { Y = -26, NearArm = 128, Weapon = -112, FarArm = -128, Head = -6, Height = 1.04f }),
            (.7f, new Stance { Y = -22, NearArm = 134, Weapon = -118, FarArm = -134, Head = -8, Height = 1.04f }),
            (.8f, new Stance { Y = 4, X = 6, Rotation = 8, NearArm = -40, Weapon = 120, FarArm = -20, Height = .94f, Slash = 1 }),
            (.92f, new Stance { Y = 2, X = 6, Rotation = 8, NearArm = -40, Weapon = 120, FarArm = -20 }),
            (1.2f, Rest)),
        new("Hit", Loops: false,
            (0, Rest),
            (.06f, new Stance { Rotation = 13, X = 6, Y = -4, NearArm = -26, FarArm = 24, Head = 10 }),
            (.16f, new Stance { Rotation = 11, X = 6, NearArm = -22, FarArm = 20, Head = 8 }),
            (.36f, Rest)),
        new("Stun", Loops: true,
            (0, new Stance { Y = 4, NearArm = -30, FarArm = 14, Head = -13, Rotation = -2 }),
            (.7f, new Stance { Y = 4, NearArm = -26, FarArm = 18, Head = 9, Rotation = 3 }),
            (1.4f, new Stance { Y = 4, NearArm = -30, FarArm = 14, Head = -13, Rotation = -2 })),
        new("Die", Loops: false,
            (0, Rest),
            (.12f, new Stance { Rotation = -6, NearArm = -20, FarArm = 20, Head = -8, Height = .97f }),
            (.42f, new Stance { Rotation = 84, X = -112, Y = -76, NearArm = 24, FarArm = -12, Head = 8 }),
            (.6f, new Stance { Rotation = 84, X = -112, Y = -76, NearArm = 24, FarArm = -12, Head = 8, Alpha = .7f }),
            (1, new Stance { Rotation = 84, X = -112, Y = -76, NearArm = 24, FarArm = -12, Head = 8, Alpha = 0 })),
        new("Run", Loops: true,
            (0, new Stance { Rotation = -5, NearArm = 18, FarArm = 14, Head = 3 }),
            (.13f, new Stance { Y = -10, Height = 1.02f }),
            (.26f, new Stance { Rotation = 5, NearArm = -16, FarArm = -18, Head = -3 }),
            (.39f, new Stance { Y = -10, Height = 1.02f }),
            (.52f, new Stance { Rotation = -5, NearArm = 18, FarArm = 14, Head = 3 })),
        new("Victory", Loops: true,
            (0, new Stance { NearArm = 100, Weapon = -92, FarArm = -20, Height = .95f }),
            (.25f, new Stance { Y = -24, NearArm = 112, Weapon = -100, FarArm = -60, Head = -6, Height = 1.04f }),
            (.5f, new Stance { NearArm = 100, Weapon = -92, FarArm = -20, Height = .95f }),
            (1.1f, new Stance { NearArm = 104, Weapon = -98, FarArm = -26, Head = 4 }),
            (1.4f, new Stance { NearArm = 100, Weapon = -92, FarArm = -20, Height = .95f })),
        // On screens, figures greet with the far arm. The near hand may hold a spear, and there's no room to raise it.
        new("Ui", Loops: false,
        [
            .. Arrival,
            (.8f, new Stance { FarArm = -104, OffHand = 98, Head = 5 }),
            (1.2f, new Stance { FarArm = -98, OffHand = 90, Head = 3 }),
            (1.5f, Rest)
        ]),
        new("Threaten", Loops: false,
        [
            .. Arrival,
            (.8f, new Stance { NearArm = 104, Weapon = -98, Head = -5 }),
            (1.2f, new Stance { NearArm = 98, Weapon = -90, Head = -3 }),
            (1.5f, Rest)
        ])
    ];

    /// <summary>
    /// Relies on the last key having the latest time, and on there being at least one key. For
    /// Idle, it's 1.2.
    /// </summary>
    public float Duration => Keys[^1].Time;

    /// <summary>Whether the figure shows a pained expression.</summary>
    public bool ShowsPain => Name is "Hit" or "Stun" or "Die";

    /// <summary>Finds a pose by its name or a similar one, such as "attack", "Attack2", "walk" or "dead".</summary>
    public static Pose? FindByName(string name)
    {
        string lowerName = name.ToLowerInvariant();
        // The pose's name only has to be the beginning of the requested one, so "attack2" finds
        // "Attack". The first match in the list wins, so a pose whose name begins with another
        // pose's name would have to come before it.
        Pose? match = Array.Find(All, pose => lowerName.StartsWith(pose.Name.ToLowerInvariant()));
        if (match != null) return match;

        // Synonyms have to match completely: "walk" finds "Run", but "walk2" gives null. Each
        // recursive call passes the name of a pose in the list, so it ends at the prefix search
        // above. If a pose is renamed, its synonyms here and the names in ShowsPain have to
        // change, too.
        return lowerName switch
        {
            "atk" or "shoot" or "strike" => FindByName("attack"),
            "cast" or "ex" => FindByName("skill"),
            "hurt" or "beattack" => FindByName("hit"),
            "dead" or "death" => FindByName("die"),
            "move" or "walk" => FindByName("run"),
            "win" or "cheer" => FindByName("victory"),
            "stand" or "wait" => Idle,
            _ => null
        };
    }

    /// <summary>
    /// Returns the stance at a time counted from the start of the pose, which must not be negative.
    /// Doesn't look at Loops, so the caller has to wrap the time of a looping pose.
    /// </summary>
    public Stance GetStance(float time)
    {
        for (int i = 1; i < Keys.Length; i++)
        {
            (float start, Stance startStance) = Keys[i - 1];
            (float end, Stance endStance) = Keys[i];
            // The first key that's later than the time ends the current section. A time exactly on
            // a key belongs to the next section, where the progress is 0 and gives the same
            // stance.
            if (time >= end) continue;

            float progress = (time - start) / (end - start);
            // Eases in and out, so that the movement slows down at each key. For Idle at .15, the
            // progress is .25 and becomes .0625 * 2.5 = .156, so HeadY is about .31 of 2.
            float smoothProgress = progress * progress * (3 - 2 * progress);
            return Stance.Lerp(startStance, endStance, smoothProgress);
        }
        // From the last key on, the final stance stays. After "Die", this keeps the figure
        // invisible, because its last Alpha is 0.
        return Keys[^1].Stance;
    }
}
