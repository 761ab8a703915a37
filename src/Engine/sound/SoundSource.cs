using NVorbis;

namespace VelkGame.Engine;

/// <summary>Reads the samples of a sound from beginning to end.</summary>
internal interface ISoundSource : IDisposable
{
    int Channels { get; }
    int Rate { get; }

    /// <summary>
    /// Reads the next samples into the buffer and returns their number. At the end of the sound, they may not fill the whole
    /// buffer.
    /// </summary>
    int Read(float[] buffer);
}

/// <summary>A short sound that's kept in memory, with 16 bits per sample.</summary>
internal sealed record SoundClip(short[] Samples, int Channels, int Rate)
{
    public static SoundClip Read(string file)
    {
        using var reader = new VorbisReader(file);
        var samples = new short[reader.TotalSamples * reader.Channels];
        var buffer = new float[reader.SampleRate * reader.Channels];
        int count = 0;
        while (true)
        {
            int readCount = reader.ReadSamples(buffer, 0, Math.Min(buffer.Length, samples.Length - count));
            if (readCount <= 0) break;

            for (int i = 0; i < readCount; i++)
                samples[count + i] = (short)(Math.Clamp(buffer[i], -1, 1) * short.MaxValue);
            count += readCount;
        }
        return new SoundClip(samples, reader.Channels, reader.SampleRate);
    }

    public ISoundSource CreateSource() => new Source(this);

    private sealed class Source(SoundClip clip) : ISoundSource
    {
        private int _position;

        public int Channels => clip.Channels;
        public int Rate => clip.Rate;

        public int Read(float[] buffer)
        {
            int count = Math.Min(buffer.Length, clip.Samples.Length - _position);
            for (int i = 0; i < count; i++) buffer[i] = clip.Samples[_position + i] / (float)short.MaxValue;
            _position += count;
            return count;
        }

        public void Dispose()
        {
        }
    }
}

/// <summary>A sound that's read from its file while it plays, and starts again at the end.</summary>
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
            int readCount = _reader.ReadSamples(buffer, count, buffer.Length - count);
            if (readCount == 0)
            {
                bool isEmpty = _reader.SamplePosition == 0;
                if (isEmpty) break;
                // This is the end of the file, so continue at its start.
                _reader.SeekTo(0);
            }
            count += readCount;
        }
        return count;
    }

    public void Dispose() => _reader.Dispose();
}
