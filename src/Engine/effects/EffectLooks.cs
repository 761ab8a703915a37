using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>What the different kinds of effects consist of.</summary>
internal static class EffectLooks
{
    private static readonly SKColor white = SKColors.White, gold = new(0xFFFFD877), wood = new(0xFFE0A063),
        dust = new(0xFFD9C6B2), night = new(0xFF5E2FA8);
    private static readonly SKColor[] fire = [new(0xFFFFF6D8), new(0xFFFFD36A), new(0xFFFF7A3D), new(0xFF8A2030)];
    private static readonly SKColor[] gray = [new(0xFFE9EEFF), new(0xFF9AA4C8)];

    public static readonly EffectLook Sleep = new(true,
        new Emitter("fx-zed", 3) { Life = 2.4f, Rise = 70, Drift = 34, Size = 14, EndSize = 30, Colors = [gold], Shines = false,
            SameSize = true, Scatter = 0 });

    public static readonly EffectLook Building = new(true,
        new Emitter("fx-puff", 7) { Life = 1.3f, Wide = 130, High = 20, Rise = 34, Size = 22, EndSize = 46, Colors = [dust],
            Alpha = .55f, Shines = false, Spin = 40 },
        new Emitter("fx-shard", 8) { Life = .6f, From = 4, To = 52, Angle = -90, Scatter = 130, Fall = 50, Size = 9, Spin = 260,
            Colors = [wood], Shines = false },
        new Emitter("fx-spark", 5) { Life = .35f, Wide = 60, High = 40, Y = -20, Size = 26, Colors = [gold] });

    public static readonly EffectLook Finished = new(false,
        new Emitter("fx-ring") { Life = .7f, Flat = .5f, Size = 40, EndSize = 300, Colors = [white, gold], SameSize = true },
        new Emitter("fx-rays") { Life = 1.2f, Size = 180, EndSize = 260, Spin = 60, Colors = [gold], Alpha = .8f,
            SameSize = true },
        new Emitter("fx-puff", 12) { Life = .8f, From = 20, To = 110, Flat = .45f, Even = true, Size = 30, EndSize = 56,
            Colors = [dust], Alpha = .6f, Shines = false },
        new Emitter("fx-spark", 18) { Start = .1f, Spread = .5f, Life = .8f, Wide = 130, High = 60, Rise = 110, Size = 30,
            Colors = [white, gold] });

    public static readonly EffectLook Boost = new(true,
        new Emitter("fx-arrow", 5) { Life = 1.2f, Wide = 80, Y = 30, Rise = 90, Size = 26,
            Colors = [new(0xFFEBFFC2), new(0xFF93DA6C), new(0xFF46A758)], SameSize = true, Shines = false },
        new Emitter("fx-spark", 6) { Life = 1, Wide = 100, Y = 20, Rise = 70, Size = 16, Colors = [new(0xFFEBFFC2)] });

    public static readonly EffectLook Landing = new(false,
        new Emitter("fx-puff", 14) { Life = .6f, From = 30, To = 100, Flat = .45f, Even = true, Size = 26, EndSize = 50,
            Colors = [dust], Alpha = .7f, Shines = false });

    public static readonly EffectLook Embers = new(true,
        new Emitter("fx-dot", 10) { Life = 2.6f, Wide = 110, Rise = 120, Drift = 20, Size = 6, EndSize = 2, Colors = fire },
        new Emitter("fx-glow", 2) { Life = 2, Size = 120, Colors = [gold], Alpha = .25f, FadeIn = .5f, FadeOut = .5f,
            SameSize = true });

    public static readonly EffectLook Mist = new(true,
        new Emitter("fx-glow", 5) { Life = 12, Wide = 700, High = 50, Y = 90, Drift = 160, Size = 180, EndSize = 230,
            Colors = [white], Alpha = .3f, Shines = false, FadeIn = .4f });

