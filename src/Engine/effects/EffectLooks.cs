/*
 * Describes effects as data: the fixed looks are built once as static fields, while a look that
 * depends on a Hue is built anew by each call of a Create method. Emission turns an emitter into
 * particles for a given time. In a looping look, it spreads the particles evenly over their life
 * and ignores Start. In others, Start and EmitTime arrange the sequence, and the emitter that ends
 * last sets the Duration. Positions are relative to the center and y grows downwards, so a
 * positive Rise moves up and a negative one down.
 */
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>The particles of each kind of effect.</summary>
internal static class EffectLooks
{
    /// <summary>
    /// Static fields are initialized in the order in which they are written, so the colors must
    /// stay above the looks that use them. Further down, the looks would pick up transparent
    /// default colors and null arrays.
    /// </summary>
    private static readonly SKColor White = SKColors.White;
    private static readonly SKColor Gold = new(0xFFFFD877);
    private static readonly SKColor Wood = new(0xFFE0A063);
    private static readonly SKColor Dust = new(0xFFD9C6B2);
    private static readonly SKColor Night = new(0xFF5E2FA8);
    /// <summary>
    /// Particles run through these colors from first to last: at age .5, four colors give place
    /// 1.5, halfway between the second and the third. Several looks hold this same array, so
    /// changing an entry at run time would recolor all of them.
    /// </summary>
    private static readonly SKColor[] FireColors = [new(0xFFFFF6D8), new(0xFFFFD36A), new(0xFFFF7A3D), new(0xFF8A2030)];
    private static readonly SKColor[] GrayColors = [new(0xFFE9EEFF), new(0xFF9AA4C8)];

    /// <summary>
    /// Three particles share a life of 2.4 seconds, so one starts every .8 seconds. Uniform
    /// switches off the random size, so each grows from 14 to exactly 30 on the same path up and to
    /// the right.
    /// </summary>
    public static readonly EffectLook Sleep = new(Loops: true,
        new Emitter("fx-zed", 3)
        {
            Life = 2.4f, Rise = 70, Drift = 34, Scatter = 0,
            Size = 14, EndSize = 30, Colors = [Gold], Glows = false, Uniform = true
        });

    /// <summary>
    /// An angle of -90 is up, and a scatter of 130 gives the shards directions from -155 to -25.
    /// Fall grows with the square of the age, so they first fly up and then bend down.
    /// </summary>
    public static readonly EffectLook Building = new(Loops: true,
        new Emitter("fx-puff", 7)
        {
            Life = 1.3f, Width = 130, Height = 20, Rise = 34,
            Size = 22, EndSize = 46, Colors = [Dust], Alpha = .55f, Glows = false, Spin = 40
        },
        new Emitter("fx-shard", 8)
        {
            Life = .6f, StartRadius = 4, EndRadius = 52, Angle = -90, Scatter = 130, Fall = 50,
            Size = 9, Spin = 260, Colors = [Wood], Glows = false
        },
        new Emitter("fx-spark", 5) { Life = .35f, Width = 60, Height = 40, Y = -20, Size = 26, Colors = [Gold] });

    /// <summary>
    /// The sparks set the duration: .1 + .5 + .8 = 1.4 seconds, while the rays end after 1.2. Even
    /// puts the 12 puffs 30 degrees apart, and ScaleY flattens their circle so that the dust
    /// spreads along the ground.
    /// </summary>
    public static readonly EffectLook Finished = new(Loops: false,
        new Emitter("fx-ring") { Life = .7f, ScaleY = .5f, Size = 40, EndSize = 300, Colors = [White, Gold], Uniform = true },
        new Emitter("fx-rays")
        {
            Life = 1.2f, Size = 180, EndSize = 260, Spin = 60, Colors = [Gold], Alpha = .8f, Uniform = true
        },
        new Emitter("fx-puff", 12)
        {
            Life = .8f, StartRadius = 20, EndRadius = 110, ScaleY = .45f, Even = true,
            Size = 30, EndSize = 56, Colors = [Dust], Alpha = .6f, Glows = false
        },
        new Emitter("fx-spark", 18)
        {
            Start = .1f, EmitTime = .5f, Life = .8f, Width = 130, Height = 60, Rise = 110,
            Size = 30, Colors = [White, Gold]
        });

    /// <summary>
    /// The arrows start 30 below the center and end 60 above it. Five of them in 1.2 seconds follow
    /// each other at intervals of .24 seconds.
    /// </summary>
    public static readonly EffectLook Boost = new(Loops: true,
        new Emitter("fx-arrow", 5)
        {
            Life = 1.2f, Width = 80, Y = 30, Rise = 90,
            Size = 26, Colors = [new(0xFFEBFFC2), new(0xFF93DA6C), new(0xFF46A758)], Uniform = true, Glows = false
        },
        new Emitter("fx-spark", 6) { Life = 1, Width = 100, Y = 20, Rise = 70, Size = 16, Colors = [new(0xFFEBFFC2)] });

