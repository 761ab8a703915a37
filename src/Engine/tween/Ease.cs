namespace VelkGame.Engine;

/// <summary>How an animation speeds up and slows down.</summary>
public enum Ease
{
    Linear,
    InSine, OutSine, InOutSine,
    InQuad, OutQuad, InOutQuad,
    InCubic, OutCubic, InOutCubic,
    InQuart, OutQuart, InOutQuart,
    InQuint, OutQuint, InOutQuint,
    InExpo, OutExpo, InOutExpo,
    InCirc, OutCirc, InOutCirc,
    InBack, OutBack, InOutBack,
    InElastic, OutElastic, InOutElastic,
    InBounce, OutBounce, InOutBounce,
}

/// <summary>Calculates the progress of animations.</summary>
public static class Easing
{
    private const float Overshoot = 1.70158f;
    private const float ElasticPeriod = 0.3f;

    /// <summary>Returns the progress at a time. Both are 0 at the start and 1 at the end.</summary>
    public static float At(this Ease ease, float time)
    {
        if (ease == Ease.Linear || time is <= 0 or >= 1) return Math.Clamp(time, 0, 1);
        int family = ((int)ease - 1) / 3;
        return (((int)ease - 1) % 3) switch
        {
            0 => GetEaseIn(family, time),
            1 => 1 - GetEaseIn(family, 1 - time),
            _ => time < 0.5f ? GetEaseIn(family, time * 2) / 2 : 1 - GetEaseIn(family, 2 - time * 2) / 2,
        };
    }

    // There's one curve for each family. "Out" is the same curve backward, and "in-out" combines both.
    private static float GetEaseIn(int family, float t) => family switch
    {
        0 => 1 - MathF.Cos(t * MathF.PI / 2),
        1 => t * t,
        2 => t * t * t,
        3 => t * t * t * t,
        4 => t * t * t * t * t,
        5 => MathF.Pow(2, 10 * (t - 1)),
        6 => 1 - MathF.Sqrt(1 - t * t),
        7 => t * t * ((Overshoot + 1) * t - Overshoot),
        8 => -MathF.Pow(2, 10 * (t - 1)) * MathF.Sin((t - 1 - ElasticPeriod / 4) * MathF.Tau / ElasticPeriod),
        _ => 1 - GetBounceOut(1 - t),
    };

    private static float GetBounceOut(float t)
    {
        const float height = 7.5625f, width = 2.75f;
        return t switch
        {
            < 1 / width => height * t * t,
            < 2 / width => height * (t -= 1.5f / width) * t + 0.75f,
            < 2.5f / width => height * (t -= 2.25f / width) * t + 0.9375f,
            _ => height * (t -= 2.625f / width) * t + 0.984375f,
        };
    }
}