    public static readonly EffectLook Snowfall = new(true,
        new Emitter("fx-dot", 26) { Life = 6, Wide = 800, High = 260, Y = -190, Rise = -330, Drift = 60, Size = 9,
            Colors = [white], Alpha = .9f, Shines = false });

    public static readonly EffectLook FlyingEmbers = new(true,
        new Emitter("fx-dot", 22) { Life = 4.5f, Wide = 760, High = 160, Y = 80, Rise = 330, Drift = 70, Size = 9, EndSize = 3,
            Colors = fire });

    public static readonly EffectLook Leaffall = new(true,
        new Emitter("fx-leaf", 9) { Life = 7, Wide = 760, High = 160, Y = -200, Rise = -360, Drift = 120, Size = 20, Spin = 500,
            Colors = [new(0xFFF2C14E), new(0xFFE0862F)], Shines = false });

    public static readonly EffectLook Collected = new(false,
        new Emitter("fx-glow") { Life = .5f, Size = 60, EndSize = 150, Colors = [gold], Alpha = .7f, SameSize = true },
        new Emitter("fx-spark", 14) { Spread = .25f, Life = .6f, From = 10, To = 70, Rise = 30, Size = 24,
            Colors = [white, gold] });

    public static readonly EffectLook Explosion = new(false,
        new Emitter("fx-glow") { Life = .35f, Size = 120, EndSize = 320, Colors = [white, fire[1]], SameSize = true,
            FadeIn = 0 },
        new Emitter("fx-ring") { Life = .5f, Size = 40, EndSize = 300, Colors = fire, SameSize = true, FadeIn = 0 },
        new Emitter("fx-puff", 14) { Life = .7f, From = 20, To = 110, Size = 70, EndSize = 30, Colors = fire, Shines = false,
            Spin = 80, FadeIn = 0 },
        new Emitter("fx-streak", 16) { Life = .45f, From = 30, To = 170, Size = 60, EndSize = 20, Colors = [fire[0], fire[1]],
            Points = true, Even = true, FadeIn = 0 },
        new Emitter("fx-puff", 8) { Start = .2f, Life = .9f, To = 80, Rise = 40, Size = 40, EndSize = 80, Colors = gray,
            Alpha = .4f, Shines = false });

    public static readonly EffectLook Splinters = new(false,
        new Emitter("fx-puff", 6) { Life = .5f, To = 40, Size = 26, EndSize = 48, Colors = [dust], Alpha = .6f, Shines = false },
        new Emitter("fx-shard", 16) { Life = .7f, To = 90, Fall = 120, Size = 20, Spin = 400, Colors = [wood, new(0xFF7C4540)],
            Shines = false, FadeIn = 0 });

    public static readonly EffectLook Gleam = new(false,
        new Emitter("fx-gleam") { Life = .5f, Wide = 0, X = -70, Drift = 140, Size = 40, Turned = 20, Colors = [white],
            Alpha = .7f, SameSize = true, FadeIn = .3f },
        new Emitter("fx-spark", 5) { Start = .15f, Spread = .25f, Life = .4f, Wide = 120, High = 50, Size = 22,
            Colors = [white] });

    public static readonly EffectLook Smoke = new(false,
        new Emitter("fx-puff", 9) { Life = .7f, To = 46, Rise = 20, Size = 20, EndSize = 50, Colors = gray, Alpha = .6f,
            Shines = false, Spin = 50, FadeIn = 0 });

    public static readonly EffectLook Soul = new(false,
        new Emitter("fx-puff", 12) { Life = .9f, To = 70, Rise = 30, Size = 40, EndSize = 70, Colors = [new(0xFF8A78C8), night],
            Alpha = .7f, Shines = false, Spin = 60 },
        new Emitter("icon-skull") { Start = .1f, Life = 1.1f, Rise = 120, Size = 40, EndSize = 56, Shines = false,
            SameSize = true, Alpha = .9f },
        new Emitter("fx-glow", 8) { Spread = .4f, Life = .8f, Wide = 70, Rise = 100, Size = 26, EndSize = 6,
            Colors = [new(0xFFC79BFF)] });