    /// <summary>
    /// Without an EmitTime, all puffs start at once as a closed ring. The ring opens fast and then
    /// slows down: after half of its life, the radius is already 30 + 70 * .75 = 82.5.
    /// </summary>
    public static readonly EffectLook Landing = new(Loops: false,
        new Emitter("fx-puff", 14)
        {
            Life = .6f, StartRadius = 30, EndRadius = 100, ScaleY = .45f, Even = true,
            Size = 26, EndSize = 50, Colors = [Dust], Alpha = .7f, Glows = false
        });

    /// <summary>
    /// The two glows are half a life apart and fade in and out over half a life each, so their
    /// strengths always add up to one: at ages .25 and .75, both are at .5. This keeps the light
    /// steady and hides the restart. Changing the count or only one of the fades would make it
    /// flicker. Other looping looks use the same pattern.
    /// </summary>
    public static readonly EffectLook Embers = new(Loops: true,
        new Emitter("fx-dot", 10)
        {
            Life = 2.6f, Width = 110, Rise = 120, Drift = 20,
            Size = 6, EndSize = 2, Colors = FireColors
        },
        new Emitter("fx-glow", 2)
        {
            Life = 2, Size = 120, Colors = [Gold], Alpha = .25f, FadeIn = .5f, FadeOut = .5f, Uniform = true
        });

    /// <summary>
    /// Five clouds in 12 seconds start 2.4 seconds apart, so some are visible while another fades.
    /// Each drifts 160 to the right and jumps back only when it has faded out.
    /// </summary>
    public static readonly EffectLook Mist = new(Loops: true,
        new Emitter("fx-glow", 5)
        {
            Life = 12, Width = 700, Height = 50, Y = 90, Drift = 160,
            Size = 180, EndSize = 230, Colors = [White], Alpha = .3f, Glows = false, FadeIn = .4f
        });

    /// <summary>
    /// The negative Rise makes the flakes sink by 330. They appear between -320 and -60 and
    /// disappear between 10 and 270, so they are already spread over the height when the effect
    /// begins.
    /// </summary>
    public static readonly EffectLook Snowfall = new(Loops: true,
        new Emitter("fx-dot", 26)
        {
            Life = 6, Width = 800, Height = 260, Y = -190, Rise = -330, Drift = 60,
            Size = 9, Colors = [White], Alpha = .9f, Glows = false
        });

    /// <summary>
    /// The reverse of Snowfall: the embers appear between 0 and 160 and rise by 330, while they
    /// shrink from 9 to 3 and cool down from the first fire color to the last.
    /// </summary>
    public static readonly EffectLook FlyingEmbers = new(Loops: true,
        new Emitter("fx-dot", 22)
        {
            Life = 4.5f, Width = 760, Height = 160, Y = 80, Rise = 330, Drift = 70,
            Size = 9, EndSize = 3, Colors = FireColors
        });

    /// <summary>
    /// Leaves sink by 360 in 7 seconds. As they aren't Uniform, each one starts at a random
    /// rotation and turns 500 degrees in a random direction, so that they don't tumble in step.
    /// </summary>
    public static readonly EffectLook Leaffall = new(Loops: true,
        new Emitter("fx-leaf", 9)
        {
            Life = 7, Width = 760, Height = 160, Y = -200, Rise = -360, Drift = 120,
            Size = 20, Spin = 500, Colors = [new(0xFFF2C14E), new(0xFFE0862F)], Glows = false
        });

    /// <summary>
    /// The sparks appear one after another within .25 seconds and the last ones outlive the glow,
    /// which makes the duration .85 seconds instead of .5.
    /// </summary>
    public static readonly EffectLook Collected = new(Loops: false,
        new Emitter("fx-glow") { Life = .5f, Size = 60, EndSize = 150, Colors = [Gold], Alpha = .7f, Uniform = true },
        new Emitter("fx-spark", 14)
        {
            EmitTime = .25f, Life = .6f, StartRadius = 10, EndRadius = 70, Rise = 30,
            Size = 24, Colors = [White, Gold]
        });

