using System.Text.Json;

namespace VelkGame.Engine;

/// <summary>Plays sounds by their keys. Short sounds can overlap, while a channel plays only one at a time.</summary>
public sealed class SoundPlayer : IDisposable
{
    /// <param name="Varies">
    /// How much the pitch varies at random, such as 0.1 for up to 10%, so that frequent sounds don't get monotonous.
    /// </param>
    internal sealed record Entry(string File, float Volume, bool Loop, float Varies = 0);

    // If the same sound started several times at once, it would get too loud and distorted. So the repetitions are quieter.
    private const double SimultaneousSeconds = 0.02;
    private const float RepeatVolume = 0.25f;

    private readonly Assets _assets;
    private readonly ISoundDevice _device;
    private readonly Dictionary<string, Entry> _entries;
    private readonly List<SoundChannel> _channels = [];
    private readonly Dictionary<string, double> _lastStarts = [];
    private double _now;

    public SoundPlayer(Assets assets, ISoundDevice device)
    {
        _assets = assets;
        _device = device;
        _entries = assets.FindFile("sound/sounds.json") is { } list
            ? JsonSerializer.Deserialize(File.ReadAllText(list), EngineJson.Default.DictionaryStringEntry)!
            : [];
    }

    /// <summary>Volume of all sounds except music, from 0 to 1.</summary>
    public float EffectVolume { get; set; } = 1;
    public float MusicVolume { get; set; } = 1;
    public bool Muted { get; set; }

    /// <summary>Raised when a sound starts, with its key.</summary>
    public event Action<string>? Started;

    /// <summary>Loads all short sounds ahead of time, so that they start without a delay.</summary>
    public void PrepareSounds()
    {
        foreach (var (key, entry) in _entries)
            if (!entry.Loop) _device.PrepareSound(key, FindFile(key));
    }

    /// <summary>Plays a short sound once. It can overlap with other sounds.</summary>
    public void Play(string key, float volume = 1)
    {
        if (key == "") return;

        // If the same sound starts several times at once, the repetitions are quieter. Otherwise, it would get too loud.
        double lastStart = _lastStarts.GetValueOrDefault(key, double.MinValue);
        bool isRepeated = _now - lastStart < SimultaneousSeconds;
        if (isRepeated) volume *= RepeatVolume;
        else _lastStarts[key] = _now;

        StartSound(key, volume * GetVolumeSetting(music: false), loops: false);
    }

    /// <summary>Adds a channel for sounds that must not overlap, such as music or voices.</summary>
    public SoundChannel AddChannel(bool music = false, bool loops = false)
    {
        var channel = new SoundChannel(this, music, loops);
        _channels.Add(channel);
        return channel;
    }

    public void Dispose() => _device.Dispose();

    internal void RemoveChannel(SoundChannel channel) => _channels.Remove(channel);

    internal void Update(double seconds)
    {
        _now += seconds;
        foreach (SoundChannel channel in _channels) channel.Update((float)seconds);
        _device.Update();
    }

    internal IPlayback? StartSound(string key, float volume, bool loops)
    {
        Started?.Invoke(key);
        float maxVariation = _entries.GetValueOrDefault(key)?.Varies ?? 0;
        float randomFactor = 2 * Random.Shared.NextSingle() - 1;
        float pitch = 1 + maxVariation * randomFactor;
        return _device.Play(key, FindFile(key), volume * GetSoundVolume(key), pitch, loops);
    }

    internal float GetVolumeSetting(bool music)
    {
        if (Muted) return 0;
        return music ? MusicVolume : EffectVolume;
    }

    /// <summary>Returns the volume of a sound relative to other sounds, from 0 to 1.</summary>
    internal float GetSoundVolume(string key) => _entries.GetValueOrDefault(key)?.Volume ?? 0.5f;

    private string? FindFile(string key)
    {
        string file = _entries.GetValueOrDefault(key)?.File ?? key;
        return _assets.FindFile("sound/" + file);
    }
}