    public static readonly EffectLook Fire = new(true,
        new Emitter("fx-flame", 9) { Life = .7f, Wide = 46, Rise = 60, Size = 34, EndSize = 10, Colors = fire, Shines = false },
        new Emitter("fx-dot", 6) { Life = 1, Wide = 50, Rise = 100, Size = 6, EndSize = 2, Colors = fire },
        new Emitter("fx-glow", 2) { Life = .8f, Size = 120, Colors = [fire[2]], Alpha = .4f, FadeIn = .5f, FadeOut = .5f });

    public static readonly EffectLook Healing = new(false,
        new Emitter("fx-glow") { Life = .9f, Size = 90, EndSize = 150, Colors = [new(0xFF93DA6C)], Alpha = .7f,
            SameSize = true },
        new Emitter("fx-plus", 9) { Spread = .4f, Life = .8f, Wide = 90, High = 30, Rise = 90, Size = 20,
            Colors = [white, new(0xFF93DA6C)], Shines = false },
        new Emitter("fx-spark", 10) { Spread = .5f, Life = .6f, Wide = 100, High = 40, Rise = 70, Size = 18,
            Colors = [new(0xFFEBFFC2)] });

    public static readonly EffectLook Curse = new(true,
        new Emitter("fx-arrow", 4) { Life = 1.2f, Wide = 60, Y = -30, Rise = -60, Turned = 180, Size = 20,
            Colors = [new(0xFFC79BFF), night], SameSize = true, Shines = false },
        new Emitter("fx-puff", 5) { Life = 1.5f, Wide = 50, Rise = 20, Size = 20, EndSize = 34, Colors = [night], Alpha = .5f,
            Shines = false, Spin = 40 });

    public static readonly EffectLook Blessing = new(true,
        new Emitter("fx-arrow", 4) { Life = 1.2f, Wide = 60, Y = 30, Rise = 60, Size = 20, Colors = [white, gold],
            SameSize = true, Shines = false },
        new Emitter("fx-spark", 6) { Life = 1, Wide = 70, High = 50, Size = 18, Colors = [gold] });

    public static readonly EffectLook Confetti = new(false,
        Papers(Hue.Red, 0), Papers(Hue.Yellow, .05f), Papers(Hue.Green, .1f), Papers(Hue.Blue, .02f), Papers(Hue.Purple, .08f),
        new Emitter("fx-rays") { Life = 2, Size = 260, EndSize = 320, Spin = 70, Colors = [gold], Alpha = .7f,
            SameSize = true });

    public static readonly EffectLook Opened = new(false,
        new Emitter("fx-glow") { Life = .6f, Size = 80, EndSize = 280, Colors = [white, gold], SameSize = true },
        new Emitter("fx-rays") { Life = 1.4f, Size = 160, EndSize = 280, Spin = 80, Colors = [gold], SameSize = true },
        new Emitter("icon-coin", 9) { Life = 1, To = 110, Angle = -90, Scatter = 120, Fall = 190, Size = 26, Spin = 200,
            Shines = false, FadeOut = .2f },
        new Emitter("fx-spark", 18) { Spread = .4f, Life = .7f, To = 120, Size = 28, Colors = [white, gold] });

    public static readonly EffectLook Stars = new(false,
        new Emitter("fx-glow") { Life = .4f, Size = 40, EndSize = 110, Colors = [white, gold], SameSize = true },
        new Emitter("icon-star", 7) { Life = .7f, From = 6, To = 60, Even = true, Size = 20, EndSize = 8, Spin = 160,
            Shines = false },
        new Emitter("fx-spark", 8) { Spread = .2f, Life = .5f, To = 50, Size = 18, Colors = [gold] });

    public static readonly EffectLook Awaited = new(true,
        new Emitter("fx-glow", 2) { Life = 2.4f, Size = 120, Colors = [gold], Alpha = .8f, Shines = false, FadeIn = .5f,
            FadeOut = .5f, SameSize = true });

