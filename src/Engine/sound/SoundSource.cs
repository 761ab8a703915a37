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

/// <summary>A short sound, read once and played from memory.</summary>
internal sealed record SoundClip(float[] Samples, int Channels, int Rate)
{
    public static SoundClip Read(string file)
    {
        using var reader = new VorbisReader(file);
        var samples = new float[reader.TotalSamples * reader.Channels];
        int count = 0;
        for (int read; (read = reader.ReadSamples(samples, count, samples.Length - count)) > 0;) count += read;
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
            Array.Copy(clip.Samples, _position, buffer, 0, count);
            _position += count;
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