    /// <summary>
    /// FadeIn = 0 shows the flash, ring, flames and streaks at full strength in the very first
    /// frame; the default would delay the impact. The gray smoke follows after .2 seconds and lasts
    /// longest, so the duration is .2 + .9 = 1.1 seconds.
    /// </summary>
    public static readonly EffectLook Explosion = new(Loops: false,
        new Emitter("fx-glow")
        {
            Life = .35f, Size = 120, EndSize = 320, Colors = [White, FireColors[1]], Uniform = true, FadeIn = 0
        },
        new Emitter("fx-ring") { Life = .5f, Size = 40, EndSize = 300, Colors = FireColors, Uniform = true, FadeIn = 0 },
        new Emitter("fx-puff", 14)
        {
            Life = .7f, StartRadius = 20, EndRadius = 110,
            Size = 70, EndSize = 30, Colors = FireColors, Glows = false, Spin = 80, FadeIn = 0
        },
        new Emitter("fx-streak", 16)
        {
            Life = .45f, StartRadius = 30, EndRadius = 170, Even = true,
            Size = 60, EndSize = 20, Colors = [FireColors[0], FireColors[1]], FacesForward = true, FadeIn = 0
        },
        new Emitter("fx-puff", 8)
        {
            Start = .2f, Life = .9f, EndRadius = 80, Rise = 40,
            Size = 40, EndSize = 80, Colors = GrayColors, Alpha = .4f, Glows = false
        });

    /// <summary>
    /// The shards aren't Even, so each reaches between 60 and 100 percent of the radius, here 54 to
    /// 90. The fall of 120 then pulls them below the center, even those that flew straight up.
    /// </summary>
    public static readonly EffectLook Splinters = new(Loops: false,
        new Emitter("fx-puff", 6)
        {
            Life = .5f, EndRadius = 40,
            Size = 26, EndSize = 48, Colors = [Dust], Alpha = .6f, Glows = false
        },
        new Emitter("fx-shard", 16)
        {
            Life = .7f, EndRadius = 90, Fall = 120,
            Size = 20, Spin = 400, Colors = [Wood, new(0xFF7C4540)], Glows = false, FadeIn = 0
        });

    /// <summary>
    /// The gleam moves as a single stripe from x = -70 to x = 70, because Drift is added to X in
    /// proportion to the age. An object of another width needs both values changed together. The
    /// sparks end last, after .8 seconds.
    /// </summary>
    public static readonly EffectLook Gleam = new(Loops: false,
        new Emitter("fx-gleam")
        {
            Life = .5f, Width = 0, X = -70, Drift = 140,
            Size = 40, Rotation = 20, Colors = [White], Alpha = .7f, Uniform = true, FadeIn = .3f
        },
        new Emitter("fx-spark", 5)
        {
            Start = .15f, EmitTime = .25f, Life = .4f, Width = 120, Height = 50,
            Size = 22, Colors = [White]
        });

    /// <summary>
    /// All puffs start at the center at once and at full strength, then grow from 20 to 50 as they
    /// spread, so the cloud gets thinner while it fades.
    /// </summary>
    public static readonly EffectLook Smoke = new(Loops: false,
        new Emitter("fx-puff", 9)
        {
            Life = .7f, EndRadius = 46, Rise = 20,
            Size = 20, EndSize = 50, Colors = GrayColors, Alpha = .6f, Glows = false, Spin = 50, FadeIn = 0
        });

    /// <summary>
    /// The skull has no Colors, so the default white keeps the colors of its picture. It starts .1
    /// seconds after the smoke and rises 120, well beyond the smoke's 30. Skull and glows both end
    /// after 1.2 seconds.
    /// </summary>
    public static readonly EffectLook Soul = new(Loops: false,
        new Emitter("fx-puff", 12)
        {
            Life = .9f, EndRadius = 70, Rise = 30,
            Size = 40, EndSize = 70, Colors = [new(0xFF8A78C8), Night], Alpha = .7f, Glows = false, Spin = 60
        },
        new Emitter("icon-skull")
        {
            Start = .1f, Life = 1.1f, Rise = 120,
            Size = 40, EndSize = 56, Glows = false, Uniform = true, Alpha = .9f
        },
        new Emitter("fx-glow", 8)
        {
            EmitTime = .4f, Life = .8f, Width = 70, Rise = 100,
            Size = 26, EndSize = 6, Colors = [new(0xFFC79BFF)]
        });

    /// <summary>
    /// The flames cover the background, while the dots and glows add light to it. The two glows
    /// alternate as in Embers, but without Uniform their sizes differ at random, which makes the
    /// light waver.
    /// </summary>
    public static readonly EffectLook Fire = new(Loops: true,
        new Emitter("fx-flame", 9)
        {
            Life = .7f, Width = 46, Rise = 60,
            Size = 34, EndSize = 10, Colors = FireColors, Glows = false
        },
        new Emitter("fx-dot", 6) { Life = 1, Width = 50, Rise = 100, Size = 6, EndSize = 2, Colors = FireColors },
        new Emitter("fx-glow", 2) { Life = .8f, Size = 120, Colors = [FireColors[2]], Alpha = .4f, FadeIn = .5f, FadeOut = .5f });