    public static readonly EffectLook Sparkle = new(false,
        new Emitter("fx-spark", 6) { Spread = .5f, Life = .5f, Wide = 64, High = 56, Size = 24, Colors = [white],
            FadeIn = .4f });

    public static readonly EffectLook Starlight = new(true,
        new Emitter("fx-spark", 30) { Life = 5, Wide = 740, High = 1300, Size = 18, Colors = [white], Alpha = .8f,
            FadeIn = .5f, FadeOut = .5f });

    public static EffectLook Unlocked(Hue hue) => new(false,
        new Emitter("fx-glow") { Life = .5f, Size = 60, EndSize = 220, Colors = [white, hue.Lit], SameSize = true },
        new Emitter("fx-ring") { Life = .6f, Size = 30, EndSize = 220, Colors = [white, hue.Lit], SameSize = true },
        new Emitter("fx-rays") { Life = 1.1f, Size = 150, EndSize = 230, Spin = 60, Colors = [hue.Lit], SameSize = true },
        new Emitter("fx-shard", 10) { Life = .7f, To = 90, Fall = 110, Size = 14, Spin = 360, Colors = [gold, hue.Deep],
            Shines = false },
        new Emitter("fx-spark", 12) { Spread = .4f, Life = .6f, From = 20, To = 90, Size = 24, Colors = [white, hue.Lit] });

    public static EffectLook Frame(Hue hue) => new(true,
        new Emitter("fx-glow", 2) { Life = 1.6f, Size = 130, Colors = [hue.Lit], Alpha = .45f, FadeIn = .5f, FadeOut = .5f,
            SameSize = true },
        new Emitter("fx-spark", 10) { Life = 1.6f, From = 48, To = 56, Even = true, Orbit = 90, Size = 20,
            Colors = [white, hue.Lit], FadeIn = .4f, FadeOut = .5f });

    /// <summary>Sparkles along the upper and lower edge of a wide button, so that its text stays readable.</summary>
    public static EffectLook Twinkle(Hue hue) => new(true, Edge(hue, -28), Edge(hue, 28));

    private static Emitter Edge(Hue hue, float y) =>
        new("fx-spark", 4) { Life = 1.8f, Wide = 240, High = 6, Y = y, Size = 18, Colors = [white, hue.Glow], FadeIn = .4f };

    public static EffectLook Aura(Hue hue, float size) => new(true,
        new Emitter("fx-glow", 2) { Life = 1.4f, Size = size * 2.6f, Colors = [hue.Lit], Alpha = .5f, FadeIn = .5f,
            FadeOut = .5f, SameSize = true },
        new Emitter("fx-spark", 4) { Life = .9f, Wide = size * 1.4f, High = size * 1.4f, Size = 16, Colors = [white, hue.Glow],
            FadeIn = .4f });

    public static EffectLook Crumble(Hue hue) => new(false,
        new Emitter("fx-glow") { Life = .3f, Size = 70, EndSize = 120, Colors = [hue.Lit, hue.Main], SameSize = true,
            Alpha = .7f, FadeIn = 0 },
        new Emitter("fx-puff", 4) { Life = .45f, From = 8, To = 36, Even = true, Size = 30, EndSize = 14, Colors = [hue.Main],
            Alpha = .7f, Shines = false, Spin = 60, FadeIn = 0 },
        new Emitter("fx-shard", 9) { Life = .5f, From = 6, To = 62, Fall = 50, Size = 16, EndSize = 6, Spin = 260,
            Colors = hue.Fading, Shines = false, FadeIn = 0 },
        new Emitter("fx-spark", 5) { Life = .4f, To = 44, Size = 18, Colors = [white, hue.Glow] });

