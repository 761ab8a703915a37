using SDL;
using static SDL.SDL3;

namespace VelkGame.Engine;

/// <summary>Plays sounds on the machine's audio device, which mixes them.</summary>
internal sealed class WindowSound : ISoundDevice
{
    private const int MostAtOnce = 32;

    private readonly SDL_AudioDeviceID _device;
    private readonly Dictionary<string, Task<SoundClip>> _clips = [];
    private readonly List<WindowPlayback> _running = [];

    private WindowSound(SDL_AudioDeviceID device) => _device = device;

    /// <summary>The machine's device, or a silent one where there is none.</summary>
    public static unsafe ISoundDevice Open()
    {
        if (SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
        {
            SDL_AudioDeviceID device = SDL_OpenAudioDevice(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, null);
            if (device != 0) return new WindowSound(device);
        }
        EngineLog.Warn($"Without sound: {SDL_GetError()}");
        return new SilentDevice();
    }

    public void Prepare(string key, string? file)
    {
        if (!_clips.ContainsKey(key)) _clips[key] = Task.Run(() => file == null ? Tone.Make(key) : SoundClip.Read(file));
    }

    public IPlayback? Play(string key, string? file, float volume, bool loops)
    {
        if (_running.Count >= MostAtOnce) return null;
        Task<ISoundSource> source;
        if (loops && file != null) source = Task.Run<ISoundSource>(() => new SoundLoop(file));
        else
        {
            Prepare(key, file);
            source = Start(_clips[key]);
        }
        var playback = new WindowPlayback(_device, source) { Volume = volume };
        _running.Add(playback);
        playback.Update();
        return playback;
    }

    public void Update()
    {
        for (int i = _running.Count - 1; i >= 0; i--)
            if (!_running[i].Update()) _running.RemoveAt(i);
    }

    public void Dispose()
    {
        foreach (WindowPlayback playback in _running) playback.End();
        SDL_CloseAudioDevice(_device);
    }

    private static async Task<ISoundSource> Start(Task<SoundClip> clip) => (await clip).Start();
}