    /// <summary>
    /// Pluses and sparks are released over time and rise from an area around the center. The pluses
    /// end last, after .4 + .8 = 1.2 seconds.
    /// </summary>
    public static readonly EffectLook Healing = new(Loops: false,
        new Emitter("fx-glow") { Life = .9f, Size = 90, EndSize = 150, Colors = [new(0xFF93DA6C)], Alpha = .7f, Uniform = true },
        new Emitter("fx-plus", 9)
        {
            EmitTime = .4f, Life = .8f, Width = 90, Height = 30, Rise = 90,
            Size = 20, Colors = [White, new(0xFF93DA6C)], Glows = false
        },
        new Emitter("fx-spark", 10)
        {
            EmitTime = .5f, Life = .6f, Width = 100, Height = 40, Rise = 70,
            Size = 18, Colors = [new(0xFFEBFFC2)]
        });

    /// <summary>
    /// The counterpart of Blessing: a rotation of 180 turns the arrows upside down, and the
    /// negative Rise moves them from 30 above the center to 30 below it. Rotation and Rise have to
    /// change together, or the arrows point the wrong way.
    /// </summary>
    public static readonly EffectLook Curse = new(Loops: true,
        new Emitter("fx-arrow", 4)
        {
            Life = 1.2f, Width = 60, Y = -30, Rise = -60,
            Rotation = 180, Size = 20, Colors = [new(0xFFC79BFF), Night], Uniform = true, Glows = false
        },
        new Emitter("fx-puff", 5)
        {
            Life = 1.5f, Width = 50, Rise = 20,
            Size = 20, EndSize = 34, Colors = [Night], Alpha = .5f, Glows = false, Spin = 40
        });

    /// <summary>
    /// The arrows move from 30 below the center to 30 above it. The sparks have neither Rise nor
    /// radius, so they twinkle in place.
    /// </summary>
    public static readonly EffectLook Blessing = new(Loops: true,
        new Emitter("fx-arrow", 4)
        {
            Life = 1.2f, Width = 60, Y = 30, Rise = 60,
            Size = 20, Colors = [White, Gold], Uniform = true, Glows = false
        },
        new Emitter("fx-spark", 6) { Life = 1, Width = 70, Height = 50, Size = 18, Colors = [Gold] });

    /// <summary>
    /// The different starts keep the colors from bursting out in one block. The green paper starts
    /// last and sets the duration: .1 + .2 + 1.8 = 2.1 seconds, just after the rays end.
    /// </summary>
    public static readonly EffectLook Confetti = new(Loops: false,
        CreateConfettiEmitter(Hue.Red, start: 0),
        CreateConfettiEmitter(Hue.Yellow, start: .05f),
        CreateConfettiEmitter(Hue.Green, start: .1f),
        CreateConfettiEmitter(Hue.Blue, start: .02f),
        CreateConfettiEmitter(Hue.Purple, start: .08f),
        new Emitter("fx-rays") { Life = 2, Size = 260, EndSize = 320, Spin = 70, Colors = [Gold], Alpha = .7f, Uniform = true });

    /// <summary>
    /// The coins fly upwards within 60 degrees of vertical, and a fall of 190 brings them down
    /// again, since it exceeds the radius of 110. Like the skull in Soul, they keep the colors of
    /// their picture. The rays last longest, 1.4 seconds.
    /// </summary>
    public static readonly EffectLook Opened = new(Loops: false,
        new Emitter("fx-glow") { Life = .6f, Size = 80, EndSize = 280, Colors = [White, Gold], Uniform = true },
        new Emitter("fx-rays") { Life = 1.4f, Size = 160, EndSize = 280, Spin = 80, Colors = [Gold], Uniform = true },
        new Emitter("icon-coin", 9)
        {
            Life = 1, EndRadius = 110, Angle = -90, Scatter = 120, Fall = 190,
            Size = 26, Spin = 200, Glows = false, FadeOut = .2f
        },
        new Emitter("fx-spark", 18) { EmitTime = .4f, Life = .7f, EndRadius = 120, Size = 28, Colors = [White, Gold] });