    public static EffectLook Rockets(Hue hue, float angle) => new(false,
        new Emitter("fx-streak", 2) { Life = .42f, From = 20, To = 700, Angle = angle, Even = true, Points = true, Size = 190,
            Colors = [white, hue.Lit], SameSize = true, FadeIn = 0 },
        new Emitter("fx-glow", 2) { Life = .42f, From = 20, To = 740, Angle = angle, Even = true, Size = 80,
            Colors = [white, hue.Lit], SameSize = true, FadeIn = 0 },
        new Emitter("fx-spark", 16) { Spread = .25f, Life = .4f, Wide = angle == 0 ? 640 : 20, High = angle == 0 ? 20 : 560,
            Size = 22, Colors = [hue.Glow, hue.Lit] });

    public static EffectLook Fusion(Hue hue) => new(false,
        new Emitter("fx-glow", 16) { Spread = .3f, Life = .5f, From = 150, To = 0, Orbit = 160, Size = 36, EndSize = 12,
            Colors = hue.Fading },
        new Emitter("fx-ring") { Start = .6f, Life = .5f, Size = 20, EndSize = 260, Colors = [white, hue.Lit], SameSize = true,
            FadeIn = 0 },
        new Emitter("fx-rays") { Start = .5f, Life = .7f, Size = 120, EndSize = 280, Spin = 60, Colors = [hue.Glow, hue.Lit],
            SameSize = true },
        new Emitter("fx-spark", 14) { Start = .6f, Life = .5f, To = 130, Size = 26, Colors = [white, hue.Lit] });

    public static EffectLook Bolt(Hue hue) => new(true,
        new Emitter("fx-glow", 2) { Life = .3f, Size = 60, Colors = [hue.Lit], SameSize = true, FadeIn = .5f, FadeOut = .5f },
        new Emitter("fx-glow", 2) { Life = .3f, Size = 26, Colors = [white], SameSize = true, FadeIn = .5f, FadeOut = .5f },
        new Emitter(hue.Sign, 4) { Life = .4f, To = 26, Size = 16, EndSize = 4, Spin = 120, Colors = [hue.Glow, hue.Main] });

    public static EffectLook Burst(Hue hue) => new(false,
        new Emitter("fx-glow") { Life = .35f, Size = 60, EndSize = 190, Colors = [white, hue.Lit], SameSize = true, FadeIn = 0 },
        new Emitter("fx-ring") { Life = .45f, Size = 20, EndSize = 180, Colors = [hue.Glow, hue.Main], SameSize = true,
            FadeIn = 0 },
        new Emitter(hue.Sign, 9) { Life = .65f, From = 8, To = 92, Even = true, Size = 26, EndSize = 10, Spin = 140,
            Colors = hue.Fading, Shines = false, FadeIn = 0 },
        new Emitter("fx-spark", 8) { Life = .5f, To = 80, Size = 24, Colors = [white, hue.Glow] });

    public static EffectLook Vortex(Hue hue) => new(false,
        new Emitter("fx-glow") { Life = 1.1f, Size = 60, EndSize = 150, Colors = [hue.Lit], Alpha = .8f, SameSize = true },
        new Emitter("fx-rays", 2) { Life = 1.1f, Size = 160, EndSize = 220, Spin = 160, Colors = [hue.Lit], Alpha = .6f,
            SameSize = true },
        new Emitter("fx-spark", 24) { Spread = .5f, Life = .6f, From = 120, To = 10, Orbit = 200, Size = 26, EndSize = 12,
            Colors = [white, hue.Lit] });

    public static EffectLook Halo(Hue hue) => new(true,
        new Emitter("fx-ring", 2) { Life = 1.6f, Size = 110, EndSize = 130, Colors = [hue.Lit], Alpha = .7f, FadeIn = .5f,
            FadeOut = .5f, SameSize = true },
        new Emitter("fx-dot", 10) { Life = 1.4f, From = 50, To = 54, Even = true, Flat = .35f, Rise = 40, Size = 7, EndSize = 3,
            Colors = [hue.Glow, hue.Main] });

