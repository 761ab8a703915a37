namespace VelkGame.Engine;

/// <summary>An animation that figures can play. It changes smoothly from one stance to the next.</summary>
internal sealed record Pose(string Name, bool Loops, params (float Time, Stance Stance)[] Keys)
{
    private static readonly Stance rest = new();

    public static readonly Pose Idle = new("Idle", Loops: true,
        (0, rest), (.6f, new Stance { HeadY = 2, Near = -4, Far = 2, Height = .99f }), (1.2f, rest));

    private static readonly (float Time, Stance Stance)[] arrival =
    [
        (0, new Stance { Y = -60, Alpha = 0, Height = 1.08f }),
        (.18f, new Stance { Height = .9f, Near = -12, Far = 12, HeadY = 5 }),
        (.34f, new Stance { Height = 1.03f }), (.5f, rest)
    ];

    private static readonly Pose[] all =
    [
        Idle,
        new("Attack", Loops: false,
            (0, rest),
            (.22f, new Stance { Turn = -8, Near = 70, Weapon = -92, Far = -16, Head = 6 }),
            (.3f, new Stance { Turn = 9, X = 8, Y = 6, Near = -50, Weapon = 142, Far = -30, Head = -4, Slash = 1 }),
            (.42f, new Stance { Turn = 9, X = 8, Y = 6, Near = -50, Weapon = 142, Far = -30, Head = -4 }),
            (.7f, rest)),
        new("Skill", Loops: false,
            (0, rest),
            (.15f, new Stance { Height = .92f, Near = -14, Far = 14, HeadY = 4 }),
            (.4f, new Stance { Y = -26, Near = 128, Weapon = -112, Far = -128, Head = -6, Height = 1.04f }),
            (.7f, new Stance { Y = -22, Near = 134, Weapon = -118, Far = -134, Head = -8, Height = 1.04f }),
            (.8f, new Stance { Y = 4, X = 6, Turn = 8, Near = -40, Weapon = 120, Far = -20, Height = .94f, Slash = 1 }),
            (.92f, new Stance { Y = 2, X = 6, Turn = 8, Near = -40, Weapon = 120, Far = -20 }),
            (1.2f, rest)),
        new("Hit", Loops: false,
            (0, rest), (.06f, new Stance { Turn = 13, X = 6, Y = -4, Near = -26, Far = 24, Head = 10 }),
            (.16f, new Stance { Turn = 11, X = 6, Near = -22, Far = 20, Head = 8 }), (.36f, rest)),
        new("Stun", Loops: true,
            (0, new Stance { Y = 4, Near = -30, Far = 14, Head = -13, Turn = -2 }),
            (.7f, new Stance { Y = 4, Near = -26, Far = 18, Head = 9, Turn = 3 }),
            (1.4f, new Stance { Y = 4, Near = -30, Far = 14, Head = -13, Turn = -2 })),
        new("Die", Loops: false,
            (0, rest), (.12f, new Stance { Turn = -6, Near = -20, Far = 20, Head = -8, Height = .97f }),
            (.42f, new Stance { Turn = 84, X = -112, Y = -76, Near = 24, Far = -12, Head = 8 }),
            (.6f, new Stance { Turn = 84, X = -112, Y = -76, Near = 24, Far = -12, Head = 8, Alpha = .7f }),
            (1, new Stance { Turn = 84, X = -112, Y = -76, Near = 24, Far = -12, Head = 8, Alpha = 0 })),
        new("Run", Loops: true,
            (0, new Stance { Turn = -5, Near = 18, Far = 14, Head = 3 }), (.13f, new Stance { Y = -10, Height = 1.02f }),
            (.26f, new Stance { Turn = 5, Near = -16, Far = -18, Head = -3 }), (.39f, new Stance { Y = -10, Height = 1.02f }),
            (.52f, new Stance { Turn = -5, Near = 18, Far = 14, Head = 3 })),
        new("Victory", Loops: true,
            (0, new Stance { Near = 100, Weapon = -92, Far = -20, Height = .95f }),
            (.25f, new Stance { Y = -24, Near = 112, Weapon = -100, Far = -60, Head = -6, Height = 1.04f }),
            (.5f, new Stance { Near = 100, Weapon = -92, Far = -20, Height = .95f }),
            (1.1f, new Stance { Near = 104, Weapon = -98, Far = -26, Head = 4 }),
            (1.4f, new Stance { Near = 100, Weapon = -92, Far = -20, Height = .95f })),
        // On screens, figures greet with the far arm, because there's no room to raise a spear in the near one.
        new("Ui", Loops: false,
        [
            .. arrival, (.8f, new Stance { Far = -104, Shield = 98, Head = 5 }),
            (1.2f, new Stance { Far = -98, Shield = 90, Head = 3 }), (1.5f, rest)
        ]),
        new("Threaten", Loops: false,
        [
            .. arrival, (.8f, new Stance { Near = 104, Weapon = -98, Head = -5 }),
            (1.2f, new Stance { Near = 98, Weapon = -90, Head = -3 }), (1.5f, rest)
        ])
    ];

    public float Length => Keys[^1].Time;

    /// <summary>Whether the figure shows a pained expression.</summary>
    public bool Hurts => Name is "Hit" or "Stun" or "Die";

    /// <summary>Finds a pose by its name or a similar one, such as "attack", "Attack2", "walk" or "dead".</summary>
    public static Pose? Find(string name)
    {
        name = name.ToLowerInvariant();
        return Array.Find(all, pose => name.StartsWith(pose.Name.ToLowerInvariant())) ?? name switch
        {
            "atk" or "shoot" or "strike" => Find("attack"),
            "cast" or "ex" => Find("skill"),
            "hurt" or "beattack" => Find("hit"),
            "dead" or "death" => Find("die"),
            "move" or "walk" => Find("run"),
            "win" or "cheer" => Find("victory"),
            "stand" or "wait" => Idle,
            _ => null
        };
    }

    public Stance At(float time)
    {
        for (int i = 1; i < Keys.Length; i++)
        {
            if (time >= Keys[i].Time) continue;
            (float from, Stance start) = Keys[i - 1];
            float share = (time - from) / (Keys[i].Time - from);
            return Stance.Mix(start, Keys[i].Stance, share * share * (3 - 2 * share));
        }
        return Keys[^1].Stance;
    }
}