    /// <summary>
    /// Seven stars leave the center in evenly spaced directions, about 51 degrees apart, and shrink
    /// on the way. Stars and sparks both end after .7 seconds.
    /// </summary>
    public static readonly EffectLook Stars = new(Loops: false,
        new Emitter("fx-glow") { Life = .4f, Size = 40, EndSize = 110, Colors = [White, Gold], Uniform = true },
        new Emitter("icon-star", 7)
        {
            Life = .7f, StartRadius = 6, EndRadius = 60, Even = true,
            Size = 20, EndSize = 8, Spin = 160, Glows = false
        },
        new Emitter("fx-spark", 8) { EmitTime = .2f, Life = .5f, EndRadius = 50, Size = 18, Colors = [Gold] });

    /// <summary>
    /// Here the alternating glows cover the background instead of adding light, so the result
    /// pulses slightly: one glow alone has an alpha of .8, but two at .4 cover only 1 - .6 * .6 =
    /// .64.
    /// </summary>
    public static readonly EffectLook Awaited = new(Loops: true,
        new Emitter("fx-glow", 2)
        {
            Life = 2.4f, Size = 120, Colors = [Gold], Alpha = .8f, Glows = false, FadeIn = .5f, FadeOut = .5f, Uniform = true
        });

    /// <summary>
    /// Six sparks start about .08 seconds apart in an area of 64 by 56 and stay where they appear.
    /// The whole effect takes one second.
    /// </summary>
    public static readonly EffectLook Sparkle = new(Loops: false,
        new Emitter("fx-spark", 6)
        {
            EmitTime = .5f, Life = .5f, Width = 64, Height = 56,
            Size = 24, Colors = [White], FadeIn = .4f
        });

    /// <summary>Sparkles on the diamonds in a large open chest.</summary>
    public static readonly EffectLook Treasure = new(Loops: true,
        new Emitter("fx-spark", 9)
        {
            Life = 1.8f, Width = 340, Height = 110, Y = -95,
            Size = 34, Colors = [White], FadeIn = .4f
        });

    /// <summary>
    /// The sparks don't move, and their random places depend only on the seed and their number. So
    /// each one lights up at the same spot every 5 seconds, while the 30 staggered starts hide the
    /// repetition.
    /// </summary>
    public static readonly EffectLook Starlight = new(Loops: true,
        new Emitter("fx-spark", 30)
        {
            Life = 5, Width = 740, Height = 1300,
            Size = 18, Colors = [White], Alpha = .8f, FadeIn = .5f, FadeOut = .5f
        });

    /// <summary>
    /// The rays set the duration of 1.1 seconds; the sparks are gone after 1. The shards cover the
    /// background so that gold and the deep color stay visible within the light.
    /// </summary>
    public static EffectLook CreateUnlock(Hue hue) => new(Loops: false,
        new Emitter("fx-glow") { Life = .5f, Size = 60, EndSize = 220, Colors = [White, hue.Lit], Uniform = true },
        new Emitter("fx-ring") { Life = .6f, Size = 30, EndSize = 220, Colors = [White, hue.Lit], Uniform = true },
        new Emitter("fx-rays") { Life = 1.1f, Size = 150, EndSize = 230, Spin = 60, Colors = [hue.Lit], Uniform = true },
        new Emitter("fx-shard", 10)
        {
            Life = .7f, EndRadius = 90, Fall = 110,
            Size = 14, Spin = 360, Colors = [Gold, hue.Deep], Glows = false
        },
        new Emitter("fx-spark", 12)
        {
            EmitTime = .4f, Life = .6f, StartRadius = 20, EndRadius = 90,
            Size = 24, Colors = [White, hue.Lit]
        });

    /// <summary>
    /// The sparks keep close to a circle, with a radius from 48 to 56, and move a quarter turn
    /// around it during their life. Even also turns off the random radius, which would pull some of
    /// them inwards.
    /// </summary>
    public static EffectLook CreateFrame(Hue hue) => new(Loops: true,
        new Emitter("fx-glow", 2)
        {
            Life = 1.6f, Size = 130, Colors = [hue.Lit], Alpha = .45f, FadeIn = .5f, FadeOut = .5f, Uniform = true
        },
        new Emitter("fx-spark", 10)
        {
            Life = 1.6f, StartRadius = 48, EndRadius = 56, Even = true, Orbit = 90,
            Size = 20, Colors = [White, hue.Lit], FadeIn = .4f, FadeOut = .5f
        });

    /// <summary>Sparkles along the upper and lower edges of a wide button, so that its text stays readable.</summary>
    public static EffectLook CreateTwinkle(Hue hue) => new(Loops: true, CreateEdgeEmitter(hue, -28), CreateEdgeEmitter(hue, 28));

    /// <summary>
    /// The small height keeps the centers of the sparks within 3 units of y: for -28, they lie
    /// between -31 and -25.
    /// </summary>
    private static Emitter CreateEdgeEmitter(Hue hue, float y) =>
        new("fx-spark", 4) { Life = 1.8f, Width = 240, Height = 6, Y = y, Size = 18, Colors = [White, hue.Glow], FadeIn = .4f };

