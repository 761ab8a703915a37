using NVorbis;

namespace VelkGame.Engine;

/// <summary>Samples that are read one after another.</summary>
internal interface ISoundSource : IDisposable
{
    int Channels { get; }
    int Rate { get; }

    /// <summary>Fills the buffer as far as there are samples and tells how many came.</summary>
    int Read(float[] buffer);
}

/// <summary>A short sound, read once and played from memory. There it takes 16 bits for each sample, as on a CD.</summary>
internal sealed record SoundClip(short[] Samples, int Channels, int Rate)
{
    public static SoundClip Read(string file)
    {
        using var reader = new VorbisReader(file);
        var samples = new short[reader.TotalSamples * reader.Channels];
        var part = new float[reader.SampleRate * reader.Channels];
        int count = 0;
        for (int read; (read = reader.ReadSamples(part, 0, Math.Min(part.Length, samples.Length - count))) > 0;)
            for (int i = 0; i < read; i++) samples[count++] = (short)(Math.Clamp(part[i], -1, 1) * short.MaxValue);
        return new SoundClip(samples, reader.Channels, reader.SampleRate);
    }

    public ISoundSource Start() => new Source(this);

    private sealed class Source(SoundClip clip) : ISoundSource
    {
        private int _position;

        public int Channels => clip.Channels;
        public int Rate => clip.Rate;

        public int Read(float[] buffer)
        {
            int count = Math.Min(buffer.Length, clip.Samples.Length - _position);
            for (int i = 0; i < count; i++) buffer[i] = clip.Samples[_position++] / (float)short.MaxValue;
            return count;
        }

        public void Dispose()
        {
        }
    }
}

/// <summary>A file that is read bit by bit and starts again at its end.</summary>
internal sealed class SoundLoop(string file) : ISoundSource
{
    private readonly VorbisReader _reader = new(file);

    public int Channels => _reader.Channels;
    public int Rate => _reader.SampleRate;

    public int Read(float[] buffer)
    {
        int count = 0;
        while (count < buffer.Length)
        {
            int read = _reader.ReadSamples(buffer, count, buffer.Length - count);
            if (read == 0 && _reader.SamplePosition == 0) break;
            if (read == 0) _reader.SeekTo(0);
            count += read;
        }
        return count;
    }

    public void Dispose() => _reader.Dispose();
}
