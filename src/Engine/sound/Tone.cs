using System.Text;

namespace VelkGame.Engine;

/// <summary>A short tone for a sound without a file; the same key always gives the same one.</summary>
internal static class Tone
{
    private const int Rate = 22050;
    private const double Seconds = 0.18;

    // A scale without half steps: any two tones sound well together.
    private static readonly int[] Steps = [0, 2, 4, 7, 9, 12, 14, 16];

    /// <summary>A wave file: 16 bits, one channel.</summary>
    public static byte[] Make(string key)
    {
        uint hash = 2166136261;
        foreach (char letter in key) hash = (hash ^ letter) * 16777619;
        double pitch = 330 * Math.Pow(2, Steps[hash % (uint)Steps.Length] / 12.0);

        int samples = (int)(Rate * Seconds);
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        writer.Write(Encoding.ASCII.GetBytes("RIFF"));
        writer.Write(36 + samples * 2);
        writer.Write(Encoding.ASCII.GetBytes("WAVEfmt "));
        writer.Write(16);
        writer.Write((short)1);
        writer.Write((short)1);
        writer.Write(Rate);
        writer.Write(Rate * 2);
        writer.Write((short)2);
        writer.Write((short)16);
        writer.Write(Encoding.ASCII.GetBytes("data"));
        writer.Write(samples * 2);
        for (int i = 0; i < samples; i++)
        {
            double time = (double)i / Rate;
            double strength = Math.Min(time / 0.005, 1) * Math.Exp(-time * 22);
            double wave = Math.Sin(time * pitch * Math.Tau) + 0.3 * Math.Sin(time * pitch * 2 * Math.Tau);
            writer.Write((short)(wave * strength * 20000));
        }
        return stream.ToArray();
    }
}