    /// <summary>
    /// Glow and spark area grow with the given size, but the sparks themselves don't. A size of 50
    /// gives a glow of 130 and an area of 70 by 70.
    /// </summary>
    public static EffectLook CreateAura(Hue hue, float size) => new(Loops: true,
        new Emitter("fx-glow", 2)
        {
            Life = 1.4f, Size = size * 2.6f, Colors = [hue.Lit], Alpha = .5f, FadeIn = .5f, FadeOut = .5f, Uniform = true
        },
        new Emitter("fx-spark", 4)
        {
            Life = .9f, Width = size * 1.4f, Height = size * 1.4f,
            Size = 16, Colors = [White, hue.Glow], FadeIn = .4f
        });

    /// <summary>
    /// The glow, puffs and shards start at full strength, so there is no gap if they take the place
    /// of something that disappears. The shards last longest, and half a second ends the effect.
    /// </summary>
    public static EffectLook CreateCrumble(Hue hue) => new(Loops: false,
        new Emitter("fx-glow")
        {
            Life = .3f, Size = 70, EndSize = 120, Colors = [hue.Lit, hue.Main], Uniform = true, Alpha = .7f, FadeIn = 0
        },
        new Emitter("fx-puff", 4)
        {
            Life = .45f, StartRadius = 8, EndRadius = 36, Even = true,
            Size = 30, EndSize = 14, Colors = [hue.Main], Alpha = .7f, Glows = false, Spin = 60, FadeIn = 0
        },
        new Emitter("fx-shard", 9)
        {
            Life = .5f, StartRadius = 6, EndRadius = 62, Fall = 50,
            Size = 16, EndSize = 6, Spin = 260, Colors = hue.AllColors, Glows = false, FadeIn = 0
        },
        new Emitter("fx-spark", 5) { Life = .4f, EndRadius = 44, Size = 18, Colors = [White, hue.Glow] });

    /// <summary>
    /// Two Even particles with the full scatter of 360 fly in exactly opposite directions: at an
    /// angle of 0, one goes right and the other left. A third one would break this. The spark area
    /// is wide only for an angle of exactly 0; any other value gets the tall area, so the angle
    /// should be 0 or 90.
    /// </summary>
    public static EffectLook CreateRockets(Hue hue, float angle) => new(Loops: false,
        new Emitter("fx-streak", 2)
        {
            Life = .42f, StartRadius = 20, EndRadius = 700, Angle = angle, Even = true,
            FacesForward = true, Size = 190, Colors = [White, hue.Lit], Uniform = true, FadeIn = 0
        },
        new Emitter("fx-glow", 2)
        {
            Life = .42f, StartRadius = 20, EndRadius = 740, Angle = angle, Even = true,
            Size = 80, Colors = [White, hue.Lit], Uniform = true, FadeIn = 0
        },
        new Emitter("fx-spark", 16)
        {
            EmitTime = .25f, Life = .4f, Width = angle == 0 ? 640 : 20, Height = angle == 0 ? 20 : 560,
            Size = 22, Colors = [hue.Glow, hue.Lit]
        });

    /// <summary>
    /// Glows spiral inwards from a radius of 150 to the center, where the first arrive after .5
    /// seconds. The rays start at that moment and the ring and sparks at .6, so these times must
    /// move along with the Life of the glows.
    /// </summary>
    public static EffectLook CreateFusion(Hue hue) => new(Loops: false,
        new Emitter("fx-glow", 16)
        {
            EmitTime = .3f, Life = .5f, StartRadius = 150, EndRadius = 0, Orbit = 160,
            Size = 36, EndSize = 12, Colors = hue.AllColors
        },
        new Emitter("fx-ring")
        {
            Start = .6f, Life = .5f, Size = 20, EndSize = 260, Colors = [White, hue.Lit], Uniform = true, FadeIn = 0
        },
        new Emitter("fx-rays")
        {
            Start = .5f, Life = .7f, Size = 120, EndSize = 280, Spin = 60, Colors = [hue.Glow, hue.Lit], Uniform = true
        },
        new Emitter("fx-spark", 14) { Start = .6f, Life = .5f, EndRadius = 130, Size = 26, Colors = [White, hue.Lit] });

