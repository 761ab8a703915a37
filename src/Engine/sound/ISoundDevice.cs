namespace VelkGame.Engine;

/// <summary>What can be heard: the content of a sound file and the loudness that belongs to it.</summary>
public sealed record SoundData(string Key, byte[] File, string Extension, float Volume);

/// <summary>The machine's way to make sounds. Hosts without one use <see cref="SilentDevice"/>.</summary>
public interface ISoundDevice : IDisposable
{
    /// <summary>Starts a sound; null when it can't be played.</summary>
    IPlayback? Play(SoundData sound, float volume, bool loops);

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
    public IPlayback? Play(SoundData sound, float volume, bool loops) => null;
    public void Update() { }
    public void Dispose() { }
}
