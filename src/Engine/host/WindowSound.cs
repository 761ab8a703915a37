using SDL;
using static SDL.SDL3;

namespace VelkGame.Engine;

/// <summary>Plays sounds on the computer's audio device, which mixes them.</summary>
internal sealed class WindowSound : ISoundDevice
{
    private const int MaxSounds = 32;
    // Many sounds at once, such as in a fight, would be distorted at full volume.
    private const float Headroom = 0.8f;

    private readonly SDL_AudioDeviceID _device;
    private readonly Dictionary<string, Lazy<SoundClip>> _clips = [];
    private readonly List<WindowPlayback> _playbacks = [];

    private Task _preparing = Task.CompletedTask;

    private WindowSound(SDL_AudioDeviceID device) => _device = device;

    /// <summary>Opens the computer's audio device, or a silent one if there's none.</summary>
    public static unsafe ISoundDevice Open()
    {
        if (SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
        {
            SDL_AudioDeviceID device = SDL_OpenAudioDevice(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, null);
            if (device != 0)
            {
                SDL_SetAudioDeviceGain(device, Headroom);
                return new WindowSound(device);
            }
        }
        EngineLog.Warn($"Can't play sounds: {SDL_GetError()}");
        return new SilentDevice();
    }

    public void PrepareSound(string key, string? file)
    {
        // Read the files one after another. A sound that's played before its turn is read immediately.
        Lazy<SoundClip> clip = GetClip(key, file);
        _preparing = _preparing.ContinueWith(_ => clip.Value, TaskScheduler.Default);
    }

    public IPlayback? Play(string key, string? file, float volume, float pitch, bool loops)
    {
        if (_playbacks.Count >= MaxSounds) return null;

        // If there's no file, a short tone is played instead, which isn't repeated.
        bool isLoop = loops && file != null;
        Task<ISoundSource> source = isLoop ? Task.Run<ISoundSource>(() => new SoundLoop(file!)) : StartClip(key, file);
        var playback = new WindowPlayback(_device, source, pitch) { Volume = volume };
        _playbacks.Add(playback);
        playback.Update();
        return playback;
    }

    public void Update()
    {
        for (int i = _playbacks.Count - 1; i >= 0; i--)
            if (!_playbacks[i].Update()) _playbacks.RemoveAt(i);
    }

    public void Dispose()
    {
        foreach (WindowPlayback playback in _playbacks) playback.End();
        SDL_CloseAudioDevice(_device);
    }

    private Task<ISoundSource> StartClip(string key, string? file)
    {
        Lazy<SoundClip> clip = GetClip(key, file);
        // If the clip has been loaded, start it in this frame, not in the next.
        return clip.IsValueCreated ? Task.FromResult(clip.Value.CreateSource()) : Task.Run(() => clip.Value.CreateSource());
    }

    private Lazy<SoundClip> GetClip(string key, string? file)
    {
        if (!_clips.TryGetValue(key, out Lazy<SoundClip>? clip))
            _clips[key] = clip = new Lazy<SoundClip>(() => file == null ? Tone.Create(key) : SoundClip.Read(file));
        return clip;
    }
}