    /// <summary>
    /// Life is short, so that the glows alternate every .15 seconds and the shapes follow each
    /// other every .1 seconds. A small white glow inside a larger one in the color of the hue forms
    /// a bright core.
    /// </summary>
    public static EffectLook CreateBolt(Hue hue) => new(Loops: true,
        new Emitter("fx-glow", 2) { Life = .3f, Size = 60, Colors = [hue.Lit], Uniform = true, FadeIn = .5f, FadeOut = .5f },
        new Emitter("fx-glow", 2) { Life = .3f, Size = 26, Colors = [White], Uniform = true, FadeIn = .5f, FadeOut = .5f },
        new Emitter(hue.Shape, 4)
        {
            Life = .4f, EndRadius = 26,
            Size = 16, EndSize = 4, Spin = 120, Colors = [hue.Glow, hue.Main]
        });

    /// <summary>
    /// The nine shapes fly 40 degrees apart and all reach the radius of 92, whereas the sparks stop
    /// at random between 48 and 80. The shapes last longest, .65 seconds.
    /// </summary>
    public static EffectLook CreateBurst(Hue hue) => new(Loops: false,
        new Emitter("fx-glow") { Life = .35f, Size = 60, EndSize = 190, Colors = [White, hue.Lit], Uniform = true, FadeIn = 0 },
        new Emitter("fx-ring")
        {
            Life = .45f, Size = 20, EndSize = 180, Colors = [hue.Glow, hue.Main], Uniform = true, FadeIn = 0
        },
        new Emitter(hue.Shape, 9)
        {
            Life = .65f, StartRadius = 8, EndRadius = 92, Even = true,
            Size = 26, EndSize = 10, Spin = 140, Colors = hue.AllColors, Glows = false, FadeIn = 0
        },
        new Emitter("fx-spark", 8) { Life = .5f, EndRadius = 80, Size = 24, Colors = [White, hue.Glow] });

    /// <summary>
    /// The two rays have the same age, size and rotation, as there is no EmitTime and Uniform is
    /// set. They lie exactly on top of each other and only add up their light. The sparks circle
    /// inwards, and all emitters end together after 1.1 seconds.
    /// </summary>
    public static EffectLook CreateVortex(Hue hue) => new(Loops: false,
        new Emitter("fx-glow") { Life = 1.1f, Size = 60, EndSize = 150, Colors = [hue.Lit], Alpha = .8f, Uniform = true },
        new Emitter("fx-rays", 2)
        {
            Life = 1.1f, Size = 160, EndSize = 220, Spin = 160, Colors = [hue.Lit], Alpha = .6f, Uniform = true
        },
        new Emitter("fx-spark", 24)
        {
            EmitTime = .5f, Life = .6f, StartRadius = 120, EndRadius = 10, Orbit = 200,
            Size = 26, EndSize = 12, Colors = [White, hue.Lit]
        });

    /// <summary>
    /// ScaleY flattens the circle of dots to an ellipse, about 54 by 19 in radius, from which they
    /// rise by 40. The rings take turns as the glows do in Embers.
    /// </summary>
    public static EffectLook CreateHalo(Hue hue) => new(Loops: true,
        new Emitter("fx-ring", 2)
        {
            Life = 1.6f, Size = 110, EndSize = 130, Colors = [hue.Lit], Alpha = .7f, FadeIn = .5f, FadeOut = .5f, Uniform = true
        },
        new Emitter("fx-dot", 10)
        {
            Life = 1.4f, StartRadius = 50, EndRadius = 54, Even = true, ScaleY = .35f, Rise = 40,
            Size = 7, EndSize = 3, Colors = [hue.Glow, hue.Main]
        });

    /// <summary>
    /// The dots stream from 50 below the center to 60 above it, with a new one every sixteenth of a
    /// second.
    /// </summary>
    public static EffectLook CreateCharge(Hue hue) => new(Loops: true,
        new Emitter("fx-glow", 2)
        {
            Life = 1, Size = 170, Colors = [hue.Lit], Alpha = .5f, FadeIn = .5f, FadeOut = .5f, Uniform = true
        },
        new Emitter("fx-dot", 16) { Life = 1, Width = 120, Y = 50, Rise = 110, Size = 8, EndSize = 3, Colors = [White, hue.Lit] },
        new Emitter("fx-spark", 5) { Life = .7f, Width = 110, Height = 90, Size = 24, Colors = [White] });

    /// <summary>
    /// Ring and shapes contract first. The glow starts at .3, shortly before the first shapes
    /// arrive at .45, and expands until the effect ends after .8 seconds.
    /// </summary>
    public static EffectLook CreateGathering(Hue hue) => new(Loops: false,
        new Emitter("fx-ring") { Life = .5f, Size = 200, EndSize = 40, Colors = [hue.Main, hue.Glow], Uniform = true },
        new Emitter(hue.Shape, 12)
        {
            EmitTime = .2f, Life = .45f, StartRadius = 120, EndRadius = 10, Orbit = 60,
            Size = 22, EndSize = 10, Colors = [hue.Main, hue.Glow]
        },
        new Emitter("fx-glow") { Start = .3f, Life = .5f, Size = 50, EndSize = 200, Colors = [White, hue.Lit], Uniform = true });

