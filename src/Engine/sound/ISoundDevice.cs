namespace VelkGame.Engine;

/// <summary>Plays sounds on the computer. Computers without sound use <see cref="SilentDevice"/>.</summary>
public interface ISoundDevice : IDisposable
{
    /// <summary>Loads a short sound ahead of time, so that it starts without a delay.</summary>
    void PrepareSound(string key, string? file);

    /// <summary>Starts a sound. Returns null if it can't be played.</summary>
    /// <param name="file">Path of the sound file. If null, a short tone is generated from the key.</param>
    /// <param name="pitch">Playback speed; 2 is twice as fast and an octave higher.</param>
    IPlayback? Play(string key, string? file, float volume, float pitch, bool loops);

    /// <summary>Keeps the current sounds playing. Called every frame.</summary>
    void Update();
}

/// <summary>A sound that's being played. Dispose it to stop it.</summary>
public interface IPlayback : IDisposable
{
    bool Playing { get; }
    float Volume { set; }
}

/// <summary>A sound device that plays nothing, for tests and for computers without sound.</summary>
public sealed class SilentDevice : ISoundDevice
{
    public void PrepareSound(string key, string? file)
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
