namespace VelkGame.Engine;

/// <summary>Generates short tones for sounds without a file. A key always results in the same tone.</summary>
internal static class Tone
{
    private const int Rate = 22050;
    private const double Seconds = 0.18;

    // Semitones of a pentatonic scale, in which all notes sound good together.
    private static readonly int[] Steps = [0, 2, 4, 7, 9, 12, 14, 16];

    public static SoundClip Create(string key)
    {
        uint hash = 2166136261;
        foreach (char letter in key) hash = (hash ^ letter) * 16777619;
        double pitch = 330 * Math.Pow(2, Steps[hash % (uint)Steps.Length] / 12.0);

        var samples = new short[(int)(Rate * Seconds)];
        for (int i = 0; i < samples.Length; i++)
        {
            double time = (double)i / Rate;
            double strength = Math.Min(time / 0.005, 1) * Math.Exp(-time * 22);
            double wave = Math.Sin(time * pitch * Math.Tau) + 0.3 * Math.Sin(time * pitch * 2 * Math.Tau);
            samples[i] = (short)(wave * strength * 0.6 * short.MaxValue);
        }
        return new SoundClip(samples, 1, Rate);
    }
}