    /// <summary>
    /// The slash turns from -30 to 0 degrees while it grows; Uniform ensures that it doesn't turn
    /// the other way at random. FacesForward makes the streaks point away from the center. All is
    /// over after .3 seconds.
    /// </summary>
    public static EffectLook CreateHit(Hue hue) => new(Loops: false,
        new Emitter("fx-glow") { Life = .18f, Size = 70, EndSize = 130, Colors = [White, hue.Lit], Uniform = true, FadeIn = 0 },
        new Emitter("fx-slash")
        {
            Life = .22f,
            Size = 100, EndSize = 150, Rotation = -30, Spin = 30, Colors = [White, hue.Lit], Uniform = true, FadeIn = 0
        },
        new Emitter("fx-streak", 9)
        {
            Life = .3f, StartRadius = 16, EndRadius = 88, Even = true,
            FacesForward = true, Size = 40, EndSize = 12, Colors = [White, hue.Lit], FadeIn = 0
        });

    /// <summary>
    /// EmitTime separates the two rings by .15 seconds; without it they would coincide. The sparks
    /// end last, after .6 + .7 = 1.3 seconds.
    /// </summary>
    public static EffectLook CreateLevelUp(Hue hue) => new(Loops: false,
        new Emitter("fx-ring", 2)
        {
            EmitTime = .3f, Life = .7f, Size = 60, EndSize = 260, Colors = [White, hue.Lit], Uniform = true
        },
        new Emitter("fx-gleam", 5)
        {
            EmitTime = .4f, Life = .7f, Width = 120, Rise = 60,
            Size = 34, Colors = [hue.Lit], Alpha = .5f
        },
        new Emitter("fx-arrow", 7)
        {
            EmitTime = .4f, Life = .7f, Width = 110, Y = 50, Rise = 130,
            Size = 28, Colors = [White, hue.Lit], Glows = false
        },
        new Emitter("fx-spark", 20)
        {
            EmitTime = .6f, Life = .7f, Width = 150, Y = 50, Height = 60, Rise = 140,
            Size = 26, Colors = [White, hue.Lit]
        });

    /// <summary>
    /// The two rays are always 30 degrees apart, half of their spin. Each is invisible when it
    /// jumps back from 60 degrees to 0, so the rotation seems endless.
    /// </summary>
    public static EffectLook CreateRadiance(Hue hue) => new(Loops: true,
        new Emitter("fx-rays", 2)
        {
            Life = 4, Size = 190, Spin = 60, Colors = [hue.Lit], Alpha = .55f, FadeIn = .5f, FadeOut = .5f, Uniform = true
        },
        new Emitter("fx-glow", 2)
        {
            Life = 2, Size = 150, Colors = [hue.Main], Alpha = .5f, FadeIn = .5f, FadeOut = .5f, Uniform = true
        },
        new Emitter("fx-spark", 7)
        {
            Life = 1.1f, Width = 110, Height = 100,
            Size = 22, Colors = [White, hue.Lit], FadeIn = .4f
        });

    /// <summary>
    /// The 12 sparks light up one by one around the circle, 30 degrees apart, because their number
    /// sets both the direction and the start.
    /// </summary>
    public static EffectLook CreateFlare(Hue hue) => new(Loops: false,
        new Emitter("fx-glow") { Life = .45f, Size = 50, EndSize = 160, Colors = [White, hue.Lit], Uniform = true },
        new Emitter("fx-ring") { Life = .45f, Size = 40, EndSize = 150, Colors = [White, hue.Lit], Uniform = true },
        new Emitter("fx-spark", 12)
        {
            EmitTime = .2f, Life = .5f, StartRadius = 30, EndRadius = 76, Even = true,
            Size = 24, Colors = [White, hue.Lit]
        });

    /// <summary>
    /// Paper flies up and falls back: a piece thrown straight up with full reach is at -157.5 + 75
    /// = -82.5 after half of its life and at -210 + 300 = 90 at the end.
    /// </summary>
    private static Emitter CreateConfettiEmitter(Hue hue, float start) => new("fx-paper", 12)
    {
        Start = start, EmitTime = .2f, Life = 1.8f, EndRadius = 210, Angle = -90, Scatter = 150, Fall = 300, Drift = 20,
        Size = 15, Spin = 700, Colors = [hue.Lit, hue.Main], Glows = false, FadeOut = .25f
    };
}
