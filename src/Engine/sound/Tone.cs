namespace VelkGame.Engine;

/// <summary>Generates short tones for sounds without a file. A key always results in the same tone.</summary>
internal static class Tone
{
    private const int Rate = 22050;
    private const double Seconds = 0.18, FadeInSeconds = 0.005, FadeOutSpeed = 22, LowestPitch = 330, Volume = 0.6;

    // Semitones of a pentatonic scale, in which all notes sound good together.
    private static readonly int[] Steps = [0, 2, 4, 7, 9, 12, 14, 16];

    /// <summary>Creates a short tone as a placeholder for a missing sound. Its pitch depends on the name of the sound.</summary>
    public static SoundClip Create(string key)
    {
        int step = Steps[ArtNames.GetStableHash(key) % (uint)Steps.Length];
        // An octave has twelve steps and doubles the frequency.
        double pitch = LowestPitch * Math.Pow(2, step / 12.0);

        var samples = new short[(int)(Rate * Seconds)];
        for (int i = 0; i < samples.Length; i++)
        {
            double time = (double)i / Rate;
            double overtone = 0.3 * Math.Sin(time * pitch * 2 * Math.Tau);
            double wave = Math.Sin(time * pitch * Math.Tau) + overtone;
            double fadeIn = Math.Min(time / FadeInSeconds, 1);
            double fadeOut = Math.Exp(-time * FadeOutSpeed);
            samples[i] = (short)(wave * (fadeIn * fadeOut) * Volume * short.MaxValue);
        }
        return new SoundClip(samples, Channels: 1, Rate);
    }
}