    public static EffectLook Charged(Hue hue) => new(true,
        new Emitter("fx-glow", 2) { Life = 1, Size = 170, Colors = [hue.Lit], Alpha = .5f, FadeIn = .5f, FadeOut = .5f,
            SameSize = true },
        new Emitter("fx-dot", 16) { Life = 1, Wide = 120, Y = 50, Rise = 110, Size = 8, EndSize = 3, Colors = [white, hue.Lit] },
        new Emitter("fx-spark", 5) { Life = .7f, Wide = 110, High = 90, Size = 24, Colors = [white] });

    public static EffectLook Gathering(Hue hue) => new(false,
        new Emitter("fx-ring") { Life = .5f, Size = 200, EndSize = 40, Colors = [hue.Main, hue.Glow], SameSize = true },
        new Emitter(hue.Sign, 12) { Spread = .2f, Life = .45f, From = 120, To = 10, Orbit = 60, Size = 22, EndSize = 10,
            Colors = [hue.Main, hue.Glow] },
        new Emitter("fx-glow") { Start = .3f, Life = .5f, Size = 50, EndSize = 200, Colors = [white, hue.Lit],
            SameSize = true });

    public static EffectLook Hit(Hue hue) => new(false,
        new Emitter("fx-glow") { Life = .18f, Size = 70, EndSize = 130, Colors = [white, hue.Lit], SameSize = true, FadeIn = 0 },
        new Emitter("fx-slash") { Life = .22f, Size = 100, EndSize = 150, Turned = -30, Spin = 30, Colors = [white, hue.Lit],
            SameSize = true, FadeIn = 0 },
        new Emitter("fx-streak", 9) { Life = .3f, From = 16, To = 88, Even = true, Points = true, Size = 40, EndSize = 12,
            Colors = [white, hue.Lit], FadeIn = 0 });

    public static EffectLook LevelUp(Hue hue) => new(false,
        new Emitter("fx-ring", 2) { Spread = .3f, Life = .7f, Size = 60, EndSize = 260, Colors = [white, hue.Lit],
            SameSize = true },
        new Emitter("fx-gleam", 5) { Spread = .4f, Life = .7f, Wide = 120, Rise = 60, Size = 34, Colors = [hue.Lit],
            Alpha = .5f },
        new Emitter("fx-arrow", 7) { Spread = .4f, Life = .7f, Wide = 110, Y = 50, Rise = 130, Size = 28,
            Colors = [white, hue.Lit], Shines = false },
        new Emitter("fx-spark", 20) { Spread = .6f, Life = .7f, Wide = 150, Y = 50, High = 60, Rise = 140, Size = 26,
            Colors = [white, hue.Lit] });

    public static EffectLook Radiance(Hue hue) => new(true,
        new Emitter("fx-rays", 2) { Life = 4, Size = 190, Spin = 60, Colors = [hue.Lit], Alpha = .55f, FadeIn = .5f,
            FadeOut = .5f, SameSize = true },
        new Emitter("fx-glow", 2) { Life = 2, Size = 150, Colors = [hue.Main], Alpha = .5f, FadeIn = .5f, FadeOut = .5f,
            SameSize = true },
        new Emitter("fx-spark", 7) { Life = 1.1f, Wide = 110, High = 100, Size = 22, Colors = [white, hue.Lit], FadeIn = .4f });

    public static EffectLook Flare(Hue hue) => new(false,
        new Emitter("fx-glow") { Life = .45f, Size = 50, EndSize = 160, Colors = [white, hue.Lit], SameSize = true },
        new Emitter("fx-ring") { Life = .45f, Size = 40, EndSize = 150, Colors = [white, hue.Lit], SameSize = true },
        new Emitter("fx-spark", 12) { Spread = .2f, Life = .5f, From = 30, To = 76, Even = true, Size = 24,
            Colors = [white, hue.Lit] });

    private static Emitter Papers(Hue hue, float start) => new("fx-paper", 12)
    {
        Start = start, Spread = .2f, Life = 1.8f, To = 210, Angle = -90, Scatter = 150, Fall = 300, Drift = 20, Size = 15,
        Spin = 700,
        Colors = [hue.Lit, hue.Main], Shines = false, FadeOut = .25f
    };
}
