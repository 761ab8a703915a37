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

    /// <summary>Returns an animation's progress at a point in time. Both values go from 0 at the start to 1 at the end.</summary>
    public static float GetProgress(this Ease ease, float time)
    {
        if (ease == Ease.Linear || time is <= 0 or >= 1) return Math.Clamp(time, 0, 1);

        // Each curve has three successive values: "in", "out" and "in-out". Only "in" has its own formula. "Out" is the same
        // curve backward, and "in-out" combines both.
        int variant = ((int)ease - 1) % 3;
        Ease easeIn = ease - variant;
        return variant switch
        {
            0 => GetEaseIn(easeIn, time),
            1 => 1 - GetEaseIn(easeIn, 1 - time),
            _ when time < 0.5f => GetEaseIn(easeIn, time * 2) / 2,
            _ => 1 - GetEaseIn(easeIn, 2 - time * 2) / 2
        };
    }

    private static float GetEaseIn(Ease ease, float t) => ease switch
    {
        Ease.InSine => 1 - MathF.Cos(t * MathF.PI / 2),
        Ease.InQuad => t * t,
        Ease.InCubic => t * t * t,
        Ease.InQuart => t * t * t * t,
        Ease.InQuint => t * t * t * t * t,
        Ease.InExpo => MathF.Pow(2, 10 * (t - 1)),
        Ease.InCirc => 1 - MathF.Sqrt(1 - t * t),
        Ease.InBack => t * t * ((Overshoot + 1) * t - Overshoot),
        Ease.InElastic => -MathF.Pow(2, 10 * (t - 1)) * MathF.Sin((t - 1 - ElasticPeriod / 4) * MathF.Tau / ElasticPeriod),
        _ => 1 - GetBounceOut(1 - t)
    };

    /// <summary>Returns the progress of an object that falls and bounces. It starts at 0, and the ground is at 1.</summary>
    private static float GetBounceOut(float t)
    {
        // The fall and the bounces are parts of the same parabola.
        const float height = 7.5625f, width = 2.75f;
        if (t < 1 / width) return height * t * t;

        // After the fall, there are three bounces, each lower than the last.
        (float center, float lowestValue) = t switch
        {
            < 2 / width => (1.5f / width, 0.75f),
            < 2.5f / width => (2.25f / width, 0.9375f),
            _ => (2.625f / width, 0.984375f)
        };
        float distance = t - center;
        return height * distance * distance + lowestValue;
    }
}
