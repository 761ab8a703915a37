namespace VelkGame.Engine;

/// <summary>The machine's way to make sounds. Hosts without one use <see cref="SilentDevice"/>.</summary>
public interface ISoundDevice : IDisposable
{
    /// <summary>Reads a short sound ahead, so that it answers at once.</summary>
    void Prepare(string key, string? file);

    /// <summary>Starts a sound; null when it can't be played now.</summary>
    /// <param name="file">Null for a sound without a file: a short tone made from the key.</param>
    /// <param name="pitch">1 as it was recorded, 2 an octave higher and twice as fast.</param>
    IPlayback? Play(string key, string? file, float volume, float pitch, bool loops);

    /// <summary>Feeds running sounds; called each frame.</summary>
    void Update();
}

/// <summary>A sound that is being played. Disposing it ends it.</summary>
public interface IPlayback : IDisposable
{
    bool Playing { get; }
    float Volume { set; }
}

/// <summary>Plays nothing, for machines without sound and for tests.</summary>
public sealed class SilentDevice : ISoundDevice
{
    public void Prepare(string key, string? file)
    {
    }

    public IPlayback? Play(string key, string? file, float volume, float pitch, bool loops) => null;

    public void Update()
    {
    }

    public void Dispose()
    {
    }
}
